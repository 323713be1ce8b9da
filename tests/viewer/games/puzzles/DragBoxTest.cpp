/*
 * Drives a puzzle in which boxes are dragged to neighbouring cells, fall and vanish in runs, and
 * checks layouts, scoring, moves, hints, undo and return visits. A few tests build Layout,
 * GDragBoxParams or Board directly. The others load a scene, where play() sets up the board,
 * drag() and ask() send pointer input and script states, and shown() turns the cells into text to
 * compare. Game events raise tally objects, so a test reads the x of an object to see how often
 * something happened. Time passes through step(), so the place of a step between two inputs is
 * part of what is tested.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/puzzles/dragbox/GDragBox.h"
#include "viewer/games/puzzles/dragbox/rules/Matches.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GSlider.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::dragbox {
namespace {

using namespace test;
using namespace testing;

TEST(DragBoxLayout, ReadsRowsAndStepsAndIgnoresWhatLiesBeyond) {
    // A leading separator makes no row and no cell. With three columns, ",1,,F,2" gives a box, an
    // empty cell and a plain token, and the 2 is dropped as a fourth column. The row "3" is a
    // third one and is dropped too. Colours count from 1 in the text and from 0 in the token. In
    // the steps, a lone number stands for both coordinates, so "1;2;3,4" is (1,1), (2,2), (3,4),
    // and ";;" is a step without cells.
    const Layout layout("|,1,,F,2|a,12,E|3||2,3;2,4|1;2;3,4|;;|", 3, 2);
    EXPECT_THAT(
        std::vector(layout.tokens.begin(), layout.tokens.end()),
        ElementsAre(Token{Kind::Box, 0}, Token{}, Token{Kind::Plain}, Token{}, Token{}, Token{Kind::Teleport, 10}));
    EXPECT_THAT(layout.steps, ElementsAre(HintStep{{2, 3}, {2, 4}}, HintStep{{1, 1}, {2, 2}, {3, 4}}, HintStep{}));
}

// A board made for the settings must offer something to clear, yet hold no finished run before the
// first move. The 2 by 3 case is tight: its six cells have room for just two runs of three.
TEST(DragBoxLayout, HasARunOfEachColourWhateverTheSizeOfTheBoard) {
    for (const auto& [cols, rows, run] :
         {std::tuple{7, 8, 3}, {9, 9, 3}, {7, 6, 3}, {12, 4, 3}, {2, 3, 3}, {5, 5, 4}, {7, 8, 2}}) {
        GData settings("obj");
        settings.setValueInt("cols", cols);
        settings.setValueInt("rows", rows);
        settings.setValueInt("delete", run);
        const GDragBoxParams params(settings);
        const Board board(Layout(params.layout, cols, rows).tokens, params, {50, 50});
        EXPECT_FALSE(takeCensus(board, run).cleared);
        EXPECT_FALSE(takeCensus(board, run).stuck) << cols << " x " << rows;
        EXPECT_TRUE(std::ranges::none_of(board.positions(), [&](GridPos at) { return isInMatch(board, at, run); }));
    }
}

TEST(DragBoxScore, GrowsOrDoublesWithTheRun) {
    GDragBoxParams params;
    EXPECT_EQ(params.gain(3), 100);
    EXPECT_EQ(params.gain(6), 700);
    params.doublesScore = true;
    // Six boxes are three more than the run that earns 100, and 100 doubled three times is 800.
    EXPECT_EQ(params.gain(6), 800);
}

/// Five by three cells of 50 pixels. The tallies 2 to 5 count a win, used-up steps, being stuck and a hint on offer.
struct DragBox : Test, SceneRig {
    // The attributes are put inside the opening tag, after the layout, so a caller can add
    // settings but no child elements. Object 6 counts the moves, and the image with id 20 lies off
    // the board to take a release there.
    void play(const std::string& layout, const std::string& attributes = {}) {
        load(R"(<obj id="9" type="options"/><obj id="1" type="dragbox" cols="5" rows="3" field_w="250" field_h="150"
            tmPreIn="20" tmIn="0" tmPreOut="0" tmOut="0" count="6" cell_layout=")" +
             layout + "\" " + attributes +
             R"(><nst obj="2" st="count"/><nst_cuf obj="3" st="count"/><nst_s1 obj="4" st="count"/>
            <nst_h_yes obj="5" st="count"/></obj><obj id="6" type="counter"/>)" +
             tally(2) + tally(3) + tally(4) + tally(5) +
             R"(<obj id="20" type="image" x="390" y="390" w="40" h="40"/>)");
        // The boxes must have finished appearing before a test drags one or reads the board.
        step(1500);
    }
    const Level& level() { return *object<GDragBox>(1).level(); }
    // Takes the column and row from zero at the top left and presses the middle of that cell. The
    // 55 pixels are a little more than one cell of 50, so drag(2, 2, 1) goes from x 125 to x 180,
    // well into column 3. The release comes somewhere else, because the length of the drag makes
    // the move. The long step lets falls and deletions end.
    void drag(float col, float row, float across, float down = 0) {
        press(col * 50 + 25, row * 50 + 25);
        dragTo(col * 50 + 25 + across * 55, row * 50 + 25 + down * 55);
        release(0, 0);
        step(2000);
    }
    void ask(const char* state) {
        object(1).state(state);
        step(50);
    }
    // Writes a box as its colour counted from 1 and any other kind as the character at its index,
    // so an empty cell is a dot. The blank at index 1 is the place of the box, which the first
    // branch handles. The 15 characters are then split into three rows of five.
    std::string shown() {
        std::string text;
        for (const GDragBoxCell& cell : level().board) {
            text += cell.token.kind == Kind::Box ? static_cast<char>('1' + cell.token.colour)
                                                 : ". FABCDE"[static_cast<int>(cell.token.kind)];
            // Letters alone would not reveal a box that is still sliding, so every cell must also
            // be at rest in its place.
            EXPECT_EQ(cell.offset, GVec2f{});
        }
        return text.substr(0, 5) + ' ' + text.substr(5, 5) + ' ' + text.substr(10);
    }
    int moves() { return object<GCounter>(6).value; }
};

TEST_F(DragBox, ASwapClearsRunsAndWins) {
    play("0|0,0,2,2|1,1,2,1,0", R"(appear_t="2")");
    step(1500);
    const std::string start = shown();
    // The 2 and the 1 change places, which makes the bottom row 1112. The three 1s vanish, and the
    // 2 above column 2 falls, leaving 2 over 22.
    drag(2, 2, 1);
    EXPECT_EQ(shown(), "..... ...2. ..22.");
    EXPECT_EQ(moves(), 1);
    EXPECT_EQ(level().score(), 100);
    // The last 2 moves off its support to column 4 and falls beside the others. That makes 222,
    // and clearing it wins.
    drag(3, 1, 1);
    EXPECT_EQ(object(2).x, 1);
    EXPECT_EQ(level().phase(), Phase::Block);
    EXPECT_EQ(engine().options()->getInt("Fl301_???"), 1);
    ask("init");
    step(3000);
    EXPECT_EQ(shown(), start) << "played again";
}

TEST_F(DragBox, AKeptOneGoesOnUntilItHasEnded) {
    play("0|0,0,2,2|1,1,2,1,0", R"(memo="1")");
    const std::string start = shown();
    drag(2, 2, 1);
    const std::string left = shown();
    // Starting the parent stands for coming back to the scene. After one move the kept board must
    // return as it was left, and after the win the next start must deal the first layout again.
    object(1).parent()->start();
    step(3000);
    EXPECT_EQ(shown(), left);
    drag(3, 1, 1);
    object(1).parent()->start();
    step(3000);
    EXPECT_EQ(shown(), start);
}

TEST_F(DragBox, AKeptOneThatIsStuckBeginsAnewUnlessABombCanHelp) {
    play("0|0|1,1,2,A,2", R"(memo="1")");
    // Swapping the middle pair turns 112 into 121. With two boxes of each colour and runs of
    // three, the board is stuck. With the rock A the next start deals the layout anew, while with
    // the bomb C the swapped board is kept, since the bomb could still clear it.
    for (const char* found : {"..... ..... 112A2", "..... ..... 121C2"}) {
        drag(1, 2, 1);
        object(1).parent()->start();
        step(3000);
        EXPECT_EQ(shown(), found);
        object(1).giveParam("cell_layout", "0|0|1,1,2,C,2");
        object(1).init();
        step(1500);
    }
}

TEST_F(DragBox, AnEmptyBoardWithTooFewPointsIsStuckAndBeginsAnew) {
    // With goalClear off, an empty board is no win by itself. Two runs of three at 100 points each
    // stay below the 500 asked for, and no box is left to earn more.
    play("0|0,0,2,2|1,1,2,1,0", R"(memo="1" override_goal="1" goalClear="0" goalScore="500")");
    const std::string start = shown();
    drag(2, 2, 1);
    drag(3, 1, 1);
    EXPECT_EQ(shown(), "..... ..... .....");
    EXPECT_EQ(object(4).x, 1);
    object(1).parent()->start();
    step(3000);
    EXPECT_EQ(shown(), start);
}

TEST_F(DragBox, AKeptOneForPointsGoesOnUntilNoColourHasARunLeft) {
    play("0|3,0,2,2|1,1,2,1,0", R"(memo="1" override_goal="1" goalClear="0" goalScore="500")");
    drag(2, 2, 1);
    // After the first run three 2s remain, so the board is kept on return. Clearing them leaves a
    // single 3, which can make no run, so the second return finds the first layout.
    for (const char* found : {"..... ...2. 3.22.", "..... 3.22. 1121."}) {
        object(1).parent()->start();
        step(3000);
        EXPECT_EQ(shown(), found);
        drag(3, 1, 1);
    }
}

TEST_F(DragBox, ABoxRollsBackAlsoWhenAnotherObjectTakesTheRelease) {
    play("0|0,0,2,2|1,1,2,1,0");
    press(25, 125);
    // A drag of 20 pixels is too short for a move, and the release lands on the image at 390, 390.
    // The level must still let the box go and return to play.
    dragTo(45, 125), release(400, 400);
    step(500);
    EXPECT_EQ(level().phase(), Phase::Play);
}

TEST_F(DragBox, ABoxGoesBackWhenAScriptHidesTheBoardDuringTheDrag) {
    play("0|1|2,0,0,3");
    press(25, 125);
    dragTo(45, 125);
    step(20);
    // No step runs while the board is hidden, so the release is the one thing that falls into that
    // time. The zero offsets checked in shown() prove that the box is back in its cell.
    object(1).visible = false;
    release(45, 125);
    object(1).visible = true;
    step(2000);
    EXPECT_EQ(shown(), "..... 1.... 2..3.");
}

TEST_F(DragBox, GoesOnByTheNewRulesWhenAScriptSetsThem) {
    play("0|1|2,0,0,3");
    const std::string start = shown();
    drag(0, 1, 1);
    const std::string before = shown();
    // One move was made before the limit of two is set, and it still counts, so the next drag uses
    // the limit up.
    object(1).giveParam("steps", "2");
    object(1).init();
    step(2000);
    EXPECT_EQ(shown(), before);
    drag(3, 2, 1);
    EXPECT_EQ(object(3).x, 1) << "the moves are used up";
    object(1).giveParam("vis", "1");
    object(1).init();
    step(2000);
    EXPECT_EQ(shown(), start) << "whichever parameter it is, a lost game begins again";
}

TEST_F(DragBox, GetsBoxesThatCanBeClearedWhenAScriptAsksForLongerRuns) {
    load(R"(<obj id="1" type="dragbox" cols="5" rows="5" field_w="250" field_h="250" tmPreIn="0" tmIn="0"/>)");
    step(2000);
    EXPECT_FALSE(takeCensus(level().board, 3).stuck);
    // The first board was dealt for runs of three. With runs of four it may hold too few boxes of
    // a colour, so the new rule must also lead to boxes that can be cleared.
    object(1).giveParam("delete", "4");
    object(1).init();
    step(2000);
    EXPECT_FALSE(takeCensus(level().board, 4).stuck);
}

TEST_F(DragBox, BeginsAgainWithAnyParameterThatItsOwnGroupSetsWhenItIsStuck) {
    load(R"(<obj id="1" type="dragbox" cols="5" rows="1" field_w="250" field_h="50" tmPreIn="0" tmIn="0"
        cell_layout="1,1,0,1,1"><chg_s1 obj="1" par="vis" val="1"/></obj>)");
    step(1000);
    // The fourth box moves to column 2 and completes 111, which leaves one box and a stuck level.
    // The chg_s1 group then sets a parameter of the same puzzle, and that must deal the layout
    // again with no moves made.
    drag(3, 0, -1);
    EXPECT_EQ(level().board[GridPos(4, 0)].token.kind, Kind::Box);
    EXPECT_EQ(level().board[GridPos(0, 0)].token.kind, Kind::Box) << "one box was left, which makes no run";
    EXPECT_EQ(level().movesMade(), 0);
}

TEST_F(DragBox, AMoveMadeEarlyIsForgottenWhileTheGameStandsStill) {
    play("0|0|1,1,2,A,2");
    for (const bool standsStill : {true, false}) {
        // This drag of 25 pixels makes no move, and its box is still rolling back when the next
        // drag comes. That second drag of 55 pixels is therefore early and has to wait. Hiding the
        // board before the step drops it. In the second round the board stays visible and the move
        // is made.
        press(75, 125), dragTo(100, 125), release(100, 125);
        press(75, 125), dragTo(130, 125), release(130, 125);
        object(1).visible = !standsStill;
        step(2000);
        object(1).visible = true;
        step(2000);
        EXPECT_EQ(moves(), standsStill ? 0 : 1);
    }
}

TEST_F(DragBox, AnUndoThatIsAskedForDuringAMoveTakesItBack) {
    play("0|0|1,1,2,A,2");
    press(75, 125), dragTo(130, 125), release(130, 125);
    // No step has run since the release, so the undo arrives while the move is under way. It must
    // wait for the end of the move and then take it back.
    object(1).state("undo");
    step(2000);
    EXPECT_EQ(shown(), "..... ..... 112A2");
    EXPECT_EQ(moves(), 0);

    drag(1, 2, 1);
    press(75, 125), dragTo(130, 125), release(130, 125);
    // The two drags swap the same pair there and back, giving 121A2 and then 112A2. Had one of the
    // two undos been swallowed, the board would show 121A2.
    for (int click = 0; click < 2; ++click)
        object(1).state("undo");
    step(50);
    step(2000);
    EXPECT_EQ(shown(), "..... ..... 112A2") << "each click counts";
}

TEST(EarlyDragBoxInput, TakesNothingFromAButtonOnTheBoardOrFromWhatIsHeldByThen) {
    SceneRig rig;
    rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
    rig.load(R"(<obj id="1" type="dragbox" cols="5" rows="3" field_w="250" field_h="150" tmPreIn="20" tmIn="0"
        cell_layout="0|0|1,1,2,A,2"><obj id="3" type="button" x="200" y="100" w="50" h="50"/></obj>
        <obj id="2" type="slider" x="400" w="100" h="20" value="0.5" handle_res="1"/>)");
    rig.step(1500);
    rig.press(75, 125), rig.dragTo(100, 125), rig.release(100, 125);
    // The board is still busy with the box that rolls back, so it would keep a press as early
    // input. This point belongs to the button in column 4, which must get the press itself.
    rig.press(225, 125);
    EXPECT_TRUE(rig.object<GButton>(3).isHeldOrHovered());
    rig.release(225, 125);

    // The click on a box comes early, and the slider is grabbed before the board can deal with it.
    // When the board takes up the click later, the slider must keep the pointer, so a drag past
    // its right end still gives 1.
    rig.click(75, 125);
    rig.press(450, 10);
    rig.step(500);
    rig.dragTo(700, 10);
    EXPECT_EQ(rig.object<GSlider>(2).value(), 1);
}

TEST_F(DragBox, OnlyRealMovesCountAndUndoTakesThemBack) {
    play("0|0|1,1,2,A,2", R"(steps="2")");
    // Four attempts that are no moves follow: swapping two equal boxes, pushing against a rock,
    // lifting a box into the empty cell above, and dragging half a cell and back. The board is
    // stuck from the start, with two boxes of each colour, and that is reported once.
    drag(0, 2, 1);
    EXPECT_EQ(object(4).x, 1);
    drag(2, 2, 1);
    drag(2, 2, 0, -1);
    press(75, 125);
    dragTo(100, 125);
    dragTo(60, 125);
    release(60, 125);
    step(500);
    EXPECT_EQ(shown(), "..... ..... 112A2");
    EXPECT_EQ(moves(), 0);
    drag(1, 2, 1);
    // The second real move reaches the limit. Undoing it must bring back the board, the count and
    // the state of play together.
    drag(0, 2, 1);
    EXPECT_EQ(object(3).x, 1);
    EXPECT_EQ(object(4).x, 1);
    ask("undo");
    EXPECT_EQ(shown(), "..... ..... 121A2");
    EXPECT_EQ(moves(), 1);
    EXPECT_EQ(level().phase(), Phase::Play);
}

TEST_F(DragBox, ABombThatLandsClearsItsRowButForRocks) {
    play("0|1,C|A,B,0,2,F");
    // The bomb slides to column 2, falls to the bottom row and clears B, 2 and F there. The rock A
    // stays, and so does the box that rests on it.
    drag(1, 1, 1);
    EXPECT_EQ(shown(), "..... 1.... A....");
}

TEST_F(DragBox, ABoxIsDraggedOrFallsIntoATeleportAndComesOutWhereThePlayerPicks) {
    play("0|1|2,E,0,3,0");
    drag(0, 2, 1);
    ask("undo");
    EXPECT_FALSE(level().board.transit.awaitsPick);
    drag(0, 2, 1);
    // The 2 has gone into the teleport, and the level waits for a pick. The token comes out in
    // column 4 of the top row and falls to the bottom, while the 1 has dropped into the cell that
    // the 2 left.
    click(225, 25);
    step(2000);
    EXPECT_EQ(shown(), "..... ..... 1..32");

    object(1).giveParam("cell_layout", "0,0,1|0,0,A|0,E,A,3");
    object(1).init();
    step(1500);
    // This box is not dragged into the teleport. It moves left off its rock and falls down column
    // 1 into it, and then the pick is the same as before.
    drag(2, 0, -1);
    click(25, 125);
    step(2000);
    EXPECT_EQ(shown(), "..... ..A.. 1.A3.");
}

TEST_F(DragBox, APickNeitherLosesNorDoublesATokenAndCanBeTheLastMove) {
    play("0|0|2,E,0,A,3", R"(steps="1")");
    int rounds = 0;
    // Picking the cell of the rock at x 175 makes the tokens change places: the 2 takes column 3
    // and the rock goes to column 1, where the teleport was. Picking x 25 puts the 2 back into the
    // cell it came from. The single allowed move is complete only with the pick.
    for (const auto& [x, row] : {std::pair{175.0F, ".A.23"}, {25.0F, "2..A3"}}) {
        drag(0, 2, 1);
        click(x, 125);
        step(1000);
        EXPECT_THAT(shown(), EndsWith(row));
        EXPECT_EQ(object(3).x, ++rounds);
        ask("undo");
    }
}

TEST(DragBoxTeleport, IsSpentWhereItHasFallen) {
    Board board(Layout("1,E|A,0", 2, 2).tokens, {}, {50, 50});
    board.appearAtOnce();
    board.enterTeleport({0, 0}, {1, 0});
    // The teleport falls from the top right cell to the one below while the box is inside it. The
    // box then comes out in the cell of the rock, and the rock must go to where the teleport is
    // now, not to where it was entered.
    ASSERT_TRUE(board.startFalls());
    for (int frame = 0; frame < 100; ++frame) {
        board.updateCells(16);
        board.applyShifts();
    }
    board.leaveTeleport({0, 1});
    board.updateCells(1000);
    const auto holds = [](Kind kind) { return Field(&GDragBoxCell::token, Field(&Token::kind, kind)); };
    EXPECT_THAT(std::vector(board.begin(), board.end()),
                ElementsAre(holds(Kind::Empty), holds(Kind::Empty), holds(Kind::Box), holds(Kind::Rock)));
}

TEST_F(DragBox, ATokenIsCutAtTheRangeAndKeepsItsPlace) {
    media.addImage(7, 100, 100, {.px = 50, .py = 50});
    play("0|0|1,0,0,0,1", R"(token="7" use_range="1" range_l="-0.5" range_b="-0.25")");
    // The range begins half a cell in, at x 25, and ends a quarter of a cell above the bottom, at
    // y 137.5. The image of the first cell loses its left half and that of the last one keeps its
    // full width, so cutting does not move or squeeze an image.
    EXPECT_THAT(media.drawnImages(), ElementsAre(Field(&DrawnQuad::bounds, GRectf{25, 100, 25, 37.5F}),
                                                 Field(&DrawnQuad::bounds, GRectf{200, 100, 50, 37.5F})));
}

TEST_F(DragBox, ADeletionPlaysTheFramesOfItsColourOnce) {
    media.addImage(7, 50, 50, {.px = 25, .py = 25, .frames = 9});
    play("0|0|2,2,0,2,1", R"(token_del="7" token_del_c="3" veloc="2")");
    press(175, 125);
    // No release follows, since the move is made once the drag is long enough.
    dragTo(120, 125);
    std::vector<int> frames;
    for (int frame = 0; frame < 100; ++frame) {
        step();
        const std::vector<DrawnQuad> drawn = media.drawnImages();
        if (!drawn.empty() && (frames.empty() || frames.back() != drawn.front().frame))
            frames.push_back(drawn.front().frame);
    }
    // Nine frames for three colours make three frames each. The box written as 2 has colour index
    // 1, so its frames begin at 3.
    EXPECT_THAT(frames, ElementsAre(3, 4, 5));
    EXPECT_THAT(media.drawnImages(), IsEmpty());
}

TEST_F(DragBox, AHintRestartsALevelThatLeftItsSolutionAndAdmitsOnlyItsStep) {
    media.addImage(7, 100, 50, {.px = 50, .py = 25});
    play("0|0|1,1,0,1,0||3,2;2,2", R"(border_hint="7")");
    // This leaves the solution, which wants the box in column 3 moved to column 2. The hint has to
    // deal the level again before it can show that step.
    drag(3, 2, 1);
    ask("ask_hint");
    ask("delay_hint");
    ask("ask_hint");
    EXPECT_EQ(object(5).x, 1);
    EXPECT_EQ(engine().options()->getInt("dragbox_hints_total"), 1);
    EXPECT_EQ(engine().options()->getInt("dragbox_hints_total_ls"), 2);
    // The frame spans both cells of the step, columns 2 and 3 of the bottom row.
    EXPECT_THAT(media.drawnImages(), ElementsAre(Field(&DrawnQuad::bounds, GRectf{100, 100, 100, 50})));
    // While the hint shows, these two drags are refused, and the one to the left is admitted and
    // wins.
    drag(3, 2, 1);
    drag(1, 2, 1);
    EXPECT_EQ(shown(), "..... ..... 11.1.");
    drag(3, 2, -1);
    EXPECT_EQ(object(2).x, 1);
}

TEST_F(DragBox, AHintWithoutAStepAndAnUndoWithoutAMoveChangeNothing) {
    play("0|0|1,1,0,1,0");
    const auto askForAll = [this] {
        const std::string before = shown();
        for (const char* state : {"ask_hint", "delay_hint", "hint"})
            ask(state);
        EXPECT_EQ(shown(), before);
        EXPECT_EQ(object(5).x, 0) << "there is no hint";
    };
    drag(3, 2, 1);
    askForAll();
    EXPECT_EQ(moves(), 1);
    drag(4, 2, -1);
    drag(3, 2, -1);
    // The level is won by now, so this undo must not open it again: the phase stays at Block and
    // the win is counted once.
    ask("undo");
    askForAll();
    step(2000);
    EXPECT_EQ(level().phase(), Phase::Block);
    EXPECT_EQ(object(2).x, 1);
}

TEST_F(DragBox, AHintWhereTheSolutionEndsForbidsNothing) {
    play("0|0|1,1,0,0,1||4,2;3,2");
    ask("delay_hint");
    ask("delay_hint");
    // This is the one step of the solution, and it brings the box next to the gap without
    // completing a run. The player must then be free to make the last move.
    drag(4, 2, -1);
    drag(3, 2, -1);
    EXPECT_EQ(object(2).x, 1);
}

TEST_F(DragBox, AHintAskedForDuringTheWinningMoveDoesNotBeginTheLevelAgain) {
    play("0|0|1,1,0,1,0");
    press(175, 125);
    // The hint is asked for while the box is held, before the drag that wins. It comes to its turn
    // when the level is over and must leave it so.
    object(1).state("delay_hint");
    dragTo(120, 125);
    release(0, 0);
    step(2000);
    EXPECT_EQ(object(2).x, 1);
    EXPECT_EQ(shown(), "..... ..... .....");
}

TEST_F(DragBox, ARangeThatLeavesTheBoardOutHoldsNoBox) {
    // Three cells off the bottom are the full height of this board, so the range leaves nothing of
    // it. The boxes must still be movable.
    play("0|0|1,1,0,1,0", R"(range_b="-3")");
    drag(3, 2, -1);
    EXPECT_EQ(object(2).x, 1);
}

TEST_F(DragBox, AHintAskedForDuringTheLastMoveDoesNotTakeTheLossBack) {
    play("0|0|1,1,0,1,0", R"(steps="1")");
    press(175, 125);
    object(1).state("delay_hint");
    dragTo(230, 125);
    release(0, 0);
    step(2000);
    EXPECT_EQ(object(3).x, 1);
    EXPECT_EQ(level().phase(), Phase::Block);
}

TEST_F(DragBox, ReportsLevelsAndHints) {
    struct Events : IGService, IAnalytics {
        void logEvent(const std::string& name, const Parameters& values, EventTargets, bool) override {
            // The last parameter is read with back(), which needs a list that is not empty, so the
            // name is checked first.
            if (name.starts_with("hint") || name.starts_with("level"))
                seen.push_back(name + ':' + values.back().second);
        }
        std::vector<std::string> seen;
    };
    // The service is registered before the scene loads, so the events of the first start are
    // recorded too.
    const Events& events = engine().services.registerService<Events>();
    play("0|0|1,1,0,1");
    // The earlier count is reported as hints_used:10 and then begins afresh, which is why the
    // single hint leaves it at 1.
    engine().options()->setInt("dragbox_hints_used_cur", 10);
    object(1).start();
    ask("hint");
    drag(3, 2, -1);
    EXPECT_THAT(events.seen,
                ElementsAre("level_progress:???", "hints_used:10", "hint_was_used:???", "hint_level_group:1",
                            "hint_level_common:1", "level_progress:???", "level_done:???"));
    EXPECT_EQ(engine().options()->getInt("dragbox_hints_used_cur"), 1);
}

TEST_F(DragBox, AHugeBoardIsRefusedAndNotWon) {
    play("1");
    object(1).giveParam("cols", "30000");
    object(1).init();
    step(500);
    EXPECT_THAT(log.text, HasSubstr("is refused"));
    // A refused board has no boxes left, which must not pass for a cleared one.
    EXPECT_EQ(object(2).x, 0);
}

} // namespace

TEST(DragBoxGame, TellsOfAWinThoughThePlayerLeavesBeforehand) {
    // The scene is left at three moments after the winning drag. The count must be exactly 1: the
    // win may not be lost with the visit, nor told again by the kept game afterwards.
    for (const int afterMs : {300, 600, 1000}) {
        SceneRig rig(
            R"(<obj id="9" type="options"/><obj id="1" type="dragbox" memo="1" cols="5" rows="3" field_w="250" field_h="150"
                cell_layout="0,0,0,0,0|0,0,0,0,0|1,1,0,1,0"><nst obj="2" st="count"/></obj>)" +
            SceneRig::tally(2));
        rig.step(4000);
        rig.press(175, 125);
        rig.dragTo(150, 125);
        rig.dragTo(120, 125);
        rig.release(0, 0);
        rig.step(afterMs);
        ASSERT_TRUE(revisit(rig));
        rig.step(8000);
        EXPECT_EQ(rig.object(2).x, 1) << afterMs;
    }
}

} // namespace tessarine::viewer::dragbox
