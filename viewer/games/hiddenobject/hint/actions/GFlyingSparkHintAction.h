#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"

namespace tessarine::viewer::hidden {

/// Sends a spark to a hidden object, with the light of the scene, and then points at the object.
class GFlyingSparkHintAction final : public GAction {
public:
    GFlyingSparkHintAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override;
    void end() override;
    bool holdsClock() const override { return true; }

private:
    enum class Phase { Flying, Arrived, Pointing };

    void fly(float dt);
    void point();

    Handle<GObject> m_tail;
    Handle<GObject> m_pointer;
    float m_speed;
    float m_pointingTime;
    /// Both in the tail's parent.
    GVec2f m_start;
    GVec2f m_destination;
    Handle<GObject> m_target;
    Phase m_phase = Phase::Flying;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
