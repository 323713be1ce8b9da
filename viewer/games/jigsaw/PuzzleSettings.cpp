/*
 * Reads a puzzle's level and its way of playing from parameters, and brings sizes into a range
 * that the board can use. A level comes either from the entry that findPuzzleLevel() looks up,
 * through read(), or from the puzzle's own parameters, through readBoardParams().
 */
#include "viewer/games/jigsaw/PuzzleSettings.h"

#include "viewer/base/GData.h"

#include <algorithm>

namespace tessarine::viewer::jigsaw {

void PuzzleLevel::read(const FoundLevel& found) {
    // A missing size gets a default, but a given 0 or less becomes 0, and exists() is then false.
    // 200 becomes 128.
    cols = std::clamp(found.findInt("cols").value_or(4), 0, kLongestSide);
    rows = std::clamp(found.findInt("rows").value_or(3), 0, kLongestSide);
    rots = std::max(found.findInt("rots").value_or(0), 0);
    time = found.findInt("time").value_or(-1);
    turns = found.findInt("turns").value_or(-1);
    picture = found.findInt("res").value_or(kNoId);
}

// Everything but the number is reset first, so no limits or picture of an earlier level remain.
// Sizes start at 1 here, so the level always exists.
void PuzzleLevel::readBoardParams(const GData& params) {
    *this = {.number = number};
    cols = std::clamp(params.getInt("cols", 2), 1, kLongestSide);
    rows = std::clamp(params.getInt("rows", 2), 1, kLongestSide);
    rots = std::max(params.getInt("rot"), 0);
}

std::optional<FoundLevel> findPuzzleLevel(const GData& params, const std::string& projectFolder) {
    return lookUpLevel(
        {projectFolder, params.getStr("lvlfile"), params.getInt("lvlnum"), params.getInt("rules_preset", -1)},
        {"GPuzzleSettings:Load() document.LoadFile error", "GPuzzleSettings::Load"});
}

// Sliding overrides the rule for neighbours. That initialiser reads the member slides, which must
// therefore stay declared before neighboursOnly.
PuzzleSettings::PuzzleSettings(const GData& params)
    : swaps(params.getBool("swp", true)), slides(params.getBool("fif")),
      neighboursOnly(params.getBool("nei") && !slides), fadesSwaps(params.getBool("alSwp", true)),
      fadesTurns(params.getBool("alRot", true)), showsGrid(params.getBool("g", true)),
      selectedAlpha(params.getFloat("alChk", 0.8F)), beginTime(params.getFloat("tmBeg")),
      openTime(params.getFloat("tmOpn")), startTime(params.getFloat("tmStt")), mixTime(params.getFloat("tmMix")),
      swapTime(params.getFloat("tmSwp")), turnTime(params.getFloat("tmRot")), hintInTime(params.getFloat("tmHnt1")),
      hintTime(params.getFloat("tmHnt2")), hintOutTime(params.getFloat("tmHnt3")), finalTime(params.getFloat("tmFin")),
      closeTime(params.getFloat("tmCls")) {}

} // namespace tessarine::viewer::jigsaw
