/*
 * Builds and drives a real game on fake or real media. Opening the project makes a new `GViewer`
 * and runs frames of no time until the layout step is reached; settling runs more of them until
 * the first screen stands or loading fails. Each frame advances the manual clock and the game by
 * the same `dt`, then draws.
 */
#include "tests/support/viewer/GameRig.h"

#include "tests/support/opengl/OffscreenGl.h"
#include "viewer/media/fonts/GFontManager.h"

namespace tessarine::test {

using namespace viewer;

namespace {

constexpr int kWidth = 800;
constexpr int kHeight = 600;
constexpr int kMostLoadingFrames = 10'000;

} // namespace

struct GameRig::RealMedia {
    explicit RealMedia(const GameConfig& config)
        : images(res, gl.render, config), fonts(gl.render, config, {binFolder()}, &res) {}

    // Stands before the images and fonts because both are constructed with its renderer; it is
    // also destroyed after them.
    OffscreenGl gl{kWidth, kHeight};
    GRes res;
    IGResImg images;
    GFontManager fonts;
};

GameRig::GameRig(Drawing drawing) : media(kWidth, kHeight) {
    if (drawing == Drawing::RealPixels) {
        media.config.set("Fonts", "font_0", "main");
        m_real = std::make_unique<RealMedia>(media.config);
    }
}

GameRig::~GameRig() = default;

IGRender& GameRig::render() {
    return m_real ? m_real->gl.render : media.render;
}

void GameRig::openProject() {
    if (m_game)
        m_game->close();
    m_game.reset();
    launch.folder = project.path();
    m_game = std::make_unique<GViewer>(
        ViewerSetup{host, clock, media.config, render(), m_real ? m_real->images : media.images,
                    m_real ? static_cast<IGFontManager&>(m_real->fonts) : media.fonts, m_real ? m_real->res : media.res,
                    [] { return nullptr; }, debugMode, launch});
    m_game->init(kWidth, kHeight);
    m_game->loadDeviceSettings();
    m_game->stepNext(LoadStep::BeginLoadFirstScreen);
    while (m_game->player().steps.step() < LoadStep::LoadLayout)
        frame(0);
    engine().sound = &media.sounds;
}

bool GameRig::start() {
    openProject();
    return settle();
}

bool GameRig::settle() {
    const Player& player = game().player();
    // An error ends the loop at once, and the limit stops a load that would go on forever.
    for (int i = 0; i < kMostLoadingFrames && player.steps.step() != LoadStep::Error; ++i) {
        if (player.steps.step() == LoadStep::Complete && !player.loadingScreen && !engine().navigation.needReload)
            return true;
        frame(0);
    }
    return false;
}

void GameRig::step(int milliseconds) {
    // The last frame takes the rest: 25 ms run as frames of 10, 10 and 5.
    for (; milliseconds > 0; milliseconds -= kFrameMs)
        frame(std::min(milliseconds, kFrameMs));
}

void GameRig::frame(int dt) {
    clock.elapsedMs += dt;
    m_game->update(dt);
    render().startFrame();
    m_game->draw(render());
    render().endFrame();
}

Bitmap GameRig::screenshot() {
    render().startFrame();
    m_game->draw(render());
    render().flush();
    Bitmap pixels = render().readPixels();
    render().endFrame();
    return pixels;
}

} // namespace tessarine::test
