/*
 * Runs one small project in three ways: from its folder, as an exported build and from the editor.
 * Each run presses the button once. The expected count goes 1, 2, 3, so it passes only if all
 * three share the same saved option.
 */
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

namespace tessarine::test {
namespace {

TEST(RoadsToPlay, TheProjectItsBuildAndTheEditorPlayOneGameWithOnePlayer) {
    GameProject project;
    project.addImage(1, GameProject::box({120, 60}, Qt::red, "Press"));
    project.addFrames(2, {GameProject::disc(64, Qt::green, "1"), GameProject::disc(64, Qt::green, "2")});
    project.addSound(3);
    project.addText(1, {"Welcome"}, {1});
    project.addScreen(R"(<obj id="1" type="button" x="200" y="100" res="1" sdn="3"><nst obj="2" st="count"/></obj>
        <obj id="3" type="image" x="600" y="500" res="2"/>
        <obj id="4" type="text" x="300" y="300" w="200" h="50" txtID="1"/>)" +
                      GameProject::tally(2, "presses"));
    project.write();

    PlayedGame game;
    // The 120 by 60 button is centred on 200,100, so 150,80 lies inside its corner, clear of the
    // label. Likewise 580,500 avoids the digit on the disc.
    const auto pressOnce = [&](const QString& presses) {
        ASSERT_TRUE(game.awaitColour({150, 80}, Qt::red));
        ASSERT_TRUE(game.awaitColour({580, 500}, Qt::green));
        game.click({200, 100});
        EXPECT_TRUE(game.awaitOption("presses", presses));
        game.keepPicture("road" + presses);
    };
    ASSERT_TRUE(game.start(project.folder()));
    pressOnce("1");
    ASSERT_TRUE(game.quit());

    ASSERT_TRUE(game.start(game.exportBuild(project.projectFile())));
    pressOnce("2");
    ASSERT_TRUE(game.quit());

    ASSERT_TRUE(game.startFromEditor(project.projectFile()));
    pressOnce("3");
}

} // namespace
} // namespace tessarine::test
