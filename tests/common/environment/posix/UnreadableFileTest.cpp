#include "tests/support/qt/QtTesting.h"

#include "common/environment/LockedSaves.h"

#include <sys/stat.h>
#include <unistd.h>

namespace tessarine {
namespace {

/// Two users whose accounts have no group in common. Files that one of them saves may be closed to the other.
TEST(LockedSaves, WhatAColleagueHasClosedToOthersIsNotReplacedUnasked) {
    constexpr uid_t kColleague = 54321;
    const test::QtTemporaryFolder folder;
    std::vector<KnownFile> files{KnownFile::of(folder.write("game.xml", "ours"))};
    folder.write("game.xml", "theirs");
    ASSERT_TRUE(chmod(qPrintable(folder.path()), 0777) == 0 && chmod(qPrintable(files[0].path), 0600) == 0);
    if (setresuid(kColleague, kColleague, 0) != 0)
        GTEST_SKIP() << "Only root can act for another user.";
    int questions = 0;
    const bool mayReplace = lockForSaving(files, [&] { return ++questions < 3; }) != nullptr;
    ASSERT_EQ(setresuid(0, 0, 0), 0);
    EXPECT_EQ(questions, 1);
    EXPECT_TRUE(mayReplace);
}

} // namespace
} // namespace tessarine
