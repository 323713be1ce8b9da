/*
 * Values a removed group of tokens for a battle. The constructor reads, for each row of a fixed
 * table, the token number that stands for a use and its list of points. A query then finds the row
 * by number and multiplies the points for that group size by the number of tokens.
 */
#include "viewer/games/match3/battle/Spoils.h"

#include "viewer/base/GData.h"
#include "viewer/games/match3/rules/Points.h"

namespace tessarine::viewer::match3 {
namespace {

struct KindKeys {
    const char* number;
    int usualNumber;
    Spoils::Use use;
    const char* points;
};

using enum Spoils::Use;
/// Of two kinds with one number, the first counts.
constexpr KindKeys kKinds[] = {{"shield", -1, Shields, "score"}, {"hp", -1, Healing, "score"},
                               {"lighting", 0, Damage, "score"}, {"magic", 1, Damage, "score2"},
                               {"dmg3", 2, Damage, "score3"},    {"dmg4", 3, Damage, "score4"},
                               {"dmg5", 4, Damage, "score5"},    {"dmg6", -1, Damage, "score6"},
                               {"dodge", -1, Dodge, "score"},    {"coin", 5, Coins, "coins"}};

int pointsFor(const std::vector<int>& list, int count) {
    // A group of 5 looks up index 2 and multiplies what it finds there by 5. The product is made
    // in 64 bits and then saturated.
    constexpr int kLeastCount = 3;
    return count < kLeastCount ? 0 : saturated(std::int64_t{count} * pointsAt(list, count - kLeastCount));
}

} // namespace

Spoils::Spoils(const GData& params)
    : m_usualPoints(params.getIntArray("score")), m_coinDamage(params.getIntArray("coinsdmg")) {
    for (const KindKeys& keys : kKinds)
        m_kinds.push_back({params.getInt(keys.number, keys.usualNumber), keys.use, params.getIntArray(keys.points)});
}

Spoils::Gain Spoils::of(int number, int count) const {
    const auto kind = std::ranges::find(m_kinds, number, &Kind::number);
    // Uses that are switched off are stored with -1, so a negative number could match one of them
    // and has to be turned away here.
    if (kind == m_kinds.end() || number < 0)
        return {.points = pointsFor(m_usualPoints, count)};
    const int points = pointsFor(kind->points, count);
    // Coins take their damage from a list of their own, while the other uses do as much damage as
    // they bring points.
    return {kind->use, points, kind->use == Use::Coins ? pointsFor(m_coinDamage, count) : points};
}

} // namespace tessarine::viewer::match3
