#pragma once

// Windows has no file "a?b" or "a.", and takes "nul.txt" for a device. What a project already has is left alone on
// other systems, but what is newly named there should suit colleagues on Windows too.

#include <string>
#include <string_view>

namespace tessarine {

/// Whether every system can have a file of this name.
[[nodiscard]] bool isPortableName(std::string_view name);

/// `text`, with "_" in place of what keeps it from being such a name. Empty only for an empty text.
[[nodiscard]] std::string portableName(std::string_view text);

} // namespace tessarine
