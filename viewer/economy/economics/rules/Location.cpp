/*
 * Reads what a location and its skill levels offer, and moves the player's progress through them.
 * progress.skill is the index into levels that ties the methods together: addPoints raises it,
 * takeSpecialItems catches up with it, and levelsAhead and canGive look from it onwards. Progress
 * may not fit the levels, so ranges are checked before use, and chooseMode and addPoints return
 * false where there is no current level.
 */
#include "viewer/economy/economics/rules/Location.h"

#include "viewer/economy/common/Elements.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultObjects = 4;
/// Under this anomaly the objects are always named in words.
constexpr int kWordsAnomaly = 0;

} // namespace

// The blitz and anomaly times fall back on time, so the class must declare time before them:
// members are initialised in the order of their declaration. The finds are read from the same
// element as the level itself.
SkillLevel::SkillLevel(const GData& element)
    : energy(element.getInt("len")), reward{{element.getInt("lres1"), element.getInt("lres2")},
                                            element.getInt("lexp"),
                                            element.getFloat("lrep")},
      fewestObjects(element.getInt("hdn_num", kDefaultObjects)),
      mostObjects(element.getInt("hdn_num_max", kDefaultObjects)), otherObjects(element.getInt("hdn_num_bg", -1)),
      time(element.getInt("hdn_tmGm")), blitzTime(element.getInt("hdn_tmGm_bl", time)),
      anomalyTime(element.getInt("hdn_tmGm_an", time)), kind(static_cast<Kind>(element.getInt("hdn_kind"))),
      drawsDifferences(element.getBool("hdn_usediff")), anomalyChance(element.getFloat("anomaly")),
      anomalies(element.getIntArray("anomalies")), pointsToAdvance(element.getInt("hdn_score")),
      pointsForWin(element.getInt("hdn_const")), resultFactor(element.getFloat("hdn_div", 1)), finds(element),
      specialItem(element.getInt("lspitem", kNoId)), neededItem{element.getInt("lsneeditem", kNoId),
                                                                element.getInt("lsneeditemnum")} {}

// Drops and artefacts are read once for the whole location, while finds belong to the single skill
// levels.
Location::Location(const GData& element)
    : buttonId(element.getInt("ico", kNoId)), counterId(element.getInt("cnt", kNoId)),
      modeIconId(element.getInt("mode", kNoId)), name(element.getInt("name", kNoId)),
      description(element.getInt("descr", kNoId)), preview(element.getInt("preview", kNoId)),
      taskIcon(element.getInt("genico", kNoId)), opensAt(element.getInt("n")),
      levelsEarly(element.getInt("leveldelta", -1)), price{element.getInt("priceres1"), element.getInt("priceres2")},
      neverDrawn(element.getBool("rnd")), key{element.getInt("needitem", kNoId), element.getInt("needitem_n")},
      scene{element.getInt("scr", kNoId), element.getInt("hdn", kNoId)}, secondScene{element.getInt("addscr", kNoId),
                                                                                     element.getInt("addhdn", kNoId)},
      secondSceneSkill(element.getInt("addminsc")), linked(element.getInt("addloc", -1)),
      linkedKey(element.getInt("addloc_it", kNoId)), resultKey(element.getStr("result")),
      leaderboard(element.getStr("lbrd")), achievement(readAchievement(element)),
      levels(readGroup(element, "level", [](const GData& level) { return SkillLevel(level); })),
      drops(readDrops(element, "ingr")), artefacts(readDrops(element, "addloc_artefact")) {}

// Includes the current level: with five levels and a skill of 3, it holds levels 3 and 4. A
// negative skill counts as 0, and one past the end gives an empty span.
std::span<const SkillLevel> Location::levelsAhead() const {
    return std::span(levels).subspan(static_cast<std::size_t>(std::clamp(progress.skill, 0, countOf(levels))));
}

// Passing kNoAnomaly asks whether there is an anomaly of whatever kind.
bool Location::hasAnomaly(int kind) const {
    return progress.anomaly >= 0 && (kind == kNoAnomaly || kind == progress.anomaly);
}

// Levels already passed do not count, even if they named the item.
bool Location::canGive(int itemId) const {
    return std::ranges::any_of(levelsAhead(), [itemId](const SkillLevel& each) {
        return each.specialItem == itemId || each.finds.mentions(itemId) > 0;
    });
}

// Returns true only when a new mode has been drawn. A mode that the level or the anomaly dictates
// gives false, even if it replaces another. Whenever the mode is set here, blitz is switched off.
bool Location::chooseMode(Random& random, const std::function<bool(SearchMode)>& isPlayable) {
    static constexpr std::array kModes{SearchMode::Words, SearchMode::Icons, SearchMode::Differences};
    if (!level())
        return false;
    const SkillLevel::Kind kind = progress.anomaly == kWordsAnomaly ? SkillLevel::Kind::Words : level()->kind;
    // Kinds 1 to 3 stand for the entries of kModes in order, so 2 gives Icons. With another kind
    // the mode is open and chosen below.
    if (const SearchMode* fixed = elementAt(kModes, minus(static_cast<int>(kind), 1))) {
        progress.mode = *fixed;
        progress.blitz = false;
        return false;
    }
    // Differences has to stay last in kModes, because a level that does not draw it cuts off the
    // end.
    std::vector<SearchMode> choice(kModes.begin(), kModes.end() - (level()->drawsDifferences ? 0 : 1));
    // If no mode is playable, the choice stays whole, so that there is still something to draw
    // from.
    if (std::ranges::any_of(choice, isPlayable))
        std::erase_if(choice, std::not_fn(isPlayable));
    // A mode that is still possible is kept, together with its blitz setting.
    if (contains(choice, progress.mode))
        return false;
    progress.mode = choice[random.below(countOf(choice))];
    progress.blitz = false;
    return true;
}

// Returns whether the skill has risen, which is by one level at most, however many points come in.
bool Location::addPoints(int points) {
    progress.points = plus(progress.points, points);
    if (!level() || progress.points < level()->pointsToAdvance)
        return false;
    const bool advances = progress.skill + 1 < countOf(levels);
    // Surplus points are dropped: at 80 of 100, a gain of 50 starts the next level at 0, not 30.
    // On the last level the points stop at the threshold.
    progress.points = advances ? 0 : level()->pointsToAdvance;
    progress.skill += advances ? 1 : 0;
    return advances;
}

std::vector<int> Location::takeSpecialItems() {
    std::vector<int> items;
    // A reference, so the loop itself records what has been taken, and a second call returns
    // nothing until the skill rises. From 1 with a skill of 3, it takes levels 1 to 3 and stops at
    // 4.
    int& next = progress.nextSpecial;
    for (next = std::max(next, 0); next <= progress.skill && next < countOf(levels); ++next)
        items.push_back(elementAt(levels, next)->specialItem);
    return items;
}

} // namespace tessarine::viewer::economy
