/*
 * Drives a hidden-object game from dealing to outcome as a state machine. start() deals a new game
 * through beginGame() or lets a kept one go on. The pointer handlers only note presses and say()
 * takes the finds, while timer() turns presses that found nothing into misses, runs the clock and
 * looks for the end. enterState() decides what a requested state does: Wait settles the outcome in
 * finish(), and Close chooses the next screen and goes on to End. A pause keeps the interrupted
 * state in m_pausedIn, through which phase() and isDecided() see past it.
 */
#include "viewer/games/hiddenobject/list/GHiddenList.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/games/common/DebugLabel.h"
#include "viewer/games/hiddenobject/Messages.h"
#include "viewer/games/hiddenobject/anomalies/GHiddenAnomalyManager.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/widgets/effects/GEffect.h"

namespace tessarine::viewer {

using namespace hidden;

StateNames GHiddenList::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg"},
        {State::Open, "open"},
        {State::Run, "run", "Goes on after a pause"},
        {State::Pause, "pause", "Stops the game and its time"},
        {State::PauseTimer, "pause_timer"},
        {State::ResumeTimer, "resume_timer"},
        {State::Blocked, "blocked"},
        {State::Invert, "invert", "Mirrors the scene"},
        {State::PutBack, "putback", "Hides a found object again"},
        {State::Wait, "wait", "Ends the game and sets what follows"},
        {State::Close, "close", "Leaves for the next screen"},
        {State::Init, "init", "Starts a new game"},
        {State::End, "end"},
    };
    // The names must stand in the order of the enum; the build stops here if they do not.
    static_assert(inOrder(kStates));
    return kStates;
}

/// Before any script starts, which may pause the game at once.
void GHiddenList::reset() {
    m_isAskedToBegin = false;
    m_pausedIn = State::Run;
    // enterState() turns Run away once a game is decided. Recording Init directly, without going
    // through it, lifts that bar before Run is asked for.
    if (isDecided())
        recordState(State::Init);
    state(State::Run);
}

void GHiddenList::readParams() {
    GTableList::readParams();
    // The settings are assigned in place because m_time keeps a reference to them. The scorer is
    // handed its rules separately, so they have to be renewed along with the settings.
    m_settings = ListSettings(*this);
    m_scorer.rules = m_settings.scoring;
}

void GHiddenList::getResources(ResourceLists& lists) {
    GTableList::getResources(lists);
    addImageParams(lists, {"ico_res"});
    for (const GHiddenObject* object : m_roster.ownObjects()) {
        for (const RowImage use : {RowImage::Actor, RowImage::Icon, RowImage::FoundIcon}) {
            // An image that the settings do not use counts as kNoId, and negative numbers are left
            // out of the list.
            const bool isShown = use == RowImage::Actor ? m_settings.fliesAsRowImage : m_settings.showsIcons();
            if (const int image = isShown ? object->rowImage(use) : kNoId; image >= 0)
                lists.video.push_back(image);
        }
    }
}

GHiddenHint* GHiddenList::hint() const {
    return getParamObject<GHiddenHint>("hint");
}

GEffect* GHiddenList::overlayEffect() const {
    return m_overlay;
}

void GHiddenList::onScreenVisit() {
    // A pause outlives the visit as long as the one who asked for it is still there. When a new
    // game is due, start() sees to it instead.
    if (is(State::Pause) && !begins() && m_pauseAsker.isGone())
        state(State::Run);
}

void GHiddenList::start() {
    if (begins())
        return beginGame();
    // The local copy keeps the anomaly alive through the call, even if a script that it sets off
    // begins a new game and startAnomalies() replaces m_anomaly. stopAnomaly() and advanceClock()
    // take a copy for the same reason.
    if (const auto anomaly = m_anomaly; m_isDisturbed)
        anomaly->goOn();
    m_time.resumeTimer();
}

bool GHiddenList::isPlayedOut() const {
    // The second picture of a game of differences went with the screen.
    return m_isAskedToBegin || m_level.hasChanged() || m_roster.candidates().empty() ||
           m_settings.kind == ListKind::Difference;
}

// The order counts. The scene is cleared while the second picture and the anomaly of the former
// game are still at hand, resetGame() finds the session by which dealObjects() deals, and the scan
// and the anomalies come after dealing because they work on the dealt objects.
void GHiddenList::beginGame() {
    // A list that lies in the scene of its own difference game is copied with it.
    if (SecondPicture::holds(*this))
        return state(State::Inert);
    if (reportSharedTable())
        return;
    clearScene();
    GTableList::start();
    // Without a table aimFlight() takes its other branch, and finds fly to the object named by
    // "trg".
    if (m_settings.kind == ListKind::Difference)
        m_table = nullptr;
    resetGame();
    m_level.follow();
    dealObjects();
    if (GHiddenHint* helper = hint())
        helper->setSource(*this);
    else if (getParamInt("hint", kNoId) != kNoId)
        log("GHiddenList::start() wrong hint=%d", getParamInt("hint"));
    m_scan.run(*this, m_roster.candidates());
    startAnomalies();
    m_time.startTimer();
}

bool GHiddenList::reportSharedTable() {
    const GTable* table = getParamObject<GTable>("table");
    if (!table)
        return false;
    // The table named by this list is compared with those that the other lists hold. The first
    // match is logged and keeps this game from beginning, before anything in the scene has been
    // touched.
    for (const GHiddenList* other : getRoot().findByType<GHiddenList>()) {
        if (other == this || other->m_table != table)
            continue;
        const std::string text = formatText(
            "\nGHiddenList::start() ERROR: list %s(%d) and %s(%d) have one table %s(%d);", getNameOrUnknown(), id(),
            other->getNameOrUnknown(), other->id(), table->getNameOrUnknown(), table->id());
        consoleLog("%s\n", text.c_str());
        logMessage("%s", text.c_str());
        flushLog();
        return true;
    }
    return false;
}

void GHiddenList::resetGame() {
    m_session = getParamBool("ses") ? std::optional(m_results.session()) : std::nullopt;
    // An empty session is less than any number, so a list without sessions does not stop here.
    // With "sesLim" at 2, sessions 0 to 2 are played and session 3 makes the list inert, after
    // which acceptsFinds() is false.
    if (const int lastSession = getParamInt("sesLim", -1); lastSession >= 0 && m_session > lastSession)
        state(State::Inert);
    if (m_settings.reportsHints)
        m_results.clearUnfound();
    // The fresh scorer has lost its rules, so they are set again.
    m_scorer = {};
    m_scorer.rules = m_settings.scoring;
    m_clicks = {};
    m_missPending = false;
    m_found = m_framesUntilChange = 0;
    m_time.reset();
    m_cells.reset(m_table);
    m_effects.restartReminder();
    m_displays.reset();
}

void GHiddenList::dealObjects() {
    m_needed = m_roster.deal(m_session);
    m_overlay = nullptr;
    const std::vector<GHiddenObject*> candidates = m_roster.candidates();
    if (candidates.empty())
        return;
    // In a game of differences an object is to be found on both sides, so the goal is raised to
    // cover the second picture too. countFind() shows half the finds for the same reason.
    if (auto* scene = candidates.front()->getStage().as<GStage>(); scene && m_settings.kind == ListKind::Difference)
        m_needed += m_secondPicture.create(*scene, *this) + m_roster.waiting();
    // Climbs from the first candidate, itself included, to the nearest effect around it. The
    // handle stays null if there is none, which callers of overlayEffect() must expect.
    for (GObject* above = candidates.front(); above && !m_overlay; above = above->parent())
        m_overlay = above->as<GEffect>();
    if (!m_overlay)
        logMessage("GPtr::ptr>  ptr==NULL");
}

void GHiddenList::startAnomalies() {
    logMessage("\nGHiddenList::start(): anomaly = %d", static_cast<int>(m_settings.anomaly));
    m_anomaly = GHiddenAnomalyManager::create(*this);
    // True from here until stopAnomaly(), and only with an anomaly present; start() and
    // stopAnomaly() rely on that when they use the pointer unchecked.
    m_isDisturbed = m_anomaly != nullptr;
    if (const auto anomaly = m_anomaly)
        anomaly->start();
    // A chance in percent: with "invProb" at 30 the draws 0 to 29 mirror the scene, and at 0 none
    // does.
    if (engine().random.below(kPercent) < getParamInt("invProb"))
        m_roster.mirror();
}

bool GHiddenList::stopAnomaly() {
    if (!std::exchange(m_isDisturbed, false))
        return false;
    const auto anomaly = m_anomaly;
    anomaly->stop();
    return true;
}

// Runs before each new game, on leaving the screen and on destruction, so its steps must bear
// being repeated when nothing is left to undo.
void GHiddenList::clearScene() {
    // A hint that is under way puts things back into the scene as it found it.
    if (GHiddenHint* helper = hint())
        helper->sayToAll(Broadcast::Leave);
    m_effects.clear();
    m_secondPicture.remove();
    if (const auto anomaly = m_anomaly)
        anomaly->leave();
}

void GHiddenList::sayToAll(Broadcast message) {
    GTableList::sayToAll(message);
    if (message != Broadcast::Leave || SecondPicture::holds(*this))
        return;
    // A decided game has saved its own, and its end may have chosen another player.
    if (!isDecided())
        m_results.saveTimeSpent(m_time);
    m_time.dropHolders();
    // A kept game is still paused when the player comes back.
    if (isFrozen() && is(State::Pause))
        m_time.hold(this);
    clearScene();
}

bool GHiddenList::canName(const std::set<int>& objects, int kind) const {
    // The question may concern another kind than the list's own, so it is put to a copy of the
    // settings. A negative kit admits objects of any kit; otherwise an object without one counts
    // as -1 and is left out.
    ListSettings search(*this);
    search.kind = static_cast<ListKind>(kind);
    return std::ranges::any_of(objects, [&](int objectId) {
        const auto* each = getObject<GHiddenObject>(objectId);
        return each && each->getParamInt("lst", kNoId) == id() &&
               (search.kit < 0 || each->getParamInt("kit", -1) == search.kit) && each->suits(search);
    });
}

bool GHiddenList::mouseDn(const PointerEvent& event) {
    // The objects wait so long to see whether the press drags the stage.
    m_clicks.press(event.pos, engine().press.number, getParamInt("touch_up") == 0 ? getParamFloat("touch_delay") : 0);
    return false;
}

bool GHiddenList::mouseMv(const PointerEvent& event) {
    if (pointerRoute().knowsPress())
        m_clicks.move(event.pos, m_settings.dragTolerance);
    return false;
}

bool GHiddenList::noteClick(const PointerEvent& event) {
    if (passClk != PassClick::Ignore && pointerRoute().knowsPress())
        m_clicks.release(parentToScreen(event.pos));
    return false;
}

bool GHiddenList::doubleTouch(const PointerEvent&) {
    m_clicks.doubleTouch();
    m_scorer.forgiveMiss();
    return false;
}

// Returns 1 when a find or a departure has been taken, and 0 for everything else, including what
// hints say and objects that had been found before.
int GHiddenList::say(GObject* from, Message message, int value) {
    if (from && from->as<GHiddenHint>()) {
        if (message == kHintUsed)
            onHintUsed(value);
        return 0;
    }
    auto* object = from ? from->as<GHiddenObject>() : nullptr;
    if (!object) {
        log("GHiddenList::say: wrong type = %d", from ? static_cast<int>(from->getType()) : 0);
    } else if (message == kFound && value == kFoundBefore) {
        // Noting a hit keeps the press from being judged a miss. Where finding again is a miss,
        // nothing is noted and the press is left to the judge.
        if (!m_settings.refindsAreMisses)
            noteHit();
    } else if (message == kFound) {
        onFind(*object);
        return 1;
    } else if (message == kLeftList) {
        logMessage("\nGHiddenList::say(from = %s, what = %d)", object->getNameOrUnknown(), static_cast<int>(message));
        // timer() counts this down: 2 becomes 1 on its next pass, and on the one after it reaches
        // 0 and the change is announced. Another departure in between starts the count anew.
        if (m_cells.release(*object))
            m_framesUntilChange = 2;
        return 1;
    }
    return 0;
}

void GHiddenList::onHintUsed(int actionType) {
    m_effects.restartReminder();
    if (m_settings.reportsHints) {
        m_results.sendFlurryEventHintUsed(actionType, m_time);
        m_results.recordUnfound(m_roster.objectsToFind());
    }
}

void GHiddenList::noteHit() {
    for (GHiddenList* each : getRoot().findByType<GHiddenList>())
        each->m_clicks.noteHit(engine().press.number);
}

// The flight is aimed first, as it asks the cells where the object belongs; they mark the object
// as found last of all.
void GHiddenList::onFind(GHiddenObject& object) {
    aimFlight(object);
    m_effects.playFindSound(object);
    noteHit();
    countFind(object);
    m_cells.markFound(object);
}

void GHiddenList::countFind(const GHiddenObject& object) {
    ++m_found;
    // The half is rounded down, so the third find in a game of differences still shows 1.
    m_displays.showFound(m_settings.kind == ListKind::Difference ? m_found / 2 : m_found);
    m_effects.showScoreAt(object);

    // The find is scored before the displays below are refreshed, since they read the score and
    // the multiplier from the scorer.
    const int points = m_scorer.scoreFind(stateTime);
    if (m_settings.scoring.comboGap > 0)
        m_displays.showCombo(score());
    m_displays.showMultiplier(m_scorer.multiplierLevel());
    m_displays.showFind(points);
    m_displays.showScore(score());

    m_effects.drawBonuses(object);
    // A difference makes room for the next one when it has been found on both sides.
    const GHiddenObject* counterpart = m_secondPicture.counterpartOf(object);
    if (GHiddenObject* next = !counterpart || counterpart->wasFound() ? m_roster.bringInNext() : nullptr)
        m_effects.bringIn(*next, m_secondPicture.bringIn(*next));
    m_effects.restartReminder();
}

void GHiddenList::aimFlight(GHiddenObject& object) {
    if (GTable* table = m_table) {
        // The cell is revealed even if the object stays where it is; only the flight is left out
        // then.
        const GVec2f cell = table->localToScreen(m_cells.reveal(object));
        if (m_settings.stays)
            return;
        // The object moves into the table's stage before its target is worked out, because
        // screenToParent() depends on the parent it has at that moment.
        table->getStage().insert(object);
        object.setFlightTarget(object.screenToParent(cell));
    } else if (const GObject* target = getParamObject("trg")) {
        object.setFlightTarget(object.screenToParent(target->localToScreen()));
    }
}

void GHiddenList::handleMiss() {
    m_effects.showMiss(m_clicks.clickPoint());
    m_time.addPenalty(m_settings.missTimePenalty);
    // If the scorer calls for a penalty, an effect shown at the click is enough. Without such an
    // effect the list is blocked for blockTime instead.
    if (m_scorer.scoreMiss() && !m_effects.showPenalty(m_clicks.clickPoint())) {
        m_effects.setBlockImage("beg");
        state(State::Blocked);
    }
    m_displays.showScore(score());
}

void GHiddenList::announceChange() {
    if (GHiddenHint* helper = hint())
        helper->onListChanged(*this);
    if (m_anomaly)
        m_anomaly->onListChanged();
}

void GHiddenList::timer(float dt) {
    // The list has nothing to show, so its times run also while it is invisible.
    if (!visible)
        stateTime += dt;
    GTableList::timer(dt);
    // A miss is only noted here and dealt with in run(), so one that comes during a block or a
    // pause waits until the game runs. Several in that time are each counted by the scorer but
    // handled as one.
    if (m_clicks.takeMiss(dt, m_settings.dragsAreMisses)) {
        m_scorer.countMiss();
        m_missPending = true;
    }
    if (m_framesUntilChange > 0 && --m_framesUntilChange == 0)
        announceChange();

    if (is(State::Run)) {
        run(dt);
    } else if (is(State::Blocked)) {
        // A block does not stop the clock. The end is looked for first, so a game whose time runs
        // out goes to Wait and not back to Run.
        advanceClock(dt);
        if (!endIfOver() && stateTime >= m_settings.blockTime) {
            m_effects.setBlockImage("end");
            state(State::Run);
        }
    } else if (is(State::Wait) || is(State::Close) || is(State::End)) {
        m_cells.advanceFades(dt);
        if (is(State::Wait) && stateTime >= m_settings.closeDelay)
            state(State::Close);
    }
}

void GHiddenList::run(float dt) {
    // Dragging the stage takes presses too, so the running series of misses is not held against
    // the player meanwhile.
    if (const auto* stage = getStage().as<GStage>(); stage && stage->is(GStage::State::Drag))
        m_scorer.forgiveSeries();
    if (m_time.isLimited())
        advanceClock(dt);
    m_scorer.advanceSeries(dt);
    if (std::exchange(m_missPending, false))
        handleMiss();
    if (m_scorer.decayMultiplier(dt))
        m_displays.showMultiplier(m_scorer.multiplierLevel());
    m_cells.advanceFades(dt);
    m_effects.advance(dt);
    // Comes last, so that a miss whose time penalty uses up the clock can end the game in the same
    // tick.
    endIfOver();
}

void GHiddenList::advanceClock(float dt) {
    // The list may lie in a panel that is folded away while the player searches.
    const bool isSeen =
        parent()->isInSight() || std::ranges::any_of(m_roster.objectsToFind(), [](const GHiddenObject* each) {
            return each->parent() && each->parent()->isInSight();
        });
    // Out of sight the clock is not advanced at all, and while its timer is paused advance()
    // returns false. In both cases the anomaly gets no time either.
    if (const auto anomaly = m_anomaly; isSeen && m_time.advance(dt) && anomaly)
        anomaly->timer(dt);
}

bool GHiddenList::endIfOver() {
    if (!isWon() && !(m_settings.endsWhenTimeIsUp && m_time.isUp()))
        return false;
    state(State::Wait);
    return true;
}

bool GHiddenList::isDecided() const {
    return phase() == State::Wait || phase() == State::Close || phase() == State::End;
}

void GHiddenList::drawDebugMarks(IGRender& render) {
    const DrawScope scope(render, *this);
    drawDebugLabel(render,
                   formatText("clicks = %d, time = %d", m_scorer.seriesMisses(), truncateToInt(m_scorer.seriesTime())));
}

void GHiddenList::enterState(int code) {
    const auto next = static_cast<State>(code);
    // These two are deeds rather than states: they are carried out at once and not recorded, so
    // the list stays in the state it had.
    if (next == State::Invert || next == State::PutBack)
        return interrupt(next);
    const bool wasPaused = is(State::Pause);
    // The outcome has been told.
    if (isDecided() && (next == State::Wait || (next == State::Run && !wasPaused)))
        return;
    if (next == State::Init) {
        // The objects of a screen that is not shown are dealt when it is.
        if (isFrozen() && getRoot().id() != engine().navigation.currentScreenId) {
            // The flag makes isPlayedOut() true, so the request is not lost although the state is
            // left as it was.
            m_isAskedToBegin = true;
            return;
        }
        if (phase() == State::Blocked)
            m_effects.setBlockImage("end");
        // Asked before the new game, because beginGame() drops the holders. A timer that this list
        // has paused would afterwards look like one that was never started.
        const bool hadClock = m_time.usesTimer();
        renew();
        beginGame();
        // Without a limit a script has started it, for the first game only.
        if (hadClock && !m_time.isLimited())
            m_time.restartTimer();
        return;
    }
    // A second pause must not overwrite m_pausedIn with Pause itself, or phase() would no longer
    // know what was interrupted.
    if (next == State::Pause && !wasPaused) {
        m_pausedIn = getState<State>();
        m_pausedAt = stateTime;
    }
    // Else the end of a block would be forgotten, and an outcome told twice.
    if (next == State::Run && wasPaused && (isDecided() || phase() == State::Blocked || phase() == State::Inert)) {
        // Recording alone skips the work of entering, so finish() does not run twice. With
        // stateTime restored, a block of 2000 that was paused at 1500 has 500 left.
        recordState(m_pausedIn);
        stateTime = m_pausedAt;
        return m_time.release(this);
    }
    // A script may close a game that has not ended. That has been played, too.
    if (next == State::Close && !isDecided()) {
        m_results.saveOptions(score(), m_found, m_time);
        countSession();
    }
    // Recorded before the work below, since close() asks for End at once and a later record would
    // overwrite that.
    recordState(code);
    if (next == State::Run) {
        m_scorer.breakOff();
        m_effects.restartReminder();
        if (wasPaused)
            m_time.release(this);
    } else if (next == State::Pause) {
        m_pauseAsker.follow();
        m_time.hold(this);
    } else if (next == State::Wait) {
        finish();
    } else if (next == State::Close) {
        close();
    }
}

void GHiddenList::interrupt(State deed) {
    // Entering such a state again would add the bonuses and report the outcome a second time.
    if (isDecided())
        return;
    if (deed == State::Invert) {
        m_roster.mirror();
    } else if (GHiddenObject* object = m_roster.putBack()) {
        // The finds are not taken back; the goal rises instead, so 4 of 10 becomes 4 of 11. The
        // sum is made in double, where the largest int does not overflow.
        m_needed = truncateToInt(m_needed + 1.0);
        object->say(this, kPutBack, 0);
    }
    // The message to the object may have ended the game, so this is asked again. Entering the
    // present state anew is harmless in a pause, as GameTime ignores a holder it already has.
    if (!isDecided())
        state(getState());
}

void GHiddenList::finish() {
    m_time.stopTimer();
    m_effects.setBlockImage("end");
    // The scorer gets the time left before the score is shown and saved, so that both use the
    // final figure.
    m_scorer.finish(m_time.left());
    m_displays.showScore(score());
    m_results.saveOptions(score(), m_found, m_time);
    // Not at the close: whoever is told of the end may leave at once, as for the map.
    countSession();
    saveSoon(engine());
    const bool won = isWon();
    if (!won && m_settings.reportsHints)
        m_results.recordUnfound(m_roster.objectsToFind());
    setStateObjects(won ? "chgOk,nstOk" : "chgOv,nstOv");
}

void GHiddenList::countSession() const {
    // Without sessions nothing is stored. m_session itself keeps its number, so storing twice in
    // one game would give the same result: session 2 is followed by 3 either way.
    if (m_session)
        m_results.setSession(truncateToInt(*m_session + 1.0));
}

void GHiddenList::close() {
    m_time.stopTimer();
    const int screen = getParamInt(isWon() ? "scrOk" : "scrOv", kNoId);
    // The screen from "scrOk" or "scrOv" is used only if checkVisited() returns false. A negative
    // number leaves the next screen as it is.
    if (!checkVisited(engine(), params(), isWon() ? "wscrOk" : "wscrOv") && screen >= 0)
        engine().navigation.nextScreenId = screen;
    state(State::End);
}

} // namespace tessarine::viewer
