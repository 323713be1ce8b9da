/*
 * Runs whole exports in one process, with a recording link in place of the hub. A test creates and
 * saves a project, starts the session with its arguments and then delivers the hub's Register
 * message, which sets off the run. The run is over when that call returns, so results are read
 * straight from the link, the prompts, the starter and the disk. To act during a run, a test
 * leaves a function with the progress object.
 */
#include "tests/support/project/TestEditor.h"

#include "export/app/ExportOptions.h"
#include "export/app/ExportSession.h"
#include "export/app/MainWindow.h"
#include "tests/support/programs/RecordingLink.h"
#include "tests/support/smallscreen/SmallScreen.h"

#include <QAction>
#include <QCheckBox>
#include <QDir>

namespace tessarine::exporting {
namespace {

/// Lets a test act in the middle of a run, as the event loop would.
struct InterruptedProgress : test::RecordingProgress {
    std::function<void()> meanwhile;

    void advance(int count) override {
        RecordingProgress::advance(count);
        // The hook is emptied before it is called, so it runs once per assignment, even if what it
        // does leads back to advance().
        if (meanwhile)
            std::exchange(meanwhile, {})();
    }
};

class ExportProgram : public testing::Test {
protected:
    ExportProgram() {
        // The session is declared above the window and so outlives it; the window must not be
        // moved before it.
        window.setSession(session);
        QObject::connect(&session, &ExportSession::finished, [this] { ++finished; });
        QObject::connect(&session, &ExportSession::idle, [this] { idle = true; });
        editor.settings.editor.exportHelperPath = editor.folder / "cache";
    }

    void createProject(level::SaveMode mode = level::SaveMode::OneFile) {
        project = editor.createProject("Game", mode);
        editor.addSystemImage();
        editor.addObject(editor.addScene(editor.addScreen("first"), "scene"), "image", "logo",
                         {{"res", QString::number(editor.addImage("logo", {8, 8}))}});
        ASSERT_TRUE(editor.storage.saveProject());
    }
    // Arguments are a flat list of names and values in turn, so whatever is added must come in
    // pairs.
    void start(const QStringList& more = {}) {
        session.start(
            ExportArguments::parse(QStringList{"project_path", project, "path", editor.folder / "out"} + more));
    }
    void registered() { link.receive(peer::kHub, Command::Register); }

    /// Asserts that the program has ended once, and gives the folder that it told the editors of.
    QString announcedBuild() {
        EXPECT_EQ(finished, 1);
        EXPECT_FALSE(session.storage().isOpen());
        EXPECT_EQ(std::ranges::count(link.sent, Command::EndExport, &LinkMessage::command), 1);
        // Takes the last message sent, which is the announcement only if nothing follows
        // EndExport. A failed run announces an empty folder, so "" means no build.
        return link.sent.empty() ? "nothing sent" : link.sent.back().params.toString();
    }

    test::TestEditor editor;
    QString project;
    test::RecordingPrompts prompts;
    InterruptedProgress progress;
    test::RecordingStarter starter;
    test::RecordingLink link{peer::kExport};
    // Refers to the objects declared above it, which therefore have to be constructed first and
    // destroyed last.
    ExportSession session{{prompts, progress, editor.clock, starter, link}, editor.settings};
    MainWindow window;
    int finished = 0;
    bool idle = false;
};

struct SmallWindows : testing::WithParamInterface<int>, test::SmallScreen, ExportProgram {
    SmallWindows() : SmallScreen("LevelComposer", GetParam()) {}
};

TEST_P(SmallWindows, FitTheScreenAndShowTheirTextsWhole) {
    createProject();
    // Without the Register message the project is open but nothing is exported, so the window is
    // measured in its waiting state.
    start();
    window.show();
    EXPECT_EQ(faultsOf(window), QStringList());
    for (QAction* each : window.findChildren<QAction*>())
        EXPECT_EQ(faultsDuring([&] { each->trigger(); }), QStringList());
    EXPECT_EQ(seen().size(), 2) << seen().join(", ");
}

INSTANTIATE_TEST_SUITE_P(WithPoints, SmallWindows, testing::Values(10, 14));

TEST_F(ExportProgram, ExportsOnceWhenTheHubHasRegisteredIt) {
    createProject();
    start({"isScriptToBeLaunchedAfterwards", "true"});
    EXPECT_EQ(link.folder, editor.folder / "Game");
    EXPECT_TRUE(window.windowTitle().endsWith("-(single-user) " + project));
    // The same command from another sender must not set off the run.
    link.receive(peer::kLevelComposer, Command::Register);
    EXPECT_EQ(finished, 0);

    // Delivers a second Register in the middle of the run. It must not begin another export, which
    // announcedBuild() would notice as a second end or a second EndExport.
    progress.meanwhile = [&] { registered(); };
    registered();
    EXPECT_TRUE(QFileInfo::exists(announcedBuild() + "/common/imgs/res.dat")) << prompts.texts().join('\n');
    EXPECT_EQ(session.exitCode(), 0);
    ASSERT_EQ(starter.calls.size(), 1u);
    EXPECT_TRUE(QFileInfo(starter.calls[0].program).isExecutable());
    EXPECT_EQ(starter.calls[0].arguments, (QStringList{"ios", "ios"}));
}

TEST_F(ExportProgram, TheDefaultBuildIsOfTheLayoutThatTheEditorShows) {
    createProject();
    editor.document.addLayout(
        std::make_unique<level::Layout>(editor.document.context(), "Wide", level::LayoutVariant{2}));
    editor.addObject(*editor.layout().getScenes().first(), "video", "intro", {{"file", "clips/intro.mp4"}});
    // The object names its clip relative to the project folder, and the build must hold it under
    // the same relative path.
    editor.folder.write("Game/clips/intro.mp4", "clip");
    ASSERT_TRUE(editor.storage.saveProject());
    start({"LaunchDefaultBuild", "true", "CurrentLayoutName", "Wide"});
    registered();
    const QString platform = announcedBuild() + "/platforms/ios/";
    EXPECT_TRUE(readFile(platform + "project.ridova").valueOr({}).contains("Wide"));
    EXPECT_TRUE(QFileInfo::exists(platform + "clips/intro.mp4"));
}

TEST_F(ExportProgram, AFailedRunAnnouncesNoBuildAndStartsNoScript) {
    createProject();
    // An unusable mode makes the run fail after registration. The script was asked for as well, so
    // an empty list of calls shows that failure holds it back.
    start({"mode", "2", "isScriptToBeLaunchedAfterwards", "true"});
    registered();
    EXPECT_EQ(announcedBuild(), "");
    EXPECT_EQ(session.exitCode(), 1);
    ASSERT_EQ(prompts.texts(), QStringList{"Export failed!"});
    EXPECT_TRUE(prompts.shown[0].details.contains("mode 2"));
    EXPECT_TRUE(starter.calls.empty());
}

TEST_F(ExportProgram, WhatTheGameWillLackIsShownHereOrElseOnceInLevelComposer) {
    createProject();
    editor.document.addLayout(
        std::make_unique<level::Layout>(editor.document.context(), "Wide", level::LayoutVariant{2}));
    editor.addObject(*editor.layout().getScenes().first(), "video", "intro", {{"file", "gone.ogv"}});
    ASSERT_TRUE(editor.storage.saveProject());
    const QString layouts = editor.storage.getLayoutNames().join("/////");
    prompts.answers = {Answer::Ignore, Answer::Ignore};
    // The skipping run has to come first: the prompts are shared by both rounds and remember what
    // was said, so texts from the other run would spoil its check. It asks nothing, which leaves
    // both Ignore answers to the second round.
    for (const bool skips : {true, false}) {
        test::RecordingLink line(peer::kExport);
        ExportSession run({prompts, progress, editor.clock, starter, line}, editor.settings);
        run.options().skipErrors = skips;
        run.start(ExportArguments::parse(
            {"project_path", project, "path", editor.folder / "out", "CheckedLayoutNames", layouts}));
        line.receive(peer::kHub, Command::Register);

        EXPECT_EQ(run.exitCode(), 0);
        EXPECT_EQ(prompts.said("gone.ogv"), !skips);
        // The Viewer does without "text.db".
        EXPECT_EQ(prompts.said("text.db"), !skips);
        ASSERT_EQ(line.hasSent(Command::ShowError), skips);
        if (skips) {
            EXPECT_EQ(line.sent.back().to, peer::kLevelComposer);
            // The missing clip is named once in the message to LevelComposer, however often the
            // run comes across it.
            EXPECT_EQ(line.sent.back().params.toString().count("gone.ogv"), 1);
            EXPECT_FALSE(line.sent.back().params.toString().contains("text.db"));
        }
    }
}

TEST_F(ExportProgram, ClosingTheWindowCancelsTheRunFirst) {
    createProject();
    start();
    progress.meanwhile = [&] {
        // The window refuses to close while the export is at work, and the project stays open
        // until the run has wound up. The request still counts: the run then ends as a failure
        // without a build.
        EXPECT_FALSE(window.close());
        EXPECT_TRUE(session.storage().isOpen());
    };
    registered();
    EXPECT_EQ(announcedBuild(), "");
    EXPECT_EQ(session.exitCode(), 1);
}

TEST_F(ExportProgram, LocksASharedProjectAndLeavesThisUsersEditorInIt) {
    createProject(level::SaveMode::Split);
    start();
    // Looks for the lock during the run, since it is gone again once the export has ended.
    progress.meanwhile = [&] { EXPECT_TRUE(editor.folder.exists("Game/export.lock")); };
    registered();
    EXPECT_NE(announcedBuild(), "");
    EXPECT_FALSE(editor.folder.exists("Game/export.lock"));
    EXPECT_TRUE(editor.folder.exists("Game/" + editor.settings.user.getUserInfoFileName()));
    // The editor still has the project open under the same user, so the export must leave both its
    // user file and its ability to reserve ids intact.
    EXPECT_TRUE(editor.storage.session().reserveIds(1000));
}

TEST_F(ExportProgram, GivesWayToOtherUsers) {
    createProject(level::SaveMode::Split);
    test::TestEditor other(test::TestEditor::Types::Shipped, "Bob");
    // A second user keeps the project open for the whole test, and the export must give up before
    // it creates the output folder.
    ASSERT_TRUE(other.storage.openProject(project));
    start();
    registered();
    EXPECT_EQ(announcedBuild(), "");
    EXPECT_TRUE(prompts.said("Other users work with this project."));
    EXPECT_FALSE(editor.folder.exists("out"));
}

TEST_F(ExportProgram, StaysIdleWithoutAProjectOrARegistration) {
    project = editor.folder / "absent.ridova";
    start();
    // Resets the flag as it reads it, so that the later check can only be met by a new signal.
    EXPECT_TRUE(std::exchange(idle, false));
    EXPECT_TRUE(prompts.said("File not found!"));

    createProject();
    start();
    link.receive(peer::kHub, Command::StopEditor);
    // Without a reason text this refusal is passed over, and the session goes on waiting. The one
    // below carries a reason, which is shown, and it closes the project and leaves the program
    // idle.
    link.receive(peer::kHub, Command::RegisterFailed);
    EXPECT_TRUE(link.sent.empty());
    link.receive(peer::kHub, Command::ReadMode);
    EXPECT_TRUE(link.hasSent(Command::UndefinedCommand));
    EXPECT_FALSE(idle);

    link.receive(peer::kHub, Command::RegisterFailed, "Project is already opened!");
    EXPECT_TRUE(idle && prompts.said("Project is already opened!"));
    EXPECT_FALSE(session.storage().isOpen());
    EXPECT_EQ(session.exitCode(), 1);
}

TEST(ExportOptions, StoresTheChoiceOnlyWhenAccepted) {
    OptionsForExport options;
    for (const bool accept : {false, true}) {
        ExportOptions dialog(options);
        // The box starts out checked, so a click clears it. In the first round the dialog is
        // rejected and both the object and the stored options stay true; in the second it is
        // accepted and both become false.
        dialog.findChild<QCheckBox*>("skipErrors")->click();
        dialog.done(accept ? QDialog::Accepted : QDialog::Rejected);
        EXPECT_EQ(options.skipErrors, !accept);
        EXPECT_EQ(OptionsForExport::readOptionsForExport().skipErrors, !accept);
    }
    // Puts the defaults back in the stored options, which outlast this test.
    OptionsForExport().writeOptionsForExport();
}

} // namespace
} // namespace tessarine::exporting
