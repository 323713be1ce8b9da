/*
 * Marks the tokens that a move, a cascade or a command takes from the board, and collects the
 * outcome in a Removal. A pass starts by emptying m_spared. Groups that m_matcher lists then go
 * through takeIfEnough and take to mark, which counts the token and wears the cell. removeTokens
 * goes straight to mark and so adds no effects. isFree stands before each marking, so groups that
 * overlap do not count a token twice.
 */
#include "viewer/games/match3/rules/moves/Remover.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

// Must be above 0, because addReachOfSpecials spreads only from such types.
constexpr int kSpecialType = 1;

} // namespace

Removal Remover::removeMatches(const Chain& chain) {
    Removal removal;
    std::vector<int> listed;
    bool exploded = false;
    begin();
    for (const int cell : chain) {
        // A matcher that gathers adds each cell's tokens to one common list, which is judged whole
        // at the last cell of the chain. Otherwise each cell has a list of its own.
        if (!m_matcher.gathers())
            listed.clear();
        exploded |= m_board.rules.explodes(m_board.token(cell).number);
        m_matcher.list(cell, listed, &m_board.effects);
        if (std::ssize(listed) < m_board.rules.minGroup)
            removal.refused.push_back(cell);
        else if (!m_matcher.gathers() || cell == chain.back())
            takeIfEnough(cell, listed, removal);
    }
    if (exploded)
        raiseToLeastGroup(removal);
    return removal;
}

Removal Remover::removeBoardMatches() {
    Removal removal;
    std::vector<int> listed;
    bool exploded = false;
    begin();
    for (int cell = 0; cell < m_board.grid.size(); ++cell) {
        if (!isFree(cell))
            continue;
        // Read before the group is taken, since spare may give this cell's token another number.
        const bool explodes = m_board.rules.explodes(m_board.token(cell).number);
        listed.clear();
        m_matcher.list(cell, listed, &m_board.effects);
        // A bomb counts here only when its group is long enough.
        exploded |= takeIfEnough(cell, listed, removal) && explodes;
    }
    if (exploded)
        raiseToLeastGroup(removal);
    return removal;
}

Removal Remover::removeTokens(std::span<const int> cells) {
    Removal removal;
    begin();
    for (const int cell : cells) {
        if (isFree(cell))
            mark(cell, removal);
    }
    return removal;
}

Removal Remover::removeMostCommon() {
    std::map<int, int> counts;
    for (const Cell& cell : m_board.grid) {
        if (cell.token.exists() && !cell.token.removing && !m_board.rules.isStatic(cell.token.number))
            ++counts[cell.token.number];
    }
    // The map is walked from its highest number down and max_element keeps the first of equals, so
    // the higher number wins a tie: with 2 and 4 five times each and 7 three times, it gives 4.
    const auto most = std::max_element(counts.rbegin(), counts.rend(),
                                       [](const auto& a, const auto& b) { return a.second < b.second; });
    if (most == counts.rend())
        return {};
    // The test looks at the number alone; tokens that are already going are passed over by isFree
    // in removeTokens.
    return removeTokens(m_board.grid.where([&](const Cell& cell) { return cell.token.number == most->first; }));
}

bool Remover::takeIfEnough(int origin, std::vector<int>& listed, Removal& removal) {
    if (std::ssize(listed) < m_board.rules.minGroup)
        return false;
    // At least one free cell must be left for take, because nearestToCentre cannot choose from an
    // empty list. A long group that has nothing free still returns true.
    if (std::ranges::any_of(listed, [this](int cell) { return isFree(cell); }))
        take(origin, listed, removal);
    return true;
}

void Remover::take(int origin, std::vector<int>& listed, Removal& removal) {
    const Rules& rules = m_board.rules;
    const bool hasSpecials = m_board.variant.leavesSpecial && rules.types > 1;
    // Judged before specials lengthen the list, so only the match itself earns a special one: with
    // a least group of 3, three tokens leave none and four leave one.
    const bool leavesSpecial =
        hasSpecials && std::ssize(listed) > rules.minGroup && !rules.explodes(m_board.token(origin).number);
    // Read now, because the first cell may drop out of the list below and marking comes before the
    // number is used.
    const int firstNumber = m_board.token(listed.front()).number;
    if (hasSpecials)
        addReachOfSpecials(listed);
    std::erase_if(listed, [this](int cell) { return !isFree(cell); });
    for (const int cell : listed) {
        m_board.effects.add(m_board.grid, cell, Effect::Kind::Removal);
        mark(cell, removal);
    }
    // The spared token has been marked like the others, so it stays in the counts and its cell has
    // been worn.
    if (leavesSpecial)
        spare(nearestToCentre(listed), kSpecialType, firstNumber);
}

void Remover::addReachOfSpecials(std::vector<int>& listed) {
    m_listed.reset(m_board.grid);
    for (const int cell : listed)
        m_listed.insert(cell);
    // The list grows while it is walked, so a special reached by another spreads in turn. The
    // index stays good when the vector moves its storage, and m_listed lets each cell in once,
    // which brings the loop to an end.
    for (std::size_t i = 0; i < listed.size(); ++i) {
        if (!isFree(listed[i]) || m_board.token(listed[i]).type <= 0)
            continue;
        for (const int neighbour : m_board.grid[listed[i]].ring) {
            if (neighbour != kNoCell && m_listed.insert(neighbour))
                listed.push_back(neighbour);
        }
    }
}

int Remover::nearestToCentre(std::span<const int> cells) const {
    GVec2f sum;
    for (const int cell : cells)
        sum = sum + m_board.grid[cell].home;
    const auto count = static_cast<float>(cells.size());
    const GVec2f centre{sum.x / count, sum.y / count};
    // Of equally near cells the first in the list wins: with homes at x = 0, 10, 20 and 30 the
    // centre is 15, and the cell at 10 is chosen.
    return std::ranges::min(cells, {}, [&](int cell) { return (m_board.grid[cell].home - centre).lengthSquared(); });
}

bool Remover::isFree(int cell) const {
    return m_board.token(cell).exists() && !m_board.token(cell).removing && !m_spared.contains(cell);
}

// The caller must have checked isFree, or the token would be counted again.
void Remover::mark(int cell, Removal& removal) {
    Token& token = m_board.token(cell);
    token.startRemoving();
    removal.found = true;
    ++removal.counts[token.number];
    m_board.countRemoved(token.number);
    hit(cell);
}

// Takes back the removal but not its counts or the wear of the layer. From here until the next
// begin, isFree refuses the cell, so a later group of the same pass cannot take the new special.
void Remover::spare(int cell, int type, int number) {
    Cell& place = m_board.grid[cell];
    place.token.removing = false;
    place.token.type = type;
    place.token.number = number;
    place.token.position = place.home;
    place.flip = kNoFlip;
    m_spared.insert(cell);
}

bool Remover::wear(Cell& cell) const {
    // With two layers a cell goes from 0 to 1 to 2 and then stays; flip starts at 0 only when a
    // step was made.
    const bool wears = m_board.rules.wearsLayers && cell.layer < m_board.rules.layers;
    cell.layer += wears ? 1 : 0;
    cell.flip = wears ? 0 : kNoFlip;
    return wears;
}

void Remover::hit(int cell) {
    wear(m_board.grid[cell]);
}

// A battle gives no points below the least group, and a bomb is to be worth some for each number that it takes.
void Remover::raiseToLeastGroup(Removal& removal) const {
    // With a least group of 3, counts of 1 and 5 become 3 and 5; a number without an entry gets
    // none.
    for (auto& [number, count] : removal.counts)
        count = std::max(count, m_board.rules.minGroup);
}

} // namespace tessarine::viewer::match3
