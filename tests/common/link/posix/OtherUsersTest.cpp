/*
 * Checks that a link and a hub deal only with sockets of their own user. OtherAccount changes the
 * effective user for one scope and goes back to the real one when it ends, also when a test is
 * skipped there. Only root may do this, so other users skip both tests.
 */
#include "tests/support/hub/RunningHub.h"

#include "common/link/HubConnection.h"

#include <QSignalSpy>
#include <QTcpSocket>

#include <unistd.h>

namespace tessarine {
namespace {

using test::RunningHub;
using test::waitUntil;

/// Sockets that are made while this lives belong to somebody else.
struct OtherAccount {
    const bool isPossible = seteuid(54321) == 0;
    ~OtherAccount() { static_cast<void>(seteuid(getuid()) == 0); }
};

TEST(HubConnection, HasNothingToDoWithTheHubOfAnotherUser) {
    const test::ReservedPorts ports;
    QTcpServer neighbour;
    ASSERT_TRUE(neighbour.listen(QHostAddress::LocalHost, ports.first()));
    // The event loop below lets the link connect but must not accept for the neighbour, or the
    // accepted socket would belong to the test's own user.
    neighbour.pauseAccepting();
    ServerOptions{ports.first()}.writeServerOptions();
    test::RecordingStarter starter;
    HubConnection link("TC", starter);
    const QSignalSpy stops(&link, &ProjectLink::stopRequest);
    QCoreApplication::processEvents();
    {
        const OtherAccount account;
        if (!account.isPossible)
            GTEST_SKIP() << "Only root can act for another user.";
        ASSERT_TRUE(neighbour.waitForNewConnection(test::kDeadlineMs));
    }
    neighbour.nextPendingConnection()->write(LinkMessage{"SR", "All", Command::StopEditor}.toText() + '\0');

    EXPECT_TRUE(waitUntil([&] { return !starter.calls.empty(); })) << "a hub of its own";
    EXPECT_EQ(ServerOptions::readServerOptions().port, ports.first() + 1);
    EXPECT_TRUE(stops.isEmpty());
}

TEST(EditorHub, ServesOnlyItsOwnUser) {
    const RunningHub hub;
    for (const int port : {hub.port, hub.port + 1}) {
        const auto own = hub.join("LC");
        QTcpSocket stranger;
        {
            const OtherAccount account;
            if (!account.isPossible)
                GTEST_SKIP() << "Only root can act for another user.";
            // An address needs no lookup, so the socket is made at once, while the other account
            // is still in force.
            stranger.connectToHost(QHostAddress(QHostAddress::LocalHost), static_cast<quint16>(port));
        }
        // Being connected first shows that the hub hung up, and not that nobody listened.
        EXPECT_TRUE(waitUntil([&] { return stranger.state() == QAbstractSocket::ConnectedState; }));
        EXPECT_TRUE(waitUntil([&] { return stranger.state() == QAbstractSocket::UnconnectedState; })) << port;
    }
}

} // namespace
} // namespace tessarine
