/*
 * Moves a hand to a portion, presses it and drags it home by way of the game's handling. A portion
 * that shows its back or is askew once clear of the table is dropped, tapped, watched until it
 * rests, and taken up again. A pending step waits for its pause and holds up everything else. Hand
 * and target are in the game's coordinates. Handling may end the hint or lose the portion, so the
 * code asks again before going on.
 */
#include "viewer/games/puzzles/patchwork/hints/GHint1.h"

#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/games/puzzles/patchwork/portion/Joining.h"
#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::patchwork {
namespace {

using State = Portion::State;

constexpr int kDefaultSpeed = 300;
constexpr int kGrabReach = 99;
constexpr float kArrivalDistance = 0.01F;
// In the units of dt. A carry that takes longer counts as arrived, so a portion that is held up
// cannot keep the hint going for ever.
constexpr float kLongestCarry = 30'000;

} // namespace

// The gestures are limited to one more than the steps of a turn: with 4 steps there are 5 at most,
// whatever comes of them.
GHint1::GHint1(GPatchwork& game)
    : GHint(game, "h1Pause"), m_handDown(game.clip), m_handUp(game.clip),
      m_speed(static_cast<float>(game.getParamInt("h1VelH", kDefaultSpeed))),
      m_gesturesLeft(std::min(game.settings().stepsPerTurn(), kFullTurn) + 1) {
    readLook(m_handDown, game, "h1resDn");
    readLook(m_handUp, game, "h1resUp");
    if (m_portion)
        m_target = portionPlace();
}

// Goes by way of the screen, as the portion's parent may be the table.
GVec2f GHint1::pointer() const {
    return m_portion->screenToParent(m_game.localToScreen(m_hand));
}

GVec2f GHint1::portionPlace() const {
    return m_portion->parent() == &m_game ? m_portion->position() : m_game.screenToLocal(m_portion->localToScreen());
}

// Where the hand must be when the portion is home, with the offset between them kept: a portion at
// (10, 10), a hand at (14, 12) and a home at (100, 50) give (104, 52).
GVec2f GHint1::handAtHome() const {
    return m_portion->home().position + (m_hand - portionPlace());
}

GVec2f GHint1::pressPortion() {
    const GVec2f point = grabPoint(pointer(), kGrabReach);
    m_game.handling().press(*m_portion, point);
    return point;
}

void GHint1::pauseBefore(Step next, bool handDown) {
    beginPause();
    m_afterPause = next;
    m_isHandDown = handDown;
}

void GHint1::timer(float dt) {
    if (!isActive())
        return;
    if (m_afterPause) {
        // The pending step is cleared before it runs, since running it may set the next one.
        if (waitOut(dt))
            perform(*std::exchange(m_afterPause, {}));
    } else if (m_step == Step::Approach && moveHand(dt)) {
        perform(Step::Grab);
    } else if (m_step == Step::Carry) {
        carry(dt);
    } else if (m_step == Step::Watch && !m_portion->is(State::TurningOver) && !m_portion->is(State::Rotating)) {
        pauseBefore(Step::Grab, true);
    }
}

void GHint1::perform(Step step) {
    const bool doubleTap = m_game.settings().gestureIsDoubleTap;
    m_step = step;
    switch (step) {
    case Step::Grab:
        m_step = Step::Carry;
        m_isHandDown = true;
        m_carryTime = 0;
        m_target = handAtHome();
        pressPortion();
        // It is in its place already, and has only to be put upright.
        if (m_portion && m_game.settings().mix == PatchworkSettings::Mix::Rotate)
            m_portion->angle = 0;
        return;
    case Step::Aim:
        return pauseBefore(Step::TapDown, true);
    case Step::TapDown:
        return pauseBefore(doubleTap ? Step::TapUp : Step::Gesture, true);
    case Step::TapUp:
        return pauseBefore(Step::TapAgain, false);
    case Step::TapAgain:
        return pauseBefore(Step::Gesture, true);
    case Step::Gesture:
        m_step = Step::Watch;
        m_isHandDown = false;
        // A single tap is released where it was pressed, so the hand has not moved in between. For
        // a double tap the gesture is called outright.
        if (const GVec2f point = pressPortion(); !doubleTap)
            return m_game.handling().release(point);
        if (m_portion)
            m_game.handling().gesture(*m_portion);
        return m_game.handling().drop();
    case Step::LetGo:
        pauseBefore(Step::Done, false);
        return m_game.handling().drop();
    default:
        return;
    }
}

bool GHint1::moveHand(float dt) {
    // Tested before moving, so an arrival shows only in the next call. Each axis moves by itself,
    // so the way need not be a straight line.
    if ((m_target - m_hand).length() < kArrivalDistance)
        return true;
    const float step = stepAt(m_speed, dt);
    m_hand = {approach(m_hand.x, m_target.x, step), approach(m_hand.y, m_target.y, step)};
    return false;
}

void GHint1::carry(float dt) {
    const auto isNear = [](GVec2f here, GVec2f there) { return (here - there).length() < kArrivalDistance; };
    const GVec2f lastHand = m_hand;
    const GVec2f lastPlace = portionPlace();
    bool arrived = moveHand(dt) || (m_carryTime += dt) > kLongestCarry;
    m_game.handling().drag(pointer());
    if (!isActive())
        return;
    const Portion& portion = *m_portion;
    // The edge of the area can stop it just before its place. Further off it only waits there for the hand, which comes
    // from a table beyond the edge.
    const GVec2f rest = portion.home().position - portionPlace();
    const bool isAtPlace = std::abs(rest.x) < kSnapDistance && std::abs(rest.y) < kSnapDistance;
    if (isAtPlace && portion.is(State::Dragged) && isNear(portionPlace(), lastPlace) && !isNear(m_hand, lastHand))
        arrived = true;
    const bool isInTheClear =
        portion.is(State::Dragged) && !m_game.tray().isOver(portion) && (portion.turnScale == GVec2f{1, 1} || arrived);
    // When no gestures are left, the portion is carried home as it is.
    if (isInTheClear && (portion.side == Side::Back || portion.angle != 0) && m_gesturesLeft > 0) {
        --m_gesturesLeft;
        pauseBefore(Step::Aim, true);
        return m_game.handling().drop();
    }
    // Worked out anew, as the portion need not have followed the hand all the way.
    m_target = handAtHome();
    if (arrived)
        pauseBefore(Step::LetGo, true);
}

void GHint1::stop() {
    // Marked as done before the drop, so that a second call does nothing, even one from inside it.
    if (std::exchange(m_step, Step::Done) != Step::Done)
        m_game.handling().drop();
}

void GHint1::draw(IGRender& render) const {
    if (isActive() && m_handDown.hasImage() && m_handUp.hasImage() && !m_portion->is(State::Rotating))
        drawAt(render, m_isHandDown ? m_handDown : m_handUp, m_hand);
}

} // namespace tessarine::viewer::patchwork
