/*
 * Takes the bytes of the name as the path unchanged, and null as an empty path.
 */
#include "extensions/system/desktop/GamePath.h"

namespace tessarine::extensions {

std::filesystem::path gamePath(const char* name) {
    return name ? name : "";
}

} // namespace tessarine::extensions
