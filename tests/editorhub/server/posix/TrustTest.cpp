/*
 * Checks on real files when a program outside the hub's folder may be started: it must exist,
 * belong to the hub's user and be writable by no others, and the same goes for its folder.
 */
#include "tests/support/qt/QtTesting.h"

#include "editorhub/server/Trust.h"

#include <QFile>
#include <QJsonObject>

#include <unistd.h>

namespace tessarine::hub::trust {
namespace {

StartRequest textComposerIn(const QString& folder) {
    return {Program::TextComposer, QJsonObject{{"path", folder}}, "", true};
}

TEST(Trust, OutsideTheHubsFolderOnlyItsUserMayHaveWrittenAProgram) {
    const test::QtTemporaryFolder folder;
    const QString program = folder.write("own/TextComposer", "");
    EXPECT_TRUE(permittedCall(textComposerIn(folder / "own")));
    EXPECT_FALSE(permittedCall(textComposerIn(folder / "not yet there")));
    ASSERT_TRUE(QFile::link("/bin/sh", folder / "TextComposer"));
    EXPECT_FALSE(permittedCall(textComposerIn(folder.path())));
    for (const QString& place : {program, folder / "own"}) {
        const QFile::Permissions before = QFile::permissions(place);
        ASSERT_TRUE(QFile::setPermissions(place, before | QFile::WriteOther));
        EXPECT_FALSE(permittedCall(textComposerIn(folder / "own"))) << place;
        // Restored so that the next round, and the ownership check at the end, fail for their own
        // reason alone.
        ASSERT_TRUE(QFile::setPermissions(place, before));
    }

    constexpr uid_t kStranger = 54321;
    if (chown(qPrintable(program), kStranger, kStranger) != 0)
        GTEST_SKIP() << "Only root can make another user's file.";
    // Permissions are as they were in the accepted call at the top, so the new owner alone must
    // cause the refusal.
    EXPECT_FALSE(permittedCall(textComposerIn(folder / "own")));
}

} // namespace
} // namespace tessarine::hub::trust
