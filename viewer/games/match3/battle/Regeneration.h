#pragma once

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::match3 {

/// How the time between two steps of the enemy's healing depends on the course of the battle.
struct Regeneration {
    enum class Shape {
        Steady = 0,
        /// Faster as the battle goes on.
        Quickening = 1,
        /// Faster the further the enemy is from half its hit points.
        TowardEnds = 2,
        /// Faster while the enemy is strong, slower while it is weak.
        Deciding = 3,
    };

    [[nodiscard]] static Regeneration read(const GData& params);

    /// In milliseconds, as are `elapsed` and the period.
    [[nodiscard]] int nextWait(double elapsed, int hitPoints, int mostHitPoints) const;
    [[nodiscard]] bool adapts() const { return winFactor != 1 || lossFactor != 1; }
    /// The period for the next battle. One that is negative, for an enemy that never heals, stays.
    [[nodiscard]] int periodAfter(bool won) const;

    int period = -1;
    int amount = 1;
    Shape shape = Shape::Steady;
    float timeSteepness = 0.05F;
    /// In seconds.
    float turningTime = 60;
    float balanceSteepness = 0.01F;
    float balanceRange = 1000;
    float winFactor = 1.2F;
    float lossFactor = 1.25F;
};

} // namespace tessarine::viewer::match3
