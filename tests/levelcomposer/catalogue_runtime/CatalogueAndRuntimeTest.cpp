#include "tests/support/qt/QtTesting.h"

#include "project/model/items/ObjectState.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/viewer/GameRig.h"

namespace tessarine::level {
namespace {

enum class Form { OneFile, Split, Build };

const QStringList kDataOnlyTypes{"animation", "builder", "pet", "stat"};

/// The shipped catalogue and the editor's writers on one side, the real player on the other.
class CatalogueAndRuntime : public testing::TestWithParam<Form> {
protected:
    /// Gives the game the project in the form under test, and starts it.
    void play() {
        const QString folder = fromPath(game.project.path());
        const SaveMode mode = GetParam() == Form::Split ? SaveMode::Split : SaveMode::OneFile;
        ASSERT_TRUE(editor.storage.saveProject(editor.storage.getProjectFilePath(), mode));
        ASSERT_TRUE(copyFolder(editor.storage.getProjectDir(), folder, IfExists::Replace));
        if (GetParam() == Form::Build) {
            ASSERT_TRUE(saveExportProjectType0(editor.document, editor.layout(), folder, {"res", "text"}));
        }
        ASSERT_TRUE(game.start()) << game.log.errors;
    }

    Scene& firstScene() {
        editor.createProject();
        editor.addText("The player complains of a texts base without a text.");
        return editor.addScene(editor.addScreen("first", &editor.addFolder("screens")), "scene");
    }

    test::TestEditor editor;
    test::GameRig game;
};

TEST_P(CatalogueAndRuntime, EveryClassHasATypeAndADefaultObjectOfEveryTypeLoads) {
    Scene& scene = firstScene();
    QMap<QString, int> ids;
    for (const ObjectTypeEntry& type : editor.sets.objectTypes()) {
        if (type.tag != kErrorObjectType && !kDataOnlyTypes.contains(type.tag))
            ids[type.tag] = editor.addObject(scene, type.tag, type.tag).id();
    }
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(100);

    for (const std::string& tag : game.engine().factory.tags())
        EXPECT_TRUE(editor.sets.getObjectTypeInfo(QString::fromStdString(tag))) << tag << " is not in the catalogue";
    for (auto id = ids.cbegin(); id != ids.cend(); ++id)
        EXPECT_TRUE(game.engine().objects.at(*id)) << id.key() << " did not load";
    // A new wallet names no economy yet, and says so.
    EXPECT_THAT(game.log.alerts, testing::Each(testing::StartsWith("GWallet::init")));
    EXPECT_EQ(game.log.errors, "");
}

TEST_P(CatalogueAndRuntime, TypesThatOnlyHoldDataAreSkipped) {
    Scene& scene = firstScene();
    for (const QString& type : kDataOnlyTypes)
        editor.addObject(scene, type, type);
    const int imageId = editor.addObject(scene, "image", "after").id();
    ASSERT_NO_FATAL_FAILURE(play());

    EXPECT_TRUE(game.engine().objects.at(imageId));
    EXPECT_EQ(QString::fromStdString(game.log.errors).count("not found"), kDataOnlyTypes.size());
    EXPECT_THAT(game.log.alerts, testing::IsEmpty());
}

TEST_P(CatalogueAndRuntime, TextsFlagsAndTheOrderOfAScriptReachTheGame) {
    Scene& scene = firstScene();
    const QString text = "<a> & \"b\" \\ 'я'\n😀";
    const int labelId = editor.addObject(scene, "text", "label", {{"txt", text}}).id();
    SceneObject& hidden = editor.addObject(scene, "image", "hidden", {{"x", "-12.5"}});
    hidden.setHiddenInGame(true);
    SceneObject& machine = editor.addObject(scene, "machine", "walker");
    ObjectState& state = machine.addState();
    state.addProperty("wait", state.addProperty("move", state.addProperty("wait")));
    ASSERT_NO_FATAL_FAILURE(play());

    EXPECT_EQ(game.object(labelId).getParam("txt"), text.toStdString());
    EXPECT_FALSE(game.object(hidden.id()).visible);
    EXPECT_EQ(game.object(hidden.id()).x, -12.5F);
    std::vector<std::string> commands;
    for (const viewer::GDataPtr& command : game.object(machine.id()).params().findChild("st")->children())
        commands.emplace_back(command->tag());
    EXPECT_THAT(commands, testing::ElementsAre("wait", "move", "wait"));
}

INSTANTIATE_TEST_SUITE_P(Forms, CatalogueAndRuntime, testing::Values(Form::OneFile, Form::Split, Form::Build));

} // namespace
} // namespace tessarine::level
