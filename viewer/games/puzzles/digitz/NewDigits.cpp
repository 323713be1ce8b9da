/*
 * Works out how many digits a turn brings, draws their values, puts them on the board, and tells
 * whether what lies there could still be cleared. addDigits draws all its values before it places
 * the first, then takes the shuffled free cells in turn in the sum mode, or asks a Placer in the
 * merge mode. The Placer reads the same grid that is being filled, so a choice takes account of
 * the digits placed before it.
 */
#include "viewer/games/puzzles/digitz/NewDigits.h"

#include "viewer/base/Math.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <map>

namespace tessarine::viewer::digitz {
namespace {

constexpr int kLargestSumDigit = 9;
// The greatest power of two that an int holds, so the doubling stops before it overflows.
constexpr int kLargestDrawn = 1 << 30;

int drawByPercentages(const DigitzSettings& settings, Random& random) {
    const int roll = random.below(kPercent);
    int value = 2;
    std::int64_t sum = 0;
    // The last percentage is not read: its value is what remains when no earlier entry has ended
    // the loop. Three entries give 2, 4 or at most 8.
    for (std::size_t entry = 0; entry + 1 < settings.percentages.size() && value < kLargestDrawn; ++entry) {
        sum += settings.percentages[entry];
        if (roll <= sum || settings.deleteValue >= value)
            break;
        value *= 2;
    }
    return value;
}

std::vector<int> drawValues(const NumberGrid& grid, int count, const DigitzSettings& settings, Random& random) {
    // Repeats are kept, so a value that is on the board three times has three entries to be picked
    // by.
    std::vector<int> present;
    for (const Cell& cell : grid) {
        if (settings.copiesValues && cell.value > 0)
            present.push_back(cell.value);
    }
    // One above the sum could never be cleared.
    const int largest = std::clamp(settings.neededSum, 1, kLargestSumDigit);
    std::vector<int> values;
    while (std::ssize(values) < count) {
        if (settings.sumMode)
            values.push_back(random.below(largest) + 1);
        else
            values.push_back(present.empty() ? drawByPercentages(settings, random) : pickRandom(present, random));
    }
    return values;
}

/// Chooses cells from a list. A cell that has been passed over for a value is not looked at again for it.
class Placer {
public:
    Placer(const NumberGrid& grid, const std::vector<GridPos>& places) : m_grid(grid), m_places(places) {}

    // Tries a free cell away from equals, then a free one without paint, and at last the end of
    // the list. That cell may already hold a digit, which the caller then overwrites.
    GridPos placeFor(int value) {
        const auto standsAlone = [&](GridPos at) { return !m_grid.touches(at, value); };
        if (seek(m_nextAlone[value], standsAlone))
            return m_places[m_nextAlone[value]];
        if (seek(m_nextUnpainted, [this](GridPos at) { return m_grid[at].paint == 0; }))
            return m_places[m_nextUnpainted];
        // The digit that this one replaces no longer keeps its equals away.
        if (const int replaced = m_grid[m_places.back()].value; replaced != value)
            m_nextAlone.erase(replaced);
        return m_places.back();
    }

private:
    template <typename Test>
    bool seek(std::size_t& next, Test suits) const {
        while (next < m_places.size() && !(m_grid[m_places[next]].isFree() && suits(m_places[next])))
            ++next;
        return next < m_places.size();
    }

    const NumberGrid& m_grid;
    const std::vector<GridPos>& m_places;
    // Where the search for each value goes on; a new value starts at 0.
    std::map<int, std::size_t> m_nextAlone;
    std::size_t m_nextUnpainted = 0;
};

} // namespace

bool canClear(const NumberGrid& grid, const DigitzSettings& settings) {
    std::vector<int> values;
    for (const Cell& cell : grid) {
        if (cell.value > 0)
            values.push_back(cell.value);
    }
    // The digit itself is not one of its partners: with 2 partners needed, a value must occur 3
    // times. Where the digits stand does not matter.
    if (!settings.sumMode) {
        return std::ranges::any_of(
            values, [&](int value) { return std::ranges::count(values, value) > settings.neededPartners(); });
    }
    // For each sum, the fewest digits that make it. They have to fit into one row or column.
    const int longest = std::max(grid.cols(), grid.rows());
    std::map<int, int> fewest{{0, 0}};
    for (const int value : values) {
        // Goes over a copy, so that a digit is not added to a sum that it has just made itself.
        // For a sum of 10, the digits 4, 3 and 3 make 4 with one, 7 with two and 10 with three,
        // which needs a line of at least three cells.
        for (const auto& [sum, count] : std::map(fewest)) {
            if (sum > settings.neededSum - value || count == longest)
                continue;
            int& known = fewest.try_emplace(sum + value, longest).first->second;
            known = std::min(known, count + 1);
        }
    }
    return fewest.contains(settings.neededSum);
}

int digitsAfterTurn(const NumberGrid& grid, const DigitzSettings& settings, bool merged) {
    const auto [count, scaled] = merged ? settings.afterMerge : settings.afterMiss;
    if (!scaled)
        return count;
    // With 8 of 16 cells free, a count of 4 gives 2. A share of 0 still becomes 1 below, unless
    // the count is 0.
    int share = truncateToInt(static_cast<double>(grid.countFree()) * count / grid.count());
    if (settings.leastSupply != 0)
        share = std::max(share, settings.leastSupply);
    return share == 0 && count != 0 ? 1 : share;
}

Addition addDigits(NumberGrid& grid, int count, const DigitzSettings& settings, Random& random) {
    std::vector<GridPos> places = grid.freeCells();
    const std::vector<int> values =
        drawValues(grid, std::min(count, static_cast<int>(places.size())), settings, random);
    // A full board or a count of 0 ends here, since the maximum below needs at least one value.
    if (values.empty())
        return {};
    random.shuffle(places);
    Addition addition{std::ranges::max(values)};
    Placer placer(grid, places);
    for (std::size_t index = 0; index < values.size() && !addition.merging; ++index) {
        const GridPos at = settings.sumMode ? places[index] : placer.placeFor(values[index]);
        grid[at].value = values[index];
        if (!settings.sumMode && grid.countGroup(at, settings.neededPartners()) >= settings.neededPartners())
            addition.merging = at;
    }
    return addition;
}

} // namespace tessarine::viewer::digitz
