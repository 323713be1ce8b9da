#pragma once

#include "viewer/base/IGColor.h"

#include <optional>

namespace tessarine::viewer {

/// What the user has set in the debug tools. It outlives their widgets, which a reload destroys.
struct DebugSwitches {
    /// Of the debug texts and tables.
    [[nodiscard]] IGColor panelColor() const {
        const auto channel = [](bool on) { return on ? kWhite.r : kBlack.r; };
        return {channel(red), channel(green), channel(blue)};
    }
    /// White, red, green, blue, black and white again.
    void cyclePanelColour() {
        if (red == green && green == blue) {
            green = blue = !red;
            red = true;
        } else {
            blue = !red && green;
            green = red;
            red = false;
        }
    }

    bool panelShown = false;
    bool helpShown = false;
    bool statsShown = false;
    bool mouseInfoShown = false;
    bool deviceInfoShown = false;
    bool statesShown = false;
    bool flyersShown = false;
    bool logShown = false;
    bool logPaused = false;
    bool historyShown = false;
    bool red = true;
    bool green = true;
    bool blue = false;
    bool crashRequested = false;
    std::optional<int> device;
    int languageRow = 0;
    /// The number of save slots, which a restored slot must not take back with it.
    std::optional<int> saveCount;
};

} // namespace tessarine::viewer
