#pragma once

namespace tessarine::viewer::match3 {

/// How a refill sees to it that a move exists.
enum class Guarantee {
    /// Holds back four cells and chooses their numbers together.
    ByCombination,
    /// Tries each number in one cell after the other, then the combinations of the cells where none helped.
    CellByCell,
    /// Tries each number in one cell after the other, and copies a neighbour where none helps.
    ByNeighbours,
};

/// What sets the rules of one kind of board apart from those of the others.
struct Variant {
    /// Groups need the same type as well as the same number, unless the preset says otherwise.
    bool groupsByType = false;
    /// The sum-of-ten preset closes up empty columns.
    bool sumsCollapse = true;
    /// A token this near to its place has arrived.
    float tolerance = 0;
    Guarantee guarantee = Guarantee::CellByCell;
    /// A cell beside both ends of a chain joins the last.
    bool growsAtLastEnd = false;
    /// A bomb number takes the eight cells around it, not just the linked ones.
    bool bombTakesRing = false;
    bool rowBeforeColumn = false;
    /// A group above the least size leaves a special token at its centre.
    bool leavesSpecial = false;
    /// Tokens fall faster the further they have come, not the lower they land.
    bool speedByFallCount = false;
    bool hasTraps = false;
    bool hasStatics = false;
    /// Numbers are counted down for points: a 0 is as good as gone, and a decrement counts toward the token goal.
    bool countsDown = false;
};

inline constexpr Variant kJewelVariant{.tolerance = 1.1F,
                                       .guarantee = Guarantee::ByCombination,
                                       .bombTakesRing = true,
                                       .rowBeforeColumn = true,
                                       .hasTraps = true};
inline constexpr Variant kCollapseVariant{.tolerance = 0.1F, .leavesSpecial = true, .hasStatics = true};
inline constexpr Variant kMatchVariant{
    .groupsByType = true, .tolerance = 0.1F, .guarantee = Guarantee::ByNeighbours, .speedByFallCount = true};
inline constexpr Variant kMatchTenVariant{.sumsCollapse = false,
                                          .tolerance = 1.1F,
                                          .growsAtLastEnd = true,
                                          .leavesSpecial = true,
                                          .hasStatics = true,
                                          .countsDown = true};

} // namespace tessarine::viewer::match3
