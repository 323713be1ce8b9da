#pragma once

#include "viewer/games/bubbles/scene/Scenery.h"

namespace tessarine::viewer::bubbles {

/// The numbers that fly from a matched group to the shot, and the sum that rises from there when they have arrived.
class DigitFlyers {
public:
    explicit DigitFlyers(Scenery& scenery) : m_scenery(scenery) {}

    /// A copy of "effdigsc" for each of `sources`, showing `number`. The points are the field's.
    void launch(std::span<const GVec2f> sources, GVec2f landing, int number, int sum);
    /// A copy of "effdigsc2" for the oldest sum that has not been shown.
    void showSum();
    void clear() { m_sums.clear(); }

private:
    struct Flyer {
        const char* templateKey;
        GVec2f from;
        std::optional<GVec2f> to;
        int value;
        /// Its commands without an object address the game.
        bool addressesGame;
    };
    struct Sum {
        GVec2f point;
        int value;
    };

    void fly(const Flyer& flyer);

    Scenery& m_scenery;
    std::deque<Sum> m_sums;
};

} // namespace tessarine::viewer::bubbles
