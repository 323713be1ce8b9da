/*
 * Plays the sample game through its real input and checks that its screens end, say so and can be
 * played again. Each test opens a screen, finds its objects by name, then clicks or drags and lets
 * time pass until the "won" or "lost" banner shows. Both the game's random numbers and the
 * player's start from fixed seeds, so a run can be repeated.
 */
#include "common/files/Files.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/viewer/GameRig.h"
#include "viewer/games/match3/board/GBoard.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

/// The sample in the player, with its banner for a game that has ended.
struct Arcade : testing::Test, GameRig {
    // Throws where a test would assert, since a fatal assertion needs a function that returns
    // nothing and can't stand in a constructor.
    Arcade() {
        if (!copyFolder(sourceFolder() / "samples/Arcade", project.path()) || !start())
            throw std::runtime_error("the sample does not start: " + log.errors);
        engine().random.seed(1);
    }
    // Waits until the change of screen has settled, then half a second more. A failed assertion
    // here leaves only this function, not the test that called it.
    void open(int screen) {
        engine().navigation.nextScreenId = screen;
        frame(0);
        ASSERT_TRUE(settle());
        ASSERT_EQ(screenId(), screen);
        step(500);
    }
    // Searches the current screen only, so a screen has to be open before its objects are asked
    // for.
    GObject& named(const std::string& name) {
        for (GObject* each : game().player().currentScreen->descendants()) {
            if (each->name() == name)
                return *each;
        }
        throw std::runtime_error("the screen has no " + name);
    }
    bool isWon() { return named("won").isVisible(); }
    bool isLost() { return named("lost").isVisible(); }
    void waitFor(const std::function<bool()>& holds) {
        constexpr int kFrameLength = 50;
        // At most 2000 frames of 50, or 100 seconds of the game's time.
        for (int frames = 0; frames < 2000 && !holds(); ++frames)
            frame(kFrameLength);
        ASSERT_TRUE(holds());
    }
};

TEST_F(Arcade, EveryBoardSaysHowItHasEndedAndCanBePlayedAgain) {
    constexpr const char* kBoards[] = {"jewel_board", "block_board", "charm_board", "number_board"};
    constexpr const char* kAgain[] = {"jewels_again", "collapse_again", "duel_again", "tens_again"};
    constexpr int kFirstScreen = 2;
    Random player{7};
    // Eight games take the four boards twice, so every board is also played after the others have
    // been.
    for (int game = 0; game < 8; ++game) {
        const int which = game % 4;
        SCOPED_TRACE(kBoards[which]);
        if (game < 4 || screenId() != kFirstScreen + which)
            open(kFirstScreen + which);
        auto& board = *named(kBoards[which]).as<match3::GBoard>();
        const auto isOver = [&] { return isWon() || isLost(); };
        for (int move = 0; move < 1000 && !isOver(); ++move) {
            // The board accepts a move only in "sel1", but the last move may end the game before
            // that state returns, so both are awaited.
            waitFor([&] { return board.isState("sel1") || isOver(); });
            // The condition does the work: it searches from random cells until a match turns up,
            // which search().move() then gives.
            while (!isOver() && !board.search().findMatchFrom(player.below(board.board().grid.size()))) {
            }
            if (isOver())
                break;
            const match3::Chain chain = board.search().move();
            const auto at = [&](int cell) { return board.cellOnScreen(cell); };
            // Presses the first cell, drags over every cell of the chain in order and releases on
            // the last, as a hand would.
            press(at(chain.front()).x, at(chain.front()).y);
            for (const int cell : chain)
                dragTo(at(cell).x, at(cell).y);
            release(at(chain.back()).x, at(chain.back()).y);
            step(10);
        }
        ASSERT_TRUE(isOver());

        // Also by its edge, which lies beside the board.
        const GObject& again = named(kAgain[which]);
        // Local points count from the pivot, so this one lies 20 from the left side and 8 above
        // the bottom.
        const GVec2f edge = again.localToScreen({-again.px + 20, again.h - again.py - 8});
        click(edge.x, edge.y);
        waitFor([&] { return !isOver() && board.isState("sel1"); });
    }
}

TEST_F(Arcade, EveryShooterSaysHowItHasEnded) {
    constexpr int kScreens[] = {6, 7, 6, 7};
    constexpr const char* kGames[] = {"bubble_game", "star_game", "bubble_game", "star_game"};
    Random player{7};
    for (int game = 0; game < 4; ++game) {
        open(kScreens[game]);
        const GObject& shooter = named(kGames[game]);
        for (int shot = 0; shot < 300 && !isWon() && !isLost(); ++shot) {
            // A random place across the game's width, 200 below its top; subtracting the pivot
            // turns it into a local point.
            const GVec2f aim = shooter.localToScreen({shooter.w * player.unit() - shooter.px, 200 - shooter.py});
            click(aim.x, aim.y);
            step(1500);
        }
        // Exactly one banner must show; neither means that 300 shots didn't end the game.
        EXPECT_NE(isWon(), isLost()) << kGames[game];
    }
}

TEST_F(Arcade, AGameThatHasBeenWonCanBeWonAgain) {
    constexpr int kDoubles = 9;
    constexpr int kLabyrinth = 15;
    constexpr int kPipes = 18;
    constexpr int kIsland = 19;
    // The second round finds everything already won once, and shows that opening a screen starts
    // it afresh.
    for (const char* time : {"first", "second"}) {
        open(kDoubles);
        for (int turn = 0; turn < 200 && !isWon(); ++turn) {
            constexpr GVec2f kWays[] = {{-90, 0}, {0, 90}, {90, 0}, {0, -90}};
            // Swipes left, down, right and up in turn, 90 long, from the same spot; 200 of them
            // must be enough to win.
            const GVec2f to = GVec2f{400, 300} + kWays[turn % 4];
            press(400, 300);
            dragTo(to.x, to.y);
            release(to.x, to.y);
            step(300);
        }
        EXPECT_TRUE(isWon()) << time;

        open(kLabyrinth);
        // Sets the winning state directly instead of walking the labyrinth.
        named("honey").state("sell");
        EXPECT_TRUE(isWon()) << time;

        open(kPipes);
        GObject& pipes = named("water_pipes");
        // Matters most in the second round, when the pipes were solved before and must take input
        // again.
        EXPECT_TRUE(pipes.takesInput()) << time;
        pipes.state("skip");
        step(1000);
        EXPECT_TRUE(isWon()) << time;
        // Hides the banner by hand, so that it can only be seen again if the puzzle is solved
        // anew.
        named("won").visible = false;
        // A piece that could still be turned once around would solve the puzzle again.
        for (int quarter = 0; quarter < 4; ++quarter) {
            const GVec2f piece = pipes.localToScreen({});
            click(piece.x, piece.y);
            step(500);
        }
        EXPECT_FALSE(isWon()) << time;

        open(kIsland);
        // The banner is checked before each child is served, so it must come after the fourth and
        // not sooner.
        for (int child = 0; child < 4; ++child) {
            EXPECT_FALSE(isWon()) << time;
            named("served").state("served");
            step(2000);
        }
        EXPECT_TRUE(isWon()) << time;
    }
}

} // namespace
} // namespace tessarine::viewer
