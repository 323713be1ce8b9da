/*
 * Plays first-generation games through a ShooterRig, mostly from a small level to the colours,
 * messages and score that a few shots leave. Much of it concerns losses: whether scripts may
 * decide them, and what remains when the game is left and visited again before or after an answer.
 * Tests that look at a moment within a shot use launch() and a number of steps of 17 ms, the
 * others play the shot out. Messages are taken from the spy before the part under test, because
 * take() empties it.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/bubbles/ShooterRig.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;
using enum Generation;

TEST(GBSGame, BeginsItsFieldAtTheCornerOfItsImageWhereverThePivotIs) {
    for (const auto& [px, py] : {std::pair{70, 200}, {20, 100}}) {
        ShooterRig rig(First, {R"(x="400" y="300" shotlst="3")", "", levelFile("3")});
        rig.media.addImage(70, 140, 401, {.px = px, .py = py});
        rig.shooter().giveParam("res", "70");
        rig.shooter().init();
        // The pivot of the picture lies at x="400" y="300", so its corner is that point less the
        // pivot. Field, gun and clicks all count from there.
        const GVec2f corner{400.0F - px, 300.0F - py};
        EXPECT_THAT(rig.drawn(3), Contains(corner + GVec2f{13, 13}));
        // One below the gun's y of 300 is no shot. One above it shoots straight up into column 2,
        // and the click after that comes while the bubble flies and is ignored, hence a single
        // "shot".
        rig.click(corner.x + 67, corner.y + 301);
        EXPECT_TRUE(rig.isAiming());
        rig.click(corner.x + 67, corner.y + 299);
        rig.click(corner.x + 10, corner.y + 200);
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), "3.1..");
        EXPECT_EQ(rig.spy().take(), "shot");
    }
}

TEST(GBSGame, ShowsItsDotsFromTheStateToTheNextShot) {
    ShooterRig rig(First, {R"(curlns="-1" bomb1res="50" bomb1res1="51")", "", levelFile("3")});
    rig.press(13, 246);
    EXPECT_THAT(rig.drawn(rig.kDotImage), IsEmpty());
    rig.shooter().state("cur_on");
    // The aim is 45 degrees to the left of the gun at 67, so a dot at 122 can only lie on the path
    // after it has bounced off the wall.
    EXPECT_THAT(rig.drawn(rig.kDotImage), Contains(Field(&GVec2f::x, 122)));
    rig.hint(1);
    rig.launch(1);
    EXPECT_THAT(rig.drawn(51), SizeIs(1));
    rig.awaitTurn();
    EXPECT_THAT(rig.drawn(rig.kDotImage), IsEmpty());
}

TEST(GBSGame, CountsCombosAndKeepsItsTotalsHoweverOftenItIsTakenUpAgain) {
    ShooterRig rig(First, {R"(sckbub="10" sckcmb="5" sckmov="100" lst="3" save="1" opt="game")", "",
                           levelFile("* * 1 1/* * 2 2/* * 3 3", "moves='7'")});
    EXPECT_EQ(rig.spy().getParam("strturns"), "7");
    // Each start() takes the saved game up again between shots. Totals that were added twice, or a
    // combo that was forgotten, would show in the sums.
    for (const int color : {3, 2, 1}) {
        rig.shooter().start();
        rig.awaitTurn();
        rig.shoot(color);
    }
    // Nine bubbles give 90. The second and third hits in a row add 2 * 5 and 3 * 5, and the first
    // adds nothing.
    EXPECT_EQ(rig.shown(rig.kScoreId), 90 + 2 * 5 + 3 * 5);
    for (const auto& [key, total] : {std::pair{"scbub", 90}, {"sccmb", 25}, {"scmov", 0}, {"sctim", 0}})
        EXPECT_EQ(rig.options().getPlayerInt(std::string("bs1.") + key, -1), total);
}

TEST(GBSGame, WaitsBeforeTheDropOrLeavesItOut) {
    ShooterRig waiting(First, {R"(removeDropWait="1000")", "", levelFile("3 * 1 1/* 2")});
    waiting.launch(1);
    ASSERT_TRUE(waiting.runUntil([&] { return waiting.colors() == "3..../.2..."; }));
    // 55 steps are 935 ms, just short of the wait. The 2 has lost its hold by now but must still
    // hang there.
    waiting.run(55);
    EXPECT_FALSE(waiting.board().field.anyFalling());
    waiting.awaitTurn();
    EXPECT_EQ(waiting.colors(), "3....");
    EXPECT_EQ(ShooterRig(First, {R"(remdrop="0")", "", levelFile("3 * 1 1/* 2")}).shoot(1), "3..../.2...");
}

TEST(GBSGame, LetsScriptsDecideALoss) {
    for (const std::string answer : {"del_bottom", "game_lose"}) {
        ShooterRig rig(First, {R"(delegateLose="1" delBottomNum="6" lst="3")", "",
                               levelFile("* * 1/* * 2/* * 3/* * 4/* * 5/* * 6/* * 1")});
        rig.launch(2);
        rig.run(200);
        EXPECT_EQ(rig.outcome(), "lost");
        EXPECT_THAT(rig.spy().take(), Not(HasSubstr("4:0")));
        // The question may take its place.
        rig.shooter().visible = false;
        rig.shooter().state(answer);
        rig.awaitTurn();
        // With the shot there are eight rows, and deleting six leaves the upper two. The game then
        // goes on with "2:0", while the loss is told with "4:0" only once a script has confirmed
        // it.
        EXPECT_EQ(rig.colors(), answer == "del_bottom" ? "..1../..2.." : "");
        EXPECT_EQ(rig.spy().take(), answer == "del_bottom" ? "2:0" : "4:0");
    }
}

TEST(GBSGame, BeginsAnewWhenNobodyHasAnsweredALossByTheNextVisit) {
    for (const bool isAnswered : {false, true}) {
        ShooterRig rig(First, {R"(memo="1" delegateLose="1" delBottomNum="6")", "",
                               levelFile("* * 1/* * 2/* * 3/* * 4/* * 5/* * 6/* * 1")});
        rig.launch(2);
        rig.run(200);
        rig.shooter().state("pause");
        rig.shooter().sayToAll(Broadcast::Leave);
        rig.shooter().parent()->start();
        // The answer comes after the return and before the first step, which is still in time.
        // Without it the level begins anew.
        if (isAnswered)
            rig.shooter().state("del_bottom");
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), isAnswered ? "..1../..2.." : "..1../..2../..3../..4../..5../..6../..1..");
    }
}

TEST(GBSGame, LeavingTakesNoLossBackUnlessItHasBeenAnswered) {
    const std::string level = "..1../..2../..3../..4../..5../..6../..1..";
    for (const auto& [memo, answer, colors] :
         {std::tuple{0, "", level}, {1, "", level}, {0, "del_bottom", ".51../..2../..3../..4../..5../..6../..1.."}}) {
        ShooterRig rig(First, {formatText(R"(save="1" opt="game" memo="%d" delegateLose="1")", memo), "",
                               levelFile("* * 1/* * 2/* * 3/* * 4/* * 5/* * 6/* * 1")});
        // This 5 next to the top 1 marks the saved game. It is back only if the loss was answered
        // before leaving, and then without the losing 2, so the field is that of the turn before.
        rig.shoot(5, {13, 100});
        rig.launch(2);
        rig.run(200);
        ASSERT_EQ(rig.outcome(), "lost");
        rig.shooter().state(answer);
        ASSERT_TRUE(test::revisit(rig));
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), colors) << memo << answer;
    }
}

// Without delegateLose the loss is final, and a request made during a pause must not reopen it,
// nor tell of it a second time.
TEST(GBSGame, StaysLostWhateverAScriptAsksForInAPause) {
    for (const std::string request : {"game_continue", "del_bottom", "game_lose"}) {
        ShooterRig rig(First, {R"(lst="3")", "", levelFile("* * 1/* * 2/* * 3/* * 4/* * 5/* * 6/* * 1")});
        rig.shoot(2);
        ASSERT_EQ(rig.outcome(), "lost");
        rig.spy().take();
        rig.shooter().state("pause");
        rig.shooter().state(request);
        rig.run(200);
        EXPECT_EQ(rig.spy().take(), "") << request;
        EXPECT_FALSE(rig.isAiming()) << request;
    }
}

TEST(GBSGame, RaisesNumbersAndLetsTheirDigitsFly) {
    ShooterRig rig(
        First, {R"(nummatch="1" multColor="1" lnreptm="340" lnrepmaxsc="1.5" lnrepimm="1" effdigsc="6" effdigsc2="8")",
                "", levelFile("1 * 2 2", "colors='3'"),
                R"(<obj id="6" type="machine" x="-99"><st id="idle"/>
                               <st id="fly"><set obj="6" st="fly_final"/></st>
                               <st id="fly_final"><move tm="100"/><set obj="-1" st="effdigsc2"/></st>
                               <obj id="7" type="counter" max="99" fn="0"/></obj>
                           <obj id="8" type="machine" x="-99"><st id="idle"/><st id="fly"/>
                               <obj id="9" type="counter" max="99" fn="0"/></obj>)"});
    const auto digits = [&] {
        std::vector<std::pair<int, GVec2f>> flying;
        for (const GCounter* counter : rig.object(rig.kStageId).findByType<GCounter>()) {
            // The templates stand at x = -99, so this leaves only the copies in flight.
            if (counter->localToScreen().x > 0)
                flying.emplace_back(counter->value, counter->localToScreen());
        }
        return flying;
    };
    rig.launch(2);
    ASSERT_TRUE(rig.runUntil([&] { return rig.colors() == "1.33./..3.."; }));
    EXPECT_THAT(digits(), IsSupersetOf({Pair(2, GVec2f{61, 13}), Pair(2, GVec2f{85, 13})}));
    // Growing and shrinking take 340 ms, 20 steps, so the zoom is at its peak of 1.5 about now.
    // The cells already hold 3, but the old picture of 2 is still drawn for all three.
    rig.run(9);
    EXPECT_FLOAT_EQ(rig.board().field.at({0, 2}).zoom, 1.5);
    EXPECT_THAT(rig.drawn(2), Contains(Field(&GVec2f::y, Lt(50))).Times(3));
    rig.awaitTurn();
    const GVec2f landing{73, 34};
    // The digits meet where the shot landed, in row 1 and column 2. The three 2s are followed by
    // their sum, 6.
    EXPECT_THAT(digits(), ElementsAre(Pair(2, landing), Pair(2, landing), Pair(2, landing), Pair(6, landing)));
    EXPECT_EQ(rig.shown(rig.kScoreId), 6);
    // 3 is the highest number of this level, so the four 3s pop instead of rising, each worth its
    // number.
    EXPECT_EQ(rig.shoot(3), "1....");
    EXPECT_EQ(rig.shown(rig.kScoreId), 6 + 4 * 3);
    rig.shooter().sayToAll(Broadcast::Leave);
    EXPECT_THAT(digits(), IsEmpty());
}

TEST(GBSGame, IsWonWhenTheDeletedRowsWereTheLast) {
    ShooterRig rig(First, {"", "", levelFile("1 2/3 4")});
    rig.shooter().state("del_bottom");
    rig.awaitTurn();
    EXPECT_EQ(rig.outcome(), "won");
}

TEST(GBSGame, FillsALevelOnlyWithColoursThatCanBeShot) {
    ShooterRig rig(First, {"", "", levelFile("0 0 0 0 0/0 0 0 0 0/0 0 0 0 0", "colors='35'")});
    // The pattern has no dot, so it also demands that no cell stays empty.
    EXPECT_THAT(rig.colors(), MatchesRegex("[1-6/]+"));
}

TEST(GBSGame, WarnsOfPicturesThatItIgnoresAndOfUnknownStates) {
    ShooterRig rig(First, {"", R"(<bres col="3" res="50"/><bres col="0"/><fres f="-"/>)", levelFile("3")});
    rig.log.on = true;
    // The rig has read the elements once with the log off; a second init() brings the warnings
    // into it.
    rig.shooter().init();
    EXPECT_THAT(rig.drawn(50), Contains(GVec2f{13, 13}));
    EXPECT_EQ(rig.shooter().state("rainbow"), -1);
    for (const char* line : {"for color 3 is already found", "bubble resource for color -1 or 0 will be ignored",
                             "resource group for func -1 or 0", "GBubbleShooter::state: no state: rainbow"})
        EXPECT_THAT(rig.log.text, HasSubstr(line));
}

} // namespace

} // namespace tessarine::viewer::bubbles
