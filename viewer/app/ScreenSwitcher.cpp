/*
 * Moves the game from screen to screen in two halves. The first names the next screen, updates
 * where "back" leads and hands the screen to the loader while the old one stays on display; the
 * second, finishScreenChange(), makes it current. In between, m_player.loadingScreen is set and
 * holds further changes up. The journey lies in navigation.previousScreenId and in navigation.way,
 * which has the ids before that one, oldest first. Updates that add to it or search it put the two
 * together as one list and then split the last id off again.
 */
#include "viewer/app/ScreenSwitcher.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/services/IResumption.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/sound/ISoundManager.h"

#include <algorithm>

namespace tessarine::viewer {

namespace {

bool isRemembered(const GScreen& screen) {
    return screen.getParamBool("save", true);
}

} // namespace

// Positions count the screens that were found, so they differ from those in screenIds when an id
// there has no screen.
std::vector<GScreen*> ScreenSwitcher::screens() const {
    std::vector<GScreen*> found;
    for (const int id : m_engine.navigation.screenIds) {
        if (auto* screen = m_engine.getObject<GScreen>(id))
            found.push_back(screen);
    }
    return found;
}

GScreen& ScreenSwitcher::screenAt(int position) const {
    const std::vector<GScreen*> all = screens();
    // At least one screen must exist, since a position below 0 or past the end falls back to
    // element 0.
    return *all[position >= 0 && position < std::ssize(all) ? static_cast<std::size_t>(position) : 0];
}

GScreen* ScreenSwitcher::findWelcomeScreen() const {
    const std::vector<GScreen*> all = screens();
    const auto found = std::ranges::find_if(all, &GScreen::isWelcome);
    return found != all.end() ? *found : nullptr;
}

void ScreenSwitcher::setPreviousScreen(int id) {
    m_engine.navigation.previousScreenId = id;
    if (GOptions* options = m_engine.options())
        options->setPrevScrId(id);
}

void ScreenSwitcher::followPlayer() {
    GOptions* options = m_engine.options();
    Navigation& navigation = m_engine.navigation;
    Journey own{navigation.way, options ? options->getInt("curScrID", kNoId) : kNoId};
    // The journey is handed over as one list, with the previous screen at its end. When follow()
    // returns false, navigation and options stay as they are.
    own.way.push_back(navigation.previousScreenId);
    if (!m_journeys.follow(m_engine, own, {}))
        return;
    // "Back" must not lead to the screen already shown. With {3, 5, 7} and current screen 7 this
    // leaves {3, 5}, from which takePreviousScreen() makes previous 5 and way {3}.
    while (!own.way.empty() && own.way.back() == navigation.currentScreenId)
        own.way.pop_back();
    navigation.way = std::move(own.way);
    takePreviousScreen();
    leadBackFrom(*m_player.currentScreen);
    // Goes in first, because rememberScreen() then replaces it, except when the current screen is
    // not to be remembered.
    options->setInt("curScrID", own.rememberedScreen);
    (void)rememberScreen(*m_player.currentScreen);
}

void ScreenSwitcher::takePreviousScreen() {
    std::vector<int>& way = m_engine.navigation.way;
    // An update of the game may have dropped some.
    std::erase_if(way, [this](int id) { return !m_engine.getObject<GScreen>(id); });
    // Overwrites the previous screen, so a caller that wants to keep it has to push it onto the
    // way first. Way {2, 4, 9} becomes previous 9 and way {2, 4}; an empty way gives kNoId.
    setPreviousScreen(way.empty() ? kNoId : way.back());
    if (!way.empty())
        way.pop_back();
    // Written after the pop, so the stored list lacks the previous screen, which has its own
    // option. selectStartScreen() reads both and joins them again.
    rememberWay();
}

void ScreenSwitcher::rememberWay() const {
    if (GOptions* options = m_engine.options())
        options->setStr("prevScrIDs", joinInts(m_engine.navigation.way));
}

void ScreenSwitcher::leaveFor(const GScreen& next) {
    Navigation& navigation = m_engine.navigation;
    const int left = std::exchange(navigation.currentScreenId, next.id());
    // changeScreen() and selectStartScreen() set the id before showScreen() calls this, and that
    // call then ends here. Without the test the screen would be entered into its own way.
    if (left == next.id())
        return;
    // Going back uses the way up and does not note the screen that is left. With previous 4 and
    // way {1, 3}, a return to 4 makes previous 3 and way {1}.
    if (std::exchange(navigation.goesBack, false)) {
        takePreviousScreen();
        leadBackFrom(next);
    } else {
        leadBackTo(left);
    }
}

void ScreenSwitcher::leadBackTo(int left) {
    std::vector<int>& way = m_engine.navigation.way;
    const int previous = m_engine.navigation.previousScreenId;
    // Both ids are removed before they are added again, so a screen visited twice moves to the
    // end. Way {1, 2, 3} with previous 4 and left 2 becomes {1, 3, 4, 2}, then previous 2 and way
    // {1, 3, 4}.
    std::erase_if(way, [&](int id) { return id == left || id == previous; });
    if (previous != left)
        way.push_back(previous);
    way.push_back(left);
    takePreviousScreen();
}

void ScreenSwitcher::leadBackFrom(const GScreen& screen) {
    const GScreen& first = screenAt(m_player.settings.defaultScreen);
    // Set in navigation alone and not through setPreviousScreen(), so the options do not record
    // this fallback. On the default screen itself nothing is set.
    if (m_engine.navigation.previousScreenId < 0 && &first != &screen)
        m_engine.navigation.previousScreenId = first.id();
}

void ScreenSwitcher::stopSounds() const {
    if (m_engine.sound)
        m_engine.sound->stopAllSounds(ISoundManager::StopMode::ScreenChange);
}

void ScreenSwitcher::selectStartScreen() {
    GOptions* options = m_engine.options();
    const bool reloads = std::exchange(m_player.reloadRequested, false);
    // A reload restores the screen even where the settings start on the default one, but
    // restoreScreen has to be on in both cases.
    const bool restore =
        options && m_player.settings.restoreScreen && (reloads || !m_player.settings.startsOnDefaultScreen);
    int saved = restore ? options->getInt("curScrID", kNoId) : kNoId;
    const int previous = restore ? options->getPrevScrId() : kNoId;
    m_engine.navigation.way = parseIntList(restore ? options->getStr("prevScrIDs") : "");
    m_journeys = {};
    if (reloads && options) {
        // The screen asked for wins over the saved one if it exists. The option is cleared either
        // way, so it counts for one reload.
        if (const int asked = options->getInt("reloadScrID", kNoId); m_engine.getObject<GScreen>(asked))
            saved = asked;
        options->setInt("reloadScrID", kNoId);
        logMessage("\n\nnew start scr = %d \n\n", saved);
    } else if (const auto* last = m_engine.getObject<GScreen>(saved); last && !isRemembered(*last)) {
        // A newer version of the game spares its players a dead end.
        saved = kNoId;
    }
    // It may also have dropped the screen.
    if (!m_engine.getObject<GScreen>(saved))
        saved = kNoId;

    const std::vector<GScreen*> all = screens();
    int& start = m_player.startScreenIndex;
    std::vector<int> welcoming;
    for (int position = 0; const GScreen* screen : all) {
        // The saved screen is tested first and so is never among the welcoming ones. If no
        // position is chosen in this method, startScreenIndex keeps the value that it came with.
        if (screen->id() == saved)
            start = position;
        else if (saved >= 0 && screen->isWelcome())
            welcoming.push_back(position);
        if (screen->id() == previous)
            setPreviousScreen(previous);
        ++position;
    }
    // One of the welcome screens is drawn at random, and the saved screen becomes the one to which
    // "back" leads.
    if (!welcoming.empty()) {
        start = welcoming[static_cast<std::size_t>(m_engine.random.below(static_cast<int>(welcoming.size())))];
        leadBackTo(saved);
    }

    GScreen& screen = screenAt(start);
    // Has to be set before showScreen(): after a reload leaveFor() would otherwise take the start
    // for a step from the old screen.
    m_engine.navigation.currentScreenId = screen.id();
    // The last screens may not be remembered, and the game begins on one before them.
    std::vector<int>& way = m_engine.navigation.way;
    way.push_back(m_engine.navigation.previousScreenId);
    // Searches from the newest id for the start screen or a remembered one, whichever comes first.
    // If it is the start screen, that entry and all after it go: starting on 5 with {2, 5, 8},
    // where 8 is not remembered, leaves {2}. If 8 is remembered, nothing is cut.
    const auto last = std::find_if(way.rbegin(), way.rend(), [&](int id) {
        const auto* passed = m_engine.getObject<GScreen>(id);
        return passed == &screen || (passed && isRemembered(*passed));
    });
    if (last != way.rend() && *last == screen.id())
        way.erase(std::prev(last.base()), way.end());
    takePreviousScreen();
    // An update of the game may have dropped the screen from which the player came.
    leadBackFrom(screen);
    logMessage("\nGViewer::loadLayout === Start screen: %s\n", screen.getNameOrUnknown());
    m_scenes.checkScreenScenes(screen);
    // True when a saved game goes on, either on its own screen or by way of a welcome screen.
    if (auto* resumption = m_engine.services.find<IResumption>())
        resumption->onStart(saved >= 0 && (screen.id() == saved || !welcoming.empty()));
    showScreen(screen, !screen.isGlobal());
    if (GOptions* loaded = m_engine.options())
        loaded->updateLaunchCounters();
}

void ScreenSwitcher::showScreen(GScreen& screen, bool init) {
    consoleLines().clear();
    m_engine.images.restartLoadTimings();
    if (m_player.currentScreen)
        leaveFor(screen);
    m_scenes.checkScreenScenes(screen);
    if (init)
        screen.beginVisit();
    else
        screen.attachStages();
    m_engine.cursor.updateRequested = true;
    stopSounds();
    m_player.alignScreen(screen);
    // From here until finishScreenChange() clears it, mustWait() keeps changeScreen() from
    // starting another change.
    m_player.loadingScreen = &screen;
    m_player.logErrors();
    if (GOptions* options = m_engine.options())
        options->updateInstallTime();
    m_player.screenLoader.setScreen(screen);
    m_player.reportStatus("Reporting status after gotoScreen");
}

bool ScreenSwitcher::rememberScreen(const GScreen& screen) const {
    GOptions* options = m_engine.options();
    if (!options || !isRemembered(screen))
        return false;
    // Compared before the option is overwritten. finishScreenChange() saves only on true, so a
    // screen that changeScreen() has already stored costs no second write.
    const bool moved = options->getInt("curScrID", kNoId) != screen.id();
    options->setInt("curScrID", screen.id());
    // Stores -1 where there has been no previous screen yet.
    options->setPrevScrId(options->getPrevScrId());
    return moved;
}

void ScreenSwitcher::finishScreenChange() {
    const WholeStep step(m_engine);
    // showScreen() must have run before, since the loading screen is used without a test.
    GScreen& screen = *m_player.loadingScreen;
    m_player.reportStatus("Reporting status after loading current screen");
    stopSounds();
    // The old scenes can go only now, because the old screen was on display during loading. The
    // new screen is passed along with it.
    if (m_player.currentScreen)
        m_scenes.unloadScreenScenes(*m_player.currentScreen, screen);
    m_player.currentScreen = &screen;
    m_engine.navigation.shownScreenId = screen.id();
    // Neither a kill nor a reload may lead back to the screen that was left.
    if (rememberScreen(screen))
        (void)m_engine.options()->save(nullptr, CloudSave::No, "GViewer::finishScreenChange");
    m_player.setLayoutSize({screen.w, screen.h});
    if (m_player.layoutSize != m_player.placement.layout)
        m_player.applyDeviceProfile();
    m_player.placeScreen(screen);
    m_player.loadingScreen = nullptr;
    screen.beginning().start();
    m_engine.navigation.stay([&] { OnceTold::of(screen).tellAgain(); });
    // What it keeps was laid out for the window that it was left in.
    const auto last = m_lastWindows.find(screen.id());
    // A first visit has no entry and gets no message, nor does a return with the window size
    // unchanged.
    if (last != m_lastWindows.end() && last->second != m_engine.windowSize)
        screen.sayToAll(Broadcast::Resize);
    ++m_engine.navigation.visit;
    m_player.clearColor = screen.backgroundColor();
    m_player.resumeScreenPending = false;
    m_engine.navigation.shortenNextFrame = true;
}

void ScreenSwitcher::endTransition() {
    // The exchange empties the handle first, so a second call finds nothing to tell.
    if (GScreen* left = std::exchange(m_leftScreen, nullptr))
        left->say(nullptr, Message::ScreenLeft, 0);
}

bool ScreenSwitcher::mustWait() const {
    const Navigation& navigation = m_engine.navigation;
    if (navigation.delay > 0 || !m_player.currentScreen || m_player.loadingScreen)
        return true;
    // Images still loading hold the change up only if isNextScrId() of the current screen accepts
    // the requested one.
    return m_engine.images.hasPendingLoads() && m_player.currentScreen->isNextScrId(navigation.nextScreenId);
}

GScreen* ScreenSwitcher::checkedScreen(int id) const {
    GObject* object = m_engine.objects.at(id);
    if (!object)
        logError("GViewer::changeScreen: Wrong screen id=%d", id);
    else if (!object->as<GScreen>())
        logError("GViewer::changeScreen: Wrong screen kind=%d for id=%d", static_cast<int>(object->getType()), id);
    return object ? object->as<GScreen>() : nullptr;
}

void ScreenSwitcher::changeScreen() {
    // Runs in every frame, before the tests, so the journey follows the player even when no change
    // is asked for.
    followPlayer();
    if (m_engine.navigation.nextScreenId < 0 || mustWait())
        return;
    // The request is taken before it is checked, so a wrong id is logged once and not in every
    // frame.
    const int id = std::exchange(m_engine.navigation.nextScreenId, kNoId);
    GScreen& current = *m_player.currentScreen;
    logMessage("\nGViewer::changeScreen %d start", id);
    current.resetNextScrIds();
    consoleLines().clear();
    GScreen* target = checkedScreen(id);
    if (!target)
        return;

    m_leftScreen = &current;
    m_lastWindows[current.id()] = m_engine.windowSize;
    // The old screen hears of its leaving while it is still the current one in navigation. Going
    // to the same screen again sends ScreenLeaving but no Leave.
    m_engine.navigation.stay([&] {
        current.say(nullptr, Message::ScreenLeaving, id);
        if (&current != target)
            current.sayToAll(Broadcast::Leave);
        m_engine.press.end();
    });
    // What has been left is not saved with the options.
    leaveFor(*target);
    if (GOptions* options = m_engine.options()) {
        // With the new screen, which then needs no write of its own.
        rememberScreen(*target);
        (void)options->save(nullptr, CloudSave::Yes, "GViewer::changeScreen");
        options->backup(false);
    }
    m_engine.services.screenChangeAll();
    logMessage("\nGViewer::changeScreen init screen %d(%s) start", id, target->getNameOrUnknown());
    showScreen(*target, true);
    logMessage("\nGViewer::changeScreen init screen %d(%s) complete", id, target->getNameOrUnknown());
    if (auto* statistics = m_engine.services.find<IStatistics>())
        statistics->onChangeScreen(id);
    m_player.debug->onScreenChange(id);
    m_player.steps.stepNext(LoadStep::LoadNextScreenResources);
}

} // namespace tessarine::viewer
