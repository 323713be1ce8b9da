/*
 * Hands out the source and build folders that macros fix at compile time.
 */
#include "tests/support/files/TestFolders.h"

namespace tessarine::test {

std::filesystem::path sourceFolder() {
    return TESSARINE_SOURCE_DIR;
}

std::filesystem::path binFolder() {
    return TESSARINE_BIN_DIR;
}

} // namespace tessarine::test
