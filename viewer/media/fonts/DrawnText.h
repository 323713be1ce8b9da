#pragma once

#include <string>
#include <string_view>

namespace tessarine::viewer {

/// Marks a text whose characters already stand as they are drawn, with the left-to-right override.
[[nodiscard]] std::string markedAsDrawn(std::string_view text);

/// The characters of a line as a font sets them, from left to right. A display form of the texts base is that already.
[[nodiscard]] std::string drawnText(std::string_view line);

} // namespace tessarine::viewer
