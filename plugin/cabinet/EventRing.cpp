/*
 * Holds the waiting events in a fixed ring under a mutex, where equal indexes mean that it is
 * empty.
 */
#include "plugin/cabinet/EventRing.h"

#include "plugin/cabinet/Log.h"

namespace tessarine::plugin {

bool EventRing::pushEvent(const RVPEvent& event) {
    {
        const std::lock_guard lock(m_mutex);
        // A full ring keeps its 19 older events and refuses the new one.
        if (const std::size_t next = (m_write + 1) % kSlots; next != m_read) {
            m_slots[m_write] = event;
            m_write = next;
            return true;
        }
    }
    print("Event queue is full.");
    return false;
}

bool EventRing::isEmpty() const {
    const std::lock_guard lock(m_mutex);
    return m_read == m_write;
}

RVPEvent& EventRing::takeNext() {
    const std::lock_guard lock(m_mutex);
    if (m_read != m_write)
        m_read = (m_read + 1) % kSlots;
    // The record taken lies one slot behind m_read. Adding kSlots keeps the unsigned index from
    // wrapping: m_read 0 gives slot 19.
    return m_slots[(m_read + kSlots - 1) % kSlots];
}

void EventRing::clear() {
    const std::lock_guard lock(m_mutex);
    m_read = m_write = 0;
}

} // namespace tessarine::plugin
