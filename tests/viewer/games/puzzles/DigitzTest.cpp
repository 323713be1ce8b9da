/*
 * Plays a puzzle of digits that slide over a 3 by 3 grid and disappear as groups of equals or,
 * with `game_mode` 1, as runs that add up to ten. The fixture switches off the digits the game
 * would add, writes the values straight into the cells and makes a move with two clicks, one on
 * the digit and one on its goal. A move takes time, so tests either let it finish or act in the
 * middle of it on purpose. The last tests call `addDigits` on a bare grid, without the game.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/games/puzzles/digitz/GDigitz.h"
#include "viewer/games/puzzles/digitz/NewDigits.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::digitz {
namespace {

using namespace test;
using namespace testing;

/// A grid of three by three cells of 50 pixels, to which no digits are added.
struct Digitz : Test, SceneRig {
    // The attributes land in the opening tag of the game, after the defaults. The values are
    // filled in after loading, when the grid exists.
    void play(const std::vector<int>& values, const std::string& attributes = {}) {
        load(
            R"(<obj id="1" type="digitz" cell_size="50" sx="2" field_busy="0" game_add_good="0" game_add_bad="0" sBd="7" )" +
            attributes +
            R"(><game_value_reached_state obj="2" st="count"/><game_lost_state obj="4" st="count"/></obj>)" + tally(2) +
            tally(4) +
            R"(<obj id="3" type="counter" max="9999"/><obj id="5" type="machine"><st id="idle"/><st id="beg"/></obj>)");
        fill(values);
    }
    // Goes through the cells row by row, with 0 for an empty one. Cells beyond the end of a short
    // list keep what they have.
    void fill(const std::vector<int>& values) {
        for (std::size_t index = 0; index < values.size(); ++index)
            game().grid().begin()[index].value = values[index];
    }
    // Hides the `game()` of the rig, which has to be called as `SceneRig::game()` in this fixture.
    GDigitz& game() { return object<GDigitz>(1); }
    // Counts on three columns from the origin. Cell 5 is column 2 and row 1, with its centre at
    // (125, 75); the division is meant to drop the remainder.
    void touch(int cell) { click(static_cast<float>(cell % 3 * 50 + 25), static_cast<float>(cell / 3 * 50 + 25)); }
    void send(int from, int to) {
        touch(from);
        touch(to);
        step(2000);
    }
    std::vector<int> values() {
        std::vector<int> all;
        for (const Cell& cell : game().grid())
            all.push_back(cell.value);
        return all;
    }
};

TEST_F(Digitz, AGroupMergesCascadesScoresAndIsUndone) {
    const std::vector start{2, 0, 2, 0, 0, 0, 0, 4, 2};
    play(start, R"(score_counter="3")");
    game().state("undo");
    EXPECT_EQ(values(), start);
    // The 4 moves without a merge. The 2 then lands between two others, and the three become one
    // 4, which does not touch the 4 in cell 3. The undo takes back that last move and its score,
    // not the first.
    send(7, 3);
    send(8, 1);
    EXPECT_THAT(values(), ElementsAre(0, 4, 0, 4, 0, 0, 0, 0, 0));
    EXPECT_EQ(game().score(), 6 * 2 * 2) << "three twos, two partners, on paint";
    EXPECT_EQ(stateOf(1), "wait1");
    game().state("undo");
    EXPECT_THAT(values(), ElementsAre(2, 0, 2, 4, 0, 0, 0, 0, 2));
    EXPECT_EQ(game().score(), 0);
    // With the 4 in the middle, the two twos merge to a 4 above it, and both fours then merge to 8
    // in the same turn. The 2 in the corner touches nothing.
    send(3, 4);
    send(0, 1);
    EXPECT_THAT(values(), ElementsAre(0, 8, 0, 0, 0, 0, 0, 0, 2));
}

TEST_F(Digitz, TheValueGoalIsReachedByAMergeAndATurnCannotBeDisturbed) {
    play({4, 0, 0, 0, 0, 0, 0, 0, 4}, R"(num_needed_2048="8")");
    touch(8);
    touch(1);
    // Sent while the digit is moving and again after the win. Neither may undo or mix the 8 that
    // reached the goal.
    for (const char* state : {"undo", "mix"})
        game().state(state);
    step(2000);
    EXPECT_EQ(values()[1], 8);
    for (const char* state : {"undo", "mix"})
        game().state(state);
    EXPECT_EQ(stateOf(1), "win");
    EXPECT_EQ(object(2).x, 1);
}

// The machine stands before the game in the scene and sets `cols` during the start. Its 5 must win
// over the 3 of the markup and stay.
TEST_F(Digitz, BeginsWithTheSizeThatAScriptAboveItHasSet) {
    load(R"(<obj id="2" type="machine"><st id="a"><set obj="1" par="cols" val="5" st="init"/></st></obj>
        <obj id="1" type="digitz" cols="3" rows="3"/>)");
    EXPECT_EQ(game().grid().cols(), 5);
    step(100);
    EXPECT_EQ(game().grid().cols(), 5);
}

// The digits are kept when the goal changes, but powers of two are of no use for sums. The new
// mode therefore deals digits below ten, and the 64 is gone.
TEST_F(Digitz, AKeptOneGoesOnUntilTheOtherModeIsAskedFor) {
    const std::vector start{64, 0, 0, 0, 0, 0, 0, 0, 2};
    play(start, R"(memo="1" score_to_win="100")");
    // As a button beside it does.
    game().giveParam("score_to_win", "0");
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(values(), start);
    // Sums need other digits.
    game().giveParam("game_mode", "1");
    ASSERT_TRUE(revisit(*this));
    EXPECT_THAT(values(), Each(Lt(10)));
}

TEST_F(Digitz, IgnoresClicksAndShowsAColourThatIsLeftOutInBlack) {
    // The attributes close the opening tag early and leave the last child open, as the fixture
    // adds the closing bracket. The colour entry names a value but no colour.
    play({2, 0, 0, 0, 0, 0, 0, 0, 0}, R"(passClk="1"><color_list item_value="2"/)");
    touch(0);
    EXPECT_EQ(stateOf(1), "wait1");
    step();
    EXPECT_EQ(media.fonts.drawn().at(0).color, kBlack);
}

TEST_F(Digitz, AnUndoThatIsAskedForDuringAMoveTakesItBack) {
    const std::vector start{2, 0, 0, 0, 0, 0, 0, 0, 4};
    play(start, R"(number_speed="40")");
    touch(0);
    touch(1);
    // The digit has left by then, so this press is for nothing.
    touch(0);
    // Asked for in the middle of the move, the undo takes effect once that has ended and puts the
    // 2 back in its first cell.
    game().state("undo");
    step(2000);
    EXPECT_EQ(values(), start);
    EXPECT_EQ(stateOf(1), "wait1");
}

// Object 5 marks the selected digit. Choosing a digit is not a move, so the undo that follows
// takes back the earlier move.
TEST_F(Digitz, ASelectionCostsNoUndoAndEndsWithItOrAMix) {
    const std::vector start{2, 0, 0, 0, 0, 0, 0, 0, 4};
    play(start, R"(aSel="5")");
    send(0, 2);
    for (const char* end : {"undo", "mix"}) {
        touch(8);
        EXPECT_EQ(stateOf(5), "beg");
        // In the first round the move from 0 to 2 still stands. The undo has restored the start by
        // the second round, the one that ends with the mix.
        EXPECT_EQ(values() == start, end == std::string_view("mix"));
        game().state(end);
        EXPECT_EQ(stateOf(1) + stateOf(5), "wait1idle") << end;
    }
}

TEST_F(Digitz, ItsMarkerStaysOnTheChosenDigitInAnotherWindow) {
    play({2, 0, 0, 0, 0, 0, 0, 0, 4}, R"(aSel="5")");
    game().alHor = Pin::End;
    touch(8);
    // The marker is compared relative to the game, because the pinned game itself moves when the
    // window grows.
    const GVec2f offset = object(5).position() - game().position();
    const float before = game().x;
    const auto profile = std::make_shared<GData>("dev");
    profile->setAttr("auto", "1");
    SceneRig::game().player().settings.devices = {profile};
    SceneRig::game().resize(1600, 1200);
    EXPECT_NE(game().x, before);
    EXPECT_EQ(object(5).position() - game().position(), offset);
}

// Both rows empty the board with one move: two twos make the 4 that `delete_value` removes, and 3
// and 7 make ten. A new digit has to appear, or the player could do nothing; this leaves 8 of 9
// cells free.
TEST_F(Digitz, TheLastDigitThatGoesIsFollowedByAnother) {
    play({});
    for (const auto& [parameter, value, start] : {std::tuple{"delete_value", 4, std::vector{2, 0, 2, 0, 0, 0, 0, 0, 0}},
                                                  {"game_mode", 1, std::vector{3, 0, 7, 0, 0, 0, 0, 0, 0}}}) {
        game().setParamInt(parameter, value);
        // The parameters are read at the restart, which also deals the grid anew, so the fill has
        // to come after it.
        game().state("restart");
        fill(start);
        send(0, 1);
        EXPECT_EQ(game().grid().countFree(), 8) << parameter;
        EXPECT_EQ(stateOf(1), "wait1") << parameter;
    }
}

TEST_F(Digitz, AValueLeavesAlsoWhenANewDigitMergesAfterIt) {
    play({}, R"(delete_value="64")");
    game().setParamInt("game_add_good", 1);
    game().state("restart");
    // Wherever the new 2 comes, it has another beside it.
    fill({32, 0, 32, 2, 8, 2, 16, 4, 16});
    // The two 32 merge to 64 and leave the cells 0 and 2 free. A new 2 in either lies above
    // another 2 and merges in turn, and this must not save the 64 from being removed.
    send(0, 1);
    EXPECT_THAT(values(), Each(Lt(64)));
    EXPECT_EQ(stateOf(1), "wait1");
}

// A move that clears nothing adds a digit if no pair or run could ever be formed from those on the
// board.
TEST_F(Digitz, AMissBringsADigitWhenThoseLeftNeverFitTogether) {
    play({});
    // With 2 and 4 there are no equals, so a third digit comes and 6 cells are free; two twos can
    // still meet, which leaves 7. In sums 7 and 9 exceed ten, while 7 and 3 fit. The digits 1, 2,
    // 3 and 4 make ten, but need four cells in line where the grid has three.
    const std::tuple<int, std::vector<int>, int> cases[] = {{0, {2, 0, 0, 0, 0, 0, 0, 0, 4}, 6},
                                                            {0, {2, 0, 0, 0, 0, 0, 0, 0, 2}, 7},
                                                            {1, {7, 0, 0, 0, 0, 0, 0, 0, 9}, 6},
                                                            {1, {7, 0, 0, 0, 0, 0, 0, 0, 3}, 7},
                                                            // No row has room for four.
                                                            {1, {1, 0, 2, 0, 0, 0, 3, 0, 4}, 4},
                                                            {1, {1, 0, 2, 0, 0, 0, 3, 0, 7}, 5}};
    for (const auto& [mode, start, free] : cases) {
        game().setParamInt("game_mode", mode);
        game().state("restart");
        fill(start);
        send(0, 1);
        EXPECT_EQ(game().grid().countFree(), free) << mode << ": " << PrintToString(start);
    }
}

TEST_F(Digitz, ALossIsToldAgainAfterAMixAndTakenBackByAnUndo) {
    play({});
    game().setParamInt("game_add_bad", 1);
    game().state("restart");
    const std::vector start{4, 8, 16, 32, 64, 128, 256, 512, 0};
    fill(start);
    // Eight different digits leave one free cell. The move merges nothing, the added digit fills
    // the gap, and the full board is lost.
    send(7, 8);
    ASSERT_EQ(stateOf(1), "loss");
    EXPECT_EQ(object(4).x, 1);
    // The mixed board is still full, so the loss is counted a second time.
    game().state("mix");
    EXPECT_EQ(object(4).x, 2);
    game().state("undo");
    EXPECT_EQ(values(), start);
    EXPECT_EQ(stateOf(1), "wait1");
    // The same losing move again, with the undo asked for while it is under way. The end is the
    // start position and no loss.
    touch(7);
    touch(8);
    game().state("undo");
    step(2000);
    EXPECT_EQ(values(), start) << "asked for during the move";
    EXPECT_EQ(stateOf(1), "wait1");
}

TEST_F(Digitz, ABlockedPathKeepsTheSelectionAndASmallGroupStays) {
    play({2, 4, 0, 8, 0, 0, 4, 0, 4}, R"(delete_num="2")");
    // The 2 in the corner is shut in by the 4 beside it and the 8 below. The sound set by `sBd` is
    // played, and the game goes on waiting for a goal for the chosen digit.
    send(0, 2);
    EXPECT_THAT(media.sounds.playedIds(), ElementsAre(7));
    EXPECT_EQ(stateOf(1), "wait2");
    // Two fours now lie side by side, but with `delete_num` at 2 a pair is not enough to merge.
    send(8, 2);
    EXPECT_THAT(values(), ElementsAre(2, 4, 4, 8, 0, 0, 4, 0, 0));
}

// The hole in the second row and the cell switched off above its end cut off the last cell of that
// row. While another cell is free the game goes on.
TEST_F(Digitz, IsLostWhenNoDigitGetsToTheLastFreeCell) {
    project.write("l.xml", "<l><level id='1' cols='3' rows='2'><field>111\n1*0\n</field></level></l>");
    play({}, R"(levelFile="l.xml" levelID="1" game_mode="1")");
    game().grid()[{2, 0}].active = false;
    fill({1, 2, 0, 0});
    send(0, 3);
    EXPECT_EQ(object(4).x, 0);
    // The three connected cells are now full. One cell is still free, but no digit can get there,
    // so the next wait for a move ends in a loss.
    fill({5, 2, 0, 1});
    game().state("wait1");
    EXPECT_EQ(object(4).x, 1);
}

TEST_F(Digitz, RunsOfTheSumAreClearedBothWays) {
    play({0, 3, 4, 7, 0, 0, 5, 0, 3}, R"(game_mode="1")");
    // The 7 moves under the 3, and the column adds up to ten. The other digits are in no such run
    // and stay.
    send(3, 4);
    EXPECT_THAT(values(), ElementsAre(0, 0, 4, 0, 0, 0, 5, 0, 3));
    EXPECT_EQ(game().score(), 20);
}

// The star is a hole, so three of the four cells can be used, and the level's rule fills one of
// them.
TEST_F(Digitz, ALevelGivesHolesThatNoDigitEnters) {
    project.write("l.xml",
                  "<l><level id='1' cols='2' rows='2'><field>\n 01\n 1*\n</field><rules><rule id='0' "
                  "field_busy='25'/></rules></level><level id='2' cols='999' rows='999'><field>1</field></level></l>");
    play({}, R"(levelFile="l.xml" levelID="1")");
    EXPECT_EQ(game().grid().countPainted(), 2);
    for (int mix = 0; mix < 20; ++mix) {
        const std::vector before = values();
        // A mix has to move the single digit each time. It is repeated because a chance result
        // could pass once.
        game().state("mix");
        ASSERT_EQ(game().grid().countFree(), 2);
        EXPECT_NE(values(), before);
    }
    // A level that is too large and one that does not exist are both logged, and the game falls
    // back to its grid of nine cells.
    for (const auto& [level, line] : {std::pair{2, "is refused"}, {3, "level[3] not found"}}) {
        game().setParamInt("levelID", level);
        game().state("restart");
        EXPECT_THAT(log.text, HasSubstr(line));
        EXPECT_EQ(game().grid().count(), 9);
    }
}

// Twelve digits find places in 64 cells without touching an equal. Another 50 leave just 2 cells
// free, so equals must meet, and the result says so.
TEST(NewDigits, KeepAwayFromTheirEqualsUntilThereIsNoRoom) {
    Random random;
    NumberGrid grid(8, 8, {.paint = 0});
    EXPECT_FALSE(addDigits(grid, 12, {}, random).merging);
    EXPECT_EQ(grid.countFree(), 52);
    EXPECT_TRUE(addDigits(grid, 50, {}, random).merging);
    grid = NumberGrid(8, 8);
    // The third percentage belongs to 8. At 80 percent it is practically certain to occur among 20
    // digits, and nothing higher may.
    EXPECT_EQ(addDigits(grid, 20, {.percentages = {10, 10, 80}}, random).highestValue, 8);
}

// The 81 digits fill the grid, so the highest one allowed is sure to turn up in practice. It is
// the sum itself for 4, but 9 for 12, since the values are single digits.
TEST(NewDigits, OfSumsAreNeverAboveTheSum) {
    Random random;
    for (const auto& [sum, highest] : {std::pair{4, 4}, {12, 9}}) {
        NumberGrid grid(9, 9);
        EXPECT_EQ(addDigits(grid, 81, {.sumMode = true, .neededSum = sum}, random).highestValue, highest);
    }
}

} // namespace

} // namespace tessarine::viewer::digitz
