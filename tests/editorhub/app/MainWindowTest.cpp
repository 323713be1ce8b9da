/*
 * Drives the hub's main window against a running hub, with scripted peers in the role of editors
 * and with recorded prompts and process starts. A click goes from the window to the hub's service,
 * which talks to the peers or records a call in the starter. News from peers comes back over
 * sockets, so what it changes in the window is awaited. Answers to prompts are queued before the
 * action that asks.
 */
#include "tests/support/hub/RunningHub.h"

#include "common/environment/Folders.h"
#include "common/environment/Scripts.h"
#include "editorhub/app/MainWindow.h"
#include "editorhub/app/ServersStatus.h"
#include "tests/support/smallscreen/SmallScreen.h"

#include <QAction>
#include <QApplication>
#include <QCheckBox>
#include <QDialog>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScopeGuard>
#include <QScrollArea>
#include <QScrollBar>
#include <QSignalSpy>
#include <QSpinBox>

namespace tessarine::hub {
namespace {

using test::ScriptedPeer;
using test::waitUntil;

struct HubWindow : testing::Test {
    test::RunningHub hub;
    test::RecordingPrompts prompts;
    // Built from the hub and the prompts above, so it must stay below them: members are
    // constructed in this order and destroyed in reverse.
    MainWindow window{hub.service, hub.starter, prompts};

    QCheckBox& box(const char* name) { return *window.findChild<QCheckBox*>(name); }
    QString text(const char* view) { return window.findChild<QPlainTextEdit*>(view)->toPlainText(); }
    void choosePort(int port) {
        // Queued before the trigger, since the modal dialog keeps trigger() from returning: the
        // timer fires in the dialog's own event loop. The lambda refers to the parameter, so it
        // must run before this method ends.
        QTimer::singleShot(0, [&] {
            window.findChild<QSpinBox*>("serverPort")->setValue(port);
            qobject_cast<QDialog*>(QApplication::activeModalWidget())->accept();
        });
        window.findChild<QAction*>("actionOptions")->trigger();
    }
};

struct SmallWindows : testing::WithParamInterface<int>, test::SmallScreen, HubWindow {
    SmallWindows() : SmallScreen("EditorHub", GetParam()) {}
};

TEST_P(SmallWindows, FitTheScreenAndShowTheirTextsWhole) {
    const auto editor = hub.join("LC");
    window.show();
    EXPECT_EQ(faultsOf(window), QStringList());
    for (const auto* area : window.findChildren<QScrollArea*>())
        EXPECT_EQ(area->horizontalScrollBar()->maximum(), 0);
    for (QAction* each : window.findChildren<QAction*>()) {
        if (each->objectName() != "actionQuit") {
            EXPECT_EQ(faultsDuring([&] { each->trigger(); }), QStringList());
        }
    }
    EXPECT_EQ(seen().size(), 2) << seen().join(", ");
}

INSTANTIATE_TEST_SUITE_P(WithPoints, SmallWindows, testing::Values(10, 14));

TEST_F(HubWindow, ARowFollowsItsProjectAndStartsEditors) {
    const auto texts = hub.join("TC");
    EXPECT_TRUE(box("textCB").isChecked());
    EXPECT_EQ(box("textCB").toolTip(), "Release");
    EXPECT_FALSE(box("sceneCB").isEnabled());

    // The request brings the project's name: folder /games/Farm and name Farm give the argument
    // /games/Farm/Farm.ridova. Of the three clicks below, just one may lead to a start.
    ASSERT_NE(ScriptedPeer("LC").askPort(hub.port, "/games/Farm", "Farm"), 0);
    for (const char* name : {"textCB", "viewerCB", "sceneCB"})
        box(name).click();
    EXPECT_TRUE(box("textCB").isChecked());
    EXPECT_THAT(hub.starter.calls,
                testing::ElementsAre(ProcessCall{programFolder() + '/' + programFileName(Program::LevelComposer),
                                                 {"/games/Farm/Farm.ridova"}}));

    hub.starter.failing = true;
    box("resCb").click();
    EXPECT_FALSE(box("resCb").isChecked());

    texts->leave();
    EXPECT_TRUE(waitUntil([&] { return !box("textCB").isChecked(); }));
    EXPECT_EQ(box("textCB").toolTip(), "");
}

TEST_F(HubWindow, AProgramThatEndsBeforeItHasTheProjectOpenCanBeStartedAgain) {
    ASSERT_NE(ScriptedPeer("LC").askPort(hub.port, "/games/Farm", "Farm"), 0);
    // Each round clicks twice but may add one call, as the first start is still pending. Ending
    // call 1 clears the box, so round two reaches two calls.
    for (int starts = 1; starts <= 2; ++starts) {
        box("textCB").click();
        box("textCB").click();
        EXPECT_EQ(hub.starter.calls.size(), starts);
        hub.starter.ended << starts;
        EXPECT_TRUE(waitUntil([&] { return !box("textCB").isChecked(); }));
    }
}

TEST_F(HubWindow, LoggingSurvivesAMoveToAnotherPort) {
    const auto level = hub.join("LC");
    EXPECT_FALSE(text("logs").contains("to server"));
    window.findChild<QPushButton*>("logButton")->click();
    // The first project listens one above the main port: a hub on 5000 moves to 5004, and the log
    // must then name 5005.
    const int newPort = hub.port + 4;

    choosePort(newPort);

    EXPECT_TRUE(prompts.said("restart the server"));
    EXPECT_FALSE(window.findChild<ServersStatus*>());
    ScriptedPeer viewer("VE");
    ASSERT_TRUE(viewer.join(newPort, "/games/Farm"));
    EXPECT_TRUE(text("logs").contains(QString("port: %1 \n Listening: 1").arg(newPort + 1)));
    window.findChild<QPushButton*>("clearLogs")->click();
    EXPECT_EQ(text("logs"), "");
    EXPECT_TRUE(text("debuggerLogs").contains("to server: {"));
}

TEST_F(HubWindow, StaysWhereItIsWhenAnotherProgramHasTheNewPort) {
    QTcpServer squatter;
    ASSERT_TRUE(squatter.listen(QHostAddress::LocalHost, hub.port + 4));
    const auto level = hub.join("LC");
    choosePort(hub.port + 4);
    EXPECT_TRUE(prompts.said(QString::number(hub.port + 4)));
    EXPECT_EQ(ServerOptions::readServerOptions().port, hub.port);
    EXPECT_TRUE(hub.join("TC") && level->client().isConnected());

    // This port is held by the hub's own server for the open project, so it must not count as
    // taken by another program.
    choosePort(hub.port + 1);
    EXPECT_TRUE(ScriptedPeer("AC").join(hub.port + 1, "/games/Farm")) << "a port of its own projects";
}

TEST_F(HubWindow, QuitStopsTheEditorsOnlyAfterOk) {
    ScriptedPeer editor("TC");
    ASSERT_NE(editor.askPort(hub.port, "/games/Farm"), 0);
    const QSignalSpy quits(&window, &MainWindow::quitRequested);
    // Answers are used up in order. In a tray the quit action takes the Cancel and close() asks
    // nothing; elsewhere close() takes it. Either way Ok is left for the last trigger.
    prompts.answers = {Answer::Cancel, Answer::Ok};
    // It would only hide there.
    if (window.livesInTray())
        window.findChild<QAction*>("actionQuit")->trigger();

    window.close();
    EXPECT_TRUE(quits.isEmpty());
    window.findChild<QAction*>("actionQuit")->trigger();

    EXPECT_EQ(quits.count(), 1);
    EXPECT_TRUE(editor.await(Command::StopEditor));
}

TEST_F(HubWindow, AnInstallationMayBringAScriptThatUpdatesItOnceTheEditorsAreGone) {
    EXPECT_FALSE(window.findChild<QAction*>("actionSVN_Update"));
    // The tools folder is global state, so it is reset even when an assertion leaves the test
    // early. It must be set before the second window is built.
    const auto restore = qScopeGuard([] { setToolsDir({}); });
    const test::QtTemporaryFolder tools;
    const QString script = tools.write(QString("svn_update") + kScriptSuffix, "");
    setToolsDir(tools.path());
    const MainWindow updating(hub.service, hub.starter, prompts);
    ScriptedPeer editor("LC");
    ASSERT_NE(editor.askPort(hub.port, "/games/Farm"), 0);
    const QSignalSpy quits(&updating, &MainWindow::quitRequested);

    updating.findChild<QAction*>("actionSVN_Update")->trigger();

    EXPECT_TRUE(editor.await(Command::StopEditor));
    EXPECT_THAT(hub.starter.calls, testing::ElementsAre(testing::Field(&ProcessCall::program, script)));
    EXPECT_EQ(quits.count(), 1);
}

} // namespace
} // namespace tessarine::hub
