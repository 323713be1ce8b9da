#include "tests/support/tree/TreeRig.h"

namespace tessarine::level {
namespace {

using enum TreeCommand;

/// The object "ray" belongs to each layout alone, and lies at 99 in the second, which nobody looks at.
class LocalObjects : public testing::TestWithParam<SaveMode>, public test::TreeRig {
protected:
    LocalObjects() {
        createSample(GetParam(), 2);
        paste("menu/back", PasteLinkInto, "extras/level");
        EXPECT_TRUE(storage.saveProject());
        editRay("sync", "0");
        project.changeLayout(document.layoutAt(1));
        editRay("x", "99");
        project.changeLayout(document.layoutAt(0));
    }

    /// The places of the second layout's rays, by scene.
    QStringList savedRays() {
        EXPECT_TRUE(storage.saveProject()) << prompts.texts().join('\n');
        TestEditor reader(Types::Sample, "Bob");
        EXPECT_TRUE(reader.storage.openProject(storage.getProjectFilePath()));
        QStringList rays;
        for (const SceneObject* object : reader.document.layoutAt(1)->allObjects()) {
            if (object->getName() == "ray")
                rays << object->holdingScene()->getName() + ' ' + object->value("x");
        }
        return rays;
    }

private:
    void editRay(const QString& property, const QString& value) {
        select({"menu/back/sun/ray"});
        project.changeTreeItemEditMode();
        objectAt("menu/back/sun/ray").propertyValueChanged(property, value);
        project.switchOffEditMode();
    }
};

TEST_P(LocalObjects, OutliveWhatIsDoneToTheirParentsInAnotherLayout) {
    run(MakeSceneUnshared, "menu/back");
    EXPECT_THAT(savedRays(), testing::ElementsAre("back 99", "back 99")) << "unshared";
    drop({at("menu/back/sun")}, at("extras/level/field"));
    EXPECT_THAT(savedRays(), testing::UnorderedElementsAre("field 99", "back 99")) << "moved to another scene";
    drop({at("extras/level/field/sun")}, at("extras/level/field/tree"));
    EXPECT_THAT(savedRays(), testing::UnorderedElementsAre("field 99", "back 99")) << "moved within the scene";
}

INSTANTIATE_TEST_SUITE_P(In, LocalObjects, testing::Values(SaveMode::OneFile, SaveMode::Split));

} // namespace
} // namespace tessarine::level
