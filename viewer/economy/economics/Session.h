#pragma once

#include "viewer/economy/economics/rules/Collections.h"
#include "viewer/economy/economics/rules/Location.h"

#include <set>

namespace tessarine::viewer::economy {

/// At the end of the state of a window that offers a game for which the player lacks the energy.
inline constexpr const char* kLacksEnergy = "_energy";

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

/// A game that has begun and not ended yet.
struct Play {
    GameRef game;
    /// The energy that its end takes.
    int cost = 0;
    /// The screen on which it was begun, and its own.
    int origin = kNoId;
    int screen = kNoId;
    /// Of a location: what chooses the objects to find.
    int listId = kNoId;
    /// The game that drives an anomaly away from the location.
    bool isAnomalyGame = false;
    /// The current player has not begun it, so it neither costs nor gives him anything.
    bool isAnothers = false;
    /// On the map itself, which has been shown anew since. It may never be ended.
    bool isLeft = false;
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
    /// The player has it already, and only its animation is still to come.
    bool isPaid = false;
};

/// A collection item on its way to its collection.
struct PendingFind {
    CollectionItem item;
    int flyerId = kNoId;
    /// It is there already, and only to be shown.
    bool isCollected = false;
};

/// What of a session is the current player's. Another one begins without any of it.
struct PlayersSession {
    /// The location that the last command was about, and the last one whose window was asked for.
    int location = -1;
    int shownLocation = -1;

    Outcome outcome;
    int lastPlayAnomaly = kNoAnomaly;
    int lastSpecialItem = kNoId;
    bool skillLevelUp = false;
    std::optional<PendingReward> pendingReward;
    std::vector<PendingFind> pendingFinds;
    /// These two come from a run of the game that has ended, so no animation will ask for them.
    bool spoilsLeftBehind = false;
    int lastSoldCollection = kNoId;

    /// These two are presented once the map is shown again: the game that has ended, and what new levels have paid.
    std::optional<GameRef> delayedResult;
    std::optional<Price> unseenLevelReward;
};

/// What an economy remembers while the game runs, across screens and new initialisations. Only the game in progress and
/// the spoils that wait for their animations are saved.
struct Session : PlayersSession {
    /// A click in the list of collections: on one of a row's items, or else on its reward.
    struct CollectionClick {
        int collection = -1;
        std::optional<int> position;
    };

    /// The parameter that names the window which has shown a location or a monster last, and who asked for that.
    std::string_view placeWindow;
    Handle<GObject> placeAsker;
    /// A window shows the place in "param", or a command has taken that for something else. Nobody has set it since.
    bool isParamUsed = false;
    /// What the games take that the windows of a location and of a monster offer.
    int locationEnergy = 0;
    int monsterEnergy = 0;
    std::vector<ShownItem> previewCells;
    std::optional<Play> play;
    /// Where the last game was begun, and the screen that was asked for when it ended.
    int origin = kNoId;
    int returnScreen = kNoId;

    /// The item of the last item window, and the collection of the charger window.
    int collectionItem = kNoId;
    int chargedCollection = -1;
    /// What was hidden of that window's lines, since they would have offered the chargers of another collection.
    std::set<int> hiddenParts;

    std::optional<CollectionClick> delayedClick;
    int delayedArtefacts = -1;

    std::int64_t lastScorePost = 0;
    bool oneLevelCheat = false;
};

} // namespace tessarine::viewer::economy
