#pragma once

#include "viewer/games/hiddenobject/list/GameTime.h"
#include "viewer/games/hiddenobject/list/ListSettings.h"

namespace tessarine::viewer {
class GHiddenObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// What a game leaves behind: results and records in the options, and the analytics event of a hint.
class ListResults {
public:
    ListResults(const GObject& list, const ListSettings& settings) : m_list(list), m_settings(settings) {}

    void saveOptions(const Score& score, int foundCount, const GameTime& time) const;
    void saveTimeSpent(const GameTime& time) const;

    /// 0 for a game without an id.
    [[nodiscard]] int session() const;
    void setSession(int number) const;

    void clearUnfound();
    /// Notes how many objects are left and, once in a game, which when they are one or two.
    void recordUnfound(const std::vector<GHiddenObject*>& left);
    void sendFlurryEventHintUsed(int actionType, const GameTime& time) const;

private:
    [[nodiscard]] std::string gameId() const { return m_list.getParamStr("game_id"); }
    [[nodiscard]] bool storesResults() const;
    [[nodiscard]] std::string resultKey(std::string_view name) const;
    /// Among the player's values, or with "prof" 0 the global ones.
    [[nodiscard]] int read(const std::string& key) const;
    void write(const std::string& key, const std::string& value) const;
    void write(const std::string& key, int value) const { write(key, std::to_string(value)); }
    void writeWithCopy(const std::string& name, int value) const;
    [[nodiscard]] bool hasResult(const std::string& name) const;
    /// Gives by how much the record was beaten.
    int writeRecord(std::string_view name, int value) const;

    const GObject& m_list;
    const ListSettings& m_settings;
    bool m_unfoundRecorded = false;
};

} // namespace tessarine::viewer::hidden
