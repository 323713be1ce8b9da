#pragma once

#include "viewer/games/match3/rules/Grid.h"

namespace tessarine::viewer::match3 {

/// Something to show on a cell.
struct Effect {
    enum class Kind { Removal, CrossCentre, LineEnd, LineMiddle, Burst, CellChange };

    Kind kind;
    int cell;
    /// Whose effect it is: the cell's token, or the bomb that has reached it.
    int number;
    /// Of the cell's token.
    int ownNumber;
    float angle;
};

/// The effects that the rules have asked for since the last tick: one a cell, and a change of the cell beside it.
class EffectQueue {
public:
    /// Without a number it is that of the cell's token.
    void add(const Grid& grid, int cell, Effect::Kind kind, int number = kNoNumber, float angle = 0);
    /// A piece of the line that a bomb draws in the direction of a link.
    void addLinePiece(const Grid& grid, int cell, int slot, bool goesOn, int number);
    [[nodiscard]] std::vector<Effect> take() { return std::exchange(m_effects, {}); }

private:
    std::vector<Effect> m_effects;
    CellSet m_busy;
    CellSet m_changed;
};

} // namespace tessarine::viewer::match3
