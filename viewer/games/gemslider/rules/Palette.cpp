/*
 * Keeps the set of colours that may be drawn and picks from it at random. add fills the set,
 * removeSpareColors shrinks it to what the board shows, and randomOtherColor draws from a copy
 * made by getPresentColors.
 */
#include "viewer/games/gemslider/rules/Palette.h"

#include "viewer/base/Log.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {

Palette::Palette(int colorCount, Random& random) : m_random(random) {
    for (int color = 1; color <= colorCount; ++color)
        add(static_cast<Kind>(color));
}

void Palette::add(Kind kind) {
    if (isColor(kind))
        m_colors.insert(kind);
}

bool Palette::removeSpareColors(const GemGrid& grid) {
    std::vector<Kind> shown;
    for (const GridPos at : grid.where(std::mem_fn(&GGemSliderNode::hasGem))) {
        if (std::ranges::count(shown, grid[at].gem) > 0)
            continue;
        logMessage("\nGGemSliderModel::removeSpareColors present color at [%d] = %d", static_cast<int>(shown.size()),
                   static_cast<int>(grid[at].gem));
        shown.push_back(grid[at].gem);
    }
    for (const Kind color : m_colors)
        logMessage("GGemSliderItemHelper::removeColorsNotInList have color %d\n", static_cast<int>(color));
    // With colours 1, 2 and 3 and a board of 1, 3 and 14, colour 2 goes and the result is true. A
    // board without gems empties the palette.
    return std::erase_if(m_colors, [&](Kind color) { return std::ranges::count(shown, color) == 0; }) > 0;
}

std::vector<Kind> Palette::getPresentColors() const {
    for (const Kind color : m_colors)
        logMessage("\nGGemSliderItemHelper::getPresentColors existing colors %d", static_cast<int>(color));
    return {m_colors.begin(), m_colors.end()};
}

Kind Palette::randomOtherColor(Kind current) const {
    std::vector<Kind> colors = getPresentColors();
    // A lone colour is kept even if it is the current one, so that there is something to draw.
    // Kind::None is never in the set, so randomColor draws from all.
    if (colors.size() > 1)
        std::erase(colors, current);
    return colors.empty() ? Kind::FirstColor : pickRandom(colors, m_random);
}

} // namespace tessarine::viewer::gemslider
