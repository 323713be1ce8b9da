#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GEmitter;

/// A source of matter for a simulation. Whoever uses it gives the angle and the velocity their meaning.
struct GEmitterPoint {
    GVec2f pos;
    float angle = 0;
    float velocity = 0;
    Handle<GEmitter> emitter;
};

/// Marks the points at which an effect feeds its simulation. It draws nothing.
class GEmitter : public GObject {
public:
    static constexpr ClassInfo kClass{"GEmitter", "emitter", TypeCode{63}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    /// Appends the points in the target's coordinates, or as they are without one. A hidden emitter has none.
    void collectPoints(std::vector<GEmitterPoint>& list, const GObject* target) const;

private:
    void readParams() override;

    std::vector<GEmitterPoint> m_points;
};

} // namespace tessarine::viewer
