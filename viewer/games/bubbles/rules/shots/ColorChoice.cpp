/*
 * Draws a colour at random, weighted by how much each colour could pop from the gun's position.
 * `getColor` fires trial shots through `calcMatchGroups`, turns the results into chances, turns
 * these into running percentages and lets one roll pick from them. The trial results are indexed
 * by colour number, but the chances and the table by place in the colour set, so the two must not
 * be mixed.
 */
#include "viewer/games/bubbles/rules/shots/ColorChoice.h"

#include "viewer/games/bubbles/rules/TimedLog.h"

#include <numeric>

namespace tessarine::viewer::bubbles {
namespace {

constexpr int kTrialDegrees = 5;

using ByColor = std::array<float, ColorSet::kHighest + 1>;

/// In the order of `colors`, and not yet adding up to 1.
ByColor chancesOf(ColorSet colors, const ByColor& openings, ColorWeights weights) {
    // Two colours with openings 6 and 2 have the equal part 0.5. A `gunK` of 0.5 gives 0.625 and
    // 0.375, and a `gunA` of 0.9 lifts the second to 0.45. The sum is then 1.075, which
    // `percentTable` evens out.
    const float all = std::accumulate(openings.begin(), openings.end(), 0.0F);
    const float equal = 1.0F / static_cast<float>(colors.size());
    ByColor chances{};
    for (int place = 0; place < colors.size(); ++place) {
        const float own = openings[colors[place]];
        const float chance = all > 0 ? equal + weights.gunK * (own / all - equal) : equal;
        chances[place] = std::clamp(std::max(chance, weights.gunA * equal), 0.0F, 1.0F);
        if (logEnabled()) {
            consoleLog("color = %d, p = %.2f (c = %d, Ni = %.2f, N = %.2f)\n", colors[place], chance, colors.size(),
                       own, all);
        }
    }
    return chances;
}

/// The running sums of the chances in whole percents. The last is 100.
std::array<int, ColorSet::kHighest> percentTable(ColorSet colors, const ByColor& chances) {
    // Fractions are cut off, so three equal colours give 33, 66 and 99. Setting the last entry to
    // 100 gives it the remainder and makes sure that every roll finds a place. The set must not be
    // empty here.
    const float total = std::accumulate(chances.begin(), chances.end(), 0.0F);
    std::array<int, ColorSet::kHighest> table{};
    int sum = 0;
    for (int place = 0; place < colors.size(); ++place) {
        table[place] = sum += truncateToInt(chances[place] / total * kPercent);
        if (logEnabled())
            consoleLog("color = %d, p' = %.2f, pv = %d\n", colors[place], chances[place] / total, sum);
    }
    if (sum < kPercent && logEnabled())
        consoleLog("probsV.back() == %d, force set to 100", sum);
    table[colors.size() - 1] = kPercent;
    return table;
}

} // namespace

ByColor ColorChoice::calcMatchGroups(GVec2f gun) {
    const TimedLog timed("GBS2Field::CalcMatchGroups");
    const ColorSet colors = m_field.colors();
    ByColor cells{};
    ByColor popped{};
    m_tried.clear();
    // Shots from 5 to 175 degrees. Several may land in the same cell, which counts once.
    for (int degrees = kTrialDegrees; degrees < kHalfTurn; degrees += kTrialDegrees) {
        const float angle = static_cast<float>(degrees) * kRadiansPerDegree;
        const std::optional<Cell> cell = m_query.walk(gun, {std::cos(angle), -std::sin(angle)}).landing;
        if (!cell || std::ranges::find(m_tried, *cell) != m_tried.end())
            continue;
        m_tried.push_back(*cell);
        for (int place = 0; place < colors.size(); ++place) {
            // The new bubble itself is left out of the sum. Groups of 3 and 5 in two cells give 2
            // cells times 6 bubbles, or 12.
            if (const std::size_t size = m_finder.find(*cell, colors[place]).size(); size > 2) {
                ++cells[colors[place]];
                popped[colors[place]] += static_cast<float>(size - 1);
            }
        }
    }
    std::ranges::transform(cells, popped, cells.begin(), std::multiplies());
    return cells;
}

int ColorChoice::getColor(GVec2f gun, ColorWeights weights, int waitingColor) {
    ColorSet colors = m_field.colors();
    // A waiting color that the field lacks has no openings, as the trials cover the field's
    // colours only.
    colors.add(waitingColor);
    if (colors.empty())
        return 0;
    // The trial shots are by far the dearest part, and without a weight only the debug lines show them.
    const ByColor openings = weights.gunK != 0 || logEnabled() ? calcMatchGroups(gun) : ByColor{};
    if (logEnabled())
        consoleLog("\nGBS2Field::GetColor() probabilities:\n");
    const auto table = percentTable(colors, chancesOf(colors, openings, weights));
    const int roll = m_field.dice().logic.below(kPercent);
    int place = 0;
    // With a table of 58 and 100, rolls up to 57 take the first colour and the others the second.
    while (table[place] <= roll)
        ++place;
    if (logEnabled())
        consoleLog("\nGBS2Field::GetColor() returns %d, rnd = %d\n", colors[place], roll);
    return colors[place];
}

} // namespace tessarine::viewer::bubbles
