/*
 * Runs the real AssetComposer window and checks the tree, the XML nodes, the files on disk and the
 * prompts after each act. A test fills a project through `AssetProject`, stores it with `open`,
 * and from then on works on the items that the session has read. Answers to questions and file
 * choosers are laid out before the act that asks for them. `link.receive` plays the part of the
 * other programs, and `link.sent` shows what they were told. What the window does later, from its
 * event loop, is awaited with `waitUntil`.
 */
#include "tests/support/assets/AssetProject.h"

#include "assetcomposer/app/TAssetComposer.h"
#include "assetcomposer/app/dialogs/InputDialogs.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "assetcomposer/views/OwnSettings.h"
#include "common/link/ImportAnswer.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/programs/RecordingLink.h"
#include "tests/support/qt/ScriptedFileChooser.h"
#include "tests/support/smallscreen/SmallScreen.h"

#include <QAbstractItemModelTester>
#include <QJsonArray>
#include <QJsonObject>
#include <QLineEdit>
#include <QListWidget>
#include <QMimeData>
#include <QPushButton>
#include <QSignalSpy>
#include <QTableWidget>
#include <QTest>

namespace tessarine::assets {
namespace {

using test::attributesOf;

/// The real window over a project that a test first fills through `AssetProject` and then opens.
struct MainWindowTest : testing::Test, test::AssetProject {
    // The window works with these helpers for as long as it lives, so they are declared before it
    // and destroyed after it.
    test::ScriptedFileChooser files;
    test::RecordingStarter starter;
    test::RecordingLink link{peer::kAssetComposer};
    TAssetComposer window{{prompts, files, clock, starter, link}};
    MainForm& form = window.form();
    ProjectSession& session = window.session();
    // Watches the tree's model through the whole test and aborts at the first inconsistent signal
    // or index, even in tests that check something else.
    QAbstractItemModelTester modelCheck{form.tree.model(), QAbstractItemModelTester::FailureReportingMode::Fatal};
    // Kept as text because `open` gives up `project`, while the tests go on asking for files below
    // its folder.
    const QString projectFolder = project->folder();

    // Stores the bases before the session reads them. The path is taken first, because `project`
    // is null after the reset; later steps go through `session.project()`. Options of the project
    // file are not saved here: a test that needs them on disk calls `saveProjectFile` itself.
    void open(const QString& file = {}) {
        const QString path = file.isEmpty() ? project->projectFile() : file;
        project->saveBases();
        project.reset();
        ASSERT_TRUE(session.openProjectFile(path));
    }

    // Null when no item has exactly this name or when it is of another type. The search is made
    // anew at each call, so it also finds items that a reload has created.
    template <typename Item = TTreeItem>
    Item* item(const QString& name) {
        return dynamic_cast<Item*>(findItem(*session.project(), {.match = TFindParams::Match::Equals, .text = name}));
    }
    // The item must exist and be an `Item`, since the result is dereferenced without a check.
    template <typename Item = TTreeItem>
    Item& select(const QString& name) {
        form.tree.ShowItemInView(item(name));
        return *item<Item>(name);
    }
    QModelIndex indexOf(const QString& name) { return form.tree.projectModel().indexOf(item(name)); }
    // Searches only the panel on show, so a test first selects an item of the kind that has the
    // control. An unknown name would dereference null.
    template <typename Control>
    Control& control(const QString& name) {
        return *form.panels.currentWidget()->findChild<Control*>(name);
    }
    // Qt ignores `trigger` on a disabled action, so without the check a test could pass although
    // nothing was done. The assertion leaves this helper, not the test that calls it.
    void run(Act id) {
        ASSERT_TRUE(form.actions[id].isEnabled()) << form.actions[id].text();
        form.actions[id].trigger();
    }
    // The path is relative to the project's folder, so files of the first base start with "main/".
    bool exists(const QString& path) const { return QFileInfo::exists(projectFolder + '/' + path); }
};

// The content is 10 x 10 at (10, 5) of a 40 x 40 picture. The pivot is counted from the content,
// so its middle is 5, 5. The width on show is the content with a border of 2 on both sides: 10 + 2
// + 2 = 14. The name of the file arrives in lower case.
TEST_F(MainWindowTest, AddsAnImageWithABorderAndGivesItAMask) {
    project->options().vBorder = 2;
    project->saveProjectFile();
    open();
    EXPECT_EQ(OwnSettings().value("transparent_border_size").toInt(), 2);
    select("main");
    files.answers = QStringList{picture("Hero.PNG", {40, 40}, {10, 5, 10, 10})};
    run(Act::AddImages);
    const auto& hero = select<TImageResource>("hero");
    control<QCheckBox>("alphaHitmaskCheckBox").click();

    EXPECT_EQ(attributesOf(hero.node(), "cx cy px py hasmask"), "cx=10 cy=5 px=5 py=5 hasmask=1");
    EXPECT_EQ(control<QSpinBox>("uiImageSizeWidth").value(), 14);
    EXPECT_EQ(QFileInfo(hero.maskPath()).size(), 13);
}

// `WithParamInterface` adds the parameter without a second `testing::Test`, which `MainWindowTest`
// brings already. `SmallScreen` stands before `MainWindowTest`, since bases are constructed in
// this order and the window must find the small screen in place.
struct SmallWindows : testing::WithParamInterface<int>, test::SmallScreen, MainWindowTest {
    SmallWindows() : SmallScreen("AssetComposer", GetParam()) {}
};

// The project gets one resource of each of several kinds, so that many actions have something to
// work on.
TEST_P(SmallWindows, FitTheScreenAndShowTheirTextsWhole) {
    base().addImage(picture("hero.png"));
    base().addAnimation("walk", {picture("1.png")});
    base().addSound(artFile("click.ogg"));
    base().addVideo(artFile("intro.ogv"));
    base().addFont(artFile("font.ttf"));
    base().add3DModel(objModel("box.obj"));
    base().addContainer("ui");
    open();
    window.show();
    // The picture comes last and thus stays selected for the actions below.
    for (const char* name : {"walk", "hero"}) {
        select(name);
        EXPECT_EQ(faultsOf(window), QStringList()) << name;
    }

    // Goes by number from 1 to `About`, so an action added before `About` is tried without a
    // change here.
    for (int id = 1; id <= static_cast<int>(Act::About); ++id) {
        const auto each = static_cast<Act>(id);
        // The file choosers get no files, except for the one act that opens its dialog only for a
        // picture. Leftover answers would otherwise reach the next act.
        files.answers.clear();
        if (each == Act::AddImagesWithParams)
            files.answers << picture("new.png");
        // Closing or leaving would take the project away from the acts that follow.
        if (each != Act::CloseProject && each != Act::Exit && each != Act::OpenDirectory) {
            EXPECT_EQ(faultsDuring([&] { form.actions[each].trigger(); }), QStringList());
        }
    }
    // Guards against a loop that finds no faults because hardly anything opened.
    EXPECT_GE(seen().size(), 14) << seen().join(", ");
}

// The whole test runs twice, once for each value.
INSTANTIATE_TEST_SUITE_P(WithPoints, SmallWindows, testing::Values(10, 14));

// Follows one picture through a cut and two pastes. The typed name " Icons " loses its blanks and
// capitals, so the folder is found as "icons" afterwards.
TEST_F(MainWindowTest, RenamesCutsPastesAndConverts) {
    base().addFolder("new")->addImage(picture("b.png"));
    base().addImage(picture("a.png"));
    open();
    ASSERT_TRUE(form.tree.model()->setData(indexOf("new"), " Icons "));
    select("a");
    run(Act::Cut);
    select("main");
    // The picture lies in "main" already, so the paste is refused. The cut must survive this, as
    // the next paste still needs it.
    run(Act::Paste);
    EXPECT_TRUE(prompts.said("\"main\" cannot take these"));
    select("icons");
    run(Act::Paste);
    // A cut can be pasted once; after that there is nothing left to paste.
    EXPECT_FALSE(form.actions[Act::Paste].isEnabled());
    select("icons");
    run(Act::ConvertDirToContainer);

    EXPECT_TRUE(exists("main/icons/a.png"));
    EXPECT_EQ(attributesOf(item<TImageResource>("a")->node(), "dir use"), "dir=icons/ use=0");
    EXPECT_EQ(form.tree.currentTreeItem()->type(), ItemType::Container);
    // A folder that has just become a container starts with this texture size.
    EXPECT_EQ(control<QComboBox>("textureSizeComboBox").currentText(), "1024");
}

// A folder can't go into one that lies within itself, which would cut both off from the tree. The
// same drag is then accepted by an unrelated folder, and the moved item becomes the current one.
TEST_F(MainWindowTest, ADropMovesOnlyIntoAFolderThatAccepts) {
    base().addFolder("outer")->addFolder("inner")->addImage(picture("a.png"));
    base().addFolder("other")->addImage(picture("b.png"));
    open();
    TProjectModel& model = form.tree.projectModel();
    model.setDraggedItems({item("outer")});
    const std::unique_ptr<QMimeData> data(model.mimeData({indexOf("outer")}));

    EXPECT_FALSE(model.dropMimeData(data.get(), Qt::MoveAction, -1, 0, indexOf("inner")));
    EXPECT_TRUE(model.dropMimeData(data.get(), Qt::MoveAction, -1, 0, indexOf("other")));
    EXPECT_EQ(form.tree.currentTreeItem()->path(), "/main/other/outer");
}

// "full" has a picture from a file of the same name, and "outer" holds the dragged item already,
// so both refuse. "free" takes it. "a" is a picture, not a folder, and does not count as refusing.
TEST_F(MainWindowTest, AFolderThatRefusesADropDoesNotPassItOnToItsParent) {
    base().addFolder("full")->addImage(picture("a.png"));
    base().addFolder("free");
    base().addFolder("outer")->addImage(picture("a.png"))->setName("dragged");
    open();
    // Rows in a closed folder have no rectangle, so the positions below need an open tree.
    form.tree.expandAll();
    form.tree.projectModel().setDraggedItems({item("dragged")});
    for (const auto& [name, refuses] : {std::pair("full", true), {"outer", true}, {"free", false}, {"a", false}}) {
        const QRect row = form.tree.visualRect(indexOf(name));
        EXPECT_EQ(form.tree.refusesDropAt(row.center()), refuses) << name;
        // The answer depends on the place within the row: its corner lies beside the name, where
        // the folder is not meant.
        EXPECT_FALSE(form.tree.refusesDropAt(row.topLeft())) << "beside " << name;
    }
}

// The edit is made with "Linux" chosen, so the common value, shown at index 0 of the platforms,
// must stay 0 while Linux keeps 2. The blue text marks a value of the platform's own.
TEST_F(MainWindowTest, AChosenPlatformGetsItsOwnValuesInBlue) {
    base().addContainer("ui");
    open();
    select("ui");
    form.platforms.setCurrentText("Linux");
    auto& quality = control<QComboBox>("qualityComboBox");
    quality.setCurrentIndex(2);

    EXPECT_EQ(quality.palette().color(QPalette::ButtonText), Qt::blue);
    // The first edit of the project leaves this file in its folder.
    EXPECT_TRUE(exists("locked"));
    form.platforms.setCurrentIndex(0);
    EXPECT_EQ(quality.currentIndex(), 0);
    form.platforms.setCurrentText("Linux");
    EXPECT_EQ(quality.currentIndex(), 2);
}

// The second container is added to the selection without making it the current one, so the panel
// still belongs to "one". Quality 3 must reach both. The texture size goes along with it: both end
// at 128, although "one" started with 300.
TEST_F(MainWindowTest, AContainerEditGoesToAllSelectedContainers) {
    base().addContainer("one")->setTextureSize(300);
    base().addContainer("two");
    open();
    select("one");
    form.tree.selectionModel()->select(indexOf("two"), QItemSelectionModel::Select);
    control<QComboBox>("qualityComboBox").setCurrentIndex(3);

    for (const TResourcesContainer* container : session.project()->all<TResourcesContainer>()) {
        EXPECT_EQ(container->quality().value(), 3);
        EXPECT_EQ(container->textureSize().value(), 128);
    }
}

// "Select all" follows the kind of the current item: starting from a sound it takes the sound in
// the folder too, but leaves the picture out. One click on the box then holds for both sounds.
TEST_F(MainWindowTest, SelectAllTakesOneKindAndABoxCountsForAllOfIt) {
    base().addSound(artFile("a.ogg"));
    base().addFolder("sounds")->addSound(artFile("b.ogg"));
    base().addImage(picture("c.png"));
    open();
    form.tree.expandAll();
    select("a");
    form.tree.selectAll();
    EXPECT_EQ(form.tree.selectedItems(), (TreeItems{item("b"), item("a")}));
    control<QCheckBox>("dynamicCheckBox").click();
    for (const TSoundResource* sound : session.project()->all<TSoundResource>())
        EXPECT_TRUE(sound->dynamic().value());
}

// Both controls are set once while two animations are selected. The panel has to write to the
// whole selection, not just to the animation it shows.
TEST_F(MainWindowTest, SetsTheSpeedOfAllSelectedAnimations) {
    for (const char* name : {"walk", "swim"})
        base().addAnimation(name, {picture(QString(name) + ".png")});
    open();
    select("walk");
    form.tree.selectionModel()->select(indexOf("swim"), QItemSelectionModel::Select);
    control<QSpinBox>("uiAnimFPS").setValue(12);
    control<QCheckBox>("uiAnimLooped").click();
    for (const char* name : {"walk", "swim"})
        EXPECT_EQ(attributesOf(item<TAnimationResource>(name)->node(), "loop fps"), "loop=1 fps=12");
}

// Three frames added in both directions give the order 0,1,2,2,1,0. Durations stand beside it
// position by position, so changing the first to 150 leaves the other five at 100.
TEST_F(MainWindowTest, EditsAnAnimationsOrderAndFrames) {
    base().addAnimation("walk", {picture("1.png"), picture("2.png"), picture("3.png")});
    open();
    const auto& walk = select<TAnimationResource>("walk");
    form.panels.animation->frameList().selectAll();
    run(Act::AddFramesToOrderReversed);
    form.panels.animation->orderTable().item(0, 1)->setData(Qt::EditRole, 150U);
    EXPECT_EQ(attributesOf(walk.node(), "frames_order frames_duration"),
              "frames_order=0,1,2,2,1,0 frames_duration=150,100,100,100,100,100");

    form.panels.animation->frameList().setCurrentRow(1, QItemSelectionModel::ClearAndSelect);
    // LevelComposer and TextComposer say what they use.
    QTimer::singleShot(0, [this] {
        link.receive(peer::kLevelComposer, Command::CheckResourceUsage, QJsonArray());
        link.receive(peer::kTextComposer, Command::CheckResourceUsage, QJsonArray{1});
    });
    prompts.answers = {Answer::Yes};
    run(Act::DeleteAnimFiles);
    EXPECT_TRUE(prompts.said("from the disk for good: 1"));
    EXPECT_TRUE(prompts.shown.back().informativeText.endsWith("\n2.png"));
    // Without frame 1 the order 0,1,2,2,1,0 shrinks to 0,2,2,0. The old frame 2 is now number 1,
    // which makes it 0,1,1,0 and leaves four rows in the table.
    EXPECT_EQ(walk.node().attribute("frames_order"), "0,1,1,0");
    EXPECT_EQ(form.panels.animation->orderTable().rowCount(), 4);

    // The player must stop with the project, since the frames it shows go away.
    form.viewer.player().start();
    session.closeProject();
    EXPECT_FALSE(form.viewer.player().playing());
}

// Filling a panel sets its controls, and their signals must not be taken for edits. A spin box at
// Qt's defaults ends at 99 and keeps two decimals, so 150 and 0.125 would come back changed if a
// panel wrote what it shows.
TEST_F(MainWindowTest, SelectingWritesNothing) {
    base().addFont(artFile("font.ttf"))->setFontId(150);
    base().addVideo(artFile("video.ogv"))->setPriority(0.125);
    base().addSound(artFile("sound.ogg"));
    base().addAnimation("walk", {picture("1.png")});
    base().add3DModel(objModel("cube.obj"));
    base().addConfig(artFile("config.json"));
    base().addContainer("ui")->addImage(picture("a.png"));
    open();
    session.project()->firstBase()->setValidExport(true);
    const QByteArray models = folder.read("project/viewer.db");

    // Visits the items one after the other, so the panel of each kind is filled at least once. An
    // edit would make the export invalid or change the file of the models.
    for (TTreeItem* one : session.project()->firstBase()->all<TTreeItem>())
        form.tree.ShowItemInView(one);
    EXPECT_TRUE(session.project()->firstBase()->validExport());
    EXPECT_EQ(folder.read("project/viewer.db"), models);
    EXPECT_EQ(item<TFontResource>("font")->fontId(), 150);
}

// The middle of a width of 101 is 50, and button 9 puts the pivot at the far corner, 101. "No"
// comes first and restores 50, so the second round starts from the same state and "Yes" keeps 101.
TEST_F(MainWindowTest, APivotEditIsKeptOrRestoredAsTheUserSays) {
    base().addImage(picture("a.png", {101, 51}));
    open();
    for (const auto& [answer, expected] : {std::pair(Answer::No, "px=50"), std::pair(Answer::Yes, "px=101")}) {
        const auto& image = select<TImageResource>("a");
        control<QPushButton>("button_pivot_toggle").click();
        control<QPushButton>("button_pivot_9").click();
        EXPECT_EQ(control<QPushButton>("button_pivot_9").styleSheet(), "button_active");
        // Another edit in the midst of moving the pivot must neither settle nor drop it; the
        // question still comes when the image is left.
        control<QCheckBox>("uiImageRotationModeCheckBox").click();
        prompts.answers = {answer};
        select("main");
        EXPECT_EQ(attributesOf(image.node(), "px"), expected);
    }
}

// Saving takes the pivot at 100 without a question, and the user can move it further. "No" then
// leads back to the saved 100, not to the 50 from before the edit.
TEST_F(MainWindowTest, ASaveTakesThePivotOnShowAndLetsTheUserGoOn) {
    base().addImage(picture("a.png", {100, 50}));
    open();
    const auto& image = select<TImageResource>("a");
    control<QPushButton>("button_pivot_toggle").click();
    control<QPushButton>("button_pivot_9").click();
    run(Act::Save);
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("px=\"100\""));
    control<QPushButton>("button_pivot_1").click();
    prompts.answers = {Answer::No};
    select("main");
    EXPECT_EQ(attributesOf(image.node(), "px"), "px=100");

    // Starting to edit without moving anything must not bring up the question on leaving.
    select("a");
    control<QPushButton>("button_pivot_toggle").click();
    prompts.shown.clear();
    select("main");
    EXPECT_THAT(prompts.texts(), testing::IsEmpty()) << "Nothing was changed";
}

// A border typed into the box waits until it is applied. The test goes through the ways in which
// the user can move on: saving, selecting more, leaving, and losing the right to edit.
TEST_F(MainWindowTest, ATypedBorderIsSavedOrAskedAboutButNeverDropped) {
    for (const char* name : {"a.png", "b.png", "c.png"})
        base().addImage(picture(name));
    open();
    const auto borderOf = [this](const char* name) { return item<TImageResource>(name)->frame().bs; };
    const auto type = [this](int size) { control<QSpinBox>("uiBorderSize").setValue(size); };
    select("a");
    type(5);
    // An edit of another setting comes between typing and saving and must not reset the box.
    control<QCheckBox>("dynamicTextureCheckBox").click();
    run(Act::Save);
    EXPECT_EQ(borderOf("a"), 5);
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());

    // The 6 is typed with "a" selected, and then "b" joins the selection. "Yes" on leaving gives
    // the border to both, hence 6 + 6 = 12.
    type(6);
    form.tree.selectionModel()->select(indexOf("b"), QItemSelectionModel::Select);
    // "Yes" answers the question about the 6 here, and "No" is left for the one about the 7 below.
    prompts.answers = {Answer::Yes, Answer::No};
    select("c");
    EXPECT_EQ(borderOf("a") + borderOf("b"), 12) << "It was meant for both";
    // Neither the new image nor its box may inherit the 6 that was just applied.
    EXPECT_EQ(borderOf("c") + control<QSpinBox>("uiBorderSize").value(), 0);

    type(7);
    select("a");
    EXPECT_EQ(borderOf("c"), 0);
    EXPECT_EQ(control<QSpinBox>("uiBorderSize").value(), 6);

    // In read-only mode there is nothing to ask, so the user is told that the 8 is lost and "a"
    // keeps its 6. With the two questions before, that makes three prompts.
    type(8);
    session.setMode(EditMode::ReadOnly);
    select("c");
    EXPECT_TRUE(prompts.said("was not applied"));
    EXPECT_EQ(borderOf("a"), 6);
    EXPECT_EQ(prompts.shown.size(), 3U);
}

// Requests of LevelComposer are carried out at once although a pivot is being edited. They concern
// other resources, so the edit stays open, its button still says "Save", and no question holds up
// the other program.
TEST_F(MainWindowTest, AnImportKeepsLevelComposerWaitingForNoPivotEdit) {
    base().addImage(picture("a.png"));
    const int other = base().addImage(picture("b.png"))->id();
    open();
    select("a");
    control<QPushButton>("button_pivot_toggle").click();
    artFile("s.ogg");
    const QString list = artFile("import.xml", R"(<any><sounds><snd id="7" src="s.ogg"/></sounds></any>)");
    link.receive(peer::kLevelComposer, Command::ImportResource, QJsonObject{{"path", list}});
    EXPECT_TRUE(exists("main/s.ogg"));
    link.receive(peer::kLevelComposer, Command::DeleteResources, QString::number(other));
    EXPECT_EQ(item("b"), nullptr);
    // Lets work that was put off run, so that a question asked late would show up below.
    QCoreApplication::processEvents();
    EXPECT_EQ(control<QPushButton>("button_pivot_toggle").text(), "Save");
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());
}

// Moves the pivot of a single frame and then answers "No". The frame's pivot and its place in the
// picture belong together, so all four numbers are compared.
TEST_F(MainWindowTest, ADiscardedPivotEditOfOneFrameLeavesItInPlace) {
    base().addAnimation("walk", {picture("1.png", {40, 40}, {10, 0, 20, 40})});
    open();
    auto& walk = select<TAnimationResource>("walk");
    const QString before = attributesOf(*walk.node().child("img"), "px py cx cy");
    control<QPushButton>("button_pivot_toggle").click();
    control<QRadioButton>("editFrameCheck").click();
    control<QPushButton>("button_pivot_9").click();
    prompts.answers = {Answer::No};
    select("main");
    // Writes the frames as they are in memory. Otherwise the node might merely still hold its old
    // text while the frame itself had changed.
    walk.writeXml();
    EXPECT_EQ(attributesOf(*walk.node().child("img"), "px py cx cy"), before);
}

// Editing a frame's own pivot holds for the frame on show. Moving the slider to another frame
// falls back to editing the whole animation, so a click meant for one frame can't hit the next.
TEST_F(MainWindowTest, OnlyTheFrameOnShowHasItsOwnPivotEdited) {
    project->options().vBorder = 2;
    base().addAnimation("walk", {picture("1.png", {10, 10}), picture("2.png", {10, 10})});
    open();
    auto& walk = select<TAnimationResource>("walk");
    control<QPushButton>("button_pivot_toggle").click();
    control<QRadioButton>("editFrameCheck").click();
    control<QSlider>("uiAnimSlider").setValue(1);
    EXPECT_TRUE(control<QRadioButton>("editAnimCheck").isChecked());

    control<QRadioButton>("editFrameCheck").click();
    control<QPushButton>("button_pivot_9").click();
    EXPECT_EQ(walk.pivot(), QPoint(10, 10));
    prompts.answers = {Answer::Yes};
    // Clearing the selection leaves the animation just as selecting another item does, so the
    // question comes here too. Afterwards the animation shows its common pivot again.
    form.tree.clearSelection();
    EXPECT_EQ(attributesOf(*walk.node().child("img"), "px py"), "px=10 py=10");
    EXPECT_EQ(walk.pivot(), walk.commonPivot());
}

// Edits the stored base behind the window's back and checks that the session follows, with the
// selection kept on the same item.
TEST_F(MainWindowTest, ReadsWhatAnotherProgramHasChangedMeanwhile) {
    base().addImage(picture("a.png"));
    base().addImage(picture("b.png"));
    // Two folders are called "icons", so after the reload the selection can be right only if it
    // goes by more than the name.
    for (const char* outer : {"game", "menu"})
        base().addFolder(outer)->addFolder("icons")->addImage(picture("c.png"));
    open();
    select("b");
    // Replaces text in the stored file and then tells the window that it was activated, as when
    // the user returns from another program. The reading happens later, so the callers wait for
    // its result.
    const auto comeBackAfter = [&](const QByteArray& from, const QByteArray& to) {
        folder.write("project/main/main.vova", folder.read("project/main/main.vova").replace(from, to));
        QEvent activation(QEvent::WindowActivate);
        QApplication::sendEvent(&window, &activation);
    };
    comeBackAfter("nm=\"b\"", "nm=\"imported\"");
    ASSERT_TRUE(test::waitUntil([&] { return item("imported") != nullptr; }));
    EXPECT_EQ(form.tree.currentTreeItem(), item("imported"));
    form.tree.ShowItemInView(item("menu")->child(0));
    comeBackAfter("nm=\"a\"", "nm=\"also\"");
    ASSERT_TRUE(test::waitUntil([&] { return item("also") != nullptr; }));
    EXPECT_EQ(form.tree.currentTreeItem()->path(), "/main/menu/icons");

    // Half of a merge is no reason to let the project go.
    comeBackAfter("<images>", "<<<<<<< .mine");
    // Called directly, since an attempt that fails changes nothing for which a test could wait.
    session.readOutsideChanges();
    EXPECT_NE(item("imported"), nullptr);
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());
}

// Overwrites pictures on disk while they are selected. New sizes have to appear without destroying
// what the user has typed or is still moving.
TEST_F(MainWindowTest, ShowsWhatAPaintProgramHasMadeOfTheSelectedPicture) {
    base().addImage(picture("a.png", {40, 30}));
    base().addAnimation("walk", {picture("1.png", {10, 10})});
    base().addFolder("sky")->addImage(picture("sun.png", {100, 100}));
    open();
    // Saves a picture of the given size over the old file and activates the window, which makes it
    // look for changes.
    const auto paint = [&](const QString& path, QSize size) {
        ASSERT_TRUE(QImage(picture("new.png", size)).save(path));
        QEvent activation(QEvent::WindowActivate);
        QApplication::sendEvent(&window, &activation);
    };
    auto& image = select<TImageResource>("a");
    control<QSpinBox>("uiBorderSize").setValue(3);
    paint(image.filePath(), {80, 60});
    EXPECT_TRUE(test::waitUntil([&] { return control<QSpinBox>("uiImageSizeWidth").value() == 80; }));
    // The border was typed but not applied, and reading the picture again must leave it in the
    // box.
    EXPECT_EQ(control<QSpinBox>("uiBorderSize").value(), 3);
    control<QPushButton>("button_pivot_toggle").click();
    control<QPushButton>("button_pivot_9").click();
    // The far corner is that of the new size, not of the 40 x 30 picture.
    EXPECT_EQ(image.pivot(), QPoint(80, 60));

    paint(image.filePath(), {40, 30});
    // Gives the window a chance to read the file; the pivot must stay at 80 until the edit is
    // finished. Then it follows the halved picture from 80, 60 to 40, 30.
    QCoreApplication::processEvents();
    EXPECT_EQ(control<QSpinBox>("uiPivotX").value(), 80) << "The user is still moving it.";
    control<QPushButton>("button_pivot_toggle").click();
    EXPECT_TRUE(test::waitUntil([&] { return control<QSpinBox>("uiPivotX").value() == 40; }));
    EXPECT_EQ(attributesOf(image.node(), "px py"), "px=40 py=30");

    // The typed border is still waiting, and selecting the animation would ask about it.
    control<QPushButton>("uiApplyBorderSize").click();
    auto& walk = select<TAnimationResource>("walk");
    paint(walk.frame(0)->filePath(), {50, 50});
    EXPECT_TRUE(test::waitUntil([&] { return control<QSpinBox>("uiFrameSizeWidth").value() == 50; }));

    // Here the folder is selected, not the picture, so no control shows its size. What the viewer
    // draws is compared instead.
    const TTreeItem& sun = *select("sky").child(0);
    const auto shown = [&] { return form.viewer.grab().toImage(); };
    const QImage before = shown();
    paint(dynamic_cast<const TImageResource&>(sun).filePath(), {60, 100});
    EXPECT_TRUE(test::waitUntil([&] { return shown() != before; }));
}

// The picture is cut and its pivot is being edited when LevelComposer deletes it. Neither the
// clipboard nor the panel may hold on to it: pasting is off again, and selecting another item
// works.
TEST_F(MainWindowTest, AnItemThatLeavesTheTreeIsForgotten) {
    const int id = base().addImage(picture("a.png"))->id();
    open();
    select("a");
    run(Act::Cut);
    control<QPushButton>("button_pivot_toggle").click();
    // The list also has an empty entry and one that is no number. Converted carelessly both would
    // become 0, so the resource with id 0 must still be there afterwards.
    link.receive(peer::kLevelComposer, Command::DeleteResources, QString("%1,,x").arg(id));
    select("main");

    EXPECT_EQ(item("a"), nullptr);
    EXPECT_NE(session.project()->resourceById(0), nullptr);
    EXPECT_FALSE(form.actions[Act::Paste].isEnabled());
    EXPECT_TRUE(link.hasSent(Command::AssetComposerEndDelete));
}

// Blocks the actions that change something, and renaming in the tree with them.
TEST_F(MainWindowTest, NothingCanBeChangedWhileReadOnly) {
    base().addImage(picture("a.png"));
    open();
    select("a");
    // Without a cut picture "Paste" would be disabled anyway, and its check below would prove
    // nothing.
    run(Act::Cut);
    link.receive(peer::kHub, Command::ReadMode);

    EXPECT_TRUE(window.windowTitle().endsWith("project.resproj (read-only)"));
    for (Act id : {Act::Paste, Act::Delete, Act::AddImages, Act::ConvertDirToContainer, Act::ImportTilesConfig,
                   Act::DeleteUnusedResources, Act::RemoveNotAdded, Act::Save, Act::ShapeEditor})
        EXPECT_FALSE(form.actions[id].isEnabled()) << form.actions[id].text();
    EXPECT_FALSE(form.tree.model()->setData(indexOf("a"), "b"));
    link.receive(peer::kExport, Command::EndExport);
    EXPECT_TRUE(form.actions[Act::Delete].isEnabled());

    link.receive(peer::kHub, Command::ReadMode);
    // Losing the connection also ends read-only mode, since nobody could announce its end any
    // more.
    emit link.unavailable();
    EXPECT_TRUE(form.actions[Act::Delete].isEnabled());
}

// Export and Viewer each hold the project read-only on their own. Both orders are played: after
// the first has ended editing is still blocked, after the second it is free.
TEST_F(MainWindowTest, StaysReadOnlyUntilBothTheExportAndTheViewerHaveEnded) {
    base().addImage(picture("a.png"));
    open();
    select("a");
    // Passes one message on and tells whether deleting is possible afterwards; the selected image
    // makes "Delete" depend on the mode alone.
    const auto isEditableAfter = [&](const QString& from, Command command) {
        link.receive(from, command);
        return form.actions[Act::Delete].isEnabled();
    };
    for (const bool viewerEndsFirst : {true, false}) {
        link.receive(peer::kHub, Command::ReadMode);
        link.receive(peer::kHub, Command::ViewerStarted);
        EXPECT_FALSE(viewerEndsFirst ? isEditableAfter(peer::kHub, Command::ViewerStopped)
                                     : isEditableAfter(peer::kExport, Command::EndExport));
        EXPECT_TRUE(viewerEndsFirst ? isEditableAfter(peer::kExport, Command::EndExport)
                                    : isEditableAfter(peer::kHub, Command::ViewerStopped));
    }

    // A hub that the editors have moved to knows nothing of a Viewer at the old one.
    link.receive(peer::kHub, Command::ViewerStarted);
    EXPECT_TRUE(isEditableAfter(peer::kHub, Command::Register));
}

// The message carries an id but no base. The game file beside the project names "second", so the
// picture goes from there and the one in "main" stays.
TEST_F(MainWindowTest, ADeletionGoesToTheBaseThatTheGameNames) {
    base().addImage(picture("a.png"));
    project->addBase("second")->addImage(picture("b.png"));
    project->saveProjectFile();
    folder.write("project/go.ridova", "<p><settings><resource base_name='second' path='second'/></settings></p>");
    open();
    link.receive(peer::kLevelComposer, Command::DeleteResources, "1");
    EXPECT_TRUE(exists("main/a.png") && !exists("second/b.png"));
}

// Goes through answers that must not delete: one nobody asked for, one that names the picture as
// used, and one that comes after a refusal.
TEST_F(MainWindowTest, OnlyTheAnswerThatWasAskedForDeletesUnusedResources) {
    base().addImage(picture("a.png"));
    open();
    // No question was asked yet, so this answer must not be kept for the request that follows.
    link.receive(peer::kLevelComposer, Command::CheckResourceUsage, QJsonArray{0});
    prompts.answers = {Answer::Yes};
    run(Act::DeleteUnusedResources);
    link.receive(peer::kTextComposer, Command::CheckResourceUsage, QJsonArray{1});
    link.receive(peer::kLevelComposer, Command::CheckResourceUsage, QJsonArray{0});
    EXPECT_TRUE(exists("main/a.png"));
    // Whether LevelComposer is absent or refuses, the request is over. Its list, arriving late,
    // must not complete it.
    for (const QString& refusal : {"LevelComposer" + kAbsenceNotice, QString("There are unworked changes")}) {
        run(Act::DeleteUnusedResources);
        link.receive(peer::kTextComposer, Command::CheckResourceUsage, QJsonArray());
        link.receive(peer::kLevelComposer, Command::ShowError, refusal);
        EXPECT_TRUE(prompts.said(refusal));
        link.receive(peer::kLevelComposer, Command::CheckResourceUsage, QJsonArray{0});
        EXPECT_TRUE(exists("main/a.png"));
    }
    run(Act::DeleteUnusedResources);
    // An absent TextComposer does not end the request. An answer without a list is no answer
    // either, so the request goes on waiting.
    link.receive(peer::kHub, Command::ShowError, "TextComposer" + kAbsenceNotice);
    link.receive(peer::kLevelComposer, Command::CheckResourceUsage);
    EXPECT_TRUE(exists("main/a.png"));
    // This picture was not there when the question was asked, so no answer covers it. The list
    // that comes next removes "a.png" alone.
    session.project()->firstBase()->addImage(picture("addedMeanwhile.png"));
    link.receive(peer::kLevelComposer, Command::CheckResourceUsage, QJsonArray{0});
    EXPECT_FALSE(exists("main/a.png"));
    EXPECT_TRUE(exists("main/addedMeanwhile.png"));
}

// Several game files share one folder of art here, and the usage counted for one says nothing
// about the others. As long as another game is found, unused resources stay on disk and keep their
// count of 3.
TEST_F(MainWindowTest, ACopyOfAGameDeletesNothingOfTheArtThatItHasFromThere) {
    base().addImage(picture("a.png"))->setUse(3);
    project->saveProjectFile();
    const QByteArray game = "<p><settings><resource base_name='main' path='main'/></settings></p>";
    folder.write("project/go.ridova", game);
    // Plays the whole exchange: the user agrees, and both programs answer with lists that do not
    // name the picture.
    const auto deleteUnused = [&] {
        prompts.answers = {Answer::Yes};
        run(Act::DeleteUnusedResources);
        link.receive(peer::kTextComposer, Command::CheckResourceUsage, QJsonArray());
        link.receive(peer::kLevelComposer, Command::CheckResourceUsage, QJsonArray{0});
    };
    // Does by hand what `open` does, because several files are opened in turn below.
    project->saveBases();
    project.reset();
    // The copies lie in a folder of their own, beside the first game, and above it. The path to
    // the art is adapted so that each leads to the same "main".
    for (const auto& [copy, art] : {std::pair("copy/go.ridova", "path='../project/main"),
                                    {"project/second.ridova", "path='main"},
                                    {"above.ridova", "path='project/main"}}) {
        ASSERT_TRUE(session.openProjectFile(folder.write(copy, QByteArray(game).replace("path='main", art))));
        prompts.shown.clear();
        deleteUnused();
        EXPECT_TRUE(exists("main/a.png")) << copy;
        EXPECT_TRUE(prompts.said("They stay, since another game may use them")) << copy;
        EXPECT_EQ(prompts.shown.back().informativeText, "a");
        EXPECT_EQ(item<TImageResource>("a")->use(), 3);
        prompts.answers.clear();
        select("a");
        // Deleting by hand asks for the usage as well and waits for it, so the answers are queued
        // first. This time nobody agrees, and the picture is still there for the next round.
        QTimer::singleShot(0, &window, [&] {
            for (const QString& peer : {peer::kTextComposer, peer::kLevelComposer})
                link.receive(peer, Command::CheckResourceUsage, QJsonArray());
        });
        run(Act::Delete);
        EXPECT_TRUE(prompts.said("for good: 1\nAnother game may use the same resources")) << copy;
        EXPECT_TRUE(prompts.shown.back().informativeText.endsWith("\n\na")) << "the other game has counted it";
        // Each place is tried alone, so the copy must go before the next is written.
        QFile::remove(folder / copy);
    }
    // The first game is open, and the copy lies beside it, or in a folder of its own.
    ASSERT_TRUE(session.openProjectFile(folder / "project/go.ridova"));
    for (const auto& [place, path] : {std::pair{"copy/go.ridova", "../project/"}, {"project/copy/go.ridova", "../"}}) {
        const QString copy = folder.write(place, QByteArray(game).replace("path='", QByteArray("path='") + path));
        prompts.shown.clear();
        deleteUnused();
        EXPECT_TRUE(exists("main/a.png") && prompts.said("They stay, since another game may use them")) << place;
        QFile::remove(copy);
    }
    // A game file set aside under this name, as in the middle of a save, still counts as a game.
    const QString takenAway = folder.write("project/second.ridova.replaced", game);
    deleteUnused();
    EXPECT_TRUE(exists("main/a.png"));
    QFile::remove(takenAway);
    // The counter-test: once no other game is left, the same steps do delete the picture.
    deleteUnused();
    EXPECT_FALSE(exists("main/a.png"));
}

// With several users the answers of the programs at hand would not cover the others, so nobody is
// asked and the user is told why. No answers are played here.
TEST_F(MainWindowTest, TheUseOfASharedGamesResourcesIsNotAskedFor) {
    base().addImage(picture("a.png"));
    project->saveProjectFile();
    const QString game = folder.write("project/go.ridova",
                                      "<p><settings type='3'><resource base_name='main' path='main'/></settings></p>");
    const QString ownFile = project->projectFile();
    open(game);
    // The second round opens the resource project itself; the shared game beside it has the same
    // effect.
    for (const QString& file : {game, ownFile}) {
        ASSERT_TRUE(session.openProjectFile(file));
        prompts.shown.clear();
        run(Act::CheckUsedResources);
        EXPECT_TRUE(prompts.said("Several users share this game"));
        select("a");
        run(Act::Delete);
        EXPECT_TRUE(prompts.said("for good: 1\nSeveral users share this game"));
    }
}

// The game's folder has no resource project, so opening fails. The message must name the path at
// which it was expected.
TEST_F(MainWindowTest, TellsWhichResourceProjectAGameHasLost) {
    EXPECT_FALSE(session.openProjectFile(
        folder.write("lost/go.ridova", "<p><settings><resource base_name='main' path='main'/></settings></p>")));
    EXPECT_TRUE(prompts.said("missing:\n" + folder / "lost/project.resproj"));
}

// Renames the project file to the state between the two steps of a save. Opening the game then has
// to make do with the set-aside file.
TEST_F(MainWindowTest, OpensTheResourceProjectThatASaveHasTakenAwayAndNotYetReplaced) {
    project->saveProjectFile();
    const QString file = project->projectFile();
    project.reset();
    ASSERT_TRUE(QFile::rename(file, file + ".replaced"));
    EXPECT_TRUE(session.openProjectFile(
        folder.write("project/go.ridova", "<p><settings><resource base_name='main' path='main'/></settings></p>")));
}

// The first copy points to other art, so the window stays with its project. The second leads to
// the same "main", and the link moves to the folder of the copy.
TEST_F(MainWindowTest, GoesOnWithACopyOfTheGameThatUsesTheSameResources) {
    const QByteArray game = "<p><settings><resource base_name='main' path='main'/></settings></p>";
    project->saveProjectFile();
    open(folder.write("project/go.ridova", game));
    for (const auto& [path, place] : {std::pair{"../other/main", "project"}, {"../project/main", "copy"}}) {
        link.receive(
            peer::kLevelComposer, Command::FollowProject,
            folder.write("copy/go.ridova", QByteArray(game).replace("path='main", QByteArray("path='") + path)));
        EXPECT_EQ(link.folder, folder / place);
    }
}

// The panel of the selected item takes height from the tree. If it appeared at the press, the rows
// would move under the pointer, so it waits for the release.
TEST_F(MainWindowTest, TheTreeKeepsItsHeightDuringAClick) {
    base().addImage(picture("hero.png"));
    open();
    window.show();
    select("main");
    form.tree.expandAll();
    const QPoint hero = form.tree.visualRect(indexOf("hero")).center();
    const QPoint place = form.tree.viewport()->mapTo(&window, hero);
    // The event goes to the window handle and takes Qt's usual way to the widget under the
    // pointer, hence the position within the window.
    QTest::mousePress(window.windowHandle(), Qt::LeftButton, {}, place);
    EXPECT_TRUE(form.tree.selectionModel()->isSelected(indexOf("hero")));
    EXPECT_FALSE(form.panelDock.isVisible()) << "a drag would miss its row";
    QTest::mouseRelease(window.windowHandle(), Qt::LeftButton, {}, place);
    EXPECT_TRUE(test::waitUntil([&] { return form.panelDock.isVisible(); }));
}

// Closing stores the layout, and a second window built on the same settings stands for the next
// start. With no project open the panel stays hidden.
TEST_F(MainWindowTest, AnUndockedPanelStaysSoAtTheNextStart) {
    window.show();
    form.viewerDock.setFloating(true);
    window.close();
    TAssetComposer next({prompts, files, clock, starter, link});
    next.show();
    EXPECT_TRUE(next.form().viewerDock.isFloating());
    EXPECT_TRUE(next.form().viewerDock.isVisible());
    EXPECT_FALSE(next.form().panelDock.isVisible());
}

// The game's name has a dot of its own, so only the last suffix may be cut off: "go.v2", not "go".
TEST_F(MainWindowTest, TheNextStartLeadsToTheGameAsWell) {
    project->saveProjectFile();
    const QString game =
        folder.write("project/go.v2.ridova", "<p><settings><resource base_name='main' path='main'/></settings></p>");
    open(game);
    EXPECT_EQ(link.name, "go.v2");
    EXPECT_TRUE(form.recentProjects.actions().front()->text().endsWith("go.v2.ridova"));
    window.close();
    EXPECT_EQ(OwnSettings().value("last_game").toString(), game);
}

// A stop must not pull the window from under a dialog, so it is put off until that is closed. The
// pivot that is still being moved is then asked about and, with "Yes", saved before the window
// stops.
TEST_F(MainWindowTest, AStopWaitsForAnOpenDialogAndAsksAboutAPivot) {
    base().addImage(picture("a.png", {10, 10}));
    open();
    select("a");
    control<QPushButton>("button_pivot_toggle").click();
    control<QPushButton>("button_pivot_9").click();
    const QSignalSpy stopped(&window, &TAssetComposer::stopped);
    prompts.answers = {Answer::Yes};
    QDialog dialog(&window);
    // `open` returns at once, unlike `exec`, so the test can go on while the dialog is up.
    dialog.open();
    link.receive(peer::kHub, Command::StopEditor);
    EXPECT_TRUE(stopped.isEmpty());
    dialog.reject();
    ASSERT_TRUE(test::waitUntil([&] { return !stopped.isEmpty(); }));
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("px=\"10\""));
}

// LevelComposer sends false to ask for waiting work and true to have it applied. An edit that was
// merely started is no work yet; once the pivot has moved the answer is true. After applying, the
// answer is false again and the file has the pivot.
TEST_F(MainWindowTest, TellsLevelComposerOfAnEditThatWaitsForItsButtonAndAppliesIt) {
    base().addImage(picture("a.png", {10, 10}));
    open();
    select("a");
    control<QPushButton>("button_pivot_toggle").click();
    link.receive(peer::kLevelComposer, Command::UnsavedWork, false);
    EXPECT_EQ(link.sent.back(), (LinkMessage{"AC", "LC", Command::UnsavedWork, false}));
    control<QPushButton>("button_pivot_9").click();
    link.receive(peer::kLevelComposer, Command::UnsavedWork, false);
    EXPECT_EQ(link.sent.back(), (LinkMessage{"AC", "LC", Command::UnsavedWork, true}));
    link.receive(peer::kLevelComposer, Command::UnsavedWork, true);
    EXPECT_EQ(link.sent.back(), (LinkMessage{"AC", "LC", Command::UnsavedWork, false}));
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("px=\"10\""));
}

// An import during a dialog could change what the dialog is about. The message is kept and
// answered once the dialog has closed.
TEST_F(MainWindowTest, LinkCommandsWaitForAnOpenDialog) {
    open();
    QDialog dialog(&window);
    dialog.open();
    link.receive(peer::kLevelComposer, Command::ImportResource, QJsonObject{{"hidcfg", 1}});
    EXPECT_FALSE(link.hasSent(Command::ResourceImported));
    dialog.reject();

    ASSERT_TRUE(test::waitUntil([&] { return link.hasSent(Command::ResourceImported); }));
    // The request names no list to import from, so there is no config and the answer carries -1.
    EXPECT_EQ(link.sent.back().params["cfgID"].toString(), "-1");
}

// An empty list is a success with nothing in it, while a missing one is a failure. The sender gets
// an answer in both cases and can tell them apart.
TEST_F(MainWindowTest, AnImportWithoutItsFileIsAnsweredAsFailed) {
    open();
    for (const QString& list : {artFile("import.xml", "<any/>"), QString("missing.xml")}) {
        link.receive(peer::kLevelComposer, Command::ImportResource, QJsonObject{{"path", list}});
        EXPECT_EQ(importedIds(link.sent.back().params.toObject()).has_value(), list != "missing.xml");
    }
}

// The end of an export is announced whether or not it worked, so the index file decides.
TEST_F(MainWindowTest, AnExportCountsOnlyWhenItWroteItsIndex) {
    const QString basePath = "../" + QFileInfo(projectFolder).fileName() + "/main";
    open(folder.write("game/go.ridova", ("<p><settings><resource path='" + basePath + "'/></settings></p>").toUtf8()));
    EXPECT_EQ(link.name, "go");

    // The last round fails after a success, so an export that was valid before must not remain so.
    for (bool succeeds : {false, true, false}) {
        run(Act::ExportAtlases);
        // Writes or removes the index that the exporter would have left in the folder named after
        // the game and its own folder.
        if (succeeds)
            folder.write("go_game_exported_atlasses/imgs/imgs.vova", "<a/>");
        else
            QFile::remove(folder / "go_game_exported_atlasses/imgs/imgs.vova");
        link.receive(peer::kExport, Command::EndExport);
        EXPECT_EQ(session.project()->firstBase()->validExport(), succeeds);
    }

    // Without the hub no exporter can be reached, and the user must be told instead of waiting.
    link.disconnectFromProject();
    run(Act::ExportAtlases);
    EXPECT_TRUE(prompts.said("not connected to EditorHub"));
}

// Two edits in a row: the first is stored, the second comes too soon after it and is owed. Neither
// time nor mode may let it be forgotten.
TEST_F(MainWindowTest, ASaveThatWasPutOffIsMadeUpForWithoutAnotherEdit) {
    open();
    select("main");
    files.answers = QStringList{objModel("box.obj")};
    run(Act::Add3DModel);
    files.answers = QStringList{picture("late.png")};
    run(Act::AddImages);
    const auto isStored = [&] { return folder.read("project/main/main.vova").contains("late.png"); };
    session.catchUpOnSaves();
    EXPECT_FALSE(isStored());

    // Enough time has passed now, but read-only mode still holds the save back. Returning to
    // normal mode must be enough to bring it about.
    clock.sleep(10'000);
    session.setMode(EditMode::ReadOnly);
    session.catchUpOnSaves();
    EXPECT_FALSE(isStored());

    session.setMode(EditMode::Normal);
    ASSERT_TRUE(test::waitUntil(isStored));
    // The database of models and the base must agree on the number of the texture's file.
    EXPECT_EQ(rows("SELECT FID FROM Surface").value(0),
              item<T3DModelResource>("box")->node().child("img")->attribute("fid"));
}

// Values are put straight into open editors without Enter or a change of focus. Saving and closing
// have to take them over first.
TEST_F(MainWindowTest, WhatIsStillBeingTypedIsSaved) {
    base().addFont(artFile("font.ttf"));
    base().addImage(picture("a.png"));
    base().addAnimation("walk", {picture("1.png")});
    open();
    select("font");
    control<QPushButton>("pbLocale").click();
    control<QTableWidget>("twLocale").cellWidget(0, 1)->setProperty("value", 1.5);
    control<QLineEdit>("leLocale").setText("de");
    control<QPushButton>("pbLocale").click();
    // Types into the spin box's inner line, so its value has not been committed yet.
    control<QSpinBox>("spinBox").findChild<QLineEdit*>()->setText("12");
    run(Act::Save);
    EXPECT_EQ(item<TFontResource>("font")->fontId(), 12);
    // The row for "de" is in the table but was given no factor, so the default alone is stored.
    EXPECT_EQ(item<TFontResource>("font")->coefficients(), (TFontResource::Coefficients{{"koef", 1.5}}));
    EXPECT_EQ(control<QTableWidget>("twLocale").rowCount(), 2);

    select("walk");
    auto& order = control<QTableWidget>("uiFramesAnimOrder");
    order.setCurrentCell(0, 1);
    // The cell's editor stays open with 250 in it, and the table's item still has the old
    // duration.
    order.editItem(order.currentItem());
    order.indexWidget(order.currentIndex())->setProperty("value", 250);
    run(Act::Save);
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("frames_duration=\"250\""));

    select("a");
    form.tree.edit(indexOf("a"));
    // The same for a name being typed in the tree; this time closing the project must commit it.
    form.tree.indexWidget(indexOf("a"))->setProperty("text", "b");
    run(Act::CloseProject);
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("nm=\"b\""));
}

// One edit is waiting for its save and another is still in an open editor. Leaving the application
// must bring both to disk, since the other programs read the file.
TEST_F(MainWindowTest, OtherProgramsFindTheLatestValuesOnceTheUserTurnsToThem) {
    base().addImage(picture("a.png"));
    open();
    select("a");
    control<QCheckBox>("dynamicTextureCheckBox").click();
    form.tree.edit(indexOf("a"));
    form.tree.indexWidget(indexOf("a"))->setProperty("text", "b");
    const auto isStored = [&] {
        const QByteArray stored = folder.read("project/main/main.vova");
        return stored.contains("dyn=\"1\"") && stored.contains("nm=\"b\"");
    };
    EXPECT_FALSE(isStored());
    // Qt's own signal is sent by hand, as no other application takes over during a test.
    emit qApp->applicationStateChanged(Qt::ApplicationInactive);
    EXPECT_TRUE(isStored());
}

// Whoever receives the drop looks the picture up in the base's file, so making the drag data has
// to save first.
TEST_F(MainWindowTest, AnImageDraggedOutRightAfterAddingIsInTheBaseFile) {
    open();
    session.project()->firstBase()->addImage(picture("fresh.png"));
    const std::unique_ptr<QMimeData> data(form.tree.model()->mimeData({indexOf("fresh")}));
    EXPECT_TRUE(folder.read("project/main/main.vova").contains("fresh.png"));
}

// The smallest x of the vertices is the negative pivot: -50 at the start and still so while 60 is
// only typed, then -60 after applying. Saving applies the waiting 70 as well.
TEST_F(MainWindowTest, AModelsPivotMovesOnApplyAndOutdatesTheExport) {
    base().add3DModel(objModel("box.obj"));
    open();
    session.project()->firstBase()->setValidExport(true);
    select("box");
    control<QSpinBox>("spinBoxPivotX").setValue(60);
    EXPECT_EQ(rows("SELECT min(X) FROM Verts"), QStringList("-50.0"));
    control<QPushButton>("applyPivotsButton").click();
    EXPECT_EQ(rows("SELECT min(X) FROM Verts"), QStringList("-60.0"));
    EXPECT_FALSE(session.project()->firstBase()->validExport());
    control<QSpinBox>("spinBoxPivotX").setValue(70);
    run(Act::Save);
    EXPECT_EQ(rows("SELECT min(X) FROM Verts"), QStringList("-70.0"));
}

// Without consent a failed save keeps the project open, so that no work is lost. With "Yes" it
// closes, after the two prompts of this attempt.
TEST_F(MainWindowTest, AProjectThatCannotBeSavedStaysOpenUnlessTheUserInsists) {
    open();
    const test::FullDisk full;
    run(Act::CloseProject);
    EXPECT_NE(session.project(), nullptr);
    prompts.answers = {Answer::Yes};
    prompts.shown.clear();
    run(Act::CloseProject);
    EXPECT_EQ(session.project(), nullptr);
    EXPECT_EQ(prompts.shown.size(), 2) << prompts.texts().join("\n--\n");
}

// The moves are made on disk at once, but the base can't be stored. When the user gives the
// changes up, the files must return to where the stored base expects them.
TEST_F(MainWindowTest, WhoeverGivesUpMovesOnAFullDiskFindsTheFilesWhereTheyWere) {
    base().addImage(picture("a.png"));
    base().addFolder("ui")->addImage(picture("b.png"));
    open();
    const test::FullDisk full;
    ASSERT_TRUE(item<TResourcesDir>("ui")->moveHere(*item("a")));
    ASSERT_TRUE(item("ui")->setName("menu"));
    ASSERT_TRUE(exists("main/menu/a.png"));
    prompts.answers = {Answer::Yes};
    run(Act::CloseProject);
    EXPECT_TRUE(exists("main/a.png") && exists("main/ui/b.png"));
}

// As long as the stored base still lists the pictures, removing their files would leave it with
// holes. The first save that succeeds removes them, and the emptied folder too.
TEST_F(MainWindowTest, ADeletedPictureStaysOnDiskUntilTheBaseIsSavedWithoutIt) {
    base().addFolder("ui")->addImage(picture("a.png"));
    base().addFolder("menu")->addImage(picture("b.png"));
    open();
    {
        const test::FullDisk full;
        prompts.answers = {Answer::Yes, Answer::Yes};
        ASSERT_TRUE(deleteItems({item("ui")}) && deleteItems({item("b")}));
        EXPECT_TRUE(exists("main/ui/a.png") && exists("main/menu/b.png"));
    }
    ASSERT_TRUE(session.project()->saveBases());
    EXPECT_FALSE(exists("main/ui") || exists("main/menu/b.png"));
}

// The stored base still names the old places and the open project the new ones, so the files must
// exist in both until a save settles it.
TEST_F(MainWindowTest, AMovedPictureIsInBothPlacesUntilTheBaseIsSaved) {
    base().addImage(picture("a.png"));
    base().addFolder("ui")->addFolder("icons")->addImage(picture("b.png"));
    base().addFolder("menu")->addImage(picture("c.png"));
    open();
    {
        const test::FullDisk full;
        ASSERT_TRUE(item<TResourcesDir>("menu")->moveHere(*item("a")) &&
                    item<TResourcesDir>("menu")->moveHere(*item("ui")) && item("menu")->setName("bar"));
        EXPECT_TRUE(exists("main/a.png") && exists("main/ui/icons/b.png") && exists("main/menu/c.png"));
        EXPECT_TRUE(exists("main/bar/a.png") && exists("main/bar/ui/icons/b.png"));
        // Renaming to the old name runs into the files kept there for the stored base, and must
        // work nevertheless.
        EXPECT_TRUE(item("bar")->setName("menu") && item("menu")->setName("bar")) << "there and back";
    }
    ASSERT_TRUE(session.project()->saveBases());
    EXPECT_FALSE(exists("main/a.png") || exists("main/ui") || exists("main/menu"));
    EXPECT_TRUE(exists("main/bar/a.png") && exists("main/bar/ui/icons/b.png"));
}

// The file changes outside before the picture is moved, so the move can't be saved. Taking the
// colleague's state then means moving the picture back to the place that state names.
TEST_F(MainWindowTest, WhoeverKeepsAColleaguesVersionFindsMovedFilesWhereThatHasThem) {
    base().addImage(picture("a.png"));
    base().addFolder("ui")->addImage(picture("b.png"));
    open();
    folder.write("project/main/main.vova", folder.read("project/main/main.vova").replace("nm=\"b\"", "nm=\"theirs\""));
    ASSERT_TRUE(item<TResourcesDir>("ui")->moveHere(*item("a")));
    ASSERT_TRUE(prompts.said("changed by another program") && exists("main/ui/a.png"));
    session.readOutsideChanges();
    ASSERT_NE(item("theirs"), nullptr);
    EXPECT_TRUE(exists("main/a.png") && !exists("main/ui/a.png"));
}

// Each round lets a minute pass and tries again, with the disk still full. One message for three
// attempts is enough.
TEST_F(MainWindowTest, AFailedSaveIsToldOnceHoweverOftenItIsTriedAgain) {
    base().addImage(picture("a.png"));
    open();
    const test::FullDisk full;
    item<TImageResource>("a")->setUse(5);
    for (int minute = 0; minute < 3; ++minute) {
        clock.sleep(60'000);
        session.saveOwedChanges();
        session.catchUpOnSaves();
    }
    EXPECT_EQ(prompts.shown.size(), 1) << prompts.texts().join("\n--\n");
}

// The new picture has not been saved explicitly, so reopening must store the project before
// reading it again. It must also not stumble over its own lock.
TEST_F(MainWindowTest, TheOpenProjectCanBeOpenedAgain) {
    open();
    session.project()->firstBase()->addFolder("ui")->addImage(picture("a.png"));
    EXPECT_TRUE(session.openProjectFile(projectFolder + "/project.resproj"));
    EXPECT_NE(item("a"), nullptr);
    EXPECT_TRUE(exists("locked"));
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());
}

// An empty path means that the user chose nothing, which is no error and needs no message.
TEST_F(MainWindowTest, TellsWhichProjectFileIsMissingUnlessNoneWasChosen) {
    EXPECT_FALSE(session.openProjectFile(folder / "lost/project.resproj"));
    EXPECT_TRUE(prompts.said(folder / "lost/project.resproj"));
    prompts.shown.clear();
    EXPECT_FALSE(session.openProjectFile({}));
    EXPECT_THAT(prompts.texts(), testing::IsEmpty());
}

// An exported project is opened just for a look. The folder remembered for the next start stays
// that of the project opened before.
TEST_F(MainWindowTest, TheNextStartDoesNotOpenAnExportForEditing) {
    open();
    window.close();
    const QString exported = folder.write("export/project.resproj", "<project/>");
    ASSERT_TRUE(session.openExportedProject(exported));
    window.close();
    EXPECT_EQ(OwnSettings().value("last_project").toString(), projectFolder);
}

// The search ignores case and goes on from the last match. The third click finds nothing further,
// says so and leaves the selection on "btn2". A new text starts from the top, or "btn1" would not
// be found.
TEST_F(MainWindowTest, FindStepsThroughTheMatches) {
    base().addImage(picture("btn1.png"));
    base().addImage(picture("btn2.png"));
    open();
    window.findChild<QLineEdit*>("editFindStr")->setText("BTN");
    for (const char* expected : {"btn1", "btn2", "btn2"}) {
        window.findChild<QPushButton*>("findButton")->click();
        EXPECT_EQ(form.tree.currentTreeItem()->name(), expected);
    }
    EXPECT_TRUE(prompts.said("Элемент с именем \"BTN\" не найден!"));
    window.findChild<QLineEdit*>("editFindStr")->setText("btn1");
    window.findChild<QPushButton*>("findButton")->click();
    EXPECT_EQ(form.tree.currentTreeItem()->name(), "btn1");
}

// Each of the three fields has a fault of its own. They are to be reported together, not one for
// each attempt, and the dialog stays open.
TEST_F(MainWindowTest, TheNewProjectDialogNamesEveryProblem) {
    TCreateNewProjectDialog dialog(prompts, files, &window);
    dialog.findChild<QLineEdit*>("projectFolderLineEdit")->setText(projectFolder);
    dialog.findChild<QLineEdit*>("resourcesDBNameLineEdit")->setText("..");
    dialog.findChild<QLineEdit*>("resourcesFolderLineEdit")->setText(folder / "missing");
    dialog.accept();
    EXPECT_EQ(prompts.shown.size(), 3U);
    EXPECT_NE(dialog.result(), QDialog::Accepted);
}

// The first attempt has two faults: no settings, and a texture that does not exist. An empty
// texture is allowed, so the second attempt passes.
TEST_F(MainWindowTest, AnEffectNeedsItsSettingsButNoTexture) {
    TCreateNewMPDialog dialog(prompts, files, &window);
    auto& texture = *dialog.findChild<QLineEdit*>("textureFileLineEdit");
    texture.setText(folder / "missing.png");
    dialog.accept();
    EXPECT_EQ(prompts.shown.size(), 2U);

    const QString settings = artFile("fire.ptc");
    // Blanks around a pasted path must not count as part of it.
    dialog.findChild<QLineEdit*>("configFileLineEdit")->setText(' ' + settings + ' ');
    texture.clear();
    dialog.accept();
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    EXPECT_EQ(dialog.configFilePath(), settings);
}

// Without the tick there is no pivot and the default applies; with it, (0, 0) is a choice of its
// own. An optional keeps the two apart.
TEST_F(MainWindowTest, APivotOfZeroIsNotTheDefaultPivot) {
    CustomImgParamsDialog dialog(&window);
    EXPECT_EQ(dialog.parameters().pivot, std::nullopt);
    dialog.findChild<QCheckBox*>("pivotCB")->click();
    EXPECT_TRUE(dialog.findChild<QSpinBox*>("pivotXSB")->isEnabled());
    EXPECT_EQ(dialog.parameters().pivot, QPoint(0, 0));
}

} // namespace
} // namespace tessarine::assets
