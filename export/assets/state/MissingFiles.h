#pragma once

#include "export/assets/state/ExportReporter.h"

namespace tessarine::exporting {

[[nodiscard]] QString missingFilesText(const QStringList& files);

/// Names the files that a build has to do without. This asks nothing, so that an unattended export goes on.
void warnOfMissing(ExportReporter& reporter, const QStringList& files);

} // namespace tessarine::exporting
