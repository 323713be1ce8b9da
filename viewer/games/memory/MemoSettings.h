#pragma once

#include "viewer/base/Math.h"
#include "viewer/core/ClassInfo.h"

#include <string>
#include <vector>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::memo {

enum class Limit { None, Time, Turns };
enum class AnimType { Zoom, TurnAcross, TurnDown, Fade, Revolve };
/// What becomes of found cards.
enum class FoundCards { StayOpen, Vanish, ShowBack };
enum class Sound { Click, MissClick, Match, Mismatch, Win };
/// Those from 3 to `LastPlain` are only opened. Any other counts as a card that matches nothing.
enum class BonusType { OpenGroup = 1, ExtraMove = 2, LastPlain = 6 };

struct PlayerSettings {
    std::string key;
    std::string name;
    int counterId = kNoId;
    int indicatorId = kNoId;
    bool isComputer = false;
    /// A computer's chance to use its memory, how many cards that holds, and its longest delay before a touch.
    float probability = 0;
    int memory = 0;
    int longestDelay = 0;
};

struct BonusSettings {
    int image = kNoId;
    /// A negative one is drawn at random.
    int frame = -1;
    BonusType type{};
};

/// How long a card takes to turn, and how it swings once it is open.
struct TurnTimes {
    float opening = 0;
    float closing = 0;
    float swingTime = 0;
    float swingSize = 0;
    int swingHalfWaves = 0;
    /// For each second.
    float swingDamping = 0;
    /// False folds the swing back below 1, for the animations in which more than that makes no sense.
    bool swingsBeyond = true;
};

/// The animation in which a card rises, spins and comes down again.
struct Revolution {
    float takeoffTime;
    float takeoffScale;
    float time;
    int count;
};

/// The parameters of a memo game that its rule sets share. Times are milliseconds.
struct MemoSettings {
    explicit MemoSettings(const GData& params);

    Limit limit = Limit::None;
    AnimType animType;
    FoundCards foundCards;
    GVec2f gap;
    int groupSize;
    int normalBack;
    int foundBack;
    TurnTimes turnTimes;
    Revolution revolution;

    bool hasPreview;
    float previewOpening;
    float previewTime;
    float previewClosing;

    TurnTimes hintTimes;
    float hintShowTime;
    /// Between the two cards of a hinted pair.
    float hintDelay;

    /// Of each list, those that are needed.
    std::vector<PlayerSettings> players;
    std::vector<BonusSettings> bonuses;
};

} // namespace tessarine::viewer::memo
