/*
 * Controls faults through a plan in a file that is mapped into memory. The environment tells
 * started programs where the plan is and preloads the library for the faults, so test and programs
 * share its fields. The test sets limits there and reads back the counters.
 */
#include "tests/journeys/losses/FaultyDisk.h"

#include <thread>

namespace tessarine::test {

FaultyDisk::FaultyDisk(const QString& folder, QProcessEnvironment& environment)
    : m_file(m_folder.write("plan", QByteArray(sizeof(FaultPlan), 0))) {
    EXPECT_TRUE(m_file.open(QIODevice::ReadWrite));
    // Constructing the plan in place gives the zeroed file the defaults of its fields.
    m_plan = new (m_file.map(0, sizeof(FaultPlan))) FaultPlan;
    qstrncpy(m_plan->folder, QFile::encodeName(folder).constData(), sizeof m_plan->folder);

    environment.insert(kFaultPlanVariable, m_file.fileName());
    environment.insert("LD_PRELOAD", TESSARINE_DISK_FAULTS_LIBRARY);
    // The sanitizer wants to come first, so that no other library replaces malloc. This one does not.
    environment.insert("ASAN_OPTIONS", environment.value("ASAN_OPTIONS") + ":verify_asan_link_order=0");
}

void FaultyDisk::reset() {
    m_plan->deadlyStep = m_plan->capacity = FaultPlan::kNever;
    m_plan->steps = m_plan->usedBytes = 0;
    m_plan->struck = false;
}

bool FaultyDisk::isInUse() const {
    constexpr std::chrono::milliseconds kLongestPause{100};
    // A program that pauses for longer than the wait counts as idle.
    const std::int64_t operations = m_plan->operations;
    std::this_thread::sleep_for(kLongestPause);
    return m_plan->operations != operations;
}

void FaultyDisk::killAtStep(std::int64_t step, int tornPercent) {
    // Must come first: it would wipe the new step, which counts from the 0 set here.
    reset();
    m_plan->tornPercent = tornPercent;
    m_plan->deadlyStep = step;
}

void FaultyDisk::fillAfter(std::int64_t bytes) {
    reset();
    m_plan->capacity = bytes;
}

} // namespace tessarine::test
