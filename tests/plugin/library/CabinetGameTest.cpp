/*
 * Plays against the built library through its exported functions, with a real socket and real
 * seconds. The first case follows one round in both directions, messages to events and calls to
 * messages. The others end while a countdown is running, once by unloading the library and once by
 * leaving the process.
 */
#include "tests/plugin/library/LoadedPlugin.h"

namespace tessarine::test {
namespace {

using namespace testing;

TEST(CabinetGame, PlaysARoundWithTheServer) {
    CabinetServer server(kCabinetPort);
    const LoadedPlugin plugin;
    CALL(plugin, RVP_Initialize)(false, nullptr);
    ASSERT_TRUE(server.accept());

    // Sent byte by byte, so that lines reach the plugin in pieces.
    for (const char byte : QByteArray("FirstPlay False\nLoadMap 3 250 1 forest 500 a b c d e f\r\n"))
        server.say(QByteArray(1, byte));
    server.say("GameStart\nTimeRemaining 42\nGameStop\nCashout\n");
    for (const char* event : {"4 3 250 1 forest 500 a b c d e f later", "5 0", "1 42", "6 0", "0 0"})
        EXPECT_EQ(awaitEvent(plugin), event);

    for (const int state : {0, 1, 2, 3, 4, 7})
        CALL(plugin, RVP_SetState)(state);
    // The unknown state 7 is kept and returned, yet the server hears of 0 to 4 only: six calls
    // give five GameState lines.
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

TEST(CabinetGame, UnloadsInTheMiddleOfACountdown) {
    const LoadedPlugin plugin;
    startCountdown(plugin);
    EXPECT_EQ(awaitEvent(plugin), "1 60");
}

TEST(CabinetGame, CountsRealSecondsAndExitsCleanlyWithoutAShutdown) {
    const auto playAndExit = [] {
        const LoadedPlugin plugin;
        startCountdown(plugin);
        const bool counted = awaitEvent(plugin) == "1 60" && awaitEvent(plugin) == "1 59";
        // std::exit destroys no local objects, so the library is still loaded and counting when
        // the process ends. EXPECT_EXIT runs this in a child process.
        std::exit(counted ? 0 : 1);
    };
    EXPECT_EXIT(playAndExit(), ExitedWithCode(0), "");
}

} // namespace
} // namespace tessarine::test
