#pragma once

// The tasks of a task organizer in a file of their own.

#include "project/model/special/SpecialData.h"
#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Writes `tasks` as "item.expobj" into the folder. A failure is reported.
bool exportTask(ProjectDataManager& storage, const SpecialData& taskOrganizer, const std::vector<SpecialBlock>& tasks,
                const QString& folder);

/// The tasks in such a file, for the caller to add. Nothing when it cannot be read, which is reported.
[[nodiscard]] std::optional<std::vector<SpecialBlock>> importTasks(const SpecialData& taskOrganizer,
                                                                   const QString& path);

/// Whether the ids in such a file mean what they mean in the open project.
[[nodiscard]] bool isFromOpenProject(ProjectDataManager& storage, const QString& path);

} // namespace tessarine::level
