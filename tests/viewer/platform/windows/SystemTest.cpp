/*
 * Tests the single running copy and the crash dump on Windows. The first test compares game
 * folders whose names differ in case, the second lets a child process crash and reads the dump it
 * leaves.
 */
#include "common/files/Files.h"
#include "tests/support/files/TemporaryFolder.h"
#include "viewer/platform/system/CrashHandler.h"
#include "viewer/platform/system/SingleInstance.h"

#include <gmock/gmock.h>

#include <windows.h>

namespace tessarine::viewer {
namespace {

using namespace std::chrono_literals;

TEST(SingleInstance, ASecondCopyKnowsTheFirstOnesGameByItsNameInAnyCase) {
    const test::TemporaryFolder folder;
    folder.write("Игра/app.icf", "");
    const SingleInstance first(folder.path(), folder / "Игра");
    EXPECT_TRUE(first.isFirst());
    const SingleInstance second(folder.path(), folder / "ИГРА", 0ms);
    // A copy with the same game is neither first nor told of another game.
    EXPECT_FALSE(second.isFirst() || second.otherGame());
    EXPECT_THAT(SingleInstance(folder.path(), "other", 0ms).otherGame().value_or(""), testing::EndsWith("/Игра"));
}

TEST(CrashHandler, WritesADumpAndEndsWithTheReason) {
    // The crashing process runs this test from its start.
    const std::filesystem::path place = std::filesystem::temp_directory_path() / "crash";
    ASSERT_TRUE(makeFolder(place));
    const auto crash = [&] {
        current_path(place);
        installCrashHandler({[] { return CrashDump::Mini; }, [] {}});
        RaiseException(static_cast<DWORD>(STATUS_ILLEGAL_INSTRUCTION), EXCEPTION_NONCONTINUABLE, 0, nullptr);
    };
    EXPECT_EXIT(crash(), testing::ExitedWithCode(static_cast<int>(STATUS_ILLEGAL_INSTRUCTION)), "");
    EXPECT_THAT(readFile(place / "viewer_crash.mdmp").valueOr({}), testing::StartsWith("MDMP"));
}

} // namespace
} // namespace tessarine::viewer
