/*
 * Lays words out as letters and rules on which may be swapped. addWord has to come before
 * setTarget, which fills the letters it made.
 */
#include "viewer/games/words/rules/WordGrid.h"

namespace tessarine::viewer::words {

// Length 3 shows only the middle, 5 shows 0, 2 and 4, and 6 works from both ends: 0, 2 and 5.
bool isClue(std::size_t position, std::size_t length) {
    const bool isEven = position % 2 == 0;
    if (length == 3)
        return !isEven;
    if (length % 2 == 1)
        return isEven;
    return isEven ? position < length / 2 : position > length / 2;
}

void WordGrid::addWord(int type, GridPos start, GridPos step, std::size_t length, WordDesc desc) {
    words.push_back({type, letters.size(), length, desc});
    for (std::size_t i = 0; i < length; ++i, start = start + step)
        letters.push_back({words.size() - 1, start});
}

// The target needs at least word.length characters.
void WordGrid::setTarget(const Word& word, std::u32string_view target) {
    for (std::size_t i = 0; i < word.length; ++i) {
        Letter& letter = letters[word.first + i];
        letter.character = letter.target = target[i];
        letter.fixed = !word.desc.hasNoClues && isClue(i, word.length);
    }
}

std::u32string WordGrid::targetOf(const Word& word) const {
    std::u32string target;
    for (const Letter& letter : lettersOf(word))
        target += letter.target;
    return target;
}

bool WordGrid::canExchange(LetterId one, LetterId other) const {
    const Letter& a = letters[one];
    const Letter& b = letters[other];
    // Refusing equal characters also rules out a letter with itself. Fixed letters are the
    // caller's to exclude.
    return a.character != b.character &&
           (a.word == b.word || (!words[a.word].desc.keepsItsLetters && !words[b.word].desc.keepsItsLetters));
}

} // namespace tessarine::viewer::words
