/*
 * Writes the unpaid win and the uncollected finds of a session into the economy's element and
 * reads them back. A reward is stored as a reference to its game and skill level, and its amounts
 * are looked up in the model on loading. Finds are stored as pairs of item id and collection name.
 * `moveSpoils` works on the stored numbers alone, without a session.
 */
#include "viewer/economy/economics/SavedSpoils.h"

#include "viewer/base/Text.h"
#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

constexpr std::string_view kRewardKey = "due";
constexpr std::string_view kFindsKey = "duecol";

/// The game, its skill level, and whether it gives experience. The amounts are the level's.
std::string textOf(const std::optional<PendingReward>& pending) {
    // A paid reward lacks only its animation; storing it would pay it a second time after a
    // restart.
    if (!pending || pending->isPaid)
        return {};
    // Location 3, won at skill level 1 with experience, becomes 3, 0, 1, 1.
    return joinInts(
        std::array{pending->game.index, int{pending->game.isMonster}, pending->skill, int{pending->reward.exp != 0}});
}

std::optional<PendingReward> readReward(const std::vector<int>& numbers, const EconomyModel& model) {
    PendingReward pending{{valueAt(numbers, 0, -1), valueAt(numbers, 1, 0) != 0}, {}, valueAt(numbers, 2, -1)};
    if (const Monster* monster = pending.game.isMonster ? elementAt(model.monsters, pending.game.index) : nullptr) {
        // The skill is limited to the last level there is: with three levels, a saved 4 reads
        // level 2. If no level is found, the reward is empty but still pending.
        const std::optional<MonsterLevel> level = monster->levelAt(std::min(pending.skill, monster->levelCount() - 1));
        pending.reward = level ? level->reward : Reward();
    } else if (const Location* location = pending.game.isMonster ? nullptr : model.locations.at(pending.game.index)) {
        const SkillLevel* level = elementAt(location->levels, std::min(pending.skill, countOf(location->levels) - 1));
        pending.reward = level ? level->reward : Reward();
    } else {
        return std::nullopt;
    }
    // The flag can only take experience away; the amount itself is the level's.
    if (valueAt(numbers, 3, 0) == 0)
        pending.reward.exp = 0;
    return pending;
}

/// Each item with the name of its collection.
std::string textOf(const std::vector<PendingFind>& finds, const Collections& collections) {
    const std::span<const Collection> all = collections.all();
    std::vector<int> numbers;
    for (const PendingFind& find : finds) {
        // Finds that are already in their collection are left out, as loading them would count
        // them again.
        if (const Collection* collection = find.isCollected ? nullptr : elementAt(all, find.item.collection))
            numbers.insert(numbers.end(), {find.item.id, collection->name});
    }
    return joinInts(numbers);
}

// The numbers are read in pairs, and a single one left at the end is ignored. The flyer ids are
// not restored.
std::vector<PendingFind> readFinds(const std::vector<int>& numbers, const Collections& collections) {
    std::vector<PendingFind> finds;
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
        finds.push_back({{numbers[i], positionOf(collections.all(), numbers[i + 1], &Collection::name)}});
    return finds;
}

} // namespace

void moveSpoils(GData& values, const MovedPlaces& moved) {
    std::vector<int> numbers = values.getIntArray(kRewardKey);
    if (numbers.empty())
        return;
    // The index alone changes. The finds need no such step, because they name their collections
    // instead of giving positions.
    numbers[0] = moved.placeOf(numbers[0], valueAt(numbers, 1, 0) != 0);
    values.setAttr(kRewardKey, joinInts(numbers));
}

void saveSpoils(GData& values, const Session& session, const EconomyModel& model) {
    putOrRemove(values, kRewardKey, textOf(session.pendingReward));
    putOrRemove(values, kFindsKey, textOf(session.pendingFinds, model.collections));
}

void loadSpoils(const GData& values, Session& session, const EconomyModel& model) {
    // Equal texts mean that the session still holds these very spoils. They are kept as they are,
    // since reading them anew would lose their flyer ids and the entries that are already paid or
    // collected.
    if (values.getStr(kRewardKey) == textOf(session.pendingReward) &&
        values.getStr(kFindsKey) == textOf(session.pendingFinds, model.collections))
        return;
    session.pendingReward = readReward(values.getIntArray(kRewardKey), model);
    session.pendingFinds = readFinds(values.getIntArray(kFindsKey), model.collections);
    session.spoilsLeftBehind = true;
}

} // namespace tessarine::viewer::economy
