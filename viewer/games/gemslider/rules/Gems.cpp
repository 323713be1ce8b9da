/*
 * Works out which shots and chains a board allows, without changing the grid. shotsFrom lists the
 * entries along a side, canEnter judges one of them, and isBlocked combines the two over the four
 * sides. collectChain searches the grid on its own, and logLayers writes it to the log.
 */
#include "viewer/games/gemslider/rules/Gems.h"

#include "viewer/base/Log.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {

void logLayers(const GemGrid& grid, bool withHeadings) {
    if (!logEnabled())
        return;
    const auto logLayer = [&](const char* heading, auto valueOf) {
        std::string text = withHeadings ? heading : "";
        int index = 0;
        for (const GGemSliderNode& node : grid)
            text += formatText("%s%d ", index++ % grid.cols() == 0 ? "\n" : "", static_cast<int>(node.*valueOf));
        logMessage("%s", text.c_str());
    };
    logLayer("\ncells\n", &GGemSliderNode::hasCell);
    logLayer("\ngems\n", &GGemSliderNode::gem);
    logLayer("\nlocks\n", &GGemSliderNode::lock);
}

std::vector<Shot> shotsFrom(Side side, const GemGrid& grid) {
    // Indexed by Side, so the order must stay Top, Right, Bottom, Left. On a grid of 8 by 6, Right
    // starts at {7, 0} and runs down to {7, 5}.
    const Shot firstShots[] = {
        {{0, 0}, kStepDown}, {{grid.cols() - 1, 0}, kStepLeft}, {{0, grid.rows() - 1}, kStepUp}, {{0, 0}, kStepRight}};
    const GridPos along = side == Top || side == Bottom ? kStepRight : kStepDown;
    std::vector<Shot> shots;
    for (Shot shot = firstShots[side]; grid.contains(shot.entry); shot.entry = shot.entry + along)
        shots.push_back(shot);
    return shots;
}

bool canEnter(const GemGrid& grid, Shot shot) {
    const GGemSliderNode& entry = grid[shot.entry];
    const GridPos behind = shot.entry + shot.step;
    // An occupied entry takes a shot only if its gem is unlocked and the next position is a free
    // cell, since just one gem is pushed.
    return entry.hasCell && (!entry.hasGem() || (entry.lock == 0 && grid.contains(behind) && grid[behind].isFree()));
}

bool isBlocked(const GemGrid& grid) {
    return std::ranges::none_of(kSides, [&](Side side) {
        return std::ranges::any_of(shotsFrom(side, grid), [&](Shot shot) { return canEnter(grid, shot); });
    });
}

std::vector<GridPos> collectChain(const GemGrid& grid, GridPos start) {
    CellGrid<char> collected(grid.cols(), grid.rows());
    collected[start] = true;
    std::vector<GridPos> chain{start};
    // The chain is also the queue of a breadth-first search. It grows inside the loop, so it is
    // read by index; iterators would not survive push_back.
    for (std::size_t i = 0; i < chain.size(); ++i) {
        for (const GridPos step : {kStepLeft, kStepDown, kStepRight, kStepUp}) {
            const GridPos next = chain[i] + step;
            // The mark is set last, once the gem is known to match, and keeps a position from
            // entering twice.
            if (grid.contains(next) && grid[next].gem == grid[start].gem && !std::exchange(collected[next], true))
                chain.push_back(next);
        }
    }
    return chain;
}

} // namespace tessarine::viewer::gemslider
