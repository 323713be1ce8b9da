#pragma once

#include "viewer/economy/economics/rules/Location.h"

namespace tessarine::viewer::economy {

/// One skill level of a monster.
struct MonsterLevel {
    explicit MonsterLevel(const GData& element);
    /// What a battle costs a player with this much energy at most.
    [[nodiscard]] int cost(int maxEnergy) const;

    int energy;
    int energyPercent;
    Reward reward;
    int pointsToAdvance;
    int pointsForWin;
    int pointsForLoss;
    int text;
    FindTable finds;
    int health;
    int startHealth;
    int regeneration;
    int time;
    int turns;
    int tokenKinds;
};

/// How far the player has come against a monster.
struct MonsterProgress {
    int skill = 0;
    int highestSkill = 0;
    /// The highest skill level at which a battle was won.
    int highestWon = -1;
    int points = 0;
    /// The number of the fight with it, from its start until one of the two has won or the monster is driven off;
    /// 0 without one. The player may have left it meanwhile.
    int fight = 0;
    /// The first two as they were saved. The game may have had more skill levels then.
    int reachedSkill = 0;
    int reachedHighest = 0;
};

/// A "monster" element: a battle on the map.
class Monster {
public:
    explicit Monster(const GData& element);

    /// What saved games call it: its name, or else its screen, as a negative number.
    [[nodiscard]] int rowName() const { return name >= 0 ? name : sceneName(); }
    [[nodiscard]] int sceneName() const { return ~screen; }
    [[nodiscard]] int levelCount() const;
    /// Nothing for a skill level that is not one of its own.
    [[nodiscard]] std::optional<MonsterLevel> levelAt(int skill) const;
    [[nodiscard]] std::optional<MonsterLevel> level() const { return levelAt(progress.skill); }
    /// The lists of its skill levels; a series has one for all of its levels.
    [[nodiscard]] std::vector<const FindTable*> findTables() const;
    /// How often its skill level and those above name an item.
    [[nodiscard]] int mentions(int itemId) const;
    /// Battles far below the highest level find less.
    [[nodiscard]] float findFactor() const;
    /// Both tell whether the skill level changed.
    bool scoreWin();
    bool scoreLoss();

    int buttonId;
    int name;
    int screen;
    int shownFrom;
    int hiddenFrom;
    /// What drives it off without a battle.
    ItemInfo::Ingredient repellent;
    int battleId;
    std::array<int, 3> boardIds;
    int winWindowId;
    int winTextId;
    std::string leaderboard;
    bool replaysGiveExp;
    std::vector<Drop> drops;
    MonsterProgress start;
    MonsterProgress progress;

private:
    /// Levels that grow by steps. Each is worked out when it is needed, so their number costs nothing.
    struct Series {
        explicit Series(const GData& element);
        [[nodiscard]] MonsterLevel at(int index) const;

        MonsterLevel first;
        int count;
        int energyStep;
        int mostEnergy;
        int res1Step;
        int safePeriod;
    };

    std::vector<MonsterLevel> m_levels;
    Series m_series;
};

/// The index of a monster that can give an item, the likelier the more often it does; -1 without one.
[[nodiscard]] int pickMonsterForItem(std::span<const Monster> monsters, int itemId, Random& random);

} // namespace tessarine::viewer::economy
