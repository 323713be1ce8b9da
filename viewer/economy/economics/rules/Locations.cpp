/*
 * Reads the map's locations and anomaly kinds from the game's parameters and answers questions
 * about them by walking the locations in order. Results are indices, with -1 for none, which at()
 * turns back into locations. The searches only read; placeAnomaly alone writes here, into the
 * progress of one location and the one linked to it. It does not ask hasRoomForAnomaly, so the
 * limit holds only for callers that do.
 */
#include "viewer/economy/economics/rules/Locations.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

/// A task that asks for a kind that the game does not have gets one of the first.
constexpr int kPlaceableKinds = 5;

AnomalyKind readAnomalyKind(const GData& element) {
    return {element.getInt("id", kNoId), element.getInt("item", kNoId), element.getInt("scr", kNoId),
            element.getFloat("en"),      element.getFloat("ex"),        element.getFloat("r1")};
}

template <typename Passes>
std::vector<int> indicesWhere(const std::vector<Location>& locations, Passes passes) {
    std::vector<int> indices;
    for (int index = 0; const Location& location : locations) {
        if (passes(location))
            indices.push_back(index);
        ++index;
    }
    return indices;
}

} // namespace

Locations::Locations(const GData& params)
    : m_all(readGroup(params, "loc_hid", [](const GData& element) { return Location(element); })),
      m_anomalyKinds(readGroup(params, "anomaly", readAnomalyKind)), m_anomalyPercent(params.getFloat("anpercent")) {}

int Locations::getLocationSkillLevel(int index, int playerLevel) const {
    const Location* location = at(index);
    return location && location->isOpen(playerLevel) && location->isInReach(playerLevel) ? location->progress.skill
                                                                                         : -1;
}

// With opensAt 10 and levelsEarly 2, a new location is a candidate from level 8. isAllowed gets an
// index, and is asked only about candidates that passed the first filter.
int Locations::pickRandomLocation(Random& random, int playerLevel, const std::function<bool(int)>& isAllowed) const {
    std::vector<int> candidates = indicesWhere(m_all, [playerLevel](const Location& each) {
        return !each.levels.empty() && !each.neverDrawn && (each.isOpen(playerLevel) || each.isInReach(playerLevel));
    });
    std::erase_if(candidates, std::not_fn(isAllowed));
    return pick(random, candidates, -1);
}

// Compares opensAt itself, not isOpen, so a location bought or played early does not count before
// its level.
int Locations::findLocationForItem(int itemId, int playerLevel) const {
    return positionOf(m_all, true,
                      [&](const Location& each) { return each.opensAt <= playerLevel && each.canGive(itemId); });
}

std::unordered_set<int> Locations::findableItems(int playerLevel) const {
    std::unordered_set<int> items;
    for (const Location& location : m_all) {
        if (location.opensAt > playerLevel)
            continue;
        // Has to start at the level with which levelsAhead begins. With skill 2 and nextSpecial 3,
        // the special item of level 2 is left out and those from level 3 on go in.
        int index = location.progress.skill;
        for (const SkillLevel& level : location.levelsAhead()) {
            items.insert(level.finds.collection.items.begin(), level.finds.collection.items.end());
            items.insert(level.finds.inventory.items.begin(), level.finds.inventory.items.end());
            // It is given once.
            if (index++ >= location.progress.nextSpecial)
                items.insert(level.specialItem);
        }
    }
    return items;
}

int Locations::findAnomalyLocation(int kind) const {
    return positionOf(m_all, true, [kind](const Location& each) { return each.hasAnomaly(kind); });
}

bool Locations::hasAnomaly(int index, int kind) const {
    return at(index) ? at(index)->hasAnomaly(kind) : findAnomalyLocation(kind) >= 0;
}

// At 30 percent, 10 played locations allow 3 anomalies, and 3 played ones allow none, as 0.9 is
// cut to 0. A share of 0 or less sets no limit.
bool Locations::hasRoomForAnomaly() const {
    const auto played = std::ranges::count_if(m_all, [](const Location& each) { return each.progress.plays > 0; });
    const auto taken = std::ranges::count_if(m_all, [](const Location& each) { return each.hasAnomaly(kNoAnomaly); });
    return m_anomalyPercent <= 0 || taken < truncateToInt(m_anomalyPercent * static_cast<float>(played) / kPercent);
}

bool Locations::placeAnomaly(Random& random, const std::vector<int>& targets, int kind, int playerLevel) {
    const int target = valueAt(targets, 0, -1);
    // A remainder keeps its sign in C++, so -1 stays -1 and is still drawn below, while an unknown
    // 7 becomes 2.
    if (!anomalyKind(kind))
        kind %= kPlaceableKinds;
    // Without a target this looks at the whole map, so a kind stands there once at most by this
    // way. A named target is refused only for its own anomaly; one of another kind is replaced.
    if (hasAnomaly(target, kind))
        return false;
    const auto isOpen = [&](const Location& each) { return !each.levels.empty() && each.isOpen(playerLevel); };
    Location* location = at(target >= 0 ? target : pick(random, indicesWhere(m_all, isOpen), -1));
    if (!location || location->levels.empty())
        return false;
    // A saved skill level that no longer exists falls back on the first, which the check above has
    // made sure of.
    const SkillLevel& level = location->level() ? *location->level() : location->levels.front();
    location->progress.anomaly = kind < 0 ? pick(random, level.anomalies, kNoAnomaly) : kind;
    if (Location* linked = at(location->linked))
        linked->progress.anomaly = location->progress.anomaly;
    return true;
}

} // namespace tessarine::viewer::economy
