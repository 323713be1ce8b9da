#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// In an incremental export, takes the converted files of unchanged textures from the cache into the converted copy
/// `targetRoot`. Any other export empties the cache. Follows `saveResourceBase`.
[[nodiscard]] bool copyResourcesFromIncrementalExport(ExportContext& context, const QString& targetRoot);

/// Keeps the export folder and its converted copy in the cache, and what it held before beside them. Follows
/// `transformTextures`, and never fails an export.
bool saveIncrementalExportCopy(ExportContext& context, const QString& pvrFolder);

} // namespace tessarine::exporting
