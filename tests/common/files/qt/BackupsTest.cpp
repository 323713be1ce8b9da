#include "tests/support/qt/QtTesting.h"

#include "common/files/qt/Backups.h"
#include "common/files/qt/Ownership.h"
#include "tests/support/qt/Fakes.h"

#include <QDir>
#include <QScopeGuard>

namespace tessarine {
namespace {

TEST(Backups, SameNamedFilesOfOneSecondEachGetTheirOwnCopyBack) {
    const test::QtTemporaryFolder folder;
    const BackupPolicy policy{BackupMode::ChosenFolder, folder / "bak", "Farm"};
    const QDateTime now = test::ManualClock().now();
    const QStringList names{"a/12.screen", "b/12.screen", "a/112.screen"};
    Backups backups;
    for (const QString& name : names) {
        ASSERT_TRUE(backups.createBakFile(folder.write(name, name.toUtf8()), policy, now));
        folder.write(name, "spoiled");
    }

    EXPECT_EQ(folder.read("bak/Farm/12_20200305140709.screen.bak"), "a/12.screen");
    for (const QString& name : names) {
        ASSERT_TRUE(backups.restoreBakFile(folder / name));
        EXPECT_EQ(folder.read(name), name.toUtf8());
    }
    EXPECT_FALSE(backups.restoreBakFile(folder / "c/12.screen"));
}

TEST(Backups, TheCopyBesideAFileHoldsItsLastContent) {
    const test::QtTemporaryFolder folder;
    Backups backups;
    EXPECT_TRUE(backups.createBakFile(folder / "a.xml", {}));
    EXPECT_FALSE(folder.exists("a.xml.bak"));
    for (const char* content : {"first", "second"}) {
        ASSERT_TRUE(backups.createBakFile(folder.write("a.xml", content), {}));
        EXPECT_EQ(folder.read("a.xml.bak"), content);
    }
}

TEST(Backups, TheTemporaryFolderIsThisAccountsOwnWhateverOthersHavePutThere) {
    const test::QtTemporaryFolder folder;
    const auto restore = qScopeGuard([former = QDir::tempPath()] { qputenv("TMPDIR", former.toUtf8()); });
    qputenv("TMPDIR", folder.path().toUtf8());
    folder.write("Farm", "another account's");
    folder.write("spy/empty", "");
    ASSERT_TRUE(QFile::link(folder / "spy", folder / "tessarine-backups-" + accountTag()));

    const Result<QString> copy =
        Backups().createBakFile(folder.write("a.xml", "a"), {BackupMode::TemporaryFolder, {}, "Farm"});

    ASSERT_TRUE(copy) << copy.reason();
    EXPECT_FALSE(folder.exists("spy/Farm"));
    const QFileInfo parent(QFileInfo(QFileInfo(*copy).path()).path());
    EXPECT_NE(parent.filePath(), folder.path());
    EXPECT_FALSE(parent.permissions() & (QFile::ReadOther | QFile::ExeOther | QFile::ExeGroup));
}

TEST(ReplaceSuffix, ChangesOnlyTheLastSuffixOfTheFileName) {
    EXPECT_EQ(replaceSuffix("img.anim.png", "msk"), "img.anim.msk");
    EXPECT_EQ(replaceSuffix("a.png", ".msk"), "a.msk");
    EXPECT_EQ(replaceSuffix("v1.2/a", "msk"), "v1.2/a.msk");
}

} // namespace
} // namespace tessarine
