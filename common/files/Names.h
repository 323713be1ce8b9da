#pragma once

#include "common/files/Paths.h"

namespace tessarine {

/// `text`, with "_" in place of what keeps `isPortableName` from taking it. Empty only for an empty text.
[[nodiscard]] std::string portableName(std::string_view text);

} // namespace tessarine
