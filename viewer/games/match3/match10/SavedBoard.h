#pragma once

#include "viewer/games/match3/rules/Grid.h"

#include <optional>

namespace tessarine::viewer {
class OptionsStore;
}

namespace tessarine::viewer::match3 {

/// Keeps the tokens, layers and score of the board with this id among the current player's values.
void storeBoard(OptionsStore& options, int id, const Grid& grid, int score);
void forgetBoard(OptionsStore& options, int id);
/// Gives the score. A board that is missing or of another size gives nothing and changes nothing.
[[nodiscard]] std::optional<int> loadBoard(const OptionsStore& options, int id, Grid& grid);

} // namespace tessarine::viewer::match3
