#pragma once

// The tasks of a task organizer in a file of their own.

#include "project/model/special/SpecialData.h"
#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Writes `tasks` as "item.expobj" into the folder. A failure is reported.
bool exportTask(ProjectDataManager& storage, const SpecialData& taskOrganizer, const std::vector<SpecialBlock>& tasks,
                const QString& folder);

struct ImportedTasks {
    SpecialData::Blocks tasks;
    /// A line for each id that was cleared, since the tasks are another project's.
    QStringList cleared;
};

/// The tasks of one kind in such a file, for the caller to add. Nothing when it cannot be read, which is reported.
[[nodiscard]] std::optional<ImportedTasks> importTasks(ProjectDataManager& storage, const SpecialData& taskOrganizer,
                                                       const QString& kind, const QString& path);

} // namespace tessarine::level
