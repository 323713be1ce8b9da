#pragma once

#include "viewer/base/Math.h"
#include "viewer/games/match3/rules/Rules.h"

#include <array>

namespace tessarine::viewer::match3 {

inline constexpr int kNoCell = -1;
/// The value of `Cell::flip` while no layer changes.
inline constexpr float kNoFlip = -1;

/// What moves from cell to cell. It keeps its place on the screen as it does, and then slides to its new home.
struct Token {
    [[nodiscard]] bool exists() const { return number >= 0; }
    [[nodiscard]] bool isAtRest() const { return !removing && !falling; }
    /// Leaves the cell empty.
    void vanish() { *this = {.position = position, .serial = serial}; }
    void startRemoving() {
        if (!removing)
            scale = 1;
        removing = true;
        clock = 0;
    }

    int type = 0;
    int number = kNoNumber;
    GVec2f position;
    float angle = 0;
    float scale = 1;
    /// Milliseconds into its animation.
    float clock = 0;
    /// The cells that it has fallen in this turn.
    int fallCount = 0;
    /// Tells the tokens of a board apart, from 0, so that their images can follow them.
    int serial = 0;
    bool selected = false;
    bool removing = false;
    bool born = false;
    bool falling = false;
    /// The last search found a removal that starts here.
    bool hasMove = false;
};

[[nodiscard]] inline bool sameKind(Kinship kinship, const Token& a, const Token& b) {
    switch (kinship) {
    case Kinship::Type:
        return a.type == b.type;
    case Kinship::Number:
        return a.number == b.number;
    case Kinship::TypeOrNumber:
        return a.type == b.type || a.number == b.number;
    case Kinship::TypeAndNumber:
        return a.type == b.type && a.number == b.number;
    default:
        return true;
    }
}

enum class CellKind { Plain, Gap, Lock, Brick, Chocolate };

/// A place on the board.
struct Cell {
    /// Whether it takes no token.
    [[nodiscard]] bool isBlocked() const { return kind != CellKind::Plain && kind != CellKind::Lock; }
    [[nodiscard]] bool isHole() const { return !token.exists() && !isBlocked(); }
    [[nodiscard]] bool isBreakable() const { return kind == CellKind::Brick || kind == CellKind::Chocolate; }
    /// Tokens fall toward greater depths.
    [[nodiscard]] int depth() const { return 2 * row + (sunken ? 1 : 0); }

    Token token;
    /// Clockwise; `kNoCell` where there is no neighbour or an obstacle stands between.
    std::array<int, 6> links{};
    /// The same with the diagonal neighbours.
    std::array<int, 8> ring{};
    /// The centre, in the board's coordinates.
    GVec2f home;
    int row = 0;
    /// In half pitches, because every other row of a hexagonal board is shifted by one.
    int halfColumn = 0;
    CellKind kind = CellKind::Plain;
    /// How many layers are worn away.
    int layer = 0;
    /// From 0 to 1 while the change of layer is shown.
    float flip = kNoFlip;
    /// Lies a little below its row, because nothing falls into it from straight above.
    bool sunken = false;
};

} // namespace tessarine::viewer::match3
