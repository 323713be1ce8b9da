/*
 * Checks a number-merging board on two levels. Tests on Numbers drive the bare model with grids
 * given by hand and look at the resulting values and score. Tests on Game2048 drive the whole
 * object in a scene by swipes and states, then read the drawn numbers, the counters and the fired
 * states. New tiles are random there, so those tests compare sums, counts or the texts before and
 * after rather than exact boards.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/twentyfourtyeight/GTFEItem.h"
#include "viewer/games/twentyfourtyeight/GTFEModel.h"

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// A model that nobody looks at.
struct Numbers : tfe::BoardView, tfe::BoardListener {
    Numbers(int cols, const std::vector<int>& values) : model(gridOf(cols, values), {}, random, *this, *this) {}
    // Values are given row by row. Their number must be a multiple of cols, because the row count
    // is rounded down while the copy writes them all.
    static CellGrid<int> gridOf(int cols, const std::vector<int>& values) {
        CellGrid<int> grid(cols, static_cast<int>(values.size()) / cols);
        std::ranges::copy(values, grid.begin());
        return grid;
    }
    std::vector<int> values() const { return {model.grid().begin(), model.grid().end()}; }

    void createItem(int, GridPos) override {}
    void deleteItem(GridPos) override {}
    void moveItem(GridPos, GridPos) override {}
    void mergeItem(GridPos, GridPos, int) override {}
    void onScore(int now) override { score = now; }
    void onTurnDone() override {}
    void onNewMax(int, GridPos) override {}
    void onValueReached() override {}
    void onScoreReached() override {}
    void onLost() override {}

    // Declared before the model, as members are constructed in order of declaration and the
    // model's constructor is handed this generator.
    Random random;
    int score = 0;
    tfe::GTFEModel model;
};

TEST(TileRules, ATileMergesOnceAMoveAndThoseAtTheLeadingEdgeFirst) {
    const struct {
        int cols;
        GridPos step;
        std::vector<int> before, after;
        int score;
    } cases[] = {{3, kStepLeft, {2, 2, 4}, {4, 4, 0}, 4},
                 {3, kStepRight, {2, 2, 2}, {0, 2, 4}, 4},
                 {1, kStepUp, {2, 2, 2, 2}, {4, 4, 0, 0}, 8},
                 {1, kStepDown, {4, 0, 2, 2}, {0, 0, 4, 4}, 4},
                 {3, kStepDown, {2, 0, 8, 2, 4, 0}, {0, 0, 0, 4, 4, 8}, 4}};
    for (const auto& each : cases) {
        Numbers game(each.cols, each.before);
        EXPECT_TRUE(game.model.move(each.step).anyMoved);
        EXPECT_EQ(game.values(), each.after);
        EXPECT_EQ(game.score, each.score);
    }
}

TEST(TileRules, WhatMovesNothingLeavesTheUndoAsItWas) {
    Numbers game(2, {2, 2});
    game.model.move(kStepLeft);
    // The board is {4, 0} by now, so this move changes nothing. Were it recorded, the undo would
    // lead back to {4, 0} instead of {2, 2}.
    game.model.move(kStepLeft);
    game.model.undo();
    EXPECT_THAT(game.values(), ElementsAre(2, 2));
    EXPECT_EQ(game.score, 0);
}

TEST(TileRules, AMixKeepsTheTilesAndFreesABoardThatHasTwoAlike) {
    for (std::uint32_t seed = 0; seed < 30; ++seed) {
        // The two 2s sit in opposite corners and are the only equal pair, so the board is full and
        // stuck. A mix has to bring just these two side by side, whatever the seed.
        const std::vector<int> values{2, 4, 8, 16, 32, 64, 128, 256, 2};
        Numbers game(3, values);
        ASSERT_TRUE(game.model.isStuck());
        game.random.seed(seed);
        game.model.mix();
        EXPECT_THAT(game.values(), UnorderedElementsAreArray(values));
        EXPECT_FALSE(game.model.isStuck()) << seed;
    }
}

/// The first cell lies at (100, 100).
struct Game2048 : Test, MiniGameRig {
    void begin(const std::string& attributes, const std::string& groups = {}) {
        show(R"(<obj id="1" type="twentyfourtyeight" x="100" y="100" cell_res="1" score_counter="60" )" + attributes +
             R"(><turn_done_state obj="50" st="count"/>)" + groups + "</obj>");
        tell("create_items");
        step(300);
    }
    // A merge keeps this sum, as 2 + 2 becomes 4; only a new tile raises it.
    int shownSum() {
        int sum = 0;
        for (const auto& number : media.fonts.drawn())
            sum += toInt(number.text);
        return sum;
    }
    void swipeAround(int turn, GVec2f from = {400, 300}) {
        // The first two go clearly left and up. {100, 99} is wider than high by a single pixel and
        // {100, 100} is an exact diagonal, which tries the choice of direction at its limit.
        constexpr GVec2f kWays[] = {{-150, -40}, {0, -100}, {100, 99}, {100, 100}};
        dragBetween(from, from + kWays[turn % 4]);
        step(500);
    }
};

TEST_F(Game2048, IsPlayedBySwipesAnywhereUnlessTheSceneIsDraggedBesideTheBoard) {
    begin(R"(cols="3" rows="3")");
    object(1).setPosition({400, 300});
    step(500);
    GObject& scene = object(kStageId);
    const auto resizeScene = [&](int width, int height) {
        for (const auto& [key, value] : {std::pair{"w", width}, {"h", height}, {"drag", 1}})
            scene.setParamInt(key, value);
        scene.state("init");
    };
    resizeScene(800, 600);
    // These swipes start 200 to the left of the board and still play, since a scene of this size
    // cannot be dragged.
    for (int turn = 0; turn < 4; ++turn)
        swipeAround(turn, {200, 300});
    const int former = fired(50);
    EXPECT_GT(former, 0) << "the scene has nowhere to go";
    resizeScene(3000, 3000);
    const GVec2f place = scene.position();
    // Now the swipes start on the board: they make turns and leave the large scene where it is.
    for (int turn = 0; turn < 4; ++turn)
        swipeAround(turn);
    const int turns = fired(50);
    EXPECT_GT(turns, former);
    EXPECT_EQ(scene.position(), place);
    // The same kind of drag from beside the board moves the scene by its full -200 and makes no
    // turn.
    dragBetween({700, 300}, {500, 300});
    EXPECT_EQ(fired(50), turns);
    EXPECT_EQ(scene.position(), (place + GVec2f{-200, 0}));
}

TEST_F(Game2048, IsPlayedBySwipesUntilItIsLost) {
    begin(R"(cols="3" rows="2" value_to_reach="8" score_to_reach="8")", R"(<game_lost_state obj="51" st="count"/>
        <game_value_reached_state obj="52" st="count"/><game_score_reached_state obj="53" st="count"/>
        <game_reached_new_max_value_param obj="54" par="x" val="1"/>)");
    EXPECT_THAT(media.fonts.drawn(), SizeIs(2));
    // Cells are 40 apart and drawn row by row, so index 5 of a 3 x 2 board is the third column of
    // the second row: 100 + 2 * 40 and 100 + 40.
    EXPECT_EQ(quadsOf(1)[5].bounds.centre(), (GVec2f{180, 140}));
    for (int turn = 0; turn < 200 && fired(51) == 0; ++turn) {
        const int sum = shownSum();
        const int turns = fired(50);
        swipeAround(turn);
        // A swipe that counts as a turn adds one tile, a 2 or a 4. One that moves nothing must
        // leave the sum alone.
        EXPECT_THAT(shownSum() - sum, fired(50) > turns ? Matcher<int>(AnyOf(2, 4)) : Eq(0));
    }
    const std::string lost = drawnTexts();
    // After the loss neither a swipe nor a skip may report it again; the board stays full with 3 *
    // 2 tiles.
    swipeAround(0);
    tell("skip");
    EXPECT_THAT((std::array{fired(51), fired(52), fired(53), fired(54)}), Each(1));
    EXPECT_THAT(media.fonts.drawn(), SizeIs(6));
    EXPECT_GE(object(1).getParamInt("maxValue"), 8);
    EXPECT_THAT(object(1).getParamInt("maxValueCellX"), AnyOf(100, 140, 180));
    tell("undo");
    step(300);
    EXPECT_NE(drawnTexts(), lost);
    object(1).parent()->start();
    EXPECT_EQ(std::pair(counter(60), object(1).getParamInt("maxValue")), std::pair(0, 0)) << "those of the last game";
}

TEST_F(Game2048, UndoRestoresTheBoardAndTheShownScoreButNeverWipes) {
    begin(R"(cols="4" rows="4")");
    std::string before = drawnTexts();
    // No turn has been made, so there is nothing to go back to and the first tiles must stay.
    tell("undo");
    step(300);
    EXPECT_EQ(drawnTexts(), before);
    // Ends with the first swipe that scores, so before holds the last board whose score was still
    // 0.
    for (int turn = 0; counter(60) == 0; ++turn) {
        before = drawnTexts();
        swipeAround(turn);
    }
    // The first pass sends two undos in a row, which go back only the one turn. In the second pass
    // the undo takes back the tile that the skip added.
    for (const char* action : {"undo", "skip"}) {
        tell(action);
        tell("undo");
        step(300);
        EXPECT_EQ(drawnTexts(), before);
        EXPECT_EQ(counter(60), 0);
    }
}

TEST_F(Game2048, AKeptOneGoesOnToTheNextGoalThatItsOwnScreenHasSet) {
    begin(R"(cols="4" rows="4" memo="1" value_to_reach="8")", R"(<game_value_reached_state obj="52" st="count"/>)");
    // The count of object 52 runs on across the revisit, so wins is the total so far and not the
    // number within one call.
    const auto play = [&](int wins) {
        for (int turn = 0; turn < 200 && fired(52) < wins; ++turn)
            swipeAround(turn);
        return fired(52);
    };
    EXPECT_EQ(play(1), 1);
    step(500);
    const std::string left = drawnTexts();
    // The kept board must come back with its tiles, but with the goal of 16 that is set here
    // rather than the reached 8.
    object(1).giveParam("value_to_reach", "16");
    ASSERT_TRUE(revisit(*this));
    step(300);
    EXPECT_EQ(drawnTexts(), left);
    EXPECT_EQ(play(2), 2);
}

TEST_F(Game2048, AKeptOneBeginsForEachPlayerAlsoWhenTheMapSetsItUp) {
    begin(R"(cols="3" rows="3" memo="1" state="create_items")");
    for (const char* player : {"Ann", "Bob"}) {
        ASSERT_TRUE(visit(*this, kOtherScreenId));
        // A new player has no kept board. Nothing sends create_items after the visit, so the tiles
        // can only come from the state attribute.
        options().addPlayer(player);
        object(1).giveParam("cols", "4");
        ASSERT_TRUE(visit(*this, kScreenId));
        step(300);
        EXPECT_GT(shownSum(), 0) << player;
    }
}

TEST_F(Game2048, ASkipAddsATileAndAMixMovesThoseThatAreThere) {
    begin(R"(cols="5" rows="3")");
    tell("skip");
    step(300);
    EXPECT_THAT(media.fonts.drawn(), SizeIs(3));
    const std::string before = drawnTexts();
    const int sum = shownSum();
    tell("mix");
    step(300);
    EXPECT_NE(drawnTexts(), before);
    // The mix leaves the sum unchanged, and the skip and the mix together count as one turn.
    EXPECT_EQ(std::pair(shownSum(), fired(50)), std::pair(sum, 1));
}

TEST_F(Game2048, ALossIsToldAgainAfterAMixThatDoesNotMendItAndAGoalOfNothingNever) {
    begin(R"(cols="2" rows="1" value_to_reach="0" score_to_reach="0")", R"(<game_lost_state obj="51" st="count"/>
        <game_value_reached_state obj="52" st="count"/><game_score_reached_state obj="53" st="count"/>)");
    for (int turn = 0; turn < 200 && fired(51) == 0; ++turn)
        swipeAround(turn);
    // Two unlike tiles on two cells stay neighbours however they are mixed, so the board remains
    // lost. The mix reports that once more, the skips do not: 2 in all.
    for (const char* action : {"skip", "mix", "skip"})
        tell(action);
    EXPECT_THAT((std::array{fired(51), fired(52), fired(53)}), ElementsAre(2, 0, 0));
}

TEST_F(Game2048, NothingStartsWhileTilesSlideAndEachSoundPlaysOnceATurn) {
    begin(R"(cols="9" rows="9" swipe_sound="7" appear_sound="8")");
    tell("swipe_left");
    // All of these arrive while the tiles slide and must be dropped, not queued, or more than one
    // turn would follow.
    for (const char* state : {"skip", "mix", "idle", "undo", "swipe_right"})
        tell(state);
    step(190);
    EXPECT_EQ(fired(50), 0);
    step(500);
    EXPECT_EQ(fired(50), 1);
    // Creation puts down two tiles with a single sound 8; then come one 7 for the swipe and one 8
    // for the new tile.
    EXPECT_THAT(media.sounds.playedIds(), ElementsAre(8, 7, 8));
}

TEST_F(Game2048, ANewSpeedHoldsFromTheNextMoveOn) {
    begin(R"(cols="5" rows="5")");
    object(1).setParam("item_moving_time", "2000");
    object(1).init();
    tell("swipe_left");
    // Counts only if the swipe to the left moved nothing; otherwise it falls into the slide and is
    // ignored. Either way one turn is done after 2000 ms.
    tell("swipe_up");
    step(1000);
    EXPECT_EQ(fired(50), 0);
    step(1500);
    EXPECT_EQ(fired(50), 1);
}

TEST_F(Game2048, TurnsEndWhateverTheTimesAndScales) {
    for (const char* bad : {R"(item_moving_time="0" item_scaling_time="0")", R"(item_scaling_end="0.8")",
                            R"(item_moving_time="-5" item_scaling_end="0.1")"}) {
        // Each set of attributes gets a rig of its own, so no board or running slide carries over
        // from the set before.
        MiniGameRig rig;
        rig.show(R"(<obj id="1" type="twentyfourtyeight" cell_res="1" )" + std::string(bad) + "/>");
        for (const char* state : {"create_items", "create_items", "swipe_left", "swipe_up", "swipe_right"}) {
            rig.tell(state);
            rig.step(500);
        }
        // Since nothing starts during a slide, a turn that never ended would block the board for
        // good.
        EXPECT_EQ(rig.stateOf(1), "idle") << bad;
    }
}

TEST(TilePulse, NeverPassesItsPeakHoweverLongAFrame) {
    tfe::Pulse pulse;
    pulse.start(0.7F, 1.1F, 60);
    // 200 is far beyond the duration of 60, yet the first call stops at the peak of 1.1 so that it
    // gets shown. Only the next call finishes at scale 1 and returns true.
    EXPECT_FALSE(pulse.advance(200));
    EXPECT_EQ(pulse.scale(), 1.1F);
    EXPECT_TRUE(pulse.advance(200));
    EXPECT_EQ(pulse.scale(), 1);
}

TEST_F(Game2048, EachBoardKeepsItsOwnColours) {
    const auto board = [](int id, const char* colour) {
        return formatText(R"(<obj id="%d" type="twentyfourtyeight" x="50" y="50" cols="1" rows="1" cell_res="1">
            <color_list item_value="0" item_color="%s"/></obj>)",
                          id, colour);
    };
    // Both boards draw with resource 1, so quadsOf(1) lists the one cell of each, in the order of
    // the objects. Colours shared between boards would make the two equal.
    show(board(1, "ff0000") + board(2, "0000ff"));
    EXPECT_EQ(quadsOf(1)[0].colors.topLeft, IGColor::fromRgb(0xFF0000));
    EXPECT_EQ(quadsOf(1)[1].colors.topLeft, IGColor::fromRgb(0x0000FF));
    tell("nonsense");
    EXPECT_TRUE(logged("GTwentyFourtyEight::state: no state: nonsense"));
}

TEST_F(Game2048, SurvivesAnyStateAtAnyTime) {
    // A loss sends mix back to the same object, so the board is asked to change while it is still
    // reporting.
    begin(R"(cols="5" rows="3" swipe_length="20" scale_number_on_match="1")", R"(<game_lost_state obj="1" st="mix"/>)");
    misuse({0, 0, 400, 400});
}

} // namespace
} // namespace tessarine::viewer
