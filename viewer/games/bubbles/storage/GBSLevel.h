#pragma once

#include "common/files/Result.h"
#include "viewer/games/bubbles/rules/Goals.h"
#include "viewer/games/bubbles/rules/shots/ColorChoice.h"
#include "viewer/games/common/LevelFile.h"

#include <bitset>

namespace tessarine::viewer::bubbles {

/// What the levels of both generations have.
struct GBSLevel {
    int columns = 16;
    int rows = 17;
    int colors = 4;
    /// None unless above 0.
    int moves = -1;
    /// Row by row, `columns` times `rows` of them.
    std::vector<GBSBubbleInfo> cells;
};

/// A level of "bs".
struct GBSLevelData : GBSLevel {
    /// Takes the place of "addtype".
    int addRow = 0;
};

/// A level of "bs2".
struct GBS2LevelData : GBSLevel {
    enum class Kind { RowsFromTop, Regrowth, Tall };

    Kind kind = Kind::RowsFromTop;
    /// In seconds; none unless above 0.
    int time = -1;
    int extraMoves = 0;
    /// The rows of the field that lie below the top edge.
    int rowsAvailable = 17;
    /// How many rows of bubbles show at first; all when 0.
    int maxRows = 0;
    /// The new rows are those that are hidden above the top edge.
    bool pattern = false;
    ColorWeights weights;
    Goals goals;
    /// The special kinds that occur. Plain stands for the "Y" bubble.
    std::bitset<kKindCount> kinds;

    /// These colours change places, also in the goals.
    void shuffle(ColorSet colors, Random& random);
};

// A failure's reason is the line for the log.

/// `name` is below the project's folder.
[[nodiscard]] Result<LevelFile> openLevelFile(const std::string& projectFolder, const std::string& name);
/// A `preset` that is not negative picks the rule of that id, if the level has one.
[[nodiscard]] Result<GBSLevelData> readFirstLevel(const LevelFile& file, int id, int preset);
[[nodiscard]] Result<GBS2LevelData> readSecondLevel(const LevelFile& file, int id);

} // namespace tessarine::viewer::bubbles
