#include "tests/support/qt/QtTesting.h"

#include "editorhub/server/Trust.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonObject>

#include <unistd.h>

namespace tessarine::hub::trust {
namespace {

using testing::ElementsAre;

StartRequest request(const QString& folder, const QJsonArray& arguments = {}) {
    return {Program::TextComposer, QJsonObject{{"path", folder}, {"args", arguments}}, "", true};
}

TEST(Trust, OnlyANamedHostOpensTheHubToTheNetwork) {
    for (const char* host : {"localhost", "LocalHost", "127.0.0.1", ""})
        EXPECT_THAT(listenAddresses(host), ElementsAre(QHostAddress::LocalHost)) << host;
    for (const char* host : {"::1", "127.0.0.2"})
        EXPECT_THAT(listenAddresses(host), ElementsAre(QHostAddress::LocalHost, QHostAddress(host))) << host;
    for (const char* host : {"10.0.0.5", "buildbox"})
        EXPECT_THAT(listenAddresses(host), ElementsAre(QHostAddress::Any)) << host;
}

TEST(Trust, NeitherAnotherMachineNorAnOptionNorASuffixChoosesWhatRuns) {
    const StartRequest usual = request(programFolder(), {"a-b", "-1", "-0.5", ""});
    EXPECT_TRUE(permittedCall(usual));

    StartRequest remote = usual;
    remote.fromThisAccount = false;
    EXPECT_FALSE(permittedCall(remote));
    for (const char* option : {"-platform", "--plugin=x", "-", "-1x", "-inf"})
        EXPECT_FALSE(permittedCall(request(programFolder(), {"file", option}))) << option;
    for (const char* suffix : {"/../../bin/sh", "\\..\\cmd"}) {
        StartRequest leaving = usual;
        leaving.buildSuffix = suffix;
        EXPECT_FALSE(permittedCall(leaving)) << suffix;
    }
}

TEST(Trust, OutsideTheHubsFolderOnlyItsUserMayHaveWrittenAProgram) {
    const test::QtTemporaryFolder folder;
    const QString program = folder.write("own/TextComposer", "");
    EXPECT_TRUE(permittedCall(request(folder / "own")));
    EXPECT_FALSE(permittedCall(request(folder / "not yet there")));
    ASSERT_TRUE(QFile::link("/bin/sh", folder / "TextComposer"));
    EXPECT_FALSE(permittedCall(request(folder.path())));
    for (const QString& place : {program, folder / "own"}) {
        const QFile::Permissions before = QFile::permissions(place);
        ASSERT_TRUE(QFile::setPermissions(place, before | QFile::WriteOther));
        EXPECT_FALSE(permittedCall(request(folder / "own"))) << place;
        ASSERT_TRUE(QFile::setPermissions(place, before));
    }

    constexpr uid_t kStranger = 54321;
    if (chown(qPrintable(program), kStranger, kStranger) != 0)
        GTEST_SKIP() << "Only root can make another user's file.";
    EXPECT_FALSE(permittedCall(request(folder / "own")));
}

} // namespace
} // namespace tessarine::hub::trust
