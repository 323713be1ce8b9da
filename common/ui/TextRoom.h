#pragma once

class QDialog;
class QPlainTextEdit;
class QTableView;
class QTreeView;
class QWidget;

// Sizes that follow from a widget's font. A number of pixels would cut off the letters of a larger one.

namespace tessarine {

/// The width of that many letters, with the frame around them.
[[nodiscard]] int widthOfLetters(const QWidget& widget, int letters);

/// For a dialog whose layout is a column. A minimum width of its own would hold also where its texts need more.
void setLeastWidth(QDialog& dialog, int width);

/// Shows that many lines at once.
void setVisibleLines(QPlainTextEdit& edit, int lines);

/// Has a tree of names scroll to what is wider than itself, where it would end the name with dots.
void scrollToLongNames(QTreeView& tree);

/// Makes each row as high as a line of text.
void setCompactRows(QTableView& table);

} // namespace tessarine
