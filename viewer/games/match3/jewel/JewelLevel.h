#pragma once

#include "common/files/Result.h"
#include "viewer/games/match3/rules/Board.h"

#include <map>
#include <optional>
#include <string>

namespace tessarine::viewer {
class LevelFile;
}

namespace tessarine::viewer::match3 {

/// One level of a jewel board's level file, with the rules of one skill level applied.
struct JewelLevel {
    /// A `skill` below 0 applies none. `ownNumbers` is how many numbers the board has unless the level says.
    [[nodiscard]] static Result<JewelLevel> read(const LevelFile& file, int id, int skill, int ownNumbers);

    /// Writes what the skill's rules say of the mixing and the bag, in place of what the last level has said.
    void applyTo(GData& params) const;
    void applyTo(Rules& rules) const;
    /// Puts the field's obstacles, layers and tokens on an empty grid.
    void applyTo(Grid& grid, int trapNumber) const;

    std::optional<int> columns;
    std::optional<int> rows;
    std::optional<int> numbers;
    std::optional<int> layers;
    /// Empty where the rules say nothing.
    std::map<std::string, std::string> parameters{{"minm", ""}, {"maxm", ""}, {"cnum", ""}, {"ccoef", ""}};
    /// For each number, the "tokens" entry that shows it. Empty when the level leaves them as they are.
    std::vector<int> tokenLooks;
    std::string field;
};

/// Leaves the layers only on the central square with sides of that many cells.
void keepCentralLayers(Board& board, int side);

} // namespace tessarine::viewer::match3
