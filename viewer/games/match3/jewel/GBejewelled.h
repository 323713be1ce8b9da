#pragma once

#include "viewer/core/options/KnownPlayer.h"
#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/games/match3/board/GBoard.h"
#include "viewer/games/match3/jewel/JewelLevel.h"
#include "viewer/games/match3/jewel/JewelRemover.h"

namespace tessarine::viewer {

/// The jewel board: levels with obstacles, bombs from long matches, a score, and moves in the midst of a cascade.
class GBejewelled final : public match3::GBoard, public match3::IBattleBoard {
public:
    static constexpr ClassInfo kClass{"GBejewelled", "bejewelled", TypeCode{73}};

    GBejewelled(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    Kind kind() const override { return Kind::Jewel; }
    void removeMostCommon() override { removeMostCommonNumber(); }
    void reshuffle() override { mixAndReopen(); }
    bool useBombs(int, const Payment& later) override { return arm(m_board.rules.bomb, later); }
    bool useCrosses(int, const Payment& later) override { return arm(m_board.rules.cross, later); }
    void requestFinish() override { m_mustFinish = true; }
    void cancelFinish() override;
    void setHintsStopped(bool stopped) override { m_hint.setStopped(stopped); }
    bool isOver() const override { return m_mustFinish || hasReachedGoal(); }
    match3::Ending ending() const override { return endingSoFar(); }
    void tellLossBy(const std::function<void()>& tell) override { tellLossToo(tell); }
    void judgeLossAgain() override { reopenLost(); }

private:
    void startGame() override;
    void enterState(int code) override;
    void readParams() override;
    void layOut(int columns, int rows, GVec2f cellSize) override;
    match3::Remover& remover() override { return m_jewels; }
    void step(float dt) override;
    void drawOverlay(IGRender& render) override;
    bool takesTouches() const override;
    void touch(int cell) override;
    bool divertsPress(int cell) override;
    void onDragComplete() override;
    void afterCommit(const Commit& commit) override;
    void afterCascade() override;
    void afterShrinking() override { removeReadyMatches(m_board.rules.cascades); }
    /// The player may have begun to choose while tokens still fell.
    void beginSelection() override { m_selection.renew(); }
    void announceTurn() override;
    void showGoals(const match3::GoalReport& goals) override;
    void publishGoals(const match3::GoalReport& goals) override;
    bool dropTokens() override;
    void rescue() override { arm(m_board.rules.bomb, {}); }
    bool hasMoves() override;

    [[nodiscard]] std::optional<match3::JewelLevel> readLevel() const;
    void applyLevel();
    void mix();
    /// The next press gives a token this number, and only then is it paid. One that waits already comes first. Gives
    /// false, as an item does that is not used up yet.
    bool arm(int number, const Payment& payment);
    [[nodiscard]] bool canBecomeArmed(const match3::Cell& cell) const;
    void removeReadyMatches(bool wanted);
    void finish();
    void showScores();
    [[nodiscard]] int endBonus() const;
    /// Of an earlier game. The end of this one may not bring any.
    void clearBonuses() const;
    [[nodiscard]] std::string scoreKey(const char* name) const;
    void storeScore(const char* name, int value) const;

    match3::JewelScores m_scores;
    match3::JewelRemover m_jewels{m_board, m_scores};
    std::optional<match3::JewelLevel> m_level;
    int m_armed = match3::kNoNumber;
    Payment m_payment;
    bool m_mustFinish = false;
    /// The score holds the bonuses for the end.
    bool m_isFinal = false;
    /// Who plays the board.
    KnownPlayer m_player;
    /// For the debug overlay, and counted only while that is shown.
    std::optional<int> m_moveCount;
};

} // namespace tessarine::viewer
