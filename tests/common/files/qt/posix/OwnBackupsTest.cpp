/*
 * Puts a file and a link where a backup would go in the temporary folder, and expects the copy in
 * a folder that avoids both and that other accounts can neither list nor enter.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/qt/Backups.h"
#include "common/files/qt/Ownership.h"

#include <QDir>
#include <QScopeGuard>

namespace tessarine {
namespace {

TEST(Backups, TheTemporaryFolderIsThisAccountsOwnWhateverOthersHavePutThere) {
    const test::QtTemporaryFolder folder;
    // tempPath() reads TMPDIR, so the former value must be taken before the next line replaces it.
    const auto restore = qScopeGuard([former = QDir::tempPath()] { qputenv("TMPDIR", former.toUtf8()); });
    qputenv("TMPDIR", folder.path().toUtf8());
    folder.write("Farm", "another account's");
    folder.write("spy/empty", "");
    ASSERT_TRUE(QFile::link(folder / "spy", folder / "tessarine-backups-" + accountTag()));

    const Result<QString> copy =
        Backups().createBakFile(folder.write("a.xml", "a"), {BackupMode::TemporaryFolder, {}, "Farm"});

    ASSERT_TRUE(copy) << copy.reason();
    EXPECT_FALSE(folder.exists("spy/Farm"));
    // Two steps up from the copy: past the folder it lies in, to the one that holds that.
    const QFileInfo parent(QFileInfo(QFileInfo(*copy).path()).path());
    EXPECT_NE(parent.filePath(), folder.path());
    EXPECT_FALSE(parent.permissions() & (QFile::ReadOther | QFile::ExeOther | QFile::ExeGroup));
}

} // namespace
} // namespace tessarine
