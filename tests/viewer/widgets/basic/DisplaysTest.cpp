/*
 * Exercises the number, bar, slider and rectangle displays from the outside. A test builds a small
 * scene from markup, sends states or sets parameters as a script would, lets time pass in
 * milliseconds with step, and then looks at the drawn characters and images, at parameters and
 * states, or at the stored options. Events are counted by a second object: a tally raises its x
 * with "count", and a machine raises a parameter of its own. Timings such as 2010 lie slightly
 * past a whole second, so that a check does not depend on the exact frame in which the second
 * falls.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GProgress.h"
#include "viewer/widgets/basic/displays/GSlider.h"
#include "viewer/widgets/basic/displays/GTimer.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// The characters of the last frame from left to right.
std::string reading(SceneRig& rig) {
    // Sorted by x because drawing order is not reading order. The y position is ignored, so two
    // displays in one scene would have their characters mixed; use this where one display shows
    // text.
    auto drawn = rig.media.fonts.drawn();
    std::ranges::sort(drawn, {}, [](const auto& text) { return text.position.x; });
    std::string all;
    for (const auto& each : drawn)
        all += each.text;
    return all;
}

// Keeps the drawing order, on which the ElementsAre checks of the bar tests and the vectors of the
// rectangle test rely.
std::vector<GRectf> imageBounds(SceneRig& rig) {
    std::vector<GRectf> bounds;
    for (const DrawnQuad& quad : rig.media.drawnImages())
        bounds.push_back(quad.bounds);
    return bounds;
}

TEST(NumberDisplays, ShowTheirValuesInEachForm) {
    // An empty result means that nothing is drawn, as for 11 above a maximum of 10. The timers
    // take milliseconds: 7000000 is 1 h 56 min 40 s and shows 56:40 without its hour, while 120000
    // without minutes keeps its full 120 seconds. 432000000 is 120 hours, which stops at 99 unless
    // hDig gives a third digit.
    const std::pair<const char*, const char*> cases[] = {
        {R"(type="counter" val="1204")", "1204"},
        {R"(type="counter" val="75" time="1")", "1:15"},
        {R"(type="counter" val="5" time="1")", "0:05"},
        {R"(type="counter" val="3" val2="12" time="2" divider="/")", "3/12"},
        {R"(type="counter" val="11" max="10")", ""},
        {R"(type="timer" val="7000000")", "56:40"},
        {R"(type="timer" val="120000" shM="0")", "120"},
        {R"(type="timer" val="432000000" shH="1" shS="0")", "99:00"},
        {R"(type="timer" val="432005000" shH="1" hDig="3")", "120:00:05"}};
    for (const auto& [attributes, expected] : cases) {
        SceneRig rig(formatText(R"(<obj id="1" fn="0" x="400" y="50" %s/>)", attributes));
        EXPECT_EQ(reading(rig), expected) << attributes;
    }
}

TEST(GCounter, KeepsItsFirstCharacterOrItsMiddleInPlace) {
    for (const char* value : {R"(val="0")", R"(val="120")", R"(val="5" time="1")", R"(val="1260" time="1")",
                              R"(val="0" val2="10" time="2")", R"(val="3" val2="10" time="2")"}) {
        SceneRig rig(formatText(R"(<obj id="1" type="counter" fn="0" x="100" left="1" %s/>
            <obj id="2" type="counter" fn="0" x="100" y="50" left="2" %s/>)",
                                value, value));
        // Both counters show the same value, so the first half of the characters belongs to object
        // 1 and the second half to object 2. The last character drawn for object 1 is its leftmost
        // and has to stand at 100. For object 2 the two outer characters must lie evenly around
        // 100, hence the sum of 200; a single character is compared with itself.
        const auto& drawn = rig.media.fonts.drawn();
        const auto character = drawn.size() / 2;
        EXPECT_EQ(drawn[character - 1].position.x, 100) << value;
        EXPECT_EQ(drawn.back().position.x + drawn[character].position.x, 200) << value;
    }
}

TEST(GCounter, CountsWithinItsLimitsAndKeepsItsValue) {
    SceneRig rig(SceneRig::tally(2) + R"(<obj id="3" type="options"/>
        <obj id="1" type="counter" fn="0" max="15" dval="10" tmChg="1000" game="g" level="score"><maxChg obj="2" st="count"/></obj>)");
    // The step of 10 is spread over the 1000 ms of tmChg, so 5 is shown about halfway and 10 at
    // the end.
    rig.object(1).state("inc");
    rig.step(510);
    EXPECT_EQ(reading(rig), "5");
    rig.step(500);
    EXPECT_EQ(reading(rig), "10");
    // From 10 the next step would lead to 20 and is held at 15. The event for the maximum and the
    // stored option follow at once, without a frame in between; only the shown number needs time.
    rig.object(1).state("inc");
    EXPECT_EQ(rig.object(2).x, 1);
    EXPECT_EQ(rig.engine().options()->getStr("g.score"), "15");

    // The option changes behind the counter's back. Reading it with animation has to count from 15
    // down to 7, which is why the state is "dec".
    rig.engine().options()->setInt("g.score", 7);
    rig.object(1).state("read_anim");
    EXPECT_EQ(rig.stateOf(1), "dec");
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(reading(rig), "7");
    // 40 is above the counter's own maximum of 15, yet a value handed over from outside together
    // with 50 is shown and not hidden.
    setObjectValue(&rig.object(1), 40, 50);
    rig.step();
    EXPECT_EQ(reading(rig), "40");
}

TEST(NumberDisplays, DoNotHandOnePlayersValuesToTheNext) {
    SceneRig rig(R"(<obj id="4" type="options"/>
        <obj id="1" type="counter" val="10" max="99" prof="1" level="coins"/>
        <obj id="2" type="progress" val="10" prof="1" level="power"/>
        <obj id="3" type="timer" val="90000" reverse="1" deactsave="1" level="clock"/>)");
    GOptions& options = *rig.engine().options();
    options.addPlayer("Ann");
    const auto play = [&] {
        rig.object(1).state("inc");
        rig.object(2).state("next");
        rig.object(3).state("run");
        rig.step(2010);
    };
    const auto values = [&] {
        return options.getPlayerStr("coins") + ' ' + options.getPlayerStr("power") + ' ' +
               options.getPlayerStr("clock");
    };
    play();
    // Two rounds raise the counter and the bar from 10 to 12 and take 2 s each from the clock:
    // 90000 - 4000 = 86000.
    play();
    const std::string anns = values();
    EXPECT_EQ(anns, "12 12 86000");

    // Bob has nothing stored, so his round must begin with the values of the markup (10, 10 and
    // 90000) and not with what the displays still hold from Ann.
    options.addPlayer("Bob");
    play();
    EXPECT_EQ(values(), "11 11 88000");
    // Adding a name that exists already makes that player current again and keeps the stored
    // values.
    options.addPlayer("Ann");
    EXPECT_EQ(values(), anns);

    options.addPlayer("Eve");
    // The same change of player with an init before the round. Reading the options again finds
    // nothing for Eve and must also fall back to the markup's values.
    for (const int id : {1, 2, 3})
        rig.object(id).init();
    play();
    EXPECT_EQ(values(), "11 11 88000");
}

TEST(GCounter, CountingDuringItsFadeInLeavesItWhole) {
    SceneRig rig(R"(<obj id="1" type="counter" fn="0" max="9" tmOpn="100"/>)");
    rig.object(1).state("open");
    rig.step(50);
    // Halfway through the fade of 100 ms the counter is still partly transparent. Counting breaks
    // the fade off, so it has to set the full alpha itself or the counter would stay pale.
    rig.object(1).state("inc");
    EXPECT_EQ(rig.object(1).alpha(), 1);
}

TEST(GCounter, ShowsWhatItIsGivenAlsoAboveItsLimit) {
    // The maximum in the markup is 10, and 50 must appear both with a limit of -1 and with a limit
    // of 20 that it exceeds.
    for (const int limit : {-1, 20}) {
        SceneRig rig(R"(<obj id="1" type="counter" fn="0" max="10" x="100"/>)");
        rig.object<GCounter>(1).showValue(50, limit);
        rig.step();
        EXPECT_EQ(reading(rig), "50") << limit;
    }
}

TEST(GCounter, IsHiddenByTheValueThatItShows) {
    SceneRig rig(R"(<obj id="3" type="options"/><obj id="1" type="counter" fn="0" min="1" max="9" level="stars"/>)");
    EXPECT_EQ(reading(rig), "");
    // Without a stored value the counter is below its minimum of 1 and draws nothing. Writing the
    // option does not reach it by itself here; init reads it again, and 2 lies within the limits.
    rig.engine().options()->setInt("stars", 2);
    rig.object(1).init();
    rig.step();
    EXPECT_EQ(reading(rig), "2");
}

TEST(GProgress, AValueThatWasGivenOnceDoesNotComeBack) {
    SceneRig rig(R"(<obj id="3" type="options"/><obj id="1" type="progress" chVal="5" level="power"/>)");
    setObjectValue(&rig.object(1), 50);
    // 50 plus the step of 5 gives 55, which is stored. If init applied the given 50 once more, the
    // step would be lost.
    rig.object(1).state("next");
    rig.object(1).init();
    EXPECT_EQ(rig.object<GProgress>(1).value(), 55);
}

// At a factor of 0.05 a frame of 10 ms adds only half a millisecond, so fractions must be carried
// from frame to frame and not cut off. 45000 ms give 2250, of which the value holds the whole
// seconds, 2000.
TEST(GTimer, ASlowClockDoesNotStandStill) {
    SceneRig rig(R"(<obj id="1" type="timer" fast="0.05"/>)");
    rig.object(1).state("fast");
    rig.step(45'000);
    EXPECT_EQ(rig.object<GTimer>(1).value(), 2000);
}

TEST(GTimer, CountsDownPastItsThresholdsAndCloses) {
    SceneRig rig(SceneRig::tally(2) + SceneRig::tally(3) + R"(<obj id="4" type="progress"/>
        <obj id="1" type="timer" val="2000" reverse="1" delta="1" progress="4"><nstLow val="1000" obj="2" st="count"/><nstEnd obj="3" st="count"/></obj>)");
    rig.object(1).state("start");
    // The delta of 1 counts in seconds: 2000 + 1000 - 2000 leaves 1000 after the first step. That
    // is also the value of nstLow, so its threshold fires when it is reached and need not be
    // passed.
    rig.object(1).state("add");
    rig.step(2010);
    EXPECT_EQ(rig.object<GProgress>(4).value(), 1000);
    EXPECT_EQ(rig.object(2).x, 1);
    rig.step(3000);
    EXPECT_EQ(rig.stateOf(1), "end");
    EXPECT_EQ(rig.object(3).x, 1);
}

// The first end comes after 2 s, and its own events add 3 s and run on, so the second comes after
// 5 s and a third would need 8 s. The checks at 4.5 s and 7.5 s therefore see one and two ends.
// The timer must not overwrite the state that its event has just chosen.
TEST(GTimer, GoesOnWithTheTimeThatItsEndGivesIt) {
    SceneRig rig(SceneRig::tally(2) + R"(<obj id="1" type="timer" val="2000" reverse="1" delta="3">
        <nstEnd obj="1" st="add"/><nstEnd obj="1" st="run"/><nstEnd obj="2" st="count"/></obj>)");
    rig.object(1).state("start");
    rig.step(4500);
    EXPECT_EQ(std::pair(rig.object(2).x, rig.stateOf(1)), std::pair(1.0F, std::string("run")));
    rig.step(3000);
    EXPECT_EQ(rig.object(2).x, 2);
}

TEST(GTimer, TellsItsEndOnceThoughAPauseMenuIsOpenedOverTheMessage) {
    // The three variants keep the time in different ways: not at all, with memo, and in an option.
    // None of them may bring back the knowledge of the end wrongly.
    for (const char* kept : {"", R"(memo="1")", R"(game="kept" level="time")"}) {
        SceneRig rig(
            formatText(R"(<obj id="9" type="options"/><obj id="1" type="timer" %s val="3000" reverse="1" state="start">
                     <nstEnd obj="2" st="count"/></obj>)",
                       kept) +
            SceneRig::tally(2));
        rig.step(5000);
        // The time is used up before this loop. None of these states gives new time, so running
        // again must not tell the end a second time.
        for (const char* state : {"pause", "run", "stop", "run", "alarm", "fast", "save", "run"}) {
            rig.object(1).state(state);
            rig.step(3000);
        }
        EXPECT_EQ(rig.object(2).x, 1) << kept;
        rig.object(1).setParam("delta", "2");
        // Once 2 s are added, a new end is due, whether the time comes before or after "run". The
        // 4 s that follow are enough for it to arrive.
        for (const auto& [first, second, ends] : {std::tuple{"add", "run", 2}, {"run", "add", 3}}) {
            rig.object(1).state(first);
            rig.object(1).state(second);
            rig.step(4000);
            EXPECT_EQ(rig.object(2).x, ends) << kept << ": more time was bought";
        }
    }
}

// The machine's "told" ends the display again while the end is still being reported, which must
// not report it twice. The first time it also goes to "again", which begins a new round and ends
// it. So n must be exactly 2: more means that the nested end counted, and 1 means that the new
// round was swallowed.
TEST(ADisplay, TellsTheEndOfEachRoundOnceThoughThatEndsIt) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {R"("timer" val="2000" reverse="1" state="run"><nstEnd)", "close",
         R"(<set obj="1" st="start"/><set obj="1" st="close"/>)"},
        {R"("progress" maxVal="1" vel="9000"><stEnd)", "end",
         R"(<set obj="1" par="val" val="0"/><set obj="1" st="next"/>)"}};
    for (const auto& [display, end, newRound] : cases) {
        // The display's text leaves its tag for the end event open, and the format closes it with
        // the target obj="2" st="told".
        SceneRig rig(
            formatText(R"(<obj id="1" type=%s obj="2" st="told"/></obj><obj id="2" type="machine"><st id="idle"/>
            <st id="told"><set obj="-2" par="n" op="+" val="1"/><set obj="1" st="%s"/><if par="n" val="1" go="again"/></st>
            <st id="again">%s</st></obj>)",
                       display, end, newRound));
        rig.object(1).state(end);
        rig.step(3000);
        EXPECT_EQ(rig.object(2).getParam("n"), "2") << display;
    }
}

TEST(GProgress, TellsOfEachGoalThatAScriptSetsThoughTheValueIsThereAlready) {
    SceneRig rig(R"(<obj id="1" type="progress" maxVal="3" vel="9000"><stEnd obj="2" st="up"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="up"><set obj="-2" par="n" op="+" val="1"/>
            <set obj="1" par="maxVal" op="+" val="3" st="update"/></st></obj>)");
    // 7 is past the goal of 3, so n becomes 1 and the script moves the goal to 6. That is passed
    // already and must be told as well, giving 2. The next goal of 9 is out of reach, which ends
    // the chain.
    rig.object(1).giveAndInit("new_val", "7");
    rig.object(1).state("update");
    rig.step(3000);
    EXPECT_EQ(rig.object(2).getParam("n"), "2");
}

TEST(GTimer, LeavesHisTimeToThePlayerWhomItsEndHasChosen) {
    SceneRig rig(R"(<obj id="4" type="options"/>
        <obj id="1" type="timer" val="2000" reverse="1" deactsave="1" level="clock"><nstEnd obj="2" st="lost"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="lost"><set obj="4" par="cur_player" val="Bob"/></st></obj>)");
    GOptions& options = *rig.engine().options();
    options.addPlayer("Bob");
    // Added last, Ann is the current player when the timer starts. Its end event switches to Bob
    // in the middle of the timer's own handling, and the used-up time of Ann must not be saved
    // under his name: he has the full 2000.
    options.addPlayer("Ann");
    rig.object(1).state("start");
    rig.step(3010);
    EXPECT_EQ(options.getParam("cur_player") + ' ' + options.getPlayerStr("clock"), "Bob 2000");
}

// The timer's end event pauses or stops the timer itself. It must remain opaque, and the event
// listed after that one must still be sent.
TEST(GTimer, StaysSeenAfterItsEndWhereThatStopsIt) {
    for (const char* state : {"pause", "stop"}) {
        SceneRig rig(formatText(R"(<obj id="1" type="timer" val="2000" reverse="1" state="run">
            <nstEnd obj="1" st="%s"/><nstEnd obj="2" st="count"/></obj>)",
                                state) +
                     SceneRig::tally(2));
        rig.step(5000);
        EXPECT_EQ(std::pair(rig.object(1).alpha(), rig.object(2).x), std::pair(1.0F, 1.0F)) << state;
    }
}

TEST(GTimer, IsSeenAgainWithTheTimeThatSomebodyElseCountsForIt) {
    SceneRig rig(R"(<obj id="1" type="timer" reverse="1" state="run"><nstEnd obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    // The time is set from outside here, not counted down by the timer. Every new amount has to
    // bring it back from "end" to "run" and to full alpha, and each zero must be told anew, so the
    // tally equals the round.
    for (int round = 1; round < 4; ++round) {
        setTimeValue(&rig.object(1), 5000, 5000);
        rig.step(3000);
        EXPECT_EQ(std::pair(rig.stateOf(1), rig.object(1).alpha()), std::pair(std::string("run"), 1.0F)) << round;
        setTimeValue(&rig.object(1), 0, 5000);
        rig.step(3000);
        EXPECT_EQ(std::pair(rig.stateOf(1), rig.object(2).x), std::pair(std::string("end"), float(round)));
    }
}

TEST(GTimer, ComesBackToTheRoundThatHasJustBegun) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="timer" val="60000" reverse="1" level="order" deactsave="1" state="run"/>)");
    rig.step(50010);
    // About 10 s were left, and "start" begins a full round again. The revisit must find the 60000
    // of this round and not the remainder of the one before.
    rig.object(1).state("start");
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(rig.object<GTimer>(1).value(), 60000);
}

TEST(GTimer, BeginsARoundWithTheTimeThatAScriptHasJustSet) {
    SceneRig rig(R"(<obj id="1" type="timer" memo="1" val="9000" reverse="1"/>
        <obj id="2" type="machine"><st id="idle"/><st id="go"><set obj="1" par="val" val="5000" st="start"/></st></obj>)");
    // The script sets 5000 and starts in one action. The start must take that time and not the
    // 9000 from the markup: 5000 - 2000 = 3000. After the revisit the clock runs on without a new
    // state.
    rig.object(2).state("go");
    rig.step(2010);
    EXPECT_EQ(rig.object<GTimer>(1).value(), 3000);
    ASSERT_TRUE(revisit(rig));
    rig.step(1010);
    EXPECT_EQ(rig.object<GTimer>(1).value(), 2000) << "it goes on";
}

TEST(GCounter, IsSeenWhileItCountsDownToALowerMaximum) {
    SceneRig rig(R"(<obj id="1" type="counter" val="9"/>)");
    // While counting from 9 to 4 the shown number is above the new maximum of 4, and hiding it for
    // that would blank the whole count. The parameter already has the final value.
    rig.object<GCounter>(1).countTo(4, 4);
    EXPECT_EQ(std::pair(rig.object(1).visible, rig.object(1).getParam("val")), std::pair(true, std::string("4")));
}

TEST(GCounter, IsSeenAgainOnceAStateBringsItsValueBackWithinItsLimits) {
    SceneRig rig(R"(<obj id="1" type="counter" min="0" max="999" dval="50"/>)");
    // -10 is below the minimum, so the counter is hidden after the next frame. The step of 50
    // leads to 40, and it must be visible again at once, without waiting for a frame.
    rig.object(1).giveParam("val", "-10");
    rig.step();
    EXPECT_FALSE(rig.object(1).visible);
    rig.object(1).state("inc");
    EXPECT_EQ(std::pair(rig.object(1).visible, rig.object(1).getParam("val")), std::pair(true, std::string("40")));
    rig.object(1).giveParam("max", "20");
    rig.object(1).state("max");
    EXPECT_EQ(std::pair(rig.object(1).visible, rig.object(1).getParam("val")), std::pair(true, std::string("20")));
}

TEST(GProgress, LeavesALargeStoredValueAsExactAsItIs) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="50000000" vel="1000000000" level="coins" prof="1"/>
        <obj id="2" type="machine"><st id="idle"/>
            <st id="earn"><set obj="1" par="val" op="+" val="1" st="update" go="idle"/></st></obj>)");
    // Above 16777216 a float can hold only even whole numbers, so 30000000 + 1 would round back to
    // 30000000 and the clicks would have no effect. The value must pass through storage, script
    // and display without such a loss.
    rig.engine().options()->setPlayerStr("coins", "30000000");
    for (int click = 0; click < 3; ++click) {
        rig.step(100);
        rig.object(2).state("earn");
    }
    EXPECT_EQ(rig.engine().options()->getPlayerStr("coins"), "30000003");
}

TEST(GProgress, TellsOfItsEndAsItShowsThatHoweverFarBeyondTheValueIs) {
    SceneRig rig(R"(<obj id="1" type="progress" maxVal="100" vel="100"><stEnd obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    // The bar fills by 100 a second, so it is full after 1 s although the value of 1000 would take
    // 10 s to reach. The end is due when the bar is seen full, within these 1.5 s, and must not be
    // told again in the 12 s after.
    rig.object(1).giveParam("val", "1000");
    for (int frame = 0; frame < 30; ++frame)
        rig.step(50);
    EXPECT_EQ(rig.object(2).x, 1);
    rig.step(12000);
    EXPECT_EQ(rig.object(2).x, 1);
}

TEST(GProgress, IsFullWhereAScriptHasJustSetItsEnd) {
    SceneRig rig(R"(<obj id="1" type="progress" maxVal="1" vel="9000"><stEnd obj="2" st="full"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="full"><set obj="-2" par="x" op="+" val="1"/>
            <set obj="1" par="maxVal" val="3"/><set obj="1" par="val" val="0"/></st></obj>)");
    // The first step fills the bar at its maximum of 1. The event then sets the maximum to 3 and
    // the value to 0, and this must outlast the handling of the end: steps to 1 and 2 tell
    // nothing, and the step to 3 tells the second end.
    for (const float ends : {1, 1, 1, 2}) {
        rig.object(1).state("next");
        rig.step(100);
        EXPECT_EQ(rig.object(2).x, ends);
    }
}

TEST(ADisplay, KeepsToTheLimitsThatAScriptHasJustSet) {
    SceneRig rig(R"(<obj id="1" type="progress" maxVal="3" vel="9000"><stEnd obj="3" st="count"/></obj>
        <obj id="2" type="counter" val="9" max="5"/>
        <obj id="4" type="machine"><st id="idle"/><st id="hard"><set obj="1" par="maxVal" val="6"/>
            <set obj="2" par="max" val="20"/><set obj="1" par="val" val="5"/></st></obj>)" +
                 SceneRig::tally(3));
    // The new maximum of 6 is set before the value of 5, which would be full by the old maximum of
    // 3. The counter starts hidden with 9 above 5, and after the new limit of 20 its step to 10
    // must be visible.
    rig.object(4).state("hard");
    rig.object(2).state("inc");
    rig.step(500);
    EXPECT_EQ(rig.object(3).x, 0) << "it is not full yet";
    EXPECT_TRUE(rig.object(2).visible);
}

TEST(GCounter, StepsAsAScriptHasJustSetIt) {
    SceneRig rig(R"(<obj id="1" type="counter" val="3" max="3"/><obj id="2" type="machine"><st id="idle"/>
        <st id="win"><set obj="1" par="max" val="20"/><set obj="1" par="dval" val="10" st="inc"/></st></obj>)");
    // Both parameters must count for the "inc" of the same action: 3 + 10 = 13. The old maximum
    // would hold it at 3, and the old step would give 4.
    rig.object(2).state("win");
    EXPECT_EQ(rig.object(1).getParam("val"), "13");
}

TEST(GTimer, FollowsThePlayersValueThatItShowsUntilItCounts) {
    SceneRig rig(R"(<obj id="2" type="options"/><obj id="1" type="timer" val="60000" result="best"/>)");
    const auto shownFor = [&](int best) {
        rig.engine().options()->setPlayerInt("best", best);
        rig.step();
        return rig.object<GTimer>(1).value();
    };
    EXPECT_EQ(shownFor(7000), 7000);
    EXPECT_EQ(shownFor(4000), 4000);
    // Until now the timer showed whatever the player's option held. Once it runs it counts up from
    // the last value, 4000 + 2000 = 6000, and a later change of the option to 9000 must not
    // disturb it.
    rig.object(1).state("run");
    rig.step(2010);
    EXPECT_EQ(shownFor(9000), 6000);
}

TEST(GTimer, ChoosesItsUnitsAndSurvivesAStoredMultiplierOfZero) {
    SceneRig rig(R"(<obj id="3" type="options"><g><l time="5000"><time mult="0"/></l></g></obj>
        <obj id="1" type="timer" fn="0" game="g" level="l" prof="0"/>)");
    // The stored time of 5000 multiplied by the stored 0 would show nothing but zeros, so that
    // factor must not be applied. Without settings for the units they follow from the size: 5 s as
    // minutes and seconds, 7500000 ms as 2 hours and 5 minutes, and five days as days alone.
    EXPECT_EQ(reading(rig), "00:05");
    setCounterValue(&rig.object(1), 7'500'000);
    rig.step();
    EXPECT_EQ(reading(rig), "02:05");
    setObjectValue(&rig.object(1), 5 * 24 * 3'600'000);
    rig.step();
    EXPECT_EQ(reading(rig), "05");
}

// With a speed of 0 the bar would never move toward its value if the speed were taken literally,
// and the end would never be told.
TEST(GProgress, WithoutASpeedItIsAtItsEndAtOnce) {
    SceneRig rig(R"(<obj id="1" type="progress" maxVal="1" vel="0"><stEnd obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    rig.object(1).state("next");
    rig.step(100);
    EXPECT_EQ(rig.object(2).x, 1);
}

TEST(GProgress, AStepPastTheMaximumEndsItOnce) {
    SceneRig rig(SceneRig::tally(2) + SceneRig::tally(3) + R"(<obj id="1" type="progress" chVal="60" vel="100">
        <stEnd obj="2" st="count"/><range begVal="10" endVal="70" objBeg="3" stBeg="count" objEnd="3" stEnd="count"/></obj>)");
    rig.object(1).state("next");
    rig.step(310);
    EXPECT_NEAR(rig.object<GProgress>(1).shown(), 31, 0.01);
    // The second step leads from 60 to 120, past the maximum of 100. The end is told at once while
    // the bar still shows 31; when the bar arrives, the state becomes "end" without telling it
    // again. The range reports its begin at 10 and its end at 70, once each.
    rig.object(1).state("next");
    EXPECT_EQ(rig.object(2).x, 1);
    rig.step(1000);
    EXPECT_EQ(rig.stateOf(1), "end");
    EXPECT_EQ(rig.object(2).x, 1);
    EXPECT_EQ(rig.object(3).x, 2);
}

TEST(GProgress, IsFullWithTheLastOfManySmallSteps) {
    for (const char* direction : {R"(chType="0")", R"(chType="1" val="5")"}) {
        SceneRig rig(SceneRig::tally(2) + formatText(R"(<obj id="1" type="progress" maxVal="5" chVal="0.2" %s>
            <stEnd obj="2" st="count"/></obj>)",
                                                     direction));
        // 0.2 has no exact binary form, so 25 additions or subtractions may miss 5 or 0 by a
        // little. The end must still come with the 25th step, neither earlier nor one step late.
        for (int found = 1; found <= 25; ++found) {
            rig.object(1).state("next");
            rig.step(1000);
            EXPECT_EQ(rig.object(2).x, found == 25) << direction << found;
        }
    }
}

TEST(GProgress, ANewValueFromAScriptCountsOnce) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="progress" level="p" val="30"/>
        <obj id="2" type="button"><chg obj="1" par="new_val" val="0"/></obj>)");
    // new_val replaces the 30 by 0 and is used up by that. If it stayed, the revisit would apply
    // it again and undo the step to 1.
    rig.object<GButton>(2).run();
    EXPECT_EQ(rig.object(1).getParam("val"), "0");
    rig.object(1).state("next");
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(rig.object(1).getParam("val"), "1");
}

TEST(GProgress, ABarIsMadeOfOverlappingPieces) {
    SceneRig rig;
    rig.media.addImage(1, 20, 10, {.px = 10, .py = 5});
    rig.load(R"(<obj id="1" type="progress" tp="1" w="100" h="10" val="50" cov="5" resTail="1"/>)");
    // Pieces of 20 with an overlap of 5 advance by 15. The fourth begins at 45 and is cut to 10,
    // so the bar ends at 55, half of the width plus one overlap.
    EXPECT_THAT(imageBounds(rig),
                ElementsAre(GRectf{0, 0, 20, 10}, GRectf{15, 0, 20, 10}, GRectf{30, 0, 20, 10}, GRectf{45, 0, 10, 10}));
}

TEST(GProgress, ABarStaysInItsBox) {
    SceneRig rig;
    rig.media.addImage(1, 50, 10, {.px = 25, .py = 5});
    rig.load(R"(<obj id="1" type="progress" tp="1" w="100" h="10" val="250" resTail="1"/>)");
    // 250 would need five pieces of 50, but the box of 100 has room for two.
    EXPECT_THAT(imageBounds(rig), ElementsAre(GRectf{0, 0, 50, 10}, GRectf{50, 0, 50, 10}));
}

TEST(GProgress, AComplaintInEveryFrameDoesNotFillTheMemory) {
    SceneRig rig(R"(<obj id="1" type="progress" tp="1"/>)");
    rig.step(3000);
    const std::size_t lines = consoleLines().size();
    // Makes sure that the bar without an image has complained at all; otherwise the equal counts
    // below would prove nothing.
    EXPECT_GT(lines, 0U);
    rig.step(100);
    EXPECT_EQ(consoleLines().size(), lines);
}

TEST(GSlider, StepsTowardAPressAndFollowsADrag) {
    SceneRig rig;
    rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
    rig.load(
        SceneRig::tally(2) +
        R"(<obj id="1" type="slider" w="100" h="20" value="0.5" handle_res="1"><max_reached_state obj="2" st="count"/></obj>)");
    // A press beside the handle moves it by one step of 0.1 toward the pointer and does not jump
    // to 0.9. The press at 60 then hits the handle, so the drag is followed, held at 1 beyond the
    // box. The second drag stays at the maximum and must not report it again.
    rig.click(90, 10);
    EXPECT_EQ(rig.object(1).getParam("value"), "0.60");
    rig.press(60, 10);
    rig.dragTo(300, 80);
    rig.dragTo(400, 80);
    EXPECT_EQ(rig.object<GSlider>(1).value(), 1);
    EXPECT_EQ(rig.object(2).x, 1);
}

TEST(GSlider, TellsOfBothEndsWhenItGoesFromOneToTheOther) {
    SceneRig rig(R"(<obj id="1" type="slider" w="100" h="20" shift_value="1">
        <min_left_state obj="2" st="count"/><max_reached_state obj="3" st="count"/><max_left_state obj="4" st="count"/>
        <min_reached_state obj="5" st="count"/></obj>)" +
                 SceneRig::tally(2) + SceneRig::tally(3) + SceneRig::tally(4) + SceneRig::tally(5));
    // One step covers the whole way from 0 to 1, so leaving one end and reaching the other fall
    // together. The factor of 10 keeps the two tallies apart: 11 means one event of each kind.
    rig.object(1).state("increase");
    EXPECT_EQ(rig.object(2).x + 10 * rig.object(3).x, 11);
    rig.object(1).state("decrease");
    EXPECT_EQ(rig.object(4).x + 10 * rig.object(5).x, 11);
}

// Five steps of 0.1 down from 0.5 may leave a tiny remainder in place of 0, and the lower end must
// still count as reached.
TEST(GSlider, ReachesItsEndsByStepsThatDoNotAddUpExactly) {
    SceneRig rig(R"(<obj id="1" type="slider" w="100" h="20" value="0.5" shift_value="0.1">
        <min_reached_state obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    for (int press = 0; press < 5; ++press)
        rig.object(1).state("decrease");
    EXPECT_EQ(rig.object(2).x, 1);
}

TEST(GSlider, IsGrabbedByAnyPlaceOfItsHandle) {
    // At value 1 the default handle, 20 wide, juts out of the box of 100, so a press at 108 must
    // still take hold of it. With the margin of -1 the place tested is 98, inside the box.
    const std::pair<const char*, float> cases[] = {{R"(handle_res="1")", 108},
                                                   {R"(handle_res="1" groove_margin="-1")", 98},
                                                   {R"(plain="1" groove_margin="-1")", 98}};
    for (const auto& [attributes, place] : cases) {
        SceneRig rig;
        rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
        rig.load(formatText(R"(<obj id="1" type="slider" w="100" h="20" value="1" %s/>)", attributes));
        rig.press(place, 10);
        rig.dragTo(0, 10);
        EXPECT_EQ(rig.object<GSlider>(1).value(), 0) << attributes;
    }
}

TEST(GRectangle, CornersMeetInTheMiddleAndAnOverlapCannotStopTheTiles) {
    // Two corners of 20 do not fit into a width of 30 and are cut to 15 each. An overlap as wide
    // as the tile would leave no advance and an endless loop, so the tiles are laid side by side,
    // the last cut to 10. The last case stretches one image over the whole area.
    const std::pair<const char*, std::vector<GRectf>> cases[] = {
        {R"(w="30" h="50" cLT="1" cRT="1")", {{0, 0, 15, 20}, {15, 0, 15, 20}}},
        {R"(w="30" h="20" fillText="1" cov="20")", {{0, 0, 20, 20}, {20, 0, 10, 20}}},
        {R"(w="90" h="70" fillText="1" bFillTp="1")", {{0, 0, 90, 70}}}};
    for (const auto& [attributes, expected] : cases) {
        SceneRig rig;
        rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
        rig.load(formatText(R"(<obj id="1" type="rectangle" %s/>)", attributes));
        EXPECT_EQ(imageBounds(rig), expected) << attributes;
    }
}

} // namespace
} // namespace tessarine::viewer
