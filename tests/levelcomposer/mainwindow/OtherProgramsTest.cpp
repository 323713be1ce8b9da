#include "common/desktop/GameFolder.h"
#include "common/environment/Folders.h"
#include "common/formats/xml/XmlElement.h"
#include "common/link/SignOfLife.h"
#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "project/storage/elements/DebuggerDump.h"
#include "tests/levelcomposer/mainwindow/WindowTest.h"
#include "tests/support/panels/PanelRig.h"
#include "tests/support/qt/OtherProcess.h"

#include <QGuiApplication>
#include <QJsonArray>
#include <QSignalSpy>
#include <QStatusBar>

#include <cstdlib>

namespace tessarine::level {

namespace {

using Link = WindowTest;

/// Stands in for the Viewer. Notes the project that it is to play, and plays until it is closed.
const test::OtherProcess::Part play("viewer", [](const QStringList& arguments) -> std::shared_ptr<void> {
    QWidget game;
    game.show();
    QFile played(QCoreApplication::applicationDirPath() + "/played");
    EXPECT_TRUE(played.open(QIODevice::Append) && played.write(arguments.value(1).toUtf8() + '\n') > 0);
    played.close();
    std::_Exit(QCoreApplication::exec());
});

TEST_F(Link, DangerousCommandsAreTakenOnlyFromTheirSenders) {
    const QSignalSpy stops(&bench().link, &EditorDataTransfer::stopRequest);
    const QSignalSpy exports(&bench().link, &EditorDataTransfer::endExport);
    for (const Command command :
         {Command::StopEditor, Command::RegisterFailed, Command::ReadMode, Command::EndExport, Command::Register})
        link.receive(peer::kViewer, command, kReadOnlyNotice);
    EXPECT_TRUE(stops.isEmpty() && exports.isEmpty() && storage.isOpen() && !project.isReadMode());

    link.receive(peer::kHub, Command::RegisterFailed, "Project is already opened!");
    EXPECT_EQ(prompts.shown.back().title, "Project not registred on server");
    EXPECT_FALSE(storage.isOpen());
}

TEST_F(Link, ALateRefusalLetsTheUserKeepUnsavedChanges) {
    ASSERT_TRUE(makeFolder(folder / "Mine"));
    moveObject("5");
    // The first file dialog is cancelled.
    files.answers << QString() << folder / "Mine/farm.ridova";
    onNextDialog([](QDialog& dialog) { dialog.accept(); });
    prompts.answers = {Answer::Yes, Answer::Yes};
    link.receive(peer::kHub, Command::RegisterFailed, "Project is already opened!");
    EXPECT_EQ(link.folder, folder / "Mine");
    EXPECT_EQ(object().value("x"), "5");
    EXPECT_NE(savedX(), "5");

    moveObject("6");
    prompts.answers = {Answer::No};
    link.receive(peer::kHub, Command::RegisterFailed, "Project is already opened!");
    EXPECT_FALSE(storage.isOpen());
}

TEST_F(Link, TheHubsEndWaitsForACommandThatIsUnderWay) {
    moveObject("5");
    {
        const Project::Command waitingForALock(project);
        emit link.stopRequest();
        EXPECT_TRUE(prompts.shown.empty());
    }
    EXPECT_TRUE(test::waitUntil([&] { return prompts.said(message(Message::ProjectNotSaved)); }));
}

TEST_F(Link, WhatOnlyALevelFileListsCountsAsUsed) {
    addObject(addScene(addScreen("levels"), "scene"), "levels", "list", {{"configFile", "levels.json"}});
    saveAndOpen();
    ASSERT_TRUE(writeFile(storage.getProjectDir() + "/levels.json", R"({"levels": [{"file": "1.json"}]})"));
    ASSERT_TRUE(
        writeFile(storage.getProjectDir() + "/1.json", R"({"res": {"images": [70], "sounds": [71], "texts": [72]}})"));
    link.receive(peer::kAssetComposer, Command::CheckUsage);
    const QJsonArray used = link.sent.back().params.toArray();
    EXPECT_TRUE(used.contains(70) && used.contains(71));
    link.receive(peer::kTextComposer, Command::CheckUsage);
    EXPECT_TRUE(link.sent.back().params.toArray().contains(72));
}

TEST_F(Link, WhatOnlyATextShowsOrSpeaksCountsAsUsed) {
    storage.resources().textLocation = {storage.getProjectDir(), "words"};
    ASSERT_TRUE(writeFile(storage.resources().textBaseFile(),
                          R"(<p><ts><t iid="5" n="t" rid="80,81" tps="0,1"><l n="en" r="82"/></t></ts></p>)"));
    link.receive(peer::kAssetComposer, Command::CheckUsage);
    const QJsonArray used = link.sent.back().params.toArray();
    EXPECT_TRUE(used.contains(80) && used.contains(81) && used.contains(82));
}

TEST_F(Link, AFontThatTheGamesSettingsNameCountsAsUsed) {
    ASSERT_TRUE(writeFile(storage.getProjectDir() + "/app.icf", "[Fonts]\nfont_3=main\n"));
    storage.resources().base.fonts[90].fntid = 3;
    storage.resources().base.fonts[91].fntid = 4;
    link.receive(peer::kAssetComposer, Command::CheckUsage);
    const QJsonArray used = link.sent.back().params.toArray();
    EXPECT_TRUE(used.contains(90) && !used.contains(91));
}

TEST_F(Link, ThePicturesOfTheLoadingScreenCountAsUsed) {
    ASSERT_TRUE(writeFile(storage.getProjectDir() + "/app.icf",
                          "[Progress]\nactivity=61\nfirstBg=62\nfirstBar=63\nusualBg=-1\nusualBar=64\n"));
    link.receive(peer::kAssetComposer, Command::CheckUsage);
    for (const int id : {61, 62, 63, 64})
        EXPECT_TRUE(link.sent.back().params.toArray().contains(id)) << id;
}

TEST_F(Link, WhatIsStillBeingTypedCountsAsUsed) {
    QObject::connect(&project, &Project::pendingEditsNeeded, [this] { object().changeProperty("res", "70"); });
    link.receive(peer::kAssetComposer, Command::CheckUsage);
    EXPECT_TRUE(link.sent.back().params.toArray().contains(70));
}

TEST_F(Link, WhatTheSavedGameShowsCountsAsUsedUntilAChangeIsSaved) {
    ASSERT_TRUE(writeFile(storage.getProjectDir() + "/levels.json", R"({"levels": [{"file": "1.json"}]})"));
    ASSERT_TRUE(writeFile(storage.getProjectDir() + "/1.json", R"({"res": {"images": [71]}})"));
    SceneObject& list = addObject(addScene(addScreen("levels"), "scene"), "levels", "list",
                                  {{"configFile", "levels.json"}, {"res", "999"}});
    const int listId = list.id();
    saveAndOpen();
    prompts.shown.clear();
    layout().findObject(listId)->changeProperty("configFile", "");
    for (const bool isSaved : {false, true}) {
        link.receive(peer::kAssetComposer, Command::CheckUsage);
        EXPECT_EQ(link.sent.back().params.toArray().contains(71), !isSaved);
        EXPECT_TRUE(prompts.shown.empty()) << "that a picture is missing was told when the project was opened";
        trigger(Action::SaveProject);
        prompts.shown.clear();
    }
}

TEST_F(Link, NobodyIsToldWhatIsUsedWhileACheckoutIsUnread) {
    ASSERT_TRUE(writeFile(path, *readFile(path) + "<!-- Bob's -->"));
    for (const QString& asker : {peer::kAssetComposer, peer::kTextComposer}) {
        link.receive(asker, Command::CheckUsage);
        const LinkMessage refusal{"LC", asker, Command::ShowError, message(Message::UnworkedChanges) + '\n' + path};
        EXPECT_EQ(link.sent.back(), refusal);
    }
    EXPECT_FALSE(link.hasSent(Command::CheckResourceUsage));
}

TEST_F(Link, PicturesThatAreDroppedTogetherTakeOneUndo) {
    const Scene& scene = *layout().getScreens().last()->getScenes().first();
    project.selectById(objectId);
    const QString base = storage.resources().resourceLocation.baseName;
    EXPECT_TRUE(test::dropOn(bench().scene.state().canvas, {300, 300},
                             *test::resourceDrag(DraggedType::Image, {imageId, imageId, imageId}, base)));
    EXPECT_EQ(scene.childCount(), 4);
    project.undo();
    EXPECT_EQ(scene.childCount(), 1);
}

TEST_F(Link, AnswersUsageAndUnknownCommands) {
    // The number of a screen may also be that of an unused picture.
    addObject(addScene(addScreen("Third"), "Stage"), "button", "door", {{"scr", "77"}});
    link.sent.clear();
    link.receive(peer::kAssetComposer, Command::CheckUsage);
    link.receive(peer::kTextComposer, Command::CheckUsage);
    link.receive(peer::kHub, Command::ShowError);
    link.receive(peer::kHub, Command::Ping);
    const std::vector<LinkMessage> expected{{"LC", "AC", Command::CheckResourceUsage, QJsonArray{imageId}},
                                            {"LC", "TC", Command::CheckResourceUsage, QJsonArray{}},
                                            {"LC", "SR", Command::UndefinedCommand, 27}};
    EXPECT_EQ(link.sent, expected);
}

TEST_F(Link, ABaseThatIsSavedAfterTheUserHasComeBackIsStillTakenIn) {
    window.show();
    window.activateWindow();
    ASSERT_TRUE(test::waitUntil([] { return QGuiApplication::applicationState() == Qt::ApplicationActive; }));
    const QString base = storage.resources().resourceBaseFile();
    ASSERT_TRUE(writeFile(base, readFile(base)->replace("cw=\"100\"", "cw=\"64\"")));
    link.receive(peer::kAssetComposer, Command::AssetComposerSave, false);
    EXPECT_EQ(object().value("w"), "64");
}

TEST_F(Link, PassesOnTheIdsOfAnImport) {
    std::pair<std::optional<IdMap>, int> result;
    QObject::connect(&bench().link, &EditorDataTransfer::assetComposerEndImport,
                     [&](const std::optional<IdMap>& ids, int config) {
                         result = {ids, config};
                     });
    link.receive(peer::kAssetComposer, Command::ResourceImported,
                 QJsonObject{{"idArray", "1;2"}, {"valueArray", "10;20"}, {"cfgID", "17"}});
    EXPECT_EQ(result, std::pair(std::optional(IdMap{{1, 10}, {2, 20}}), 17));
}

TEST_F(Link, NothingIsSavedOrRunWhileAViewerPlays) {
    link.receive(peer::kHub, Command::ViewerStarted);
    EXPECT_FALSE(isEnabled(Action::SaveProject) || isEnabled(Action::RunViewer) || session.saveEntireProject());
    bench().panelContext.host.saveProject();
    EXPECT_TRUE(prompts.said("cannot be saved while the Viewer"));
    link.receive(peer::kHub, Command::ViewerStopped);
    EXPECT_TRUE(isEnabled(Action::SaveProject) && isEnabled(Action::RunViewer));
}

TEST_F(Link, LosingTheHubEndsTheModesThatItBegan) {
    link.receive(peer::kHub, Command::ReadMode);
    link.receive(peer::kHub, Command::ViewerStarted);
    emit link.unavailable();
    EXPECT_TRUE(isEnabled(Action::SaveProject) && session.saveEntireProject());

    // Nor does another hub know of them.
    link.receive(peer::kHub, Command::ReadMode);
    link.receive(peer::kHub, Command::ViewerStarted);
    link.receive(peer::kHub, Command::Register);
    EXPECT_TRUE(session.saveEntireProject());
}

TEST_F(Link, DeletingTheTemporaryDataLeavesNothingOfAPlayedGame) {
    const QString data = fromPath(gameFolder(kOrganisationName, "Game"));
    for (const char* file : {"/options.xml", "/options.bak", "/obj_7.xml", "/p341_3_4_0_0.puz"})
        ASSERT_TRUE(writeFile(data + file, "<obj/>"));
    prompts.answers = {Answer::Yes};
    trigger(Action::DeleteTempData);
    EXPECT_TRUE(QDir(data).isEmpty());
}

TEST_F(Link, ExportIsToldWhichLayoutIsShown) {
    project.changeLayout(&project.addLayout(std::make_unique<Layout>(document.context(), "Other", LayoutVariant{2})));
    settings.editor.defaultExportDir = folder.path();
    trigger(Action::SaveProject);
    onNextDialog([](QDialog& dialog) { dialog.done(QDialog::Accepted); });
    trigger(Action::ExportProject);
    const QStringList arguments = link.sent.back().params["args"].toVariant().toStringList();
    EXPECT_EQ(arguments.value(arguments.indexOf("CurrentLayoutName") + 1), "Other");
}

TEST_F(Link, AViewerThatEndsDuringACancelledCloseIsNotWaitedFor) {
    moveObject("5");
    link.receive(peer::kHub, Command::ViewerStarted);
    const QObject whileAsking;
    QObject::connect(&project, &Project::pendingEditsNeeded, &whileAsking,
                     [this] { link.receive(peer::kHub, Command::ViewerStopped); });
    prompts.answers = {Answer::Cancel};
    EXPECT_FALSE(session.closeProject());
    EXPECT_FALSE(session.isViewerMode());
}

TEST_F(Link, TellsOfAProgramThatFailedAndWhatABuildLacksButNotOfAnAbsentProgram) {
    link.receive(peer::kHub, Command::ShowError, "TextComposer" + kAbsenceNotice);
    EXPECT_TRUE(prompts.shown.empty());
    link.receive(peer::kHub, Command::ShowError, "The export has failed");
    EXPECT_TRUE(prompts.said("The export has failed"));
    link.receive(peer::kExport, Command::ShowError, "The build lacks them");
    EXPECT_TRUE(prompts.said("The build lacks them"));
}

TEST_F(Link, OtherEditorsStartThroughTheHubOrElseDirectly) {
    trigger(Action::RunAssetComposer);
    EXPECT_EQ(link.sent.back().params["args"], QJsonValue(QJsonArray{path, "-1", "0", "id=-1"}));

    link.disconnectFromProject();
    bench().editors.callTextComposer(12);
    bench().editors.callTextComposer(12);
    ASSERT_EQ(starter.calls.size(), 1u);
    EXPECT_EQ(starter.calls[0].arguments, (QStringList{folder / "Game/text.xml", "-1", "0", "id=12"}));

    storage.resources().textLocation = {folder.path(), "sharedByProjects"};
    bench().editors.callTextComposer(12);
    ASSERT_EQ(starter.calls.size(), 2u);
    EXPECT_EQ(starter.calls[1].arguments, (QStringList{path, "-1", "0", "id=12"}));

    const SignOfLife behindABusyHub(peer::kAssetComposer, storage.getProjectDir());
    bench().editors.callAssetComposer();
    EXPECT_EQ(starter.calls.size(), 2u);
}

TEST_F(Link, TheViewerGetsTheCurrentScreenOnceAssetComposerHasSaved) {
    setToolsDir(folder.path());
    trigger(Action::RunViewerBat);
    EXPECT_TRUE(prompts.said("Select screen first!"));

    project.selectById(objectId);
    link.receive(peer::kAssetComposer, Command::AssetComposerSave, true);
    onNextDialog([](QDialog& dialog) { dialog.reject(); });
    trigger(Action::RunViewerBat);
    EXPECT_TRUE(starter.calls.empty());

    onNextDialog([&](QDialog&) { link.receive(peer::kAssetComposer, Command::AssetComposerSave, false); });
    trigger(Action::RunViewerBat);
    ASSERT_EQ(starter.calls.size(), 1u);
    EXPECT_TRUE(QFileInfo(starter.calls[0].program).isExecutable());
    EXPECT_EQ(starter.calls[0].arguments.join(' '),
              "--dir " + folder / "Game" +
                  " --scr 1 --lay 0 --debugger_host 127.0.0.1 --debugger_port 49153 --runner editor");

    link.receive(peer::kAssetComposer, Command::AssetComposerSave, true);
    onNextDialog([&](QDialog&) { link.receive(peer::kHub, Command::AssetComposerStopped); });
    trigger(Action::RunViewerBat);
    EXPECT_EQ(starter.calls.size(), 2u);
}

TEST_F(Link, UnsavedWorkOfOtherEditorsIsOfferedToBeSavedBeforeSomebodyReadsTheFiles) {
    setToolsDir(folder.path());
    project.selectById(objectId);
    link.workOf = {{peer::kTextComposer, true}, {peer::kAssetComposer, false}};
    prompts.answers = {Answer::Cancel, Answer::Cancel, Answer::No, Answer::Yes};
    trigger(Action::ExportProject);
    trigger(Action::RunViewerBat);
    EXPECT_TRUE(prompts.said("unsaved work in TextComposer.") && starter.calls.empty());
    trigger(Action::RunViewerBat);
    EXPECT_TRUE(starter.calls.size() == 1 && link.workOf[peer::kTextComposer] == true);
    trigger(Action::RunViewerBat);
    EXPECT_TRUE(starter.calls.size() == 2 && link.workOf[peer::kTextComposer] == false);

    // One that hangs.
    link.workOf[peer::kAssetComposer].reset();
    prompts.answers = {Answer::No, Answer::Yes};
    trigger(Action::RunViewerBat);
    EXPECT_TRUE(prompts.said("AssetComposer does not answer") && starter.calls.size() == 2);
    trigger(Action::RunViewerBat);
    EXPECT_EQ(starter.calls.size(), 3U);
}

TEST_F(Link, WhoSharesAProjectOrHasLostTheHubLearnsThatOtherEditorsMayHoldUnsavedWork) {
    setToolsDir(folder.path());
    const SignOfLife textComposer(peer::kTextComposer, storage.getProjectDir());
    for (const std::size_t played : {1U, 2U}) {
        if (played == 1)
            link.disconnectFromProject();
        else
            trigger(Action::SaveProjectSplit);
        window.statusBar()->clearMessage();
        prompts.shown.clear();
        project.selectById(objectId);
        trigger(Action::RunViewerBat);
        EXPECT_EQ(starter.calls.size(), played);
        EXPECT_TRUE(window.statusBar()->currentMessage().contains("unsaved in TextComposer"));

        prompts.answers = {Answer::No};
        trigger(Action::ExportProject);
        EXPECT_TRUE(prompts.said("not saved in TextComposer"));
    }
}

TEST_F(Link, TheGameOfAnotherProjectMakesRoomForThisOnes) {
    ASSERT_TRUE(QFile::copy(QCoreApplication::applicationFilePath(), folder / programFileName(Program::Viewer)) &&
                findViewerDir(folder.path(), {}));
    const auto played = [&] { return QString(folder.read("played")).split('\n', Qt::SkipEmptyParts); };
    project.selectById(objectId);
    trigger(Action::RunViewer);
    ASSERT_TRUE(test::waitUntil([&] { return played().size() == 1; }));
    trigger(Action::RunViewer);

    createProject("Other");
    const int screen = addScreen("Third").id();
    saveAndOpen();
    project.selectById(screen);
    trigger(Action::RunViewer);
    EXPECT_TRUE(test::waitUntil([&] { return played().size() == 2; }));
    EXPECT_THAT(played(), testing::ElementsAre(folder / "Game", folder / "Other"));
}

TEST_F(Link, ADebuggerDumpShowsDeclaredAndActualValues) {
    XmlElement machine("machine");
    machine.setAttribute("id", 3);
    machine.setAttribute("a", 1);
    machine.append("st").setAttribute("id", "idle");
    const auto dumped = parseDebuggerObject(document.context(), machine);
    EXPECT_EQ(dumped->id(), -3);
    EXPECT_EQ(dumped->states().size(), 1u);
    EXPECT_EQ(parseDebuggerStates(document.context(), machine, {{"a", 5}, {"b", 7}}, "T")->properties(),
              (PropertyList{{"id", "state 3 at T"}, {"a", "1 (5)"}, {"b", "7"}}));
}

} // namespace

} // namespace tessarine::level
