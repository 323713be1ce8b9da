#pragma once

#include "viewer/games/hiddenobject/anomalies/AmbientLight.h"
#include "viewer/games/hiddenobject/hint/GAction.h"

namespace tessarine::viewer::hidden {

/// Changes the circle of the ambient light that is in use, for a while.
class GLampHintAction final : public GAction {
public:
    GLampHintAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override { return m_watch.passes(m_time, dt); }
    void end() override;
    void leave() override { end(); }
    bool usesScene() const override { return false; }

private:
    /// The light's "lr", "lb" and "tr".
    using Values = std::array<float, 3>;

    void apply(const Values& values) const;

    Handle<GObject> m_effect;
    float m_time;
    Values m_lit;
    /// There while the lamp is lit.
    std::optional<Values> m_unlit;
    AmbientLight m_light;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
