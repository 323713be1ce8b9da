/*
 * Works out which cells a chain would take from the board as it stands. `list` does this for one
 * cell: it adds the lines, the group or the lone cell that the reach calls for, then whatever a
 * bomb or cross there hits. `wouldRemove` and `matchedCells` run it on a scratch list and compare
 * the length with `minGroup`. The scratch list and the set of seen cells are reused between calls,
 * and a work count grows along the way for callers that limit their effort.
 */
#include "viewer/games/match3/rules/moves/Matcher.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer::match3 {

bool Matcher::gathers() const {
    return m_board.rules.reach != Reach::Groups && m_board.rules.reach != Reach::Lines;
}

// Compares with the token where the group or line began, not with the one next to the cell.
bool Matcher::joins(const Token& start, int cell) const {
    if (cell == kNoCell)
        return false;
    const Token& token = m_board.token(cell);
    return sameKind(m_board.rules.groupKinship, start, token) && m_board.rules.isPlayable(token.number);
}

// The part of the list from `begin` on doubles as the queue of a breadth-first search: cells are
// added at its end while `next` moves through it. Entries from earlier calls stay untouched, but
// they do count toward `enough`.
void Matcher::addGroup(int start, std::vector<int>& listed, std::size_t enough) {
    const Token& first = m_board.token(start);
    const auto begin = std::ssize(listed);
    m_seen.reset(m_board.grid);
    m_seen.insert(start);
    listed.push_back(start);
    for (auto next = begin; next < std::ssize(listed) && listed.size() < enough; ++next, ++m_work) {
        for (const int link : m_board.grid.links(listed[next])) {
            if (joins(first, link) && m_seen.insert(link))
                listed.push_back(link);
        }
    }
    // Sorts just the new entries, which puts them in order of index rather than of discovery.
    std::sort(listed.begin() + begin, listed.end());
}

void Matcher::addLine(int start, int backward, int forward, std::vector<int>& listed) {
    const Grid& grid = m_board.grid;
    const Token& token = m_board.token(start);
    int first = start;
    int length = 1;
    // Walks back to the start of the line, then forward from `start` to its end. Two kin behind
    // and one ahead give a length of 4.
    for (; joins(token, grid[first].links[backward]); ++length)
        first = grid[first].links[backward];
    for (int last = start; joins(token, grid[last].links[forward]); ++length)
        last = grid[last].links[forward];
    m_work += length - 1;
    // A short line adds nothing at all, so in this reach whatever `addLine` lists is a match.
    if (length < m_board.rules.minGroup)
        return;
    for (int cell = first; length-- > 0; cell = grid[cell].links[forward])
        listed.push_back(cell);
}

void Matcher::list(int cell, std::vector<int>& listed, EffectQueue* effects) {
    list(cell, listed, effects, std::numeric_limits<std::size_t>::max());
}

void Matcher::list(int cell, std::vector<int>& listed, EffectQueue* effects, std::size_t enough) {
    const Grid& grid = m_board.grid;
    const Rules& rules = m_board.rules;
    const int number = m_board.token(cell).number;
    if (!rules.isPlayable(number))
        return;

    if (rules.reach == Reach::Lines) {
        // The cells of a hexagonal board form rows, but no columns.
        const bool rowFirst = m_board.variant.rowBeforeColumn;
        // The setting decides only which line is listed first. A cell where two long lines cross
        // is listed with both.
        if (rowFirst || grid.isHexagonal())
            addLine(cell, grid.leftSlot(), grid.rightSlot(), listed);
        if (!grid.isHexagonal())
            addLine(cell, Grid::Up, Grid::Down, listed);
        if (!rowFirst && !grid.isHexagonal())
            addLine(cell, Grid::Left, Grid::Right, listed);
    } else if (rules.reach == Reach::Groups) {
        // Unlike a line, a group is added at any size, and the caller compares it with `minGroup`.
        addGroup(cell, listed, enough);
    } else if (rules.reach == Reach::Chain) {
        listed.push_back(cell);
    }

    // Bombs and crosses add to what the reach has listed, so their own cell can appear twice.
    if (rules.isBomb(number)) {
        listed.push_back(cell);
        std::ranges::remove_copy(grid.neighbours(cell, m_board.variant.bombTakesRing), std::back_inserter(listed),
                                 kNoCell);
    }
    if (rules.isCross(number)) {
        listed.push_back(cell);
        if (effects)
            effects->add(grid, cell, Effect::Kind::CrossCentre);
        for (int slot = 0; slot < grid.slotCount(); ++slot)
            addRay(m_board, cell, slot, listed, effects);
    }
}

bool Matcher::wouldRemove(const Chain& chain) {
    const auto enough = static_cast<std::size_t>(m_board.rules.minGroup);
    m_scratch.clear();
    for (const int cell : chain) {
        // For groups and lines, each cell has to reach `minGroup` by itself. Otherwise the cells
        // add up: with a `minGroup` of 3 and a reach of Chain, three plain tokens are enough at
        // the third.
        if (!gathers())
            m_scratch.clear();
        list(cell, m_scratch, nullptr, enough);
        if (m_scratch.size() >= enough)
            return true;
    }
    return false;
}

std::vector<int> Matcher::matchedCells() {
    std::vector<int> matched;
    CellSet known;
    known.reset(m_board.grid);
    for (int cell = 0; cell < m_board.grid.size(); ++cell) {
        m_scratch.clear();
        // A cell that is part of a match already starts no search, and its empty scratch list adds
        // nothing.
        if (!known.contains(cell))
            list(cell, m_scratch);
        if (std::ssize(m_scratch) >= m_board.rules.minGroup) {
            std::ranges::copy_if(m_scratch, std::back_inserter(matched), [&](int each) {
                // A blast can also list cells that are not playable, which are dropped. `insert`
                // comes second, so that just the cells that go into the result become known.
                return m_board.rules.isPlayable(m_board.token(each).number) && known.insert(each);
            });
        }
    }
    return matched;
}

void addRay(const Board& board, int from, int slot, std::vector<int>& listed, EffectQueue* effects, int number) {
    const Grid& grid = board.grid;
    // Begins one step beyond `from`, so callers list that cell themselves. Gaps are not listed,
    // but the ray passes over them and still queues its effect there.
    for (int cell = grid.beyond(from, slot); cell != kNoCell; cell = grid.beyond(cell, slot)) {
        if (grid[cell].kind != CellKind::Gap)
            listed.push_back(cell);
        if (effects)
            effects->addLinePiece(grid, cell, slot, grid.beyond(cell, slot) != kNoCell, number);
        // Tested after the cell is listed, so the trap itself is hit and shields what lies behind
        // it.
        if (board.rules.isTrap(board.token(cell).number))
            break;
    }
}

} // namespace tessarine::viewer::match3
