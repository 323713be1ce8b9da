/*
 * Starts the real hub program and talks to its port through scripted peers, as the editors would.
 * Each journey asks for a project's port and requires a number other than 0 before it goes on. One
 * then quits a hub that has a display, one starts a second copy in the same installation, and one
 * tries to connect through the machine's own network addresses.
 */
#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"

#include <QNetworkInterface>
#include <QNetworkProxy>
#include <QTcpSocket>

namespace tessarine::test {
namespace {

TEST(EditorHubJourney, ServesAProjectUntilTheUserQuitsIt) {
    const Display display;
    Installation installation(&display);
    RunningProgram& hub = installation.start(Program::EditorHub);
    ScriptedPeer watcher("LC");
    ASSERT_NE(watcher.askPort(installation.hubPort(), "/games/Farm", "Farm"), 0);
    ScriptedPeer texts("TC");
    ASSERT_EQ(texts.join(installation.hubPort(), "/games/Farm")->command, Command::Register);

    const QString window = display.awaitWindow("^Editor Hub$");
    ASSERT_FALSE(window.isEmpty());
    display.click(window, {20, 10});
    display.press("q");
    // The focus has to leave the hub's window first. A Return pressed before that would reach the
    // window itself and not what opened on "q".
    ASSERT_TRUE(waitUntil([&] { return display.xdotool({"getwindowfocus"}) != window; }));
    display.press("Return");

    EXPECT_TRUE(watcher.await(Command::StopEditor));
    EXPECT_EQ(hub.awaitExit(), 0);
}

TEST(EditorHubJourney, WithoutAScreenASecondCopyEndsByItself) {
    Installation installation;
    RunningProgram& first = installation.start(Program::EditorHub);
    ASSERT_NE(ScriptedPeer("LC").askPort(installation.hubPort(), "/games/Farm"), 0);

    RunningProgram& second = installation.start(Program::EditorHub);

    EXPECT_EQ(second.awaitExit(), 0);
    EXPECT_TRUE(second.output().contains("The server is already running on this port"));
    EXPECT_TRUE(first.isRunning());
}

TEST(EditorHubJourney, CannotBeReachedAtTheMachinesNetworkAddresses) {
    QList<QHostAddress> addresses = QNetworkInterface::allAddresses();
    // Loopback addresses are dropped, so that a refused connection is the right result for each
    // address that remains.
    addresses.erase(std::remove_if(addresses.begin(), addresses.end(), std::mem_fn(&QHostAddress::isLoopback)),
                    addresses.end());
    if (addresses.isEmpty())
        GTEST_SKIP() << "This machine has no network.";
    Installation installation;
    installation.start(Program::EditorHub);
    const int projectPort = ScriptedPeer("LC").askPort(installation.hubPort(), "/games/Farm");
    ASSERT_NE(projectPort, 0);

    for (const QHostAddress& address : std::as_const(addresses)) {
        // The port of a project is asked for separately from the hub's own, so both are tried at
        // each address.
        for (const int port : {installation.hubPort(), projectPort}) {
            QTcpSocket outsider;
            // A proxy set for the whole system could accept the connection in the hub's place and
            // make the port look reachable.
            outsider.setProxy(QNetworkProxy::NoProxy);
            outsider.connectToHost(address, static_cast<quint16>(port));
            EXPECT_FALSE(outsider.waitForConnected()) << address.toString() << ':' << port;
        }
    }
}

} // namespace
} // namespace tessarine::test
