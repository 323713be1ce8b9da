#pragma once

#include "viewer/games/match3/rules/Board.h"

#include <string>

namespace tessarine::test {

/// Gives the cells their numbers from a text: digits, "." for an empty cell, and blanks between the rows.
inline void setNumbers(viewer::match3::Board& board, std::string_view text) {
    int cell = 0;
    for (const char symbol : text) {
        if (symbol == ' ')
            continue;
        board.token(cell).vanish();
        board.token(cell++).number = symbol == '.' ? -1 : symbol - '0';
    }
}

/// The same text back. A token that is being removed is an "x".
inline std::string numbersOf(const viewer::match3::Board& board) {
    std::string text;
    for (int cell = 0; cell < board.grid.size(); ++cell) {
        if (cell > 0 && cell % board.grid.columns() == 0)
            text += ' ';
        const viewer::match3::Token& token = board.token(cell);
        text += !token.exists() ? '.' : token.removing ? 'x' : static_cast<char>('0' + token.number);
    }
    return text;
}

} // namespace tessarine::test
