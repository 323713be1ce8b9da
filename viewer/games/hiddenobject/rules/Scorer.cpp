/*
 * Turns finds and misses into points, stars and penalties. A find is paid through a multiplier
 * that sinks with time, and the gap since the find before decides whether the rows for combo and
 * speed go on. A miss ends these rows and may complete a series that raises the penalty. `finish`
 * belongs after the last find, because a find rebuilds the total without the bonus for the time
 * left.
 */
#include "viewer/games/hiddenobject/rules/Scorer.h"

#include "viewer/base/Math.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer::hidden {
namespace {

/// The designer chooses every factor, so a sum may not fit.
void raise(int& points, double gain) {
    points = truncateToInt(points + gain);
}

// A find that comes too late is the first of a new row.
int extendRow(int row, int gap, int longestGap) {
    return gap > longestGap ? 1 : row + 1;
}

} // namespace

void Scorer::endRows() {
    m_comboRow = m_speedRow = m_starRow = 0;
    m_previousWasFind = false;
}

// The multiplier, the penalty and the longest combo row outlast this.
void Scorer::breakOff() {
    endRows();
    m_seriesMisses = 0;
    m_seriesTime = 0;
    m_seriesRuns = false;
    m_firstFind = true;
}

int Scorer::scoreFind(float now) {
    const int before = std::exchange(m_lastFindTime, truncateToInt(now));
    // The first find has nothing to be measured from, so it gets a gap of 0.
    const int gap = std::exchange(m_firstFind, false) ? 0 : truncateToInt(double{now} - before);
    ++m_hits;
    if (rules.comboGap > 0)
        scoreCombo(gap);
    raise(m_score.normal, rules.perFind * takeMultiplier());
    if (std::exchange(m_previousWasFind, true))
        scoreSpeed(gap);
    const int former = m_score.total;
    m_score.total = truncateToInt(static_cast<double>(m_score.normal) + m_score.speedBonus + m_score.combo);
    // This includes what earlier misses had taken off, so it can be more than the find itself is
    // worth.
    return truncateToInt(static_cast<double>(m_score.total) - former);
}

void Scorer::scoreCombo(int gap) {
    // A row of two is worth as much as one of three.
    constexpr int kShortestPaidRow = 3;
    m_comboRow = extendRow(m_comboRow, gap, rules.comboGap);
    // Only a row longer than any before is paid, and again each time it grows: with a factor of 5,
    // rows of 2, 3 and 4 add 30, 30 and 40.
    if (m_comboRow <= m_score.longestComboRow)
        return;
    m_score.longestComboRow = m_comboRow;
    if (m_comboRow > 1)
        raise(m_score.combo, 2.0 * std::max(m_comboRow, kShortestPaidRow) * rules.comboFactor);
}

double Scorer::takeMultiplier() {
    if (rules.multiplierSteps < 2)
        return 1;
    const auto steps = static_cast<float>(rules.multiplierSteps);
    // With 4 steps, a level that has sunk from 0.25 to 0.2 gives trunc(0.8) + 2 = 2 and rises to
    // 0.5. The multiplier can get to 5, while the level stops at 1.
    const float multiplier = m_level > 0 ? std::min(std::trunc(m_level * steps) + 2, steps + 1) : 1;
    m_level = std::min(multiplier, steps) / steps;
    return multiplier;
}

bool Scorer::decayMultiplier(float dt) {
    if (m_level <= 0)
        return false;
    // The time in which a full level sinks to nothing. Without such a time the level is lost at
    // the next call.
    const float wholeFall = static_cast<float>(rules.multiplierStepTime) * static_cast<float>(rules.multiplierSteps);
    m_level = wholeFall > 0 ? std::max(m_level - dt / wholeFall, 0.0F) : 0;
    return true;
}

void Scorer::scoreSpeed(int gap) {
    m_speedRow = extendRow(m_speedRow, gap, rules.speedGap);
    raise(m_score.speedBonus, static_cast<double>(rules.speedBonus) * (rules.speedBonusGrows ? m_speedRow : 1));
    if (rules.findsForComboStar > 0 && rules.comboGap > 0) {
        m_starRow = extendRow(m_starRow, gap, rules.comboGap);
        // Once won, the star stays when the row breaks.
        m_score.comboStar |= m_starRow == rules.findsForComboStar;
    }
}

bool Scorer::extendSeries() {
    if (!m_seriesRuns || m_previousWasFind) {
        m_seriesRuns = true;
        m_seriesTime = 0;
        m_seriesMisses = 1;
        return false;
    }
    ++m_seriesMisses;
    // The time runs from the first miss of the series. A miss after its end closes the series, and
    // the next one opens another.
    const bool inTime = m_seriesTime <= static_cast<float>(rules.missSeriesTime);
    const bool complete = inTime && rules.missesForPenalty > 0 && m_seriesMisses >= rules.missesForPenalty;
    m_seriesRuns = inTime && !complete;
    return complete;
}

bool Scorer::scoreMiss() {
    // Has to come before `endRows`, which clears the mark of a find that `extendSeries` looks at.
    const bool penalised = extendSeries();
    if (penalised)
        raise(m_penalty, rules.penalty);
    endRows();
    // Every miss costs all the penalties so far, and the next find gives them back.
    m_score.total = std::max(truncateToInt(static_cast<double>(m_score.total) - m_penalty), 0);
    return penalised;
}

void Scorer::forgiveMiss() {
    m_seriesMisses = std::max(m_seriesMisses - 1, 0);
}

void Scorer::finish(double millisecondsLeft) {
    const int clicks = m_hits + m_misses;
    m_score.accuracyStar = rules.accuracyForStar > 0 && clicks > 0 &&
                           rules.accuracyForStar <= static_cast<float>(m_hits) / static_cast<float>(clicks);
    m_score.fewMissesStar = rules.mostMissesForStar > 0 && m_misses <= rules.mostMissesForStar;
    if (millisecondsLeft <= 0)
        return;
    m_score.timeStar = true;
    m_score.timeBonus = truncateToInt(millisecondsLeft * rules.perSecondLeft / kMillisecondsPerSecond);
    // The total already holds the points of the finds once, so 100 points with a factor of 3 add
    // 200. `normal` is multiplied only afterwards, because its old value is needed here.
    raise(m_score.total, m_score.timeBonus + (rules.finalFactor - 1.0) * m_score.normal);
    m_score.normal = truncateToInt(static_cast<double>(m_score.normal) * rules.finalFactor);
}

} // namespace tessarine::viewer::hidden
