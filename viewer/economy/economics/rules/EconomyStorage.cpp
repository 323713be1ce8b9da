/*
 * Writes an economy with its player's progress into the saved data and reads it back. Resources
 * and map rows stand in the economy's own element, while held items and the list of effects stand
 * in the player's, under keys that begin with that element's tag. Map rows are saved by place with
 * their names beside them. `followUpdate` therefore has to run after the model is defined, but
 * before `load` reads the rows or a save overwrites the names. What this version of the game does
 * not know is carried along.
 */
#include "viewer/economy/economics/rules/EconomyStorage.h"

#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

/// Saved games from before plays were counted: enough for anomalies to appear.
constexpr int kPlaysOfVeteran = 4;
/// Holds the locations and monsters, by name, that only other versions of the game have, such as the full one.
constexpr std::string_view kAbsentRows = "absent";

void putCurrency(GData& values, const std::string& key, const Currency& currency) {
    put(values, key, currency.balance);
    put(values, key + "sp", currency.spent);
    put(values, key + "ea", currency.earned);
}

// With a start of 50, a player without any record gets a balance of 50 that also counts as earned.
// One who has spent everything has earnings on record and stays at 0.
Currency readCurrency(const GData& values, const std::string& key, int start) {
    // Who has never had any begins as a new player does: an update of the game may have brought it.
    if (values.getInt(key) == 0 && values.getInt(key + "ea") == 0)
        return {start, 0, start};
    return {std::max(values.getInt(key, start), 0), values.getInt(key + "sp"), values.getInt(key + "ea", start)};
}

/// The names of a list's rows are saved beside their progress, which stands by place.
std::string namesKey(std::string_view stem) {
    return std::string(stem) + "ids";
}

template <typename List, typename Name>
std::vector<int> namesOf(const List& rows, Name name) {
    std::vector<int> names;
    std::ranges::transform(rows, std::back_inserter(names), name);
    return names;
}

/// An update of the game may have left fewer skill levels than the player has reached. He plays the last one then, and
/// the saved number stays for an update that brings them back.
int playableSkill(int reached, int levels) {
    // Skills count from 0: who has reached 5 where three levels are left plays 2.
    return levels > 0 ? std::min(reached, levels - 1) : reached;
}

void putSkill(GData& element, std::string_view key, int skill, int reached, int levels) {
    // A skill that still equals the playable one has not been changed, so the reached number is
    // written back. With 5 reached and three levels, 2 is saved as 5, but a skill that has since
    // become 1 is saved as 1.
    put(element, key, skill == playableSkill(reached, levels) ? reached : skill);
}

void putProgress(GData& element, const Location& location) {
    const LocationProgress& progress = location.progress;
    putSkill(element, "sl", progress.skill, progress.reachedSkill, countOf(location.levels));
    put(element, "si", progress.nextSpecial);
    put(element, "sc", progress.points);
    put(element, "un", progress.unlocked);
    put(element, "an", progress.anomaly);
    put(element, "as", progress.beatenAnomaly);
    put(element, "mo", static_cast<int>(progress.mode));
    put(element, "bl", progress.blitz);
    put(element, "pc", progress.plays);
}

LocationProgress readLocationProgress(const GData& element, int levels) {
    return {.skill = playableSkill(element.getInt("sl"), levels),
            .reachedSkill = element.getInt("sl"),
            .nextSpecial = element.getInt("si", -1),
            .points = element.getInt("sc"),
            .unlocked = element.getInt("un") > 0,
            .anomaly = element.getInt("an", kNoAnomaly),
            .beatenAnomaly = element.getInt("as", kNoAnomaly),
            .mode = static_cast<SearchMode>(element.getInt("mo", static_cast<int>(SearchMode::Words))),
            .blitz = element.getBool("bl"),
            .plays = element.getInt("pc", element.getInt("sl") < 1 ? 0 : kPlaysOfVeteran)};
}

} // namespace

EconomyStorage::EconomyStorage(GData& player, int economyId)
    : m_player(player), m_values(player.addChild(numbered("ecomics", economyId), true)) {}

void EconomyStorage::save(const EconomyModel& model) const {
    saveResources(model);
    saveMap(model);
    saveCollections(model.collections);
    saveEffects(model.effects);
}

void EconomyStorage::saveResources(const EconomyModel& model) const {
    const Resources& resources = model.resources;
    put(m_values, "level", resources.level);
    put(m_values, "exp", resources.exp);
    put(m_values, "energy", resources.energy);
    putCurrency(m_values, "res1", resources.res1);
    // This and the total score below are derived from other values, and `loadResources` does not
    // read them.
    put(m_values, "res1log", logScale(resources.res1.balance));
    putCurrency(m_values, "res2", resources.res2);
    m_values.setValueFloat("rep", resources.rep);
    put(m_values, "lplayed", model.history.locationPlays);
    put(m_values, "lastfl", model.history.lastGame);
    put(m_values, "plfl", model.history.playTimeMark);
    put(m_values, "fights", model.history.fights);
    put(m_values, "frlocs", resources.freePlays);
    put(m_values, "total_score", resources.totalExp());
    // The time is split, so that 1234567 becomes 1234 seconds and 567 milliseconds. Loading needs
    // both parts to lose nothing.
    put(m_values, "timer", model.history.lastTick / kMillisecondsPerSecond);
    put(m_values, "timerms", model.history.lastTick % kMillisecondsPerSecond);
    put(m_values, "timerval", resources.energyTime);
    put(m_values, "timerrep", resources.repTime);
    // Loading needs the maximum of this moment to limit what returns while the player is away.
    put(m_values, "timermax", resources.getMaxEnergy());
}

void EconomyStorage::saveNames(const EconomyModel& model) const {
    const auto putNames = [this](std::string_view stem, const std::vector<int>& names) {
        putOrRemove(m_values, namesKey(stem), joinInts(names));
    };
    putNames("an", namesOf(model.locations.anomalyKinds(), std::mem_fn(&AnomalyKind::textId)));
    putNames("loc", namesOf(model.locations.all(), std::mem_fn(&Location::rowName)));
    putNames("mon", namesOf(model.monsters, std::mem_fn(&Monster::rowName)));
}

void EconomyStorage::saveMap(const EconomyModel& model) const {
    // Names and rows must be saved together, since `followUpdate` tells by the names which row
    // belongs to whom.
    saveNames(model);
    // Rows of a formerly longer list are not removed here. The count makes `loadMap` ignore them.
    put(m_values, "locs", countOf(model.locations.all()));
    for (int index = 0; const Location& location : model.locations.all())
        putProgress(m_values.addChild(numbered("loc", index++), true), location);
    put(m_values, "monst", countOf(model.monsters));
    for (int index = 0; const Monster& monster : model.monsters) {
        GData& element = m_values.addChild(numbered("mon", index++), true);
        const MonsterProgress& progress = monster.progress;
        putSkill(element, "sl", progress.skill, progress.reachedSkill, monster.levelCount());
        putSkill(element, "msl", progress.highestSkill, progress.reachedHighest, monster.levelCount());
        put(element, "msl1", progress.highestWon);
        put(element, "sc", progress.points);
        put(element, "fight", progress.fight);
    }
}

void EconomyStorage::saveCollections(const Collections& collections) const {
    const std::string stem = m_values.tag() + "col";
    for (const Collection& collection : collections.all()) {
        // The key has the collection's name and not its index, so collections may change places
        // between versions.
        const std::string key = numbered(stem, collection.name);
        std::vector<int> names = namesOf(collection.items, std::mem_fn(&Collection::Entry::id));
        // An item's position, once for each that is held.
        std::vector<int> held;
        // Two of the first item and one of the second give 0, 0, 1.
        for (int position = 0; const Collection::Entry& item : collection.items)
            held.insert(held.end(), static_cast<std::size_t>(item.count), position++);
        // Those that only other versions of the game have stay behind them.
        const std::vector<int> savedNames = m_player.getIntArray(namesKey(key));
        // The former list is read before it is overwritten below. Suppose it names 11 and 13 and
        // holds one of each, while the collection now has 11 and 12. The 11 is skipped, as its
        // present count is already written. The 13 is added to the names as position 2 and held
        // there.
        for (const int saved : m_player.getIntArray(key)) {
            const int* name = elementAt(savedNames, saved);
            // An older Viewer has named none.
            if (!name)
                continue;
            // The search covers the names added in this loop too, so a second 13 finds position 2
            // again and is held twice under one name.
            const auto position = std::ranges::find(names, *name) - names.begin();
            if (position < std::ssize(collection.items))
                continue;
            if (position == std::ssize(names))
                names.push_back(*name);
            held.push_back(static_cast<int>(position));
        }
        putOrRemove(m_player, key, joinInts(held));
        putOrRemove(m_player, namesKey(key), held.empty() ? "" : joinInts(names));
        putOrRemove(m_player, numbered(stem, collection.name, "sc"),
                    collection.completions > 0 ? std::to_string(collection.completions) : "");
    }
}

void EconomyStorage::saveEffects(const Effects& effects) const {
    std::string list;
    // The list is flat, an id followed by its time: item 7 with 5000 ms left and item 9 that has
    // ended give "7, 5000, 9, 0".
    const auto add = [&list](int itemId, std::int64_t remainingMs) {
        list += (list.empty() ? "" : ", ") + std::to_string(itemId) + ", " + std::to_string(remainingMs);
    };
    for (const Effects::Running& each : effects.running())
        add(each.item->id, each.remainingMs);
    for (const ItemInfoPtr& item : effects.ended())
        add(item->id, 0);
    // Items that `findItem` did not know when loading are written back, so a version that knows
    // them finds their time again.
    for (const auto& [itemId, remainingMs] : effects.unknown())
        add(itemId, remainingMs);
    m_player.setAttr(m_values.tag() + "itms", list);
    saveRemainingTimes(effects);
}

void EconomyStorage::saveRemainingTimes(const Effects& effects) const {
    for (const Effects::Running& each : effects.running())
        put(m_values.addChild("ittimes", true), numbered("itm", each.item->id), each.remainingMs);
}

EconomyStorage::Absence EconomyStorage::load(EconomyModel& model, const GData& params, const FindItem& findItem,
                                             std::int64_t now) const {
    // The effects first, since the energy maximum and the drift depend on them.
    loadEffects(model.effects, findItem);
    loadResources(model, params, now);
    loadMap(model);
    loadCollections(model.collections);
    // The order by fullness needs the counts that have just been loaded.
    model.collections.sort(params.getInt("colsort") != 0);

    // Both values are taken before time passes, since `tick` moves `lastTick` and `passTime` may
    // change the energy.
    const std::int64_t savedAt = model.history.lastTick / kMillisecondsPerSecond;
    const int energy = model.resources.energy;
    // Without a frame time the clock alone counts: from 5300 to second 9 are 3700 ms. They pass as
    // time away from the map.
    model.passTime(model.history.tick(now, 0), params, true);
    // A maximum that was raised meanwhile counts from now on.
    model.resources.limitEnergy(std::max(energy, m_values.getInt("timermax", kMostInt)));
    // `saveRemainingTimes` adds and overwrites but removes nothing, so effects that ended
    // meanwhile would otherwise keep their old times.
    m_values.removeChildren("ittimes");
    saveRemainingTimes(model.effects);
    return {savedAt, model.resources.energy - energy};
}

MovedPlaces EconomyStorage::followUpdate(const EconomyModel& model) const {
    const auto follow = [this](std::string_view stem, std::string_view countKey, const auto& list) {
        std::vector<int> saved = m_values.getIntArray(namesKey(stem));
        // Another version of the Viewer may have saved since, and does not write them.
        if (countOf(saved) != m_values.getInt(countKey))
            saved.clear();
        const std::vector<int> names = namesOf(list, [](const auto& row) { return row.rowName(); });
        // A row can be matched by its row name or its scene name, while the saved data has one
        // name for both.
        const SavedRows<int> moved({saved, saved},
                                   {names, namesOf(list, [](const auto& row) { return row.sceneName(); })});
        if (!moved)
            return moved;
        GData& absent = m_values.addChild(kAbsentRows, true);
        std::vector<GDataPtr> rows(list.size());
        // The rows are first copied out under their names, because writing one to its new place at
        // once could destroy another not yet read. With saved names 101 and 102 and a list of 102
        // and 103, the former row 1 goes to place 0 and the former row 0 is put aside as 101.
        for (int former = 0; former < countOf(saved); ++former) {
            GDataPtr row = childOf(m_values, numbered(stem, former)).copy();
            row->setTag(numbered(stem, saved[static_cast<std::size_t>(former)]));
            if (GDataPtr* place = elementAt(rows, moved.placeOf(former)))
                *place = std::move(row);
            else
                absent.appendChild(std::move(row));
        }
        for (int index = 0; GDataPtr & row : rows) {
            // A place that no former row has taken looks for its name among the rows put aside, so
            // progress returns with its location or monster. It is then removed there, to be kept
            // once.
            if (!row) {
                const GData& kept = childOf(absent, numbered(stem, names[static_cast<std::size_t>(index)]));
                row = kept.copy();
                absent.removeChild(&kept);
            }
            row->setTag(numbered(stem, index++));
            m_values.addChild(row->tag(), true) = std::move(*row);
        }
        // `loadMap` reads no row beyond this count, so a longer list needs it raised.
        put(m_values, countKey, countOf(list));
        return moved;
    };
    const MovedPlaces moved{follow("loc", "locs", model.locations.all()),
                            follow("mon", "monst", model.monsters),
                            {{m_values.getIntArray(namesKey("an"))},
                             {namesOf(model.locations.anomalyKinds(), std::mem_fn(&AnomalyKind::textId))}}};
    // Locations store an anomaly as its place in the list of kinds, so a moved kind needs new
    // numbers. If kinds 201 and 202 become 202 alone, a saved 1 becomes 0. Rows put aside are
    // renumbered too, so that they fit when they return.
    for (const GData* rows : {&std::as_const(m_values), &childOf(m_values, kAbsentRows)}) {
        for (const GDataPtr& row : rows->children()) {
            for (const std::string_view key : {"an", "as"}) {
                if (moved.anomalies && row->has(key))
                    put(*row, key, moved.anomalies.placeOf(row->getInt(key)));
            }
        }
    }
    // The names must follow the new order now. With the old ones left, the next call would move
    // the rows once more.
    if (moved)
        saveNames(model);
    return moved;
}

void EconomyStorage::loadResources(EconomyModel& model, const GData& params, std::int64_t now) const {
    Resources& resources = model.resources;
    resources.level = m_values.getInt("level", 1);
    resources.exp = m_values.getInt("exp");
    const auto [bought1, bought2] = BoughtCurrencies(m_values).total();
    // What was bought is part of the start, so it reaches a player who has no record of this
    // currency yet.
    resources.res1 = readCurrency(m_values, "res1", plus(params.getInt("begRes1"), bought1));
    resources.res2 = readCurrency(m_values, "res2", plus(params.getInt("begRes2"), bought2));
    resources.rep = std::clamp(m_values.getFloat("rep", params.getFloat("begRep")), 0.0F, LevelTables::kHighestRep);
    resources.freePlays = m_values.getInt("frlocs");
    // This has to come before the energy, as the added units are subtracted in the next step.
    loadAddedEnergy(resources);
    // A player without saved energy begins without the added units: a maximum of 60 that includes
    // 10 of them gives 50.
    const int full = minus(resources.getMaxEnergy(), resources.energyAddUnits);
    // A saved maximum of 0 means there was no energy to have, so the player gets at least the full
    // amount. With any other maximum a saved 0 stays 0.
    const bool hadNone = m_values.getInt("timermax", kMostInt) == 0;
    resources.energy = std::max(m_values.getInt("energy", full), hadNone ? full : 0);
    resources.energyTime = std::max<std::int64_t>(boundedTime(m_values.getInt64("timerval")), 0);
    resources.repTime = std::max(m_values.getInt("timerrep"), 0);
    // Without a saved time the clock's present one is taken, so a new player is not credited with
    // a long absence.
    const std::int64_t lastTick =
        boundedTime(m_values.getInt64("timer", now)) * kMillisecondsPerSecond + m_values.getInt("timerms");
    model.history = {.locationPlays = m_values.getInt("lplayed"),
                     .lastGame = m_values.getInt("lastfl"),
                     .playTimeMark = m_values.getInt("plfl", History::kFirstPlayTimeMark),
                     .fights = m_values.getInt("fights"),
                     .lastTick = lastTick};
}

// A save leaves both values as they are, since this class only reads them.
void EconomyStorage::loadAddedEnergy(Resources& resources) const {
    resources.energyAddPercent = m_values.getInt("energyadd");
    resources.energyAddUnits = m_values.getInt("energyaddabs");
}

void EconomyStorage::loadMap(EconomyModel& model) const {
    const auto saved = [this](std::string_view stem, int index, std::string_view countKey) -> const GData& {
        // Beyond the saved count an empty element stands in, so that row begins with the defaults
        // and not with the remains of a longer list. Without a count every row found is read.
        return index < m_values.getInt(countKey, kMostInt) ? childOf(m_values, numbered(stem, index)) : emptyElement();
    };
    for (int index = 0; Location & location : model.locations.all())
        location.progress = readLocationProgress(saved("loc", index++, "locs"), countOf(location.levels));
    for (int index = 0; Monster & monster : model.monsters) {
        const GData& element = saved("mon", index++, "monst");
        // A monster without a saved skill begins with its own starting values, not with 0.
        const int reached = element.getInt("sl", monster.start.skill);
        const int highest = element.getInt("msl", monster.start.highestSkill);
        monster.progress = {.skill = playableSkill(reached, monster.levelCount()),
                            .highestSkill = playableSkill(highest, monster.levelCount()),
                            .highestWon = element.getInt("msl1", -1),
                            .points = element.getInt("sc"),
                            .fight = element.getInt("fight"),
                            .reachedSkill = reached,
                            .reachedHighest = highest};
    }
}

void EconomyStorage::loadCollections(Collections& collections) const {
    const std::string stem = m_values.tag() + "col";
    for (Collection& collection : collections.all()) {
        // The loop below adds one for each saved position, so a second load would double the
        // counts without this.
        for (Collection::Entry& item : collection.items)
            item.count = 0;
        // Positions are translated by name. With saved names 11, 13, 12 and a collection that now
        // has 11 and 12, the saved positions 0, 0, 2 give two of 11 and one of 12. A saved 1 finds
        // no entry and is not counted, but stays in the player's element for `saveCollections` to
        // carry on.
        const SavedRows<int> items({m_player.getIntArray(namesKey(numbered(stem, collection.name)))},
                                   {namesOf(collection.items, std::mem_fn(&Collection::Entry::id))}, false);
        for (const int position : m_player.getIntArray(numbered(stem, collection.name))) {
            if (Collection::Entry* item = elementAt(collection.items, items.placeOf(position)))
                ++item->count;
        }
        collection.completions = std::max(m_player.getInt(numbered(stem, collection.name, "sc")), 0);
    }
}

void EconomyStorage::loadEffects(Effects& effects, const FindItem& findItem) const {
    effects.clear();
    // The string needs a name of its own, since the pieces below are views into it.
    const std::string list = m_player.getStr(m_values.tag() + "itms");
    const std::vector<std::string_view> numbers = strTok(list, ", ");
    // The numbers are read in pairs, and a last one without a partner is ignored.
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
        const int itemId = toInt(numbers[i]);
        const std::int64_t remainingMs = boundedTime(strToInt64(numbers[i + 1]));
        if (const ItemInfoPtr item = findItem(itemId))
            effects.start(item, remainingMs);
        else
            effects.keepUnknown(itemId, remainingMs);
    }
}

} // namespace tessarine::viewer::economy
