#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"

namespace tessarine::viewer::hidden {

/// Stops the clock of the game for a while, which does not pass while the game itself is paused.
class GPauseTimerHintAction final : public GAction {
public:
    GPauseTimerHintAction(GHiddenHint& hint, const GData& element)
        : GAction(hint), m_time(element.getFloat("tm", kUsualLongTimeMs)) {}

    Progress begin(const HintContext&) override {
        m_watch.restart();
        return Progress::Running;
    }
    bool timer(float dt) override {
        return !(list() && list()->is(GHiddenList::State::Pause)) && m_watch.passes(m_time, dt);
    }
    bool usesScene() const override { return false; }
    bool holdsClock() const override { return true; }

private:
    float m_time;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
