#include "levelcomposer/dialogs/exchange/ImportHiddenDialog.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "tests/levelcomposer/mainwindow/WindowTest.h"

namespace tessarine::level {
namespace {

struct HiddenObjectTools : testing::Test, test::WindowRig {
    Scene& newScene() {
        createProject();
        addSystemImage();
        return addScene(addScreen("Attic"), "Room");
    }
    QPoint pivotOf(int image) {
        const auto& found = storage.resources().base.images[image];
        return QPoint(found.px, found.py);
    }
};

TEST_F(HiddenObjectTools, RecalculatingPivotsAlignsEachUnderlayAndNothingElse) {
    Scene& scene = newScene();
    const int key = addImage("key", {20, 10});
    const int shadow = addImage("shadow", {60, 60});
    const int stray = addImage("stray", {80, 80});
    addObject(scene, "hidobj", "key", {{"res", QString::number(key)}, {"bg", QString::number(shadow)}});
    addObject(scene, "hidobj", "without underlay", {{"res", QString::number(key)}, {"bg", ""}});
    addObject(scene, "hidobj", "without image", {{"res", ""}, {"bg", QString::number(stray)}});
    saveAndOpen();
    const QPoint systemPivot = pivotOf(0);

    prompts.answers = {Answer::Ok};
    trigger(Action::RecalculateHiddenObjectPivots);
    EXPECT_EQ(pivotOf(shadow), QPoint(10, 5));
    EXPECT_EQ(pivotOf(stray), QPoint(40, 40));
    EXPECT_EQ(pivotOf(0), systemPivot);
}

TEST_F(HiddenObjectTools, TheListsConfigurationRowOpensTheImport) {
    const int list = addObject(newScene(), "hidlst", "list").id();
    saveAndOpen();
    bench().project.selectById(list);
    ProjectPropertyBrowser& panel = bench().properties;
    ASSERT_TRUE(panel.findRow("configFile"));
    panel.setCurrentItem(panel.findRow("configFile"));
    bool opened = false;
    onNextDialog([&](QDialog& dialog) {
        opened = dynamic_cast<ImportHiddenDialog*>(&dialog) != nullptr;
        dialog.reject();
    });
    panel.pressCurrentRow();
    EXPECT_TRUE(opened);
}

} // namespace
} // namespace tessarine::level
