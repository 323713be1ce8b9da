#pragma once

#include <string>

namespace tessarine::viewer {

/// The first part of "viewer.info", which helps with a player's complaint.
[[nodiscard]] std::string systemReport(int screenWidth, int screenHeight, int bitsPerPixel);

} // namespace tessarine::viewer
