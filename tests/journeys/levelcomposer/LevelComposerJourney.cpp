/*
 * Drives the installed editors from outside, with keys, mouse and window titles, and judges them
 * by screenshots, processes and the files they write. The fixture first saves a project with one
 * ball of a striking colour, then the tests start programs on its path. Because the programs run
 * as processes of their own, almost each step waits for a window, a picture or a process before
 * the next input is sent. The last test does without the fixture, since it needs an installation
 * that has no display.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/qt/QtFiles.h"
#include "project/model/items/Scene.h"
#include "tests/support/programs/Display.h"
#include "tests/support/programs/Installation.h"
#include "tests/support/project/TestEditor.h"

#include <QImage>

#include <csignal>

namespace tessarine::test {

namespace {

const QColor kBallColour(200, 30, 120);
/// A new game's window is called like its project.
constexpr char kGameWindow[] = "^Game$";
constexpr char kLayoutFile[] = "Game/Game_L1_Global_Free.xml";

/// The middle of what has the ball's colour; nothing when the ball is not to be seen.
std::optional<QPoint> ballIn(const QImage& picture) {
    // A null rectangle united with another gives that other one, so the first hit starts the area
    // and later hits widen it. Looking at each second pixel is enough: a ball over x 100 to 199 is
    // hit from 100 to 198, and its middle is 149 either way.
    QRect ball;
    for (int y = 0; y < picture.height(); y += 2) {
        for (int x = 0; x < picture.width(); x += 2) {
            if (picture.pixel(x, y) == kBallColour.rgb())
                ball |= QRect(x, y, 1, 1);
        }
    }
    return ball.isNull() ? std::nullopt : std::optional(ball.center());
}

struct LevelComposerJourney : testing::Test {
    /// The ball is on the second screen, which the Viewer shows only when it is told to.
    LevelComposerJourney() {
        const QString image = QString::number(maker.addImage("ball", {100, 50}, kBallColour));
        maker.addScreen("Empty");
        level::Scene& scene = maker.addScene(maker.addScreen("Play"), "Stage");
        ballId = maker.addObject(scene, "image", "ball", {{"res", image}, {"x", "-300"}, {"y", "-200"}}).id();
        // The editor reads the project from the disk, so it has to be saved before a test starts
        // one.
        EXPECT_TRUE(maker.storage.saveProject());
    }

    [[nodiscard]] std::optional<QPoint> awaitBall(const std::function<QImage()>& look) const {
        std::optional<QPoint> ball;
        // The result can be dropped, because each look overwrites the ball: after a wait in vain
        // it is empty.
        static_cast<void>(waitUntil([&] { return (ball = ballIn(look())).has_value(); }));
        return ball;
    }

    [[nodiscard]] bool awaitBallAt(QPoint place) const {
        // The property panel, on the right, shows the picture too.
        constexpr QRect kSceneView(0, 0, 640, 800);
        // Far less than the 100 pixels of the drag, so a ball that is still at its old place
        // cannot pass for a moved one.
        constexpr int kTolerance = 8;
        return waitUntil([&] {
            const std::optional<QPoint> ball = ballIn(display.grab(kSceneView));
            return ball && (*ball - place).manhattanLength() < kTolerance;
        });
    }

    /// A project without fonts is offered those of its "app.icf" when it opens.
    RunningProgram& startWithoutFonts() {
        RunningProgram& editor = installation.start(Program::LevelComposer, {path});
        EXPECT_FALSE(display.awaitWindow("^Import resources$").isEmpty()) << editor.output();
        display.press("Escape");
        // Without this wait, the next keys of a test could still go to the dialog.
        EXPECT_TRUE(display.awaitClosed("^Import resources$"));
        return editor;
    }

    // The order of these members matters. The path comes from the maker, and the installation is
    // given the display's address, so it is made after the display and destroyed before it.
    TestEditor maker;
    QString path = maker.createProject();
    int ballId = 0;
    Display display;
    Installation installation{&display};
};

TEST_F(LevelComposerJourney, AnObjectIsDraggedSavedAndPlayed) {
    RunningProgram& editor = startWithoutFonts();
    const QString window = display.awaitWindow("^Game Level Composer .*single-user");
    ASSERT_FALSE(window.isEmpty()) << editor.output();
    constexpr QPoint kActualSizeButton(196, 45);
    // At actual size a pixel on the screen is a unit in the scene, which the check of x after the
    // drag relies on.
    display.click(window, kActualSizeButton);
    display.press("Down");
    const std::optional<QPoint> ball = awaitBall([&] { return display.screenshot(); });
    ASSERT_TRUE(ball);

    display.press("Down");
    const QString x = QString::number(ball->x());
    const QString y = QString::number(ball->y());
    // The two relative moves add up to the 100 pixels of the target below.
    display.xdotool({"mousemove", x, y, "mousedown", "1", "mousemove_relative", "40", "0", "mousemove_relative", "60",
                     "0", "mouseup", "1"});
    ASSERT_FALSE(display.awaitWindow("^\\*Game").isEmpty());
    const QPoint target = *ball + QPoint(100, 0);
    ASSERT_TRUE(awaitBallAt(target));
    // Each wait proves that one step took effect before the next key. The redo comes last, so that
    // the moved ball is what gets saved.
    display.press("ctrl+z");
    ASSERT_TRUE(awaitBallAt(*ball));
    display.press("ctrl+y");
    ASSERT_TRUE(awaitBallAt(target));

    display.press("ctrl+F5");
    // The editor's title begins with "Game" too. Only the end mark in the pattern keeps it from
    // being taken for the game.
    const QString viewer = display.awaitWindow(kGameWindow);
    ASSERT_FALSE(viewer.isEmpty()) << editor.output();
    EXPECT_TRUE(awaitBall([&] { return display.screenshot(viewer); }));
    const auto written = [&] { return maker.folder.read("Game/Game.ridova") + maker.folder.read(kLayoutFile); };
    // Taken before the maker saves the same project over these files, for the comparison below.
    // The lambda reads both files anew at each call.
    const QByteArray saved = written();
    ASSERT_TRUE(maker.storage.openProject(path));
    // The ball began at -300 and was dragged by 100. No save key was pressed, so starting the game
    // must have written this.
    EXPECT_EQ(maker.layout().findObject(ballId)->value("x").toFloat(), -200);
    ASSERT_TRUE(maker.storage.saveProject());
    EXPECT_EQ(written(), saved) << "Every system writes the same bytes.";

    ASSERT_FALSE(display.awaitWindow("^Game Level Composer").isEmpty());
    display.press("ctrl+q");
    EXPECT_EQ(editor.awaitExit(), 0) << editor.output();
}

TEST_F(LevelComposerJourney, AGameThatIsStillEndingIsReplaced) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << "There, a window that only the screen hides still counts as open.";
    const RunningProgram& editor = startWithoutFonts();
    ASSERT_FALSE(display.awaitWindow("^Game Level Composer .*single-user").isEmpty());
    display.press("ctrl+F5");
    const QString viewer = display.awaitWindow(kGameWindow);
    // The process is noted while its window is still open. Later a second game may run, and only
    // this one is to be ended.
    const QList<qint64> ending = installation.processesOf(Program::Viewer);
    ASSERT_EQ(ending.size(), 1);

    // On a busy machine a game outlives its window for a while.
    display.xdotool({"windowunmap", viewer});
    ASSERT_TRUE(display.awaitClosed(kGameWindow));
    ASSERT_FALSE(display.awaitWindow("^Game Level Composer").isEmpty());
    display.press("F5");
    // Sent only after F5, so that the old game is still running when the editor is told to start a
    // new one. As the old window is hidden, the one awaited next must belong to the new game.
    kill(static_cast<pid_t>(ending.first()), SIGTERM);
    EXPECT_FALSE(display.awaitWindow(kGameWindow).isEmpty());
    EXPECT_TRUE(editor.isRunning());
}

TEST_F(LevelComposerJourney, AssetComposerIsStartedForAnImportAndLeavesAgain) {
    RunningProgram& editor = installation.start(Program::LevelComposer, {path});
    ASSERT_FALSE(display.awaitWindow("^Import resources$").isEmpty()) << editor.output();
    display.press("Return");
    EXPECT_TRUE(display.awaitClosed("^Import resources$")) << editor.output();
    EXPECT_TRUE(waitUntil([&] { return installation.processesOf(Program::AssetComposer).isEmpty(); }));
    // That no Asset Composer is running would also hold before it started. The fonts in the
    // resource base show that the import was done.
    EXPECT_TRUE(readFile(maker.storage.resources().resourceBaseFile())->contains("<fnt "));
}

TEST_F(LevelComposerJourney, TheHubIsStartedAndAdmitsOneEditorToAProject) {
    startWithoutFonts();
    ASSERT_FALSE(display.awaitWindow("^Game Level Composer").isEmpty());
    // The test itself never starts the hub, so the editor must have done it.
    ASSERT_TRUE(waitUntil([&] { return !installation.processesOf(Program::EditorHub).isEmpty(); }));

    // Started directly, because this second editor is expected to meet the hub's refusal instead
    // of the offer of fonts.
    installation.start(Program::LevelComposer, {path});
    ASSERT_FALSE(display.awaitWindow("^Project not registered on server$").isEmpty());
    display.press("Return");
    // A title without the project's name in front: the second editor stays open without the
    // project, while the first one keeps its window.
    EXPECT_FALSE(display.awaitWindow("^Level Composer build").isEmpty());
    EXPECT_FALSE(display.findWindow("^Game Level Composer").isEmpty());
}

TEST(EditorsWithoutADisplay, SaySoAndEnd) {
    Installation installation;
    for (const Program program : {Program::LevelComposer, Program::AssetComposer, Program::TextComposer}) {
        RunningProgram& editor = installation.start(program);
        EXPECT_EQ(editor.awaitExit(), 1);
        EXPECT_TRUE(editor.output().contains("needs a display")) << editor.output();
    }
}

} // namespace

} // namespace tessarine::test
