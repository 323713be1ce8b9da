/*
 * Builds named controls, layouts and whole pages, so that a form can be written as one nested
 * expression. Controls and layouts are created without a parent; they get one when a `Cell` or a
 * page places them in a layout that belongs to a widget. The layout functions share `filled`, and
 * the variants that return a widget wrap the same layouts with `holding`. Whatever is never placed
 * stays with the caller.
 */
#include "common/ui/Controls.h"

#include "common/ui/DecimalSpinBox.h"
#include "common/ui/Icons.h"
#include "common/ui/WrappingRow.h"

#include <QDialog>
#include <QScrollArea>
#include <QTabWidget>
#include <QTableWidget>

namespace tessarine {

namespace {

/// The largest size of a file has as many letters.
constexpr char kWidestDisplay[] = "1023.9 Mb  ";
constexpr int kLabelMargin = 12;

// A cell with neither widget nor layout becomes a stretch: {label, kStretch, button} pushes the
// button to the far end. A cell made from a null pointer does the same.
QBoxLayout* filled(QBoxLayout* layout, std::initializer_list<Cell> cells) {
    for (const Cell& cell : cells) {
        if (cell.widget)
            layout->addWidget(cell.widget);
        else if (cell.layout)
            layout->addLayout(cell.layout);
        else
            layout->addStretch();
    }
    return layout;
}

// Setting the layout also makes the widgets in it children of the holder, so they are shown,
// disabled and deleted with it.
QWidget* holding(QLayout* content) {
    auto* holder = new QWidget;
    holder->setLayout(content);
    return holder;
}

QLayout* withoutMargins(QLayout* layout) {
    layout->setContentsMargins({});
    return layout;
}

} // namespace

QSpinBox* spinBox(const QString& name, int minimum, int maximum, const QString& suffix) {
    auto* box = named<QSpinBox>(name);
    box->setRange(minimum, maximum);
    box->setSuffix(suffix);
    return box;
}

QDoubleSpinBox* doubleSpinBox(const QString& name, double minimum, double maximum, int decimals) {
    auto* box = named<DecimalSpinBox>(name);
    // The box rounds its bounds to this many decimals: with 2, a minimum of 0.126 becomes 0.13.
    box->setDecimals(decimals);
    box->setRange(minimum, maximum);
    return box;
}

QComboBox* comboBox(const QString& name, const QStringList& items) {
    auto* box = named<QComboBox>(name);
    box->addItems(items);
    return box;
}

QSlider* slider(const QString& name, int minimum, int maximum, int value) {
    auto* control = named<QSlider>(name, Qt::Horizontal);
    // The range has to come first. A new slider goes from 0 to 99, so a value of 150 would be cut
    // to 99 before a maximum of 200 applied.
    control->setRange(minimum, maximum);
    control->setValue(value);
    return control;
}

QToolButton* toolButton(const QString& name, const QString& iconName, const QString& toolTip) {
    auto* button = named<QToolButton>(name);
    button->setIcon(icon(iconName));
    button->setToolTip(toolTip);
    button->setAutoRaise(true);
    return button;
}

QToolButton* actionButton(const QString& name, const QString& iconName, const QString& toolTip,
                          std::function<void()> action) {
    auto* button = named<QToolButton>(name);
    // With the default button style this text shows only while there is no icon.
    button->setText(toolTip);
    button->setToolTip(toolTip);
    if (!iconName.isEmpty())
        button->setIcon(icon(iconName));
    // No context object is given, so `action` stays connected as long as the button exists.
    // Whatever it refers to must live as long.
    QObject::connect(button, &QToolButton::clicked, std::move(action));
    return button;
}

void removeCurrentRow(QTableWidget& table) {
    // Read before the removal, which may move the current cell. It is -1 when no cell is current.
    const int row = table.currentRow();
    if (row < 0)
        return;
    table.removeRow(row);
    // Of three rows, removing row 0 leaves 0 current, while removing row 2 gives min(2, 1) = 1.
    // After the last remaining row the result is -1, which leaves no cell current.
    table.setCurrentCell(std::min(row, table.rowCount() - 1), 0);
}

QLineEdit* readOnlyLine(const QString& text) {
    auto* line = new QLineEdit(text);
    line->setReadOnly(true);
    return line;
}

QLabel* centredLabel(const QString& text) {
    auto* label = named<QLabel>("label", text);
    label->setAlignment(Qt::AlignCenter);
    label->setMargin(kLabelMargin);
    return label;
}

void makeDisplay(QAbstractSpinBox& box) {
    box.setReadOnly(true);
    box.setButtonSymbols(QAbstractSpinBox::NoButtons);
    box.setAlignment(Qt::AlignCenter);
    // Measured with the font the box has now; a larger font set later does not widen it.
    box.setMinimumWidth(box.fontMetrics().horizontalAdvance(kWidestDisplay));
}

QBoxLayout* row(std::initializer_list<Cell> cells) {
    return filled(new QHBoxLayout, cells);
}

QBoxLayout* column(std::initializer_list<Cell> cells) {
    return filled(new QVBoxLayout, cells);
}

QLayout* wrappingRow(std::initializer_list<Cell> cells) {
    auto* layout = new WrappingRow;
    // There is no branch for an empty cell here: `kStretch` would reach `addLayout` as a null
    // pointer.
    for (const Cell& cell : cells) {
        if (cell.widget)
            layout->addWidget(cell.widget);
        else
            layout->addLayout(cell.layout);
    }
    return layout;
}

QFormLayout* form(std::initializer_list<std::pair<QString, QWidget*>> rows) {
    auto* layout = new QFormLayout;
    for (const auto& [label, field] : rows) {
        if (label.isEmpty())
            layout->addRow(field);
        else
            layout->addRow(label, field);
    }
    return layout;
}

QGroupBox* group(const QString& name, const QString& title, QLayout* content) {
    auto* box = named<QGroupBox>(name, title);
    box->setLayout(content);
    return box;
}

QGroupBox* group(const QString& title, std::initializer_list<Cell> cells) {
    // The group gets an empty object name, so it cannot be looked up or styled by name.
    return group({}, title, column(cells));
}

QWidget* tabs(std::initializer_list<std::pair<QString, QLayout*>> pages) {
    auto* widget = named<QTabWidget>("tabWidget");
    for (const auto& [title, content] : pages)
        widget->addTab(holding(content), title);
    return widget;
}

QWidget* rowWidget(std::initializer_list<Cell> cells) {
    return holding(withoutMargins(row(cells)));
}

QWidget* columnWidget(std::initializer_list<Cell> cells) {
    return holding(column(cells));
}

QWidget* formWidget(std::initializer_list<std::pair<QString, QWidget*>> rows) {
    return holding(withoutMargins(form(rows)));
}

QScrollArea* scrollable(QWidget* content) {
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    // Lets the content grow with the area; scroll bars come only when the area is smaller than the
    // content's minimum size.
    area->setWidgetResizable(true);
    area->setWidget(content);
    // What lies behind, such as a tab's page, shows through.
    area->viewport()->setAutoFillBackground(false);
    // `setWidget` switches this on for its widget, so it has to be switched off afterwards.
    content->setAutoFillBackground(false);
    return area;
}

QWidget* headedPage(const QString& info, QWidget* content) {
    auto* rule = named<QFrame>("topLine");
    rule->setFrameShape(QFrame::HLine);
    rule->setFrameShadow(QFrame::Sunken);
    QBoxLayout* layout = column({named<QLabel>("infoLabel", info), rule});
    // The stretch factor gives all spare height to the content and keeps the text and the rule at
    // the top.
    layout->addWidget(content, 1);
    return holding(withoutMargins(layout));
}

QDialogButtonBox* okCancelButtons(QDialog& dialog) {
    auto* buttons = named<QDialogButtonBox>("buttonBox", QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    return buttons;
}

QDialogButtonBox& fillDialog(QDialog& dialog, const QString& title, std::initializer_list<Cell> cells,
                             QDialogButtonBox::StandardButtons buttons) {
    dialog.setWindowTitle(title);
    QDialogButtonBox* box = okCancelButtons(dialog);
    // Replaces the OK and Cancel that `okCancelButtons` has put in. The connections are to the
    // signals of the box, not of a button, so they hold for other sets too: a lone Close button
    // still rejects the dialog.
    box->setStandardButtons(buttons);
    QBoxLayout* layout = column(cells);
    dialog.setLayout(layout);
    // Added after the cells, so that the buttons stay at the bottom even if the last cell is a
    // stretch.
    layout->addWidget(box);
    return *box;
}

void setButtonActive(QWidget& button, bool active) {
    const QString sheet = active ? "button_active" : "";
    // Setting a style sheet makes Qt work out the button's style again, even if the text is the
    // same. The comparison makes repeated calls cheap.
    if (button.styleSheet() != sheet)
        button.setStyleSheet(sheet);
}

} // namespace tessarine
