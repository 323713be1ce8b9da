#pragma once

#include "viewer/games/common/Battle.h"
#include "viewer/games/jigsaw/PuzzleBoard.h"

#include <string>
#include <string_view>

namespace tessarine::viewer::jigsaw {

/// What a ".puz" file keeps of a puzzle between two runs.
struct PuzzleSave {
    /// Boards of one picture, shape and mode share a file. Each player has his own, also for each fight with a
    /// monster.
    [[nodiscard]] static std::string fileName(int picture, const PuzzleBoard& board, int player, int fight = 0);
    /// Nothing for any other name.
    [[nodiscard]] static std::optional<int> playerOf(const std::string& fileName);
    [[nodiscard]] static std::size_t largestFile(const PuzzleBoard& board);
    /// Nothing unless the bytes are a whole board of that shape, with every piece once and every step in range.
    [[nodiscard]] static std::optional<PuzzleSave> decode(std::string_view bytes, const PuzzleBoard& shape);
    [[nodiscard]] std::string encode() const;

    PuzzleBoard board;
    /// The values of the timer and of the three counters.
    int time = 0;
    int moves = 0;
    int hints = 0;
    int placements = 0;
    /// Of its battle. Older files have none.
    SavedLimit limit = {};
};

} // namespace tessarine::viewer::jigsaw
