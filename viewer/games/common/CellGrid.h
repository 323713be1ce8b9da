#pragma once

#include <vector>

namespace tessarine::viewer {

/// A place on a board, or a step from one to another. Column 0 is at the left and row 0 at the top.
struct GridPos {
    int col = 0;
    int row = 0;

    friend bool operator==(GridPos, GridPos) = default;
    friend GridPos operator+(GridPos a, GridPos b) { return {a.col + b.col, a.row + b.row}; }
    friend GridPos operator-(GridPos a, GridPos b) { return {a.col - b.col, a.row - b.row}; }
};

inline constexpr GridPos kStepUp{0, -1};
inline constexpr GridPos kStepRight{1, 0};
inline constexpr GridPos kStepDown{0, 1};
inline constexpr GridPos kStepLeft{-1, 0};

/// A rectangle of values. Its iterators go row by row.
template <typename T>
class CellGrid {
public:
    CellGrid() = default;
    /// Neither count may be negative.
    CellGrid(int cols, int rows, const T& value = {})
        : m_cols(cols), m_rows(rows), m_values(static_cast<std::size_t>(cols) * rows, value) {}

    [[nodiscard]] int cols() const { return m_cols; }
    [[nodiscard]] int rows() const { return m_rows; }
    [[nodiscard]] int count() const { return static_cast<int>(m_values.size()); }
    [[nodiscard]] bool contains(GridPos at) const {
        return at.col >= 0 && at.col < m_cols && at.row >= 0 && at.row < m_rows;
    }
    [[nodiscard]] int indexOf(GridPos at) const { return at.row * m_cols + at.col; }
    [[nodiscard]] GridPos positionOf(int index) const { return {index % m_cols, index / m_cols}; }
    T& operator[](GridPos at) { return m_values[indexOf(at)]; }
    const T& operator[](GridPos at) const { return m_values[indexOf(at)]; }

    /// The places whose value passes a test, column by column.
    template <typename Test>
    [[nodiscard]] std::vector<GridPos> where(Test&& test) const {
        std::vector<GridPos> found;
        for (int col = 0; col < m_cols; ++col) {
            for (int row = 0; row < m_rows; ++row) {
                if (test((*this)[{col, row}]))
                    found.push_back({col, row});
            }
        }
        return found;
    }
    /// Column by column.
    [[nodiscard]] std::vector<GridPos> positions() const {
        return where([](const T&) { return true; });
    }

    auto begin() { return m_values.begin(); }
    auto end() { return m_values.end(); }
    [[nodiscard]] auto begin() const { return m_values.begin(); }
    [[nodiscard]] auto end() const { return m_values.end(); }

private:
    int m_cols = 0;
    int m_rows = 0;
    std::vector<T> m_values;
};

} // namespace tessarine::viewer
