#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"
#include "viewer/games/bubbles/scene/Scenery.h"
#include "viewer/games/common/GameWiring.h"

namespace tessarine::viewer::bubbles {

/// A shooter's side of the talk with the object "lst", which is usually a battle.
class BattleLink {
public:
    explicit BattleLink(Scenery& scenery) : m_scenery(scenery) {}

    /// Null without one.
    [[nodiscard]] GObject* listener() const { return m_scenery.game().getParamObject("lst"); }
    void tell(Message message, int value = 0);
    /// Stops the battle's clock for a shot.
    void holdClock();
    /// Also lets the clock run again, if it ran before the last shot.
    void endTurn();
    /// Whether a battle has told how it ended, after which the game rests.
    [[nodiscard]] bool isOver() const { return hasEnded(listener()); }
    /// One message for each colour. Gives the number of bubbles.
    int reportRemovals(const ColorCounts& removed, const char* logPrefix);

private:
    Scenery& m_scenery;
    bool m_clockRan = false;
};

} // namespace tessarine::viewer::bubbles
