/*
 * Raises the candidates above the hint's own picture for a set time. `begin` hands them to `Lift`,
 * which remembers their depths, and `end` has it undo the change.
 */
#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/hint/actions/Lift.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

namespace tessarine::viewer::hidden {

/// Lifts all hidden objects above the hint's object, which covers the rest of the scene.
class BackgroundAction final : public GAction {
public:
    BackgroundAction(GHiddenHint& hint, const GData& element)
        : GAction(hint), m_time(element.getFloat("time", kUsualShowTimeMs)) {}

    Progress begin(const HintContext& context) override {
        m_display = context.display;
        if (!m_display || context.candidates.empty())
            return Progress::Failed;
        // With the picture at depth 5, the candidates go to 6.
        m_lift.raise({context.candidates.begin(), context.candidates.end()}, m_display->z + 1, m_display->getStage());
        m_watch.restart();
        return Progress::Running;
    }
    // When the picture is gone nothing covers the scene any more, so the hint ends without waiting
    // out its time.
    bool timer(float dt) override { return !m_display || m_watch.passes(m_time, dt); }
    void end() override { m_lift.lower(); }

private:
    float m_time;
    Handle<GObject> m_display;
    Lift m_lift;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
