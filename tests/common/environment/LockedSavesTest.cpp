/*
 * Plays a second person who saves between our reading of a file and our own save. KnownFile
 * objects are made before that foreign write, so they still stand for the older content. One test
 * follows the question asked before a lock is handed out. The other follows the check made during
 * a write whose lock was taken away.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/LockedSaves.h"
#include "common/files/LockHolder.h"

#include <QDir>

namespace tessarine {
namespace {

TEST(LockedSaves, LetOthersSaveWhileTheUserIsAskedAndThenAskAgain) {
    const test::QtTemporaryFolder folder;
    std::vector<KnownFile> files{KnownFile::of(folder.write("a", "ours"))};
    // The folder holds one visible file, so a second entry, hidden ones included, is the lock or
    // its marker.
    const auto isLocked = [&] { return QDir(folder.path()).entryList(QDir::Files | QDir::Hidden).size() > 1; };
    folder.write("a", "Ann's");
    int questions = 0;
    auto lock = lockForSaving(files, [&] {
        EXPECT_FALSE(isLocked());
        // Bob saves while the first question is open, so that answer covers Ann's version only and
        // a second question follows.
        if (++questions == 1)
            folder.write("a", "Bob's");
        return true;
    });
    EXPECT_TRUE(lock && isLocked());
    EXPECT_EQ(questions, 2);

    lock.reset();
    folder.write("a", "Ann's");
    EXPECT_FALSE(lockForSaving(files, [] { return false; }));
    // A refusal must not mark the foreign version as known, or the next save would replace it
    // unasked.
    EXPECT_TRUE(files.front().isOutdated());
}

TEST(LockedSaves, ASaveThatTookSoLongThatAnotherCameInBetweenStops) {
    const test::QtTemporaryFolder folder;
    const std::vector<KnownFile> files{KnownFile::of(folder.write("a", "ours"))};
    const std::filesystem::path lockFile = toPath(folder / ".saving-lock-a");
    SaveLock lock(toPath(folder / "a"));
    const auto breakLock = [&] { return removeLockOf(lockHolder(lockFile).value_or(LockHolder()), lockFile); };
    const auto save = [&] {
        return writeFile(folder / "a", "ours again", Durability::Precious,
                         [&] { return checkNotOvertaken(lock, files); });
    };
    ASSERT_TRUE(breakLock());
    // A broken lock does no harm while the files are unchanged: the check succeeds and the lock is
    // whole again.
    EXPECT_TRUE(checkNotOvertaken(lock, files)) << "nobody has saved";
    EXPECT_FALSE(lock.isBroken());

    ASSERT_TRUE(breakLock());
    folder.write("a", "Ann's");
    EXPECT_FALSE(save());
    EXPECT_EQ(folder.read("a"), "Ann's");
}

} // namespace
} // namespace tessarine
