#include "levelcomposer/dialogs/forms/FormParts.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"

#include <QDialog>

namespace tessarine::level {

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
    holder->setLayout(tessarine::form(rows));
    holder->layout()->setContentsMargins({});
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
    QObject::connect(button, &QToolButton::clicked, std::move(action));
    return button;
}

QDialogButtonBox& fillDialog(QDialog& dialog, const QString& title, std::initializer_list<QWidget*> widgets,
                             QDialogButtonBox::StandardButtons buttons) {
    dialog.setWindowTitle(title);
    QDialogButtonBox* box = okCancelButtons(dialog);
    box->setStandardButtons(buttons);
    QBoxLayout* layout = boxOf(QBoxLayout::TopToBottom, widgets);
    dialog.setLayout(layout);
    layout->addWidget(box);
    return *box;
}

QWidget* headedPage(const QString& info, QWidget* content) {
    auto* rule = named(new QFrame, "topLine");
    rule->setFrameShape(QFrame::HLine);
    rule->setFrameShadow(QFrame::Sunken);
    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(named(new QLabel(info), "infoLabel"));
    layout->addWidget(rule);
    layout->addWidget(content, 1);
    return page;
}

QLabel* centredLabel(const QString& text) {
    constexpr int kMargin = 12;
    auto* label = named(new QLabel(text), "label");
    label->setAlignment(Qt::AlignCenter);
    label->setMargin(kMargin);
    return label;
}

} // namespace tessarine::level
