#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"

namespace tessarine::viewer::dragbox {

/// How the tokens of a level come in.
enum class Appearance { GrowFromTop, GrowInPlace, Drop };

/// The rules and timings of a drag box. Times are in milliseconds.
struct GDragBoxParams {
    GDragBoxParams() = default;
    explicit GDragBoxParams(const GData& params);

    /// The points for deleting that many boxes at once.
    [[nodiscard]] double gain(int count) const;

    int cols = 7;
    int rows = 8;
    /// For a board of at least this size and for these runs. Any other gets an even one.
    std::string layout = "|0,0,0,0,0,0,0|0,0,0,1,0,0,0|0,0,6,5,1,0,0|0,0,1,1,5,0,4|0,6,5,3,1,1,4|0,1,1,3,2,2,3|"
                         "6,3,3,2,3,4,4|1,2,2,3,4,4,3|";
    int steps = 1000;
    int runLength = 3;
    bool doublesScore = false;
    float scoreFactor = 1;
    int baseScore = 100;
    bool goalIsClear = true;
    int goalScore = 0;
    /// In cells a second.
    float speed = 4;
    float acceleration = 0.25F;
    Appearance appearance = Appearance::GrowFromTop;
    float preAppearTime = 1000;
    float appearTime = 1000;
    float preDisappearTime = 1000;
    float disappearTime = 1000;
    float deleteDelay = 200;
};

} // namespace tessarine::viewer::dragbox
