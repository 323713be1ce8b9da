/*
 * Tests the language code, the opening of pages, the single running copy and the crash handler
 * against the real system: environment variables, files in temporary folders, threads and child
 * processes. What happens outside the test's own flow is seen through files, such as the list of
 * opened pages and the crash dump.
 */
#include "tests/support/files/StandInDesktop.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/RecordingEngineLog.h"
#include "viewer/platform/system/CrashHandler.h"
#include "viewer/platform/system/Desktop.h"
#include "viewer/platform/system/SingleInstance.h"

#include <gmock/gmock.h>

#include <csignal>
#include <memory>
#include <thread>

namespace tessarine::viewer {
namespace {

using namespace std::chrono_literals;

TEST(Desktop, NamesTheLanguageAsTheTextsDo) {
    // Some codes differ from the locale's own: zh becomes cn and cs becomes cz. A language without
    // a code here, such as pl, falls back to en.
    for (const auto& [locale, code] : {std::pair{"de_AT.UTF-8", "de"},
                                       {"zh_CN", "cn"},
                                       {"cs_CZ.UTF-8", "cz"},
                                       {"ar", "ar"},
                                       {"pl_PL", "en"},
                                       {"C.UTF-8", "en"}}) {
        // LC_ALL outranks LANG and the other LC_ variables, so the machine's own settings don't
        // matter.
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(getDeviceLanguage(), code);
    }
}

TEST(Desktop, AGameOpensItsOwnPagesAndNothingElseOfThisMachine) {
    const test::TemporaryFolder folder;
    const test::RecordingEngineLog log;
    test::writeStandInDesktop(folder);
    const std::string path = std::getenv("PATH");
    // The folder goes in front of the old path, so programs in it are found before the machine's
    // own.
    setenv("PATH", (folder.path().string() + ':' + path).c_str(), 1);
    folder.write("page.html", "<html>");
    folder.write("game/info.desktop", "[Desktop Entry]");
    const std::filesystem::path page = folder.write("game/help/page.html", "<html>");
    std::filesystem::create_directory(folder / "game/x");

    // In turn: a launcher file inside the game reached by a detour, a page outside the game, an
    // absolute path and a folder. The folder x exists, so the detour does resolve on disk.
    for (const char* url : {"x/../info.desktop", "../page.html", "/etc/passwd", "help"}) {
        openUrl(url, {folder / "game"});
        EXPECT_THAT(log.errors, testing::HasSubstr(url));
    }
    openUrl("help/page.html", {folder / "game"});
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    // The page is opened by another process, so the test waits for the line break that ends its
    // entry.
    while (!folder.read("opened").ends_with('\n') && std::chrono::steady_clock::now() < deadline)
        std::this_thread::yield();
    // The exact comparison also shows that the four refused addresses left no entry.
    EXPECT_EQ(folder.read("opened"), page.string() + '\n');
    setenv("PATH", path.c_str(), 1);
}

TEST(SingleInstance, ASecondCopyKnocksAtTheFirstUnlessThatPlaysAnotherGame) {
    const test::TemporaryFolder folder;
    {
        const SingleInstance first(folder.path(), "/a longer name");
        // The long name comes first and the short one later, so the last check would notice a rest
        // of the old name behind "/game".
        EXPECT_EQ(SingleInstance(folder.path(), "/game", 0ms).otherGame(), "/a longer name");
        // A copy that plays another game doesn't knock. One with the same game does, as the next
        // two lines show.
        EXPECT_FALSE(first.takeKnock());
        EXPECT_FALSE(SingleInstance(folder.path(), "/a longer name", 0ms).isFirst());
        EXPECT_TRUE(first.takeKnock());
    }
    const SingleInstance next(folder.path(), "/game", 0ms);
    EXPECT_TRUE(next.isFirst());
    EXPECT_EQ(SingleInstance(folder.path(), "/other", 0ms).otherGame(), "/game");
}

TEST(SingleInstance, ACopyPlaysThatWasStartedWhileTheLastOneEnded) {
    const test::TemporaryFolder folder;
    auto ending = std::make_unique<SingleInstance>(folder.path(), "game");
    // Declared after the instance, so the thread is joined before the pointer is destroyed. It
    // gives the place up only after the knock, which makes the copy below wait.
    const std::jthread end([&] {
        while (!ending->takeKnock())
            std::this_thread::yield();
        ending.reset();
    });
    EXPECT_TRUE(SingleInstance(folder.path(), "game", 1min).isFirst());
}

TEST(CrashHandler, WritesTheCallsAndEndsWithTheSignal) {
    const test::TemporaryFolder folder;
    // This runs in the child process of EXPECT_EXIT, so the changed folder and the handler don't
    // touch the test itself.
    const auto crash = [&] {
        current_path(folder.path());
        installCrashHandler({[] { return CrashDump::Full; }, [] {}});
        std::raise(SIGILL);
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGILL), "crashed");
    EXPECT_THAT(folder.read("viewer_crash.mdmp"), testing::ContainsRegex("Calls:\n.*test_viewer_platform.*Memory map"));
}

TEST(CrashHandler, EndsTheProgramThoughItsQuestionHangs) {
    const auto hang = []() -> CrashDump {
        // pause returns after a handled signal, hence the loop.
        for (;;)
            pause();
    };
    const auto crash = [&] {
        installCrashHandler({hang, [] {}, 1});
        std::raise(SIGILL);
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGILL), "crashed");
}

} // namespace
} // namespace tessarine::viewer
