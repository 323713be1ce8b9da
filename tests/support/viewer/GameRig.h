#pragma once

#include "tests/support/media/FakeMedia.h"
#include "tests/support/viewer/EngineFakes.h"
#include "viewer/app/GViewer.h"

#include <stdexcept>

namespace tessarine::test {

/// What a rig draws on: a device that records, or OpenGL with the shipped font.
enum class Drawing { Recorded, RealPixels };

/// The real player in an 800 x 600 window, on a project folder that the test fills. Time moves only in `step`.
class GameRig {
public:
    static constexpr int kFrameMs = 10;

    explicit GameRig(Drawing drawing = Drawing::Recorded);
    ~GameRig();

    RecordingEngineLog log;
    TemporaryFolder project;
    RecordingHost host;
    ManualGameClock clock;
    /// With real pixels only its `config` and `sounds` are in use.
    FakeMedia media;
    bool debugMode = false;
    viewer::LaunchOverrides launch;

    /// Closes the game that runs, if any, and starts it. True when the first screen is shown.
    bool start();
    /// Ends the game as a kill does. Start it again before anything else.
    void kill() { m_game.reset(); }
    /// Runs frames that take no time until loading has ended, well or badly.
    bool settle();
    /// Lets that much time pass, in whole frames with drawing.
    void step(int milliseconds = kFrameMs);
    void frame(int dt);
    void press(float x, float y) { game().onMouseDown({{x, y}, true}); }
    void dragTo(float x, float y) { game().onMouseDrag({{x, y}, true}); }
    void release(float x, float y) { game().onMouseUp({{x, y}, false}); }
    void click(float x, float y) { press(x, y), release(x, y); }

    [[nodiscard]] viewer::GViewer& game() { return *m_game; }
    [[nodiscard]] viewer::Engine& engine() { return m_game->engine(); }
    [[nodiscard]] int screenId() { return game().player().currentScreen ? game().player().currentScreen->id() : -1; }
    /// Fails the test when there is no such object.
    template <typename T = viewer::GObject>
    T& object(int id) {
        T* found = engine().getObject<T>(id);
        if (!found)
            throw std::runtime_error("no object of this class has the id " + std::to_string(id));
        return *found;
    }
    [[nodiscard]] std::string stateOf(int id) { return std::string(object(id).getStateName()); }
    /// Draws the game as it stands; needs real pixels.
    [[nodiscard]] viewer::Bitmap screenshot();

protected:
    /// Starts the game and stops before its layout is read.
    void openProject();

private:
    struct RealMedia;

    [[nodiscard]] viewer::IGRender& render();

    std::unique_ptr<RealMedia> m_real;
    std::unique_ptr<viewer::GViewer> m_game;
};

} // namespace tessarine::test
