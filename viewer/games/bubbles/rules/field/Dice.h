#pragma once

#include "viewer/base/Random.h"

namespace tessarine::viewer::bubbles {

/// A game's own two streams of random numbers, so that what is only for show does not change the colours dealt.
struct Dice {
    explicit Dice(std::uint32_t seed) : visual(seed), logic(seed) {}

    Random visual;
    Random logic;
};

} // namespace tessarine::viewer::bubbles
