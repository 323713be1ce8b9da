#pragma once

// The tasks of a task organizer in a file of their own.

#include "project/model/levels/LevelData.h"

namespace tessarine::level {

/// Writes `tasks` as "item.expobj" into the folder. A failure is reported.
bool exportTask(const LevelData& taskOrganizer, const std::vector<LevelBlock>& tasks, const QString& folder);

/// The tasks in such a file, for the caller to add. Nothing when it cannot be read, which is reported.
[[nodiscard]] std::optional<std::vector<LevelBlock>> importTasks(const LevelData& taskOrganizer, const QString& path);

} // namespace tessarine::level
