/*
 * Turns a level's description into a mixed grid, its scores and its limits. Load looks the level
 * up and then goes one of two ways: a field of digits is filled with words from the library, or,
 * without a field, a row of the project's texts is laid out. Trouble with the scores or library
 * file is logged and answered with a default object, so a load ends early only for want of a level
 * or a grid.
 */
#include "viewer/games/words/WordLevel.h"

#include "viewer/base/Log.h"
#include "viewer/games/words/rules/GridBuilder.h"

#include <algorithm>

namespace tessarine::viewer::words {
namespace {

WordScores readScores(const WordSources& sources) {
    if (sources.scoresFile.empty())
        return {};
    const Result<LevelFile> file = LevelFile::load(sources.level.projectFolder, sources.scoresFile);
    if (!file) {
        logError("The scores file \"%s\" cannot be read: %s", sources.scoresFile.c_str(), file.reason().c_str());
        return {};
    }
    WordScores scores{.combo = file->root().getInt("comboScore", 2000),
                      .chainFactor = file->root().getFloat("chainMultiple", 1.5F)};
    for (const LevelElement& word : file->root().children("word")) {
        // The id is a word length used as an index, so one outside byLength is dropped. Of two
        // entries with the same id the later wins.
        if (const int length = word.getInt("id"); length >= 0 && length < std::ssize(scores.byLength))
            scores.byLength[length] = word.getInt("score");
    }
    return scores;
}

WordLibrary readLibrary(const WordSources& sources) {
    // An empty name becomes a failure with its own reason, so both cases share the logging below.
    const Result<LevelFile> file = sources.libraryFile.empty()
                                       ? Failure{"none is named"}
                                       : LevelFile::load(sources.level.projectFolder, sources.libraryFile);
    if (file)
        return WordLibrary(file->root().text());
    logMessage("\nCan't load lib: %s%s", sources.level.projectFolder.c_str(), sources.libraryFile.c_str());
    logError("The word library \"%s\" cannot be read: %s", sources.libraryFile.c_str(), file.reason().c_str());
    return WordLibrary();
}

std::optional<WordGrid> readField(const FoundLevel& found, const WordLibrary& library, Random& random) {
    const auto side = [&](const char* name) {
        // A missing side counts as 5, and one of 200 becomes 128. A side of 0 leaves no words, and
        // buildField then returns nothing.
        return std::clamp(found.findInt(name).value_or(5), 0, WordLevel::kLongestSide);
    };
    CellGrid<int> field(side("w"), side("h"));
    readDigitGrid(found.level.child("field").text(), field);
    std::map<int, WordDesc> types;
    // A lock of 1 sets hasNoClues and a swap of 1 sets keepsItsLetters. emplace keeps the first
    // entry for a type and ignores later ones.
    for (const LevelElement& word : found.level.child("words").children("word"))
        types.emplace(word.getInt("type"), WordDesc{word.getInt("lock") == 1, word.getInt("swap") == 1});
    return buildField(field, types, library, random);
}

void logLevel(const WordGrid& grid, const WordLibrary& library) {
    constexpr const char* kRule = "\n-----------------------------------";
    std::string text = kRule;
    for (const Word& word : grid.words) {
        text += formatText("\nLine type = %d, data = ", word.type);
        for (const Letter& letter : grid.lettersOf(word))
            text += formatText("[%d.%d],", letter.cell.row, letter.cell.col);
    }
    text += kRule;
    for (std::size_t length = 0; length < WordLibrary::kLengths; ++length) {
        if (library.count(length) > 0)
            text += formatText("\nWord len = %zu, count = %zu", length, library.count(length));
    }
    text += kRule;
    for (const Word& word : grid.words)
        text += formatText("\nLine type = %d, str = %s", word.type, encodeUtf8(grid.targetOf(word)).c_str());
    logMessage("%s%s", text.c_str(), kRule);
}

} // namespace

std::optional<WordLevel> WordLevel::Load(const WordSources& sources, GData& params, Random& random) {
    const auto found = lookUpLevel(sources.level, {"GWords::Load() document.LoadFile error", "GWords::Load()"});
    if (!found)
        return std::nullopt;
    // Comes before the words are made, so params is filled even when no grid results.
    found->copyUserData(params);

    WordLibrary library;
    std::optional<WordGrid> grid;
    if (!found->level.child("field").text().empty()) {
        library = readLibrary(sources);
        grid = readField(*found, library, random);
    } else if (const int row = found->findInt("txtID").value_or(-1); row >= 0) {
        // The rule's ratio goes before the level's, and 1 stands in when neither has one.
        grid = layoutText(sources.text(row), found->rule.getFloat("ratio", found->level.getFloat("ratio", 1)), random);
    } else {
        logMessage("\nGWords::Load() error: field is empty");
    }
    if (!grid)
        return std::nullopt;
    if (logEnabled())
        logLevel(*grid, library);
    return WordLevel{std::move(*grid), readScores(sources), found->findInt("moves").value_or(-1),
                     found->findInt("time").value_or(-1)};
}

} // namespace tessarine::viewer::words
