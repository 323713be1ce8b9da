#pragma once

#include "viewer/core/ClassInfo.h"

#include <string>

namespace tessarine::viewer {
class GData;
class GResTxt;
} // namespace tessarine::viewer

namespace tessarine::viewer::isomap {

/// One element of a mover's group "act": a wait and then a deed, with a partner of some kind or alone.
struct GActing {
    static constexpr int kAlone = -2;
    enum class WaitEnd { OnClick = 0, AtOnce = 1, Countdown = 2, PowerGone = 3 };
    enum class ActEnd { AtOnce = 1, Countdown = 2, PowerAtLimit = 3 };

    /// A state for another object.
    struct Cue {
        int object = kNoId;
        std::string state;
    };
    /// What waiting and acting both have. The changes of power are per second.
    struct Phase {
        int timeMs = 0;
        float ownPowerChange = 0;
        float partnerPowerChange = 0;
        int sound = kNoId;
        Cue begun;
    };

    GActing() = default;
    /// Without an icon of its own the act shows that of its item, which `texts` knows.
    GActing(const GData& element, const GResTxt* texts);

    [[nodiscard]] bool suitsPower(float power) const {
        return (minPower < 0 || minPower <= power) && (maxPower < 0 || power <= maxPower);
    }

    int partnerKind = -1;
    /// A mover of this kind ends the wait by coming near.
    int rescuerKind = -1;
    float minPower = -1;
    float maxPower = -1;
    int waitImage = kNoId;
    int item = kNoId;
    int icon = kNoId;
    float iconShift = 0;
    WaitEnd waitEnd = WaitEnd::OnClick;
    ActEnd actEnd = ActEnd::Countdown;
    Phase waiting;
    Phase acting;
    Cue failed;
    Cue succeeded;
    float reward = 0;
    bool partnerFails = false;
    bool partnerMovesOn = false;
    bool canSpeed = false;
    /// A partner was in reach at the last look, so the act does not begin again.
    bool inUse = false;
};

} // namespace tessarine::viewer::isomap
