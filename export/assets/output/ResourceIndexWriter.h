#pragma once

// Writing a build's resource base. Both forms also map the models of the "viewer.db" above the file's folder onto
// their textures, which must happen once for each copy of that database.

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// The base of the export folder, with the time stamps that a later export compares.
[[nodiscard]] bool saveResourceBase(ExportContext& context);
/// The base of the converted copy, which the Viewer plays. It also finishes the downloadable packs that it lists.
[[nodiscard]] bool saveResourceBaseTo(ExportContext& context, const QString& path);

} // namespace tessarine::exporting
