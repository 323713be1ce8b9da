/*
 * Drives a running game frame by frame and passes on what happens to its window. update moves
 * loading, clocks, services and the current screen forward, in that order, and leaves the frame at
 * the first stage that is not ready; draw then paints the state it finds, with progress and errors
 * on top. Pausing, resuming and closing are broadcast to the screens and the cloud, and the
 * options are saved after the objects have heard of a pause or a close. The methods work together
 * through flags in the player and the engine, such as shortenNextFrame, which onResume sets and
 * update uses up.
 */
#include "viewer/app/GViewer.h"

#include "viewer/app/SceneClasses.h"
#include "viewer/app/SleepWatch.h"
#include "viewer/app/debug/DebugTools.h"
#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/NetworkService.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/table/lists/IMoreGames.h"

#include "common/files/OtherComputers.h"
#include "common/files/Paths.h"

#include <algorithm>
#include <cstdlib>

namespace tessarine::viewer {
namespace {

constexpr int kRatingDelayMs = 1000;
constexpr int kShortenedFrameMs = 10;
// Upper limit for the image loading steps that one draw call makes while dynamic atlases are
// awaited.
constexpr int kDynamicStepsPerFrame = 5;
constexpr IGColor kRed = IGColor::fromRgb(0xFF0000);

/// What lives on global screens hears of the window as what is shown does.
void tellScreens(const Engine& engine, Broadcast message, GScreen* shown) {
    // Without a shown screen the global ones hear nothing either; hasHeard relies on the same
    // rule.
    if (!shown)
        return;
    // The list is complete before the first message goes out, so what objects do in reply cannot
    // disturb the walk over screenIds. Each handle is tested again below, as its screen may be
    // gone by then. A shown screen that is also global is left out of the walk and hears the
    // message once.
    std::vector<Handle<GScreen>> screens{shown};
    for (const int id : engine.navigation.screenIds) {
        if (auto* screen = engine.getObject<GScreen>(id); screen && screen != shown && screen->isGlobal())
            screens.emplace_back(screen);
    }
    for (const Handle<GScreen>& screen : screens) {
        if (screen)
            screen->sayToAll(message);
    }
}

/// Whether an object has heard of the window with its screen.
bool hasHeard(GObject& object, const GScreen* shown) {
    // Must select the same screens as tellScreens: the shown one and the global ones, and none
    // when nothing is shown. If the two differed, the cloud or the options would hear a message
    // twice or not at all.
    const auto* screen = object.getRoot().as<GScreen>();
    return screen && shown && (screen == shown || screen->isGlobal());
}

/// What has been won or bought since the last save would be gone without a word.
void saveAtEnd(GOptions& options) {
    // The first try includes the cloud. If it fails, the player is told and may make room, and the
    // second try leaves the cloud out; only when that fails too is the progress reported as lost.
    const Status saved = options.save(nullptr, CloudSave::Yes, "GViewer::close");
    if (saved)
        return;
    alertError(
        "Your latest progress could not be saved.\n%s\n\nIf you can make room for it, do so before you press Ok.",
        saved.reason().c_str());
    if (const Status again = options.save(nullptr, CloudSave::No, "it failed before"); !again)
        alertError("Your latest progress is lost.\n%s", again.reason().c_str());
}

/// Switches what the options name for a change of the window. What isn't on the screen takes note, but leads nowhere.
void tellOfWindow(GOptions& options, std::string_view group, const GScreen* shown) {
    for (const GDataPtr& entry : options.params().findGroup(group)) {
        const auto tell = [&] { options.setStateObject(*entry); };
        // An entry whose object is not found also takes the second branch, so its states are still
        // set, but under stay.
        if (GObject* object = options.getObject(entry->getInt("obj", kNoId)); object && hasHeard(*object, shown))
            tell();
        else
            options.engine().navigation.stay(tell);
    }
}

} // namespace

GViewer::GViewer(ViewerSetup setup)
    : m_render(setup.render), m_launch(std::move(setup.launch)),
      m_engine(setup.host, setup.clock, setup.config, setup.resources, setup.images, setup.fonts),
      m_loader(m_player, m_scenes, m_screens, m_indicator, std::move(setup.createSoundManager)),
      m_ratingDelay(kRatingDelayMs), m_showBuildDate(setup.config.getIcfValue("Game", "show_build_date") == "1") {
    // The engine keeps a pointer to a member of this class. m_rating is declared before m_engine
    // and is therefore destroyed after it.
    m_engine.rating = &m_rating;
    m_engine.debugMode = setup.debugMode;
    if (INetwork* network = setup.network) {
        m_engine.createHttp = [network] { return network->createHttp(); };
        m_engine.services.registerService<NetworkService>(*network);
    }
    registerSceneClasses(m_engine);
    // A sleep of the computer is treated as a pause and a resume in one go, so the game is saved
    // and its objects hear of the time away. False keeps the welcome screen out of it. A game that
    // is already paused, or has no screen yet, is left alone.
    m_engine.services.registerService<SleepWatch>(m_engine.clock, [this] {
        if (m_player.currentScreen && !m_player.paused) {
            onPause();
            onResume(false);
        }
    });
    if (setup.debugMode)
        m_player.debug = std::make_unique<DebugTools>(*this);
}

GViewer::~GViewer() {
    // Objects and services may still use the sounds and texts as they go.
    m_engine.objects.reset(0);
    m_engine.services.destroyAll();
}

// Has to come before loadDeviceSettings, which chooses the device file by windowSize. Until a
// layout is known, the window's size serves as the layout's.
void GViewer::init(int width, int height) {
    m_engine.random.seed(static_cast<std::uint32_t>(m_engine.clock.now()));
    const GVec2f size{static_cast<float>(width), static_cast<float>(height)};
    m_engine.windowSize = m_player.layoutSize = size;
    m_player.placement = {size, size};
    logMessage("\nIGRender::init _width=%f, _height=%f;", size.x, size.y);
}

void GViewer::loadDeviceSettings() {
    DeviceSettings& settings = m_player.settings;
    const std::string sized =
        DeviceSettings::fileNameFor(truncateToInt(m_engine.windowSize.x), truncateToInt(m_engine.windowSize.y));
    // A window of 1024x768 tries "viewer_1024_768.xml" first. If neither file can be loaded, the
    // initial values of DeviceSettings stay in force.
    if (!settings.loadIni(m_launch.folder / sized, m_engine.config, m_player.errors))
        settings.loadIni(m_launch.folder / "viewer.xml", m_engine.config, m_player.errors);
    // An absolute project path replaces the folder here, as the / operator of std::filesystem
    // does, so the check is made on the joined path.
    const std::filesystem::path project = m_launch.folder / pathFromUtf8(settings.projectFile);
    const Status allowed = checkComputer(m_launch.folder, project);
    if (!allowed)
        m_player.errors.push_back(allowed.reason());
    // A refused project leaves an empty path, and its reason is already among the errors.
    settings.projectFile = allowed ? pathToUtf8(project) : std::string();
    // These come after loadIni so that the command line wins over the device file.
    settings.defaultScreen = m_launch.screen.value_or(settings.defaultScreen);
    settings.startsOnDefaultScreen = m_launch.screen.has_value();
    settings.defaultLayout = m_launch.layout.value_or(settings.defaultLayout);
    if (auto* moreGames = m_engine.services.find<IMoreGames>(); moreGames && settings.banners)
        moreGames->setup(*settings.banners);
}

void GViewer::crashSimulate() {
    // abort does not flush open streams, so the log has to be written out first.
    flushLog();
    std::abort();
}

bool GViewer::waitsForDynamicAtlases() const {
    return m_engine.images.holdsDynamicAtlases() && m_engine.images.hasPendingLoads();
}

void GViewer::update(int dt) {
    const WholeStep wholeStep(m_engine);
    m_engine.objects.collect();
    // The step is read only after this call, so a load that completes here lets the game go on in
    // the same frame.
    m_loader.processLoadStep();
    const LoadStep step = m_player.steps.step();
    if (step != LoadStep::Complete && step != LoadStep::LoadNextScreenResources)
        return;
    m_player.debug->beginUpdate();
    if (waitsForDynamicAtlases())
        return;
    if (step == LoadStep::Complete)
        m_loader.updateBackgroundLoading();
    // Time spent away must not reach the game as one huge step, so the first frame after a resume
    // counts as 10 ms, whatever dt was.
    if (std::exchange(m_engine.navigation.shortenNextFrame, false))
        dt = kShortenedFrameMs;
    updateClocks(dt);
    m_player.screenLoader.step();
    // With errors present, the clocks and the screen loader have still moved on, but services and
    // screen stand still.
    if (!m_player.errors.empty())
        return;
    updateServices(dt);
    // The screen that is left has already given its shared scenes to the next, which has not started yet.
    if (m_player.loadingScreen)
        return;
    m_screens.endTransition();
    // Stays set until the old objects are gone: they must not save their values over the newer options.
    if (m_engine.navigation.needReload) {
        if (GObject* edit = m_engine.singletons.edit)
            edit->sayToAll(Broadcast::Leave);
        reloadProject();
        // The reload replaces the objects, so the rest of this frame must not run on them.
        return;
    }
    // The services may have found that the computer has slept.
    if (std::exchange(m_engine.navigation.shortenNextFrame, false))
        dt = kShortenedFrameMs;
    // If the flag was set during updateServices, the clocks and services have had the full dt and
    // only the screen gets the shortened one.
    if (m_player.currentScreen && !m_player.paused)
        updateScreen(dt);
    m_player.debug->endUpdate();
}

void GViewer::updateClocks(int dt) {
    if (auto* statistics = m_engine.services.find<IStatistics>())
        statistics->advance(dt);
    if (IGameCenter* gameCenter = m_engine.singletons.gameCenter)
        gameCenter->advance(dt);
    // Counts down and stops at zero: a delay of 30 with frames of 16 ms goes to 14 and then to 0.
    m_engine.navigation.delay = std::max(m_engine.navigation.delay, dt) - dt;
    // Fires once, about a second of frame time after the start; from then on the value is no
    // longer above zero.
    if (m_ratingDelay > 0 && (m_ratingDelay -= dt) <= 0)
        m_rating.onActivate();
    m_rating.update(dt);
    m_input.timer(dt);

    ++m_countedFrames;
    m_countedTime += dt;
    // Averages over at least a second and then starts afresh: 63 frames of 16 ms make 1008 ms and
    // give 62.5.
    if (m_countedTime >= kMillisecondsPerSecond)
        m_fps = kMillisecondsPerSecond * static_cast<float>(std::exchange(m_countedFrames, 0)) /
                static_cast<float>(std::exchange(m_countedTime, 0));
    // Kept for draw, which is given no time of its own but animates the activity sign.
    m_lastFrameTime = dt;
}

void GViewer::updateServices(int dt) {
    // Only the sound stands still during a pause; store, cloud and services go on.
    if (m_engine.sound && !m_player.paused)
        m_engine.sound->update(dt);
    if (IStore* store = m_engine.singletons.store)
        store->advance(dt);
    if (ICloud* cloud = m_engine.singletons.cloud)
        cloud->advance(dt);
    m_engine.services.updateAll(dt);
}

void GViewer::updateScreen(int dt) {
    m_player.currentScreen->timer(static_cast<float>(dt));
    m_input.refreshCursor();
    m_screens.changeScreen();
    // A negative countdown means that none is running. The frame in which it runs out is still
    // played: 20 with frames of 16 ms goes to 4, then to -12, and the pause holds from the next
    // update.
    if (m_player.pauseCountdown >= 0 && (m_player.pauseCountdown -= dt) <= 0) {
        m_player.pauseCountdown = -1;
        m_player.paused = true;
    }
}

void GViewer::draw(IGRender& render) {
    // resize lifts this again.
    if (m_player.drawSuspended)
        return;
    // While this wait lasts, update does not advance the game. The limit keeps a single frame from
    // taking on all the loading at once.
    for (int i = 0; i < kDynamicStepsPerFrame && waitsForDynamicAtlases(); ++i)
        m_engine.images.loadStep();
    // update returns early as long as a screen is being loaded; the change is finished here, once
    // that loading is done.
    if (m_player.loadingScreen && m_player.screenLoader.isLoaded())
        m_screens.finishScreenChange();
    // The frame has just been cleared to the last colour.
    if (render.clearColor() != m_player.clearColor.withAlpha(kBlack.a)) {
        // Clearing a second time makes a new colour show in this very frame.
        render.setClearColor(m_player.clearColor);
        render.clear();
    }
    // resumeScreenPending is set by resumeGame when it switches to the welcome screen, so the old
    // screen does not flash up in between.
    if (m_player.currentScreen && m_player.errors.empty() && !m_player.resumeScreenPending && !m_player.reloadRequested)
        drawScreen(render);
    if (m_player.steps.step() != LoadStep::Complete)
        drawProgress(render);
    else if (std::exchange(m_player.firstLoad, false))
        m_indicator.unloadFirstLoadResources();
    // Errors that outlast the loading stop the game, and would leave a player with a black window.
    if (const LoadStep step = m_player.steps.step();
        m_engine.debugMode || step == LoadStep::Error || step == LoadStep::Complete)
        drawErrors(render);
    if (m_engine.debugMode)
        m_player.debug->draw(render);
    if (m_showBuildDate) {
        constexpr int kFontSize = 16;
        constexpr GVec2f kPlace{2, 12};
        render.setColor(kRed);
        render.setFontSize(kFontSize);
        render.drawText(__DATE__ " - " __TIME__, kPlace.x, kPlace.y);
    }
    // Drawn last so that it lies over everything else. firstLoad may have been reset a few lines
    // above, so the cursor appears in the first frame after loading.
    if (!m_player.firstLoad)
        m_input.drawCursor(render);
}

void GViewer::drawScreen(IGRender& render) {
    const GRectf area = m_player.placement.area();
    m_player.placeScreen(*m_player.currentScreen);
    // One pixel is added to the truncated size so that a partly covered edge is not cut off: a
    // width of 640.5 clips at 641.
    if (m_player.settings.cut) {
        render.pushClip(truncateToInt(area.x), truncateToInt(area.y), truncateToInt(std::trunc(area.w) + 1.0),
                        truncateToInt(std::trunc(area.h) + 1.0));
    }
    m_player.currentScreen->draw(render);
    if (const IStore* store = m_engine.singletons.store; store && store->purchaseInProgress())
        m_indicator.drawActivity(render, m_player.placement, m_lastFrameTime / 2);
    if (m_player.settings.cut)
        render.popClip();
}

void GViewer::drawProgress(IGRender& render) {
    using Load = LoadingIndicator::Load;
    const DeviceSettings& settings = m_player.settings;
    // After the first load, progress is shown only if the settings ask for it; after an error it
    // is not shown at all.
    if (m_player.steps.step() == LoadStep::Error || (!m_player.firstLoad && !settings.showNextScreenProgress))
        return;
    // The first load gets the bar whatever the settings say; later loads get it only with
    // progressBar set, and the activity sign otherwise.
    if (m_player.firstLoad || settings.progressBar) {
        m_indicator.drawProgress(render, m_player.placement, m_player.firstLoad ? Load::First : Load::Usual,
                                 m_player.steps.progress());
    } else {
        m_indicator.drawActivity(render, m_player.placement, m_lastFrameTime);
    }
}

void GViewer::drawErrors(IGRender& render) const {
    constexpr int kFontSize = 10;
    constexpr float kLineHeight = 28;
    constexpr float kMargin = 10;
    // y grows before each line is drawn, which puts the lines at 28, 56, 84 and so on.
    for (float y = 0; const std::string& line : m_player.errors) {
        render.setColor(kRed);
        render.setFontSize(kFontSize);
        render.drawText(line, kMargin, y += kLineHeight);
    }
}

void GViewer::close() {
    if (auto* statistics = m_engine.services.find<IStatistics>())
        statistics->suspendSession();
    logMessage("\nGViewer::Close()");
    flushLog();
    // A press that is still held ends before the objects hear of the closing, so its effects are
    // part of what is saved.
    input(&InputRouter::endPress);
    tellScreens(m_engine, Broadcast::Close, m_player.currentScreen);
    tellCloud(Broadcast::Close, m_player.currentScreen);
    // The order matters: objects react to Close first, then the options are saved, then the cloud
    // finishes its saves, and only after that are the objects destroyed.
    if (GOptions* options = m_engine.options())
        saveAtEnd(*options);
    if (ICloud* cloud = m_engine.singletons.cloud)
        cloud->finishSaves();
    m_engine.objects.reset(0);
    m_loader.close();
}

void GViewer::onPause() {
    if (auto* statistics = m_engine.services.find<IStatistics>())
        statistics->suspendSession();
    logMessage("\nGViewer::onPause()");
    flushLog();
    input(&InputRouter::endPress);
    m_player.paused = true;
    if (m_engine.sound)
        m_engine.sound->setMuted(true);
    tellScreens(m_engine, Broadcast::Pause, m_player.currentScreen);
    tellCloud(Broadcast::Pause, m_player.currentScreen);
    // After the objects, which put their last values into the options now. The game may never be resumed.
    if (GOptions* options = m_engine.options())
        (void)options->save(nullptr, CloudSave::Yes, "GViewer::onPause");
    logMessage("\n GFlurry::onPause()");
    m_engine.services.pauseAll();
}

void GViewer::onResume(bool restored) {
    logMessage("\n GFlurry::onResume()");
    if (auto* statistics = m_engine.services.find<IStatistics>())
        statistics->resumeSession();
    logMessage("\nGViewer::onResume()");
    flushLog();
    // The services run again before any object hears of the resume, the reverse of onPause, where
    // they stop last.
    m_engine.services.resumeAll();
    m_rating.onActivate();
    m_player.paused = false;
    m_engine.navigation.shortenNextFrame = true;
    if (m_engine.sound)
        m_engine.sound->setMuted(false);
    // Coming back from the store's own window is no new launch.
    const IStore* store = m_engine.singletons.store;
    // While a purchase or a restore is under way, the login check, launch counters, welcome screen
    // and "resume" entries are skipped. The objects still hear Resume, as they heard Pause.
    if (!store || (store->getState() != IStore::kStateBuying && store->getState() != IStore::kStateRestoring))
        resumeGame(restored);
    else
        tellOfResume(m_player.currentScreen);
}

void GViewer::tellOfResume(GScreen* shown) const {
    tellScreens(m_engine, Broadcast::Resume, shown);
    tellCloud(Broadcast::Resume, shown);
    // The time away is no play time, on whichever screen the options stand.
    if (GOptions* options = m_engine.options(); options && !hasHeard(*options, shown))
        options->sayToAll(Broadcast::Resume);
}

void GViewer::resumeGame(bool restored) {
    if (IGameCenter* gameCenter = m_engine.singletons.gameCenter)
        gameCenter->checkLogin();
    GOptions* options = m_engine.options();
    if (options)
        options->updateLaunchCounters();
    GScreen* target = m_player.currentScreen;
    // A welcome screen is looked for only when the window was minimised and a screen is already
    // running.
    if (GScreen* welcome = restored && target ? m_screens.findWelcomeScreen() : nullptr) {
        m_engine.services.screenChangeAll();
        m_screens.showScreen(*welcome, true);
        m_player.resumeScreenPending = true;
        // target now names the welcome screen, so that is the one to hear Resume. The old screen
        // is told to leave, unless it is the welcome screen itself.
        if (std::exchange(target, welcome) != welcome)
            m_player.currentScreen->sayToAll(Broadcast::Leave);
    }
    m_engine.activeSinceTime = m_engine.clock.now();
    tellOfResume(target);
    if (!options)
        return;
    tellOfWindow(*options, "resume", m_player.currentScreen);
    options->state(GOptions::State::UpdatePackStats);
}

void GViewer::tellCloud(Broadcast message, const GScreen* told) const {
    // With no screen shown, hasHeard is false and the cloud is told directly, so it does not miss
    // a pause or close during loading.
    if (ICloud* cloud = m_engine.singletons.cloud; cloud && !hasHeard(*cloud, told))
        cloud->sayToAll(message);
}

void GViewer::setFullscreen(bool on) {
    if (GOptions* options = m_engine.options()) {
        options->setInt("fullScreen", on ? 1 : 0);
        tellOfWindow(*options, on ? "fson" : "fsoff", m_player.currentScreen);
    }
    // Only records the wish, even without options; the mode is there for the window to read
    // through fullScreenRequest.
    m_engine.fullScreenRequest = on;
}

void GViewer::resize(int width, int height) {
    m_player.drawSuspended = false;
    // A window without area is ignored, so windowSize and the renderer keep their last usable
    // size. Drawing is allowed again even then.
    if (width <= 0 || height <= 0)
        return;
    if (GOptions* options = m_engine.options()) {
        // The new size is in the options before the "resize" entries are carried out, but the
        // engine's windowSize still holds the old one at that point.
        options->setInt("resw", width);
        options->setInt("resh", height);
        tellOfWindow(*options, "resize", m_player.currentScreen);
    }
    m_engine.windowSize = {static_cast<float>(width), static_cast<float>(height)};
    m_render.init(width, height);
    m_player.applyDeviceProfile();
    // Comes last, so objects find the new window size and device profile in place. Unlike a pause,
    // this goes to the current screen only, not to the global ones.
    if (m_player.currentScreen)
        m_player.currentScreen->sayToAll(Broadcast::Resize);
}

void GViewer::onRatingButtonClick(int button) {
    // Without options the answer is not stored anywhere. Otherwise it is kept both as a player
    // value and as a general one, and saved locally at once.
    if (GOptions* options = m_engine.options()) {
        options->setPlayerInt("rating", button);
        options->setInt("rating", button);
        (void)options->save(nullptr, CloudSave::No, "GViewer::onRatingButtonClick");
    }
}

} // namespace tessarine::viewer
