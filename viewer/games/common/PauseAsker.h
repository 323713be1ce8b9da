#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Who has stopped a game. The pause lasts as long as he does: whoever leaves by the menu finds that closed when he
/// comes back, and nothing there would tell a kept game to go on.
class PauseAsker {
public:
    explicit PauseAsker(const GObject& game) : m_game(game) {}

    /// As the game is told to stop.
    void follow() { m_asker = m_game.sender(); }
    /// In `onScreenVisit`.
    [[nodiscard]] bool isGone() const { return !m_asker || !m_asker->isFrozen(); }

private:
    const GObject& m_game;
    Handle<GObject> m_asker;
};

} // namespace tessarine::viewer
