#pragma once

#include "viewer/games/match3/battle/Duel.h"

namespace tessarine::viewer {
class GObject;
}

namespace tessarine::viewer::match3 {

/// The bars, counters and timers that a battle drives. Each value has one for itself out of its maximum, one for the
/// value alone and one for the maximum.
class BattleDisplays {
public:
    enum class Panel { PlayerShields, PlayerHitPoints, EnemyShields, Enemy };

    explicit BattleDisplays(GObject& battle) : m_battle(battle) {}

    void show(Panel panel, Gauge gauge) const;
    void showMost(Panel panel, int most) const;
    /// These two stand in the enemy's place.
    void showTime(Gauge milliseconds) const;
    /// A machine that shows the turns is told of each.
    void showTurn(Gauge turns) const;
    void showScore(int score) const;

private:
    [[nodiscard]] GObject* find(Panel panel, const char* suffix = "") const;

    GObject& m_battle;
};

} // namespace tessarine::viewer::match3
