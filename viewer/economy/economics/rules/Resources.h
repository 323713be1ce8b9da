#pragma once

#include "viewer/economy/economics/rules/Effects.h"
#include "viewer/economy/economics/rules/LevelTables.h"

#include <optional>

namespace tessarine::viewer::economy {

/// One of the two currencies.
struct Currency {
    /// A negative amount is spent; the balance stops at 0. `factor` is for what is earned.
    void add(int amount, float factor);

    int balance = 0;
    int spent = 0;
    int earned = 0;
};

/// The player's level, currencies, energy and reputation, and the rules by which they change.
class Resources {
public:
    Resources(const LevelTables& tables, const Effects& effects) : m_tables(tables), m_effects(effects) {}

    [[nodiscard]] Price balance() const { return {res1.balance, res2.balance}; }
    [[nodiscard]] int totalExp() const { return m_tables.totalExp(level, exp); }
    /// Gains one level at most. Experience that would do for another is cut to a tenth of what that one needs.
    bool levelUp();

    [[nodiscard]] float getMaxEnergyBonus() const;
    [[nodiscard]] int getMaxEnergy() const;
    [[nodiscard]] bool isEnergyFull() const { return energy >= getMaxEnergy(); }
    /// In milliseconds; at least 1.
    [[nodiscard]] int getEnergyUnitTime() const;
    /// Up to the maximum, but what is above that already stays.
    void addEnergyCapped(int amount);
    void addEnergy(int amount) { energy = std::max(plus(energy, amount), 0); }
    /// Time in which the maximum was the same. Tells whether energy was gained.
    bool regenerate(std::int64_t elapsedMs, int unitTime);
    /// For time that has passed below another maximum. What was above that already stays.
    void limitEnergy(int most);
    [[nodiscard]] std::int64_t secondsToFullEnergy() const;
    [[nodiscard]] bool isPlayFree() const { return freePlays > 0 || m_effects.hasUnlimitedPlays(); }
    void useFreePlay();

    /// In percent of the distance to the nearer end of the scale.
    void addRep(float percent);
    void driftRep(float percent, std::int64_t minutes);
    /// Gives the whole minutes for which the reputation is to drift.
    [[nodiscard]] std::int64_t countRepMinutes(std::int64_t elapsedMs);
    /// Nothing when the reputation is not above the threshold, or never gets there.
    [[nodiscard]] std::optional<int> minutesUntilRepFallsTo(float threshold, float percent) const;
    /// What the reputation adds to a reward, or takes off a cost.
    [[nodiscard]] int getRepScaled(int amount) const { return scaled(m_tables.getRepBandFactor(rep), amount); }

    int level = 1;
    /// Towards the next level.
    int exp = 0;
    Currency res1;
    Currency res2;
    float rep = 0;
    /// Milliseconds towards the next minute of its drift.
    std::int64_t repTime = 0;
    int energy = 0;
    /// Milliseconds towards the next unit, from when the energy was last full.
    std::int64_t energyTime = 0;
    /// Added to the maximum, in percent and in units.
    int energyAddPercent = 0;
    int energyAddUnits = 0;
    int freePlays = 0;

private:
    const LevelTables& m_tables;
    const Effects& m_effects;
};

} // namespace tessarine::viewer::economy
