#pragma once

#include "viewer/games/common/LevelLookup.h"
#include "viewer/games/words/rules/WordRules.h"

#include <functional>

namespace tessarine::viewer::words {

/// Where a level and its words come from. The files lie in the project's folder.
struct WordSources {
    LevelChoice level;
    std::string scoresFile;
    std::string libraryFile;
    /// Gives a row of the project's texts.
    std::function<std::string(int row)> text;
};

/// A level of the word game, read and mixed.
struct WordLevel {
    static constexpr int kLongestSide = 128;

    /// Nothing when the level cannot be found or has no words. Its "user_data" goes into `params`.
    [[nodiscard]] static std::optional<WordLevel> Load(const WordSources& sources, GData& params, Random& random);

    WordGrid grid;
    WordScores scores;
    int moves;
    /// For a battle.
    int time;
};

} // namespace tessarine::viewer::words
