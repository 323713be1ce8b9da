#pragma once

#include "viewer/games/common/CellGrid.h"

#include <string_view>

namespace tessarine::viewer::dragbox {

inline constexpr GridPos kNowhere{-1, -1};

/// The letters are those of a layout: `Rock` is "A", `Crate` "B", the bombs "C" and "D", `Teleport` "E", `Plain` "F".
enum class Kind { Empty, Box, Plain, Rock, Crate, RowBomb, ColumnBomb, Teleport };

/// What a cell holds. Boxes have the colours 0 to 8.
struct Token {
    static constexpr int kLetterColour = 9;
    static constexpr int kTeleportColour = 10;
    static constexpr int kNoColour = 11;

    friend bool operator==(Token, Token) = default;
    [[nodiscard]] bool isEmpty() const { return kind == Kind::Empty; }
    [[nodiscard]] bool formsRuns() const { return kind == Kind::Box || kind == Kind::Plain; }
    [[nodiscard]] bool isBomb() const { return kind == Kind::RowBomb || kind == Kind::ColumnBomb; }

    Kind kind = Kind::Empty;
    int colour = kNoColour;
};

/// A step of a level's solution: the two cells to exchange, or with a third, the way through a teleport.
struct HintStep {
    friend bool operator==(const HintStep&, const HintStep&) = default;

    GridPos first = kNowhere;
    GridPos second = kNowhere;
    GridPos third = kNowhere;
};

/// A level as its text gives it: rows parted by "|", and after the last empty piece the steps of its solution.
struct Layout {
    /// What lies beyond the board is ignored.
    Layout(std::string_view text, int cols, int rows);

    CellGrid<Token> tokens;
    std::vector<HintStep> steps;
};

} // namespace tessarine::viewer::dragbox
