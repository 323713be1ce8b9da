#pragma once

#include "viewer/base/GData.h"

// A record is a whole options tree as one of the clouds keeps it.

namespace tessarine::viewer {
class GOptions;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// A player's game in an options tree, of this device or of a record. Null is a record that does not parse.
struct PlayerGame {
    GData* options = nullptr;
    int player = 0;

    [[nodiscard]] static PlayerGame ofThis(GOptions& options);
};

/// What decides between two games.
struct Standing {
    std::int64_t version = 0;
    int progress = -1;

    /// The progress is read at `majorPath`, or else at that path of the player; after "p." only there. A null record
    /// has none.
    [[nodiscard]] static Standing of(const PlayerGame& game, const std::string& majorPath);
    [[nodiscard]] static Standing ofThisGame(GOptions& options, const std::string& majorPath);
    /// A newer game wrote it than that one.
    [[nodiscard]] bool isNewerThan(const Standing& game) const { return version > game.version; }
};

/// What a game knows of the record that a server keeps for its player. Both clouds save by this rule: a record is
/// replaced only by a player who has seen it, or by his choice.
struct KnownRecord {
    bool seen = false;
    /// In seconds since 1970.
    std::int64_t seenAt = 0;
    /// Only a newer game can read it.
    bool isNewer = false;
    /// It has come further than the game here, or as far with changes that this has not seen. It was neither applied
    /// nor declined.
    bool isDue = false;
    /// They have come equally far, and both have changed: only the player can choose.
    bool isContested = false;
    /// Another device may have replaced it since.
    bool isStale = false;
    /// The player goes on with the game here, and no save has told the server so yet.
    bool isDeclined = false;

    [[nodiscard]] static KnownRecord compare(const PlayerGame& record, GOptions& game, const std::string& majorPath);
    [[nodiscard]] bool mayBeReplaced() const { return seen && !isNewer && !isDue; }
};

/// Which of two records that this device has sent.
enum class Sent { First, Second };
/// Which of the two is kept: the better one of those that this game can read. When both have changed it is that of the
/// other device, since the game here is still there. Both are logged under the name of the operation.
[[nodiscard]] bool prefersSecond(const char* operation, const PlayerGame& first, const PlayerGame& second, Sent sent,
                                 const Standing& game, const std::string& majorPath);
/// The game stays in place of the other one. It takes over what was bought or won there.
void outlive(const PlayerGame& game, const PlayerGame& other);
/// The game takes over only what was bought or won in the other one, which it has yet to be compared with.
void joinBought(const PlayerGame& game, const PlayerGame& other);
/// Must be done before a game goes up, so that other devices notice what has changed.
void countChanges(const PlayerGame& game, GOptions& local, const std::string& majorPath);
/// Ends a conflict of two records. The one that is kept is ready to go up then, and the game here has seen it.
void settle(const PlayerGame& kept, const PlayerGame& givenUp, GOptions& local, const std::string& majorPath);
/// What the options become when the record replaces them. Values of this device, other players and what was bought or
/// won here stay.
[[nodiscard]] GDataPtr takeOver(const PlayerGame& record, GOptions& local,
                                std::span<const std::string_view> morePaths = {});
/// Null for a text that does not parse.
[[nodiscard]] GDataPtr parseRecord(std::string_view text);
/// Copies the values that belong to this device and this build into a record.
void keepDeviceValues(GData& record, GOptions& local, std::span<const std::string_view> morePaths = {});
/// The player of a record that several players share, when the current one looks for his own game in it.
[[nodiscard]] int counterpartIn(const GData& record, const GOptions& local);
/// Takes over those other players of a shared copy who have come further there than in the record that replaces it,
/// have changed there, or are only there.
void keepBetterPlayers(const PlayerGame& record, GData& copy, const std::string& majorPath);
/// Replaces "options.xml" in one step. The options in memory stay as they are, to be read anew. When the record holds
/// another game, the player of this one is gone, with all that is kept for him beside the options.
Status writeOptionsFile(GOptions& options, const GData& record);
/// Makes the options what their file says.
void rereadOptions(GOptions& options);

} // namespace tessarine::viewer::social
