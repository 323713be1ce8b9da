/*
 * Reads which items a win may give and rolls which of them it does give. roll works on its own
 * copy of a list: tasks pick from it first, reserved items are then struck out, and the chances
 * still unused draw from the rest. A given entry leaves the copy, so an item is found twice only
 * if the list names it twice.
 */
#include "viewer/economy/economics/rules/Finds.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

constexpr std::size_t kMostTaskFinds = 4;

FindTable::List readList(const GData& level, std::string_view itemsKey, std::string_view chanceStem) {
    FindTable::List list{level.getIntArray(itemsKey)};
    // The numbers in the keys start at 1, and a chance that is left out counts as 1.
    for (int number = 1; float& chance : list.chances)
        chance = level.getFloat(numbered(chanceStem, number++), 1);
    return list;
}

void removeAt(std::vector<int>& items, std::size_t position) {
    items[position] = items.back();
    items.pop_back();
}

} // namespace

FindTable::FindTable(const GData& level)
    : collection(readList(level, "litems", "lp")), inventory(readList(level, "iitems", "ip")) {}

int FindTable::mentions(int id) const {
    return static_cast<int>(std::ranges::count(collection.items, id) + std::ranges::count(inventory.items, id));
}

std::vector<Drop> readDrops(const GData& element, std::string_view tag) {
    std::vector<Drop> drops = readGroup(element, tag, [](const GData& drop) {
        return Drop{drop.getInt("id", -1), drop.getFloat("lp")};
    });
    // A drop without an id was read as -1 and goes here too.
    std::erase_if(drops, [](const Drop& drop) { return drop.id < 0 || drop.chance <= 0; });
    return drops;
}

bool succeeds(Random& random, float chance) {
    // The random number is drawn first, so even a certain chance uses one up.
    return random.unit() < chance || chance >= 1;
}

std::vector<int> FindRoller::roll(FindTable::List list) const {
    std::vector<int>& candidates = list.items;
    std::vector<int> found;
    const auto give = [&](int id) {
        if (!canGive || canGive(id))
            found.push_back(id);
        return !canGive || canGive(id);
    };
    for (std::size_t i = 0; taskChance && i < candidates.size() && found.size() < kMostTaskFinds;) {
        const float chance = taskChance(candidates[i]) * factor;
        // After a removal another item stands at i, so i must not move on. An item that canGive
        // refuses stays among the candidates.
        if (chance > 0 && succeeds(random, chance) && give(candidates[i]))
            removeAt(candidates, i);
        else
            ++i;
    }
    if (isReserved)
        std::erase_if(candidates, isReserved);
    // Task finds use up the first chances: after two of them only chances[2] is tried, after three
    // or more none.
    for (std::size_t attempt = found.size(); attempt < list.chances.size() && !candidates.empty(); ++attempt) {
        if (!succeeds(random, list.chances[attempt] * factor))
            continue;
        const auto drawn = static_cast<std::size_t>(random.below(countOf(candidates)));
        // A refused item is removed as well, and its try is spent.
        give(candidates[drawn]);
        removeAt(candidates, drawn);
    }
    return found;
}

} // namespace tessarine::viewer::economy
