/*
 * Turns presses, drags and step states into a value from 0 to 1 and ties it to the scroll place of
 * an optional target. A press beside the handle enters a step state, while a drag goes through
 * valueAt(); both end in setValue(), which fires the groups and tells the target. The other way
 * round, timer() reads the target's place while the slider is visible and takes it as the value.
 * Both ways share m_listPlace, which keeps the slider's own scrolling apart from scrolling done
 * elsewhere.
 */
#include "viewer/widgets/basic/displays/GSlider.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Look.h"
#include "viewer/widgets/basic/ScrollMessages.h"
#include "viewer/widgets/basic/Tiling.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultShift = 0.1F;
// As "groove_margin", this makes margin() use half the handle's length, so that the handle lies
// flush with the groove's ends at 0 and 1.
constexpr float kHalfTheHandle = -1;
/// Steps such as 0.1 don't add up to a whole exactly.
constexpr float kRoundingError = 0.00001F;

// Limits to 0 to 1 and snaps to an end what lies within the rounding error of it: 0.999995 becomes
// 1. tellEnds() compares with 0 and 1 exactly and relies on this.
float withinRange(float value) {
    if (value > 1 - kRoundingError)
        return 1;
    return value > kRoundingError ? value : 0;
}

} // namespace

StateNames GSlider::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Increase, "increase", "Moves on by a step"},
        {State::Decrease, "decrease", "Moves back by a step"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GSlider::readParams() {
    m_vertical = getParamBool("vertical");
    m_reversed = getParamBool("reversed");
    m_value = withinRange(getParamFloat("value"));
    m_shift = getParamFloat("shift_value", kDefaultShift);
    m_margin = static_cast<float>(getParamInt("groove_margin"));
    m_plain = getParamBool("plain");
    m_target = getParamObject("target_object");
    readLook(m_handle, *this, "handle_res");
    readLook(m_groove, *this, "groove_res");
    readLook(m_grooveBegin, *this, "groove_begin_res");
    readLook(m_grooveEnd, *this, "groove_end_res");
}

void GSlider::start() {
    GObject::start();
    // With this as the starting place, the first timer() fires end groups only if the list has
    // moved since.
    m_listPlace = listPlace();
}

float GSlider::listPlace() const {
    const int place = m_target ? m_target->say(nullptr, m_vertical ? scroll::kGetY : scroll::kGetX, 0) : 0;
    return withinRange(static_cast<float>(place) / scroll::kEnd);
}

void GSlider::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"handle_res", "groove_res", "groove_begin_res", "groove_end_res"});
}

void GSlider::enterState(int code) {
    if (static_cast<State>(code) == State::Increase)
        setValue(m_value + m_shift);
    else if (static_cast<State>(code) == State::Decrease)
        setValue(m_value - m_shift);
}

void GSlider::setValue(float value) {
    value = withinRange(value);
    const float old = std::exchange(m_value, value);
    if (value == old)
        return;
    tellEnds(old, value);
    // The parameter has two decimals, while m_value keeps its full precision for the next step.
    setParam("value", formatFixed(m_value, 2));
    setStateObjects("value_changed_state,value_changed_param");
    if (m_target)
        m_target->say(this, m_vertical ? scroll::kSetY : scroll::kSetX,
                      truncateToInt(std::round(m_value * scroll::kEnd)));
    // Read back after the target was told, or timer() would take this change for a scroll from
    // elsewhere and tell the ends again.
    m_listPlace = listPlace();
}

// One jump can do both: from 0 to 1 it fires "min_left_state" and then "max_reached_state".
void GSlider::tellEnds(float from, float to) {
    if (from == 0 || from == 1)
        setStateObjects(from == 0 ? "min_left_state" : "max_left_state");
    if (to == 0 || to == 1)
        setStateObjects(to == 0 ? "min_reached_state" : "max_reached_state");
}

float GSlider::margin() const {
    return m_margin == kHalfTheHandle ? along(handleSize()) / 2 : m_margin;
}

// With a width of 200 and a margin of 10 the travel is 180, so a point at 100 gives (100 - 10) /
// 180 = 0.5. Points beyond the margins give less than 0 or more than 1, which setValue() limits.
// Without travel the share is 0, to avoid a division by zero.
float GSlider::valueAt(GVec2f point) const {
    const float share = travel() != 0 ? (along(point) - margin()) / travel() : 0;
    return m_reversed ? 1 - share : share;
}

// The inverse of valueAt(): it gives the handle's centre, so both must treat margin and reversal
// alike.
GVec2f GSlider::handlePosition() const {
    const float place = travel() * (m_reversed ? 1 - m_value : m_value) + margin();
    return m_vertical ? GVec2f{w / 2, place} : GVec2f{place, h / 2};
}

GVec2f GSlider::handleSize() const {
    if (m_handle.hasImage())
        return frameSize(m_handle);
    // An empty size can't be hit, as isOnHandle() compares strictly.
    if (!m_plain)
        return {};
    return m_vertical ? GVec2f{w, w / 2} : GVec2f{h / 2, h};
}

bool GSlider::isOnHandle(GVec2f point) const {
    const GVec2f fromPivot = point - handlePosition();
    if (m_handle.hasImage())
        return m_handle.hitTest(fromPivot);
    const GVec2f size = handleSize();
    return std::abs(fromPivot.x) < size.x / 2 && std::abs(fromPivot.y) < size.y / 2;
}

bool GSlider::hitTest(GVec2f point) {
    return isOnHandle(point) ? recordHit(true, HitKind::Image) : GObject::hitTest(point);
}

bool GSlider::mouseDn(const PointerEvent& event) {
    return routePointer(&GObject::mouseDn, event, takesInput(), [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        engine().press.follower = this;
        m_dragging = isOnHandle(point);
        // A press on the groove moves one step towards the pointer, not all the way to it.
        if (const float pressed = valueAt(point); !m_dragging && pressed != m_value)
            state(pressed > m_value ? State::Increase : State::Decrease);
        return keepsInput();
    });
}

bool GSlider::capturedMove(GVec2f screenPoint) {
    if (m_dragging)
        setValue(valueAt(screenToLocal(screenPoint)));
    return m_dragging && keepsInput();
}

bool GSlider::capturedRelease(GVec2f) {
    m_dragging = false;
    if (m_target)
        m_target->say(this, scroll::kReleased, 0);
    return keepsInput();
}

void GSlider::timer(float dt) {
    GObject::timer(dt);
    if (!visible || !m_target)
        return;
    m_value = listPlace();
    const float former = std::exchange(m_listPlace, m_value);
    // Nothing is sent back to the target here, so the two can't drive each other in a loop.
    if (m_value == former)
        return;
    // The player may scroll the list itself.
    setParam("value", formatFixed(m_value, 2));
    tellEnds(former, m_value);
}

void GSlider::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    if (m_plain)
        drawPlainLook(render);
    const float begin = along(frameSize(m_grooveBegin));
    const float end = along(frameSize(m_grooveEnd));
    const float middle = along({w, h}) - begin - end;
    drawGroovePart(render, m_grooveBegin, 0, begin);
    drawGroovePart(render, m_groove, begin, middle);
    drawGroovePart(render, m_grooveEnd, begin + middle, end);
    drawAt(render, m_handle, handlePosition());
    GObject::draw(render);
}

void GSlider::drawPlainLook(IGRender& render) const {
    constexpr float kGrooveShare = 0.25F;
    if (!m_groove.hasImage() && !clip.hasImage()) {
        // A quarter of the thickness, centred: a height of 40 gives a bar 10 high that starts at
        // 15.
        const GVec2f groove = m_vertical ? GVec2f{w * kGrooveShare, h} : GVec2f{w, h * kGrooveShare};
        drawPlainBar(render, (w - groove.x) / 2, (h - groove.y) / 2, groove.x, groove.y, kActiveFill);
    }
    if (m_handle.hasImage())
        return;
    const GVec2f corner = handlePosition() - handleSize() * 0.5F;
    drawPlainBar(render, corner.x, corner.y, handleSize().x, handleSize().y, kWhite);
}

void GSlider::drawGroovePart(IGRender& render, const GClip& image, float start, float length) const {
    drawTiles(render, image, m_vertical ? GRectf{0, start, w, length} : GRectf{start, 0, length, h},
              {.anchor = frameSize(image) * 0.5F});
}

} // namespace tessarine::viewer
