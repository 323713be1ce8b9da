#pragma once

#include "common/environment/Prompts.h"

namespace tessarine::texts {

/// Warns when no file is named, or a missing one that must exist.
[[nodiscard]] bool checkFileChosen(const QString& path, bool mustExist, Prompts& prompts);

} // namespace tessarine::texts
