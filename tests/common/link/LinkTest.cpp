/*
 * Tests the way between the programs and their hub, from cutting a byte stream into messages up to
 * a HubConnection that finds, loses and rejoins its hub. Where a test stores a port with
 * ServerOptions, the link reads it from there and meets a mute QTcpServer, a real hub or nothing
 * behind it. A RecordingStarter notes each requested start without running a program, so a hub
 * that has to come up is made by the test itself. The link works from the event loop, so results
 * are awaited with waitUntil.
 */
#include "tests/support/hub/RunningHub.h"

#include "common/link/HubConnection.h"
#include "tests/support/files/FullDisk.h"

#include <QJsonObject>
#include <QSignalSpy>
#include <QTcpSocket>

namespace tessarine {
namespace {

using test::RunningHub;
using test::waitUntil;
using testing::ElementsAre;

TEST(MessageFramer, GivesEveryMessageHoweverTheBytesArrive) {
    // The empty frame and the one that begins with a blank are dropped, "{2}p" is cut after its
    // closing brace, and "{half" never comes out because no zero byte ends it.
    const QByteArray stream = QByteArrayLiteral("{1}\0\0 {junk}\0{2}p\0{3}\0{half");
    for (int piece = 1; piece <= stream.size(); ++piece) {
        MessageFramer framer;
        QByteArrayList frames;
        for (int at = 0; at < stream.size(); at += piece) {
            framer.append(stream.mid(at, piece));
            // One append can complete several messages, so the framer is emptied before it gets
            // more bytes.
            while (const auto frame = framer.next())
                frames << *frame;
        }
        EXPECT_THAT(frames, ElementsAre("{1}", "{2}", "{3}")) << piece;
    }
}

TEST(LinkMessage, NeedsItsThreeKeys) {
    EXPECT_EQ(LinkMessage::fromText(R"({"from":"LC","to":"TC","command":17,"params":"4,9","answer":1})"),
              (LinkMessage{"LC", "TC", Command::DeleteText, "4,9", true}));
    // In turn: no sender, no command, broken JSON, and valid JSON that is an array instead of an
    // object.
    for (const char* text : {R"({"to":"TC","command":17})", R"({"from":"LC","to":"TC"})", "{", "[]"})
        EXPECT_FALSE(LinkMessage::fromText(text)) << text;
}

TEST(EditorClient, HalfAMessageDoesNotSpoilTheNextConnection) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    EditorClient client;
    int received = 0;
    QObject::connect(&client, &EditorClient::messageReceived, [&] { ++received; });

    for (int round = 1; round <= 2; ++round) {
        client.connectToHost("127.0.0.1", server.serverPort());
        ASSERT_TRUE(waitUntil([&] { return server.hasPendingConnections(); }));
        // The zero byte ends a whole message, and what follows it stays unfinished. If the client
        // kept that half for round two, the next message would be glued to it and could not be
        // parsed, and the count would stay at 1.
        server.nextPendingConnection()->write(LinkMessage{"SR", "LC", Command::Pong}.toText() + '\0' + "{\"ha");
        EXPECT_TRUE(waitUntil([&] { return received == round; }));
    }
}

TEST(ServerOptions, FallsBackAlongAFixedSequence) {
    // 49152 and 53220 lead to 53221, while the other ports here lead to 49152. So 50000 goes to
    // 49152 first and from there to 53221. The first pair gives the braced list its type.
    for (const auto& [from, to] :
         {std::pair{49152, 53221}, {50000, 49152}, {53219, 49152}, {53220, 53221}, {65535, 49152}})
        EXPECT_EQ(ServerOptions{from}.fallback().port, to) << from;
}

TEST(HubConnection, LeavesAPortThatIsNoHubStartsOneAndRegisters) {
    const test::ReservedPorts ports;
    // Takes connections but never says a word. No SignOfLife speaks for it, unlike in the test of
    // the busy hub, so the link gives the port up when its patience ends.
    QTcpServer silent;
    ASSERT_TRUE(silent.listen(QHostAddress::Any, ports.first()));
    ServerOptions{ports.first()}.writeServerOptions();
    test::RecordingStarter starter;
    HubConnection link("TC", starter);
    link.setPatience(1);
    link.connectToNewProject("/games/Farm", "Farm");

    ASSERT_TRUE(waitUntil([&] { return !starter.calls.empty(); }));
    EXPECT_TRUE(starter.calls[0].program.endsWith(programFileName(Program::EditorHub)));
    ASSERT_EQ(ServerOptions::readServerOptions().port, ports.first() + 1);
    // The starter has only recorded the call, so the awaited hub is made here, on the port that
    // the link has stored meanwhile.
    hub::EditorHub hub(starter);
    hub.start(ports.first() + 1);

    ASSERT_TRUE(waitUntil([&] { return link.isRegistered(); }));
    EXPECT_EQ(link.projectPort(), ports.first() + 2);
    EXPECT_EQ(starter.calls.size(), 1U);
}

TEST(HubConnection, DoesWithoutAHubWhenItsPortIsTakenAndNoOtherCanBeStored) {
    const test::ReservedPorts ports;
    QTcpServer silent;
    ASSERT_TRUE(silent.listen(QHostAddress::Any, ports.first()));
    ServerOptions{ports.first()}.writeServerOptions();
    // Has to come after the write above, which must still succeed. From here on no fallback port
    // can be stored, and a hub must not be started on a port that others could not look up.
    const test::FullDisk disk;
    test::RecordingStarter starter;
    HubConnection link("EX", starter);
    link.setPatience(1);
    const QSignalSpy unavailable(&link, &ProjectLink::unavailable);
    EXPECT_TRUE(waitUntil([&] { return !unavailable.isEmpty(); }));
    EXPECT_TRUE(starter.calls.empty());
}

TEST(HubConnection, WaitsForABusyHubAndSaysSo) {
    const test::ReservedPorts ports;
    QTcpServer busy;
    ASSERT_TRUE(busy.listen(QHostAddress::LocalHost, ports.first()));
    ServerOptions{ports.first()}.writeServerOptions();
    test::RecordingStarter starter;
    // This tells a busy hub from a foreign server: the link then keeps to the stored port and
    // starts no second hub.
    const SignOfLife sign("SR", QString::number(ports.first()));
    HubConnection link("TC", starter);
    link.setPatience(1);
    link.connectToNewProject("/games/Farm", "");
    const QSignalSpy notices(&link, &ProjectLink::hubIsBusy);
    const QSignalSpy givenUp(&link, &ProjectLink::unavailable);
    // The link gives up twice but has reported the busy hub once, so the notice marks a change of
    // state and is not repeated with each attempt.
    ASSERT_TRUE(waitUntil([&] { return givenUp.size() == 2; }));
    ASSERT_EQ(notices.size(), 1);
    EXPECT_TRUE(notices[0][0].toBool());

    QTcpSocket* connection = busy.nextPendingConnection();
    connection->write(LinkMessage{"SR", "TC", Command::IsConnectedServer}.toText() + '\0');
    ASSERT_TRUE(waitUntil([&] { return connection->readAll().contains("/games/Farm"); }));
    ASSERT_EQ(notices.size(), 2);
    EXPECT_FALSE(notices[1][0].toBool());

    // It may stand still later, too.
    link.whenRegistered([](bool) {});
    ASSERT_TRUE(waitUntil([&] { return notices.size() == 3; }));
    EXPECT_TRUE(notices[2][0].toBool());
    EXPECT_TRUE(starter.calls.empty());
    EXPECT_EQ(ServerOptions::readServerOptions().port, ports.first());
}

TEST(HubConnection, SaysSoWhenTheHubCannotBeStarted) {
    const test::ReservedPorts ports;
    ServerOptions{ports.first()}.writeServerOptions();
    test::RecordingStarter starter;
    starter.failing = true;
    HubConnection link("EX", starter);
    const QSignalSpy unavailable(&link, &ProjectLink::unavailable);
    EXPECT_TRUE(waitUntil([&] { return unavailable.count() == 1; }));
    EXPECT_FALSE(link.send("All", Command::EndExport));
}

TEST(HubConnection, JoinsTheNextHubOnceTheFirstHasGoneAndStartsOneForTheNextProject) {
    std::optional<RunningHub> hub(std::in_place);
    test::RecordingStarter starter;
    HubConnection link("LC", starter);
    const QSignalSpy lost(&link, &ProjectLink::unavailable);
    link.connectToNewProject("/games/Farm", "Farm");
    ASSERT_TRUE(waitUntil([&] { return link.isRegistered(); }));

    hub.reset();
    ASSERT_TRUE(waitUntil([&] { return !lost.isEmpty(); }));
    EXPECT_FALSE(link.isRegistered());
    // After a loss the link finds a new hub by itself but starts none. The starter is called
    // further down, when the next project is opened.
    hub.emplace();
    ASSERT_TRUE(waitUntil([&] { return link.isRegistered(); }));
    EXPECT_TRUE(starter.calls.empty());

    hub.reset();
    ASSERT_TRUE(waitUntil([&] { return lost.size() == 2; }));
    link.connectToNewProject("/games/Mill", "Mill");
    EXPECT_TRUE(waitUntil([&] { return starter.calls.size() == 1; }));
}

TEST(HubConnection, StartsTheHubAgainForAnEditorThatIsWanted) {
    std::optional<RunningHub> hub(std::in_place);
    test::RecordingStarter starter;
    HubConnection link("LC", starter);
    std::vector<bool> answers;
    const auto ask = [&] { link.whenRegistered([&](bool registered) { answers.push_back(registered); }); };
    ask();
    EXPECT_THAT(answers, ElementsAre(false)) << "no project";
    link.connectToNewProject("/games/Farm", "Farm");
    ask();
    ASSERT_TRUE(waitUntil([&] { return answers.size() == 2; }));

    hub.reset();
    // The link may not have noticed yet.
    ask();
    // A link that answered from what it still believed would record no start here.
    ASSERT_TRUE(waitUntil([&] { return starter.calls.size() == 1; }));
    hub.emplace();
    ASSERT_TRUE(waitUntil([&] { return answers.size() == 3; }));
    EXPECT_THAT(answers, ElementsAre(false, true, true));
}

TEST(HubConnection, StartsTheHubAgainForTheEndOfAnExport) {
    std::optional<RunningHub> hub(std::in_place);
    test::RecordingStarter starter;
    HubConnection link("TC", starter);
    const QSignalSpy lost(&link, &ProjectLink::unavailable);
    link.connectToNewProject("/games/Farm", "");
    ASSERT_TRUE(waitUntil([&] { return link.isRegistered(); }));
    std::optional<Command> last;
    QObject::connect(&link, &ProjectLink::messageReceived, [&](const LinkMessage& message) { last = message.command; });
    // The exporter puts the link into read mode. A hub lost in this state is not treated like one
    // lost while idle: the link has a new one started unasked and does not report itself
    // unavailable.
    const auto exporter = hub->join("EX");
    ASSERT_TRUE(waitUntil([&] { return last == Command::ReadMode; }));

    hub.reset();
    ASSERT_TRUE(waitUntil([&] { return starter.calls.size() == 1; }));
    hub.emplace();
    EXPECT_TRUE(waitUntil([&] { return link.isRegistered(); }));
    EXPECT_TRUE(lost.isEmpty()) << "which would unlock the project";
}

TEST(HubConnection, DoesNotKeepItsProgramWaitingForAHubThatNeverComesUp) {
    const test::ReservedPorts ports;
    ServerOptions{ports.first()}.writeServerOptions();
    test::RecordingStarter starter;
    HubConnection link("EX", starter);
    link.setPatience(1);
    const QSignalSpy unavailable(&link, &ProjectLink::unavailable);
    EXPECT_TRUE(waitUntil([&] { return unavailable.count() == 1; }));
    EXPECT_EQ(starter.calls.size(), 1u);
}

TEST(HubConnection, FollowsTheHubToANewPortAndCanReopenItsProject) {
    RunningHub hub;
    HubConnection link("AC", hub.starter);
    link.connectToNewProject("/games/Farm", "");
    ASSERT_TRUE(waitUntil([&] { return link.isRegistered(); }));

    ServerOptions{hub.port + 5}.writeServerOptions();
    hub.service.restartMainServer(hub.port + 5);
    // The registration could still be the one with the old hub. The project port, one above the
    // hub's own, proves the move.
    ASSERT_TRUE(waitUntil([&] { return link.isRegistered() && link.projectPort() == hub.port + 6; }));
    EXPECT_TRUE(hub.starter.calls.empty());

    for (int round = 0; round < 20; ++round) {
        link.connectToNewProject("/games/Farm", "");
        ASSERT_TRUE(waitUntil([&] { return link.isRegistered(); }));
    }
}

TEST(HubConnection, DeliversOnlyItsOwnMessagesEvenWhileAHandlerWaits) {
    RunningHub hub;
    const auto level = hub.join("LC");
    HubConnection link("TC", hub.starter);
    std::vector<Command> received;
    QObject::connect(&link, &ProjectLink::messageReceived, [&](const LinkMessage& message) {
        received.push_back(message.command);
        if (message.command != Command::Register)
            return;
        // Goes first over the same connection, so if it were delivered to TC at all, it would
        // stand in the list before the message to everybody.
        level->send("AC", Command::DeleteResources, "1", true);
        level->send("All", Command::UpdateGraphResources);
        EXPECT_TRUE(waitUntil([&] { return received.size() > 1; }));
    });

    link.connectToNewProject("/games/Farm", "Farm");

    // This wait goes on only after the handler has returned, so both messages are in the list by
    // then.
    ASSERT_TRUE(waitUntil([&] { return !received.empty(); }));
    EXPECT_THAT(received, ElementsAre(Command::Register, Command::UpdateGraphResources));
}

} // namespace
} // namespace tessarine
