/*
 * Checks that one launcher keeps a single child process: a request while it runs succeeds but
 * leaves the same process in place, and after a stop the next request starts a new one with its
 * own arguments.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/ui/SingleInstanceProcess.h"

namespace tessarine {
namespace {

TEST(SingleInstanceProcess, RunsOneCopyAtATime) {
    SingleInstanceProcess launcher;
    EXPECT_FALSE(launcher.startOrActivate({"/no/such/program"}));
    ASSERT_TRUE(launcher.startOrActivate({"sleep", {"600"}}));
    const qint64 first = launcher.processId();
    ASSERT_TRUE(launcher.startOrActivate({"sleep", {"601"}}));
    EXPECT_EQ(launcher.processId(), first);

    launcher.stop();
    ASSERT_TRUE(test::waitUntil([&] { return !launcher.isRunning(); }));
    ASSERT_TRUE(launcher.startOrActivate({"sleep", {"602"}}));
    EXPECT_THAT(launcher.arguments(), testing::ElementsAre("602"));
}

} // namespace
} // namespace tessarine
