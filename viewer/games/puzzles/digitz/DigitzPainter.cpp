/*
 * Translates between grid cells and points, and draws the board. The constructor reads the images,
 * the cell size and a colour table indexed by powers of two; the other methods only use them.
 * Points are relative to the board's corner, so callers add or subtract its position.
 */
#include "viewer/games/puzzles/digitz/DigitzPainter.h"

#include "viewer/widgets/basic/Look.h"

#include <bit>

namespace tessarine::viewer::digitz {
namespace {

constexpr float kDefaultCellSize = 84;
constexpr int kDefaultFontSize = 24;
constexpr std::uint32_t kDefaultColour = 0xFF5555FF;
constexpr std::uint32_t kDefaultValueColour = 0xFF000000;

/// Rounded down, and 0 for what is below 1.
std::size_t log2Int(int value) {
    // 8 has a bit width of 4 and gives 3; 9 gives 3 as well.
    return static_cast<std::size_t>(std::bit_width(static_cast<unsigned>(std::max(value, 1)))) - 1;
}

} // namespace

DigitzPainter::DigitzPainter(const GObject& game)
    : m_cell(game.clip), m_mark(game.clip), m_fontSize(game.getParamInt("font_size", kDefaultFontSize)),
      m_colour(game.getParamColor("font_color", kDefaultColour)) {
    readLook(m_cell, game, "cell_res");
    readLook(m_mark, game, "cell_can_move");
    // A positive "cell_size" makes the cells square. Without it the image's own side counts, and
    // the default steps in when that is below 1.
    const auto side = [&](float ofImage) {
        const int size = game.getParamInt("cell_size", truncateToInt(ofImage));
        return size > 0 ? static_cast<float>(size) : kDefaultCellSize;
    };
    m_cellSize = {side(m_cell.w()), side(m_cell.h())};
    for (const GDataPtr& entry : game.params().findGroup("color_list")) {
        const std::size_t power = log2Int(entry->getInt("item_value"));
        // Values below 2 have no place in the table, as power - 1 would wrap around.
        if (power == 0)
            continue;
        // Entries may come in any order. If 8 comes first, the table grows to 3, and the places of
        // 2 and 4 hold the general colour until they are set.
        m_colours.resize(std::max(m_colours.size(), power), m_colour);
        m_colours[power - 1] = IGColor::fromArgb(entry->getHex("item_font_color", kDefaultValueColour));
    }
}

GVec2f DigitzPainter::centreOf(GridPos at) const {
    return {(static_cast<float>(at.col) + 0.5F) * m_cellSize.x, (static_cast<float>(at.row) + 0.5F) * m_cellSize.y};
}

GridPos DigitzPainter::cellAt(GVec2f point) const {
    // The floor matters left of and above the board: at a cell width of 84, -10 gives -1, where
    // truncation alone would give column 0.
    return {truncateToInt(std::floor(point.x / m_cellSize.x)), truncateToInt(std::floor(point.y / m_cellSize.y))};
}

IGColor DigitzPainter::colourOf(int value) const {
    // Subtracting 1 gives 4 the index 1 and 8 the index 2, as the constructor stored them. A value
    // in between, such as 5, shares the colour of the next power, and one beyond the table takes
    // its last colour.
    return m_colours.empty() ? m_colour : m_colours[std::min(log2Int(value - 1), m_colours.size() - 1)];
}

void DigitzPainter::draw(IGRender& render, const NumberGrid& grid, const std::optional<MovingDigit>& moving) const {
    // The copy is needed because setFrame changes the clip and this method is const.
    GClip ground = m_cell;
    for (int index = 0; index < grid.count() && ground.hasImage(); ++index) {
        const GridPos at = grid.positionOf(index);
        if (!grid[at].active)
            continue;
        ground.setFrame(grid[at].paint);
        drawAt(render, ground, centreOf(at));
        if (grid[at].marked)
            drawAt(render, m_mark, centreOf(at));
    }
    render.setFont(0);
    render.setFontSize(m_fontSize);
    // A second pass puts the digits above the grounds, so that a sliding one is not covered by a
    // later cell.
    for (int index = 0; index < grid.count(); ++index) {
        if (const GridPos at = grid.positionOf(index); grid[at].value > 0)
            drawDigit(render, grid[at].value, moving && moving->cell == at ? moving->position : centreOf(at));
    }
}

void DigitzPainter::drawDigit(IGRender& render, int value, GVec2f centre) const {
    const std::string text = std::to_string(value);
    render.setColor(colourOf(value));
    render.drawText(text, centre.x - render.textWidth(text) / 2, centre.y);
}

} // namespace tessarine::viewer::digitz
