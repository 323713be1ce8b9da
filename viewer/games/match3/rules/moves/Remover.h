#pragma once

#include "viewer/games/match3/rules/moves/Matcher.h"

#include <map>

namespace tessarine::viewer::match3 {

/// What one commit, or one step of a cascade, has marked for removal.
struct Removal {
    bool found = false;
    /// The tokens, by number.
    std::map<int, int> counts;
    /// The cells of the chain whose group was too small.
    std::vector<int> refused;
};

/// Marks the tokens that go, and does what their going does to the cells and the goals.
class Remover {
public:
    explicit Remover(Board& board) : m_board(board), m_matcher(board) {}
    virtual ~Remover() = default;

    Removal removeMatches(const Chain& chain);
    /// Every match that lies ready.
    Removal removeBoardMatches();
    /// Just these tokens, without effects or points.
    Removal removeTokens(std::span<const int> cells);
    /// Every token of the most common number; of two such, the higher.
    Removal removeMostCommon();

protected:
    /// Removes a list that is long enough. `origin` is the cell of the chain that has made it.
    virtual void take(int origin, std::vector<int>& listed, Removal& removal);
    /// What a removal does to the cell beneath.
    virtual void hit(int cell);

    void begin() { m_spared.reset(m_board.grid); }
    /// Whether the cell has a token that no earlier group has taken or left.
    [[nodiscard]] bool isFree(int cell) const;
    void mark(int cell, Removal& removal);
    /// Keeps a marked token on the board as a special one.
    void spare(int cell, int type, int number);
    /// Gives the cell's layer one more step of wear, if it has one left.
    bool wear(Cell& cell) const;

    Board& m_board;

private:
    /// False when the list is too short.
    bool takeIfEnough(int origin, std::vector<int>& listed, Removal& removal);
    void addReachOfSpecials(std::vector<int>& listed);
    [[nodiscard]] int nearestToCentre(std::span<const int> cells) const;
    void raiseToLeastGroup(Removal& removal) const;

    Matcher m_matcher;
    CellSet m_spared;
    CellSet m_listed;
};

} // namespace tessarine::viewer::match3
