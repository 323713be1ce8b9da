#pragma once

#include "viewer/core/GObject.h"

#include <utility>

namespace tessarine::viewer {
class GTimer;
}

namespace tessarine::viewer::match3 {

/// The time that the player has for a board, and the timer that shows it.
class PlayClock {
public:
    explicit PlayClock(GObject& owner) : m_owner(owner) {}

    /// During a game the time runs on.
    void read();
    /// Gives the whole time again.
    void wind();
    /// Sets the timer to the time that is left. Without a limit it counts by itself.
    void show();
    void setRunning(bool running);
    /// True once, as the time runs out.
    [[nodiscard]] bool advance(float dt);
    [[nodiscard]] bool isOver() const { return m_isOver; }
    /// Who goes on after the time has not lost by it. False if it was not over, or has ended the game.
    [[nodiscard]] bool playOn() { return !m_hasEndedGame && std::exchange(m_isOver, false); }
    /// The game is closed, unless won. One whose time is over stays lost until the clock is wound again.
    void closeGame() { m_hasEndedGame = m_isOver; }
    [[nodiscard]] bool hasEndedGame() const { return m_hasEndedGame; }

private:
    GObject& m_owner;
    Handle<GTimer> m_timer;
    float m_left = -1;
    bool m_isLimited = false;
    bool m_isOver = false;
    bool m_hasEndedGame = false;
};

} // namespace tessarine::viewer::match3
