/*
 * Plays the same scripted games on both shooter generations and expects them to behave alike, with
 * isFirst() choosing the numbers where they differ. A rig is built from shooter attributes, child
 * tags, a level and further objects; a test then shoots bubbles of chosen colours and compares the
 * board as text, with slashes between rows and dots for empty cells. Object 3 is a spy that hears
 * the shooter's messages as code and value when lst names it, while the outcome spy hears the
 * shooter's own groups. Saves are tested by starting again over the same options.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/bubbles/ShooterRig.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;

/// What both generations do alike.
class Shooter : public TestWithParam<Generation> {
protected:
    // GetParam() has a value only while a case runs, so call this from test bodies and not from
    // static initialisers.
    static bool isFirst() { return GetParam() == Generation::First; }
};

TEST_P(Shooter, PopsAGroupDropsWhatHungFromItAndTellsItsListener) {
    ShooterRig rig(GetParam(), {R"(lst="3" sckbub="10" sndsh="7" sndex="8" lsv="6" lsa="2")", "",
                                levelFile("3 * 1 1 4/* 2 * 2"), R"(<obj id="6" type="counter" max="999"/>)"});
    EXPECT_EQ(rig.spy().take(), "2:0");
    // The 2 in column 1 of the second row touches columns 1 and 2 above, counted from zero, and
    // falls when the three 1s are gone. The 2 in column 3 also touches column 4, where the 4
    // stays, and keeps hanging.
    EXPECT_EQ(rig.shoot(1), "3...4/...2.");
    // Popped bubbles are told as 10000 plus their number, fallen ones as 20000 plus theirs: three
    // and one here. The generations send the first two messages in opposite order.
    EXPECT_EQ(rig.spy().take(), isFirst() ? "18:0 1:0 1:10003 1:20001 2:0" : "1:0 18:0 1:10003 1:20001 2:0");
    // Four bubbles at 10 each, or 6 for the group of three and 1 for the fallen bubble.
    EXPECT_EQ(rig.shown(rig.kScoreId), isFirst() ? 40 : 6 + 1);
    EXPECT_EQ(rig.shown(6), rig.shown(rig.kScoreId));
    EXPECT_EQ(rig.outcome(), "show");
    // One sound for the shot and one for each popped bubble; the fallen one is silent.
    EXPECT_THAT(rig.media.sounds.playedIds(), ElementsAre(7, 8, 8, 8));
    EXPECT_EQ(rig.shooter().getParam("rows_num"), "2");
}

TEST_P(Shooter, IsWonByClearingTheFieldEvenWhenColoursVanishWithIt) {
    ShooterRig rig(GetParam(),
                   {R"(addrow="1" lst="3")", R"(<gopar obj="3" par="x" val="5"/>)", levelFile("* * 1 1/* 2 * 3")});
    // The 2 and the 3 fall with the 1s, so three colours vanish at once. With addrow set that
    // would bring new rows, but the empty field has to win first.
    EXPECT_EQ(rig.shoot(1), "");
    EXPECT_EQ(rig.outcome(), "won");
    EXPECT_THAT(rig.spy().take(), EndsWith("3:0"));
    EXPECT_EQ(rig.spy().x, 5);
    EXPECT_EQ(rig.shown(rig.kStepsId), 1);
    EXPECT_TRUE(rig.runUntil([&] { return rig.board().particles.bursts().count() > 0; }));
}

TEST_P(Shooter, LeavesTheWinnerHisPointsWhenTheBattlesEndChoosesTheNextPlayer) {
    // The battle's end puts machine 70 into over, which makes player 0, Bob, the current one. The
    // points that Ann is still owed must not go to him.
    ShooterRig rig(GetParam(), {R"(lst="12" sckbub="10" sckmov="50")", R"(<tsv o="65"/>)", levelFile("* * 1 1"),
                                R"(<obj id="65" type="counter" max="99999" level="points" prof="1"/>
            <obj id="12" type="matchbattle" match="1" mode="2" strturns="10"><nst obj="70" st="over"/></obj>
            <obj id="70" type="machine"><st id="idle"/><st id="over"><set obj="99" par="cur_player" val="0"/></st></obj>)"});
    for (const char* name : {"Bob", "Ann"})
        rig.options().addPlayer(name);
    rig.start();
    GOptions& options = rig.options();
    rig.awaitTurn();
    rig.shoot(1);
    rig.run(5000);
    ASSERT_EQ(options.currentPlayer(), 0);
    EXPECT_EQ(options.getPlayerInt("points"), 0);
    options.setParam("cur_player", "1");
    // Her three bubbles bring only 30 in the first generation. The nine moves left, at 50 each,
    // add 450, so passing 400 shows that this bonus reached her as well.
    EXPECT_GT(options.getPlayerInt("points"), isFirst() ? 400 : 0);
}

TEST_P(Shooter, IsWonByAMissThatTakesTheLastBubble) {
    ShooterRig rig(GetParam(), {"", "", levelFile("* * 1001/* * * * 1", "addRow='1' kind='1'")});
    // In this mode a miss makes bubbles grow. Once the bullet has taken the last one, the game has
    // to be won instead of going on with new bubbles.
    rig.hint(3);
    rig.shoot(1);
    EXPECT_EQ(rig.outcome(), "won");
}

TEST_P(Shooter, CountsMissesDownToRowsAndIsLostInTheLastRow) {
    ShooterRig rig(GetParam(), {R"(addrow="1" stepsinit="1" lst="3")", "", levelFile("1 2 1 2 1", "colors='2'")});
    EXPECT_EQ(rig.shown(rig.kStepsId), 1);
    // One step is allowed. This miss uses it up, and the next one brings a row on top that pushes
    // the 7 and the 8 down.
    EXPECT_EQ(rig.shoot(7), "12121/..7..");
    EXPECT_EQ(rig.shown(rig.kStepsId), 0);
    EXPECT_THAT(rig.shoot(8), MatchesRegex("[1278]{5}/12121/..7../..8.."));
    // A new colour for each shot means that none can make a group, so the misses bring rows until
    // the game is lost.
    for (int color = 10; rig.isAiming(); ++color)
        rig.shoot(color);
    EXPECT_EQ(rig.outcome(), "lost");
    EXPECT_THAT(rig.spy().take(), EndsWith("4:0"));
}

TEST_P(Shooter, DoublesTheScoreAndAddsRowsForEachColourThatVanishes) {
    ShooterRig rig(GetParam(),
                   {R"(addrow="1")", R"(<colorremoved obj="3" st="gone"/>)", levelFile("3 * 1 1/* 2", "colors='3'")});
    // With a 3 waiting, 3 is the only colour left on the field and in the gun, which makes the new
    // rows predictable.
    rig.gun().next.color = 3;
    EXPECT_EQ(rig.shoot(1), "33333/33333/33333/3....");
    // Colours 1 and 2 vanish and each doubles the score: 4 * 2 * 2 in the first generation, (6 +
    // 1) * 2 * 2 in the second.
    EXPECT_EQ(rig.shown(rig.kScoreId), isFirst() ? 4 * 4 : 7 * 4);
    EXPECT_EQ(rig.spy().getParam("param_removed_colors"), isFirst() ? "2" : "");
}

TEST_P(Shooter, BringsRowsByTimeAndKeepsTheBombInTheGun) {
    ShooterRig rig(GetParam(), {R"(addrow="1" knd="1" atm="1000")", "", levelFile("1 2 1 2 1", "colors='2'")});
    EXPECT_EQ(rig.shoot(9), "12121/..9..");
    rig.hint(1);
    // Nobody fires here. Aiming ends because the time in atm has passed and a row is coming, and
    // the mine has to be in the gun again afterwards.
    ASSERT_TRUE(rig.runUntil([&] { return !rig.isAiming(); }));
    rig.awaitTurn();
    EXPECT_THAT(rig.colors(), MatchesRegex("[12]{5}/12121/..9.."));
    EXPECT_EQ(rig.gun().current.bomb, EBomb::Mine);
}

TEST_P(Shooter, PlaysTheSameGameWhateverTheFramesAndThePauses) {
    // Returns board, score and messages as one text. Seed and clicks are the same in each run, so
    // a difference can only come from the frame length or the pauses.
    const auto play = [](int frameMs, bool pauses) {
        ShooterRig rig(GetParam(),
                       {R"(addrow="1" stepsinit="2" fbx="190" fby="400" bomb1prob="30" bomb3prob="30" lst="3")"});
        rig.engine().random.seed(5);
        for (int shot = 0; shot < 8; ++shot) {
            rig.click(20.0F + 37 * shot, 250);
            for (int frames = 0; !rig.isAiming() && rig.shooter().status == 0; ++frames) {
                if (pauses && frames % 3 == 0) {
                    rig.shooter().state("pause");
                    // These steps pass inside the pause and must not count as game time.
                    rig.run(2);
                    rig.shooter().state("resume");
                }
                rig.game().update(frameMs);
            }
            // The field swings on while the player aims.
            rig.run(400);
        }
        return rig.colors() + ' ' + std::to_string(rig.board().record.score) + ' ' + rig.spy().take();
    };
    const std::string usual = play(14, false);
    EXPECT_EQ(play(5, false), usual);
    EXPECT_EQ(play(50, false), usual);
    EXPECT_EQ(play(17, true), usual);
}

TEST_P(Shooter, StandsStillInAPauseAndDropsTheRestOfAStall) {
    ShooterRig rig(GetParam(), {"", "", levelFile("1")});
    rig.launch(2);
    // A frame of a minute moves the bubble by only six steps of 30.857. The rest is dropped
    // instead of being caught up with.
    rig.game().update(60'000);
    const GVec2f flying = rig.gun().current.position;
    EXPECT_NEAR(flying.y, kGun.y - 6 * 30.857, 0.1);
    rig.shooter().state("pause");
    // Pauses do not add up: the single resume below ends both.
    rig.shooter().state("pause");
    rig.run(50);
    EXPECT_EQ(rig.gun().current.position, flying);
    rig.shooter().state("resume");
    rig.awaitTurn();
    // A resume in a game that is already running must change nothing. Without a pause before it,
    // it could be taken for the start of a random game.
    rig.shooter().state("resume");
    EXPECT_EQ(rig.colors(), "1.2..");
}

TEST_P(Shooter, ResumeBeforeAnyPauseStartsARandomGameEvenFromItsOwnWin) {
    ShooterRig rig(GetParam(), {"", "", levelFile("* * 1 1")});
    // The callback runs while the shooter is still telling its win. The new game therefore begins
    // inside the end of the old one and must not be closed by what remains of that end.
    rig.object<Spy>(rig.kOutcomeId).onState = [&] { rig.shooter().state("resume"); };
    EXPECT_THAT(rig.shoot(1), MatchesRegex("([1-4]{5}/?){4}"));
    EXPECT_EQ(rig.shown(rig.kScoreId), 0);
}

TEST_P(Shooter, MayBeDestroyedByItsOwnGroups) {
    ShooterRig rig(GetParam(), {"", "", levelFile("* * 1 1")});
    // The handle turns empty when its object is destroyed, which a plain reference could not show.
    const Handle shooter = &rig.shooter();
    rig.object<Spy>(rig.kOutcomeId).onState = [&] { shooter->destroy(); };
    rig.launch(1);
    EXPECT_TRUE(rig.runUntil([&] { return !shooter; }));
    rig.step(100);
}

TEST_P(Shooter, EndsOnRequestAsItIsTold) {
    for (const int got : {0, 1, 2}) {
        ShooterRig rig(GetParam(), {formatText(R"(got="%d")", got), "", levelFile("1 2")});
        rig.launch(3);
        rig.run(2);
        // With got at 0 the shooter does not finish and the two bubbles stay. With 1 or 2 it is
        // finished and its board emptied, and cur_on must not bring the cursor, picture 40, back.
        rig.shooter().state("gover");
        rig.run(200);
        EXPECT_EQ(rig.shooter().status, got == 0 ? 0 : GBubbleShooter::kStatusFinished);
        EXPECT_EQ(rig.colors(), got == 0 ? "12..." : "");
        rig.shooter().state("cur_on");
        rig.run(1);
        if (got != 0) {
            EXPECT_THAT(rig.drawn(40), IsEmpty()) << "there is nothing left to aim at";
        }
    }
}

TEST_P(Shooter, FollowsTheRowsThatItsListenerWants) {
    ShooterRig rig(GetParam(), {R"(lst="3")", "", levelFile("1 1 1 1 1/2 2 2 2 2/3 3 3 3 3/4 4")});
    // The sender matters: a wish counts only when it comes from the listener in lst, so the one
    // from the score counter leaves the rows alone.
    const auto want = [&](GObject& from, int rows) {
        rig.shooter().say(&from, battle::kWantedRows, rows);
        rig.runUntil([&] { return rig.isAiming() && rig.board().field.isIdle(); });
        return rig.colors();
    };
    EXPECT_THAT(want(rig.object(rig.kScoreId), 2), StartsWith("11111"));
    // Rows go from the top, so the last two of four stay. The wish for three then adds one in
    // random colours.
    EXPECT_EQ(want(rig.spy(), 2), "33333/44...");
    EXPECT_THAT(want(rig.spy(), 3), MatchesRegex("[1-4]{5}/33333/44..."));
    // A wish of -1 withdraws the one before. Otherwise the row that the hint takes would be
    // replaced to keep three.
    rig.shooter().say(&rig.spy(), battle::kWantedRows, -1);
    rig.hint(2);
    EXPECT_THAT(rig.shoot(9), StartsWith("33333/44"));
}

TEST_P(Shooter, PublishesTheRowsThatItWillHaveWhileTheySlide) {
    ShooterRig rig(GetParam(), {R"(addrow="1" lst="3")", "", levelFile("1 2 3 4 5/2 3 4 5 6", "colors='2'")});
    rig.launch(9);
    ASSERT_TRUE(rig.runUntil([&] { return rig.board().rows.isSliding(); }));
    // The miss opens a third row and another is sliding in on top, so 4 is published before the
    // slide is over.
    EXPECT_EQ(rig.shooter().getParam("rows_num"), "4");
    rig.awaitTurn();
    EXPECT_EQ(rig.board().record.linesAdded, 1);
    rig.shooter().say(&rig.spy(), battle::kWantedRows, 2);
    EXPECT_EQ(rig.shooter().getParam("rows_num"), "2");
}

TEST_P(Shooter, GivesUpOnRowsThatCannotCome) {
    for (const char* mode : {"addRow='0' kind='0'", "addRow='1' kind='1'", "addRow='2' kind='2' maxRows='5'"}) {
        ShooterRig rig(GetParam(), {R"(lst="3")", "", levelFile("1010 2010 1010 2010 1010", mode)});
        // One row is there and five are wanted, but none of these modes brings another. A shooter
        // that kept waiting would not give the turn back to awaitTurn().
        rig.shooter().say(&rig.spy(), battle::kWantedRows, 5);
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), "12121") << mode;
    }
}

TEST_P(Shooter, BubblesGrowIntoGapsInPlaceOfRows) {
    ShooterRig rig(GetParam(), {R"(addrow="1")", "", levelFile("* * 1", "addRow='1' kind='1'")});
    // The shot makes a pair, too small to pop, and so counts as a miss. New 1s appear around the
    // pair, and the top row stays where it was.
    EXPECT_THAT(rig.shoot(1), MatchesRegex("\\.111\\./\\.111\\./\\.\\.11\\."));
}

TEST_P(Shooter, AShotThatFindsNoCellOrFallsOutIsAMiss) {
    // Two ways to lose a shot. Both must leave the board untouched and play the sound of sndfa
    // once.
    for (const auto& [attributes, target] : {std::pair{R"(fby="5")", GVec2f{67, 1}}, {R"(rebound="1")", {67, 100}}}) {
        ShooterRig rig(GetParam(), {attributes + std::string(R"( sndfa="7")"), "", levelFile("1", "kind='1'")});
        EXPECT_EQ(rig.shoot(2, target), "1....");
        EXPECT_THAT(rig.media.sounds.playedIds(), ElementsAre(7));
    }
}

TEST_P(Shooter, HintsGiveBombsThatGoOff) {
    // The picture of a bomb is 50 + hint here. The attributes are numbered differently: hint 5
    // shows the picture from bomb2res.
    const struct {
        int hint;
        const char* name;
        const char* left;
    } cases[] = {{1, "mine", "12341/2..12"}, {3, "bullet", "12..1/2..12"}, {5, "color", "12.41/2.412"}};
    for (const auto& each : cases) {
        ShooterRig rig(GetParam(), {R"(bomb1res="51" bomb3res="53" bomb2res="55" throwDelay="100" bomb3fl="2")",
                                    formatText(R"(<bomb%ssucst obj="3" st="yes"/><bomb%sfailst obj="3" st="no"/>)",
                                               each.name, each.name),
                                    levelFile("1 2 3 4 1/2 3 4 1 2")});
        rig.gun().current.color = 3;
        // The first hint loads the bomb; the second is refused because that bomb is already there.
        // The 3 that was in the gun is not lost but waits as the next bubble.
        rig.hint(each.hint);
        rig.hint(each.hint);
        EXPECT_EQ(rig.spy().take(), "yes no");
        EXPECT_THAT(rig.drawn(50 + each.hint), ElementsAre(kGun));
        EXPECT_EQ(rig.gun().next.color, 3);
        // The mine clears two cells of the second row, the bullet those and two above them, and
        // the color bomb both 3s.
        EXPECT_EQ(rig.shoot(8), each.left);
        EXPECT_EQ(rig.outcome(), each.hint == 3 ? "beg stop_birth" : "");
        EXPECT_EQ(rig.gun().current.bomb, EBomb::None);
    }
}

TEST_P(Shooter, ABombGivenAfterTheReleaseIsTheNextShotAndASpentOneCannotBeSwappedBack) {
    ShooterRig rig(GetParam(), {"", R"(<fbubswapfail obj="3" st="no"/>)", levelFile("1 2 3 4 1/2 3 4 1 2")});
    rig.hint(1);
    rig.launch(1);
    // The mine has already left the gun, so there is nothing to swap back. The bullet asked for
    // next must not change the shot in flight and is loaded for the following turn.
    rig.shooter().state("fbubswap");
    EXPECT_EQ(rig.spy().take(), "no");
    rig.hint(3);
    rig.awaitTurn();
    EXPECT_EQ(rig.gun().current.bomb, EBomb::Bullet);
    EXPECT_EQ(rig.gun().next.bomb, EBomb::None);
}

TEST_P(Shooter, KeepsEveryBombThatItTakes) {
    ShooterRig rig(GetParam(),
                   {R"(save="1" opt="game")", R"(<bombminesucst obj="3" st="yes"/><bombbulletsucst obj="3" st="yes"/>
        <bombcolorsucst obj="3" st="yes"/><bombminefailst obj="3" st="no"/>)",
                    levelFile("1 2 3 4 1/2 3 4 1 2")});
    const auto bombs = [&] { return std::array{rig.gun().current.bomb, rig.gun().next.bomb, rig.gun().third.bomb}; };
    rig.launch(9);
    // All three hints arrive while a shot is in flight. Mine and bullet are kept, and the second
    // mine is refused because one is already waiting.
    rig.hint(1);
    rig.hint(3);
    rig.hint(1);
    EXPECT_EQ(rig.spy().take(), "yes yes no");
    rig.awaitTurn();
    // The latest bomb comes first, so the bullet lies in front of the mine. The color bomb then
    // pushes both back by one, the mine into the third place.
    EXPECT_THAT(bombs(), ElementsAre(EBomb::Bullet, EBomb::Mine, EBomb::None));
    rig.hint(5);
    EXPECT_THAT(bombs(), ElementsAre(EBomb::Color, EBomb::Bullet, EBomb::Mine));
    rig.hint(1);
    EXPECT_EQ(rig.spy().take(), "yes no");
    // The restart takes the bombs from the save, which has to keep all three places in order.
    rig.shooter().start();
    rig.awaitTurn();
    EXPECT_THAT(bombs(), ElementsAre(EBomb::Color, EBomb::Bullet, EBomb::Mine));
}

TEST_P(Shooter, SavesABombWithWhatItCosts) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game" hntt="1")", R"(<bombminesucst obj="20" st="dec"/>)",
                                levelFile("1 2 3 4 1/2 3 4 1 2"),
                                R"(<obj id="20" type="counter" max="9" val="9" level="coins"/>
                                   <obj id="21" type="button" res="1" x="700" y="500"><nst obj="1" st="hint"/></obj>)"});
    // The button sends hint, which hntt makes a mine, and the mine's success state takes one coin:
    // 9 - 1 = 8.
    rig.click(700, 500);
    GData saved;
    ASSERT_TRUE(saved.load(rig.host.userFolder() / GOptions::kFile, true));
    // Price and bomb have to be in the same written file. With only one of them there, a game cut
    // short would lose the coin or give the bomb for nothing.
    EXPECT_EQ(saved.getValue("coins") + ' ' + saved.getValue("p0.game.bombs"), "8 1,0,0");
}

TEST_P(Shooter, GetsTheBombOfAFullBarInOneGameOnly) {
    ShooterRig rig(GetParam(), {R"(hntt="1")", "", levelFile("3 * 1 1 4/* 2 * 2"),
                                R"(<obj id="20" type="progress" maxVal="1"><stEnd obj="1" st="hint"/></obj>)"});
    rig.object(20).state("next");
    rig.step(500);
    EXPECT_EQ(rig.gun().current.bomb, EBomb::Mine);
    // The new game must begin without the mine that the full bar gave to the one before.
    ASSERT_TRUE(test::revisit(rig));
    rig.awaitTurn();
    EXPECT_EQ(rig.gun().current.bomb, EBomb::None);
}

TEST_P(Shooter, FiresOnlyWhenThePressBeganOnIt) {
    ShooterRig rig(GetParam(), {"", "", levelFile("1 2 3"), R"(<obj id="6" type="button" res="50" x="200" y="200"/>)"});
    // Presses that begin on the button or in the far corner do not belong to the shooter, even if
    // they are released over the field.
    for (const GVec2f from : {GVec2f{200, 200}, {799, 650}}) {
        rig.press(from.x, from.y);
        rig.dragTo(67, 100);
        rig.release(67, 100);
        EXPECT_TRUE(rig.isAiming());
    }
    // The reverse must not fire either: begun over the field, released over the button.
    rig.press(67, 100);
    rig.dragTo(200, 200);
    rig.release(200, 200);
    EXPECT_TRUE(rig.isAiming());
    rig.run(1);
    rig.press(200, 200);
    rig.release(67, 100);
    EXPECT_TRUE(rig.isAiming());
    rig.click(67, 100);
    EXPECT_FALSE(rig.isAiming());
}

TEST_P(Shooter, TheLineEndsWhereTheShotLands) {
    ShooterRig rig(GetParam(), {R"(curlns="-1" curcnt="60")", "", levelFile("1 2 3 4 1/2 3 4 1 2/1 * 2 * 3")});
    for (int x = 3; x < 130; x += 4) {
        const GVec2f target{static_cast<float>(x), 190.5F};
        rig.shooter().state("cur_on");
        rig.press(target.x, target.y);
        const std::vector<GVec2f> line = [&] {
            std::vector<GVec2f> dots;
            for (const GBSCursor::Dot& dot : rig.board().cursor.dots())
                dots.push_back(dot.position);
            return dots;
        }();
        ASSERT_FALSE(line.empty());
        // The landing cell is worked out before the release, with the path query made for shots,
        // so that the line and the real landing can both be checked against it.
        const std::optional<Cell> shown =
            GBSPathQuery(rig.board().field, GBSPathQuery::Purpose::Shot).walk(kGun, target - kGun).landing;
        // In the first generation the last dot need not be the end of the line, so the topmost
        // one, with the smallest y, is taken.
        const GVec2f end = isFirst() ? *std::ranges::min_element(line, {}, &GVec2f::y) : line.back();
        rig.release(target.x, target.y);
        ASSERT_TRUE(rig.runUntil([&] { return !rig.board().flight.landings().empty(); }));
        EXPECT_EQ(rig.board().flight.landings().front().cell, shown) << x;
        EXPECT_LT((rig.board().field.mesh().node(*shown).rest - end).length(), 30) << x;
        rig.awaitTurn();
        // Takes the landed bubble off again, so that it does not stand in the way of the next aim.
        rig.board().field.clear(*shown);
    }
}

TEST_P(Shooter, DropsWhatHangsFreeAfterANewRowOrOneLess) {
    // Under its first row the bubble hangs from column 1, and then from none.
    ShooterRig rig(GetParam(), {R"(lst="3")", "", levelFile("* 1 2/* 3")});
    rig.shooter().say(&rig.spy(), battle::kWantedRows, 1);
    rig.runUntil([&] { return rig.isAiming() && rig.board().field.isIdle(); });
    EXPECT_EQ(rig.colors(), ".3...");
    // Each of these hangs from the one above it.
    std::vector<GBSBubbleInfo> chain(2 * kColumns + 2);
    // An index is row * kColumns + column, so the cells are (0, 0), (1, 0) and (2, 1).
    // Neighbouring rows are offset sideways: moved up by one, the 3 touches columns 1 and 2 above
    // it and no longer column 0, where the 2 is.
    chain[0].color = 1;
    chain[kColumns].color = 2;
    chain[2 * kColumns + 1].color = 3;
    rig.board().field.fill(chain, 4);
    // The wish for a single row is still in force and has to be withdrawn, so that only the hint
    // shortens the chain.
    rig.shooter().say(&rig.spy(), battle::kWantedRows, -1);
    rig.hint(2);
    EXPECT_EQ(rig.shoot(9, {109, 100}), "2....");
}

TEST_P(Shooter, RemovesTheRowThatAHintHasPromisedAlsoInASavedGame) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game")", "", levelFile("1 2 1 2 1/2 3 2 3 2")});
    rig.hint(2);
    // The screen starts again before a shot has redeemed the hint. The promise has to come back
    // with the save, or 12121 would still be the top row.
    rig.shooter().parent()->start();
    rig.awaitTurn();
    EXPECT_EQ(rig.colors(), "23232");
}

TEST_P(Shooter, SwapsDifferentBubblesAndMergesTwoColours) {
    ShooterRig rig(GetParam(),
                   {"", R"(<fbubswapsucc obj="3" st="yes"/><fbubswapfail obj="3" st="no"/>)", levelFile("1 2 1 2 2")});
    rig.gun().current.color = 1;
    rig.gun().next.color = 2;
    rig.hint(0);
    EXPECT_THAT(rig.drawn(2), Contains(kGun));
    rig.hint(4);
    EXPECT_THAT(rig.colors(), AnyOf("11111", "22222"));
    // Five on the field and two in the gun: the merge recolours the waiting bubbles as well. The
    // swap after it is refused because the two are now alike.
    EXPECT_THAT(rig.drawn(rig.gun().current.color), SizeIs(7));
    rig.hint(0);
    EXPECT_EQ(rig.spy().take(), "yes no");
}

TEST_P(Shooter, ReplacesAWaitingColourThatHasLeftTheFieldWhenAskedTo) {
    for (const int asked : {0, 1}) {
        ShooterRig rig(GetParam(), {formatText(R"(fbub1="%d")", asked), "", levelFile("3 * 2 2")});
        // The shot clears the 2s off the field while another 2 waits. With fbub1 set, that one
        // becomes a 3, the only colour still hanging.
        rig.gun().next.color = 2;
        rig.shoot(2);
        EXPECT_EQ(rig.gun().current.color, asked ? 3 : 2);
    }
}

TEST_P(Shooter, SpecialBubblesActWithTheirEffectOnTheirCell) {
    // In these four-digit cells the first digit is the colour and the last the kind, so 2003 is a
    // 2 of kind 3. The effect is expected on the given cell; colors and kinds show the board after
    // one shot.
    const struct {
        const char* rows;
        int kind;
        Cell effect;
        const char* colors;
        const char* kinds;
        int score;
    } cases[] = {
        {"4 1 2001 1", 1, {0, 2}, "4121.", "0010.", 0},
        {"4 1 2002 1", 2, {1, 2}, "4121.", "0020.", 0},
        {"4 2003 1 1", 3, {0, 1}, "42...", "00...", isFirst() ? 3 : 6},
        {"4 3 2003 3", 3, {0, 2}, "4323./..1..", "0000./..0..", 1},
        {"2004 2003 3 4", 4, {0, 2}, "2234./..1..", "4330./..0..", 0},
    };
    // Kinds 1 and 2 swallow the shot and stay. Kind 3 turns plain when a group beside it pops or
    // the shot touches it. Kind 4 gives the plain 3 in column 2 kind 3.
    for (const auto& each : cases) {
        ShooterRig rig(GetParam(),
                       {R"(x="100" y="50" sx="2" sy="1.5")",
                        formatText(R"(<fres f="%d" snd="9" ef="6"/><fparhole tlf="500" tmv="100" tda="100"/>
                            <fparthorn tlf="500"/><fparsnowflake tlf="500"/><fparpest tlf="500" tsk="100"/>)",
                                   each.kind),
                        levelFile(each.rows),
                        R"(<obj id="6" type="machine" x="-99" res="50"><st id="idle"/><st id="beg"/></obj>)"});
        rig.launch(1);
        // The machine itself draws picture 50 once, at x -99, so a second one is the effect.
        ASSERT_TRUE(rig.runUntil([&] { return rig.drawn(50).size() > 1; })) << each.rows;
        // The shooter is moved and scaled unevenly here, so an effect placed in the field's own
        // coordinates would miss its cell.
        const GVec2f cell = rig.shooter().localToScreen(rig.board().field.mesh().node(each.effect).rest);
        EXPECT_NEAR((rig.drawn(50).back() - cell).length(), 0, 1) << each.rows;
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), each.colors);
        EXPECT_EQ(rig.kinds(), each.kinds);
        EXPECT_EQ(rig.shown(rig.kScoreId), each.score) << each.rows;
        EXPECT_EQ(rig.media.sounds.playedIds().size(), each.kind == 4 ? 0 : 1);
        EXPECT_TRUE(rig.runUntil([&] { return rig.drawn(50).size() == 1; }));
    }
}

TEST_P(Shooter, ANailThatIsHitShowsItsEffect) {
    ShooterRig rig(GetParam(), {R"(effbubnail="3" efbombnail="2")", "", levelFile("1 * Z020")});
    rig.hint(1);
    // The mine sets off the effect of efbombnail, object 2. The ordinary bubble after it sets off
    // that of effbubnail, object 3, at the place of the nail.
    rig.shoot(2);
    EXPECT_EQ(rig.outcome(), "beg");
    rig.shoot(2);
    EXPECT_EQ(rig.spy().take(), "beg");
    EXPECT_EQ(rig.spy().position(), (GVec2f{73, 34}));
}

TEST_P(Shooter, ShootsAtWhatLiesUnderAnEffect) {
    ShooterRig rig(GetParam(), {R"(effbubnail="6")", "", levelFile("1 * Z020"),
                                R"(<obj id="6" type="machine" x="-99" res="50"><st id="idle"/><st id="beg"/></obj>)"});
    rig.shoot(2);
    const std::vector<GVec2f> effects = rig.drawn(50);
    ASSERT_THAT(effects, ElementsAre(GVec2f{73, 34}));
    // The effect is drawn exactly where the player now aims. It has to let the press through to
    // the shooter, or the shot would not leave.
    rig.launch(2, effects.front());
    EXPECT_FALSE(rig.isAiming());
}

TEST_P(Shooter, ShowsItsMarkerAfterALongPressOrALateMove) {
    ShooterRig rig(GetParam(), {R"(aimres="50" aimtm="500" aimmvtm="100" aimoffset="10")", "", levelFile("1")});
    for (const auto& [moves, releasedAt] : {std::pair{false, GVec2f{67, 400}}, {true, {900, 400}}}) {
        rig.press(67, 200);
        rig.run(10);
        EXPECT_THAT(rig.drawn(50), IsEmpty());
        // After ten steps a move is late enough to show the marker at once, while a finger held
        // still has to wait for the longer aimtm.
        moves ? rig.dragTo(67, 200) : rig.run(20);
        // The marker stands aimoffset above the finger: 200 - 10 = 190.
        EXPECT_THAT(rig.drawn(50), ElementsAre(GVec2f{67, 190}));
        rig.release(releasedAt.x, releasedAt.y);
        EXPECT_THAT(rig.drawn(50), IsEmpty());
        EXPECT_TRUE(rig.isAiming());
    }
}

TEST_P(Shooter, GoesOnWithItsSavedLevel) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game")", "",
                                levelFile("2001 Z020 1 1007 30053/* * * * 4/* * * * 3", "", "<goal score='999'/>")});
    rig.shoot(1);
    rig.shoot(isFirst() ? 1 : 2);
    const auto state = [&] {
        return std::tuple(rig.colors(), rig.kinds(), rig.board().field.at({0, 1}).pin,
                          rig.board().field.at({0, 4}).direction, rig.gun().current.color, rig.gun().next.color,
                          rig.board().record.shots, rig.shown(rig.kScoreId), rig.board().field.jokersRemoved);
    };
    const auto saved = state();
    // Guards the comparison below: a score of 0 would match even if it were not saved.
    ASSERT_GT(rig.shown(rig.kScoreId), 0);
    GData written;
    ASSERT_TRUE(written.load(rig.host.folder / GOptions::kFile, true));
    EXPECT_EQ(written.getValue("p0.game.field"), rig.options().getPlayerStr("game.field")) << "a kill would lose it";
    const int time = rig.board().record.gameTime;
    rig.shooter().start();
    // Has to be read before awaitTurn(), which lets the game time run on.
    EXPECT_EQ(rig.board().record.gameTime, time);
    rig.awaitTurn();
    EXPECT_EQ(state(), saved);
}

TEST_P(Shooter, SavingItsTimeAsksForNoOtherSave) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game")", "", levelFile("1 2 3 4 1/2 3 4 1 2")});
    const std::filesystem::path file = rig.host.userFolder() / GOptions::kFile;
    std::filesystem::remove(file);
    // Waits for the regular save and removes it, so that a file found after the next 5000 ms can
    // only come from another one.
    ASSERT_TRUE(rig.runUntil([&] { return std::filesystem::exists(file); }));
    std::filesystem::remove(file);
    rig.run(5000 / kStepMs);
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_P(Shooter, BeginsAnewHoweverSoonItsScreenIsLeftAfterTheEnd) {
    for (const bool stays : {false, true}) {
        ShooterRig rig(GetParam(),
                       {formatText(R"(save="1" opt="game" memo="%d")", stays), "", levelFile("* * 1 1/* * 2 2")});
        bool isTold = false;
        rig.object<Spy>(rig.kOutcomeId).onState = [&] { isTold = true; };
        // Pops the second row first. A game taken up from the save would lack it, while a new one
        // shows both rows.
        rig.shoot(2);
        rig.launch(1);
        // Stops as soon as the win is told, when the file still says that a game is on. Leaving at
        // this very moment must end that game all the same.
        ASSERT_TRUE(rig.runUntil([&] { return isTold; }));
        GData written;
        ASSERT_TRUE(written.load(rig.host.folder / GOptions::kFile, true));
        EXPECT_EQ(written.getValue("p0.game.was"), "1") << "a kill would leave neither the board nor the prize";
        rig.shooter().sayToAll(Broadcast::Leave);
        rig.shooter().start();
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), "..11./..22.") << stays;
    }
}

TEST_P(Shooter, DropsASaveThatDoesNotFitAndSurvivesAnyNumberInOne) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game" addrow="1")", "", levelFile("1 2")});
    // Writes a good save, a 3 and a 4 in an empty field, and then overwrites one key. That key
    // comes last because it may be field, cells or was itself. A board of 12 means that the level
    // was used, one of 34 that the save was.
    const auto restart = [&](const std::string& key, const std::string& value) {
        rig.options().setPlayerStr("game.field", "34" + std::string(kColumns * kRows - 2, '0'));
        rig.options().setPlayerStr("game.cells", "");
        rig.options().setPlayerInt("game.was", 1);
        rig.options().setPlayerStr("game." + key, value);
        rig.shooter().start();
        rig.awaitTurn();
        return rig.colors();
    };
    // Colour 3 is a good one, so the 39 threes have to be refused for their number, and the
    // strings of 40 for their characters.
    for (const auto& [key, value] : {std::pair{"field", std::string(39, '3')},
                                     {"field", std::string(40, 'z')},
                                     {"field", std::string(40, '-')},
                                     {"cells", "1"},
                                     {"was", "0"}})
        EXPECT_EQ(restart(key, value), "12...") << value;
    // A wild number is no reason to drop the save. The board must come up, and the shot runs the
    // game once with that number in it.
    for (const char* key : {"sc", "ccol", "ncol", "stm", "st", "cols", "atmr", "shcnt", "bdstr", "lnad", "gmtm",
                            "shres", "gmmd", "skl", "goals"}) {
        for (const char* value : {"-2147483648", "2147483647", "0"}) {
            EXPECT_EQ(restart(key, value), "34...") << key;
            rig.shoot(rig.gun().current.color);
        }
    }
    // A bomb that only the second generation has, and empty cells of every kind.
    for (const char* bombs : {"4,4,4", "9"}) {
        rig.options().setPlayerInt("game.ccol", 1);
        rig.options().setPlayerInt("game.ncol", 2);
        restart("bombs", bombs);
        rig.shoot(1);
    }
    for (char kind = '1'; kind < '0' + kKindCount; ++kind) {
        // Both bubbles lie in the first two cells, so the kind is set on a cell without one, which
        // has to stay empty.
        std::string cells(3 * kColumns * kRows, '0');
        cells[3 * kColumns + 1] = kind;
        EXPECT_EQ(restart("cells", cells), "34...");
        rig.shooter().setParamInt("got", 2);
        rig.shooter().state("gover");
        rig.awaitTurn();
    }
}

TEST_P(Shooter, TakesUpNoSaveOfAnotherLevel) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game")", "", levelFile("1 2")});
    rig.shoot(3);
    // The new file differs in the level's id as well as its bubbles, and the save made under id 0
    // must not be laid over it.
    std::string next = levelFile("4 5");
    next.replace(next.find(R"(id="0")"), 6, R"(id="1")");
    rig.project.write("levels.xml", next);
    rig.shooter().setParamInt("levelNum", 1);
    rig.shooter().start();
    rig.awaitTurn();
    EXPECT_EQ(rig.colors(), "45...");
}

TEST_P(Shooter, CountsShotsForItsScoreInThatMode) {
    ShooterRig rig(GetParam(), {R"(save="1" opt="game")", "", levelFile("3 * 1 1")});
    // Set before start(), so that the new game takes the mode up with the rest of the save.
    rig.options().setPlayerInt("game.gmmd", 1);
    rig.shooter().start();
    rig.awaitTurn();
    rig.shoot(1);
    rig.shoot(9);
    // The group and the miss count one each, while the ordinary score stays at 0 to the end.
    EXPECT_EQ(rig.shown(rig.kScoreId), 2);
    for (int color = 10; rig.isAiming(); ++color)
        rig.shoot(color);
    EXPECT_EQ(rig.board().record.score, 0);
}

TEST_P(Shooter, StaysStoppedAfterABadLevelAndPlaysTheNextGoodOne) {
    ShooterRig rig(GetParam(), {"", "", levelFile("1")});
    // This level is good but lies outside the project folder, and has to be refused just like a
    // missing file.
    rig.host.folder.write("outside.xml", levelFile("1"));
    const std::string outside = (rig.host.folder.path() / "outside.xml").string();
    const std::tuple<std::string, const char*, const char*> cases[] = {
        {"missing.xml", "", "GBSLevel::Load() document.LoadFile error"},
        {outside, "", "GBSLevel::Load() document.LoadFile error"},
        {"bad.xml", "<a><level", "GBSLevel::Load() document.LoadFile error"},
        {"bad.xml", "<!-- -->", "GBSLevel::Load not found root XML"},
        {"bad.xml", "<a><level id='1'/></a>", "GBSLevel::Load level[0] not found"},
        {"bad.xml", "<a><level id='0'/></a>", "field is not specified"},
        {"bad.xml", "<a><level id='0'><field/></level></a>", "field is empty"},
        {"bad.xml", "<a><level id='0' w='0'><field>1</field></level></a>", "from 1 to 256"},
        {"bad.xml", "<a><level id='0' h='257'><field>1</field></level></a>", "from 1 to 256"}};
    for (const auto& [name, text, line] : cases) {
        rig.project.write("bad.xml", text);
        rig.shooter().setParam("levelFile", name);
        rig.shooter().start();
        EXPECT_THAT(std::exchange(rig.log.errors, {}), HasSubstr(line));
        // None of the states may start the stopped shooter or make it draw.
        for (const std::string_view state : rig.shooter().stateNames())
            rig.shooter().state(state);
        rig.click(67, 100);
        rig.step(100);
        EXPECT_FALSE(rig.shooter().isRunning());
        EXPECT_THAT(rig.media.drawnImages(), IsEmpty());
    }
    rig.shooter().setParam("levelFile", "levels.xml");
    rig.shooter().start();
    rig.awaitTurn();
    EXPECT_EQ(rig.shoot(2), "1.2..");
    rig.shooter().sayToAll(Broadcast::Leave);
    EXPECT_FALSE(rig.shooter().mouseUp({{67, 100}}));
}

TEST_P(Shooter, TakesItsColoursFromTheSkillOrThePreset) {
    const int all = isFirst() ? 6 : 8;
    // Of 6 or 8 colours, lv 3 uses all, lv 1 one fewer and no attribute two fewer; lv 4 takes the
    // 3 of lvcust. Preset 2 asks for 12 and is held to what there is. Preset 1 has no skilllevel
    // here and gives the same as no attribute.
    const std::pair<const char*, int> cases[] = {
        {"", all - 2},    {R"(lv="1")", all - 1},       {R"(lv="3")", all},
        {R"(lv="4")", 3}, {R"(rules_preset="2")", all}, {R"(rules_preset="1")", all - 2}};
    for (const auto& [attributes, colors] : cases) {
        ShooterRig rig(GetParam(),
                       {attributes, R"(<lvcust colors="3" lines="2"/><skilllevel level="2" colors="12"/>)"});
        EXPECT_EQ(rig.shooter().getParamInt("colors_count"), colors) << attributes;
        EXPECT_EQ(rig.shooter().getParamInt("rows_num"), rig.board().record.skill == 4 ? 2 : (isFirst() ? 6 : 8));
    }
}

TEST_P(Shooter, PushesColumnsAfterARowWhenAnyAreNamed) {
    ShooterRig rig(GetParam(), {R"(addrow="1" addrowt="1")", "", levelFile("1 1 1 1 1", "colors='1'")});
    // Without this push the board would end as 11111/11111/..9.. after the miss; the push adds the
    // 1 beside the 9.
    rig.board().columnPushes = {{2, 1}};
    EXPECT_EQ(rig.shoot(9), "11111/11111/.19..");
}

TEST_P(Shooter, ReportsEveryPicture) {
    ShooterRig rig(GetParam(),
                   {R"(aimres="50" bomb1res1="51" restY="52" resrainbow="53")",
                    R"(<fpargear clpl="54" vel="77"/><fparpredator cl="55"/><fparfog clp="56" eff="78"/>)"});
    ResourceLists lists;
    rig.shooter().getResources(lists);
    EXPECT_THAT(lists.video, IsSupersetOf({1, 8, 21, 35, 40, 50, 51, 52, 53, 54, 55, 56}));
    // The 77 of vel and the 78 of eff are not pictures. The limit catches them if they get into
    // the list.
    EXPECT_THAT(lists.video, Each(Lt(60)));
}

// Runs each test above once for each generation; without it none of them would run.
INSTANTIATE_TEST_SUITE_P(Both, Shooter, Values(Generation::First, Generation::Second), tagOf);

} // namespace

} // namespace tessarine::viewer::bubbles
