#pragma once

#include "viewer/base/Math.h"

#include <algorithm>
#include <array>

namespace tessarine::viewer::bubbles {

/// Which of the two shooters is played: "bs" or "bs2".
enum class Generation { First, Second };

/// The highest of the ordinary colours.
[[nodiscard]] constexpr int highestColor(Generation generation) {
    return generation == Generation::First ? 6 : 8;
}

/// An aim is in degrees, counterclockwise from the right.
inline constexpr int kHalfTurn = kFullTurn / 2;
inline constexpr int kStraightUp = kHalfTurn / 2;

/// The games move in steps of this length, whatever the display does.
inline constexpr int kStepMs = 17;

/// A place in the field. Row 0 is the top one.
struct Cell {
    int row = 0;
    int column = 0;

    friend bool operator==(Cell, Cell) = default;
    /// Odd rows are shifted to the right.
    [[nodiscard]] bool isShifted() const { return row % 2 != 0; }
};

/// The up to six cells that touch one.
class Neighbours {
public:
    void add(Cell cell) { m_cells[m_count++] = cell; }
    [[nodiscard]] const Cell* begin() const { return m_cells.data(); }
    [[nodiscard]] const Cell* end() const { return m_cells.data() + m_count; }
    [[nodiscard]] int size() const { return m_count; }

private:
    std::array<Cell, 6> m_cells;
    int m_count = 0;
};

/// The size of the hexagonal grid and its measures in pixels.
struct Geometry {
    static constexpr int kLongestSide = 256;

    int columns = 0;
    int rows = 0;
    int left = 2;
    int top = 2;
    int cellWidth = 24;
    int rowHeight = 21;
    int radius = 11;
    /// The radii between which a bubble is drawn.
    int minDrawn = 1;
    int maxDrawn = 14;

    [[nodiscard]] int width() const { return cellWidth * columns + radius; }
    [[nodiscard]] int height() const { return rowHeight * rows - radius; }
    [[nodiscard]] float centreX() const { return static_cast<float>(width() / 2 + left); }
    /// The lines at which the centre of a shot turns.
    [[nodiscard]] float leftWall() const { return static_cast<float>(left + radius); }
    [[nodiscard]] float rightWall() const { return static_cast<float>(left + width() - radius); }
    [[nodiscard]] float ceiling() const { return static_cast<float>(top + radius); }
    [[nodiscard]] int quarterRadius() const { return std::max(radius / 4, 1); }

    [[nodiscard]] bool contains(Cell cell) const {
        return cell.row >= 0 && cell.row < rows && cell.column >= 0 && cell.column < columns;
    }
    [[nodiscard]] int indexOf(Cell cell) const { return cell.row * columns + cell.column; }
    [[nodiscard]] Cell cellOf(int index) const { return {index / columns, index % columns}; }
    /// The cell of a row that is nearest to `x`.
    [[nodiscard]] Cell cellAt(int row, float x) const {
        const float across = (x - static_cast<float>(left + (row % 2 != 0 ? radius : 0))) / cellWidth;
        return {row, static_cast<int>(std::clamp(across, 0.0F, static_cast<float>(columns - 1)))};
    }

    /// Row by row, from left to right.
    [[nodiscard]] Neighbours around(Cell cell) const {
        const auto [row, column] = cell;
        const int first = cell.isShifted() ? column : column - 1;
        return inside({{{row - 1, first},
                        {row - 1, first + 1},
                        {row, column - 1},
                        {row, column + 1},
                        {row + 1, first},
                        {row + 1, first + 1}}});
    }
    /// In the order in which searches spread, and so in which a group pops.
    [[nodiscard]] Neighbours spreadFrom(Cell cell) const {
        const auto [row, column] = cell;
        const int aside = cell.isShifted() ? column + 1 : column - 1;
        return inside({{{row - 1, aside},
                        {row - 1, column},
                        {row + 1, aside},
                        {row + 1, column},
                        {row, column - 1},
                        {row, column + 1}}});
    }

private:
    [[nodiscard]] Neighbours inside(const std::array<Cell, 6>& cells) const {
        Neighbours found;
        for (const Cell cell : cells) {
            if (contains(cell))
                found.add(cell);
        }
        return found;
    }
};

/// The length along the longer axis, by which all speeds of these games are measured.
[[nodiscard]] inline float majorLength(GVec2f vector) {
    return std::max(std::abs(vector.x), std::abs(vector.y));
}

/// The same direction with that `majorLength`; straight up for no direction.
[[nodiscard]] inline GVec2f scaledTo(GVec2f vector, float length) {
    const float major = majorLength(vector);
    return major > 0 ? GVec2f{vector.x / major * length, vector.y / major * length} : GVec2f{0, -length};
}

} // namespace tessarine::viewer::bubbles
