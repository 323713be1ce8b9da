/*
 * Joins the puzzle board to the battle interface: several overrides just forward to what the base
 * boards offer, such as ending to endingSoFar, while the boosters and the dealing have code of
 * their own.
 */
#pragma once

#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/games/match3/board/GPuzzleBoard.h"

namespace tessarine::viewer {

/// The board that starts in clusters of one colour, to be tapped away while the columns close up.
class GCollapse final : public match3::GPuzzleBoard, public match3::IBattleBoard {
public:
    static constexpr ClassInfo kClass{"GCollapse", "collapse", TypeCode{74}};

    GCollapse(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    Kind kind() const override { return Kind::Collapse; }
    void removeMostCommon() override;
    void reshuffle() override;
    // Whatever the count, one call goes for all the single tokens on the board.
    bool useBombs(int count, const Payment& later) override;
    bool takeBackMove() override;
    // Speaks of a reached goal alone; how the game stands otherwise is told by ending.
    bool isOver() const override { return hasReachedGoal(); }
    match3::Ending ending() const override { return endingSoFar(); }
    void tellLossBy(const std::function<void()>& tell) override { tellLossToo(tell); }
    void judgeLossAgain() override { reopenLost(); }

private:
    void layOut(int columns, int rows, GVec2f cellSize) override;
};

} // namespace tessarine::viewer
