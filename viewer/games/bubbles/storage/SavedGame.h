#pragma once

#include "viewer/games/bubbles/rules/Board.h"

#include <string>

namespace tessarine::viewer {
class OptionsStore;
}

namespace tessarine::viewer::bubbles {

/// An unfinished game, as the player's options keep it under a prefix.
struct SavedGame {
    GameRecord record;
    int currentColor = 0;
    int nextColor = 0;
    std::vector<GBSBubbleInfo> cells;
    ColorCounts jokersRemoved{};

    static void save(const Board& board, OptionsStore& options, const std::string& prefix);
    /// Nothing when there is none, or its field is damaged. A number that is missing is taken from `defaults`.
    [[nodiscard]] static std::optional<SavedGame> load(const OptionsStore& options, const std::string& prefix,
                                                       const GameRecord& defaults);
};

} // namespace tessarine::viewer::bubbles
