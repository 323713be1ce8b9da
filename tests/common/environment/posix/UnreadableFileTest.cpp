/*
 * Lets the process act as another user, to see how saving and folder checks treat what is closed
 * to that user. The real and effective user ids change while the saved one stays 0, which is what
 * allows the way back to root. Results are gathered as the colleague and judged after the return.
 * Without root's rights the tests are skipped.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/LockedSaves.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/VanishedFolder.h"

#include <QDir>
#include <QScopeGuard>

#include <sys/stat.h>
#include <unistd.h>

namespace tessarine {
namespace {

constexpr uid_t kColleague = 54321;

/// Two users whose accounts have no group in common. Files that one of them saves may be closed to the other.
TEST(LockedSaves, WhatAColleagueHasClosedToOthersIsNotReplacedUnasked) {
    const test::QtTemporaryFolder folder;
    folder.write("game.xml", "ours");
    // The folders above are closed to the colleague.
    const auto goBack = qScopeGuard([former = QDir::currentPath()] { QDir::setCurrent(former); });
    ASSERT_TRUE(QDir::setCurrent(folder.path()));
    std::vector<KnownFile> files{KnownFile::of("game.xml")};
    folder.write("game.xml", "theirs");
    // The open folder lets the colleague make a lock and replace the file, while mode 0600 hides
    // the file's content.
    ASSERT_TRUE(chmod(".", 0777) == 0 && chmod("game.xml", 0600) == 0);
    if (setresuid(kColleague, kColleague, 0) != 0)
        GTEST_SKIP() << "Only root can act for another user.";
    int questions = 0;
    // Consents twice and refuses the third time. A file that can't be read and so looked changed
    // in every round would end in a refusal; one question shows that the first consent counted.
    const bool mayReplace = lockForSaving(files, [&] { return ++questions < 3; }) != nullptr;
    ASSERT_EQ(setresuid(0, 0, 0), 0);
    EXPECT_EQ(questions, 1);
    EXPECT_TRUE(mayReplace);
}

TEST(LockedSaves, AFolderThatIsClosedToTheUserHoldsNoNewVersion) {
    if (getuid() != 0)
        GTEST_SKIP() << "Only root can act for another user.";
    const test::QtTemporaryFolder folder;
    std::vector<KnownFile> files{KnownFile::of(folder.write("game.xml", "ours"))};
    // Mode 0 doesn't stop root, so the user must change as well.
    ASSERT_TRUE(chmod(qPrintable(folder.path()), 0) == 0 && setresuid(kColleague, kColleague, 0) == 0);
    int questions = 0;
    // The first three answers would be refusals, so a lock together with no questions shows that
    // nobody was asked.
    const bool mayTry = lockForSaving(files, [&] { return ++questions > 3; }) != nullptr;
    const Status found = checkNotVanished(folder.path());
    ASSERT_EQ(setresuid(0, 0, 0), 0);
    EXPECT_TRUE(mayTry && questions == 0);
    EXPECT_EQ(reasonOf(found), "Cannot read " + folder.path() + ": Permission denied");
}

} // namespace
} // namespace tessarine
