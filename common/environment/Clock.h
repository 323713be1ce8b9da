#pragma once

#include <QDateTime>
#include <QThread>

namespace tessarine {

/// The time of day, and waiting for it to pass.
class Clock {
public:
    virtual ~Clock() = default;

    [[nodiscard]] virtual QDateTime now() const = 0;
    virtual void sleep(int milliseconds) = 0;
};

/// The machine's own clock.
class SystemClock : public Clock {
public:
    [[nodiscard]] QDateTime now() const override { return QDateTime::currentDateTime(); }
    void sleep(int milliseconds) override { QThread::msleep(static_cast<unsigned long>(milliseconds)); }
};

} // namespace tessarine
