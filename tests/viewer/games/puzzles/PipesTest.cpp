/*
 * Checks a puzzle of turnable pipe pieces, first as a bare board and then as a game in a scene. A
 * board is parsed, turned to its solution and advanced before its flow is asked for, and the tests
 * keep to that order. In the scene, clicks turn pieces over some time, and two tallies count how
 * often the way is closed and how often it is broken again.
 */
#include "tests/support/viewer/SceneRig.h"
#include "viewer/games/puzzles/pipes/GPipes.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::pipes {
namespace {

using namespace test;
using namespace testing;

/// A board that lies as its solution has it.
PipeBoard solved(int cols, const std::vector<int>& pairs, GEnterInfo enter, GEnterInfo exit) {
    PipeBoard board;
    Random random;
    board.cols = cols;
    board.rows = static_cast<int>(pairs.size()) / 2 / cols;
    board.enters = {enter};
    board.exits = {exit};
    board.parseField(pairs, 7, random);
    board.turnToSolution();
    board.advance(1, 0);
    return board;
}

TEST(PipeBoard, IsSolvedWhenEachFlowArrivesAndInTheStrictModeNoneSpills) {
    // The flow enters on the left and leaves on the right. The third opening of the tee leads
    // nowhere, which only the strict mode minds.
    PipeBoard tee = solved(2, {1, 1, 3, 0}, {0, 3}, {1, 1});
    EXPECT_TRUE(tee.updateFlow());
    tee.strict = true;
    EXPECT_FALSE(tee.updateFlow());
    EXPECT_FALSE(solved(2, {1, 1, 1, 1}, {0, 3}, {6, 1}).updateFlow()) << "an exit off the board";

    // A crossing leads straight on, so what enters above cannot leave on the right. With a second
    // flow from the left, both go through and nothing spills.
    PipeBoard crossing = solved(1, {5, 0}, {0, 0}, {0, 1});
    EXPECT_FALSE(crossing.updateFlow());
    crossing.enters = {{0, 0}, {0, 3}};
    crossing.exits = {{0, 2}, {0, 1}};
    crossing.strict = true;
    EXPECT_TRUE(crossing.updateFlow());
}

TEST(PipeBoard, LightsInTheOrderOfSweepsAndWithdrawsTheLaterLights) {
    // From the middle, the flow to the right is done in the first sweep; to the left each piece takes one.
    PipeBoard board = solved(5, {1, 1, 1, 1, 3, 0, 1, 1, 1, 1}, {2, 2}, {0, 3});
    const auto orders = [&] {
        std::vector<int> all;
        for (const GPipeNode& node : board.nodes)
            all.push_back(node.lights.empty() ? -1 : node.lights.back().order);
        return all;
    };
    EXPECT_TRUE(board.updateFlow());
    EXPECT_THAT(orders(), ElementsAre(4, 2, 0, 1, 3));
    board.turnNode(1);
    // The turned piece was lit with order 2. Everything from 2 on goes dark, also the right end
    // with its 3, which does not lie behind that piece. Orders 0 and 1 stay.
    EXPECT_THAT(orders(), ElementsAre(-1, -1, 0, 1, -1));
}

TEST(PipeBoard, HasAWayForEachFlowThroughThePlacesThatItsLevelLeavesOpen) {
    using Ends = std::vector<GEnterInfo>;
    const std::tuple<const char*, std::vector<int>, Ends, Ends> kCases[] = {
        {"a level for three columns", {1, 0, 2, 0, 2, 1, 1, 0, 1, 0, 1, 1, 2, 3, 1, 1, 2, 1}, {{0, 0}}, {{10, 2}}},
        {"no level", {}, {{0, 0}}, {{10, 2}}},
        {"a level for five columns that leaves no way", std::vector<int>(50), {{0, 0}}, {{10, 2}}},
        {"a level whose straight pieces the way would need twice", {1, 0, 1, 0, 1, 0, 2, 0}, {{0, 3}}, {{2, 0}}},
        {"the first has to go round the second", {}, {{0, 0}, {1, 0}}, {{3, 0}, {2, 0}}},
        {"two that cross", {}, {{0, 3}, {12, 3}}, {{15, 1}, {3, 1}}},
        {"two that cross where the level says",
         {1, 1, 1, 1, 1, 1, 1, 1, 1, 0, 5, 0},
         {{1, 0}, {4, 3}},
         {{13, 2}, {7, 1}}},
    };
    for (const auto& [name, level, enters, exits] : kCases) {
        // The filling is random, so each case has to hold for thirty seeds, in the strict mode
        // throughout.
        for (unsigned seed = 1; seed <= 30; ++seed) {
            Random random(seed);
            PipeBoard board;
            board.cols = board.rows = 4;
            board.enters = enters;
            board.exits = exits;
            board.strict = true;
            board.parseField(level, 7, random);
            ASSERT_TRUE(board.fillUp(7, random)) << name << ' ' << seed;
            ASSERT_THAT(board.nodes, SizeIs(16));
            board.turnToSolution();
            board.advance(1, 0);
            EXPECT_TRUE(board.updateFlow()) << name << ' ' << seed;
        }
    }
}

struct Pipes : Test, SceneRig {
    GPipes& play(const std::string& attributes) {
        media.addImage(1, 40, 40, {.px = 20, .py = 20, .frames = 7});
        // The first level lays two straight pieces below each other and starts the upper one a
        // quarter turn short of its solution. The last fixed entry names no piece of this board
        // and must do no harm. The second level has no field.
        project.write("levels.xml", R"(<l><level id="1" field="1,0 1,0" fixed="0,-1 1,0 9,9"/><level id="2"/></l>)");
        load(
            R"(<obj id="1" type="pipes" res="1" x="100" y="100" cols="1" rows="2" ex_x="0" ex_y="1" ex_e="2" rott="50" )" +
            attributes + R"(><nst obj="2" st="count"/><tokenst obj="3" st="count"/></obj>)" + tally(2) + tally(3));
        return object<GPipes>(1);
    }
};

TEST_F(Pipes, SayThatTheirWayLeadsOffTheBoard) {
    play(R"(level="1,0,1,0" en_x="1")");
    EXPECT_THAT(log.text, HasSubstr("enter or exit beside their board of 1 x 2"));
}

TEST_F(Pipes, APressTurnsAPieceAndAFullTurnCountsAsNone) {
    play(R"(levels_file="levels.xml" level_id="1")");
    // The piece starts at -90 degrees, and the presses take it to 0, 90, 180, 270 and 360. A
    // straight piece fits at each half turn, so the way closes three times and breaks twice.
    for (int turn = 0; turn < 5; ++turn) {
        click(100, 100);
        step(100);
    }
    EXPECT_EQ(object(2).x, 3) << "solved at 0, 180 and 360 degrees";
    EXPECT_EQ(object(3).x, 2);
}

TEST_F(Pipes, AParameterThatAScriptSetsLeavesThePiecesAsTheyWereTurned) {
    GPipes& pipes = play("");
    std::vector<int> turns;
    // Where the piece starts is random, but four presses must show each quarter once. If init()
    // dealt new turns, a value would repeat or differ from the last.
    for (int press = 0; press < 4; ++press) {
        click(100, 100);
        step(100);
        turns.push_back(pipes.board().nodes[0].turns());
        pipes.giveParam("rott", "60");
        pipes.init();
        EXPECT_EQ(pipes.board().nodes[0].turns(), turns.back());
    }
    EXPECT_THAT(turns, UnorderedElementsAre(0, 1, 2, 3));
}

TEST_F(Pipes, AnotherExitGetsNewPiecesUnlessTheyAreTheLevels) {
    GPipes& pipes = play("");
    const auto give = [&](const char* key, const char* value) {
        pipes.giveParam(key, value);
        pipes.init();
    };
    for (const char* key : {"cols", "rows"})
        give(key, "3");
    give("ex_x", "2");
    pipes.state("skip");
    step(100);
    // Asks a copy, so that working out the flow leaves the board of the game as it is.
    EXPECT_TRUE(PipeBoard(pipes.board()).updateFlow());

    give("level", "1,0 1,0 1,0 1,0 1,0 1,0 1,0 1,0 1,0");
    const auto turns = [&] {
        std::vector<int> all;
        std::ranges::transform(pipes.board().nodes, std::back_inserter(all), &GPipeNode::turns);
        return all;
    };
    const std::vector<int> before = turns();
    give("ex_x", "1");
    EXPECT_EQ(turns(), before);
}

TEST_F(Pipes, APressTooManyDoesNotTurnAPieceOutOfItsSolution) {
    play(R"(levels_file="levels.xml" level_id="1")");
    // No time passes between the presses. The first one solves the puzzle, and the two after it
    // must be ignored, or the piece would end away from 0.
    for (int press = 0; press < 3; ++press)
        click(100, 100);
    step(1000);
    EXPECT_EQ(object(2).x, 1);
    EXPECT_EQ(object<GPipes>(1).board().nodes[0].turns(), 0);
}

TEST_F(Pipes, TwoPiecesThatTurnAtOnceSolveItOnce) {
    play(R"(levels_file="levels.xml" level_id="1")");
    click(100, 140);
    step(100);
    click(100, 100);
    step(20);
    // The lower piece was turned out of the way and is sent on while the upper one still turns.
    // Both fit when they stop, but the solution may be told only once.
    click(100, 140);
    step(100);
    EXPECT_EQ(object(2).x, 1);
}

TEST_F(Pipes, SkipAnnouncesOnceAndSilencesNoLaterSolution) {
    GPipes& pipes = play(R"(level="1,0,1,0")");
    pipes.state("skip");
    step(100);
    EXPECT_EQ(object(2).x, 1);
    EXPECT_THAT(pipes.board().nodes[1].lights, SizeIs(1));
    pipes.state("hide_effect");
    EXPECT_THAT(pipes.board().nodes[1].lights, IsEmpty());

    // The board is already solved, so this skip and the two presses after it, which open the way
    // and close it again, add just one more count.
    pipes.state("skip");
    for (int press = 0; press < 2; ++press) {
        click(100, 100);
        step(100);
    }
    EXPECT_EQ(object(2).x, 2);
}

TEST_F(Pipes, ALevelThatCannotBeHadIsLoggedAndRandomPiecesStandIn) {
    GPipes& pipes = play("");
    // The log keeps growing over the three tries, so each looks for a line of its own. The board
    // has its two pieces every time.
    for (const auto& [file, id, line] : {std::tuple{"../levels.xml", 1, "document.LoadFile error"},
                                         {"levels.xml", 2, "field is empty"},
                                         {"levels.xml", 3, "level[3] not found"}}) {
        pipes.giveParam("levels_file", file);
        pipes.giveParam("level_id", std::to_string(id));
        pipes.init();
        EXPECT_THAT(log.text, HasSubstr(line));
        EXPECT_THAT(pipes.board().nodes, SizeIs(2));
    }
    // With two rows this asks for 80000 cells.
    pipes.giveParam("cols", "40000");
    pipes.init();
    EXPECT_THAT(log.text, HasSubstr("80000 cells is refused"));
}

} // namespace

} // namespace tessarine::viewer::pipes
