#pragma once

#include "viewer/games/common/BattleWatch.h"
#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/PauseAsker.h"
#include "viewer/games/words/WordPainter.h"

namespace tessarine::viewer {

class GCounter;

/// A grid of words whose letters are mixed. The player exchanges letters until every word stands.
class GWords : public GObject, public IFoughtGame {
public:
    static constexpr ClassInfo kClass{"GWords", "words", TypeCode{89}};
    /// Those from `Paused` on have no name.
    enum class State {
        Pause,
        Resume,
        Clear,
        Restart,
        HintLetter,
        HintWord,
        HintCorrect,
        Paused,
        Waiting,
        Dragging,
        ExchangeDue,
        Exchanging,
        Settling,
        Over
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool capturedRelease(GVec2f screenPoint) override;
    void onPressLost() override;
    void sayToAll(Broadcast message) override;

    /// Null without a level.
    [[nodiscard]] const words::WordField* field() const { return m_field.get(); }
    bool isDecided() const override { return m_isWon; }

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override {
        return isAnotherGiven({"state", "level_id", "levels_file", "rules_preset", "lib_tag"});
    }
    bool isPlayedOut() const override { return m_field && (m_isNew || is(State::Over) || m_battle.endsGame()); }
    void enterState(int code) override;
    void onDestroy() override { m_field.reset(); }

private:
    enum class Outcome { Lost = -1, Won = 1 };

    [[nodiscard]] bool isShowingMove() const;
    [[nodiscard]] std::optional<EarlyInput::Target> letterAt(GVec2f point) const;
    void restart();
    [[nodiscard]] std::string libraryFile() const;
    void followPins();
    void centreField();
    void pause();
    void clear();
    void hint(State kind);
    void advanceMove(words::WordField& field);
    void countMove();
    void awaitInput();
    void finish(Outcome outcome);
    void showMoves();
    void showScore();

    /// Shared with every call into it, since a group or a letter's script may restart the game meanwhile.
    std::shared_ptr<words::WordField> m_field;
    words::WordPainter m_painter{*this};
    Handle<GCounter> m_movesCounter;
    Handle<GCounter> m_scoreCounter;
    int m_levelId = 0;
    /// Begun and not seen yet. A visit then begins it with its battle, which may be kept too.
    bool m_isNew = false;
    BattleWatch m_battle{*this, "battle"};
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [this](GVec2f point) { return letterAt(point); }};
    /// The battle has yet to hear of the last move.
    bool m_isMoveUntold = false;
    bool m_isWon = false;
    State m_beforePause = State::Pause;
    PauseAsker m_pauseAsker{*this};
};

} // namespace tessarine::viewer
