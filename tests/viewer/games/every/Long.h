#pragma once

#include "viewer/base/Text.h"

#include <cstdint>
#include <cstdlib>

namespace tessarine::test {

/// A number from the environment, for the long form of a random test.
inline int longForm(const char* variable, int usual) {
    const char* text = std::getenv(variable);
    return text ? viewer::toInt(text) : usual;
}
inline std::uint32_t firstSeed() {
    return static_cast<std::uint32_t>(longForm("TESSARINE_GAMES_SEED", 1));
}

} // namespace tessarine::test
