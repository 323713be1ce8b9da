/*
 * Runs the hints of a hidden object list. Each hint element becomes a record, which a button's
 * request takes from None through Pending to Running, and hiddenComplete() takes back to None.
 * Beside the records runs one phase for the stage: setState() moves the scene to the target,
 * starts the pending actions and brings the scene back afterwards. timer() drives the movement,
 * the charging and the running actions. What a hint has taken, such as the clock or its display,
 * is noted in its record, so that a normal end and leaving the screen can both give it back.
 */
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/Messages.h"
#include "viewer/games/hiddenobject/Pick.h"
#include "viewer/games/hiddenobject/hint/ActionTypes.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/widgets/basic/GButton.h"

#include <algorithm>
#include <set>

namespace tessarine::viewer {

using namespace hidden;

namespace {

/// A script may ask for the hint in place of a button. The number of a button's state means another one there.
void switchButton(GObject* button, std::string_view state) {
    if (button && button->findStateName(state))
        button->state(state);
}

} // namespace

StateNames GHiddenHint::stateNames() const {
    static constexpr StateName kStates[] = {{0, "start", "Gives the hint of the button that asks"},
                                            {1, "end", "Ends a hint that lasts until then"}};
    return kStates;
}

void GHiddenHint::reset() {
    if (params().has("state"))
        state(getParamStr("state"));
}

void GHiddenHint::start() {
    GObject::start();
    // Has to be Idle before enableButtons() below, which brings no button up in another phase.
    m_phase = Phase::Idle;
    m_mover.release();
    m_mover.readScene();
    // One that is kept between visits goes on charging.
    if (begins()) {
        // The old records are taken out of the member first, so buildRecords() starts from an
        // empty list and numbers are not doubled.
        for (const Record& record : std::exchange(m_records, {})) {
            record->use = GHintData::Use::None;
            releaseClock(*record);
            record->action->leave();
        }
        buildRecords();
    }
    // After a kept visit a record may still be charging. Its button is disabled anew, and
    // enableButtons() passes over it.
    for (const Record& record : m_records) {
        if (record->chargeLeft)
            switchButton(record->button, "disable");
    }
    enableButtons();
}

void GHiddenHint::buildRecords() {
    constexpr float kUsualChargeTimeMs = 20'000;
    for (int type = 1; type <= kLastActionType; ++type) {
        for (const GDataPtr& element : params().findGroup("hnt" + std::to_string(type))) {
            GHintData& record = *m_records.emplace_back(std::make_shared<GHintData>());
            record.type = type;
            record.action = createAction(type, *this, *element);
            record.button = getObject(element->getInt("button", kNoId));
            record.display = getObject(element->getInt("hint", kNoId));
            // Exclusive is the normal case: such a hint blocks further requests while in use. A
            // "bl" other than 0 lets others be asked for beside it.
            record.exclusive = element->getInt("bl") == 0;
            if (element->getInt("chargeable") != 0)
                record.chargeTime = element->getFloat("charge_time", kUsualChargeTimeMs);
        }
    }
}

void GHiddenHint::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message != Broadcast::Leave)
        return;
    // Works on a copy, here as in the other loops that call actions or scripts: the shared
    // pointers keep the records alive, and the loop stays valid if m_records changes meanwhile.
    for (const Record& record : std::vector(m_records)) {
        // A "memo" object would keep for ever what the action has done to it.
        if (std::exchange(record->use, GHintData::Use::None) == GHintData::Use::Running)
            endAction(*record);
        // A pending hint may hold the clock too, as it is announced while the stage still moves.
        releaseClock(*record);
        record->action->leave();
    }
    if (getParamBool("recover", true))
        m_mover.putBack();
    m_mover.release();
    // Assigned without setState(), because entering Idle would also enable the buttons.
    m_phase = Phase::Idle;
}

void GHiddenHint::setSource(GHiddenList& list) {
    m_source = &list;
    // The last find of an earlier game may have left them disabled.
    enableButtons();
}

GHiddenList* GHiddenHint::source() const {
    return m_source;
}

// The current hint may still be pending, so an action can be given targets before its begin().
void GHiddenHint::onListChanged(const GHiddenList& list) {
    if (const Record record = current(); record && &list == source())
        record->action->setTargets(candidates());
}

// The exclusive hint that is pending or running, or null. Others are not reported, and so neither
// block a request nor receive "end".
GHiddenHint::Record GHiddenHint::current() const {
    const auto found = std::ranges::find_if(
        m_records, [](const Record& each) { return each->exclusive && each->use != GHintData::Use::None; });
    return found != m_records.end() ? *found : nullptr;
}

// Empty without a source. Objects under another root than the hint's are left out, as are those
// whose parent is out of sight.
std::vector<GHiddenObject*> GHiddenHint::candidates() {
    std::vector<GHiddenObject*> objects = m_source ? m_source->roster().objectsToFind() : std::vector<GHiddenObject*>();
    std::erase_if(objects, [this](GHiddenObject* each) {
        // The object itself may have been faded out by another hint.
        const GObject* place = each->parent();
        return !place || !place->isInSight() || !each->isVisible() || &each->getRoot() != &getRoot() ||
               !each->canBeFound();
    });
    return objects;
}

int GHiddenHint::enterNamedState(std::string_view name, GObject* sender) {
    if (name == "start") {
        request(sender);
    } else if (name != "end") {
        // "start" and "end" are kept from the base class. An "end" that no running exclusive
        // action accepts is dropped without a message.
        GObject::enterNamedState(name, sender);
    } else if (const Record record = current();
               record && record->use == GHintData::Use::Running && record->action->endsOnRequest()) {
        hiddenComplete(*record);
    }
    return 0;
}

// True when no hint may be given now. A list that is inert or at its end shows its own error
// objects, or "hnt_err" if there are none; an exclusive hint in use refuses silently. With no
// list, a decided game or nothing left to find, "hnt_err" is shown.
bool GHiddenHint::refuse() {
    const GHiddenList* list = m_source;
    const bool sessionsAreOver = list && list->is(GHiddenList::State::Inert);
    if (sessionsAreOver || (list && list->is(GHiddenList::State::End))) {
        if (!setStateObjects(sessionsAreOver ? "errSes" : "errEnd"))
            setStateObjects("hnt_err");
        return true;
    }
    if (current())
        return true;
    if (list && !list->isDecided() && !list->roster().objectsToFind().empty())
        return false;
    setStateObjects("hnt_err");
    return true;
}

void GHiddenHint::request(const GObject* button) {
    if (refuse())
        return;
    const auto found = std::ranges::find(m_records, button, [](const Record& each) { return each->button.get(); });
    if (found == m_records.end() || (*found)->chargeLeft || (*found)->use != GHintData::Use::None)
        return;
    const Record record = *found;
    m_mover.readScene();
    m_target = pickOne(candidates(), engine().random);
    // Must be set before setState(), which may reach startPending() within the same call and looks
    // for pending records there.
    record->use = GHintData::Use::Pending;
    setState(m_mover.canMove() && record->action->usesScene() ? Phase::SceneIn : Phase::StartAction);
    // Back at None, the action has failed in begin(): nothing is announced, no button is disabled
    // and no charge is spent.
    if (record->use == GHintData::Use::None)
        return;
    announce(*record);
    // An action that was done within begin() is ended only now, so that the list has heard of it
    // and a hold on the clock is already set when it is released.
    if (record->isOver)
        hiddenComplete(*record);
}

// An exclusive hint disables the buttons of all records, any other just its own.
void GHiddenHint::announce(GHintData& record) {
    for (const Record& each : std::vector(m_records)) {
        if (record.exclusive || each.get() == &record)
            switchButton(each->button, "disable");
    }
    GHiddenList* list = m_source;
    if (!list)
        return;
    list->say(this, kHintUsed, record.type);
    if (record.action->holdsClock()) {
        // The record's address is the key of the hold, and releaseClock() must pass the same one.
        // The flag lets each hold be released once, whichever end comes first.
        record.holdsClock = true;
        list->time().hold(&record);
    }
}

void GHiddenHint::releaseClock(GHintData& record) const {
    if (std::exchange(record.holdsClock, false) && m_source)
        m_source->time().release(&record);
}

// Starts every pending record, as several that are not exclusive may have gathered while the stage
// moved. Returns the phase that follows.
GHiddenHint::Phase GHiddenHint::startPending() {
    bool anyBegan = false;
    for (const Record& record : std::vector(m_records)) {
        if (record->use != GHintData::Use::Pending)
            continue;
        // The player may have found the target while the stage moved.
        HintContext context{candidates(), m_target, record->display};
        if (std::ranges::find(context.candidates, context.target) == context.candidates.end())
            context.target = pickOne(context.candidates, engine().random);
        record->use = GHintData::Use::Running;
        // Also true when the game is not paused yet, so that a pause set off by begin() counts as
        // the hint's own. timer() clears it in the first frame without a pause.
        record->ownsPause = !awaitsResume(*record);
        // A plain picture has no script that would show it.
        record->showsDisplay = record->display && !record->display->visible && !record->display->findStateName("beg");
        const GAction::Progress progress = record->action->begin(context);
        record->isOver = progress == GAction::Progress::Done;
        if (progress == GAction::Progress::Failed) {
            // No endAction() here, so a failed hint does not have to charge. The clock may be held
            // already if the stage moved first.
            record->use = GHintData::Use::None;
            releaseClock(*record);
            continue;
        }
        anyBegan = true;
        if (record->display) {
            if (record->showsDisplay) {
                record->display->visible = true;
                // It lies over what the player is to press.
                record->display->passClk = PassClick::Ignore;
            }
            record->display->state("beg", this);
        }
    }
    // If nothing began, a stage that has moved still has to go back, which ActionDone sees to.
    if (anyBegan)
        return Phase::Running;
    return m_mover.isAway() ? Phase::ActionDone : Phase::Idle;
}

void GHiddenHint::hiddenComplete(GHintData& record) {
    if (record.use != GHintData::Use::Running)
        return logMessage("\nGHiddenHint::hiddenComplete(): completed hint not found");
    // Cleared first, because current() and enableButtons() below must see this record as free. If
    // an exclusive hint is still in use, the phase stays as it is. If the stage has to travel
    // back, the buttons wait until Idle is reached.
    record.use = GHintData::Use::None;
    endAction(record);
    if (!current())
        setState(Phase::ActionDone);
    releaseClock(record);
    enableButtons();
}

void GHiddenHint::endAction(GHintData& record) {
    // Charging starts at every end, also when the screen is left during the hint. Without a charge
    // time the button is free at once.
    record.chargeLeft = record.chargeTime;
    record.action->end();
    if (!record.display)
        return;
    record.display->state("end", this);
    if (record.showsDisplay)
        record.display->visible = false;
}

bool GHiddenHint::isPaused() const {
    return m_source && m_source->is(GHiddenList::State::Pause);
}

// Whether the action must stand still because of a pause that is not the hint's own. The chain of
// senders is followed back from whoever changed the list; if it leads to the hint's button or
// display, the action goes on.
bool GHiddenHint::awaitsResume(const GHintData& record) const {
    if (!isPaused() || record.ownsPause)
        return false;
    // Whoever has asked for the pause may have been told to, such as a window that fades in first.
    std::set<const GObject*> askers;
    // The set ends the walk if the senders form a ring.
    for (GObject* asker = m_source->sender(); asker && askers.insert(asker).second; asker = asker->sender()) {
        const auto isIn = [asker](const GObject* part) { return part && asker->isWithin(*part); };
        // Tested before the stop at a button below, so that a click on the hint's own button still
        // counts as its own pause.
        if (isIn(record.button) || isIn(record.display))
            return false;
        // A click is the player's doing.
        if (asker->as<GButton>())
            break;
    }
    return true;
}

void GHiddenHint::timer(float dt) {
    GObject::timer(dt);
    // Reaching SceneInDone runs on to the start of the action, which then gets its first timer()
    // in the same frame, further down.
    if (m_phase == Phase::SceneIn && m_mover.advance(dt))
        setState(Phase::SceneInDone);
    else if (m_phase == Phase::SceneOut && m_mover.advance(dt))
        setState(Phase::SceneOutDone);
    for (const Record& record : std::vector(m_records)) {
        // Charging goes on during a pause and while other hints run. With 20000 ms and frames of
        // 16 ms it is over in the 1250th frame. The value is reset first, since enableButton()
        // skips a record that has one.
        if (record->chargeLeft && (*record->chargeLeft -= dt) <= 0) {
            record->chargeLeft.reset();
            enableButton(*record);
        }
        record->ownsPause = record->ownsPause && isPaused();
        if (!awaitsResume(*record) && record->use == GHintData::Use::Running && record->action->timer(dt))
            hiddenComplete(*record);
    }
}

// Enters phases until one of them asks to stay. From SceneInDone, for example, it goes on to
// StartAction and, if an action begins, rests in Running. The phase is stored before its work is
// done, so calls made from there already see the new one.
void GHiddenHint::setState(Phase wanted) {
    do {
        logMessage("\nGHiddenHint::setState _astate = %d, aState = %d", static_cast<int>(m_phase),
                   static_cast<int>(wanted));
        if (wanted == m_phase)
            return;
        wanted = enterPhase(std::exchange(m_phase, wanted));
    } while (wanted != m_phase);
}

GHiddenHint::Phase GHiddenHint::enterPhase(Phase former) {
    switch (m_phase) {
    case Phase::Idle:
        m_mover.release();
        enableButtons();
        break;
    case Phase::SceneIn:
        // When there is no way to travel, the action starts without waiting for timer().
        return m_mover.moveIn(m_target) ? m_phase : Phase::StartAction;
    case Phase::SceneInDone:
        return Phase::StartAction;
    case Phase::StartAction:
        return startPending();
    case Phase::ActionDone:
        return leaveScene(former);
    case Phase::SceneReverse:
        m_mover.turnBack();
        // Set by hand so that the loop in setState() ends here: entering SceneOut would call
        // moveOut() after the stage has already been turned back.
        m_phase = Phase::SceneOut;
        // The hint for which the stage set out has been paid for, and is given all the same.
        (void)startPending();
        break;
    case Phase::SceneOut:
        m_mover.moveOut();
        break;
    case Phase::SceneOutDone:
        return Phase::Idle;
    case Phase::Running:
        break;
    }
    return m_phase;
}

// Coming from SceneIn, another hint has ended while the stage was still on its way, so it turns
// round where it is. Otherwise it travels back only if it can move and "recover" is not switched
// off.
GHiddenHint::Phase GHiddenHint::leaveScene(Phase former) {
    if (former == Phase::SceneIn)
        return Phase::SceneReverse;
    return m_mover.canMove() && getParamBool("recover", true) ? Phase::SceneOut : Phase::Idle;
}

void GHiddenHint::enableButtons() {
    for (const Record& record : std::vector(m_records))
        enableButton(*record);
}

// A button comes up only when its hint is unused and charged, the stage is at rest, no exclusive
// hint is in use and the list still has something unfound. If one of these fails nothing is done,
// so this may be called at any time, and entering Idle asks again.
void GHiddenHint::enableButton(const GHintData& record) {
    if (record.use == GHintData::Use::None && !record.chargeLeft && m_phase == Phase::Idle && !current() && m_source &&
        m_source->roster().hasUnfound())
        switchButton(record.button, "up");
}

} // namespace tessarine::viewer
