#include "tests/support/hub/RunningHub.h"

namespace tessarine::hub {
namespace {

using test::RunningHub;
using test::ScriptedPeer;

TEST(MainPort, AProjectReachedThroughALinkIsNoSecondOne) {
    const RunningHub hub;
    const test::QtTemporaryFolder folder;
    ASSERT_TRUE(makeFolder(folder / "Farm") && QFile::link(folder / "Farm", folder / "link"));
    ScriptedPeer editor("LC");
    EXPECT_EQ(editor.askPort(hub.port, folder / "Farm"), editor.askPort(hub.port, folder / "link"));
}

} // namespace
} // namespace tessarine::hub
