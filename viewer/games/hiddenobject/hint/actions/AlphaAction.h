#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

namespace tessarine::viewer::hidden {

/// Gives a hidden object another opacity for a while.
class AlphaAction final : public GAction {
public:
    AlphaAction(GHiddenHint& hint, const GData& element)
        : GAction(hint), m_time(element.getFloat("time", kUsualShowTimeMs)), m_alpha(element.getFloat("alpha")) {}

    Progress begin(const HintContext& context) override {
        m_target = context.target;
        if (!m_target)
            return Progress::Failed;
        m_target->setAlpha(m_alpha);
        m_watch.restart();
        return Progress::Running;
    }
    bool timer(float dt) override { return m_watch.passes(m_time, dt); }
    void end() override {
        // It may have been asked for while the object still faded in, or beside another such hint.
        if (m_target)
            m_target->setAlpha(m_target->designedAlpha());
    }

private:
    float m_time;
    float m_alpha;
    Handle<GObject> m_target;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
