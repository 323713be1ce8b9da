/*
 * Checks that a fight with a monster goes on as it was left, and that a new one begins with a
 * fresh board and all its turns. Arena builds a scene in which a board, a battle and a list of
 * monsters are tied together by their ids; enter goes to a monster by way of the map, fight uses
 * up turns, and look returns the turns left with a text of all that is drawn. Comparing two such
 * looks shows whether it is the same fight. Most tests run over the kinds of boards in kFought,
 * while others build smaller scenes for energy, time limits and healing.
 */
#include "tests/support/economy/EconomyRig.h"
#include "viewer/games/match3/battle/GMatchBattle.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using Rig = EconomyRig;

constexpr int kGame = 11;
constexpr int kBattle = 12;
constexpr int kTurns = 40;

// The leading space matters: these texts are appended right after another attribute.
const std::string kTokens = R"( cols="9" rows="9" w="90" h="90" listener="12")";
const std::string kBubbles =
    R"( w="800" h="600" fbx="67" fby="300" addrow="0" bw="20" bh="18" br="10" lst="12" opt="game" res1="1" res2="2" res3="3")";
const std::string kColours = R"(<bres col="1" res="1"/><bres col="2" res="2"/><bres col="3" res="3"/>)";

/// A game that is kept between visits or saves itself, and what is done to its board.
struct Fought {
    std::string attributes;
    std::string children = {};
    // Without a move only the battle's turns are used up, and the board is left alone.
    const char* move = nullptr;
};

// Built at start-up from the strings above, which have to stay defined before it in this file.
const Fought kFought[] = {
    {R"(memo="1" type="match")" + kTokens},
    {R"(memo="1" type="bejewelled")" + kTokens},
    {R"(memo="1" type="collapse")" + kTokens},
    {R"(memo="1" type="match10")" + kTokens},
    {R"(memo="1" type="bs")" + kBubbles, kColours},
    {R"(save="1" type="bs")" + kBubbles, kColours},
    {R"(memo="1" type="bs2")" + kBubbles, kColours},
    {R"(save="1" type="bs2")" + kBubbles, kColours},
    {R"(memo="1" type="gemslider" res="1" color_1_res="2" color_2_res="3" btl="12" level_file="gems.xml")",
     {},
     "remove_color"},
    {R"(memo="1" type="memory" x="200" y="120" rows="4" cols="4" modmv="40" battle="12")",
     R"(<memoClassicPars bg="1" pict0="2"/>)", "match_pair"},
    {R"(load="1" type="puzzle" res="1" cols="4" rows="3" w="100" h="100" battle="12" scCnt="13")", {}, "swap"},
    {R"(memo="1" type="words" x="200" y="200" w="200" h="100" mletter="14" levels_file="words.xml" cell1="1" cell2="2"
        state="restart" battle="12")",
     R"(<lib path="lib.xml"/>)", "hint_word"},
};

int turnsLeft(Rig& rig) {
    return rig.object(kBattle).as<IBattle>()->turnsLeft();
}

void useHalfOfTheTurns(Rig& rig) {
    // The battle is told of the removals and the ends of turns directly, so this works alike for
    // each kind of board and even without one.
    for (int turn = 0; turn < kTurns / 2; ++turn) {
        rig.object(kBattle).say(nullptr, battle::kRemoval, 0);
        rig.object(kBattle).say(nullptr, battle::kTurnEnded, 0);
    }
}

/// The texts that are the monsters' names.
constexpr int kTroll = 5;
constexpr int kOgre = 6;

struct Arena : Rig {
    Arena(const Fought& game, std::initializer_list<int> monsters, int screen = kOtherScreenId)
        : Rig(sceneOf(game, monsters, screen)) {
        // The files are written once the rig exists and before a test enters a fight; their names
        // are those in the attributes of kFought.
        project.write("gems.xml", R"(<levels><level id="0" scols="4" srows="4" steps_to_drop="9" drop_amount="1">
            <field>100 110 100 120 111 1E0 100 120 100 100 100 120 120 110 100 100</field></level></levels>)");
        project.write("words.xml", R"(<a><level id="1" w="4" h="2"><field>1111 2222</field></level></a>)");
        project.write("lib.xml", "<lib>cats dogs hams pins abcd efgh ijkl mnop</lib>");
    }

    /// Without a screen of their own they are fought on the map's.
    static Scene sceneOf(const Fought& game, std::initializer_list<int> monsters, int screen = kOtherScreenId) {
        // A monster's place in the list is the index that monster_play takes, while its name tells
        // which monster it is. The update test relies on this difference.
        std::string rows;
        for (const int name : monsters)
            rows +=
                formatText(R"(<monster name="%d" mbattle="12" match="11" scr="%d"><slevel/></monster>)", name, screen);
        Scene scene{.economy = {R"(maxEn="50")", rows}};
        (screen == kOtherScreenId ? scene.elsewhere : scene.others) =
            formatText(R"(<obj id="14" type="machine" vis="0"><st id="init"/></obj>
                <obj id="11" %s>%s</obj><obj id="12" type="matchbattle" match="11" memo="1" mode="2" strturns="40"/>
                <obj id="13" type="counter" fn="0" max="999"/>)",
                       game.attributes.c_str(), game.children.c_str());
        return scene;
    }

    /// Comes from the map to the fight with a monster, and looks.
    std::pair<int, std::string> enter(int monster) {
        // Going to the map first makes each entry a real return, even if the fight is on screen
        // already.
        engine().navigation.nextScreenId = kScreenId;
        arrive();
        run("monster_play", monster);
        arrive();
        return look();
    }

    /// Gives the turns that are left, and all that is seen.
    std::pair<int, std::string> look() {
        // Three seconds let the board come to rest, so that two looks at the same fight can be
        // equal.
        step(3000);
        std::string seen;
        for (const auto& quads : {media.drawnImages(), media.drawnRects()}) {
            for (const DrawnQuad& quad : quads)
                seen += formatText("%d.%d at %.0f,%.0f in %x\n", quad.clip, quad.frame, quad.corners[0].x,
                                   quad.corners[0].y, quad.colors.topLeft.argb());
        }
        return {turnsLeft(*this), seen + drawnTexts()};
    }

    void fight(const Fought& game) {
        // The move changes the picture as well, so that a board that was not kept can be told from
        // one that was.
        if (game.move)
            object(kGame).state(game.move);
        useHalfOfTheTurns(*this);
    }
};

TEST(Fights, GoOnAsTheyWereLeftUntilTheyHaveEnded) {
    // Some boards make a turn of what matches from the start.
    const auto isNew = Ge(kTurns - 2);
    for (const Fought& game : kFought) {
        SCOPED_TRACE(game.attributes);
        Arena arena(game, {kTroll, kOgre});
        // The empty entry has to be last: it leaves the first monster's fight open, and the check
        // for a new fight at the top of the loop would fail after it.
        for (const char* end : {"monster_completed", "monster_failed", "monster_removed", ""}) {
            EXPECT_THAT(arena.enter(0).first, isNew);
            arena.fight(game);
            const auto left = arena.enter(0);
            // At most 20 turns are left, as a move on the board may have taken some besides the 20
            // used. The fight is entered once more and has to look the same.
            EXPECT_THAT(left, FieldsAre(Le(kTurns / 2), arena.enter(0).second));
            if (*end)
                arena.run(end, 0);
            // After an end the same monster is met anew. Without one the other monster is entered,
            // which must not inherit the open fight.
            EXPECT_THAT(arena.enter(*end ? 0 : 1), FieldsAre(isNew, Ne(left.second))) << end;
        }
    }
}

TEST(Fights, BeginAnewAfterPractice) {
    for (const Fought& game : kFought) {
        SCOPED_TRACE(game.attributes);
        Arena arena(game, {kTroll});
        // The screen is entered without monster_play, so the turns used here belong to no
        // monster's fight.
        arena.engine().navigation.nextScreenId = Rig::kOtherScreenId;
        arena.arrive();
        arena.fight(game);
        EXPECT_THAT(arena.enter(0).first, Ge(kTurns - 2));
    }
}

TEST(Fights, BeginAnewAfterThatOfAnotherMonsterOnWhoseScreenTheGameWasStarted) {
    Arena arena(kFought[1], {kTroll, kOgre});
    // The game starts right on this screen and the turns are used without monster_play, so the
    // state left behind must not pass to monster 1.
    arena.launch.screen = 1;
    arena.restart();
    arena.step(1500);
    arena.fight(kFought[1]);
    EXPECT_THAT(arena.enter(1).first, Ge(kTurns - 2));
}

TEST(Fights, OnTheMapBeginAtOnceAndOutlastALookElsewhere) {
    for (const Fought& game : kFought) {
        SCOPED_TRACE(game.attributes);
        Arena arena(game, {kTroll, kOgre}, kNoId);
        std::string former;
        // The first fight is left open when the second begins. The second must have its own turns
        // and a picture unlike the first one's.
        for (const int monster : {0, 1}) {
            arena.run("monster_play", monster);
            EXPECT_THAT(arena.look(), FieldsAre(Ge(kTurns - 2), Ne(former)));
            arena.fight(game);
            // One more look gives the move time to finish, so that the picture kept next is at
            // rest.
            arena.look();
            const auto left = arena.look();
            arena.revisit();
            EXPECT_EQ(arena.look(), left);
            former = left.second;
        }
    }
}

TEST(Fights, OnTheMapCostEnergyThatItsCounterNoLongerShows) {
    Rig rig({.economy = {R"(maxEn="50" tmEn="5000" cntEn="30")", R"(<monster btl="40"><slevel en="20"/></monster>)"},
             .others = R"(<obj id="30" type="counter" max="999"/><obj id="40" type="matchbattle"/>)"});
    rig.run("energy", -10);
    rig.run("monster_play", 0);
    rig.step(100);
    // 50 less 10 less the 20 that the fight costs. The counter shows the cost as soon as the fight
    // begins.
    EXPECT_EQ(rig.shown(30), 20);
    for (int second = 0; second < 6; ++second)
        rig.step(1000);
    // A unit takes 5 seconds, so one has come back after 6.1 seconds. The whole test lasts 6.7
    // seconds and so does not reach a second one.
    EXPECT_EQ(rig.shown(30), 21) << "once some has come back";
    rig.run("monster_completed", 0);
    rig.step(500);
    // Ending the fight must not take the 20 from the counter a second time.
    EXPECT_EQ(rig.shown(30), 21);
    rig.run("monster_play", 0);
    rig.restart();
    rig.step(100);
    // The second fight was begun but not ended, so after the restart its 20 are no longer held
    // back.
    EXPECT_EQ(rig.shown(30), 21) << "as the fight may never be ended";
}

TEST(Fights, OnTheMapHaveTheTurnsOfTheirGamesLevel) {
    const Fought puzzle{R"(load="1" type="puzzle" res="1" w="100" h="100" battle="12" lvlfile="puzzle.xml")"};
    Arena arena(puzzle, {kTroll, kOgre}, kNoId);
    arena.project.write("puzzle.xml", R"(<a><level id="0" cols="4" rows="3" turns="30"/></a>)");
    for (const int monster : {0, 1}) {
        arena.run("monster_play", monster);
        // The level's 30 turns take the place of the 40 that the battle itself is given.
        EXPECT_EQ(arena.look().first, 30);
        arena.object(kGame).state("swap");
        useHalfOfTheTurns(arena);
        arena.look();
    }
    arena.run("monster_play", 0);
    // The first monster's fight goes on: of 30 turns the swap took one and the loop 20.
    EXPECT_EQ(arena.look().first, 9);
}

TEST(Fights, OnTheMapKeepTheirMonsterWhenThePlayerLooksAtAnother) {
    Rig rig({.economy = {R"(maxEn="50")", R"(<monster mbattle="12"><slevel ehp="1000" begehp="900"/></monster>
                                             <monster mbattle="12"><slevel ehp="3000" begehp="2800"/></monster>)"},
             .others = R"(<obj id="12" type="matchbattle" memo="1" eshields="0"/>)"});
    const auto hitPoints = [&rig] { return rig.object<GMatchBattle>(kBattle).duel().enemy.hitPoints.value; };
    rig.run("monster_play", 0);
    rig.command(kBattle, "bonusdmg1");
    const int left = hitPoints();
    EXPECT_LT(left, 900);
    // This only selects the other monster and starts no fight. Its 2800 hit points would show at
    // once if the battle took them over.
    rig.run("monster", 1);
    rig.revisit();
    EXPECT_EQ(hitPoints(), left);
}

TEST(Fights, BeginWithAllTurnsOnTheMapToo) {
    Rig rig({.economy = {R"(maxEn="50")",
                         R"(<monster mbattle="12"><slevel/></monster><monster mbattle="12"><slevel/></monster>)"},
             .others = R"(<obj id="12" type="matchbattle" mode="2" strturns="40"/>)"});
    for (const int monster : {0, 1}) {
        rig.run("monster_play", monster);
        // Nothing is kept here, so the 20 turns used against the first monster must not be missing
        // for the second.
        EXPECT_EQ(turnsLeft(rig), kTurns);
        useHalfOfTheTurns(rig);
    }
}

TEST(Fights, RunAgainstTheTimeOnceMoreWhereTheLastOneWasLost) {
    Rig rig({.economy = {R"(maxEn="50")", formatText(R"(<monster mbattle="12" match="11" scr="%d"><slevel/></monster>)",
                                                     Rig::kOtherScreenId)},
             .elsewhere = R"(<obj id="11" type="bejewelled" memo="1" cols="9" rows="9" w="90" h="90" listener="12"/>
                 <obj id="12" type="matchbattle" match="11" memo="1" mode="1" bltime="6"/>)"});
    // The limit is 6 seconds: the battle still runs after 3 and has stopped after 12. In the
    // second round it would be stopped at the first check already if the used-up time had been
    // kept.
    for (int fight = 0; fight < 2; ++fight) {
        rig.run("monster_play", 0);
        rig.arrive();
        rig.step(3000);
        EXPECT_EQ(rig.stateOf(kBattle), "resume");
        rig.step(9000);
        EXPECT_EQ(rig.stateOf(kBattle), "pause");
        rig.run("monster_failed", 0);
    }
}

TEST(Fights, LetEachMonsterHealAtItsOwnPace) {
    Rig rig({.economy = {R"(maxEn="50")", R"(<monster mbattle="12"><slevel begehp="100" eregen="200"/></monster>
                                             <monster mbattle="12"><slevel begehp="100" eregen="9000"/></monster>)"},
             .others = R"(<obj id="12" type="matchbattle" eshields="0" vdmg1="100"/>)"});
    const auto hitPoints = [&rig] { return rig.object<GMatchBattle>(kBattle).duel().enemy.hitPoints.value; };
    rig.run("monster_play", 0);
    rig.command(kBattle, "bonusdmg1");
    // The blow of 100 takes all the hit points, so the next monster must get its own 100 and not
    // this zero.
    EXPECT_EQ(hitPoints(), 0);
    rig.run("monster_play", 1);
    rig.command(kBattle, "resume");
    rig.step(8000);
    // 8 seconds are less than the second monster's 9000 ms, so nothing may have healed yet. At the
    // first one's pace of 200 ms healing would have begun long before.
    EXPECT_EQ(hitPoints(), 100);
}

TEST(Fights, GoOnAfterAnUpdateThatMovesTheirMonster) {
    for (const Fought& game : kFought) {
        // This leaves the boards whose attributes begin with save or load.
        if (game.attributes.starts_with("memo"))
            continue;
        SCOPED_TRACE(game.attributes);
        Arena arena(game, {kTroll});
        arena.enter(0);
        arena.fight(game);
        const auto left = arena.enter(0);
        // The troll moves from index 0 to 1 because the ogre is put before it. The fight has to
        // follow the monster and not the index.
        arena.update(Arena::sceneOf(game, {kOgre, kTroll}));
        EXPECT_EQ(arena.enter(1), left);
        // The ogre now stands where the troll was and must start with all 40 turns and a board of
        // its own.
        EXPECT_THAT(arena.enter(0), FieldsAre(kTurns, Ne(left.second)));
    }
}

} // namespace
} // namespace tessarine::viewer
