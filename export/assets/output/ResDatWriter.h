#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Whether the settings keep the file out of "res.dat".
[[nodiscard]] bool staysLoose(const ExportSettings& settings, const ExportFile& file);

/// Notes which pictures will stay beside "res.dat", for an index that is written before that.
void markExternalImages(ExportContext& context);

/// Moves the files of that "imgs" folder, and of the pack folders beside it, into one "res.dat" for each pack.
[[nodiscard]] bool packAllResourcesRelease(ExportContext& context, const QString& resourceFolder);

} // namespace tessarine::exporting
