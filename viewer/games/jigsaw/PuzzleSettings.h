#pragma once

#include "viewer/core/ClassInfo.h"
#include "viewer/games/common/LevelLookup.h"

namespace tessarine::viewer::jigsaw {

/// The shape, the limits and the picture of a puzzle. Without columns there is no level.
struct PuzzleLevel {
    static constexpr int kLongestSide = 128;

    void read(const FoundLevel& found);
    /// For a puzzle without a level file.
    void readBoardParams(const GData& params);
    [[nodiscard]] bool exists() const { return cols > 0 && rows > 0; }

    /// As the player chose it, whether it is there or not.
    int number = 0;
    int cols = 0;
    int rows = 0;
    /// The steps of a piece's full turn.
    int rots = 0;
    /// Each of these two counts only above 0. The time is in milliseconds.
    int time = 0;
    int turns = 0;
    /// The object's own image where the level names none.
    int picture = kNoId;
};

/// The level that a puzzle's parameters name. A failure is logged.
[[nodiscard]] std::optional<FoundLevel> findPuzzleLevel(const GData& params, const std::string& projectFolder);

/// How a puzzle is played and shown. Times are milliseconds.
struct PuzzleSettings {
    explicit PuzzleSettings(const GData& params);

    /// Otherwise the pieces stay in their slots and are only turned.
    bool swaps;
    bool slides;
    bool neighboursOnly;
    bool fadesSwaps;
    bool fadesTurns;
    bool showsGrid;
    float selectedAlpha;

    float beginTime;
    float openTime;
    float startTime;
    float mixTime;
    float swapTime;
    float turnTime;
    float hintInTime;
    float hintTime;
    float hintOutTime;
    /// With a negative one of these two, the puzzle stays in that state.
    float finalTime;
    float closeTime;
};

} // namespace tessarine::viewer::jigsaw
