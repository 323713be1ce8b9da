/*
 * Copies the words after the program's name, as `main` got them.
 */
#include "common/desktop/Arguments.h"

namespace tessarine {

std::vector<std::string> programArguments(int argc, char** argv) {
    return {argv + 1, argv + argc};
}

} // namespace tessarine
