#pragma once

#include "viewer/games/common/TempObjects.h"
#include "viewer/games/hiddenobject/hint/GAction.h"

namespace tessarine::viewer::hidden {

/// Jumps from one hidden object to the next, and leaves a bolt on each.
class GChainLightingHintAction final : public GAction {
public:
    GChainLightingHintAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override;
    void end() override;
    void leave() override { m_bolts.clear(); }
    bool holdsClock() const override { return true; }

private:
    void beginJump();
    void strike();

    Handle<GObject> m_tail;
    Handle<GObject> m_boltTemplate;
    float m_speed;
    float m_jumpTimeWithoutTail;
    float m_boltTime;
    GVec2f m_start;
    int m_fewest;
    int m_most;
    bool m_loops;

    std::vector<Handle<GObject>> m_targets;
    /// Behind the last when all are struck.
    std::size_t m_index = 0;
    /// The present jump, in the tail's parent.
    GVec2f m_from;
    GVec2f m_to;
    TempObjects m_bolts;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
