#include "viewer/widgets/effects/GEffect.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/StateName.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/effects/AmbientWithLight.h"
#include "viewer/widgets/effects/Blur.h"
#include "viewer/widgets/effects/RGBEffect.h"
#include "viewer/widgets/effects/smoke/Smoke.h"

#include <algorithm>

namespace tessarine::viewer {

StateNames GEffect::stateNames() const {
    static constexpr std::string_view kNames[]{"idle",
                                               "beg",
                                               "end",
                                               "smoke_beg",
                                               "smoke_run",
                                               "smoke_stop",
                                               "smoke_clear_run",
                                               "smoke_clear_stop",
                                               "smoke_touch_run",
                                               "smoke_touch_stop",
                                               "smoke_touch_clear",
                                               "smoke_pause",
                                               "smoke_clear",
                                               "smoke_end",
                                               "awl_beg",
                                               "awl_run",
                                               "awl_upd",
                                               "awl_end"};
    return kNames;
}

template <typename Kind>
void GEffect::addEffects(std::string_view group) {
    for (const GDataPtr& definition : params().findGroup(group))
        m_effects.push_back(std::make_shared<Kind>(*this, definition));
}

template <typename Visit>
void GEffect::forEachEffect(Visit visit) {
    for (std::size_t i = 0; i < m_effects.size(); ++i)
        visit(*std::shared_ptr(m_effects[i]));
}

bool GEffect::init() {
    if (!GObject::init())
        return false;
    m_effects.clear();
    addEffects<Smoke>("smoke");
    addEffects<Blur>("blur");
    addEffects<RGBEffect>("RGB");
    addEffects<AmbientWithLight>("awl");
    return true;
}

void GEffect::getResources(ResourceLists& lists) {
    for (const GDataPtr& smoke : params().findGroup("smoke"))
        lists.addImage(*smoke, "smPart");
    GObject::getResources(lists);
}

Effect* GEffect::findEffect(Effect::Kind kind, int tag) const {
    const auto found = std::ranges::find_if(
        m_effects, [&](const auto& effect) { return effect->getKind() == kind && effect->getTag() == tag; });
    return found != m_effects.end() ? found->get() : nullptr;
}

int GEffect::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name))
        return GObject::enterNamedState(name, sender);
    log("GEffect::state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

void GEffect::enterState(int code) {
    static constexpr std::array<std::string_view, 4> kKindNames{"smoke", "blur", "rgb", "awl"};
    recordState(code);
    const auto kind = std::ranges::find(kKindNames, getParamStr("eftype")) - kKindNames.begin();
    if (Effect* effect = findEffect(static_cast<Effect::Kind>(kind), getParamInt("eftag")))
        effect->state(static_cast<EffectState>(code));
}

void GEffect::timer(float dt) {
    if (!visible)
        return;
    forEachChild([dt](GObject& child) { child.timer(dt); });
    forEachEffect([dt](Effect& effect) { effect.timer(dt); });
}

void GEffect::draw(IGRender& render) {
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

bool GEffect::route(InputHandler handler, Effect::Touch phase, const PointerEvent& event) {
    if (!canBeTouched())
        return false;
    const PointerEvent local = toLocal(event);
    const bool takenByChild = offerToChildren(handler, local, Order::FirstToLast);
    const bool hit = hitTest(local.pos);
    // An effect that is touched must hear of the end, wherever the pointer is then.
    if (hit || phase == Effect::Touch::Release)
        forEachEffect([&](Effect& effect) { effect.touch(phase, local.pos); });
    return (takenByChild || hit) && keepsInput();
}

void GEffect::sayData(GObject*, Message message, std::span<const float> data) {
    forEachEffect([&](Effect& effect) { effect.say(message, data); });
}

void GEffect::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave && !getParamBool("memo"))
        m_effects.clear();
    GObject::sayToAll(message);
}

} // namespace tessarine::viewer
