#pragma once

class QAbstractItemView;
class QObject;

namespace tessarine {

/// What becomes of a cell's editor once its text has been taken over.
enum class AfterCommit { KeepEditor, CloseEditor };

/// Takes over what is being typed in the current cell of a view, if anything is.
void commitOpenEditor(QAbstractItemView& view, AfterCommit after);

/// Notes that the editor stays open during a save or a look elsewhere.
void noteLeftOpen(QObject& editor);
/// Whether it is a number in which nothing has been typed since. Mostly it was finished, so the next click selects it
/// whole, as the one that opened it did. Asked again, it is false.
[[nodiscard]] bool isLeftNumber(QObject& editor);

} // namespace tessarine
