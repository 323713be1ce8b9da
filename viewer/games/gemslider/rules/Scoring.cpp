/*
 * Turns chains, unlocks and grays into three sums. Each award passes through addScore, which adds
 * gem and chain points and lets addCombo work out a bonus on both. advance closes the combo when
 * its time is up.
 */
#include "viewer/games/gemslider/rules/Scoring.h"

#include "viewer/base/Log.h"
#include "viewer/base/Math.h"

namespace tessarine::viewer::gemslider {
namespace {

void add(int& sum, double points) {
    sum = truncateToInt(sum + points);
}

} // namespace

void Scoring::addChain(int gems, int extraGems) {
    addScore(static_cast<double>(extraGems) * m_rules.perExtraGem, static_cast<double>(gems) * m_rules.perGem);
}

void Scoring::addScore(double chainPoints, double gemPoints) {
    add(m_gemScore, gemPoints);
    add(m_chainScore, chainPoints);
    add(m_comboScore, addCombo(chainPoints + gemPoints));
}

int Scoring::addCombo(double points) {
    if (m_combo.length == 0) {
        m_combo.timeLeft = static_cast<float>(m_rules.comboTime);
        logMessage("\n GGemSliderComboManager::addCombo newCombo");
    }
    // The length counts the earlier scores of the combo, so the first earns nothing. With a factor
    // of 1, three scores of 9 points earn 0, 9 and 18.
    m_combo.lastBonus = truncateToInt(points * m_combo.length++ * m_rules.comboFactor);
    add(m_combo.totalBonus, m_combo.lastBonus);
    return m_combo.lastBonus;
}

void Scoring::advance(float dt) {
    // Time runs only during a combo, and later scores do not extend it.
    if (m_combo.length == 0 || (m_combo.timeLeft -= dt) > 0)
        return;
    logMessage("\n GGemSliderComboManager::timer combo finished with last %d and total %d", m_combo.lastBonus,
               m_combo.totalBonus);
    m_combo = {};
}

int Scoring::total() const {
    return truncateToInt(static_cast<double>(m_gemScore) + m_chainScore + m_comboScore);
}

} // namespace tessarine::viewer::gemslider
