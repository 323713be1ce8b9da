#pragma once

// Texts of a project are shown as they are. Taken for markup, they could bring links and load files.

class QApplication;
class QString;
class QStyleOptionViewItem;

namespace tessarine {

/// Has every label, and so every message box, show its text as it is, unless it asks for markup by itself.
void showLabelsPlainly(QApplication& application);

/// For a text that may look like markup.
[[nodiscard]] QString plainToolTip(const QString& text);
/// For an explanation, which may be longer than the screen is wide: only markup gets several lines.
[[nodiscard]] QString wrappedToolTip(const QString& text);

/// A copied line or cell of a table ends in a line break, which is no part of its text.
[[nodiscard]] QString withoutLineEnd(QString text);

/// Has the text of a cell begin on the side that its own language does, whatever the window's.
void setOwnDirection(QStyleOptionViewItem& cell);

} // namespace tessarine
