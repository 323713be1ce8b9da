#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/common/CellGrid.h"

#include <optional>

namespace tessarine::viewer::tfe {

/// Shows the tiles of a 2048 board.
class BoardView {
public:
    virtual ~BoardView() = default;
    virtual void createItem(int value, GridPos at) = 0;
    virtual void deleteItem(GridPos at) = 0;
    virtual void moveItem(GridPos from, GridPos to) = 0;
    virtual void mergeItem(GridPos from, GridPos to, int value) = 0;
};

/// Hears how a 2048 game goes.
class BoardListener {
public:
    virtual ~BoardListener() = default;
    virtual void onScore(int score) = 0;
    virtual void onTurnDone() = 0;
    virtual void onNewMax(int value, GridPos at) = 0;
    virtual void onValueReached() = 0;
    virtual void onScoreReached() = 0;
    virtual void onLost() = 0;
};

/// The numbers of a 2048 game and the rules that change them. An empty cell holds 0.
class GTFEModel {
public:
    /// Each is reported once.
    struct Goals {
        std::optional<int> score;
        std::optional<int> value;
    };
    struct Move {
        bool anyMoved = false;
        bool anySlid = false;
        /// 0 without a merge.
        int largestMerge = 0;
    };

    GTFEModel(CellGrid<int> grid, Goals goals, Random& random, BoardView& view, BoardListener& listener)
        : m_grid(std::move(grid)), m_given(goals), m_goals(goals), m_random(random), m_view(view),
          m_listener(listener) {}

    /// What has changed since is to be reached from now on.
    void aim(Goals goals);
    void createStartItems();
    /// When anything moved, `afterMove` is due as soon as the view has shown it.
    Move move(GridPos step);
    /// Reports the turn and what it has reached, and adds a tile.
    void afterMove();
    void skip();
    void undo();
    void mix();

    [[nodiscard]] const CellGrid<int>& grid() const { return m_grid; }
    [[nodiscard]] int score() const { return m_score; }
    [[nodiscard]] bool isStuck() const;

private:
    static constexpr int kLargestNewTile = 4;
    struct Snapshot {
        CellGrid<int> grid;
        int score = 0;
    };

    void moveTile(GridPos from, GridPos step, CellGrid<char>& merged, Move& move);
    void spawnTile();
    void put(GridPos at, int value);
    void bringEqualsTogether();
    void logGrid() const;

    CellGrid<int> m_grid;
    /// From before the last move or skip that has changed the board.
    Snapshot m_undo;
    Goals m_given;
    /// Those that have yet to be reached.
    Goals m_goals;
    int m_score = 0;
    int m_maxValue = kLargestNewTile;
    Random& m_random;
    BoardView& m_view;
    BoardListener& m_listener;
};

} // namespace tessarine::viewer::tfe
