/*
 * Runs the export and import commands of the editor window, with recorded prompts, file choices,
 * link messages and program starts in place of the real ones. Each command opens a modal dialog,
 * so a test first registers what to do in the next dialog and then triggers the command. An
 * ordinary project is exported by another editor that is asked over the link, and its end is
 * played by an EndExport message. A shared project is exported in the editor itself, under a lock
 * file.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Folders.h"
#include "common/link/ImportAnswer.h"
#include "levelcomposer/dialogs/exchange/EndExportDialog.h"
#include "levelcomposer/dialogs/exchange/ExportScaleDialog.h"
#include "levelcomposer/dialogs/exchange/ImportResourceDialog.h"
#include "levelcomposer/mainwindow/commands/LinkedBaseEditors.h"
#include "tests/support/window/WindowRig.h"

#include <QtWidgets>

namespace tessarine::level {

namespace {

// A widget of this type and name has to exist below the parent, because the pointer is
// dereferenced without a test.
template <typename Widget>
Widget& child(const QWidget& parent, const char* name) {
    return *parent.findChild<Widget*>(name);
}

// Goes through the button instead of calling accept(), so the dialog's own checks run and it may
// stay open.
void pressOk(QDialog& dialog) {
    dialog.findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok)->click();
}

/// Closes the dialog at the end of an export, after a look at it.
class EndOfExport {
public:
    explicit EndOfExport(std::function<void(EndExportDialog&)> look = [](EndExportDialog&) {}) {
        // The timer keeps its default interval of zero, so it fires whenever an event loop is
        // idle, also in the nested loop of a modal dialog. While no EndExportDialog is the active
        // modal widget the cast gives null and nothing happens.
        QObject::connect(&m_poll, &QTimer::timeout, [look = std::move(look)] {
            if (auto* dialog = qobject_cast<EndExportDialog*>(QApplication::activeModalWidget())) {
                look(*dialog);
                dialog->accept();
            }
        });
        m_poll.start();
    }

private:
    QTimer m_poll;
};

// Opens a saved project with one screen, one scene and an image object. The scene's name contains
// "../" for the test about item names. The prompts of the set-up are cleared last, so that tests
// can count their own.
struct ExchangeCommands : testing::Test, test::WindowRig {
    ExchangeCommands() : WindowRig(Types::Sample) {
        createProject();
        addSystemImage();
        scene = addScene(addScreen("Play"), "../Stage").id();
        addObject(*layout().getSceneById(scene), "image", "ball",
                  {{"res", QString::number(addImage("ball", {20, 20}))}});
        saveAndOpen();
        settings.editor.exportHelperPath = folder / "cache";
        prompts.shown.clear();
    }

    // Every dialog made here works on the fixture's settings. A test can therefore accept one
    // dialog and build another to see what was remembered.
    [[nodiscard]] std::unique_ptr<ExportScaleDialog> exportDialog(const ExportOffer& offer = {}) {
        return std::make_unique<ExportScaleDialog>(settings, offer, ExportChoice(), prompts, files, nullptr);
    }
    // Call this after the platform is chosen, since a change of platform brings in that platform's
    // own export folder.
    void fillIn(QDialog& dialog) const {
        child<QLineEdit>(dialog, "lineEdit").setText(folder / "out");
        child<QCheckBox>(dialog, "convertToPVRFormatCheckBox").setChecked(false);
    }

    // The project is first saved in split form and then opened again in multi-user mode. A failed
    // ASSERT leaves just this helper, not the test that called it.
    void openShared() {
        folder.write("Game/text.db", "");
        ASSERT_TRUE(storage.saveProject(storage.getProjectFilePath(), SaveMode::Split));
        settings.setWorkMode(WorkMode::MultiUser);
        ASSERT_TRUE(bench().session.openProject(storage.getProjectFilePath()));
    }

    int scene = 0;
};

TEST_F(ExchangeCommands, EachPlatformKeepsItsOwnSettings) {
    auto dialog = exportDialog({.layoutNames = {"a", "b"}, .currentLayoutName = "b", .packProfileNames = {"small"}});
    child<QComboBox>(*dialog, "deploymentPlatformComboBox").setCurrentText("Web");
    child<QComboBox>(*dialog, "packingProfileComboBox").setCurrentText("small");
    child<QLineEdit>(*dialog, "lineEdit").setText("~/out");
    EXPECT_EQ(dialog->choice().params.settings.exportRoot, QDir::homePath() + "/out");
    fillIn(*dialog);
    pressOk(*dialog);
    const exporting::ExportSettings chosen = dialog->choice().params.settings;
    // Index 0 is "small", the single profile on offer.
    EXPECT_EQ(std::tuple(chosen.packProfileIndex, chosen.packDynamicResources), std::tuple(0, false));

    // The profile is gone by now.
    dialog = exportDialog({.layoutNames = {"a", "b", "c"}, .currentLayoutName = "a"});
    // "b" comes from the settings stored by the first dialog, "a" is ticked because it is the
    // current layout, and "c" is neither.
    EXPECT_EQ(dialog->choice().params.settings.checkedLayoutNames, (QStringList{"a", "b"}));
    EXPECT_EQ(dialog->choice().params.settings.exportRoot, folder / "out");
    child<QComboBox>(*dialog, "deploymentPlatformComboBox").setCurrentText("Linux");
    EXPECT_EQ(dialog->choice().params.settings.exportRoot, "");
    child<QComboBox>(*dialog, "deploymentPlatformComboBox").setCurrentText("Web");
    // The stored profile "small" is no longer offered, so the platform falls back to -1, no
    // profile, instead of an index that would point nowhere.
    EXPECT_EQ(dialog->choice().params.settings.packProfileIndex, -1);
}

TEST_F(ExchangeCommands, TheDefaultBuildShowsItsOneLayoutAndLeavesTheUsersTicks) {
    const ExportOffer offer{.layoutNames = {"a", "b", "c"}, .currentLayoutName = "b"};
    auto dialog = exportDialog(offer);
    const auto expectTicks = [&](const QStringList& names) {
        EXPECT_EQ(dialog->choice().params.settings.checkedLayoutNames, names);
    };
    // "b" is ticked from the start as the current layout. With "c" ticked by hand the user's
    // choice is b and c, which the default build hides but must not overwrite.
    child<QListWidget>(*dialog, "layoutsListWidget").item(2)->setCheckState(Qt::Checked);
    QCheckBox& defaultBuild = child<QCheckBox>(*dialog, "launchDefBuildAfterExporCB");
    defaultBuild.setChecked(true);
    expectTicks({"b"});
    defaultBuild.setChecked(false);
    expectTicks({"b", "c"});
    defaultBuild.setChecked(true);
    fillIn(*dialog);
    pressOk(*dialog);
    dialog = exportDialog(offer);
    // The first dialog was accepted while it showed just "b", yet the user's own two ticks are
    // what was stored.
    expectTicks({"b", "c"});
}

// The refusals come one after another: each step cures the fault that was just reported, so that
// the next press of OK gets as far as the next check. The order of the steps therefore follows the
// order of the dialog's checks.
TEST_F(ExchangeCommands, TheDialogStaysOpenUntilItsSettingsCanBeExported) {
    const auto dialog = exportDialog({.layoutNames = {"a"}});
    const auto expectRefusal = [&](const QString& words) {
        EXPECT_TRUE(prompts.texts().last().contains(words)) << words;
        EXPECT_NE(dialog->result(), QDialog::Accepted) << words;
    };
    pressOk(*dialog);
    expectRefusal("No layout was chosen");
    child<QListWidget>(*dialog, "layoutsListWidget").item(0)->setCheckState(Qt::Checked);
    child<QComboBox>(*dialog, "exportModeComboBox").setCurrentIndex(1);
    pressOk(*dialog);
    // The message counts modes from one, so index 1 is reported as mode 2.
    expectRefusal("Export mode 2 is not supported.");
    child<QComboBox>(*dialog, "exportModeComboBox").setCurrentIndex(0);
    pressOk(*dialog);
    expectRefusal("default folder");
    child<QLineEdit>(*dialog, "lineEdit").setText("/");
    pressOk(*dialog);
    expectRefusal("is not a folder.");
    fillIn(*dialog);
    child<QPushButton>(*dialog, "expressExportPushButton").click();
    expectRefusal("Previous export is non existent");
    child<QRadioButton>(*dialog, "exportPacksRB").click();
    pressOk(*dialog);
    expectRefusal("no additional packs are selected");

    folder.write("broken/file", "");
    const QString shared = "temp/projects/Tarvelmont/";
    // The write helper returns the full path of the file, which is what the loop at the end looks
    // for.
    const QStringList finished{folder.write(shared + "project/Game/res.dat", ""),
                               folder.write(shared + "linux_project/res.dat", "")};
    // The division binds before the plus, so both paths lie below the test folder. One ends in a
    // slash and the other does not, and "gone" names a folder that does not exist.
    settings.project.unfinishedExportPaths = QStringList{folder / shared + "project/", folder / "broken"};
    settings.project.unfinishedExportPVRPaths = QStringList{folder / shared + "linux_project", folder / "gone"};
    prompts.answers = {Answer::Yes};
    child<QRadioButton>(*dialog, "exportProjectRB").click();
    pressOk(*dialog);
    EXPECT_EQ(dialog->result(), QDialog::Accepted);
    // Of the paths listed as unfinished, "broken" is deleted after the Yes, while the two folders
    // under temp/projects keep their files.
    EXPECT_FALSE(folder.exists("broken"));
    for (const QString& file : finished)
        EXPECT_TRUE(QFileInfo::exists(file)) << file;
}

TEST_F(ExchangeCommands, TheExportDialogTellsWhichBuildForWindowsNeedsAnotherPlayer) {
    const auto dialog = exportDialog();
    // A child of a window that is not shown counts as invisible, so without this the label would
    // never be reported as visible.
    dialog->show();
    const QLabel& warning = child<QLabel>(*dialog, "otherPlayerLabel");
    child<QCheckBox>(*dialog, "convertToPVRFormatCheckBox").setChecked(true);
    for (const char* platform : {"Linux", "Windows", "Android"}) {
        child<QComboBox>(*dialog, "deploymentPlatformComboBox").setCurrentText(platform);
        for (const char* optimisation : {"size", "speed"}) {
            // Ticked again for each case, so that every combination is judged with the conversion
            // on. Of the six combinations only Windows with speed shows the warning.
            child<QCheckBox>(*dialog, "convertToPVRFormatCheckBox").setChecked(true);
            child<QComboBox>(*dialog, "optimizationComboBox").setCurrentText(optimisation);
            EXPECT_EQ(warning.isVisible(), platform == QString("Windows") && optimisation == QString("speed"));
        }
    }
}

TEST_F(ExchangeCommands, TheDeploymentProgramGetsOnlyACompleteFolder) {
    settings.editor.deployToolPath = folder.write("deploy", "");
    folder.write("Game/res/main.ttf", "font");
    folder.write("Game/res/bold.ttf", "font");
    // The handler is registered before the trigger, because the trigger does not return until the
    // modal dialog is closed.
    const auto startExport = [&] {
        onNextDialog([&](QDialog& dialog) {
            child<QComboBox>(dialog, "deploymentPlatformComboBox").setCurrentText("Android");
            child<QListWidget>(dialog, "chooseStoreList").item(1)->setCheckState(Qt::Checked);
            child<QCheckBox>(dialog, "launchDefBuildAfterExporCB").setChecked(true);
            fillIn(dialog);
            pressOk(dialog);
        });
        trigger(Action::ExportProject);
    };
    startExport();
    ASSERT_TRUE(link.hasSent(Command::StartEditor));

    link.receive(peer::kHub, Command::ReadMode);
    // An export that ends without naming a folder still has to release the project from read mode.
    link.receive(peer::kExport, Command::EndExport, "");
    EXPECT_FALSE(bench().project.isReadMode());

    // The common part alone is not a complete build: there is no layout.json for Android yet, so
    // one prompt appears and no program is started.
    folder.write("build/common/imgs/res.dat", "");
    startExport();
    onNextDialog([&](QDialog& dialog) {
        // The dialog shows the parent of the reported folder, here the test folder for "build".
        EXPECT_EQ(child<QLineEdit>(dialog, "exportPathLineEdit").text(), folder.path());
        pressOk(dialog);
    });
    link.receive(peer::kExport, Command::EndExport, folder / "build");
    EXPECT_EQ(prompts.shown.size(), 1U);
    EXPECT_TRUE(starter.calls.empty());

    folder.write("build/platforms/android/layout.json", "");
    startExport();
    // The second is a script's.
    for (const char* build : {"build", "nightly"}) {
        onNextDialog(pressOk);
        link.receive(peer::kExport, Command::EndExport, folder / build);
    }
    // The count is still the one from the incomplete folder. Two exports have ended since, but
    // just one was started from here with the default build ticked, so the deployment program is
    // started once.
    EXPECT_EQ(prompts.shown.size(), 1U) << prompts.texts().join('\n');
    ASSERT_EQ(starter.calls.size(), 1U);
    EXPECT_EQ(starter.calls[0].arguments.last(), folder / "build/exportall");
    EXPECT_TRUE(folder.read("build/exportall/platforms.ini").contains("export_stores=Amazon"));
}

TEST_F(ExchangeCommands, AFolderThatCannotBeOpenedAfterAnExportIsNamed) {
    onNextDialog([](QDialog& dialog) {
        child<QPushButton>(dialog, "exportPathPushButton").click();
        pressOk(dialog);
    });
    // The button opens the parent of the reported folder, so "gone" is the name that the message
    // has to contain.
    link.receive(peer::kExport, Command::EndExport, folder / "gone/build");
    EXPECT_TRUE(prompts.said("Cannot open " + folder / "gone")) << prompts.texts().join('\n');
}

TEST_F(ExchangeCommands, AnExportThatFindsNoHubSaysSo) {
    link.disconnectFromProject();
    onNextDialog([&](QDialog& dialog) {
        fillIn(dialog);
        pressOk(dialog);
    });
    trigger(Action::ExportProject);
    EXPECT_FALSE(link.hasSent(Command::StartEditor));
    EXPECT_TRUE(prompts.said("Export failed"));
}

TEST_F(ExchangeCommands, ASharedProjectIsExportedInTheEditorUnderItsLock) {
    openShared();
    onNextDialog([&](QDialog& dialog) {
        EXPECT_TRUE(folder.exists("Game/export.lock"));
        fillIn(dialog);
        child<QCheckBox>(dialog, "launchScriptAfterExportCheckBox").setChecked(true);
        pressOk(dialog);
    });
    // The expectations inside the callback count for nothing if the dialog does not appear, so the
    // flag proves that it ran.
    bool ended = false;
    const EndOfExport end([&](EndExportDialog& dialog) {
        ended = true;
        EXPECT_FALSE(folder.exists("Game/export.lock")) << "a colleague would wait until somebody presses OK";
        EXPECT_EQ(child<QLineEdit>(dialog, "exportPathLineEdit").text(), folder / "out");
    });
    trigger(Action::ExportProject);

    EXPECT_TRUE(ended) << prompts.texts().join('\n');
    EXPECT_FALSE(link.hasSent(Command::StartEditor));
    ASSERT_EQ(starter.calls.size(), 1U);
    EXPECT_TRUE(starter.calls[0].program.contains("build_layout"));
}

TEST_F(ExchangeCommands, TheDefaultBuildOfASharedProjectIsPlayedToo) {
    folder.write("Game/res/main.ttf", "font");
    folder.write("Game/res/bold.ttf", "font");
    openShared();
    // The system folder is a setting of the whole process. The guard copies the old value when it
    // is created, which has to happen before the next line replaces it, and puts it back even if
    // an ASSERT leaves the test.
    const auto restore = qScopeGuard([shipped = systemDir()] { setSystemDir(shipped); });
    setSystemDir(folder.path());
    onNextDialog([&](QDialog& dialog) {
        child<QComboBox>(dialog, "deploymentPlatformComboBox").setCurrentText("Linux");
        child<QCheckBox>(dialog, "launchDefBuildAfterExporCB").setChecked(true);
        fillIn(dialog);
        pressOk(dialog);
    });
    const EndOfExport end;
    trigger(Action::ExportProject);

    ASSERT_EQ(starter.calls.size(), 2U) << prompts.texts().join('\n');
    const QString playable = starter.calls[0].workingFolder;
    EXPECT_TRUE(starter.calls[0].program.contains("viewer"));
    // In the folder that the viewer is started in, the layout and the image data lie side by side,
    // not in separate platform and common folders.
    EXPECT_TRUE(QFileInfo::exists(playable + "/layout.json") && QFileInfo::exists(playable + "/imgs/res.dat"));
    EXPECT_TRUE(starter.calls[1].program.contains("scripts/build."));
}

// Ann and Bob have the same project open. Bob saves a change to one scene while Ann holds an
// unsaved change to another, and Ann's export must contain both: 4711 from the disk and 815 from
// her memory.
TEST(SharedExport, HoldsWhatIsBeingEditedAndWhatAColleagueWroteLast) {
    test::WindowRig ann(test::TestEditor::Types::Sample);
    ann.createProject("Game", SaveMode::Split, 2);
    ann.addSystemImage();
    ann.folder.write("Game/text.db", "");
    Screen& screen = ann.addScreen("Play");
    const int mine = ann.addObject(ann.addScene(screen, "mine"), "image", "mine").id();
    const int theirs = ann.addObject(ann.addScene(screen, "theirs"), "image", "theirs").id();
    ann.settings.setWorkMode(WorkMode::MultiUser);
    ann.saveAndOpen();

    test::TestEditor bob(test::TestEditor::Types::Sample, "Bob");
    ASSERT_TRUE(bob.storage.openProject(ann.storage.getProjectFilePath()));
    SceneObject& object = *bob.layout().findObject(theirs);
    object.changeProperty("x", "4711");
    // Writes just the scene that holds the object, so Ann's copy in memory does not know of the
    // new value when the export starts.
    ASSERT_TRUE(bob.storage.splitFiles().execSaveScene(bob.layout(), *object.holdingScene()));
    bob.storage.closeProject();

    ann.bench().project.selectById(mine);
    ann.trigger(Action::SaveNetProject);
    // The change that follows has to be made in edit mode, so the test stops here if the command
    // did not lead to it.
    ASSERT_TRUE(ann.bench().project.isInEditMode());
    ann.layout().findObject(mine)->changeProperty("x", "815");
    ann.onNextDialog([&](QDialog& dialog) {
        child<QLineEdit>(dialog, "lineEdit").setText(ann.folder / "out");
        child<QCheckBox>(dialog, "convertToPVRFormatCheckBox").setChecked(false);
        for (int row : {0, 1})
            child<QListWidget>(dialog, "layoutsListWidget").item(row)->setCheckState(Qt::Checked);
        pressOk(dialog);
    });
    const EndOfExport end;
    ann.trigger(Action::ExportProject);

    int layouts = 0;
    for (QDirIterator file(ann.folder / "out", {"layout.json"}, QDir::Files, QDirIterator::Subdirectories);
         file.hasNext(); ++layouts) {
        // A file that cannot be read becomes an empty text and fails both expectations.
        const QByteArray text = readFile(file.next()).valueOr({});
        EXPECT_TRUE(text.contains("4711")) << file.filePath();
        EXPECT_TRUE(text.contains("815")) << file.filePath();
    }
    // Without this count the loop would pass even if no layout had been written.
    EXPECT_EQ(layouts, 4) << ann.prompts.texts().join('\n');
}

TEST_F(ExchangeCommands, AnItemsNameCannotLeadOutOfTheChosenFolder) {
    // Writing a file creates the "items" folder, which has to exist as the place to export into.
    // The second half of the test chooses a folder that was not created.
    folder.write("items/keep", "");
    bench().project.selectById(scene);
    files.answers << folder / "items";
    trigger(Action::ExportItem);
    EXPECT_EQ(prompts.texts(), QStringList{"Export is over"});
    // The first dot and the slash of "../Stage" have become underscores, so the name is a single
    // folder below the chosen one.
    EXPECT_TRUE(folder.exists("items/_._Stage_2020-03-05__14-07-09/item.expobj"));

    files.answers << folder / "missing";
    trigger(Action::ExportItem);
    EXPECT_TRUE(prompts.said("creation is failed"));
}

TEST_F(ExchangeCommands, OnlyTheChosenScreensAreExported) {
    addScreen("Menu");
    folder.write("items/keep", "");
    files.answers << folder / "items";
    onNextDialog([](QDialog& dialog) {
        // Row 1 is "Menu", which was added after the fixture's "Play".
        child<QListWidget>(dialog, "screensListWidget").item(1)->setSelected(true);
        pressOk(dialog);
    });
    trigger(Action::ExportScreens);
    const QByteArray exported = folder.read("items/Screens_2020-03-05__14-07-09/items.expobj");
    EXPECT_TRUE(exported.contains("Menu"));
    EXPECT_FALSE(exported.contains("Play"));
}

TEST_F(ExchangeCommands, TheEndOfAnExportLeadsToWhatThereIs) {
    const EndExportDialog dialog("/out", "", "/res/a.resproj", nullptr);
    QString wanted;
    QObject::connect(&dialog, &EndExportDialog::resourcesProjectWanted, [&](const QString& path) { wanted = path; });
    child<QPushButton>(dialog, "resourcesPathButton").click();
    EXPECT_EQ(wanted, "/res/a.resproj");
    EXPECT_FALSE(child<QPushButton>(dialog, "incrementalPathButton").isEnabled());
}

TEST_F(ExchangeCommands, AnImportRestartsTheEditorAndHeedsEachReportOnce) {
    // The reports arrive out of order and twice on purpose. A start reported before the button is
    // clicked is ignored. After the click the first "stopped" leads to StartEditor and the first
    // "started" to ImportResource, and their repetitions do nothing.
    onNextDialog([&](QDialog& dialog) {
        link.receive(peer::kHub, Command::AssetComposerStarted);
        child<QPushButton>(dialog, "startButton").click();
        for (const Command report : {Command::AssetComposerStopped, Command::AssetComposerStopped,
                                     Command::AssetComposerStarted, Command::AssetComposerStarted})
            link.receive(peer::kHub, report);
        link.receive(peer::kAssetComposer, Command::ResourceImported, idMapToParams({{3, 9}}));
    });
    link.sent.clear();
    const auto imported = LinkedBaseEditors(bench()).importResources("imgs.vova", BaseEditors::Source::Base);

    ASSERT_TRUE(imported);
    EXPECT_EQ(imported->newIds, (IdMap{{3, 9}}));
    std::vector<Command> sent;
    for (const LinkMessage& message : link.sent)
        sent.push_back(message.command);
    // The final StopEditor follows the ResourceImported answer.
    EXPECT_EQ(sent,
              (std::vector{Command::StopEditor, Command::StartEditor, Command::ImportResource, Command::StopEditor}));
}

TEST_F(ExchangeCommands, AnImportWaitsForAHubThatIsJustStarting) {
    std::function<void(bool)> answer;
    int stops = 0;
    // The start and sendImport callbacks are left empty, since this test does not get far enough
    // to need them.
    ImportResourceDialog dialog({.task = {},
                                 .awaitHub = [&](auto then) { answer = std::move(then); },
                                 .stop = [&] { ++stops; },
                                 .start = {},
                                 .sendImport = {}},
                                nullptr);
    QPushButton& start = child<QPushButton>(dialog, "startButton");
    // The first round answers that the hub was not reached: the button comes back and nothing is
    // stopped. The second round reaches it, and only then is stop called. The dialog is not shown,
    // so isHidden is asked, which tells whether the button itself was hidden.
    for (const bool reached : {false, true}) {
        start.click();
        EXPECT_EQ(stops, 0);
        answer(reached);
        EXPECT_EQ(start.isHidden(), reached);
    }
    EXPECT_EQ(stops, 1);
}

TEST_F(ExchangeCommands, AnImportThatTheOtherEditorRefusesIsNotTakenForOneWithoutNewIds) {
    for (const bool succeeds : {true, false}) {
        onNextDialog([&](QDialog& dialog) {
            child<QPushButton>(dialog, "startButton").click();
            link.receive(peer::kHub, Command::TextComposerStopped);
            link.receive(peer::kHub, Command::TextComposerStarted);
            // Both answers carry no new ids. They differ in the success flag alone, which decides
            // between an empty map and no value.
            link.receive(peer::kTextComposer, Command::ResourceImported, importAnswer({}, succeeds));
        });
        const auto ids = LinkedBaseEditors(bench()).importTexts("text.xml", {}, BaseEditors::Source::Base);
        EXPECT_EQ(ids.has_value(), succeeds);
    }
}

} // namespace

} // namespace tessarine::level
