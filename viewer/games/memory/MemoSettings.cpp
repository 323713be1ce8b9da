/*
 * Reads the parameters that the rule sets share into plain values, with a default for what is
 * missing and bounds for some of what is out of range. The constructor does it all in one pass:
 * single values first, then the lists of players and bonuses, from which those not needed are
 * struck out. The limit is not read here and stays None, because it depends on the level too and
 * is set by MemoTable.
 */
#include "viewer/games/memory/MemoSettings.h"

#include "viewer/base/GData.h"

#include <algorithm>

namespace tessarine::viewer::memo {
namespace {

// A negative duration counts as 0. Where the caller names no other default, a missing one lasts a
// second.
float duration(const GData& params, std::string_view key, int fallback = kMillisecondsPerSecond) {
    return static_cast<float>(std::max(params.getInt(key, fallback), 0));
}

/// A parameter "<group>_<key>_need" overrules an element's own "need".
GDataGroup neededOf(const GData& params, const std::string& group) {
    GDataGroup elements = params.findGroup(group);
    std::erase_if(elements, [&](const GDataPtr& element) {
        // For the player with the key "p2", "player_p2_need" decides. At 0 it removes the player
        // even if the element's own "need" is 1; missing or negative, it leaves the decision to
        // the element, which is needed unless it says otherwise. Any result but 1 removes the
        // element.
        const int overruling = params.getInt(group + "_" + element->getStr("key") + "_need", -1);
        return (overruling >= 0 ? overruling : element->getInt("need", 1)) != 1;
    });
    return elements;
}

// A computer player about which nothing more is said uses its memory three times in four,
// remembers 3 cards and waits up to 5 seconds.
PlayerSettings readPlayer(const GData& element) {
    return {.key = element.getStr("key"),
            .name = element.getStr("name"),
            .counterId = element.getInt("counter", kNoId),
            .indicatorId = element.getInt("indicator", kNoId),
            .isComputer = element.getBool("pltype"),
            .probability = element.getFloat("probability", 0.75F),
            .memory = element.getInt("plmemo", 3),
            .longestDelay = element.getInt("pltime", 5000)};
}

/// A picture has but one key.
int readGroupSize(const GData& params) {
    constexpr int kPair = 2;
    const GData* classic = params.findChild("memoClassicPars");
    // With "subType" a group is a pair whatever "targetNum" says. Otherwise a group has at least 2
    // cards, which also gives MemoTable a valid upper bound when it reduces the size for a small
    // board.
    return classic && classic->getBool("subType") ? kPair : std::max(params.getInt("targetNum", kPair), kPair);
}

// An unknown number leaves found cards open, so the rest of the game meets only the three named
// values.
FoundCards readFoundCards(const GData& params) {
    const auto value = static_cast<FoundCards>(params.getInt("snb"));
    return value == FoundCards::Vanish || value == FoundCards::ShowBack ? value : FoundCards::StayOpen;
}

} // namespace

// turnTimes reads animType, so animType must stay declared before it in the struct: members are
// initialised in the order of their declaration, not of this list. Only the zoom may swing beyond
// full size.
MemoSettings::MemoSettings(const GData& params)
    : animType(static_cast<AnimType>(params.getInt("animType"))),
      foundCards(readFoundCards(params)), gap{params.getFloat("indentX"), params.getFloat("indentY")},
      groupSize(readGroupSize(params)), normalBack(params.getInt("normalId")),
      foundBack(params.getInt("foundId", 1)), turnTimes{.opening = duration(params, "tmOpening", 0),
                                                        .closing = duration(params, "tmClosing", 0),
                                                        .swingTime = duration(params, "osc_time", 0),
                                                        .swingSize = params.getFloat("osc_a", 0.2F),
                                                        .swingHalfWaves = params.getInt("osc_num", 4),
                                                        .swingDamping = params.getFloat("osc_beta", 0.5F),
                                                        .swingsBeyond = animType == AnimType::Zoom},
      revolution{duration(params, "takeoff_tm"), params.getFloat("takeoff_sc", 1.25F),
                 duration(params, "revolution_tm"), std::max(params.getInt("revolution_num", 1), 0)},
      hasPreview(params.getBool("preShowNeeded")), previewOpening(duration(params, "preShowOpenTm")),
      previewTime(duration(params, "preShowTm")),
      previewClosing(duration(params, "preShowCloseTm")), hintTimes{duration(params, "hint_open"),
                                                                    duration(params, "hint_close")},
      hintShowTime(duration(params, "hint_show")), hintDelay(duration(params, "hint_dif")) {
    for (const GDataPtr& element : neededOf(params, "player"))
        players.push_back(readPlayer(*element));
    // A bonus without a frame gets -1, which stands for a random one.
    for (const GDataPtr& element : neededOf(params, "bonus")) {
        bonuses.push_back({element->getInt("bonusImgs", kNoId), element->getInt("bonusFrame", -1),
                           static_cast<BonusType>(element->getInt("bonusType"))});
    }
}

} // namespace tessarine::viewer::memo
