#pragma once

#include "viewer/core/script/GMachine.h"
#include "viewer/widgets/basic/GCheckBox.h"

namespace tessarine::viewer {

/// Who has stopped a game. The pause lasts as long as he does: whoever leaves by the menu finds that closed when he
/// comes back, and nothing there would tell a kept game to go on.
class PauseAsker {
public:
    explicit PauseAsker(const GObject& game) : m_game(game) {}

    /// As the game is told to stop.
    void follow() { m_asker = m_game.sender(); }
    /// In `onScreenVisit`. Only a menu or a switch can still hold the game: a button or a clock has opened a menu.
    [[nodiscard]] bool isGone() const {
        const bool holds = m_asker && (m_asker->as<GMachine>() || m_asker->as<GCheckBox>());
        return !holds || !m_asker->isFrozen();
    }

private:
    const GObject& m_game;
    Handle<GObject> m_asker;
};

} // namespace tessarine::viewer
