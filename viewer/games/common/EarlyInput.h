#pragma once

#include "viewer/core/GObject.h"

#include <deque>
#include <functional>

namespace tessarine::viewer {

/// Keeps what the player does while a game still shows the last move, and plays it as soon as the game listens again.
///
/// A gesture is a press with the drag and the release that follow. Those that wait are forgotten when something else
/// lies there by then, or once the player has paused for so long that he must have seen it. What a button has asked for
/// stays.
class EarlyInput {
public:
    /// Tells what a press would hit from anything else that may come to lie there.
    struct Target {
        int id = 0;
        int kind = 0;

        friend bool operator==(const Target&, const Target&) = default;
    };
    /// Nothing where a press has no effect. Points are in the coordinates of the game's parent.
    using Look = std::function<std::optional<Target>(GVec2f)>;

    EarlyInput(GObject& game, std::function<bool()> showsMove, Look look)
        : m_game(game), m_showsMove(std::move(showsMove)), m_look(std::move(look)) {}

    // The game's handlers ask these first. True means that the event waits.

    [[nodiscard]] bool keepsPress(const PointerEvent& event);
    [[nodiscard]] bool keepsMove(const PointerEvent& event) { return keepsStep(&GObject::mouseMv, event); }
    [[nodiscard]] bool keepsRelease(const PointerEvent& event);
    /// For what a button beside the game asks of it, such as to take back the last move. `mustWait` tells of what else
    /// is in its way. What a visit tells again was for the game of its day, and is dropped.
    [[nodiscard]] bool keepsCommand(std::function<void()> command, std::function<bool()> mustWait = {});
    /// A loss is told only when none does, since it may still save the game. The game is judged again after it.
    [[nodiscard]] bool awaitsCommand() const;
    /// The pointer is still down in a gesture that waits, and its release must come here from wherever it happens.
    [[nodiscard]] bool isHeld() const { return !m_gestures.empty() && !m_gestures.back().isReleased; }

    /// For each tick of the game, after it has advanced the move.
    void advance();
    void clear() { m_gestures.clear(); }
    /// The release of the press that waits will never come.
    void letGo() {
        if (isHeld())
            m_gestures.pop_back();
    }

private:
    using Handler = bool (GObject::*)(const PointerEvent&);
    struct Step {
        Handler handler;
        PointerEvent event;
        std::optional<Target> target;
    };
    struct Gesture {
        std::vector<Step> steps;
        /// By the engine's clock, which also runs while the game stands still.
        std::int64_t begunAt = 0;
        bool isReleased = false;
        std::function<void()> command = {};
        std::function<bool()> mustWait = {};
    };

    bool keepsStep(Handler handler, const PointerEvent& event);
    [[nodiscard]] bool isStillMeant(const Gesture& gesture) const;
    void forgetLate();

    GObject& m_game;
    std::function<bool()> m_showsMove;
    Look m_look;
    std::deque<Gesture> m_gestures;
    bool m_isPlaying = false;
};

} // namespace tessarine::viewer
