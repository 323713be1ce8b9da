/*
 * Runs a two-valued switch whose state code is also the index of the look to show: 0 to 2 for off
 * and 3 to 5 for on, in the order plain, pressed, hovered. Presses, releases and moves go through
 * handle, which tests the hit and passes the result to pressed, released or moved. These change
 * the state, and enterState then picks the clip and plays the sound. The value in m_on is kept
 * apart from the look, and a click that changes it ends in toggle, which fires the object groups
 * and tells the parent.
 */
#include "viewer/widgets/basic/GCheckBox.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/scene/Targets.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer {
namespace {

// In the order of GCheckBox::State, because the state code indexes the looks read with these keys.
constexpr std::string_view kLookKeys[] = {"res1", "rdn1", "rov1", "res2", "rdn2", "rov2"};
// Indexed by the state code modulo three, so on and off share their sounds: OnOver is 5, and 5 % 3
// = 2 gives "sov".
constexpr std::string_view kSoundKeys[] = {"sup", "sdn", "sov"};
constexpr std::size_t kLooksPerValue = std::size(kSoundKeys);
constexpr float kLabelGap = 5;

} // namespace

StateNames GCheckBox::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Off, "off", "Unticks it"},
        {State::OffDown, "offdn"},
        {State::OffOver, "offov"},
        {State::On, "on", "Ticks it"},
        {State::OnDown, "ondn"},
        {State::OnOver, "onov"},
        {State::End, "end", "Takes no more clicks"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GCheckBox::readParams() {
    // A pressed look without an image takes the plain one's, and a hovered look the pressed one's.
    // The order must ascend, since look i - 1 has to be bound before it is read.
    for (std::size_t i = 0; i < kLookCount; ++i)
        readLook(m_looks[i], *this, kLookKeys[i], i % kLooksPerValue == 0 ? kNoId : m_looks[i - 1].res());
    text = getParamStr("txt", text);
    const std::size_t plain = m_on ? kLooksPerValue : 0;
    // End is code 6, one past the last look, so the plain look of the present value stands in for
    // it.
    clip = m_looks[is(State::End) ? plain : getState<std::size_t>()];
}

void GCheckBox::reset() {
    recordState(State::Off);
    m_on = false;
    clip = m_looks.front();
    if (params().has("state"))
        state(getParamStr("state"));
    // Comes after the "state" parameter, so the conditions have the last word.
    if (params().findChild("onIf"))
        state(checkConditions(*this, "onIf") ? State::On : State::Off);
}

void GCheckBox::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    for (const std::string_view key : kLookKeys)
        lists.addImage(params(), key);
}

void GCheckBox::enterState(int code) {
    recordState(code);
    const auto look = static_cast<std::size_t>(code);
    // End keeps the clip and the value that it finds.
    if (look >= kLookCount)
        return;
    clip = m_looks[look];
    engine().playSound(getParamInt(kSoundKeys[look % kLooksPerValue], kNoId));
    if (look % kLooksPerValue == 0)
        m_on = looksOn();
}

void GCheckBox::toggle() {
    // Flipped before the groups fire and the parent is told, so that both find the new value in
    // isOn().
    m_on = !m_on;
    beginning().becomeHis();
    setStateObjects(m_on ? "chgOn,chfOn,chrOn,chtOn,nstOn" : "chgOff,chfOff,chrOff,chtOff,nstOff");
    if (m_on && parent())
        parent()->say(this, Message::CheckBoxOn, 1);
}

bool GCheckBox::isHit(GVec2f point) {
    const auto usual = static_cast<std::size_t>(looksOn() ? State::On : State::Off);
    const auto over = static_cast<std::size_t>(looksOn() ? State::OnOver : State::OffOver);
    // Smaller while it is pressed, it would miss the release of a click on its rim.
    const auto covers = [&](std::size_t look) { return recordHit(m_looks[look].hitTest(point), HitKind::Image); };
    return hitTest(point) || (clip.hasImage() && (covers(usual) || (getState<std::size_t>() != usual && covers(over))));
}

// The reaction also runs on a miss, with false, which is how moved learns that the pointer has
// left. The hit is tested first because the reaction may swap the clip.
bool GCheckBox::handle(InputHandler handler, const PointerEvent& event, void (GCheckBox::*react)(bool)) {
    if (!takesInput())
        return false;
    const PointerEvent local = toLocal(event);
    const bool hit = isHit(local.pos);
    // Also where its label lies.
    if (getState<State>() < State::End)
        (this->*react)(hit && !pointerRoute().isPressForeign(local.pos));
    return pointerRoute().offerToChildren(handler, local) || (hit && keepsInput());
}

bool GCheckBox::mouseDn(const PointerEvent& event) {
    return handle(&GObject::mouseDn, event, &GCheckBox::pressed);
}

bool GCheckBox::mouseUp(const PointerEvent& event) {
    return handle(&GObject::mouseUp, event, &GCheckBox::released);
}

bool GCheckBox::mouseMv(const PointerEvent& event) {
    return handle(&GObject::mouseMv, event, &GCheckBox::moved);
}

bool GCheckBox::mouseOver(const PointerEvent& event) {
    const bool listens = takesInput();
    return routePointer(&GObject::mouseOver, event, listens, [&](GVec2f point) {
        if (!isHit(point))
            return false;
        if (getState<State>() < State::End)
            moved(true);
        engine().setHovered(this);
        applyCursor();
        return keepsInput();
    });
}

void GCheckBox::pressed(bool hit) {
    const State down = looksOn() ? State::OnDown : State::OffDown;
    if (hit && getState<State>() != down)
        state(down);
}

void GCheckBox::released(bool hit) {
    if (!hit)
        return;
    // Saved because state(On) or state(Off) below overwrites m_on.
    const bool wasOn = m_on;
    const bool turnOn = !looksOn();
    state(turnOn ? State::OnOver : State::OffOver);
    state(turnOn ? State::On : State::Off);
    // The old value is put back so that toggle can flip it. From Off, state(On) has set m_on to
    // true; it returns to false, and toggle makes it true again and fires the "On" groups.
    if (wasOn != turnOn) {
        m_on = wasOn;
        toggle();
    }
    // The pointer is still there, and has been heard already.
    if (const State plain = m_on ? State::On : State::Off; engine().hovered() == this && is(plain)) {
        // Recorded directly, because state() would play the hover sound again.
        const State over = m_on ? State::OnOver : State::OffOver;
        recordState(over);
        clip = m_looks[static_cast<std::size_t>(over)];
    }
}

void GCheckBox::moved(bool hit) {
    const State plain = looksOn() ? State::On : State::Off;
    // Hovering starts from the plain look alone, so a pressed box stays pressed while the pointer
    // moves over it.
    if (hit && getState<State>() == plain)
        state(looksOn() ? State::OnOver : State::OffOver);
    else if (!hit && getState<State>() != plain)
        state(plain);
}

void GCheckBox::leave() {
    // End counts as On in looksOn(), so without this check moved(false) would take a finished box
    // back to On.
    if (getState<State>() < State::End)
        moved(false);
}

void GCheckBox::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    if (clip.hasImage())
        clip.draw(render);
    else if (render.alpha() > 0)
        drawDefaultLook(render);
    if (!text.empty()) {
        engine().fonts.select(0, kLabelFontSize);
        const float size = engine().fonts.getSize();
        render.setColor(getParamColor("fc", kBlack.argb()));
        render.drawText(text, w - clip.getDx() + kLabelGap, (h + size) / 2 - clip.getDy());
    }
    GObject::draw(render);
}

void GCheckBox::drawDefaultLook(IGRender& render) const {
    const auto shown = getState<State>();
    render.setHighlight(kBlack);
    render.setRGB(shown == State::Off || shown == State::On ? kWhite : kActiveFill);
    render.drawStateRect(0, 0, w, h);
    render.drawRectFrame(0, 0, w, h);
    // The cross follows the value, not the look under the pointer.
    if (m_on) {
        render.drawLine3D(0, 0, 0, w, h, 0);
        render.drawLine3D(w, 0, 0, 0, h, 0);
    }
}

} // namespace tessarine::viewer
