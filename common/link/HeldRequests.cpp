/*
 * Runs queued callbacks in order while the busy check allows it, and polls with a one-shot timer
 * as long as some remain.
 */
#include "common/link/HeldRequests.h"

#include <QScopedValueRollback>

namespace tessarine {

HeldRequests::HeldRequests(std::function<bool()> isBusy) : m_isBusy(std::move(isBusy)) {
    constexpr int kRetryMs = 50;
    m_retry.setSingleShot(true);
    m_retry.setInterval(kRetryMs);
    m_retry.callOnTimeout([this] { workOff(); });
}

void HeldRequests::runWhenIdle(std::function<void()> request) {
    m_waiting.push_back(std::move(request));
    workOff();
}

void HeldRequests::workOff() {
    // A request may add another or run an event loop that fires the timer; the outer loop then
    // takes up what waits.
    if (m_working)
        return;
    const QScopedValueRollback working(m_working, true);
    while (!m_waiting.empty() && !m_isBusy()) {
        const std::function<void()> request = std::move(m_waiting.front());
        m_waiting.pop_front();
        request();
    }
    if (!m_waiting.empty())
        m_retry.start();
}

} // namespace tessarine
