#pragma once

#include "export/assets/state/ExportReporter.h"

namespace tessarine::exporting {

// Neither asks anything, so that an unattended export goes on.
/// Names the files that a build has to do without.
void warnOfMissing(ExportReporter& reporter, const QStringList& files);
/// Names the files that a build has although the game can do nothing with them.
void warnOfDamaged(ExportReporter& reporter, const QStringList& files);
/// Names the pictures that AssetComposer has not seen since another program has changed their size.
void warnOfNewSizes(ExportReporter& reporter, const QStringList& files);

} // namespace tessarine::exporting
