#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

namespace tessarine::viewer::bubbles {

/// Finds the group that a bubble would form, without touching the field.
class GroupFinder {
public:
    explicit GroupFinder(const GBSField& field) : m_field(field) {}

    /// The cell itself and then the others, nearest first. Good until the next search.
    std::span<const Cell> find(Cell start, int color);
    /// Whether a group is large enough to leave the field: three, or a shot and a directional bubble.
    [[nodiscard]] bool pops(std::span<const Cell> group) const;

    /// Whether the directional bubble in one cell is open toward its neighbour.
    [[nodiscard]] static bool isOpenToward(int direction, Cell cell, Cell neighbour);

private:
    const GBSField& m_field;
    std::vector<Cell> m_group;
    /// The search that last reached each cell, so that none has to clear the field first.
    std::vector<unsigned> m_stamps;
    unsigned m_search = 0;
};

} // namespace tessarine::viewer::bubbles
