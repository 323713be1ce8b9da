#pragma once

#include "viewer/games/words/rules/WordGrid.h"
#include "viewer/games/words/rules/WordLibrary.h"

#include <map>
#include <optional>

// The two ways to make the words of a level. Each gives them mixed, or nothing when there is no word to play.

namespace tessarine::viewer::words {

/// Runs of one type in the field become words, whose targets are drawn from the library.
[[nodiscard]] std::optional<WordGrid> buildField(const CellGrid<int>& field, const std::map<int, WordDesc>& types,
                                                 const WordLibrary& library, Random& random);

/// The words of a text in centred lines, whose count comes as near as it can to `ratio` times their width.
[[nodiscard]] std::optional<WordGrid> layoutText(std::string_view text, float ratio, Random& random);

} // namespace tessarine::viewer::words
