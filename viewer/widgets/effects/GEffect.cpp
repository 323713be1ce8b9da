/*
 * Hosts a list of effects built from the widget's parameters and passes time, drawing, input and
 * messages on to them. reset() builds the list, and leaving empties it unless "memo" is set. A
 * state goes only to the one effect that the parameters address, while the other calls reach each
 * effect in list order. Drawing puts the children between the effects' preDraw() and postDraw().
 */
#include "viewer/widgets/effects/GEffect.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/effects/AmbientWithLight.h"
#include "viewer/widgets/effects/Blur.h"
#include "viewer/widgets/effects/RGBEffect.h"
#include "viewer/widgets/effects/smoke/Smoke.h"

#include <algorithm>

namespace tessarine::viewer {

StateNames GEffect::stateNames() const {
    using enum EffectState;
    static constexpr StateName kStates[] = {
        {Idle, "idle", "Stops the effect"},
        {Begin, "beg", "Starts a blur"},
        {End, "end", "Ends a blur"},
        {SmokeBegin, "smoke_beg"},
        {SmokeRun, "smoke_run", "Starts the smoke"},
        {SmokeStop, "smoke_stop", "Lets the smoke settle"},
        {SmokeClearRun, "smoke_clear_run", "Blows holes into the smoke"},
        {SmokeClearStop, "smoke_clear_stop", "Stops blowing holes"},
        {SmokeTouchRun, "smoke_touch_run", "Lets the pointer stir the smoke"},
        {SmokeTouchStop, "smoke_touch_stop", "Keeps the pointer out of the smoke"},
        {SmokeTouchClear, "smoke_touch_clear", "Lets the pointer wipe the smoke away"},
        {SmokePause, "smoke_pause", "Freezes the smoke"},
        {SmokeClear, "smoke_clear", "Clears all smoke"},
        {SmokeEnd, "smoke_end", "Hides the smoke"},
        {LightBegin, "awl_beg", "Switches the light on"},
        {LightRun, "awl_run"},
        {LightUpdate, "awl_upd", "Reads the light's parameters anew"},
        {LightEnd, "awl_end", "Switches the light off"},
    };
    // A new state belongs at the same place here as in EffectState, since enterState() casts the
    // code straight to that type.
    static_assert(inOrder(kStates));
    return kStates;
}

template <typename Kind>
void GEffect::addEffects(std::string_view group) {
    for (const GDataPtr& definition : params().findGroup(group))
        m_effects.push_back(std::make_shared<Kind>(*this, definition));
}

// A visit can reach back into this widget, as Blur::timer() does when it sets the owner's state.
// The index and the size read anew allow for a list that changes meanwhile, and the copied pointer
// keeps the visited effect alive until its call returns.
template <typename Visit>
void GEffect::forEachEffect(Visit visit) {
    for (std::size_t i = 0; i < m_effects.size(); ++i)
        visit(*std::shared_ptr(m_effects[i]));
}

// Idle is only recorded, not sent to the effects, which are replaced anyway. The order of the
// groups is also the order in which effects are drawn.
void GEffect::reset() {
    recordState(EffectState::Idle);
    m_effects.clear();
    addEffects<Smoke>("smoke");
    addEffects<Blur>("blur");
    addEffects<RGBEffect>("RGB");
    addEffects<AmbientWithLight>("awl");
}

void GEffect::getResources(ResourceLists& lists) {
    // Reads the parameters and not m_effects, so it does not depend on reset() having run.
    for (const GDataPtr& smoke : params().findGroup("smoke"))
        lists.addImage(*smoke, "smPart");
    GObject::getResources(lists);
}

// If several effects share a kind and a tag, the first in the list is found.
Effect* GEffect::findEffect(Effect::Kind kind, int tag) const {
    const auto found = std::ranges::find_if(
        m_effects, [&](const auto& effect) { return effect->getKind() == kind && effect->getTag() == tag; });
    return found != m_effects.end() ? found->get() : nullptr;
}

int GEffect::enterNamedState(std::string_view name, GObject* sender) {
    // "init" is let through although the table above does not have it.
    if (findStateName(name) || name == "init")
        return GObject::enterNamedState(name, sender);
    log("GEffect::state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

Effect* GEffect::addressed() const {
    // In the order of Effect::Kind, because the index becomes the kind: "blur" is 1, Kind::Blur.
    // An unknown name gives 4, which no effect has, so the result is null.
    static constexpr std::array<std::string_view, 4> kKindNames{"smoke", "blur", "rgb", "awl"};
    const std::string named = getParamStr("eftype");
    // One alone needs no address.
    if (named.empty())
        return m_effects.size() == 1 ? m_effects.front().get() : nullptr;
    const auto kind = std::ranges::find(kKindNames, named) - kKindNames.begin();
    return findEffect(static_cast<Effect::Kind>(kind), getParamInt("eftag"));
}

// The state is recorded even if no effect is addressed.
void GEffect::enterState(int code) {
    recordState(code);
    if (Effect* effect = addressed())
        effect->state(static_cast<EffectState>(code));
}

void GEffect::timer(float dt) {
    if (!visible)
        return;
    forEachChild([dt](GObject& child) { child.timer(dt); });
    forEachEffect([dt](Effect& effect) { effect.timer(dt); });
}

void GEffect::draw(IGRender& render) {
    // The exchange comes last so that the early exits leave the flag alone. It stops the recursion
    // that arises when a blur's target contains this widget.
    if (!visible || alpha() == 0 || std::exchange(m_drawing, true))
        return;
    const DrawScope scope(render, *this);
    const Tint tint = render.tint();
    forEachEffect([&](Effect& effect) { effect.preDraw(render); });
    GObject::draw(render);
    forEachEffect([&](Effect& effect) { effect.postDraw(render); });
    render.setTint(tint);
    m_drawing = false;
}

// Children are offered the event first, so one of them may already be the follower, and it is then
// left in place. A press that hits a draggable part makes this widget the follower otherwise.
bool GEffect::route(InputHandler handler, Effect::Touch phase, const PointerEvent& event) {
    if (!takesInput())
        return false;
    const PointerEvent local = toLocal(event);
    const bool takenByChild = pointerRoute().offerToChildren(handler, local);
    const bool hit = hitTest(local.pos);
    if (hit && pointerRoute().knowsPress())
        engine().press.hold(*this);
    const auto isDragged = [&](const auto& effect) { return effect->isDraggedFrom(local.pos); };
    if (Handle<GObject>& follower = engine().press.follower;
        phase == Effect::Touch::Press && hit && !follower && std::ranges::any_of(m_effects, isDragged))
        follower = this;
    // The end counts wherever the pointer is then.
    if ((hit && pointerRoute().knowsPress()) || phase == Effect::Touch::Release)
        forEachEffect([&](Effect& effect) { effect.touch(phase, local.pos); });
    // all_of holds for an empty list, hence the extra test: without effects a hit still counts as
    // taken. With effects, one that is not idle is enough to take it.
    const bool isIdle =
        !m_effects.empty() && std::ranges::all_of(m_effects, [](const auto& effect) { return effect->isIdle(); });
    return (takenByChild || (hit && !isIdle)) && keepsInput();
}

void GEffect::onPressLost() {
    // There is no pointer position to give here, so effects must not rely on the point of a
    // release.
    forEachEffect([](Effect& effect) { effect.touch(Effect::Touch::Release, {}); });
}

// Effects get each message whatever its sender and pick out the codes they know.
void GEffect::sayData(GObject*, Message message, std::span<const float> data) {
    forEachEffect([&](Effect& effect) { effect.say(message, data); });
}

void GEffect::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave && !getParamBool("memo"))
        m_effects.clear();
    GObject::sayToAll(message);
}

} // namespace tessarine::viewer
