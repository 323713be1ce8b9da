/*
 * Works out what the player's actions and the passing of time do to the resources and effects.
 * Time first goes through `History::tick`, which turns clock and frame times into elapsed
 * milliseconds, and then through `passTime`, which spends them. Costs and rewards are reckoned
 * from the designer's tables, the anomalies and the reputation, without changing the model.
 */
#include "viewer/economy/economics/rules/EconomyModel.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {

std::int64_t History::tick(std::int64_t now, std::int64_t frameMs) {
    const std::int64_t second = now * kMillisecondsPerSecond;
    const std::int64_t next = second + kMillisecondsPerSecond;
    // The clock was set back, which tells nothing.
    if (lastTick >= next)
        lastTick = second + lastTick % kMillisecondsPerSecond;
    // The clock gives the second and the frames the place in it. From 5300, with the clock at 5
    // and a frame of 16, it moves to 5316 and gives 16. With the clock at 8 it jumps to 8000 and
    // gives 2700.
    const std::int64_t before = std::exchange(lastTick, std::clamp(lastTick + frameMs, second, next - 1));
    return lastTick - before;
}

// Resources, effects and history keep their state.
void EconomyModel::define(const GData& params) {
    tables = LevelTables(params);
    collections = Collections(params);
    locations = Locations(params);
    monsters = readGroup(params, "monster", [](const GData& element) { return Monster(element); });
}

bool EconomyModel::passTime(std::int64_t elapsedMs, const GData& params, bool isAway) {
    bool isNew = false;
    // In steps, since an effect counts for what passes before its end.
    for (std::int64_t step = 0; elapsedMs > 0; elapsedMs -= step) {
        // With 10000 ms to pass and an effect that ends after 4000, the first step is 4000. The
        // effects advance last, so that step is still credited under them.
        step = std::min(elapsedMs, effects.untilNextEnd());
        const int unitTime = isAway ? tables.energyUnitTime() : resources.getEnergyUnitTime();
        // The call must stand before `isNew`, or the short circuit would skip the regeneration
        // once something is new.
        isNew = resources.regenerate(step, unitTime) || isNew;
        if (const std::int64_t minutes = resources.countRepMinutes(step); minutes > 0) {
            resources.driftRep(params.getFloat(isAway ? "KOfflineRep" : "KOnlineRep"), minutes);
            isNew = true;
        }
        effects.advance(step);
    }
    return isNew;
}

bool EconomyModel::hasUseFor(const ItemInfo& item) const {
    if (item.isBox())
        return !item.contents.empty();
    const ItemEffect& effect = item.effect;
    // Free plays, a lasting effect or an object to act on make an item useful even at full energy.
    const bool onlyFillsUp = effect.energy == ItemEffect::kFillUp && effect.freePlays <= 0 && effect.durationMs <= 0 &&
                             effect.onBegin.objectId < 0;
    return !onlyFillsUp || !resources.isEnergyFull();
}

void EconomyModel::activate(const ItemInfoPtr& item) {
    const ItemEffect& effect = item->effect;
    if (effect.energy > 0)
        resources.addEnergy(effect.energy);
    else if (effect.energy == ItemEffect::kFillUp)
        resources.addEnergyCapped(kMostInt);
    resources.freePlays = plus(resources.freePlays, std::max(effect.freePlays, 0));
    if (effect.durationMs > 0)
        effects.start(item, effect.durationMs);
}

PlayCost EconomyModel::costOf(const Location& location) const {
    if (!location.level() || resources.isPlayFree())
        return {};
    const int base = location.level()->energy;
    const AnomalyKind* anomaly =
        effects.getAnomalyOverride() ? nullptr : locations.anomalyKind(location.progress.anomaly);
    // The discount is taken from the base alone. A base of 20, an extra of 10 and a discount of 3
    // cost 27.
    return {base, anomaly ? raisedToFives(scaled(anomaly->energyShare, base)) : 0, resources.getRepScaled(base)};
}

int EconomyModel::costOf(const MonsterLevel& level) const {
    return resources.isPlayFree() ? 0 : level.cost(resources.getMaxEnergy());
}

Reward EconomyModel::withExtras(Reward reward, int anomaly) const {
    const AnomalyKind kind = valueAt(locations.anomalyKinds(), anomaly, {});
    const auto addExtras = [this](int& amount, float share) {
        // Both extras are reckoned from the plain amount: 100 with an anomaly's 20 and a
        // reputation's 10 gives 130, as neither raises the other. The second currency gets none.
        amount = plus(plus(amount, raisedToFives(scaled(share, amount))), resources.getRepScaled(amount));
    };
    addExtras(reward.price.res1, kind.res1Share);
    addExtras(reward.exp, kind.expShare);
    return reward;
}

std::unordered_set<int> EconomyModel::findableItems() const {
    std::unordered_set<int> items = locations.findableItems();
    for (const Monster& monster : monsters) {
        for (const FindTable* table : monster.findTables()) {
            for (const FindTable::List* list : {&table->collection, &table->inventory}) {
                // Being on a list is not enough: the monster must still mention the item.
                std::ranges::copy_if(list->items, std::inserter(items, items.end()),
                                     [&](int id) { return !items.contains(id) && monster.mentions(id) > 0; });
            }
        }
    }
    return items;
}

} // namespace tessarine::viewer::economy
