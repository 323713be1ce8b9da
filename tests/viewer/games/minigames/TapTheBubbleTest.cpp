/*
 * Plays a game of tapping bubbles through a rig: a test lays out a scene in markup, sends states
 * such as restart, pause or clear to the game, clicks and lets time pass. It then compares the
 * bubbles, counters, drawn quads and fired states with numbers worked out by hand. Objects 50 to
 * 52 receive the states that the game fires, so their counts show whether something happened once,
 * twice or not at all.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/tapthebubble/GTapTheBubble.h"
#include "viewer/widgets/basic/displays/GProgress.h"

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using tapbubble::Bubble;

/// A field of 600 x 400 at (100, 100).
struct TapTheBubble : Test, MiniGameRig {
    // The attributes end up in the opening tag of object 1 and the groups behind its fixed
    // children. No round runs until a restart arrives, which begin sends.
    void lay(const std::string& attributes, const std::string& groups = {}) {
        show(R"(<obj id="2" type="progress"/>
            <obj id="3" type="machine" vis="0"><st id="idle"/><st id="anim"><set obj="-2" par="y" op="-" val="5"/></st></obj>
            <obj id="4" type="counter" res="5"/>
            <obj id="1" type="tapthebubble" x="100" y="100" w="600" h="400" counter_time="60" counter_score="61"
                 fever_progr="2" )" +
             attributes + R"(><bubble_type res="1"/><bubble_size score="10"/><nst obj="50" st="count"/>)" + groups +
             "</obj>");
    }
    void begin(const std::string& attributes, const std::string& groups = {}) {
        lay(attributes, groups);
        tell("restart");
    }
    const std::vector<Bubble>& bubbles() { return object<GTapTheBubble>(1).bubbles(); }
    // The last bubble of the list is the topmost. Its position is relative to the field, so the
    // field's corner is added to get the place of the click.
    void tapTopmost() { clickAt(bubbles().back().position + GVec2f{100, 100}); }
    void miss() { click(1, 1); }
};

TEST_F(TapTheBubble, BubblesStartWellInsideAndAlwaysComeBack) {
    begin(R"(amount_start="50" object_speed="900" object_speed_multipl="2")");
    for (const Bubble& bubble : bubbles()) {
        EXPECT_TRUE((GRectf{110, 80, 380, 240}.contains(bubble.position)));
        // Speeds range from 900 to 900 * 2. The limits are one wider since Gt and Lt exclude the
        // ends.
        EXPECT_THAT(bubble.velocity.length(), AllOf(Gt(899), Lt(1801)));
    }
    step(2000);
    ASSERT_EQ(bubbles().size(), 50);
    // A bubble may overhang the field by 21 on each side; the scissor checked below cuts off what
    // sticks out.
    for (const Bubble& bubble : bubbles())
        EXPECT_TRUE((GRectf{-21, -21, 642, 442}.contains(bubble.position)));
    EXPECT_EQ(quadsOf(1).front().scissor, (GRect{100, 100, 600, 400}));
}

TEST_F(TapTheBubble, AChainMultipliesAndAMissCostsScoreAndTime) {
    begin(R"(score_start_inc="2" score_inc="5" penalty_score="30" penalty_time="4000" target_score="25")",
          R"(<target_nst obj="51" st="count"/>)");
    // The multipliers are 1, then 2 (score_start_inc), then 2 + 5 = 7 (score_inc): 10, 10 + 20, 30
    // + 70.
    for (const int score : {10, 30, 100}) {
        tapTopmost();
        EXPECT_EQ(counter(61), score);
        EXPECT_EQ(object(61).getParam("val"), std::to_string(score));
    }
    miss();
    EXPECT_EQ(counter(60), 26);
    // The miss took 30 points, leaving 70, and broke the chain, so this tap is worth a plain 10
    // again.
    tapTopmost();
    EXPECT_EQ(counter(61), 80);
    EXPECT_EQ(bubbles().size(), 10);
    // The target of 25 is passed by the second tap; later taps above it must not fire it again.
    EXPECT_EQ(fired(51), 1);
}

TEST_F(TapTheBubble, EachRoundGoesByWhatAButtonHasSet) {
    begin(R"(penalty_time="1000")");
    object(1).giveParam("penalty_time", "4000");
    tell("restart");
    miss();
    EXPECT_EQ(counter(60), 26);
}

TEST_F(TapTheBubble, ThePopUpShowsPointsAndMultiplierAndTheAnimationPlaysOnce) {
    begin(R"(score_inc="11" object_speed="0")",
          R"(<machine_add_score mobj="3" cobj="4" time="2000"/><anim_remove res="6" scale="1"/>)");
    tapTopmost();
    step(2000);
    EXPECT_THAT(quadsOf(5), IsEmpty());
    const GVec2f place = bubbles().back().position + GVec2f{100, 100};
    tapTopmost();
    step();
    std::map<float, int> framesByPlace;
    // Keyed by the distance from the tapped place, the map sorts the glyphs from left to right:
    // frames 1 and 0 are the points, 10 the sign between, 1 and 2 the multiplier 12.
    for (const DrawnQuad& quad : quadsOf(5))
        framesByPlace[quad.bounds.centre().x - place.x] = quad.frame;
    EXPECT_THAT(framesByPlace, ElementsAre(Pair(-40, 1), Pair(0, 0), Pair(40, 10), Pair(80, 1), Pair(120, 2)));
    EXPECT_EQ(quadsOf(5).front().bounds.centre().y, place.y - 5);
    // Two bubbles were popped, but the animation of the first is over and gone.
    EXPECT_THAT(quadsOf(6), SizeIs(1));
}

TEST_F(TapTheBubble, TheCounterOfThePopUpsIsHiddenFromEveryPlayer) {
    begin("", R"(<machine_add_score mobj="3" cobj="4"/>)");
    object<GOptions>(39).addPlayer("Ann");
    object<GOptions>(39).addPlayer("Bob");
    ASSERT_TRUE(revisit(*this));
    EXPECT_FALSE(object(4).visible);
}

TEST_F(TapTheBubble, ABombPopsOneMoreThanItsCountAndTheGapIsFilledLater) {
    begin(R"(bonus_frequency="1" score_inc="0")",
          R"(<bubble_bonus boom_radius="9000" boom_count="3" boom_score="2" boom_wait="300" change_time="5000"/>)");
    tapTopmost();
    ASSERT_TRUE(bubbles().back().isBomb());
    tapTopmost();
    // 10 for the first tap, 10 * 2 for each of four popped bubbles, 10 for the bomb itself: 100.
    EXPECT_EQ(counter(61), 10 + 4 * 20 + 10);
    EXPECT_EQ(counter(60), 35);
    step(290);
    // Three places stay empty until boom_wait, 300 ms, has passed.
    EXPECT_EQ(bubbles().size(), 7);
    step();
    EXPECT_EQ(bubbles().size(), 10);
}

TEST_F(TapTheBubble, ANewRoundTellsOfTheEndOfTheFeverThatItCutsShort) {
    begin(R"(fever_score="10")", R"(<fever_end_nst obj="52" st="count"/>)");
    int fevers = 0;
    for (const char* change : {"restart", "clear"}) {
        tapTopmost();
        tell(change);
        tell("restart");
        // The second restart finds no fever running, so the end is counted once per pass.
        EXPECT_EQ(fired(52), ++fevers) << change;
    }
}

TEST_F(TapTheBubble, TheFeverOutlastsTheTimeAndTheEndFiresOnce) {
    begin(R"(game_time="500" fever_score="30" fever_time="1000" fever_wait="100" fever_score_decr="50")",
          R"(<fever_start_nst obj="51" st="count"/><fever_end_nst obj="52" st="count"/>)");
    tapTopmost();
    step(150);
    // After the wait of 100 ms, 50 ms at 50 points a second take 2.5 from the 10; the 7.5 left
    // shows as 7.
    EXPECT_EQ(object<GProgress>(2).value(), 7);
    tapTopmost();
    tapTopmost();
    EXPECT_EQ(bubbles().size(), 20);
    clickAt(bubbles().front().position + GVec2f{100, 100});
    EXPECT_EQ(counter(61), 10 + 20 + 30 + 2 * 40);
    // By now game_time is long over, yet the round may not end before the fever does.
    step(990);
    EXPECT_EQ(fired(50), 0);
    step(100);
    tell("resume");
    step(100);
    EXPECT_THAT((std::array{fired(50), fired(51), fired(52)}), Each(1));
    EXPECT_EQ(bubbles().size(), 10);
}

TEST_F(TapTheBubble, TheFeverBringsBubblesThatStandStillIntoSight) {
    begin(R"(object_speed="0" fever_score="10")");
    tapTopmost();
    ASSERT_EQ(bubbles().size(), 20);
    // At speed 0 no bubble can drift in from outside, so the ten added ones must already lie
    // within the field.
    for (const Bubble& bubble : bubbles())
        EXPECT_TRUE((GRectf{0, 0, 600, 400}.contains(bubble.position)));
}

TEST_F(TapTheBubble, PauseFreezesAndClearEmptiesWithoutFiring) {
    begin(R"(fever_score="0")");
    tell("pause");
    const GVec2f place = bubbles().front().position;
    step(1500);
    tapTopmost();
    EXPECT_EQ(bubbles().front().position, place);
    EXPECT_EQ(counter(61), 0);
    tell("resume");
    tapTopmost();
    // A fever would have doubled the bubbles to 20, so a fever_score of 0 means that none starts.
    EXPECT_EQ(bubbles().size(), 10);
    tell("clear");
    step();
    EXPECT_THAT(bubbles(), IsEmpty());
    EXPECT_THAT((std::array{counter(60), counter(61), fired(50)}), Each(0));
}

TEST_F(TapTheBubble, APauseBeforeTheFirstRoundEndsNone) {
    lay("");
    tell("pause");
    tell("resume");
    step(1000);
    EXPECT_EQ(fired(50), 0);
    tell("restart");
    tapTopmost();
    EXPECT_GT(counter(61), 0);
}

TEST_F(TapTheBubble, SurvivesAnyStateAtAnyTime) {
    // The end of a round and the start of a fever both send restart back to the game itself, so it
    // is re-entered while it fires.
    begin(R"(game_time="400" fever_score="20" fever_time="100" bonus_frequency="1")",
          R"(<bubble_bonus boom_radius="200"/><machine_add_score mobj="3" cobj="4"/><nst obj="1" st="restart"/>
             <fever_start_nst obj="1" st="restart"/>)");
    misuse({100, 100, 600, 400});
}

} // namespace
} // namespace tessarine::viewer
