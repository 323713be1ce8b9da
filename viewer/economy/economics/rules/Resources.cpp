/*
 * Applies the rules for the player's currencies, experience, energy and reputation. Limits and
 * speeds come from the level tables, adjusted by the effects; both are held by reference and must
 * outlive this object. Time arrives as elapsed milliseconds, and what does not fill a unit or a
 * minute is kept for the next call. For reputation, countRepMinutes yields the minutes that
 * driftRep then takes.
 */
#include "viewer/economy/economics/rules/Resources.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kMillisecondsPerMinute = kSecondsPerMinute * kMillisecondsPerSecond;
/// About two years. A drift that has not come to rest by then is too slow to matter.
constexpr int kMostDriftMinutes = 1 << 20;

// On a scale to 100, a reputation of 80 is 20 from the nearer end, so 10 percent with factor 1
// makes it 82. At either end the distance is 0 and nothing moves.
float drifted(float rep, float percent, float factor) {
    constexpr float kMiddle = LevelTables::kHighestRep / 2;
    const float moved = rep + factor * ((kMiddle - std::abs(kMiddle - rep)) * percent / kPercent);
    return std::isnan(moved) ? rep : std::clamp(moved, 0.0F, LevelTables::kHighestRep);
}

} // namespace

void Currency::add(int amount, float factor) {
    if (amount < 0) {
        // Subtracting a negative amount raises the sum. It counts in full even where the balance
        // stops at 0.
        spent = minus(spent, amount);
    } else {
        amount = scaled(factor, amount);
        earned = plus(earned, amount);
    }
    balance = std::max(plus(balance, amount), 0);
}

bool Resources::levelUp() {
    constexpr int kSurplusShare = 10;
    const auto suffices = [this] { return m_tables.expForLevel(level) > 0 && exp >= m_tables.expForLevel(level); };
    if (!suffices() || level == kMostInt)
        return false;
    // The old level's need is taken off before the level rises, so the next check is against the
    // new one. With 250 where 100 and then 120 are needed, 150 remain and are cut to 12.
    exp -= m_tables.expForLevel(level++);
    if (suffices())
        exp = m_tables.expForLevel(level) / kSurplusShare;
    return true;
}

float Resources::getMaxEnergyBonus() const {
    return m_effects.getMaxEnergyBonus() * percentFactor(std::max(energyAddPercent, 0));
}

int Resources::getMaxEnergy() const {
    return plus(scaled(getMaxEnergyBonus(), m_tables.maxEnergyForLevel(level)), energyAddUnits);
}

// Speeds add up: 50 percent more turns 60000 into 40000. A speed of 0 or less gives the longest
// time there is.
int Resources::getEnergyUnitTime() const {
    const int speed = plus(kPercent, m_effects.sum(&ItemEffect::energySpeed));
    return speed > 0 ? std::max(saturated(std::int64_t{m_tables.energyUnitTime()} * kPercent / speed), 1) : kMostInt;
}

void Resources::addEnergyCapped(int amount) {
    addEnergy(amount > 0 ? std::clamp(minus(getMaxEnergy(), energy), 0, amount) : amount);
}

// unitTime must not be 0. With 2000 kept, 9000 elapsed and a unit of 5000, two units are gained
// and 1000 is kept.
bool Resources::regenerate(std::int64_t elapsedMs, int unitTime) {
    const int before = energy;
    if (!isEnergyFull()) {
        energyTime += elapsedMs;
        addEnergyCapped(saturated(energyTime / unitTime));
        energyTime %= unitTime;
    }
    if (isEnergyFull())
        energyTime = 0;
    return energy > before;
}

void Resources::limitEnergy(int most) {
    if (energy < most)
        return;
    energy = most;
    energyTime = 0;
}

// Each block is rounded down by itself: 25 units of 1999 ms give 19 + 19 + 9 = 47 seconds, not 49.
// The - 1 leaves an exact ten to the rest.
std::int64_t Resources::secondsToFullEnergy() const {
    // Whole seconds for each full block of units, and then for the rest.
    constexpr int kBlock = 10;
    const std::int64_t missing = minus(getMaxEnergy(), energy);
    const std::int64_t blocks = (missing - 1) / kBlock;
    const std::int64_t unitTime = getEnergyUnitTime();
    return blocks * (unitTime * kBlock / kMillisecondsPerSecond) +
           unitTime * (missing - blocks * kBlock) / kMillisecondsPerSecond;
}

void Resources::useFreePlay() {
    if (freePlays > 0 && !m_effects.hasUnlimitedPlays())
        --freePlays;
}

void Resources::addRep(float percent) {
    driftRep(percent, 1);
}

void Resources::driftRep(float percent, std::int64_t minutes) {
    const float factor = m_effects.getRepBonus();
    for (minutes = std::min<std::int64_t>(minutes, kMostDriftMinutes); minutes > 0; --minutes) {
        const float before = std::exchange(rep, drifted(rep, percent, factor));
        if (rep == before)
            break;
    }
}

std::int64_t Resources::countRepMinutes(std::int64_t elapsedMs) {
    repTime += elapsedMs;
    // 130000 ms give 2 minutes and leave 10000 in repTime.
    return std::exchange(repTime, repTime % kMillisecondsPerMinute) / kMillisecondsPerMinute;
}

// Plays the drift forward on a copy with factor 1, and gives up once the value no longer falls.
std::optional<int> Resources::minutesUntilRepFallsTo(float threshold, float percent) const {
    float future = rep;
    for (int minutes = 1; future > threshold && minutes <= kMostDriftMinutes; ++minutes) {
        const float before = std::exchange(future, drifted(future, percent, 1));
        if (future >= before)
            break;
        if (future <= threshold)
            return minutes;
    }
    return std::nullopt;
}

} // namespace tessarine::viewer::economy
