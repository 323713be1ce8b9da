/*
 * Drives a project tree through its commands, drops, typed names and searches as one user would,
 * and checks the rows, the selection and the undo history that result. The fixture joins a test
 * rig with a sample project. The rig's helpers find rows by paths such as "menu/back/sun" and run
 * a command on them, and `outline()` turns the tree into one line of text to compare. The last
 * part repeats one scenario for two ways of saving, to see where a button leads once the scene of
 * its target has been copied.
 */
#include "levelcomposer/tree/core/TreeSearch.h"
#include "levelcomposer/tree/core/commands/TreeMenu.h"
#include "tests/support/tree/TreeRig.h"

#include <QAbstractItemModelTester>

namespace tessarine::level {
namespace {

using enum TreeCommand;

// Brackets hold the children of the name before them, and a space parts siblings. The screen
// "menu" shows the scene "back" with the objects "sky" and "sun", and "ray" lies in "sun".
// "extras" is a folder with the screen "level", whose scene "field" holds "tree". Tests that must
// leave the rows alone compare with this text again.
const QString kSample = "menu(back(sky sun(ray))) extras(level(field(tree)))";

class Tree : public testing::Test, public test::TreeRig {
protected:
    // The body runs after the members are built, so `tester` already watches the model when the
    // sample is put into it.
    explicit Tree(SaveMode mode = SaveMode::OneFile) { createSample(mode, 2); }

    /// The last command has led to these rows, and is one step to undo and to redo.
    void expectStep(const QString& before, const QString& after) {
        // Nothing may be undone between the command and this check. It ends with the step redone,
        // so a caller that wants to go on from `before` has to undo once more.
        EXPECT_EQ(outline(), after);
        ASSERT_TRUE(project.undo());
        EXPECT_EQ(outline(), before);
        ASSERT_TRUE(project.redo());
        EXPECT_EQ(outline(), after);
        EXPECT_TRUE(rowsMirrorItems());
    }
    // As text, because the properties that name an object hold its id as a string.
    QString idAt(const QString& path) { return QString::number(TreeRows::ownerOf(at(path))->id()); }
    /// Adds the button "go", which names the object at `target` in a block.
    void addButton(const QString& parent, const QString& target, const QString& block = "nst") {
        addObjectRow(parent, "button", "go");
        // The block's key stands twice, with "b" before the "obj" entry and "e" after it, so the
        // order of the pairs matters and a map could not hold them.
        objectAt(parent + "/go").setAddedProperties({{block, "b"}, {"obj", idAt(target)}, {block, "e"}});
    }
    QString targetOf(const QString& parent) { return objectAt(parent + "/go").addedProperties().value("obj"); }
    // No role is given, so this takes the edit role, as a name typed into the row does. The row to
    // rename has to be current, which a row just pasted is.
    void renameCurrent(const QString& name) { ASSERT_TRUE(model.setData(project.currentIndex(), name)); }

    // Ends the test run with a fatal message when the model breaks the rules of Qt's item models,
    // for example by rows that change unannounced. As a member of the derived class it is
    // destroyed before the model, which lies in a base.
    QAbstractItemModelTester tester{&model, QAbstractItemModelTester::FailureReportingMode::Fatal};
};

TEST_F(Tree, CreatesEachKindInItsPlace) {
    // Command, row it runs on, and outline afterwards. The rows for objects expect "new_object",
    // as the name handed to `create` plays no part there.
    const std::tuple<TreeCommand, QString, QString> cases[] = {
        {NewFolderAfterItem, "menu", "menu(back(sky sun(ray))) a b extras(level(field(tree)))"},
        {NewScreenAfterItem, "extras/level", "menu(back(sky sun(ray))) extras(level(field(tree)) a b)"},
        {NewSceneAfterItem, "menu/back", "menu(back(sky sun(ray)) a b) extras(level(field(tree)))"},
        {NewSceneObjectAfterItem, "menu/back/sky", "menu(back(sky new_object sun(ray))) extras(level(field(tree)))"},
        {NewSceneObjectInItem, "menu/back/sun", "menu(back(sky sun(ray new_object))) extras(level(field(tree)))"},
    };
    for (const auto& [command, path, expected] : cases) {
        create(command, path, "a b");
        // The outline reads the same for one row "a b" and for two rows "a" and "b". The name of
        // the current row settles that a single row was made, and that it is the one selected.
        EXPECT_THAT(project.currentIndex().data().toString(), testing::AnyOf("a b", "new_object"));
        expectStep(kSample, expected);
        // `expectStep` has left the step redone. This undo returns to the sample for the next
        // case, and the selection has to go back to the row the command was run on: "sky" for
        // "menu/back/sky".
        project.undo();
        EXPECT_EQ(project.currentIndex().data().toString(), path.section('/', -1)) << "as before";
    }
    // None of these may add a row: the name "ERROR_SCREEN" is refused, a folder holds no scene
    // directly, and it holds no other folder.
    create(NewScreen, "", "ERROR_SCREEN");
    create(NewSceneInItem, "extras", "a");
    create(NewFolderInItem, "extras", "a");
    EXPECT_EQ(outline(), kSample);
    EXPECT_EQ(objectAt("menu/back").getX(), 240);
    EXPECT_EQ(objectAt("menu/back").getPivotY(), 160);
}

TEST_F(Tree, UndoBringsBackADraggedAndDeletedObject) {
    // The reference is used again after the deletion, so undo has to bring back this very object
    // and not an equal new one.
    SceneObject& sun = objectAt("menu/back/sun");
    sun.setGlobalPos(500, 500);
    // "ray" is named besides its parent "sun" and goes with it. Naming both must not delete it
    // twice or cost a second undo.
    remove({"menu/back/sun", "menu/back/sun/ray"});
    EXPECT_EQ(outline("menu"), "back(sky)");
    EXPECT_EQ(project.selectedObject(), &objectAt("menu/back/sky"));
    // The first undo takes back the deletion, the second the move to 500, after which "sun" has
    // its x of 10 again.
    ASSERT_TRUE(project.undo() && project.undo());
    EXPECT_EQ(&objectAt("menu/back/sun"), &sun);
    EXPECT_EQ(sun.getX(), 10);
    ASSERT_TRUE(project.redo() && project.redo());
    EXPECT_EQ(outline("menu"), "back(sky)");
}

TEST_F(Tree, ADeletionNamesNoSceneThatAnotherScreenShows) {
    paste("menu/back", PasteLinkInto, "extras/level");
    remove({"extras/level"});
    // "back" is missing from the question because "menu" still shows it. Only "field" would go
    // with the screen, and it is indented by four spaces as its child.
    EXPECT_EQ(prompts.shown.back().informativeText, "level\n    field");
    EXPECT_EQ(outline(), "menu(back(sky sun(ray))) extras");
}

TEST_F(Tree, WhatLiesInAnObjectAsIfBesideItStaysWhereItIsWhenThatGetsAnotherParent) {
    addObjectRow("menu/back", "options", "box");
    addObjectRow("menu/back/box", "image", "star");
    SceneObject& star = objectAt("menu/back/box/star");
    star.setX(30);
    // "star" keeps its place on the screen when "box" moves into "sun". Its own x is counted from
    // another origin then, so that number has to change while the global one stays equal. The undo
    // must restore the 30 as well, although "star" itself was not dragged.
    const float drawnAt = star.getGlobalX();
    ASSERT_TRUE(drop({at("menu/back/box")}, at("menu/back/sun")));
    EXPECT_NE(star.getX(), 30);
    EXPECT_EQ(star.getGlobalX(), drawnAt);
    ASSERT_TRUE(project.undo());
    EXPECT_EQ(star.getX(), 30);
}

TEST_F(Tree, WhatIsDroppedOnAnItemComesLastThereInItsOrder) {
    ASSERT_TRUE(drop({at("extras/level/field/tree")}, at("menu/back/sun")));
    expectStep(kSample, "menu(back(sky sun(ray tree))) extras(level(field))");
    project.undo();
    // "sun" is named first, yet "sky" lands before it: dropped rows keep the order of the tree,
    // not that of the list.
    ASSERT_TRUE(drop({at("menu/back/sun"), at("menu/back/sky")}, at("extras/level/field")));
    expectStep(kSample, "menu(back) extras(level(field(tree sky sun(ray))))");
}

TEST_F(Tree, AnUndoTurnsToTheScreenOfItsEdit) {
    select({"menu/back/sun"});
    const Screen* menu = project.document().currentScreen();
    objectAt("menu/back/sun").setX(77);
    select({"extras/level"});
    // Without this the test would prove nothing, as the undo could find "sun" on a screen that had
    // never been left.
    ASSERT_NE(project.document().currentScreen(), menu);
    ASSERT_TRUE(project.undo());
    EXPECT_EQ(project.selectedObject(), &objectAt("menu/back/sun"));
}

TEST_F(Tree, AnUndoStaysWhereItShowsAPartOfItsStep) {
    // One step with edits on two screens. The one on the screen "menu" lies in the middle, so
    // looking at just the first or the last edit would wrongly turn to "level".
    project.history().recordAsOneStep([this] {
        objectAt("extras/level/field/tree").setX(7);
        objectAt("menu/back/sun").setX(7);
        objectAt("extras/level/field").setX(7);
    });
    // "menu" shows a part of the step, the change of "sun", so undo has no reason to leave it, and
    // even the selected "sky" stays selected.
    select({"menu/back/sky"});
    ASSERT_TRUE(project.undo());
    EXPECT_EQ(project.selectedObject(), &objectAt("menu/back/sky"));
}

TEST_F(Tree, DeletionAsksAndCanHideInstead) {
    remove({"menu"}, Answer::Cancel);
    // The empty path is the row of the layout itself, which cannot be deleted. The list below
    // holds a single question, the one about "menu", so none was asked here.
    remove({""});
    EXPECT_THAT(prompts.texts(), testing::ElementsAre("Delete from the project?"));
    // The answer No hides the objects in the game instead of deleting them. Both are hidden in one
    // step, which the single undo below takes back.
    remove({"menu/back/sky", "menu/back/sun"}, Answer::No);
    EXPECT_EQ(outline(), kSample);
    EXPECT_TRUE(objectAt("menu/back/sky").isHiddenInGame() && objectAt("menu/back/sun").isHiddenInGame());
    ASSERT_TRUE(project.undo());
    EXPECT_FALSE(objectAt("menu/back/sky").isHiddenInGame() || objectAt("menu/back/sun").isHiddenInGame());

    // The screen shown at the moment lies in the folder that is deleted next.
    select({"extras/level"});
    remove({"extras"});
    // The scene "field" has to leave the layout together with its last screen; a count of one
    // leaves just "back".
    EXPECT_EQ(layout().getSceneIds().size(), 1);
    expectStep(kSample, "menu(back(sky sun(ray)))");
}

TEST_F(Tree, ASharedSceneChangesUnderEveryScreenUntilItIsUnshared) {
    paste("menu/back", PasteLinkInto, "extras/level");
    // "back" is on the screen "level" now, and a screen takes no second link to the same scene.
    EXPECT_FALSE(commands.isEnabled(PasteLinkAfter));
    const QString linked = outline();
    // "sky" leaves a scene that two screens show, so it disappears under both, in one step.
    ASSERT_TRUE(drop({at("menu/back/sky")}, at("extras/level/field")));
    expectStep(linked, "menu(back(sun(ray))) extras(level(field(tree sky) back(sun(ray))))");
    // The object is added by way of "level" and turns up under "menu" too, but the current screen
    // stays the one where the command was run.
    run(NewSceneObjectInItem, "extras/level/back");
    EXPECT_EQ(outline("menu"), "back(sun(ray) new_object)");
    EXPECT_EQ(document.currentScreen()->getName(), "level");

    // From here on "level" has its own copy of the scene. Deleting "sun" under "menu" must leave
    // the one in the copy.
    run(MakeSceneUnshared, "extras/level/back");
    remove({"menu/back/sun"});
    EXPECT_EQ(outline(), "menu(back(new_object)) extras(level(field(tree sky) back(sun(ray) new_object)))");
}

TEST_F(Tree, DropsMoveRowsAndKeepObjectsWhereTheyAreDrawn) {
    // A persistent index follows a row only through a real move. Had the row been removed and
    // inserted again, the index would be invalid afterwards.
    const QPersistentModelIndex menu = at("menu");
    ASSERT_TRUE(drop({menu}, at("extras")));
    EXPECT_EQ(menu, at("extras/menu"));
    expectStep(kSample, "extras(level(field(tree)) menu(back(sky sun(ray))))");
    project.undo();

    SceneObject& ray = objectAt("menu/back/sun/ray");
    // "ray" has x 1.5 inside "sun", which stands at 10. As a child of "back" it needs 11.5 to be
    // drawn at the same place.
    ASSERT_TRUE(drop({at("menu/back/sun/ray")}, at("menu/back"), 1));
    EXPECT_EQ(outline("menu/back"), "sky ray sun");
    EXPECT_EQ(ray.getX(), 11.5);
    // The target row is counted before the dragged rows are taken out. In "sky ray sun", row 3 is
    // the end, so the two land behind "sun".
    ASSERT_TRUE(drop({at("menu/back/sky"), at("menu/back/ray")}, at("menu/back"), 3));
    EXPECT_EQ(outline("menu/back"), "sun sky ray");
    while (project.undo()) {
    }
    // The stored text comes back as it was, with its last zero, and not as a number written anew.
    EXPECT_EQ(ray.value("x"), "1.50");

    // An object cannot go into its own child, nor a folder into a screen. A refused drop reports
    // false and changes nothing.
    EXPECT_FALSE(drop({at("menu/back/sun")}, at("menu/back/sun/ray")));
    EXPECT_FALSE(drop({at("extras")}, at("menu")));
    EXPECT_EQ(outline(), kSample);
}

TEST_F(Tree, ACutIsPastedOnce) {
    const QString id = idAt("menu/back/sun");
    run(Cut, "menu/back/sun");
    // Pasting a cut object into its own child is refused and must not use up the cut, since the
    // next paste still needs it.
    run(PasteInto, "menu/back/sun/ray");
    run(PasteAfter, "extras/level/field/tree");
    EXPECT_FALSE(commands.isEnabled(PasteAfter));
    // A single undo leads back to the sample, so the cut alone changed no row and the refused
    // paste left no step. The id checked below stays the same because a cut moves the object.
    expectStep(kSample, "menu(back(sky)) extras(level(field(tree sun(ray))))");
    EXPECT_EQ(idAt("extras/level/field/sun"), id);
}

TEST_F(Tree, ACopyRefersToItsOwnPartsAndTheOriginalToItsOwn) {
    addButton("extras/level/field", "extras/level/field/tree");
    paste("extras", PasteAfter, "extras");
    // Gives the pasted folder a name of its own, so that the paths below cannot mean the original.
    renameCurrent("copy");
    EXPECT_NE(idAt("copy/level/field/tree"), idAt("extras/level/field/tree"));
    for (const QString scene : {"extras/level/field", "copy/level/field"})
        EXPECT_EQ(targetOf(scene), idAt(scene + "/tree"));

    // The copied object is gone once its folder is deleted, so there is nothing left to paste,
    // even on a row that could take an object.
    run(Copy, "copy/level/field/tree");
    remove({"copy"});
    select({"menu/back"});
    EXPECT_FALSE(commands.isEnabled(PasteInto));
}

TEST_F(Tree, ACopyIsHiddenInThoseLayoutsThatHideItsOriginal) {
    project.changeLayout(document.layoutAt(1));
    // Hides the original in the second layout alone. The copy is then made while the first layout
    // is current, and still has to take over what each layout says about the original.
    objectAt("menu/back/sky").switchInGame(false);
    project.changeLayout(document.layoutAt(0));
    paste("menu/back/sky", PasteInto, "extras/level/field");
    EXPECT_FALSE(objectAt("extras/level/field/sky").isHiddenInGame());
    project.changeLayout(document.layoutAt(1));
    EXPECT_TRUE(objectAt("extras/level/field/sky").isHiddenInGame());
}

TEST_F(Tree, ACopyGoesWithoutWhatAGameHasOnce) {
    // An object such as "saving" exists once in a game. A copy of the screen around it has to
    // leave it out and tell the user, and the copied button goes on naming the original.
    addObjectRow("menu/back/sun", "options", "saving");
    addButton("menu/back", "menu/back/sun/saving");
    paste("menu", PasteInto, "extras");
    EXPECT_EQ(outline("extras/menu"), "back(sky sun(ray) go)");
    EXPECT_EQ(targetOf("extras/menu/back"), idAt("menu/back/sun/saving"));
    EXPECT_TRUE(prompts.said("saving"));

    prompts.shown.clear();
    paste("menu/back/sun/saving", PasteInto, "extras/level/field");
    EXPECT_EQ(outline("extras/level"), "field(tree)");
    EXPECT_TRUE(prompts.said("single instance"));
    // Copying the object by itself is refused, but a cut adds no second one and so may move it.
    run(Cut, "menu/back/sun/saving");
    run(PasteInto, "extras/level/field");
    EXPECT_EQ(outline("extras/level"), "field(tree saving)");
}

TEST_F(Tree, ALinkedSceneIsTakenOffOneScreenOnly) {
    paste("menu/back", PasteLinkInto, "extras/level");
    prompts.answers = {Answer::Yes};
    run(Delete, "extras/level/back");
    EXPECT_TRUE(prompts.said("The others keep it"));
    EXPECT_FALSE(prompts.shown.back().answers.testFlag(Answer::No)) << "hiding it would hide it everywhere";
    EXPECT_TRUE(outline().startsWith("menu(back"));
}

TEST_F(Tree, SeveralObjectsAreNotCopiedAndNothingOlderIsPastedForThem) {
    const QString before = outline();
    for (const TreeCommand command : {Copy, Cut}) {
        // Puts a single object on the clipboard first. If the refused command below left it there,
        // the last paste would put "tree" behind "sky".
        run(command, "extras/level/field/tree");
        select({"menu/back/sky", "menu/back/sun"});
        EXPECT_FALSE(commands.isEnabled(PasteAfter));
        commands.run(command);
        EXPECT_TRUE(prompts.said("only one can be copied"));
        run(PasteAfter, "menu/back/sky");
        EXPECT_EQ(outline(), before);
    }
}

TEST_F(Tree, ALockedScreenProtectsWhatItShowsInEveryLayout) {
    paste("menu/back", PasteLinkInto, "extras/level");
    // Gives the second layout the link too, before the lock is set. The screen is looked up there
    // by its id, which is the same in both layouts.
    document.syncLayouts();
    run(LockScreen, "menu");
    EXPECT_TRUE(document.layoutAt(1)->getScreenById(idAt("menu").toInt())->isLocked());

    const QString before = outline();
    // The last path lies on a screen that is not locked, but its scene is also on "menu". The lock
    // has to hold there as well, or the screen "menu" would change through its neighbour.
    for (const QString path : {"menu", "menu/back", "extras/level/back/sky"}) {
        remove({path});
        // A screen is offered a scene, and a scene or an object is offered an object, here and in
        // the paste. Each attempt would be valid without the lock, so nothing else can explain a
        // refusal.
        run(path == "menu" ? NewSceneInItem : NewSceneObjectInItem, path);
        paste(path == "menu" ? "extras/level/field" : "extras/level/field/tree", PasteInto, path);
        EXPECT_FALSE(drop({at("extras/level/field/tree")}, at(path))) << path;
        select({path});
        EXPECT_EQ(project.panelAccess(), PanelAccess::Disabled) << path;
        EXPECT_FALSE(model.setData(at(path), 0, Qt::CheckStateRole)) << path;
    }
    EXPECT_EQ(outline(), before);
    EXPECT_EQ(contextMenuOf(*project.currentItem(), true), (MenuGroups{{Cut, Copy}, {ExportItem}}));
    EXPECT_EQ(contextMenuOf(*TreeRows::itemOf(at("menu/back")), false).front(), std::vector{LockScene});

    // Run on the row under "level", this also lifts the lock of the other screen that shows the
    // scene; otherwise the panel would stay disabled.
    run(UnlockAll, "extras/level/back");
    EXPECT_EQ(project.panelAccess(), PanelAccess::Editable);
    EXPECT_EQ(contextMenuOf(*project.currentItem(), false).front().back(), MakeSceneUnshared);
}

TEST_F(Tree, NeitherUndoNorACutChangesWhatIsLocked) {
    // The same object is protected once by its scene and once by its screen. The message has to
    // name whichever holds the lock: "back" first, then "menu".
    const QString locks[] = {"menu/back", "menu"};
    for (const QString& lock : locks) {
        objectAt("menu/back/sun").setX(77);
        run(lock == "menu" ? LockScreen : LockScene, lock);
        EXPECT_FALSE(project.undo() || model.setData(at("menu/back/sun"), "moon"));
        run(Cut, "menu/back/sun");
        run(PasteInto, "extras/level/field");
        // The refused paste also drops the cut, so the object cannot slip away later, once the
        // lock is gone.
        EXPECT_FALSE(commands.isEnabled(PasteInto));
        EXPECT_EQ(prompts.texts().last(), '"' + lock.section('/', -1) + "\" is locked.");
        run(UnlockAll, lock);
        // One undo reaches the change to 77 at once, so locking and unlocking are no steps of
        // their own.
        ASSERT_TRUE(project.undo());
        EXPECT_NE(objectAt("menu/back/sun").getX(), 77);
    }
    paste("extras", PasteAfter, "extras");
    renameCurrent("copy");
    run(LockScene, "copy/level/field");
    // Takes back the new name only. The next step would remove the pasted folder, and with it the
    // locked scene.
    ASSERT_TRUE(project.undo());
    const QString before = outline();
    EXPECT_FALSE(project.undo()) << "which would take the scene away with its folder";
    EXPECT_EQ(outline(), before);
}

TEST_F(Tree, TypedNamesFollowTheRule) {
    for (const char* name : {"", "a b", "a.b", "é", "a\n", "ERROR_SCREEN"})
        EXPECT_FALSE(model.setData(at("menu"), name)) << name;
    const QString taken = document.layoutAt(1)->getName();
    EXPECT_FALSE(model.setData(at(""), taken));
    // Layout names are compared without regard to case. The property is another way in than the
    // row, and has to refuse a taken, an empty and a malformed name too.
    for (const QString& unusable : {taken.toUpper(), QString(), QString("a/b")}) {
        layout().changeProperty("nm", unusable);
        EXPECT_NE(layout().value("nm"), unusable);
    }
    EXPECT_TRUE(model.setData(at("extras"), "a-b+c_7"));
    // `replace` changes the string it is called on, hence the copy of the constant.
    expectStep(kSample, QString(kSample).replace("extras", "a-b+c_7"));
}

TEST_F(Tree, TheEyeHidesASubtreeAndUncheckingASceneMovesOn) {
    // The click carries no value, and "ray" is hidden although just the row of its screen was
    // clicked.
    model.setData(at("menu").siblingAtColumn(TreeRows::EyeColumn), {}, Qt::CheckStateRole);
    EXPECT_TRUE(objectAt("menu/back/sun/ray").isHiddenInEditor());
    EXPECT_FALSE(objectAt("extras/level/field").isHiddenInEditor());

    create(NewSceneInItem, "menu", "front");
    // The new scene is the current one. Switched off, it cannot stay so, and its neighbour "back"
    // takes over.
    ASSERT_TRUE(model.setData(at("menu/front"), 0, Qt::CheckStateRole));
    EXPECT_EQ(project.currentIndex(), at("menu/back"));
}

TEST_F(Tree, TheSelectionKeepsToOneTypeAndNeverEmpties) {
    // The first row is an object, so the scene "back" is left out and the two objects remain.
    // Clearing the selection falls back to one row instead of none.
    select({"extras/level/field/tree", "menu/back", "menu/back/sky"});
    EXPECT_EQ(project.selectedItems().size(), 2);
    project.selectionModel().clearSelection();
    EXPECT_EQ(project.selectedRows(), QModelIndexList{at("extras/level/field/tree")});
    EXPECT_EQ(document.currentScene(), &objectAt("extras/level/field"));
    EXPECT_EQ(project.currentScreenPosition(), 1);
}

TEST_F(Tree, FollowsLayoutsAndClosing) {
    objectAt("menu/back/sky").setX(5);
    // The current layout goes. The other one takes its place with its own row selected, and the
    // steps recorded so far, such as that of "sky", go with the deleted objects.
    project.deleteLayout(&layout());
    EXPECT_EQ(TreeRows::ownerOf(project.currentIndex()), &layout());
    EXPECT_EQ(outline(), kSample);
    EXPECT_FALSE(project.canUndo());

    project.setReadMode(true);
    remove({"menu"});
    EXPECT_EQ(outline(), kSample);
    storage.closeProject();
    EXPECT_EQ(model.rowCount(), 0);
    EXPECT_TRUE(project.selectedItems().isEmpty());
}

TEST_F(Tree, SearchesWalkInTreeOrder) {
    ItemSearchCriteria criteria{.text = "S"};
    // Each result becomes the start of the next search, which goes on behind it. Case does not
    // matter, and "extras" is no match although it has an "s".
    EXPECT_EQ(criteria.start = findItem(model, criteria), at("menu/back/sky"));
    EXPECT_EQ(criteria.start = findItem(model, criteria), at("menu/back/sun"));
    EXPECT_FALSE(findItem(model, criteria).isValid());
    criteria = {.forward = false, .text = "s"};
    EXPECT_EQ(findItem(model, criteria), at("menu/back/sun"));

    criteria = {.mode = SearchMode::ReplaceValue,
                .replaceAll = true,
                .text = kAllTypes,
                .propertyId = "x",
                .value = "0",
                .newValue = "3"};
    // Replacing everywhere leaves no row to stop at. Whole values are compared: 0 becomes 3 in
    // "sky" and "tree", while the 10 of "sun" stays.
    EXPECT_FALSE(findItem(model, criteria).isValid());
    criteria = {.mode = SearchMode::CollectValues, .text = "image", .propertyId = "x"};
    findItem(model, criteria);
    // The collected values come back in the criteria, in tree order and with repeats: "sky",
    // "sun", "ray", "tree".
    EXPECT_EQ(criteria.value, "3;10;1.50;3");

    objectAt("menu/back/sun/ray").setPropertyValueSilently("res", "7");
    EXPECT_EQ(findResource(model, {.text = "7"}, {}), at("menu/back/sun/ray"));
}

/// A button works the "sky" of the scene "menu/back", which is then copied or unshared.
struct CopiedTarget {
    QString buttonIn;
    TreeCommand command;
    QString at;
    bool leadsToCopy = false;
    /// This scene is also on the screen "level".
    QString shared = {};
    bool menuIsGlobal = false;
    /// The button's block that names it; "seen" may name an object of any screen.
    QString block = "nst";
};

class LinksToACopiedScene : public Tree, public testing::WithParamInterface<std::tuple<SaveMode, CopiedTarget>> {
protected:
    // The two parts of the parameter have different types, so the mode can be picked by its type.
    LinksToACopiedScene() : Tree(std::get<SaveMode>(GetParam())) {}

    /// Where the button leads in each layout.
    QStringList targetsOf(const QString& parent) {
        // Saved first, so that what the command did to the other layout is complete before the
        // twins of the button are read.
        EXPECT_TRUE(storage.saveProject());
        QStringList targets;
        for (const auto& layout : document.layouts())
            targets << layout->findTwin(objectAt(parent + "/go"))->addedProperties().value("obj");
        return targets;
    }
};

TEST_P(LinksToACopiedScene, LeadToTheCopyWhereTheyCanNoLongerMeetTheOriginal) {
    const auto& [mode, c] = GetParam();
    create(NewSceneInItem, "menu", "panel");
    addButton(c.buttonIn, "menu/back/sky", c.block);
    project.changeTreeItemEditMode();
    // Out of step with its twins, the button has properties of its own in each layout. A new
    // target has to be written to each, as none would get it from another.
    objectAt(c.buttonIn + "/go").changeProperty("sync", "0");
    project.switchOffEditMode();
    if (!c.shared.isEmpty())
        paste(c.shared, PasteLinkInto, "extras/level");
    TreeRows::ownerOf(at("menu"))->setPropertyValueSilently("gl", c.menuIsGlobal ? "1" : "0");
    const QString original = idAt("menu/back/sky");
    paste("menu/back", c.command, c.at);
    // The new scene is current after the command, and its first row is the counterpart of "sky".
    const QString copy = QString::number(TreeRows::ownerOf(model.index(0, 0, project.currentIndex()))->id());
    ASSERT_NE(copy, original);
    EXPECT_THAT(targetsOf(c.buttonIn), testing::Each(c.leadsToCopy ? copy : original));
    // With one file the command is a step to undo, which also has to turn the buttons back. With
    // split files it is already written and leaves no step.
    if (mode == SaveMode::OneFile) {
        ASSERT_TRUE(project.undo());
        EXPECT_THAT(targetsOf(c.buttonIn), testing::Each(original));
    }
}

const QString kLevel = "extras/level";
// The button changes over only if its screen has lost the original for good. That holds for
// "level", which shows just the copy, but not if "menu" is global, if the block may name any
// screen, or if "menu" shows the button as well.
const CopiedTarget kCopiedTargets[] = {
    {.buttonIn = kLevel + "/field", .command = PasteInto, .at = kLevel, .leadsToCopy = true},
    {.buttonIn = kLevel + "/field", .command = PasteAfter, .at = kLevel + "/field", .leadsToCopy = true},
    {.buttonIn = kLevel + "/field", .command = PasteInto, .at = kLevel, .menuIsGlobal = true},
    {.buttonIn = kLevel + "/field", .command = PasteInto, .at = kLevel, .block = "seen"},
    {.buttonIn = "menu/panel", .command = PasteInto, .at = "menu"},
    {.buttonIn = "menu/panel", .command = PasteInto, .at = kLevel, .shared = "menu/panel"},
    {.buttonIn = kLevel + "/field",
     .command = MakeSceneUnshared,
     .at = kLevel + "/back",
     .leadsToCopy = true,
     .shared = "menu/back"},
    {.buttonIn = "menu/panel", .command = MakeSceneUnshared, .at = kLevel + "/back", .shared = "menu/back"},
};
// Two modes and eight cases make sixteen tests.
INSTANTIATE_TEST_SUITE_P(In, LinksToACopiedScene,
                         testing::Combine(testing::Values(SaveMode::OneFile, SaveMode::Split),
                                          testing::ValuesIn(kCopiedTargets)));

} // namespace
} // namespace tessarine::level
