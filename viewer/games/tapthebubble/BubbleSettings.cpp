/*
 * Reads the parameters of the game into numbers and lists, with defaults for missing values and
 * limits for those out of range. The constructor reads everything. readNumbers() can run again
 * between rounds, because it leaves alone the lists to which the bubbles and the favoured type
 * point.
 */
#include "viewer/games/tapthebubble/BubbleSettings.h"

#include "viewer/base/GData.h"

#include <algorithm>

namespace tessarine::viewer::tapbubble {
namespace {

constexpr int kFeverScore = 20'000;
constexpr int kFeverTime = 5000;

int atLeast(int least, const GData& element, std::string_view key, int fallback = 0) {
    return std::max(element.getInt(key, fallback), least);
}

// The lower limit keeps a round from wanting an empty field, the upper one bounds the loop that
// fills it.
int bubbleCount(const GData& params, std::string_view key, int fallback) {
    return std::clamp(params.getInt(key, fallback), 1, BubbleSettings::kMostBubbles);
}

float scaleOf(const GData& element) {
    return std::max(element.getFloat("scale", 1), 0.0F);
}

BubbleBonus readBonus(const GData& element) {
    // A weight of 0 is allowed here, unlike for types and sizes: such a bonus can come up only as
    // the first of the list, on a draw of 0.
    return {.weight = atLeast(0, element, "weight", 1),
            .blastRadius = atLeast(0, element, "boom_radius"),
            .blastFactor = std::max(element.getFloat("boom_score", 1), 1.0F),
            .blastCount = atLeast(0, element, "boom_count", 10),
            .refillWait = atLeast(0, element, "boom_wait", 500),
            .timeChange = element.getInt("change_time"),
            .image = element.getInt("res", kNoId),
            .offset = {static_cast<float>(element.getInt("dx")), static_cast<float>(element.getInt("dy"))},
            .scale = scaleOf(element)};
}

} // namespace

BubbleSettings::BubbleSettings(const GData& params) {
    readNumbers(params);
    for (const GDataPtr& type : params.findGroup("bubble_type")) {
        if (const int image = type->getInt("res", kNoId); image != kNoId)
            types.push_back({.weight = atLeast(1, *type, "weight"), .image = image});
    }
    for (const GDataPtr& size : params.findGroup("bubble_size"))
        sizes.push_back({size->getInt("tag"), atLeast(1, *size, "weight"), scaleOf(*size), atLeast(0, *size, "score")});
    for (const GDataPtr& bonus : params.findGroup("bubble_bonus"))
        bonuses.push_back(readBonus(*bonus));
    // The picks need at least one entry in each list. The defaults are a plain box and a size of
    // scale 1 that scores nothing.
    if (types.empty())
        types.emplace_back();
    if (sizes.empty())
        sizes.emplace_back();
}

void BubbleSettings::readNumbers(const GData& params) {
    cut = params.getBool("cut", true);
    speedFactor = std::max(params.getFloat("object_speed_multipl", 1), 1.0F);
    bonusSizeTag = atLeast(0, params, "bonus_scale_tag");
    penaltyScore = atLeast(0, params, "penalty_score");
    penaltyTime = atLeast(0, params, "penalty_time");
    chainStart = atLeast(1, params, "score_start_inc", 1);
    chainStep = atLeast(0, params, "score_inc", 1);
    // Tested on the values as given, since the two lines below raise a 0 to 1. A 0 in either turns
    // the fever off, while leaving both out turns it on.
    hasFever = params.getInt("fever_score", kFeverScore) > 0 && params.getInt("fever_time", kFeverTime) > 0;
    feverScore = atLeast(1, params, "fever_score", kFeverScore);
    feverTime = atLeast(1, params, "fever_time", kFeverTime);
    feverAmount = bubbleCount(params, "fever_amount", 20);
    feverFactor = std::max(params.getFloat("fever_score_multipl", 2), 1.0F);
    feverWait = atLeast(1, params, "fever_wait", 1000);
    // At the defaults a full meter of 20,000 drains in four seconds.
    feverDrain = atLeast(1, params, "fever_score_decr", 5000);
    gameTime = atLeast(1, params, "game_time", 30'000);
    speed = atLeast(0, params, "object_speed", 100);
    targetScore = atLeast(0, params, "target_score");
    amount = bubbleCount(params, "amount_start", 10);
    priorityWeight = atLeast(0, params, "priority_weight");
    bonusFrequency = atLeast(1, params, "bonus_frequency", 5);
}

} // namespace tessarine::viewer::tapbubble
