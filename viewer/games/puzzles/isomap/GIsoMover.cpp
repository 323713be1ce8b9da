/*
 * Runs a traveller on the road map as a state machine: it walks, acts on partners, pauses, heals
 * and fails. The walk, the acts, the power, the body and the panel do the detailed work, and this
 * code decides whose turn it is. enterState filters a request, records the state and has
 * runEntryAction begin it; timer then advances it through runState. An interrupted walk or deed is
 * kept in m_savedProgress, m_afterPause and m_afterHealing until it can go on. Items are asked for
 * through a shared window, whose answer comes back in say.
 */
#include "viewer/games/puzzles/isomap/GIsoMover.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/services/IItems.h"
#include "viewer/games/common/DebugLabel.h"
#include "viewer/games/puzzles/isomap/GIsoMap.h"

namespace tessarine::viewer {
namespace {

using Phase = isomap::MoverPanel::Phase;

/// In debug mode every frame counts this much, so that a run can be followed step by step.
constexpr float kDebugStepMs = 50;

// An empty optional equals neither state, so having nothing to return to does not count as a
// pause.
bool isPause(std::optional<GIsoMover::State> state) {
    return state == GIsoMover::State::Pause || state == GIsoMover::State::PauseWait;
}

} // namespace

StateNames GIsoMover::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle", "Stops it"},
        {State::Move, "move", "Puts it on the way from \"start\" to \"finish\""},
        {State::MoveTo, "move_to", "Sends it to the node \"finish\""},
        {State::MoveToSmooth, "move_to_smooth", "Sends it to the node \"finish\" along a smooth way"},
        {State::NextSpline, "next_spline"},
        {State::MovingSpline, "moving_spline"},
        {State::ActingWait, "acting_wait"},
        {State::Acting, "acting"},
        {State::BeingActed, "being_acted"},
        {State::Appear, "appear", "Fades it in"},
        {State::Disappear, "disappear", "Fades it out"},
        {State::PrepareActing, "prepare_acting", "Chooses the act \"param\" and waits for its partner"},
        {State::StartActing, "start_acting", "Starts the act \"param\""},
        {State::MoveToClicked, "move_to_clicked", "Sends it to the node that was clicked"},
        {State::Fail, "fail", "Fails its present act"},
        {State::Pause, "pause", "Stops it for \"pause_time\""},
        {State::PauseWait, "pause_wait", "Stops it until the item \"pause_item\" is used"},
        {State::Healing, "healing", "Restores its strength"},
        {State::ChangePow, "change_pow", "Adds \"pow_delta\" to its strength"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GIsoMover::readParams() {
    m_traits = isomap::MoverTraits(*this);
    m_body.readParams();
    m_panel.readParams();
    m_power.readParams();
    m_acts.readParams();
}

void GIsoMover::reset() {
    m_body.reset();
    m_acts.reset();
}

/// Its parameters put it back, and it must not leap to the road on which the last visit ended.
void GIsoMover::onScreenVisit() {
    if (!begins())
        return;
    m_acts.stopSound();
    m_walk.leaveRoad();
    m_power.beginAnew();
    m_afterPause = m_afterHealing = std::nullopt;
    m_savedProgress.reset();
    engaged = m_isAwaited = false;
    recordState(State::Idle);
}

void GIsoMover::start() {
    GObject::start();
    // One that is kept would wait for ever for the end of an act that has begun anew.
    if (begins())
        m_acts.releasePartner();
    m_acts.resumeSound();
    m_panel.measureBaseScale();
    if (!map())
        consoleLog("GIsoMover id = %d ERROR - Parent object type is no GIsoMap", id());
}

void GIsoMover::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"res0", "res1", "res2", "res3", "res4", "res5", "res6", "res7", "resa", "resf", "resp",
                           "resheal", "digBg", "digBg2", "digBg3", "digNorm", "colNorm", "char_ico"});
    for (const isomap::GActing& act : m_acts.all()) {
        for (const int image : {act.waitImage, act.icon}) {
            if (image >= 0)
                lists.video.push_back(image);
        }
    }
}

// The type is compared before the cast, so a mover with another parent or none gets null. Callers
// have to allow for that.
GIsoMap* GIsoMover::map() const {
    return parent() && parent()->getType() == GIsoMap::kClass.type ? static_cast<GIsoMap*>(parent()) : nullptr;
}

IItems* GIsoMover::items() const {
    return getParamObject<IItems>("eitems");
}

// A pause counts here if it has a time to run out; the -1 of a missing "pause_time" marks one that
// does not end by itself.
bool GIsoMover::isOnItsWay() const {
    return (is(State::MovingSpline) && m_walk.speed() > 0) || is(State::Healing) ||
           (is(State::Acting) && m_acts.millisecondsLeft() > 0) || (is(State::Pause) && m_pauseTime >= 0);
}

void GIsoMover::playSound(std::string_view key) const {
    engine().playSound(getParamInt(key, kNoId));
}

void GIsoMover::retryRoute() {
    if (m_walk.isWaitingForPath() && !is(State::MovingSpline))
        state(State::MoveTo);
}

// The states in which the mover keeps its hold on a partner. enterState releases the partner on
// the way into a state outside this list, so a new state that belongs to an act must be added
// here.
bool GIsoMover::keepsAct(State next) {
    constexpr State kParts[] = {State::ActingWait, State::Acting,    State::PrepareActing, State::StartActing,
                                State::Pause,      State::PauseWait, State::Healing};
    return std::ranges::find(kParts, next) != std::end(kParts);
}

// MoveToClicked, MoveToSmooth and ChangePow are commands: they are carried out but not recorded as
// the state. PrepareActing and StartActing are recorded once select has accepted the act.
void GIsoMover::enterState(int code) {
    const auto previous = getState<State>();
    // Taken before a new state is recorded, while stateTime still tells how far along the spline
    // the mover is. walkOn puts it back.
    if (previous == State::MovingSpline)
        m_savedProgress = stateTime;
    switch (static_cast<State>(code)) {
    case State::MoveToClicked:
        m_walk.noteClick(map() ? map()->clickedNode() : isomap::IsoGraph::kNoNode);
        // moveSmoothly starts nothing in these states, so the click is remembered and runState
        // takes it up once the mover is idle. The flag is set before the call because moveSmoothly
        // clears it when it does start.
        m_isAwaited = keepsAct(previous) || previous == State::Appear || previous == State::BeingActed;
        return moveSmoothly();
    case State::MoveToSmooth:
        return moveSmoothly();
    case State::ChangePow:
        return m_power.set(m_power.value() + getParamFloat("pow_delta"));
    case State::PrepareActing:
    case State::StartActing:
        // Without such an act it goes on with what it does.
        if (!m_acts.select(getParamInt("param", -1)))
            return;
        [[fallthrough]];
    default:
        // Broken off from outside, the act would leave its partner held for ever.
        if (!keepsAct(static_cast<State>(code)))
            m_acts.releasePartner();
        m_acts.stopSound();
        recordState(code);
        runEntryAction(previous);
    }
}

// The new state is already recorded here, so is() and getState() name that one and `previous` the
// one just left. PrepareActing and StartActing pass straight on to the state that does the work.
void GIsoMover::runEntryAction(State previous) {
    switch (getState<State>()) {
    case State::Idle:
        engaged = false;
        break;
    case State::Move:
        m_body.showWalkingClip();
        setAlpha(1);
        consoleLog("ST_MOVE");
        return m_walk.setOut();
    case State::MoveTo:
        // The test of m_savedProgress must come first, because walkOn dereferences it.
        return m_savedProgress && m_walk.isNearFinish() ? walkOn() : m_walk.headForFinish();
    case State::NextSpline:
        m_isAwaited = false;
        // The progress belongs to the spline just finished and would put the mover at a wrong
        // place on the next one.
        m_savedProgress.reset();
        return m_walk.reachNode();
    case State::MovingSpline:
        m_isAwaited = false;
        break;
    case State::ActingWait:
        return m_acts.beginWaiting();
    case State::Acting:
        return m_acts.beginActing();
    case State::BeingActed:
        return beHeld(previous);
    case State::PrepareActing:
        return state(State::ActingWait);
    case State::StartActing:
        return state(State::Acting);
    case State::Fail:
        m_acts.closeItems();
        return showFailure();
    case State::Pause:
    case State::PauseWait:
        // A pause begun within another keeps the first place of return: MovingSpline, Pause,
        // PauseWait still leads back to MovingSpline and not to Pause.
        if (!isPause(previous)) {
            // Amid a healing that interrupts a pause, the new one takes its place.
            if (isPause(m_afterHealing))
                m_afterHealing = m_afterPause;
            // MovingSpline, Pause, Healing, Pause ends with m_afterPause at Healing and
            // m_afterHealing at MovingSpline. Without the step above, m_afterHealing would still
            // name the pause, and the two would send the mover back and forth.
            m_afterPause = previous;
        }
        if (is(State::Pause))
            return pause();
        // Without an item or a window nothing is asked for, so no answer will come to end this
        // pause.
        if (const int item = getParamInt("pause_item", kNoId); item >= 0 && items())
            askForItem(item);
        break;
    case State::Healing:
        // The mirror of the pause above: MovingSpline, Healing, Pause, Healing leaves
        // m_afterHealing at Pause and m_afterPause at MovingSpline.
        if (previous != State::Healing) {
            if (m_afterPause == State::Healing)
                m_afterPause = m_afterHealing;
            m_afterHealing = previous;
        }
        return heal();
    default:
        break;
    }
}

// Notes the new finish in any state, but sets off just from idleness or from a state in which the
// mover is held up. Elsewhere the present state goes on undisturbed.
void GIsoMover::moveSmoothly() {
    m_walk.noteFinish();
    // It rests in one of these only for want of a road, so it will come to no node at which to take the new finish.
    const bool isHeldUp = is(State::Move) || is(State::MoveTo) || is(State::NextSpline);
    if (isHeldUp)
        m_walk.stayHere();
    else if (!is(State::Idle))
        return;
    m_isAwaited = false;
    // An idle mover that was stopped on a spline finishes that spline first. One that is held up,
    // or has no progress saved, has to look for a route.
    isHeldUp || !m_savedProgress ? state(State::MoveTo) : walkOn();
}

// Needs a value in m_savedProgress. It records the state directly, without going through
// enterState, and sets stateTime afterwards so that the walk goes on from where it broke off and
// not from the start of the spline.
void GIsoMover::walkOn() {
    m_walk.noteFinish();
    recordState(State::MovingSpline);
    stateTime = *m_savedProgress;
}

// A held mover can no longer use the item it asked for, so its use button goes. Being held then
// shares the sound, the picture and the "nst_fail" objects with a failure.
void GIsoMover::beHeld(State previous) {
    if (const IItems* window = items(); previous == State::PauseWait && window && window->useRequester == this) {
        if (GObject* useButton = window->getParamObject("buuse"))
            useButton->visible = false;
    }
    showFailure();
}

void GIsoMover::showFailure() {
    playSound("snd_fail");
    m_body.show(getParamInt("resf", kNoId));
    engaged = false;
    setStateObjects("nst_fail");
}

// A time of 3000 opens the panel and ends the pause when stateTime gets there; 0 opens no panel
// and is over at the next runState; -1 sets no end.
void GIsoMover::pause() {
    m_pauseTime = getParamInt("pause_time", -1);
    if (m_pauseTime > 0)
        m_panel.open();
    m_body.show(getParamInt("resp", kNoId));
    setStateObjects("nst_gopause");
}

// Without a healing time the power is full at once, and the mover goes back within the same call.
void GIsoMover::heal() {
    if (m_traits.healTime > 0)
        return m_body.show(getParamInt("resheal", kNoId));
    m_power.set(m_power.max());
    returnTo(m_afterHealing);
}

// The memory is emptied before the state changes, so that entering the next state can fill it anew
// and the same return is not made twice.
void GIsoMover::returnTo(std::optional<State>& remembered) {
    const std::optional<State> next = std::exchange(remembered, std::nullopt);
    if (!next)
        return;
    // A deed that was broken off begins again, but its item is gone already.
    if (*next == State::Acting)
        m_acts.markPaid();
    // Entering a state writes these memories again, so they are kept aside. Going from Healing
    // back to a Pause that began on a spline would set m_afterPause to Healing; the copy restores
    // MovingSpline. If the entry has already led on to another state, the newer values stay.
    const auto outer = std::pair(m_afterPause, m_afterHealing);
    state(*next);
    // A rest that a healing has interrupted, or the other way round, still leads back to where it began.
    if (is(*next))
        std::tie(m_afterPause, m_afterHealing) = outer;
}

// For a hold that ends while a pause or a healing covers it. Going back to BeingActed would then
// leave the mover in a hold that nobody is going to lift.
void GIsoMover::forgetHold() {
    for (std::optional<State>* remembered : {&m_afterPause, &m_afterHealing}) {
        if (*remembered == State::BeingActed)
            *remembered = State::Idle;
    }
}

// The caller must have checked that there is a window. It has room for a single requester, so this
// request replaces that of another mover; both fields are set before the selection, so that an
// answer finds them in place.
void GIsoMover::askForItem(int item) {
    IItems& window = *items();
    window.useRequester = this;
    window.requestedItem = item;
    window.selectItemById(true, item);
}

// Nobody reports a refusal, so it is inferred each frame: the request has passed to someone else,
// or the pane is hidden or hiding. A pause that waited for the item then ends, while a waiting act
// just loses its request.
void GIsoMover::noticeRefusal() {
    IItems* window = items();
    if (!window)
        return;
    const bool isMine = window->useRequester == this;
    // A window without this pane cannot be seen to close, so the request stands.
    const GObject* pane = window->getParamObject("buwnd");
    if (isMine && (!pane || (pane->visible && !pane->isState("hide"))))
        return;
    // It would take whatever is used later for the answer.
    if (isMine)
        window->useRequester = nullptr;
    if (is(State::PauseWait) && getParamInt("pause_item", kNoId) >= 0)
        returnTo(m_afterPause);
}

int GIsoMover::say(GObject* from, Message message, int item) {
    IItems* window = items();
    if (!window || from != window || message != IItems::kItemUsed || window->useRequester != this)
        return 0;
    // Cleared first, so that a state entered below can make a request of its own without losing it
    // here.
    window->useRequester = nullptr;
    // Healing comes before the other uses: a mover below its minimum that gets its healing item
    // heals even while an act or a pause waits for an item.
    if (m_power.value() < m_power.min() && item == m_traits.healItem) {
        state(State::Healing);
    } else if (is(State::ActingWait)) {
        playSound("snd_item_used");
        // Marked before the state changes, because entering Acting already begins the act.
        m_acts.markPaid();
        state(State::Acting);
    } else if (is(State::PauseWait)) {
        playSound("snd_item_pause");
        // It goes back first and pauses then, so the timed pause remembers the resumed state: from
        // MovingSpline through PauseWait it ends in Pause with m_afterPause at MovingSpline.
        returnTo(m_afterPause);
        state(State::Pause);
    }
    return 1;
}

void GIsoMover::sayToAll(Broadcast message) {
    // What the player uses elsewhere is not for it.
    if (IItems* window = message == Broadcast::Leave ? items() : nullptr; window && window->useRequester == this)
        window->useRequester = nullptr;
    GObject::sayToAll(message);
}

bool GIsoMover::mouseDn(const PointerEvent& event) {
    // One that is hidden while it is held may lie over the mover that waits for the click.
    const bool listens = takesInput() && isDrawn();
    const bool taken = routePointer(&GObject::mouseDn, event, listens, [&](GVec2f) {
        // A mover that waits for no click gives way to one under the pointer that does, even if it
        // lies above it.
        if (!hitTestPoint(event.pos) || (!awaitsClick() && coversOneThatAwaitsIt(event.pos)))
            return false;
        playSound("snd_click");
        // Brings the power up to date before onClick compares it with the minimum.
        m_power.refresh();
        onClick();
        return true;
    });
    return taken && keepsInput();
}

// Body and panel are tested in different coordinates: the body through GObject's own conversion,
// the panel through this class's globalToLocal. Without an image the body alone decides.
bool GIsoMover::hitTestPoint(GVec2f inParent) {
    const GVec2f turned = GObject::globalToLocal(inParent);
    if (!clip.hasImage())
        return m_body.hitsModelOrBox(turned);
    return clip.hitTest(turned) || m_panel.hitTest(globalToLocal(inParent), panelPhase(), m_acts.current());
}

// An act with a rescuer kind waits for a mover to come near, so a click does not start it and
// onClick answers with "nst_aw_n".
bool GIsoMover::awaitsClick() const {
    return is(State::ActingWait) && m_acts.isAllowed() && m_acts.current().rescuerKind < 0;
}

bool GIsoMover::coversOneThatAwaitsIt(GVec2f inParent) const {
    return map() && std::ranges::any_of(map()->children(), [&](GObject* child) {
               auto* other = child->as<GIsoMover>();
               return other && other->awaitsClick() && other->takesInput() && other->hitTestPoint(inParent);
           });
}

// The order of the branches decides: an act comes first, then the need for healing, then the group
// of the state. A weakened idle mover therefore asks for its healing item instead of setting
// "nst_idle".
void GIsoMover::onClick() {
    static constexpr std::pair<State, std::string_view> kGroups[] = {{State::Idle, "nst_idle"},
                                                                     {State::MovingSpline, "nst_move"},
                                                                     {State::BeingActed, "nst_beact"},
                                                                     {State::Pause, "nst_pause"}};
    const isomap::GActing& act = m_acts.current();
    if (is(State::ActingWait)) {
        if (!awaitsClick())
            setStateObjects("nst_aw_n");
        else if (items() && act.item >= 0)
            askForItem(act.item);
        else
            state(State::Acting);
    } else if (is(State::Acting)) {
        setStateObjects(act.canSpeed ? "nst_a_1" : "nst_a_2");
    } else if (items() && m_power.min() > 0 && m_power.value() < m_power.min() && m_traits.healItem >= 0) {
        askForItem(m_traits.healItem);
    } else if (const auto* found =
                   std::ranges::find(kGroups, getState<State>(), &std::pair<State, std::string_view>::first);
               found != std::end(kGroups)) {
        setStateObjects(found->second);
    }
}

void GIsoMover::timer(float dt) {
    if (engine().debugMode)
        dt = kDebugStepMs;
    m_panel.timer(dt, panelPhase());
    m_power.refresh();
    m_power.show();
    // Checked after the power is refreshed and before runState, so a powerless mover takes no
    // further step. Fail and Disappear are left out, or the failure would begin again each frame
    // and not get as far as fading away.
    if (isPowerless() && visible && alpha() > 0 && !is(State::Fail) && !is(State::Disappear)) {
        m_acts.releasePartner();
        state(State::Fail);
    }
    GObject::timer(dt);
    noticeRefusal();
    runState(dt);
    if (looksForActs())
        m_acts.scan();
    if (m_panel.isShown(panelPhase()) && isDrawn() && !is(State::Pause) && m_acts.millisecondsLeft() >= 1)
        m_acts.checkLowTime();
}

void GIsoMover::runState(float dt) {
    // With an appearTime of 500 and a dt of 50 the alpha changes by 0.1 a frame; a time of 0 or
    // less makes the whole change in one step.
    const float fadeStep = m_traits.appearTime > 0 ? dt / static_cast<float>(m_traits.appearTime) : 1;
    switch (getState<State>()) {
    case State::MovingSpline:
        setAlpha(alpha() + fadeStep);
        return m_walk.advance(dt);
    case State::ActingWait:
        return m_acts.wait(dt);
    case State::Acting:
        return m_acts.act(dt);
    case State::BeingActed:
        break;
    case State::Appear:
        return fade(fadeStep);
    case State::Disappear:
        return fade(-fadeStep);
    case State::Fail:
        if (stateTime >= static_cast<float>(m_traits.failTime))
            state(State::Disappear);
        break;
    case State::Pause:
        // A pause without a remembered state has nowhere to go back to and lasts beyond its time.
        if (m_afterPause && m_pauseTime >= 0 && stateTime >= static_cast<float>(m_pauseTime)) {
            playSound("snd_pause_end");
            returnTo(m_afterPause);
        }
        break;
    case State::Healing:
        return advanceHealing();
    default:
        // States without work of their own hold the picture still. Idle also takes up a click that
        // came while the mover was busy.
        clip.stopped = true;
        if (is(State::Idle) && m_isAwaited)
            moveSmoothly();
    }
}

void GIsoMover::fade(float change) {
    setAlpha(alpha() + change);
    // The exact comparison relies on the alpha stopping at precisely 0 or 1 when a step would go
    // beyond.
    if (alpha() == (is(State::Appear) ? 1 : 0))
        state(State::Idle);
}

// The power follows the time and not its earlier value: from 20 to 100 in 4000, a stateTime of
// 1000 gives 40.
void GIsoMover::advanceHealing() {
    const auto duration = static_cast<float>(m_traits.healTime);
    if (stateTime < duration)
        return m_power.set(std::lerp(m_power.min(), m_power.max(), stateTime / duration));
    m_power.set(m_power.max());
    returnTo(m_afterHealing);
    // Set last, when the mover is already back in its former state, so that these objects do not
    // meet it still healing.
    setStateObjects("nst_heal");
}

bool GIsoMover::looksForActs() const {
    // One that began an act as it disappears after a failure would never be gone.
    if (!visible || alpha() == 0 || is(State::Acting) || is(State::Fail) || is(State::Disappear) || is(State::Pause))
        return false;
    // A held mover looks for acts just when its traits make it a target at all times and it is not
    // engaged.
    return !is(State::BeingActed) || (m_traits.alwaysTarget && !engaged);
}

bool GIsoMover::isDrawn() const {
    return visible && alpha() != 0 && (!is(State::BeingActed) || m_traits.shownWhileHeld);
}

Phase GIsoMover::panelPhase() const {
    if (isInAct())
        return is(State::Acting) ? Phase::Acting : Phase::Waiting;
    return is(State::Pause) ? Phase::Paused : Phase::Closed;
}

void GIsoMover::draw(IGRender& render) {
    if (!isDrawn())
        return;
    const DrawScope scope(render);
    render.translate(x, y);
    render.setAlpha(render.alpha() * alpha());
    // The blend mode is pushed and popped by hand, so a return added between the two would leave
    // it set for what is drawn next.
    render.pushAlphaMode();
    render.setAlphaMode(blend);
    m_body.draw(render, map() ? map()->pitchAt(y) : GIsoMap::kUsualPitch);
    for (GObject* child : children())
        child->setScale(m_panel.fixedScale().x, m_panel.fixedScale().y);
    GObject::draw(render);
    render.popAlphaMode();

    if (m_panel.isShown(panelPhase())) {
        // A pause counts down from its own time: 3000 with a stateTime of 1200 leaves 1800. The
        // other phases take what is left of the act.
        const int timeLeft =
            is(State::Pause) ? truncateToInt(static_cast<float>(m_pauseTime) - stateTime) : m_acts.millisecondsLeft();
        m_panel.draw(render, panelPhase(), m_acts.current(), timeLeft);
    } else {
        // The icon is drawn at full strength even while the mover fades in, but it fades out
        // together with it.
        if (!is(State::Disappear))
            render.setAlpha(1);
        m_panel.drawCharacterIcon(render);
    }
    if (engine().debugMode)
        drawDebugLabel(render, formatText("%d %s", id(), std::string(getStateName()).c_str()));
}

} // namespace tessarine::viewer
