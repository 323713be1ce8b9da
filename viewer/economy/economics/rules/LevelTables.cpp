/*
 * Answers what a level or a reputation brings, from the designer's lists and from rules for levels
 * beyond their ends. Experience goes on by a formula, the energy maximum by a fixed step, and
 * rewards and reminder delays repeat their last entry. totalExp and levelForExp convert between a
 * level and a gathered total, so they have to agree on what each level needs.
 */
#include "viewer/economy/economics/rules/LevelTables.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultReminderHours = 24;
/// Totals come from other players too, and with tiny steps a search would not end.
constexpr int kHighestLevelSought = 100'000;

int entryOrLast(const std::vector<int>& list, std::int64_t index, int fallback) {
    return valueAt(list, index, list.empty() ? fallback : list.back());
}

} // namespace

LevelTables::LevelTables(const GData& params)
    : m_exp(params.getIntArray("dExp")), m_maxEnergy(params.getIntArray("maxEn")),
      m_maxEnergyStep(params.getInt("maxEn2")), m_rewards1(params.getIntArray("addRes1")),
      m_rewards2(params.getIntArray("addRes2")),
      m_energyUnitTime(std::max(params.getInt("tmEn", kMillisecondsPerSecond), 1)),
      m_reminderHours(params.getIntArray("notifTime")), m_repBands(parseFloatList(params.getStr("DRRep"))) {
    const std::vector<int> formula = params.getIntArray("dExp2");
    m_a = valueAt(formula, 0, 0);
    m_b = valueAt(formula, 1, 0);
    m_c = valueAt(formula, 2, 0);
}

int LevelTables::expForLevel(int level) const {
    // With a = 2, b = 3 and c = 10, an unlisted level 5 needs 5 * (5 * 2 + 3) + 10 = 75.
    return valueAt(m_exp, level, truncateToInt(level * (level * m_a + m_b) + m_c));
}

int LevelTables::totalExp(int level, int exp) const {
    // Listed levels are added one by one. The rest come from the closed sum, so a very high level
    // costs no long loop.
    const int listed = std::clamp(level, 0, countOf(m_exp));
    double total = exp;
    for (int each = 0; each < listed; ++each)
        total += expForLevel(each);
    // The formula summed over the levels below n.
    const auto sumBelow = [this](double n) {
        // For n = 4, pairs is 0 + 1 + 2 + 3 = 6, and 6 * 7 / 3 = 14 is the sum of their squares.
        const double pairs = n * (n - 1) / 2;
        return m_a * (pairs * (2 * n - 1) / 3) + m_b * pairs + m_c * n;
    };
    return truncateToInt(level > listed ? total + sumBelow(level) - sumBelow(listed) : total);
}

int LevelTables::levelForExp(int total) const {
    int level = 0;
    for (std::int64_t left = total; left > 0 && level < kHighestLevelSought; ++level) {
        // An exact match moves on: if levels 0 and 1 need 0 and 100, a total of 100 gives level 2,
        // and 99 gives level 1.
        const int needed = expForLevel(level);
        // Nobody gets past a level that needs nothing, except the one before the first.
        if (needed > left || (needed <= 0 && level > 0))
            break;
        left -= needed;
    }
    return std::max(level, 1);
}

int LevelTables::maxEnergyForLevel(int level) const {
    // Steps past the last entry: with three entries, level 5 gets the last one plus 3 steps. The
    // index -1 below asks for that last entry.
    const std::int64_t beyond = std::int64_t{level} - countOf(m_maxEnergy) + 1;
    return valueAt(m_maxEnergy, level, plus(entryOrLast(m_maxEnergy, -1, 0), beyond * m_maxEnergyStep));
}

Price LevelTables::rewardForReaching(int level) const {
    // The first entry belongs to level 1, hence the shift by one.
    return {entryOrLast(m_rewards1, minus(level, 1), 0), entryOrLast(m_rewards2, minus(level, 1), 0)};
}

int LevelTables::reminderDelaySeconds(int level) const {
    return times(entryOrLast(m_reminderHours, level, kDefaultReminderHours), kSecondsPerHour);
}

float LevelTables::getRepBandFactor(float rep) const {
    // With five bands, a reputation of 450 falls into band 2. The highest, 1000, would give 5 and
    // is brought back to band 4. Without bands the index becomes -1 and the factor 0.
    const int band = truncateToInt(static_cast<double>(rep) * countOf(m_repBands) / kHighestRep);
    return valueAt(m_repBands, std::min(band, countOf(m_repBands) - 1), 0);
}

} // namespace tessarine::viewer::economy
