#pragma once

#include <cstdio>
#include <string>

namespace tessarine::plugin {

/// Writes to the game's standard output at once, since some texts have no line end.
inline void print(const std::string& text) {
    std::fputs(text.c_str(), stdout);
    std::fflush(stdout);
}

inline void printFailure(const std::string& step, int error) {
    print(step + " failed: " + std::to_string(error) + '\n');
}

} // namespace tessarine::plugin
