#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Fills the table of files. Hit masks, and in a release all files in sub-folders, move to the root of their pack's
/// folder under a numbered name.
[[nodiscard]] bool moveAtlasses(ExportContext& context);

} // namespace tessarine::exporting
