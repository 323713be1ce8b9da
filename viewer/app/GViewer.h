#pragma once

#include "viewer/app/InputRouter.h"
#include "viewer/app/loading/ProjectLoader.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/media/services/IGRating.h"

namespace tessarine::viewer {

class INetwork;

/// What the command line puts in place of the device file's values.
struct LaunchOverrides {
    /// Where the device file and a relative project file are looked up.
    std::filesystem::path folder;
    std::optional<int> screen;
    std::optional<int> layout;
};

/// What the program gives the player. All of it must outlive the player.
struct ViewerSetup {
    Host& host;
    GameClock& clock;
    const GameConfig& config;
    IGRender& render;
    IGResImg& images;
    IGFontManager& fonts;
    GRes& resources;
    ProjectLoader::SoundFactory createSoundManager;
    bool debugMode = false;
    LaunchOverrides launch;
    /// Without one the game sends nothing and no answer ever comes.
    INetwork* network = nullptr;
};

/// The player: turns a project into running screens. The window calls `init`, `loadDeviceSettings` and
/// `stepNext(LoadStep::BeginLoadFirstScreen)`, then `update` and `draw` in every frame, and `close` at the end.
class GViewer : private IGRatingListener {
public:
    explicit GViewer(ViewerSetup setup);
    ~GViewer() override;

    void init(int width, int height);
    /// Reads the device file for the window's size, or else "viewer.xml".
    void loadDeviceSettings();
    void stepNext(LoadStep step) { m_player.steps.stepNext(step); }
    void update(int dt);
    void draw(IGRender& render);
    /// Saves the game and destroys its objects.
    void close();

    void onMouseDown(const PointerEvent& event) { input(&InputRouter::onMouseDown, event); }
    void onMouseUp(const PointerEvent& event) { input(&InputRouter::onMouseUp, event); }
    void onMouseDrag(const PointerEvent& event) { input(&InputRouter::onMouseDrag, event); }
    void onMouseHover(const PointerEvent& event) { input(&InputRouter::onMouseHover, event); }
    void onWheel(Wheel direction, GVec2f point) { input(&InputRouter::onWheel, direction, point); }
    bool onKeyDown(Key key, bool isRepeat = false) { return input(&InputRouter::onKeyDown, key, isRepeat); }
    void onKeyUp(Key key) { input(&InputRouter::onKeyUp, key); }
    void onText(std::string_view text) { input(&InputRouter::onText, text); }

    void onPause();
    /// `restored` is true when the window comes back from being minimised.
    void onResume(bool restored);
    void setFullscreen(bool on);
    void resize(int width, int height);
    void reloadProject() { m_loader.reloadProject(); }
    /// Ends the program as a fault would, to try out the crash handler.
    [[noreturn]] static void crashSimulate();

    /// The display mode that the game wants.
    [[nodiscard]] bool fullScreenRequest() const { return m_engine.fullScreenRequest; }
    /// Over the last second.
    [[nodiscard]] float fps() const { return m_fps; }
    [[nodiscard]] GVec2f mousePosition() const { return m_input.mousePosition(); }
    [[nodiscard]] Engine& engine() { return m_engine; }
    [[nodiscard]] Player& player() { return m_player; }

private:
    /// Where every event of the player's enters.
    template <typename Result, typename... Event>
    Result input(Result (InputRouter::*handler)(Event...), std::type_identity_t<Event>... event) {
        const WholeStep step(m_engine);
        return (m_input.*handler)(event...);
    }
    void onRatingButtonClick(int button) override;
    void updateClocks(int dt);
    void updateServices(int dt);
    void updateScreen(int dt);
    [[nodiscard]] bool waitsForDynamicAtlases() const;
    void resumeGame(bool restored);
    /// Whoever has heard of the pause.
    void tellOfResume(GScreen* shown) const;
    /// The cloud must hear of the window on whichever screen it stands; `told` has heard already.
    void tellCloud(Broadcast message, const GScreen* told) const;
    void drawScreen(IGRender& render);
    void drawProgress(IGRender& render);
    void drawErrors(IGRender& render) const;

    IGRender& m_render;
    LaunchOverrides m_launch;
    GRating m_rating{this};
    Engine m_engine;
    Player m_player{m_engine};
    SceneStore m_scenes{m_player};
    ScreenSwitcher m_screens{m_player, m_scenes};
    InputRouter m_input{m_player, m_screens};
    LoadingIndicator m_indicator{m_engine};
    ProjectLoader m_loader;
    int m_ratingDelay;
    int m_lastFrameTime = 0;
    int m_countedFrames = 0;
    int m_countedTime = 0;
    float m_fps = 0;
    bool m_showBuildDate;
};

} // namespace tessarine::viewer
