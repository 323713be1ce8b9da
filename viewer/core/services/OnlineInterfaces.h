#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/services/ServiceInterfaces.h"

// What the core, the games and the economy ask of the online side. A game runs without any of them. An object that is
// not also a `GObject` by its interface publishes itself as `singletons.gameCenter = {this, lifeToken()}`.

namespace tessarine::viewer {

/// The platform's game service, in `singletons.gameCenter`.
class IGameCenter {
public:
    static constexpr int kComplete = 100;

    virtual ~IGameCenter() = default;
    /// Neither report changes the parameters that the game has set for one of its own.
    virtual void reportAchievement(const std::string& name, int percent) = 0;
    virtual void reportScore(std::int64_t score) = 0;

    /// The player's tick, on every screen.
    virtual void advance(int /*elapsedMs*/) {}
    virtual void saveToCloud() {}
    /// The window is active again; the player may have signed in or out meanwhile.
    virtual void checkLogin() {}
};

/// Reminders that bring the player back, in `singletons.notification`.
class INotification : public GObject {
public:
    /// Its title and message are parts of text rows.
    struct Reminder {
        int number = 1;
        std::int64_t delaySeconds = 0;
        int titleRow = kNoId;
        int titlePart = 0;
        int messageRow = kNoId;
        int messagePart = 0;
        int eventData = -1;
    };

    using GObject::GObject;
    /// As the state "set" does, but the parameters stay as the game has set them.
    virtual void plan(const Reminder& reminder) = 0;
    virtual void EraseNotification(const std::string& message, const std::string& title) = 0;
    /// Starts counting anew.
    virtual void onOptionsCreate() {}
};

/// The cloud backend, in `singletons.cloud`. Its parameter "level" names the leaderboard.
class ICloud : public GObject {
public:
    /// The states in which it saves.
    enum class SaveState { Save = 4, SaveAfterPurchase = 14 };

    using GObject::GObject;
    /// The economy whose balances go with saves and votes.
    virtual void setEconomy(GObject& economy) = 0;
    /// Queues the event "purchase" for the next save.
    virtual void addPurchaseEvent(const IAnalytics::Parameters& parameters) = 0;
    /// The player's tick, on every screen.
    virtual void advance(int /*elapsedMs*/) {}
    /// The game is closing: a save that waits for its turn gets it as soon as the server has answered, for a moment.
    virtual void finishSaves() {}
};

/// Something that the player did, for a social network's timeline. An empty text is left out.
struct Story {
    std::string action;
    std::string objectName;
    std::string objectUrl;
    std::string userMessage = {};
    std::string imageUrl = {};
    bool explicitlyShared = true;
};

/// The Facebook object, in `singletons.facebook`.
class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual void logEventCustom(const std::string& name, const IAnalytics::Parameters& parameters) = 0;
    /// Only a forced post may ask the player to log in.
    virtual void stPostStory(const Story& story, bool forced) = 0;
};

/// Friends, gifts and wishes. Its users find it by an id among their parameters: `getParamObject<ISocialLayer>`.
class ISocialLayer : public GObject {
public:
    /// Both take the item's id from the parameter "param".
    enum class ItemState { Gift = 12, Wish = 22 };

    using GObject::GObject;
    virtual void postScore(std::int64_t score) = 0;
    /// Through the linked Facebook object, which may ask the player to log in; nothing without one.
    virtual void stPostStory(const Story& story) = 0;
    /// Puts the gift tables' cursors on an item, with `refresh` after filling them anew.
    virtual void scrollToGift(int itemId, bool refresh) = 0;
};

/// The platform's attribution tracker, among the engine's services. The desktop has none.
class IAttributionTracker {
public:
    virtual ~IAttributionTracker() = default;
    virtual void trackAction(const std::string& action, double amount, const std::string& currency,
                             const std::string& reference) = 0;
};

} // namespace tessarine::viewer
