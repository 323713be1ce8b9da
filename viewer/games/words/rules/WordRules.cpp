/*
 * Plays a word level on one grid. swapLetters exchanges two characters and charges the move, then
 * checkWords marks newly completed words as solved and scores them. Both work on m_chain, which a
 * move that places no letter resets and each solved word raises. Hints pair a misplaced letter
 * with a donor, and hintWord carries out its swaps free of charge.
 */
#include "viewer/games/words/rules/WordRules.h"

#include "viewer/base/Log.h"
#include "viewer/base/Math.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer::words {

bool WordRules::swapLetters(LetterId one, LetterId other, bool counts) {
    if (!m_grid.canExchange(one, other))
        return false;
    Letter& a = m_grid.letters[one];
    Letter& b = m_grid.letters[other];
    std::swap(a.character, b.character);
    // Both letters are judged after the swap, so one that lands right is enough to keep the chain.
    if (counts && !a.isCorrect() && !b.isCorrect())
        m_chain = 0;
    // A negative count sets no limit and is left alone; going from 1 to 0 sets m_outOfMoves.
    if (counts && m_moves >= 0) {
        m_moves = std::max(m_moves - 1, 0);
        m_outOfMoves = m_moves == 0;
    }
    return true;
}

bool WordRules::checkWords() {
    bool isCombo = false;
    for (Word& word : m_grid.words) {
        if (word.solved || !std::ranges::all_of(m_grid.lettersOf(word), &Letter::isCorrect))
            continue;
        word.solved = true;
        ++m_chain;
        // With base 300, chainFactor 1.5 and combo 50, two words completed at once from a chain of
        // 0 score 300, then 450 + 50.
        addScore(word, std::exchange(isCombo, true));
    }
    return std::ranges::all_of(m_grid.words, &Word::solved);
}

void WordRules::addScore(const Word& word, bool isCombo) {
    const int base = m_scores.baseScore(word.length);
    logMessage("\nGWords::Level::addScore -> score=%d, chain=%d, combo=%d, word=%s", base, m_chain, isCombo,
               encodeUtf8(m_grid.targetOf(word)).c_str());
    const int points = m_chain > 1 ? truncateToInt(static_cast<float>(base) * m_scores.chainFactor) : base;
    m_score = truncateToInt(static_cast<double>(m_score) + points + (isCombo ? m_scores.combo : 0));
}

int WordRules::stars() const {
    constexpr double kForThreeStars = 2.5;
    constexpr double kForTwoStars = 2;
    double sum = 0;
    for (const Word& word : m_grid.words)
        sum += m_scores.baseScore(word.length);
    // Words worth 800 together need 1600 points for two stars and 2000 for three.
    return m_score >= kForThreeStars * sum ? 3 : (m_score >= kForTwoStars * sum ? 2 : 1);
}

std::optional<LetterId> WordRules::findMisplaced() const {
    const auto found = std::ranges::find_if(m_grid.letters, &Letter::isMisplaced);
    return found != m_grid.letters.end() ? std::optional<LetterId>(found - m_grid.letters.begin()) : std::nullopt;
}

std::optional<LetterId> WordRules::findLetterFor(LetterId needy) const {
    for (LetterId id = 0; id < m_grid.letters.size(); ++id) {
        const Letter& letter = m_grid.letters[id];
        // A donor has to be misplaced itself, so the swap takes no letter from its right place.
        if (letter.isMisplaced() && letter.character == m_grid.letters[needy].target && m_grid.canExchange(needy, id))
            return id;
    }
    return std::nullopt;
}

std::optional<WordRules::Exchange> WordRules::hintLetter() const {
    const std::optional<LetterId> needy = findMisplaced();
    const std::optional<LetterId> donor = needy ? findLetterFor(*needy) : std::nullopt;
    return donor ? std::optional(Exchange(*needy, *donor)) : std::nullopt;
}

std::vector<WordRules::Exchange> WordRules::hintWord() {
    const std::optional<LetterId> first = findMisplaced();
    if (!first)
        return {};
    std::vector<LetterId> origins(m_grid.letters.size());
    std::iota(origins.begin(), origins.end(), 0);
    const Word& word = m_grid.words[m_grid.letters[*first].word];
    for (LetterId id = *first; id < word.first + word.length; ++id) {
        // Each letter is tested anew, since an earlier swap may already have put it right.
        if (const std::optional<LetterId> donor = m_grid.letters[id].isMisplaced() ? findLetterFor(id) : std::nullopt) {
            swapLetters(id, *donor, false);
            // Exchanging 2 with 5 and then 3 with 5 leaves the characters of 5, 2 and 3 at places
            // 2, 3 and 5.
            std::swap(origins[id], origins[*donor]);
        }
    }
    std::vector<Exchange> changes;
    for (LetterId id = 0; id < origins.size(); ++id) {
        if (origins[id] != id)
            changes.emplace_back(id, origins[id]);
    }
    return changes;
}

} // namespace tessarine::viewer::words
