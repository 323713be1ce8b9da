/*
 * Decides which tokens go with a matched group and what their removal does to the cells around
 * them. A group passes through take, which picks the bomb it will leave, lets setOffBombs lengthen
 * the list blast by blast, and has markAll mark what is free. The hits on cells then open locks,
 * wear layers and break obstacles. Scores go to m_scores and visuals to the board's effects along
 * the way. The chocolate counter is shared: feedChocolate raises it and a hit on chocolate lowers
 * it.
 */
#include "viewer/games/match3/jewel/JewelRemover.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::match3 {

Removal JewelRemover::explodeBombs() {
    Removal removal;
    if (m_board.rules.types <= 1)
        return removal;
    begin();
    std::vector<int> listed = m_board.grid.where([](const Cell& cell) { return cell.token.type > 0; });
    // In this mode only token types go off. Bomb and cross numbers stay quiet, and traps beside
    // the blasts are not added.
    setOffBombs(listed, Rays::UpToObstacles);
    // The count is not used, so these tokens earn no group points.
    markAll(listed, removal);
    return removal;
}

void JewelRemover::take(int origin, std::vector<int>& listed, Removal& removal) {
    const Rules& rules = m_board.rules;
    // The surplus, the bomb to leave and the number are read before the blasts, which lengthen the
    // list and would make the group look larger. With a least group of 3, five tokens give 2.
    const int extra = static_cast<int>(listed.size()) - rules.minGroup;
    const BombType left = rules.explodes(m_board.token(origin).number) ? BombType::None : bombFor(listed);
    const int firstNumber = m_board.token(listed.front()).number;
    if (rules.types > 1)
        setOffBombs(listed, Rays::OverObstacles);
    // Tokens caught by blasts earn at the rate of the group itself: if five free tokens grow to
    // nine, all nine count with a surplus of 2.
    m_scores.addGroup(markAll(listed, removal), extra);
    // This follows the marking, so that the origin is spared after the rest of the list has been
    // marked.
    if (left != BombType::None)
        spare(origin, static_cast<int>(left), firstNumber);
}

BombType JewelRemover::bombFor(std::span<const int> group) const {
    const Grid& grid = m_board.grid;
    const auto shares = [&](int Cell::*coordinate) {
        return std::ranges::all_of(group,
                                   [&](int cell) { return grid[cell].*coordinate == grid[group[0]].*coordinate; });
    };
    // With a least group of 3 and five types, three tokens give 0, four give 1 and five give 2.
    // With two types the strength stops at 1, so only row and column bombs arise.
    const int strength = std::min(static_cast<int>(group.size()) - m_board.rules.minGroup, m_board.rules.types - 1);
    if (strength <= 0)
        return BombType::None;
    // A group that does not lie in one row counts as a column here, even if it is bent.
    if (strength == 1)
        return shares(&Cell::row) ? BombType::Row : BombType::Column;
    return shares(&Cell::row) || shares(&Cell::halfColumn) ? BombType::Cross : BombType::Area;
}

// The result may name a cell twice or hold cells that are not free. setOffBombs filters the first,
// markAll the second.
std::vector<int> JewelRemover::blastOf(int bomb, Rays rays) {
    const Grid& grid = m_board.grid;
    const Token& token = m_board.token(bomb);
    const bool isBombNumber = rays == Rays::OverObstacles && m_board.rules.isBomb(token.number);
    const bool isCrossNumber = rays == Rays::OverObstacles && m_board.rules.isCross(token.number);
    const auto type = static_cast<BombType>(token.type);
    std::vector<int> cells;
    // An area bomb reaches the ring and one cell further in each direction, so a ring of 8 gives
    // up to 16 cells. A bomb number reaches the ring alone, even if its token has the area type.
    if (type == BombType::Area || isBombNumber) {
        for (std::size_t slot = 0; slot < grid[bomb].ring.size(); ++slot) {
            const int near = grid[bomb].ring[slot];
            cells.push_back(near);
            if (near != kNoCell && !isBombNumber)
                cells.push_back(grid[near].ring[slot]);
        }
        std::erase(cells, kNoCell);
        return cells;
    }
    const bool isCross = type == BombType::Cross || isCrossNumber;
    for (int slot = 0; slot < grid.slotCount(); ++slot) {
        // A row or column bomb keeps only the slots of its own direction, and a cross keeps them
        // all. A token that is no bomb keeps none and gives an empty list.
        if (!isCross && type != (grid.isUprightSlot(slot) ? BombType::Column : BombType::Row))
            continue;
        m_board.effects.add(grid, bomb, Effect::Kind::CrossCentre);
        if (rays == Rays::OverObstacles)
            addRay(m_board, bomb, slot, cells, &m_board.effects, token.number);
        else
            addLinkedRay(bomb, slot, cells);
    }
    return cells;
}

void JewelRemover::addLinkedRay(int bomb, int slot, std::vector<int>& cells) {
    const Grid& grid = m_board.grid;
    // The walk starts beside the bomb and follows the links until they end, so the bomb's own cell
    // is not listed.
    for (int cell = grid[bomb].links[slot]; cell != kNoCell; cell = grid[cell].links[slot]) {
        cells.push_back(cell);
        m_board.effects.addLinePiece(grid, cell, slot, grid[cell].links[slot] != kNoCell, m_board.token(bomb).number);
    }
}

void JewelRemover::setOffBombs(std::vector<int>& listed, Rays rays) {
    const bool inPlay = rays == Rays::OverObstacles;
    const auto add = [&](int cell) {
        if (m_inList.insert(cell))
            listed.push_back(cell);
    };
    m_inList.reset(m_board.grid);
    // The cells already listed are entered first, so that a blast cannot add them again.
    for (const int cell : listed)
        m_inList.insert(cell);

    bool anyWentOff = false;
    // The list grows during this loop, which lets a bomb caught in a blast go off in turn. It
    // needs an index, since push_back can invalidate iterators. It ends because each cell enters
    // the list at most once.
    for (std::size_t i = 0; i < listed.size(); ++i) {
        const Token& token = m_board.token(listed[i]);
        if (isFree(listed[i]) && (token.type > 0 || (inPlay && m_board.rules.explodes(token.number)))) {
            std::ranges::for_each(blastOf(listed[i], rays), add);
            anyWentOff = true;
        }
    }
    // Nothing but a blast beside it removes a trap.
    for (std::size_t i = 0, count = listed.size(); i < count && anyWentOff && inPlay; ++i) {
        // The count was taken before any trap was added, so one trap does not pull in the next.
        for (const int link : m_board.grid.links(listed[i])) {
            if (link != kNoCell && m_board.rules.isTrap(m_board.token(link).number))
                add(link);
        }
    }
}

int JewelRemover::markAll(std::vector<int>& listed, Removal& removal) {
    // Cells that are not free have served the search for traps until here. They are neither marked
    // nor counted.
    std::erase_if(listed, [this](int cell) { return !isFree(cell); });
    for (const int cell : listed) {
        const bool isBomb = m_board.token(cell).type > 0;
        m_board.effects.add(m_board.grid, cell, isBomb ? Effect::Kind::Burst : Effect::Kind::Removal);
        mark(cell, removal);
    }
    return static_cast<int>(listed.size());
}

void JewelRemover::hit(int index) {
    if (!hitsCells)
        return;
    Grid& grid = m_board.grid;
    Cell& cell = grid[index];
    // A lock takes the whole hit: the layer under it wears only at a later one.
    if (cell.kind == CellKind::Lock) {
        cell.kind = CellKind::Plain;
        cell.flip = 0;
        m_scores.addLock();
        m_board.effects.add(grid, index, Effect::Kind::CellChange);
    } else if (wear(cell)) {
        // The layer passed on is the one that wear has left.
        m_scores.addLayer(cell.layer);
        m_board.effects.add(grid, index, Effect::Kind::CellChange);
    }
    for (int slot = 0; slot < grid.slotCount(); ++slot) {
        const int beside = grid.beyond(index, slot);
        if (beside == kNoCell || !grid[beside].isBreakable())
            continue;
        if (grid[beside].kind == CellKind::Chocolate)
            --m_chocolateMoves;
        grid.setKind(beside, CellKind::Plain);
        m_scores.addObstacle();
    }
}

void JewelRemover::feedChocolate(int period, Random& random) {
    if (++m_chocolateMoves < period)
        return;
    // The count starts again even if the chocolate then finds no cell to take.
    m_chocolateMoves = 0;
    Grid& grid = m_board.grid;
    std::vector<int> beside;
    std::vector<int> withoutBomb;
    for (const int chocolate : grid.where([](const Cell& cell) { return cell.kind == CellKind::Chocolate; })) {
        for (const int link : grid.links(chocolate)) {
            if (link == kNoCell || grid[link].kind != CellKind::Plain)
                continue;
            // A cell beside two chocolates is listed twice and so is twice as likely to be drawn.
            beside.push_back(link);
            if (grid[link].token.type == 0)
                withoutBomb.push_back(link);
        }
    }
    if (beside.empty())
        return;
    // Cells with a bomb are taken only when there is no other choice.
    const int taken = pickRandom(withoutBomb.empty() ? beside : withoutBomb, random);
    grid[taken].token.vanish();
    grid.setKind(taken, CellKind::Chocolate);
}

void placeStartBombs(Board& board, int count, Random& random) {
    std::vector<int> plain =
        board.grid.where([](const Cell& cell) { return cell.token.exists() && cell.token.type == 0; });
    random.shuffle(plain);
    // Taking the front of a shuffled list gives distinct cells. If there are fewer plain tokens
    // than asked for, all of them become bombs.
    for (int i = 0; i < count && i < std::ssize(plain); ++i)
        board.token(plain[i]).type = static_cast<int>(random.below(2) == 0 ? BombType::Row : BombType::Column);
}

} // namespace tessarine::viewer::match3
