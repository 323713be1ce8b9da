/*
 * Follows several layouts of one document as they are kept alike. Syncing copies what is shared
 * from the current layout to the others, while objects with sync off keep values of their own.
 * LayoutUnion brings together layouts that were changed apart, and RepeatedIds then gives new ids
 * where one id stands for several things; both need to recognise the same object in each layout.
 * Most cases edit the first layout, sync or switch, and look at the second. Two random cases check
 * the same rules over many edits.
 */
#include "tests/support/model/ModelRig.h"

#include "project/model/ModelEdit.h"
#include "project/model/items/LayoutUnion.h"
#include "project/model/items/RepeatedIds.h"
#include "tests/support/random/Seeds.h"

#include <random>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

struct Layouts : testing::Test, test::ModelRig {
    static QList<int> childIds(const SceneObject& parent) {
        QList<int> ids;
        for (const auto& child : parent.childObjects())
            ids.append(child->id());
        return ids;
    }

    // The flags are reset at the end, so that later checks see only changes made after the copy.
    Layout& addSyncedLayout() {
        Layout& added = addLayout("M", 800, 600);
        added.syncWithLayout(*layout);
        document.resetModified();
        return added;
    }
};

TEST_F(Layouts, ADeletedScreenTakesOnlyItsOwnScenesAndComesBackWhole) {
    Screen& second = addScreen(3);
    addScene(second, 4);
    // Scene 2 is now on both screens, scene 4 on the second alone. Removing that screen may
    // therefore take 4 but not 2, although both the current screen and the current scene are let
    // go.
    second.addScene(*scene, 0);
    document.setCurrentScreen(&second);
    document.setCurrentScene(scene);
    EXPECT_EQ(scene->iconName(), "scene-shared");

    DetachedScreen detached = layout->removeScreen(second);
    EXPECT_THAT(layout->getSceneIds(), ElementsAre(2));
    EXPECT_THAT(layout->removedScenes(), ElementsAre(4));
    EXPECT_THAT(layout->removedScreens(), ElementsAre(3));
    EXPECT_FALSE(scene->isShared() || document.currentScreen() || document.currentScene());

    // With the flag off, the check after the restore proves that coming back marks the scene as
    // changed.
    detached.ownScenes[0]->setChanged(false);
    EXPECT_THAT(layout->restoreScreen(std::move(detached)).getSceneIds(), ElementsAre(2, 4));
    EXPECT_TRUE(layout->removedScenes().isEmpty() && layout->removedScreens().isEmpty());
    EXPECT_TRUE(layout->getSceneById(4)->isChanged());
    // Returns false while another screen still has the scene, and true for the last one that held
    // it.
    EXPECT_FALSE(second.removeScene(*scene));
    EXPECT_TRUE(screen->removeScene(*scene));
}

TEST_F(Layouts, ANewLayoutTakesEverythingAndLaterOnlyWhatIsSynchronised) {
    SceneObject& shared = addObject(*scene, 10);
    SceneObject& local = addObject(*scene, 11, "image", {Property{"sync", "0"}});
    addScene(*screen, 3);
    Layout& other = addSyncedLayout();
    EXPECT_EQ(other.getScreenById(1)->getWidth(), 800);
    // As far from the middle of the smaller layout as it was.
    Scene& copy = *other.getSceneById(2);
    // Scenes are moved by half the difference in size, so they keep their distance from the
    // middle.
    EXPECT_EQ(copy.getX() - scene->getX(), (other.width() - layout->width()) / 2);
    EXPECT_EQ(copy.getY() - scene->getY(), (other.height() - layout->height()) / 2);
    // Position is the one intended difference. Once it is made equal, the two descriptions must
    // match in full.
    copy.setPropertyValueSilently("x", scene->value("x"));
    copy.setPropertyValueSilently("y", scene->value("y"));
    EXPECT_EQ(test::describe(copy), test::describe(*scene));

    document.syncLayouts();
    // Syncing what is already alike must not flag anything, or each save would touch unchanged
    // scenes.
    EXPECT_FALSE(other.getSceneById(2)->isChanged() || other.getScreenById(1)->isChanged());

    shared.setX(5);
    local.setX(6);
    shared.setPropertyValueSilently("res", "7");
    document.changeLayout(other);
    EXPECT_EQ(other.findObject(10)->getX(), 5);
    EXPECT_EQ(other.findObject(10)->imageList().size(), 1u);
    // The object with sync off stays at 0 although its counterpart moved to 6. Scene 3 had no edit
    // and stays unflagged.
    EXPECT_EQ(other.findObject(11)->getX(), 0);
    EXPECT_TRUE(other.getSceneById(2)->isChanged());
    EXPECT_FALSE(other.getSceneById(3)->isChanged());
}

TEST_F(Layouts, SynchronisedChildrenFollowTheSourceOrderAroundLocalOnes) {
    for (int id : {11, 13, 19})
        addObject(*scene, id);
    Layout& other = addSyncedLayout();
    Scene& target = *other.getSceneById(2);
    // Puts 10 before everything and 12 behind 11, so the second layout reads 10, 11, 12, 13, 19.
    for (const auto& [id, row] : {std::pair(10, 0), std::pair(12, 2)})
        target.insertChild(row, target.removeChild(&addObject(target, id, "image", {Property{"sync", "0"}})));

    scene->removeChild(scene->findObject(19));
    scene->insertChild(0, scene->removeChild(scene->findObject(13)));
    addObject(*scene, 14);
    document.resetModified();
    document.syncLayouts();
    // The source now reads 13, 11, 14. The local 10 stays in front and 12 stays behind 11, while
    // 19 is gone from both.
    EXPECT_THAT(childIds(target), ElementsAre(10, 13, 11, 12, 14));
    EXPECT_TRUE(target.isChanged());
}

TEST_F(Layouts, ChildrenThatShareAnIdKeepTheirPlaces) {
    for (int id : {11, 12, 11})
        addObject(*scene, id);
    const Scene& target = *addSyncedLayout().getSceneById(2);
    // Compared by address: matching by id alone could swap the two objects numbered 11 or build
    // them anew.
    const SceneObject* first = target.child(0);
    document.syncLayouts();
    EXPECT_EQ(target.child(0), first);
}

TEST_F(Layouts, EachOfTheObjectsThatAMergeHasGivenOneIdFollowsItsOwnOriginal) {
    for (const char* name : {"moon", "star", "star"}) {
        // Each object is made in a run of its own, as when clones add them separately. The two
        // stars then share both id and name, and something else has to tell them apart.
        context.startRun();
        addObject(*scene, 11).setNameWithoutCheck(name);
    }
    const Scene& target = *addSyncedLayout().getSceneById(2);
    // Syncs, then lists each copy as name, x and whether it is local.
    const auto expectCopies = [&](const QStringList& objects) {
        document.syncLayouts();
        QStringList found;
        for (const auto& child : target.childObjects())
            found << child->getName() + child->value("x") + (child->isSync() ? "" : " local");
        EXPECT_EQ(found, objects);
    };
    scene->child(2)->changeProperty("sync", "0");
    scene->child(1)->setX(5);
    expectCopies({"moon0", "star5", "star0 local"});
    scene->removeChild(scene->child(0));
    expectCopies({"star5", "star0 local"});
    // Sharing the star again must find its existing copy instead of adding a second one.
    scene->child(1)->changeProperty("sync", "1");
    expectCopies({"star5", "star0"});
    scene->removeChild(scene->child(0));
    expectCopies({"star0"});
}

TEST_F(Layouts, ASceneMovedOffADeletedScreenKeepsItsOwnValues) {
    addScene(*screen, 4);
    Layout& other = addSyncedLayout();
    other.getSceneById(2)->setX(77);

    // The scene gets a second screen before its first is deleted, so it survives. The other layout
    // must move its own scene 2 and keep the 77, not build it again from the source. Scene 4 was
    // on the deleted screen alone and goes with it.
    addScreen(3).addScene(*scene);
    layout->removeScreen(*screen);
    document.syncLayouts();
    EXPECT_THAT(other.getScreenIds(), ElementsAre(3));
    EXPECT_THAT(other.getScreenById(3)->getSceneIds(), ElementsAre(2));
    EXPECT_EQ(other.getSceneById(2)->getX(), 77);
    EXPECT_THAT(other.removedScreens(), ElementsAre(1));
    EXPECT_THAT(other.removedScenes(), ElementsAre(4));
}

/// Group 10 holds object 11, which lies at 77 in the other layout alone.
struct LocalValues : Layouts {
    LocalValues() {
        addObject(group, 11, "image", {Property{"sync", "0"}});
        other = &addSyncedLayout();
        other->findObject(11)->setPropertyValueSilently("x", "77");
    }

    // Initialised before the constructor body runs, which already adds the child to it.
    SceneObject& group = addObject(*scene, 10, "image", {Property{"x", "5"}});
    Layout* other = nullptr;
};

TEST_F(LocalValues, OutliveTheMoveAndTheDissolvingOfTheirGroup) {
    Scene& newScene = addScene(addScreen(3), 4);
    // Group and child change scenes in the first layout only. The sync must move the other
    // layout's group too, or the 77 of its child would be lost with the old one.
    newScene.addChild(scene->removeChild(&group));
    document.syncLayouts();
    SceneObject* local = other->findObject(11);
    ASSERT_TRUE(local);
    EXPECT_EQ(local->holdingScene()->id(), 4);
    EXPECT_EQ(local->getX(), 77);

    scene->addChild(group.removeChild(group.child(0)));
    newScene.removeChild(&group);
    document.syncLayouts();
    EXPECT_EQ(other->findObject(11), local);
    EXPECT_EQ(local->parentObject(), other->getSceneById(2));
    // The object leaves a group at x 5 with 77 of its own, so 5 + 77 = 82 keeps its place on the
    // screen.
    EXPECT_EQ(local->getX(), 82) << "it stays where it was drawn";
}

TEST_F(LocalValues, AreKeptByAnObjectThatLosesItsSyncRightAfterAMove) {
    addScene(*screen, 4).addChild(scene->removeChild(&group));
    // Sync goes off after the move but before a sync has carried the move over. The other layout
    // must still follow it once.
    group.changeProperty("sync", "0");
    for (int save = 0; save < 2; ++save) {
        document.syncLayouts();
        ASSERT_TRUE(other->findObject(10) && other->findObject(11));
        EXPECT_FALSE(other->findObject(10)->isSync());
        // The first pass carries out the move and flags the scene; the second finds nothing left
        // to do.
        EXPECT_EQ(other->getSceneById(2)->isChanged(), save == 0);
        document.resetModified();
    }
}

TEST_F(LocalValues, ComeBackWithWhatWasDeletedWhenASaveCameBetween) {
    other->getSceneById(2)->setX(33);
    other->getScreenById(1)->setPackId(7);
    EditStates& states = document.editStates();
    const int before = states.current();
    // Each edit has a number. Advancing before the deletion and returning to the former number
    // after the restore is how the document learns that this is the earlier state again, to which
    // the other layout's own values belong.
    states.advance();
    DetachedScreen deleted = layout->removeScreen(*screen);
    document.syncLayouts();
    // The sync in between really deletes everything from the other layout, so its values have to
    // come back from what was kept aside.
    EXPECT_TRUE(other->getScreenIds().isEmpty() && other->getSceneIds().isEmpty());
    layout->restoreScreen(std::move(deleted));
    states.returnTo(before);
    document.syncLayouts();
    EXPECT_EQ(other->getScreenById(1)->getPackId(), 7);
    EXPECT_EQ(other->getSceneById(2)->getX(), 33);
    ASSERT_TRUE(other->findObject(11));
    EXPECT_EQ(other->findObject(11)->getX(), 77);
}

TEST_F(LocalValues, ComeBackWhenSharingTheObjectIsUndoneAfterASave) {
    EditStates& states = document.editStates();
    const int before = states.current();
    states.advance();
    group.child(0)->changeProperty("sync", "1");
    document.syncLayouts();
    // Shared now, the object takes the x of the first layout, which is 0.
    EXPECT_EQ(other->findObject(11)->getX(), 0);
    states.returnTo(before);
    // Plays the undo by hand: the edit holds the old value 0 and the new value 1, and undoing it
    // writes the 0.
    ModelEdit{group.child(0), ParamChanged{"sync", "0", "1"}}.undo();
    document.syncLayouts();
    EXPECT_EQ(other->findObject(11)->getX(), 77);
    EXPECT_FALSE(other->findObject(11)->isSync());
}

class RandomEdits : public Layouts, public testing::WithParamInterface<unsigned> {};

TEST_P(RandomEdits, NeitherLoseNorDoubleAnObjectOfBothLayouts) {
    std::mt19937 random(GetParam());
    addScene(*screen, 3);
    for (int id = 10; id < 22; ++id)
        addObject(*scene, id);
    Layout& other = addSyncedLayout();
    const auto anyObject = [&] {
        const QVector<SceneObject*> objects = layout->allObjects();
        return objects[static_cast<int>(random() % objects.size())];
    };
    struct Deleted {
        std::unique_ptr<SceneObject> object;
        // A QPointer turns null when its object is destroyed, so a parent that has gone for good
        // can be noticed.
        QPointer<SceneObject> parent;
    };
    std::vector<Deleted> deleted;

    for (int step = 0, nextId = 30; step < 1500; ++step) {
        SceneObject* object = anyObject();
        SceneObject* parent = anyObject();
        const bool isScene = object->kind() == ItemKind::Scene;
        switch (random() % 6) {
        case 0:
            addObject(*parent, nextId++, "image", {Property{"sync", QString::number(random() % 2)}});
            break;
        case 1:
            // Deletes only while more than eight are left, so that the later steps still have
            // objects to work on.
            if (!isScene && layout->allObjects().size() > 8)
                deleted.push_back({object->parentObject()->removeChild(object), object->parentObject()});
            break;
        case 2:
            // The undo list plays backwards.
            if (!deleted.empty()) {
                Deleted back = std::move(deleted.back());
                deleted.pop_back();
                // The object returns only to a parent that is alive and stands in a scene.
                // Otherwise it is destroyed together with back.
                if (back.parent && back.parent->holdingScene())
                    back.parent->addChild(std::move(back.object));
            }
            break;
        case 3:
            object->changeProperty("sync", QString::number(random() % 2));
            break;
        default:
            // An object must not become its own child or that of one of its descendants, which
            // would cut the ring off from the scene.
            if (!isScene && object != parent && !object->isAncestorOf(*parent))
                parent->addChild(object->parentObject()->removeChild(object));
        }
        // Syncs in about one step of three, so that several edits gather in between.
        if (random() % 3 != 0)
            continue;

        // The ids are noted before the sync, to tell a local object that was lost from one that
        // the other layout never had.
        const QVector<SceneObject*> before = other.allObjects();
        QSet<int> idsBefore;
        for (const SceneObject* former : before)
            idsBefore << former->id();
        document.syncLayouts();
        QMap<int, SceneObject*> twins;
        for (SceneObject* twin : other.allObjects()) {
            ASSERT_FALSE(twins.contains(twin->id())) << twin->id() << " is there twice, step " << step;
            twins[twin->id()] = twin;
        }
        for (SceneObject* each : layout->allObjects()) {
            bool synchronised = true;
            // An object counts as synchronised only if it and each parent up to the scene have
            // sync on. The loop ends at the scene, which has no parent.
            for (const SceneObject* above = each; above->parentObject(); above = above->parentObject())
                synchronised &= above->isSync();
            SceneObject* twin = twins.value(each->id());
            // Scenes are left out, and so are objects that are not synchronised and were unknown
            // to the other layout.
            if (each->kind() == ItemKind::Scene || (!synchronised && !idsBefore.contains(each->id())))
                continue;
            // A synchronised object must be there under the same parent. A local one must still be
            // there as long as its parent is, wherever that stands.
            if (synchronised) {
                ASSERT_TRUE(twin) << each->id() << ", step " << step;
                ASSERT_EQ(twin->parentObject()->id(), each->parentObject()->id()) << each->id() << ", step " << step;
            } else if (twins.contains(each->parentObject()->id())) {
                ASSERT_TRUE(twin) << each->id() << " was lost, step " << step;
            }
        }
        document.resetModified();
        document.syncLayouts();
        // A second sync straight after the first has nothing to change.
        ASSERT_FALSE(other.getSceneById(2)->isChanged() || other.getSceneById(3)->isChanged()) << "step " << step;
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomEdits, testing::ValuesIn(test::seedsOr({20})), testing::PrintToStringParamName());

TEST_F(Layouts, GiveIdsOfTheirOwnToObjectsThatShareOne) {
    for (const char* x : {"1", "2"}) {
        SceneObject& object = addObject(*scene, 11, "image", {Property{"x", x}, Property{"sync", "0"}});
        addObject(object, 12, "image", {Property{"x", x}});
    }
    Layout& other = addSyncedLayout();
    // Each layout has values of its own.
    other.getSceneById(2)->child(1)->setPropertyValueSilently("x", "7");
    document.setNextId(50);
    RepeatedIds repeated(document);
    EXPECT_THAT(repeated.sceneIds(), ElementsAre(2));
    // The first object keeps 11 and its child 12. The second pair gets 50 and 51, which leaves 52
    // as the next id, and both layouts must give the same numbers to the same objects.
    EXPECT_TRUE(repeated.renumber());
    EXPECT_EQ(document.nextId(), 52);
    for (const auto& each : document.layouts()) {
        const Scene& copy = *each->getSceneById(2);
        EXPECT_THAT(childIds(copy), ElementsAre(11, 50)) << each->getName();
        EXPECT_THAT(childIds(*copy.child(0)) + childIds(*copy.child(1)), ElementsAre(12, 51)) << each->getName();
        // The 2 shows that the child of the second object was renumbered with its own parent and
        // not mixed up with the first.
        EXPECT_EQ(copy.child(1)->child(0)->getX(), 2);
    }
}

TEST_F(Layouts, TellApartObjectsThatShareAnIdAlsoInAnotherOrder) {
    for (const char* x : {"1", "2"}) {
        context.startRun();
        SceneObject& object = addObject(*scene, 11, "image", {Property{"x", x}, Property{"sync", "0"}});
        addObject(object, 12, "image", {Property{"y", x}});
    }
    Scene& wide = *addSyncedLayout().getSceneById(2);
    // Taking the children out and putting them back swapped gives this layout another order than
    // the first, so position cannot tell which object is which.
    SceneObject::Children children = wide.exchangeChildren({});
    std::swap(children[0], children[1]);
    wide.exchangeChildren(std::move(children));
    wide.child(0)->setPropertyValueSilently("x", "1021");
    document.setNextId(50);
    EXPECT_TRUE(RepeatedIds(document).renumber());
    EXPECT_THAT(childIds(*scene), ElementsAre(11, 50));
    // The new id goes to the same object in both layouts, here the one in front, although its x no
    // longer matches either original.
    EXPECT_THAT(childIds(wide), ElementsAre(50, 11));
    EXPECT_EQ(wide.child(0)->child(0)->id(), scene->child(1)->child(0)->id());
    EXPECT_EQ(wide.child(0)->child(0)->getY(), 2);
}

TEST_F(Layouts, HaveReferencesFollowTheNearestOfTheObjectsThatSharedAnId) {
    Screen& other = addScreen(3);
    // Two scenes with the object, each beside one that only refers to it, and one on both screens.
    for (const auto& [home, id] : {std::pair(screen, 20), {&other, 30}}) {
        addObject(addScene(*home, id), 11, "image");
        // The first holder shares the scene with the object, the second sits in a scene beside it
        // on the same screen. This gives the references 25 and 26 on one screen, 35 and 36 on the
        // other.
        for (const int holder : {id, id + 1})
            addObject(holder == id ? *layout->getSceneById(id) : addScene(*home, holder), holder + 5, "refs",
                      {Property{"obj", "11"}});
    }
    addObject(addScene(*screen, 40), 45, "refs", {Property{"obj", "11"}});
    other.addScene(*layout->getSceneById(40));
    addSyncedLayout();
    document.setNextId(50);
    EXPECT_TRUE(RepeatedIds(document).renumber());
    for (const auto& each : document.layouts()) {
        // References near the second object follow it to 50. Object 45 is on both screens, equally
        // near to each, and stays with the one that kept 11.
        for (const auto& [id, expected] : {std::pair(25, 11), {26, 11}, {35, 50}, {36, 50}, {45, 11}})
            EXPECT_EQ(each->findObject(id)->value("obj").toInt(), expected) << id;
    }
}

TEST_F(Layouts, HaveALinkFollowWhatItMeantBeforeTheMerge) {
    Scene& far = addScene(addScreen(3), 20);
    Scene& near = addScene(*screen, 30);
    addSyncedLayout();
    // One clone has let an object refer to its new one far away, the other has a new one beside that.
    SceneObject& theirs = addObject(far, 11);
    SceneObject& holder = addObject(near, 12, "refs", {Property{"obj", "11"}});
    // Notes what the link means while there is a single object 11. Taken later, the note could not
    // tell it from the one added below.
    noteLinks(document, {&near});
    context.startRun();
    SceneObject& ours = addObject(near, 11);
    document.setNextId(50);
    document.syncLayouts();
    EXPECT_TRUE(RepeatedIds(document).renumber());
    EXPECT_NE(ours.id(), theirs.id());
    for (const auto& each : document.layouts())
        EXPECT_EQ(each->findObject(holder.id())->value("obj").toInt(), theirs.id());
    // With each id in use once, a second call has nothing to do and says so.
    EXPECT_FALSE(RepeatedIds(document).renumber());

    // A clone that has not got the new id yet links to the former one.
    for (const auto& each : document.layouts())
        each->renumber(*each->findTwin(theirs), 70);
    // The link still names an id that the object no longer has; the note leads to it under its new
    // number 70.
    EXPECT_TRUE(RepeatedIds(document).renumber());
    for (const auto& each : document.layouts())
        EXPECT_EQ(each->findObject(holder.id())->value("obj"), "70");
}

TEST_F(Layouts, GiveTheIdOfAScreenToNothingElse) {
    // Another clone has added a screen with the id of this one's new scene, and one with that of its new object.
    Scene& room = addScene(addScreen(70), 70);
    addObject(room, 71);
    // Both values say 71, but obj means the object and scr the screen of that number.
    addObject(room, 72, "refs", {Property{"obj", "71"}, Property{"scr", "71"}});
    addScreen(71);
    document.folderTree().insertFolder(std::make_unique<ProjectFolder>(context, 72, "extras"));
    for (const int layouts : {1, 2}) {
        if (layouts == 2)
            addSyncedLayout();
        document.setNextId(80);
        // Brings the clashing ids back before each round, as the round before has replaced them.
        // It changes nothing the first time.
        for (const auto& each : document.layouts()) {
            SceneObject* former = each->getScreenById(70)->getScenes().first();
            each->renumber(*former, 70);
            each->renumber(*former->child(0), 71);
            each->renumber(*former->child(1), 72);
            former->child(1)->setPropertyValueSilently("obj", "71");
        }
        EXPECT_TRUE(RepeatedIds(document).renumber());
        EXPECT_TRUE(RepeatedIds(document).sceneIds().isEmpty());
        for (const auto& each : document.layouts()) {
            const Scene& scene = *each->getScreenById(70)->getScenes().first();
            EXPECT_EQ(each->getSceneById(80), &scene);
            EXPECT_THAT(childIds(scene), ElementsAre(81, 82));
            // The screens keep 70 and 71, so the scene becomes 80 and its objects 81 and 82. The
            // link to the object follows to 81, while the one to the screen stays at 71.
            EXPECT_EQ(scene.child(1)->value("obj") + ' ' + scene.child(1)->value("scr"), "81 71");
        }
    }
}

TEST_F(Layouts, LeaveAnIdToWhatSavedGamesKnowByIt) {
    // Another clone has given the ids to a folder, a scene and objects, of which saved games know only the last.
    document.folderTree().insertFolder(std::make_unique<ProjectFolder>(context, 10, "extras"));
    addScene(*screen, 11);
    for (const int id : {12, 13, 14, 15})
        addObject(*scene, id, id == 15 ? "salesmanager" : "image");
    addObject(*scene, 16, "refs", {Property{"obj", "11"}});
    // The link of 16 is noted while 11 is still the scene alone, so that it goes with the scene
    // later and not with the object that takes the number.
    noteLinks(document, {scene});
    context.startRun();
    Scene& published = addScene(*screen, 20);
    for (const int id : {10, 11, 12, 15})
        addObject(published, id, "salesmanager");
    addObject(addObject(published, 13, "refs", {Property{"persist", "3"}}), 14);
    addSyncedLayout();
    document.setNextId(50);
    EXPECT_TRUE(RepeatedIds(document).renumber());
    EXPECT_TRUE(RepeatedIds(document).sceneIds().isEmpty());
    for (const auto& each : document.layouts()) {
        const Scene& kept = *each->getSceneById(20);
        // The objects in scene 20 keep their numbers although they were added later: the sales
        // managers, the one with persist, and its child 14. The exception is 15, which a sales
        // manager already had in scene 2, so the later one gets 54.
        EXPECT_THAT(childIds(kept), ElementsAre(10, 11, 12, 54, 13));
        EXPECT_THAT(childIds(*kept.child(4)), ElementsAre(14));
        // The plain images 12, 13 and 14 give way and become 51, 52 and 53. Scene 11 has become
        // 50, and the reference in 16 follows it.
        EXPECT_THAT(childIds(*each->getSceneById(2)), ElementsAre(51, 52, 53, 15, 16));
        EXPECT_THAT(each->getScreenById(1)->getSceneIds(), ElementsAre(2, 50, 20));
        EXPECT_EQ(each->findObject(16)->value("obj"), "50");
    }
}

TEST_F(Layouts, LeaveAnIdToWhatSavedObjectsHaveActedOn) {
    // A bar has shown a message by a machine that is older than birthmarks. The button in it opens a chest and a scene.
    Scene& published = addScene(*screen, 20);
    SceneObject& bar = addObject(published, 11, "refs", {Property{"persist", "1"}, Property{"obj", "12"}});
    addObject(published, 12, "refs", {Property{"obj", "13"}}).setBirthmark(12);
    SceneObject& message = addObject(published, 13);
    // Completes a chain from the persistent object: 11 points to 12, that to 13, whose child 14
    // points to 15 and to scene 21. Each of them has to keep its number.
    addObject(message, 14, "refs", {Property{"objs", "15,21"}});
    addObject(published, 15);
    addScene(*screen, 21);
    noteLinks(document, {&published});
    // Without its noted link the bar can be followed only by the id in obj, which makes the chain
    // depend on the numbers themselves.
    bar.setLinkedBirthmarks({});
    // Another clone has given the ids to pictures.
    context.startRun();
    for (const int id : {13, 14, 15, 21})
        addObject(*scene, id);
    addSyncedLayout();
    document.setNextId(50);
    EXPECT_TRUE(RepeatedIds(document).renumber());
    for (const auto& each : document.layouts()) {
        // The pictures stand in the earlier scene and still get the new ids, because nothing
        // persistent leads to them.
        EXPECT_THAT(childIds(*each->getSceneById(2)), ElementsAre(50, 51, 52, 53));
        EXPECT_THAT(each->getScreenById(1)->getSceneIds(), ElementsAre(2, 20, 21));
    }
}

TEST_F(Layouts, KeepAnOwnObjectApartFromTheSharedOneOfAnotherClone) {
    layout->setNewLayout(false);
    Layout& other = addSyncedLayout();
    for (const int id : {11, 12}) {
        // A shared lamp in the first layout and a local cat in the second have the same id without
        // being the same object. For 11 their birthmarks differ; for 12 both are set to 12, so the
        // name has to tell them apart.
        SceneObject& lamp = addObject(*scene, id);
        lamp.setNameWithoutCheck("lamp");
        context.startRun();
        SceneObject& cat = addObject(*other.getSceneById(2), id, "image", {Property{"sync", "0"}});
        cat.setNameWithoutCheck("cat");
        // The second two are older than birthmarks.
        for (SceneObject* object : {&lamp, &cat})
            object->setBirthmark(id == 12 ? 12 : object->birthmark());
    }
    // The constructor does the uniting. The variable is not read afterwards, and renumbering
    // follows while both layouts already hold each other's shared objects.
    const LayoutUnion united(document.layouts());
    EXPECT_TRUE(RepeatedIds(document).renumber());
    // Switches there, back and there again, since each switch syncs from the layout that is left.
    // A cat in the first layout or a missing lamp would show a mix-up.
    for (Layout* each : {&other, layout, &other}) {
        document.changeLayout(*each);
        QStringList names;
        for (const auto& object : other.getSceneById(2)->childObjects())
            names << object->getName();
        names.sort();
        EXPECT_THAT(names, ElementsAre("cat", "cat", "lamp", "lamp"));
        ASSERT_EQ(scene->childCount(), 2);
        EXPECT_EQ(scene->child(0)->getName() + scene->child(1)->getName(), "lamplamp");
    }
}

TEST_F(Layouts, KeepAnOwnObjectApartFromASharedOneWithItsIdAndName) {
    layout->setNewLayout(false);
    Scene& second = *addSyncedLayout().getSceneById(2);
    // Three objects with one id and the same name: one shared in the first layout, one local there
    // and one local in the second. The values 1, 2 and 3 tell which is which.
    for (const auto& [place, x, sync] : {std::tuple(scene, "1", "1"), {scene, "2", "0"}, {&second, "3", "0"}}) {
        context.startRun();
        addObject(*place, 11, "image", {Property{"x", x}, Property{"sync", sync}});
    }
    const LayoutUnion united(document.layouts());
    QStringList values;
    for (const auto& object : second.childObjects())
        values << object->value("x");
    // The second layout gains the shared object and keeps its own, but must not take over the
    // first one's local 2.
    EXPECT_THAT(values, ElementsAre("1", "3"));
}

TEST_F(Layouts, KeepWhatTwoClonesHaveAddedToAGroupThatIsSharedAgain) {
    SceneObject& group = addObject(*scene, 11, "image", {Property{"sync", "0"}});
    addObject(*scene, 13, "refs", {Property{"obj", "12"}});
    SceneObject& other = *addSyncedLayout().getSceneById(2)->child(0);
    // The group is local, so each layout adds its own 12 to it and neither sees the other's.
    addObject(group, 12, "image", {Property{"sync", "0"}});
    context.startRun();
    addObject(other, 12, "image", {Property{"x", "3"}, Property{"sync", "0"}});
    document.setNextId(50);
    EXPECT_TRUE(RepeatedIds(document).renumber());
    // Sharing the group again brings the first layout's child into the second, next to the one
    // that was renumbered to 50 and keeps its x of 3.
    group.changeProperty("sync", "1");
    document.syncLayouts();
    EXPECT_THAT(childIds(group), ElementsAre(12));
    EXPECT_THAT(childIds(other), testing::UnorderedElementsAre(12, 50));
    EXPECT_EQ(other.findObject(50)->getX(), 3);
    // What all layouts share means the first one's, be there another beside it.
    for (const auto& each : document.layouts())
        EXPECT_EQ(each->findObject(13)->value("obj"), "12");
}

TEST_F(Layouts, TakeAMissedSwitchFromTheFirstThatHasTheObject) {
    for (const auto& [id, sync] : {std::pair(11, "0"), {12, "1"}, {13, "0"}})
        addObject(*scene, id, "image", {Property{"x", "9"}, Property{"sync", sync}});
    const Layout& second = addSyncedLayout();
    const Layout& third = addSyncedLayout();
    // Turns each switch round in the third layout and moves its objects to 5, so it disagrees with
    // the other two about everything.
    for (const auto& object : third.getSceneById(2)->childObjects()) {
        object->setPropertyValueSilently("x", "5");
        object->setPropertyValueSilently("sync", object->isSync() ? "0" : "1");
    }
    // Its own, which the others need not follow.
    scene->removeChild(scene->findObject(13));
    const LayoutUnion united(document.layouts());
    EXPECT_THAT(childIds(*scene), ElementsAre(11, 12));
    // For 11 and 12 the first layout decides, and for 13, which it has deleted, the second. The
    // third gives up each 5 and its turned switches, and 13 does not return to the first.
    for (const Layout* each : {&second, &third}) {
        QStringList values;
        for (const auto& object : each->getSceneById(2)->childObjects())
            values << object->value("x") + ' ' + object->value("sync");
        EXPECT_THAT(values, ElementsAre("9 0", "9 1", "9 0"));
    }
}

TEST_F(Layouts, HaveAnObjectOnceWhenItIsRenamedAndThenSharedAgain) {
    SceneObject& button = addObject(*scene, 41);
    SceneObject& caption = addObject(button, 42);
    // As in projects that are older than birthmarks.
    button.setBirthmark(41);
    caption.setBirthmark(42);
    Layout& other = addSyncedLayout();
    button.changeProperty("sync", "0");
    // The new name stays in the first layout, as the caption is local by then. With old birthmarks
    // that merely repeat the id, neither name nor birthmark clearly says that the two captions are
    // one.
    caption.setNameWithoutCheck("start");
    document.syncLayouts();
    scene->addChild(button.removeChild(&caption)).changeProperty("sync", "1");
    document.syncLayouts();
    const QVector<SceneObject*> objects = other.allObjects();
    // The caption was under the button in the second layout and is now shared beside it; the
    // former place must not keep a second 42.
    EXPECT_EQ(std::ranges::count(objects, 42, &SceneObject::id), 1);
}

TEST_F(Layouts, KeepBothObjectsToWhichTwoClonesHaveGivenOneId) {
    Scene& second = addScene(*screen, 3);
    Layout& other = addSyncedLayout();
    const auto add = [](Scene& to, const char* name) {
        to.addChild(std::make_unique<SceneObject>(to.context(), 100, "image", name), false);
    };
    // The first layout has mine in both scenes and theirs in the second one; the other layout has
    // just theirs. An object with id 100 can thus be at home in two scenes, and finding one must
    // not be taken for having found the rest.
    add(*scene, "mine");
    add(second, "mine");
    add(second, "theirs");
    add(*other.getSceneById(3), "theirs");
    const LayoutUnion united(document.layouts());
    for (Layout* each : {&other, layout, &other}) {
        document.changeLayout(*each);
        for (const auto& [id, names] : {std::pair(2, QStringList{"mine"}), {3, QStringList{"mine", "theirs"}}}) {
            QStringList present;
            for (const auto& object : each->getSceneById(id)->childObjects())
                present << object->getName();
            EXPECT_EQ(present, names) << each->getName();
        }
    }
}

TEST_F(Layouts, HaveWhatIsTheirOwnOnceAfterAMoveThatWasCutShort) {
    Scene& second = addScene(*screen, 3);
    SceneObject& sun = addObject(*scene, 11);
    addObject(sun, 12, "image", {Property{"sync", "0"}});
    Layout& other = addSyncedLayout();
    // The second layout still has it in its former place too.
    CopyIds sameIds{.keepIds = true};
    // A clone with the same ids leaves the sun and its local child in both scenes of the second
    // layout, as if the move had been half done there.
    other.getSceneById(3)->addChild(other.findObject(11)->cloneTree(sameIds));
    second.addChild(scene->removeChild(&sun));
    const LayoutUnion united(document.layouts());
    // The former place is cleared, and the local object survives exactly once.
    EXPECT_EQ(std::ranges::count(other.allObjects(), 12, &SceneObject::id), 1);
}

TEST_F(Layouts, TakeNoObjectForTheMovedOneWhoseIdItHasSinceAMerge) {
    Scene& second = addScene(*screen, 3);
    const SceneObject& lamp = addObject(*scene, 11);
    context.startRun();
    addObject(second, 11);
    // Scene 3 does have an object 11, but from another run, so the move is not taken as done and
    // the lamp stays where it is.
    EXPECT_FALSE(document.finishMove(11, 2, 3));
    EXPECT_EQ(scene->childCount(), 1);
    CopyIds sameId{.keepIds = true};
    second.addChild(lamp.clone(sameId));
    // Now a copy of the lamp itself has arrived, so the one in scene 2 can go. The stranger with
    // the same id remains beside the copy.
    EXPECT_TRUE(document.finishMove(11, 2, 3));
    EXPECT_EQ(scene->childCount(), 0);
    EXPECT_EQ(second.childCount(), 2);
}

/// Layouts that were each changed without the others, and then came together in a merge.
class MergedLayouts : public Layouts, public testing::WithParamInterface<unsigned> {
protected:
    /// Of what the layout shares, or of what it has alone.
    static QSet<int> idsOf(const Layout& layout, bool shared) {
        QSet<int> ids;
        for (const SceneObject* object : layout.allObjects()) {
            // With shared set this keeps objects that are not local, otherwise those that are.
            if (object->isLocal() != shared)
                ids << object->id();
        }
        return ids;
    }

    // Makes one random edit within a single layout, without a sync. Adding has two of the five
    // cases, so that layouts tend to grow.
    void edit(Layout& changed) {
        const QVector<SceneObject*> objects = changed.allObjects();
        SceneObject* object = objects[below(objects.size())];
        SceneObject* parent = objects[below(objects.size())];
        const bool isScene = object->kind() == ItemKind::Scene;
        switch (below(5)) {
        case 0:
        case 1:
            parent->insertChild(below(parent->childCount() + 1),
                                std::make_unique<SceneObject>(context, nextId, "image", "o"));
            // Under a local parent the new object is always local, elsewhere in about one case of
            // four. Ids count on across layouts, so one that turns up in two of them means the
            // same object.
            parent->findObject(nextId++)->setPropertyValueSilently("sync",
                                                                   parent->isLocal() || below(4) == 0 ? "0" : "1");
            break;
        case 2:
            if (!isScene)
                object->parentObject()->removeChild(object);
            break;
        case 3:
            object->setPropertyValueSilently("x", QString::number(below(1000)));
            break;
        default:
            // Moves stay among shared or among local objects, since crossing over would change to
            // whom the object belongs.
            if (!isScene && object != parent && !object->isAncestorOf(*parent) &&
                object->isLocal() == parent->isLocal())
                parent->addChild(object->parentObject()->removeChild(object));
        }
    }

    // Gives 0 to bound - 1; the bound must be above zero.
    int below(int bound) { return static_cast<int>(random() % static_cast<unsigned>(bound)); }

    std::mt19937 random{GetParam()};
    int nextId = 200;
};

TEST_P(MergedLayouts, LoseNothingAndAreInLine) {
    layout->setNewLayout(false);
    addScene(*screen, 3);
    for (int count = 0; count < 40; ++count)
        edit(*layout);
    // Starts at 2 to 4 and ends at 1, which adds one to three layouts.
    for (int count = 2 + below(3); count > 1; --count) {
        Layout& added = addLayout(QString::number(count), 800, 600);
        added.setNewLayout(true);
        added.syncWithLayout(*layout);
    }
    QSet<int> shared;
    std::vector<QSet<int>> own;
    for (const auto& each : document.layouts()) {
        for (int count = below(9); count > 0; --count)
            edit(*each);
        shared += idsOf(*each, true);
    }
    // An id that is local here but shared in another layout counts as shared, so the set keeps
    // what is truly the layout's own.
    for (const auto& each : document.layouts())
        own.push_back(idsOf(*each, false) - shared);

    const LayoutUnion united(document.layouts());
    // Uniting once must be enough: a second time no scene is left to change.
    EXPECT_TRUE(LayoutUnion(document.layouts()).scenes().isEmpty()) << "the second time";
    for (std::size_t index = 0; index < own.size(); ++index) {
        Layout& each = *document.layouts()[index];
        QSet<int> ids;
        for (const SceneObject* object : each.allObjects()) {
            EXPECT_FALSE(ids.contains(object->id())) << object->id() << " is there twice";
            ids << object->id();
        }
        // Each layout must end up with whatever any of them shared, and below with what it had
        // alone.
        EXPECT_TRUE(ids.contains(shared)) << index;
        EXPECT_TRUE(ids.contains(own[index])) << index;
    }
    for (const auto& each : document.layouts()) {
        document.resetModified();
        document.changeLayout(*each);
        for (const auto& other : document.layouts())
            EXPECT_FALSE(other->getSceneById(2)->isChanged() || other->getSceneById(3)->isChanged());
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, MergedLayouts, testing::ValuesIn(test::seedsOr({1, 2, 3, 4, 5, 6, 7, 8})),
                         testing::PrintToStringParamName());

TEST_F(Layouts, SyncSpreadsToChildrenAndToTheOtherLayouts) {
    SceneObject& parent = addObject(*scene, 10);
    addObject(parent, 11);
    Layout& other = addSyncedLayout();
    parent.changeProperty("sync", "0");
    // Switching sync off reaches the child and the other layout at once, without a call to
    // syncLayouts.
    EXPECT_FALSE(parent.child(0)->isSync() || other.findObject(10)->isSync() || other.findObject(11)->isSync());
    EXPECT_TRUE(other.getSceneById(2)->isChanged());

    // The move is known to the first layout only, so the other still has the object in its former
    // scene when sync is switched on.
    addScene(*screen, 4).addChild(scene->removeChild(&parent));
    parent.changeProperty("sync", "1");
    EXPECT_TRUE(other.findObject(11)->isSync()) << "also when the object has moved since the last save";
}

TEST_F(Layouts, SyncStaysOffInWhatBelongsToOneLayoutAlone) {
    layout->setNewLayout(false);
    for (const int id : {10, 11})
        addObject(*scene, id, "image", {Property{"sync", "0"}});
    Layout& other = addSyncedLayout();
    document.changeLayout(other);
    Scene& copy = *other.getSceneById(2);
    SceneObject& window = *copy.child(0);
    SceneObject& button = window.addChild(copy.removeChild(copy.child(1)));
    addObject(button, 12, "image", {Property{"sync", "0"}});
    // The button now hangs under a window that is local to the second layout. Turning its sync on
    // must not carry it or its child 12 into the first, as the next checks show.
    button.changeProperty("sync", "1");
    document.syncLayouts();
    const LayoutUnion united(document.layouts());
    EXPECT_THAT(childIds(*scene), ElementsAre(10, 11));
    EXPECT_THAT(childIds(window), ElementsAre(11));
    EXPECT_THAT(childIds(button), ElementsAre(12));

    // Sharing the window itself does bring the whole tree over: the first layout then has 10 alone
    // at the top, with 12 further down.
    window.changeProperty("sync", "1");
    document.syncLayouts();
    EXPECT_THAT(childIds(*scene), ElementsAre(10));
    EXPECT_TRUE(scene->findObject(12));
}

TEST_F(Layouts, SyncSpreadsToWhatIsDeletedElsewhereAtThatMoment) {
    SceneObject& parent = addObject(*scene, 10);
    addObject(parent, 11);
    Layout& other = addSyncedLayout();
    for (const char* sync : {"0", "1"}) {
        std::unique_ptr<SceneObject> deleted = scene->removeChild(&parent);
        document.syncLayouts();
        scene->addChild(std::move(deleted));
        // The switch is changed after the object is back in the first layout but before a sync has
        // restored it in the second, which must not return with its former flag.
        parent.changeProperty("sync", sync);
        document.syncLayouts();
        for (int id : {10, 11})
            EXPECT_EQ(other.findObject(id)->value("sync"), sync) << id;
    }
}

TEST_F(Layouts, DeletingTheCurrentLayoutHandsItsEditsOn) {
    Layout& other = addSyncedLayout();
    addObject(*scene, 10);
    // Object 10 has not been synced yet, so deleting the current layout has to pass it on first.
    // The caller owns the deleted layout and can add it again, which takes its name off the list.
    auto deleted = document.deleteLayout(layout);
    EXPECT_EQ(document.currentLayout(), &other);
    EXPECT_TRUE(other.findObject(10));
    EXPECT_THAT(document.deletedLayoutNames(), ElementsAre("L"));
    document.addLayout(std::move(deleted));
    EXPECT_TRUE(document.deletedLayoutNames().isEmpty());
}

TEST_F(Layouts, APackProfileHoldsUntilThePackIdsAreRestored) {
    layout->setPackProfiles({{"web", {{1, 4}}}});
    EXPECT_EQ(layout->getPackProfilesWithCurrent().first(), (PackProfile{"Current", {{1, 0}}}));
    // There is one saved profile, at index 0. The current one is only shown in front of the list
    // and has no index here.
    EXPECT_FALSE(layout->selectPackProfile(1));
    EXPECT_TRUE(layout->selectPackProfile(0));
    EXPECT_EQ(screen->getPackId(), 4);
    layout->restorePackIds();
    EXPECT_EQ(screen->getPackId(), 0);
    EXPECT_FALSE(document.isModified());
}

TEST_F(Layouts, APreloadProfileHoldsUntilThePreloadsAreRestored) {
    addObject(*scene, 10, "refs", {Property{"scr", "5"}});
    addObject(*scene, 11, "refs", {Property{"scr", "7"}});
    screen->setPreloadIds({5});
    // Screen 99 does not exist and is passed over.
    layout->setPreloadProfiles({{"eager", {{1, {7, 8}}, {99, {1}}}}});
    EXPECT_FALSE(layout->selectPreloadProfile(1));
    EXPECT_TRUE(layout->selectPreloadProfile(0));
    // Nothing on the screen leads to 8, so only 7 of the profile's two ids remains.
    EXPECT_THAT(screen->updatePreloadIds(), ElementsAre(7));
    layout->restorePreloadIds();
    EXPECT_THAT(screen->updatePreloadIds(), ElementsAre(5));
    EXPECT_THAT(screen->preloadIdsOff(), ElementsAre(7));
}

TEST_F(Layouts, AScreenKnowsWhatItPreloadsAndHowMuchTextureItNeeds) {
    int id = 10;
    for (const char* target : {"5", "7", "1"})
        addObject(*scene, id++, "refs", {Property{"scr", target}, Property{"imgs", "3,4"}});
    screen->setPreloadIds({7, 9});
    // Preloads are limited to screens that the objects refer to, so 9 drops out. Screen 5 is a
    // target that is not preloaded, and 1 is the screen itself, which counts as neither.
    EXPECT_THAT(screen->updatePreloadIds(), ElementsAre(7));
    EXPECT_THAT(screen->preloadIdsOff(), ElementsAre(5));

    resources.images[3] = {100, 50};
    const TextureArea area = screen->getTextureArea();
    // Two pixels are added each way: 102 * 52 = 5304. Rounded up to powers of two that is 128 * 64
    // = 8192. Three objects use image 3, but it counts once, and the missing image 4 is reported
    // once.
    EXPECT_EQ(area.pixels, 5304);
    EXPECT_EQ(area.pow2Pixels, 8192);
    EXPECT_THAT(prompts.texts(), ElementsAre("Image resource (id=4) not found!"));
}

TEST_F(Layouts, TheFolderTreeOrdersScreensAndFollowsTheLayout) {
    FolderTree& tree = document.folderTree();
    ProjectFolder& folder = tree.insertFolder(std::make_unique<ProjectFolder>(context, 50, "F"));
    for (int id : {3, 4, 5})
        addScreen(id);
    tree.insertScreen(4, &folder);
    tree.insertScreen(5, &folder, 0);
    // Screen 5 goes to row 0 of the folder and pushes 4 to row 1. The folder lies between screens
    // 1 and 3.
    EXPECT_THAT(tree.getScreenIDs(), ElementsAre(1, 5, 4, 3));
    EXPECT_EQ(tree.placeOf(4)->row, 1);

    tree.insertFolder(tree.takeFolder(&folder), 0);
    tree.matchScreens({1, 3, 4, 6});
    // The folder now comes first with 4 in it; 5 is dropped because the list lacks it, and the new
    // 6 goes to the end.
    EXPECT_THAT(tree.getScreenIDs(), ElementsAre(4, 1, 3, 6));
    // The layout still has screen 5, which the tree no longer knows, so it is put last instead of
    // being left out.
    EXPECT_EQ(document.screensInTreeOrder(*layout).last()->id(), 5);
}

} // namespace
} // namespace tessarine::level
