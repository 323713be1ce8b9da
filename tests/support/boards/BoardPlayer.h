#pragma once

#include "tests/support/playing/PlayedGame.h"
#include "viewer/base/Random.h"
#include "viewer/games/match3/rules/Board.h"

namespace tessarine::test {

/// Knows the rules of a match-three board, reads its tokens off the screen and moves them with the mouse.
class BoardPlayer {
public:
    struct Look {
        QPoint firstCell;
        /// What tells the numbers apart.
        QList<QColor> colours;
        /// Where to look for it, from the middle of a cell.
        QPoint spot{-12, -12};
    };

    /// Reads the size and the rules from the board's parameters.
    BoardPlayer(PlayedGame& game, const viewer::match3::Variant& variant, const viewer::GData& params, Look look);

    /// The numbers, or -1, once they are there and two looks agree.
    QList<int> look();
    /// Whether a move had better begin at the cell in that place.
    using Wish = std::function<bool(const QImage& shown, QPoint place)>;
    /// Makes one of the moves that it sees, if any.
    void move(const Wish& isWanted = {});
    [[nodiscard]] bool playUntil(const std::function<bool()>& isOver, const Wish& isWanted = {});

private:
    [[nodiscard]] QPoint placeOf(int cell) const;
    [[nodiscard]] QList<int> read(const QImage& shown) const;

    PlayedGame& m_game;
    viewer::match3::Board m_board;
    Look m_look;
    viewer::Random m_random;
};

} // namespace tessarine::test
