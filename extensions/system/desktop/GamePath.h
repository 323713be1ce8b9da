#pragma once

#include <filesystem>

namespace tessarine::extensions {

/// The path that a game names in UTF-8, as on a phone. On Windows it may also be one that the system has given the game
/// in the local code page.
[[nodiscard]] std::filesystem::path gamePath(const char* name);

} // namespace tessarine::extensions
