/*
 * Takes the player through loading in pieces: each call of processLoadStep runs the handler of the
 * current step, which moves on with stepNext once its work is done. A first load reads the
 * project, the progress images, the texts and the layout, prepares the global screens and then
 * loads the first screen's images. A next screen needs that last part alone, and reloadProject
 * enters again at the layout. Failures of the project or the layout end in the Error step, which
 * does no more work. The sound manager and the texts belong to the loader, and the engine borrows
 * them by pointer until close.
 */
#include "viewer/app/loading/ProjectLoader.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/resources/GRes.h"
#include "viewer/social/SocialClasses.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr const char* kResourceDataFile = "res.dat";
constexpr int kInitBudgetMs = 20;
constexpr int kImageBudgetMs = 10;
constexpr int kImageStepsPerFrame = 20;

float share(std::size_t done, std::size_t total) {
    // Nothing to do counts as done, so a total of 0 gives 1 instead of a division by zero.
    return total > 0 ? std::min(static_cast<float>(done) / static_cast<float>(total), 1.0F) : 1;
}

} // namespace

ProjectLoader::ProjectLoader(Player& player, SceneStore& scenes, ScreenSwitcher& screens, LoadingIndicator& indicator,
                             SoundFactory createSoundManager)
    : m_player(player), m_engine(player.engine), m_scenes(scenes), m_screens(screens), m_indicator(indicator),
      m_createSoundManager(std::move(createSoundManager)), m_texts(m_engine.config, m_engine.random) {}

void ProjectLoader::processLoadStep() {
    switch (m_player.steps.step()) {
    case LoadStep::BeginLoadFirstScreen:
        m_player.steps.stepNext(LoadStep::LoadConfigs);
        break;
    case LoadStep::BeginLoadNextScreen:
        m_player.steps.stepNext(LoadStep::LoadNextScreenResources);
        break;
    case LoadStep::LoadConfigs:
        loadProject();
        break;
    case LoadStep::LoadProgressResources:
        loadProgressResources();
        break;
    case LoadStep::LoadTexts:
        loadTexts();
        break;
    case LoadStep::LoadLayout:
        loadLayout();
        break;
    case LoadStep::InitGlobalScreens:
        initGlobalScreens();
        break;
    case LoadStep::LoadFirstScreenResources:
    case LoadStep::LoadNextScreenResources:
        loadScreenResources();
        break;
    case LoadStep::Idle:
    case LoadStep::Error:
    case LoadStep::Complete:
        break;
    }
}

void ProjectLoader::loadError(const std::string& message) {
    // The message is added after any details already collected, and has to be formed before
    // stepNext, while the step's name is still that of the failed one.
    m_player.errors.push_back(formatText("Load step %s error %s", m_player.steps.getLoadStepName(), message.c_str()));
    for (const std::string& line : m_player.errors)
        logError("%s", line.c_str());
    m_player.drawSuspended = false;
    m_player.steps.stepNext(LoadStep::Error);
}

void ProjectLoader::loadProject() {
    const DeviceSettings& settings = m_player.settings;
    m_player.firstLoad = true;
    m_player.clearColor = settings.clearColor;
    m_player.startScreenIndex = settings.defaultScreen;
    logMessage("\n _prjNm = %s \n", settings.projectFile.c_str());
    flushLog();
    Result<ProjectFile> loaded = ProjectFile::load(settings.projectFile, m_player.errors);
    if (!loaded) {
        loadError(loaded.reason());
        return;
    }
    const ProjectFile& project = m_player.project = *std::move(loaded);
    openResources();
    logMessage("\nprj = %s", settings.projectFile.c_str());
    logMessage("\nscr = %d", settings.defaultScreen);
    logMessage("\nlay = %d", settings.defaultLayout);
    logMessage("\nroot= %s", project.rootDir.c_str());
    logMessage("\nimgs= %s", project.imagesDir.c_str());
    logMessage("\ntxts= %s", project.textsDir.c_str());
    flushLog();

    // With three layouts, 0 to 2 are taken as they are, and -1 or 3 fall back to the first.
    const bool listed = settings.defaultLayout >= 0 && settings.defaultLayout < std::ssize(project.layouts);
    m_player.layoutIndex = listed ? settings.defaultLayout : 0;
    m_player.drawSuspended = false;
    m_player.setLayoutSize(project.layouts[static_cast<std::size_t>(m_player.layoutIndex)].size);
    m_player.applyDeviceProfile();
    m_player.steps.stepNext(LoadStep::LoadProgressResources);
}

void ProjectLoader::openResources() {
    const ProjectFile& project = m_player.project;
    m_engine.rootDir = project.rootDir;
    // Assigning straight away would build the new manager while the old one still lives.
    m_sound.reset();
    m_sound = m_createSoundManager();
    m_engine.sound = m_sound.get();
    // A failure here is logged and loading goes on. loadDB below takes the sound manager, so that
    // has to be set by now.
    if (!m_engine.resources.open(project.databaseDir, project.imagesDir, kResourceDataFile)) {
        logMessage("\nGViewer::loadProject: error open resourse base %s from dir %s", kResourceDataFile,
                   project.imagesDir.c_str());
    }
    m_engine.resources.loadDB(project.imagesDir, project.resourceBaseFile, m_engine.sound, m_engine.images,
                              m_player.errors);
}

void ProjectLoader::loadProgressResources() {
    // stepNext clears begun, so this runs once per entry into the step, and later calls just work
    // off the queue.
    if (!std::exchange(m_player.steps.begun, true))
        m_indicator.loadActivity();
    m_engine.images.loadStep();
    if (!m_engine.images.hasPendingLoads())
        m_player.steps.stepNext(LoadStep::LoadTexts);
}

void ProjectLoader::loadTexts() {
    const std::string& file = m_player.project.textsFile;
    // Texts that fail to load do not stop the game: the error is logged and the next step follows.
    if (!file.empty() && m_texts.load(file)) {
        m_texts.setLanguage(m_engine.host.deviceLanguage(), true);
        m_engine.texts = &m_texts;
    } else if (!file.empty()) {
        logError("GViewer::loadProject: Cannot load file %s", file.c_str());
    }
    m_player.steps.stepNext(LoadStep::LoadLayout);
}

void ProjectLoader::loadLayout() {
    registerReportingServices(m_engine);
    // The flag lives in the loader, not in the step, so a reload does not log the event again.
    if (!std::exchange(m_layoutLoadedBefore, true))
        m_engine.logEvent("1st_run_loadlayout_fix", {{"jailbroken", "no"}});
    if (const Status loaded = m_scenes.loadLayout(); !loaded) {
        loadError(loaded.reason());
        return;
    }
    if (SaveObstacle::stopsGame(m_engine)) {
        m_engine.objects.reset(0);
        // This goes to Error without loadError, so no message is added to the player's errors.
        return m_player.steps.stepNext(LoadStep::Error);
    }
    if (GOptions* options = m_engine.options()) {
        options->state(GOptions::State::UpdatePackStats);
        options->setPosition(m_engine.windowSize * 0.5F);
        options->getData().setValueFloat("x", options->x, 2);
        options->getData().setValueFloat("y", options->y, 2);
    }
    logMessage("\nGViewer::stepLoadLayout &GObject::gObjects[0]:0x%.8x\n",
               static_cast<unsigned>(reinterpret_cast<std::uintptr_t>(&m_engine.objects)));
    m_player.debug->onLayoutLoaded();
    m_player.steps.stepNext(LoadStep::InitGlobalScreens);
}

void ProjectLoader::beginGlobalScreens() {
    m_globalScreens.clear();
    m_globalScreenBegun = false;
    // Counted before the first screen is prepared, so that the total stays fixed while
    // m_stagesDone grows.
    m_stagesTotal = m_stagesDone = 0;
    for (const int id : m_engine.navigation.screenIds) {
        if (auto* screen = m_engine.getObject<GScreen>(id); screen && screen->isGlobal()) {
            m_globalScreens.push_back(screen);
            m_stagesTotal += screen->stageIds().size();
        }
    }
}

void ProjectLoader::initGlobalScreens() {
    if (!std::exchange(m_player.steps.begun, true))
        beginGlobalScreens();
    const std::int64_t deadline = m_engine.clock.milliseconds() + kInitBudgetMs;
    // The time is checked between pieces, so one long piece can overrun the budget. With 3 of 12
    // stages done the share is 0.25.
    while (!m_globalScreens.empty() && m_engine.clock.milliseconds() < deadline)
        prepareGlobalScreen();
    m_player.steps.stepProgress = share(m_stagesDone, m_stagesTotal);
    if (m_globalScreens.empty()) {
        // Comes after the last global screen, because prepareGlobalScreen overwrites
        // currentScreenId.
        m_screens.selectStartScreen();
        m_player.steps.stepNext(LoadStep::LoadFirstScreenResources);
    }
}

// Does one piece of the front screen, so the list must not be empty. The first call initialises
// the screen, and each later one runs one setChildrenStep until that reports the end; then
// finishInit is called and the screen leaves the list. If initScreen returns false, the screen
// leaves at once with its stages uncounted.
void ProjectLoader::prepareGlobalScreen() {
    GScreen& screen = *m_globalScreens.front();
    if (!m_globalScreenBegun) {
        m_scenes.checkScreenScenes(screen);
        m_engine.navigation.currentScreenId = screen.id();
        m_globalScreenBegun = screen.initScreen();
    } else {
        ++m_stagesDone;
        m_globalScreenBegun = !screen.setChildrenStep();
        if (!m_globalScreenBegun)
            screen.finishInit();
    }
    if (!m_globalScreenBegun)
        m_globalScreens.pop_front();
}

void ProjectLoader::loadScreenResources() {
    updateBackgroundLoading();
    m_player.screenLoader.step();
    const AtlasLoader& loader = m_engine.images.loader();
    m_player.steps.stepProgress =
        share(static_cast<std::size_t>(loader.loadedCount()), static_cast<std::size_t>(loader.queuedCount()));
    // The end is decided by the screen loader, not by the share, which is 1 already when nothing
    // is queued.
    if (m_player.screenLoader.isLoaded())
        m_player.steps.stepNext(LoadStep::Complete);
}

void ProjectLoader::updateBackgroundLoading() {
    IGResImg& images = m_engine.images;
    // Without a progress display there is no reason to spread the work over frames.
    const bool allAtOnce = !m_player.firstLoad && !m_player.settings.showNextScreenProgress;
    const std::int64_t deadline = m_engine.clock.milliseconds() + kImageBudgetMs;
    // While the limits apply, a call stops after 20 image steps or once more than 10 ms have
    // passed, whichever is first; the rest waits for the next call.
    for (int done = 0; images.hasPendingLoads(); ++done) {
        if (!allAtOnce && (done >= kImageStepsPerFrame || m_engine.clock.milliseconds() > deadline))
            break;
        images.loadStep();
    }
}

void ProjectLoader::reloadProject() {
    m_engine.services.reloadAll();
    const std::vector<ProjectFile::Layout>& layouts = m_player.project.layouts;
    if (m_player.layoutIndex < 0 || m_player.layoutIndex >= std::ssize(layouts)) {
        // With no valid layout to go back to, the request is dropped and the current step stays.
        m_engine.navigation.needReload = false;
        return;
    }
    m_player.setLayoutSize(layouts[static_cast<std::size_t>(m_player.layoutIndex)].size);
    m_player.reloadRequested = true;
    m_player.steps.stepNext(LoadStep::LoadLayout);
}

void ProjectLoader::close() {
    // Cleared before the sound manager is destroyed, so the engine is not left with a pointer to
    // it.
    m_engine.sound = nullptr;
    m_engine.texts = nullptr;
    m_sound.reset();
}

} // namespace tessarine::viewer
