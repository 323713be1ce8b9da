/*
 * Runs a piece of the picture through its states: the timer moves, rotates or turns it according
 * to the present state, and enterState() does what is due on entering a new one. Pointer events
 * are tested against its shape and passed on to the game's Handling, which sets the states for
 * dragging. Joined portions act as a group, where one of them leads a turn and places the others.
 * A flight needs its target set before its state begins, and arrive() chooses the state that
 * follows.
 */
#include "viewer/games/puzzles/patchwork/portion/Portion.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/games/puzzles/patchwork/portion/Joining.h"
#include "viewer/media/render/IGRender.h"

#include <unordered_set>

namespace tessarine::viewer::patchwork {
namespace {

constexpr float kArrivalDistance = 3;
constexpr float kHalfTurn = 180;
constexpr float kSmallestScale = 0.001F;

} // namespace

using Layer = PortionLook::Layer;

Portion::Portion(Engine& engine, GDataPtr params, GPatchwork& owner)
    : GImage(engine, std::move(params)), look(engine.images), m_owner(owner) {}

Portions Portion::group() {
    Portions members{this};
    std::unordered_set<Portion*> seen{this};
    // The list grows while it is walked, so the loop goes by index; iterators would break on
    // push_back. The set keeps portions that are joined in a ring from being added twice.
    for (std::size_t next = 0; next < members.size(); ++next) {
        for (Portion* other : members[next]->joined) {
            if (other && !other->fixed && seen.insert(other).second)
                members.push_back(other);
        }
    }
    return members;
}

void Portion::putBack() {
    // Joined portions become open neighbours again, so that they can be joined anew after the next
    // mix.
    neighbours.insert(neighbours.end(), joined.rbegin(), joined.rend());
    joined.clear();
    m_owner.tray().takeOut(*this);
    m_standsOut = nearTable = false;
    turnScale = inTableScale = {1, 1};
    // Recording the state directly skips the effects of enterState(), which would raise the
    // portion and have the game check all portions during the reset.
    recordState(fixed ? State::Placed : State::Waiting);
    setPosition(home().position);
    visible = true;
    z = static_cast<float>(index);
}

void Portion::enterState(int code) {
    recordState(code);
    if (is(State::Free)) {
        // A portion with others joined to it gets no shadow or contour of its own.
        m_standsOut = joined.empty() && m_owner.settings().shadows;
    } else if (is(State::Placed)) {
        m_standsOut = false;
        m_owner.raise(*this, GPatchwork::Depth::Bottom);
        m_owner.checkPortions();
    } else if (is(State::InTable)) {
        m_owner.checkPortions();
    }
}

void Portion::timer(float dt) {
    // The last branch relies on the order of State: everything from FlyingToTable up to InTable is
    // a flight. A new state has to be inserted with that in mind, and isInTable() depends on the
    // order too.
    if (is(State::Free) || is(State::Dragged))
        m_owner.tray().shrinkIfNear(*this);
    else if (is(State::Rotating))
        rotate(dt);
    else if (is(State::TurningOver))
        advanceTurn(dt);
    else if (getState<State>() >= State::FlyingToTable && !isInTable() && fly(dt))
        arrive();
}

bool Portion::fly(float dt) {
    const PatchworkSettings& settings = m_owner.settings();
    const GVec2f rest = target.position - position();
    // Measured before the step, so the portion is drawn once at its exact target before arrive()
    // runs. Both directions have to be near, as x and y approach their targets separately.
    const bool isThere = std::abs(rest.x) < kArrivalDistance && std::abs(rest.y) < kArrivalDistance;
    const float step = stepAt(settings.flySpeed, dt);
    setPosition(isThere ? target.position
                        : GVec2f{approach(x, target.position.x, step), approach(y, target.position.y, step)});

    const float goal = wrappedAngle(target.angle);
    if (angle == goal)
        return isThere;
    // The shorter way round, from -180 up to 180. From 350 to 10 the sum is -160, which wraps to
    // 200 and leaves a turn of 20 forwards instead of 340 back.
    const float turn = wrappedAngle(goal - angle + kHalfTurn) - kHalfTurn;
    const float turnStep = stepAt(settings.rotationSpeed, dt);
    angle = std::abs(turn) <= turnStep ? goal : wrappedAngle(angle + std::copysign(turnStep, turn));
    return false;
}

void Portion::arrive() {
    const auto flight = getState<State>();
    if (flight == State::FlyingToTable)
        return m_owner.tray().putIn(*this);
    if (flight == State::FlyingToNeighbour)
        celebrate("flyCn", "sMag");
    if (flight == State::FlyingToPlace) {
        celebrate("fly", "sPl");
        m_owner.fire("RightPl", source);
    }
    // The scripts may have mixed the portions anew.
    if (!is(flight))
        return;
    // The two flights home end in Placed, which has the portions checked by enterState(). Free
    // does not do that, hence the call below.
    const bool isHome = flight == State::FlyingToPlace || flight == State::FlyingHomeAtEnd;
    state(isHome ? State::Placed : State::Free);
    if (!isHome)
        m_owner.checkPortions();
}

void Portion::celebrate(std::string_view effect, std::string_view sound) {
    const GClip& image = look[Layer::Front];
    m_owner.startEffect(effect, position() + GVec2f{w / 2 - image.getDx(), h / 2 - image.getDy()});
    m_owner.playSound(sound);
}

void Portion::rotate(float dt) {
    // The angle is wrapped only after the target has been reached. A target of 360 is thus
    // approached from below and then becomes 0; wrapped earlier, it would never be reached.
    if (angle < target.angle) {
        angle = approach(angle, target.angle, stepAt(m_owner.settings().rotationSpeed, dt));
        return;
    }
    // To the decimals of "rotAng", whose errors would add up.
    constexpr float kHundredths = 100;
    angle = wrappedAngle(std::round(angle * kHundredths) / kHundredths);
    state(State::Free);
}

void Portion::flyBeside(Pose offset, State flight) {
    // An empty offset means the right place itself, upright. Members of a group that get the same
    // offset keep their places relative to each other.
    target = home() + offset;
    // Those that turn over where they lie don't make up the back of the picture.
    if (m_owner.settings().staysInPlace())
        target.position = position();
    state(flight);
}

// Only this portion runs the turn. The others wait in Carried, where their own timers do nothing,
// and advanceTurn() places them from the positions kept here.
void Portion::turnOver() {
    m_turn = {};
    m_scaleBeforeTurn = turnScale.*m_owner.settings().turnAxis();
    for (Portion* member : group()) {
        member->m_placeBeforeTurn = member->position();
        member->state(member == this ? State::TurningOver : State::Carried);
    }
}

void Portion::finishTurn() {
    constexpr float kLongerThanAnyTurn = 1e6F;
    constexpr int kHalves = 2;
    // The portion that leads the turn may be another one of the group, so all are looked at. One
    // oversized step is meant for each half of the turn, and the state check ends the loop once
    // the turn is over.
    for (Portion* member : group()) {
        for (int half = 0; half < kHalves && member->is(State::TurningOver); ++half)
            member->advanceTurn(kLongerThanAnyTurn);
    }
    if (is(State::Rotating)) {
        // With the target already reached, rotate() goes straight to its rounding and to Free.
        angle = target.angle;
        rotate(0);
    }
}

void Portion::advanceTurn(float dt) {
    const auto axis = m_owner.settings().turnAxis();
    const TurnOver::Event event = m_turn.advance(turnScale, m_scaleBeforeTurn, m_owner.settings(), dt);
    const bool ended = event == TurnOver::Event::Ended;
    // Past the middle the sign changes, so the members come out mirrored about the portion that
    // turns. One that lay 100 to the right is at 50 when the scale has shrunk to 0.5, at -50 when
    // it has grown back to 0.5, and at -100 at the end.
    const float spread = m_turn.isGrowing() || ended ? -(turnScale.*axis) : turnScale.*axis;
    const Portions members = group();
    for (Portion* member : members) {
        if (event == TurnOver::Event::SideChanged)
            member->side = opposite(member->side);
        member->turnScale.*axis = turnScale.*axis;
        if (m_owner.settings().staysInPlace())
            continue;
        GVec2f place = member->position();
        place.*axis = m_placeBeforeTurn.*axis + spread * (member->m_placeBeforeTurn - m_placeBeforeTurn).*axis;
        member->setPosition(place);
    }
    if (!ended)
        return;
    // The whole group has to be Free before settle(), which gives up on a portion in another
    // state.
    for (Portion* member : members)
        member->state(State::Free);
    settle(m_owner, *this);
}

bool Portion::isHeld() const {
    return m_owner.handling().held() == this;
}

GVec2f Portion::drawScale() const {
    if (is(State::Placed))
        return {1, 1};
    // Only a single portion is enlarged while it is held; within a group it would no longer fit
    // the others.
    return (isInTable() ? inTableScale : turnScale) * (isHeld() && joined.empty() ? m_owner.settings().focusScale : 1);
}

GVec2f Portion::extent() const {
    // A portion of 100 by 50 that is rotated by 90 degrees needs a box of 50 by 100.
    const float sine = std::abs(std::sin(angle * kRadiansPerDegree));
    const float cosine = std::abs(std::cos(angle * kRadiansPerDegree));
    return {cosine * w + sine * h, cosine * h + sine * w};
}

bool Portion::isHit(GVec2f point) {
    const GVec2f offset = point - position();
    // In the table the whole upright box counts, so gaps in the shape can be hit as well.
    if (isInTable()) {
        const GVec2f reach = extent() * (m_owner.tray().fitScale(*this) / 2);
        return std::abs(offset.x) < reach.x && std::abs(offset.y) < reach.y;
    }
    const auto undo = [](float value, float scale) { return value / (scale != 0 ? scale : kSmallestScale); };
    const GVec2f local = offset.rotated(-angle * kRadiansPerDegree);
    const GVec2f scale = drawScale();
    return recordHit(look.covers(side, {undo(local.x, scale.x), undo(local.y, scale.y)}), HitKind::Image);
}

bool Portion::mouseDn(const PointerEvent& event) {
    if (!visible || !isHit(event.pos))
        return false;
    // The press is used up without effect, so it does not reach what lies below.
    if (m_owner.isHinting())
        return true;
    // A table keeps a drag to itself, and may lie above the patchwork.
    engine().press.follower = this;
    // Noted now, because a drag may take the portion out of the table before the release.
    m_pressedInTable = parent() != &m_owner;
    m_owner.handling().press(*this, event.pos);
    return true;
}

bool Portion::mouseMv(const PointerEvent& event) {
    if (!isHeld() || m_owner.isHinting())
        return false;
    m_owner.handling().drag(event.pos);
    return true;
}

bool Portion::mouseUp(const PointerEvent& event) {
    // While a hint holds it, the release is that of a button.
    if (!isHeld() || m_owner.isHinting())
        return false;
    m_owner.handling().release(event.pos);
    return true;
}

bool Portion::doubleTouch(const PointerEvent& event) {
    if (!takesInput() || !isHit(event.pos))
        return false;
    // The double tap counts as handled even where the setting gives it no effect.
    if (m_owner.settings().gestureIsDoubleTap && !m_owner.isHinting())
        m_owner.handling().gesture(*this);
    return true;
}

bool Portion::capturedMove(GVec2f screenPoint) {
    // While it is in the table, that scrolls with the same move.
    return mouseMv({screenToParent(screenPoint), true}) && !isInTable();
}

bool Portion::capturedRelease(GVec2f screenPoint) {
    // The table saw the press begin, so it has to learn of the end even if the portion has left it
    // since. The exchange makes sure that it is told once.
    if (GTable* table = m_owner.tray().table(); table && std::exchange(m_pressedInTable, false))
        table->endPress(screenPoint);
    mouseUp({screenToParent(screenPoint)});
    m_owner.endDrag();
    return true;
}

void Portion::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const PatchworkSettings& settings = m_owner.settings();
    const bool standsOut = m_standsOut && !isInTable();
    const GVec2f scale = drawScale();
    const DrawScope scope(render, *this);
    render.scale(scale.x, scale.y);
    if (standsOut) {
        // The light comes from the top left however the portion lies.
        const float distance = isHeld() ? settings.liftedShadowOffset : settings.shadowOffset;
        // The canvas is already rotated with the portion, so the offset is rotated the other way.
        const GVec2f offset = GVec2f{distance, distance}.rotated(-angle * kRadiansPerDegree);
        const DrawScope shadow(render);
        render.translate(offset.x, offset.y);
        render.scale(side == Side::Back ? -scale.x : scale.x, scale.y);
        look[Layer::Shadow].draw(render);
    }
    // The contour image replaces that of the side, and only while the portion stands out.
    const bool outlined = standsOut && settings.contours && look[Layer::Contour].hasImage();
    (outlined ? look[Layer::Contour] : look[side]).draw(render);
    if (engine().showFrames) {
        render.setHighlight(hitKind == HitKind::Miss ? kBlack : IGColor::fromRgb(0x00FF00));
        look[side].drawOutline(render);
    }
}

} // namespace tessarine::viewer::patchwork
