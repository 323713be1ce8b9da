/*
 * Puts new tokens into the holes of a board and picks their numbers, at random or so that the
 * player has a move. `fill` first raises the tokens above the board, then deals freely if a move
 * exists anyway, or follows the strategy of the variant's guarantee. Those strategies write trial
 * numbers straight to the board and ask the shared MoveSearch about them, until one works or the
 * work limit set by `fill` is reached. Separately, `breakMatches` and `replaceMatches` change
 * numbers that would match at once.
 */
#include "viewer/games/match3/rules/dealing/Refill.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer::match3 {
namespace {

// Eight ordinary numbers in four cells give 4096 combinations, just few enough to try them all;
// nine give 6561, so random ones are tried instead.
constexpr std::size_t kCellsChosenTogether = 4;
/// Up to this many combinations are all tried; of more, this many at random.
constexpr int kMostCombinations = 4096;
/// Keeps a refill within a frame.
constexpr int kAllowance = 250'000;

/// On a smaller board no choice of numbers makes a move, and trying them all would be in vain.
bool hasRoomForMatch(const Board& board) {
    const Grid& grid = board.grid;
    // A line is no longer than the longer side, so a board of 3 by 4 has no room for a line of 5.
    // Other kinds of match can draw on the whole board.
    const int largest = board.rules.reach == Reach::Lines ? std::max(grid.columns(), grid.rows()) : grid.size();
    return !board.rules.remove || largest >= board.rules.minGroup;
}

} // namespace

// The early return leaves `m_ordinary` as it was, so `hasChoice` answers for the last call that
// found holes.
std::vector<int> Refill::fill(bool needsMove) {
    const Grid& grid = m_board.grid;
    const Guarantee guarantee = m_board.variant.guarantee;
    std::vector<int> holes;
    std::ranges::copy_if(grid.dropOrder(), std::back_inserter(holes), [&](int cell) { return grid[cell].isHole(); });
    if (holes.empty())
        return holes;
    // The other guarantees keep the drop order, which `raise` needs for its stacking.
    if (guarantee == Guarantee::ByNeighbours)
        std::ranges::sort(holes);

    // Asked before any new number is dealt, so a move found here does not depend on the refill.
    // The search comes last because it costs the most.
    const bool isFree = !needsMove || !hasRoomForMatch(m_board) || m_search.hasMoves();
    m_ordinary = m_board.rules.ordinaryNumbers();
    // The work count of the search only grows, so the limit is set relative to it. The search
    // above is not charged to the allowance.
    m_workLimit = m_search.work() + kAllowance;
    // Has to come before the numbers are chosen, since it makes the tokens in the holes vanish.
    raise(holes);
    if (isFree)
        deal(holes);
    else if (guarantee == Guarantee::ByCombination)
        fillByCombination(holes);
    else if (guarantee == Guarantee::CellByCell)
        fillCellByCell(holes);
    else
        fillByNeighbours(holes);
    return holes;
}

// Breaking matches can also take away the last move. Where the rules demand one, the cells are
// dealt anew up to ten times, and the outcome of the last deal stays, whatever it is.
void Refill::breakMatches(Cells filled) {
    constexpr int kMostDeals = 10;
    breakOnce(filled);
    for (int i = 0; i < kMostDeals && m_board.rules.refillMakesMove && !m_search.hasMoves(); ++i) {
        deal(filled);
        breakOnce(filled);
    }
}

bool Refill::replaceMatches() {
    constexpr int kMostRounds = 20;
    std::vector<int> replaced;
    std::vector<int> matched = Matcher(m_board).matchedCells();
    // What lies beside a match may have to change as well.
    for (int round = 0; round < kMostRounds && !matched.empty(); ++round) {
        // The list grows from round to round without duplicates, so a later round may change all
        // cells replaced before as well.
        std::ranges::copy_if(matched, std::back_inserter(replaced),
                             [&](int cell) { return std::ranges::find(replaced, cell) == replaced.end(); });
        breakMatches(replaced);
        matched = Matcher(m_board).matchedCells();
    }
    if (!matched.empty()) {
        // Nothing but the pattern of a chessboard has no group of two colours.
        const std::vector<int> ordinary = m_board.rules.ordinaryNumbers();
        replaced = m_board.grid.where([&](const Cell& cell) { return m_board.rules.isOrdinary(cell.token.number); });
        for (const int cell : replaced) {
            const Cell& place = m_board.grid[cell];
            // Cells one row apart, or two half columns apart, get successive numbers from the
            // list. With three numbers, row 1 and half column 4 give (1 + 2) % 3 = 0, and the row
            // below gives 1.
            m_board.token(cell).number = ordinary[(place.row + place.halfColumn / 2) % ordinary.size()];
        }
    }
    // The numbers are settled while the tokens are still in place. They are set aside here because
    // `raise` makes the tokens vanish, and are put back by the same index.
    std::vector<int> numbers;
    std::ranges::transform(replaced, std::back_inserter(numbers), [&](int cell) { return m_board.token(cell).number; });
    raise(replaced);
    for (std::size_t i = 0; i < replaced.size(); ++i)
        m_board.token(replaced[i]).number = numbers[i];
    return !replaced.empty();
}

void Refill::breakOnce(Cells filled) {
    constexpr int kMostRounds = 50;
    Matcher matcher(m_board);
    std::vector<int> numbers = m_board.rules.ordinaryNumbers();
    const auto matches = [&](int cell) { return matcher.wouldRemove({cell}); };
    // A new number in one cell can make a match for another that was already checked, so all are
    // checked again, for at most 50 rounds.
    for (int round = 0; round < kMostRounds && std::ranges::any_of(filled, matches); ++round) {
        for (const int cell : filled) {
            if (!matches(cell))
                continue;
            m_random.shuffle(numbers);
            // Used for its side effect: each number tried stays in the cell, so the search ends on
            // the first that makes no match, or on the last one if none helps.
            std::ranges::find_if(numbers, [&](int number) {
                m_board.token(cell).number = number;
                return !matches(cell);
            });
        }
    }
}

void Refill::raise(Cells holes) {
    Grid& grid = m_board.grid;
    // Tokens that come down in a birth start side by side; the others fall, stacked above their column.
    const bool byBirth = m_board.variant.guarantee == Guarantee::ByNeighbours;
    // Leaves room at both sides, so that the entries beside a cell's half column can be read
    // without a check of the bounds.
    constexpr int kMargin = 2;
    std::vector<int> stacked(2 * (grid.columns() + kMargin));
    for (const int hole : holes) {
        Cell& cell = grid[hole];
        const int column = cell.halfColumn + kMargin;
        // Tokens half a column apart would overlap, so the stacks at both sides count too. Three
        // holes in one column start 0, 1 and 2 cell heights above the spawn line, in the order of
        // the list.
        const int below = byBirth ? 0 : stacked[column - 1] + stacked[column] + stacked[column + 1];
        ++stacked[column];
        cell.token.vanish();
        cell.token.position = {cell.home.x, grid.spawnLine() - static_cast<float>(below) * grid.cellSize().y};
        cell.token.born = cell.token.falling = true;
        if (byBirth)
            cell.token.type = m_random.below(m_board.rules.types);
    }
}

void Refill::deal(Cells cells) {
    for (const int cell : cells)
        m_board.token(cell).number = m_numbers.draw();
}

void Refill::fillByCombination(Cells holes) {
    // A single hole is just dealt. Of seven holes, the last three are dealt first, and the first
    // four are then chosen to make a move with them.
    const std::size_t held = holes.size() > 1 ? std::min(holes.size(), kCellsChosenTogether) : 0;
    deal(holes.subspan(held));
    if (held > 0)
        tryCombinations(holes.first(held), holes);
}

// Settles the holes in order, and deals the rest as soon as one makes a move. A hole where nothing
// helps keeps the last number tried, and the next one builds on that.
void Refill::fillCellByCell(Cells holes) {
    for (std::size_t i = 0; i < holes.size(); ++i) {
        if (!hasWorkLeft())
            return deal(holes.subspan(i));
        if (tryNumbers(holes[i]))
            return deal(holes.subspan(i + 1));
    }
    // With a single hole, each number has already been tried above.
    if (holes.size() > 1)
        tryCombinations(holes, holes);
}

void Refill::fillByNeighbours(Cells holes) {
    for (std::size_t i = 0; i < holes.size(); ++i) {
        if (!hasWorkLeft())
            return deal(holes.subspan(i));
        if (tryNumbers(holes[i]))
            return deal(holes.subspan(i + 1));
        const std::vector<int> around = numbersAround(holes[i], kNoNumber);
        // Copying a neighbour builds up a group that a later hole may complete.
        m_board.token(holes[i]).number = around.empty() ? m_numbers.draw() : pickRandom(around, m_random);
        if (i == 0)
            continue;

        // So that the cells where nothing helped do not all end up alike.
        const int changed = holes[m_random.below(static_cast<int>(i) + 1)];
        // Excluding the number of the first hole brings in a second number, from the neighbours if
        // they have one, else from all ordinary numbers.
        const int first = m_board.token(holes.front()).number;
        std::vector<int> others = numbersAround(changed, first);
        if (others.empty())
            std::ranges::remove_copy(m_ordinary, std::back_inserter(others), first);
        if (!others.empty())
            m_board.token(changed).number = pickRandom(others, m_random);
        if (m_search.hasMovesNear({&changed, 1}))
            return deal(holes.subspan(i + 1));
    }
    // Nothing around them has helped, so they have to make a move among themselves.
    for (const int cell : holes)
        m_board.token(cell).type = m_board.token(holes.front()).type;
    tryCombinations(holes, holes);
}

// A number is listed once for each neighbour that has it: 3, 3 and 5 around the cell give three
// entries, so a pick from the list can favour the 3.
std::vector<int> Refill::numbersAround(int cell, int except) const {
    std::vector<int> numbers;
    for (const int link : m_board.grid.links(cell)) {
        const int number = link != kNoCell ? m_board.token(link).number : kNoNumber;
        if (m_board.rules.isOrdinary(number) && number != except)
            numbers.push_back(number);
    }
    return numbers;
}

// On failure the cell is left with the last ordinary number.
bool Refill::tryNumbers(int cell) {
    return std::ranges::any_of(m_ordinary, [&](int number) {
        m_board.token(cell).number = number;
        return m_search.hasMovesNear({&cell, 1});
    });
}

void Refill::tryCombinations(Cells open, Cells changed) {
    const int base = static_cast<int>(m_ordinary.size());
    int total = 1;
    // Stops multiplying once the limit is passed, which also keeps the product small: with 6
    // numbers it ends at 7776, however many cells are open.
    for (std::size_t i = 0; i < open.size() && total <= kMostCombinations; ++i)
        total *= base;
    const bool triesAll = total <= kMostCombinations;
    std::vector<int> codes(std::min(total, kMostCombinations));
    std::iota(codes.begin(), codes.end(), 0);
    m_random.shuffle(codes);

    for (std::size_t i = 0; i < codes.size() && hasWorkLeft(); ++i) {
        bool allAlike = true;
        for (const int cell : open) {
            // A code holds one digit per open cell, the lowest first: with 5 numbers, 37 gives the
            // digits 2, 2 and 1. If there are too many combinations, the codes merely count the
            // attempts and the digits are random.
            const int digit = triesAll ? std::exchange(codes[i], codes[i] / base) % base : m_random.below(base);
            m_board.token(cell).number = m_ordinary[digit];
            // The first open cell already has its number of this attempt, so the others are
            // compared with that.
            allAlike &= m_ordinary[digit] == m_board.token(open.front()).number;
        }
        // Where matches cascade, a group would be gone before it is a move.
        if (!(allAlike && m_board.rules.cascades) && m_search.hasMovesNear(changed))
            return;
    }
    // All alike, they may at least start a cascade.
    for (const int cell : open)
        m_board.token(cell).number = m_ordinary.back();
}

void scatterNumber(Board& board, int number, int count, Random& random) {
    if (number < 0)
        return;
    // Cells that have the number already are left out, so each one picked adds to the total. A
    // count of 5 with three candidates changes three.
    std::vector<int> cells = board.grid.where([number](const Cell& cell) { return cell.token.number != number; });
    random.shuffle(cells);
    cells.resize(std::clamp(count, 0, static_cast<int>(cells.size())));
    for (const int cell : cells)
        board.token(cell).number = number;
}

} // namespace tessarine::viewer::match3
