#pragma once

#include <filesystem>

namespace tessarine::viewer {

/// Also for a folder. What cannot be looked at counts as missing.
[[nodiscard]] inline bool fileExists(const std::filesystem::path& path) {
    std::error_code ignored;
    return std::filesystem::exists(path, ignored);
}

} // namespace tessarine::viewer
