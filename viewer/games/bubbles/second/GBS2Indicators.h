#pragma once

#include "viewer/games/bubbles/rules/Goals.h"
#include "viewer/games/bubbles/scene/Scenery.h"

#include <map>

namespace tessarine::viewer::bubbles {

/// Lines the indicators of a level's colour goals up on their placeholders, and keeps their counters.
class GBS2Indicators {
public:
    explicit GBS2Indicators(Scenery& scenery) : m_scenery(scenery) {}

    /// From the block "tinds".
    void setUp(const GData& block, const Goals& goals);
    void refresh(const ColorCounts& removed, const ColorCounts& wanted);
    void clear() { m_counters.clear(); }

private:
    struct Counter {
        Handle<GObject> object;
        int shown = 0;
        Handle<GObject> goal;
        int shownGoal = 0;
    };

    Scenery& m_scenery;
    /// Of the progress and of what is wanted, by colour.
    std::map<int, Counter> m_counters;
};

} // namespace tessarine::viewer::bubbles
