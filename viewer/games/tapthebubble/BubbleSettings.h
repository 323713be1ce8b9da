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
    /// Scripts may change them from round to round.
    void readNumbers(const GData& params);

    int gameTime = 0;
    int speed = 0;
    int targetScore = 0;
    int amount = 0;
    int priorityWeight = 0;
    int bonusFrequency = 0;

    bool cut = false;
    float speedFactor = 0;
    int bonusSizeTag = 0;
    int penaltyScore = 0;
    int penaltyTime = 0;
    /// The multiplier grows by 1 up to `chainStart`, and then by `chainStep`.
    int chainStart = 0;
    int chainStep = 0;

    bool hasFever = false;
    int feverScore = 0;
    int feverTime = 0;
    int feverAmount = 0;
    float feverFactor = 0;
    int feverWait = 0;
    /// Points a second.
    int feverDrain = 0;

    /// Neither of these two is ever empty.
    std::vector<BubbleType> types;
    std::vector<BubbleSize> sizes;
    std::vector<BubbleBonus> bonuses;
};

} // namespace tessarine::viewer::tapbubble
