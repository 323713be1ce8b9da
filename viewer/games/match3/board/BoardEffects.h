#pragma once

#include "viewer/games/common/TempObjects.h"
#include "viewer/games/match3/board/BoardSpace.h"
#include "viewer/games/match3/board/IdList.h"
#include "viewer/games/match3/board/TokenLooks.h"
#include "viewer/games/match3/rules/Board.h"

namespace tessarine::viewer::match3 {

/// Plays copies of the designer's flyers and machines on the cells of a board.
class BoardEffects {
public:
    BoardEffects(GObject& owner, const Board& board, const BoardSpace& space)
        : m_owner(owner), m_board(board), m_space(space) {}

    void read(const GData& params);
    /// `look` is that of the effect's number, where it brings its own effects.
    void show(const Effect& effect, const TokenLook* look);
    /// On each cell that is not cleared.
    void showFailures();
    void advance(float dt) { m_copies.advance(dt); }
    void clear() { m_copies.clear(); }

private:
    [[nodiscard]] std::optional<int> templateOf(const Effect& effect, const TokenLook* look) const;
    void spawn(int id, int cell, float angle);

    GObject& m_owner;
    const Board& m_board;
    const BoardSpace& m_space;
    IdList m_removals;
    std::optional<int> m_cellChange;
    std::optional<int> m_failure;
    int m_crossCentre = kNoId;
    int m_lineEnd = kNoId;
    int m_lineMiddle = kNoId;
    /// Stands in for an id that names no object.
    Handle<GObject> m_lastTemplate;
    TempObjects m_copies;
};

} // namespace tessarine::viewer::match3
