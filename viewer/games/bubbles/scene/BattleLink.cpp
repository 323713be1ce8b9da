/*
 * Sends a shooter's messages to its listener through functions posted to the scenery. Each looks
 * the listener up when it runs, and does nothing without one.
 */
#include "viewer/games/bubbles/scene/BattleLink.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer::bubbles {

void BattleLink::tell(Message message, int value) {
    m_scenery.post([this, message, value] {
        if (GObject* object = listener())
            object->say(&m_scenery.game(), message, value);
    });
}

void BattleLink::holdClock() {
    // Posted ahead of the message, so that the state is read before the listener can react to it.
    m_scenery.post([this] { m_clockRan = listener() && listener()->getState() != 0; });
    tell(battle::kHoldClock);
}

void BattleLink::endTurn() {
    tell(battle::kTurnEnded);
    m_scenery.post([this] {
        // m_clockRan is tested inside the posted function because holdClock() sets it in one as
        // well.
        if (GObject* object = m_clockRan ? listener() : nullptr)
            object->say(&m_scenery.game(), battle::kReleaseClock, 0);
    });
}

// Three bubbles of colour 2 and four of colour 5 make two messages and a result of 7.
int BattleLink::reportRemovals(const ColorCounts& removed, const char* logPrefix) {
    int total = 0;
    for (int color = 0; color <= kHighestColor; ++color) {
        if (removed[color] <= 0)
            continue;
        const int value = battle::removalValue(color, removed[color]);
        logMessage("\n%s::state::gsFieldRemoveDrop say color[%d], count[%d], temp[%.8x]", logPrefix, color,
                   removed[color], static_cast<unsigned>(value));
        tell(battle::kRemoval, value);
        total += removed[color];
    }
    return total;
}

} // namespace tessarine::viewer::bubbles
