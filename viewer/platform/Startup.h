#pragma once

#include <span>
#include <string>

namespace tessarine::viewer {

/// The whole life of the Viewer, for the arguments after the program's name. Gives the exit code.
[[nodiscard]] int start(std::span<const std::string> arguments);

} // namespace tessarine::viewer
