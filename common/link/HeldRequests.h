#pragma once

#include <QTimer>

#include <deque>
#include <functional>

namespace tessarine {

/// Carries out the requests of other programs one at a time, in order, and never while the editor is busy: a dialog
/// that waits inside a command may be holding what a request would delete.
class HeldRequests {
public:
    explicit HeldRequests(std::function<bool()> isBusy);

    /// At once when nothing stands in the way.
    void runWhenIdle(std::function<void()> request);
    /// Drops the requests that still wait.
    void clear() { m_waiting.clear(); }

private:
    void workOff();

    std::function<bool()> m_isBusy;
    std::deque<std::function<void()>> m_waiting;
    QTimer m_retry;
    bool m_working = false;
};

} // namespace tessarine
