#pragma once

#include "viewer/base/GData.h"

// A record is a whole options tree as one of the clouds keeps it.

namespace tessarine::viewer {
class GOptions;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// What decides between two records.
struct Standing {
    std::int64_t version = 0;
    int progress = -1;

    /// The progress is read at `majorPath`, or else at that path of the player. A null record has none.
    [[nodiscard]] static Standing of(const GData* record, const std::string& majorPath, int player);
    /// It has come further, and no newer game wrote it.
    [[nodiscard]] bool beats(const Standing& other) const {
        return progress > other.progress && version <= other.version;
    }
};

/// Which of two records in conflict is kept; both are logged under the name of the operation.
[[nodiscard]] bool prefersSecond(const char* operation, const Standing& first, const Standing& second);
/// Null for a text that does not parse.
[[nodiscard]] GDataPtr parseRecord(std::string_view text);
/// Copies the values that belong to this device and this build into a record.
void keepDeviceValues(GData& record, const GData& local, std::span<const std::string_view> morePaths = {});
/// Replaces "options.xml" in one step. The options in memory stay as they are.
Status writeOptionsFile(GOptions& options, const GData& record);
/// Makes the options what their file says.
void rereadOptions(GOptions& options);

} // namespace tessarine::viewer::social
