#pragma once

#include "viewer/games/match3/board/GBoard.h"
#include "viewer/games/match3/board/Rotation.h"
#include "viewer/games/match3/rules/UndoStack.h"

namespace tessarine::viewer::match3 {

/// A board to be thought through: it has static tokens, takes moves back, and turns or thins out by its states.
class GPuzzleBoard : public GBoard {
public:
    using GBoard::GBoard;
    StateNames stateNames() const override { return namesUpTo(State::RemoveRefused); }

protected:
    void startGame() override;
    void enterState(int code) override;
    void readParams() override;
    void step(float dt) override;
    void interrupt() override;
    void beforeCommit() override { saveBoard(); }
    void afterCommit(const Commit& commit) override;
    void showGoals(const GoalReport& goals) override;

    /// Before every move and operation.
    virtual void saveBoard();
    virtual void restoreScore(int /*score*/) {}
    /// Between the work of a commit and its refusals.
    virtual void onCommitted(const Commit&) {}
    void forgetMoves() { m_undo.clear(); }
    [[nodiscard]] bool canUndo() const { return !m_undo.empty(); }
    [[nodiscard]] Removal markSingles();
    [[nodiscard]] bool hasRefusedToken() const;

private:
    void undo();
    void rotate(Turn turn, float dt);
    void endRotationPhase();
    void publishSingles();

    UndoStack m_undo;
    Rotation m_rotation{m_board};
    /// The last cell whose group was too small.
    int m_refused = kNoCell;
};

} // namespace tessarine::viewer::match3
