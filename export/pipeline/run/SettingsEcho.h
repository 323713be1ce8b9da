#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// The lines at the head of the run's log that say what was asked for.
[[nodiscard]] QStringList settingsEcho(const ExportContext& context);

} // namespace tessarine::exporting
