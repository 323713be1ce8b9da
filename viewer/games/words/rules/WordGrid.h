#pragma once

#include "viewer/games/common/CellGrid.h"

#include <span>
#include <string>

namespace tessarine::viewer::words {

/// Indexes `WordGrid::letters`.
using LetterId = std::size_t;

/// One place of a word. Where two words cross, each has a letter of its own.
struct Letter {
    [[nodiscard]] bool isCorrect() const { return character == target; }
    [[nodiscard]] bool isMisplaced() const { return !fixed && !isCorrect(); }

    std::size_t word;
    GridPos cell;
    char32_t character = 0;
    char32_t target = 0;
    /// A clue, which never moves.
    bool fixed = false;
};

/// What a level says about the words of a type.
struct WordDesc {
    bool hasNoClues = false;
    bool keepsItsLetters = false;
};

/// A run of letters, to the right or downwards.
struct Word {
    /// Chooses the image and the colour.
    int type;
    LetterId first;
    std::size_t length;
    WordDesc desc;
    bool solved = false;
};

/// The words of a level and their letters.
struct WordGrid {
    /// More make a level fail.
    static constexpr std::size_t kMostLetters = 10'000;

    void addWord(int type, GridPos start, GridPos step, std::size_t length, WordDesc desc = {});
    /// Lays the word out solved, and fixes its clues.
    void setTarget(const Word& word, std::u32string_view target);
    [[nodiscard]] std::u32string targetOf(const Word& word) const;
    [[nodiscard]] std::span<const Letter> lettersOf(const Word& word) const {
        return std::span(letters).subspan(word.first, word.length);
    }
    /// Not with equal characters, nor out of a word that keeps its letters.
    [[nodiscard]] bool canExchange(LetterId one, LetterId other) const;
    /// Whether a letter is the player's to move.
    [[nodiscard]] bool isInPlay(LetterId letter) const {
        return !letters[letter].fixed && !words[letters[letter].word].solved;
    }

    int cols = 0;
    int rows = 0;
    std::vector<Word> words;
    /// Word by word.
    std::vector<Letter> letters;
};

/// Whether the letter at a position of a word is shown as a clue.
[[nodiscard]] bool isClue(std::size_t position, std::size_t length);

} // namespace tessarine::viewer::words
