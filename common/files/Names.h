#pragma once

#include "common/files/Paths.h"

namespace tessarine {

/// `text`, with "_" in place of what keeps `isPortableName` from taking it. Empty only for an empty text.
[[nodiscard]] std::string portableName(std::string_view text);

/// Whether a version control would take a folder of this name for its own, and obey the settings in it. So none is made
/// because a project says so.
[[nodiscard]] bool isVersionControl(std::string_view name);

} // namespace tessarine
