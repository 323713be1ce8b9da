#pragma once

#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/social/cloud/CloudContext.h"
#include "viewer/social/common/JsonView.h"
#include "viewer/social/common/SaveRecord.h"

namespace tessarine::viewer::social {

/// Keeps the options at the backend. A record replaces the local options when it has come further by the value that
/// "cloud_major" names; when the backend knows two records of the player, one is chosen and the other given up.
class SaveSync {
public:
    /// What must follow an answer.
    enum class Next { Nothing, Resolve };
    static constexpr std::int64_t kLeastSecondsBetweenSaves = 15;

    explicit SaveSync(CloudContext& cloud) : m_cloud(cloud) {}

    void readSettings();
    void addEvent(std::string name, IAnalytics::Parameters parameters);

    [[nodiscard]] CloudStep stateParseLoad() const;
    [[nodiscard]] Next onLoadAnswer(const JsonView& result);
    [[nodiscard]] CloudStep stateParseSave(bool forced);
    [[nodiscard]] Next onSaveAnswer(const JsonView& result);
    /// Chooses between two records, and without "auto_apply" asks the player before it goes on.
    [[nodiscard]] CloudStep stateParseResolve();
    [[nodiscard]] CloudStep stateParseApplyServer();
    void onResolveAnswer(const JsonView& result) const;
    /// Applies the record that was compared last, whatever came of that.
    void applyLoadedRecord();

private:
    struct Record {
        std::string data;
        std::string objectId;
    };
    struct Choice {
        /// Null when neither record parses.
        GDataPtr tree;
        std::string objectId;
        std::string discardedId;
    };
    struct GCloudEvent {
        std::string name;
        IAnalytics::Parameters parameters;
    };

    [[nodiscard]] bool checkIsArray(const JsonView& result) const;
    void keepBothRecords(const JsonView& result);
    void onSingleRecord(const JsonView& record);
    [[nodiscard]] bool CheckIfApplyNeed(GDataPtr record);
    /// False, after "clouderrst", when the options could not be replaced.
    [[nodiscard]] bool Apply();
    void applyPatch(const std::string& patch) const;
    void storeUserId(const std::string& id) const;
    [[nodiscard]] Standing standingOf(const GData* record) const;
    void writeGame(JsonWriter& body, bool withMarket) const;
    void writeEvents(JsonWriter& body) const;

    CloudContext& m_cloud;
    std::string m_gameName;
    std::string m_majorPath;
    bool m_autoApply = true;

    /// Saves wait for it, or they would overwrite a record that was never seen.
    bool m_loaded = false;
    std::optional<std::pair<Record, Record>> m_conflict;
    std::optional<Choice> m_choice;
    GDataPtr m_applyTree;
    /// Came with a load, and is applied after the record.
    std::string m_patch;

    std::int64_t m_lastSave = 0;
    std::vector<GCloudEvent> m_events;
    /// What the last save carried.
    std::size_t m_eventsSent = 0;
    bool m_patchFlagSent = false;
};

} // namespace tessarine::viewer::social
