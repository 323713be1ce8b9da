#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// For an export that has taken over the resources of an earlier one. False, with a report that names them, when they
/// lack some that the build needs.
[[nodiscard]] bool holdsSelectedResources(ExportContext& context);

} // namespace tessarine::exporting
