/*
 * Builds the rules in layers, each of which may overwrite the one before: the defaults of the
 * struct, the variant's kinship, a preset, the override keys, the goal keys, and last the limits
 * that the rest of the game relies on. A key that is missing from the parameters therefore leaves
 * what the layers below it chose. A skill level works on the parameters and not on finished rules,
 * so it counts only for a read that comes after it.
 */
#include "viewer/games/match3/rules/Rules.h"

#include "viewer/core/scene/LevelValue.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

// The values are those of the "rules" parameter, so they have to stay as they are. A number
// without an enumerator matches no case of the switch and leaves the rules as they were.
enum class Preset { Default = 0, SumOfTen = 1, Swap = 2, TapGroup = 3, Path = 4 };

constexpr int kWholeBoard = 100;

// Each case assigns a whole new Rules, so a field that it does not name goes back to its default
// in the struct. TapGroup, for one, ends with 1 type and 3 numbers, whatever "nTypes" and "nNums"
// said; those count only when no case matches.
void applyPreset(Rules& rules, Preset preset, const Variant& variant) {
    // For chains that the player draws and releases: it turns off following the pointer and
    // committing at once, which are both on by default. The sum has to be passed as -1 to be off,
    // since its default is 10.
    const auto chain = [](Kinship kinship, int minTokens, int maxTokens, int sum = -1) {
        return ChainRules{.kinship = kinship,
                          .minTokens = minTokens,
                          .maxTokens = maxTokens,
                          .sum = sum,
                          .dragsHead = false,
                          .commitsAtOnce = false};
    };
    // Keeps the kinship that the variant chose, as the assignments below replace every field. Only
    // Default and Swap use it; the other presets name their own.
    const Kinship usualKinship = rules.groupKinship;
    const GoalRules clearTheBoard{.clearPercent = kWholeBoard, .cells = false};
    switch (preset) {
    case Preset::SumOfTen:
        rules = {.numbers = 10,
                 .chain = chain(Kinship::Any, 2, 10, 10),
                 .swap = false,
                 .groupKinship = Kinship::Any,
                 .minGroup = 2,
                 .collapses = variant.sumsCollapse,
                 .goals = clearTheBoard};
        break;
    case Preset::Default:
    // A move is exactly two tokens. The chain is written out without the helper, so it keeps the
    // defaults that commit it at once and let the token follow the pointer.
    case Preset::Swap:
        rules = {.numbers = 6,
                 .chain = {.minTokens = 2, .maxTokens = 2, .sum = -1},
                 .decrement = false,
                 .remove = true,
                 .groupKinship = usualKinship,
                 .reach = Reach::Lines,
                 .startsWithoutMatch = true,
                 .cascades = true,
                 .refills = true,
                 .wearsLayers = true};
        break;
    case Preset::TapGroup:
        rules = {.chain = chain(Kinship::Number, 1, 1),
                 .swap = false,
                 .decrement = false,
                 .remove = true,
                 .groupKinship = Kinship::TypeAndNumber,
                 .collapses = true,
                 .wearsLayers = true,
                 .goals = clearTheBoard};
        break;
    case Preset::Path:
        rules = {.types = 5,
                 .numbers = 6,
                 .chain = chain(Kinship::TypeOrNumber, 1, 1024),
                 .swap = false,
                 .decrement = false,
                 .remove = true,
                 .groupKinship = Kinship::TypeOrNumber,
                 .reach = Reach::Chain,
                 .startsWithoutMatch = true,
                 .refills = true,
                 .wearsLayers = true};
        // The helper leaves the pause at -1, which is none. Here a complete chain commits by
        // itself two seconds after the last press.
        rules.chain.pause = 2000;
        break;
    }
}

/// A key that is missing or below 0 changes nothing.
template <typename Field>
void take(const GData& params, std::string_view key, Field& field) {
    // The -1 stands for a missing key, so an override cannot store a negative value. To lift a
    // limit of the chain a designer writes 0, which counts as none just as well.
    const int value = params.getInt(key, -1);
    if (value < 0)
        return;
    // A flag is on only for exactly 1; a 2 turns it off. An enumeration takes the number
    // unchecked, even one that has no enumerator.
    if constexpr (std::is_same_v<Field, bool>)
        field = value == 1;
    else
        field = static_cast<Field>(value);
}

void applyOverrides(Rules& rules, const GData& params, const Variant& variant) {
    take(params, "numTokenTypes", rules.types);
    // With one type for all tokens any path would be a move, unless its numbers have to rise, fall or add up. A
    // designer can still choose that below.
    const bool hasNumberRule = params.getInt("sel1MonoNum") == 1 || params.getInt("sel1MaxSumNum") > 0;
    // This has to come after the number of types is known and before the two kinship keys are
    // read. With the Path preset and "numTokenTypes" 1, both kinships turn from TypeOrNumber into
    // Number; a "sel1Condition" of 3 then puts that of the chain back.
    for (Kinship* shared : {&rules.chain.kinship, &rules.groupKinship}) {
        if (rules.types <= 1 && !hasNumberRule && *shared == Kinship::TypeOrNumber)
            *shared = Kinship::Number;
    }
    take(params, "numTokenNums", rules.numbers);
    take(params, "numNodeTypes", rules.layers);
    take(params, "numBomb", rules.bomb);
    take(params, "numCross", rules.cross);
    // For a variant without traps the key is ignored, and the trap stays at kNoNumber, which no
    // token number equals in isTrap. Static tokens work the same way.
    if (variant.hasTraps)
        take(params, "numTrap", rules.trap);
    if (variant.hasStatics)
        take(params, "numStatic", rules.fixed);
    take(params, "sel1Condition", rules.chain.kinship);
    take(params, "sel1MonoNum", rules.chain.monotonic);
    take(params, "sel1MinTokens", rules.chain.minTokens);
    take(params, "sel1MaxTokens", rules.chain.maxTokens);
    take(params, "sel1Time", rules.chain.pause);
    take(params, "sel1MaxSumNum", rules.chain.sum);
    take(params, "moveSnakeHead", rules.chain.dragsHead);
    take(params, "endSel1", rules.chain.commitsAtOnce);
    take(params, "sel1Swap", rules.swap);
    take(params, "sel1Dec", rules.decrement);
    take(params, "sel1Del", rules.remove);
    take(params, "sel1DelCondition", rules.groupKinship);
    take(params, "sel1DelType", rules.reach);
    take(params, "sel1DelNumMin", rules.minGroup);
    take(params, "needNoMatch", rules.startsWithoutMatch);
    take(params, "needAftermatch", rules.cascades);
    take(params, "needBirth", rules.refills);
    take(params, "needAddMatch", rules.refillMakesMove);
    take(params, "needCollapse", rules.collapses);
    take(params, "incNodeTypes", rules.wearsLayers);
}

void applyGoals(GoalRules& goals, const GData& params, const Variant& variant) {
    take(params, "goalClear", goals.clearPercent);
    take(params, "goalCells", goals.cells);
    take(params, "goalDropStatic", goals.dropStatics);
    if (variant.countsDown) {
        take(params, "goalRemoveNum", goals.removeNumber);
        take(params, "goalScore", goals.score);
    }
    // The list is replaced as a whole, without the test for a missing key that the other goals
    // get.
    goals.tokens = params.getIntArray("goalTokens");
    // A single entry of 0 or less stands for no token goal. A longer list is kept, zeros included.
    if (goals.tokens.size() == 1 && goals.tokens.front() < 1)
        goals.tokens.clear();
}

} // namespace

Rules Rules::read(const GData& params, const Variant& variant) {
    Rules rules;
    rules.types = params.getInt("nTypes", rules.types);
    rules.numbers = params.getInt("nNums", rules.numbers);
    take(params, "sel1Condition", rules.chain.kinship);
    rules.groupKinship = variant.groupsByType ? Kinship::TypeAndNumber : Kinship::Number;
    applyPreset(rules, static_cast<Preset>(params.getInt("rules")), variant);
    if (params.getBool("override"))
        applyOverrides(rules, params, variant);
    if (params.getBool("override_goal"))
        applyGoals(rules.goals, params, variant);
    // The limits come last because a preset or an override may have set any value: 0 types become
    // 1, and 300 numbers become 256.
    rules.types = std::clamp(rules.types, 1, kMostNumbers);
    rules.setNumbers(rules.numbers);
    // A group of none would be found everywhere, for ever.
    rules.minGroup = std::max(rules.minGroup, 1);
    return rules;
}

void Rules::setNumbers(int count) {
    numbers = std::clamp(count, 1, kMostNumbers);
}

// With 6 numbers, a bomb of 4 and a trap of 5 this gives 0, 1, 2 and 3. The list is never empty,
// so callers may take its front or pick from it without a test.
std::vector<int> Rules::ordinaryNumbers() const {
    std::vector<int> ordinary;
    for (int number = 0; number < numbers; ++number) {
        if (isOrdinary(number))
            ordinary.push_back(number);
    }
    return ordinary.empty() ? std::vector{0} : ordinary;
}

void applySkillLevel(GData& params, std::initializer_list<SkillKey> keys) {
    const GDataGroup levels = params.findGroup("skilllevel");
    const int chosen = params.getInt("rules_preset", -1);
    // A choice that is missing, negative or past the last level gives no level.
    const GData* level = chosen >= 0 && chosen < std::ssize(levels) ? levels[chosen].get() : nullptr;
    // Every listed key is set, with or without a level, so that nothing of a level chosen earlier
    // stays behind.
    for (const SkillKey& key : keys)
        setForLevel(params, key.name, level ? level->getStr(key.name, key.fallback) : "", Setter::Skill);
}

} // namespace tessarine::viewer::match3
