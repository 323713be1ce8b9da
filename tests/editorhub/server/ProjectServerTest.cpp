/*
 * Follows messages through the server that the hub runs for each project. Scripted peers ask the
 * main port for the project's port, register there under a short program code and then send to
 * each other, to the hub as "SR" or to "All". The hub relays, answers, starts programs through a
 * recording starter, and keeps the project read-only during an export. Much of the checking rests
 * on await(), which expects a certain message, and drain(), which collects what else has come.
 */
#include "tests/support/hub/RunningHub.h"

#include "common/link/SignOfLife.h"
#include "tests/support/qt/OtherProcess.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QTcpSocket>

namespace tessarine::hub {
namespace {

using test::RunningHub;
using test::ScriptedPeer;
using testing::ElementsAre;
using testing::IsEmpty;

QString pathOf(Program program, const QString& buildSuffix = {}) {
    return programFolder() + '/' + programFileName(program, buildSuffix);
}

QJsonObject startRequest(const QString& name) {
    // The space in the first argument shows whether it reaches the program as one argument.
    return {{"name", name}, {"path", programFolder()}, {"args", QJsonArray{"a b", "c"}}};
}

TEST(ProjectServer, RegistersOneOfEachKindAndTellsNewcomersWhatIsRunning) {
    const RunningHub hub;
    const auto join = [&](ScriptedPeer& peer) { return peer.join(hub.port, "/games/Farm"); };
    ScriptedPeer level("LC"), second("LC"), viewer("VE"), texts("TC"), exporter("EX"), assets("AC");

    EXPECT_EQ(join(level), (LinkMessage{"SR", "LC", Command::Register}));
    EXPECT_EQ(join(second), (LinkMessage{"SR", "LC", Command::RegisterFailed, "Project is already opened!"}));
    EXPECT_EQ(join(viewer), (LinkMessage{"SR", "VE", Command::Register}));
    // What a newcomer is told depends on who came before: the viewer is already there for this
    // one, and the exporter makes the next one read-only.
    EXPECT_EQ(join(texts)->params, "viewer_started");
    EXPECT_TRUE(join(exporter));
    EXPECT_EQ(join(assets)->params, "read_only");

    assets.leave();
    EXPECT_TRUE(level.await(Command::ViewerStarted));
    EXPECT_TRUE(level.await(Command::AssetComposerStopped));
    viewer.leave();
    EXPECT_TRUE(texts.await(Command::ViewerStopped));
    EXPECT_THAT(exporter.drain(), IsEmpty());
}

TEST(ProjectServer, ReportsAMissingAddresseeOnlyWhenAskedOrForExport) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    // The last argument of send() asks for a report. Without it a missing TC goes unmentioned, and
    // with it an unknown name still does. AC is reported because of the flag, EX even without it,
    // which makes two errors out of four messages.
    level->send("TC", Command::DeleteText, "1");
    level->send("nobody", Command::DeleteText, "1", true);
    level->send("AC", Command::DeleteResources, "1", true);
    level->send("EX", Command::Ping);

    EXPECT_THAT(
        level->drain(),
        ElementsAre(LinkMessage{"SR", "LC", Command::ShowError, "AssetComposer is not connected or not Running."},
                    LinkMessage{"SR", "LC", Command::ShowError, "Export is not connected or not Running."}));
}

TEST(ProjectServer, NobodySpeaksInTheNameOfTheHubOrOfExport) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    const auto texts = hub.join("TC");
    // Goes through the client directly to set a false sender, as TC is what this peer registered
    // as. Both messages must vanish without even an error to their sender.
    texts->client().send({"SR", "LC", Command::StopEditor});
    texts->client().send({"EX", "All", Command::EndExport, "/home"});
    EXPECT_THAT(texts->drain(), IsEmpty());
    EXPECT_THAT(level->drain(), IsEmpty());
}

TEST(ProjectServer, TheViewerGetsTheNewestMessageWhenItPings) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    const auto viewer = hub.join("VE");
    for (const char* text : {"first", "overtaken", "newest"})
        level->send("VE", Command::Debugger, text);
    // The first message goes out at once, and later ones wait for a ping. Just one is kept
    // waiting, so "newest" replaces "overtaken", which is never delivered.
    EXPECT_EQ(viewer->await(Command::Debugger)->params, "first");
    ASSERT_THAT(level->drain(), ElementsAre(LinkMessage{"SR", "All", Command::ViewerStarted}));

    viewer->send("SR", Command::Ping);
    EXPECT_EQ(viewer->await(Command::Debugger)->params, "newest");
    EXPECT_TRUE(viewer->await(Command::Pong));
    viewer->send("DEBUGGER", Command::Debugger, "hit");
    EXPECT_EQ(level->await(Command::Debugger)->params, "hit");
}

TEST(ProjectServer, StartsRaisesAndStopsEditors) {
    const RunningHub hub;
    const auto level = hub.join("LC", "_beta");
    level->send("SR", Command::StartEditor, startRequest("TC"));
    // TC has not joined yet, so there is nobody to stop and the hub itself answers that it has
    // stopped. After the join below, the same two requests raise and stop the running editor, and
    // no second call is recorded.
    level->send("SR", Command::StopEditor, "TC");
    EXPECT_THAT(level->drain(), ElementsAre(LinkMessage{"SR", "LC", Command::TextComposerStopped}));

    const auto texts = hub.join("TC");
    level->send("SR", Command::StartEditor, startRequest("TC"));
    level->send("SR", Command::StopEditor, "TC");
    EXPECT_TRUE(texts->await(Command::EditorOnTop));
    EXPECT_TRUE(texts->await(Command::StopEditor));
    EXPECT_THAT(hub.starter.calls, ElementsAre(ProcessCall{pathOf(Program::TextComposer, "_beta"), {"a b", "c"}}));
}

TEST(ProjectServer, ARefusedStartIsReportedAndLocksNobody) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    QJsonObject request = startRequest("EX");
    // An option among the arguments gets the whole request refused. The single answer is an error:
    // no ReadMode goes out, although an export was asked for.
    request["args"] = QJsonArray{"-platformpluginpath", "/tmp"};
    level->send("SR", Command::StartEditor, request);
    EXPECT_THAT(level->drain(), ElementsAre(testing::Field(&LinkMessage::command, Command::ShowError)));
    EXPECT_THAT(hub.starter.calls, IsEmpty());
}

TEST(ProjectServer, HearsNobodyWhoBeginsWithAnythingButAMessage) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    // The zero byte in front closes the opening as a frame of its own, so the order behind it
    // would be a valid message if the hub went on listening after a bad start.
    const QByteArray order = '\0' + LinkMessage{"AC", "LC", Command::AssetComposerStarted}.toText() + '\0';
    for (const QByteArray& opening : {QByteArray("POST / HTTP/1.1\r\nHost: localhost\r\n\r\n"),
                                      QByteArrayLiteral("\x16\x03\x01\0\xf4 a session ticket"), QByteArray(" {}")}) {
        QTcpSocket stranger;
        stranger.connectToHost("127.0.0.1", hub.port + 1);
        stranger.write(opening + order);
        EXPECT_TRUE(test::waitUntil([&] { return stranger.state() == QAbstractSocket::UnconnectedState; }))
            << opening.constData();
        EXPECT_THAT(level->drain(), IsEmpty()) << opening.constData();
    }
}

TEST(ProjectServer, EditorsLeaveReadOnlyModeHoweverTheExportEnds) {
    enum class End { CannotStart, DiesBeforeRegistering, DiesLater, Finishes };
    for (const End end : {End::CannotStart, End::DiesBeforeRegistering, End::DiesLater, End::Finishes}) {
        SCOPED_TRACE(static_cast<int>(end));
        RunningHub hub;
        hub.starter.failing = end == End::CannotStart;
        const auto level = hub.join("LC");
        level->send("SR", Command::StartEditor, startRequest("EX"));
        ASSERT_TRUE(level->await(Command::ReadMode));

        if (end == End::DiesLater)
            hub.join("EX")->leave();
        else if (end == End::Finishes)
            hub.join("EX")->send("All", Command::EndExport, "/out");
        // Reports call 1 as ended in all four cases. After a finished export this must add
        // nothing. In the other cases the editors get an EndExport with an empty folder, and one
        // more message tells of the failure.
        hub.starter.ended.insert(1);

        const QString folder = end == End::Finishes ? "/out" : "";
        EXPECT_EQ(level->await(Command::EndExport), (LinkMessage{"EX", "All", Command::EndExport, folder}));
        EXPECT_EQ(level->drain().size(), end == End::Finishes ? 0u : 1u) << "who is told of the failure";
    }
}

TEST(ProjectServer, EveryEditorIsReadOnlyExactlyWhileAnExportIsUnderWay) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    // The peer is a temporary that is gone when the call returns, so the next call can register as
    // AC again.
    const auto noticeForNewcomer = [&] { return ScriptedPeer("AC").join(hub.port, "/games/Farm")->params; };
    level->send("SR", Command::StartEditor, startRequest("EX"));
    ASSERT_TRUE(level->await(Command::ReadMode));
    EXPECT_EQ(noticeForNewcomer(), "read_only");

    const auto exporter = hub.join("EX");
    exporter->send("All", Command::EndExport, "/out");
    ASSERT_TRUE(level->await(Command::EndExport));
    // The exporter is still connected here: its EndExport lifts the lock, not its departure.
    EXPECT_EQ(noticeForNewcomer(), QJsonValue::Undefined);
    // Has to go first, because the project accepts one program of each kind and would refuse the
    // second EX.
    exporter->leave();

    // Nobody has asked the hub for this one.
    const auto startedByHand = hub.join("EX");
    EXPECT_TRUE(level->await(Command::ReadMode));
}

TEST(ProjectServer, AnEditorThatIsStillStartingIsNotStartedAgain) {
    RunningHub hub;
    const auto level = hub.join("LC");
    const auto startsAfterRequest = [&] {
        level->send("SR", Command::StartEditor, startRequest("AC"));
        static_cast<void>(level->drain());
        return hub.starter.calls.size();
    };
    // The count stays at 1 while the first start is pending. Once that process ends without having
    // joined, a new request makes it 2, and after an editor has joined and left, 3.
    EXPECT_EQ(startsAfterRequest(), 1u);
    EXPECT_EQ(startsAfterRequest(), 1u);
    hub.starter.ended.insert(1);
    EXPECT_TRUE(level->await(Command::ShowError));
    EXPECT_EQ(startsAfterRequest(), 2u);
    hub.join("AC")->leave();
    ASSERT_TRUE(level->await(Command::AssetComposerStopped));
    EXPECT_EQ(startsAfterRequest(), 3u);
}

TEST(ProjectServer, AnEditorThatIsOnItsWayBackFromAnotherHubIsAwaitedAndNotStartedAgain) {
    const RunningHub hub;
    const SignOfLife busy("TC", "/games/Farm");
    const auto level = hub.join("LC");
    for (const char* name : {"TC", "TC", "AC"})
        level->send("SR", Command::StartEditor, startRequest(name));
    // Asks for a report, yet none may come: TC shows a sign of life, so the message is kept for it
    // and delivered when it joins. Only AC, which shows none, is started.
    level->send("TC", Command::CheckUsage, {}, true);
    EXPECT_THAT(level->drain(), IsEmpty());

    const auto texts = hub.join("TC");
    EXPECT_TRUE(texts->await(Command::CheckUsage));
    EXPECT_TRUE(texts->await(Command::EditorOnTop));
    EXPECT_THAT(hub.starter.calls, ElementsAre(ProcessCall{pathOf(Program::AssetComposer), {"a b", "c"}}));
}

TEST(ProjectServer, ANewHubKeepsTheProjectLockedForAnExportAndTellsTheEndToEachEditorThatReturns) {
    const RunningHub hub;
    // Stands for an exporter that runs but has not connected to this hub yet. It alone must make
    // the first editor read-only.
    const SignOfLife exporting("EX", "/games/Farm");
    const SignOfLife busy("TC", "/games/Farm");
    ScriptedPeer level("LC"), texts("TC"), assets("AC");
    EXPECT_EQ(level.join(hub.port, "/games/Farm")->params, "read_only");

    hub.join("EX")->send("All", Command::EndExport, "/out");
    EXPECT_EQ(level.await(Command::EndExport)->params, "/out");
    EXPECT_EQ(texts.join(hub.port, "/games/Farm")->params, QJsonValue::Undefined);
    // TC was alive elsewhere when the export ended, so the result is kept for it until it joins.
    // AC gave no sign of life and hears nothing.
    EXPECT_EQ(texts.await(Command::EndExport)->params, "/out");
    ASSERT_TRUE(assets.join(hub.port, "/games/Farm"));
    EXPECT_THAT(assets.drain(), IsEmpty()) << "which was not there";
}

const test::OtherProcess::Part exportFarm("export", [](const QStringList&) {
    return std::shared_ptr<void>(std::make_shared<SignOfLife>("EX", "/games/Farm"));
});

TEST(ProjectServer, ANewHubTellsOnceThatAnExportWasKilledMeanwhile) {
    ASSERT_EQ(test::OtherProcess(exportFarm).await(), test::OtherProcess::Outcome::Done);
    // Each round has a hub of its own, so that the loss was already reported must be remembered
    // outside the hub object.
    for (const bool first : {true, false}) {
        const RunningHub hub;
        ScriptedPeer level("LC");
        ASSERT_TRUE(level.join(hub.port, "/games/Farm"));
        if (first)
            EXPECT_TRUE(level.await(Command::ShowError));
        else
            EXPECT_THAT(level.drain(), IsEmpty());
    }
}

TEST(ProjectServer, APeerThatStopsReadingHoldsNobodyUp) {
    const RunningHub hub;
    const auto level = hub.join("LC");
    const auto texts = hub.join("TC");
    QTcpSocket stalled;
    // With a buffer of one byte and no reads, this socket soon takes no more data, while about 20
    // MB are sent to each reader.
    stalled.setReadBufferSize(1);
    stalled.connectToHost("127.0.0.1", hub.port + 1);
    ASSERT_TRUE(stalled.waitForConnected());

    constexpr int kMessages = 200;
    for (int i = 0; i < kMessages; ++i)
        level->send("All", Command::Debugger, QJsonArray{i, QString(100'000, 'x')});
    for (int i = 0; i < kMessages; ++i)
        ASSERT_EQ(texts->await(Command::Debugger)->params[0], i);
}

} // namespace
} // namespace tessarine::hub
