#pragma once

// The pieces that LevelComposer's dialogs are put together from.

#include <QBoxLayout>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QToolButton>

#include <functional>

namespace tessarine::level {

template <typename Widget>
Widget* named(Widget* widget, const char* name) {
    widget->setObjectName(name);
    return widget;
}

/// Widgets one after the other; a null one stands for stretching space.
QBoxLayout* boxOf(QBoxLayout::Direction direction, std::initializer_list<QWidget*> widgets);
QWidget* row(std::initializer_list<QWidget*> widgets);
/// A page with margins.
QWidget* column(std::initializer_list<QWidget*> widgets);
QGroupBox* group(const QString& title, std::initializer_list<QWidget*> widgets);
/// Captioned rows; a row without a caption takes the whole width.
QWidget* form(std::initializer_list<std::pair<QString, QWidget*>> rows);
QLineEdit* readOnlyLine(const QString& text);
QToolButton* toolButton(const char* name, const QString& iconName, const QString& tip, std::function<void()> action);

/// Titles the dialog and stacks the widgets in it, above buttons that accept and reject it.
QDialogButtonBox& fillDialog(QDialog& dialog, const QString& title, std::initializer_list<QWidget*> widgets,
                             QDialogButtonBox::StandardButtons buttons = QDialogButtonBox::Ok |
                                                                         QDialogButtonBox::Cancel);

/// A line of explanation and a rule above `content`.
[[nodiscard]] QWidget* headedPage(const QString& info, QWidget* content);

/// A text in the middle, with room around it.
[[nodiscard]] QLabel* centredLabel(const QString& text);

} // namespace tessarine::level
