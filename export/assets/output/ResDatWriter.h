#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Whether the settings keep the file out of "res.dat".
[[nodiscard]] bool staysLoose(const ExportSettings& settings, const ExportFile& file);

/// Names the pictures that a browser loads itself after their content, for the sake of its cache, and notes that they
/// stay beside "res.dat". The packing does it for those that are left, which is too late for an index that it packs.
void keepImagesExternal(ExportContext& context, const QString& resourceFolder);

/// Moves the files of that "imgs" folder, and of the pack folders beside it, into one "res.dat" for each pack.
[[nodiscard]] bool packAllResourcesRelease(ExportContext& context, const QString& resourceFolder);

} // namespace tessarine::exporting
