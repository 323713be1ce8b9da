#pragma once

// What several steps do with the files of an export.

#include "common/files/Result.h"
#include "export/assets/state/ExportReporter.h"

#include <functional>

namespace tessarine::exporting {

/// Makes the target's folder, and replaces no file. A failure is also written to the program's log.
Status moveExportFile(const QString& source, const QString& target);

/// Removes the empty sub-folders; one that stays does no harm.
void tidyFolder(const QString& folder);

/// Calls `job` for 0 to `count` - 1 on all cores while this thread keeps the progress going. Starts no further job
/// after a failure or a cancel, and reports the failure of the lowest number.
[[nodiscard]] bool runOnAllCores(ExportReporter& reporter, std::size_t count,
                                 const std::function<Status(std::size_t)>& job);

} // namespace tessarine::exporting
