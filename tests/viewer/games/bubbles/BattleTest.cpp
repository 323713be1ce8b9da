/*
 * Puts a bubble shooter of either generation and a battle on one screen and checks what each takes
 * from the other. The shooter names the battle, object 6, in lst; shots cost the battle moves or
 * hit points, and the battle's end also ends the shooting. Object 3 is a spy that collects the
 * battle's won and lost. The tests on saves leave the screen, come back and compare board, moves
 * and clock with what was there before. A battle on a clock has to be sent resume before its time
 * runs.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/bubbles/ShooterRig.h"
#include "viewer/games/match3/battle/GMatchBattle.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;

using ShooterInBattle = TestWithParam<Generation>;

// The given attributes follow the fixed ones in the same tag and must not repeat them, since XML
// allows each attribute once. Counter 7 shows the moves left in mode 2 and the enemy's hit points
// in mode 0.
std::string battleObject(const std::string& attributes) {
    return R"(<obj id="6" type="matchbattle" match="1" objehpc1="7" )" + attributes +
           R"(><nst obj="3" st="won"/><nst_f obj="3" st="lost"/><nst_f1 obj="3" st="lost"/></obj>
           <obj id="7" type="counter" max="9999"/>)";
}

TEST_P(ShooterInBattle, SpendsOneOfTheLevelsMovesOnEachShot) {
    ShooterRig rig(GetParam(), {R"(lst="6")", "", levelFile("3 * 1 1", "moves='3'"), battleObject(R"(mode="2")")});
    const auto& battle = *rig.object(6).as<IBattle>();
    for (const int left : {3, 2, 1}) {
        EXPECT_EQ(battle.turnsLeft(), left);
        EXPECT_EQ(rig.shown(7), left);
        // The third move is fired as a bullet, so a bomb is seen to cost a move too.
        if (left == 1)
            rig.hint(3);
        rig.shoot(1);
    }
    EXPECT_EQ(rig.spy().take(), "lost");
    const std::string left = rig.colors();
    EXPECT_EQ(rig.shoot(1), left) << "played on after the end";
}

TEST_P(ShooterInBattle, ARowThatGoesBetweenTwoShotsTakesNoMoveWithWhatFalls) {
    ShooterRig rig(GetParam(), {R"(lst="6")", "", levelFile("1 2 1 2 1/* * * 5/* * * * 2", "moves='9'"),
                                battleObject(R"(mode="2")")});
    // When the first row goes, the 2 in the third row moves up and touches columns 4 and 5 above
    // it, counted from zero, instead of 3 and 4. The 5 in column 3 no longer holds it. Nine moves
    // become eight for the shot alone.
    rig.hint(2);
    EXPECT_EQ(rig.shoot(9, {20, 100}), "9..5.");
    EXPECT_EQ(rig.object(6).as<IBattle>()->turnsLeft(), 8);
    EXPECT_EQ(rig.shown(7), 8);
}

TEST_P(ShooterInBattle, APromisedRowGoesBeforeTheShotIsJudged) {
    ShooterRig lastMove(GetParam(),
                        {R"(lst="6")", "", levelFile("1 1 * * 2", "moves='1'"), battleObject(R"(mode="2")")});
    // Popping the 1s alone would leave the 2 and no moves, a loss. With the promised row gone as
    // well, the field is empty and the last move wins.
    lastMove.hint(2);
    lastMove.shoot(1, {61, 100});
    EXPECT_EQ(lastMove.spy().take(), "won");

    ShooterRig full(GetParam(),
                    {"", "", levelFile("1 2 1 2 1/2 1 2 1 2/1 2 1 2 1/2 1 2 1 2/1 2 1 2 1/2 1 2 1 2/1 2 1 2 1")});
    // Under seven full rows the shot would land in an eighth. The promised row is taken first, so
    // six old rows stay above it and no end is told.
    full.hint(2);
    EXPECT_THAT(full.shoot(3), StartsWith("21212/12121/21212/12121/21212/12121/"));
    EXPECT_EQ(full.outcome(), "");
}

TEST_P(ShooterInBattle, ASavedGameGoesOnWithTheMovesThatWereLeftAndWhatTheOthersHaveBrought) {
    ShooterRig rig(GetParam(), {R"(lst="6" save="1" opt="game")", "", levelFile("4 * 1 1/* * 2 2/* * 3 3", "moves='9'"),
                                battleObject(R"(mode="2" score3="20" score4="30")")});
    const auto& battle = rig.object<GMatchBattle>(6);
    const auto numbers = [&] {
        return formatText("%d left, %s used, %s points", battle.turnsLeft(), battle.getParam("game_turns").c_str(),
                          battle.getParam("mode_score").c_str());
    };
    // Three 3s at the 30 of score4 make 90 points: the score numbers run one ahead of the colours.
    rig.shoot(3);
    const std::string saved = numbers();
    EXPECT_EQ(saved, "8 left, 1 used, 90 points");
    rig.launch(2);
    // Stops once the second group has brought points, while its shot is still under way. The save
    // has to date from the turn before, or the battle would keep points for bubbles that are back
    // on the board.
    ASSERT_TRUE(rig.runUntil([&] { return battle.getParam("mode_score") != "90"; }));
    ASSERT_TRUE(revisit(rig));
    rig.awaitTurn();
    EXPECT_EQ(numbers(), saved) << "the last shot was not over";
}

TEST_P(ShooterInBattle, MovesThatWereBoughtAreSavedWithWhatTheyHaveCost) {
    ShooterRig rig(GetParam(), {R"(lst="6" save="1" opt="game")", "", levelFile("3 * 1 1 2/2 2 3 3 2", "moves='9'"),
                                battleObject(R"(mode="2")")});
    // Reads the written file into fresh data, so the answer is what a new start would find and not
    // what memory holds.
    const auto saved = [&](const char* key) {
        (void)rig.options().save(nullptr, CloudSave::No, "test");
        GData file;
        EXPECT_TRUE(file.load(rig.host.userFolder() / GOptions::kFile, true));
        return file.getValueInt(rig.options().playerPath(key));
    };
    rig.shoot(9);
    rig.object(6).state("bonusturns");
    EXPECT_EQ(saved("game.limit"), 8 + 5);
    // The 0 has to survive the next write. If saving put the running game's 1 back, a script could
    // not discard the game.
    rig.options().setPlayerInt("game.was", 0);
    EXPECT_EQ(saved("game.was"), 0) << "a script has the level begin anew";
}

TEST_P(ShooterInBattle, ASavedGameGivesNoTimeBackAndIsThatOfItsPlayer) {
    ShooterRig rig(GetParam(), {R"(lst="6" save="1" opt="game")", "", levelFile("3 * 1 1 2/2 2 3 3 2"),
                                battleObject(R"(mode="1" bltime="60")")});
    const auto& battle = *rig.object(6).as<IBattle>();
    rig.options().addPlayer("Ann");
    rig.object(6).state("resume");
    const std::string left = rig.shoot(9);
    rig.run(500);
    const int time = battle.limitLeft();
    ASSERT_TRUE(visit(rig, ShooterRig::kOtherScreenId));
    rig.options().addPlayer("Bob");
    ASSERT_TRUE(visit(rig, ShooterRig::kScreenId));
    rig.awaitTurn();
    ASSERT_NE(rig.colors(), left);
    // In the same step, as a button does that changes the player and leaves the screen.
    rig.options().selectPlayer(0);
    // Bob's board is still in play while Ann is already the current player; it must not end up in
    // her save.
    rig.shooter().sayToAll(Broadcast::Leave);
    ASSERT_TRUE(revisit(rig));
    rig.awaitTurn();
    EXPECT_EQ(rig.colors(), left);
    EXPECT_LE(battle.limitLeft(), time);
    // The saved limit is in milliseconds and would make thousands of moves in mode 2. The battle
    // starts with 50 instead, as neither it nor the level names a number.
    rig.object(6).giveParam("mode", "2");
    ASSERT_TRUE(revisit(rig));
    rig.awaitTurn();
    EXPECT_EQ(battle.limitLeft(), 50) << "turns, and not as many as there were milliseconds";
}

TEST_P(ShooterInBattle, BeginsAnewAfterAFightThatHasRunOutOfTime) {
    for (const bool stays : {false, true}) {
        ShooterRig rig(GetParam(), {formatText(R"(lst="6" save="1" opt="game" memo="%d")", stays), "",
                                    levelFile("3 * 1 1 2/2 2 3 3 2"), battleObject(R"(mode="1" bltime="9")")});
        rig.object(6).state("resume");
        // The 9 stays on the board as a mark: a game taken up again would still show it.
        rig.shoot(9);
        ASSERT_TRUE(rig.runUntil([&] { return rig.object(6).as<IBattle>()->isOver(); }));
        ASSERT_TRUE(revisit(rig));
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), "3.112/22332") << stays;
        EXPECT_EQ(rig.stateOf(6), "pause") << "until it is resumed, as in the first game";
    }
}

TEST_P(ShooterInBattle, AKeptFightWaitsForTheNextPlayerAndTheNextMonster) {
    // Both objects are kept between screens, so a new fight needs a cause: either another player,
    // or endPlay(true) on the battle and on the shooter, object 1, while the other screen is up.
    for (const bool isNextMonster : {false, true}) {
        ShooterRig rig(GetParam(), {R"(lst="6" memo="1")", "", levelFile("3 * 1 1 2/2 2 3 3 2"),
                                    battleObject(R"(memo="1" mode="1" bltime="60")")});
        rig.options().addPlayer("Ann");
        ASSERT_TRUE(revisit(rig));
        rig.awaitTurn();
        rig.object(6).state("resume");
        rig.shoot(1);
        if (!isNextMonster)
            rig.options().addPlayer("Bob");
        ASSERT_TRUE(visit(rig, ShooterRig::kOtherScreenId));
        for (const int id : {6, 1}) {
            if (isNextMonster)
                rig.object(id).beginning().endPlay(true);
        }
        ASSERT_TRUE(visit(rig, ShooterRig::kScreenId));
        rig.awaitTurn();
        // The clock still reads 60 seconds after these steps, so the new fight has dropped the
        // resumed state along with the old time.
        rig.run(100);
        EXPECT_EQ(rig.object(6).as<IBattle>()->timeLeftMs(), 60'000) << isNextMonster;
    }
}

TEST_P(ShooterInBattle, ALostFightHasNoSaveUntilMoreMovesAreBought) {
    ShooterRig rig(GetParam(), {R"(lst="6" save="1" opt="game")", "", levelFile("3 * 1 1 2/2 2 3 3 2", "moves='1'"),
                                battleObject(R"(mode="2")")});
    rig.shoot(9);
    rig.run(2);
    // With no move left there is nothing to go on with. Five bought moves make 0 + 5, and the save
    // returns with them.
    EXPECT_EQ(rig.options().getPlayerInt("game.was"), 0);
    rig.object(6).state("bonusturns");
    rig.run(1);
    EXPECT_EQ(std::pair(rig.options().getPlayerInt("game.was"), rig.options().getPlayerInt("game.limit")),
              std::pair(1, 5));
}

TEST_P(ShooterInBattle, AGameThatHasEndedIsNotLostAgainWithMoreTime) {
    ShooterRig rig(GetParam(), {R"(lst="6" got="2")", "", levelFile("3 * 1 1 2/2 2 3 3 2"),
                                battleObject(R"(mode="1" bltime="1")")});
    rig.object(6).state("resume");
    ASSERT_TRUE(rig.runUntil([&] { return rig.object(6).as<IBattle>()->isOver(); }));
    rig.shooter().state("gover");
    // The loss has been told already. Time bought after the shooter's end must not let the clock
    // run out a second time.
    rig.object(6).state("bonustime");
    rig.run(1000);
    EXPECT_EQ(rig.spy().take(), "lost");
}

TEST_P(ShooterInBattle, AWonGameIsNotLostToTheClock) {
    ShooterRig rig(GetParam(), {R"(lst="6")", "", levelFile("* * 1 1"), battleObject(R"(mode="1" bltime="20")")});
    // Without its nst the battle has no state to send for a win, and the shooter tells it through
    // its own group.
    rig.object(6).params().removeChildren("nst");
    rig.shoot(1);
    ASSERT_EQ(rig.outcome(), "won");
    rig.object(6).state("resume");
    rig.run(3000);
    EXPECT_EQ(rig.spy().take(), "");
}

TEST_P(ShooterInBattle, KeepsAsManyRowsAsTheEnemysHitPointsStandFor) {
    ShooterRig rig(GetParam(),
                   {R"(lst="6")", "", levelFile("2 3 2 3 2/3 2 3 2 3/4 4 3 4 4/2 3 2 3 2/* * 1 1"),
                    battleObject(R"(mode="0" begehp="400" eshields="0" strike="0" rows_coef="100" magic="1" score2="30"
                                    eregen="8000" eregenhp="100")")});
    rig.object(6).state("resume");
    // The 1s cost the enemy 3 * 30 of its 400. At 100 a row, the 310 left stand for three rows, so
    // the first of four goes. The 100 regenerated later bring a fourth row back on top, in random
    // colours.
    EXPECT_EQ(rig.shoot(1), "32323/44344/23232");
    EXPECT_EQ(rig.shown(7), 310);
    ASSERT_TRUE(rig.runUntil([&] { return !rig.isAiming(); }));
    rig.awaitTurn();
    EXPECT_THAT(rig.colors(), MatchesRegex("[1-4]{5}/32323/44344/23232"));
}

TEST_P(ShooterInBattle, LeavesItToTheBattleToTellTheEndOfBoth) {
    ShooterRig rig(GetParam(), {R"(lst="6")", "", levelFile("2 3 2 3 2/* * 1 1"),
                                battleObject(R"(begehp="20" eshields="0" strike="0" magic="1" score2="30")")});
    rig.object(6).state("resume");
    // Three bubbles at 30 exceed the 20 hit points, so the battle is won with a full row still
    // hanging.
    rig.shoot(1);
    ASSERT_TRUE(rig.runUntil([&] { return rig.shooter().status != 0; }));
    EXPECT_EQ(rig.spy().take(), "won");
    EXPECT_EQ(rig.outcome(), "");
}

TEST_P(ShooterInBattle, HoldsItsClockForAShotAndWinsIt) {
    ShooterRig rig(GetParam(), {R"(lst="6" sckmov="100" scktim="1000")", "", levelFile("* * 1 1/* * 2 2", "moves='5'"),
                                battleObject(R"(mode="2" bltime="7")")});
    rig.object(6).state("resume");
    rig.launch(2);
    EXPECT_TRUE(rig.runUntil([&] { return rig.stateOf(6) == "pause"; }));
    rig.awaitTurn();
    EXPECT_EQ(rig.stateOf(6), "resume");
    rig.shoot(1);
    EXPECT_EQ(rig.spy().take(), "won");
    // In the first generation two groups of three make 6, three moves left bring 100 each and
    // seven seconds 1000 each. The second counts 6 a group and nothing for what is left.
    EXPECT_EQ(rig.shown(rig.kScoreId), GetParam() == Generation::First ? 6 + 300 + 7000 : 12);
}

TEST(GBS2InBattle, ASavedGameKeepsWhatWasBoughtForItAndTakesWhatIsBoughtSince) {
    ShooterRig rig(Generation::Second,
                   {R"(lst="6" save="1" opt="game" n3bub="1")", "",
                    levelFile("3 * 1 1 2/2 2 3 3 2", "moves='9' extraMoves='5'"), battleObject(R"(mode="2")")});
    rig.shoot(9);
    // The extra moves come on top of the eight that were saved, not of the level's nine.
    rig.shooter().setParam("boostExtraMoves", "1");
    ASSERT_TRUE(revisit(rig));
    rig.awaitTurn();
    EXPECT_EQ(rig.object(6).as<IBattle>()->turnsLeft(), 8 + 5);
    EXPECT_TRUE(rig.gun().hasThird);
}

// Without this line the TEST_P cases above would not run. tagOf supplies their names.
INSTANTIATE_TEST_SUITE_P(Both, ShooterInBattle, Values(Generation::First, Generation::Second), tagOf);

} // namespace

} // namespace tessarine::viewer::bubbles
