/*
 * Plays second-generation games through a ShooterRig and checks what a player or a script would
 * notice: colours and kinds in the field, pictures and their places, messages and saved values. A
 * rig is given the shooter's attributes, its inner elements, a level and, where needed, more
 * objects for the stage. shoot() plays a shot out and gives the colours, while launch() with run()
 * stops in the middle of one. A cell such as 2008 is colour 2 with kind 8, the kind being
 * hexadecimal. take() empties what the spy has heard, so earlier messages have to be taken before
 * the shot that matters.
 */
#include "tests/viewer/games/bubbles/ShooterRig.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;
using enum Generation;

TEST(GBS2Game, ATallFieldIsWonWhenItsLastBubblesFallAfterAMiss) {
    // The 1 in row 2 has an empty row above it and the shot 2 matches nothing, so no group pops
    // here. The win has to be noticed after the fall alone.
    ShooterRig rig(Generation::Second, {"", "", levelFile("* * * * 1001/*/* * 1", "kind='2' maxRows='5'")});
    rig.shoot(2);
    EXPECT_EQ(rig.outcome(), "won");
}

TEST(GBS2Game, TellsOfEachBubbleThatFallsAfterAMissOnce) {
    ShooterRig rig(Second, {R"(lst="3")", "", levelFile("3/*/* * 1", "kind='2' maxRows='5'")});
    (void)rig.spy().take();
    // The number after "1:" is the colour times 10000 plus how many went. The unsupported 1 and
    // the shot 2 fall, which gives 10001 and 20001, while the 3 in the top row stays and is not
    // told of.
    rig.shoot(2);
    EXPECT_EQ(rig.spy().take(), "1:0 18:0 1:10001 1:20001 2:0");
}

// The shot pops three bubbles for 6 points, so a goal of 6 is met and one of 7 is not. Goals given
// together must all be met, and bubbles left over then do not matter. Without goals, a level with
// kind 7 is won as soon as none of that kind is left, even though the plain 3 remains; the 3007 of
// the last case prevents that.
TEST(GBS2Game, IsWonByItsGoals) {
    const struct {
        const char* goal;
        const char* rows;
        bool won;
    } cases[] = {{R"(<goal score="6"/>)", "3 * 1 1", true},
                 {R"(<goal score="7"/>)", "3 * 1 1", false},
                 {R"(<goal goal1007="1"/>)", "3 * 1 1", false},
                 {R"(<goal goal1007="1" goalY007="1"/>)", "3007 * 1 1007/* Y007", true},
                 {R"(<goal goal1007="1" score="99"/>)", "3 * 1 1007", false},
                 {"", "3 * 1 1007", true},
                 {"", "3007 * 1 1007", false}};
    for (const auto& each : cases) {
        ShooterRig rig(Second, {"", "", levelFile(each.rows, "", each.goal)});
        rig.shoot(1);
        EXPECT_EQ(rig.outcome(), each.won ? "won" : "") << each.goal << each.rows;
    }
}

// Indicators take the stubs in turn, and only those whose colour has a goal: 12 goes to the first
// stub, 16 to the second, and 15 stays at 0 because there is no goal for colour 2. The goal for
// 3007 has no indicator and so uses up no stub.
TEST(GBS2Game, PlacesAndCountsTheIndicatorsOfItsGoals) {
    ShooterRig rig(Second,
                   {"", R"(<tinds tstb1="10" tstb2="11" tind1="12" tcnt11="13" tcnt21="14" tind2="15" tindY="16"/>)",
                    levelFile("3 * 1007 1007 3/* * * * 1007", "", R"(<goal goal1007="5" goal3007="1" goalY007="1"/>)"),
                    R"(<obj id="17" type="image" x="100"><obj id="10" type="image" x="300" y="7"/></obj>
                            <obj id="11" type="image" x="500"/><obj id="12" type="image"/><obj id="15" type="image"/>
                            <obj id="16" type="image"/>
                            <obj id="13" type="counter" val="4" max="99"/><obj id="14" type="counter" max="99"/>)"});
    // The stub lies inside another object, so its place on the screen is 100 + 300 = 400. The
    // indicator has to take that and not the stub's own x.
    EXPECT_EQ(rig.object(12).position(), (GVec2f{400, 7}));
    EXPECT_EQ(rig.object(15).x, 0);
    EXPECT_EQ(rig.object(16).x, 500);
    EXPECT_FALSE(rig.object(10).visible);
    // The first counter starts at what has been collected, whatever its val was, and the second
    // shows the 5 that are wanted.
    EXPECT_EQ(std::pair(rig.shown(13), rig.shown(14)), std::pair(0, 5));
    rig.shoot(1);
    // The shot is of the plain kind and does not count. The 1007 in row 1 hangs from the 3 in
    // column 4 and stays, so two are collected and not three.
    EXPECT_EQ(rig.shown(13), 2);
    // What pops with the field after a loss was not won.
    rig.shooter().setParam("got", "2");
    rig.shooter().state("gover");
    rig.run(500);
    EXPECT_EQ(rig.colors(), "");
    EXPECT_EQ(rig.shown(13), 2);
}

TEST(GBS2Game, AimsWithPulsingDotsAndTurnsItsSectors) {
    ShooterRig rig(Second, {R"(minang="20" numAngles="3" mouseMvList="3" throwList="2" throwDelay="170" curcnt="2")",
                            "", levelFile("5")});
    // From the gun this is 100 across and 25 up, about 14 degrees and so below minang. The click
    // must not shoot.
    rig.click(167, 275);
    EXPECT_TRUE(rig.isAiming());
    // These drags point at about 22, 28, 160 and 90 degrees. The first two lie in the same sector,
    // which is told of once, so the list receives st1, st3 and st2.
    rig.press(167, 260);
    rig.dragTo(160, 250);
    rig.dragTo(0, 275);
    rig.dragTo(67, 100);
    EXPECT_EQ(rig.spy().take(), "st1 st3 st2");
    // The dots use the picture of the bubble to be shot. Three bubbles of colour 5 are drawn
    // anyway, and curcnt adds two dots, which go when the button is released.
    EXPECT_THAT(rig.drawn(5), SizeIs(3 + 2));
    const float scale = rig.board().cursor.dots()[1].scale;
    // Ten steps are 0.17 seconds, and the dot grows by 0.2 a second.
    rig.run(10);
    EXPECT_NEAR(rig.board().cursor.dots()[1].scale, scale + 0.2 * 0.17, 1e-4);
    rig.release(67, 100);
    EXPECT_THAT(rig.drawn(5), SizeIs(3));
    EXPECT_EQ(rig.outcome(), "st2");
    // The same ten steps make up throwDelay's 170 ms, during which the bubble waits in the gun. It
    // leaves with the eleventh.
    rig.run(10);
    EXPECT_EQ(rig.gun().current.position, kGun);
    rig.run(1);
    EXPECT_LT(rig.gun().current.position.y, kGun.y);
}

// Of the three rows only maxRows='1' is in sight, so two lie above it: the mover stands at -2 * 21
// = -42 and the field has 8 + 2 rows. Each of the first two shots brings the pattern down by a
// row. After that its top row is the first in sight, at index 2, and the third shot must not push
// it further.
TEST(GBS2Game, BringsThePatternDownAndNoMore) {
    ShooterRig rig(Second, {R"(addrow="1" mover="3" lv="4")", R"(<lvcust steps="0"/>)",
                            levelFile("1 1 1 1 1/2 2 2 2 2/3 3 3 3 3", "pattern='1' maxRows='1' ha='8' colors='3'")});
    EXPECT_EQ(rig.spy().y, -42);
    EXPECT_EQ(rig.spy().take(), "move");
    EXPECT_EQ(rig.board().field.geometry().rows, 10);
    EXPECT_THAT(rig.drawn(3), Contains(GVec2f{13, 13}));
    EXPECT_EQ(rig.shoot(9), "...../11111/22222/33333/..9..");
    EXPECT_EQ(rig.shoot(10), "...../...../11111/22222/33333/..9../..A..");
    EXPECT_THAT(rig.shoot(11), StartsWith("...../...../11111/"));
}

// Either object may remember its state or be set up afresh, and the offset of two rows must be
// applied once in all four combinations. Were it added again at a second visit, the object would
// stand at 16 and not at 58.
TEST(GBS2Game, WhatMovesWithTheFieldStandsInTheSamePlaceAtEachVisit) {
    for (const auto& [gameStays, moverStays] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
        ShooterRig rig(Second, {formatText(R"(mover="6" memo="%d")", gameStays), "",
                                levelFile("1 1 1 1 1/2 2 2 2 2/3 3 3 3 3", "pattern='1' maxRows='1' ha='8' colors='3'"),
                                formatText(R"(<obj id="6" type="image" y="100" memo="%d"/>)", moverStays)});
        for (int visit = 0; visit < 3; ++visit) {
            EXPECT_EQ(rig.object(6).y, 100 - 42) << gameStays << moverStays << " visit " << visit;
            rig.shooter().sayToAll(Broadcast::Leave);
            rig.object(6).init();
            rig.shooter().init();
            rig.shooter().start();
        }
    }
}

// One of the two rows starts out of sight, so the pattern can come down by one. Neither the timer
// nor an opponent's request for five rows may bring it lower, as that could lose the game without
// a shot.
TEST(GBS2Game, NeitherTimeNorABattlePushesAPatternOffItsHold) {
    for (const bool byTime : {true, false}) {
        ShooterRig rig(Second, {formatText(R"(addrow="1" lst="3" knd="%d" atm="100")", byTime), "",
                                levelFile("1 1 1 1 1/2 2 2 2 2", "pattern='1' maxRows='1' ha='8' colors='2'")});
        if (!byTime)
            rig.shooter().say(&rig.spy(), battle::kWantedRows, 5);
        rig.run(500);
        rig.awaitTurn();
        EXPECT_EQ(rig.colors(), "...../11111/22222");
        EXPECT_EQ(rig.outcome(), "");
    }
}

// The shot clears the only row in sight. The two hidden ones then come down by two at once, until
// the top one is the first in sight, and they do so even with addrow off.
TEST(GBS2Game, RefillsAPatternWhoseRowsInSightAreGone) {
    for (const bool addsRows : {true, false}) {
        ShooterRig rig(Second, {formatText(R"(addrow="%d")", addsRows), "",
                                levelFile("1 2 1 2 1/2 3 2 3 2/* * 1 1", "pattern='1' maxRows='1' ha='8' colors='3'")});
        EXPECT_EQ(rig.shoot(1), "...../...../12121/23232") << addsRows;
    }
}

TEST(GBS2Game, ScrollsATallFieldGrowsItAtTheBottomAndSavesThat) {
    ShooterRig rig(Second, {R"(addrow="1" save="1" opt="g" bslst="3")", "",
                            levelFile("* * 1/* * 2/* * 3/* * 4/* * 5/* * 6/* * 7", "kind='2' maxRows='2'")});
    // The mesh is shifted upwards by 21 for each hidden row, hence the sign. Seven rows with two
    // in sight leave five hidden.
    const auto hiddenRows = [&] { return -rig.board().field.mesh().shift() / 21; };
    EXPECT_EQ(hiddenRows(), 5);
    for (const int color : {9, 10, 11})
        rig.shoot(color);
    // Three misses lengthen the column from seven rows to ten, more than the eight that the field
    // began with. Play has scrolled by only one row so far, so four are in sight.
    EXPECT_EQ(rig.board().field.geometry().rows, 11);
    EXPECT_EQ(rig.spy().getParam("vrows"), "10");
    EXPECT_EQ(hiddenRows(), 6);
    const std::string grown = rig.colors();
    // The saved field returns with its grown rows, but the view is set anew to maxRows: 10 - 2 = 8
    // are hidden.
    rig.shooter().start();
    rig.awaitTurn();
    EXPECT_EQ(rig.colors(), grown);
    EXPECT_EQ(hiddenRows(), 8);
    rig.hint(1);
    rig.shoot(1);
    EXPECT_EQ(hiddenRows(), 7);
}

// A shot of colour 1 meets each kind. Kind 8 swallows it and leaves the field as it was. Next to a
// popped group, 2009 becomes a plain 1 and 200D a 1 of kind 7. Kind A clears its row on the side
// away from the shot, so in the third case 4 and 3 go while 2 and 5 stay. A second A in its way
// clears the other side too. 5020 holds on with nothing above it, and 3003 alone outlasts the
// lightning.
TEST(GBS2Game, ItsOwnSpecialBubblesAct) {
    const struct {
        const char* rows;
        const char* level;
        const char* colors;
        const char* kinds;
    } cases[] = {
        {"4 1 2008 1", "", "4121.", "0080."},
        {"4 2009 1 1 200D", "", "41..1", "00..7"},
        {"4 3 200A 2 5", "", "...25/..1..", "...00/..0.."},
        {"4 3 200A 200A 5/* * * * 5020/* * * * 3", "", "...../....5/....3", "...../....0/....0"},
        {"4 3 2 2 5/3 * * 200A 4/* * * * 1", "", "43225/3.1..", "00000/0.0.."},
        {"4 3 1 2 5/1 1 * 200A 4", "kind='2' maxRows='8'", "43.25", "00.00"},
        {"4020 3003 200F Y 5009/* * * * 3", "", ".3...", ".3..."},
    };
    for (const auto& each : cases) {
        ShooterRig rig(Second, {R"(lst="3")", R"(<fpargear vel="900"/><fparlightning tlf="50"/>)",
                                levelFile(each.rows, each.level)});
        rig.spy().take();
        EXPECT_EQ(rig.shoot(1), each.colors) << each.rows;
        EXPECT_EQ(rig.kinds(), each.kinds) << each.rows;
        // The extra steps would bring out a second end of the turn, should one still be pending
        // when the shot is over.
        rig.run(50);
        EXPECT_THAT(strTok(rig.spy().take(), " "), Contains("2:0").Times(1)) << each.rows;
    }
    // Without fpargear's speed the A itself goes but clears nothing of its row.
    EXPECT_EQ(ShooterRig(Second, {"", "", levelFile("4 3 200A 2")}).shoot(1), "43.2./..1..");
}

TEST(GBS2Game, AColourThatVanishesWithAFreedBubbleAlsoDoublesTheScore) {
    ShooterRig rig(Second, {R"(addrow="1")", "", levelFile("3 * 1 1 4/* 2003", "colors='5'")});
    // 2003 hangs only from the 1 in column 2, so the shot makes colours 1 and 2 vanish together.
    // With the next bubble fixed at 3, neither of them lives on in the gun by chance.
    rig.gun().next.color = 3;
    rig.shoot(1);
    EXPECT_EQ(rig.board().record.score, 28);
}

TEST(GBS2Game, LendsPicturesAndEffectsToPredatorsGearsAndLightnings) {
    const auto machine = [](int id) {
        return formatText(R"(<obj id="%d" type="machine" x="-99" res="%d"><st id="idle"/><st id="beg"/></obj>)", id,
                          id);
    };
    // The machines at x = -99 are templates and are drawn as well, so for 53 to 55 one of the
    // pictures counted is the template: 53 is lent once, 54 and 55 twice.
    for (const auto& [rows, image, copies] : {std::tuple{"4 1 2008", 50, 1},
                                              {"4 1 200A", 51, 1},
                                              {"4 1 200F", 53, 2},
                                              {"4 1 200F", 54, 3},
                                              {"4 1 200F", 55, 3}}) {
        ShooterRig rig(Second, {"", R"(<fparpredator tmv="200" cl="50"/><fpargear vel="100" clpl="51" clpr="52"/>
                                <fparlightning tlf="200" effc="53" effi="54" effb="55"/>)",
                                levelFile(rows), machine(53) + machine(54) + machine(55)});
        rig.launch(1);
        // The pictures are there only while the effect runs, so the shot is stopped in that state
        // and not played out.
        ASSERT_TRUE(rig.runUntil([&] { return rig.shooter().is(GBS2Game::State::Anim); }));
        EXPECT_THAT(rig.drawn(image), SizeIs(copies)) << image;
    }
}

// A label's machine and counter, kept off the screen or hidden. The game shows copies of them, so
// a search for picture 50 also finds the template.
const std::string kLabelTemplates = R"(<obj id="6" type="machine" x="-99" res="50"><st id="idle"/><st id="beg"/>
        <obj id="8" type="machine"><st id="first"><init res="52"/></st></obj></obj>
    <obj id="7" type="counter" max="99" vis="0"/>)";

/// The values of the labels' counters, and their places.
std::vector<std::pair<int, GVec2f>> labelCounts(ShooterRig& rig) {
    // Labels and field need time to come to rest, or the places would be those of a movement.
    rig.run(300);
    std::vector<std::pair<int, GVec2f>> counts;
    for (const GCounter* counter : rig.object(rig.kStageId).findByType<GCounter>()) {
        // Copies have ids above the stage's, which leaves out counter 7, the template itself.
        if (counter->id() > rig.kStageId)
            counts.emplace_back(counter->value, counter->position());
    }
    return counts;
}

TEST(GBS2Game, FogClearsForSomeShotsAndItsLabelFollowsIt) {
    ShooterRig rig(Second, {R"(lst="3" x="100" sy="2")", R"(<fparfog num="2" clp="51" eff="6" cnt="7" cntoff="3"/>)",
                            levelFile("1 2 100B 2 1"), kLabelTemplates});
    // Column 2 is at 61, and x adds 100 to it. sy doubles the 13 of the first row to 26.
    EXPECT_THAT(rig.drawn(50), Contains(GVec2f{161, 26}));
    EXPECT_THAT(rig.drawn(52), Contains(GVec2f{161, 26})) << "its part has begun";
    rig.shoot(9);
    EXPECT_THAT(rig.drawn(50), SizeIs(1));
    EXPECT_THAT(rig.drawn(51), SizeIs(1));
    // The label must follow its bubble to row 1, where column 2 is at 100 + 73 and 2 * 34 = 68.
    // cntoff puts the counter 3 lower and is not scaled.
    rig.shooter().say(&rig.spy(), battle::kWantedRows, 3);
    rig.shooter().say(&rig.spy(), battle::kWantedRows, -1);
    EXPECT_THAT(labelCounts(rig), ElementsAre(Pair(2, GVec2f{173, 68 + 3})));
    // The shot that cleared the fog left a count of 2. Each further shot takes one off, and at
    // none the fog and its label are back.
    rig.shoot(10);
    EXPECT_THAT(labelCounts(rig), ElementsAre(Pair(1, _)));
    rig.shoot(11);
    EXPECT_THAT(labelCounts(rig), IsEmpty());
    EXPECT_THAT(rig.drawn(50), Contains(GVec2f{173, 68}));
    EXPECT_THAT(rig.drawn(rig.kKindImage + 11), SizeIs(1));
    rig.shooter().sayToAll(Broadcast::Leave);
    EXPECT_THAT(rig.drawn(50), SizeIs(1));
}

// After each shot aside the fire has moved up into a neighbouring bubble and its count begins
// again at 1. From row 2 it could take column 1 or 2 of row 1, but column 2 holds kind 1, so it
// takes column 1. From the top row it can climb no further and burns out.
TEST(GBS2Game, FireBurnsItsShotsDownAndClimbs) {
    ShooterRig rig(Second, {"", R"(<fparfire num="1" eff="6" cnt="7"/>)", levelFile("1 1 2 1 1/1 3 4001 1 1/* * 500E"),
                            kLabelTemplates});
    rig.shoot(9);
    EXPECT_THAT(labelCounts(rig), ElementsAre(Pair(1, GVec2f{61, 55})));
    const auto shootAside = [&] {
        rig.shoot(10, {13, 50});
        // Three rows of five with two slashes are 17 characters; what the shots pile up below is
        // left out.
        return rig.kinds().substr(0, 17);
    };
    EXPECT_THAT(shootAside(), MatchesRegex("00000/0E100/.{5}"));
    EXPECT_THAT(labelCounts(rig), ElementsAre(Pair(1, GVec2f{49, 34})));
    EXPECT_THAT(shootAside(), StartsWith("00E00/0.100"));
    EXPECT_THAT(shootAside(), StartsWith("00.00/0"));
    EXPECT_THAT(labelCounts(rig), IsEmpty());
}

// The rainbow tries the colours it touches. In the first case it pops four of colour 1, and the
// 3009 beside the 2s keeps its colour, so a trial with 2 has left no trace. Where no group comes
// about it stays as a 2. Where it finds no colour to take, it is given back to the gun, which is
// the second "yes".
TEST(GBS2Game, ARainbowTakesTheBestGroupAndItsTrialsChangeNothing) {
    const struct {
        const char* rows;
        const char* left;
        const char* heard;
    } cases[] = {{"1 1 1 2 2/* * * * 3009", "...22/....3", "yes no 1:0 18:0 1:10004 2:0"},
                 {"4 * 2 3", "4.23./..2..", "yes no 1:0 18:0 2:0"},
                 {"4 * Y", "4.Y..", "yes no 1:0 18:0 yes 2:0"}};
    for (const auto& each : cases) {
        ShooterRig rig(Second, {R"(lst="3" got="1" resrainbow="50")",
                                R"(<bombrainbowsucst obj="3" st="yes"/><bombrainbowfailst obj="3" st="no"/>)",
                                levelFile(each.rows)});
        rig.spy().take();
        // got="1" provides a single rainbow, so the second request fails.
        rig.shooter().state("rainbow");
        rig.shooter().state("rainbow");
        EXPECT_EQ(rig.shoot(8), each.left);
        EXPECT_EQ(rig.spy().take(), each.heard);
        EXPECT_THAT(rig.drawn(50), SizeIs(each.left == std::string("4.Y..") ? 1 : 0));
        rig.shooter().state("gover");
        rig.awaitTurn();
    }
}

TEST(GBS2Game, ThreeBubblesRotateAndMoveUpInTurn) {
    ShooterRig rig(Second, {R"(n3bub="1" nbx="30" nby="320" n3bx="100" n3by="320")", "", levelFile("1 2 3 4 5")});
    EXPECT_EQ(rig.shooter().getParam("n3bub"), "0.00");
    Gun& gun = rig.gun();
    std::tie(gun.current.color, gun.next.color, gun.third.color) = std::tuple(6, 7, 8);
    // The first hint arms the 6 as a mine and the second rotates the three: 7 is now in the gun, 8
    // is next and the mine is third. The shot moves them up, so 8 is in the gun and the mine is
    // next.
    rig.hint(1);
    rig.hint(0);
    EXPECT_THAT(rig.drawn(8), ElementsAre(GVec2f{30, 320}));
    EXPECT_EQ(gun.third.bomb, EBomb::Mine);
    rig.shoot(9);
    EXPECT_EQ(std::pair(gun.current.color, gun.next.bomb), std::pair(8, EBomb::Mine));
}

TEST(GBS2Game, TellsOfTheLastColourAndOfEachNewKindOnce) {
    ShooterRig rig(Second, {R"(newbub="3")", R"(<lstsh obj="3" st="last"/>)", levelFile("1 1003")});
    EXPECT_EQ(rig.spy().take(), "last");
    // Only the first new kind of a level is announced, so 8 is and A is not. Kind 3 was already in
    // the level before these.
    for (const auto& [rows, notice] : {std::pair{"1 2 1008 100A", "8"}, {"1 2 1003", ""}, {"1 2 Y", "0"}}) {
        rig.spy().setParam("newbub", "");
        rig.project.write("levels.xml", levelFile(rows));
        rig.shooter().start();
        rig.awaitTurn();
        EXPECT_EQ(rig.spy().getParam("newbub"), notice);
    }
    EXPECT_EQ(rig.spy().take(), "");
    // Entry n tells whether kind n has been met. Entry 10 is set as well, although A was never
    // announced.
    EXPECT_EQ(rig.options().getPlayerStr("bs1.funcs"), "1,0,0,1,0,0,0,0,1,0,1,0,0,0,0,0,");
}

// Colour 8 has no picture at all and colour 7 none for kind 7. So 7 may appear in a plain level
// but not in one with a 1007, where it could fall to that bubble. Fifty starts make it all but
// certain that each permitted colour turns up.
TEST(GBS2Game, ShufflesOnlyColoursWhoseBubblesWouldBeSeen) {
    for (const auto& [rows, colors] : {std::pair{"1 2 3 4 5", "1234567"}, {"1007 2 3 4 5", "123456"}}) {
        ShooterRig rig(Second, {R"(cmap="1" res8="-1" rest7="-1")", "", levelFile(rows)});
        std::set<int> seen;
        for (int start = 0; start < 50; ++start) {
            rig.shooter().start();
            for (int column = 0; column < kColumns; ++column)
                seen.insert(rig.board().field.at({0, column}).color);
        }
        EXPECT_EQ(joinInts(std::vector(seen.begin(), seen.end()), ""), colors);
    }
}

TEST(GBS2Game, SetsItsBattleUpAndSpendsItsBoosters) {
    ShooterRig rig(
        Second, {R"(lst="3" boostExtraMoves="1" gunk="0.5")", "", levelFile("1", "moves='9' extraMoves='3' time='5'")});
    const auto battle = [&] {
        return rig.spy().getParam("mode") + ' ' + rig.spy().getParam("strturns") + ' ' + rig.spy().getParam("bltime");
    };
    // Moves take precedence over time, so bltime stays empty. The booster adds 3 to the 9 moves
    // for one start and is gone at the next.
    EXPECT_EQ(battle(), "2 12 ");
    EXPECT_EQ(rig.shooter().getParam("gunk"), "1000");
    rig.shooter().start();
    EXPECT_EQ(battle(), "2 9 ");
    rig.project.write("levels.xml", levelFile("1", "time='5'"));
    rig.shooter().start();
    EXPECT_EQ(battle(), "1  5");
}

TEST(GBS2Game, TracksEachGameOnceAndListsThem) {
    ShooterRig rig(Second, {R"(trackFile="track.xml" trackTable="6")", "", levelFile("* * 1 1"),
                            R"(<obj id="6" type="table" w="400" h="300" fn="0" bystr="1"/>)"});
    rig.board().record.gameTime = 61'000;
    rig.shoot(1);
    rig.project.write("levels.xml", levelFile("3 * 1 1", "moves='2'"));
    rig.shooter().start();
    rig.awaitTurn();
    // The level allows two moves. The third shot must neither raise the count to 3 nor add another
    // game to the table.
    for (const int color : {1, 9, 10})
        rig.shoot(color);
    rig.shooter().state("show_stat");
    rig.step(500);
    EXPECT_THAT(
        rig.drawnTexts(),
        MatchesRegex(
            "shoots:@\\S+ 1@\\S+ time_spent:@\\S+ 1m@\\S+ 1s@\\S+ shoots:@\\S+ 2@\\S+ time_spent:@\\S+ [0-9]s@\\S+"));
}

TEST(GBS2Game, PlaysOnWhenItCannotTrack) {
    for (const auto& [name, line] : {std::pair{"../track.xml", "not in the user's folder"},
                                     {"file/track.xml", "save file error"},
                                     {"file", "cannot be read"}}) {
        ShooterRig rig(Second, {formatText(R"(trackFile="%s")", name), "", levelFile("* * 1 1")});
        // With "file" being a file, file/track.xml has no folder to go into, and "file" itself
        // holds no readable XML. It has to be there before the shot that ends the game and causes
        // the tracking.
        rig.host.folder.write("file", "<");
        rig.shoot(1);
        EXPECT_EQ(rig.outcome(), "won");
        EXPECT_THAT(rig.log.errors, HasSubstr(line));
    }
}

TEST(GBS2Game, ItsStatesWithoutATriggerLeadWhereTheyShould) {
    using State = GBS2Game::State;
    for (const auto& [from, steps, to] : {std::tuple{State::Attract, 300, State::Restart},
                                          {State::Restart, 1, State::FieldAppear},
                                          {State::WindUp, 9, State::FBubMove},
                                          {State::Throw, 1, State::FBubMove},
                                          {State::ShotPrepare, 6, State::FBubMove}}) {
        ShooterRig rig(Second, {"", "", levelFile("1")});
        rig.shooter().state(from);
        // One step short of the number the state must still hold, so both too early and too late a
        // change is caught.
        rig.run(steps - 1);
        EXPECT_TRUE(rig.shooter().is(from));
        rig.run(1);
        EXPECT_TRUE(rig.shooter().is(to));
        rig.awaitTurn();
    }
}

TEST(GBS2Hint, LinesUpTheButtonsThatTheGameHasUseFor) {
    ShooterRig rig(Second, {"", "", levelFile("1 1008"),
                            R"(<obj id="6" type="bs2hint" z="-1" bs="1" stub1="10" stub2="11" stub3="12" stub5="13"
                                btnmine="14" btncolor="15" btnnail="16" btnpredator="17"/>
                            <obj id="10" type="image" x="10"/><obj id="11" type="image" x="20"/>
                            <obj id="12" type="image" x="30"/><obj id="13" type="image" x="40"/>
                            <obj id="14" type="image"/><obj id="15" type="image"/><obj id="16" type="image"/>
                            <obj id="17" type="image"/>)"});
    // The level has a kind 8 but gives button 16 no use, so 16 keeps its place and 17 moves up to
    // the third stub. The fourth stub is left over and stays visible.
    EXPECT_THAT((std::vector{rig.object(14).x, rig.object(15).x, rig.object(16).x, rig.object(17).x}),
                ElementsAre(10, 20, 0, 30));
    EXPECT_FALSE(rig.object(12).visible);
    EXPECT_TRUE(rig.object(13).visible);
    // init() puts the button back to its own x, and the next step has to line it up again.
    rig.object(15).init();
    rig.run(1);
    EXPECT_EQ(rig.object(15).x, 20) << "after a script has set something";
    rig.object(11).alHor = Pin::End;
    const auto profile = std::make_shared<GData>("dev");
    profile->setAttr("auto", "1");
    rig.game().player().settings.devices = {profile};
    rig.game().resize(1600, 1200);
    rig.run(1);
    EXPECT_EQ(rig.object(15).x, rig.object(11).x) << "in another window";
    EXPECT_NE(rig.object(15).x, 20);
}

} // namespace

} // namespace tessarine::viewer::bubbles
