#pragma once

#include "common/files/Entries.h"

namespace tessarine::viewer {

/// Also for a folder. What cannot be looked at counts as missing.
[[nodiscard]] inline bool fileExists(const std::filesystem::path& path) {
    return std::filesystem::exists(statusAt(path));
}

} // namespace tessarine::viewer
