#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// What time does to an economy while its screen is shown: effects run out, energy returns, the reputation drifts, and
/// windows that had to wait open.
class EconomyClock {
public:
    explicit EconomyClock(Economy& economy) : m_economy(economy) {}

    void advance(int elapsedMs);
    /// Tells the listeners of the effects that have ended, once.
    void announceEndedEffects();

private:
    /// Enough for the first tick to refresh the panel.
    static constexpr int kFirstPanelTime = 5000;

    void advanceEffects(int elapsedMs);
    void advancePanel(int elapsedMs);
    void openDelayedWindows();
    void driftRep(int elapsedMs);

    Economy& m_economy;
    int m_panelTime = kFirstPanelTime;
    int m_repTime = 0;
};

} // namespace tessarine::viewer::economy
