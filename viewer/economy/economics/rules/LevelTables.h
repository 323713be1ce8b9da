#pragma once

#include "viewer/base/GData.h"
#include "viewer/economy/common/Numbers.h"

namespace tessarine::viewer::economy {

/// What the player's level and reputation decide, as the designer has listed it.
class LevelTables {
public:
    LevelTables() = default;
    explicit LevelTables(const GData& params);

    /// Without a list of experience there are no levels.
    [[nodiscard]] bool hasLevels() const { return !m_exp.empty(); }
    /// What leads from this level to the next.
    [[nodiscard]] int expForLevel(int level) const;
    /// All that a player has gathered who stands at this level with this much towards the next.
    [[nodiscard]] int totalExp(int level, int exp) const;
    /// The level of a player with that total.
    [[nodiscard]] int levelForExp(int total) const;
    [[nodiscard]] int maxEnergyForLevel(int level) const;
    [[nodiscard]] Price rewardForReaching(int level) const;
    /// In milliseconds, before any effect; at least 1.
    [[nodiscard]] int energyUnitTime() const { return m_energyUnitTime; }
    [[nodiscard]] int reminderDelaySeconds(int level) const;
    /// The share that is added to rewards and taken off costs.
    [[nodiscard]] float getRepBandFactor(float rep) const;

    static constexpr float kHighestRep = 1000;

private:
    std::vector<int> m_exp;
    /// Beyond the list, level i needs i * (i * a + b) + c.
    double m_a = 0;
    double m_b = 0;
    double m_c = 0;
    std::vector<int> m_maxEnergy;
    int m_maxEnergyStep = 0;
    std::vector<int> m_rewards1;
    std::vector<int> m_rewards2;
    int m_energyUnitTime = kMillisecondsPerSecond;
    std::vector<int> m_reminderHours;
    std::vector<float> m_repBands;
};

} // namespace tessarine::viewer::economy
