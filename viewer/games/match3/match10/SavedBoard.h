#pragma once

#include "viewer/games/match3/rules/Board.h"

#include <optional>

namespace tessarine::viewer {
class OptionsStore;
}

namespace tessarine::viewer::match3 {

/// Keeps the tokens, layers, token goal and score of the board with this id among the current player's values.
void storeBoard(OptionsStore& options, int id, const Board& board, int score, int fight);
void forgetBoard(OptionsStore& options, int id);
/// Gives the score. A board that is missing, of another size or of another fight gives nothing and changes nothing.
[[nodiscard]] std::optional<int> loadBoard(const OptionsStore& options, int id, Board& board, int fight);

} // namespace tessarine::viewer::match3
