#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/effects/Effect.h"

namespace tessarine::viewer {

/// Draws an object a second time, translucent and wandering around its own place.
class Blur final : public Effect {
public:
    Blur(GEffect& owner, GDataPtr definition);

    Kind getKind() const override { return Kind::Blur; }
    void state(EffectState next) override;
    void timer(float dt) override;
    void preDraw(IGRender& render) override;

private:
    enum class Mode { Still, Wandering, Returning };

    void wander(GVec2f from);
    void startSegment(Mode mode, GVec2f from, GVec2f to);

    Handle<GObject> m_target;
    /// Milliseconds until it returns; for ever unless above 0.
    float m_duration;
    int m_deviation;
    /// Pixels per second.
    float m_speed;
    float m_alphaFactor;

    Mode m_mode = Mode::Still;
    float m_stateTime = 0;
    // In the coordinates of the target's parent.
    GVec2f m_from;
    GVec2f m_to;
    GVec2f m_current;
    float m_travelTime = 0;
    float m_elapsed = 0;
};

} // namespace tessarine::viewer
