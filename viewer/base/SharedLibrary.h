#pragma once

#include <string>

namespace tessarine::viewer {

// Libraries that the game loads only when it needs them, and does without where they are missing. They stay loaded.

/// Null when it is not installed.
[[nodiscard]] void* openSharedLibrary(const std::string& file);
/// Null when the library has no such function.
[[nodiscard]] void* findFunction(void* library, const char* name);

} // namespace tessarine::viewer
