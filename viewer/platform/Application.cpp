/*
 * Runs one game from start to exit and passes the window's events to the viewer. `run` writes the
 * system report, shows the splash picture, loads the fonts and builds the viewer, then stays in
 * the window's loop until that ends. From there `tick` does a frame's work: it updates the game,
 * draws it, and applies a requested change to fullscreen. Mouse events share `m_pointer` and
 * `m_pointerPressed`, by which a press that reaches the window's margin is ended early.
 */
#include "viewer/platform/Application.h"

#include "viewer/app/debug/ODebugger.h"
#include "viewer/base/Log.h"
#include "viewer/base/SaveFile.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/media/images/ImageDecoders.h"
#include "viewer/media/sound/OSoundManager.h"
#include "viewer/platform/SocketChannel.h"
#include "viewer/platform/system/SystemReport.h"
#include "viewer/platform/window/MessageBoxes.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace tessarine::viewer {
namespace {

/// A press that comes this close to the window's edge ends there.
constexpr float kDragMargin = 10;
constexpr int kLoadingFrameMs = 30;

// Compares by the order of the `LoadStep` values, so a step added between these two counts as part
// of the start.
bool isStarting(LoadStep step) {
    return step >= LoadStep::LoadConfigs && step <= LoadStep::LoadFirstScreenResources;
}

// Only the first line of the file is used, or all of it when it has no line break. Without the
// file the address passed on is empty.
void openSurvey(Host& host) {
    const std::string survey = readFile("survey.txt").valueOr({});
    host.openUrl(std::string(trimmed(std::string_view(survey).substr(0, survey.find('\n')))));
}

} // namespace

// The other members are built from `m_setup`, not from the parameter, which has been moved from by
// then. `dataFolders` needs at least one entry, since the first goes to the host.
Application::Application(Setup setup)
    : m_setup(std::move(setup)), m_host(m_setup.window, m_setup.config, m_setup.dataFolders.front()),
      m_frames(m_setup.device), m_render(m_frames), m_images(m_resources, m_render, m_setup.config) {
    const auto [width, height] = m_setup.window.size();
    m_render.init(width, height);
    if (m_setup.config.getIcfInt("GameTrace", "atlasSwitches") == 1) {
        m_render.traceAtlases([this](int fid) {
            const GResFile* file = m_resources.findFile(fid);
            return file ? std::optional(file->name) : std::nullopt;
        });
    }
    if (m_setup.commandLine.time)
        m_clock.startAt(*m_setup.commandLine.time);
}

int Application::run() {
    writeSystemReport();
    showSplash();
    // The splash needs no fonts and is already on screen while they load. Without a font the game
    // ends here, before there is a viewer or a window loop.
    if (!m_fonts.emplace(m_render, m_setup.config, m_setup.dataFolders, &m_resources).hasFont()) {
        showAlertBox("Error", "The game's fonts are missing. They belong into a folder \"res\" beside the game or the "
                              "Viewer.");
        return EXIT_FAILURE;
    }
    startGame();
    const int exitCode = m_setup.window.run(*this);
    openSurvey(m_host);
    m_viewer->close();
    return exitCode;
}

void Application::writeSystemReport() {
    const auto [width, height] = m_setup.window.screenSize();
    const std::string report = systemReport(width, height, m_setup.window.screenBitsPerPixel()) + GRenderOGL::report();
    // A report that cannot be written is only logged; the game starts all the same.
    if (const Status written = writeSave(m_host.userFolder() / "viewer.info", report, Durability::Derived); !written)
        logMessage("\n%s", written.reason().c_str());
}

// Draws a single frame with the picture stretched over the whole window. A missing file is passed
// over in silence, while one that cannot be decoded is logged. The texture lives only as long as
// this function, so the frame is finished before it goes.
void Application::showSplash() {
    const Result<std::string> file = readFile("default.dat");
    if (!file)
        return;
    Result<Bitmap> picture = decodeBmp(*file);
    if (!picture) {
        logError("Cannot show default.dat: %s", picture.reason().c_str());
        return;
    }
    const TextureBuffer splash(m_render, std::move(*picture));
    const IGRender::TextureRef texture = splash.texture();
    const auto width = static_cast<float>(m_render.screenWidth());
    const auto height = static_cast<float>(m_render.screenHeight());
    m_render.startFrame();
    m_render.drawImage(texture, {0, 0, texture.width, texture.height},
                       QuadPoints{{{0, 0}, {0, height}, {width, height}, {width, 0}}});
    m_render.endFrame();
}

void Application::startGame() {
    const CommandLine& commandLine = m_setup.commandLine;
    m_viewer.emplace(ViewerSetup{
        .host = m_host,
        .clock = m_clock,
        .config = m_setup.config,
        .render = m_render,
        .images = m_images,
        .fonts = *m_fonts,
        .resources = m_resources,
        .createSoundManager = [this] { return std::make_unique<OSoundManager>(m_resources, m_soundDevice); },
        .debugMode = m_setup.debugMode,
        .launch = {pathFromUtf8(commandLine.folder), commandLine.screen, commandLine.layout},
        .network = &m_network});
    // The services are registered before `init` and the first loading step, so that both can
    // already find them.
    m_viewer->engine().services.registerService<SaveObstacle>([](const std::string& text) {
        return showAlertBox("Error", text, {"Try again", "Quit"}) == 0;
    });
    if (m_setup.debugMode) {
        m_viewer->engine().services.registerService<ODebugger>(m_viewer->player(),
                                                               std::make_unique<SocketChannel>(m_setup.window));
    }
    m_viewer->init(m_render.screenWidth(), m_render.screenHeight());
    m_viewer->loadDeviceSettings();
    m_viewer->stepNext(LoadStep::BeginLoadFirstScreen);
}

void Application::tick(int dt) {
    if (m_setup.instance.takeKnock())
        m_setup.window.raise();
    // Taken before the update and compared after drawing, so a change of screen in either is
    // noticed. Waiting input is then dropped before `endFrame` shows the new screen.
    const int visit = m_viewer->engine().navigation.visit;
    update(dt);
    m_render.startFrame();
    m_viewer->draw(m_render);
    // What the player has done before this screen is seen was not meant for it.
    if (m_viewer->engine().navigation.visit != visit)
        (void)m_setup.window.waitWithoutInput(0);
    m_render.endFrame();
    // Comes after `endFrame`, so that the window does not change in the middle of a frame.
    toggleFullscreen(m_viewer->fullScreenRequest());
}

void Application::update(int dt) {
    // An update takes one loading step. Quick ones share a frame, or each would wait for the display.
    const std::int64_t deadline = m_clock.milliseconds() + kLoadingFrameMs;
    // Only the first update gets the elapsed time; the extra ones pass 0, or the game's time would
    // run too fast. With steps of 5 ms six fit into the 30 ms, while a first step of 50 ms leaves
    // no room for another.
    m_viewer->update(dt);
    while (isStarting(m_viewer->player().steps.step()) && m_clock.milliseconds() < deadline)
        m_viewer->update(0);
}

// In a window of 800x600 the drag area reaches from 10 to 790 and from 10 to 590. A pressed move
// from (700, 300) to (900, 300) sends a drag to (790, 300), then the release, then a hover that is
// no longer pressed.
void Application::mouseMove(GVec2f point) {
    const GRectf dragArea{kDragMargin, kDragMargin, static_cast<float>(m_render.screenWidth()) - 2 * kDragMargin,
                          static_cast<float>(m_render.screenHeight()) - 2 * kDragMargin};
    const bool wasInside = dragArea.contains(std::exchange(m_pointer, point));
    const bool isInside = dragArea.contains(point);
    // A quick stroke that leaves in one jump has still dragged to the edge.
    if (m_pointerPressed && (isInside || wasInside)) {
        m_viewer->onMouseDrag({{std::max(std::min(point.x, dragArea.right()), dragArea.x),
                                std::max(std::min(point.y, dragArea.bottom()), dragArea.y)},
                               true});
    }
    if (m_pointerPressed && !isInside)
        lButtonUp(point);
    m_viewer->onMouseHover({point, m_pointerPressed});
}

void Application::lButtonDown(GVec2f point) {
    // The next `mouseMove` judges from this point whether the stroke began inside the drag area.
    m_pointer = point;
    m_pointerPressed = true;
    m_viewer->onMouseDown({point, true});
}

// The flag is cleared with the first release, so the real one, coming after a press that ended at
// the margin, is not reported a second time.
void Application::lButtonUp(GVec2f point) {
    // A press that has come to the window's edge has ended there.
    if (std::exchange(m_pointerPressed, false))
        m_viewer->onMouseUp({point, false});
}

// Called in every tick with the viewer's wish, and by the window as a listener. The comparison
// makes the usual case cheap, and the viewer is told of each switch whichever side asked for it.
void Application::toggleFullscreen(bool on) {
    if (on == m_setup.window.isFullscreen())
        return;
    logMessage("Switching fullscreen %s", on ? "on" : "off");
    m_setup.window.setFullscreen(on);
    m_viewer->setFullscreen(on);
}

void Application::resize(WindowSize size) {
    if (size == WindowSize{m_render.screenWidth(), m_render.screenHeight()})
        return;
    // The renderer takes the new size first, so the viewer lays itself out against a renderer that
    // already has it.
    m_render.init(size.width, size.height);
    m_viewer->resize(size.width, size.height);
}

// A paused game still counts as busy while a reload is wanted or loading is unfinished, because
// loading advances only through `tick`.
bool Application::isResting() {
    const Player& player = m_viewer->player();
    return player.paused && !player.reloadRequested && player.steps.step() == LoadStep::Complete;
}

} // namespace tessarine::viewer
