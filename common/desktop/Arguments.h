#pragma once

#include <string>
#include <vector>

namespace tessarine {

/// What the program was started with, in UTF-8 and without its own name. Takes what `main` got.
[[nodiscard]] std::vector<std::string> programArguments(int argc, char** argv);

} // namespace tessarine
