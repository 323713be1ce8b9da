#pragma once

#include "plugin/RVPPlugin.h"

#include <array>
#include <mutex>

namespace tessarine::plugin {

/// The events that wait for the game. Any thread may add one.
class EventRing {
public:
    /// False, and logged, when the ring is full.
    bool pushEvent(const RVPEvent& event);
    [[nodiscard]] bool isEmpty() const;
    /// One slot always stays free, so the record is not overwritten before the next one is taken. An empty ring gives
    /// a stale record and stays empty.
    RVPEvent& takeNext();
    void clear();

private:
    static constexpr std::size_t kSlots = 20;

    mutable std::mutex m_mutex;
    std::array<RVPEvent, kSlots> m_slots{};
    std::size_t m_read = 0;
    std::size_t m_write = 0;
};

} // namespace tessarine::plugin
