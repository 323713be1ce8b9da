#pragma once

#include "viewer/games/common/CellGrid.h"

#include <array>

namespace tessarine::viewer::gemslider {

/// What a piece is. The numbers are those of level files; 1 to 12 are the colours.
enum class Kind {
    None = 0,
    FirstColor = 1,
    LastColor = 12,
    Gray = 14,
    RandomColor = 15,
    Bomb = 16,
    Tile = 17,
    LineRemover = 18,
    Unlocker = 19,
    GrayBreaker = 20,
    CrossBomb = 21,
    Spray = 22,
};

[[nodiscard]] constexpr bool isColor(Kind kind) {
    return kind >= Kind::FirstColor && kind <= Kind::LastColor;
}

/// One position of the board.
struct GGemSliderNode {
    /// A position without a cell is a hole.
    bool hasCell = false;
    Kind gem = Kind::None;
    /// How many hits the gem withstands.
    int lock = 0;

    [[nodiscard]] bool hasGem() const { return gem != Kind::None; }
    [[nodiscard]] bool isFree() const { return hasCell && !hasGem(); }

    friend bool operator==(const GGemSliderNode&, const GGemSliderNode&) = default;
};

using GemGrid = CellGrid<GGemSliderNode>;

/// Writes the cells, the gems and the locks to the log.
void logLayers(const GemGrid& grid, bool withHeadings);

/// The sides of the board, numbered as in a level's sync lists.
enum Side { Top, Right, Bottom, Left };
inline constexpr std::array kSides{Top, Right, Bottom, Left};

/// Where a piece enters the board, and its direction.
struct Shot {
    GridPos entry;
    GridPos step;

    /// The launchpad's slot, one step outside the board.
    [[nodiscard]] GridPos slot() const { return entry - step; }
};

/// One for each position along a side.
[[nodiscard]] std::vector<Shot> shotsFrom(Side side, const GemGrid& grid);
/// Whether a gem finds room, if need be by pushing the one in its way.
[[nodiscard]] bool canEnter(const GemGrid& grid, Shot shot);
[[nodiscard]] bool isBlocked(const GemGrid& grid);
/// The gem at a position and all of its kind that are joined to it.
[[nodiscard]] std::vector<GridPos> collectChain(const GemGrid& grid, GridPos start);

} // namespace tessarine::viewer::gemslider
