/*
 * Makes a level's words and mixes them. buildField turns runs of equal numbers into words and
 * draws their targets, while layoutText breaks a text into centred lines. Both lay each word out
 * solved through setTarget before they call shuffle, which counts on that start. Mixing only swaps
 * characters where canExchange allows it, so all that the solution needs stays in the grid.
 */
#include "viewer/games/words/rules/GridBuilder.h"

#include "common/bidi/WritingOrder.h"
#include "viewer/base/Text.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <set>

namespace tessarine::viewer::words {
namespace {

/// Takes every letter off its target that can stand elsewhere: chance may have left a word as it was.
void displaceLetters(WordGrid& grid) {
    // A swap is made only when it leaves both letters off their targets, so it never undoes an
    // earlier one. Without clues, a solved CAT first becomes ACT, then its T changes with the A:
    // TCA. A letter that finds no such partner stays.
    for (LetterId one = 0; one < grid.letters.size(); ++one) {
        Letter& a = grid.letters[one];
        for (LetterId other = 0; other < grid.letters.size() && a.isCorrect() && !a.fixed; ++other) {
            Letter& b = grid.letters[other];
            if (!b.fixed && grid.canExchange(one, other) && b.character != a.target && a.character != b.target)
                std::swap(a.character, b.character);
        }
    }
}

/// Exchanges letters until none is on its target, and tells whether that was reached.
bool shuffle(WordGrid& grid, Random& random) {
    constexpr int kFewestSteps = 10;
    constexpr int kMostSteps = 5000;
    std::vector<std::vector<LetterId>> freeByWord(grid.words.size());
    int placed = 0;
    for (LetterId id = 0; id < grid.letters.size(); ++id) {
        if (!grid.letters[id].fixed) {
            freeByWord[grid.letters[id].word].push_back(id);
            ++placed;
        }
    }
    std::erase_if(freeByWord, [](const auto& letters) { return letters.empty(); });
    for (int step = 0; !freeByWord.empty() && step < kMostSteps && (step < kFewestSteps || placed > 0); ++step) {
        // Picking a word first and then a letter gives short words the same chance as long ones.
        const LetterId one = pickRandom(pickRandom(freeByWord, random), random);
        const LetterId other = pickRandom(pickRandom(freeByWord, random), random);
        if (!grid.canExchange(one, other))
            continue;
        Letter& a = grid.letters[one];
        Letter& b = grid.letters[other];
        // Counting the pair before and after the swap keeps placed exact without a pass over the
        // grid. The two are never the same letter here, since canExchange refuses equal
        // characters.
        placed -= a.isCorrect() + b.isCorrect();
        std::swap(a.character, b.character);
        placed += a.isCorrect() + b.isCorrect();
    }
    if (placed > 0)
        displaceLetters(grid);
    return std::ranges::none_of(grid.letters, [](const Letter& each) { return !each.fixed && each.isCorrect(); });
}

void addRuns(WordGrid& grid, const CellGrid<int>& field, const std::map<int, WordDesc>& types, GridPos start,
             GridPos step) {
    constexpr std::size_t kShortestWord = 3;
    constexpr std::size_t kShortestAtEdge = 2;
    for (GridPos end = start; field.contains(start); start = end) {
        const int type = field[start];
        std::size_t length = 0;
        for (; field.contains(end) && field[end] == type; end = end + step)
            ++length;
        // In the row 1 1 0 3 3 the 1s stop at another type and are too few, while the 3s reach the
        // edge and become a word. Type 0 makes none.
        if (type != 0 && length >= (field.contains(end) ? kShortestWord : kShortestAtEdge))
            grid.addWord(type, start, step, length, types.contains(type) ? types.at(type) : WordDesc());
    }
}

// Keeps the length and puts 0 where no clue is shown: planet becomes p, 0, a, 0, 0, t.
std::u32string cluesOf(std::u32string_view word) {
    std::u32string clues(word);
    for (std::size_t i = 0; i < clues.size(); ++i) {
        if (!isClue(i, clues.size()))
            clues[i] = 0;
    }
    return clues;
}

/// Two words with the same clues could not be told apart, so they are avoided as long as the library allows.
void fillWords(WordGrid& grid, const WordLibrary& library, Random& random) {
    constexpr int kMostDraws = 100;
    // Holds whole words for those without clues and clue patterns for the rest, so a candidate is
    // tested in both forms. After the last draw it is used even if taken.
    std::set<std::u32string> taken;
    for (const Word& word : grid.words) {
        std::u32string candidate;
        for (int draw = 0; draw < kMostDraws; ++draw) {
            candidate = library.pick(word.length, random);
            if (!taken.contains(candidate) && !taken.contains(cluesOf(candidate)))
                break;
        }
        taken.insert(word.desc.hasNoClues ? candidate : cluesOf(candidate));
        grid.setTarget(word, candidate);
    }
}

/// Lines of whole words.
struct TextLayout {
    struct Line {
        std::size_t words;
        std::size_t length;
    };

    TextLayout(const std::vector<std::u32string>& words, std::size_t widest) {
        // With widest 4, "to be or" gives the line "to be", as 2 + 2 fits, and then "or". The
        // width becomes 5, since it includes the space.
        for (const std::u32string& word : words) {
            // The space before a word may overhang.
            if (lines.empty() || lines.back().length + word.size() > widest)
                lines.push_back({1, word.size()});
            else
                lines.back() = {lines.back().words + 1, lines.back().length + 1 + word.size()};
            width = std::max(width, lines.back().length);
        }
    }
    [[nodiscard]] float ratio() const { return static_cast<float>(lines.size()) / static_cast<float>(width); }

    std::vector<Line> lines;
    std::size_t width = 0;
};

/// The lengths of all runs of words that are no shorter than the longest word, ascending.
std::vector<std::size_t> candidateWidths(const std::vector<std::u32string>& words, std::size_t textLength) {
    // textLength counts a space after every word, so the longest run, textLength - 1, lies within
    // the vector. For "to be" the lengths are 2 and 5.
    std::vector<char> occurs(textLength + 1);
    std::size_t longest = 0;
    for (auto first = words.begin(); first != words.end(); ++first) {
        longest = std::max(longest, first->size());
        std::size_t length = 0;
        for (auto last = first; last != words.end(); ++last, ++length)
            occurs[length += last->size()] = true;
    }
    std::vector<std::size_t> widths;
    for (std::size_t width = longest; width < occurs.size(); ++width) {
        if (occurs[width])
            widths.push_back(width);
    }
    return widths;
}

TextLayout chooseLayout(const std::vector<std::u32string>& words, std::size_t textLength, float ratio) {
    const std::vector<std::size_t> widths = candidateWidths(words, textLength);
    auto previous = static_cast<float>(words.size());
    for (std::size_t i = 0; i < widths.size(); ++i) {
        const TextLayout layout(words, widths[i]);
        // The first layout to cross the wanted ratio competes with the one before it, and the
        // nearer by proportion wins. For a ratio of 1 after a previous 2, a layout of 0.8 is
        // taken, as 1 < 1.6, but one of 0.4 is not, as 1 > 0.8.
        if (layout.ratio() <= ratio && previous > ratio)
            return i == 0 || ratio * ratio < previous * layout.ratio() ? layout : TextLayout(words, widths[i - 1]);
        previous = layout.ratio();
    }
    // Reached when no layout crosses the ratio, for instance when it is no less than the number of
    // words.
    return {words, widths.front()};
}

} // namespace

std::optional<WordGrid> buildField(const CellGrid<int>& field, const std::map<int, WordDesc>& types,
                                   const WordLibrary& library, Random& random) {
    constexpr int kAttempts = 10;
    WordGrid grid{field.cols(), field.rows()};
    for (int row = 0; row < field.rows(); ++row)
        addRuns(grid, field, types, {0, row}, kStepRight);
    for (int col = 0; col < field.cols(); ++col)
        addRuns(grid, field, types, {col, 0}, kStepDown);
    // pick divides by the count of a length, so a length without words has to be refused before
    // fillWords.
    if (grid.words.empty() || grid.letters.size() > WordGrid::kMostLetters ||
        std::ranges::any_of(grid.words, [&](const Word& word) { return library.count(word.length) == 0; }))
        return std::nullopt;
    // Each attempt draws words and lays them out solved again. If the last one fails too, its grid
    // is returned with some letters still in place.
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
        fillWords(grid, library, random);
        if (shuffle(grid, random))
            break;
    }
    return grid;
}

std::optional<WordGrid> layoutText(std::string_view text, float ratio, Random& random) {
    std::vector<std::u32string> words;
    std::size_t textLength = 0;
    // Translators put spaces that do not break before some signs, and Japanese keyboards type wide ones. They are no
    // letters either.
    std::string plain(text);
    for (const char* space : {"\u00A0", "\u202F", "\u3000"})
        plain = strReplaceAll(plain, space, " ");
    for (const std::string_view word : strTok(plain, " \t\r\n"))
        textLength += words.emplace_back(decodeUtf8(word)).size() + 1;
    if (words.empty() || textLength > WordGrid::kMostLetters)
        return std::nullopt;

    const TextLayout layout = chooseLayout(words, textLength, ratio);
    const bool fromRight = runsFromRight(decodeUtf8(text));
    WordGrid grid{static_cast<int>(layout.width), static_cast<int>(layout.lines.size())};
    for (int row = 0; row < grid.rows; ++row) {
        const TextLayout::Line line = layout.lines[row];
        auto col = static_cast<int>((layout.width - line.length) / 2);
        for (std::size_t i = 0; i < line.words; ++i) {
            const std::u32string& word = words[grid.words.size()];
            const auto length = static_cast<int>(word.size());
            // Mirrors the column: with 10 columns, col 0 and length 3 the word covers 7 to 9. A
            // reversed one starts at 9 and steps left.
            const int left = fromRight ? grid.cols - col - length : col;
            // A number in an Arabic text is read from the left all the same.
            const bool isReversed = runsFromRight(word);
            grid.addWord(static_cast<int>(grid.words.size()) + 1, {isReversed ? left + length - 1 : left, row},
                         isReversed ? GridPos{-1, 0} : kStepRight, word.size());
            grid.setTarget(grid.words.back(), word);
            col += length + 1;
        }
    }
    // The words are given, so there is no second attempt, and a letter may remain in place.
    shuffle(grid, random);
    return grid;
}

} // namespace tessarine::viewer::words
