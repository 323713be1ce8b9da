/*
 * Plays through a debugging session by clicking and typing at fixed places in the editor's and the
 * game's windows. The project has one button whose press raises the option "presses", so that
 * number tells whether a click took effect. What the editor shows is read from screenshots. The
 * fixture must open the editor first. Then a breakpoint is added and ticked, and the game is
 * clicked until it stops.
 */
#include "common/formats/icf/DebugAccess.h"
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

namespace tessarine::test {
namespace {

// Places in LevelComposer's window as it first opens. Those in the panel hold for the fonts of Linux and of Wine.
constexpr QPoint kOpenDebugButton(915, 45);
constexpr QPoint kOpenDebugButtonInWine(866, 45);
constexpr QPoint kAddBreakpointButton(23, 733);
constexpr QPoint kEnabledCell(60, 586);
constexpr QPoint kObjectIdCell(165, 586);
constexpr QPoint kRowEnd(800, 586);
constexpr QPoint kContinueButton(1230, 733);
constexpr QRect kContinueIcon(1180, 722, 30, 22);
constexpr QPoint kBelowTheRow(400, 680);

constexpr QPoint kGameButton(200, 100);

/// A designer who stops the game, through the real editor, hub and Viewer.
struct DebuggerJourney : testing::Test {
    void SetUp() override {
        project.configure("Game", "debug", kDebugAccessCode);
        project.addImage(1, GameProject::box({120, 60}, Qt::red));
        project.addScreen(R"(<obj id="1" type="button" x="200" y="100" res="1"><nst obj="2" st="count"/></obj>)" +
                          GameProject::tally(2, "presses"));
        // The project must be on disk before the editor opens it. If no window comes up, the
        // failed assertion in SetUp keeps the test body from running.
        project.write();
        editor = game.openInEditor(project.projectFile());
        ASSERT_FALSE(editor.isEmpty());
    }

    void clickInEditor(QPoint point) const {
        ASSERT_FALSE(game.display.awaitWindow("Level Composer").isEmpty());
        game.display.click(editor, point);
    }
    void clickInGame() const {
        ASSERT_FALSE(game.display.awaitWindow(kViewerWindow).isEmpty());
        game.click(kGameButton);
    }
    [[nodiscard]] QColor editorColour(QPoint point) const {
        EXPECT_FALSE(game.display.awaitWindow("Level Composer").isEmpty());
        return game.display.screenshot(editor).pixelColor(point);
    }
    [[nodiscard]] bool offersContinue() const {
        EXPECT_FALSE(game.display.awaitWindow("Level Composer").isEmpty());
        const QImage icon = game.display.screenshot(editor).copy(kContinueIcon);
        // One index walks the icon row by row: with a width of 30, pixel 31 is column 1 of row 1.
        // A greyed icon has a saturation near 0, so one pixel above 40 is enough to call the
        // button enabled.
        for (int pixel = 0; pixel < icon.width() * icon.height(); ++pixel) {
            if (icon.pixelColor(pixel % icon.width(), pixel / icon.width()).saturation() > 40)
                return true;
        }
        return false;
    }
    [[nodiscard]] int presses() const { return game.option("presses").toInt(); }

    void addBreakpoint() const {
        clickInEditor(Wine::programs().isEmpty() ? kOpenDebugButton : kOpenDebugButtonInWine);
        // The place below the row turns white once the panel is there; a click before that would
        // miss its buttons.
        ASSERT_TRUE(waitUntil([&] { return editorColour(kBelowTheRow) == Qt::white; }));
        clickInEditor(kAddBreakpointButton);
        clickInEditor(kObjectIdCell);
        // Object 2 is the tally, and "count" is the state the button sends to it.
        game.display.press("2 Tab");
        game.display.type("count");
        game.display.press("Return");
        clickInEditor(kBelowTheRow);
    }

    void toggleBreakpoint() const {
        clickInEditor(kEnabledCell);
        game.display.press("space");
    }

    /// Nothing shows when the Viewer has connected, or has heard of a tick.
    void pressUntilItStops() {
        // Each round ends in a stop or in a higher count. If the first click passes, the count
        // goes from 0 to 1 and the next round starts with pressesBefore at 1. On return it holds
        // the count without the press that is being held.
        ASSERT_TRUE(waitUntil([&] {
            pressesBefore = presses();
            clickInGame();
            bool stopped = false;
            EXPECT_TRUE(waitUntil([&] { return (stopped = offersContinue()) || presses() > pressesBefore; }));
            return stopped;
        }));
    }

    GameProject project;
    PlayedGame game;
    QString editor;
    int pressesBefore = 0;
};

TEST_F(DebuggerJourney, ATickedBreakpointHoldsTheGameUntilContinueOrItsEnd) {
    ASSERT_NO_FATAL_FAILURE(addBreakpoint());
    ASSERT_TRUE(game.pressPlayInEditor());
    ASSERT_TRUE(game.awaitColour(kGameButton, Qt::red));
    // The row starts unticked, so this call ticks it, and the later ones untick and tick it again.
    toggleBreakpoint();
    ASSERT_FALSE(game.display.awaitWindow(kViewerWindow).isEmpty());
    game.display.press("F6");

    ASSERT_NO_FATAL_FAILURE(pressUntilItStops());
    EXPECT_NE(editorColour(kRowEnd), Qt::white) << "its row is selected";
    clickInGame();
    EXPECT_EQ(presses(), pressesBefore);
    clickInEditor(kContinueButton);
    EXPECT_TRUE(game.awaitOption("presses", QString::number(pressesBefore + 1)));

    clickInGame();
    ASSERT_TRUE(waitUntil([&] { return offersContinue(); }));
    toggleBreakpoint();
    EXPECT_TRUE(waitUntil([&] { return !offersContinue(); }));
    EXPECT_TRUE(game.awaitOption("presses", QString::number(pressesBefore + 2))) << "the click at the stop is void";

    toggleBreakpoint();
    ASSERT_NO_FATAL_FAILURE(pressUntilItStops());
    ASSERT_FALSE(game.display.awaitWindow(kViewerWindow).isEmpty());
    game.display.press("alt+F4");
    EXPECT_TRUE(game.display.awaitClosed(kViewerWindow));
    // The held press still counts when the game is closed.
    EXPECT_EQ(presses(), pressesBefore + 1);
}

} // namespace
} // namespace tessarine::test
