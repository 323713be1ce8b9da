/*
 * Joins the chain board to the interface through which a battle drives it. Most of the overrides
 * hand the call straight to what GBoard already offers, and the class keeps no state of its own.
 * Its own behaviour lies in the first layout and in the steps of a move.
 */
#pragma once

#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/games/match3/board/GBoard.h"

namespace tessarine::viewer {

/// The plain chain board. Its new tokens come down together, once the others have landed.
class GMatch final : public match3::GBoard, public match3::IBattleBoard {
public:
    static constexpr ClassInfo kClass{"GMatch", "match", TypeCode{15}};

    GMatch(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    Kind kind() const override { return Kind::Match; }
    void removeMostCommon() override { removeMostCommonNumber(); }
    void reshuffle() override { mixAndReopen(); }
    // Specials are added at once and by count. The payment is ignored here and in useCrosses.
    bool useBombs(int count, const Payment&) override { return addSpecials(m_board.rules.bomb, count); }
    bool useCrosses(int count, const Payment&) override { return addSpecials(m_board.rules.cross, count); }
    void setHintsStopped(bool stopped) override { m_hint.setStopped(stopped); }
    // Reaching the goal is the one thing that ends this board.
    bool isOver() const override { return hasReachedGoal(); }
    match3::Ending ending() const override { return endingSoFar(); }
    void tellLossBy(const std::function<void()>& tell) override { tellLossToo(tell); }
    void judgeLossAgain() override { reopenLost(); }

private:
    void layOut(int columns, int rows, GVec2f cellSize) override;
    void step(float dt) override;
};

} // namespace tessarine::viewer
