/*
 * Parses the text of a level into its tokens and the steps of its solution. The text is split at
 * bars into rows, each row at commas into tokens, and each step at semicolons into cells. Input
 * that is too short or unreadable as a token leaves slots empty instead of failing.
 */
#include "viewer/games/puzzles/dragbox/rules/Layout.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer::dragbox {
namespace {

/// Keeps the empty pieces, but a separator at either end of the text adds none.
std::vector<std::string_view> splitString(std::string_view text, char separator) {
    // With commas, ",a,,b," gives "a", "" and "b".
    std::vector<std::string_view> pieces;
    for (std::size_t start = text.starts_with(separator) ? 1 : 0; start < text.size();) {
        const std::size_t end = std::min(text.find(separator, start), text.size());
        pieces.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return pieces;
}

Token readToken(std::string_view text) {
    const char letter = text.size() == 1 ? text.front() : '0';
    if (letter >= '1' && letter <= '9')
        return {Kind::Box, letter - '1'};
    // The letters are mapped by distance, so Rock, Crate, RowBomb and ColumnBomb must keep their
    // order in Kind.
    if (letter >= 'A' && letter <= 'D')
        return {static_cast<Kind>(static_cast<int>(Kind::Rock) + letter - 'A'), Token::kLetterColour};
    if (letter == 'E')
        return {Kind::Teleport, Token::kTeleportColour};
    return {letter == 'F' ? Kind::Plain : Kind::Empty};
}

GridPos readCell(std::string_view text) {
    const std::vector<std::string_view> numbers = splitString(text, ',');
    // The column comes first; a single number serves as both.
    return numbers.empty() ? kNowhere : GridPos{toInt(numbers.front()), toInt(numbers[numbers.size() > 1 ? 1 : 0])};
}

HintStep readStep(std::string_view text) {
    const std::vector<std::string_view> cells = splitString(text, ';');
    if (cells.empty())
        return {};
    return {readCell(cells[0]), readCell(cells[cells.size() > 1 ? 1 : 0]),
            cells.size() > 2 ? readCell(cells[2]) : kNowhere};
}

} // namespace

Layout::Layout(std::string_view text, int cols, int rows) : tokens(cols, rows) {
    std::vector<std::string_view> pieces = splitString(text, '|');
    if (const auto gap = std::find(pieces.rbegin(), pieces.rend(), std::string_view()); gap != pieces.rend()) {
        // A reverse iterator's base is the piece after the gap, where the steps begin.
        // "|1|2||0,0;1,0|" gives two rows and one step. The steps are read before the gap and all
        // after it are erased.
        std::transform(gap.base(), pieces.end(), std::back_inserter(steps), readStep);
        pieces.erase(gap.base() - 1, pieces.end());
    }
    for (int row = 0; row < rows && row < std::ssize(pieces); ++row) {
        const std::vector<std::string_view> cells = splitString(pieces[row], ',');
        for (int col = 0; col < cols && col < std::ssize(cells); ++col)
            tokens[{col, row}] = readToken(cells[col]);
    }
}

} // namespace tessarine::viewer::dragbox
