/*
 * Turns the name of a bonus state into the ids of its item and its button, by putting a prefix in
 * place of the leading word, and has the battle's store take or use that item.
 */
#include "viewer/games/match3/battle/BattleItems.h"

#include "viewer/core/services/IItems.h"

namespace tessarine::viewer::match3 {
namespace {

constexpr std::string_view kBonus = "bonus";

} // namespace

int BattleItems::idOf(std::string_view prefix, std::string_view bonusState) const {
    return m_battle.getParamInt(std::string(prefix).append(bonusState.substr(kBonus.size())), kNoId);
}

void BattleItems::take(std::string_view bonusState) const {
    if (auto* store = m_battle.getParamObject<IItems>("items"))
        store->takeItem(idOf("it", bonusState));
}

void BattleItems::use(std::string_view bonusState) const {
    if (auto* store = m_battle.getParamObject<IItems>("items"))
        store->useItemById(idOf("it", bonusState));
}

void BattleItems::refreshButtons() const {
    auto* store = m_battle.getParamObject<IItems>("items");
    for (const std::string_view state : store ? m_battle.stateNames() : StateNames()) {
        // States such as "pause" have to be sorted out before `idOf`, which would cut that one to
        // nothing and look up plain "b".
        if (GObject* button = state.starts_with(kBonus) ? m_battle.getObject(idOf("b", state)) : nullptr)
            button->state(store->hasItem(idOf("it", state)) ? "up" : "disable", &m_battle);
    }
}

} // namespace tessarine::viewer::match3
