#pragma once

#include "viewer/games/bubbles/scene/AimMarker.h"
#include "viewer/games/bubbles/scene/Play.h"

namespace tessarine::viewer::bubbles {

/// What both shooters are as scene objects: parameters, fixed steps, input, pausing and drawing. Each generation adds
/// its state machine.
class GBubbleShooter : public GObject {
public:
    static constexpr TypeCode kType{70};
    static constexpr int kStatusFinished = 4;

    GBubbleShooter(Engine& engine, GDataPtr params, Generation generation);

    bool init() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override { return handle(event, &GBubbleShooter::press); }
    bool mouseMv(const PointerEvent& event) override { return handle(event, &GBubbleShooter::drag); }
    bool mouseUp(const PointerEvent& event) override { return handle(event, &GBubbleShooter::release); }
    int say(GObject* from, Message message, int value) override;
    void sayToAll(Broadcast message) override;

    /// False before the start, after a level has failed to load, and once the screen has been left.
    [[nodiscard]] bool isRunning() const { return m_running; }
    [[nodiscard]] Play& play() { return m_play; }

    /// `kStatusFinished` once a game has ended.
    int status = 0;

protected:
    static constexpr int kShotPrepareMs = 5 * kStepMs;

    /// The codes of the states that the base class has to know.
    struct Codes {
        int newGame;
        int newGameFromConfig;
        int restoreGame;
        /// The player aims.
        int normal;
    };

    void enterState(int code) final;
    void onDestroy() override { stop(); }

    [[nodiscard]] virtual Codes codes() const = 0;
    /// Runs a state that leaves the current one as it is; false for any other.
    virtual bool act(int code) = 0;
    /// What a state does first.
    virtual void enter(int code) = 0;
    /// What the current state does in each step.
    virtual void work() = 0;
    /// Lays a save over the game that has just been set up; false when its field does not fit.
    virtual bool restore(const SavedGame& saved);
    /// Once `start` has a game.
    virtual void onStarted() {}
    virtual void stop();
    virtual void animate();
    /// The points are in the field's coordinates.
    virtual void press(GVec2f point);
    virtual void drag(GVec2f point);
    virtual void release(GVec2f point) = 0;
    [[nodiscard]] virtual const GClip& dotPicture() const { return m_play.resources.dot; }
    [[nodiscard]] virtual const GClip* labelPicture(int /*label*/) const { return nullptr; }

    /// From one of the game's own states to the next.
    template <typename State>
    void go(State state) {
        recordState(state);
        m_stateMs = 0;
        enter(static_cast<int>(state));
    }
    template <typename State>
    void goIf(bool condition, State state) {
        if (condition)
            go(state);
    }
    template <typename Game>
    void runIf(bool condition, void (Game::*action)()) {
        if (condition)
            (static_cast<Game*>(this)->*action)();
    }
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
    bool handle(const PointerEvent& event, void (GBubbleShooter::*action)(GVec2f));
    void step();
    void pause();
    void resume();

    float m_unspentMs = 0;
    int m_pausedState = 0;
    bool m_running = false;
};

} // namespace tessarine::viewer::bubbles
