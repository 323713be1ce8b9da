/*
 * Tests the system extension twice: with Java behind it, through the fixture, and as the desktop
 * library, which does its jobs alone. The crash tests let a child process die and compare how it
 * ended and what it printed. For them a crashing function is exported under a fixed name, and
 * sigaltstack is replaced by one that a flag can make fail.
 */
#include "extensions/system/extTvmSystem.h"
#include "tests/extensions/ExtensionTest.h"
#include "tests/support/files/TemporaryFolder.h"

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

/// Exported, so that a report can name it.
extern "C" [[gnu::noinline, gnu::no_sanitize("address", "undefined")]] void crashInTheGame(volatile int* nowhere) {
    *nowhere = 1;
}

namespace {
// Read by the sigaltstack below. It is true only while one test starts the app.
bool refusesSignalStacks = false;
}

/// Takes the place of the C library's, also for the extensions.
extern "C" [[gnu::no_sanitize("address", "undefined")]] int sigaltstack(const stack_t* stack, stack_t* old) noexcept {
    // Goes straight to the kernel, since a call by name would come back to this function.
    return refusesSignalStacks ? -1 : static_cast<int>(syscall(SYS_sigaltstack, stack, old));
}

namespace tessarine::test {

namespace {

using namespace testing;

struct System : ExtensionTest {
    System() {
        // Makes each death test run the program anew up to its statement, instead of forking a
        // process that may have other threads.
        GTEST_FLAG_SET(death_test_style, "threadsafe");
        start("extTvmSystem");
    }
    void startApp() const { call(7, "", "", "", 1, "", "", "", "", ""); }
};

TEST_F(System, ListsAFolderAndReadsTexts) {
    // The count of 7 is stale on purpose: a missing folder has to overwrite it with 0.
    extTvmSystemFileList list{7, nullptr};
    call(16, "missing", &list);
    EXPECT_EQ(list.m_size, 0);
    java.answer("['a.png', null]");
    call(16, "folder", &list);
    EXPECT_EQ(describeRecord(&list, "c#(s)"), "2 [a.png, ]");
    // The names and the array that holds them belong to the caller, so each name is freed before
    // the array.
    std::for_each_n(list.m_fileNames, list.m_size, std::default_delete<char[]>());
    delete[] list.m_fileNames;

    java.answer("'com.studio.game'");
    char buffer[32] = "";
    call(5, buffer);
    EXPECT_STREQ(buffer, "com.studio.game");
    java.answer("null");
    call(6, buffer);
    // The buffer still holds the name from before, so a null answer has to empty it.
    EXPECT_STREQ(buffer, "");
    // Two of the 2050 characters become the quotes, which leaves a text of 2048. It comes back
    // empty and not cut short.
    std::string tooLong(2050, 'x');
    tooLong.front() = tooLong.back() = '\'';
    java.answer(tooLong);
    EXPECT_STREQ(call<const char*>(20, S3E_DEVICE_NAME), "");
}

TEST_F(System, PassesAZeroOnButNoNullName) {
    call(9, "share", 0.0F, true);
    call(10, "lives", 0, false);
    call(10, nullptr, 1, false);
    call(8, "name", nullptr, false);
    EXPECT_EQ(call<s3eResult>(25, nullptr), S3E_RESULT_ERROR);
    for (const int slot : {15, 25, 26, 27})
        EXPECT_EQ(call<s3eResult>(slot, "x"), S3E_RESULT_SUCCESS);
    EXPECT_EQ(java.takeCalls(),
              "extTvmSystemSetAppStateParamF(share, 0.0, true)\nextTvmSystemSetAppStateParamI(lives, 0, false)\n"
              "extTvmSystemMakeDirectory(x)\nextTvmSystemDeleteFile(x)\nextTvmSystemDeleteDirectory(x)\n"
              "extTvmSystemLoadLibrary(x)");
    call(11, "oops", "");
    EXPECT_THAT(java.takeCalls(), StartsWith("extTvmSystemSendError(oops, <br><b>Backtrace:</b><br>module:"));
}

TEST_F(System, ACrashOfTheGamesThreadIsReportedWithItsFunction) {
    const auto crash = [this] {
        startApp();
        if (java.command("catchNullPointers") == "100") {
            // The child ends before the test could take its calls, and EXPECT_EXIT compares what
            // the child wrote to stderr, so the report has to be printed there.
            java.command("printCalls");
            crashInTheGame(nullptr);
        }
    };
    // A reported crash ends with the exit code 1 and not by the signal itself. An abort on another
    // thread, below, still kills the process with SIGABRT.
    EXPECT_EXIT(crash(), ExitedWithCode(1),
                "extTvmSystemSendError.Crash::signal, signal 11 .*function:crashInTheGame,");

    const auto abortElsewhere = [this] {
        startApp();
        std::thread(std::abort).join();
    };
    EXPECT_EXIT(abortElsewhere(), KilledBySignal(SIGABRT), "");
}

TEST_F(System, TheGameRunsOnWithoutACrashCatcher) {
    refusesSignalStacks = true;
    startApp();
    refusesSignalStacks = false;
    EXPECT_THAT(host.takeTraces(), HasSubstr("could not init crash catch"));
    EXPECT_EQ(java.takeCalls(), "");
}

TEST(DesktopSystem, DoesItsSmallJobsWithoutJava) {
    MobileHost host;
    const MobileHost::Library& system = host.load("desktop/extTvmSystem");
    EXPECT_THAT(system, FieldsAre("extTvmSystem", SizeIs(28), _, _, 0));
    ASSERT_EQ(system.init(), S3E_RESULT_SUCCESS);

    const TemporaryFolder folder;
    const std::string saves = folder / "saves";
    EXPECT_EQ(system.call<s3eResult>(15, saves.c_str()), S3E_RESULT_SUCCESS);
    EXPECT_EQ(system.call<s3eResult>(15, saves.c_str()), S3E_RESULT_ERROR);
    EXPECT_EQ(system.call<s3eResult>(25, saves.c_str()), S3E_RESULT_ERROR) << "a folder is no file";
    EXPECT_EQ(system.call<s3eResult>(25, folder.write("saves/one", "").c_str()), S3E_RESULT_SUCCESS);
    // Comes after the file's deletion, so the folder is empty by now.
    EXPECT_EQ(system.call<s3eResult>(26, saves.c_str()), S3E_RESULT_SUCCESS);

    for (const auto& [variable, language, locale] :
         {std::tuple("de_DE.UTF-8", "de", "de-DE"), {"C.UTF-8", "en", "en-US"}}) {
        // Both variables take precedence over LANG and would hide the value under test.
        unsetenv("LC_ALL");
        unsetenv("LC_MESSAGES");
        setenv("LANG", variable, 1);
        EXPECT_STREQ(system.call<const char*>(20, S3E_DEVICE_LANGUAGE), language);
        EXPECT_STREQ(system.call<const char*>(20, S3E_DEVICE_LOCALE), locale);
    }

    std::string computer;
    std::ifstream("/proc/sys/kernel/hostname") >> computer;
    EXPECT_EQ(system.call<const char*>(20, S3E_DEVICE_NAME), computer);

    const std::string path = std::getenv("PATH");
    // With only the empty folder to search, no xdg-open is found and the call must fail.
    setenv("PATH", folder.path().c_str(), 1);
    EXPECT_FALSE(system.call<bool>(24, "https://example.invalid/"));
    // The script writes its first argument to a file beside itself. The & in the address shows
    // that no shell has split it.
    std::filesystem::permissions(folder.write("xdg-open", "#!/bin/sh\necho \"$1\" > \"$0.opened\"\n"),
                                 std::filesystem::perms::owner_all);
    EXPECT_TRUE(system.call<bool>(24, "https://example.invalid/?a=b&c"));
    setenv("PATH", path.c_str(), 1);
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    // The script may still be running when the call returns, so its file is awaited, for a minute
    // at most.
    while (folder.read("xdg-open.opened").empty() && std::chrono::steady_clock::now() < deadline)
        std::this_thread::yield();
    EXPECT_EQ(folder.read("xdg-open.opened"), "https://example.invalid/?a=b&c\n");
}

} // namespace

} // namespace tessarine::test
