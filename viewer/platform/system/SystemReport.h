#pragma once

#include <string>

namespace tessarine::viewer {

/// The first part of "viewer.info", which helps with a player's complaint.
[[nodiscard]] std::string systemReport(int screenWidth, int screenHeight, int bitsPerPixel);

/// The report's line for a processor, given the number that Windows has for its type.
[[nodiscard]] std::string processorTypeLine(unsigned long type);

} // namespace tessarine::viewer
