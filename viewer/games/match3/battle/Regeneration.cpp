/*
 * Turns the settings for an enemy's healing into waits in milliseconds. A set of values is read
 * once from the parameters, with the defaults of the struct for those that are absent. During a
 * battle the wait is the period, shortened or stretched by smooth curves over the elapsed time and
 * the hit points. After a battle the period is divided by one factor or multiplied by the other,
 * and the result is returned without changing the stored one.
 */
#include "viewer/games/match3/battle/Regeneration.h"

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

/// Falls from 1 to 0 as `x` passes 0.
double fading(double x) {
    return 1 / (1 + std::exp(x));
}

} // namespace

Regeneration Regeneration::read(const GData& params) {
    const Regeneration usual;
    return {.period = params.getInt("eregen", usual.period),
            .amount = params.getInt("eregenhp", usual.amount),
            .shape = static_cast<Shape>(params.getInt("eregenexp")),
            .timeSteepness = params.getFloat("eregenexpc", usual.timeSteepness),
            .turningTime = params.getFloat("eregenexpt", usual.turningTime),
            .balanceSteepness = params.getFloat("eregenexpsc", usual.balanceSteepness),
            .balanceRange = params.getFloat("eregenexpst", usual.balanceRange),
            .winFactor = params.getFloat("eregenkwin", usual.winFactor),
            .lossFactor = params.getFloat("eregenkloss", usual.lossFactor)};
}

int Regeneration::nextWait(double elapsed, int hitPoints, int mostHitPoints) const {
    constexpr double kFullBalance = 1000;
    const double early = fading((elapsed / kMillisecondsPerSecond - turningTime) * timeSteepness);
    // Positive while the enemy is below half its hit points. With 25 of 100 left it is (50 - 25) *
    // 1000 / 50 = 500. The lower bound of 1 keeps the division defined for an enemy with fewer
    // than two hit points.
    const double balance = (mostHitPoints / 2.0 - hitPoints) * kFullBalance / std::max(mostHitPoints / 2, 1);
    const double calm = balanceRange * early;
    // Near 0 once the enemy's lead exceeds `calm`, which narrows as the battle goes on.
    const double notStrong = fading((-balance - calm) * balanceSteepness);
    const double notWeak = fading((balance - calm) * balanceSteepness);
    switch (shape) {
    case Shape::Quickening:
        return truncateToInt(period * early);
    case Shape::TowardEnds:
        return truncateToInt(period * notStrong * notWeak);
    case Shape::Deciding:
        return truncateToInt(period * notStrong * (2 - notWeak));
    default:
        return period;
    }
}

int Regeneration::periodAfter(bool won) const {
    // A float factor is a hair off its decimal value, which must not cost a whole millisecond.
    constexpr double kSlack = 1 + 1e-7;
    if (period < 0 || (won ? winFactor : lossFactor) <= 0)
        return period;
    // 1200 / 1.2F is about 999.99996 and would be cut to 999. With the slack it gives 1000.
    return truncateToInt((won ? period / double{winFactor} : period * double{lossFactor}) * kSlack);
}

} // namespace tessarine::viewer::match3
