/*
 * Follows a project through the main window: opening, saving, reopening, closing and sharing it.
 * Tests trigger actions or call session, with the user's replies queued in prompts.answers
 * beforehand, then compare the document, the storage and the files on disk. Colleagues are played
 * by a second TestEditor or by rewriting files behind the editor's back, and link records what is
 * sent to the other programs. Two tests at the end check plain functions without a window.
 */
#include "tests/levelcomposer/mainwindow/WindowTest.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/panels/BrowserGestures.h"

#include "common/environment/BuildStamp.h"
#include "common/link/SignOfLife.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/sceneview/RenderWidget.h"

#include <QInputDialog>
#include <QListWidget>
#include <QTest>

namespace tessarine::level {

namespace {

using Session = WindowTest;

TEST_F(Session, AnOpenedProjectIsTitledRegisteredAndRemembered) {
    // The "[*]" is where Qt puts its mark for unsaved changes; windowTitle() returns it as
    // written.
    EXPECT_EQ(window.windowTitle(), "[*]Game Level Composer build: " + buildStamp() + " -(single-user) " + path);
    EXPECT_EQ(link.folder, folder / "Game");
    // Read back from the stored settings, not from memory. value(0) gives an empty string for an
    // empty list, so a missing entry fails the comparison and does not crash.
    EXPECT_EQ(openSettings(Program::LevelComposer, settings.editor.buildSuffix())
                  ->value("recent_projects")
                  .toStringList()
                  .value(0),
              QDir::toNativeSeparators(path));

    trigger(Action::CloseProject);
    EXPECT_EQ(window.windowTitle(), "[*]Level Composer build: " + buildStamp());
    // The stamp pads a day below ten with a space, hence the blank in the day's first place.
    EXPECT_THAT(buildStamp().toStdString(),
                testing::MatchesRegex("[A-Z][a-z]{2} [A-Z][a-z]{2} [ 1-3][0-9] [0-9:]{8} 2[0-9]{3}"));
    EXPECT_FALSE(link.isRegistered());
    // Both actions have to be disabled; either one being enabled fails the check.
    EXPECT_FALSE(isEnabled(Action::SaveProject) || isEnabled(Action::RunViewer));
}

TEST_F(Session, AnOpenedProjectShowsItsFirstScreen) {
    ASSERT_TRUE(session.openProject(path));
    ASSERT_NE(document.currentScreen(), nullptr);
    EXPECT_EQ(document.currentScreen()->id(), document.folderTree().getScreenIDs().first());
}

TEST_F(Session, ReopenShowsWhatWasSavedAndKeepsTheSelection) {
    project.selectById(objectId);
    // The 5 is saved and the 6 is not. Answering No to saving gives up the 6, so the reopened
    // project shows 5 again.
    moveObject("5");
    EXPECT_TRUE(window.isWindowModified());
    trigger(Action::SaveProject);
    moveObject("6");
    prompts.answers = {Answer::No};
    trigger(Action::ReopenProject);
    EXPECT_EQ(object().value("x"), "5");
    // Reopening reads the objects anew, so the selection has to point to the object as it is now.
    EXPECT_EQ(project.selectedObject(), &object());
}

TEST_F(Session, ReopenStaysInTheLayoutForAsLongAsTheFilesHaveIt) {
    const auto addLayout = [&](const char* name) {
        return &project.addLayout(std::make_unique<Layout>(document.context(), name, layout().variant()));
    };
    Layout* second = addLayout("Second");
    // Saved before the switch, so the files know Second and reopening can return to it.
    trigger(Action::SaveProject);
    project.changeLayout(second);
    trigger(Action::ReopenProject);
    EXPECT_EQ(layout().getName(), "Second");
    EXPECT_NE(document.currentScreen(), nullptr);

    // Third is never saved. Answering No drops it, and the user is told that the layout in use is
    // gone.
    project.changeLayout(addLayout("Third"));
    prompts.answers = {Answer::No};
    trigger(Action::ReopenProject);
    EXPECT_TRUE(prompts.said("no longer has the layout \"Third\""));
}

TEST_F(Session, AVersionFromACheckoutIsReplacedOnlyWhenTheUserSaysSo) {
    const QString file = storage.paths().file(storage.paths().layoutFileName(layout().getName()));
    // A comment after the root keeps the file valid but changes its bytes, which is enough to
    // count as somebody else's version.
    const QByteArray theirs = *readFile(file) + "<!-- Ann's -->";
    ASSERT_TRUE(writeFile(file, theirs));
    moveObject("5");
    // The first save is refused and leaves the file alone, the second replaces it.
    prompts.answers = {Answer::No, Answer::Yes};
    EXPECT_FALSE(session.saveEntireProject());
    EXPECT_EQ(*readFile(file), theirs);
    EXPECT_TRUE(session.saveEntireProject());
    EXPECT_EQ(savedX(), "5");

    moveObject("6");
    EXPECT_TRUE(session.saveEntireProject());
    // The third save asks nothing: what the editor wrote itself is now the version it knows, so
    // the count stays at two.
    EXPECT_EQ(prompts.shown.size(), 2U);
}

TEST_F(Session, WhatAColleagueSavesWhileTheProjectOpensIsNotReplacedUnasked) {
    const QString file = storage.paths().file(storage.paths().layoutFileName(layout().getName()));
    const QByteArray theirs = *readFile(file) + "<!-- Ann's -->";
    // layoutsChanged is emitted in the middle of opening, so the file changes after the editor
    // began reading it. The change must still be noticed at the next save.
    const QMetaObject::Connection ann =
        QObject::connect(&document, &ProjectDocument::layoutsChanged, [&] { EXPECT_TRUE(writeFile(file, theirs)); });
    trigger(Action::ReopenProject);
    // Without this, a later layoutsChanged would write the file again and hide whether a save had
    // replaced it.
    QObject::disconnect(ann);
    moveObject("5");
    // An autosave must not disturb the user, so it asks nothing, and the final comparison shows
    // that it did not overwrite the file either.
    session.autosaveEntireProject();
    EXPECT_TRUE(prompts.shown.empty());
    EXPECT_FALSE(session.saveEntireProject());
    EXPECT_EQ(prompts.shown.size(), 1U);
    EXPECT_EQ(*readFile(file), theirs);
}

TEST_F(Session, NoCommandDropsChangesThatWereNotSaved) {
    moveObject("5");
    // Tries every command that leaves the project and checks that it stays open, modified,
    // undoable and registered. The ASSERT returns from the lambda only, so the rest of the test
    // goes on after a failure.
    const auto expectKept = [&](Answer answer) {
        for (const Action action :
             {Action::NewProject, Action::OpenProject, Action::CloseProject, Action::ReopenProject, Action::Exit}) {
            // Set anew for each command, so that an answer one of them left unused does not pass
            // on to the next.
            prompts.answers = {answer};
            files.answers = QStringList{path};
            trigger(action);
            ASSERT_TRUE(storage.isOpen() && document.isModified() && !project.history().undoList().empty() &&
                        link.isRegistered());
        }
    };
    expectKept(Answer::Cancel);
    {
        // While this object lives, writing fails. The user agrees to save, but a failed save has
        // to stop the command just as Cancel does.
        const test::FullDisk full;
        expectKept(Answer::Yes);
        trigger(Action::SaveProjectSplit);
        // A split that could not be written must leave the project in single-user mode.
        EXPECT_FALSE(project.isMultiUser());
    }
    // In read-only mode the save cannot succeed either, so agreeing to it must not let the command
    // drop the changes.
    link.receive(peer::kHub, Command::ReadMode);
    EXPECT_TRUE(window.windowTitle().contains("-(read-only)"));
    expectKept(Answer::Yes);
    EXPECT_EQ(object().value("x"), "5");
}

TEST_F(Session, AnAutosaveLeavesAloneWhatIsBeingTyped) {
    project.selectById(objectId);
    // Gives the autosave something to write besides the field that is being edited.
    object().changeProperty("y", "9");
    window.show();
    ProjectPropertyBrowser& properties = bench().properties;
    // A QPointer turns null when its widget is deleted, so the second ASSERT below shows that the
    // autosave did not close the field.
    const QPointer<QWidget> field = test::click(properties, properties.findRow("x"));
    ASSERT_NE(field, nullptr);
    // Selects the old value, so that typing replaces it. The 12 before the autosave and the 34
    // after it must come out as 1234.
    QTest::keyClick(field, Qt::Key_A, Qt::ControlModifier);
    QTest::keyClicks(field, "12");
    session.autosaveEntireProject();
    EXPECT_FALSE(document.isModified());
    ASSERT_NE(field, nullptr);
    QTest::keyClicks(field, "34");
    QTest::keyClick(field, Qt::Key_Return);
    // Lets events that the Return key left in the queue run before the value is read.
    QCoreApplication::processEvents();
    EXPECT_EQ(object().value("x"), "1234");
}

TEST_F(Session, AFileThatCannotBeOpenedLeavesTheOpenProject) {
    EXPECT_FALSE(session.openProject(folder / "Missing.ridova"));
    // folder.write returns the path of the new file. Its contents break off inside a tag, so this
    // is a failure of parsing, unlike the missing file above.
    EXPECT_FALSE(session.openProject(folder.write("Broken.ridova", "<project")));
    EXPECT_TRUE(prompts.said("File not found!") && prompts.said("Project not open!"));
    EXPECT_EQ(storage.getProjectFilePath(), path);
    EXPECT_TRUE(isEnabled(Action::SaveProject));
}

TEST_F(Session, SaveAsAddsTheSuffixAndMovesTheRegistration) {
    ASSERT_TRUE(makeFolder(folder / "Copy"));
    // Given without a suffix; the file is expected as Copy/Other.ridova.
    files.answers << folder / "Copy/Other";
    onNextDialog([](QDialog& dialog) { dialog.accept(); });
    link.workOf[peer::kTextComposer] = true;
    prompts.answers = {Answer::Yes};
    trigger(Action::SaveProjectAs);
    EXPECT_TRUE(folder.exists("Copy/Other.ridova"));
    EXPECT_EQ(link.folder, folder / "Copy");
    EXPECT_EQ(link.workOf[peer::kTextComposer], false);
    EXPECT_TRUE(link.hasSent(Command::FollowProject));

    // Forgets the messages of the save, so that only those of the next opening are counted.
    link.sent.clear();
    // Stands for a running AssetComposer that has the Game folder open, so it needs no
    // FollowProject. The message to TextComposer must be the only one.
    const SignOfLife colleague(peer::kAssetComposer, folder / "Game");
    ASSERT_TRUE(session.openProject(path));
    EXPECT_THAT(link.sent, testing::Contains(
                               LinkMessage{peer::kLevelComposer, peer::kTextComposer, Command::FollowProject, path}));
    EXPECT_EQ(std::ranges::count(link.sent, Command::FollowProject, &LinkMessage::command), 1)
        << "an AssetComposer that has the first project open keeps it";
}

TEST_F(Session, ASplitProjectIsSharedAndCannotBeLeftInEditMode) {
    trigger(Action::SaveProjectSplit);
    EXPECT_TRUE(window.windowTitle().contains("-(multi-user)"));
    EXPECT_TRUE(folder.exists("Game/projectID"));
    EXPECT_FALSE(isEnabled(Action::SaveProject));

    // The scene is selected first because SaveNetProject works on the selection.
    project.select(object().holdingScene());
    // From here the project is in edit mode, which the loop below relies on. Triggering the same
    // action again at the end writes the 7.
    trigger(Action::SaveNetProject);
    moveObject("7");
    for (const Action action :
         {Action::NewProject, Action::OpenProject, Action::CloseProject, Action::ReopenProject, Action::Exit}) {
        // Cleared for each command, so that every one of them has to give its own warning.
        prompts.shown.clear();
        trigger(action);
        EXPECT_TRUE(prompts.said("edit mode") && project.isInEditMode());
    }
    // The states editor's Save button must not turn the shared files into one.
    bench().panelContext.host.saveProject();
    // Also proves that the save through the host left the project split into files.
    EXPECT_EQ(storage.saveMode(), SaveMode::Split);
    trigger(Action::SaveNetProject);
    EXPECT_EQ(savedX(), "7");
}

TEST_F(Session, TheLastLayoutOfASharedProjectTakesNoScreensAlong) {
    storage.closeProject();
    createProject("Shared", SaveMode::Split, 2);
    addScreen("menu");
    ASSERT_TRUE(storage.saveProject());
    TestEditor colleague(Types::Sample, "Bob");
    // The window has to load both layouts before the colleague deletes one; only then does it
    // offer a list that is out of date.
    ASSERT_TRUE(session.reopenProject() && colleague.storage.openProject(storage.getProjectFilePath()));
    colleague.document.deleteLayout(colleague.document.layoutAt(0));
    ASSERT_TRUE(colleague.storage.saveProject());

    prompts.answers = {Answer::Yes};
    onNextDialog([](QDialog& dialog) {
        // Row 1 is the second layout, the only one left in the files by now. Deleting it is
        // refused because it still has screens.
        child<QListWidget>(dialog, "layoutsListWidget").item(1)->setCheckState(Qt::Checked);
        dialog.accept();
    });
    trigger(Action::DeleteLayout);
    EXPECT_TRUE(prompts.said("please delete them first"));
    // The colleague's deletion has been taken in, while the user's own was not carried out.
    EXPECT_EQ(storage.getLayoutNames(), QStringList("L2_Global_Free"));
}

TEST_F(Session, UpdateTakesInWhatAColleagueHasWritten) {
    trigger(Action::SaveProjectSplit);
    TestEditor colleague(Types::Sample, "Bob");
    ASSERT_TRUE(colleague.storage.openProject(path));
    SceneObject& theirs = *colleague.layout().findObject(objectId);
    theirs.changeProperty("x", "42");
    // Writes just this one scene, as a colleague does who saves part of a split project.
    ASSERT_TRUE(colleague.storage.splitFiles().execSaveScene(colleague.layout(), *theirs.holdingScene()));

    trigger(Action::UpdateProject);
    EXPECT_EQ(object().value("x"), "42");
}

TEST_F(Session, UpdateShowsAPictureInTheSizeThatAnArtistHasGivenIt) {
    trigger(Action::SaveProjectSplit);
    LoadedResources& shown = bench().panelContext.resources;
    ASSERT_EQ(shown.picture(imageId).pixmap.width(), 100);
    QImage picture(200, 50, QImage::Format_RGB32);
    picture.fill(Qt::blue);
    // An artist's change touches two places: the picture's file and the width kept for it in the
    // resource base. Both are changed before the update, which should then show 200 and not 100.
    ASSERT_TRUE(picture.save(storage.resources().shownImagePath(imageId)));
    const QString base = storage.resources().resourceBaseFile();
    ASSERT_TRUE(writeFile(base, readFile(base)->replace("cw=\"100\"", "cw=\"200\"")));

    trigger(Action::UpdateProject);
    QCoreApplication::processEvents();
    EXPECT_EQ(shown.picture(imageId).pixmap.width(), 200);
}

TEST_F(Session, ShowsWhatAnArtistHasPaintedOverAPictureToWhoComesBack) {
    LoadedResources& shown = bench().panelContext.resources;
    // The size stays the same, so the entry in the resource base needs no change and only the
    // pixels differ.
    QImage picture(shown.picture(imageId).pixmap.size(), QImage::Format_RGB32);
    picture.fill(Qt::green);
    ASSERT_TRUE(picture.save(storage.resources().shownImagePath(imageId)));
    // Emitted by hand to play the user returning to the editor, which is when changed pictures are
    // looked for.
    emit qApp->applicationStateChanged(Qt::ApplicationActive);
    EXPECT_EQ(shown.picture(imageId).pixmap.toImage().pixelColor(5, 5), QColor(Qt::green));
}

TEST_F(Session, TheFilesFollowAChangeOfTheWorkMode) {
    for (const auto& [workMode, saveMode] :
         {std::pair(WorkMode::MultiUser, SaveMode::Split), {WorkMode::SingleUser, SaveMode::OneFile}}) {
        settings.setWorkMode(workMode);
        // Changing the setting does not convert the files; this call does. The second round starts
        // from the split project that the first one left.
        session.followWorkMode();
        EXPECT_EQ(storage.saveMode(), saveMode);
        EXPECT_EQ(settings.editor.workMode, workMode);
    }
    // Neither conversion may ask the user or report anything.
    EXPECT_EQ(prompts.texts(), QStringList());
}

TEST_F(Session, AChangedScriptMarksTheProject) {
    // The script folder has to exist when the project is opened, so that the file added afterwards
    // is noticed.
    folder.write("Game/script/a.lua", "");
    trigger(Action::ReopenProject);
    folder.write("Game/script/b.lua", "return 1");
    // News of a changed file arrives some time after the write, so the test waits for it.
    EXPECT_TRUE(test::waitUntil([&] { return document.isModified(); }));
}

TEST_F(Session, ACommentIsAChangeOfItsItem) {
    project.selectById(objectId);
    // Putting the item's comment into the field on selection must not count as an edit.
    EXPECT_FALSE(document.isModified());
    child<QPlainTextEdit>(window, "commentEdit").setPlainText("bounces");
    trigger(Action::SaveProject);
    trigger(Action::ReopenProject);
    auto& comment = child<QPlainTextEdit>(window, "commentEdit");
    EXPECT_EQ(comment.toPlainText(), "bounces");

    // A change of another kind, placed before the typing, shows how far one undo goes.
    moveObject("7");
    // Three changes in a row become one undo step: undo goes straight back to "bounces" and leaves
    // x at 7, and redo brings back the last text.
    for (const char* text : {"bounces o", "bounces of", "bounces off"})
        comment.setPlainText(text);
    ASSERT_TRUE(project.undo());
    EXPECT_EQ(comment.toPlainText() + object().value("x"), "bounces7");
    ASSERT_TRUE(project.redo());
    EXPECT_EQ(object().getComment(), "bounces off");

    project.select(project.layoutModelIndex());
    EXPECT_TRUE(child<QPlainTextEdit>(window, "commentEdit").isReadOnly()) << "the files have no place for it";
}

TEST_F(Session, ObjectsFollowAnImageThatChangesInTheBase) {
    const Layout& other = project.addLayout(std::make_unique<Layout>(document.context(), "Other", LayoutVariant{2}));
    trigger(Action::SaveProject);
    project.selectById(objectId);
    // Deleted before the base changes, so the object is held only by the undo history during the
    // update. When undo brings it back, it must have the new size and pivot.
    ASSERT_TRUE(TreeEditor(project).deleteItem(project.currentIndex()));
    const QString base = storage.resources().resourceBaseFile();
    ASSERT_TRUE(writeFile(base, readFile(base)->replace("cw=\"100\"", "cw=\"64\"").replace("px=\"50\"", "px=\"7\"")));

    bench().bases.updateResources();
    ASSERT_TRUE(project.undo());

    // The copy in the layout that is not shown has to follow as well: width 64 and pivot 7 in
    // both.
    for (const SceneObject* shown : {&object(), other.findObject(objectId)})
        EXPECT_EQ(QPoint(shown->value("w").toInt(), shown->getPivotX()), QPoint(64, 7));
    // The deletion was the only step. Following the base must not add one of its own that the user
    // could undo.
    EXPECT_FALSE(project.canUndo());
}

TEST_F(Session, ArtThatCameWithAColleaguesScenesIsNoEdit) {
    trigger(Action::SaveProject);
    // The scenes and the base both arrive with the new pivot, as after fetching a colleague's
    // work. The added line break changes the bytes of each file in any case.
    for (const QString& file : {storage.getProjectFilePath(), storage.resources().resourceBaseFile()})
        ASSERT_TRUE(writeFile(file, readFile(file)->replace("px=\"50\"", "px=\"7\"") + "\n"));
    bench().bases.updateResources();
    EXPECT_EQ(object().getPivotX(), 7);
    EXPECT_FALSE(document.isModified()) << "a save would offer to replace the scenes";
}

TEST_F(Session, ClosingTheWindowAsksAboutAPathThatIsBeingBuilt) {
    project.selectById(objectId);
    // Starts building a path, which is unfinished work that closing would lose. The callback
    // ignores the result, since only the question matters here.
    bench().objectEditors.splineEditor(object(), "1,2", [](const QString&) {});
    prompts.answers = {Answer::No, Answer::Yes};
    // The first answer, No, keeps the window open and the path in progress; the second lets it
    // close.
    EXPECT_FALSE(window.close());
    EXPECT_TRUE(bench().scene.isBuilding());
    EXPECT_TRUE(window.close());
}

TEST_F(Session, AnotherScreenIsShownOnlyOnceAPathThatIsBeingBuiltIsGivenUp) {
    project.selectById(objectId);
    const Screen* shown = document.currentScreen();
    const Screen* other = layout().getScreens().first();
    // Selecting the screen already shown would ask nothing, so the two have to differ.
    ASSERT_NE(shown, other);
    bench().objectEditors.splineEditor(object(), "1,2", [](const QString&) {});
    prompts.answers = {Answer::No, Answer::Yes};
    project.select(other);
    // After No, the refused selection must change neither the path nor the screen.
    EXPECT_TRUE(bench().scene.isBuilding() && document.currentScreen() == shown);
    project.select(other);
    EXPECT_TRUE(!bench().scene.isBuilding() && document.currentScreen() == other);
}

// Takes the window rig alone, without the ready project of the Session tests, so the test has to
// create its own.
struct ShippedTypes : testing::Test, test::WindowRig {};

TEST_F(ShippedTypes, APathGoesToItsObjectThoughASearchHasShownAnotherMeanwhile) {
    createProject();
    Scene& scene = addScene(addScreen("First"), "Stage");
    const int ribbon = addObject(scene, "ribbon", "ribbon", {{"spl1", "10,20"}}).id();
    const int other = addObject(scene, "machine", "other").id();
    saveAndOpen();
    bench().project.selectById(ribbon);
    ProjectPropertyBrowser& panel = bench().properties;
    panel.setCurrentItem(panel.findRow("spl1"), 1);
    // Pressing the row of spl1 starts building a path for the ribbon, and the click on the canvas
    // then changes it.
    panel.pressCurrentRow();
    emit bench().scene.state().canvas.mousePressed({50, 50});
    emit bench().scene.state().canvas.mouseReleased();
    // The selection moves to the other object before the path is finished. The result must still
    // go to the object the path was begun for, not to the selected one.
    bench().project.selectById(other);
    window.findChild<QAction*>("actionStopSplineBuildingWithSave")->trigger();
    EXPECT_NE(layout().findObject(ribbon)->value("spl1"), "10,20");
}

TEST_F(Session, OpeningTellsOfAllMissingPicturesAtOnce) {
    Scene& scene = addScene(addScreen("Third"), "Meadow");
    // Picture 77 is used twice but has to be named once, and both missing ids must come in a
    // single message.
    for (const char* picture : {"77", "78", "77"})
        addObject(scene, "image", "flower", {{"res", picture}});
    // Earlier messages are dropped, so that only those of opening are looked at.
    prompts.shown.clear();
    saveAndOpen();
    EXPECT_EQ(prompts.texts().filter("Image resource"),
              QStringList("Image resource (id=77) not found!\nImage resource (id=78) not found!"));
}

TEST_F(Session, DependencesCanBeFoundOnlyOfASceneOrObject) {
    project.selectById(objectId);
    EXPECT_TRUE(isEnabled(Action::FindObjectDependences));
    project.select(document.currentScreen());
    EXPECT_FALSE(isEnabled(Action::FindObjectDependences));
}

TEST_F(Session, WhatTakesOneObjectWaitsWhileSeveralAreSelected) {
    addObject(*object().holdingScene(), "image", "another");
    saveAndOpen();
    // The single selection comes first to show that the actions can be enabled at all; otherwise
    // the second round would prove nothing.
    for (const bool several : {false, true}) {
        project.selectById(objectId);
        // Adds the neighbour in row 1 to the selection. This works only while the current object
        // is not itself in that row.
        if (several)
            project.selectionModel().select(project.currentIndex().siblingAtRow(1), QItemSelectionModel::Select);
        for (const Action action : {Action::ExportItem, Action::ToggleEveryStateBreakpoint, Action::RequestDebugData,
                                    Action::DebuggerHighlightObject})
            EXPECT_EQ(isEnabled(action), !several) << bench().actions[action]->text();
        EXPECT_EQ(bench().scene.commands().setSourcePosition->isEnabled(), !several);
    }
}

TEST(ProjectUpdater, RetriesEverSoonerDownToTheMinimum) {
    QList<int> waits;
    // The loop replaces seconds before using it, so the starting 60 is not listed. Each wait is
    // half the last in whole numbers: 30, 15, 7. Half of 7 is 3, which is raised to the minimum of
    // 5, and from 5 no further wait is given, which ends the loop.
    for (std::optional<int> seconds = 60; (seconds = retryInterval(*seconds, 5));)
        waits << *seconds;
    EXPECT_EQ(waits, (QList<int>{30, 15, 7, 5}));
}

TEST(WindowState, ExportNeedsAWholeProjectThatNobodyElseUses) {
    // Flags that are not named keep their defaults. Viewer mode and lost scenes rule out an export
    // in a single-user project but not in a multi-user one, where the presence of other users
    // does.
    const std::pair<WindowState, bool> cases[] = {
        {{.ready = true}, true},
        {{.ready = true, .viewerMode = true}, false},
        {{.ready = true, .hasLostScenes = true}, false},
        {{.ready = true, .readMode = true}, false},
        {{.ready = true, .multiUser = true, .viewerMode = true, .hasLostScenes = true}, true},
        {{.ready = true, .multiUser = true, .hasOtherUsers = true}, false},
    };
    for (const auto& [state, expected] : cases)
        EXPECT_EQ(isMet(Needs::Exportable, state), expected);
    // The name is what stands between the first underscore and the suffix, so later underscores
    // stay. A file name without an underscore gives "unknown user".
    EXPECT_EQ(usersInfoText({"7_Ann_Lee.user", "x.user"}), "Ann_Lee\nunknown user");
}

} // namespace

} // namespace tessarine::level
