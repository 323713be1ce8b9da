/*
 * Turns parameters and an optional level file into the rules and the starting board of a number
 * grid. readSettings fills the settings from the parameters; loadLevel then lets the level
 * override size and supply, and builds the grid from the result. Call them in that order, since a
 * value that the level omits keeps what the settings already hold.
 */
#include "viewer/games/puzzles/digitz/DigitzLevel.h"

#include "viewer/games/common/LevelFile.h"
#include "viewer/games/puzzles/BoardLimit.h"

namespace tessarine::viewer::digitz {
namespace {

/// A size that is refused leaves the former one.
bool resize(DigitzSettings& settings, int cols, int rows) {
    // Sides below 1 become 1, so 0 by 5 turns into 1 by 5. A board of 300 by 300 has 90000 cells
    // and is refused.
    cols = std::max(cols, 1);
    rows = std::max(rows, 1);
    if (!acceptBoardSize("GDigitz", cols, rows))
        return false;
    settings.cols = cols;
    settings.rows = rows;
    return true;
}

/// From the parameters or from a level's rule.
template <typename Element>
void readSupply(const Element& element, DigitzSettings& settings) {
    // The present value is the fallback, so rules read one after another add up, and the later one
    // wins where both name a key.
    settings.percentFilled = element.getInt("field_busy", settings.percentFilled);
    settings.afterMerge.count = element.getInt("game_add_good", settings.afterMerge.count);
    settings.afterMiss.count = element.getInt("game_add_bad", settings.afterMiss.count);
}

/// Gives the text of the field; empty on failure.
std::string readLevel(const LevelFile& file, int id, DigitzSettings& settings) {
    const LevelElement level = file.findLevel(id);
    const std::string_view field = level.child("field").text();
    if (field.empty()) {
        logMessage("\nGDigitz::loadLevel error: level[%d] %s", id, level ? "has no field" : "not found");
        return {};
    }
    // A refused size ends the reading before the rules, which leaves the settings untouched.
    if (!resize(settings, level.getInt("cols", settings.cols), level.getInt("rows", settings.rows)))
        return {};
    for (const LevelElement& rule : level.child("rules").children("rule")) {
        if (rule.findInt("id"))
            readSupply(rule, settings);
    }
    // The copy stays valid after the caller's file is gone.
    return std::string(field);
}

} // namespace

DigitzSettings readSettings(const GData& params) {
    DigitzSettings settings;
    resize(settings, params.getInt("cols", settings.cols), params.getInt("rows", settings.rows));
    settings.sumMode = params.getBool("game_mode");
    settings.percentages = parseIntList(params.getStr("dPer"));
    settings.deleteValue = params.getInt("delete_value", settings.deleteValue);
    settings.deleteNum = params.getInt("delete_num", settings.deleteNum);
    settings.neededSum = params.getInt("sum_needed_dig", settings.neededSum);
    settings.valueGoal = params.getInt("num_needed_2048", settings.valueGoal);
    settings.scoreGoal = params.getInt("score_to_win", settings.scoreGoal);
    settings.copiesValues = params.getInt("add_all") != 0;
    settings.afterMerge.scaled = params.getBool("use_formula_good");
    settings.afterMiss.scaled = params.getBool("use_formula_bad");
    settings.leastSupply = params.getInt("game_add_min");
    readSupply(params, settings);
    return settings;
}

NumberGrid loadLevel(const GData& params, const std::string& projectFolder, DigitzSettings& settings) {
    std::string field;
    if (const std::string name = params.getStr("levelFile"); !name.empty()) {
        if (const Result<LevelFile> file = LevelFile::load(projectFolder, name))
            field = readLevel(*file, params.getInt("levelID"), settings);
        else
            logError("GDigitz::loadLevel error: \"%s\" cannot be read: %s", name.c_str(), file.reason().c_str());
    }
    // The grid is made only now because readLevel may have changed the size. Without a level the
    // field is empty.
    NumberGrid grid(settings.cols, settings.rows);
    grid.readField(field);
    return grid;
}

} // namespace tessarine::viewer::digitz
