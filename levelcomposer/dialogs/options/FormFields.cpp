/*
 * Makes input widgets that show a variable's value, and the rows, columns, groups and forms that
 * hold them. A bound field adds a writer to m_writers, and the variables get the input only when
 * store() runs these. The writers reach the widgets through plain pointers, so widgets and
 * variables must both still exist at that time.
 */
#include "levelcomposer/dialogs/options/FormFields.h"

#include "common/ui/Icons.h"

namespace tessarine::level {

QCheckBox* FormFields::check(const char* name, const QString& text, bool& value) {
    auto* box = named(new QCheckBox(text), name);
    box->setChecked(value);
    bind(value, [box] { return box->isChecked(); });
    return box;
}

QSpinBox* FormFields::number(const char* name, int minimum, int maximum, int& value) {
    auto* box = named(new QSpinBox, name);
    // Must precede setValue(), which would otherwise be cut to the box's default range.
    box->setRange(minimum, maximum);
    box->setValue(value);
    bind(value, [box] { return box->value(); });
    return box;
}

QLineEdit* FormFields::line(const char* name, QString& value) {
    auto* edit = named(new QLineEdit(value), name);
    bind(value, [edit] { return edit->text(); });
    return edit;
}

PathField* FormFields::path(const char* name, const QString& caption, QString& value, const QString& filter) {
    auto* field = named(new PathField(caption, filter), name);
    field->setPath(value);
    bind(value, [field] { return field->path(); });
    return field;
}

// The value is the position in items: with "Physical" and "Logical", 1 shows and stores "Logical".
// Reordering the items changes what stored numbers mean.
QComboBox* FormFields::choice(const char* name, const QStringList& items, int& value) {
    auto* box = named(new QComboBox, name);
    box->addItems(items);
    box->setCurrentIndex(value);
    bind(value, [box] { return box->currentIndex(); });
    return box;
}

QComboBox* FormFields::choice(const char* name, const QStringList& items, QString& value) {
    auto* box = named(new QComboBox, name);
    box->addItems(items);
    box->setCurrentIndex(items.indexOf(value));
    // With nothing to choose from, the box is disabled and stays unbound, so that store() keeps
    // the old value instead of replacing it with the box's empty text.
    box->setEnabled(!items.isEmpty());
    if (!items.isEmpty())
        bind(value, [box] { return box->currentText(); });
    return box;
}

void FormFields::store() const {
    for (const auto& write : m_writers)
        write();
}

// A null entry becomes a stretch: {a, null, b} pushes b to the far end. The layout has no owner
// until the caller sets it on a widget, which then takes over the widgets in it as well.
QBoxLayout* boxOf(QBoxLayout::Direction direction, std::initializer_list<QWidget*> widgets) {
    auto* layout = new QBoxLayout(direction);
    for (QWidget* widget : widgets) {
        if (widget)
            layout->addWidget(widget);
        else
            layout->addStretch();
    }
    return layout;
}

// Has no margins, unlike column(), so that a row used as a field lines up with its neighbours.
QWidget* row(std::initializer_list<QWidget*> widgets) {
    auto* holder = new QWidget;
    holder->setLayout(boxOf(QBoxLayout::LeftToRight, widgets));
    holder->layout()->setContentsMargins({});
    return holder;
}

QWidget* column(std::initializer_list<QWidget*> widgets) {
    auto* holder = new QWidget;
    holder->setLayout(boxOf(QBoxLayout::TopToBottom, widgets));
    return holder;
}

QGroupBox* group(const QString& title, std::initializer_list<QWidget*> widgets) {
    auto* box = new QGroupBox(title);
    box->setLayout(boxOf(QBoxLayout::TopToBottom, widgets));
    return box;
}

QWidget* form(std::initializer_list<std::pair<QString, QWidget*>> rows) {
    auto* holder = new QWidget;
    auto* layout = new QFormLayout(holder);
    layout->setContentsMargins({});
    for (const auto& [caption, widget] : rows) {
        // Without a caption the widget takes the form's whole width.
        if (caption.isEmpty())
            layout->addRow(widget);
        else
            layout->addRow(caption, widget);
    }
    return holder;
}

QLineEdit* readOnlyLine(const QString& text) {
    auto* line = new QLineEdit(text);
    line->setReadOnly(true);
    return line;
}

QToolButton* toolButton(const char* name, const QString& iconName, const QString& tip, std::function<void()> action) {
    auto* button = named(new QToolButton, name);
    button->setText(tip);
    button->setToolTip(tip);
    if (!iconName.isEmpty())
        button->setIcon(icon(iconName));
    // The connection lasts as long as the button, so whatever the action refers to must live as
    // long.
    QObject::connect(button, &QToolButton::clicked, std::move(action));
    return button;
}

} // namespace tessarine::level
