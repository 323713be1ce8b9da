/*
 * Kills a process while it locks and unlocks a folder, and checks that another user can still take
 * the lock. The outer loop sets the step of a first kill, the inner one the step of a second kill
 * that meets what the first has left. A loop ends when the process gets through alive, because the
 * step then lies beyond its work.
 */
#include "project/storage/multiuser/FileLocker.h"
#include "tests/journeys/losses/FaultyDisk.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/OtherProcess.h"

namespace tessarine::test {
namespace {

using level::FileLocker;

bool lockFor(const QString& user, const QString& folder) {
    ManualClock clock;
    return FileLocker(folder, "1.lock", user, {&clock}).lock();
}

const OtherProcess::Part lockAndUnlock("lock and unlock", [](const QStringList& arguments) {
    return lockFor("Ann=1", arguments[0]) ? std::make_shared<bool>() : std::shared_ptr<void>();
});

TEST(LockLosses, WhoeverIsKilledWithALockLeavesOneThatOthersCanLift) {
    const QtTemporaryFolder folder;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    FaultyDisk disk(folder.path(), environment);
    const auto work = [&] { return OtherProcess(lockAndUnlock, {folder.path()}, environment).await(); };

    const auto killAt = [&](std::int64_t step) {
        disk.killAtStep(step, 50);
        return work() == OtherProcess::Outcome::Died;
    };
    // Each second one finds what the first has left.
    std::int64_t first = 0;
    for (; killAt(first); ++first) {
        std::int64_t second = 0;
        for (; killAt(second); ++second) {
            EXPECT_TRUE(lockFor("Bob=2", folder.path())) << "killed at step " << first << ", then " << second;
            // The second kill and Bob's lock have changed the folder, so the first kill is
            // repeated to give the next second one its remains.
            ASSERT_TRUE(killAt(first));
        }
        EXPECT_GT(second, 0);
        EXPECT_TRUE(lockFor("Bob=2", folder.path())) << "killed at step " << first;
    }
    EXPECT_GT(first, 0);
}

} // namespace
} // namespace tessarine::test
