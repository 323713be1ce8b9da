#pragma once

class QAbstractItemView;

namespace tessarine {

/// What becomes of a cell's editor once its text has been taken over.
enum class AfterCommit { KeepEditor, CloseEditor };

/// Takes over what is being typed in the current cell of a view, if anything is.
void commitOpenEditor(QAbstractItemView& view, AfterCommit after);

} // namespace tessarine
