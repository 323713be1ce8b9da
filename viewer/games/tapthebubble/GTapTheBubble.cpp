/*
 * Ties the rules of the bubble game to the object's states, input, counters and drawing. Ticks and
 * taps reach the rules while the state is Playing, and report() passes on each outcome: first to
 * the counters, then to the effects, then as events to other objects. configure() runs at the
 * first init and makes the lists and the effects, while a restart rereads just the numbers.
 * Requests such as Pause or Restart are recorded and then replaced by a lasting state such as
 * Paused or Playing.
 */
#include "viewer/games/tapthebubble/GTapTheBubble.h"

#include "viewer/core/CutScope.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/games/common/GameWiring.h"
#include "viewer/games/tapthebubble/BubblePainter.h"
#include "viewer/widgets/basic/displays/GProgress.h"

namespace tessarine::viewer {

using namespace tapbubble;

StateNames GTapTheBubble::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Pause, "pause", "Stops the game"},
        {State::Resume, "resume", "Goes on after a pause. The first round begins with \"restart\""},
        {State::Clear, "clear", "Ends the game and forgets its points"},
        {State::Restart, "restart", "Starts a new game"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GTapTheBubble::readParams() {
    // Later inits change just the size of the field and leave the lists in place, so pointers into
    // them stay good.
    if (initCount() == 1)
        configure();
    m_rules.field.size = {w, h};
}

void GTapTheBubble::reset() {
    enterFirstState(*this);
}

bool GTapTheBubble::needsReset() const {
    return isAnotherGiven(
        {"state", "game_time", "object_speed", "target_score", "amount_start", "priority_weight", "bonus_frequency"});
}

void GTapTheBubble::onScreenVisit() {
    if (is(State::Paused) && !begins() && m_pauseAsker.isGone())
        recordState(State::Playing);
}

void GTapTheBubble::configure() {
    // Comes first, because the bubbles point into the lists that the next line replaces.
    m_rules.clearGame();
    m_settings = BubbleSettings(params());
    GClip image(engine().images);
    for (BubbleType& type : m_settings.types) {
        // The half size decides where a bubble can be hit and when it has left the field. A type
        // whose image cannot be set keeps its 50.
        if (image.setRes(type.image))
            type.halfSize = {image.getDx(), image.getDy()};
    }
    m_effects.emplace(*this);
    m_meter = findPartner<GProgress>(*this, "fever_progr", "GTapTheBubble::init() wrong fever_progr");
    m_timeCounter = findPartner<GCounter>(*this, "counter_time", "GTapTheBubble::init() wrong counter_time");
    m_scoreCounter = findPartner<GCounter>(*this, "counter_score", "GTapTheBubble::init() wrong counter_score");
}

void GTapTheBubble::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    for (const std::string_view group : {"bubble_type", "bubble_bonus", "anim_bomb", "anim_remove"}) {
        for (const GDataPtr& element : params().findGroup(group))
            lists.addImage(*element, "res");
    }
}

void GTapTheBubble::enterState(int code) {
    ensureInit();
    recordState(code);
    // After the end, only Clear and Restart act. A second Finished stops here too, so the game is
    // saved and the other objects are told at most once a round.
    if (m_finished && !is(State::Clear) && !is(State::Restart))
        return;
    switch (getState<State>()) {
    case State::Pause:
        m_pauseAsker.follow();
        return recordState(State::Paused);
    case State::Resume:
        return recordState(State::Playing);
    case State::Clear:
        recordState(State::Finished);
        m_finished = true;
        return endFeverAfter([this] {
            m_rules.clearGame();
            updateCounters();
        });
    case State::Restart:
        return endFeverAfter([this] { restartGame(); });
    case State::Finished:
        m_finished = true;
        saveSoon(engine());
        setStateObjects("nst,chg");
        break;
    default:
        break;
    }
}

/// Whoever has been told of a fever hears of its end too, when a new round cuts it short.
template <typename Change>
void GTapTheBubble::endFeverAfter(Change change) {
    // Asked before the change, which wipes the fever. One that runs out by itself is told through
    // FeverEnded in report() instead.
    const bool hadFever = m_rules.hasFever();
    change();
    if (hadFever)
        setStateObjects("fever_end_nst,fever_end_chg");
}

void GTapTheBubble::restartGame() {
    // Must precede the restart, which takes the time and the amount from these numbers.
    m_settings.readNumbers(params());
    m_finished = false;
    m_rules.restartGame();
    recordState(State::Playing);
    if (m_meter && m_settings.hasFever) {
        m_meter->setParamInt("minVal", 0);
        m_meter->setParamInt("maxVal", m_settings.feverScore);
    }
    updateCounters();
}

void GTapTheBubble::updateCounters() {
    if (m_timeCounter)
        m_timeCounter->showCount(m_rules.secondsLeft());
    if (m_scoreCounter)
        m_scoreCounter->showCount(m_rules.score());
    if (m_meter && m_settings.hasFever)
        m_meter->setParamInt("new_val", m_rules.meter());
    if (m_meter)
        m_meter->state(GProgress::State::Update);
}

void GTapTheBubble::report(const Outcome& outcome) {
    updateCounters();
    m_effects->show(outcome);
    // The rules have already let go of this outcome, so the loop holds even if an event leads to a
    // restart.
    for (const Outcome::Event event : outcome.events) {
        switch (event) {
        case Outcome::Event::TargetReached:
            setStateObjects("target_nst,target_chg");
            break;
        case Outcome::Event::FeverStarted:
            setStateObjects("fever_start_nst,fever_start_chg");
            break;
        case Outcome::Event::FeverEnded:
            setStateObjects("fever_end_nst,fever_end_chg");
            break;
        case Outcome::Event::TimeOver:
            state(State::Finished);
            break;
        case Outcome::Event::SizeTagMissing:
            log("Error cannot find tagSize.");
            break;
        }
    }
}

void GTapTheBubble::timer(float dt) {
    if (!visible)
        return;
    GObject::timer(dt);
    if (is(State::Playing) && isInSight())
        report(m_rules.advance(dt));
    // Asked again, since the report may have ended the game. Effects run on after the end, so the
    // last pops can play out, but stand still in a pause.
    if (is(State::Playing) || is(State::Finished))
        m_effects->advance(dt);
}

bool GTapTheBubble::mouseDn(const PointerEvent& event) {
    const bool taken = routePointer(&GObject::mouseDn, event, takesInput(), [&](GVec2f point) {
        if (is(State::Playing))
            report(m_rules.tap(point));
        // The tap is taken whatever the state, though it counts in Playing alone.
        return true;
    });
    return taken && keepsInput();
}

bool GTapTheBubble::passToChildren(InputHandler handler, const PointerEvent& event) {
    return routePointer(handler, event, takesInput(), [](GVec2f) { return true; }) && keepsInput();
}

void GTapTheBubble::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    if (m_effects) {
        // Bubbles come in from outside the box, so without the cut they show beyond it. The scope
        // ends before GObject::draw(), which is therefore not cut by it.
        const CutScope cut(render, m_settings.cut ? Cut::Box : Cut::None, {0, 0, w, h});
        drawBubbles(render, engine().images, bubbles());
        m_effects->draw(render);
    }
    GObject::draw(render);
}

} // namespace tessarine::viewer
