#pragma once

#include <string_view>

namespace tessarine::viewer {

/// As a person sees it: "ольга" equals "Ольга". `toUpper` knows only ASCII letters.
[[nodiscard]] bool equalsButForCase(std::string_view text, std::string_view other);

} // namespace tessarine::viewer
