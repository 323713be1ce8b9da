#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/options/Installation.h"

#include <map>

namespace tessarine::viewer::social {

/// The options that are the device's own. They change no game, and no record replaces them.
inline constexpr std::string_view kDeviceValues[] = {
    "id",          "type",           "resw",         "resh",         "deviceOS", "deviceModel", "rlang", "lang",
    "r_install",   "r_launches",     "r_days",       "r_lastlaunch", "sound",    "music",       "page",  "voice",
    "VersionMain", "VersionGraphic", "VersionLogic", "Version",      kInstallId, "fullScreen"};

/// What a player's game has been through: how many changes of which device it holds. So of two games that have come
/// equally far it can be told which one has seen the other.
class GameChanges {
public:
    /// `options` is the whole tree, of this device or of a record.
    GameChanges(const GData& options, int player);

    /// Holds something that the other game has not seen.
    [[nodiscard]] bool isNewTo(const GameChanges& other) const;
    /// The same of a record, which has not changed since it was counted. That tells also where another version of the
    /// Viewer has done so.
    [[nodiscard]] bool isNewRecordTo(const GameChanges& other) const;

    /// Belongs to a game that the player has begun anew after he had seen all of the other one, but for purchases and
    /// achievements, which are joined in any case. `isAsFar` tells that the other one has come no further since it was
    /// counted: a daily gift that has become ready there is not worth the new game.
    [[nodiscard]] bool replaces(const GameChanges& other, bool isAsFar = false) const {
        const bool hasSeenGame = (isAsFar || other.m_now.game == other.m_counted.game) && hasSeenCountsOf(other);
        return m_game > other.m_game && (hasSeenGame || !other.isNewRecordTo(*this));
    }

    enum class Verdict { Neither, Theirs, Ours, Both };
    /// Which game has changed since `ours` last met a server. Purchases and achievements, which are joined in any case,
    /// count only where nothing else has changed.
    [[nodiscard]] static Verdict compare(const GameChanges& theirs, const GameChanges& ours);

    /// The other was seen, whatever came of that.
    void noteSeen(const GameChanges& other);
    /// Counts what has changed on this device. To be done before the game goes up.
    void count(const std::string& device);
    /// How many changes of the device it holds.
    [[nodiscard]] int& countOf(const std::string& device) { return m_counts[device]; }
    /// A server has the game as it was last counted.
    void noteStored() { m_stored = m_counted; }
    [[nodiscard]] bool isStored() const { return m_now == m_stored; }
    void writeTo(GData& options, int player) const;

private:
    struct Digest {
        std::string game;
        std::string awards;

        bool operator==(const Digest&) const = default;
    };

    /// Whether this one has seen all that was counted there.
    [[nodiscard]] bool hasSeenCountsOf(const GameChanges& other) const;

    /// Which of the player's games it is.
    int m_game = 0;
    std::map<std::string, int> m_counts;
    Digest m_now;
    /// As it was when it was last counted, and as a server last had it.
    Digest m_counted;
    Digest m_stored;
    /// What counted as a change when `m_counted` was made.
    std::string m_list;
};

/// Gives a game the products, purchases and achievements that only the other one has. Of one that holds nothing new,
/// products may have been used up since.
void joinAwards(GData& options, const GData& other, bool isNew);

} // namespace tessarine::viewer::social
