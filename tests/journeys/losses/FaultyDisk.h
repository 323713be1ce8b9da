#pragma once

#include "tests/journeys/losses/preload/FaultPlan.h"
#include "tests/support/qt/QtTesting.h"

#include <QFile>
#include <QProcessEnvironment>

#include <chrono>

namespace tessarine::test {

/// Makes a folder the place where programs are killed, or run out of room, at a moment that the test chooses.
class FaultyDisk {
public:
    /// Holds for the programs that are started with `environment` from now on.
    FaultyDisk(const QString& folder, QProcessEnvironment& environment);

    /// Ends any fault but slowness, and counts from 0 again.
    void reset();
    /// Every operation in the folder takes this much longer. Programs then also take their own pauses in full.
    void slowDown(std::chrono::microseconds delay) { m_plan->delayMicroseconds = static_cast<int>(delay.count()); }
    void killAtStep(std::int64_t step, int tornPercent);
    void fillAfter(std::int64_t bytes);

    [[nodiscard]] std::int64_t steps() const { return m_plan->steps; }
    [[nodiscard]] std::int64_t usedBytes() const { return m_plan->usedBytes; }
    /// Whether a program is at work in the folder, or waits for a lock there.
    [[nodiscard]] bool isInUse() const;
    [[nodiscard]] bool hasStruck() const { return m_plan->struck; }

private:
    QtTemporaryFolder m_folder;
    QFile m_file;
    FaultPlan* m_plan = nullptr;
};

} // namespace tessarine::test
