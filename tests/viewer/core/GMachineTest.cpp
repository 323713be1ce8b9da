/*
 * Runs state machines in small scenes written as XML and checks the states, positions and sounds
 * that result. A test builds a rig from a scene, sends it clicks, drags or steps of time in
 * milliseconds, and then looks objects up by id. Where machine() supplies the scene, the outcome
 * is the state that object 1 ends in: "yes", "no", or still "run" if no command led away. The
 * later tests also leave and re-enter the screen, or restart the game, to see what a machine
 * keeps, and judge that mostly by the sounds that are heard.
 */
#include "viewer/core/script/GMachine.h"
#include "tests/support/viewer/GameVariants.h"
#include "tests/support/viewer/Revisit.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// The machine 1 with these commands as its first state, and the states "yes" and "no".
std::string machine(const std::string& commands) {
    // The attributes n and word are what the conditions and switches below compare, so changing
    // them changes the expected states.
    return R"(<obj id="1" type="machine" w="50" h="50" n="10" word="pear"><st id="run">)" + commands +
           R"(</st><st id="yes"/><st id="no"/></obj>)";
}

TEST(GMachine, PlaysTheCoinScript) {
    GameRig rig;
    SmallestGame{.objects = kCoinScript}.writeTo(rig.project);
    ASSERT_TRUE(rig.start());
    for (int taken = 1; taken <= 3; ++taken) {
        EXPECT_EQ(rig.stateOf(12), "idle");
        rig.click(510, 260);
        rig.step(200);
        EXPECT_EQ(rig.object(12).y, 210);
        EXPECT_EQ(rig.object(12).alpha(), 0.5F);
        EXPECT_EQ(rig.object(20).x, 100 * taken);
        // By the middle of the third round object 20 has already moved by 300, yet the screen
        // changes only after that round has ended.
        EXPECT_EQ(rig.screenId(), SmallestGame::kFirstScreen);
        rig.step(200);
    }
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), SmallestGame::kSecondScreen);
    EXPECT_THAT(rig.media.sounds.playedIds(), ElementsAre(7, 7, 7));
}

TEST(GMachine, InstantCommandsChooseTheNextState) {
    // Commands run in order, and the first one that changes the state ends the list: a set to
    // "yes" is not undone by the init after it. A parameter that is missing equals 0, dividing by
    // 0 leaves the value at 10, and 10 / 4 compares equal to 2.5. Words compare by alphabet, so
    // "pear" is not above "plum" and the machine stays in "run". Object 77 does not exist: a set
    // on it still follows its go, and a test of its state is false unless negated. Unknown
    // commands and states are passed over.
    const std::pair<const char*, const char*> cases[] = {
        {R"(<if par="n" op=">" val="9" go="yes"/>)", "yes"},
        {R"(<if par="word" op=">" val="plum" go="yes"/>)", "run"},
        {R"(<if par="missing" val="0" go="yes"/>)", "yes"},
        {R"(<if st="run" not="1" go="yes"/><init go="no"/>)", "no"},
        {R"(<set obj="-2" par="a.b" par2="n"/><set obj="-2" par="a.b" op="/" val="4"/><if par="a.b" val="2.5" go="yes"/>)",
         "yes"},
        {R"(<set obj="-2" par="n" op="/" val="0"/><if par="n" val="10" go="yes"/>)", "yes"},
        {R"(<set obj="-2" par="a" val="0.1"/><set obj="-2" par="a" op="+" val="0.2"/><if par="a" val="0.3" go="yes"/>)",
         "yes"},
        {R"(<set obj="77" st="a" go="yes"/>)", "yes"},
        {R"(<if obj="77" st="a" go="no"/><if obj="77" st="a" not="1" go="yes"/>)", "yes"},
        {R"(<if par="n" op="=" val="10,0" go="yes"/>)", "yes"},
        {R"(<if obj="-1" par="n" par2="n" obj2="-1" go="yes"/>)", "yes"},
        {R"(<set obj="-2" par="al" val="0,5"/><if par="al" val="0.5" go="yes"/>)", "yes"},
        {R"(<switch par="n" cases="1:no, 10:yes" go="no"/>)", "yes"},
        {R"(<switch obj="-1" par="n" cases="10:yes" go="no"/>)", "yes"},
        {R"(<switch par="word" cases="fig:yes" go="no"/>)", "no"},
        {R"(<set obj="-2" st="yes"/><init go="no"/>)", "yes"},
        {R"(<dance/><set obj="77" st="a"/><init go="nowhere"/><spline key="1,2" go="yes"/>)", "yes"},
    };
    for (const auto& [commands, expected] : cases)
        EXPECT_EQ(SceneRig(machine(commands)).stateOf(1), expected) << commands;
}

TEST(GMachine, MovesArePartlyDoneHalfwayAndExactAtTheEnd) {
    // The phys move starts from rest, so half the time covers a quarter of the way: 80 * 0.25 =
    // 20. All three waits run out within the second step; the go that comes first in the list
    // wins, not the one with the shortest time.
    const std::tuple<const char*, GVec2f, GVec2f> cases[] = {
        {R"(<move tx="80" dy="-8" tm="100" go="yes"/>)", {40, -4}, {80, -8}},
        {R"(<phys tx="80" tm="100" go="yes"/>)", {20, 0}, {80, 0}},
        {R"(<spline key="0,0,30,0,30,30" tm="100" go="yes"/>)", {30, 0}, {30, 30}},
        {R"(<wait tm="100"/><wait tm="95" go="yes"/><wait tm="91" go="no"/>)", {}, {}},
    };
    for (const auto& [commands, halfway, end] : cases) {
        SceneRig rig(machine(commands));
        rig.step(50);
        EXPECT_EQ(rig.object(1).position(), halfway) << commands;
        EXPECT_TRUE(rig.object<GMachine>(1).running);
        rig.step(50);
        EXPECT_EQ(rig.object(1).position(), end) << commands;
        EXPECT_EQ(rig.stateOf(1), "yes") << commands;
        EXPECT_FALSE(rig.object<GMachine>(1).running);
    }
}

TEST(GMachine, FollowsAPathAtAnEvenSpeed) {
    // A step of 200 is 1/45 of the 9000, so 12 per step means a path about 540 long. The 41 steps
    // take 8200 in all, which keeps the machine short of the end, where its speed would drop.
    SceneRig rig(machine(R"(<spline key="-330,-10,-410,90,-300,190,-250,80,-330,-10" tm="9000"/>)"));
    rig.step(200);
    for (int i = 0; i < 40; ++i) {
        const GVec2f from = rig.object(1).position();
        rig.step(200);
        EXPECT_NEAR((rig.object(1).position() - from).length(), 12, 0.5) << i;
    }
}

TEST(GMachine, PlaysAClipOnceAndOnlyWhileVisible) {
    SceneRig rig;
    rig.media.addImage(3, 8, 8, {.frames = 4, .fps = 10, .loop = true});
    rig.load(machine(R"(<play res="3" mus="5" go="yes"/>)"));
    EXPECT_EQ(rig.media.sounds.music, 5);
    // Four frames at 10 per second last 400, and 250 falls into frame 2. The 500 spent hidden do
    // not count, so 250 + 140 = 390 is still too early and the next 10 complete the clip. It stops
    // on its last frame although the image itself is marked as looping.
    rig.step(250);
    EXPECT_EQ(rig.media.drawnImages().at(0).frame, 2);
    rig.object(1).visible = false;
    rig.step(500);
    rig.object(1).visible = true;
    rig.step(140);
    EXPECT_EQ(rig.stateOf(1), "run");
    rig.step(10);
    EXPECT_EQ(rig.stateOf(1), "yes");
    EXPECT_EQ(rig.object(1).clip.frame(), 3);
}

TEST(GMachine, IsDraggedWithinItsLimitsAlsoUnderOtherObjects) {
    SceneRig rig(machine(R"(<drag piv="0" x2="300" go="yes"/>)") +
                 R"(<obj id="2" type="image" x="100" w="500" h="500"/>)");
    rig.press(10, 10);
    rig.dragTo(210, 110);
    rig.dragTo(400, 130);
    rig.release(400, 130);
    // With piv="0" the limit holds for the point that was grabbed: it stops at 300, and as it lies
    // 10 inside the object, the object stops at 290. Vertically nothing limits it, so 130 - 10 =
    // 120. Object 2 covers the pointer on the way and must not break off the drag.
    EXPECT_EQ(rig.object(1).position(), (GVec2f{290, 120}));
    EXPECT_EQ(rig.stateOf(1), "yes");
}

TEST(GMachine, IsNotDroppedOnceItWasHidden) {
    SceneRig rig(
        R"(<obj id="1" type="machine" w="40" h="40"><st id="lies"><drag go="dropped"/></st><st id="dropped"/></obj>)");
    rig.press(20, 20);
    rig.dragTo(80, 20);
    // Hiding the object ends the drag at once, so the release that follows has nothing left to
    // drop and the go is not taken.
    rig.object(1).giveParam("vis", "0");
    rig.release(80, 20);
    rig.step();
    EXPECT_EQ(rig.stateOf(1), "lies");
}

TEST(GMachine, TheLimitsOfADragAreAsFarAwayAsAPinTakesIt) {
    SceneRig rig(machine(R"(<drag x1="50" x2="200"/>)"));
    rig.object(1).setPinOffset({100, 0});
    rig.press(110, 10);
    // The pin offset of 100 shifts both limits, 200 to 300 and 50 to 150. Here the object's own
    // position is limited, not the grabbed point.
    for (const auto& [pointer, x] : {std::pair{700.0F, 300.0F}, {10.0F, 150.0F}}) {
        rig.dragTo(pointer, 10);
        EXPECT_EQ(rig.object(1).x, x);
    }
}

TEST(GMachine, StopsAtTheLimitOfAQuickStroke) {
    const std::pair<const char*, GVec2f> cases[] = {{R"(x1="0" x2="200" y1="0" y2="150")", {200, 150}},
                                                    {R"(x1="0" x2="200" y1="0" y2="0")", {200, 0}},
                                                    {R"(x1="0" x2="0" y1="0" y2="0")", {0, 0}}};
    for (const auto& [limits, end] : cases) {
        SceneRig rig(machine(std::string("<drag obj=\"2\" st=\"count\" ") + limits + "/>") + SceneRig::tally(2));
        rig.press(10, 10);
        // The first stroke overshoots every limit in one jump and must still land exactly on them.
        // The second goes 10 further but moves nothing, so the tally stays at 1, or at 0 where the
        // limits leave no room at all.
        for (const int step : {0, 10})
            rig.dragTo(500.0F + static_cast<float>(step), 400);
        EXPECT_EQ(rig.object(1).position(), end) << limits;
        EXPECT_EQ(rig.object(2).x, end.x > 0) << "it tells of steps only";
    }
}

TEST(GMachine, OneWithoutAPictureTakesNoClick) {
    SceneRig rig(R"(<obj id="1" type="button" w="50" h="50"/><obj id="2" type="machine" x="20" y="20"/>)");
    rig.press(20, 20);
    EXPECT_EQ(rig.engine().press.touched(), &rig.object(1));
}

TEST(GMachine, KeepsAClickOnWhatItHoldsThoughThatPassesOn) {
    SceneRig rig;
    rig.media.addImage(7, 50, 50);
    rig.load(
        R"(<obj id="3" type="button" w="50" h="50"/><obj id="1" type="machine"><st id="waits"><click go="heard"/></st>
        <st id="heard"/><obj id="2" type="image" res="7" passClk="2"/></obj>)");
    rig.click(80, 25);
    EXPECT_EQ(rig.stateOf(1), "waits");
    rig.click(25, 25);
    EXPECT_EQ(rig.stateOf(1), "heard");
    // While the machine waits for a click, a click on its child image counts as its own, and the
    // button underneath hears nothing in spite of passClk.
    EXPECT_EQ(rig.stateOf(3), "up");
    rig.press(25, 25);
    EXPECT_EQ(rig.stateOf(3), "dn") << "it waits for no click now";
}

TEST(GMachine, AWindowThatWasDesignedUnseenIsClosedUntilItFadesIn) {
    SceneRig rig(R"(<obj id="1" type="button" w="100" h="100"><nst obj="11" st="count"/></obj>
        <obj id="2" type="mwindow" iswindow="1" al="0" w="100" h="100"><st id="closed"/>
            <st id="open"><move al="1" tm="200"/></st><st id="close"><move al="0" tm="200"/></st>
            <obj id="3" type="button" w="100" h="100"><nst obj="12" st="count"/></obj></obj>)" +
                 SceneRig::tally(11) + SceneRig::tally(12));
    // The tallies are never reset, so each pair is a running total: object 11 counts clicks that
    // reach the button below the window, object 12 those that the window's own button takes.
    const auto clicks = [&] {
        rig.click(50, 50);
        rig.step(500);
        return std::pair(rig.object(11).x, rig.object(12).x);
    };
    EXPECT_EQ(clicks(), std::pair(1.F, 0.F));
    rig.object(2).state("open");
    rig.step(500);
    EXPECT_EQ(clicks(), std::pair(1.F, 1.F));
    rig.object(2).state("close");
    rig.step(500);
    EXPECT_EQ(clicks(), std::pair(2.F, 1.F));
}

TEST(GMachine, ALoopThatIsKeptGoesOnAtTheNextVisitUnlessItWasStopped) {
    SceneRig rig(R"(<obj id="1" type="machine" memo="1"><st id="a"><play snd="2" loop="1"/></st></obj>
        <obj id="2" type="machine" memo="1"><st id="a"><play snd="3" loop="1"/><play snd="4"/></st></obj>)");
    rig.media.sounds.stopSoundById(3);
    EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(2, 4));
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    // Leaving the screen silences the loop but lets the one-shot sound 4 play on. On return only
    // sound 2 resumes, because sound 3 had been stopped by its id before the screen was left.
    EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(4));
    ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(2, 4));
    rig.object(1).destroy();
    EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(4));
}

TEST(GMachine, AKeptLoopThatAnotherScreenSetsOffIsHeardWhereTheMachineIs) {
    for (const char* global : {"", "gl=\"1\""}) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="machine" memo="1"><st id="cold"/>
            <st id="burn"><play snd="5" loop="1"/></st></obj>)");
        // The attribute has to be in the layout before the game starts again, since it decides
        // whether the machine's loop is heard from another screen.
        rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), "<scr id=\"1000001\"",
                                                      std::string("<scr id=\"1000001\" ") + global));
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId) && rig.start());
        // The second round enters "burn" again after the loop has already been heard and left
        // once, so a kept loop must neither leak into the other screen nor be lost.
        for (const char* when : {"before the first visit", "later"}) {
            rig.object(1).state("burn");
            EXPECT_EQ(rig.media.sounds.heard().size(), *global ? 1 : 0) << global << when;
            ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
            EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(5)) << global << when;
            ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        }
    }
}

TEST(GMachine, TheMusicThatIsKeptIsHeardAgainUnlessAnotherHasChangedIt) {
    constexpr int kMap = 3;
    // What returns is the last wish of the kept machines. "idle" leaves music 2 in force, "fight"
    // replaces it by 5, and after "silence" there is nothing to bring back, so the map's music
    // plays on.
    for (const auto& [last, heard] : {std::pair{"idle", 2}, {"fight", 5}, {"silence", kMap}}) {
        SceneRig rig(R"(<obj id="1" type="machine" memo="1"><st id="a"><play mus="2" loop="1"/></st></obj>
            <obj id="2" type="machine" memo="1"><st id="idle"/><st id="fight"><play mus="5" loop="1"/></st>
                <st id="silence"><play mus="0" stop="1"/></st></obj>
            <obj id="3" type="machine"><st id="idle"/><st id="map"><play mus="3" loop="1"/></st></obj>)");
        rig.object(2).state(last);
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        rig.object(3).state("map");
        EXPECT_EQ(rig.media.sounds.music, kMap);
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(rig.media.sounds.music, heard) << last;
    }
}

TEST(GMachine, LoopingMusicGoesOnWhenItIsAskedForAgain) {
    SceneRig rig(R"(<obj id="1" type="machine"><st id="idle"/><st id="on"><play mus="5" loop="1"/></st>
        <st id="once"><play mus="5"/></st><st id="off"><play mus="0" stop="1"/></st></obj>)");
    int step = 0;
    // The count rises only when music begins anew. Asking for the same loop after a revisit keeps
    // it at 1, stopping adds nothing, and "on" after that makes 2. Playing the same music without
    // a loop begins it again, as does going back to the loop.
    for (const auto& [state, begun] : {std::pair{"on", 1}, {"on", 1}, {"off", 1}, {"on", 2}, {"once", 3}, {"on", 4}}) {
        ASSERT_TRUE(revisit(rig));
        rig.object(1).state(state);
        EXPECT_EQ(rig.media.sounds.musicBegun, begun) << ++step << ' ' << state;
    }
}

TEST(GMachine, ALoopIsHeardOnceThoughItsStateIsEnteredAgain) {
    // The two states hand over to each other every 10 and both want the same loop, so it must be
    // taken over and not started a second time.
    SceneRig rig(R"(<obj id="1" type="machine"><st id="right"><play snd="5" loop="1"/><wait tm="10" go="left"/></st>
        <st id="left"><play snd="5" loop="1"/><wait tm="10" go="right"/></st></obj>)");
    rig.step(50);
    EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(5));
}

TEST(GMachine, SaysOneThingAtATime) {
    SceneRig rig(R"(<obj id="1" type="machine"><st id="hello"><play snd="5" voice="7"/></st>
        <st id="bye"><play voice="8"/></st></obj><obj id="2" type="machine"><st id="other"><play voice="9"/></st></obj>)");
    EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(5, 7, 9));
    for (int times = 0; times < 2; ++times) {
        rig.object(1).state("bye");
        // Voice 8 replaces only voice 7 of the same machine; the effect 5 and the other machine's
        // voice 9 go on. Entering the state a second time must not add a second 8.
        EXPECT_THAT(rig.media.sounds.heard(), ElementsAre(5, 9, 8));
    }
}

TEST(GMachine, SaysTheRestAtTheNextVisitWhereItIsStillWaiting) {
    // A wait or a click keeps the state unfinished, so its voice is taken up again on return.
    // Without either, the state has nothing left to wait for and the voice is dropped. A change to
    // "b" while away drops it too.
    for (const auto& [next, heard] : {std::pair{"<wait tm='9000'/>", std::vector{5}}, {"<click/>", {5}}, {"", {}}}) {
        SceneRig rig(formatText(R"(<obj id="1" type="machine" memo="1"><st id="a"><play voice="5"/>%s</st>
                <st id="b"><click/></st></obj>)",
                                next));
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        EXPECT_THAT(rig.media.sounds.heard(), IsEmpty()) << next;
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(rig.media.sounds.heard(), heard) << next;
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        rig.object(1).state("b");
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        EXPECT_THAT(rig.media.sounds.heard(), IsEmpty()) << next << " in another state";
    }
}

TEST(GMachine, AnswersItsGuest) {
    // The object -3 is whoever set the state, here object 1. The wait puts the answer off to a
    // later step, so the machine has to remember its guest across its own change of state.
    SceneRig rig(R"(<obj id="2" type="machine"><st id="idle"/><st id="ask"><wait go="answer"/></st>
                    <st id="answer"><set obj="-3" st="yes"/></st></obj>)" +
                 machine(R"(<set obj="2" st="ask"/>)"));
    rig.step();
    EXPECT_EQ(rig.stateOf(1), "yes");
}

TEST(GMachine, IsInItsFirstStateForWhoeverAsksBeforeItBegins) {
    // Object 2 comes first and asks while object 3 has not yet begun; it must already see "shut"
    // and not an empty state.
    SceneRig rig(R"(<obj id="2" type="machine"><st id="ask"><if obj="3" st="shut" go="locked"/><init go="free"/></st>
                        <st id="locked"/><st id="free"/></obj>
                    <obj id="3" type="machine"><st id="shut"/><st id="open"/></obj>)");
    EXPECT_EQ(rig.stateOf(2), "locked");
}

TEST(GMachine, AStateAnswersToTheNamesThatItHadWhenAPlayerSaved) {
    SceneRig rig(
        R"(<obj id="1" type="options"/><obj id="2" type="machine" persist="1"><st id="shut"/><st id="open"/></obj>
        <obj id="3" type="machine"><st id="shut"/><st id="open"/></obj>
        <obj id="4" type="machine"><st id="shut"/><st id="open"/></obj>
        <obj id="5" type="globaltimer" obj="3" st="open" time="60"/><obj id="6" type="globaltimer" obj="4" st="open" time="60"/>)");
    rig.object(2).setParam("state", "open");
    rig.object(5).state("add");
    rig.object(6).state("add");
    ASSERT_TRUE(revisit(rig));
    // Every mention of "open" in the layout is renamed, the timers' included, so the old name
    // survives only in what was saved and in the list of former names.
    const std::string update = strReplaceAll(rig.project.read("layout.xml"), "\"open\"", "\"wide\"");
    rig.project.write("layout.xml", strReplaceAll(update, R"(id="wide")", R"(id="wide" was="ajar,open")"));
    ASSERT_TRUE(rig.start());
    // Clearing comes before the 61 seconds pass, so only the timer of object 3 reaches its 60.
    rig.object(6).state("clear");
    rig.step(61'000);
    EXPECT_EQ(rig.stateOf(2), "wide") << "its first one";
    EXPECT_EQ(rig.stateOf(3), "wide") << "of a timer";
    EXPECT_TRUE(rig.object(3).isState("open")) << "as an economy asks its windows";
    EXPECT_EQ(rig.stateOf(4), "shut") << "of a timer that was stopped";
}

TEST(GMachine, ALoopThatBranchesIsStoppedAndLogged) {
    // Object 4 re-enters its state endlessly, one change after another. Object 3 asks for two more
    // changes each time, so they double at every level: ten levels already make 1024.
    SceneRig rig(machine(R"(<set obj="2" st="up"/>)") + R"(<obj id="2" type="button"/>
        <obj id="3" type="button"><nst_ov obj="3" st="ov"/><nst_ov obj="3" st="ov"/></obj>
        <obj id="4" type="machine"><st id="a"><init go="a"/></st></obj>)");
    // Taking the log out empties it, so the next check cannot be met by this message.
    EXPECT_THAT(std::exchange(rig.log.errors, {}), HasSubstr("nested state changes, stopped at id=4"));
    rig.object(3).state("ov");
    EXPECT_THAT(rig.log.errors, HasSubstr("stopped at id=3"));
    // Stopping the loops must not block later changes: an ordinary one still goes through.
    EXPECT_EQ(rig.object(1).state("yes"), 1);
}

} // namespace
} // namespace tessarine::viewer
