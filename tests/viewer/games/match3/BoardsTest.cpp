/*
 * Plays four kinds of match-3 board by simulated mouse and by state commands, and compares what
 * comes of it: the cells as text, the groups fired, removals, scores and timers. A test is a rig
 * through its fixture or builds its own. `play` sets fixed numbers and lets the board rest; `move`
 * and `command` also end at rest, while `dragThrough` and a direct `state` leave the board
 * wherever it then is. Cells are numbered row by row from the top left, so on four columns cell 5
 * is the second of the second row.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/match3/BoardRig.h"
#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::match3 {
namespace {

using namespace test;
using namespace testing;

// GoogleTest wants one fixture class per suite name, so a name used with TEST_F cannot also be
// used with TEST. The aliases below are all this one class and only give the suites their names.
class Boards : public Test, public BoardRig {};

using Collapse = Boards;
using Match = Boards;
using MatchTen = Boards;

// No frame is stepped between a deal and its check, so the search sees the numbers exactly as
// dealt or reshuffled. The interface is used without a null check, so both tags have to implement
// `IBattleBoard`.
TEST(Deals, AlwaysHaveAMove) {
    for (const char* tag : {"bejewelled", "match"}) {
        BoardRig rig;
        rig.open(tag, 4, 4, kQuick);
        for (int deal = 0; deal < 50; ++deal) {
            rig.subject().init();
            rig.subject().start();
            ASSERT_TRUE(rig.subject().search().hasMoves()) << tag << ' ' << rig.numbers();
            rig.subject().as<IBattleBoard>()->reshuffle();
            ASSERT_TRUE(rig.subject().search().hasMoves()) << tag << ' ' << rig.numbers();
        }
    }
}

// The id 10 is free because the rig itself takes 1 to 5. The board is told of the counter by an
// attribute such as `cntStatic="10"` or `cntscore="10"`.
const std::string kCounter = R"(<obj id="10" type="counter"/>)";

// Tapping cell 2 takes the three 2s of the last column. Cell 1 then takes four 1s, after which the
// 0s drop into one group of 3 + 1 + 1, so cell 9, at the bottom left, clears the board.
TEST_F(Collapse, GroupsAreTappedAwayAndTheColumnsCloseUp) {
    play("collapse", "012 012 112 000", R"(rules="3" listener="3")");
    move({2});
    EXPECT_EQ(numbers(), "01. 01. 11. 000");
    move({1});
    move({9});
    EXPECT_THAT(fired(), ElementsAre("nst"));
    EXPECT_THAT(heard().removals, ElementsAre("3x2", "4x1", "5x0"));
}

// The two 2s in the last column are one short of a group here. `del_last` removes the tapped token
// alone, so cell 2 goes and its equal in cell 5 stays, and that removal is a step which undo takes
// back.
TEST_F(Collapse, APairIsRefusedAndCanBeRemovedByItsState) {
    play("collapse", "102 102 000", R"(rules="3" listener="3")");
    move({2});
    EXPECT_THAT(fired(), ElementsAre("nst_single"));
    command("del_last");
    EXPECT_EQ(numbers(), "10. 102 000");
    EXPECT_THAT(heard().removals, ElementsAre("1x2"));
    command("undo");
    EXPECT_EQ(numbers(), "102 102 000");
}

// The board gets its own state back from within the group that it fires for the refusal, so
// `del_last` has to know the tapped token by then.
TEST_F(Collapse, ARefusalMayRemoveItsOwnTokenAtOnce) {
    play("collapse", "0120 0000", R"(rules="3")", R"(<nst_single obj="1" st="del_last"/>)");
    move({1});
    EXPECT_EQ(numbers(), "0.20 0000");
}

// The first tap leaves "...1 1222". The second, on the three 2s, is caught in `sel1_end` before
// anything is removed.
TEST_F(Collapse, UndoTakesAMoveBackThatIsStillSpinning) {
    play("collapse", "0001 1222", R"(rules="3")");
    move({0});
    dragThrough({5});
    EXPECT_EQ(stateOf(1), "sel1_end");
    // Only the pending tap is dropped. If the undo also took back the finished move, the 0s would
    // be here again.
    command("undo");
    EXPECT_EQ(numbers(), "...1 1222");
    // One that is to be refused is none.
    dragThrough({4});
    // Cell 4 holds a lone 1, so there is no pending move to drop and the undo reaches the finished
    // first one.
    command("undo");
    EXPECT_EQ(numbers(), "0001 1222");
}

// The five 1s are the most common number. Without them the first column is empty and the others
// drop. The lone tokens are the last three of the bottom row, and the columns above them move down
// by one, which gives "1... 1002 1102".
TEST_F(Collapse, UndoTakesEachOperationBack) {
    const std::string start = "1002 1102 1210";
    play("collapse", start, R"(rules="3")");
    EXPECT_EQ(subject().getParam("have_single").size(), 1U);
    for (const auto& [state, after] :
         {std::pair{"remove_color", "...2 .002 .200"}, {"remove_single", "1... 1002 1102"}, {"shuffle_cols", ""}}) {
        command(state);
        // A mix of columns has no fixed outcome, so it only has to differ from the start. Both
        // arms are wrapped in the same matcher type because a conditional expression needs a
        // common one.
        EXPECT_THAT(numbers(), *after ? testing::Matcher<std::string>(after) : testing::Matcher<std::string>(Ne(start)))
            << state;
        EXPECT_FALSE(board().isUnsettled());
        command("undo");
        EXPECT_EQ(numbers(), start) << state;
    }
    // Every operation has been undone by now, so a further undo finds no step and must leave the
    // board as it is.
    command("undo");
    EXPECT_EQ(numbers(), start);
}

// Two columns of each start are alike, so exchanging just those would show nothing. The second
// start also fixes that empty columns stay on the left: only "..01" and "..10" may turn up.
TEST(GCollapse, AMixOfTheColumnsAlwaysShows) {
    for (const auto& [start, others] : {std::pair{"010 010 010", std::vector{"100 100 100", "001 001 001"}},
                                        {"..01 ..01 ..01", {"..10 ..10 ..10"}}}) {
        BoardRig rig;
        rig.play("collapse", start, R"(rules="3")");
        // Each mix starts from the result of the one before, so the comparison is with the latest
        // numbers and not with the start.
        for (int mix = 0; mix < 20; ++mix) {
            const std::string before = rig.numbers();
            rig.command("shuffle_cols");
            EXPECT_NE(rig.numbers(), before);
            EXPECT_THAT(rig.numbers(), AnyOf(start, AnyOfArray(others)));
        }
    }
}

// Swapping cells 2 and 3 makes 11123, whose three 1s go. Swapping cells 10 and 15 lines nothing up
// and is reversed. One undo must then reach the start: a step kept for the failed swap would leave
// "...23" in the top row, and one taken after the first swap would show 11123.
TEST(PuzzleBoards, UndoGoesBackToBeforeTheSwapAndAFailedSwapLeavesNoStep) {
    for (const char* tag : {"collapse", "match10"}) {
        BoardRig rig;
        const std::string start = "11213 34545 23032 44040";
        rig.play(tag, start, R"(override="1" needAftermatch="0")");
        rig.move({2, 3});
        rig.move({10, 15});
        rig.command("undo");
        EXPECT_EQ(rig.numbers(), start) << tag;
    }
}

// The goal is four tokens of number 1, and a tap on cell 0 takes three. If undo did not give those
// back to the goal, the repeated move would bring the count to six and win.
TEST(PuzzleBoards, TokensThatAreTakenBackHaveToBeCollectedAgain) {
    for (const char* tag : {"collapse", "match10"}) {
        BoardRig rig;
        rig.play(tag, "1110 2221 0001", kQuick + R"(rules="3" override_goal="1" goalTokens="0,4")");
        rig.move({0});
        rig.command("undo");
        rig.move({0});
        EXPECT_THAT(rig.fired(), Not(Contains("nst"))) << tag;
        // The step still to be undone was made under the old goal. Undoing it must not carry the
        // old count into the new one, so the wanted tokens stay 0, 0, 3.
        rig.subject().giveParam("goalTokens", "0,0,3");
        rig.subject().init();
        rig.command("undo");
        EXPECT_THAT(rig.board().tokensWanted, ElementsAre(0, 0, 3)) << tag << ", of another goal";
    }
}

// The swap lines up three 1s and wins. Afterwards no state may tell the win again, whether it
// restores tokens, removes some or restarts the game.
TEST(EveryBoard, IsWonOnceWhateverStateFollows) {
    for (const char* board : {"bejewelled", "collapse", "match", "match10"}) {
        BoardRig rig;
        rig.play(board, "11213 34545 23032 44040", "");
        rig.winBy({2, 3});
        for (const char* state : {"undo", "remove_color", "beg", "shuffle_cols", "rotate_left", "open"})
            rig.command(state);
        // Unlike in the loop above, `beg` gets no frames here before the undo arrives.
        rig.subject().state("beg");
        rig.command("undo");
        EXPECT_EQ(std::ranges::count(rig.fired(), "nst"), 1) << board;
    }
}

// The board has one row more than columns, so a square of 3 by 3 is left under the static row and
// can turn. That row must come down to the bottom for the win.
TEST(PuzzleBoards, TurnAboutTheirCentreAndAreWonWithTheStaticRowDown) {
    for (const char* tag : {"collapse", "match10"}) {
        SCOPED_TRACE(tag);
        BoardRig rig;
        rig.open(tag, 3, 4, R"(rules="3" override="1" numStatic="7" cntStatic="10" sx="0.5" sy="0.5")", {}, kCounter);
        EXPECT_THAT(rig.numbers(), MatchesRegex("777( [012]{3}){3}"));
        setNumbers(rig.board(), "777 000 111 222");
        rig.rest();
        EXPECT_EQ(rig.object<GCounter>(10).value, 3);

        // The board spans 120 by 160 from (100, 100), so its centre is (160, 180). Cell 0 lies
        // (-60, -80) from it, halved by the scale to (-30, -40), which gives (130, 140).
        const GVec2f centre{160, 180};
        const GVec2f corner = rig.subject().cellOnScreen(0);
        EXPECT_EQ(corner, (GVec2f{130, 140}));
        EXPECT_EQ(rig.media.drawnRects().front().bounds.centre(), corner);
        rig.subject().state("rotate_right");
        rig.step(250);
        EXPECT_EQ(rig.subject().angle, 45);
        // Turning keeps the distance to the centre. The first rectangle drawn is now at the
        // distance of cell 3, the first under the static row, which lies (-60, -40) from the
        // centre, or (-30, -20) when scaled; cell 0 would be 50 away.
        EXPECT_NEAR((rig.media.drawnRects().front().bounds.centre() - centre).length(), GVec2f(30, 20).length(), 0.01);
        rig.rest();
        // A turn to the right makes each new row from an old column read upwards: the first column
        // 0, 1, 2 becomes 210.
        EXPECT_EQ(rig.numbers(), "777 210 210 210");

        // A rotation that is cut short still brings the static row back.
        rig.subject().state("rotate_left");
        // At this point the turn is still under way, as a quarter turn had only reached 45 degrees
        // after 250. The next command has to finish it at once, static row and angle included.
        rig.step(100);
        rig.command("move");
        EXPECT_EQ(rig.numbers(), "777 000 111 222");
        EXPECT_EQ(rig.subject().angle, 0);

        rig.click(corner.x, corner.y);
        EXPECT_EQ(rig.stateOf(1), "sel1") << "a static token starts no chain";
        for (int row = 0; row < 3; ++row) {
            // Cells are 20 apart on the screen and reach 10 to each side of their points. The
            // bottom left one is at (130, 200), so (139, 191) is just inside its upper right
            // corner. Each click takes the row of three there, and everything above drops by one.
            rig.click(corner.x + 9, corner.y + 51);
            rig.rest();
        }
        EXPECT_EQ(rig.subject().getParam("static_left"), "0");
        EXPECT_EQ(rig.object<GCounter>(10).value, 0);
        EXPECT_THAT(rig.fired(), AllOf(Contains("nst").Times(1), Not(Contains("nst_f"))));
    }
}

// No token on this board has the number 9, so the count of static tokens left is zero from the
// outset. That alone must not pass for a win.
TEST_F(Collapse, IsNotWonByANumberThatBecomesStaticInTheMiddleOfTheGame) {
    play("collapse", "001 011 222", R"(rules="3" override="1")");
    subject().giveParam("numStatic", "9");
    subject().init();
    command("sel1");
    EXPECT_THAT(fired(), Not(Contains("nst")));
}

// Three rows on three columns break the rule that there is one row more than columns, so the state
// must change nothing and say why on the console.
TEST_F(Collapse, ASquareBoardDoesNotTurn) {
    play("collapse", "001 011 222", R"(rules="3")");
    command("rotate_left");
    EXPECT_EQ(numbers(), "001 011 222");
    EXPECT_THAT(consoleLines(), Contains("You should have rows == cols+1\n"));
}

// Up to four moves are picked by the rig's own generator, which has a fixed seed. Afterwards no
// token may be left between cells or still moving, or later presses would meet tokens away from
// their cells.
TEST(EveryBoard, PlaysEveryPresetByMouse) {
    for (const char* tag : {"bejewelled", "collapse", "match", "match10"}) {
        for (const std::string preset : {"1", "2", "3", "4"}) {
            SCOPED_TRACE(tag + preset);
            BoardRig rig;
            rig.open(tag, 6, 6, R"(g="0" tmRot="50" tmMov="70" tmDel="70" rules=")" + preset + '"');
            rig.rest();
            const std::string start = rig.numbers();
            rig.playOut(4);
            EXPECT_NE(rig.numbers(), start);
            for (const Cell& cell : rig.board().grid)
                EXPECT_TRUE(!cell.token.exists() || (cell.token.position == cell.home && cell.token.isAtRest()));
        }
    }
}

// Swapping cells 7 and 8 lines up three 1s. The five empty cells share the number -1 and would
// form a longer line if holes counted. The 2 and 3 that remain allow no move, so the loss is told.
TEST(EveryBoard, HolesAreNoGroupAndABoardWithoutAMoveIsLost) {
    for (const char* tag : {"bejewelled", "collapse", "match", "match10"}) {
        BoardRig rig;
        rig.play(tag, "..... 11213", kQuick + R"(override="1" needBirth="0")");
        rig.move({7, 8});
        EXPECT_EQ(rig.numbers(), "..... ...23") << tag;
        rig.command("beg");
        EXPECT_THAT(rig.fired(), Contains("nst_f").Times(1));
    }
}

// Each row holds four different numbers and no column has equal neighbours, so no order of the
// columns creates a pair, let alone a group. Every mix thus leaves the game lost.
TEST(PuzzleBoards, ALossIsToldAgainAfterHelpThatDoesNotAvertItButNotAfterItsOwnAnswer) {
    for (const char* board : {"collapse", "match10"}) {
        for (const char* answer : {"", R"(<nst_f obj="1" st="shuffle_cols"/>)"}) {
            BoardRig rig;
            rig.play(board, "0123 1230 2301", R"(rules="3")", answer);
            rig.command("aftermatch");
            rig.step(2000);
            rig.command("open");
            // With the second answer the loss itself mixes the columns, and that mix must not tell
            // the loss again, or the two would call each other without end. The mix commanded from
            // outside below does tell it once more.
            EXPECT_THAT(rig.fired(), ElementsAre("nst_f")) << board << answer;
            rig.command("shuffle_cols");
            EXPECT_THAT(rig.fired(), ElementsAre("nst_f", "nst_f")) << board << answer;
        }
    }
}

// The search counts its own work, so the limit holds on a fast or a slow machine alike. The count
// is read before the command because only the difference belongs to the refill.
TEST_F(MatchTen, ARefillDoesNotSearchABoardThatIsTooSmallForALine) {
    play("match10", "12 34", kQuick);
    const std::int64_t before = subject().search().work();
    command("remove_single");
    EXPECT_THAT(numbers(), Not(HasSubstr(".")));
    EXPECT_LT(subject().search().work() - before, 1000);
}

/// Passes by neither crashing nor hanging: the rules, states and presses all come at random.
TEST(EveryBoard, SurvivesAnyRulesStatesAndPresses) {
    constexpr const char* kKeys[] = {
        "numTokenTypes", "numTokenNums",   "numNodeTypes", "numBomb",       "numCross",         "numTrap",
        "numStatic",     "sel1Condition",  "sel1MonoNum",  "sel1MinTokens", "sel1MaxTokens",    "sel1MaxSumNum",
        "sel1Swap",      "sel1Dec",        "sel1Del",      "sel1DelType",   "sel1DelCondition", "sel1DelNumMin",
        "needNoMatch",   "needAftermatch", "needBirth",    "needCollapse",  "endSel1",          "fieldForm",
        "diagMatch",     "selEmpty",       "noDrop",       "minNum",        "maxNum",           "cnum",
        "ccoef",         "goalTokens",     "minClaster",   "rules"};
    // Values are drawn evenly from the list, so repeated entries come up more often: "1" has two
    // chances in eleven. The last is the largest 32-bit int, which makes careless sums overflow.
    constexpr const char* kValues[] = {"", "", "", "0", "1", "1", "2", "3", "4", "-1", "2147483647"};
    Random random;
    for (int round = 0; round < 80; ++round) {
        std::string attributes =
            R"(override="1" override_goal="1" objHnt="4" tmHnt="40" tmRot="0" tmMov="60" tmDel="60")";
        for (const char* key : kKeys)
            attributes += formatText(R"( %s="%s")", key, kValues[random.below(std::size(kValues))]);
        // The attributes are random, so a failure can only be understood with them in the message.
        SCOPED_TRACE(attributes);
        BoardRig rig;
        // One row more than columns lets the rotation states take effect too. The smallest board
        // has a single column of two cells.
        const int side = 1 + random.below(3);
        rig.open(std::array{"bejewelled", "collapse", "match", "match10"}[round % 4], side, side + 1, attributes);
        const StateNames states = rig.subject().stateNames();
        for (int action = 0; action < 100; ++action) {
            const int cells = rig.board().grid.size();
            // A quarter of the actions set one of the board's own states. The battle calls are
            // made only if the board has that interface; otherwise the action is a drag over three
            // random cells, which may coincide.
            if (random.below(4) == 0)
                rig.subject().state(states[random.below(static_cast<int>(states.size()))]);
            else if (auto* items = rig.subject().as<IBattleBoard>(); items && random.below(10) == 0)
                random.below(2) == 0 ? items->reshuffle() : items->removeMostCommon();
            else
                rig.dragThrough({random.below(cells), random.below(cells), random.below(cells)});
            // A single frame passes instead of a rest, so the next action often meets the board in
            // the middle of an animation.
            rig.frame(50);
        }
    }
}

// With one number in the only column, every refill lines up again, so the removals could follow
// one another for ever. The board has to come to rest within the 30 seconds given.
TEST(EveryBoard, OfOneColourSoonRestsHoweverSlowlyItsTokensFall) {
    BoardRig rig;
    rig.open("bejewelled", 1, 7, R"(override="1" numTokenNums="1" numBomb="0" tmMov="667" tmDel="100")");
    rig.step(30'000);
    EXPECT_THAT(rig.stateOf(1), AnyOf("sel1", "close"));
}

// The chain runs over cells 0, 1, 4 and 5, which are the ones shown as "x" later.
TEST_F(Match, APathCommitsAfterItsPause) {
    play("match", "123 456 012", R"(rules="4" listener="3")", {},
         R"(<obj id="20" type="image" x="400" y="300" w="40" h="40"/>)");
    press(100, 100);
    for (const int cell : {1, 4, 5})
        dragTo(subject().cellOnScreen(cell).x, subject().cellOnScreen(cell).y);
    // The release is on the image outside the board, so the chain stays open and waits for its
    // pause.
    dragTo(410, 310), release(410, 310);
    // After 1990 the board must still be waiting; the tokens may go only after the next step.
    step(1990);
    EXPECT_EQ(stateOf(1), "sel1");
    step(20);
    await({"sel1_transf2"});
    EXPECT_EQ(numbers(), "xx3 4xx 012");
    await({"born"});
}

TEST(EveryBoard, ItsHintLetsThePressThroughAndGoesWithTheGame) {
    for (const char* tag : {"bejewelled", "match", "collapse"}) {
        BoardRig rig;
        rig.media.addImage(9, 200, 200, {.px = 100, .py = 100});
        rig.play(tag, "11213 34545 23032 44040", R"(objHnt="20" rules="2")", {},
                 R"(<obj id="20" type="machine" res="9"><st id="hide"><init vis="0"/></st>
                    <st id="show"><init vis="1"/></st></obj>)");
        rig.step(2100);
        ASSERT_EQ(rig.stateOf(20), "show") << tag;
        const std::string before = rig.numbers();
        rig.move(rig.someMove());
        EXPECT_NE(rig.numbers(), before) << tag;
        // The wait gives the hint time to come up again after the move, so that closing has
        // something to hide.
        rig.step(2100);
        rig.subject().state("close");
        EXPECT_EQ(rig.stateOf(20), "hide") << tag;
    }
}

// The cross in cell 5 takes the second row and the second column: 1, 8, 3, 1 and 1, 8, 0. That is
// one 0 and three 1s, exactly the goal. The effects stand on the same cells: the centre at (140,
// 140), an edge at each of the four ends and a middle piece at (180, 140) between centre and edge.
TEST_F(Match, ACrossTakesItsLinesShowsThemAndMeetsATokenGoal) {
    play("match", "0120 1831 2012", R"(override="1" numCross="8" needAftermatch="0" incNodeTypes="0" override_goal="1"
                                       goalTokens="1, 3")",
         R"(<effectcross center="10" obj="11" edge="12"/>)",
         R"(<obj id="10" type="flyer" nm="c"/><obj id="11" type="flyer" nm="m"/><obj id="12" type="flyer" nm="e"/>)");
    move({5});
    EXPECT_THAT(copies(),
                UnorderedElementsAre("c@140,140", "e@140,100", "e@100,140", "m@180,140", "e@220,140", "e@140,180"));
    EXPECT_THAT(fired(), ElementsAre("nst"));
    step(10'000);
    EXPECT_THAT(copies(), IsEmpty());
}

// A chain needs five tokens and the board has three cells, so no refill can offer a move and the
// bomb is the only way out.
TEST_F(Match, ARefillWithoutAMoveGetsABomb) {
    play("match", "012", R"(override="1" numBomb="7" needAftermatch="0" sel1DelNumMin="2" sel1MinTokens="5")");
    command("move");
    EXPECT_THAT(numbers(), HasSubstr("7"));
}

// The loss comes once the 3000 have run out, but the board stays in `sel1`, so the player may go
// on. After more time is given, 8000 pass, well over twice that time, and still just one more loss
// is told.
TEST_F(Match, TheEndOfTheTimeIsToldOnce) {
    play("match", "11213 34545", R"(time="3000" timer="10")", {}, R"(<obj id="10" type="timer" reverse="1"/>)");
    EXPECT_EQ(object<GTimer>(10).value(), 3000);
    EXPECT_EQ(stateOf(10), "run");
    step(2990);
    EXPECT_THAT(fired(), IsEmpty());
    step(1000);
    EXPECT_THAT(fired(), ElementsAre("nst_f"));
    EXPECT_EQ(stateOf(1), "sel1");
    subject().giveParam("time", "3000");
    subject().state("init");
    step(8000);
    EXPECT_THAT(fired(), ElementsAre("nst_f", "nst_f")) << "that of the time which a script has added";
}

// The time has run out before the move is made. Pausing in the middle of that move or after it,
// reopening and returning to the screen must neither change the numbers nor tell the loss again.
TEST(EveryBoard, CanBePausedAndLeftByWhoPlaysOnAfterTheTime) {
    for (const char* tag : {"bejewelled", "collapse", "match", "match10"}) {
        for (const char* pausedIn : {"sel1_transf2", "sel1"}) {
            SCOPED_TRACE(std::string(tag) + " in " + pausedIn);
            BoardRig rig;
            rig.play(tag, "11213 34545 23032 44040", R"(rules="2" time="3000" memo="1")");
            rig.step(4000);
            rig.dragThrough(rig.someMove());
            rig.await({"sel1_transf2"});
            // In the first case this returns at once, since the board is already in that state; in
            // the second it waits until the move is over.
            rig.await({pausedIn});
            rig.command("close");
            rig.command("open");
            EXPECT_EQ(rig.stateOf(1), "sel1");
            const std::string before = rig.numbers();
            ASSERT_TRUE(revisit(rig));
            EXPECT_EQ(rig.numbers(), before);
            EXPECT_EQ(std::ranges::count(rig.fired(), "nst_f"), 1);
        }
    }
}

// The time brings the first loss. Taking the three 1s leaves "...2 2332", where no three equal
// tokens touch, and that brings the second.
TEST_F(Collapse, WhoPlaysOnAfterTheTimeIsToldThatNoMoveIsLeft) {
    play("collapse", "1112 2332", R"(rules="3" time="3000")");
    step(4000);
    move({0});
    EXPECT_THAT(fired(), ElementsAre("nst_f", "nst_f"));
}

TEST(GCollapse, WhoGetsMoreTimeWithoutAMoveIsToldOnceMoreThatItIsLost) {
    for (const char* memo : {"", R"(memo="1")"}) {
        BoardRig rig;
        rig.play("collapse", "1112 2332", std::string(R"(rules="3" time="30000" )") + memo);
        rig.move({0});
        ASSERT_THAT(rig.fired(), ElementsAre("nst_f"));
        rig.subject().giveParam("time", "60000");
        rig.subject().state("init");
        rig.command("open");
        EXPECT_THAT(rig.fired(), ElementsAre("nst_f", "nst_f")) << memo;
    }
}

// Cells 0 and 1 are two 5s, which sum to ten and count towards the goal. Of a goal of three, one
// is left and the score is kept; a goal of two has been reached, so the added time starts a new
// game with the full goal and no score.
TEST_F(MatchTen, MoreTimeIsForTheSameGoalUnlessThatHasBeenReached) {
    for (const auto& [goal, left, score] : {std::tuple{3, 1, "25"}, {2, 2, "0"}}) {
        BoardRig rig;
        rig.play("match10", "559 555",
                 formatText(R"(rules="1" time="30000" override_goal="1" goalTokens="0,0,0,0,0,%d")", goal));
        rig.move({0, 1});
        rig.subject().giveParam("time", "60000");
        rig.subject().state("init");
        EXPECT_EQ(rig.board().tokensWanted.back(), left) << goal;
        EXPECT_EQ(rig.subject().getParam("score"), score) << goal;
    }
}

TEST_F(Match, ItsTimerRestsInAPauseAndOutOfSight) {
    play("match", "11213 34545", R"(timer="10")", {}, R"(<obj id="10" type="timer"/>)");
    step(1000);
    subject().state("close");
    step(5000);
    EXPECT_EQ(object<GTimer>(10).value(), 1000);
    command("open");
    step(1000);
    EXPECT_EQ(object<GTimer>(10).value(), 2000);
    subject().visible = false;
    step(5000);
    EXPECT_EQ(object<GTimer>(10).value(), 2000);
}

// The tap empties the middle column, and the pause comes before the columns have closed up.
// Reopening must finish that: the left column moves to the right, and groups of three remain, so
// play goes on.
TEST_F(Collapse, ItsColumnsCloseUpAfterAPauseInTheMiddleOfAMove) {
    play("collapse", "212 210 010", R"(rules="3")");
    dragThrough({1});
    await({"sel1_transf2"});
    subject().state("close");
    step(3000);
    command("open");
    EXPECT_EQ(numbers(), ".22 .20 .00");
    EXPECT_EQ(stateOf(1), "sel1");
}

// Closing the board makes its timer rest, yet a timer that caused the close by ending must still
// finish its own fade of 500, or it would stay visible.
TEST_F(Match, ATimerThatClosesTheBoardByItsEndFadesOut) {
    play("match", "11213 34545", R"(timer="10")", {},
         R"(<obj id="10" type="timer" reverse="1" val="3000" tmCls="500"><nstEnd obj="1" st="close"/></obj>)");
    step(5000);
    EXPECT_EQ(stateOf(1), "close");
    EXPECT_EQ(stateOf(10), "end");
    EXPECT_EQ(object(10).alpha(), 0);
}

// `open` and `beg` leave the lost game closed in silence. `remove_color` is help, so the loss is
// told again after it, but it does not avert a loss by time.
TEST(EveryBoard, ThatIsClosedAfterItsTimeStaysLostUntilAScriptGivesItMore) {
    for (const auto& [state, losses] : {std::pair{"open", 1}, {"beg", 1}, {"remove_color", 2}}) {
        BoardRig rig;
        rig.play("collapse", "1111 2222 3333", R"(rules="3" time="3000")");
        rig.step(4000);
        rig.command("close");
        rig.command(state);
        EXPECT_EQ(rig.stateOf(1), "close") << state;
        EXPECT_THAT(rig.fired(), ElementsAreArray(std::vector<std::string>(losses, "nst_f"))) << state;
        rig.subject().giveParam("time", "3000");
        rig.subject().state("init");
        rig.command("open");
        EXPECT_EQ(rig.stateOf(1), "sel1") << state;
    }
}

// While time is left, a return keeps it at 2000. Once the timer is at 0, the next visit starts it
// at 3000 again, both when the screen is visited directly and through `revisit`.
TEST_F(Match, AKeptGameWhoseTimeIsOverBeginsAnewOnTheNextVisit) {
    play("match", "11213 34545", R"(time="3000" timer="10" memo="1")", {},
         R"(<obj id="10" type="timer" reverse="1" memo="1"/>)");
    step(1000);
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(object<GTimer>(10).value(), 2000);
    for (const int way : {kScreenId, kOtherScreenId}) {
        step(4000);
        ASSERT_EQ(object<GTimer>(10).value(), 0);
        ASSERT_TRUE(way == kScreenId ? visit(*this, way) : revisit(*this));
        EXPECT_EQ(object<GTimer>(10).value(), 3000);
    }
}

// Both parameters are given the value that they already have, so it is the setting of `time` that
// restarts it and not a change. The order matters: `vis` has to come first, while the timer still
// shows 2000.
TEST_F(Match, ItsTimeBeginsAnewOnlyWhenAScriptSetsThat) {
    play("match", "11213 34545", R"(time="3000" timer="10")", {}, R"(<obj id="10" type="timer" reverse="1"/>)");
    step(1000);
    for (const auto& [name, left] : {std::pair{"vis", 2000}, {"time", 3000}}) {
        subject().giveParam(name, subject().getParam(name));
        subject().init();
        step(0);
        EXPECT_EQ(object<GTimer>(10).value(), left) << name;
    }
}

// A drag of 14 is far less than the 40 to the next cell, so the token hangs between two. The
// release comes only after the board is closed or hidden, so the board must bring the token home
// without relying on it.
TEST(EveryBoard, ATokenThatIsDraggedGoesBackWhenTheBoardIsClosedOrHidden) {
    for (const bool closes : {true, false}) {
        BoardRig rig;
        rig.play("bejewelled", "11213 34545 23032 44040", "");
        const GVec2f cell = rig.subject().cellOnScreen(7);
        const auto isAtHome = [&] { return rig.board().token(7).position == rig.board().grid[7].home; };
        rig.press(cell.x, cell.y);
        rig.dragTo(cell.x + 7, cell.y);
        rig.dragTo(cell.x + 14, cell.y);
        ASSERT_FALSE(isAtHome());
        if (closes)
            rig.subject().state("close");
        else
            rig.subject().visible = false;
        rig.release(cell.x + 14, cell.y);
        EXPECT_TRUE(isAtHome());
    }
}

// Each chain sums to ten, as 3 + 3 + 4, and its tokens go down by one. In the last case the 3s
// would become 2s, below the smallest number, so they vanish, and with `noDrop` the hole in cell 6
// stays although a token is above it.
TEST(MatchTenForms, ASumOfTenIsCountedDownOnEachForm) {
    const struct {
        const char* attributes;
        Chain chain;
        const char* after;
    } cases[] = {{"", {0, 1, 2}, "223 455 399"},
                 {R"(diagMatch="1")", {1, 3, 6}, "324 355 299"},
                 {R"(fieldForm="1")", {2, 1, 0}, "223 455 399"},
                 {R"(minNum="3" noDrop="1")", {0, 3, 6}, ".34 355 .99"}};
    for (const auto& each : cases) {
        BoardRig rig;
        rig.play("match10", "334 455 399", std::string(R"(rules="1" cntscore="10" )") + each.attributes, {}, kCounter);
        rig.move(each.chain);
        EXPECT_EQ(rig.numbers(), each.after);
        rig.step(3000);
        EXPECT_EQ(rig.object<GCounter>(10).value, 64);
        EXPECT_THAT(rig.fired(), ElementsAre("nst_good"));

        rig.command("undo");
        rig.step(3000);
        EXPECT_EQ(rig.numbers(), "334 455 399");
        EXPECT_EQ(rig.subject().getParam("score"), "0");
        EXPECT_EQ(rig.object<GCounter>(10).value, 0);
    }
}

// The second row is shifted to the left by half a cell, 20, and rows are 0.866 of a cell apart.
// Links run clockwise from the upper left, with -1 for no neighbour: cell 4 touches 0 and 1 above,
// 5 on the right, 7 and 6 below and 3 on the left.
TEST_F(MatchTen, HexagonalRowsAreShiftedAndLinkedSixWays) {
    play("match10", "199 999 999", R"(rules="1" fieldForm="1")");
    EXPECT_EQ(board().grid[3].home, (GVec2f{-20, 40 * 0.866F}));
    EXPECT_THAT(board().grid.links(4), ElementsAre(0, 1, 5, 7, 6, 3));
    EXPECT_THAT(board().grid.links(3), ElementsAre(-1, 0, 4, 6, -1, -1));
    EXPECT_THAT(board().grid.links(2), ElementsAre(-1, -1, -1, -1, 5, 1));
}

// The sums run 2, 4, 10, 15. Sound 19 falls on the token that makes exactly ten, and the token
// after it gets a sound from the list again. `dragThrough` enters the first cell twice, by the
// press and by a drag, yet it sounds once.
TEST_F(MatchTen, TooMuchIsToldAndEachPlaceInTheChainHasItsSound) {
    play("match10", "2265 5999", R"(rules="1" sndp="19")", R"(<toksndsel snd="11"/><toksndsel snd="12"/>)");
    move({0, 1, 2, 3});
    EXPECT_THAT(fired(), ElementsAre("nst_over"));
    EXPECT_THAT(media.sounds.playedIds(), ElementsAre(11, 12, 19, 11));
}

// The wrong chains sum to 15 and 11. The first leaves off on cell 2, which the right chain needs,
// and the second on cell 0, which it does not; either way 1 + 9 must count and become 0 and 8.
TEST(MatchTenDrags, ARightOneCountsWhateverAWrongOneHasLeftSelected) {
    for (const std::vector<int>& wrong : {std::vector{5, 2}, {3, 0}}) {
        BoardRig rig;
        rig.play("match10", "519 666 666", kQuick + R"(rules="1")");
        rig.move(wrong);
        rig.move({1, 2});
        EXPECT_EQ(rig.numbers(), "508 666 666") << wrong.back();
    }
}

// The only chain of ten is 2, 3, 5 in the middle row. The hint is asked for twice to show that new
// marks replace the old ones instead of adding to them.
TEST_F(MatchTen, TheHintMarksAChainUntilATouchOrTheEnd) {
    play("match10", "999 235 999", R"(rules="1" objHnt="10" sx="0.5" sy="0.5")", {},
         R"(<obj id="10" type="flyer" nm="h"/>)");
    for (int again = 0; again < 2; ++again) {
        subject().state("hint");
        EXPECT_THAT(copies(), ElementsAre("h@130,150", "h@150,150", "h@170,150"));
    }
    subject().state("del_last");
    EXPECT_EQ(stateOf(1), "sel1");
    click(130, 130);
    EXPECT_THAT(copies(), IsEmpty());
    subject().state("hint");
    subject().state("close");
    EXPECT_THAT(copies(), IsEmpty());
}

// A hint may bring in a bomb where no move is left. After the end it must neither do so nor tell
// the end a second time.
TEST_F(MatchTen, AHintChangesNoGameThatHasEnded) {
    for (const char* numbersLeft : {"0000 0000", "9999 9999"}) {
        BoardRig rig;
        rig.play("match10", numbersLeft, R"(rules="1" override="1" numBomb="7" objHnt="4")");
        rig.command("aftermatch");
        ASSERT_EQ(rig.stateOf(1), "close");
        rig.command("hint");
        EXPECT_EQ(rig.numbers(), numbersLeft);
        EXPECT_THAT(rig.fired(), SizeIs(1));
    }
}

// The numbers are noted between two moves, and the second move is what saves them. After a fresh
// deal, loading has to bring back that position and its score and not the one after the second
// move.
TEST_F(MatchTen, ALargeBoardIsSavedBeforeEachMoveAndLoadedWhole) {
    open("match10", 30, 30, kQuick + R"(rules="1")");
    rest();
    move(someMove());
    const std::string saved = numbers();
    const std::string score = subject().getParam("score");
    move(someMove());

    subject().init();
    subject().start();
    command("load");
    EXPECT_EQ(numbers(), saved);
    EXPECT_EQ(subject().getParam("score"), score);
}

// The goal is six 1s, and three are gone when the board is saved. If loading asked for all six
// again, the three 1s left could never meet it.
TEST_F(MatchTen, ASavedBoardWantsOnlyTheTokensThatItsGoalStillWanted) {
    play("match10", "1110 2220 1110", kQuick + R"(rules="3" override_goal="1" goalTokens="0,6")");
    move({0});
    move({4});
    subject().start();
    command("load");
    EXPECT_EQ(numbers(), "...0 2220 1110");
    move({8});
    EXPECT_THAT(fired(), Contains("nst"));
}

// No move follows the help, so the board it leaves can only be loaded if the help itself has saved
// it.
TEST_F(MatchTen, HelpThatMayHaveBeenBoughtIsSavedWithTheBoard) {
    for (const char* help : {"remove_color", "shuffle_cols"}) {
        BoardRig rig;
        rig.open("match10", 5, 5, kQuick + R"(rules="1")");
        rig.rest();
        rig.command(help);
        const std::string left = rig.numbers();
        ASSERT_TRUE(revisit(rig));
        rig.rest();
        rig.command("load");
        EXPECT_EQ(rig.numbers(), left) << help;
    }
}

TEST_F(MatchTen, ACountdownIsTakenBackThoughItRemovesNothing) {
    play("match10", "55 55", R"(rules="1" override="1" sel1Del="1")");
    move({0, 1});
    EXPECT_EQ(numbers(), "44 55");
    command("undo");
    EXPECT_EQ(numbers(), "55 55");
}

// The board saved before the move held "55 55". Closing ends the game and drops it, so loading
// finds nothing and the numbers stay.
TEST_F(MatchTen, AGameThatHasEndedLeavesNoSavedBoard) {
    play("match10", "55 55", R"(rules="1")");
    move({0, 1});
    const std::string left = numbers();
    subject().state("close");
    command("load");
    EXPECT_EQ(numbers(), left);
}

TEST_F(MatchTen, AnEndThatIsTakenBackLeavesTheSavedBoard) {
    play("match10", "55 55", R"(rules="1")");
    move({0, 1});
    subject().state("close");
    command("undo");
    // These numbers differ from the saved ones, so the check below can only pass if the load
    // really takes effect.
    setNumbers(board(), "12 34");
    command("load");
    EXPECT_EQ(numbers(), "55 55");
}

// The board is entered for the first player, then the second is selected while it is still open.
// Neither the move nor the end of that game may write to or clear what the second player has
// saved.
TEST_F(MatchTen, AnotherPlayersMovesLeaveHisSavedBoardAlone) {
    open("match10", 5, 5, kQuick + R"(rules="1")");
    options().addPlayer("Ann");
    options().addPlayer("Bob");
    ASSERT_TRUE(revisit(*this));
    rest();
    move(someMove());
    const std::string saved = options().getPlayerStr("matchten1.nums");
    options().selectPlayer(0);
    ASSERT_TRUE(revisit(*this));
    rest();
    options().selectPlayer(1);
    move(someMove());
    subject().state("close");
    EXPECT_EQ(options().getPlayerStr("matchten1.nums"), saved);
}

// The first try has three nodes for four cells and is refused. The second has the right size but
// belongs to another fight.
TEST_F(MatchTen, ASavedBoardIsTakenOnlyWhenItFits) {
    play("match10", "55 55", R"(rules="1")");
    options().setPlayerStr("matchten1.types", "-9, 2147483647, 0, 0");
    options().setPlayerStr("matchten1.nums", "2147483647, -7, 9, 1");
    options().setPlayerStr("matchten1.nodes", "-2147483648, 99, 0");
    command("load");
    EXPECT_EQ(numbers(), "55 55");
    options().setPlayerStr("matchten1.nodes", "-2147483648, 99, 0, 0");
    options().setPlayerInt("matchten1.fight", 2);
    command("load");
    EXPECT_EQ(numbers(), "55 55") << "of another fight";
    options().setPlayerInt("matchten1.fight", 0);
    // Now the size and the fight both match, so the board is taken although the first two cells
    // carry extreme values. Removing a colour has to cope with these, and the 9 and the 1 remain.
    command("load");
    command("remove_color");
    EXPECT_EQ(numbers(), ".. 91");
}

} // namespace

// The generator is seeded before the scene is opened, so each seed gives its own deal, and the
// seed in the message repeats a failure.
TEST(GCollapse, IsNotWonBeforeTheFirstMoveWhenLinesAreSwapped) {
    for (int seed = 1; seed <= 20; ++seed) {
        BoardRig rig;
        rig.engine().random.seed(static_cast<unsigned>(seed));
        rig.open("collapse", 5, 5, "");
        // This waits for at most 400 frames of 30 and, unlike `rest`, does not itself fail if the
        // board has not settled by then.
        for (int frame = 0; frame < 400 && rig.stateOf(1) != "sel1" && rig.stateOf(1) != "close"; ++frame)
            rig.frame(30);
        EXPECT_EQ(std::ranges::count(rig.fired(), "nst"), 0) << seed;
    }
}

} // namespace tessarine::viewer::match3
