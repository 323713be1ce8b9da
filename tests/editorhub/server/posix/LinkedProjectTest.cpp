/*
 * Checks with real folders that a link leads to the same project, and thus the same port, while
 * Farm and farm are two. The file system must tell upper from lower case.
 */
#include "tests/support/hub/RunningHub.h"

namespace tessarine::hub {
namespace {

using test::RunningHub;
using test::ScriptedPeer;

TEST(MainPort, AProjectReachedThroughALinkIsNoSecondOneButOneInOtherLettersIs) {
    const RunningHub hub;
    const test::QtTemporaryFolder folder;
    ASSERT_TRUE(makeFolder(folder / "Farm") && makeFolder(folder / "farm") &&
                QFile::link(folder / "Farm", folder / "link"));
    ScriptedPeer editor("LC");
    EXPECT_EQ(editor.askPort(hub.port, folder / "Farm"), editor.askPort(hub.port, folder / "link"));
    EXPECT_NE(editor.askPort(hub.port, folder / "Farm"), editor.askPort(hub.port, folder / "farm"));
}

} // namespace
} // namespace tessarine::hub
