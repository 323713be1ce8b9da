#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/social/cloud/CloudContext.h"
#include "viewer/social/common/JsonView.h"
#include "viewer/social/common/SaveRecord.h"

#include <map>

namespace tessarine::viewer::social {

/// What this run knows of its players' records at the backend. It outlives a reload of the game.
struct KnownRecords final : IGService {
    /// By "objectId", or by the player's index before there is one.
    std::map<std::string, KnownRecord> records;
    /// The game has asked for a record, so those of its other players are looked up too.
    bool isLoadWanted = false;
    /// Scripts set the "username", so that a record can be found by it.
    bool areNamed = false;
};

/// Keeps the options at the backend. A record replaces the local options when it has come further by the value that
/// "cloud_major" names; when the backend knows two records of the player, one is chosen and the other given up. Answers
/// count only for the player who was there when they were asked for.
class SaveSync {
public:
    /// What must follow an answer.
    enum class Next { Nothing, Resolve };
    static constexpr std::int64_t kLeastSecondsBetweenSaves = 15;

    explicit SaveSync(CloudContext& cloud);

    void readSettings();
    void addEvent(std::string name, IAnalytics::Parameters parameters);

    /// The game may end at any moment, so its saves wait for nothing.
    void setHurried(bool isHurried) { m_isHurried = isHurried; }
    /// Whether a save must wait for a look at the player's record. That is tried at most once in the saves' interval.
    [[nodiscard]] bool mustLoadFirst();
    [[nodiscard]] CloudStep stateParseLoad();
    /// However it went. A save that has waited for it looks no further.
    void noteLoadEnded();
    [[nodiscard]] Next onLoadAnswer(const JsonView& result);
    [[nodiscard]] CloudStep stateParseSave(bool forced);
    [[nodiscard]] Next onSaveAnswer(const JsonView& result);
    /// Chooses between two records, and without "auto_apply" asks the player before it goes on.
    [[nodiscard]] CloudStep stateParseResolve();
    [[nodiscard]] CloudStep stateParseApplyServer();
    void onResolveAnswer(const JsonView& result);
    /// Applies the record that was compared last, whatever came of that.
    void applyLoadedRecord();
    /// The player goes on with the game of this device.
    void declineRecord();

private:
    struct Record {
        std::string data;
        std::string objectId;
    };
    /// Waits to be applied.
    struct Offer {
        GDataPtr tree;
        CloudPlayer player;
    };
    struct Choice {
        /// Null when neither record parses.
        GDataPtr tree;
        GDataPtr discardedTree;
        std::string objectId;
        std::string discardedId;
        CloudPlayer player;
    };
    struct GCloudEvent {
        std::string name;
        IAnalytics::Parameters parameters;
    };

    [[nodiscard]] KnownRecord& known() const { return knownTo(m_cloud.player()); }
    [[nodiscard]] KnownRecord& knownTo(const CloudPlayer& player) const;
    /// What the server has just said of the current player's record.
    void learn(KnownRecord record) const;
    /// Whatever is answered now is meant for that player's question.
    [[nodiscard]] bool isAnotherAsked() const;
    /// What may not be replaced is looked up again.
    void forgetUnsettled() const;
    /// Not while the "username" is still that of the last player, or nobody's in a game that names its players: the
    /// record that the server finds would be another's.
    [[nodiscard]] bool canBeFound() const;
    [[nodiscard]] bool isAskerPlaying() const { return m_asker == m_cloud.player(); }
    [[nodiscard]] bool checkIsArray(const JsonView& result) const;
    [[nodiscard]] static Record recordOf(const JsonView& served);
    /// Nothing follows when another player has taken over.
    [[nodiscard]] Next keepBothRecords(const JsonView& result);
    void onSingleRecord(const std::string& data);
    [[nodiscard]] bool CheckIfApplyNeed(const GDataPtr& record);
    /// False, after "clouderrst", when the options could not be replaced.
    [[nodiscard]] bool Apply();
    void applyPatch(const std::string& patch) const;
    /// Which change of this device it was, or 0 once the backend has heard of it.
    void notePatch(int change) const;
    void storeUserId(const CloudPlayer& player, const std::string& id) const;
    /// The game here stays, with what was bought or won in the record.
    void goOnAfter(const GDataPtr& record) const;
    void noteStored() const;
    [[nodiscard]] bool mustAsk(const char* question) const;
    [[nodiscard]] Standing ownStanding() const;
    void writeGame(JsonWriter& body, bool withMarket) const;
    void writeEvents(JsonWriter& body) const;

    CloudContext& m_cloud;
    KnownRecords& m_known;
    std::string m_gameName;
    std::string m_majorPath;
    bool m_autoApply = true;
    bool m_isHurried = false;

    /// Whose request is under way.
    CloudPlayer m_asker;
    CloudPlayer m_lastLoader;
    std::int64_t m_lastLoad = 0;
    std::optional<std::pair<Record, Record>> m_conflict;
    std::optional<Choice> m_choice;
    Offer m_offer;
    /// The save of a player who has declined the backend's record. If that comes back beside it, this one stays.
    std::string m_chosenContent;
    /// Came with a load, and is applied after the record.
    std::string m_patch;

    std::int64_t m_lastSave = 0;
    std::vector<GCloudEvent> m_events;
    /// What the last save carried.
    std::size_t m_eventsSent = 0;
};

} // namespace tessarine::viewer::social
