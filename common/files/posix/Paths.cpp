/*
 * Paths are plain bytes here, so text passes through unchanged in both directions and every name
 * is accepted.
 */
#include "common/files/Paths.h"

namespace tessarine {

namespace fs = std::filesystem;

fs::path pathFromUtf8(std::string_view text) {
    return text;
}

std::string pathToUtf8(const fs::path& path) {
    return path.native();
}

std::string errorText(std::error_code error) {
    return error.message();
}

bool canNameEntry(std::string_view) {
    return true;
}

} // namespace tessarine
