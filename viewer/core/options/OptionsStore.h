#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Text.h"

#include <optional>
#include <set>

namespace tessarine::viewer {

/// What a game remembers: global values at dotted paths, and the same for each named player below "p0", "p1" and so on.
/// Getters give their default for a value that is missing or empty.
class OptionsStore {
public:
    /// The tag of a player's element once he is gone. It stays in the file, where it can still be got back by hand.
    static constexpr const char* kGonePlayer = "deleted";
    /// The player's element that tells which of his changes a cloud has. His next game goes on from it under the next
    /// number, or the cloud would give him back the old one, which has come further.
    static constexpr const char* kCloud = "cloud";
    static constexpr const char* kGameNumber = "game";

    virtual ~OptionsStore() = default;
    [[nodiscard]] GData& getData() { return m_values->tree; }
    [[nodiscard]] const GData& getData() const { return m_values->tree; }

    [[nodiscard]] std::string getStr(std::string_view path, std::string_view fallback = {}) const;
    [[nodiscard]] int getInt(std::string_view path, int fallback = 0) const;
    /// Unlike all others, the 64-bit getters give 1 by default.
    [[nodiscard]] std::int64_t getInt64(std::string_view path, std::int64_t fallback = 1) const;
    [[nodiscard]] bool getBool(std::string_view path) const { return getStr(path) == "1"; }
    void setStr(std::string_view path, std::string_view value);
    void setInt(std::string_view path, int value) { setStr(path, std::to_string(value)); }
    void setInt64(std::string_view path, std::int64_t value) { setStr(path, std::to_string(value)); }

    /// The full path of a value of the current player.
    [[nodiscard]] std::string playerPath(std::string_view key) const;
    [[nodiscard]] std::string getPlayerStr(std::string_view key, std::string_view fallback = {}) const;
    [[nodiscard]] std::string getPlayerStrOf(std::string_view key, int player, std::string_view fallback = {}) const;
    [[nodiscard]] int getPlayerInt(std::string_view key, int fallback = 0) const;
    [[nodiscard]] float getPlayerFloat(std::string_view key, float fallback = 0) const;
    [[nodiscard]] std::vector<int> getPlayerIntList(std::string_view key) const;
    void setPlayerStr(std::string_view key, std::string_view value) { setStr(playerPath(key), value); }
    void setPlayerInt(std::string_view key, int value) { setInt(playerPath(key), value); }
    void setPlayerInt64(std::string_view key, std::int64_t value) { setInt64(playerPath(key), value); }
    void setPlayerFloat(std::string_view key, float value) { setStr(playerPath(key), formatFixed(value, 6)); }
    void setWishList(std::span<const int> ids);
    /// The current player's element at a path, or null.
    [[nodiscard]] GData* findPlayerValue(std::string_view key) const;
    /// Removes the current player's elements at a path.
    bool removePlayerValue(std::string_view key) {
        onChange();
        return getData().removeChildrenAt(playerPath(key));
    }
    /// These three make what is missing.
    [[nodiscard]] GData& getPlayerGroup();
    /// Whoever shows a player's values keeps this to notice another player: one who starts afresh gets a new element.
    [[nodiscard]] GDataPtr sharedPlayerGroup();
    [[nodiscard]] GData& getPlayerPublicGroup() { return getPlayerGroup().addChild("public", true); }

    [[nodiscard]] int currentPlayer() const { return getInt("cur_player"); }
    /// The indices of the players that exist, in order.
    [[nodiscard]] std::vector<int> players() const;
    [[nodiscard]] int countPlayers() const { return static_cast<int>(players().size()); }
    [[nodiscard]] bool playerExists(int index) const;
    /// -1 when there are not that many.
    [[nodiscard]] int playerIndexByOrdinal(int ordinal) const;
    [[nodiscard]] std::string playerName(int index) const { return getPlayerStrOf("name", index, "player"); }
    enum class NameMatch { Exact, IgnoreCase };
    [[nodiscard]] std::optional<int> findPlayer(std::string_view name, NameMatch match) const;
    [[nodiscard]] bool isNameFree(std::string_view name) const;
    void selectPlayer(int index);

    /// A press or a frame is over. A script may have set a value to 0 only to sum it up anew in the same one.
    void endStep();

protected:
    /// A setter is about to change a value. What is written straight into the tree, such as a clock, is not told.
    virtual void onChange() {}
    /// Makes the new player the current one and gives its index.
    int createPlayer(std::string_view name);
    /// False when nothing was removed. The last player stays, unless it starts afresh under its name.
    bool removePlayer(int index, bool keepName);
    void beginAnew(const GData& defaults);

    /// Goes on with the values of the other, and both change the same from here on.
    void shareValues(const OptionsStore& other) { m_values = other.m_values; }

private:
    struct Values {
        GData tree;
        /// The paths of what has changed in the present step.
        std::set<std::string> changed;
    };

    /// Gives the element "cloud" of his next game, or null.
    GDataPtr retirePlayer(int index);

    std::shared_ptr<Values> m_values = std::make_shared<Values>();
};

} // namespace tessarine::viewer
