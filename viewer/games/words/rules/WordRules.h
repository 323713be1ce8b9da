#pragma once

#include "viewer/games/words/rules/WordGrid.h"
#include "viewer/games/words/rules/WordLibrary.h"

#include <optional>

namespace tessarine::viewer::words {

/// What words are worth.
struct WordScores {
    static constexpr int kPerLetter = 100;

    [[nodiscard]] int baseScore(std::size_t length) const {
        return length < byLength.size() && byLength[length] != 0 ? byLength[length]
                                                                 : static_cast<int>(length) * kPerLetter;
    }

    /// 0 stands for the usual score.
    std::array<int, WordLibrary::kLengths> byLength{};
    /// For each further word that one move completes.
    int combo = 0;
    float chainFactor = 1;
};

/// A level in play: exchanges of letters, the moves that they cost, and the score of the words that they complete.
class WordRules {
public:
    using Exchange = std::pair<LetterId, LetterId>;

    /// A negative number of moves sets no limit.
    WordRules(WordGrid grid, const WordScores& scores, int moves)
        : m_grid(std::move(grid)), m_scores(scores), m_moves(moves) {}

    /// False when the letters cannot be exchanged.
    bool swapLetters(LetterId one, LetterId other, bool counts);
    /// Scores the words that have been completed, and tells whether all are.
    bool checkWords();
    /// The first misplaced letter, and one that carries what it needs.
    [[nodiscard]] std::optional<Exchange> hintLetter() const;
    /// Completes the first word that has a misplaced letter. Gives each letter that has changed, and the one whose
    /// character it now has.
    std::vector<Exchange> hintWord();

    [[nodiscard]] const WordGrid& grid() const { return m_grid; }
    [[nodiscard]] int moves() const { return m_moves; }
    [[nodiscard]] bool isOutOfMoves() const { return m_outOfMoves; }
    [[nodiscard]] int score() const { return m_score; }
    /// From 1 to 3.
    [[nodiscard]] int stars() const;

private:
    [[nodiscard]] std::optional<LetterId> findMisplaced() const;
    [[nodiscard]] std::optional<LetterId> findLetterFor(LetterId needy) const;
    void addScore(const Word& word, bool isCombo);

    WordGrid m_grid;
    WordScores m_scores;
    int m_moves;
    bool m_outOfMoves = false;
    int m_score = 0;
    /// The words completed since the last move that placed no letter.
    int m_chain = 0;
};

} // namespace tessarine::viewer::words
