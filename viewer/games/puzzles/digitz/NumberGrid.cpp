/*
 * Searches the board for the paths, groups and runs that the moves of the puzzle depend on, and
 * changes its cells when runs are cleared or digits are mixed. Paths come from a breadth-first
 * search whose step counts are then followed backwards. Groups spread through equal neighbours,
 * while runs are found by adding up digits to both sides of a cell. The path searches also rewrite
 * the marks in the cells, so the marks show the latest search.
 */
#include "viewer/games/puzzles/digitz/NumberGrid.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <map>
#include <unordered_set>

namespace tessarine::viewer::digitz {
namespace {

// The order decides between paths of equal length.
constexpr GridPos kPathOrder[] = {kStepRight, kStepLeft, kStepDown, kStepUp};
// The order decides which chain of a group nextPull follows first.
constexpr GridPos kGroupOrder[] = {kStepDown, kStepUp, kStepRight, kStepLeft};

} // namespace

void NumberGrid::readField(std::string_view text) {
    for (int index = 0; index < count(); ++index) {
        const GridPos at = positionOf(index);
        // Adding the row skips the extra character after each row before it: with 4 columns, the
        // first cell of the second row has index 4 and is read from place 5. Cells beyond a short
        // text stay as they are.
        const auto place = static_cast<std::size_t>(index + at.row);
        if (place >= text.size())
            return;
        (*this)[at].active = text[place] != '*';
        (*this)[at].paint = text[place] == '0' ? 0 : 1;
    }
}

int NumberGrid::countFree() const {
    return static_cast<int>(std::count_if(begin(), end(), [](const Cell& cell) { return cell.isFree(); }));
}

int NumberGrid::countPainted() const {
    // A hole may have paint too, as readField gives it 1, so it has to be left out here.
    return static_cast<int>(
        std::count_if(begin(), end(), [](const Cell& cell) { return cell.active && cell.paint > 0; }));
}

std::vector<GridPos> NumberGrid::freeCells() const {
    std::vector<GridPos> found;
    for (int index = 0; index < count(); ++index) {
        if ((*this)[positionOf(index)].isFree())
            found.push_back(positionOf(index));
    }
    return found;
}

bool NumberGrid::hasMove() const {
    return std::ranges::any_of(freeCells(), [this](GridPos at) {
        return std::ranges::any_of(kPathOrder,
                                   [&](GridPos step) { return contains(at + step) && (*this)[at + step].value > 0; });
    });
}

void NumberGrid::clearMarks() {
    for (Cell& cell : *this)
        cell.marked = false;
}

CellGrid<int> NumberGrid::markReachable(GridPos from) {
    clearMarks();
    // Also tells which cells have been visited. The start has 0 and is therefore not entered
    // again; it need not be free and is not marked.
    CellGrid<int> steps(cols(), rows(), -1);
    steps[from] = 0;
    std::vector<GridPos> reached{from};
    for (std::size_t next = 0; next < reached.size(); ++next) {
        for (const GridPos step : kPathOrder) {
            const GridPos at = reached[next] + step;
            if (!contains(at) || !(*this)[at].isFree() || steps[at] >= 0)
                continue;
            steps[at] = steps[reached[next]] + 1;
            (*this)[at].marked = true;
            reached.push_back(at);
        }
    }
    return steps;
}

Path NumberGrid::findPath(GridPos from, GridPos to) {
    const CellGrid<int> steps = markReachable(from);
    // Covers a target that is out of reach, with -1, and one that is the start itself, with 0.
    if (steps[to] <= 0)
        return {};
    clearMarks();
    Path path{to};
    while (path.back() != from) {
        const GridPos at = path.back();
        (*this)[at].marked = true;
        // There is such a neighbour, because a cell with n steps was reached from one with n - 1.
        // A target at 3 steps gives a path of 4 cells.
        path.push_back(at + *std::ranges::find_if(kPathOrder, [&](GridPos step) {
                           return contains(at + step) && steps[at + step] == steps[at] - 1;
                       }));
    }
    std::ranges::reverse(path);
    return path;
}

bool NumberGrid::touches(GridPos at, int value) const {
    return std::ranges::any_of(kGroupOrder, [&](GridPos step) { return holds(at + step, value); });
}

int NumberGrid::countGroup(GridPos at, int enough) const {
    const int value = (*this)[at].value;
    if (!touches(at, value))
        return 0;
    std::unordered_set<int> seen{indexOf(at)};
    std::vector<GridPos> group{at};
    // All neighbours of a cell are taken in before the size is tested again, so the result can
    // exceed `enough`: with 1 asked for and three equal neighbours it is 3.
    for (std::size_t next = 0; next < group.size() && std::ssize(group) <= enough; ++next) {
        for (const GridPos step : kGroupOrder) {
            if (const GridPos other = group[next] + step; holds(other, value) && seen.insert(indexOf(other)).second)
                group.push_back(other);
        }
    }
    return static_cast<int>(group.size()) - 1;
}

Path NumberGrid::nextPull(GridPos at) const {
    const int value = (*this)[at].value;
    std::unordered_set<int> chain{indexOf(at)};
    for (GridPos before = at;;) {
        // A cell enters the chain only when it is chosen, and that keeps the walk from going in
        // circles. For three equal digits in a row, starting at the left one, the result leads
        // from the right cell to the middle one.
        const GridPos* step = std::ranges::find_if(kGroupOrder, [&](GridPos each) {
            return holds(at + each, value) && chain.insert(indexOf(at + each)).second;
        });
        if (step == std::end(kGroupOrder))
            return {at, before};
        before = std::exchange(at, at + *step);
    }
}

std::vector<GridPos> NumberGrid::runsThrough(GridPos at, GridPos step, int sum) const {
    const auto hasDigit = [this](GridPos place) { return contains(place) && (*this)[place].value != 0; };
    // Where a run ends, by what it adds after the cell.
    std::map<std::int64_t, GridPos> ends{{0, at}};
    std::int64_t after = 0;
    for (GridPos end = at + step; hasDigit(end); end = end + step)
        ends[after += (*this)[end].value] = end;

    std::optional<GridPos> first;
    std::optional<GridPos> last;
    std::int64_t missing = sum;
    // `missing` is what the cells after `at` still have to add. As the start moves back it
    // shrinks, so the first match has the farthest end and the last match the farthest start. For
    // 5 5 5 and a sum of 10, the middle cell belongs to two runs, and all three cells are given.
    for (GridPos start = at; hasDigit(start); start = start - step) {
        if (const auto end = ends.find(missing -= (*this)[start].value); end != ends.end()) {
            first = start;
            last = last.value_or(end->second);
        }
    }
    std::vector<GridPos> cells;
    for (GridPos place = first.value_or(at); last && place != *last + step; place = place + step)
        cells.push_back(place);
    return cells;
}

std::pair<int, int> NumberGrid::applySumRule(GridPos at, int sum) {
    // Both runs are found before either is cleared, as an emptied crossing cell would hide the
    // second. A cell in both is counted in both and loses up to two layers of paint.
    const std::vector<GridPos> runs[] = {runsThrough(at, kStepRight, sum), runsThrough(at, kStepDown, sum)};
    for (const std::vector<GridPos>& run : runs) {
        for (const GridPos place : run) {
            Cell& cell = (*this)[place];
            cell.value = 0;
            cell.paint = std::max(cell.paint - 1, 0);
        }
    }
    return {static_cast<int>(runs[0].size()), static_cast<int>(runs[1].size())};
}

bool NumberGrid::mix(Random& random) {
    // Free cells take part with their 0, so digits can land on them. Holes and paint stay where
    // they are.
    const std::vector<GridPos> places = where([](const Cell& cell) { return cell.active; });
    if (std::ssize(places) == countFree())
        return false;
    std::vector<int> values;
    for (const GridPos place : places)
        values.push_back((*this)[place].value);
    mixAnew(values, random);
    for (std::size_t index = 0; index < places.size(); ++index)
        (*this)[places[index]].value = values[index];
    return true;
}

} // namespace tessarine::viewer::digitz
