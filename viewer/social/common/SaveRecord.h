#pragma once

#include "viewer/base/GData.h"

// A record is a whole options tree as one of the clouds keeps it.

namespace tessarine::viewer {
class GOptions;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// What decides between two games.
struct Standing {
    std::int64_t version = 0;
    int progress = -1;

    /// The progress is read at `majorPath`, or else at that path of the player; after "p." only there. A null record
    /// has none.
    [[nodiscard]] static Standing of(const GData* record, const std::string& majorPath, int player);
    [[nodiscard]] static Standing ofThisGame(GOptions& options, const std::string& majorPath);
    /// A newer game wrote it than that one.
    [[nodiscard]] bool isNewerThan(const Standing& game) const { return version > game.version; }
};

/// What a game knows of the record that a server keeps for its player. Both clouds save by this rule: a record is
/// replaced only by a player who has seen it, or by his choice.
struct KnownRecord {
    bool seen = false;
    /// Only a newer game can read it.
    bool isNewer = false;
    /// It has come further than the game here, and was neither applied nor declined.
    bool isDue = false;
    /// The player goes on with the game here, and no save has told the server so yet.
    bool isDeclined = false;

    [[nodiscard]] static KnownRecord compare(const Standing& record, const Standing& game);
    [[nodiscard]] bool mayBeReplaced() const { return seen && !isNewer && !isDue; }
};

/// Which of two records in conflict is kept: the better one of those that this game can read. Both are logged under the
/// name of the operation.
[[nodiscard]] bool prefersSecond(const char* operation, const Standing& first, const Standing& second,
                                 const Standing& game);
/// Null for a text that does not parse.
[[nodiscard]] GDataPtr parseRecord(std::string_view text);
/// Copies the values that belong to this device and this build into a record.
void keepDeviceValues(GData& record, const GData& local, std::span<const std::string_view> morePaths = {});
/// Puts the record's player in the place of the current one, and leaves the others of this device as they are. A device
/// with one player takes over all that the record has.
void keepOtherPlayers(GData& record, int playerOfRecord, GOptions& local);
/// The player of a record that several players share, when the current one looks for his own game in it.
[[nodiscard]] int counterpartIn(const GData& record, const GOptions& local);
/// Takes over those other players of a shared copy who have come further there than in the record that replaces it, or
/// who are only there.
void keepBetterPlayers(GData& record, int player, const GData& copy, const std::string& majorPath);
/// Replaces "options.xml" in one step. The options in memory stay as they are.
Status writeOptionsFile(GOptions& options, const GData& record);
/// Makes the options what their file says.
void rereadOptions(GOptions& options);

} // namespace tessarine::viewer::social
