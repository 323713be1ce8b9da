/*
 * Checks that objects which belong to each layout alone survive moves, copies, deletions, undo and
 * saving done while another layout is shown. Setting `sync` to 0 makes an object local, and
 * setting it to 1 shares it again. The fixture leaves the first layout current, so most edits
 * happen there, while `saved()` looks at the second one. It does so through a fresh editor that
 * reads the saved files, so a change that only lives in memory does not count.
 */
#include "tests/support/tree/TreeRig.h"

namespace tessarine::level {
namespace {

using enum TreeCommand;

/// The object "ray" belongs to each layout alone, and lies at 99 in the second, which nobody looks at.
class LocalObjects : public testing::TestWithParam<SaveMode>, public test::TreeRig {
protected:
    // The scene `back` is linked into a second screen and saved while `ray` is still shared. Only
    // then does `ray` become local and get its 99 in the second layout. The first layout is
    // current again at the end, and the tests rely on that.
    LocalObjects() {
        createSample(GetParam(), 2);
        paste("menu/back", PasteLinkInto, "extras/level");
        EXPECT_TRUE(storage.saveProject());
        edit("menu/back/sun/ray", "sync", "0");
        project.changeLayout(document.layoutAt(1));
        edit("menu/back/sun/ray", "x", "99");
        project.changeLayout(document.layoutAt(0));
    }

    // Works on the layout that is current. The change is made inside edit mode, and leaving that
    // mode finishes it, so each call is a complete edit of its own.
    void edit(const QString& path, const QString& property, const QString& value) {
        select({path});
        project.changeTreeItemEditMode();
        objectAt(path).changeProperty(property, value);
        project.switchOffEditMode();
    }

    /// Adds the button "go", which belongs to each layout alone and works the object at `target`.
    void addButton(const QString& parent, const QString& target) {
        const QString id = QString::number(objectAt(target).id());
        addObjectRow(parent, "button", "go");
        select({parent + "/go"});
        project.changeTreeItemEditMode();
        // The properties go in while the button is still shared, so the other layout gets them
        // too. Setting `sync` to 0 first would leave them in the current layout alone.
        objectAt(parent + "/go").insertProperties(0, {{"nst", "b"}, {"obj", id}, {"nst", "e"}});
        objectAt(parent + "/go").changeProperty("sync", "0");
        project.switchOffEditMode();
    }
    int targetOf(const QString& parent) { return objectAt(parent + "/go").addedProperties().value("obj").toInt(); }

    /// The places of the second layout's objects of that name, by scene.
    QStringList saved(const QString& name) {
        // Each call saves the project, so it is also a step of the test: what follows starts from
        // a saved state.
        EXPECT_TRUE(storage.saveProject()) << prompts.texts().join('\n');
        TestEditor reader(Types::Sample, "Bob");
        EXPECT_TRUE(reader.storage.openProject(storage.getProjectFilePath()));
        QStringList places;
        for (const SceneObject* object : reader.document.layoutAt(1)->allObjects()) {
            if (object->getName() == name)
                places << object->holdingScene()->getName() + ' ' + object->value("x");
        }
        return places;
    }
};

TEST_P(LocalObjects, OutliveWhatIsDoneToTheirParentsInAnotherLayout) {
    // One `back` served two screens until now. Unsharing makes two scenes of it, and each needs a
    // `ray` that is still at 99 in the layout not shown.
    run(MakeSceneUnshared, "menu/back");
    EXPECT_THAT(saved("ray"), testing::ElementsAre("back 99", "back 99")) << "unshared";
    drop({at("menu/back/sun")}, at("extras/level/field"));
    EXPECT_THAT(saved("ray"), testing::UnorderedElementsAre("field 99", "back 99")) << "moved to another scene";
    drop({at("extras/level/field/sun")}, at("extras/level/field/tree"));
    EXPECT_THAT(saved("ray"), testing::UnorderedElementsAre("field 99", "back 99")) << "moved within the scene";
}

// Each paste after the first doubles the rays in `field`: 1 in the tree, 2 with the scene copied,
// 4 with the screen and 8 with the folder. The filter leaves out those in `back`, which is linked
// into the copied screen as well.
TEST_P(LocalObjects, AreInACopyAsInItsOriginalInEachLayout) {
    paste("menu/back/sun", PasteInto, "extras/level/field/tree");
    EXPECT_THAT(saved("ray"), testing::UnorderedElementsAre("back 99", "field 99"));
    paste("extras/level/field", PasteAfter, "extras/level/field");
    EXPECT_THAT(saved("ray"), testing::UnorderedElementsAre("back 99", "field 99", "field 99"));
    paste("extras/level", PasteAfter, "extras/level");
    EXPECT_EQ(saved("ray").filter("field 99").size(), 4);
    paste("extras", PasteAfter, "extras");
    EXPECT_EQ(saved("ray").filter("field 99").size(), 8);
    if (GetParam() == SaveMode::Split)
        return;
    // Four undos take back the four pastes one by one, with a save in between each time: 8 goes to
    // 4, 2, 1 and 0. The redo brings the first paste back, hence 1.
    for (const int left : {4, 2, 1, 0}) {
        ASSERT_TRUE(project.undo());
        EXPECT_EQ(saved("ray").filter("field 99").size(), left);
    }
    ASSERT_TRUE(project.redo());
    EXPECT_EQ(saved("ray").filter("field 99").size(), 1);
}

TEST_P(LocalObjects, AreInACopyAlsoRightAfterAMove) {
    // Nothing is saved between the move and the copy, so the copy cannot rely on files that
    // already show the move in the second layout.
    drop({at("menu/back/sun")}, at("extras/level/field"));
    paste("extras/level/field/sun", PasteInto, "extras/level/field/tree");
    EXPECT_THAT(saved("ray"), testing::ElementsAre("field 99", "field 99"));
}

TEST_P(LocalObjects, LeadInACopiedScreenToTheCopiesOfWhatOnlyTheirLayoutHas) {
    create(NewSceneInItem, "extras/level", "front");
    project.changeLayout(document.layoutAt(1));
    // `window` is made in the second layout and is local from the start, so the first layout, in
    // which the screen is copied below, does not show it.
    addObjectRow("extras/level/front", "image", "window", {{"sync", "0"}});
    addButton("extras/level/field", "extras/level/front/window");
    project.changeLayout(document.layoutAt(0));
    EXPECT_EQ(outline("extras/level/front"), "");
    paste("extras/level", PasteAfter, "extras/level");
    // With the original gone, the same path leads to the copy. Its button has to work the copied
    // `window`, and not the one that was deleted.
    remove({"extras/level"});
    project.changeLayout(document.layoutAt(1));
    EXPECT_EQ(targetOf("extras/level/field"), objectAt("extras/level/front/window").id());
}

TEST_P(LocalObjects, LeadToWhatTheirLayoutHasElsewhereAlsoWhenItIsCopiedInAnother) {
    addButton("extras/level/field", "menu/back/sky");
    edit("menu/back/sky", "sync", "0");
    project.changeLayout(document.layoutAt(1));
    // From here on `sky` lies in `field` in the second layout but still in `back` in the first,
    // under the same id.
    drop({at("menu/back/sky")}, at("extras/level/field"));
    project.changeLayout(document.layoutAt(0));
    // The scene gets new objects in this screen. In the first layout the button has to follow to
    // the new `sky`; in the second its target had left `back` before, so it has to keep leading to
    // the one in `field`.
    run(MakeSceneUnshared, "extras/level/back");
    EXPECT_EQ(targetOf("extras/level/field"), objectAt("extras/level/back/sky").id());
    project.changeLayout(document.layoutAt(1));
    EXPECT_EQ(targetOf("extras/level/field"), objectAt("extras/level/field/sky").id());
}

TEST_P(LocalObjects, StayInEveryLayoutWhenTheyBecomeLocalAfterAMove) {
    // The move is made while `sky` is shared and not saved before it becomes local. The second
    // layout must neither lose it nor keep it in both places.
    drop({at("menu/back/sky")}, at("extras/level/field"));
    edit("extras/level/field/sky", "sync", "0");
    EXPECT_EQ(saved("sky").size(), 1);
}

TEST_P(LocalObjects, OutliveAMoveIntoAnObjectThatOnlyTheOtherLayoutHas) {
    edit("extras/level/field/tree", "sync", "0");
    paste("extras/level/field/tree", PasteAfter, "extras/level/field/tree");
    // Row 1 is the copy of the local `tree`, which the second layout has not got. There the move
    // has no destination, so `sun` and its `ray` stay in `back`.
    drop({at("menu/back/sun")}, model.index(1, 0, at("extras/level/field")));
    EXPECT_EQ(outline("extras/level/field"), "tree tree(sun(ray))");
    EXPECT_EQ(saved("tree").size(), 1);
    EXPECT_EQ(saved("sun").size(), 1);
    EXPECT_THAT(saved("ray"), testing::ElementsAre("back 99"));
}

TEST_P(LocalObjects, OutliveTheDeletionOfTheirFormerParentInAnotherLayout) {
    drop({at("menu/back/sun/ray")}, at("extras/level/field/tree"));
    // In the second layout `ray` may still be below `sun` when that is deleted. It has to be taken
    // out first, or it would go with its former parent.
    remove({"menu/back/sun"});
    EXPECT_EQ(saved("sun").size(), 0);
    EXPECT_EQ(saved("ray").size(), 1);
}

TEST_P(LocalObjects, KeepWhatTheirLayoutPutsIntoThem) {
    edit("extras/level/field/tree", "sync", "0");
    project.changeLayout(document.layoutAt(1));
    // This move into a local object holds for the second layout alone: the first still shows `sky`
    // in `back`, without the star.
    drop({at("menu/back/sky")}, at("extras/level/field/tree"));
    addObjectRow("extras/level/field/tree/sky", "image", "star");
    project.changeLayout(document.layoutAt(0));
    EXPECT_EQ(outline("menu/back"), "sky sun(ray)");
    EXPECT_EQ(saved("star").size(), 1);
    edit("extras/level/field/tree", "sync", "1");
    EXPECT_EQ(saved("star").size(), 1) << "also when the parent is shared again";
}

TEST_P(LocalObjects, AreThereOnceWhenTheyAreSharedAgainAfterAMove) {
    edit("menu/back/sky", "sync", "0");
    drop({at("menu/back/sky")}, at("extras/level/field"));
    edit("extras/level/field/sky", "x", "5");
    // Sharing it again makes the first layout's version count for all: the second takes over
    // `field` and 5, and has to drop the `sky` it had kept in `back`.
    edit("extras/level/field/sky", "sync", "1");
    EXPECT_THAT(saved("sky"), testing::ElementsAre("field 5"));
    project.changeLayout(document.layoutAt(1));
    EXPECT_EQ(outline("menu/back"), "sun(ray)");
}

TEST_P(LocalObjects, StayAboveWhatAnUndoBringsBack) {
    // Those who share a project have no undo for the tree.
    if (GetParam() == SaveMode::Split)
        return;
    const int scene = objectAt("menu/back").id();
    edit("menu/back/sun", "sync", "0");
    const std::function<void()> edits[] = {[&] { remove({"menu/back/sky"}); },
                                           [&] { drop({at("menu/back/sky")}, at("extras/level/field")); }};
    for (const auto& change : edits) {
        // The undo of the round before has put `sky` back, so both rounds start from the same
        // tree.
        ASSERT_TRUE(storage.saveProject());
        change();
        // The save between the change and its undo writes the second layout without `sky` in
        // `back`. When it returns, it has to come above the local `sun` again, and not at the end.
        ASSERT_TRUE(storage.saveProject() && project.undo() && storage.saveProject());
        QStringList names;
        for (const auto& object : document.layoutAt(1)->getSceneById(scene)->childObjects())
            names << object->getName();
        EXPECT_THAT(names, testing::ElementsAre("sky", "sun"));
    }
}

TEST_P(LocalObjects, KeepWhatTheyHadWhenTheyBecameLocalWhetherThatWasSavedOrNot) {
    addObjectRow("menu/back/sky", "image", "star");
    ASSERT_TRUE(storage.saveProject());
    select({"menu/back/sky"});
    project.changeTreeItemEditMode();
    // The position changes while `sky` is still shared, and `sync` in the same edit. The second
    // layout has to get the 50 although it was never saved as a shared value.
    objectAt("menu/back/sky").changeProperty("x", "50");
    objectAt("menu/back/sky").changeProperty("sync", "0");
    project.switchOffEditMode();
    EXPECT_THAT(saved("sky"), testing::ElementsAre("back 50"));

    edit("menu/back/sky", "sync", "1");
    ASSERT_TRUE(storage.saveProject());
    // The star is deleted but still in the saved files when `sky` becomes local. It must not come
    // back from there.
    remove({"menu/back/sky/star"});
    edit("menu/back/sky", "sync", "0");
    EXPECT_EQ(saved("star").size(), 0);
}

TEST_P(LocalObjects, KeepTheirPlaceInALayoutBehindWhichAnUndoHasLed) {
    if (GetParam() == SaveMode::Split)
        return;
    // The undos below then lead back exactly to this point, and not into the making of the sample.
    project.history().clear();
    edit("menu/back/sky", "al", "0.5");
    project.addLayout(std::make_unique<Layout>(document.context(), "Phone", layout().variant()));
    edit("menu/back/sky", "sync", "0");
    edit("menu/back/sky", "x", "50");
    ASSERT_TRUE(storage.saveProject());
    int steps = 0;
    // This also takes back the new layout, so the save after it writes a project without it. The
    // steps are counted to redo exactly as many.
    while (project.undo())
        ++steps;
    ASSERT_TRUE(storage.saveProject());
    while (steps-- > 0)
        ASSERT_TRUE(project.redo());
    ASSERT_TRUE(storage.saveProject());
    // The third layout has to have its own 0 again. The 50 was set in the first layout after `sky`
    // had become local.
    EXPECT_EQ(document.layoutAt(2)->findObject(objectAt("menu/back/sky").id())->value("x"), "0");
}

INSTANTIATE_TEST_SUITE_P(In, LocalObjects, testing::Values(SaveMode::OneFile, SaveMode::Split));

} // namespace
} // namespace tessarine::level
