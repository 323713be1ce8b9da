#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/match3/jewel/JewelScores.h"
#include "viewer/games/match3/rules/moves/Remover.h"

namespace tessarine::viewer::match3 {

/// The token types of a jewel board that has more than one.
enum class BombType { None = 0, Area = 1, Cross = 2, Row = 3, Column = 4 };

/// Removal on the jewel board: long matches leave bombs, bombs set each other off, and obstacles give way.
class JewelRemover final : public Remover {
public:
    JewelRemover(Board& board, JewelScores& scores) : Remover(board), m_scores(scores) {}

    /// Sets off every bomb, at the end of play.
    Removal explodeBombs();
    /// Counts a move that has removed something. Every `period` of them, the chocolate takes a cell beside it.
    void feedChocolate(int period, Random& random);
    void reset() { m_chocolateMoves = 0; }

    /// Off while the board is not shown yet.
    bool hitsCells = true;

private:
    /// How the lines of a bomb run.
    enum class Rays { OverObstacles, UpToObstacles };

    void take(int origin, std::vector<int>& listed, Removal& removal) override;
    void hit(int cell) override;

    [[nodiscard]] BombType bombFor(std::span<const int> group) const;
    [[nodiscard]] std::vector<int> blastOf(int bomb, Rays rays);
    void addLinkedRay(int bomb, int slot, std::vector<int>& cells);
    void setOffBombs(std::vector<int>& listed, Rays rays);
    /// Marks the tokens of a list, and gives their count.
    int markAll(std::vector<int>& listed, Removal& removal);

    JewelScores& m_scores;
    CellSet m_inList;
    int m_chocolateMoves = 0;
};

/// Turns that many plain tokens into row or column bombs.
void placeStartBombs(Board& board, int count, Random& random);

} // namespace tessarine::viewer::match3
