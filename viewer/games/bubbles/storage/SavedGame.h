#pragma once

#include "viewer/games/bubbles/rules/Board.h"
#include "viewer/games/common/Battle.h"

#include <string>

namespace tessarine::viewer {
class OptionsStore;
}

namespace tessarine::viewer::bubbles {

/// An unfinished game, as the player's options keep it under a prefix.
struct SavedGame {
    /// Empty in an older save.
    std::string level;
    GameRecord record;
    int currentColor = 0;
    int nextColor = 0;
    std::vector<GBSBubbleInfo> cells;
    ColorCounts jokersRemoved{};
    /// Nothing in an older save.
    std::optional<ColorCounts> jokersWanted;
    /// Of the bubble in the gun and of those behind it.
    std::array<EBomb, 3> bombs{};
    bool hasThirdBubble = false;
    /// That a hint has promised to remove.
    int rowsToRemove = 0;
    SavedLimit limit;

    static void save(const Board& board, const std::string& level, OptionsStore& options, const std::string& prefix);
    /// What the player has been given and has yet to use.
    static void saveHelp(const Gun& gun, int rowsToRemove, OptionsStore& options, const std::string& prefix);
    static void saveLimit(const SavedLimit& limit, OptionsStore& options, const std::string& prefix);
    static void forget(OptionsStore& options, const std::string& prefix);
    [[nodiscard]] static bool exists(const OptionsStore& options, const std::string& prefix);
    /// Nothing when there is none, when it had no moves left, or when its field is damaged. A number that is missing is
    /// taken from `defaults`.
    [[nodiscard]] static std::optional<SavedGame> load(const OptionsStore& options, const std::string& prefix,
                                                       const GameRecord& defaults);
};

} // namespace tessarine::viewer::bubbles
