#pragma once

#include "common/files/ResolvedPath.h"

namespace tessarine::viewer {

/// Also for a folder. What cannot be looked at counts as missing.
[[nodiscard]] inline bool fileExists(const std::filesystem::path& path) {
    return isStored(path);
}

} // namespace tessarine::viewer
