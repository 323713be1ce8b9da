#pragma once

#include "viewer/economy/economics/rules/Collections.h"
#include "viewer/economy/economics/rules/Location.h"

namespace tessarine::viewer::economy {

/// A cell of a table of finds.
struct ShownItem {
    int id = kNoId;
    bool ofCollection = false;
    int count = 1;
};

/// A location or a monster.
struct GameRef {
    friend bool operator==(GameRef, GameRef) = default;

    int index = -1;
    bool isMonster = false;
};

/// How the last play or battle ended.
struct Outcome {
    bool won = false;
    /// Of the skill level that was played, without extras.
    Reward reward = {};
    std::vector<int> collectionItems = {};
    std::vector<int> inventoryItems = {};
    /// Ingredients and artefacts.
    std::vector<int> drops = {};
};

/// A win that has not been paid yet.
struct PendingReward {
    GameRef game;
    Reward reward;
    /// The skill level that was played. At a location it also decides on the next anomaly.
    int skill = 0;
};

/// A collection item on its way to its collection.
struct PendingFind {
    CollectionItem item;
    int flyerId = kNoId;
};

/// What an economy remembers while the game runs, across screens and new initialisations. Only the spoils that wait for
/// their animations are saved.
struct Session {
    /// The window that opens once the map is shown again.
    struct DelayedResult {
        GameRef game;
        int delayMs = 0;
    };
    /// A click in the list of collections: on one of a row's items, or else on its reward.
    struct CollectionClick {
        int collection = -1;
        std::optional<int> position;
    };

    /// The location that the last command was about, and the last one whose window was asked for.
    int location = -1;
    int shownLocation = -1;
    std::vector<ShownItem> previewCells;
    /// Taken when the game in progress ends.
    int playCost = 0;
    /// The screen that the last play or battle has asked for.
    int gameScreen = kNoId;

    Outcome outcome;
    int lastPlayAnomaly = kNoAnomaly;
    int lastSpecialItem = kNoId;
    bool skillLevelUp = false;
    std::optional<PendingReward> pendingReward;
    std::vector<PendingFind> pendingFinds;
    /// These two come from a run of the game that has ended, so no animation will ask for them.
    bool spoilsLeftBehind = false;

    /// The item of the last item window, and the collection of the charger window.
    int collectionItem = kNoId;
    int chargedCollection = -1;
    int lastSoldCollection = kNoId;

    std::optional<DelayedResult> delayedResult;
    std::optional<CollectionClick> delayedClick;
    int delayedArtefacts = -1;
    /// Effects that have ended and whose listeners have not heard of it.
    std::vector<ItemInfoPtr> endedEffects;

    std::int64_t lastScorePost = 0;
    bool oneLevelCheat = false;
};

} // namespace tessarine::viewer::economy
