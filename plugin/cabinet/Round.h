#pragma once

#include "plugin/cabinet/Countdown.h"

namespace tessarine::plugin {

/// What the game shares with whoever plays the server's part, the real one or the plug-in itself.
struct Round {
    explicit Round(Countdown::Pause pause = Countdown::waitOneSecond) : countdown(events, std::move(pause)) {}

    EventRing events;
    Countdown countdown;
    std::atomic<bool> firstPlay = false;
};

} // namespace tessarine::plugin
