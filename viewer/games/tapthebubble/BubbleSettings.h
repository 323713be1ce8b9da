#pragma once

#include "viewer/base/Math.h"
#include "viewer/core/ClassInfo.h"

#include <vector>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::tapbubble {

/// Bubbles of one type look alike and chain.
struct BubbleType {
    static constexpr float kPlainHalfSize = 50;

    int weight = 1;
    int image = kNoId;
    /// Before scaling: the pivot of the image.
    GVec2f halfSize{kPlainHalfSize, kPlainHalfSize};
};

struct BubbleSize {
    int tag = 0;
    int weight = 1;
    float scale = 1;
    int score = 0;
};

/// What a bonus bubble carries: a blast, a change of the time, or both.
struct BubbleBonus {
    int weight = 1;
    int blastRadius = 0;
    float blastFactor = 1;
    int blastCount = 0;
    int refillWait = 0;
    int timeChange = 0;
    int image = kNoId;
    GVec2f offset;
    float scale = 1;
};

/// What the designer wrote, within limits that the game can play. Times are milliseconds.
struct BubbleSettings {
    static constexpr int kMostBubbles = 10'000;

    explicit BubbleSettings(const GData& params);
    /// Reads the values that may change from round to round.
    void readBaseParams(const GData& params);

    int gameTime = 0;
    int speed = 0;
    int targetScore = 0;
    int amount = 0;
    int priorityWeight = 0;
    int bonusFrequency = 0;

    bool cut;
    float speedFactor;
    int bonusSizeTag;
    int penaltyScore;
    int penaltyTime;
    /// The multiplier grows by 1 up to `chainStart`, and then by `chainStep`.
    int chainStart;
    int chainStep;

    bool hasFever;
    int feverScore;
    int feverTime;
    int feverAmount;
    float feverFactor;
    int feverWait;
    /// Points a second.
    int feverDrain;

    /// Neither of these two is ever empty.
    std::vector<BubbleType> types;
    std::vector<BubbleSize> sizes;
    std::vector<BubbleBonus> bonuses;
};

} // namespace tessarine::viewer::tapbubble
