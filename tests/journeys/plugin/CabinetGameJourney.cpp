/*
 * Loads the built plugin at run time and drives it through its exported functions, with a
 * CabinetServer on the other end of the connection. Lines the server says come back as events, and
 * calls into the plugin come out as lines the server hears. The tests cover a full round, a
 * hundred loads and unloads, and a process exit in the middle of a countdown.
 */
#include "tests/support/cabinet/CabinetServer.h"

#include "tests/support/files/TestFolders.h"

#include <QDir>
#include <QLibrary>

namespace tessarine::test {
namespace {

using namespace testing;

constexpr quint16 kCabinetPort = 20027;

/// The built library, loaded as a game loads it.
class LoadedPlugin {
public:
    LoadedPlugin() : m_library(fromPath(binFolder() / "RVPPlugin")) { EXPECT_TRUE(m_library.load()); }
    // QLibrary's own destructor leaves the library loaded, so without this call a later
    // LoadedPlugin would meet the state of the one before.
    ~LoadedPlugin() { m_library.unload(); }

    template <typename Function>
    Function* find(const char* name) const {
        return reinterpret_cast<Function*>(m_library.resolve(name));
    }

private:
    mutable QLibrary m_library;
};

// The declaration supplies only the type. The address comes from the loaded library, so the test
// need not link against the function.
#define CALL(plugin, name) (plugin).find<decltype(name)>(#name)

QString awaitEvent(const LoadedPlugin& plugin) {
    if (!waitUntil([&] { return CALL(plugin, RVP_IsThereEvent)() == 1; }))
        return "nothing";
    return describe(*CALL(plugin, RVP_GetNextEvent)());
}

void startCountdown(const LoadedPlugin& plugin) {
    CALL(plugin, RVP_Initialize)(true, nullptr);
    CALL(plugin, RVP_SetState)(RVP_STATE_PLAYING);
    CALL(plugin, RVP_SetState)(RVP_STATE_PLAYING);
}

std::pair<uint, uint> threadsAndFiles() {
    // Sockets appear in the fd folder only with QDir::System. The counts may include entries such
    // as "." and "..", so they are good only for comparing with each other.
    return {QDir("/proc/self/task").count(), QDir("/proc/self/fd", {}, {}, QDir::AllEntries | QDir::System).count()};
}

TEST(CabinetGame, PlaysARoundWithTheServer) {
    CabinetServer server(kCabinetPort);
    const LoadedPlugin plugin;
    CALL(plugin, RVP_Initialize)(false, nullptr);
    ASSERT_TRUE(server.accept());

    // One byte at a time, so the plugin has to put lines together from pieces. The next call sends
    // several lines at once.
    for (const char byte : QByteArray("FirstPlay False\nLoadMap 3 250 1 forest 500 a b c d e f\r\n"))
        server.say(QByteArray(1, byte));
    server.say("GameStart\nTimeRemaining 42\nGameStop\nCashout\n");
    for (const char* event : {"4 3 250 1 forest 500 a b c d e f later", "5 0", "1 42", "6 0", "0 0"})
        EXPECT_EQ(awaitEvent(plugin), event);

    for (const int state : {0, 1, 2, 3, 4, 7})
        CALL(plugin, RVP_SetState)(state);
    EXPECT_EQ(CALL(plugin, RVP_GetState)(), 7);
    CALL(plugin, RVP_ChangeCharacter)(2);
    CALL(plugin, RVP_UpdateScore)(-5);
    CALL(plugin, RVP_UpdateLeaderboardScore)(900);
    CALL(plugin, RVP_AddTimeToTimer)(10);
    CALL(plugin, RVP_StopTimer)(3);
    CALL(plugin, RVP_ReceivedBonus)();
    CALL(plugin, RVP_CompletedDiagnostic)(255);
    CALL(plugin, RVP_EndGame)();
    EXPECT_EQ(CALL(plugin, RVP_Shutdown)(), 0);
    EXPECT_EQ(server.hearAll(), "GameState Waiting\nGameState CharacterSelect\nGameState ReadyToPlay\nGameState Info\n"
                                "GameState Playing\nSelectedCharacter 2\nScore -5\nLeaderboardScore 900\nAddTime 10\n"
                                "StopTime 3\nReceivedBonus\nDiagnosticCompleted 255\nEndGame\n");
}

TEST(CabinetGame, LeavesNothingBehindWhenItIsUnloadedAgainAndAgain) {
    CabinetServer server(kCabinetPort);
    // Taken while the server already listens, so that its own socket is in both counts.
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
        // The countdown was still running when the plugin turned to the server, yet none of its
        // events may come before this one.
        ASSERT_EQ(awaitEvent(plugin), "5 0");
        // Run 0 ends with a new countdown and a shutdown, run 1 with neither, run 2 with the
        // countdown only and run 3 with the shutdown only.
        if (run % 2 == 0)
            startCountdown(plugin);
        if (run % 3 == 0)
            CALL(plugin, RVP_Shutdown)();
    }
    server.hangUp();
    EXPECT_TRUE(waitUntil([&] { return threadsAndFiles() == before; }));
    EXPECT_THAT(firstMaps, Each(firstMaps.first())) << "every fresh load draws the same maps";
    EXPECT_THAT(firstMaps.first().toStdString(), MatchesRegex("4 [1-6] [0-9]{1,4} [01] 0 [125]0+ 20 100 .* first"));
}

TEST(CabinetGame, CountsRealSecondsAndExitsCleanlyWithoutAShutdown) {
    const auto playAndExit = [] {
        const LoadedPlugin plugin;
        startCountdown(plugin);
        const bool counted = awaitEvent(plugin) == "1 60" && awaitEvent(plugin) == "1 59";
        // std::exit skips the destructors of locals, so the library is neither shut down nor
        // unloaded when the process ends. EXPECT_EXIT runs this in a child process.
        std::exit(counted ? 0 : 1);
    };
    EXPECT_EXIT(playAndExit(), ExitedWithCode(0), "");
}

} // namespace
} // namespace tessarine::test
