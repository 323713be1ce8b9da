/*
 * Passes a battle's values on to the display objects that its parameters name. Each call looks its
 * objects up anew through find(), which joins a panel's key and a suffix: none for the bar, "c1"
 * for the value and "c2" for the maximum. Time and turns share the enemy's panel.
 */
#include "viewer/games/match3/battle/BattleDisplays.h"

#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::match3 {

GObject* BattleDisplays::find(Panel panel, const char* suffix) const {
    // In the order of Panel, whose value is the index: Enemy with "c1" gives "objehpc1".
    constexpr const char* kKeys[] = {"objpshields", "objphp", "objeshields", "objehp"};
    return m_battle.getParamObject(std::string(kKeys[static_cast<int>(panel)]) + suffix);
}

void BattleDisplays::show(Panel panel, Gauge gauge) const {
    setObjectValue(find(panel), gauge.value, gauge.most);
    setObjectValue(find(panel, "c1"), gauge.value, gauge.most);
}

void BattleDisplays::showMost(Panel panel, int most) const {
    setTimeValue(find(panel, "c2"), most, most);
}

void BattleDisplays::showTime(Gauge milliseconds) const {
    setTimeValue(find(Panel::Enemy), milliseconds.value, milliseconds.most);
    GObject* display = find(Panel::Enemy, "c1");
    if (auto* timer = display ? display->ensureInit().as<GTimer>() : nullptr) {
        // Counting stops first, so the timer shows just the times given here. The low states are
        // checked once the new time is set.
        timer->stopCounting();
        timer->setTime(milliseconds.value);
        timer->checkLowStates();
    }
}

void BattleDisplays::showTurn(Gauge turns) const {
    show(Panel::Enemy, turns);
    if (GObject* display = find(Panel::Enemy, "c1"); display && display->getType() == TypeCode::Machine)
        display->state("inc", &m_battle);
}

void BattleDisplays::showScore(int score) const {
    setScoreValue(m_battle.getParamObject("objscore"), score);
}

} // namespace tessarine::viewer::match3
