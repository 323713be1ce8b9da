#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Whether the settings keep the file out of "res.dat".
[[nodiscard]] bool staysLoose(const ExportSettings& settings, const ExportFile& file);

/// Leaves the pictures that a browser loads itself beside "res.dat", named after their content for the sake of its
/// cache. An index that is written before that needs it first.
void keepImagesExternal(ExportContext& context, const QString& resourceFolder);

/// Moves the files of that "imgs" folder, and of the pack folders beside it, into one "res.dat" for each pack.
[[nodiscard]] bool packAllResourcesRelease(ExportContext& context, const QString& resourceFolder);

} // namespace tessarine::exporting
