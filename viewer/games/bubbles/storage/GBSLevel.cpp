/*
 * Turns the level elements of a file into level data for two generations of the game.
 * readFirstLevel() and readSecondLevel() both have readCommon() read the size, the colours, the
 * moves and the cells, and then add what their own generation has. The cells come one by one from
 * the front of a text, in a format that depends on the generation. A missing level or an unusable
 * field comes back as a failure with a message, while several other numbers are clamped into
 * range.
 */
#include "viewer/games/bubbles/storage/GBSLevel.h"

#include "viewer/base/Text.h"
#include "viewer/games/common/Digits.h"

#include <numeric>

namespace tessarine::viewer::bubbles {
namespace {

constexpr std::string_view kSeparators = " \t\r\n\v\f,";
constexpr char kEmptyCell = '*';

/// The places of a cell's characters. The second means nothing.
enum CellCharacter : std::size_t { Color, Unused, Pin, Kind, Direction };

/// Takes one cell from the front of a text that begins with one.
GBSBubbleInfo takeCell(std::string_view& text, Generation generation) {
    // The star is a whole cell by itself and needs no separator after it.
    if (text.front() == kEmptyCell) {
        text.remove_prefix(1);
        return {};
    }
    // Up to five characters, fewer if a separator comes first. The caller has skipped leading
    // separators, so at least one character is taken and the text gets shorter with each call.
    std::string_view token = text.substr(0, Direction + 1);
    token = token.substr(0, token.find_first_of(kSeparators));
    // A star also ends a short cell here, so "3*5" gives colour 3, an empty cell and colour 5.
    if (generation == Generation::First)
        token = token.substr(0, token.find(kEmptyCell));
    const auto digit = [&](CellCharacter place) { return place < token.size() ? charToDigit(token[place]) : 0; };
    const auto kind = static_cast<BSFunc>(digit(Kind));
    // Only a directional cell of the second generation owns a fifth character. Otherwise that
    // character stays in the text and begins the next cell, so cells of four characters can follow
    // each other without separators.
    if (generation == Generation::First || kind != BSFunc::Directional)
        token = token.substr(0, Direction);
    text.remove_prefix(token.size());
    // A colour of 0 asks for a random one and not for an empty cell, which is what the star is
    // for.
    return {digit(Color) > 0 ? digit(Color) : GBSBubbleInfo::kRandomColor, digit(Pin), kind, digit(Direction)};
}

Status readCommon(GBSLevel& level, LevelElement element, int id, Generation generation) {
    if (!element)
        return Failure{formatText("GBSLevel::Load level[%d] not found", id)};
    level.columns = element.getInt("w", level.columns);
    level.rows = element.getInt("h", level.rows);
    level.moves = element.getInt("moves", level.moves);
    level.colors = element.getInt("colors", level.colors);
    // Checked before the cells are allocated, as the product of the two sides becomes their
    // number.
    if (std::min(level.columns, level.rows) < 1 || std::max(level.columns, level.rows) > Geometry::kLongestSide) {
        return Failure{formatText("GBSLevel::Load() error: a field of %d x %d cells; each side must be from 1 to %d",
                                  level.columns, level.rows, Geometry::kLongestSide)};
    }
    if (!element.child("field"))
        return Failure{"GBSLevel::Load() error: field is not specified"};
    std::string_view text = element.child("field").text();
    if (text.empty())
        return Failure{"GBSLevel::Load() error: field is empty"};

    level.cells.resize(level.columns * level.rows);
    for (GBSBubbleInfo& cell : level.cells) {
        // When only separators are left, the search gives npos, and min() makes that the whole
        // rest. A text that ends early leaves the remaining cells empty, and whatever follows the
        // last cell is ignored.
        text.remove_prefix(std::min(text.find_first_not_of(kSeparators), text.size()));
        if (text.empty())
            break;
        cell = takeCell(text, generation);
    }
    return {};
}

Goals readGoals(LevelElement element) {
    Goals goals{.score = element.getInt("score", -1)};
    for (int color = 1; color <= ColorSet::kHighest; ++color)
        goals.jokers[color] = std::max(element.getInt(formatText("goal%d007", color).c_str()), 0);
    goals.jokers[kColorY] = std::max(element.getInt("goalY007"), 0);
    return goals;
}

void noteKind(GBS2LevelData& level, const GBSBubbleInfo& cell) {
    const auto kind = static_cast<int>(cell.kind);
    // Plain is kind 0 and is not recorded, which leaves bit 0 free for the Y colour. The kind
    // comes from a character of the file, and bitset::set() throws for a position out of range,
    // hence the bounds.
    if (cell.color == kColorY)
        level.kinds.set(0);
    else if (kind > 0 && kind < kKindCount && cell.kind != BSFunc::Joker)
        level.kinds.set(kind);
    // Depends on the goals, so they have to be read before the first cell is noted.
    if (cell.kind == BSFunc::Joker && !level.goals.hasColorGoal())
        level.goals.everyJoker = true;
}

/// The rows that start above the top edge need room below it, once they have come down.
void addPatternRows(GBS2LevelData& level) {
    // Looks from the end for the last cell that is not empty. If there is none, the search stops
    // at rend() and the number of used rows is 0.
    const auto last = std::find_if(level.cells.rbegin(), level.cells.rend(),
                                   [](const GBSBubbleInfo& cell) { return cell.color != 0; });
    // Rounds up to whole rows. With 16 columns and the last bubble at index 330, 331 cells make 21
    // rows; if maxRows is 10 and 17 rows are available, the field needs 17 + 11 = 28 rows.
    const int usedRows = (static_cast<int>(level.cells.rend() - last) + level.columns - 1) / level.columns;
    level.rows = std::max(level.rows, level.rowsAvailable + std::max(usedRows - level.maxRows, 0));
    // The number of columns stays the same, so the new cells are whole empty rows at the end and
    // the old ones keep their places.
    level.cells.resize(level.columns * level.rows);
}

} // namespace

void GBS2LevelData::shuffle(ColorSet colors, Random& random) {
    std::array<int, kHighestColor + 1> changed{};
    std::iota(changed.begin(), changed.end(), 0);
    // Swapping keeps this a permutation, so two colours never merge into one. With the colours 1,
    // 2 and 3 and three picks of 3, colour 1 ends as 3, 2 as 1 and 3 as 2. Colours outside the set
    // keep their number.
    for (int place = 0; place < colors.size(); ++place)
        std::swap(changed[colors[place]], changed[colors.pick(random)]);
    for (GBSBubbleInfo& cell : cells)
        cell.color = cell.color > 0 ? changed[cell.color] : cell.color;
    // A copy, as writing the goals in place would overwrite counts that have yet to be moved.
    const ColorCounts wanted = goals.jokers;
    for (int color = 1; color <= kHighestColor; ++color)
        goals.jokers[changed[color]] = wanted[color];
}

Result<LevelFile> openLevelFile(const std::string& projectFolder, const std::string& name) {
    Result<LevelFile> file = LevelFile::load(projectFolder, name);
    if (file)
        return file;
    if (file.reason() == LevelFile::kNoRoot)
        return Failure{"GBSLevel::Load not found root XML"};
    return Failure{"GBSLevel::Load() document.LoadFile error (" + name + ": " + file.reason() + ")"};
}

Result<GBSLevelData> readFirstLevel(const LevelFile& file, int id, int preset) {
    const LevelElement element = file.findLevel(id);
    GBSLevelData level;
    if (const Status read = readCommon(level, element, id, Generation::First); !read)
        return read.failure();
    level.addRow = element.getInt("addRow");
    if (const LevelElement rule = element.child("rules").childWithId("rule", preset); rule && preset >= 0) {
        // What the rule leaves out falls back to these defaults and not to the level's own values:
        // a level of 6 colours whose rule names no number gets 4.
        const GBSLevel defaults;
        level.colors = rule.getInt("colors", defaults.colors);
        level.moves = rule.getInt("moves", defaults.moves);
    }
    // Comes after the rule, so that the rule's number is limited as well.
    level.colors = std::clamp(level.colors, 1, kHighestColor);
    return level;
}

Result<GBS2LevelData> readSecondLevel(const LevelFile& file, int id) {
    constexpr float kLargestWeight = 1000;
    const LevelElement element = file.findLevel(id);
    GBS2LevelData level;
    if (const Status read = readCommon(level, element, id, Generation::Second); !read)
        return read.failure();
    level.colors = std::clamp(level.colors, 1, ColorSet::kHighest);
    level.kind = static_cast<GBS2LevelData::Kind>(element.getInt("kind"));
    level.time = element.getInt("time", level.time);
    level.extraMoves = element.getInt("extraMoves");
    level.rowsAvailable = std::clamp(element.getInt("ha", level.rowsAvailable), 0, Geometry::kLongestSide);
    level.maxRows = std::clamp(element.getInt("maxRows"), 0, Geometry::kLongestSide);
    level.pattern = element.getInt("pattern") == 1;
    level.weights = {std::clamp(element.getFloat("gunk"), -kLargestWeight, kLargestWeight), element.getFloat("guna")};

    level.goals = readGoals(element.child("goal"));
    for (const GBSBubbleInfo& cell : level.cells)
        noteKind(level, cell);
    if (level.pattern)
        addPatternRows(level);
    return level;
}

} // namespace tessarine::viewer::bubbles
