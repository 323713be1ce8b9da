/*
 * Turns one level of a level file into a JewelLevel and lays that over a board's parameters, rules
 * and grid. Reading goes from the level's own sizes to the rules of the chosen skill, so that a
 * rule overrides the level. Applying the level to the rules may choose the trap number, so a
 * caller that hands rules.trap to the grid must apply the rules first.
 */
#include "viewer/games/match3/jewel/JewelLevel.h"

#include "viewer/base/Text.h"
#include "viewer/core/scene/LevelValue.h"
#include "viewer/games/common/Digits.h"
#include "viewer/games/common/LevelFile.h"

namespace tessarine::viewer::match3 {
namespace {

constexpr std::string_view kSeparators = " ,\t\r\n";

void readSizes(JewelLevel& level, const LevelElement& element) {
    if (const auto numbers = element.findInt("numTokenNums"))
        level.numbers = numbers;
    if (const auto layers = element.findInt("numNodeTypes"))
        level.layers = layers;
}

void readRule(JewelLevel& level, const LevelElement& rule, int ownNumbers) {
    for (const char* name : {"minm", "maxm", "cnum"}) {
        if (const auto value = rule.findInt(name))
            level.parameters[name] = std::to_string(*value);
    }
    // The factor is stored as text with two decimals, so 0.5 becomes "0.50".
    if (const auto factor = rule.findFloat("ccoef"))
        level.parameters["ccoef"] = formatFixed(*factor, 2);
    // The sizes come before the looks, because the length of the look list is tested against the
    // count of numbers that this rule may just have changed.
    readSizes(level, rule);
    std::vector<int> looks = parseIntList(rule.getStr("token_graph"));
    // A list that is too short is dropped whole: with 6 numbers, five entries leave tokenLooks as
    // it was.
    if (!looks.empty() && std::ssize(looks) >= level.numbers.value_or(ownNumbers))
        level.tokenLooks = std::move(looks);
}

CellKind kindOf(char letter) {
    switch (letter) {
    case 'Z':
        return CellKind::Lock;
    case 'Y':
        return CellKind::Brick;
    case 'X':
        return CellKind::Chocolate;
    default:
        return CellKind::Plain;
    }
}

/// The characters of a word are the token's number, its type, the cell's layer and its obstacle.
void readCell(Cell& cell, std::string_view word, int trapNumber) {
    // Characters that a short word lacks read as '0', so "3" means the same as "3000".
    const auto at = [word](std::size_t place) { return place < word.size() ? word[place] : '0'; };
    if (at(0) == '*') {
        cell.kind = CellKind::Gap;
        return;
    }
    cell.layer = charToDigit(at(2));
    cell.kind = kindOf(at(3));
    // Layer and obstacle are set by now. A blocked cell or a leading '0' leaves the token
    // untouched.
    if (cell.isBlocked() || at(0) == '0')
        return;
    // A 'Z' in first place is the trap, while in fourth place it is a lock.
    cell.token.number = at(0) == 'Z' ? trapNumber : charToDigit(at(0));
    cell.token.type = charToDigit(at(1));
}

} // namespace

Result<JewelLevel> JewelLevel::read(const LevelFile& file, int id, int skill, int ownNumbers) {
    const LevelElement element = file.findLevel(id);
    if (!element)
        return Failure{formatText("there is no level with the id %d", id)};
    if (!element.child("field"))
        return Failure{formatText("level %d has no field", id)};
    JewelLevel level{.columns = element.findInt("cols"),
                     .rows = element.findInt("rows"),
                     .field = std::string(element.child("field").text())};
    if (level.field.empty())
        return Failure{formatText("the field of level %d is empty", id)};
    // A side that the level leaves out is tested as 1 and so passes.
    for (const int side : {level.columns.value_or(1), level.rows.value_or(1)}) {
        if (side < 1 || side > Grid::kLongestSide)
            return Failure{formatText("level %d has a side of %d cells", id, side)};
    }
    readSizes(level, element);
    for (const LevelElement& rule : element.child("rules").children("rule")) {
        // Rules with the same id apply in file order, and a later one replaces the values it
        // names.
        if (skill >= 0 && rule.findInt("id") == skill)
            readRule(level, rule, ownNumbers);
    }
    return level;
}

void JewelLevel::applyTo(GData& params) const {
    // Parameters that no rule has named are written too, as empty strings.
    for (const auto& [name, value] : parameters)
        setForLevel(params, name, value);
}

void JewelLevel::applyTo(Rules& rules) const {
    rules.setNumbers(numbers.value_or(rules.numbers));
    rules.layers = std::max(layers.value_or(rules.layers), 0);
    // This needs the final count of numbers: 6 numbers give the trap 7. A trap of 0 or more is
    // kept.
    if (rules.trap < 0)
        rules.trap = rules.numbers + 1;
}

void JewelLevel::applyTo(Grid& grid, int trapNumber) const {
    const std::vector<std::string_view> words = strTok(field, kSeparators);
    // Cell i takes word i. Surplus words are ignored, and cells without a word stay as they are.
    for (int cell = 0; cell < grid.size() && cell < std::ssize(words); ++cell)
        readCell(grid[cell], words[cell], trapNumber);
    grid.linkAll();
}

void keepCentralLayers(Board& board, int side) {
    if (side <= 0)
        return;
    // The limit also keeps count + side from overflowing for a huge side.
    side = std::min(side, Grid::kLongestSide);
    const auto isCentral = [side](int place, int count) {
        // With 8 columns and a side of 4, the places 2 to 5 are central. A side of 3 gives 2 to 4,
        // and a side longer than the board takes in all of it.
        return place >= (count - side) / 2 && place < (count + side) / 2;
    };
    for (Cell& cell : board.grid) {
        if (!isCentral(cell.halfColumn / 2, board.grid.columns()) || !isCentral(cell.row, board.grid.rows()))
            cell.layer = board.rules.layers;
    }
}

} // namespace tessarine::viewer::match3
