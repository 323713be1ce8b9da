/*
 * Measures a scope by its lifetime: the constructor takes the start and the destructor logs the
 * difference.
 */
#pragma once

#include "viewer/base/Log.h"

#include <chrono>

namespace tessarine::viewer::bubbles {

/// In debug mode, logs how long an operation has taken when it ends.
class TimedLog {
public:
    // Logging is decided once, here; a null name keeps the destructor silent. The text is not
    // copied, so it must outlive the object.
    explicit TimedLog(const char* operation) : m_operation(logEnabled() ? operation : nullptr) {
        if (m_operation)
            m_start = Clock::now();
    }
    ~TimedLog() {
        if (!m_operation)
            return;
        const auto taken = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - m_start);
        logMessage("\n%s() took %lld milliseconds", m_operation, static_cast<long long>(taken.count()));
    }
    // A copy would log the same operation twice.
    TimedLog(const TimedLog&) = delete;
    TimedLog& operator=(const TimedLog&) = delete;

private:
    using Clock = std::chrono::steady_clock;

    const char* m_operation;
    Clock::time_point m_start;
};

} // namespace tessarine::viewer::bubbles
