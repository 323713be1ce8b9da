/*
 * Works out the skill levels of a monster and moves the player along them. Levels written out
 * singly come first, and a series computed from one pattern follows; levelAt joins both into one
 * numbering. Scoring reads the present level through it, then changes points and skill in
 * progress. The mentions of an item, counted from the present level up, serve as weights when a
 * monster is drawn for that item.
 */
#include "viewer/economy/economics/rules/Monster.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultHealth = 1000;
constexpr int kDefaultStartHealth = 500;
constexpr int kDefaultTokenKinds = 8;
constexpr int kDefaultRes1Step = 10;
constexpr int kFarBelow = 5;
constexpr float kFarBelowFactor = 0.5F;

} // namespace

MonsterLevel::MonsterLevel(const GData& element)
    : energy(element.getInt("en")), energyPercent(element.getInt("en_perc")), reward{{element.getInt("res1"), 0},
                                                                                     element.getInt("exp"),
                                                                                     element.getFloat("lrep")},
      pointsToAdvance(element.getInt("score")), pointsForWin(element.getInt("const")),
      pointsForLoss(element.getInt("penal")), text(element.getInt("txt_lev")), finds(element),
      health(element.getInt("ehp", kDefaultHealth)), startHealth(element.getInt("begehp", kDefaultStartHealth)),
      regeneration(element.getInt("eregen", -1)), time(element.getInt("bltime", -1)),
      turns(element.getInt("strturns", -1)), tokenKinds(element.getInt("numTokenNums", kDefaultTokenKinds)) {}

// The percentage can only make a battle cheaper: with energy 30 and 20 percent, a maximum of 100
// costs 20, and one of 200 costs 30 instead of 40. The product is taken in 64 bits so that it
// cannot overflow.
int MonsterLevel::cost(int maxEnergy) const {
    const int share = saturated(std::int64_t{energyPercent} * maxEnergy / kPercent);
    return std::max(energyPercent > 0 ? std::min(energy, share) : energy, 0);
}

Monster::Series::Series(const GData& element)
    : first(element), count(std::max(element.getInt("cnt"), 0)), energyStep(element.getInt("en_add", 1)),
      mostEnergy(element.getInt("en_max", -1)), res1Step(element.getInt("res1_add", kDefaultRes1Step)),
      safePeriod(element.getInt("zero_penal", -1)) {
    // With no percentage, cost() takes the stepped energy as it is.
    first.energyPercent = 0;
    first.reward.rep = 0;
}

// The index counts from the start of the series. From energy 5 with step 1 and a cap of 8, index 2
// costs 7 and index 4 costs 8. Experience grows by the same step but has no cap. With a safePeriod
// of 5, a loss at index 0, 5 or 10 takes no points.
MonsterLevel Monster::Series::at(int index) const {
    MonsterLevel level = first;
    level.energy = std::min(plus(first.energy, times(index, energyStep)), mostEnergy > 0 ? mostEnergy : kMostInt);
    level.reward.price.res1 = plus(first.reward.price.res1, times(index, res1Step));
    level.reward.exp = plus(first.reward.exp, times(index, energyStep));
    if (safePeriod >= 1 && index % safePeriod == 0)
        level.pointsForLoss = 0;
    return level;
}

// progress is copied from start, so start has to stay declared before it.
Monster::Monster(const GData& element)
    : buttonId(element.getInt("ico", kNoId)), name(element.getInt("name", kNoId)), screen(element.getInt("scr", kNoId)),
      shownFrom(element.getInt("min")),
      hiddenFrom(element.getInt("max")), repellent{element.getInt("item", kNoId), element.getInt("itnum")},
      battleId(element.getInt("mbattle", kNoId)), boardIds{element.getInt("match", kNoId),
                                                           element.getInt("match2", kNoId),
                                                           element.getInt("match3", kNoId)},
      winWindowId(element.getInt("win_wnd", kNoId)), winTextId(element.getInt("win_txt", kNoId)),
      leaderboard(element.getStr("lbrd")), replaysGiveExp(element.getInt("replayexp", 1) != 0),
      drops(readDrops(element, "ingr")), start{element.getInt("beglev"), element.getInt("beglev")}, progress(start),
      m_levels(readGroup(element, "slevel", [](const GData& level) { return MonsterLevel(level); })),
      m_series(childOf(element, "slevels")) {}

int Monster::levelCount() const {
    return plus(countOf(m_levels), m_series.count);
}

// After 3 single levels, skill 3 is index 0 of the series. The result is a copy, as a series level
// is stored nowhere.
std::optional<MonsterLevel> Monster::levelAt(int skill) const {
    if (skill < 0 || skill >= levelCount())
        return std::nullopt;
    const MonsterLevel* single = elementAt(m_levels, skill);
    return single ? *single : m_series.at(skill - countOf(m_levels));
}

// The pointers lead into this monster and must not outlive it or a change of its levels.
std::vector<const FindTable*> Monster::findTables() const {
    std::vector<const FindTable*> tables;
    for (const MonsterLevel& each : m_levels)
        tables.push_back(&each.finds);
    if (m_series.count > 0)
        tables.push_back(&m_series.first.finds);
    return tables;
}

// With 3 single levels and a series of 10, skill 5 leaves 8 series levels and no single one; skill
// 1 leaves all 10 and two single ones. The clamp needs a count that is not negative, which the
// constructor of Series ensures.
int Monster::mentions(int itemId) const {
    const int from = std::max(progress.skill, 0);
    const int seriesLeft = std::clamp(levelCount() - from, 0, m_series.count);
    int total = times(seriesLeft, m_series.first.finds.mentions(itemId));
    for (int index = from; index < countOf(m_levels); ++index)
        total = plus(total, elementAt(m_levels, index)->finds.mentions(itemId));
    return total;
}

float Monster::findFactor() const {
    return minus(progress.highestSkill, progress.skill) >= kFarBelow ? kFarBelowFactor : 1;
}

bool Monster::scoreWin() {
    const std::optional<MonsterLevel> played = level();
    if (!played)
        return false;
    progress.highestWon = std::max(progress.highestWon, progress.skill);
    // Surplus points are lost: 8 and 5 more, where 10 are needed, make 10. At the last level they
    // stay there, since nothing follows.
    progress.points = std::min(plus(progress.points, played->pointsForWin), played->pointsToAdvance);
    if (progress.points < played->pointsToAdvance || progress.skill + 1 >= levelCount())
        return false;
    progress.points = 0;
    progress.highestSkill = std::max(progress.highestSkill, ++progress.skill);
    return true;
}

// A debt is carried one level down: 3 points less 5 leave -2, and if the level below needs 10, the
// player has 8 there. At skill 0 nothing is taken. highestSkill stays, which is what findFactor
// measures against.
bool Monster::scoreLoss() {
    if (!level() || progress.skill == 0)
        return false;
    progress.points = minus(progress.points, level()->pointsForLoss);
    if (progress.points >= 0)
        return false;
    --progress.skill;
    // Must follow the decrement, as level() now means the lower level.
    progress.points = std::max(plus(level()->pointsToAdvance, progress.points), 0);
    return true;
}

// With mentions of 2, 0 and 3, draws 0 and 1 give index 0, and 2 to 4 give index 2. Without
// mentions the draw stays 0, never falls below it, and the result is -1.
int pickMonsterForItem(std::span<const Monster> monsters, int itemId, Random& random) {
    int total = 0;
    for (const Monster& monster : monsters)
        total = plus(total, monster.mentions(itemId));
    int draw = total > 0 ? random.below(total) : 0;
    for (int index = 0; const Monster& monster : monsters) {
        if ((draw -= monster.mentions(itemId)) < 0)
            return index;
        ++index;
    }
    return -1;
}

} // namespace tessarine::viewer::economy
