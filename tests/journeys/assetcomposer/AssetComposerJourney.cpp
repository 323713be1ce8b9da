#include "tests/support/assets/AssetProject.h"

#include "common/environment/Programs.h"
#include "tests/support/programs/Display.h"
#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"

#include <QDir>

namespace tessarine::test {
namespace {

struct AssetComposerJourney : testing::Test, AssetProject {
    Display display;
    Installation installation{&display};
};

TEST_F(AssetComposerJourney, AProjectMadeFromAFolderIsThereAfterARestartAndObeysLevelComposer) {
    picture("hero.png");
    const QString home = folder / "new";
    QDir().mkpath(home);
    installation.settings("Asset composer")->setValue("open_project_onstart", false);

    RunningProgram& first = installation.start(Program::AssetComposer);
    // Wine shows the hub's icon in a window of its own, which would take the keyboard from what is typed.
    if (!Wine::programs().isEmpty()) {
        ASSERT_FALSE(display.awaitWindow("^Wine System Tray$").isEmpty());
    }
    ASSERT_FALSE(display.awaitWindow("^Asset Composer 2014").isEmpty());
    display.press("ctrl+n");
    ASSERT_FALSE(display.awaitWindow("^New resource base").isEmpty());
    display.type(Wine::pathFor(home) + "\t\tmain\t" + Wine::pathFor(folder / "art"));
    display.press("Return");
    ASSERT_TRUE(waitUntil([&] { return folder.read("new/main/main.vova").contains("System/"); }));
    EXPECT_TRUE(folder.exists("new/main/art/hero.png"));
    EXPECT_TRUE(folder.exists("new/locked"));
    ASSERT_FALSE(display.awaitWindow("project.resproj").isEmpty());
    // Until the import is done, its progress has the keyboard.
    ASSERT_TRUE(waitUntil([&] {
        display.press("ctrl+q");
        return !first.isRunning();
    }));
    ASSERT_EQ(first.awaitExit(), 0) << first.output();
    EXPECT_FALSE(folder.exists("new/locked"));

    ScriptedPeer levelComposer(peer::kLevelComposer);
    ASSERT_TRUE(levelComposer.join(installation.hubPort(), home));
    RunningProgram& second = installation.start(Program::AssetComposer, {home + "/project.resproj"});
    // The alert about the missing fonts is left unanswered, and must not hold back the link.
    ASSERT_FALSE(display.awaitWindow("^Asset Composer$").isEmpty());
    ASSERT_TRUE(levelComposer.await(Command::AssetComposerStarted));
    levelComposer.send(peer::kAssetComposer, Command::DeleteResources, "1");
    ASSERT_TRUE(levelComposer.await(Command::AssetComposerEndDelete)) << second.output();
    EXPECT_FALSE(folder.exists("new/main/art/hero.png"));
}

} // namespace
} // namespace tessarine::test
