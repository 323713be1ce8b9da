#pragma once

// What makes random tests longer, and different: TESSARINE_RUNS and TESSARINE_SEED.

#include <charconv>
#include <cstdlib>
#include <cstring>
#include <numeric>
#include <vector>

namespace tessarine::test {

inline unsigned numberFromEnvironment(const char* variable, unsigned usual) {
    if (const char* text = std::getenv(variable))
        std::from_chars(text, text + std::strlen(text), usual);
    return usual;
}

inline unsigned firstSeed() {
    return numberFromEnvironment("TESSARINE_SEED", 1);
}
inline unsigned runsOr(unsigned usual) {
    return numberFromEnvironment("TESSARINE_RUNS", usual);
}

/// The usual seeds, or as many fresh ones in a row as the environment wants.
inline std::vector<unsigned> seedsOr(std::vector<unsigned> usual) {
    std::vector<unsigned> fresh(runsOr(0));
    std::iota(fresh.begin(), fresh.end(), firstSeed());
    return fresh.empty() ? usual : fresh;
}

} // namespace tessarine::test
