#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Moves the files of resources that belong to a pack into that pack's folder.
[[nodiscard]] bool packScreens(ExportContext& context);

} // namespace tessarine::exporting
