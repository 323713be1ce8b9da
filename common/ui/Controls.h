#pragma once

// The pieces that the forms of every program are put together from. A control takes its object name first.

#include <QBoxLayout>
#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QDoubleSpinBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QSlider>
#include <QSpinBox>
#include <QToolButton>

#include <functional>
#include <initializer_list>
#include <utility>

class QDialog;
class QScrollArea;
class QTableWidget;

namespace tessarine {

inline constexpr auto kSpinBoxChanged = qOverload<int>(&QSpinBox::valueChanged);
inline constexpr auto kDoubleSpinBoxChanged = qOverload<double>(&QDoubleSpinBox::valueChanged);
inline constexpr auto kComboBoxChanged = qOverload<int>(&QComboBox::currentIndexChanged);

template <typename Widget>
Widget* withName(Widget* widget, const QString& name) {
    widget->setObjectName(name);
    return widget;
}

template <typename Widget, typename... Arguments>
[[nodiscard]] Widget* named(const QString& name, Arguments&&... arguments) {
    return withName(new Widget(std::forward<Arguments>(arguments)...), name);
}

/// A check box or radio button that starts switched on.
template <typename Button>
[[nodiscard]] Button* checked(const QString& name, const QString& text) {
    auto* button = named<Button>(name, text);
    button->setChecked(true);
    return button;
}

[[nodiscard]] QSpinBox* spinBox(const QString& name, int minimum, int maximum, const QString& suffix = {});
[[nodiscard]] QDoubleSpinBox* doubleSpinBox(const QString& name, double minimum, double maximum, int decimals);
[[nodiscard]] QComboBox* comboBox(const QString& name, const QStringList& items);
[[nodiscard]] QSlider* slider(const QString& name, int minimum, int maximum, int value);
[[nodiscard]] QToolButton* toolButton(const QString& name, const QString& iconName, const QString& toolTip);
/// A framed tool button that runs `action`; without an icon it shows its tool tip as its text.
[[nodiscard]] QToolButton* actionButton(const QString& name, const QString& iconName, const QString& toolTip,
                                        std::function<void()> action);
/// Then the next row is current, or else the last one.
void removeCurrentRow(QTableWidget& table);
[[nodiscard]] QLineEdit* readOnlyLine(const QString& text);
/// A text in the middle, with room around it.
[[nodiscard]] QLabel* centredLabel(const QString& text);

/// Turns a spin box into a display of its value.
void makeDisplay(QAbstractSpinBox& box);

/// A cell of a layout: a widget, a layout, or `kStretch`.
struct Cell {
    constexpr Cell() = default;
    Cell(QWidget* content) : widget(content) {}
    Cell(QLayout* content) : layout(content) {}

    QWidget* widget = nullptr;
    QLayout* layout = nullptr;
};
inline constexpr Cell kStretch;

[[nodiscard]] QBoxLayout* row(std::initializer_list<Cell> cells);
[[nodiscard]] QBoxLayout* column(std::initializer_list<Cell> cells);
/// A row that goes on below where the window is too narrow for it. It takes no `kStretch`.
[[nodiscard]] QLayout* wrappingRow(std::initializer_list<Cell> cells);
/// Rows of a label and its field; an empty label gives the field the whole row.
[[nodiscard]] QFormLayout* form(std::initializer_list<std::pair<QString, QWidget*>> rows);
[[nodiscard]] QGroupBox* group(const QString& name, const QString& title, QLayout* content);
[[nodiscard]] QGroupBox* group(const QString& title, std::initializer_list<Cell> cells);
[[nodiscard]] QWidget* tabs(std::initializer_list<std::pair<QString, QLayout*>> pages);

// The same layouts inside a widget, to be hidden, disabled or handed to a container as a whole. A column is a page and
// has margins; the other two have none.
[[nodiscard]] QWidget* rowWidget(std::initializer_list<Cell> cells);
[[nodiscard]] QWidget* columnWidget(std::initializer_list<Cell> cells);
[[nodiscard]] QWidget* formWidget(std::initializer_list<std::pair<QString, QWidget*>> rows);

/// Scroll bars for what may not fit its window, and nothing else to see.
[[nodiscard]] QScrollArea* scrollable(QWidget* content);

/// A line of explanation and a rule above `content`.
[[nodiscard]] QWidget* headedPage(const QString& info, QWidget* content);

/// "OK" and "Cancel", wired to the dialog.
[[nodiscard]] QDialogButtonBox* okCancelButtons(QDialog& dialog);
/// Titles the dialog and stacks the cells in it, above buttons that accept and reject it.
QDialogButtonBox& fillDialog(QDialog& dialog, const QString& title, std::initializer_list<Cell> cells,
                             QDialogButtonBox::StandardButtons buttons = QDialogButtonBox::Ok |
                                                                         QDialogButtonBox::Cancel);

/// Marks a button for the application's style sheet to highlight.
void setButtonActive(QWidget& button, bool active);

/// Sets a spin box or slider without its signals.
template <typename Control, typename Value>
void setQuietly(Control& control, Value value) {
    const QSignalBlocker blocker(&control);
    control.setValue(value);
}

} // namespace tessarine
