/*
 * Shows the colour goals of a level and then passes on only what changes. setUp() finds the
 * objects through ids in the block, fills m_counters and moves the indicators of colours with a
 * goal onto the placeholders in turn. refresh() compares the counts it is given with those last
 * shown and posts an update for each difference. After clear() it has nothing to update until the
 * next setUp().
 */
#include "viewer/games/bubbles/second/GBS2Indicators.h"

#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/widgets/basic/displays/CounterValue.h"

namespace tessarine::viewer::bubbles {

void GBS2Indicators::setUp(const GData& block, const Goals& goals) {
    const auto named = [&](const std::string& key) { return m_scenery.game().getObject(block.getInt(key, kNoId)); };
    const auto jump = [this](Handle<GObject> counter, int value) {
        m_scenery.post([counter, value] { setObjectValue(counter, value); });
    };
    clear();
    int place = 1;
    for (const int color : {1, 2, 3, 4, 5, 6, 7, 8, kColorY}) {
        const std::string suffix = color == kColorY ? "Y" : std::to_string(color);
        GObject* indicator = named("tind" + suffix);
        if (!indicator)
            continue;
        // A colour without a goal is recorded too, so refresh() can reach its counters if its
        // counts change.
        m_counters[color] = {named("tcnt1" + suffix), 0, named("tcnt2" + suffix), goals.jokers[color]};
        if (goals.jokers[color] <= 0)
            continue;
        // With goals for colours 2 and 5 only, their indicators take tstb1 and tstb2.
        if (GObject* placeholder = named(formatText("tstb%d", place))) {
            indicator->setScreenPos(*placeholder, {});
            placeholder->visible = false;
            ++place;
        }
        jump(m_counters[color].object, 0);
        jump(m_counters[color].goal, goals.jokers[color]);
    }
}

void GBS2Indicators::refresh(const ColorCounts& removed, const ColorCounts& wanted) {
    for (auto& [color, counter] : m_counters) {
        // The posted work holds a copy of the entry, as clear() may drop the entry itself before
        // the work runs.
        if (std::exchange(counter.shownGoal, wanted[color]) != wanted[color])
            m_scenery.post([counter = counter] { setObjectValue(counter.goal, counter.shownGoal); });
        if (std::exchange(counter.shown, removed[color]) != removed[color])
            m_scenery.post([counter = counter] { setCounterValue(counter.object, counter.shown); });
    }
}

} // namespace tessarine::viewer::bubbles
