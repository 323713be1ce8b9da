#pragma once

// How the history log words an edit.

#include "levelcomposer/history/HistoryEntry.h"

#include <QStringList>

namespace tessarine::level {

/// "unknown" for a number that has no name.
[[nodiscard]] QString actionName(HistoryAction action);
/// Whether the log has a number for the action.
[[nodiscard]] bool isLogged(HistoryAction action);
/// The action's number and name, then its details if it has any.
[[nodiscard]] QStringList recordTexts(const HistoryEntry& entry);

} // namespace tessarine::level
