#include "tests/support/qt/QtTesting.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QThread>

#include <algorithm>

namespace tessarine::test {

bool waitUntil(const std::function<bool()>& condition, int deadlineMs) {
    // Asking can be costly, and whoever is waited for needs the time more: the longer it takes, the rarer the question.
    constexpr qint64 kLongestPauseMs = 30;
    constexpr int kPausesSoFar = 20;
    QElapsedTimer time;
    time.start();
    while (!condition()) {
        if (time.hasExpired(deadlineMs))
            return false;
        const qint64 nextQuestion = time.elapsed() + std::min(time.elapsed() / kPausesSoFar, kLongestPauseMs);
        do {
            QCoreApplication::processEvents();
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            QThread::msleep(2);
        } while (time.elapsed() < nextQuestion);
    }
    return true;
}

} // namespace tessarine::test
