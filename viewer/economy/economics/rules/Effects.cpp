/*
 * Counts down the time left to each running item and combines the effects of those items on
 * request. start and cancel only set times and leave the rest to advance, which moves whatever has
 * run out to m_ended. There it waits for takeEnded, unless the same item starts again first. The
 * totals read m_running alone, so an ended effect no longer counts.
 */
#include "viewer/economy/economics/rules/Effects.h"

namespace tessarine::viewer::economy {

void Effects::start(const ItemInfoPtr& item, std::int64_t durationMs) {
    // A restarted item must not still be reported as ended. With a duration of 0, advance(0) below
    // lists it again, once.
    std::erase_if(m_ended, [&](const ItemInfoPtr& each) { return each->id == item->id; });
    const auto found = std::ranges::find_if(m_running, [&](const Running& each) { return each.item->id == item->id; });
    if (found != m_running.end())
        found->remainingMs = boundedTime(found->remainingMs + durationMs);
    else
        m_running.push_back({item, durationMs});
    advance(0);
}

// A cancelled item ends up in m_ended just like one that ran out. An item that is not running
// changes nothing.
void Effects::cancel(int itemId) {
    for (Running& each : m_running) {
        if (each.item->id == itemId)
            each.remainingMs = 0;
    }
    advance(0);
}

void Effects::advance(std::int64_t elapsedMs) {
    for (std::size_t i = 0; i < m_running.size();) {
        if ((m_running[i].remainingMs -= elapsedMs) > 0) {
            ++i;
            continue;
        }
        m_ended.push_back(m_running[i].item);
        // The last entry fills the gap, and i stays, because that entry has not yet lost
        // elapsedMs. This changes the order of m_running.
        m_running[i] = m_running.back();
        m_running.pop_back();
    }
}

std::int64_t Effects::untilNextEnd() const {
    // Stays at this maximum when nothing is running.
    std::int64_t next = std::numeric_limits<std::int64_t>::max();
    for (const Running& each : m_running)
        next = std::min(next, each.remainingMs);
    return next;
}

int Effects::sum(int ItemEffect::*value) const {
    int total = 0;
    for (const Running& each : m_running)
        total = plus(total, each.item->effect.*value);
    return total;
}

float Effects::factor(int ItemEffect::*percent) const {
    return percentFactor(sum(percent));
}

float Effects::getMaxEnergyBonus() const {
    float product = 1;
    for (const Running& each : m_running)
        product *= percentFactor(each.item->effect.maxEnergy);
    return product;
}

float Effects::getRepBonus() const {
    float product = 1;
    for (const Running& each : m_running)
        product *= each.item->effect.repFactor;
    return product;
}

bool Effects::hasUnlimitedPlays() const {
    return std::ranges::any_of(
        m_running, [](const Running& each) { return each.item->effect.freePlays == ItemEffect::kUnlimited; });
}

// If several running effects name an anomaly, the first in m_running wins, which need not be the
// one started first.
const ItemEffect* Effects::getAnomalyOverride() const {
    const auto found =
        std::ranges::find_if(m_running, [](const Running& each) { return each.item->effect.anomaly >= 0; });
    return found != m_running.end() ? &found->item->effect : nullptr;
}

} // namespace tessarine::viewer::economy
