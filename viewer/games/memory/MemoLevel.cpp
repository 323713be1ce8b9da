/*
 * Turns a level file or the game's own parameters into a board, and computes where its cards lie.
 * Load() looks up the level and takes its shape from a digit grid, a list of points or a plain
 * rectangle, while fromParams() knows just the rectangle. Both get the frame count of an image
 * through a callback, so nothing here touches the images themselves. A caller asks scaleToFit()
 * for a factor first and then gives layOut() the card size already scaled.
 */
#include "viewer/games/memory/MemoLevel.h"

#include "viewer/base/GData.h"
#include "viewer/base/Text.h"
#include "viewer/games/memory/GMemoFieldPosParser.h"

#include <algorithm>

namespace tessarine::viewer::memo {
namespace {

constexpr int kCard = 1;
constexpr int kUsualCols = 4;
constexpr int kUsualRows = 3;

// Limits both sides to between 0 and kLongestSide, so 200 columns become 128 and a negative number
// gives an empty grid.
CellGrid<int> gridOf(int cols, int rows, int value) {
    return {std::clamp(cols, 0, MemoLevel::kLongestSide), std::clamp(rows, 0, MemoLevel::kLongestSide), value};
}

// A filled "field" wins over "field_pos"; points are read just when there is no field. At most 128
// * 128 = 16384 of them are kept, as many as the largest grid has cells.
void readShape(MemoLevel& level, const FoundLevel& found) {
    constexpr std::size_t kMostPositions = MemoLevel::kLongestSide * MemoLevel::kLongestSide;
    const std::string_view field = trimmed(found.level.child("field").text());
    const std::string_view positions = trimmed(found.level.child("field_pos").text());
    if (field.empty() && !positions.empty()) {
        level.positions = GMemoFieldPosParser(positions).points();
        level.positions.resize(std::min(level.positions.size(), kMostPositions));
        return;
    }
    // Without a field each cell is a card. With one the cells start at 0, so that the digits of
    // the field decide which become cards.
    level.grid = gridOf(found.findInt("cols").value_or(kUsualCols), found.findInt("rows").value_or(kUsualRows),
                        field.empty() ? kCard : 0);
    readDigitGrid(field, level.grid);
}

} // namespace

MemoLevel MemoLevel::Load(const LevelChoice& choice, const FrameCounts& frameCount) {
    const auto found = lookUpLevel(choice, {"GMemoSettings::Load() document.LoadFile error", "GMemoSettings::Load"});
    if (!found)
        return {};
    // A number that is missing becomes -1, which a limit takes as not given.
    const auto number = [&](const char* name) { return found->findInt(name).value_or(-1); };
    MemoLevel level{.time = number("time"),
                    .turns = number("turns"),
                    .frames = found->level.getInt("frames", frameCount(found->level.getInt("clipImgs", kNoId))),
                    .duplicates = number("dup") == 1,
                    .backs = number("clipBgs"),
                    .pictures = number("clipImgs"),
                    .keys = number("clipKeys"),
                    .pictureBackground = number("clipImgBg")};
    // Whatever its value, a rule's "frames" asks for all pictures.
    if (found->rule.findInt("frames"))
        level.frames = frameCount(level.pictures);
    for (const LevelElement& fake : found->level.child("fakes").children("fake"))
        level.fakes.push_back({fake.getInt("pos", -1), fake.getInt("frame", -1)});
    readShape(level, *found);
    return level;
}

// Without the classic group the level keeps its limits but has no grid, and so no cards.
MemoLevel MemoLevel::fromParams(const GData& params, const FrameCounts& frameCount) {
    MemoLevel level{.time = params.getInt("modtm", 60'000), .turns = params.getInt("modmv", 20)};
    const GData* classic = params.findChild("memoClassicPars");
    if (!classic)
        return level;
    level.backs = classic->getInt("bg", kNoId);
    // The chosen level is part of the key: level 3 takes its pictures from "pict3".
    level.pictures = classic->getInt(formatText("pict%d", classic->getInt("level")), kNoId);
    level.keys = classic->getInt("pictKey", kNoId);
    level.frames = frameCount(level.pictures);
    level.duplicates = classic->getBool("duplicate");
    level.grid = gridOf(params.getInt("cols", kUsualCols), params.getInt("rows", kUsualRows), kCard);
    return level;
}

// Only cells of exactly 1 count, as in layOut(), so the count and the number of centres agree.
int MemoLevel::cardCount() const {
    return static_cast<int>(std::ranges::count(grid, kCard) + std::ssize(positions));
}

std::vector<GVec2f> MemoLevel::layOut(GVec2f cardSize, GVec2f gap) const {
    std::vector<GVec2f> centres = positions;
    // With a size of 100 and no gap, four columns get the centres -150, -50, 50 and 150.
    const auto along = [](int index, int count, float size, float pitch) {
        return static_cast<float>(index) * pitch - (pitch * static_cast<float>(count) - size) / 2;
    };
    for (int i = 0; i < grid.count(); ++i) {
        if (const GridPos at = grid.positionOf(i); grid[at] == kCard) {
            centres.push_back({along(at.col, grid.cols(), cardSize.x, cardSize.x + gap.x),
                               along(at.row, grid.rows(), cardSize.y, cardSize.y + gap.y)});
        }
    }
    return centres;
}

// The gaps keep their size, so they are taken off the area before it is shared out. For a width of
// 430, 4 columns, a gap of 10 and cards 50 wide, (430 - 30) / 4 / 50 gives 2. The smaller factor
// of both directions wins, so that neither overflows. A level of free positions has no grid and
// stays at 1.
float MemoLevel::scaleToFit(GVec2f area, GVec2f cardSize, GVec2f gap) const {
    if (grid.count() == 0 || cardSize.x <= 0 || cardSize.y <= 0)
        return 1;
    const auto cols = static_cast<float>(grid.cols());
    const auto rows = static_cast<float>(grid.rows());
    const float factor =
        std::min((area.x - (cols - 1) * gap.x) / cols / cardSize.x, (area.y - (rows - 1) * gap.y) / rows / cardSize.y);
    // Gaps that take up the whole area leave a factor of 0 or less, which would make the cards
    // vanish or flip.
    return factor > 0 ? factor : 1;
}

} // namespace tessarine::viewer::memo
