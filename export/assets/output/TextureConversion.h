#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Converts the textures in that "imgs" folder for the platform, and follows their new names in the records.
[[nodiscard]] bool transformTextures(ExportContext& context, const QString& resourceFolder);

} // namespace tessarine::exporting
