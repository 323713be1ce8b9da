/*
 * Exercises the hub's main port, where editors ask for the port of their project and where hubs
 * find out about each other. Real sockets play the other side: occupied ports, a rival hub, an
 * echo server and a sender of garbage. Results arrive through the event loop, so the tests wait
 * for a signal, a reply or a closed connection before they check the state.
 */
#include "tests/support/hub/RunningHub.h"

#include <QJsonObject>
#include <QSignalSpy>
#include <QTcpSocket>

namespace tessarine::hub {
namespace {

using test::RunningHub;
using test::ScriptedPeer;
using test::waitUntil;

TEST(MainPort, GivesEachProjectTheNextPortThatListens) {
    const RunningHub hub;
    QTcpServer squatter;
    ASSERT_TRUE(squatter.listen(QHostAddress::Any, hub.port + 2));
    ScriptedPeer editor("LC");

    EXPECT_EQ(editor.askPort(hub.port, "/P/one"), hub.port + 1);
    EXPECT_EQ(editor.askPort(hub.port, "/p/ONE"), hub.port + 1);
    // With +1 given to the first project and +2 held by the squatter, the search goes on to +3.
    EXPECT_EQ(editor.askPort(hub.port, "/P/two"), hub.port + 3);

    // A request with a token gets a port of its own: /P/one already has +1, yet the answer is +4,
    // the next free one, with the token returned as the path.
    editor.send("SR", Command::GetPort, QJsonObject{{"token", "t"}, {"path", "/P/one"}});
    EXPECT_EQ(editor.await(Command::GetPort)->params, (QJsonObject{{"port", hub.port + 4}, {"path", "t"}}));
}

TEST(MainPort, ASecondHubYieldsAndTheFirstCannotBeTalkedIntoIt) {
    RunningHub hub;
    const QSignalSpy firstStops(&hub.service, &EditorHub::stopServer);
    EditorHub second(hub.starter);
    const QSignalSpy secondStops(&second, &EditorHub::stopServer);
    second.start(hub.port);
    ASSERT_TRUE(waitUntil([&] { return secondStops.count() == 1; }));
    EXPECT_FALSE(second.isServing());

    ScriptedPeer liar("SR");
    ASSERT_TRUE(liar.connectTo(hub.port));
    liar.send("SR", Command::ServerUp);
    // Sent after the false claim on the same connection, so its answer shows that the hub has
    // already dealt with the claim when the signal is checked.
    liar.send("SR", Command::IsConnectedServer);
    EXPECT_TRUE(liar.await(Command::IsConnectedServer));
    EXPECT_TRUE(firstStops.isEmpty());
}

TEST(MainPort, AnEchoingProgramOnThePortIsNotTakenForAHub) {
    QTcpServer echo;
    ASSERT_TRUE(echo.listen(QHostAddress::LocalHost));
    QObject::connect(&echo, &QTcpServer::newConnection, [&] {
        QTcpSocket* socket = echo.nextPendingConnection();
        QObject::connect(socket, &QTcpSocket::readyRead, [socket] { socket->write(socket->readAll()); });
    });
    test::RecordingStarter starter;
    EditorHub hub(starter);
    const QSignalSpy complaints(&hub, &EditorHub::changePortMessage);

    hub.start(echo.serverPort());

    ASSERT_TRUE(waitUntil([&] { return complaints.count() == 1; }));
    EXPECT_FALSE(hub.isServing());
}

TEST(MainPort, APortThatNobodyCanHaveIsLeft) {
    const test::ReservedPorts ports;
    QTcpSocket holder;
    // Bound but not listening: the hub can't take the port, and a connection to it finds nobody
    // who could be another hub.
    ASSERT_TRUE(holder.bind(QHostAddress::LocalHost, ports.first(), QAbstractSocket::DontShareAddress));
    ServerOptions{ports.first()}.writeServerOptions();
    test::RecordingStarter starter;
    EditorHub hub(starter);
    const QSignalSpy starts(&hub, &EditorHub::started);

    hub.start(ports.first());

    ASSERT_TRUE(waitUntil([&] { return starts.count() == 1; }));
    const int port = ServerOptions::readServerOptions().port;
    EXPECT_NE(port, ports.first());
    EXPECT_EQ(ScriptedPeer("LC").askPort(port, "/P/one"), port + 1);
}

TEST(MainPort, GarbageAndFloodsCostOnlyTheirOwnConnection) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    for (const int port : {hub.port, hub.port + 1}) {
        QTcpSocket rogue;
        rogue.connectToHost("127.0.0.1", port);
        // The literal keeps its embedded zero bytes, which separate the frames; a plain char
        // pointer would end at the first one. The last frame stays open and then grows beyond the
        // limit.
        rogue.write(QByteArrayLiteral("\xff\0\0{]\0{\"to\":1,\"from\":[],\"command\":3}\0{\"half"));
        rogue.write(QByteArray(MessageFramer::kLargestFrame + 1, 'x'));
        EXPECT_TRUE(waitUntil([&] { return rogue.state() == QAbstractSocket::UnconnectedState; }));
    }

    hub.join("TC")->send("LC", Command::UpdateTextResources);
    EXPECT_TRUE(level->await(Command::UpdateTextResources));
}

} // namespace
} // namespace tessarine::hub
