#pragma once

#include "viewer/games/common/CellGrid.h"
#include "viewer/games/common/LevelFile.h"

#include <optional>
#include <string>

namespace tessarine::viewer {

class GData;

/// Which level a game asks for.
struct LevelChoice {
    std::string projectFolder;
    std::string file;
    int id = 0;
    /// The id of the level's "rule" that applies; a negative one asks for none.
    int preset = -1;
};

/// How a game words the failures to find its level.
struct LevelComplaints {
    const char* unreadable;
    /// What stands before " not found root XML" and " level[<id>] not found".
    const char* loader;
};

/// A level together with the file that holds it.
struct FoundLevel {
    LevelFile file;
    LevelElement level;
    /// Missing when no rule applies.
    LevelElement rule;

    /// The rule's value, or else the level's.
    [[nodiscard]] std::optional<int> findInt(const char* name) const;
    /// Makes each attribute of "user_data" a parameter "user_data.<name>".
    void copyUserData(GData& params) const;
};

/// A failure is logged.
[[nodiscard]] std::optional<FoundLevel> lookUpLevel(const LevelChoice& choice, const LevelComplaints& complaints);

/// Fills a grid row by row with the `charToDigit` of one character each; white space and commas may part them. What
/// the text does not reach stays as it is.
void readDigitGrid(std::string_view text, CellGrid<int>& grid);

} // namespace tessarine::viewer
