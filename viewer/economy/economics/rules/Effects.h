#pragma once

#include "viewer/economy/items/ItemInfo.h"

namespace tessarine::viewer::economy {

/// The items whose effects are running, and what they add up to.
class Effects {
public:
    struct Running {
        ItemInfoPtr item;
        std::int64_t remainingMs = 0;
    };

    [[nodiscard]] const std::vector<Running>& running() const { return m_running; }
    /// Those whose end nobody has asked for yet.
    [[nodiscard]] const std::vector<ItemInfoPtr>& ended() const { return m_ended; }
    [[nodiscard]] std::vector<ItemInfoPtr> takeEnded() { return std::exchange(m_ended, {}); }
    /// What is left of the effects of items that only other versions of the game have. Here it does not run out.
    [[nodiscard]] const std::map<int, std::int64_t>& unknown() const { return m_unknown; }
    void keepUnknown(int itemId, std::int64_t remainingMs) { m_unknown[itemId] = remainingMs; }
    void clear() { *this = {}; }
    /// An item that is running already runs that much longer. Without a duration it has just ended.
    void start(const ItemInfoPtr& item, std::int64_t durationMs);
    void cancel(int itemId);
    void advance(std::int64_t elapsedMs);
    /// Above 0.
    [[nodiscard]] std::int64_t untilNextEnd() const;

    [[nodiscard]] int sum(int ItemEffect::*value) const;
    /// What a sum of percentages multiplies by; never below 0.
    [[nodiscard]] float factor(int ItemEffect::*percent) const;
    [[nodiscard]] float getMaxEnergyBonus() const;
    [[nodiscard]] float getRepBonus() const;
    [[nodiscard]] bool hasUnlimitedPlays() const;
    /// The effect whose anomaly stands in for every location's own; null for none.
    [[nodiscard]] const ItemEffect* getAnomalyOverride() const;

private:
    std::vector<Running> m_running;
    std::vector<ItemInfoPtr> m_ended;
    std::map<int, std::int64_t> m_unknown;
};

[[nodiscard]] inline float percentFactor(int percent) {
    return static_cast<float>(std::max(plus(kPercent, percent), 0)) / kPercent;
}

} // namespace tessarine::viewer::economy
