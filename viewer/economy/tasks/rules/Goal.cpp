/*
 * Turns a data element into one goal and keeps track of what is left of it. Reading tests the
 * attributes in a fixed order and fills in the total, from which reset then derives the remaining
 * count; countDown lowers that count until the goal is done.
 */
#include "viewer/economy/tasks/rules/Goal.h"

namespace tessarine::viewer::economy {
namespace {

using Kind = Goal::Kind;

Goal readKind(const GData& element) {
    if (element.has("opt_field")) {
        return {.kind = Kind::Option,
                .total = element.getInt("opt_value"),
                .optionKey = element.getStr("opt_field"),
                .zeroesOption = element.getBool("opt_zero"),
                .optionText = element.getInt("opt_desc", kNoId),
                .onSearch = {element.getInt("opt_obj", kNoId), element.getStr("opt_st")}};
    }
    if (const int name = element.getInt("col", kNoId); name >= 0)
        return {.kind = Kind::Collection,
                .target = name,
                .total = element.getInt("uni"),
                .repeats = element.getBool("rep", true)};
    if (const int item = element.getInt("useitem", kNoId); item >= 0)
        return {Kind::UseItem, item};
    // Presence is tested on its own because -1 is a valid value here, meaning any anomaly. A value
    // below -1 falls through to the later kinds.
    if (element.has("anomaly") && element.getInt("anomaly") >= -1) {
        return {.kind = Kind::Anomaly,
                .target = element.getInt("anomaly"),
                .total = element.getInt("num", 1),
                .places = element.getIntArray("location"),
                .placesAnomaly = element.getInt("generate") > 0,
                .banishingCounts = element.getInt("remove") > 0};
    }
    if (std::vector<int> monsters = element.getIntArray("monster"); !monsters.empty())
        return {.kind = Kind::Monster, .places = std::move(monsters)};
    if (const int location = element.getInt("loc", -1); location >= 0)
        return {Kind::Location, location};
    if (const int stars = element.getInt("stars", -1); stars >= 0)
        return {Kind::Stars, stars, stars};
    // The fallback when no other attribute matched. Without an item the target stays kNoId, and
    // read drops the goal.
    return {.target = element.getInt("item", kNoId),
            .total = element.getInt("num", 1),
            .extraItems = element.getIntArray("additem"),
            .owner = element.getInt("owner", -1),
            .price = {element.getInt("pres1"), element.getInt("pres2")}};
}

} // namespace

std::optional<Goal> Goal::read(const GData& element) {
    Goal goal = readKind(element);
    goal.reset();
    return goal.kind != Kind::Item || goal.target >= 0 ? std::optional(std::move(goal)) : std::nullopt;
}

void Goal::reset() {
    remaining = total;
    done = false;
}

void Goal::countDown(int amount) {
    // Stops at 0, so 3 left minus 5 is 0. Once done, a goal stays done until reset.
    remaining = std::max(minus(remaining, amount), 0);
    done = done || remaining == 0;
}

bool Goal::countsAt(int location) const {
    // An empty list counts everywhere, as does one of negative numbers only. A list of 4 and -1
    // counts at location 4 but not at 5.
    return contains(places, location) || std::ranges::all_of(places, [](int each) { return each < 0; });
}

} // namespace tessarine::viewer::economy
