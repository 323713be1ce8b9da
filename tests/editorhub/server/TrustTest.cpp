/*
 * Checks the two decisions that limit who can make the hub act: the addresses it listens on for a
 * configured host, and whether a start request may become a process call. Both are plain
 * functions, tested without a server.
 */
#include "tests/support/qt/QtTesting.h"

#include "editorhub/server/Trust.h"

#include <QJsonArray>
#include <QJsonObject>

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
    // A leading dash is accepted if the whole argument is a number, such as "-1" or "-0.5", or if
    // it isn't leading, as in "a-b". By contrast "-1x" and "-inf" count as options and are
    // refused.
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

} // namespace
} // namespace tessarine::hub::trust
