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

    void advancePanel(int elapsedMs);
    /// The player may wait in a window until he has the energy that it asks for.
    void followEnergy();
    void openDelayedWindows();

    Economy& m_economy;
    int m_panelTime = kFirstPanelTime;
};

} // namespace tessarine::viewer::economy
