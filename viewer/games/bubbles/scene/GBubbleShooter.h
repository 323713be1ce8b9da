#pragma once

#include "viewer/games/bubbles/scene/AimMarker.h"
#include "viewer/games/bubbles/scene/Play.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/PauseAsker.h"
#include "viewer/games/common/UseWatch.h"

namespace tessarine::viewer::bubbles {

/// What both shooters are as scene objects: parameters, fixed steps, input, pausing, drawing, and the states in which
/// they behave alike. Each generation adds its own states and its rules.
class GBubbleShooter : public GObject, public IFoughtGame {
public:
    static constexpr int kStatusFinished = 4;
    /// Of both shooters. Those with names come first, and what follows `Swap` there is each shooter's own.
    enum class State {
        Pause,
        Resume,
        Hint,
        Gover,
        CursorOn,
        CursorOff,
        Swap,
        GameContinue,
        GameLose,
        DeleteBottom,
        ShowDigitSum,
        Rainbow = GameContinue,
        ShowStat,

        NewGame = ShowDigitSum + 1,
        NewGameFromConfig,
        RestoreGame,
        FieldAppear,
        LoadGun,
        Normal,
        ShotPrepare,
        FBubMove,
        BombDiagonalMove,
        FBubLanded,
        Anim,
        FieldRemove,
        FieldRemoveDrop,
        AddRow,
        PushColumns,
        AddRowSettle,
        RemoveRow,
        PestCheck,
        CheckResult,
        FieldPop,
        GameOver,

        // The first's own.
        RemoveDropWait,

        // The second's own.
        /// Fireworks for a while, and then a new game.
        Attract,
        Restart,
        Rest,
        /// These two lead to a shot without a release.
        WindUp,
        Throw,
        ThrowDelay,
        Scroll,
    };

    GBubbleShooter(Engine& engine, GDataPtr params, Generation generation);

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override { return handle(event, &GBubbleShooter::beginPress); }
    bool mouseMv(const PointerEvent& event) override { return handle(event, &GBubbleShooter::drag); }
    bool mouseUp(const PointerEvent& event) override { return handle(event, &GBubbleShooter::endPress); }
    bool capturedRelease(GVec2f screenPoint) override;
    int say(GObject* from, Message message, int value) override;
    void sayToAll(Broadcast message) override;

    /// False before the start, after a level has failed to load, and once the screen has been left.
    [[nodiscard]] bool isRunning() const { return m_running; }
    [[nodiscard]] Play& play() { return m_play; }
    bool isDecided() const override { return isOver(); }

    /// `kStatusFinished` once a game has ended.
    int status = 0;

protected:
    void readParams() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override { return !m_running || isOver() || m_isBattleOver || m_knownLevel.hasChanged(); }
    void enterState(int code) final;
    void onDestroy() override { stop(); }

    /// Runs a state that leaves the current one as it is; false for any other.
    virtual bool act(State state);
    /// What a state does first.
    virtual void enter(State state);
    /// What the current state does in each step.
    virtual void work();
    virtual void workOnSwingingField();

    // The moves in which the generations differ.
    virtual void newRandomGame() = 0;
    virtual void newLevelGame() = 0;
    /// Puts new bubbles into the empty gun.
    virtual void reload() = 0;
    virtual void beginTurn();
    virtual void land() = 0;
    virtual void afterAnimation() = 0;
    virtual void drop() = 0;
    virtual void afterDrop() = 0;
    virtual void addRow() = 0;
    virtual void checkResult() = 0;

    /// Lays a save over the game that has just been set up; false when its field does not fit. What has been bought
    /// since comes into it first.
    virtual bool restore(SavedGame& saved);
    /// Once `start` has a game.
    virtual void onStarted() {}
    /// On the next visit to a "memo" game, whose displays have forgotten it.
    virtual void showAgain();
    virtual void stop();
    virtual void animate();
    /// The points are in the field's coordinates.
    virtual void press(GVec2f point);
    virtual void drag(GVec2f point);
    virtual void release(GVec2f point) = 0;
    [[nodiscard]] virtual const GClip& dotPicture() const { return m_play.resources.dot; }
    [[nodiscard]] virtual const GClip* labelPicture(int /*label*/) const { return nullptr; }

    /// The current state, or that which a pause has interrupted.
    [[nodiscard]] State playState() const { return is(State::Pause) ? m_pausedState : getState<State>(); }
    /// From one of the game's own states to the next.
    void go(State state);
    void goIf(bool condition, State state) {
        if (condition)
            go(state);
    }
    /// Shows the game that has just been set up.
    void openGame();
    /// Once the rows of a move are in their places.
    void afterSlide();
    void checkPests();
    /// After a move that was no hit. The colours that vanish with it bring no rows.
    void dropLoose();
    /// Logs why there is no level, and stops the game.
    void failToLoad(const std::string& reason);

    Play m_play;
    Board& m_board = m_play.board;
    GBSField& m_field = m_board.field;
    Scenery& m_scenery = m_play.scenery;
    AimMarker m_marker;
    /// Of the steps in the current state, without those of a pause.
    int m_stateMs = 0;
    /// Until then "resume" starts a new game.
    bool m_hasPaused = false;

private:
    /// It has been won or lost, though its bubbles may still pop.
    [[nodiscard]] bool isOver() const { return playState() == State::FieldPop || playState() == State::GameOver; }
    void beginAnew();
    /// An end that the battle has told is the game's too, until an item lets both go on.
    void followBattle();
    void saveUse();
    void beginPress(GVec2f point);
    void endPress(GVec2f point);
    bool handle(const PointerEvent& event, void (GBubbleShooter::*action)(GVec2f));
    void runIf(bool condition, void (GBubbleShooter::*action)()) {
        if (condition)
            (this->*action)();
    }
    void step();
    void pause();
    void resume();

    float m_unspentMs = 0;
    State m_pausedState = State::Pause;
    PauseAsker m_pauseAsker{*this};
    bool m_running = false;
    bool m_isBattleOver = false;
    KnownLevel m_knownLevel{*this, {"levelFile", "levelNum", "rules_preset", "lv", "pnw", "pnh"}};
    UseWatch m_use;
    /// Whose turn it is.
    KnownPlayer m_player;
    /// The player has come back to a "memo" game, which has yet to take its first step.
    bool m_isBack = false;
    /// The release that is under way ends a press on the game.
    bool m_ownsRelease = false;
};

} // namespace tessarine::viewer::bubbles
