#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/hint/actions/Lift.h"

namespace tessarine::viewer::hidden {

/// A glass that the player moves over the scene. Hidden objects under it are drawn between it and its lens, which is
/// its first child.
class MagnifierAction final : public GAction {
public:
    MagnifierAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override;
    void end() override;
    void setTargets(const std::vector<GHiddenObject*>& objects) override;
    bool endsOnRequest() const override { return true; }

private:
    void liftWhatIsUnder();

    GVec2f m_start;
    /// Below 0 there is no end in time.
    float m_time;
    bool m_showsAll;
    std::vector<Handle<GObject>> m_targets;
    Handle<GObject> m_glass;
    Handle<GObject> m_lens;
    Handle<GObject> m_glassHome;
    float m_lensDepth = 0;
    Lift m_lift;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
