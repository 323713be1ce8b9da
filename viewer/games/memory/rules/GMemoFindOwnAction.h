#pragma once

#include "viewer/games/memory/rules/TurnGame.h"

namespace tessarine::viewer::memo {

/// Players take turns to open single cards, and score by whose picture those show.
class GMemoFindOwnAction : public TurnGame {
public:
    struct Points {
        int own;
        int other;
        int neutral;
        /// A run of own cards multiplies their points by its length.
        bool multipliesRuns;
    };

    GMemoFindOwnAction(std::vector<Card> cards, const MemoSettings& settings, Points points, MemoListener& listener);

    void onTouchCell(Card& card) override;
    bool isShowingMove() const override { return m_phase == Phase::Opening || m_phase == Phase::Closing; }

private:
    enum class Phase { Waiting, Play, Opening, Closing };
    struct Standing {
        int run = 0;
        int total = 0;
    };

    void beginPlay() override { m_phase = Phase::Play; }
    void advancePlay(float dt) override;
    void showTouched();
    void score(const Card& card);
    void closeNeutralCardsAtEnd();
    void endTouch();
    [[nodiscard]] bool allFound() const;

    Points m_points;
    Phase m_phase = Phase::Waiting;
    std::vector<Standing> m_standings;
};

} // namespace tessarine::viewer::memo
