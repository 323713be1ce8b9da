/*
 * Loads and unloads the plugin a hundred times in one process and compares the numbers of threads
 * and open files before and after.
 */
#include "tests/plugin/library/LoadedPlugin.h"

#include <QDir>

namespace tessarine::test {
namespace {

using namespace testing;

std::pair<uint, uint> threadsAndFiles() {
    // Sockets and pipes appear in this folder as links to no real path, which QDir lists only with
    // the System filter.
    return {QDir("/proc/self/task").count(), QDir("/proc/self/fd", {}, {}, QDir::AllEntries | QDir::System).count()};
}

TEST(CabinetGame, LeavesNothingBehindWhenItIsUnloadedAgainAndAgain) {
    CabinetServer server(kCabinetPort);
    // Counted after the server is made, so that its own files are in both numbers.
    const auto before = threadsAndFiles();
    QStringList firstMaps;
    for (int run = 0; run < 100; ++run) {
        const LoadedPlugin plugin;
        ASSERT_EQ(CALL(plugin, RVP_IsThereEvent)(), 0);
        CALL(plugin, RVP_Initialize)(true, nullptr);
        CALL(plugin, RVP_SetState)(RVP_STATE_WAITING);
        firstMaps << awaitEvent(plugin);

        startCountdown(plugin);
        CALL(plugin, RVP_Initialize)(false, nullptr);
        ASSERT_TRUE(server.accept());
        server.say("GameStart\nGameStop\n");
        ASSERT_EQ(awaitEvent(plugin), "5 0");
        // The remainders by 2 and 3 give each mix of a running countdown or none with a shutdown
        // or none, repeated every six runs.
        if (run % 2 == 0)
            startCountdown(plugin);
        if (run % 3 == 0)
            CALL(plugin, RVP_Shutdown)();
    }
    server.hangUp();
    // Polled, as threads and connections may take a moment to go.
    EXPECT_TRUE(waitUntil([&] { return threadsAndFiles() == before; }));
    EXPECT_THAT(firstMaps, Each(firstMaps.first())) << "every fresh load draws the same maps";
    EXPECT_THAT(firstMaps.first().toStdString(), MatchesRegex("4 [1-6] [0-9]{1,4} [01] 0 [125]0+ 20 100 .* first"));
}

} // namespace
} // namespace tessarine::test
