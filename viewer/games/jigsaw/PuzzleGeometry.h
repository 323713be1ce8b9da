#pragma once

#include "viewer/base/Math.h"
#include "viewer/games/common/CellGrid.h"

#include <algorithm>

namespace tessarine::viewer::jigsaw {

/// Where the slots lie in the picture, in its pixels. The board is centred; what is left over is a margin.
class PuzzleGeometry {
public:
    PuzzleGeometry() = default;
    /// A side of `largest` that is not above 1 sets no limit. Without columns or rows the one slot has no size.
    PuzzleGeometry(GVec2f picture, GVec2f largest, int cols, int rows)
        : m_cell{cellSide(picture.x, largest.x, cols), cellSide(picture.y, largest.y, rows)},
          m_last{std::max(cols, 1) - 1, std::max(rows, 1) - 1} {
        const GVec2f size = cornerOffset({cols, rows});
        m_board = {std::trunc((picture.x - size.x) / 2), std::trunc((picture.y - size.y) / 2), size.x, size.y};
    }

    [[nodiscard]] GVec2f cellSize() const { return m_cell; }
    [[nodiscard]] GRectf board() const { return m_board; }
    [[nodiscard]] GRectf rectOf(GridPos slot) const {
        const GVec2f offset = cornerOffset(slot);
        return {m_board.x + offset.x, m_board.y + offset.y, m_cell.x, m_cell.y};
    }
    [[nodiscard]] GVec2f centreOf(GridPos slot) const { return rectOf(slot).centre(); }
    /// The nearest slot.
    [[nodiscard]] GridPos slotAt(GVec2f point) const {
        const auto index = [](float offset, float side, int last) {
            return side > 0 ? std::clamp(truncateToInt(offset / side), 0, last) : 0;
        };
        return {index(point.x - m_board.x, m_cell.x, m_last.col), index(point.y - m_board.y, m_cell.y, m_last.row)};
    }
    /// The nearest centre at which a piece lies on the board.
    [[nodiscard]] GVec2f keepOnBoard(GVec2f centre) const {
        const GVec2f first = centreOf({});
        const GVec2f last = centreOf(m_last);
        return {std::clamp(centre.x, first.x, last.x), std::clamp(centre.y, first.y, last.y)};
    }

private:
    static float cellSide(float picture, float largest, int count) {
        return count > 0 ? std::trunc((largest > 1 ? std::min(picture, largest) : picture) / static_cast<float>(count))
                         : 0;
    }
    [[nodiscard]] GVec2f cornerOffset(GridPos slot) const {
        return {static_cast<float>(slot.col) * m_cell.x, static_cast<float>(slot.row) * m_cell.y};
    }

    GVec2f m_cell;
    GridPos m_last;
    GRectf m_board;
};

} // namespace tessarine::viewer::jigsaw
