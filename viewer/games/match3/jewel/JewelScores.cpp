/*
 * Reads what events are worth and adds them up in separate totals for basic points, combos and
 * long matches. Moves raise the combo count and restart its clock, and advance ends the run once
 * that clock passes the limit. The sum is formed in 64 bits and then saturated, so it cannot
 * overflow.
 */
#include "viewer/games/match3/jewel/JewelScores.h"

#include "viewer/base/GData.h"
#include "viewer/games/match3/rules/Points.h"

namespace tessarine::viewer::match3 {

JewelPoints JewelPoints::read(const GData& params) {
    if (!params.getBool("override_score"))
        return {};
    // Of this list only the last entry counts.
    const std::vector<int> locks = params.getIntArray("scoreLocks");
    return {.token = params.getIntArray("scoreTokens"),
            .layer = params.getIntArray("scoreUnlock"),
            .lock = locks.empty() ? 0 : locks.back(),
            .obstacle = params.getInt("scoreChocolade"),
            .combo = params.getInt("scoreCombo"),
            .comboTime = params.getInt("scoreComboTime"),
            .longMatch = params.getInt("scoreLong"),
            .turn = params.getInt("scoreTurn"),
            .second = params.getInt("scoreSecond")};
}

void JewelScores::addGroup(int count, int extra) {
    for (int i = 0; i < count; ++i) {
        // With two entries in the token list and 4 extra, the first token passes 4 here and the
        // others 1.
        addPoints(m_long, points.longMatch, extra);
        // Only the first token earns for more extra tokens than the list has entries for.
        extra = std::min(extra, std::max(static_cast<int>(points.token.size()) - 1, 0));
        addPoints(m_basic, pointsAt(points.token, extra));
    }
}

void JewelScores::addLayer(int layer) {
    // Layer 1 uses the first entry, at index 0.
    addPoints(m_basic, pointsAt(points.layer, layer - 1));
}

void JewelScores::addLock() {
    addPoints(m_basic, points.lock);
}

void JewelScores::addObstacle() {
    addPoints(m_basic, points.obstacle);
}

void JewelScores::addMove() {
    if (points.combo <= 0)
        return;
    // The count is passed before it rises, so the first move of a run passes 0 and the second 1.
    addPoints(m_combo, points.combo, m_comboCount++);
    m_comboClock = 0;
}

void JewelScores::advance(float dt) {
    if (m_comboCount > 0 && (m_comboClock += dt) > static_cast<float>(points.comboTime))
        m_comboCount = 0;
}

int JewelScores::total() const {
    return saturated(std::int64_t{m_basic} + m_combo + m_long);
}

} // namespace tessarine::viewer::match3
