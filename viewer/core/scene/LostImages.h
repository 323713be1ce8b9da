#pragma once

#include <string>

namespace tessarine::viewer {

class GObject;

/// Whether a saved value of a parameter names an image that an update of the game has deleted. The designer's value
/// counts then.
[[nodiscard]] bool isLostImage(GObject& object, const std::string& path, const std::string& value);

} // namespace tessarine::viewer
