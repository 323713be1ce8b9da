#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Packs the exported pictures into atlas pages, pads those that stay single, and writes "packingLog.txt".
[[nodiscard]] bool createTextureAtlasses(ExportContext& context, bool colorCorrosion);

} // namespace tessarine::exporting
