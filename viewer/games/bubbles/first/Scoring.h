#pragma once

#include "viewer/games/bubbles/scene/Play.h"

namespace tessarine::viewer::bubbles {

/// How "bs" turns bubbles, combos and what is left of a battle into points.
class Scoring {
public:
    explicit Scoring(Play& play) : m_play(play), m_game(play.scenery.game()) {}

    void reset();
    /// Whether removals count as many times as the number that was shot.
    [[nodiscard]] bool multipliesByNumber() const;
    /// Popped or dropped. Where numbers multiply, `count` is the points themselves.
    void addBubbles(int count);
    /// A hit lengthens the combo, and a miss ends it.
    void countCombo(bool hit);
    void addBattleBonus();
    /// Writes the totals into the player's options.
    void save() const;

private:
    void award(int& total, std::int64_t points);

    Play& m_play;
    GObject& m_game;
    /// Of what is left of a battle. The record has all other points.
    int m_moves = 0;
    int m_time = 0;
};

} // namespace tessarine::viewer::bubbles
