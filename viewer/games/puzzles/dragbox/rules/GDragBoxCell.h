#pragma once

#include "viewer/base/Math.h"
#include "viewer/games/puzzles/dragbox/rules/Layout.h"

namespace tessarine::viewer::dragbox {

/// A slot of the board, and the motion of what it holds.
struct GDragBoxCell {
    enum class State {
        Growing,
        Dropping,
        Waiting,
        Resting,
        Pressed,
        /// Of a roll there are two kinds each: for the dragged box, and for the one that makes way.
        Rolling,
        PartnerRolling,
        RollingBack,
        PartnerRollingBack,
        Falling,
        /// Falls without setting off bombs.
        Sinking,
        Fading,
        /// Has been dragged into a teleport and waits for the player's pick.
        InTeleport,
        Arrival,
        SpentTeleport
    };
    static constexpr float kWhole = 100;

    void setState(State entered) {
        state = entered;
        stateTime = 0;
    }
    void rest() {
        setState(State::Resting);
        offset = {};
        fallRate = 0;
        appearPercent = kWhole;
    }
    [[nodiscard]] bool isFalling() const {
        return !token.isEmpty() && (state == State::Falling || state == State::Sinking);
    }
    /// Whether another token may move in.
    [[nodiscard]] bool givesWay() const { return token.isEmpty() || isFalling(); }

    Token token;
    State state = State::Resting;
    float stateTime = 0;
    /// In pixels, from the middle of the slot.
    GVec2f offset;
    /// In cells a frame.
    float fallRate = 0;
    float appearPercent = kWhole;
    float fadeDelay = 0;
    /// The step to the slot that it has reached and is about to exchange with.
    GridPos shift;
    /// It has landed or was landed on, which sets off a bomb.
    bool struck = false;
    /// It was slid up or down into a free slot, so its next fall strikes nothing.
    bool slidFree = false;
};

} // namespace tessarine::viewer::dragbox
