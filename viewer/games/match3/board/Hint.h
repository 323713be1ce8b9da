#pragma once

#include "viewer/games/match3/board/BoardSpace.h"
#include "viewer/games/match3/rules/moves/Chain.h"

namespace tessarine::viewer::match3 {

/// The object that points out a move, and the time that the player has been idle.
class Hint {
public:
    explicit Hint(GObject& owner) : m_owner(owner) {}

    void read();
    /// Null for a board without hints.
    [[nodiscard]] GObject* object() const { return m_object; }
    /// True each time the delay has passed.
    [[nodiscard]] bool advance(float dt);
    void postpone() { m_idle = 0; }
    /// Also takes away the hint that is shown.
    void setStopped(bool stopped);

    /// Lays the object on the middle of a move, along it.
    void show(const Chain& move, const Grid& grid, const BoardSpace& space);
    void hide();

private:
    GObject& m_owner;
    Handle<GObject> m_object;
    float m_delay = 0;
    float m_idle = 0;
    bool m_isShown = false;
    bool m_isStopped = false;
};

} // namespace tessarine::viewer::match3
