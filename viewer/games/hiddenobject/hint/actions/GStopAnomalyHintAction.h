/*
 * Asks the list to stop its anomaly, all within `begin`, so the hint has no running time.
 */
#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"

namespace tessarine::viewer::hidden {

/// Ends the anomaly of the game.
class GStopAnomalyHintAction final : public GAction {
public:
    GStopAnomalyHintAction(GHiddenHint& hint, const GData&) : GAction(hint) {}

    Progress begin(const HintContext&) override {
        // Without a list, or when `stopAnomaly` gives false, the hint counts as failed.
        return list() && list()->stopAnomaly() ? Progress::Done : Progress::Failed;
    }
    bool timer(float) override { return true; }
    bool usesScene() const override { return false; }
};

} // namespace tessarine::viewer::hidden
