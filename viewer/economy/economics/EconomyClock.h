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
    void openDelayedWindows(int elapsedMs);
    void driftRep(int elapsedMs);

    Economy& m_economy;
    int m_panelTime = kFirstPanelTime;
    int m_repTime = 0;
};

/// Goes back to the economy's screen and opens the result window there.
void showResultLater(Economy& economy, GameRef game);
/// Whether it is on that way from this game, which may report its end once more until its screen is gone.
[[nodiscard]] bool isLeavingGame(const Economy& economy, GameRef game);
/// Tells whether the screen has to change for that.
bool returnToMap(Economy& economy);

} // namespace tessarine::viewer::economy
