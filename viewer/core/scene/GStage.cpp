#include "viewer/core/scene/GStage.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDragThreshold = 20;
constexpr float kWheelStep = 1.1F;
/// Closer than this, in pixels, a focus has nothing to do.
constexpr float kFocusTolerance = 0.5F;

/// Keeps an extent around `wanted` covering a range. One too small for that does not scroll.
float covering(float wanted, float current, float extent, float low, float high) {
    const float slack = (extent - (high - low)) / 2;
    const float middle = (low + high) / 2;
    return slack >= 0 ? std::min(std::max(wanted, middle - slack), middle + slack) : current;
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

bool GStage::init() {
    if (!GObject::init())
        return false;
    m_home = {position(), {sx(), sy()}};
    m_dragMode = getParamInt("drag");
    state(State::Run);
    return true;
}

void GStage::enterState(int code) {
    recordState(code);
    if (!is(State::Focus))
        return;
    // A drag in progress would take the stage back afterwards.
    if (engine().pointerOwner == this)
        engine().pointerOwner = nullptr;
    const GObject* object = getParamObject("focObj");
    const std::optional<GVec2f> goal = object ? focusPosition(*object) : std::nullopt;
    m_origin = position();
    m_goal = goal.value_or(m_origin);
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
    scrollTo(arrived ? m_goal : m_origin + (m_goal - m_origin) * (stateTime / recoveryTime()));
    if (arrived)
        state(State::Run);
}

void GStage::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    const GRectf rect = area();
    if (const IGColor fill = getParamColor("fill", 0); fill.a > 0)
        render.drawColorRect(rect.x, rect.y, w, h, fill);
    if (const IGColor frame = getParamColor("frame", 0); frame.a > 0) {
        render.setHighlight(frame);
        render.drawRectFrame(rect.x, rect.y, w, h);
    }
    GObject::draw(render);
}

bool GStage::mouseDn(const PointerEvent& event) {
    const bool taken = GObject::mouseDn(event);
    if (m_dragMode == 0 || !takesInput() || is(State::Focus) || !area().contains(globalToLocal(event.pos)))
        return taken;
    if (!engine().pointerOwner) {
        engine().pointerOwner = this;
        m_pressPoint = event.pos;
        m_origin = position();
    }
    return taken || keepsInput();
}

bool GStage::capturedMove(GVec2f screenPoint) {
    const GVec2f way = screenToParent(screenPoint) - m_pressPoint;
    if (is(State::Run) && m_dragMode != 0 && way.length() >= kDragThreshold) {
        engine().dragStarted = true;
        engine().setPressed(this);
        state(State::Drag);
    }
    if (!is(State::Drag))
        return false;
    scrollTo(m_origin + way);
    return true;
}

bool GStage::capturedRelease(GVec2f) {
    if (!is(State::Drag))
        return false;
    state(State::Run);
    return true;
}

bool GStage::mouseWheelUp(const PointerEvent& event) {
    return GObject::mouseWheelUp(event) || zoom(event, 1 / kWheelStep);
}

bool GStage::mouseWheelDn(const PointerEvent& event) {
    return GObject::mouseWheelDn(event) || zoom(event, kWheelStep);
}

bool GStage::zoom(const PointerEvent& event, float factor) {
    const float least = getParamFloat("min_scale", 1);
    const float most = getParamFloat("max_scale", 1);
    if (least >= most || is(State::Focus) || !takesInput() || !area().contains(globalToLocal(event.pos)))
        return false;
    const float before = sx() / m_home.scale.x;
    const float after = std::clamp(before * factor, least, most);
    setScale(m_home.scale.x * after, m_home.scale.y * after);
    // The point under the pointer stays there. On an axis that no longer scrolls the stage goes home.
    const GVec2f wanted = event.pos + (position() - event.pos) * (after / before);
    const GVec2f from = position();
    setPosition(m_home.position);
    const GVec2f to = withinLimits(wanted);
    if (GStage* linked = linkedStage())
        linked->setPosition(linked->position() + to - from);
    setPosition(to);
    // A drag in progress goes on from here.
    m_pressPoint = event.pos;
    m_origin = to;
    return true;
}

void GStage::setScaleX(float value) {
    GObject::setScaleX(value);
    if (GStage* linked = linkedStage())
        linked->GObject::setScaleX(value);
}

void GStage::setScaleY(float value) {
    GObject::setScaleY(value);
    if (GStage* linked = linkedStage())
        linked->GObject::setScaleY(value);
}

void GStage::setDragMode(int mode) {
    m_dragMode = mode;
    if (GStage* linked = linkedStage())
        linked->m_dragMode = mode;
}

GStage* GStage::linkedStage() const {
    GStage* linked = getParamObject<GStage>("link");
    return linked != this ? linked : nullptr;
}

GRectf GStage::visibleArea() {
    const auto* screen = getRoot().as<GScreen>();
    return screen ? screen->visibleArea : GRectf{0, 0, engine().windowSize.x, engine().windowSize.y};
}

GVec2f GStage::withinLimits(GVec2f wanted) {
    const GRectf view = visibleArea();
    return {covering(wanted.x, x, std::abs(w * sx()), view.x, view.right()),
            covering(wanted.y, y, std::abs(h * sy()), view.y, view.bottom())};
}

void GStage::scrollTo(GVec2f wanted) {
    const GVec2f way = withinLimits(wanted) - position();
    move(way.x, way.y);
    if (GStage* linked = linkedStage())
        linked->move(way.x, way.y);
}

std::optional<GVec2f> GStage::focusPosition(const GObject& object) {
    const GVec2f focus = visibleArea().centre() + GVec2f{getParamFloat("focX"), getParamFloat("focY")};
    const GVec2f way = focus - screenToParent(object.localToScreen());
    if (way.length() < kFocusTolerance)
        return std::nullopt;
    return withinLimits(position() + way);
}

GObject* GStage::clone(CloneIds* ids) {
    CloneIds pairs;
    auto* copy = static_cast<GStage*>(GObject::clone(&pairs));
    if (!copy)
        return nullptr;
    copy->m_sourceIds = pairs;
    if (ids)
        *ids = std::move(pairs);
    if (GObject* screen = parent()) {
        const std::vector<GObject*> siblings = screen->children();
        screen->addChild(*copy);
        for (auto later = std::ranges::find(siblings, this) + 1; later != siblings.end(); ++later)
            screen->addChild(**later);
    }
    copy->init();
    const GRectf view = visibleArea();
    const GVec2f quarter{view.w / 4, 0};
    for (GStage* half : {this, copy}) {
        half->setPosition(half == this ? view.centre() - quarter : view.centre() + quarter);
        half->GObject::setScaleX(m_home.scale.x / 2);
        half->GObject::setScaleY(m_home.scale.y / 2);
    }
    copy->start();
    return copy;
}

GObject* GStage::sourceOf(const GObject& copy) const {
    const auto found = std::ranges::find(m_sourceIds, copy.id(), &CloneIds::value_type::second);
    return found != m_sourceIds.end() ? engine().objects.at(found->first) : nullptr;
}

} // namespace tessarine::viewer
