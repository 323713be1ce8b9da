#pragma once

// The questions and warnings around the files in which tasks travel between organizers.

#include "levelcomposer/editors/EditorServices.h"
#include "levelcomposer/exchange/TaskExchange.h"

namespace tessarine::level {

/// Asks for a folder, and makes one inside it that is named after `name` and the time. Empty when the user calls it
/// off, and after a failure, which is reported.
[[nodiscard]] QString makeTaskExportFolder(const EditorServices& services, const QString& name);

/// Asks for a task file. Empty when the user calls it off.
[[nodiscard]] QString chooseTaskFile(const EditorServices& services);
/// The tasks of a file that holds at least one of that kind. A failure is reported.
[[nodiscard]] std::optional<ImportedTasks> readTaskFile(const EditorServices& services, const SpecialData& organizer,
                                                        const QString& kind, const QString& path);

} // namespace tessarine::level
