#pragma once

#include "viewer/economy/economics/rules/Finds.h"
#include "viewer/economy/items/ItemInfo.h"

namespace tessarine::viewer::economy {

inline constexpr int kNoAnomaly = -1;

/// How the objects to find are shown. The numbers are those of the hidden-object list.
enum class SearchMode { Undrawn = -1, Words = 1, Icons = 3, Differences = 5 };

/// What a win pays.
struct Reward {
    Price price;
    int exp = 0;
    float rep = 0;
};

/// An "anomaly" element. Its three shares are of a play's cost and rewards.
struct AnomalyKind {
    int textId = kNoId;
    /// What banishes it.
    int item = kNoId;
    int screen = kNoId;
    float energyShare = 0;
    float expShare = 0;
    float res1Share = 0;
};

/// A "level" element of a location.
struct SkillLevel {
    enum class Kind { Random = 0, Words = 1, Icons = 2, Differences = 3 };

    explicit SkillLevel(const GData& element);

    int energy;
    Reward reward;
    int fewestObjects;
    int mostObjects;
    /// Shown beside those to find; negative leaves that to the list.
    int otherObjects;
    int time;
    int blitzTime;
    int anomalyTime;
    Kind kind;
    bool drawsDifferences;
    float anomalyChance;
    std::vector<int> anomalies;
    int pointsToAdvance;
    /// Below 1 a win gives the game's result times `resultFactor`.
    int pointsForWin;
    float resultFactor;
    FindTable finds;
    int specialItem;
    ItemInfo::Ingredient neededItem;
};

/// What the player has done at a location.
struct LocationProgress {
    int skill = 0;
    /// As it was saved. The game may have had more skill levels then.
    int reachedSkill = 0;
    /// The next skill level whose special item is due.
    int nextSpecial = -1;
    int points = 0;
    bool unlocked = false;
    int anomaly = kNoAnomaly;
    /// The anomaly of a win, until its reward is paid.
    int beatenAnomaly = kNoAnomaly;
    SearchMode mode = SearchMode::Words;
    bool blitz = false;
    int plays = 0;
};

/// A "loc_hid" element: a hidden-object scene on the map.
struct Location {
    /// Where a play takes place.
    struct Scene {
        int screen = kNoId;
        int listId = kNoId;
    };

    explicit Location(const GData& element);

    /// What saved games call it: its name, or else what it plays.
    [[nodiscard]] int rowName() const { return name >= 0 ? name : sceneName(); }
    /// The list or the screen, as a negative number.
    [[nodiscard]] int sceneName() const { return ~(scene.listId >= 0 ? scene.listId : scene.screen); }
    /// Null when the saved skill level is not one of its own.
    [[nodiscard]] const SkillLevel* level() const { return elementAt(levels, progress.skill); }
    /// Its skill level and those above it.
    [[nodiscard]] std::span<const SkillLevel> levelsAhead() const;
    /// An update of the game that asks for a higher level shuts nothing that the player has bought or played.
    [[nodiscard]] bool isOpen(int playerLevel) const {
        return playerLevel >= opensAt || progress.unlocked || progress.plays > 0;
    }
    /// Whether the player is near enough to its level to buy it, or has it.
    [[nodiscard]] bool isInReach(int playerLevel) const {
        return isOpen(playerLevel) || minus(opensAt, playerLevel) <= levelsEarly;
    }
    [[nodiscard]] bool hasPrice() const { return price.res1 > 0 || price.res2 > 0; }
    [[nodiscard]] bool hasAnomaly(int kind) const;
    [[nodiscard]] bool canGive(int itemId) const;

    /// Settles the mode of the next play, and tells whether that took a draw. Only a mode that can be played is drawn,
    /// and kept, unless none can.
    bool chooseMode(Random& random, const std::function<bool(SearchMode)>& isPlayable);
    /// Tells whether they led to the next skill level.
    bool addPoints(int points);
    /// The special items of the skill levels reached since the last call.
    [[nodiscard]] std::vector<int> takeSpecialItems();

    int buttonId;
    int counterId;
    int modeIconId;
    int name;
    int description;
    int preview;
    int taskIcon;
    int opensAt;
    int levelsEarly;
    Price price;
    bool neverDrawn;
    ItemInfo::Ingredient key;
    Scene scene;
    Scene secondScene;
    int secondSceneSkill;
    int linked;
    int linkedKey;
    /// The player value in which the game leaves its result.
    std::string resultKey;
    std::string leaderboard;
    Achievement achievement;
    std::vector<SkillLevel> levels;
    std::vector<Drop> drops;
    std::vector<Drop> artefacts;
    LocationProgress progress;
};

} // namespace tessarine::viewer::economy
