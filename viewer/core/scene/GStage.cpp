/*
 * Shows a layer that the player can drag and zoom and that scripts can scroll to an object.
 * Whatever moves the stage by hand or by focus passes through the same limits, which keep it
 * covering the visible area, and a linked stage is taken along. Cloning a stage splits the view
 * into two halves, each with a smaller home position and scale worked out from the designed ones.
 * Dragging runs from mouseDn, which claims the press, through capturedMove to capturedRelease.
 */
#include "viewer/core/scene/GStage.h"

#include "viewer/core/CutScope.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/Cloning.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kWheelStep = 1.1F;
/// What is closer than this, in pixels, is reached.
constexpr float kTolerance = 0.5F;

/// Keeps an extent around `wanted` covering a range. One too small for that does not scroll.
float covering(float wanted, float rest, float extent, float low, float high) {
    // Slack is how far the middle may stray before an edge shows. An extent of 1200 over a range
    // from 0 to 1000 has a slack of 100, so the middle stays between 400 and 600. An extent of 800
    // gives -100, and rest is returned.
    const float slack = (extent - (high - low)) / 2;
    const float middle = (low + high) / 2;
    return slack >= 0 ? std::min(std::max(wanted, middle - slack), middle + slack) : rest;
}

} // namespace

StateNames GStage::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Begin, "beg"},
        {State::Open, "open"},
        {State::Run, "run", "Stops a scroll"},
        {State::Drag, "drag"},
        {State::Focus, "focus", "Scrolls to the object that \"focObj\" names"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GStage::reset() {
    // Whatever position and scale the stage has now count as its design, so this has to come
    // before it takes its side.
    m_home = m_designed = {position(), {sx(), sy()}};
    if (m_side != Side::Whole)
        stand(m_side);
    state(State::Run);
}

void GStage::start() {
    // Where only one of the two is kept between visits, the linked one goes where this one stands.
    if (GStage* linked = linkedStage(); linked && linked->begins() != begins()) {
        const GVec2f scale{sx(), sy()};
        const GVec2f shared = scale == m_home.scale ? linked->m_home.scale : scale;
        // Both stand equally far from their own homes: if this one is 30 to the right of its home,
        // so is the linked one.
        linked->setPosition(linked->m_home.position + position() - m_home.position);
        linked->GObject::setScaleX(shared.x);
        linked->GObject::setScaleY(shared.y);
    }
    // Its end may have been laid at the layout's edge, and the window shows more.
    if (m_side == Side::Whole)
        keepWithinLimits();
    GObject::start();
}

void GStage::enterState(int code) {
    recordState(code);
    if (!is(State::Focus))
        return;
    // A drag in progress would take the stage back afterwards.
    if (engine().press.follower == this)
        engine().press.follower = nullptr;
    const GObject* object = getParamObject("focObj");
    const std::optional<GVec2f> goal = object ? focusPosition(*object) : std::nullopt;
    m_origin = position();
    m_goal = goal.value_or(m_origin);
    // Without a recovery time the stage jumps. This also keeps timer from dividing by zero.
    if (!goal || recoveryTime() <= 0) {
        scrollTo(m_goal);
        state(State::Run);
    }
}

void GStage::timer(float dt) {
    GObject::timer(dt);
    if (!is(State::Focus))
        return;
    const bool arrived = stateTime >= recoveryTime();
    // Moves evenly from the origin: at half the recovery time the stage is midway. The last step
    // uses the goal itself, so a long frame cannot overshoot it.
    scrollTo(arrived ? m_goal : m_origin + (m_goal - m_origin) * (stateTime / recoveryTime()));
    if (arrived)
        state(State::Run);
}

void GStage::draw(IGRender& render) {
    if (!visible)
        return;
    const CutScope cut(render, m_side == Side::Whole ? Cut::None : Cut::Box, visibleArea());
    const DrawScope scope(render, *this);
    const GRectf rect = area();
    if (const IGColor fill = getParamColor("fill", 0); fill.a > 0)
        render.drawColorRect(rect.x, rect.y, w, h, fill);
    if (const IGColor frame = getParamColor("frame", 0); frame.a > 0 && render.alpha() > 0) {
        render.setHighlight(frame);
        render.drawRectFrame(rect.x, rect.y, w, h);
    }
    GObject::draw(render);
}

bool GStage::mouseDn(const PointerEvent& event) {
    if (isCutOff(event.pos))
        return false;
    const bool taken = GObject::mouseDn(event);
    if (dragMode() == 0 || !scrolls() || !takesInput() || is(State::Focus) ||
        !area().contains(globalToLocal(event.pos)))
        return taken;
    // The press is claimed even if an object on the stage has taken it, so a drag can begin on top
    // of that object. A follower that is there already keeps it.
    if (!engine().press.follower) {
        engine().press.follower = this;
        m_pressPoint = event.pos;
        m_origin = position();
    }
    return taken || keepsInput();
}

bool GStage::capturedMove(GVec2f screenPoint) {
    Press& press = engine().press;
    // The stage stays in Run until the press counts as a drag; a mere click never moves it.
    if (is(State::Run) && dragMode() != 0 && press.isDrag(screenPoint)) {
        press.dragsStage = true;
        press.drag(*this);
        state(State::Drag);
    }
    if (!is(State::Drag))
        return false;
    // Reckoned from the press and not from the last move, so a pointer that went 50 beyond the
    // limit has to come back by 50 before the stage follows again.
    scrollTo(m_origin + screenToParent(screenPoint) - m_pressPoint);
    return true;
}

bool GStage::capturedRelease(GVec2f) {
    if (!is(State::Drag))
        return false;
    state(State::Run);
    return true;
}

bool GStage::mouseUp(const PointerEvent& event) {
    return !isCutOff(event.pos) && GObject::mouseUp(event);
}

bool GStage::mouseOver(const PointerEvent& event) {
    return !isCutOff(event.pos) && GObject::mouseOver(event);
}

bool GStage::mouseOverTick(const PointerEvent& event) {
    return !isCutOff(event.pos) && GObject::mouseOverTick(event);
}

bool GStage::doubleTouch(const PointerEvent& event) {
    return !isCutOff(event.pos) && GObject::doubleTouch(event);
}

bool GStage::tap(const PointerEvent& event) {
    return !isCutOff(event.pos) && GObject::tap(event);
}

bool GStage::mouseWheelUp(const PointerEvent& event) {
    // What lies on the stage has the first claim to the wheel. Turning it up makes the stage
    // smaller, turning it down makes it larger.
    return GObject::mouseWheelUp(event) || zoom(event, 1 / kWheelStep);
}

bool GStage::mouseWheelDn(const PointerEvent& event) {
    return GObject::mouseWheelDn(event) || zoom(event, kWheelStep);
}

float GStage::zoomWithinLimits(float zoom) const {
    const float least = getParamFloat("min_scale", 1);
    const float most = getParamFloat("max_scale", 1);
    // Without a real range, as with both defaults of 1, the stage keeps its home scale.
    return least < most ? std::clamp(zoom, least, most) : 1;
}

bool GStage::zoom(const PointerEvent& event, float factor) {
    if (getParamFloat("min_scale", 1) >= getParamFloat("max_scale", 1) || is(State::Focus) || !takesInput() ||
        isCutOff(event.pos) || !area().contains(globalToLocal(event.pos)))
        return false;
    // Zoom is measured against the home scale, so the limits mean the same for a whole stage and
    // for a half. The sign is left out here and survives below, where only the ratio is applied.
    const float before = std::abs(sx() / m_home.scale.x);
    const float after = zoomWithinLimits(before * factor);
    setScale(sx() * after / before, sy() * after / before);
    // The point under the pointer stays there. On an axis that no longer scrolls the stage goes home.
    const GVec2f wanted = event.pos + (position() - event.pos) * (after / before);
    // With the stage at 300, the pointer at 100 and a zoom from 1 to 1.1, the wanted place is 100
    // + 200 * 1.1 = 320. The new scale must be set by now, since the limits depend on it.
    moveTo(withinLimits(wanted, m_home.position));
    // A drag in progress goes on from here.
    m_pressPoint = event.pos;
    m_origin = position();
    return true;
}

void GStage::setScaleX(float value) {
    GObject::setScaleX(value);
    // The linked stage gets the plain setter; its own would pass the value back here without end
    // when the two are twins.
    if (GStage* linked = linkedStage())
        linked->GObject::setScaleX(value);
}

void GStage::setScaleY(float value) {
    GObject::setScaleY(value);
    if (GStage* linked = linkedStage())
        linked->GObject::setScaleY(value);
}

void GStage::hold(const void* holder) {
    // A holder counts once however often it holds, so a single release with the same pointer ends
    // it on both stages.
    m_holders.insert(holder);
    if (GStage* linked = linkedStage())
        linked->m_holders.insert(holder);
}

void GStage::release(const void* holder) {
    m_holders.erase(holder);
    if (GStage* linked = linkedStage())
        linked->m_holders.erase(holder);
}

GStage* GStage::linkedStage() const {
    // A twin goes before the "link" parameter. A stage that names itself has no linked one, or
    // moveTo would move it twice.
    if (GStage* twin = m_twin)
        return twin;
    GStage* linked = getParamObject<GStage>("link");
    return linked != this ? linked : nullptr;
}

GRectf GStage::visibleArea() {
    const auto* screen = getRoot().as<GScreen>();
    GRectf area = screen ? screen->visibleArea : GRectf{0, 0, engine().windowSize.x, engine().windowSize.y};
    // Of a window 1000 wide the left picture has 0 to 500 and the right one 500 to 1000.
    if (m_side != Side::Whole)
        area.w /= 2;
    if (m_side == Side::Right)
        area.x += area.w;
    return area;
}

bool GStage::isCutOff(GVec2f point) {
    // At its home scale a half fits into its area, so only one that is zoomed in can reach into
    // the other picture.
    return m_side != Side::Whole && std::abs(sx()) > std::abs(m_home.scale.x) && !visibleArea().contains(point);
}

bool GStage::scrolls() {
    const GRectf view = visibleArea();
    // Halved, since the excess is shared by both edges: a stage of 1001 in a view of 1000 just
    // scrolls.
    return std::max(std::abs(w * sx()) - view.w, std::abs(h * sy()) - view.h) / 2 >= kTolerance;
}

GVec2f GStage::withinLimits(GVec2f wanted, GVec2f rest) {
    const GRectf view = visibleArea();
    // The position is taken as the centre of the scaled stage, on each axis by itself.
    return {covering(wanted.x, rest.x, std::abs(w * sx()), view.x, view.right()),
            covering(wanted.y, rest.y, std::abs(h * sy()), view.y, view.bottom())};
}

void GStage::moveTo(GVec2f place) {
    // The linked stage goes by the same way and not to the same place, so the two keep their
    // offset.
    const GVec2f way = place - position();
    move(way.x, way.y);
    if (GStage* linked = linkedStage())
        linked->move(way.x, way.y);
}

void GStage::scrollTo(GVec2f wanted) {
    // On an axis too small to scroll the stage stays where it is, whereas zoom and
    // keepWithinLimits send it home.
    moveTo(withinLimits(wanted, position()));
}

void GStage::keepWithinLimits() {
    const bool zooms = getParamFloat("min_scale", 1) < getParamFloat("max_scale", 1);
    // A whole stage that can be neither dragged nor zoomed stays where it was put, even if it
    // leaves part of the view uncovered.
    if (m_side == Side::Whole && dragMode() == 0 && !zooms)
        return;
    if (m_side != Side::Whole || zooms) {
        // The zoom is put right before the position, whose limits follow from the scaled size.
        const float before = std::abs(sx() / m_home.scale.x);
        if (const float after = zoomWithinLimits(before); after != before)
            setScale(sx() * after / before, sy() * after / before);
    }
    moveTo(withinLimits(position(), m_home.position));
}

void GStage::sayToAll(Broadcast message) {
    // A half gets a new home from the new window size and loses its scroll and zoom. The stage
    // settles before its objects hear of the change.
    if (message == Broadcast::Resize && m_side != Side::Whole)
        stand(m_side);
    else if (message == Broadcast::Resize)
        keepWithinLimits();
    GObject::sayToAll(message);
}

std::optional<GVec2f> GStage::focusPosition(const GObject& object) {
    // What lies in the other picture is brought to the same place there.
    GStage* shown = this;
    for (const GObject* above = &object; above; above = above->parent())
        shown = m_twin && above == m_twin ? m_twin.get() : shown;
    const GVec2f focus = shown->visibleArea().centre() + GVec2f{getParamFloat("focX"), getParamFloat("focY")};
    const GVec2f way = focus - screenToParent(object.localToScreen());
    if (way.length() < kTolerance)
        return std::nullopt;
    // Near an edge the limits win, and the object ends up short of the focus point.
    return withinLimits(position() + way, position());
}

GObject* GStage::clone(CloneIds* ids) {
    CloneIds pairs;
    auto* copy = static_cast<GStage*>(GObject::clone(&pairs));
    if (!copy)
        return nullptr;
    // Keeps all pairs for sourceOf, including those that are dropped from parts below.
    copy->m_sourceIds = pairs;
    // Of what takes no place in the picture, such as the options or a search, there is one for both, and of what
    // counts.
    CloneIds parts = pairs;
    std::erase_if(parts, [this](const CloneIds::value_type& each) {
        GObject* part = engine().objects.at(each.first);
        // What holds others may have neither a picture nor a size.
        const bool hasPlace =
            part && (part->clip.hasImage() || (part->w > 0 && part->h > 0) || !part->children().empty());
        // Machines are kept even without a picture or size. For the pairs dropped here, and for
        // the stage itself, commands in the copy go on naming the original.
        return !part || part == this || part->as<IValueDisplay>() || (!part->as<GMachine>() && !hasPlace);
    });
    retargetCommands(copy->params(), parts);
    if (ids)
        *ids = std::move(pairs);
    if (GObject* screen = parent()) {
        // The list is copied before the stage is added, and the later siblings are then added
        // again behind it: A, this, B becomes A, this, copy, B.
        const std::vector<GObject*> siblings = screen->children();
        screen->addChild(*copy);
        for (auto later = std::ranges::find(siblings, this) + 1; later != siblings.end(); ++later)
            screen->addChild(**later);
    }
    copy->init();
    // Both sides are taken before the twins know each other, and start comes last because it looks
    // for the linked stage.
    stand(Side::Left);
    copy->stand(Side::Right);
    m_twin = copy;
    copy->m_twin = this;
    copy->start();
    return copy;
}

void GStage::stand(Side side) {
    m_side = side;
    if (side == Side::Whole) {
        m_home = m_designed;
    } else {
        const GRectf view = visibleArea();
        float share = 0.5F;
        // A stage 1000 by 400 at scale 1, in a half of 400 by 600, gets the least of 0.5, 0.4 and
        // 1.5, so 0.4. It never exceeds half the designed scale, and a stage without a size is not
        // divided by.
        if (w > 0 && h > 0)
            share =
                std::min({share, view.w / std::abs(w * m_designed.scale.x), view.h / std::abs(h * m_designed.scale.y)});
        m_home = {view.centre(), m_designed.scale * share};
    }
    setPosition(m_home.position);
    // A mirrored scene stays mirrored.
    GObject::setScaleX(std::copysign(m_home.scale.x, sx()));
    GObject::setScaleY(std::copysign(m_home.scale.y, sy()));
}

void GStage::standAlone() {
    // Only this side is undone; the other stage keeps its twin and its half until it is told as
    // well.
    m_twin = nullptr;
    if (m_side != Side::Whole)
        stand(Side::Whole);
}

GObject* GStage::sourceOf(const GObject& copy) const {
    // The pairs lie with the cloned stage, so this finds something only when asked of the copy.
    const auto found = std::ranges::find(m_sourceIds, copy.id(), &CloneIds::value_type::second);
    return found != m_sourceIds.end() ? engine().objects.at(found->first) : nullptr;
}

} // namespace tessarine::viewer
