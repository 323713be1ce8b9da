#pragma once

#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/games/match3/board/GPuzzleBoard.h"

namespace tessarine::viewer {

class GOptions;

/// The board on which the player drags through numbers that add up to ten. It keeps a score and can be resumed.
class GMatch10 final : public match3::GPuzzleBoard, public match3::IBattleBoard {
public:
    static constexpr ClassInfo kClass{"GMatch10", "match10", TypeCode{84}};

    GMatch10(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override { return namesUpTo(State::Load); }
    void timer(float dt) override;

    Kind kind() const override { return Kind::Numbers; }
    void setHintsStopped(bool stopped) override { m_hint.setStopped(stopped); }
    bool isOver() const override { return hasReachedGoal(); }
    match3::Ending ending() const override { return endingSoFar(); }
    void tellLossBy(const std::function<void()>& tell) override { tellLossToo(tell); }
    void judgeLossAgain() override { reopenLost(); }

private:
    /// Any other value slides to the right as well.
    enum class Gravity { Down = 0, None = 1 };

    /// The parameters that take effect as a game starts.
    struct Setup {
        bool diagonal = false;
        bool takesEmpty = false;
        int lowestNumber = 0;
        Gravity gravity = Gravity::Down;
    };

    void enterState(int code) override;
    void readParams() override;
    void startGame() override;
    void resetGoal() override;
    void showAgain() override;
    void layOut(int columns, int rows, GVec2f cellSize) override;
    int score() const override { return m_score; }
    void clearCopies() override;
    void touch(int cell) override;
    int lowestNumber() const override { return m_setup.lowestNumber; }
    void onCommitted(const Commit& commit) override;
    bool dropTokens() override;
    void showMove(const match3::Chain& move) override;
    void saveBoard() override;
    void restoreScore(int former) override;

    void applySetup();
    /// Null once another player has taken over: he has a saved board of his own.
    [[nodiscard]] GOptions* saves() const;
    void store() const;
    void load();
    /// Gives the counter that is to show it.
    GObject* setScore(int value);

    Setup m_setup;
    int m_score = 0;
    /// Since the last move, by a state that a script may have sold. What that did is saved once the board rests.
    bool m_isHelped = false;
    /// Whose game it is.
    KnownPlayer m_player;
    TempObjects m_hints;
};

} // namespace tessarine::viewer
