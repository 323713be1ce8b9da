#pragma once

#include "viewer/games/common/GameWiring.h"

namespace tessarine::viewer {

/// Tells a game that its battle has ended, and with it the game. A battle that was over before the game began, as when
/// a script deals anew after the end, leaves it alone.
class BattleWatch {
public:
    BattleWatch(const GObject& game, std::string_view key) : m_game(game), m_key(key) {}

    void beginGame() { m_wasFought = false; }
    /// For each tick of the game.
    void follow() { m_wasFought |= !hasBattleEnded(); }
    [[nodiscard]] bool endsGame() const { return m_wasFought && hasBattleEnded(); }

private:
    [[nodiscard]] bool hasBattleEnded() const { return hasEnded(m_game.getParamObject(m_key)); }

    const GObject& m_game;
    std::string_view m_key;
    bool m_wasFought = false;
};

} // namespace tessarine::viewer
