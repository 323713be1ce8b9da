#include "tests/support/model/ModelRig.h"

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
    second.addScene(*scene, 0);
    document.setCurrentScreen(&second);
    document.setCurrentScene(scene);
    EXPECT_EQ(scene->iconName(), "scene-shared");

    DetachedScreen detached = layout->removeScreen(second);
    EXPECT_THAT(layout->getSceneIds(), ElementsAre(2));
    EXPECT_THAT(layout->removedScenes(), ElementsAre(4));
    EXPECT_THAT(layout->removedScreens(), ElementsAre(3));
    EXPECT_FALSE(scene->isShared() || document.currentScreen() || document.currentScene());

    detached.ownScenes[0]->setChanged(false);
    EXPECT_THAT(layout->restoreScreen(std::move(detached)).getSceneIds(), ElementsAre(2, 4));
    EXPECT_TRUE(layout->removedScenes().isEmpty() && layout->removedScreens().isEmpty());
    EXPECT_TRUE(layout->getSceneById(4)->isChanged());
    EXPECT_FALSE(second.removeScene(*scene));
    EXPECT_TRUE(screen->removeScene(*scene));
}

TEST_F(Layouts, ANewLayoutTakesEverythingAndLaterOnlyWhatIsSynchronised) {
    SceneObject& shared = addObject(*scene, 10);
    SceneObject& local = addObject(*scene, 11, "image", {Property{"sync", "0"}});
    addScene(*screen, 3);
    Layout& other = addSyncedLayout();
    EXPECT_EQ(other.getScreenById(1)->getWidth(), 800);
    EXPECT_EQ(test::describe(*other.getSceneById(2)), test::describe(*scene));

    document.syncLayouts();
    EXPECT_FALSE(other.getSceneById(2)->isChanged() || other.getScreenById(1)->isChanged());

    shared.setX(5);
    local.setX(6);
    shared.setPropertyValueSilently("res", "7");
    document.changeLayout(other);
    EXPECT_EQ(other.findObject(10)->getX(), 5);
    EXPECT_EQ(other.findObject(10)->imageList().size(), 1u);
    EXPECT_EQ(other.findObject(11)->getX(), 0);
    EXPECT_TRUE(other.getSceneById(2)->isChanged());
    EXPECT_FALSE(other.getSceneById(3)->isChanged());
}

TEST_F(Layouts, SynchronisedChildrenFollowTheSourceOrderAroundLocalOnes) {
    for (int id : {11, 13, 19})
        addObject(*scene, id);
    Layout& other = addSyncedLayout();
    Scene& target = *other.getSceneById(2);
    for (const auto& [id, row] : {std::pair(10, 0), std::pair(12, 2)})
        target.insertChild(row, target.removeChild(&addObject(target, id, "image", {Property{"sync", "0"}})));

    scene->removeChild(scene->findObject(19));
    scene->insertChild(0, scene->removeChild(scene->findObject(13)));
    addObject(*scene, 14);
    document.resetModified();
    document.syncLayouts();
    EXPECT_THAT(childIds(target), ElementsAre(10, 13, 11, 12, 14));
    EXPECT_TRUE(target.isChanged());
}

TEST_F(Layouts, ASceneMovedOffADeletedScreenKeepsItsOwnValues) {
    addScene(*screen, 4);
    Layout& other = addSyncedLayout();
    other.getSceneById(2)->setX(77);

    addScreen(3).addScene(*scene);
    layout->removeScreen(*screen);
    document.syncLayouts();
    EXPECT_THAT(other.getScreenIds(), ElementsAre(3));
    EXPECT_THAT(other.getScreenById(3)->getSceneIds(), ElementsAre(2));
    EXPECT_EQ(other.getSceneById(2)->getX(), 77);
    EXPECT_THAT(other.removedScreens(), ElementsAre(1));
    EXPECT_THAT(other.removedScenes(), ElementsAre(4));
}

TEST_F(Layouts, SyncSpreadsToChildrenAndToTheOtherLayouts) {
    SceneObject& parent = addObject(*scene, 10);
    addObject(parent, 11);
    Layout& other = addSyncedLayout();
    parent.propertyValueChanged("sync", "0");
    EXPECT_FALSE(parent.child(0)->isSync() || other.findObject(10)->isSync() || other.findObject(11)->isSync());
    EXPECT_TRUE(other.getSceneById(2)->isChanged());
}

TEST_F(Layouts, DeletingTheCurrentLayoutHandsItsEditsOn) {
    Layout& other = addSyncedLayout();
    addObject(*scene, 10);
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
    EXPECT_FALSE(layout->selectPackProfile(1));
    EXPECT_TRUE(layout->selectPackProfile(0));
    EXPECT_EQ(screen->getPackId(), 4);
    layout->restorePackIds();
    EXPECT_EQ(screen->getPackId(), 0);
    EXPECT_FALSE(document.isModified());
}

TEST_F(Layouts, AScreenKnowsWhatItPreloadsAndHowMuchTextureItNeeds) {
    int id = 10;
    for (const char* target : {"5", "7", "1"})
        addObject(*scene, id++, "refs", {Property{"scr", target}, Property{"imgs", "3,4"}});
    screen->setPreloadIds({7, 9});
    EXPECT_THAT(screen->updatePreloadIds(), ElementsAre(7));
    EXPECT_THAT(screen->preloadIdsOff(), ElementsAre(5));

    resources.images[3] = {100, 50};
    const TextureArea area = screen->getTextureArea();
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
    EXPECT_THAT(tree.getScreenIDs(), ElementsAre(1, 5, 4, 3));
    EXPECT_EQ(tree.placeOf(4)->row, 1);

    tree.insertFolder(tree.takeFolder(&folder), 0);
    tree.matchScreens({1, 3, 4, 6});
    EXPECT_THAT(tree.getScreenIDs(), ElementsAre(4, 1, 3, 6));
    EXPECT_EQ(document.screensInTreeOrder(*layout).last()->id(), 5);
}

} // namespace
} // namespace tessarine::level
