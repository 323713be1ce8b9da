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

float withinRange(float value) {
    return value > 0 ? std::min(value, 1.0F) : 0;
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

bool GSlider::init() {
    if (!GObject::init())
        return false;
    m_vertical = getParamBool("vertical");
    m_reversed = getParamBool("reversed");
    m_value = withinRange(getParamFloat("value"));
    m_shift = getParamFloat("shift_value", kDefaultShift);
    m_margin = static_cast<float>(getParamInt("groove_margin"));
    m_target = getParamObject("target_object");
    readLook(m_handle, *this, "handle_res");
    readLook(m_groove, *this, "groove_res");
    readLook(m_grooveBegin, *this, "groove_begin_res");
    readLook(m_grooveEnd, *this, "groove_end_res");
    return true;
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
    if (value == 0 || old == 0)
        setStateObjects(value == 0 ? "min_reached_state" : "min_left_state");
    else if (value == 1 || old == 1)
        setStateObjects(value == 1 ? "max_reached_state" : "max_left_state");
    setParam("value", formatFixed(m_value, 2));
    setStateObjects("value_changed_state");
    setParamObjects("value_changed_param");
    if (m_target)
        m_target->say(this, m_vertical ? scroll::kSetY : scroll::kSetX,
                      truncateToInt(std::round(m_value * scroll::kEnd)));
}

float GSlider::valueAt(GVec2f point) const {
    const float share = travel() != 0 ? (along(point) - m_margin) / travel() : 0;
    return m_reversed ? 1 - share : share;
}

GVec2f GSlider::handlePosition() const {
    const float place = travel() * (m_reversed ? 1 - m_value : m_value) + m_margin;
    return m_vertical ? GVec2f{w / 2, place} : GVec2f{place, h / 2};
}

bool GSlider::mouseDn(const PointerEvent& event) {
    return routePointer(&GObject::mouseDn, event, canBeTouched(), Order::FirstToLast, [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        engine().pointerOwner = this;
        m_dragging = m_handle.hasImage() && m_handle.hitTest(point - handlePosition());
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
    if (visible && m_target)
        m_value = withinRange(static_cast<float>(m_target->say(this, m_vertical ? scroll::kGetY : scroll::kGetX, 0)) /
                              scroll::kEnd);
}

void GSlider::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    const float begin = along(frameSize(m_grooveBegin));
    const float end = along(frameSize(m_grooveEnd));
    const float middle = along({w, h}) - begin - end;
    drawGroovePart(render, m_grooveBegin, 0, begin);
    drawGroovePart(render, m_groove, begin, middle);
    drawGroovePart(render, m_grooveEnd, begin + middle, end);
    drawAt(render, m_handle, handlePosition());
    GObject::draw(render);
}

void GSlider::drawGroovePart(IGRender& render, const GClip& image, float start, float length) const {
    drawTiles(render, image, m_vertical ? GRectf{0, start, w, length} : GRectf{start, 0, length, h},
              {.anchor = frameSize(image) * 0.5F});
}

} // namespace tessarine::viewer
