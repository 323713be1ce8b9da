#include "tests/support/qt/QtTesting.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QThread>

namespace tessarine::test {

bool waitUntil(const std::function<bool()>& condition, int deadlineMs) {
    const QDeadlineTimer deadline(deadlineMs);
    while (!condition()) {
        if (deadline.hasExpired())
            return false;
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        QThread::msleep(2);
    }
    return true;
}

} // namespace tessarine::test
