#pragma once

#include "viewer/widgets/effects/GEffect.h"

namespace tessarine::viewer::hidden {

/// One "awl" element of an effect, known by its tag.
class AmbientLight {
public:
    AmbientLight() = default;
    AmbientLight(GEffect* effect, int tag) : m_effect(effect), m_tag(tag) {}

    [[nodiscard]] int tag() const { return m_tag; }
    /// Null when there is no such effect, or it has no such light.
    [[nodiscard]] GData* element() const {
        for (const GDataPtr& each : m_effect ? m_effect->params().findGroup("awl") : GDataGroup()) {
            if (each->getInt("tag") == m_tag)
                return each.get();
        }
        return nullptr;
    }
    [[nodiscard]] bool isLit() const {
        const Effect* light = m_effect ? m_effect->findEffect(Effect::Kind::AmbientWithLight, m_tag) : nullptr;
        return light && light->getState() == EffectState::LightRun;
    }
    /// Whether the effect is kept between visits, and with it the light.
    [[nodiscard]] bool isKept() const { return m_effect && m_effect->isFrozen(); }
    /// Addresses a state of the effect to this light.
    void enter(std::string_view state, GObject* sender = nullptr) const {
        if (GEffect* effect = m_effect) {
            effect->setParam("eftype", "awl");
            effect->setParamInt("eftag", m_tag);
            effect->state(state, sender);
        }
    }

private:
    Handle<GEffect> m_effect;
    int m_tag = 0;
};

} // namespace tessarine::viewer::hidden
