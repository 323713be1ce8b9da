/*
 * Holds the grid and carries out the changes to it, keeping view, palette and score in step. Gems
 * come in through put and leave through take, which is silent, or hit, which respects locks and
 * lets the view fade them. The bonuses and chains are built from hits on sets of positions. The
 * model decides when these run.
 */
#include "viewer/games/gemslider/rules/GemBoard.h"

#include "viewer/games/common/RandomPicks.h"

namespace tessarine::viewer::gemslider {

GemBoard::GemBoard(GemGrid grid, int colorCount, const ScoreRules& scoreRules, Random& random, GemView& view)
    : palette(colorCount, random), scoring(scoreRules), m_grid(std::move(grid)), m_random(random), m_view(view) {
    // Every gem of the level is put again in its place, which turns RandomColor into a real colour
    // and makes the gem known to palette and view. Spare colours can be told only after that.
    for (const GridPos at : m_grid.where(std::mem_fn(&GGemSliderNode::hasGem)))
        put(m_grid[at].gem == Kind::RandomColor ? palette.randomColor() : m_grid[at].gem, at, m_grid[at].lock);
    palette.removeSpareColors(m_grid);
    logLayers(m_grid, true);
}

void GemBoard::put(Kind kind, GridPos at, int lock) {
    m_grid[at].gem = kind;
    m_grid[at].lock = lock;
    palette.add(kind);
    m_view.addItem(kind, at, lock);
}

void GemBoard::take(GridPos at) {
    m_grid[at].gem = Kind::None;
    m_grid[at].lock = 0;
    m_view.removeItem(at);
}

GridPos GemBoard::enter(Kind kind, Shot shot) {
    if (m_grid[shot.entry].hasGem()) {
        // Must precede put, which overwrites the node and replaces the item shown there. The
        // shifted gem keeps its lock, while the new one starts without.
        m_grid[shot.entry + shot.step] = m_grid[shot.entry];
        m_view.shiftItem(shot.entry, shot.entry + shot.step);
    }
    put(kind, shot.entry);
    return slide(shot.entry, shot.step);
}

GridPos GemBoard::slide(GridPos from, GridPos step) {
    GridPos to = from;
    while (m_grid.contains(to + step) && m_grid[to + step].isFree() && m_grid[to + step].lock == 0)
        to = to + step;
    // Only the gem moves and a lock would stay behind, so callers slide unlocked gems. A gem that
    // cannot move swaps with itself.
    std::swap(m_grid[from].gem, m_grid[to].gem);
    m_view.moveItem(from, to);
    return to;
}

void GemBoard::paintGray(GridPos at, Kind kind) {
    // The lock is passed on, since put would otherwise reset it to 0.
    put(kind, at, m_grid[at].lock);
    scoring.addGray();
}

bool GemBoard::hit(GridPos at) {
    GGemSliderNode& node = m_grid[at];
    if (!node.hasGem())
        return false;
    // One hit takes one lock or the gem, never both: a gem with 2 locks needs three hits.
    if (node.lock > 0) {
        --node.lock;
        m_view.unlockItem(at);
        scoring.addUnlock();
    } else {
        node.gem = Kind::None;
        m_view.matchItem(at);
    }
    return true;
}

std::optional<int> GemBoard::matchAt(GridPos at, int shortestChain) {
    if (!m_grid[at].hasGem())
        return std::nullopt;
    // The whole chain is collected before the first hit, because hits empty the nodes that link
    // it.
    const std::vector<GridPos> chain = collectChain(m_grid, at);
    const auto length = static_cast<int>(chain.size());
    if (length < shortestChain)
        return std::nullopt;
    for (const GridPos member : chain)
        hit(member);
    scoring.addChain(length, length - shortestChain);
    return length - shortestChain;
}

void GemBoard::blast(GridPos centre) {
    for (int col = centre.col - 1; col <= centre.col + 1; ++col) {
        for (int row = centre.row - 1; row <= centre.row + 1; ++row) {
            // At a corner 4 of the 9 positions remain.
            if (m_grid.contains({col, row}))
                hit({col, row});
        }
    }
}

void GemBoard::crossBlast(GridPos centre) {
    m_view.showCross(centre);
    // The bomb itself goes without a fade, and the lines start one step away from it, so no
    // position is hit twice.
    take(centre);
    for (const GridPos step : {kStepUp, kStepDown, kStepLeft, kStepRight})
        removeLine(centre + step, step);
}

bool GemBoard::removeLine(GridPos from, GridPos step) {
    bool anyHit = false;
    for (GridPos at = from; m_grid.contains(at); at = at + step)
        anyHit |= hit(at);
    return anyHit;
}

void GemBoard::tileLine(GridPos from, GridPos step) {
    for (GridPos at = from; m_grid.contains(at); at = at + step)
        m_grid[at].hasCell = true;
}

bool GemBoard::removeColor() {
    const Kind color = palette.randomColor();
    const std::vector<GridPos> gems = m_grid.where([color](const GGemSliderNode& node) { return node.gem == color; });
    for (const GridPos at : gems)
        hit(at);
    return !gems.empty();
}

void GemBoard::mixField() {
    // A gem over a hole stays, or there might be more gems than cells.
    const std::vector<GridPos> cells = m_grid.where(std::mem_fn(&GGemSliderNode::hasCell));
    std::vector<GGemSliderNode> nodes;
    for (const GridPos at : cells) {
        // Empty cells are collected too, so gems can move to them: 5 cells with 3 gems give 5
        // nodes to mix. The copy has to be made before take clears the gem and its lock.
        nodes.push_back(m_grid[at]);
        if (m_grid[at].hasGem())
            take(at);
    }
    mixAnew(nodes, m_random);
    for (std::size_t index = 0; index < cells.size(); ++index) {
        if (nodes[index].hasGem())
            put(nodes[index].gem, cells[index], nodes[index].lock);
    }
}

void GemBoard::dropGems(int colored, int gray) {
    std::vector<GridPos> free = m_grid.where(std::mem_fn(&GGemSliderNode::isFree));
    for (int i = 0; i < colored && !free.empty(); ++i) {
        const GridPos at = takeRandom(free, m_random);
        put(palette.randomColor(), at);
    }
    // Gray gems get what the coloured ones leave: with 4 free cells, 3 coloured and 2 gray, one
    // gray gem is not dropped.
    for (int i = 0; i < gray && !free.empty(); ++i)
        put(Kind::Gray, takeRandom(free, m_random));
}

} // namespace tessarine::viewer::gemslider
