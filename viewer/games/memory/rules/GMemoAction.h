#pragma once

#include "viewer/games/memory/rules/Card.h"

namespace tessarine::viewer::memo {

/// Hears what happens in a memo game. It must not call back into the rules before they have returned.
class MemoListener {
public:
    virtual ~MemoListener() = default;
    virtual void onSound(Sound sound) = 0;
    virtual void onActivePlayer(std::size_t player) = 0;
    /// The time or the turns that are left.
    virtual void onLimit(int left, int whole) = 0;
    virtual void onTurnsUsed(int count) = 0;
    virtual void onTurnEnded() = 0;
    virtual void onScoreReset() = 0;
    virtual void onScore(int score) = 0;
    virtual void onGroupWon(std::size_t player) = 0;
    virtual void onPlayerTotal(std::size_t player, int total) = 0;
    /// The places of the cards that have just been found.
    virtual void onFound(std::vector<GVec2f> places) = 0;
    virtual void onHintPossible(bool possible) = 0;
    virtual void onHintOver() = 0;
    virtual void onBoardCleared() = 0;
    virtual void onOver(bool won) = 0;
};

enum class HintKind { ShowPair, ShowAll, SolvePair };

/// A set of rules for the cards of a memo game.
class GMemoAction {
public:
    explicit GMemoAction(MemoListener& listener) : m_listener(listener) {}
    virtual ~GMemoAction() = default;

    /// Begins the game, or begins it again on the board as it is.
    virtual void start() = 0;
    virtual void timer(float dt) = 0;
    virtual void onTouchCell(Card& card) = 0;
    virtual void hint(HintKind /*kind*/) {}
    /// It is not the player's turn yet.
    [[nodiscard]] virtual bool delaysHint(HintKind /*kind*/) const { return false; }
    virtual void skip() {}
    /// While it is, the pointer has no say.
    [[nodiscard]] virtual bool isComputersTurn() const { return false; }
    /// Cards still turn after the last touch, and until they lie no other is turned.
    [[nodiscard]] virtual bool isShowingMove() const { return false; }
    /// The cards that lie on top of the others.
    [[nodiscard]] virtual CardList raisedCards() const { return {}; }

    [[nodiscard]] const std::vector<Card>& cards() const { return m_cards; }
    /// The first card whose rectangle holds a point.
    [[nodiscard]] Card* cardAt(GVec2f point, GVec2f cardSize) {
        for (Card& card : m_cards) {
            if (cardSize.x > 0 &&
                GRectf{-cardSize.x / 2, -cardSize.y / 2, cardSize.x, cardSize.y}.contains(point - card.position))
                return &card;
        }
        return nullptr;
    }

protected:
    MemoListener& m_listener;
    std::vector<Card> m_cards;
};

} // namespace tessarine::viewer::memo
