#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"

namespace tessarine::viewer::hidden {

/// Shakes the scene and finds several objects for the player, one after the other.
class GBombHintAction final : public GAction {
public:
    GBombHintAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override;
    void end() override;
    void leave() override { m_count = m_wanted; }
    bool holdsClock() const override { return true; }

private:
    void shake(float dt);
    void blast();

    int m_wanted;
    /// Once there were fewer objects than this, it stays at their number for the rest of the game.
    int m_count;
    int m_reach;
    float m_shakeInterval;
    float m_timeBefore;
    float m_timeBetween;
    float m_timeAfter;

    std::vector<Handle<GHiddenObject>> m_targets;
    std::size_t m_blasts = 0;
    Handle<GObject> m_stage;
    GVec2f m_rest;
    float m_sinceShake = 0;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
