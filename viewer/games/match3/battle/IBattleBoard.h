#pragma once

#include <functional>

namespace tessarine::viewer::match3 {

/// How a board has come to its end: won, or without a move. One without groups of its own leaves it to the battle to
/// tell that.
enum class Ending { None, Told, UntoldWin, UntoldLoss };

/// What a battle does to its board. One of numbers takes no items.
class IBattleBoard {
public:
    enum class Kind { Jewel, Collapse, Match, Numbers };

    virtual ~IBattleBoard() = default;
    [[nodiscard]] virtual Kind kind() const = 0;

    virtual void removeMostCommon() {}
    virtual void reshuffle() {}
    /// Takes the item for a token that the player has yet to place.
    using Payment = std::function<void()>;
    /// Places bombs, arms one or removes the single tokens. True when that has used up the item.
    virtual bool useBombs(int /*count*/, const Payment& /*later*/) { return false; }
    virtual bool useCrosses(int /*count*/, const Payment& /*later*/) { return false; }
    /// Of a collapse board. False when there is no move to take back.
    virtual bool takeBackMove() { return false; }
    /// Of a jewel board, which sets off its bombs and then tells how the game has ended.
    virtual void requestFinish() {}
    /// An item has brought the fight back.
    virtual void cancelFinish() {}
    virtual void setHintsStopped(bool /*stopped*/) {}
    /// Won, or about to tell how it has ended. No item may change that.
    [[nodiscard]] virtual bool isOver() const = 0;
    /// The battle rests with a board that has ended.
    [[nodiscard]] virtual Ending ending() const = 0;
    /// Has the battle tell of a loss that the board has not told. What that sets off is no help of the player's, after
    /// which the board would be lost anew.
    virtual void tellLossBy(const std::function<void()>& tell) = 0;
    /// An item has brought the fight back. If it has left a lost board as it was, that tells its loss again.
    virtual void judgeLossAgain() = 0;
};

} // namespace tessarine::viewer::match3
