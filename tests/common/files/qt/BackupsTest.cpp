/*
 * Follows a backup from its making, through the damage to the original, to its return. A policy
 * decides where the copy goes, and a Backups object remembers which copy belongs to which file, so
 * restoring needs the object that made it. Where the wanted place can't be used, the copy goes
 * beside the file instead. BackupNotices turns such results into messages for the user.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/qt/BackupNotices.h"
#include "common/files/qt/Ownership.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/qt/Fakes.h"

#include <QDir>
#include <QScopeGuard>

namespace tessarine {
namespace {

TEST(Backups, SameNamedFilesOfOneSecondEachGetTheirOwnCopyBack) {
    const test::QtTemporaryFolder folder;
    const BackupPolicy policy{BackupMode::ChosenFolder, folder / "bak", "Farm"};
    const QDateTime now = test::ManualClock().now();
    // The first two share a file name, and the third ends like them. Matching by name or by ending
    // alone would return the wrong content.
    const QStringList names{"a/12.screen", "b/12.screen", "a/112.screen"};
    Backups backups;
    for (const QString& name : names) {
        ASSERT_TRUE(backups.createBakFile(folder.write(name, name.toUtf8()), policy, now));
        folder.write(name, "spoiled");
    }

    // The time, 14:07:09 on 5 March 2020, stands between name and suffix. b/12.screen would get
    // the same name in the same second, so its copy needs another one.
    EXPECT_EQ(folder.read("bak/Farm/12_20200305140709.screen.bak"), "a/12.screen");
    for (const QString& name : names) {
        ASSERT_TRUE(backups.restoreBakFile(folder / name));
        EXPECT_EQ(folder.read(name), name.toUtf8());
    }
    // Nothing was ever backed up for this path, and the copies of its namesakes must not be
    // offered.
    EXPECT_FALSE(backups.restoreBakFile(folder / "c/12.screen"));
}

TEST(Backups, TheCopyBesideAFileHoldsItsLastContent) {
    const test::QtTemporaryFolder folder;
    Backups backups;
    // A file that doesn't exist yet has nothing to lose, so this succeeds without making a copy.
    EXPECT_TRUE(backups.createBakFile(folder / "a.xml", {}));
    EXPECT_FALSE(folder.exists("a.xml.bak"));
    for (const char* content : {"first", "second"}) {
        ASSERT_TRUE(backups.createBakFile(folder.write("a.xml", content), {}));
        EXPECT_EQ(folder.read("a.xml.bak"), content);
    }
}

TEST(Backups, AreMadeAndPutBackWhereThereIsNoRoomForThem) {
    const test::QtTemporaryFolder folder;
    const QString path = folder.write("a.xml", "first");
    Backups backups;
    for (const BackupMode mode : {BackupMode::BesideFile, BackupMode::ChosenFolder, BackupMode::ChosenFolder}) {
        // Full for one round only, so the write after the loop finds room.
        const test::FullDisk full;
        ASSERT_TRUE(backups.createBakFile(path, {mode, folder / "bak", "Farm"}));
    }
    ASSERT_TRUE(writeFile(path, "second"));
    // The later save must leave the copy alone, although it was made without room for a second set
    // of the content.
    EXPECT_EQ(folder.read("a.xml.bak"), "first");
    const test::FullDisk full;
    ASSERT_TRUE(backups.restoreBakFile(path));
    EXPECT_EQ(folder.read("a.xml"), "first");
    // No copy in bak appears here: with the disk full, those meant for the chosen folder also went
    // beside the file. The copy is still there after it was put back.
    EXPECT_THAT(folder.files(), testing::ElementsAre("a.xml", "a.xml.bak"));
}

TEST(Backups, GoBesideTheFileWhileTheirFolderCannotBeUsed) {
    const test::QtTemporaryFolder folder;
    // An ordinary file stands where the folder should be, so no folder can be made below it.
    folder.write("drive", "gone");
    EXPECT_TRUE(
        Backups().createBakFile(folder.write("a.xml", "a"), {BackupMode::ChosenFolder, folder / "drive", "Farm"}));
    EXPECT_EQ(folder.read("a.xml.bak"), "a");
}

TEST(Backups, TheTemporaryFolderKeepsTheNewestOfEachFileAndThoseOfTheLastDays) {
    const test::QtTemporaryFolder folder;
    // Declared after the folder, so the variable is restored before the folder it names is
    // removed.
    const auto restore = qScopeGuard([former = QDir::tempPath()] { qputenv("TMPDIR", former.toUtf8()); });
    qputenv("TMPDIR", folder.path().toUtf8());
    const BackupPolicy policy{BackupMode::TemporaryFolder, {}, "Farm"};
    const QDateTime start = test::ManualClock().now();
    const auto backUp = [&](const QString& name, int day) {
        // A new Backups object each time, as after a restart: what is old has to be seen from the
        // stored copies, not from memory.
        const Result<QString> copy = Backups().createBakFile(folder.write(name, "a"), policy, start.addDays(day));
        EXPECT_TRUE(copy) << copy.reason();
        return copy.valueOr({});
    };
    const QString old = backUp("a/12.scene", 0);
    // The copy of a/12 from day 0 goes, since day 1 brought a newer one. a/13 is as old but the
    // newest of its file, and b/12 is a file of its own. The three of a/7, from days 8 to 10, are
    // all recent on day 10.
    const QStringList kept{backUp("a/13.scene", 0), backUp("a/12.scene", 1), backUp("b/12.scene", 1),
                           backUp("a/7.scene", 8),  backUp("a/7.scene", 9),  backUp("a/7.scene", 10)};
    EXPECT_FALSE(QFileInfo::exists(old));
    for (const QString& copy : kept)
        EXPECT_TRUE(QFileInfo::exists(copy)) << copy;

    // Nobody's save has to wait until there is room.
    ASSERT_TRUE(removeFolder(QFileInfo(old).path()));
    // A file now takes the place of the backup folder, so the next copy has to go beside its
    // original.
    folder.write(QDir(folder.path()).relativeFilePath(QFileInfo(old).path()), "in the way");
    EXPECT_EQ(backUp("a/12.scene", 11), folder / "a/12.scene.bak");
}

TEST(ReplaceSuffix, ChangesOnlyTheLastSuffixOfTheFileName) {
    // Just the part after the last dot changes, and the new suffix may come with or without a dot.
    // A dot in a folder's name is no suffix, so "v1.2/a" gets one added.
    EXPECT_EQ(replaceSuffix("img.anim.png", "msk"), "img.anim.msk");
    EXPECT_EQ(replaceSuffix("a.png", ".msk"), "a.msk");
    EXPECT_EQ(replaceSuffix("v1.2/a", "msk"), "v1.2/a.msk");
}

TEST(BackupNotices, TellOnceOfCopiesThatAreMissingOrNotInTheChosenFolder) {
    const test::QtTemporaryFolder folder;
    const QString path = folder.write("a.xml", "first");
    const BackupPolicy chosen{BackupMode::ChosenFolder, folder / "bak", "Farm"};
    Backups backups;
    BackupNotices notices;
    const auto noticeOfSave = [&](const BackupPolicy& policy) {
        notices.note(path, policy, backups.createBakFile(path, policy));
        return notices.take();
    };
    // The first failure is told and the second is not. Then a copy reaches the chosen folder,
    // which makes the next failure news again, so the second round must run exactly like the
    // first.
    for (int time = 0; time < 2; ++time) {
        folder.write("bak", "no folder");
        EXPECT_TRUE(noticeOfSave(chosen).contains("kept beside their files"));
        EXPECT_EQ(noticeOfSave(chosen), "");
        ASSERT_TRUE(QFile::remove(folder / "bak"));
        EXPECT_EQ(noticeOfSave(chosen), "");
        // Clears the name, so that the next round can put an ordinary file there again.
        ASSERT_TRUE(removeFolder(folder / "bak"));
    }
    // A folder in the place of the copy leaves no place for it at all, which calls for a different
    // message.
    ASSERT_TRUE(QFile::remove(path + ".bak") && makeFolder(path + ".bak"));
    EXPECT_TRUE(noticeOfSave({}).contains("There is no backup"));
}

} // namespace
} // namespace tessarine
