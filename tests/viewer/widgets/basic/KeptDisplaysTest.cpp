/*
 * Runs small scenes, written as XML markup, to check how counters, progress bars, timers and
 * sliders show a value, step it and tell other objects what happened to it. A test builds a
 * SceneRig from markup, drives it through states, parameters, clicks and stepped time, and then
 * compares parameters, state names and visibility. Object ids wire a scene together: a message
 * names its receiver by obj, and a value that several objects share lives in the options object
 * under the key in level. Much of the work lies in the order of calls, since revisit, visit and
 * start separate what a visit forgets from what the store keeps. The tables of markup fragments
 * rely on their tests to close the tags that they leave open.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GProgress.h"
#include "viewer/widgets/basic/displays/GSlider.h"
#include "viewer/widgets/basic/displays/GTimer.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;

/// What shows a stored value, and the state in which it adds 1 to it. Each is held to the rules below.
struct Display {
    // Goes into the type attribute of the element, and also labels failures through SCOPED_TRACE
    // and the message in shown().
    const char* type;
    // Further attributes in raw markup. They have to leave room for the largest value that a test
    // stores: 50 must fit below the limits of 999, or a display could stop short of it.
    const char* attributes;
    // A state name and not an amount. Entering the state changes the value by one unit, so a test
    // steps a display by setting this state on it.
    const char* step;
    // Reads what the object itself shows, not what the options hold, so that a display which lags
    // behind the store is noticed. The lambdas below capture nothing, which is what lets them
    // convert to this plain function pointer. The result is in units, so a timer's 4000 ms are
    // returned as 4.
    float (*shown)(GObject&);
    /// How much of the stored value is 1.
    int unit = 1;
};

// The order matters: LetScriptsReadAndSetTheValue picks the first two entries by index. A timer
// counts in milliseconds, so its reader divides by 1000 and its unit is 1000: a stored "50000" is
// shown as 50, whereas the counter and the bar show 50 for a stored "50". A new entry must agree
// in these two numbers, or the sums in the tests below go wrong.
const Display kDisplays[] = {
    {"counter", R"(max="999" tmChg="100")", "inc",
     [](GObject& display) { return static_cast<float>(display.as<GCounter>()->value); }},
    {"progress", R"(maxVal="999")", "next", [](GObject& display) { return display.as<GProgress>()->value(); }},
    {"timer", R"(delta="1")", "add",
     [](GObject& display) { return static_cast<float>(display.as<GTimer>()->value()) / 1000; }, 1000},
};

/// Two displays of one value of the player's, and one that is kept between visits.
class ThreeDisplays : public SceneRig {
public:
    // The base class is built from the finished markup before m_display is set, so element() is
    // static and is handed the display as an argument. Objects 1 and 2 differ in their id alone;
    // object 3 also has memo="1", which brings in the kept case.
    explicit ThreeDisplays(const Display& display)
        : SceneRig(R"(<obj id="9" type="options"/>)" + element(display, 1, "") + element(display, 2, "") +
                   element(display, 3, R"(memo="1")")),
          m_display(display) {
        // The displays have prof="1", so their value belongs to a player. This runs in the body
        // because options() reaches through the engine, which exists once the base class is built.
        options().addPlayer("Ann");
    }
    // Asks the engine again at each call instead of holding on to the object, so callers can use
    // it after start() as well. The dereference relies on object 9 of type options, which the
    // constructor puts into the scene.
    [[nodiscard]] GOptions& options() { return *engine().options(); }
    // Steps through one display by its id. The other two have to learn of it through the stored
    // value, which is what shown() then checks.
    void add(int id) { object(id).state(m_display.step); }
    // Writes the shared value past the displays, as some other part of a game would. The text is
    // the raw stored number, so callers multiply by unit first: 20 for a counter, 20000 for a
    // timer.
    void store(const char* value) { options().setPlayerStr("found", value); }
    /// The value, if all three show it.
    [[nodiscard]] float shown() {
        // Gives the displays half a second before they are read, so a value that one of them still
        // has to take over from the store or to animate is settled by then.
        step(500);
        const float first = m_display.shown(object(1));
        // Compares the second and the third display with the first. A mismatch is recorded with
        // type and id but does not stop the test, and the first value is returned in either case,
        // so the caller's own check still runs.
        for (const int id : {2, 3})
            EXPECT_EQ(m_display.shown(object(id)), first) << m_display.type << ' ' << id;
        return first;
    }

private:
    // Builds one display. The key "found" is the same for the three of them, which is what makes
    // them views of one value, and prof="1" ties it to the current player. The arguments go
    // through a printf-like format, so they have to be C strings.
    static std::string element(const Display& display, int id, const char* kept) {
        return formatText(R"(<obj id="%d" type="%s" prof="1" level="found" %s %s/>)", id, display.type,
                          display.attributes, kept);
    }
    // Refers to the table entry without copying it, so a Display passed to the constructor must
    // outlive the rig. The entries of kDisplays do, having static storage.
    const Display& m_display;
};

// Walks one shared value through the events that could split the displays: steps from different
// objects, a change of player, a change made while they are off the screen, a restart and a
// deletion. Each stage builds on the value that the former one left, so the order of the blocks
// cannot be changed without working the numbers out anew.
TEST(KeptDisplays, ShowWhatIsStoredAndStepFromIt) {
    for (const Display& display : kDisplays) {
        SCOPED_TRACE(display.type);
        ThreeDisplays rig(display);
        // Four steps spread over three displays. Each has to start from the stored value: 1, 2, 3,
        // 4. Were they counting for themselves, they would show 2, 1 and 1 instead of a common 4.
        for (const int id : {1, 1, 2, 3})
            rig.add(id);
        EXPECT_EQ(rig.shown(), 4);

        // A new name begins with a value of its own, so the displays must drop the 4 they showed a
        // moment ago. The step that follows proves that they also count on from the new 0 and not
        // from the old number.
        rig.options().addPlayer("Bob");
        EXPECT_EQ(rig.shown(), 0) << "for a new player";
        rig.add(2);
        EXPECT_EQ(rig.shown(), 1);
        // Naming a known player again leads back to his value. A 4 shows that the second player's
        // 1 was not written over it.
        rig.options().addPlayer("Ann");
        EXPECT_EQ(rig.shown(), 4) << "for the first player again";

        // The store is changed while the other screen is shown. The displays therefore can't
        // follow the change as it happens and have to read it when the player comes back, not show
        // a remembered 4.
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        rig.store(std::to_string(50 * display.unit).c_str());
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(rig.shown(), 50) << "after a change elsewhere";
        // No time passes between this write and the step, so display 3 still shows 50 when it is
        // told to add. The step must read the store first: 20 + 1 = 21. Going by what it shows, it
        // would write 51 and undo the purchase.
        rig.store(std::to_string(20 * display.unit).c_str());
        rig.add(3);
        EXPECT_EQ(rig.shown(), 21) << "after a purchase in the same moment";
        // A restart leaves only what was stored, so 21 here shows that the step above reached the
        // store and was not merely shown.
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.shown(), 21) << "after a restart";
        rig.store("");
        EXPECT_EQ(rig.shown(), 0) << "after a deletion";
    }
}

// A script must see the same number as the player, whether the value lives in the object or in the
// options under "found". The two variants of stored run through the same steps and expect the same
// results.
TEST(KeptDisplays, LetScriptsReadAndSetTheValue) {
    for (const char* stored : {"", R"(level="found")"}) {
        // The timer is left out, since the literals 5 and 3 in the script are meant as units and a
        // timer would take them for milliseconds. The braces copy the two entries, and the copies
        // live as long as the loop.
        for (const Display& display : {kDisplays[0], kDisplays[1]}) {
            SCOPED_TRACE(std::string(display.type) + stored);
            // Object 2 stands for a script. On "pay" it takes 3 from the display's val, using the
            // display's own parameter and not the options, so that the display has to pass the
            // change on to wherever it keeps its value.
            SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="1" type="%s" val="5" %s %s/>
                <obj id="2" type="machine"><st id="idle"/><st id="pay"><set obj="1" par="val" op="-" val="3"/></st></obj>)",
                                    display.type, display.attributes, stored));
            // The value starts at 5, is stepped to 6, and the script then takes 3, which leaves 3.
            // Had the script worked on the value from the markup, the result would be 2.
            rig.object(1).state(display.step);
            rig.object(2).state("pay");
            // Read before any time is stepped: a script that sets a value and asks for it in the
            // same moment must get the new one. What the display shows is checked half a second
            // later.
            EXPECT_EQ(rig.object(1).getParam("val"), "3");
            rig.step(500);
            EXPECT_EQ(display.shown(rig.object(1)), 3);
            // One more step makes 4, and the revisit follows at once, so the value must be safe
            // without a frame in between.
            rig.object(1).state(display.step);
            ASSERT_TRUE(revisit(rig));
            EXPECT_EQ(display.shown(rig.object(1)), 4);
        }
    }
}

// A stored value can lie beyond a display's own limits, for instance when another object wrote it.
// A step may then bring it nearer to the limit, or leave it alone, but must not cut it down to the
// limit, since that would take from the player what he has.
TEST(KeptDisplays, StepFromWhatIsStoredBeyondTheirLimitsWithoutTakingItBack) {
    // The columns are the display's attributes, the state that steps it, the value in the store
    // beforehand and the one expected afterwards. With max="3" and 5 stored, "inc" leaves 5, not
    // 3, and "dec" gives 4, not 2. Rows with a negative dval or chVal turn the step round, so
    // "inc" moves 5 down to 4. Rows with minVal and chType="1" mirror this below zero: -5 stays or
    // rises to -4.
    struct {
        // Raw attributes beginning with the type, which the test puts behind the shared
        // level="found".
        const char* display;
        const char* step;
        // Written with setStr before the step, straight into the options, so no display has a
        // chance to limit it.
        const char* stored;
        const char* left;
    } const cases[] = {
        {R"(type="counter" max="3")", "inc", "5", "5"},
        {R"(type="counter" max="3")", "dec", "5", "4"},
        {R"(type="counter" max="3" dval="-1")", "inc", "5", "4"},
        {R"(type="counter" min="-3")", "dec", "-5", "-5"},
        {R"(type="counter" min="-3")", "inc", "-5", "-4"},
        {R"(type="progress" maxVal="3")", "next", "5", "5"},
        {R"(type="progress" maxVal="3" chVal="-1")", "next", "5", "4"},
        {R"(type="progress" minVal="-3" chType="1")", "next", "-5", "-5"},
        {R"(type="progress" minVal="-3" chType="1" chVal="-1")", "next", "-5", "-4"},
    };
    for (const auto& [display, step, stored, left] : cases) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="1" level="found" %s/>)", display));
        // The scene exists already, so the display learns of this number only by looking into the
        // store when it is stepped.
        rig.engine().options()->setStr("found", stored);
        rig.object(1).state(step);
        // Compares the store and not the display, and does so without stepping time: the step has
        // to write its result at once.
        EXPECT_EQ(rig.engine().options()->getStr("found"), left) << display << step;
    }
}

// A text can name values in two ways. In object 2 the letter N is bound to a parameter of the
// counter, and the word after the bar is shown as it stands. Object 3 consists of the key "coins"
// alone and shows what is stored under it.
TEST(GText, ShowsTheValuesThatItNames) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="counter" max="99" level="coins"/>
        <obj id="2" type="text" w="400" h="50" txt="N|coins"><var nm="N" obj="1" par="val"/></obj>
        <obj id="3" type="text" w="400" h="50" y="50" txt="coins"/>)");
    // Steps one frame so that something is drawn, then joins the drawn words with a space behind
    // each. The expected strings therefore end in a space, and they list object 2 before object 3.
    const auto texts = [&] {
        std::string all;
        rig.step(20);
        for (const auto& word : rig.media.fonts.drawn())
            all += word.text + ' ';
        return all;
    };
    // One coin reaches both texts by different ways: object 2 asks the counter for val, object 3
    // asks the options for "coins". That gives "1 coins" from the one and "1" from the other.
    rig.object(1).state("inc");
    EXPECT_EQ(texts(), "1 coins 1 ");
    // Changed in the store and not through the counter. Both texts must follow, which also needs
    // the counter to report the new number as its val.
    rig.engine().options()->setInt("coins", 30);
    EXPECT_EQ(texts(), "30 coins 30 ");
    // Giving a parameter changes nothing on the screen yet; the text reads txt again when it is
    // set to "init". The check in between pins this down. Nothing was stored under "gems", so the
    // word itself is drawn in the end.
    rig.object(3).giveParam("txt", "gems");
    EXPECT_EQ(texts(), "30 coins 30 ");
    rig.object(3).state("init");
    EXPECT_EQ(texts(), "30 coins gems ");
}

// The counter has no max in its markup, while 50 lies in the store. Counting up to a stored number
// is a matter of showing it, so the state "read_anim" must leave the stored 50 as it was and not
// write a limited one back.
TEST(GCounter, CountsToWhatIsStoredAlsoAboveItsLimit) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="counter" level="coins"/>)");
    rig.engine().options()->setInt("coins", 50);
    rig.object(1).state("read_anim");
    EXPECT_EQ(rig.engine().options()->getInt("coins"), 50);
}

// Reaching the limit can set the counter back, by giving val or by its state "min". The reset
// arrives while the counter is still dealing with its own limit, and must not be overwritten by
// it.
TEST(GCounter, CanBeginAnewAtItsLimit) {
    for (const char* reset : {R"(par="val" val="0")", R"(st="min")"}) {
        SceneRig rig(formatText(R"(<obj id="1" type="counter" max="2"><maxChg obj="2" st="life"/></obj>
            <obj id="2" type="machine"><st id="idle"/><st id="life"><set obj="1" %s/></st></obj>)",
                                reset));
        // Three coins against a limit of 2, with time stepped only afterwards. The reset that
        // maxChg brings about must have the last word: the counter ends at 0, neither at the limit
        // of 2 nor at 3.
        for (int coin = 0; coin < 3; ++coin)
            rig.object(1).state("inc");
        rig.step(100);
        EXPECT_EQ(rig.object<GCounter>(1).value, 0) << reset;
    }
}

// One message can carry both a parameter and a state. The text reads txt when it enters "init", so
// the parameter has to arrive first; in the other order it would draw "Empty" once more and keep
// the new word to itself.
TEST(GCounter, GivesAParameterBeforeTheStateThatReadsIt) {
    SceneRig rig(R"(<obj id="1" type="counter" max="9"><incChg obj="2" par="txt" val="Full" st="init"/></obj>
        <obj id="2" type="text" txt="Empty"/>)");
    rig.object(1).state("inc");
    rig.step(50);
    EXPECT_THAT(rig.drawnTexts(), testing::HasSubstr("Full"));
}

/// Something that a display tells object 2 of, and the state that brings it about.
struct News {
    // The end of an opening tag, from type on, together with the message inside. The test adds the
    // closing tag, so an entry must not close the object itself.
    const char* display;
    // Setting this once on the display must lead to the event, at the latest within the 3000 ms
    // that the test then waits. The timer needs that time, as its second has to run out.
    const char* state;
};

// One entry for each way in which a display tells something. The bar appears twice, once with
// level="found" and once without, because a stored bar is still full after a restart while the
// other begins empty. The test tells them apart by searching for the word "level", so an entry
// that stores its value must contain it.
const News kNews[] = {
    {R"(type="counter" max="9"><incChg obj="2" st="count"/>)", "inc"},
    {R"(type="progress" maxVal="1" level="found"><stEnd obj="2" st="count"/>)", "next"},
    {R"(type="progress" maxVal="1"><stEnd obj="2" st="count"/>)", "next"},
    {R"(type="timer" val="1000" reverse="1"><nstEnd obj="2" st="count"/>)", "start"},
    {R"(type="slider" shift_value="1"><max_reached_state obj="2" st="count"/>)", "increase"},
};

// Object 2 counts the news in its x. The display is then put through whatever might make it repeat
// itself: a parameter set on it, a new init, a second visit and a restart.
TEST(Displays, TellOnceWhatHappenedOnce) {
    for (const auto& [display, state] : kNews) {
        SCOPED_TRACE(display);
        const std::string element = display + std::string("</obj>");
        // The same display is placed twice, as objects 1 and 3, and only the first is driven. With
        // level="found" both show one value and both reach the end, yet they have the same thing
        // to tell the same object, and the count must still be 1.
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" )" + element + R"(<obj id="3" )" + element +
                     SceneRig::tally(2));
        // A display must not tell anything merely because it was created. Half a second without
        // any action has to leave the count at 0.
        rig.step(500);
        EXPECT_EQ(rig.object(2).x, 0) << "before it happens";
        rig.object(1).state(state);
        rig.step(3000);
        EXPECT_EQ(rig.object(2).x, 1);
        // Setting a parameter and initialising the object again is what a button does that changes
        // a display. A bar that is full stays full in this, so it has reached nothing new.
        rig.object(1).giveParam("vis", "1");
        rig.object(1).init();
        rig.step(3000);
        EXPECT_EQ(rig.object(2).x, 1) << "when a button sets a parameter";
        ASSERT_TRUE(revisit(rig));
        rig.step(3000);
        EXPECT_EQ(rig.object(2).x, 1) << "at the next visit";
        ASSERT_TRUE(rig.start());
        rig.step(3000);
        // The tally itself is not stored, so it starts at 0 after a restart. A bar with a stored
        // value is still at its end and tells the receiver that has forgotten it: 1. The others
        // begin anew and have nothing to tell: 0. The comparison yields a bool, which stands for
        // exactly these two numbers.
        EXPECT_EQ(rig.object(2).x, element.find("level") != element.npos) << "after a restart, which it has forgotten";
    }
}

// The time is fed in by hand, in steps of 100 ms from 5000 down to 100, and each call makes the
// timer show itself. Twenty of these values lie at or below the mark of 2000, but they span two
// seconds, so the tally must be 2 and not 20.
TEST(GTimer, TellsOfALowTimeOnceASecondHoweverOftenItIsShown) {
    SceneRig rig(R"(<obj id="1" type="timer"><nstLow val="2000" obj="2" st="count"/></obj>)" + SceneRig::tally(2));
    for (int time = 5000; time > 0; time -= 100)
        setObjectValue(&rig.object(1), time);
    EXPECT_EQ(rig.object(2).x, 2);
}

// Follows a gift that becomes ready whenever a stored time is up. The end pays a coin and shows
// button 2; clicking the button hides it and starts the next round. A finished round must neither
// pay again at a later visit nor lose the button that belongs to it.
TEST(GTimer, PaysOnceForEachRoundOfAStoredTime) {
    for (const char* kept : {"", R"(deactsave="1")"}) {
        SceneRig rig(
            formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins" prof="1"/>
            <obj id="1" type="timer" val="2000" reverse="1" state="run" level="gift" %s><nstEnd obj="3" st="inc"/>
                <chgEnd obj="2" par="vis" val="1"/></obj>
            <obj id="2" type="button" w="20" h="20" vis="0"><chg obj="2" par="vis" val="0"/><nst obj="1" st="start"/></obj>)",
                       kept));
        // Lets 1500 ms pass before it looks, so each call also moves the clock. This counts when
        // the rounds are followed: a round of 2000 ms is still running after one call and over
        // after two.
        const auto expect = [&](const char* coins, bool isGiftShown, const char* when) {
            rig.step(1500);
            EXPECT_EQ(rig.object(3).getParam("val"), coins) << kept << when;
            EXPECT_EQ(rig.object(2).visible, isGiftShown) << kept << when;
        };
        rig.engine().options()->addPlayer("Ann");
        ASSERT_TRUE(revisit(rig));
        // Together with the 1500 ms in expect this makes 3500 ms, well past the round of 2000. The
        // coin is paid and the button is there.
        rig.step(2000);
        expect("1", true, "in the first round");
        ASSERT_TRUE(revisit(rig));
        expect("1", true, "at the next visit");
        // Rewrites the time in the project from 2000 to 3000, as an update would. The first
        // player's round was over under the old time and has to stay over; a timer that compared
        // again with the new length would run on and pay a second coin.
        rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), "2000", "3000"));
        ASSERT_TRUE(rig.start());
        expect("1", true, "after an update with a longer time");
        // The second player's round begins with his visit. Only 1500 of its 3000 ms have passed
        // when it is checked, so he has no coin and sees no button, although the first player's
        // time is long up.
        rig.engine().options()->addPlayer("Bob");
        ASSERT_TRUE(revisit(rig));
        expect("0", false, "for another player");
        rig.engine().options()->addPlayer("Ann");
        ASSERT_TRUE(revisit(rig));
        expect("1", true, "for the first one again");
        // Hits button 2, which covers 20 by 20 at the corner. It hides itself and starts the
        // timer, so the next check, 1500 ms into a round of 3000, finds the old coin and no
        // button.
        rig.click(5, 5);
        expect("1", false, "in another round");
        ASSERT_TRUE(rig.start());
        expect("1", false, "after a restart within it");
        // Another 3000 ms are a full round by themselves, so the end is reached however much of it
        // had run before the restart. The second coin shows that a new round pays again.
        rig.step(3000);
        expect("2", true, "at its end");
    }
}

// A stored time that is up has its message repeated at later visits if that message just leads the
// player somewhere, since otherwise he would be stuck on a screen whose game is over. If the
// script has paid something on the way, it must not run again. The flag in each pair says which of
// these applies.
TEST(GTimer, LeadsAwayAgainAsLongAsAStoredTimeIsUp) {
    for (const auto& [script, isLedAgain] :
         {std::pair(R"(<st id="lose"><set obj="1" par="al" val="0"/><wait tm="100" go="leave"/></st>)", true),
          {R"(<st id="lose"><set obj="4" st="leave"/><wait tm="100" go="idle"/></st>)", true},
          {R"(<st id="lose"><set obj="3" st="inc"/><wait tm="100" go="leave"/></st>)", false}}) {
        // Closes the machine's object as well. It is added to both machine 4 and machine 2, so
        // that each of them can lead to the other screen by its state "leave".
        const std::string leave = formatText(R"(<st id="leave"><init scr="%d"/></st></obj>)", SceneRig::kOtherScreenId);
        // The timer has two receivers at its end: counter 5 counts the losses, and machine 2 runs
        // the script under test. The counter shows whether the end itself was counted again, apart
        // from where the player was led.
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="gifts"/>
            <obj id="5" type="counter" max="9" level="losses" prof="1"/>
            <obj id="1" type="timer" val="2000" reverse="1" state="run" level="flight" prof="1">
                <nstEnd obj="5" st="inc"/><nstEnd obj="2" st="lose"/></obj>
            <obj id="4" type="machine"><st id="idle"/>)" +
                     leave + R"(<obj id="2" type="machine"><st id="idle"/>)" + script + leave);
        // Goes to the screen of the timer, waits twice the timer's 2000 ms and settles, so a
        // change of screen that was begun is finished. A failing ASSERT in here leaves only this
        // lambda, and the test goes on with the next call.
        const auto expect = [&](bool isLed, const char* losses, const char* when) {
            ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
            rig.step(4000);
            ASSERT_TRUE(rig.settle());
            EXPECT_EQ(rig.screenId(), isLed ? SceneRig::kOtherScreenId : SceneRig::kScreenId) << script << when;
            EXPECT_EQ(rig.engine().options()->getPlayerStr("losses"), losses) << script << when;
        };
        rig.engine().options()->addPlayer("Ann");
        expect(true, "1", "at the end");
        // The loss stays at 1 in both cases. Whether the player is led away again depends on the
        // script alone, and the restart that follows has to give the same answer as the second
        // visit.
        expect(isLedAgain, "1", "at the next visit");
        ASSERT_TRUE(rig.start());
        expect(isLedAgain, "1", "after a restart");
        rig.engine().options()->addPlayer("Bob");
        expect(true, "1", "for another player");
        rig.engine().options()->addPlayer("Ann");
        // Starting the timer begins another round, so its end counts as new: the losses rise to 2,
        // and the player is led away even by the script that pays.
        rig.object(1).state("start");
        expect(true, "2", "in another round");

        // The other screen shows the clock, too.
        rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), R"(<scr id="1000002"/>)",
                                                      R"(<scr id="1000002"><stg id="1000003"/></scr>)"));
        // Puts the stage with the clock on the screen that it leads to as well. The time is still
        // up there, so repeating the message would send the player to the screen on which he
        // already is.
        ASSERT_TRUE(rig.start() && visit(rig, SceneRig::kOtherScreenId));
        // The number of visits is noted and compared after 4000 ms. If the clock led there again
        // and again, the number would grow, and the player would be caught in a loop.
        const int visits = rig.engine().navigation.visit;
        rig.step(4000);
        EXPECT_EQ(rig.engine().navigation.visit, visits) << script;
    }
}

// A bar and a timer share the key "gift" and both set counter 3 to "inc". What the bar has told
// must not be taken for something that the timer has told already. The timer also lists the same
// message twice, and both of them count.
TEST(GTimer, PaysInEachRoundThoughOthersHavePaidTheSame) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="gift"><stEnd obj="3" st="inc"/></obj>
        <obj id="2" type="timer" val="1000" reverse="1" state="run" level="gift">
            <nstEnd obj="2" st="start"/><nstEnd obj="3" st="inc"/><nstEnd obj="3" st="inc"/></obj>)");
    // The bar is filled first and pays one coin. Each round of the timer then pays two, as its inc
    // is listed twice, and starts the timer again: 1, 3, 5.
    rig.object(1).state("next");
    for (const char* coins : {"1", "3", "5"}) {
        rig.step(1000);
        EXPECT_EQ(rig.object(3).getParam("val"), coins);
        rig.step(1000);
    }
}

// A script can put the bar at its end by giving val, without a step through "next". The message
// goes out with "update", once, whether the bar had time to notice the new value before or not.
// The markup sets no limit, and the test takes 100 for the end.
TEST(GProgress, TellsOfAnEndToWhichAScriptHasSetIt) {
    for (const int pause : {0, 500}) {
        SceneRig rig(R"(<obj id="1" type="progress"><stEnd obj="2" st="count"/></obj>)" + SceneRig::tally(2));
        rig.object(1).giveParam("val", "100");
        rig.step(pause);
        rig.object(1).state("update");
        EXPECT_EQ(rig.object(2).x, 1) << pause;
    }
}

// The message at the end runs a script that sets the bar back to 0 while the bar is still handling
// that end. The bar must look at its value again afterwards and not put itself into the state
// "end", which would belong to a full bar.
TEST(GProgress, IsNotAtItsEndOnceItsPrizeHasEmptiedIt) {
    SceneRig rig(R"(<obj id="1" type="progress" maxVal="1" plain="1"><stEnd obj="2" st="pay"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="pay"><set obj="1" par="val" val="0" st="update"/></st></obj>)");
    rig.object(1).state("next");
    rig.step(500);
    EXPECT_EQ(rig.stateOf(2), "pay");
    EXPECT_NE(rig.stateOf(1), "end");
}

// What the end has brought is partly forgotten between visits and partly kept, depending on the
// receiver. The bar has to restore the forgotten part and must not repeat the kept part. Buttons 2
// and 3 are readied directly, button 7 through a machine; counter 4 stores its number, counter 5
// doesn't; machine 6 pays gems after a wait and counts its wins; image 8 keeps its place.
TEST(GProgress, TellsAgainWhoeverHasForgottenItsEnd) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" level="stars" prof="1"><stEnd obj="2" st="up"/><stEnd obj="3" st="up"/>
            <stEnd obj="4" st="inc"/><stEnd obj="5" st="inc"/><stEnd obj="6" st="won"/><parEnd obj="8" par="x" val="30"/></obj>
        <obj id="2" type="button" state="disable"/><obj id="3" type="button" state="disable" memo="1"/>
        <obj id="4" type="counter" max="9" level="coins" prof="1"/><obj id="5" type="counter" max="9"/>
        <obj id="6" type="machine"><st id="idle"/><st id="won"><set obj="7" st="up"/><wait tm="100" go="pay"/></st>
            <st id="pay"><set obj="9" par="p.gems" op="+" val="5"/><set obj="-2" par="wins" op="+" val="1"/></st></obj>
        <obj id="7" type="button" state="disable"/><obj id="8" type="image" persist="1"/>)");
    // Used for changing players between visits. After the restart further down the options are
    // fetched through the engine again, as the lambda below does at each call.
    GOptions& options = *rig.engine().options();
    options.addPlayer("Ann");
    // Packs the whole outcome into one string: the states of objects 2, 3 and 7, then the two
    // counters without a space between them, the player's gems, the wins and the place of the
    // image. The second it waits covers the 100 ms of the machine.
    const auto all = [&] {
        rig.step(1000);
        std::string states;
        for (const int id : {2, 3, 7})
            states += std::string(rig.object(id).getStateName()) + ' ';
        return states + rig.object(4).getParam("val") + rig.object(5).getParam("val") + ' ' +
               rig.engine().options()->getPlayerStr("gems") + ' ' + rig.object(6).getParam("wins") + ' ' +
               rig.object(8).getParam("x");
    };
    rig.object(1).state("next");
    // Three buttons ready, one in each counter, 5 gems, 1 win, and the image at 30. The same
    // string after a revisit means that the buttons were readied again while no counter, gem or
    // win was added.
    const std::string won = "up up up 11 5 1 30";
    EXPECT_EQ(all(), won);
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(all(), won) << "at the next visit";
    options.addPlayer("Bob");
    ASSERT_TRUE(revisit(rig));
    // Nothing of the first player's end may show. The gems and the wins have no value at all here,
    // which leaves empty places between the spaces, so there are three spaces in a row before the
    // last 0.
    EXPECT_EQ(all(), "disable disable disable 00   0") << "for another player";
    options.addPlayer("Ann");
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(all(), won) << "for the first one again";
    // Leaves the screen before restarting, so the scene isn't open when the game ends. Afterwards
    // only counter 5 differs: it stores nothing, and a payment is not repeated for its sake.
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId) && rig.start() && visit(rig, SceneRig::kScreenId));
    // As ever, that forgets a counter which stores nothing.
    EXPECT_EQ(all(), "up up up 10 5 1 30") << "after a restart";
    // The machine is set to "won" by the test and not by the bar. Whatever is remembered about the
    // bar's message must not block the same state when it comes from elsewhere, so the gems go
    // from 5 to 10.
    rig.object(6).state("won");
    rig.step(1000);
    EXPECT_EQ(rig.engine().options()->getPlayerInt("gems"), 10) << "from somebody else";
}

/// Object 2, which a full bar tells something, and which pays a coin to counter 3 once it is clicked or has run out.
struct Told {
    // The messages inside bar 1, as raw markup. Several can be listed, and they may go to helpers
    // with other ids instead of object 2.
    const char* news;
    // The rest of object 2's tag with its content. An entry may close object 2 and add helpers
    // such as 4, 5 or 6; the last object stays open, because the test appends the closing tag.
    const char* object;
    /// How the player leaves it.
    const char* state;
};

// Each entry is another way to take one prize: a machine that is clicked, a window with a button,
// a script beside it that asks for the state first, a timer that runs out. The prize has to come
// within reach of a click at x 55, y 5, which is why most things sit at x 50 with a width of 20,
// and the machine in the first entry moves there. Counter 3 receives the coin. The entries differ
// in where the click is noticed, since that is what has to be remembered.
const Told kTold[] = {
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine" w="20" h="20"><st id="shut"/>
        <st id="open"><move tx="50" tm="100" go="wait"/></st><st id="wait"><click go="taken"/></st>
        <st id="taken"><init al="0.5"/><set obj="3" st="inc"/></st>)",
     "taken"},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine" x="50" w="20" h="20"><st id="shut"/>
        <st id="open"><set obj="4" par="vis" val="1"/><click go="taken"/></st><st id="taken"><set obj="3" st="inc"/></st></obj>
        <obj id="4" type="image" vis="0">)",
     "taken"},
    {R"(<stCh obj="2" st="jump"/><stEnd obj="2" st="open"/>)", R"(type="machine" w="60" h="20"><st id="shut"/>
        <st id="jump"><move dy="-10" tm="100" go="shut"/></st><st id="open"><set obj="-2" st="ready"/></st>
        <st id="ready"><click go="taken"/></st><st id="taken"><set obj="3" st="inc"/></st>)",
     "taken"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="2" st="shut"/><nst obj="3" st="inc"/></obj>)",
     "shut"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="machine" x="50" w="20" h="20"><st id="full"><click go="taken"/></st>
            <st id="taken"><set obj="3" st="inc"/><wait tm="100" go="bye"/></st><st id="bye"><set obj="2" st="shut"/></st></obj>)",
     "shut"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="5" st="pay"/></obj></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="pay"><set obj="3" par="val" op="+" val="1"/><wait tm="100" go="bye"/></st><st id="bye"><set obj="2" st="shut"/></st>)",
     "shut"},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine"><st id="shut"/><st id="open"/><st id="sold"/></obj>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="5" st="ask"/></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="ask"><if obj="2" st="open" go="sell"/></st><st id="sell"><set obj="3" st="inc"/><set obj="2" st="sold"/></st>)",
     "sold"},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine"><st id="shut"/><st id="open"/><st id="sold"/></obj>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="5" st="ask"/></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="ask"><if obj="2" st="open" go="sell"/></st><st id="sell"><set obj="3" st="inc"/><set obj="6" st="fly"/></st>
        </obj><obj id="6" type="machine"><st id="idle"/><st id="fly"><move y="50" tm="100" go="give"/></st>
            <st id="give"><set obj="2" st="sold"/></st>)",
     "sold"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="machine" x="50" w="20" h="20"><st id="full"><click go="taken"/></st>
            <st id="taken"><set obj="3" st="inc"/></st></obj>)",
     "open"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="3" st="inc"/><nst obj="4" st="disable"/></obj>)",
     "open"},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine"><st id="shut"/><st id="open"/><st id="sold"/></obj>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="5" st="ask"/></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="ask"><if obj="2" st="sold" go="idle"/><if obj="3" par="val" val="5" go="poor"/><set obj="3" st="inc"/>
                <set obj="2" st="sold"/></st><st id="poor"><set obj="2" st="open"/></st>)",
     "sold"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="machine"><st id="shut"/><st id="open"><set obj="-2" par="n" val="0" go="blink"/></st>
        <st id="blink"><set obj="-2" par="n" op="+" val="1"/><if par="n" op=">" val="3" go="paid"/><wait tm="60" go="blink"/></st>
        <st id="paid"><set obj="3" st="inc"/></st>)",
     "paid"},
    {R"(<stEnd obj="2" st="up"/>)", R"(type="button" x="50" w="20" h="20" state="disable">
        <nst obj="2" st="disable"/><nst obj="3" st="inc"/>)",
     "disable"},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="button" x="50" w="20" h="20" vis="0">
        <chg obj="2" par="vis" val="0"/><nst obj="3" st="inc"/>)",
     "up"},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="image" w="300" h="200" vis="0">
        <obj id="4" type="button" x="50" w="20" h="20"><chg obj="2" par="vis" val="0"/><nst obj="3" st="inc"/></obj>)",
     ""},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="button" x="50" w="20" h="20" vis="0">
        <nst obj="2" st="end"/><nst obj="3" st="inc"/>)",
     "end"},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="machine" x="50" w="20" h="20" vis="0">
        <st id="full"><click go="taken"/></st><st id="taken"><set obj="3" st="inc"/></st>)",
     "taken"},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="machine" w="200" h="100" vis="0"><st id="open"/>
        <st id="close"><move al="0" tm="200"/></st>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="2" st="close"/><nst obj="3" st="inc"/></obj>)",
     "close"},
    {R"(<range begVal="1" endVal="9" objBeg="2" stBeg="open"/>)", R"(type="machine" x="50" w="20" h="20"><st id="shut"/>
        <st id="open"><click go="taken"/></st><st id="taken"><set obj="3" st="inc"/></st>)",
     "taken"},
    {R"(<stEnd obj="5" st="show"/>)", R"(type="button" x="50" w="20" h="20" vis="0">
        <chg obj="2" par="vis" val="0"/><nst obj="3" st="inc"/></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="show"><set obj="2" par="vis" val="1"/></st>)",
     "up"},
    {R"(<stEnd obj="2" st="run"/>)", R"(type="timer" val="1000" reverse="1"><nstEnd obj="3" st="inc"/>)", "pause"},
    {R"(<stEnd obj="2" st="inc"/>)", R"(type="counter" max="9"><incChg obj="3" st="inc"/>)", "wait"},
    {R"(<parEnd obj="4" par="obj" val="2"/><parEnd obj="4" par="st" val="won"/><stEnd obj="4" st="add_state_last"/>
        <stEnd obj="4" st="next"/>)",
     R"(type="machine"><st id="idle"/><st id="won"><wait tm="1000" go="paid"/></st><st id="paid"><set obj="3" st="inc"/></st>
        </obj><obj id="4" type="statesmanager">)",
     "paid"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="5" st="pay"/><nst obj="2" st="shut"/></obj></obj>
        <obj id="5" type="machine"><st id="idle"/>
            <st id="pay"><play snd="7"/><set obj="3" par="val" op="+" val="1" go="idle"/></st>)",
     "shut"},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine" x="50" w="20" h="20"><st id="shut"/>
        <st id="open"><click go="taken"/></st><st id="taken"><set obj="5" st="pay"/></st></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="pay"><set obj="3" par="val" op="+" val="1"/></st>)",
     "taken"},
    {R"(<stEnd obj="2" st="open"/><parEnd obj="5" par="vis" val="1"/>)", R"(type="machine" x="50" w="20" h="20">
        <st id="shut"/><st id="open"><click go="taken"/></st><st id="taken"><set obj="5" par="vis" val="0"/>
        <set obj="3" st="inc"/></st></obj><obj id="5" type="image" vis="0">)",
     "taken"},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="image" vis="0"><obj id="4" type="checkbox" x="50" w="20" h="20">
        <chgOn obj="2" par="vis" val="0"/><nstOn obj="3" st="inc"/></obj>)",
     ""},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine" x="50" w="20" h="20"><st id="shut"/>
        <st id="open"><click go="taken"/></st><st id="taken"><set obj="3" st="inc"/><set obj="5" st="fly"/></st></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="fly"><move y="-50" tm="100" go="idle"/></st>)",
     "taken"},
    {R"(<stEnd obj="2" st="open"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="4" type="button" x="50" w="20" h="20"><nst obj="3" st="inc"/><nst obj="2" st="shut"/>
        <chg obj="5" par="vis" val="1"/></obj></obj><obj id="5" type="text" txt="+1" vis="0">)",
     "shut"},
    {R"(<parEnd obj="2" par="vis" val="1"/>)", R"(type="image" vis="0"><obj id="4" type="button" x="50" w="20" h="20">
        <nst obj="3" st="inc"/><chg obj="2" par="vis" val="0"/><nst obj="5" st="up"/></obj></obj>
        <obj id="5" type="machine" x="200"><st id="off"/><st id="up"><click go="in"/></st><st id="in"><init scr="7"/></st>)",
     ""},
    {R"(<parEnd obj="2" par="vis" val="1"/><parEnd obj="4" par="vis" val="1"/>)", R"(type="image" vis="0"/>
        <obj id="4" type="button" x="50" w="20" h="20" vis="0"><chg obj="2" par="vis" val="0"/>
        <chg obj="4" par="vis" val="0"/><nst obj="3" st="inc"/>)",
     ""},
    {R"(<stEnd obj="2" st="open"/><parEnd obj="4" par="vis" val="1"/>)",
     R"(type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st></obj>
        <obj id="4" type="button" x="50" w="20" h="20" vis="0"><chg obj="4" par="vis" val="0"/><nst obj="2" st="shut"/>
        <nst obj="3" st="inc"/>)",
     "shut"},
    {R"(<stEnd obj="2" st="open"/>)", R"(type="machine" x="50" w="20" h="20"><st id="shut"/>
        <st id="open"><click go="taken"/></st><st id="taken"><set obj="3" st="inc"/></st>
        <st id="wiggle"><move dy="0" tm="100" go="open"/></st></obj>
        <obj id="4" type="machine"><st id="look"><if obj="2" st="open" go="hint"/><wait tm="50" go="look"/></st>
        <st id="hint"><set obj="2" st="wiggle"/></st>)",
     "taken"},
};

// Fills the bar once, takes the prize and comes back three times, clicking each time as if the
// prize were still there. The coin must stay single and object 2 must end in the state in which
// the player left it.
TEST(GProgress, FindsWhatItHasToldAsThePlayerHasLeftIt) {
    for (const auto& [news, object, state] : kTold) {
        SCOPED_TRACE(object);
        SceneRig rig(
            formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="stars" prof="1">
            %s</obj><obj id="3" type="counter" max="9" level="coins" prof="1"/><obj id="2" %s</obj>)",
                       news, object));
        rig.object(1).state("next");
        // Four passes over one and the same prize. The first ends with a revisit, the others with
        // a restart, so the checks see the state kept in the running game as well as the one read
        // back from the save.
        for (const char* when : {"at once", "at the next visit", "after a restart", "after another"}) {
            rig.step(500);
            // Clicks where the prize lies after half a second, which is time enough for moves of
            // 100 ms to arrive. The 3000 ms that follow cover the slowest entries, such as the
            // machine that waits 1000 ms before it pays.
            rig.click(55, 5);
            rig.step(3000);
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << when;
            // The entries of the list are char pointers, so one side is made a string_view to
            // compare the text and not the addresses.
            ASSERT_TRUE(when == std::string_view("at once") ? revisit(rig) : rig.start());
        }
        rig.step(500);
        // Looked at after the last restart without another click, so it is the restored state.
        // Ending in "open" here is right only for those entries whose prize lies in a button
        // inside a window that stays open.
        EXPECT_EQ(rig.stateOf(2), state);
        // The bar and the counter have prof="1", so the second player starts with an empty bar and
        // no coin. He fills the bar, leaves before taking the prize, and must find it waiting:
        // what the first player has taken may not count for him.
        rig.engine().options()->addPlayer("Bob");
        rig.object(1).state("next");
        ASSERT_TRUE(revisit(rig));
        rig.step(500);
        rig.click(55, 5);
        rig.step(3000);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << "for another player";
    }
}

// The game can put the player on another screen when he comes back to it from outside, without his
// having left the first one in the ordinary way. A chest emptied before must still be empty when
// he returns.
TEST(GProgress, LeavesAChestEmptyWhenAScreenGreetsThePlayerWhoHasMinimisedTheGame) {
    // Starts with the default scene, whose layout is then replaced by one with two screens of its
    // own. The attribute gl="2" on the second is what makes it the greeting screen, as the
    // assertion after the resume confirms.
    SceneRig rig;
    rig.project.write("layout.xml",
                      formatText(R"(<layout><stages><stg id="11"/><stg id="10"><obj id="9" type="options"/>
        <obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine" w="20" h="20"><st id="shut"/><st id="open"><click go="pay"/></st>
            <st id="pay"><set obj="3" st="inc"/><wait tm="100" go="empty"/></st><st id="empty"/></obj></stg></stages>
        <screens><scr id="%d"><stg id="10"/></scr><scr id="%d" gl="2"><stg id="11"/></scr></screens></layout>)",
                                 SceneRig::kScreenId, SceneRig::kOtherScreenId));
    // Has the new layout taken over before the first object is looked up.
    ASSERT_TRUE(rig.settle());
    rig.object(1).state("next");
    // Each pass clicks the chest, minimises the game, checks that the greeting screen came up and
    // goes back. The first pass pays; the other two click the same place and have to leave the
    // coins at 1.
    for (int visits = 0; visits < 3; ++visits) {
        rig.step(1000);
        rig.click(5, 5);
        rig.step(1000);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visits;
        // Pausing and resuming go through the game and not through the rig's revisit, because the
        // leap to the greeting screen happens there.
        rig.game().onPause();
        rig.game().onResume(true);
        ASSERT_TRUE(rig.settle());
        ASSERT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    }
}

// The click that pays falls on something other than the object that the bar told. In the first
// scene button 2 opens a window with the paying button in it; in the second machine 2 shows one
// button after the other. What was taken must be traced back to the told object, or the next visit
// would offer it again.
TEST(GProgress, PaysOnceThoughTheButtonLiesElsewhereThanWhatWasTold) {
    for (const char* gift : {R"(<stEnd obj="2" st="up"/></obj>
            <obj id="2" type="button" x="50" w="20" h="20" state="disable"><nst obj="4" st="open"/></obj><obj id="4" type="mwindow">
                <st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st><obj id="5" type="button" x="80" w="20" h="20">
                <nst obj="3" st="inc"/><nst obj="4" st="shut"/><nst obj="2" st="disable"/></obj></obj>)",
                             R"(<stEnd obj="2" st="one"/></obj><obj id="4" type="button" x="50" w="20" h="20" vis="0">
                <nst obj="2" st="two"/></obj><obj id="5" type="button" x="80" w="20" h="20" vis="0"><nst obj="2" st="won"/></obj>
            <obj id="2" type="machine"><st id="idle"/><st id="one"><set obj="4" par="vis" val="1"/></st>
                <st id="two"><set obj="4" par="vis" val="0"/><set obj="5" par="vis" val="1"/></st>
                <st id="won"><set obj="5" par="vis" val="0"/><set obj="3" st="inc"/></st></obj>)"}) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars">)" +
                     std::string(gift));
        rig.object(1).state("next");
        for (int visits = 0; visits < 4; ++visits) {
            // First the button at x 50, then the one at x 80, each after a second. On later visits
            // neither may lead to a coin. The comma keeps both calls in the loop's single
            // statement.
            for (const float x : {55, 85})
                rig.step(1000), rig.click(x, 5);
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << gift << visits;
            // Two returns within the running game, then two restarts, so both kinds of memory are
            // tried after the prize was taken.
            ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
        }
    }
}

// The machine enters its first state "shut" at the beginning of a visit, and that state hides the
// button. The bar's message has to be applied after it, so the button is visible again a second
// later. In the other order the place would vanish on the second visit.
TEST(GProgress, ShowsAPlaceThatItHasOpenedAtEachVisitThoughAFirstStateHidesIt) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="button"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine"><st id="shut"><set obj="3" par="vis" val="0"/></st>
            <st id="open"><set obj="3" par="vis" val="1"/></st></obj>)");
    rig.object(1).state("next");
    for (int visits = 0; visits < 4; ++visits) {
        rig.step(1000);
        EXPECT_TRUE(rig.object(3).visible) << visits;
        ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
    }
}

// The bar starts a timer of 90 seconds and the player pauses it. A pause belongs to the visit in
// which it was made: on his return the timer must run, since nothing on the screen might set it
// going again.
TEST(GProgress, BeginsAGameAnewThatThePlayerHasPaused) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="2" type="timer" val="90000" reverse="1"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="start"/></obj>
        <obj id="3" type="button" w="20" h="20"><nst obj="2" st="pause"/></obj>)");
    rig.object(1).state("next");
    rig.step(1000);
    rig.click(5, 5);
    EXPECT_EQ(rig.stateOf(2), "pause");
    ASSERT_TRUE(revisit(rig));
    rig.step(1000);
    EXPECT_EQ(rig.stateOf(2), "run");
}

// A bar opens a little game that can be won again at each visit. The prize comes from winning the
// game and not from filling the bar, so it is due each time: 1, 2, 3 coins. The won window must be
// closed on return, though it was open when the player left.
TEST(GProgress, BeginsAGameAnewThatThePlayerHasWonAndLeft) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="7" par="vis" val="1"/></obj>
        <obj id="7" type="image" vis="0"><obj id="4" type="memory" y="90" rows="1" cols="2" tmOpening="40" tmClosing="40">
                <memoClassicPars bg="1" pict0="2"/><winChgSt obj="2" st="open"/></obj>
            <obj id="5" type="button" w="20" h="20"><nst obj="4" st="match_pair"/></obj></obj>
        <obj id="2" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="6" type="button" x="50" w="20" h="20" scr="%d"><nst obj="3" st="inc"/></obj></obj>)",
                            SceneRig::kOtherScreenId));
    rig.object(1).state("next");
    // In each pass the click at 5 solves the pair, the 4000 ms let the cards turn and the window
    // open, and the click at 55 takes the coin and leads to the other screen. The check of object
    // 2 beforehand makes sure that the coin isn't taken from a window left open by the former
    // pass.
    for (const char* coins : {"1", "2", "3"}) {
        rig.step(2000);
        EXPECT_FALSE(rig.object(2).visible) << coins;
        rig.click(5, 5);
        rig.step(4000);
        rig.click(55, 5);
        EXPECT_EQ(rig.object(3).getParam("val"), coins);
        ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kScreenId));
    }
}

// Opening the message pauses the game, and its button resumes it. After a restart the message is
// done with and stays closed. The pause it made must then go too, because the button that would
// end it can no longer be reached.
TEST(GProgress, BeginsAGameAnewThatItsMessageHasPaused) {
    // The second variant adds a coin to the same button. A message that has paid is kept closed so
    // as not to pay again, one without payment simply because it was read; the game may be paused
    // in neither case.
    for (const char* gift : {"", R"(<nst obj="3" st="inc"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="4" type="memory" y="90" rows="1" cols="2" tmOpening="40" tmClosing="40">
                <memoClassicPars bg="1" pict0="2"/><winChgSt obj="5" st="disable"/></obj><obj id="5" type="button"/>
            <obj id="2" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st>
                <st id="open"><init vis="1"/><set obj="4" st="pause"/></st><obj id="6" type="button" w="20" h="20">
                    <nst obj="2" st="shut"/>%s<nst obj="4" st="resume"/></obj></obj>)",
                                gift));
        rig.object(1).state("next");
        rig.step(500);
        rig.click(5, 5);
        for (int visits = 0; visits < 2; ++visits) {
            ASSERT_TRUE(rig.start());
            rig.step(500);
            EXPECT_FALSE(rig.object(2).visible) << gift << visits;
            EXPECT_NE(rig.stateOf(4), "pause") << gift << visits;
        }
    }
}

// The player starts a clock in the opened place and leaves before it is up. Its button is disabled
// meanwhile and freed by the clock's end. If the clock did not run again after his return, the
// button would stay locked for good and no further coin could come.
TEST(GProgress, RunsAClockAgainForWhichThePlayerWaitsInItsPlace) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
        <obj id="2" type="image" vis="0"><obj id="4" type="timer" val="1000" reverse="1">
                <nstEnd obj="3" st="inc"/><nstEnd obj="5" st="up"/></obj>
            <obj id="5" type="button" w="20" h="20"><nst obj="4" st="start"/><nst obj="5" st="disable"/></obj></obj>)");
    rig.object(1).state("next");
    for (const char* coins : {"1", "2", "3", "4"}) {
        rig.step(500);
        rig.click(5, 5);
        EXPECT_EQ(rig.stateOf(5), "disable");
        // Compares single digits as text, which is right for "1" to "4". The first two rounds
        // return within the game, the last two restart it.
        ASSERT_TRUE(coins < std::string_view("3") ? revisit(rig) : rig.start());
        // Twice the clock's 1000 ms, so the round begun before leaving has ended by the check. The
        // coin must equal the number of the round: one for each, neither lost nor doubled by the
        // return.
        rig.step(2000);
        EXPECT_EQ(rig.object(3).getParam("val"), coins);
    }
}

// Button 5 begins the game and locks itself until the game is won. When the player leaves in the
// middle, the game is gone but the lock is remembered, so the lock has to be dropped with it.
TEST(GProgress, FreesAButtonAgainThatAGameHasLockedAsThePlayerLeft) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
        <obj id="2" type="image" vis="0"><obj id="5" type="button" w="20" h="20">
                <nst obj="4" st="beg"/><nst obj="5" st="disable"/></obj>
            <obj id="6" type="button" x="50" w="20" h="20"><nst obj="4" st="match_pair"/></obj>
            <obj id="4" type="memory" y="90" rows="1" cols="2" tmOpening="40" tmClosing="40">
                <memoClassicPars bg="1" pict0="2"/><winChgSt obj="5" st="up"/></obj></obj>)");
    rig.object(1).state("next");
    // The first round is left unwon and the next two are won. A round that follows an unwon one is
    // the critical case: the button must have come back so that the click can begin a game, whose
    // win then sets it to "up".
    for (const bool wins : {false, true, true}) {
        rig.step(500);
        rig.click(5, 5);
        EXPECT_EQ(rig.stateOf(5), "disable");
        rig.step(2000);
        if (wins)
            rig.click(55, 5), rig.step(4000);
        EXPECT_EQ(rig.stateOf(5), wins ? "up" : "disable");
        ASSERT_TRUE(rig.start());
    }
}

// Feeding costs a coin and sets object 2 to "eats" for 900 ms, after which machine 5 brings it
// back to "here". Leaving after 300 ms cuts this short. Since the payment was for a passing state,
// object 2 must be found as the bar told it and not stay at "eats" with nobody left to end it.
TEST(GProgress, FindsWhatSomebodyHasPaidForJustForAWhileAsItHasToldIt) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" val="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="here"/></obj>
        <obj id="2" type="machine"><st id="away"/><st id="here"/><st id="eats"/></obj>
        <obj id="4" type="button" w="20" h="20"><nst obj="5" st="feed"/></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="feed"><set obj="3" par="val" op="-" val="1"/><set obj="2" st="eats"/><wait tm="900" go="done"/></st>
            <st id="done"><set obj="2" st="here"/></st></obj>)");
    rig.object(1).state("next");
    rig.step(1000);
    rig.click(5, 5);
    rig.step(300);
    EXPECT_EQ(rig.stateOf(2), "eats");
    ASSERT_TRUE(revisit(rig));
    rig.step(1000);
    EXPECT_EQ(rig.stateOf(2), "here");
}

// Clicking button 2 hides it, which elsewhere means that a prize is taken. Here another button
// shows it again, so hiding is not final. The restart comes after button 4 has shown it, and it
// has to be visible.
TEST(GProgress, ShowsAButtonAgainThatHidesItselfUntilAnotherIsClicked) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
        <obj id="2" type="button" w="20" h="20" vis="0"><chg obj="2" par="vis" val="0"/></obj>
        <obj id="4" type="button" x="50" w="20" h="20"><chg obj="2" par="vis" val="1"/></obj>)");
    rig.object(1).state("next");
    for (int visits = 0; visits < 3; ++visits) {
        // The click at 5 hides the button, the one at 55 brings it back; the flag is the expected
        // visibility after each. The order counts, for the pass must end with the button visible
        // before the restart.
        for (const auto& [x, isSeen] : {std::pair(5, false), {55, true}}) {
            rig.step(1000);
            rig.click(static_cast<float>(x), 5);
            EXPECT_EQ(rig.object(2).visible, isSeen) << visits;
        }
        ASSERT_TRUE(rig.start());
        rig.step(1000);
        EXPECT_TRUE(rig.object(2).visible) << visits;
    }
}

// This machine writes its own progress into the player's "p.field" and looks it up in its first
// state. Its own note is then more recent than anything remembered about the bar's message. The
// scene is tried with the machine shown by a parameter and told by a state.
TEST(GProgress, BelievesAMachineThatNotesHowFarItIs) {
    for (const auto& [news, vis] :
         {std::pair(R"(<parEnd obj="2" par="vis" val="1"/>)", "0"), {R"(<stEnd obj="2" st="look"/>)", "1"}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="1" level="stars">%s</obj>
            <obj id="2" type="machine" w="20" h="20" vis="%s"><st id="look"><if obj="9" par="p.field" val="2" go="ripe"/>
                <if obj="9" par="p.field" val="1" go="grows"/><click go="sow"/></st>
                <st id="sow"><set obj="9" par="p.field" val="1" go="grows"/></st><st id="grows"/>
                <st id="grown"><set obj="9" par="p.field" val="2" go="ripe"/></st><st id="ripe"/></obj>)",
                                news, vis));
        // The machine looks, finds no note and waits for the click. The click sows: the field
        // becomes 1 and the machine reaches "grows".
        rig.object(1).state("next");
        rig.step(1000);
        rig.click(5, 5);
        EXPECT_EQ(rig.stateOf(2), "grows");
        // It ripens while the player is away.
        rig.object(9).setParam("p.field", "2");
        for (int visits = 0; visits < 2; ++visits) {
            ASSERT_TRUE(rig.start());
            rig.step(1000);
            EXPECT_EQ(rig.stateOf(2), "ripe") << news;
        }
    }
}

// The coin is on its way for 1000 ms after the click, and the chest is marked empty at once.
// Leaving in between may lose the flight but not the coin: it has to arrive after the return,
// exactly once.
TEST(GProgress, HasCoinsArriveThatWereFlyingAsThePlayerLeft) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="full"/></obj>
        <obj id="2" type="machine"><st id="none"/><st id="full"/><st id="empty"/></obj>
        <obj id="4" type="button" w="20" h="20"><nst obj="5" st="ask"/></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="ask"><if obj="2" st="full" go="fly"/></st>
            <st id="fly"><set obj="2" st="empty"/><wait tm="1000" go="pay"/></st><st id="pay"><set obj="3" st="inc"/></st></obj>)");
    rig.object(1).state("next");
    rig.step(1000);
    // The first wait of 500 ms is shorter than the flight, so the player leaves with the coin
    // under way. The later passes click the empty chest; "ask" finds object 2 no longer "full",
    // and the coins stay at 1.
    for (const int wait : {500, 2000, 2000}) {
        rig.click(5, 5);
        rig.step(wait);
        ASSERT_TRUE(revisit(rig));
        rig.step(1000);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << wait;
    }
    EXPECT_EQ(rig.stateOf(2), "empty");
}

// The script uses up the key as it opens the gate. Running it again after the restart would fail,
// as "p.key" is 0 by then, and showing just the bar's own "shut" would cost the player his key. So
// the gate itself has to be remembered as open.
TEST(GProgress, LeavesAGateOpenForWhichAKeyWasUsed) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="shut"/></obj>
        <obj id="2" type="machine"><st id="none"/><st id="shut"/><st id="open"/></obj>
        <obj id="4" type="button" w="20" h="20"><nst obj="5" st="use"/></obj><obj id="5" type="machine"><st id="idle"/>
            <st id="use"><if obj="9" par="p.key" val="0" go="idle"/><set obj="9" par="p.key" val="0"/>
                <set obj="2" st="open"/></st></obj>)");
    rig.object(9).setParam("p.key", "1");
    rig.object(1).state("next");
    rig.step(1000);
    rig.click(5, 5);
    ASSERT_TRUE(rig.start());
    rig.step(1000);
    EXPECT_EQ(rig.stateOf(2), "open");
}

// An update may change the steps between the bar's message and the coin. Whoever has been paid in
// one version must not be paid in another. The five versions are combined with one another, each
// with itself as well, which makes 25 runs.
TEST(GProgress, PaysOnceThoughUpdatesLeadToTheMoneyInOtherSteps) {
    // The first string is the state that the bar tells, the second the states between "shut" and
    // "done". They differ in the name of the first step, in how many clicks are needed and in
    // waits of 50 ms, but each of them pays one coin in the end.
    const std::pair<const char*, const char*> versions[] = {
        {"open", R"(<st id="open"><click go="pay"/></st><st id="pay"><set obj="3" st="inc" go="done"/></st>)"},
        {"pay", R"(<st id="pay"><set obj="3" st="inc" go="done"/></st>)"},
        {"hello", R"(<st id="hello"><wait tm="50" go="open"/></st><st id="open"><click go="pay"/></st>
            <st id="pay"><set obj="3" st="inc" go="done"/></st>)"},
        {"open", R"(<st id="open"><click go="sure"/></st><st id="sure"><click go="pay"/></st>
            <st id="pay"><set obj="3" st="inc" go="done"/></st>)"},
        {"open", R"(<st id="open"><click go="pay"/></st><st id="pay"><wait tm="50" go="land"/></st>
            <st id="land"><set obj="3" st="inc" go="done"/></st>)"},
    };
    // Puts a version into the scene. The result serves both as the markup of the rig and as the
    // text to be searched for when an update replaces it, so the two have to be built by the same
    // function.
    const auto layout = [](const auto& version) {
        return formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="%s"/></obj>
            <obj id="2" type="machine" w="20" h="20"><st id="shut"/>%s<st id="done"/></obj>)",
                          version.first, version.second);
    };
    for (const auto& first : versions) {
        for (const auto& second : versions) {
            SCOPED_TRACE(std::string(first.second) + " -> " + second.second);
            SceneRig rig(layout(first));
            // The project as it is with the first version. Updates are made from this copy and not
            // from the current file, so the search text is sure to be found whichever version was
            // written last.
            const std::string project = rig.project.read("layout.xml");
            rig.object(1).state("next");
            // The play and the check come before the write, so they concern the version of the
            // pass before: first, then second, then first again. This covers an update as well as
            // a step back.
            for (const auto& version : {&second, &first, &second}) {
                // Three clicks, 500 ms apart. The longest way needs two, so one is left over to
                // click a chest that should be empty by then.
                for (int clicks = 0; clicks < 3; ++clicks)
                    rig.step(500), rig.click(5, 5);
                EXPECT_EQ(rig.object(3).getParam("val"), "1");
                rig.project.write("layout.xml", strReplaceAll(project, layout(first), layout(*version)));
                ASSERT_TRUE(rig.start());
            }
        }
    }
}

/// A place that a full bar has opened. At each of three visits the player clicks there. The game is started anew each
/// time, the last time in another version.
struct LeftPlace {
    // Describes the case in the message of a failed check.
    const char* what;
    // Markup that goes inside image 7, which the bar makes visible. Object 2 is the one whose
    // state is compared, and counter 3 lies outside with room for -9 to 9, so that prices can lead
    // below zero.
    const char* objects;
    // The text that the update replaces throughout the layout, with the one below as its
    // replacement. A first letter of m has a meaning in the test: it marks the case about maxVal
    // and gives the bar a coin to pay.
    const char* former;
    const char* present;
    /// The coins, and the state of object 2.
    const char* found;
    // The x of the clicks in each visit, at y 5. One click at 5 is the usual case; entries with a
    // second button at x 50 add 55.
    std::vector<float> clicks = {5};
};

// The expected strings sum up three visits. A level that takes a coin ends at -3, since playing is
// meant to cost each time, whereas a prize stays at 1. For the check box, the first visit pays 1
// and gets 2 back for unticking, which makes 1; the second merely ticks it again; the third
// unticks it: 3 and "off". The lamp is switched at each visit, so after three it is on.
const LeftPlace kLeftPlaces[] = {
    {"no coins, which locks the button for a moment",
     R"(<obj id="2" type="button" w="20" h="20"><nst obj="4" st="buy"/></obj><obj id="4" type="machine"><st id="idle"/>
        <st id="buy"><if obj="3" par="val" op="&lt;" val="5" go="poor"/></st>
        <st id="poor"><set obj="2" st="disable"/><wait tm="1000" go="idle2"/></st><st id="idle2"><set obj="2" st="up"/></st></obj>)",
     "", "", "0 up"},
    {"a prize that leads on",
     R"(<obj id="2" type="machine" w="20" h="20"><st id="full"><click go="pay"/></st>
        <st id="pay"><set obj="3" st="inc"/><init scr="1000002" go="empty"/></st><st id="empty"/></obj>)",
     "", "", "1 empty"},
    {"a level that counts its players",
     R"(<obj id="2" type="machine" w="20" h="20"><st id="open"><click go="play"/></st>
        <st id="play"><set obj="3" st="inc"/><init scr="1000002"/></st></obj>)",
     "", "", "1 open"},
    {"a level that takes a coin",
     R"(<obj id="2" type="machine" w="20" h="20"><st id="open"><click go="play"/></st>
        <st id="play"><set obj="3" st="dec"/><init scr="1000002"/></st></obj>)",
     "", "", "-3 open"},
    {"an update whose bar asks for more", R"(<obj id="2" type="image"/>)", R"(maxVal="1")", R"(maxVal="2")", "1 "},
    {"an update with another last state",
     R"(<obj id="2" type="machine" w="20" h="20"><st id="full"><click go="pay"/></st>
        <st id="pay"><set obj="3" st="inc"/><wait tm="100" go="empty"/></st><st id="empty"/></obj>)",
     "empty", "bare", "1 bare"},
    {"a house of which its script counts the levels, looked at again",
     R"(<obj id="2" type="machine"><st id="none"/><st id="hut"/><st id="castle"/></obj>
        <obj id="4" type="machine" w="20" h="20"><st id="idle"><click go="ask"/></st>
            <st id="ask"><if obj="3" par="val" op="&lt;" val="0" go="look"/><set obj="3" st="dec"/>
                <set obj="-2" par="level" op="+" val="1"/><switch obj="-2" par="level" cases="1:first,2:second"/></st>
            <st id="first"><set obj="2" st="hut" go="idle"/></st><st id="second"><set obj="2" st="castle" go="idle"/></st>
            <st id="look"><set obj="8" st="open" go="idle"/></st></obj>
        <obj id="8" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st></obj>)",
     "", "", "-1 hut"},
    {"an apple that was bought and taken, and a look at the shop",
     R"(<obj id="2" type="button" x="50" w="20" h="20" state="disable">
            <nst obj="3" st="inc"/><nst obj="3" st="inc"/><nst obj="2" st="disable"/></obj>
        <obj id="4" type="machine" w="20" h="20"><st id="idle"><click go="ask"/></st>
            <st id="ask"><if obj="3" par="val" op=">" val="0" go="look"/><set obj="3" st="dec"/><set obj="2" st="up" go="idle"/></st>
            <st id="look"><set obj="8" st="open" go="idle"/></st></obj>
        <obj id="8" type="mwindow" iswindow="1" y="90"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st></obj>)",
     "",
     "",
     "1 disable",
     {5, 55}},
    {"a lamp whose switch asks whether it is on",
     R"(<obj id="2" type="button" x="50" state="disable"/>
        <obj id="4" type="machine" w="20" h="20"><st id="idle"><click go="turn"/></st>
            <st id="turn"><if obj="2" st="up" go="off"/><set obj="2" st="up" go="idle"/></st>
            <st id="off"><set obj="2" st="disable" go="idle"/></st></obj>)",
     "", "", "0 up"},
    {"a bed that is kept between visits, and has a number of its own",
     R"(<obj id="2" type="machine" memo="1" w="20" h="20"><st id="bare"><click go="sow"/></st>
        <st id="sow"><set obj="3" st="dec"/><set obj="-2" par="age" val="0" go="grows"/></st>
        <st id="grows"><wait tm="100" go="ripe"/></st><st id="ripe"/></obj>)",
     "", "", "-1 ripe"},
    {"a check box that a purchase has ticked, and the player has unticked",
     R"(<obj id="2" type="checkbox" x="50" w="20" h="20"><nstOff obj="3" st="inc"/><nstOff obj="3" st="inc"/></obj>
        <obj id="4" type="machine" w="20" h="20"><st id="idle"><click go="buy"/></st>
            <st id="buy"><if obj="3" par="val" op=">" val="0" go="idle"/><set obj="3" st="dec"/><set obj="2" st="on" go="idle"/></st></obj>)",
     "",
     "",
     "3 off",
     {5, 55}},
    {"an answer in a window",
     R"(<obj id="2" type="machine" w="20" h="20"><st id="asks"><click go="talks"/></st>
            <st id="talks"><set obj="8" st="open"/></st><st id="waits"/></obj>
        <obj id="8" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="5" type="button" x="50" w="20" h="20"><nst obj="2" st="waits"/><nst obj="8" st="shut"/></obj></obj>)",
     "",
     "",
     "0 waits",
     {5, 55}},
    {"a booster that can be used once in each game",
     R"(<obj id="2" type="button" w="20" h="20"><nst obj="3" st="dec"/><nst obj="4" st="match_pair"/><nst obj="2" st="disable"/></obj>
        <obj id="4" type="memory" y="90" rows="1" cols="2" tmOpening="40" tmClosing="40">
            <memoClassicPars bg="1" pict0="2"/><winChgSt obj="5" st="up"/></obj><obj id="5" type="button"/>)",
     "", "", "-3 up"},
};

// Plays each entry of kLeftPlaces and compares the coins and the state of object 2 after the last
// restart. Some scripts must be repeated by the player's clicks and others must not happen again
// by themselves, so a rule that is too strict fails here as well as one that is too lax.
TEST(GProgress, FindsAPlaceAsItWasLeft) {
    for (const auto& [what, objects, former, present, found, clicks] : kLeftPlaces) {
        SceneRig rig(
            R"(<obj id="9" type="options"/><obj id="3" type="counter" min="-9" max="9" level="coins"/>)" +
            formatText(
                R"(<obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="7" par="vis" val="1"/>%s</obj>
            <obj id="7" type="image" vis="0">%s</obj>)",
                *former == 'm' ? R"(<stEnd obj="3" st="inc"/>)" : "", objects));
        // Read once before anything is changed, so the update is always made from the first
        // layout.
        const std::string layout = rig.project.read("layout.xml");
        for (int visits = 0; visits < 3; ++visits) {
            // Steps the bar at each visit. With maxVal="1" it is full from the first one on; in
            // the case whose limit rises to 2 a later step fills it again, and the coin must still
            // not be paid twice.
            rig.object(1).state("next");
            rig.step(1000);
            for (const float x : clicks)
                rig.click(x, 5), rig.step(500);
            // Written in the second of three passes, just before its restart, so the last clicks
            // meet the new version.
            if (visits == 1 && *former)
                rig.project.write("layout.xml", strReplaceAll(layout, former, present));
            ASSERT_TRUE(rig.start() && visit(rig, SceneRig::kScreenId));
            rig.step(2000);
        }
        // An object without a state leaves nothing behind the space, which is why the entry about
        // the bar that asks for more expects "1 " with a space at its end.
        EXPECT_EQ(rig.object(3).getParam("val") + ' ' + rig.stateOf(2), found) << what;
    }
}

// The click that sets the bar back to 0 ends the round. What the end had done is then no longer to
// be restored: after a restart the tally starts from nothing and button 6 is free again.
TEST(GProgress, HasOthersForgetWhatWasDoneInARoundThatIsOver) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="misses"><stEnd obj="2" st="count"/><stEnd obj="5" st="lost"/></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="lost"><set obj="6" st="disable" go="idle"/></st></obj><obj id="6" type="button"/>
        <obj id="4" type="button" w="20" h="20"><nst obj="2" st="count"/><chg obj="1" par="val" val="0"/></obj>)" +
        SceneRig::tally(2));
    rig.object(1).state("next");
    rig.step(1000);
    rig.click(5, 5);
    rig.step(1000);
    // One count comes from the bar's end and one from the click on button 4, which tells object 2
    // the same thing.
    EXPECT_EQ(rig.object(2).x, 2);
    ASSERT_TRUE(rig.start());
    rig.step(1000);
    // The value is 0 now, so no end is told to the tally, which had forgotten its count. Restoring
    // the finished round would show 1 or 2 here and leave button 6 disabled.
    EXPECT_EQ(rig.object(2).x, 0);
    EXPECT_EQ(rig.stateOf(6), "up");
}

// The message leads to a question, "look", that was answered with no at first. Since the player
// may have found the key meanwhile, the script has to ask again at a later visit. Once the answer
// was yes and the coin is paid, it must keep that result.
TEST(GProgress, HasAScriptAskAgainForWhatThePlayerHasFoundSince) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="look"/></obj>
        <obj id="2" type="machine"><st id="shut"/><st id="look"><if obj="9" par="p.key" val="1" go="open"/></st>
            <st id="open"><set obj="3" st="inc"/><set obj="9" par="p.key" val="0"/></st></obj>)");
    rig.object(1).state("next");
    rig.step(1000);
    // Checks come before the change: passes 0 and 1 see "look" and no coin. In pass 1 the key is
    // put into the options, and the return that follows leads to "open" with one coin. The script
    // sets the key back to 0, so pass 3 finds "open" only if it was remembered and not asked for
    // again.
    for (int visits = 0; visits < 4; ++visits) {
        EXPECT_EQ(rig.stateOf(2), visits > 1 ? "open" : "look") << visits;
        EXPECT_EQ(rig.object(3).getParam("val"), visits > 1 ? "1" : "0") << visits;
        if (visits == 1)
            rig.object(9).setParam("p.key", "1");
        ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
        rig.step(1000);
    }
}

// A script that asks for something is asked again only as long as the player still waits for its
// result. Each case changes the conditions after the first visit and then checks that nothing is
// paid twice and nothing due is held back.
TEST(GProgress, HasAScriptAskOnlyForWhatThePlayerStillWaitsFor) {
    struct Case {
        // The states of machine 2 after "shut". The bar tells it "look", so each script needs a
        // state of that name.
        const char* script;
        // State and number of prizes after four visits, joined by a space.
        std::string end;
    };
    // In the first case the prize is taken at rank 0; the later rank of 1 would lead to another
    // branch and another coin, so the switch must not be asked again: "pay 1". In the case with
    // more for a rank, the second part was still open, and the new rank earns it: "paid 2". The
    // chests with a price refuse at first and pay once the 5 coins are there.
    const Case cases[] = {
        // A prize by his rank
        {R"(<st id="look"><switch obj="9" par="p.rank" cases="0:low,1:high"/></st><st id="low"><click go="pay"/></st>
            <st id="high"><click go="pay"/></st><st id="pay"><set obj="3" st="inc"/></st>)",
         "pay 1"},
        // A chest with a price, which counts the tries
        {R"(<st id="look"><click go="try"/></st><st id="try"><set obj="9" par="tries" op="+" val="1"/>
            <if obj="9" par="p.coins" op="&lt;" val="5" go="look"/><set obj="9" par="p.coins" val="0"/><set obj="3" st="inc"/></st>)",
         "try 1"},
        // One that says nothing to who can't pay
        {R"(<st id="look"><click go="try"/></st><st id="try"><if obj="9" par="p.coins" val="5" go="pay"/></st>
            <st id="pay"><set obj="9" par="p.coins" val="0"/><set obj="3" st="inc"/></st>)",
         "pay 1"},
        // A prize at once, and a gate that waits for a key
        {R"(<st id="look"><set obj="3" st="inc"/><if obj="9" par="p.key" val="1" go="open"/></st><st id="open"/>)",
         "open 1"},
        // More for who has a rank by then
        {R"(<st id="look"><click go="pay"/></st><st id="pay"><set obj="3" st="inc"/><if obj="9" par="p.rank" val="1" go="more"/></st>
            <st id="more"><wait tm="100" go="paid"/></st><st id="paid"><set obj="3" st="inc"/></st>)",
         "paid 2"},
        // A place for sale, by a button beside it
        {R"(<st id="look"><set obj="4" par="vis" val="1"/></st><st id="sold"><set obj="4" par="vis" val="0"/></st>)",
         "sold 1"}};
    for (const Case& each : cases) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="prizes" prof="1"/>
            <obj id="1" type="progress" maxVal="1" level="stars" prof="1"><stEnd obj="2" st="look"/></obj>
            <obj id="2" type="machine" x="50" w="20" h="20"><st id="shut"/>)" +
                     std::string(each.script) + R"(</obj>
            <obj id="4" type="button" x="80" w="20" h="20" vis="0"><nst obj="3" st="inc"/><nst obj="2" st="sold"/></obj>)");
        // A rank of 0 is there from the start, so the switch in the first case has a branch to
        // take. The coins and the key are left unset until the first visit is over.
        rig.object(9).setParam("p.rank", "0");
        rig.object(1).state("next");
        for (int visits = 0; visits < 4; ++visits) {
            rig.step(1000);
            // Clicks the machine at 55 and then the button at 85. That button is hidden in the
            // beginning and is shown only by the last case, so in the others the second click hits
            // nothing that pays.
            for (const float x : {55, 85})
                rig.click(x, 5), rig.step(100);
            // Everything that the scripts may ask for changes at once, after the clicks of the
            // first visit and before the return. Each script uses just the part that it names.
            if (visits == 0) {
                for (const auto& [name, value] : {std::pair{"p.rank", "1"}, {"p.coins", "5"}, {"p.key", "1"}})
                    rig.object(9).setParam(name, value);
            }
            ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
        }
        rig.step(1000);
        EXPECT_EQ(rig.stateOf(2) + ' ' + rig.object(3).getParam("val"), each.end) << each.script;
    }
}

// The chest counts the clicks in a parameter of its own and pays at the third. Leaving it empty
// needs more than the last click: the bar's "open" sets hits to 0, so telling it again would allow
// three more clicks and another coin.
TEST(GProgress, LeavesAChestEmptyThatTookThreeClicksUntilItIsFilledAgain) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine" w="20" h="20"><st id="shut"/>
            <st id="open"><set obj="-2" par="hits" val="0"/><click go="hit"/></st>
            <st id="hit"><set obj="-2" par="hits" op="+" val="1"/><if obj="-2" par="hits" val="3" go="taken"/>
                <click go="hit"/></st><st id="taken"><set obj="3" st="inc"/></st></obj>)");
    for (const char* coins : {"1", "2"}) {
        // Ends the round by emptying the bar, and the step lets the bar notice it. The "next" that
        // follows fills it again, which makes a chest that was taken in the first round available
        // in the second.
        rig.object(1).setParam("val", "0");
        rig.step(100);
        rig.object(1).state("next");
        rig.step(500);
        ASSERT_TRUE(rig.start());
        for (int visits = 0; visits < 3; ++visits) {
            // Four clicks against the three that are needed. The first visit of a round therefore
            // takes the coin within it, and the two visits after it click an empty chest.
            for (int clicks = 0; clicks < 4; ++clicks)
                rig.step(500), rig.click(5, 5);
            EXPECT_EQ(rig.object(3).getParam("val"), coins) << visits;
            ASSERT_TRUE(visits < 1 ? revisit(rig) : rig.start());
        }
    }
}

// An update that moves the goal must not pay again for what was already reached, in either
// direction of the bar. The three bars keep their value under a key, in the object itself through
// persist, and as a falling value that ends at its lower limit.
TEST(GProgress, PaysOnceThoughAnUpdateAsksForLess) {
    for (const auto& [bar, marks] :
         {std::pair(R"(level="stars" maxVal="10")", std::array{"8", "12", "6"}),
          {R"(persist="1" maxVal="10")", {"8", "12", "6"}},
          {R"(level="left" val="20" maxVal="20" minVal="10" chType="1")", {"12", "8", "14"}}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" vel="9000" %s><stEnd obj="3" st="inc"/></obj>)",
                                bar));
        // Ten steps, enough to bring the rising bars from 0 to 10 and the falling one from 20 to
        // 10, with a frame after each.
        const auto fill = [&] {
            for (int step = 0; step < 10; ++step)
                rig.object(1).state("next"), rig.step(20);
        };
        fill();
        std::string former = "10";
        for (const std::string mark : marks) {
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << bar << former;
            const std::string layout = rig.project.read("layout.xml");
            // Searches for Val with a capital V, so maxVal and minVal are changed but the plain
            // val is not. The old mark is part of the search text, which is why the falling bar's
            // maxVal="20" stays untouched: 20 is no mark.
            rig.project.write("layout.xml", strReplaceAll(layout, "Val=\"" + former + '"', "Val=\"" + mark + '"'));
            former = mark;
            ASSERT_TRUE(rig.start());
            // A step after the restart, since a bar that is no longer at its end under the new
            // mark could reach it again by this and pay.
            rig.object(1).state("next");
            rig.step(1000);
        }
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << bar << former;
        // Takes the value back to the side from which it came: 0 for the rising bars, whose last
        // mark is 6, and 20 for the falling one, whose last mark is 14. The second coin shows that
        // the memory of the first ends with the round and does not block later ones.
        rig.object(1).setParam("val", former == "6" ? "0" : "20");
        rig.step(100);
        fill();
        EXPECT_EQ(rig.object(3).getParam("val"), "2") << bar << " once the value has left that";
    }
}

// Here the end both pays a coin and leads to another screen. When an update raises the limit,
// reaching it must lead there once more, as the way to the last screen, while the coin stays
// single.
TEST(GProgress, LeadsToTheLastScreenAgainOnceAnUpdateAsksForMore) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="rooms"><stEnd obj="2" st="won"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="won"><set obj="3" st="inc"/><init scr="%d"/></st></obj>)",
                            SceneRig::kOtherScreenId));
    for (int rooms = 1; rooms < 4; ++rooms) {
        rig.object(1).state("next");
        rig.step(1000);
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId) << rooms;
        // The limit goes up by one from 1 to 2, then to 3 and 4, always one more than the value.
        // After the restart the bar is therefore not at its end, and the player can stay on its
        // screen, which the next two checks confirm. The "next" of the following pass reaches the
        // new limit.
        rig.project.write("layout.xml",
                          strReplaceAll(rig.project.read("layout.xml"), formatText(R"(maxVal="%d")", rooms),
                                        formatText(R"(maxVal="%d")", rooms + 1)));
        ASSERT_TRUE(rig.start() && visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(rig.screenId(), SceneRig::kScreenId) << rooms;
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << rooms;
    }
}

// In contrast to an update, a limit that a script sets is the next goal of the same game, and
// reaching it has to pay. The visits in between must not lose the new limit or the fact that it
// has not been reached yet.
TEST(GProgress, PaysForTheNextGoalThoughItsScriptHasSetThatSomeVisitsAgo) {
    for (const auto& [bar, limit, next] : {std::tuple(R"(level="stars" maxVal="1")", "maxVal", "2"),
                                           {R"(level="left" val="9" minVal="8" chType="1")", "minVal", "7"}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" vel="9000" %s><stEnd obj="3" st="inc"/></obj>)",
                                bar));
        // First pass: one step reaches the goal, 1 for the rising bar or 8 for the falling one.
        // The limit is then moved by one, to 2 or 7, and after three visits the second step
        // reaches it and brings the second coin.
        for (const char* coins : {"1", "2"}) {
            rig.object(1).state("next");
            rig.step(100);
            EXPECT_EQ(rig.object(3).getParam("val"), coins) << bar;
            rig.object(1).giveParam(limit, next);
            for (int visits = 0; visits < 3; ++visits)
                ASSERT_TRUE(revisit(rig));
        }
    }
}

// The value is changed while the bar is out of sight, so a round can begin and end without the bar
// seeing either. Each bar must still pay once for each new round: a rising one, a falling one and
// one with a range.
TEST(GProgress, PaysInEachRoundThatAScriptBeginsOnAnotherScreen) {
    for (const auto& [bar, first, won] : {std::tuple(R"(maxVal="100"><stEnd obj="3" st="inc"/>)", 0, 150),
                                          {R"(minVal="10" val="200" chType="1"><stEnd obj="3" st="inc"/>)", 200, 5},
                                          {R"(><range begVal="100" endVal="200" objBeg="3" stBeg="inc"/>)", 0, 150}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="gifts"/>
            <obj id="1" type="progress" vel="9000" level="points" %s</obj>)",
                                bar));
        // Held across the visits, as the game isn't restarted in this test.
        GOptions& options = *rig.engine().options();
        for (int week = 1; week < 4; ++week) {
            // A script that sums the points up anew begins no round.
            for (const int pause : {20, 0}) {
                ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
                options.setInt("points", first);
                rig.step(pause);
                options.setInt("points", won);
                ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
                rig.step(1000);
                EXPECT_EQ(rig.object<GCounter>(3).value, week) << bar << pause;
            }
        }
    }
}

// The prize window is opened anew for each round, and the button in it was disabled by the round
// before. The three variants lock it before or after the payment begins, or through the machine.
// In each, the button must be ready when the window comes again.
TEST(GProgress, OpensAPrizeInEachRoundWithItsButtonReady) {
    for (const auto& [click, state] : {std::pair(R"(<nst obj="4" st="pay"/><nst obj="5" st="disable"/>)", ""),
                                       {R"(<nst obj="5" st="disable"/><nst obj="4" st="spin"/>)", ""},
                                       {R"(<nst obj="4" st="spin"/>)", R"(<set obj="5" st="disable"/>)"}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="5" type="button" w="20" h="20">%s</obj></obj>
            <obj id="4" type="machine"><st id="idle"/><st id="spin">%s<move ang="360" tm="200" go="pay"/></st>
                <st id="pay"><set obj="3" st="inc"/><set obj="1" par="val" val="0"/><set obj="2" st="shut"/></st></obj>)",
                                click, state));
        for (int round = 1; round < 4; ++round) {
            // The star is won elsewhere: the value is set to 1 while the other screen is open. The
            // machine had set it to 0 when it paid, so this is a new round for the bar.
            ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
            rig.engine().options()->setInt("stars", 1);
            ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
            rig.step(1000);
            // The click pays only if the button has been freed. The wheel turns for 200 ms in two
            // of the variants, and the second that follows covers it. A coin total below the
            // round's number would mean that a round was offered with a dead button.
            rig.click(5, 5);
            rig.step(1000);
            EXPECT_EQ(rig.object(3).getParam("val"), std::to_string(round)) << click;
        }
    }
}

// The offer opens a window, which opens another one, and the purchase happens there: two steps
// away from what the bar told. The purchase has to count as the answer to the offer, so that
// neither window comes again and the bought thing, object 8, stays visible.
TEST(GProgress, LeavesWhatWasBoughtInAWindowThatItsOfferHasOpened) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="5" type="button" w="20" h="20"><nst obj="6" st="open"/></obj></obj>
        <obj id="6" type="mwindow" x="50"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="20" h="20"><nst obj="4" st="buy"/></obj></obj>
        <obj id="8" type="button" vis="0"/>
        <obj id="4" type="machine"><st id="idle"/><st id="buy"><set obj="3" par="val" op="-" val="2"/>
            <set obj="8" par="vis" val="1"/><set obj="6" st="shut"/><set obj="2" st="shut"/></st></obj>)");
    rig.object(3).setParam("val", "5");
    rig.object(1).state("next");
    for (int visits = 0; visits < 4; ++visits) {
        // The first click opens the second window, the second buys in it. 5 coins less the price
        // of 2 leave 3. On later visits both clicks must meet nothing, or the coins would fall to
        // 1.
        for (const float x : {5, 55})
            rig.step(1000), rig.click(x, 5);
        rig.step(500);
        EXPECT_TRUE(rig.object(8).visible) << visits;
        EXPECT_EQ(rig.object(3).getParam("val"), "3") << visits;
        ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
    }
}

// The player may leave at any point between opening the message and closing it. Whether he left
// before or after the payment, the total has to be one coin in the end: owed if he had not taken
// it, not repeated if he had.
TEST(GProgress, PaysOnceWheneverThePlayerLeavesItsMessages) {
    // The opening part of a window that starts hidden. The object stays open, so each case can add
    // its buttons and close it.
    const std::string window =
        R"(type="mwindow" iswindow="1" passClk="0" w="800" h="600"><st id="shut"><init vis="0"/></st>
        <st id="open"><init vis="1"/></st>)";
    // The cases differ in where the payment is noticed: at a button made ready beforehand, in a
    // window covered by another one, in a second window that the first opens, and in a script that
    // gives the coin by a parameter and a state instead of "inc".
    const struct {
        const char* name;
        // Continues bar 1 with its messages and closes it, then adds the receivers.
        std::string news;
    } cases[] = {
        {"its button is readied before it opens",
         R"(<stEnd obj="5" st="up"/><stEnd obj="2" st="open"/></obj><obj id="2" )" + window +
             R"(<obj id="5" type="button" w="20" h="20" state="disable"><nst obj="3" st="inc"/><nst obj="5" st="disable"/></obj>
                <obj id="6" type="button" x="50" w="20" h="20"><nst obj="2" st="shut"/></obj></obj>)"},
        {"another covers it once it has paid",
         R"(<stEnd obj="2" st="open"/></obj><obj id="2" )" + window +
             R"(<obj id="5" type="button" w="20" h="20"><nst obj="4" st="pay"/></obj></obj><obj id="7" )" + window +
             R"(<obj id="6" type="button" x="50" w="20" h="20"><nst obj="7" st="shut"/><nst obj="2" st="shut"/></obj></obj>
                <obj id="4" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/><set obj="7" st="open"/></st></obj>)"},
        {"it opens the one that pays",
         R"(<stEnd obj="2" st="open"/></obj><obj id="2" )" + window +
             R"(<obj id="5" type="button" w="20" h="20"><nst obj="2" st="shut"/><nst obj="7" st="open"/></obj></obj><obj id="7" )" +
             window +
             R"(<obj id="6" type="button" x="50" w="20" h="20"><nst obj="3" st="inc"/><nst obj="6" st="disable"/></obj>
                <obj id="8" type="button" x="100" w="20" h="20"><nst obj="7" st="shut"/></obj></obj>)"},
        {"a state gives what a parameter says", R"(<stEnd obj="5" st="up"/></obj>
            <obj id="5" type="button" w="20" h="20" state="disable"><nst obj="4" st="pay"/></obj>
            <obj id="4" type="machine"><st id="idle"/><st id="pay"><set obj="3" par="new_val" val="1"/><set obj="3" st="save"/>
                <set obj="5" st="disable"/></st></obj>)"},
    };
    for (const auto& [name, news] : cases) {
        // The player leaves after 0, 1, 2 or 3 clicks. A new rig is made for each, so one way of
        // leaving can't help the next.
        for (int clicks = 0; clicks < 4; ++clicks) {
            SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
                <obj id="1" type="progress" maxVal="1" level="stars">)" +
                         news);
            rig.object(1).state("next");
            // Clicks from left to right at 5, 55 and 105, following the order in which the cases
            // place their buttons, with half a second before each.
            const auto click = [&](int count) {
                for (int i = 0; i < count; ++i)
                    rig.step(500), rig.click(5.0F + static_cast<float>(i) * 50, 5);
                rig.step(500);
            };
            click(clicks);
            for (int visits = 0; visits < 2; ++visits) {
                ASSERT_TRUE(rig.start());
                // After the restart he goes through the whole message. If the coin was still due,
                // it is paid in these clicks; if not, they must find nothing to pay.
                click(3);
                EXPECT_EQ(rig.object(3).getParam("val"), "1") << name << ", left after " << clicks << " clicks";
            }
        }
    }
}

// The place that the bar has opened holds a button, and the player's click on it opens a window.
// That window is his doing and not the bar's, so it has to be closed at the next visit, while the
// place itself is restored.
TEST(GProgress, ClosesAWindowThatThePlayerHasOpenedInItsPlace) {
    // In the first script the machine stays at "ask"; in the second it passes through "poor" and
    // goes back to "idle". The counter is at 0 and thus below 5, so the second one opens the
    // window, too.
    for (const char* script : {R"(<st id="idle"/><st id="ask"><set obj="5" st="open"/></st>)",
                               R"(<st id="idle"/><st id="ask"><if obj="3" par="val" op="&lt;" val="5" go="poor"/></st>
              <st id="poor"><set obj="5" st="open" go="idle"/></st>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
            <obj id="2" type="image" vis="0"><obj id="4" type="machine">%s</obj>
                <obj id="6" type="button" w="20" h="20"><nst obj="4" st="ask"/></obj></obj>
            <obj id="5" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st></obj>)",
                                script));
        rig.object(1).state("next");
        for (int visits = 0; visits < 4; ++visits) {
            rig.step(500);
            EXPECT_FALSE(rig.object(5).visible) << script << visits;
            rig.click(5, 5);
            rig.step(500);
            // The same click opens the window again in each visit, which shows that it was closed
            // and not made unreachable.
            EXPECT_TRUE(rig.object(5).visible) << script << visits;
            ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
        }
    }
}

// The window comes some time after the bar's message, from a timer or a machine that waits, and
// one of its buttons leads to another screen. Leaving through it must not make the waiting and the
// payment start over when the player returns.
TEST(GProgress, PaysOnceInAWindowWhoseButtonLeadsOn) {
    for (
        const auto& [opener, take] :
        {std::pair(
             R"(type="timer" val="1000" reverse="1" state="stop"><nstEnd obj="3" st="inc"/><nstEnd obj="4" st="open"/>)",
             ""),
         {R"(type="machine"><st id="idle"/><st id="run"><wait tm="300" go="done"/></st><st id="done"><set obj="4" st="open"/></st>)",
          R"(<nst obj="3" st="inc"/><nst obj="5" st="disable"/>)"}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="run"/></obj><obj id="2" %s</obj>
            <obj id="4" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="5" type="button" w="20" h="20">%s</obj>
                <obj id="6" type="button" x="50" w="20" h="20" scr="%d"/></obj>)",
                                opener, take, SceneRig::kOtherScreenId));
        rig.object(1).state("next");
        for (int visits = 0; visits < 4; ++visits) {
            // Longer than the timer's 1000 ms and the machine's 300 ms, so the window would be
            // open again by the clicks if the message were repeated in full.
            rig.step(2000);
            for (const float x : {5, 55})
                rig.click(x, 5), rig.step(300);
            ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kScreenId));
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << opener << visits;
        }
    }
}

// The one button both pays and leads away, so the player never closes the message himself. Taking
// the coin has to count as having finished with it: later visits click the same place and the
// total stays at 1.
TEST(GProgress, PaysOnceInAMessageWhoseOnlyButtonPaysAndLeadsOn) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="4" st="open"/></obj>
        <obj id="4" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="5" type="button" w="20" h="20" scr="%d"><nst obj="3" st="inc"/></obj></obj>)",
                            SceneRig::kOtherScreenId));
    rig.object(1).state("next");
    for (int visits = 0; visits < 3; ++visits) {
        rig.step(2000);
        rig.click(5, 5);
        rig.step(300);
        ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visits;
    }
}

// The counterpart of a taken prize: a round that was lost. Nothing was paid, so the round has to
// begin again at each visit, with the message of defeat closed and button 5 free, although both
// were left in another state.
TEST(GProgress, BeginsARoundAnewThatThePlayerHasLostAndLeft) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="3" st="run"/></obj><obj id="5" type="button"/>
        <obj id="3" type="machine"><st id="idle"/><st id="run"><wait tm="1000" go="lost"/></st>
            <st id="lost"><set obj="5" st="disable"/><set obj="4" st="open"/></st></obj>
        <obj id="4" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="6" type="button" w="20" h="20" scr="%d"/></obj>)",
                            SceneRig::kOtherScreenId));
    rig.object(1).state("next");
    rig.step(1000);
    // The checks at the top see the fresh round. 2000 ms later the round's 1000 ms are over and
    // the message is open; the click in it leads away. The return then has to bring back the
    // beginning, and this three times over.
    for (int visits = 0; visits < 3; ++visits) {
        EXPECT_FALSE(rig.object(4).visible) << visits;
        EXPECT_EQ(rig.stateOf(5), "up") << visits;
        rig.step(2000);
        EXPECT_TRUE(rig.object(4).visible) << visits;
        rig.click(5, 5);
        ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kScreenId));
        rig.step(100);
    }
}

// The region that the bar has opened contains a house which the player builds step by step. The
// same "build" means a hut the first time and a castle the second, depending on "p.house". Running
// the script again to restore the hut would therefore find 1 and build the castle.
TEST(GProgress, LeavesAHouseAsFarAsItWasBuiltInARegionThatItHasOpened) {
    const std::string script = R"(<obj id="4" type="machine"><st id="idle"/>
        <st id="build"><if obj="9" par="p.house" val="1" go="more"/>
            <set obj="3" par="val" op="-" val="1"/><set obj="9" par="p.house" val="1"/><set obj="6" st="hut"/></st>
        <st id="more"><set obj="3" par="val" op="-" val="1"/><set obj="6" st="castle"/></st></obj>)";
    const std::string message =
        R"(<obj id="7" type="mwindow" x="50"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
        <obj id="8" type="button" w="20" h="20"><nst obj="2" st="open"/><nst obj="7" st="shut"/></obj></obj>)";
    // The building script stands inside the region or beside it, and the region is opened by the
    // bar itself (2) or by a message in front of it (7). The result may depend on neither.
    for (const auto& [inside, beside, told] : {std::tuple(std::string(), script, "2"),
                                               {script, std::string(), "2"},
                                               {std::string(), script + message, "7"},
                                               {script, message, "7"}}) {
        // The fragments are std::string and go through a printf-like format, hence the c_str()
        // calls.
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="%s" st="open"/></obj>
            <obj id="2" type="machine"><st id="shut"/><st id="open"/>
                <obj id="5" type="button" w="20" h="20"><nst obj="4" st="build"/></obj>
                <obj id="6" type="machine"><st id="look"><if obj="9" par="p.house" val="1" go="hut"/></st><st id="hut"/>
                    <st id="castle"/></obj>%s</obj>%s)",
                                told, inside.c_str(), beside.c_str()));
        rig.object(3).setParam("val", "5");
        rig.object(1).state("next");
        rig.step(500);
        // Closes the message in the two variants that have one; in the others there is nothing at
        // x 55. The next click at 5 builds the hut for one coin, so the house stands at 1 when the
        // game is restarted.
        rig.click(55, 5);
        rig.step(500);
        rig.click(5, 5);
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(500);
            EXPECT_EQ(rig.stateOf(6), "hut") << visits << inside << beside;
            ASSERT_TRUE(rig.start());
        }
    }
}

// A house bought inside the opened place must still stand, and its price must be paid once. 50
// coins less 20 leave 30, and the string "house30" checks both together.
TEST(GProgress, LeavesAHouseThatWasPaidForInAPlaceThatItHasOpened) {
    // Goes back to the empty plot if there are fewer than 20 coins, and otherwise takes them. As
    // 30 remain, a script that ran again could pay a second time, so the price alone does not
    // protect the player.
    const std::string price =
        R"(<if obj="3" par="val" op="&lt;" val="20" go="plot"/><set obj="3" par="val" op="-" val="20"/>)";
    // The script looks at its note only when it is asked to build. After a restart the machine
    // starts at "plot" and does not find the house by itself, so the state has to be restored for
    // it.
    const std::string asksOnlyThen = R"(<st id="plot"/><st id="build"><if obj="9" par="p.house" val="1" go="house"/>)" +
                                     price + R"(<set obj="9" par="p.house" val="1"/><init go="house"/></st>)";
    // The script looks at its note in its first state and finds the house unaided. Its "build"
    // leads on to a castle for another 20, so any repetition would show as "castle10".
    const std::string looksFirst =
        R"(<st id="plot"><if obj="9" par="p.house" val="1" go="house"/><if obj="9" par="p.house" val="2" go="castle"/></st>
        <st id="build"><if obj="9" par="p.house" val="1" go="more"/>)" +
        price + R"(<set obj="9" par="p.house" val="1"/><init go="house"/></st><st id="more">)" + price +
        R"(<set obj="9" par="p.house" val="2"/><init go="castle"/></st><st id="castle"/>)";
    // The second field adds a message to button 5, the third is the number of clicks. Two clicks
    // are tried only where the second one finds the note and goes straight to the house without
    // paying.
    for (const auto& [script, leaves, clicks] : {std::tuple(asksOnlyThen, R"(<nst obj="5" st="close"/>)", 1),
                                                 {asksOnlyThen, "", 1},
                                                 {asksOnlyThen, "", 2},
                                                 {looksFirst, "", 1}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="machine"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="5" type="button" w="20" h="20"><nst obj="4" st="build"/>%s</obj>
                <obj id="4" type="machine">%s<st id="house"/></obj></obj>)",
                                leaves, script.c_str()));
        rig.object(3).setParam("val", "50");
        rig.object(1).state("next");
        for (int click = 0; click < clicks; ++click) {
            rig.step(500);
            rig.click(5, 5);
        }
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(500);
            EXPECT_EQ(rig.stateOf(4) + rig.object(3).getParam("val"), "house30") << visits << clicks << script;
            ASSERT_TRUE(visits == 0 ? revisit(rig) : rig.start());
        }
    }
}

// Later visits ask the shop again, and it refuses: the player has too little money, or the script
// sees that the fence is there. The refusal must not cancel what the first click brought.
TEST(GProgress, LeavesWhatWasBoughtInAPlaceThatItHasOpenedThoughTheShopIsAskedAgain) {
    for (const char* script :
         {R"(<if obj="3" par="val" op="&lt;" val="2" go="poor"/><set obj="3" par="val" op="-" val="2"/>)",
          R"(<if obj="9" par="p.fence" val="1" go="poor"/><set obj="3" par="val" op="-" val="2"/>
                                   <set obj="9" par="p.fence" val="1"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
            <obj id="2" type="image" vis="0"><obj id="5" type="button" w="20" h="20"><nst obj="4" st="buy"/></obj>
                <obj id="4" type="machine"><st id="poor"/><st id="buy">%s<set obj="6" par="vis" val="1"/></st></obj>
                <obj id="6" type="image" vis="0"/></obj>)",
                                script));
        rig.object(3).setParam("val", "3");
        rig.object(1).state("next");
        // The first click buys the fence, 3 - 2 = 1. In the next two visits the same click leads
        // to "poor", and image 6 has to stay visible with the coins at 1.
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(500);
            rig.click(5, 5);
            EXPECT_TRUE(rig.object(6).visible) << script << visits;
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << script << visits;
            ASSERT_TRUE(rig.start());
        }
    }
}

// A gift is taken once a day: the script locks the button and a global timer frees it after 60
// seconds. What is remembered about the opened place must not bring the lock back once the time is
// up.
TEST(GProgress, HasADailyGiftReadyAgainInAPlaceThatItHasOpened) {
    // The place is opened by the bar directly, or in the second variant by a greeting whose button
    // shows it and hides itself.
    const std::string shown = R"(<parEnd obj="2" par="vis" val="1"/></obj>)";
    const std::string greeted = R"(<parEnd obj="7" par="vis" val="1"/></obj>
        <obj id="7" type="image" vis="0"><obj id="8" type="button" x="50" w="20" h="20"><chg obj="2" par="vis" val="1"/>
            <chg obj="7" par="vis" val="0"/></obj></obj>)";
    for (const std::string& opens : {shown, greeted}) {
        for (const bool isClosed : {true, false}) {
            SCOPED_TRACE(opens + (isClosed ? "closed" : "on another screen"));
            SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
                <obj id="6" type="globaltimer" obj="4" st="ready" time="60"/>
                <obj id="1" type="progress" maxVal="1" level="stars">)" +
                         opens + R"(<obj id="2" type="image" vis="0">
                    <obj id="5" type="button" w="20" h="20"><nst obj="4" st="take"/></obj></obj>
                <obj id="4" type="machine"><st id="look"><if obj="9" par="p.waits" val="1" go="rest"/></st>
                    <st id="rest"><set obj="5" st="disable"/></st>
                    <st id="take"><set obj="3" st="inc"/><set obj="9" par="p.waits" val="1"/><set obj="6" st="add" go="rest"/></st>
                    <st id="ready"><set obj="9" par="p.waits" val="0"/><set obj="5" st="up"/></st></obj>)");
            rig.object(1).state("next");
            rig.step(500);
            // Dismisses the greeting where there is one.
            rig.click(55, 5);
            for (int day = 1; day < 4; ++day) {
                // Two clicks in a row: the first takes the gift, the second must find the button
                // locked. So the counter equals the day and doesn't run ahead.
                rig.click(5, 5);
                rig.click(5, 5);
                EXPECT_EQ(rig.object<GCounter>(3).value, day);
                if (isClosed) {
                    // The waiting time passes while the game is closed: the rig's clock is moved
                    // by 70 seconds, more than the 60 that are needed, and the game starts
                    // afterwards. The other branch lets 61 seconds go by on the other screen,
                    // where the timer has to work although its own scene is gone.
                    rig.clock.elapsedMs += 70'000;
                    ASSERT_TRUE(rig.start());
                } else {
                    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
                    rig.step(61'000);
                    ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
                }
                rig.step(500);
            }
        }
    }
}

// The shop disables its button while the player has fewer than 2 coins. This lock follows from his
// money and not from the place, so it has to be judged anew at each visit and not restored.
TEST(GProgress, SellsAgainInAPlaceThatItHasOpenedAsSoonAsThePlayerCanPay) {
    const std::string script = R"(<obj id="4" type="machine">
        <st id="look"><if obj="3" par="val" op="&lt;" val="2" go="poor"/></st><st id="poor"><set obj="5" st="disable"/></st>
        <st id="buy"><set obj="3" par="val" op="-" val="2"/><set obj="8" st="inc" go="look"/></st></obj>)";
    // The script is tried inside the opened place and beside it. The string is put together so
    // that object 2 is closed either after the script or before it.
    for (const bool isInside : {true, false}) {
        SCOPED_TRACE(isInside);
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="8" type="counter" max="9" level="cards"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
            <obj id="2" type="image" vis="0"><obj id="5" type="button" w="20" h="20"><nst obj="4" st="buy"/></obj>)" +
                     (isInside ? script + "</obj>" : "</obj>" + script));
        rig.object(1).state("next");
        for (int visits = 1; visits < 5; ++visits) {
            // Gives him just the price of one card before he returns. The first click buys and
            // leaves 0 coins, whereupon the button is locked, so the second one gets nothing: one
            // card for each visit.
            rig.object(3).setParam("val", "2");
            ASSERT_TRUE(visits % 2 ? revisit(rig) : rig.start());
            rig.step(500);
            rig.click(5, 5);
            rig.click(5, 5);
            EXPECT_EQ(rig.object<GCounter>(8).value, visits);
        }
    }
}

// The player opens the place from a message, and inside it a button leads to a game on another
// screen. Going through that button uses the place but doesn't finish it, so it must be open
// whenever he comes back.
TEST(GProgress, LeavesAPlaceOpenThatItsMessageHasOpenedThoughTheWayToAGameBeginsThere) {
    // The place is shown by its parameter vis or by its state "open"; both have to be remembered.
    for (const char* opens : {R"(<chg obj="2" par="vis" val="1"/>)", R"(<nst obj="2" st="open"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="7" par="vis" val="1"/></obj>
            <obj id="7" type="image" vis="0"><obj id="8" type="button" x="50" w="20" h="20">%s
                <chg obj="7" par="vis" val="0"/></obj></obj>
            <obj id="2" type="mwindow" vis="0"><st id="shut"/><st id="open"><init vis="1"/></st>
                <obj id="5" type="button" scr="%d" w="20" h="20"/></obj>)",
                                opens, SceneRig::kOtherScreenId));
        rig.object(1).state("next");
        rig.step(500);
        rig.click(55, 5);
        for (int i = 0; i < 3; ++i) {
            rig.click(5, 5);
            rig.step(500);
            ASSERT_EQ(rig.engine().navigation.currentScreenId, SceneRig::kOtherScreenId);
            // The first return goes through a visit, the later ones through a restart, after which
            // the same place has to be visible without the message being clicked again.
            ASSERT_TRUE(i ? rig.start() : visit(rig, SceneRig::kScreenId));
            rig.step(500);
            EXPECT_TRUE(rig.object(2).visible) << opens;
        }
    }
}

// The button starts work that takes 200 ms and is locked meanwhile. It is used again and again, so
// a click is not the taking of a prize: the button has to be ready at each return.
TEST(GProgress, HasAWorkshopThatItHasOpenedWorkAgainAndAgain) {
    // 50 ms means leaving in the middle of the work, with the button still locked; 500 ms means
    // leaving after it. Each of the four rounds takes a coin in both cases, so the counter goes
    // from 8 to 5.
    for (const int ms : {50, 500}) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="8" type="counter" max="9" level="planks"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
            <obj id="2" type="image" vis="0"><obj id="5" type="button" w="20" h="20"><nst obj="4" st="saw"/></obj></obj>
            <obj id="4" type="machine"><st id="idle"><set obj="5" st="up"/></st>
                <st id="saw"><set obj="3" par="val" op="-" val="1"/><set obj="5" st="disable"/><wait tm="200" go="done"/></st>
                <st id="done"><set obj="8" st="inc" go="idle"/></st></obj>)");
        rig.object(3).setParam("val", "9");
        rig.object(1).state("next");
        for (int i = 1; i < 5; ++i) {
            ASSERT_TRUE(revisit(rig));
            rig.step(500);
            rig.click(5, 5);
            rig.step(ms);
            EXPECT_EQ(rig.object<GCounter>(3).value, 9 - i) << ms;
        }
    }
}

// The script notes in "p.got" that the prize was taken and hides the button itself when it looks
// at a later visit. The bar, which shows the button at each visit, must give way to that note.
TEST(GProgress, LeavesAwayAPrizeThatAScriptHasNotedAsTaken) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="5" par="vis" val="1"/></obj>
        <obj id="5" type="button" vis="0" w="20" h="20"><nst obj="4" st="take"/></obj>
        <obj id="4" type="machine"><st id="look"><if obj="9" par="p.got" val="1" go="done"/></st>
            <st id="take"><set obj="3" st="inc"/><set obj="9" par="p.got" val="1" go="done"/></st>
            <st id="done"><set obj="5" par="vis" val="0"/></st></obj>)");
    rig.object(1).state("next");
    for (int visits = 0; visits < 4; ++visits) {
        ASSERT_TRUE(visits % 2 ? rig.start() : revisit(rig));
        rig.step(500);
        // Visible only in the first pass, because he had left without taking it. He then returns,
        // clicks, and the script hides the button for good. The later clicks in the same place
        // leave the coins at 1.
        EXPECT_EQ(rig.object(5).visible, visits == 0);
        // The first time he leaves without it.
        ASSERT_TRUE(revisit(rig));
        rig.click(5, 5);
        rig.step(500);
        EXPECT_EQ(rig.object<GCounter>(3).value, 1);
    }
}

// Machine 2 is kept between visits and stays at "open", so it doesn't run its script again to fill
// chest 4. The chest has to be restored on its own, as full until the player takes the coin and as
// empty afterwards, whether it is itself kept or not.
TEST(GProgress, LeavesAChestEmptyThatAKeptGateHasFilled) {
    for (const char* kept : {"", R"(memo="1")"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="machine" memo="1"><st id="shut"/><st id="open"><set obj="4" st="full"/></st></obj>
            <obj id="4" type="machine" %s w="20" h="20"><st id="none"/><st id="full"><click go="empty"/></st>
                <st id="empty"><set obj="3" st="inc"/></st></obj>)",
                                kept));
        rig.object(1).state("next");
        for (int visits = 0; visits < 5; ++visits) {
            rig.step(500);
            EXPECT_EQ(rig.stateOf(4), visits < 2 ? "full" : "empty") << kept << visits;
            // He leaves the first time without touching the chest, so the second visit must still
            // find it full. The click in that visit empties it, and the clicks in the later ones
            // must change nothing.
            if (visits > 0)
                rig.click(10, 10);
            rig.step(500);
            // The comparison with visits > 0 stands for 0 coins in the first pass and 1 in the
            // others.
            EXPECT_EQ(rig.object<GCounter>(3).value, visits > 0) << kept << visits;
            ASSERT_TRUE(visits % 2 ? rig.start() : revisit(rig));
        }
    }
}

// The note "p.got" stays at 1 from the first round on, so the script would hide each later prize
// as already taken. A bar that was emptied and filled again brings a new prize, and that must win
// over the old note.
TEST(GProgress, BringsAPrizeAnewThoughAScriptHasNotedTheFormerAsTaken) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="5" par="vis" val="1"/></obj>
        <obj id="5" type="button" vis="0" w="20" h="20"><nst obj="4" st="take"/></obj>
        <obj id="4" type="machine"><st id="look"><if obj="9" par="p.got" val="1" go="done"/></st>
            <st id="take"><set obj="3" st="inc"/><set obj="1" par="val" val="0"/><set obj="1" st="update"/>
                <set obj="9" par="p.got" val="1" go="done"/></st>
            <st id="done"><set obj="5" par="vis" val="0"/></st></obj>)");
    // Taking the prize empties the bar, so the "next" of the following pass fills it again. In
    // each round he first leaves without the prize and finds it on his return; after the click it
    // is gone at the next visit, and the counter equals the round.
    for (int round = 1; round < 4; ++round) {
        rig.object(1).state("next");
        rig.step(500);
        // He leaves without it.
        ASSERT_TRUE(round % 2 ? rig.start() : revisit(rig));
        rig.step(500);
        EXPECT_TRUE(rig.object(5).visible);
        rig.click(5, 5);
        ASSERT_TRUE(revisit(rig));
        rig.step(500);
        EXPECT_FALSE(rig.object(5).visible);
        EXPECT_EQ(rig.object<GCounter>(3).value, round);
    }
}

// He bought a hen with the first click and was refused at the second, with 5 coins left and a
// price of 20. The refused click must not be kept and carried out later, when he has the money.
TEST(GProgress, BuysNothingByItselfInAPlaceThatItHasOpened) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
        <obj id="8" type="counter" max="9" level="hens"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
        <obj id="2" type="image" vis="0"><obj id="5" type="button" w="20" h="20"><nst obj="4" st="buy"/></obj>
            <obj id="4" type="machine"><st id="poor"/><st id="buy"><if obj="3" par="val" op="&lt;" val="20" go="poor"/>
                <set obj="3" par="val" op="-" val="20"/><set obj="8" par="val" op="+" val="1"/></st></obj></obj>)");
    // 25 is enough for one hen and not for two: the first click leaves 5, and the second leads to
    // "poor".
    rig.object(3).setParam("val", "25");
    rig.object(1).state("next");
    rig.step(500);
    for (int click = 0; click < 2; ++click) {
        rig.click(5, 5);
        rig.step(500);
    }
    for (int visits = 0; visits < 3; ++visits) {
        // Now 30 coins are there as he returns, so a repeated script would succeed and leave 10
        // coins and two hens. Both numbers have to stay as they are.
        rig.object(3).setParam("val", "30");
        ASSERT_TRUE(visits % 2 ? rig.start() : revisit(rig));
        rig.step(500);
        EXPECT_EQ(rig.object<GCounter>(3).value, 30);
        EXPECT_EQ(rig.object<GCounter>(8).value, 1);
    }
}

// Reaping is refused because the counter is full at 9, and the script goes back to "ripe". That
// round trip is not a harvest. The field had been told "grows" by the bar, so forgetting what
// ripened it would set it back by a whole stage.
TEST(GProgress, LeavesAFieldRipeWhoseHarvestFindsNoRoom) {
    // Three ways in which something other than a plain message ripens the field: a check box, a
    // global timer and a manager of states. Each string goes directly behind type= and so starts
    // with a quoted type name.
    const char* const cases[] = {
        R"("checkbox" x="50" w="20" h="20"><nstOn obj="2" st="ripe"/>)",
        R"("button" x="50" w="20" h="20"><nst obj="5" st="add"/></obj><obj id="5" type="globaltimer" obj="2" st="ripe">)",
        R"("button" x="50" w="20" h="20"><nst obj="5" st="add_state_last"/><nst obj="5" st="next"/></obj>
            <obj id="5" type="statesmanager" obj="2" st="ripe">)"};
    for (const char* ripens : cases) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" val="9"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="grows"/></obj><obj id="4" type=%s</obj>
            <obj id="2" type="machine" w="20" h="20"><st id="shut"/><st id="grows"/><st id="ripe"><click go="reap"/></st>
                <st id="reap"><if obj="3" par="val" val="9" go="ripe"/><set obj="3" st="inc" go="grows"/></st></obj>)",
                                ripens));
        rig.object(1).state("next");
        rig.step(500);
        // Ripens the field once. The later visits click only the field at x 5, which tries to reap
        // and is turned down each time.
        rig.click(55, 5);
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(500);
            EXPECT_EQ(rig.stateOf(2), "ripe") << ripens << visits;
            rig.click(5, 5);
            ASSERT_TRUE(visits ? rig.start() : revisit(rig));
        }
    }
}

// Buying disables the button, and taking the bread frees it. The last of the two decides how the
// button is found, so the lock that came with the purchase must not return at the next visit.
TEST(GProgress, FreesAButtonForGoodThatAPurchaseInItsPlaceHasLocked) {
    // An oven that costs 2 coins locks "Bake" until its bread is taken.
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
        <obj id="2" type="image" vis="0"><obj id="5" type="button" w="20" h="20"><nst obj="4" st="bake"/></obj>
            <obj id="6" type="machine" x="50" w="20" h="20"><st id="cold"/><st id="hot"><wait tm="100" go="ready"/></st>
                <st id="ready"><click go="take"/></st><st id="take"><set obj="5" st="up" go="cold"/></st></obj></obj>
        <obj id="4" type="machine"><st id="idle"/>
            <st id="bake"><if obj="3" par="val" op="&lt;" val="2" go="idle"/><set obj="3" par="val" op="-" val="2"/>
                <set obj="6" st="hot"/><set obj="5" st="disable" go="idle"/></st></obj>)");
    rig.object(3).setParam("val", "20");
    rig.object(1).state("next");
    rig.step(500);
    // One loaf per pass: the first click pays 2 coins, the 500 ms cover the 100 ms of baking, and
    // the click at 55 takes the bread. The amount 20 - 2 * loaves is reached only if the button
    // was free at the start of the pass, 18, 16, 14.
    for (int loaves = 1; loaves < 4; ++loaves) {
        rig.click(5, 5);
        rig.step(500);
        EXPECT_EQ(rig.object<GCounter>(3).value, 20 - 2 * loaves);
        rig.click(55, 5);
        rig.step(500);
        ASSERT_TRUE(loaves % 2 ? rig.start() : revisit(rig));
        rig.step(500);
    }
}

// The place begins hidden and is shown by a button in the message, through its state or through
// its parameter vis. The prize inside locks its own button. In both variants that lock has to
// outlast the message being gone through again.
TEST(GProgress, PaysOnceInAPlaceHoweverAMessageShowsIt) {
    for (const char* shows : {R"(<nst obj="2" st="open"/>)", R"(<chg obj="2" par="vis" val="1"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="7" st="open"/></obj>
            <obj id="2" type="machine" vis="0"><st id="idle"/><st id="open"><init vis="1"/></st>
                <obj id="5" type="button" w="20" h="20"><nst obj="3" st="inc"/><nst obj="5" st="disable"/></obj></obj>
            <obj id="7" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="8" type="button" x="50" w="20" h="20">%s<nst obj="7" st="shut"/></obj></obj>)",
                                shows));
        rig.object(1).state("next");
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(500);
            rig.click(55, 5);
            rig.step(500);
            rig.click(5, 5);
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << shows << visits;
            ASSERT_TRUE(visits == 0 ? revisit(rig) : rig.start());
        }
    }
}

// A round can end by winning, by losing or by leaving in the middle, and each leaves guest 2 in
// another condition. The bar has brought this guest for good, so each visit begins with him
// visible, waiting and with no message of defeat.
TEST(GProgress, BeginsARoundWithWhatItHasBroughtHoweverTheLastOneEnded) {
    // The first variant hides the guest by vis when the round is won and shows him again at its
    // start. The second sends him to "away" and has nothing that would call him back, so it
    // depends wholly on the bar's message being restored.
    for (const auto& [begin, end] :
         {std::pair(R"(<set obj="2" par="vis" val="1"/>)", R"(<set obj="2" par="vis" val="0"/>)"),
          {"", R"(<set obj="2" st="away"/>)"}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="seats"><stEnd obj="2" st="come"/></obj>
            <obj id="2" type="machine" w="20" h="20"><st id="away"/><st id="come"><click go="fed"/><wait tm="5000" go="angry"/></st>
                <st id="fed"><set obj="3" st="inc"/><wait tm="100" go="come"/></st><st id="angry"><set obj="5" st="lost"/></st></obj>
            <obj id="4" type="timer" val="3000" reverse="1" state="run"><nstEnd obj="5" st="won"/></obj>
            <obj id="5" type="machine"><st id="play">%s</st><st id="won"><set obj="3" st="inc"/>%s</st>
                <st id="lost"><set obj="6" st="open"/></st></obj>
            <obj id="6" type="mwindow" x="50"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="7" type="button" w="20" h="20" scr="%d"/></obj>)",
                                begin, end, SceneRig::kScreenId));
        rig.object(1).state("next");
        // 3500 ms outlast the clock of 3000, 9000 also the guest's patience of 5000, and 100 means
        // leaving in the middle. The conditions at the top of each pass are the result of the pass
        // before.
        for (const int time : {3500, 9000, 9000, 100}) {
            rig.step(200);
            rig.click(5, 5);
            rig.step(200);
            EXPECT_TRUE(rig.object(2).visible && rig.stateOf(2) == "come" && !rig.object(6).visible) << end << time;
            rig.step(time);
            // Hits the button in the message of defeat if that is open; it leads to the same
            // screen again. Settling first lets such a change of screen finish before the revisit.
            rig.click(55, 5);
            ASSERT_TRUE(rig.settle() && revisit(rig));
        }
    }
}

// Winning pauses the clock, disables a button and pays coins. When the bar is then set back, the
// level counts as a new round, so clock and button must be as designed while the coins stay. It
// makes no difference whether the level's own first state or another object sets it back.
TEST(GProgress, FindsALevelAsDesignedThatItHasWonForAPrizeWhoeverSetsItBack) {
    constexpr const char* kSetBack = R"(<set obj="1" par="val" val="0" st="update"/>)";
    for (const bool byItself : {true, false}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000">
                <stEnd obj="2" st="won"/></obj>
            <obj id="2" type="machine"><st id="play">%s</st><st id="won"><set obj="3" st="pause"/><set obj="4" st="disable"/>
                <set obj="9" par="p.coins" op="+" val="5"/></st></obj>
            <obj id="3" type="timer" val="30000" reverse="1" state="run"/><obj id="4" type="button" x="50" w="20" h="20"/>
            <obj id="5" type="machine"><st id="a"/><st id="ok">%s</st></obj>)",
                                byItself ? kSetBack : "", kSetBack));
        rig.engine().options()->addPlayer("Ann");
        // Two rounds of 5 coins each. The second total of 10 shows that the level could be won
        // again after the return.
        for (const char* coins : {"5", "10"}) {
            rig.object(1).state("next");
            rig.step(1000);
            EXPECT_EQ(rig.engine().options()->getPlayerStr("coins"), coins) << byItself;
            if (!byItself)
                rig.object(5).state("ok");
            ASSERT_TRUE(revisit(rig));
            rig.step(5010);
            // About 5 of the clock's 30 seconds have passed since the return, which leaves 25000
            // ms. A clock still paused by the win would show another number. Comparing the values
            // as one pair reports clock and button together if either is wrong.
            EXPECT_EQ(std::pair(rig.object<GTimer>(3).value(), rig.stateOf(4)),
                      std::pair(std::int64_t{25000}, std::string("up")))
                << byItself;
        }
    }
}

// Eating two apples wins a coin. The next round begins through the script's "play" or through a
// button that reloads the screen. The apples, the clock and the window have to be back at the
// beginning in either case, and also after the player has left with one apple eaten.
TEST(GProgress, LetsThePlayerWinAgainWhateverBeginsTheNextRound) {
    for (const char* again : {R"(><nst obj="2" st="play"/>)", R"( reload="1">)"}) {
        SceneRig rig(
            formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="2" vel="9000" level="apples">
                <stEnd obj="2" st="won"/></obj>
            <obj id="2" type="machine"><st id="play"><set obj="5" st="hangs"/><set obj="6" st="hangs"/><set obj="7" st="shut"/>
                    <set obj="3" st="start"/><set obj="1" par="val" val="0" st="update"/></st>
                <st id="won"><set obj="3" st="pause"/><set obj="4" st="inc"/><set obj="7" st="open"/></st></obj>
            <obj id="3" type="timer" val="30000" reverse="1" state="run"/><obj id="4" type="counter" x="300" max="99" level="coins"/>
            <obj id="5" type="machine" w="20" h="20"><st id="hangs"><init vis="1"/><click go="eaten"/></st>
                <st id="eaten"><init vis="0"/><set obj="1" st="next"/></st></obj>
            <obj id="6" type="machine" x="50" w="20" h="20"><st id="hangs"><init vis="1"/><click go="eaten"/></st>
                <st id="eaten"><init vis="0"/><set obj="1" st="next"/></st></obj>
            <obj id="7" type="mwindow" y="100"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="8" type="button" w="20" h="20"%s</obj></obj>)",
                       again));
        for (const char* coins : {"1", "2", "3"}) {
            // He leaves in the middle of a round.
            rig.click(5, 5);
            ASSERT_TRUE(revisit(rig));
            rig.step(2010);
            // The clock had been running before he left. 28000 means that it began again with 30
            // seconds and has lost 2 of them since the return.
            EXPECT_EQ(rig.object<GTimer>(3).value(), 28000) << again << coins;
            rig.click(5, 5);
            rig.click(55, 5);
            rig.step(500);
            EXPECT_EQ(std::pair(rig.object(4).getParam("val"), rig.object(7).visible),
                      std::pair(std::string(coins), true))
                << again;
            // The window lies at y 100, so its button is hit at 105 and not confused with the
            // apple at the top. It closes the round and begins the next, which the loop then
            // plays.
            rig.click(5, 105);
            ASSERT_TRUE(rig.settle());
        }
    }
}

// Machine 5 sends the level to "begin" as each visit starts, without the level knowing anything of
// it. What the last visit reached, a lost game and a second wave, must not be put back on top of
// this new beginning.
TEST(GProgress, BeginsALevelAnewThatAnotherScriptSetsOffAtEachVisit) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000"><stEnd obj="2" st="lost"/></obj>
        <obj id="2" type="machine"><st id="wait"/>
            <st id="begin"><set obj="1" par="val" val="0" st="update"/><set obj="3" st="min"/><set obj="8" st="shut"/>
                <wait tm="100" go="wave"/></st>
            <st id="wave"><set obj="3" st="inc"/><switch obj="3" par="val" cases="1:play,2:play" go="won"/></st>
            <st id="play"><set obj="7" st="come"/></st><st id="won"/><st id="lost"><set obj="4" st="dec"/><set obj="8" st="open"/></st></obj>
        <obj id="3" type="counter" max="9"/><obj id="4" type="counter" max="9" val="9" level="lives"/>
        <obj id="5" type="machine"><st id="a"><set obj="2" st="begin"/></st></obj>
        <obj id="8" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="6" type="button" w="20" h="20"><nst obj="2" st="begin"/></obj></obj>
        <obj id="7" type="machine" x="50" w="20" h="20"><st id="gone"/><st id="come"><click go="hit"/></st>
            <st id="hit"><set obj="2" st="wave" go="gone"/></st></obj>)");
    for (const bool restarts : {false, true}) {
        // Loses the first game by filling the bar, then starts again with the button in the
        // message at 5 and hits the target at 55, which brings the second wave. So the player
        // leaves at wave 2.
        rig.step(500);
        rig.object(1).state("next");
        rig.step(500);
        EXPECT_EQ(rig.stateOf(2), "lost");
        for (const float x : {5.F, 55.F}) {
            rig.click(x, 5);
            rig.step(500);
        }
        ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
        rig.step(500);
        // The new beginning sets counter 3 to its minimum, and the first wave raises it to 1:
        // "play1". A restored state would show "lost" or the count of 2.
        EXPECT_EQ(rig.stateOf(2) + rig.object(3).getParam("val"), "play1") << restarts;
    }
}

// One click opens a door, builds a house, closes the message and empties the bar. Emptying begins
// the next round and clears what belonged to the old one; the things that the same click has
// opened have to survive it.
TEST(GProgress, LeavesOpenWhatTheClickHasOpenedThatBeginsTheNextRound) {
    const std::string empty = R"(<nst obj="5" st="empty"/>)";
    const std::string open = R"(<nst obj="3" st="open"/><nst obj="4" st="built"/>)";
    // The bar is emptied before the door is opened or after it. Both orders must give the same
    // result, since the messages of one click belong together.
    for (const std::string& deeds : {empty + open, open + empty}) {
        SceneRig rig(
            R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000" level="xp"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="7" type="button" w="20" h="20">)" +
            deeds + R"(<nst obj="2" st="shut"/></obj></obj>
            <obj id="3" type="machine"><st id="shut"/><st id="open"/></obj><obj id="4" type="machine"><st id="ruin"/><st id="built"/></obj>
            <obj id="5" type="machine"><st id="a"/><st id="empty"><set obj="1" par="val" val="0" st="update"/></st></obj>)");
        rig.object(1).state("next");
        rig.step(500);
        rig.click(5, 5);
        for (const bool restarts : {false, true}) {
            ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
            rig.step(100);
            // The door and the house keep the state from the click, and the message is closed. The
            // first pass looks after a return, the second after a restart.
            EXPECT_EQ(rig.stateOf(3) + rig.stateOf(4) + rig.stateOf(2), "openbuiltshut") << deeds << restarts;
        }
    }
}

// Two bars watch the same stars, and the second is only half full. What it would tell one day,
// "large", must not disturb the chest that was opened at the first stage and emptied by the
// player.
TEST(GProgress, TakesNothingBackForAStageThatIsYetToCome) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="4" type="progress" maxVal="2" vel="9000" level="stars"><stEnd obj="5" st="large"/></obj>
        <obj id="2" type="machine"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="5" type="machine" w="20" h="20"><st id="full"><click go="pay"/></st>
                <st id="pay"><set obj="3" st="inc" go="empty"/></st><st id="empty"/><st id="large"/></obj></obj>)");
    rig.object(1).state("next");
    // The first pass takes the coin; the others click the empty chest. "empty1" excludes both a
    // second payment and a chest set to a later stage before its time.
    for (const bool restarts : {false, true, false}) {
        rig.step(500);
        rig.click(5, 5);
        EXPECT_EQ(rig.stateOf(5) + rig.object(3).getParam("val"), "empty1");
        ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
    }
}

// The bar isn't stored and is set back by the machine at each visit, so each "next" begins and
// ends a round. The button in the message disables itself after paying and has to be ready in the
// next round, whether the bar opens the window itself or through the machine.
TEST(GProgress, ShowsItsMessageWithEachButtonInEachRoundWhoeverOpensIt) {
    for (const char* opens : {R"(<stEnd obj="2" st="won"/>)", R"(<stEnd obj="5" st="open"/>)"}) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" vel="9000">)" +
                     std::string(opens) + R"(</obj>
            <obj id="2" type="machine"><st id="play"><set obj="1" par="val" val="0" st="update"/></st>
                <st id="won"><set obj="5" st="open"/></st></obj>
            <obj id="5" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="6" type="button" w="20" h="20"><nst obj="3" st="inc"/><nst obj="6" st="disable"/></obj></obj>)");
        for (const char* coins : {"1", "2", "3"}) {
            rig.object(1).state("next");
            rig.step(500);
            rig.click(5, 5);
            rig.step(500);
            EXPECT_EQ(rig.object(3).getParam("val"), coins) << opens;
            ASSERT_TRUE(revisit(rig));
        }
    }
}

// The bar holds one life. Losing it opens a message and stops the clock; paying there gives the
// life back and lets the clock run on. A later visit is a new level: it must start by its own
// script, not in the middle of the bought continuation.
TEST(GProgress, LetsALevelBeginAsDesignedAfterAPaidContinue) {
    for (const char* price :
         {"", R"(<if obj="4" par="val" op="&lt;" val="5" go="poor"/><set obj="4" par="val" op="-" val="5"/>)"}) {
        SceneRig rig(formatText(
            R"(<obj id="9" type="options"/><obj id="4" type="counter" x="300" max="99" val="50" level="coins"/>
            <obj id="1" type="progress" chType="1" val="1" maxVal="1" vel="9000"><stEnd obj="5" st="open"/><stEnd obj="3" st="pause"/></obj>
            <obj id="3" type="timer" val="20000" reverse="1"><nstEnd obj="2" st="lost"/></obj>
            <obj id="2" type="machine"><st id="begin"><set obj="1" par="val" val="1" st="update"/><wait tm="500" go="fight"/></st>
                <st id="fight"><set obj="3" st="start" go="play"/></st><st id="play"/><st id="lost"><set obj="3" st="pause"/>
                <set obj="5" st="open"/></st><st id="poor"/>
                <st id="buy">%s<set obj="1" par="val" val="1" st="update"/><set obj="5" st="shut"/><set obj="3" st="run" go="play"/></st></obj>
            <obj id="5" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="6" type="button" w="20" h="20"><nst obj="2" st="buy"/></obj></obj>)",
            price));
        // The level waits 500 ms before it starts the clock, so after a second it is being played.
        // "next" takes the only life, as chType="1" counts downward, and the click in the message
        // buys it back.
        rig.step(1000);
        rig.object(1).state("next");
        rig.step(500);
        rig.click(5, 5);
        rig.step(500);
        for (const bool restarts : {false, true, false}) {
            ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
            rig.step(3000);
            // 3000 ms into the new visit the level is in play, its clock runs and the message is
            // closed.
            EXPECT_EQ(rig.stateOf(2) + rig.stateOf(3) + rig.stateOf(5), "playrunshut") << price;
            rig.step(30000);
            // 30 more seconds exceed the clock's 20, so the level is lost in the regular way. A
            // clock that had stayed paused since the first loss would never get there.
            EXPECT_EQ(rig.stateOf(2), "lost") << price;
        }
    }
}

// The end of the bar reaches the defeat by a detour: machine 2 counts, then leaves, then tells
// machine 4 that the game is over, which hides the worker and opens the window. The whole chain
// has to be undone at the next visit, though only its first link was told by the bar.
TEST(GProgress, LetsThePlayerTryALevelAgainThatItsEndHasLostByAnothersScript) {
    SceneRig rig(formatText(
        R"(<obj id="1" type="progress" chType="1" maxVal="3" val="3" vel="9000"><stEnd obj="2" st="angry"/></obj>
        <obj id="3" type="counter" max="9"/>
        <obj id="2" type="machine"><st id="waits"/><st id="angry"><set obj="3" st="inc"/>
            <if obj="3" par="val" op="&gt;=" val="1" go="leaves"/></st><st id="leaves"><set obj="4" st="over"/></st></obj>
        <obj id="5" type="machine"><st id="work"><init vis="1"/></st><st id="rest"><init vis="0"/></st></obj>
        <obj id="6" type="machine" iswindow="1"><st id="closed"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="50" h="50" scr="%d"><nst obj="6" st="closed"/></obj></obj>
        <obj id="4" type="machine"><st id="begin"><set obj="3" par="val" val="0"/><set obj="1" par="val" val="3" st="update"/>
            <set obj="5" st="work"/></st><st id="over"><set obj="5" st="rest"/><wait tm="1" go="lost"/></st>
            <st id="lost"><set obj="6" st="open"/></st></obj>)",
        SceneRig::kScreenId));
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(rig.stateOf(5), "work") << round;
        // Three steps take the three hearts, with half a second after each in the head of the
        // loop. After the last one the worker is at rest and the window is open.
        for (int heart = 0; heart < 3; ++heart, rig.step(500))
            rig.object(1).state("next");
        EXPECT_EQ(rig.stateOf(5) + rig.stateOf(6), "restopen") << round;
        rig.click(10, 10);
        ASSERT_TRUE(revisit(rig));
        // A single step lets the first states run before the loop checks that the worker is at
        // "work" again.
        rig.step();
    }
}

// Two screens show the same stage, so both levels use the same objects. Losing on one of them must
// not leave the scene lost for the other, nor for a second try on the same one.
TEST(GProgress, LetsThePlayerTryEachLevelAgainWhoseSceneOthersShare) {
    SceneRig rig;
    rig.project.write("layout.xml", R"(<layout><stages><stg id="3"><obj id="9" type="options"/>
        <obj id="1" type="progress" y="500" chType="1" maxVal="1" val="1" vel="9000"><stEnd obj="2" st="leaves"/></obj>
        <obj id="2" type="machine"><st id="waits"/><st id="leaves"><set obj="4" st="over"/></st></obj>
        <obj id="5" type="machine"><st id="work"/><st id="rest"/></obj>
        <obj id="6" type="machine" iswindow="1"><st id="closed"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="50" h="50" scr="1000002"/></obj>
        <obj id="4" type="machine"><st id="begin"><set obj="1" par="val" val="1" st="update"/></st>
            <st id="over"><set obj="5" st="rest"/><wait tm="1" go="lost"/></st><st id="lost"><set obj="6" st="open"/></st></obj></stg></stages>
        <screens><scr id="1000001" w="800" h="600"><stg id="3"/></scr><scr id="8" w="800" h="600"><stg id="3"/></scr>
            <scr id="1000002"/></screens></layout>)");
    ASSERT_TRUE(rig.settle());
    // The list visits the levels in the order first, second, second, first, and so tries a change
    // of level as well as a repetition. Between them the player is on the other screen.
    for (const int level : {SceneRig::kScreenId, 8, 8, SceneRig::kScreenId}) {
        ASSERT_TRUE(visit(rig, level));
        rig.step(500);
        EXPECT_EQ(rig.stateOf(5) + rig.stateOf(6), "workclosed") << level;
        rig.object(1).state("next");
        rig.step(500);
        rig.step(500);
        EXPECT_EQ(rig.stateOf(5) + rig.stateOf(6), "restopen") << level;
        rig.click(10, 10);
        ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kOtherScreenId));
    }
}

// Bar and exit lie on a stage that two screens share, while the script which sets the bar back
// lies only on the first. Entering the second room must leave the exit open; entering the first
// begins the level again and closes it.
TEST(GProgress, LeavesOpenWhatItHasOpenedInALevelsNextRoom) {
    SceneRig rig;
    rig.project.write("layout.xml", R"(<layout><stages><stg id="3"><obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="goal"><stEnd obj="5" st="open"/></obj>
        <obj id="5" type="machine"><st id="closed"/><st id="open"/></obj></stg>
        <stg id="4"><obj id="6" type="machine"><st id="begin"><set obj="1" par="val" val="0" st="update"/></st></obj></stg></stages>
        <screens><scr id="1000001"><stg id="3"/><stg id="4"/></scr><scr id="8"><stg id="3"/></scr></screens></layout>)");
    ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kScreenId));
    rig.step(500);
    rig.object(1).state("next");
    rig.step(500);
    // Room 8 comes first, since visiting the first room sets the bar back to 0, after which the
    // exit has no reason to be open in either.
    for (const auto& [room, exit] : {std::pair{8, "open"}, {SceneRig::kScreenId, "closed"}}) {
        ASSERT_TRUE(visit(rig, room));
        rig.step(500);
        EXPECT_EQ(rig.stateOf(5), exit) << room;
    }
}

// The level sets the bar back 300 ms after the visit has begun and not in its first state. Until
// then the bar may still count as full, so what the old round has shown has to be cleared at that
// later moment, too.
TEST(GProgress, BeginsARoundAnewThatItsLevelBeginsAfterAPause) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000"><stEnd obj="2" st="won"/>
            <stEnd obj="5" st="lit"/></obj>
        <obj id="2" type="machine"><st id="ready"><wait tm="300" go="play"/></st>
            <st id="play"><set obj="1" par="val" val="0" st="update"/></st>
            <st id="won"><set obj="3" st="inc"/><wait tm="100" go="tell"/></st><st id="tell"><set obj="4" st="open"/></st></obj>
        <obj id="3" type="counter" max="99" level="coins"/><obj id="5" type="machine"><st id="dark"/><st id="lit"/></obj>
        <obj id="4" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st></obj>)");
    for (const char* coins : {"0", "1", "2"}) {
        rig.step(1000);
        // After a second the level is at "play", the window shut and the lamp dark, while the
        // coins of the former rounds are kept: 0, 1, 2. The lamp is told directly by the bar and
        // the window by the machine, so both ways are covered.
        EXPECT_EQ(rig.stateOf(2) + rig.stateOf(4) + rig.stateOf(5) + rig.object(3).getParam("val"),
                  std::string("playshutdark") + coins);
        rig.object(1).state("next");
        rig.step(500);
        EXPECT_EQ(rig.stateOf(2) + rig.stateOf(4), "tellopen");
        ASSERT_TRUE(revisit(rig));
    }
}

// The click in the message empties the bar and brings two things: it shows image 3 and opens gate
// 6. At each visit the first states work against them, as one hides the image and the other keeps
// the gate shut for want of a key. The prize must win over both.
TEST(GProgress, LeavesWhatAPrizeHasBroughtThoughAVisitBeginsOtherwise) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000" level="xp"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="20" h="20"><nst obj="5" st="empty"/><nst obj="2" st="shut"/></obj></obj>
        <obj id="3" type="image" x="99"/><obj id="4" type="machine"><st id="first"><set obj="3" par="vis" val="0"/></st></obj>
        <obj id="6" type="machine"><st id="shut"><if obj="9" par="p.key" val="1" go="open"/></st><st id="open"/></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="empty"><set obj="1" par="val" val="0" st="update"/>
            <set obj="3" par="vis" val="1"/><set obj="6" st="open"/></st></obj>)");
    rig.object(1).state("next");
    rig.step(500);
    rig.click(5, 5);
    for (const bool restarts : {false, true}) {
        ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
        rig.step(100);
        EXPECT_TRUE(rig.object(3).visible) << restarts;
        EXPECT_EQ(rig.stateOf(6), "open") << restarts;
    }
}

// The paying script lies in the message itself and sets the bar back as its first act. The round
// is thus over before the coin is paid and the window is shut, and the rest of the script still
// has to run to its end.
TEST(GProgress, PaysInItsMessageWhoseScriptEmptiesItFirst) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="xp"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="20" h="20"><nst obj="5" st="pay"/></obj>
            <obj id="5" type="machine"><st id="idle"/><st id="pay"><set obj="1" par="val" val="0" st="update"/>
                <set obj="3" st="inc"/><set obj="2" st="shut"/></st></obj></obj>)");
    for (const char* coins : {"1", "2", "3"}) {
        rig.object(1).state("next");
        rig.step(500);
        rig.click(5, 5);
        rig.step(500);
        // Three rounds within one visit. "shut" with the right number shows that the window could
        // be opened again and that each round paid one coin.
        EXPECT_EQ(rig.stateOf(2) + rig.object(3).getParam("val"), std::string("shut") + coins);
    }
}

// The coin is paid first, the message comes 100 ms later, and its button leads to another screen.
// On return the coin must not be paid again, however much of the chain is repeated.
TEST(GProgress, PaysOnceThoughItsScriptWaitsBeforeItsMessageLeadsAway) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="stars"><stEnd obj="2" st="pay"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/><wait tm="100" go="tell"/></st>
            <st id="tell"><set obj="4" st="open"/></st></obj>
        <obj id="4" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="5" type="button" w="20" h="20" scr="%d"/></obj>)",
                            SceneRig::kOtherScreenId));
    rig.object(1).state("next");
    // The loop variable hides the function visit inside the loop, so the body uses revisit to come
    // back.
    for (int visit = 0; visit < 3; ++visit) {
        rig.step(500);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visit;
        rig.click(5, 5);
        ASSERT_TRUE(rig.settle());
        ASSERT_TRUE(revisit(rig));
    }
}

// The chest opens a window, and the window pays. Both have to be remembered together: the chest
// stays at "lid", and the window that belongs to it does not open again.
TEST(GProgress, LeavesAChestEmptyWhoseMessagePays) {
    // Closes neither state nor object, so it can be appended to both variants of the chest.
    constexpr const char* kOpen = R"(<set obj="7" st="open"/>)";
    for (
        const std::string& chest :
        {std::string(R"(<click go="lid"/></st><st id="lid">)") + kOpen,
         std::string(
             R"(<click go="try"/></st><st id="try"><if obj="3" par="val" val="99" not="1" go="lid"/></st><st id="lid">)") +
             kOpen}) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" vel="9000" level="stars"><stEnd obj="6" st="full"/></obj>
            <obj id="6" type="machine" w="20" h="20"><st id="none"/><st id="full">)" +
                     chest + R"(</st></obj>
            <obj id="7" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="11" type="button" x="100" w="20" h="20"><nst obj="7" st="shut"/><nst obj="3" st="inc"/></obj></obj>)");
        rig.object(1).state("next");
        for (const bool restarts : {false, true, false}) {
            // The click at 5 opens the chest, the one at 105 takes the coin in the window. In the
            // later passes both must hit nothing that pays, which leaves "lid1".
            for (const float x : {5.F, 105.F}) {
                rig.step(500);
                rig.click(x, 5);
            }
            EXPECT_EQ(rig.stateOf(6) + rig.object(3).getParam("val"), "lid1") << chest;
            ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
        }
    }
}

// The script empties the bar only on a new day. Merely containing such a command must not count:
// at the later visits "p.day" is 5 already, the machine goes to "same", and the bar's door has to
// stay open.
TEST(GProgress, LeavesOpenWhatItHasOpenedThoughAScriptMightEmptyItAtAVisit) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="quest"><stEnd obj="2" st="ready"/></obj>
        <obj id="2" type="machine"><st id="locked"/><st id="ready"/></obj>
        <obj id="5" type="machine"><st id="begin"><if obj="9" par="p.day" val="5" go="same"/><set obj="9" par="p.day" val="5"/>
            <set obj="1" par="val" val="0" st="update"/></st><st id="same"/></obj>)");
    // The first visit has run the script by the time of the restart and noted the day, so only the
    // value set here is there to be kept.
    rig.object(1).state("next");
    for (const bool restarts : {false, true}) {
        rig.step(500);
        ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
        rig.step(500);
        EXPECT_EQ(rig.stateOf(2), "ready") << restarts;
    }
}

// The prize lies behind two messages: a window, then a button that hides itself, whose click pays
// and empties the bar. Only the last step ends the round, and the memory of the whole chain must
// end with it, so that the next round can pay.
TEST(GProgress, BringsAPrizeOnceThatLiesBehindSeveralMessages) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="xp" y="300"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="20" h="20"><nst obj="4" st="show"/><nst obj="2" st="shut"/></obj></obj>
        <obj id="4" type="machine"><st id="idle"/><st id="show"><set obj="5" par="vis" val="1"/></st></obj>
        <obj id="5" type="button" x="50" vis="0" w="20" h="20"><chg obj="5" par="vis" val="0"/><nst obj="6" st="pay"/></obj>
        <obj id="6" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/>
            <set obj="1" par="val" val="0" st="update"/></st></obj>)");
    for (const char* coins : {"1", "2"}) {
        rig.object(1).state("next");
        // In the first pass the two clicks go through both messages and take the coin. In the
        // second they find neither of them, and the number stays the same.
        for (const bool restarts : {false, true}) {
            rig.step(500);
            for (const float x : {5.F, 55.F})
                rig.click(x, 5);
            EXPECT_EQ(rig.object(3).getParam("val"), coins);
            ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
        }
    }
}

// Two chests share one window, so the window by itself does not tell which prize was taken.
// "Later" closes it without a coin, and the chest must then be full again at the next visit;
// "Claim" ends it.
TEST(GProgress, OffersAPrizeAgainThatThePlayerHasPutOff) {
    // Two chests share a window with "Later" and "Claim".
    const auto chest = [](int id, int x) {
        return formatText(
            R"(<obj id="%d" type="machine" x="%d" w="20" h="20"><st id="none"/><st id="full"><click go="lid"/></st>
            <st id="lid"><set obj="7" st="open"/></st></obj>)",
            id, x);
    };
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="stars"><stEnd obj="5" st="full"/><stEnd obj="6" st="full"/></obj>)" +
        chest(5, 0) + chest(6, 50) +
        R"(<obj id="7" type="mwindow" iswindow="1" x="100"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="11" type="button" w="20" h="20"><nst obj="7" st="shut"/></obj>
            <obj id="12" type="button" x="50" w="20" h="20"><nst obj="7" st="shut"/><nst obj="3" st="inc"/></obj></obj>)");
    rig.object(1).state("next");
    rig.step(500);
    // The window stands at x 100, so 105 is "Later" and 155 is "Claim". Putting both chests off
    // leaves 0 coins; at the second visit both are claimed, which makes 2; at the third the same
    // clicks bring nothing more.
    for (const auto& [answer, coins] : {std::pair{105.F, "0"}, {155.F, "2"}, {155.F, "2"}}) {
        for (const float x : {5.F, answer, 55.F, answer})
            rig.click(x, 5);
        EXPECT_EQ(rig.object(3).getParam("val"), coins) << answer;
        ASSERT_TRUE(revisit(rig));
    }
}

// A text is shown once for the filled bar. Whether it went away by itself after its time or was
// closed by the button, it must not appear at the next visit.
TEST(GProgress, ShowsATextOnceThatFadesOrIsClosed) {
    for (const bool fades : {true, false}) {
        SceneRig rig(
            formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000" level="stars">
                <stEnd obj="2" st="beg"/></obj><obj id="3" type="button" w="20" h="20"><nst obj="2" st="end"/></obj>
            <obj id="2" type="text" x="300" w="300" h="50" txt="Three fish!" fn="0" fs="16" state="end" %s/>)",
                       fades ? R"(auto="1" tmSn="1500" tmCls="300")" : ""));
        rig.object(1).state("next");
        rig.step(500);
        EXPECT_NE(rig.stateOf(2), "end");
        if (!fades)
            rig.click(5, 5);
        // Fifty frames of 100 ms make 5 seconds, more than the 1500 and 300 ms in the markup
        // together. The text is driven in short frames and not in one long step.
        for (int frame = 0; frame < 50; ++frame)
            rig.step(100);
        for (const bool restarts : {false, true}) {
            ASSERT_TRUE(restarts ? rig.start() : revisit(rig));
            rig.step(500);
            // It is at "end" half a second after the visit began, and so was not started anew.
            EXPECT_EQ(rig.stateOf(2), "end") << fades << restarts;
        }
    }
}

// A daily task: doing it fills the bar, the bar readies the claim, and claiming pays and locks the
// task until a new day. The reset empties the bar and has to clear the memory of the claimed
// prize, or the second day's claim would stay locked.
TEST(GProgress, BeginsATaskAnewWhosePrizeWasClaimed) {
    for (
        const char* claim :
        {R"(<obj id="3" type="button" w="20" h="20" state="disable"><nst obj="3" st="disable"/><nst obj="4" st="pay"/></obj>)",
         R"(<obj id="3" type="mwindow" state="disable"><st id="disable"><init vis="0"/></st><st id="up"><init vis="1"/></st>
             <obj id="13" type="button" w="20" h="20"><nst obj="3" st="disable"/><nst obj="4" st="pay"/></obj></obj>)"}) {
        SceneRig rig(
            R"(<obj id="9" type="options"/><obj id="2" type="counter" x="300" max="99" level="coins"/>
            <obj id="1" type="progress" maxVal="1" vel="9000" level="task"><stEnd obj="3" st="up"/></obj>)" +
            std::string(claim) +
            R"(<obj id="4" type="machine"><st id="idle"/><st id="pay"><set obj="2" st="inc"/><set obj="8" st="disable"/></st></obj>
            <obj id="8" type="button" x="50" w="20" h="20"><nst obj="1" st="next"/></obj>
            <obj id="6" type="machine"><st id="begin"><if obj="9" par="p.newday" val="1" go="reset"/></st>
                <st id="reset"><set obj="9" par="p.newday" val="0"/><set obj="1" par="val" val="0" st="update"/>
                    <set obj="3" st="disable"/><set obj="8" st="up"/></st></obj>)");
        for (const char* coins : {"1", "2", "3"}) {
            // The click at 55 does the task, the one at 5 claims the prize. If the claim had not
            // been readied in this round, the counter would lag behind.
            for (const float x : {55.F, 5.F}) {
                rig.click(x, 5);
                rig.step(500);
            }
            EXPECT_EQ(rig.stateOf(8) + rig.object(2).getParam("val"), std::string("disable") + coins) << claim;
            // Marks a new day just before the return. Machine 6 looks at it in its first state,
            // resets the task and takes the mark away again, so the reset happens once.
            rig.engine().options()->setPlayerInt("newday", 1);
            ASSERT_TRUE(revisit(rig));
            rig.step(500);
        }
    }
}

// The prize is left unclaimed at first, in each round. Having claimed the one of an earlier round
// must not make a later offer vanish on the way.
TEST(GProgress, OffersThePrizeOfALaterRoundUntilItIsClaimed) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="2" type="counter" x="300" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="2" vel="9000" level="pig"><stEnd obj="3" st="up"/></obj>
        <obj id="3" type="button" w="20" h="20" state="disable"><nst obj="3" st="disable"/><nst obj="4" st="pay"/></obj>
        <obj id="4" type="machine"><st id="idle"/><st id="pay"><set obj="2" st="inc"/>
            <set obj="1" par="val" op="-" val="2" st="update"/><if obj="1" par="val" op="&gt;=" val="2" go="pay"/></st></obj>)");
    for (const auto& [before, after] : {std::pair{"0", "1"}, {"1", "2"}, {"2", "3"}}) {
        // Two steps fill the bar of 2. The script takes 2 away with each payment, so the value is
        // 0 again afterwards and its question whether 2 are left ends the chain after one coin.
        rig.object(1).state("next");
        rig.object(1).state("next");
        rig.step(500);
        ASSERT_TRUE(revisit(rig));
        rig.step(500);
        // Before the click the button is ready and the counter has its old number: the revisit
        // neither withdrew the offer nor paid it.
        EXPECT_EQ(rig.stateOf(3) + rig.object(2).getParam("val"), std::string("up") + before);
        rig.click(5, 5);
        rig.step(500);
        EXPECT_EQ(rig.object(2).getParam("val"), after);
    }
}

// The limit differs between players and is set by a script that runs as the visit begins. Until it
// has run, the bar still has the limit of 3 or that of somebody else, and must not judge by it.
TEST(GProgress, TellsAnotherPlayersEndByTheLimitThatHisVisitSets) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="2" type="counter" x="300" max="99" level="coins" prof="1"/>
        <obj id="1" type="progress" maxVal="3" vel="9000" level="xp" prof="1"><stEnd obj="2" st="inc"/></obj>
        <obj id="3" type="machine"><st id="begin"><if obj="9" par="p.limit" op="&gt;" val="0" go="read"/></st>
            <st id="read"><set obj="1" par="maxVal" obj2="9" par2="p.limit" st="update"/></st></obj>)");
    GOptions& options = *rig.engine().options();
    for (const char* name : {"Ann", "Bob", "Ann"}) {
        options.addPlayer(name);
        rig.step(500);
        ASSERT_TRUE(revisit(rig));
        rig.step(500);
        EXPECT_EQ(options.getPlayerInt("coins"), 0) << name;
        // The first player gets a limit of 5 and a value of 3. On her return 3 would be the end by
        // the markup's limit but is none by her own, so her coins have to stay at 0.
        if (std::string_view(name) == "Ann") {
            options.setPlayerInt("limit", 5);
            options.setPlayerInt("xp", 3);
        }
    }
}

// An opened region and not a message: it has no iswindow and is a machine. Its button pays
// whenever the player goes through it, and the region stays open: 1, 2, 3. This is the other side
// of the message whose only button pays and leads on, which pays once.
TEST(GProgress, LeavesARegionOpenWhoseButtonPaysAndLeadsOn) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="1" vel="9000" level="xp" y="300"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="7" type="button" w="20" h="20" scr="%d"><nst obj="3" st="inc"/></obj></obj>)",
                            SceneRig::kOtherScreenId));
    rig.object(1).state("next");
    for (const char* coins : {"1", "2", "3"}) {
        rig.step(500);
        rig.click(5, 5);
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(rig.stateOf(2) + rig.object(3).getParam("val"), std::string("open") + coins);
    }
}

// The house is bought in the message of the first round. Later rounds open the same message again
// and are answered with the other button, which must not take the house back or charge for it
// again.
TEST(GProgress, LeavesWhatWasBoughtInItsMessageInLaterRounds) {
    // A script may empty it as it is told to, or at each visit.
    for (const char* first : {R"(<st id="idle"/>)", ""}) {
        SceneRig rig(
            R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" val="20" level="coins"/>
            <obj id="1" type="progress" maxVal="1" vel="9000" level="xp" y="300"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
                <obj id="6" type="button" w="20" h="20"><nst obj="5" st="buy"/><nst obj="2" st="shut"/></obj>
                <obj id="7" type="button" x="50" w="20" h="20"><nst obj="2" st="shut"/></obj></obj>
            <obj id="5" type="machine"><st id="none"/><st id="buy"><set obj="3" par="val" op="-" val="5" go="house"/></st><st id="house"/></obj>
            <obj id="8" type="machine">)" +
            std::string(first) +
            R"(<st id="empty"><set obj="1" par="val" val="0" st="update" go="empties"/></st><st id="empties"/></obj>)");
        // The first answer buys: 20 - 5 = 15 and "house". The next two click the button at 55,
        // which merely closes the window, and the result has to stay at "house15".
        for (const float answer : {5.F, 55.F, 55.F}) {
            rig.object(1).state("next");
            rig.step(500);
            rig.click(answer, 5);
            if (*first)
                rig.object(8).state("empty");
            rig.step(500);
            ASSERT_TRUE(revisit(rig));
            EXPECT_EQ(rig.stateOf(5) + rig.object(3).getParam("val"), "house15") << answer << first;
        }
    }
}

// Reaching the end leads to a ceremony on another screen, after a note in the options and a wait
// of 600 ms. It is shown once; a player who returns has to be able to stay.
TEST(GProgress, LeadsToItsCeremonyOnceThoughItsScriptWaitsBeforehand) {
    SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" vel="9000">
            <stEnd obj="2" st="won"/></obj>
        <obj id="2" type="machine"><st id="play"><click go="shake"/></st><st id="shake"/>
            <st id="won"><set obj="9" par="p.best" val="5"/><wait tm="600" go="leave"/></st>
            <st id="leave"><init scr="%d"/></st></obj>)",
                            SceneRig::kOtherScreenId));
    rig.engine().options()->addPlayer("Ann");
    rig.object(1).state("next");
    // The expected screens in turn: led away the first time, then not again. The 2000 ms are well
    // beyond the wait, so a second departure would have happened by the check.
    for (const int shown : {SceneRig::kOtherScreenId, SceneRig::kScreenId, SceneRig::kScreenId}) {
        rig.step(2000);
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.screenId(), shown);
        ASSERT_TRUE(revisit(rig));
    }
}

// The value can pass several levels at once, and each end moves both the value and the limit: the
// script takes the limit from xp and raises it by 10. Each level has to be paid, and in the next
// season the same limits have to be paid again.
TEST(GProgress, PaysForEachLevelOfEachSeason) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="gifts"/>
        <obj id="1" type="progress" maxVal="100" vel="9000" level="xp"><stEnd obj="2" st="up"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="up"><set obj="3" st="inc"/><set obj="9" par="xp" op="-" obj2="1" par2="maxVal"/>
            <set obj="1" par="maxVal" op="+" val="10"/><set obj="1" st="update"/></st></obj>)");
    GOptions& options = *rig.engine().options();
    for (int season = 1; season < 4; ++season) {
        // Begins a season: the value and the limit go back, and the bar gets a frame to notice it
        // before the points come.
        options.setInt("xp", 0);
        rig.object(1).setParam("maxVal", "100");
        rig.object(1).state("update");
        rig.step(20);
        // For 100, 110 and 120.
        options.setInt("xp", 350);
        rig.step(1000);
        // 350 - 100 = 250, then 250 - 110 = 140, then 140 - 120 = 20, which is below the next
        // limit of 130. That makes three gifts for each season.
        EXPECT_EQ(rig.object<GCounter>(3).value, 3 * season);
    }
    // Looks into the data for keys made of the value's name, "_told" and the limit. None may be
    // left for the levels passed, so that the save doesn't grow with them.
    for (const char* level : {"100", "110", "120"})
        EXPECT_FALSE(options.getData().hasPath(std::string("xp_told") + level)) << level;
}

// The end doubles the bar's limit and raises the step of a counter. These changes have to be kept,
// but must not be applied again when the game is started.
TEST(GProgress, LeavesTheLimitAndTheStepThatItsScriptHasRaised) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>
        <obj id="1" type="progress" maxVal="3" vel="9000" level="xp"><stEnd obj="2" st="up"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="up"><set obj="3" st="inc"/><set obj="1" par="val" val="0" st="update"/>
            <set obj="1" par="maxVal" op="*" val="2" st="update"/><set obj="3" par="dval" val="5" st="init"/></st></obj>)");
    // The first three steps fill the bar: one coin, value 0, limit 6. The other four bring the
    // value to 4. The step of 5 is set after the coin was paid, so the counter is still at 1.
    for (int i = 0; i < 7; ++i) {
        rig.object(1).state("next");
        rig.step(500);
    }
    for (int start = 0; start < 3; ++start) {
        // Repeating the end's script after a restart would give a limit of 12, a value of 0 and a
        // counter at 6, so each of the four checks would show it.
        EXPECT_EQ(rig.object(1).getParam("maxVal"), "6");
        EXPECT_EQ(rig.object(1).getParam("val"), "4");
        EXPECT_EQ(rig.object<GCounter>(3).value, 1);
        EXPECT_EQ(rig.object(3).getParam("dval"), "5");
        ASSERT_TRUE(rig.start());
        rig.step(500);
    }
}

// A range pays when the value enters it and not as long as it stays inside. Leaving it and
// entering again counts as new, even if both happened while the bar was out of sight.
TEST(GProgress, PaysOnceForEachRangeThatTheValueEnters) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="2" type="machine"><st id="dark"/><st id="lit"/></obj>
        <obj id="1" type="progress" vel="9000" level="stars"><range begVal="1" endVal="3" objBeg="3" stBeg="inc"/>
            <range begVal="4" endVal="6" objBeg="3" stBeg="inc"/><range begVal="7" endVal="9" objBeg="2" stBeg="lit"/></obj>)");
    // Steps the scene before reading, so news that is due has been delivered.
    const auto coins = [&] {
        rig.step(100);
        return rig.object<GCounter>(3).value;
    };
    // 2 enters the first range: 1 coin. 3 stays in it. 5 enters the second: 2. 0 is in none and
    // pays nothing, but makes the following 5 an entry again: 3. 8 lights the lamp instead of
    // paying.
    for (const auto& [stars, wanted] : {std::pair(2, 1), {3, 1}, {5, 2}, {0, 2}, {5, 3}, {8, 3}}) {
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        rig.engine().options()->setInt("stars", stars);
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        EXPECT_EQ(coins(), wanted) << stars << " stars, which were won elsewhere";
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(coins(), wanted) << stars << " stars after a restart";
    }
    // The lamp has no memory of its own and is told by the range at each visit, so it must be lit
    // on each check at its screen. The state is read before the scene is left.
    for (const int screen : {SceneRig::kOtherScreenId, SceneRig::kScreenId, SceneRig::kScreenId}) {
        EXPECT_EQ(rig.stateOf(2), "lit");
        ASSERT_TRUE(visit(rig, screen));
        rig.step(100);
    }
    // From 8 the value falls to 5, which enters the second range and makes 4 coins; then it goes
    // to 0 and to 5 again, which makes 5. All this happens on the screen, with a moment for each
    // value.
    for (const char* stars : {"5", "0", "5"}) {
        rig.object(1).setParam("val", stars);
        rig.step(100);
    }
    EXPECT_EQ(coins(), 5) << "at once";
}

// An update can add ranges in front, drop them, change their order or split them. What was paid
// must be recognised by the values covered and not by the position in the list.
TEST(GProgress, PaysOnceForARangeThoughAnUpdateListsItElsewhere) {
    const auto range = [](int from, int to) {
        return formatText(R"(<range begVal="%d" endVal="%d" objBeg="3" stBeg="inc"/>)", from, to);
    };
    // The ranges in which the two values lie: 7 in 5 to 9, and 12 in 10 to 99, which pays two
    // coins before the update.
    const std::string former = range(5, 9) + range(10, 99);
    // The lists after the update. In the last two the old ranges are cut differently, and 12 comes
    // to lie in 10 to 49 or in 8 to 99. Since 12 was paid for already, none of the lists may bring
    // a third coin.
    for (const std::string& now :
         {range(1, 4) + former, range(10, 99), range(10, 99) + range(5, 9),
          range(1, 4) + range(5, 9) + range(10, 49) + range(50, 99), range(5, 7) + range(8, 99)}) {
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" vel="9000" level="xp">)" +
                     former + "</obj>");
        for (const char* xp : {"7", "12"}) {
            rig.object(1).setParam("val", xp);
            rig.step(100);
        }
        rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), former, now));
        for (int visits = 0; visits < 2; ++visits) {
            ASSERT_TRUE(rig.start());
            rig.step(100);
            EXPECT_EQ(rig.object(3).getParam("val"), "2") << now << visits;
        }
    }
}

// Changing the player makes the bar jump between 0 and 6, which looks like leaving a range and
// entering it. The first player's value never changed, so she must not be paid for coming back.
TEST(GProgress, PaysOnceForARangeThoughThePlayersTakeTurnsBesideIt) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="gems" prof="1"/>
        <obj id="1" type="progress" vel="100" level="stars" prof="1" maxVal="10"><range begVal="0" endVal="4"/>
            <range begVal="5" endVal="10" objBeg="3" stBeg="inc"/></obj>)");
    // The turns alternate between the two players. The six stars are won in turn 0 alone, which
    // enters the range from 5 to 10 and pays one gem. From turn 4 on the bar is also told to
    // update, as scripts do, which must not pay either.
    for (int turn = 0; turn < 6; ++turn) {
        rig.engine().options()->addPlayer(turn % 2 ? "Bob" : "Ann");
        if (turn > 3)
            rig.object(1).state("update");
        for (int star = 0; turn == 0 && star < 6; ++star)
            rig.object(1).state("next");
        rig.step(1000);
        EXPECT_EQ(rig.object<GCounter>(3).value, turn % 2 ? 0 : 1) << turn;
    }
}

// As before, but the range tells a machine that pays only 200 ms later. By then it must still be
// clear for whom and for which entry the gem was meant.
TEST(GProgress, PaysOnceForARangeWhoseMachinePaysLaterThoughThePlayersTakeTurns) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="gems" prof="1"/>
        <obj id="1" type="progress" level="stars" prof="1"><range begVal="4" endVal="9" objBeg="2" stBeg="on"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="on"><wait tm="200" go="pay"/></st><st id="pay"><set obj="3" st="inc"/></st></obj>)");
    for (int turn = 0; turn < 6; ++turn) {
        rig.engine().options()->addPlayer(turn % 2 ? "Bob" : "Ann");
        rig.step(1000);
        // Writes the same 8 for the first player at each of her turns, and 0 for the second.
        // Writing a number that is already there is no new entry: she keeps 1 gem and he has none.
        rig.engine().options()->setPlayerInt("stars", turn % 2 ? 0 : 8);
        rig.step(1000);
        EXPECT_EQ(rig.engine().options()->getPlayerInt("gems"), turn % 2 ? 0 : 1) << turn;
    }
}

// A range that pays nothing and just leads to another screen has to do so at each visit as long as
// the value lies in it, since that is how such a scene sends the player on.
TEST(GProgress, LeadsOnAtEachVisitInARangeThatDoes) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="2" type="machine"><st id="idle"/><st id="go"><init scr="1000002"/></st></obj>
        <obj id="1" type="progress" level="stars"><range begVal="1" endVal="9" objBeg="2" stBeg="go"/></obj>)");
    rig.engine().options()->setInt("stars", 2);
    for (int visits = 0; visits < 3; ++visits) {
        ASSERT_TRUE(revisit(rig));
        rig.step(100);
        ASSERT_TRUE(rig.settle());
        EXPECT_EQ(rig.engine().navigation.currentScreenId, SceneRig::kOtherScreenId) << visits;
    }
}

// The value jumps from 0 to 10 while neither bar is on the screen, and passes the limits of both,
// 5 and 10. Each bar has its own mark to tell, although receiver and state are the same, so two
// coins are due.
TEST(GProgress, PaysForEachMarkThatTheValueHasPassedElsewhere) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="10" level="stars"><stEnd obj="3" st="inc"/></obj>
        <obj id="2" type="progress" maxVal="5" level="stars"><stEnd obj="3" st="inc"/></obj>)");
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    rig.engine().options()->setInt("stars", 10);
    ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    rig.step(1000);
    EXPECT_EQ(rig.object(3).getParam("val"), "2");
}

// Starts from a save that has only the value and a key saying that the end at 1 was told. From
// this it has to follow that the coin was paid and must not come again, while the door, which
// forgets its state, has to be opened.
TEST(GProgress, OpensWhatAnOlderGameHasOpenedAndDoesNotPayItsPrizeAgain) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="3" st="inc"/><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine"><st id="shut"/><st id="open"/></obj>)");
    // Both keys are set to 1: the value itself and the mark for the limit of 1.
    for (const char* saved : {"stars", "stars_told1"})
        rig.engine().options()->setInt(saved, 1);
    for (int visits = 0; visits < 2; ++visits) {
        ASSERT_TRUE(rig.start());
        rig.step(1000);
        EXPECT_EQ(rig.object(3).getParam("val"), "0") << visits;
        EXPECT_EQ(rig.stateOf(2), "open") << visits;
    }
}

// Starts from a save with notes about what was told and how far the player went. The notes say
// that the chest's way was given, so it must be found at its end: the images as the script would
// have left them, but no further coins.
TEST(GProgress, FindsAPlaceAsASaveOfAnOlderVersionHasNotedIt) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="4" par="vis" val="1"/><stEnd obj="2" st="full"/></obj>
        <obj id="4" type="image" vis="0"/><obj id="5" type="image" vis="0"/><obj id="6" type="image" vis="0"/>
        <obj id="2" type="machine" w="20" h="20"><st id="none"/><st id="full"><click go="lid"/></st>
            <st id="lid"><if obj="3" par="val" val="2" go="full"/><set obj="5" par="vis" val="1"/>
                <set obj="6" par="vis" val="1"/><wait tm="100" go="pay"/></st>
            <st id="pay"><set obj="6" par="vis" val="0"/><set obj="3" st="inc"/><set obj="3" st="inc"/></st></obj>)");
    // Fetched before the first restart and used just up to there; the loop below goes through the
    // rig.
    GOptions& options = *rig.engine().options();
    // The 2 coins are what the chest has paid. They also matter to the script, which turns back
    // from "lid" when there are exactly 2, so running it again from the start would not lead to
    // the end.
    for (const auto& [name, value] : {std::pair{"stars", 1}, {"stars_told1", 1}, {"coins", 2}})
        options.setInt(name, value);
    GData told;
    ASSERT_TRUE(told.loadFromString(R"(<told><el obj="4" par="vis" val="1" by="1" in="parEnd" of="stars"/>
        <el obj="2" st="full" by="1" in="stEnd" of="stars"/>
        <way obj="2" st="full" asked="1" go="&gt;lid,pay," given="1" gives="1" at="9"/></told>)"));
    // The notes go into the player's group, where the next start reads them.
    options.getPlayerGroup().appendChild(told.copy());
    for (int visits = 0; visits < 3; ++visits) {
        ASSERT_TRUE(rig.start());
        rig.step(500);
        rig.click(5, 5);
        rig.step(500);
        // Image 4 was shown by the bar and 5 by the script; 6 was shown and then hidden again on
        // the way, so it has to be hidden at the end.
        EXPECT_TRUE(rig.object(4).visible && rig.object(5).visible && !rig.object(6).visible) << visits;
        // The two payments of the chest would make 4, so "pay2" means that the state was restored
        // without them.
        EXPECT_EQ(rig.stateOf(2) + rig.object(3).getParam("val"), "pay2") << visits;
    }
}

// Each case puts notes of an earlier kind into the save and restarts twice, with a click in
// between. Nothing noted as given may be paid again, while things that were merely under way or
// refused must go on as the scene demands.
TEST(GProgress, GivesNothingAgainThatASaveOfAnOlderVersionHasNoted) {
    const struct {
        // Names the case in the message of a failed check.
        const char* what;
        // The markup of object 2, which the bar tells "up" in those cases that have such a state.
        const char* objects;
        // What stands inside the notes, without the enclosing tag.
        const char* told;
        /// The coins, and the state of object 2, after a click.
        const char* found;
    } cases[] = {
        {"a claimed prize",
         R"(<obj id="2" type="button" w="20" h="20" state="disable"><nst obj="3" st="inc"/><nst obj="2" st="disable"/></obj>)",
         R"(<el obj="2" st="up" by="1" in="stEnd" of="stars"/><way obj="2" st="up" asked="1" given="1" gives="1" at="0"/>
            <el obj="2" st="disable" by="2" in="nst" of="" press="1"/><way obj="2" st="disable" asked="1"/>)",
         "5 disable"},
        {"one who has walked in",
         R"(<obj id="2" type="machine" w="20" h="20"><st id="none"/><st id="up"><init x="-100"/><move dx="100" tm="200" go="here"/></st>
            <st id="here"><click go="pay"/></st><st id="pay"><set obj="3" st="inc"/></st></obj>)",
         R"(<el obj="2" st="up" by="1" in="stEnd" of="stars"/><way obj="2" st="up" asked="1" go="here,"/>)", "6 pay"},
        {"what was too dear when he clicked",
         R"(<obj id="2" type="machine"><st id="idle"/><st id="buy"><if obj="3" par="val" op="&lt;" val="4" go="idle"/>
            <set obj="3" par="val" op="-" val="4"/></st></obj>)",
         R"(<el obj="2" st="buy" by="3" in="nst" of="" press="1"/><way obj="2" st="buy" asked="1" go="?idle,"/>)",
         "5 idle"},
        {"a gate that takes four coins as soon as he has them",
         R"(<obj id="2" type="machine"><st id="none"/><st id="up"><if obj="3" par="val" op="&lt;" val="4" go="shut"/>
            <set obj="3" par="val" op="-" val="4"/></st><st id="shut"/></obj>)",
         R"(<el obj="2" st="up" by="1" in="stEnd" of="stars"/><way obj="2" st="up" asked="1" go="?shut,"/>)", "1 up"},
        {"a daily gift that is ready",
         R"(<obj id="2" type="machine" w="20" h="20"><st id="first"><if obj="9" par="p.gift" val="1" go="full"/></st>
            <st id="up"><set obj="9" par="p.gift" val="0" go="waits"/></st><st id="waits"/><st id="full"><click go="take"/></st>
            <st id="take"><set obj="3" st="inc"/><set obj="9" par="p.gift" val="0" go="waits"/></st></obj>)",
         R"(<el obj="2" st="up" by="1" in="stEnd" of="stars"/><way obj="2" st="up" asked="1" go="waits,"/>)",
         "6 first"},
    };
    for (const auto& [what, objects, notes, found] : cases) {
        SceneRig rig(std::string(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="up"/></obj>)") +
                     objects);
        GOptions& options = *rig.engine().options();
        for (const auto& [name, value] : {std::pair{"stars", 1}, {"stars_told1", 1}, {"coins", 5}})
            options.setInt(name, value);
        // Makes the daily gift ready; the other cases don't look at it.
        rig.object(9).setParam("p.gift", "1");
        GData told;
        ASSERT_TRUE(told.loadFromString(std::string("<told>") + notes + "</told>"));
        options.getPlayerGroup().appendChild(told.copy());
        for (int visits = 0; visits < 2; ++visits) {
            ASSERT_TRUE(rig.start());
            rig.step(500);
            rig.click(5, 5);
            rig.step(500);
        }
        // Compared after both restarts and clicks, so a payment that comes back only at the second
        // start is noticed as well.
        EXPECT_EQ(rig.object(3).getParam("val") + ' ' + rig.stateOf(2), found) << what;
    }
}

// An update gives the bar a second message for a machine that it has told before. The player has
// reached the end already, and having told the machine "praise" must not be taken for having told
// it "open".
TEST(GProgress, OpensForAnOldPlayerWhatAnUpdateHasItTellTheSameMachine) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" level="stars" maxVal="1"><stEnd obj="2" st="praise"/>
        </obj><obj id="2" type="machine"><st id="rest"/><st id="praise"/><st id="open"><set obj="3" par="vis" val="1"/></st></obj>
        <obj id="3" type="button" vis="0"/>)");
    rig.object(1).state("next");
    rig.step(500);
    const std::string praise = R"(<stEnd obj="2" st="praise"/>)";
    // Adds the new message behind the old one and leaves everything else as it is.
    rig.project.write("layout.xml",
                      strReplaceAll(rig.project.read("layout.xml"), praise, praise + R"(<stEnd obj="2" st="open"/>)"));
    for (int visits = 0; visits < 2; ++visits) {
        ASSERT_TRUE(rig.start());
        rig.step(500);
        EXPECT_TRUE(rig.object(3).visible) << visits;
    }
}

// Two bars set the target of one button: room 5 at the first star, room 7 at the second, directly
// or through a machine. After an update an old player must get the target that the new layout
// gives for his stars.
TEST(GProgress, LeadsAnOldPlayerToWhereAnUpdateDoes) {
    for (const char* news : {R"(<parEnd obj="2" par="scr" val="7"/>)", R"(<stEnd obj="4" st="open"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="2" type="button"/>
            <obj id="1" type="progress" maxVal="2" level="stars">%s</obj>
            <obj id="3" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="scr" val="5"/></obj>
            <obj id="4" type="machine"><st id="shut"/><st id="open"><set obj="2" par="scr" val="7"/></st></obj>)",
                                news));
        for (const char* room : {"5", "7"}) {
            rig.object(1).state("next");
            rig.step(1000);
            EXPECT_EQ(rig.object(2).getParam("scr"), room) << news;
        }
        // First nothing is changed and 7 remains. Then the later message is changed to 8, which
        // the old player must get. Then the earlier one is changed from 5 to 6, which must not
        // push aside the 8 that belongs to his two stars.
        for (const auto& [former, design, room] :
             {std::tuple("", "", "7"), {R"(val="7")", R"(val="8")", "8"}, {R"(val="5")", R"(val="6")", "8"}}) {
            rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), former, design));
            ASSERT_TRUE(rig.start());
            rig.step(1000);
            EXPECT_EQ(rig.object(2).getParam("scr"), room) << news << design;
        }
    }
}

// The bar lies on one screen and the place that it opens on another. The message thus goes to an
// object that isn't there at the moment, and must take effect when its screen is visited, also
// after a restart.
TEST(GProgress, OpensAPlaceOnAnotherScreenForGood) {
    // Four ways to open it: by its parameter, through a machine beside it, by its state on a
    // screen marked gl="1", and by a state that saves a note which the first state "shut" looks
    // up.
    for (const auto& [news, map] : {std::pair(R"(<parEnd obj="2" par="vis" val="1"/>)", ""),
                                    {R"(<stEnd obj="3" st="open"/>)", ""},
                                    {R"(<stEnd obj="2" st="open"/>)", R"(gl="1")"},
                                    {R"(<stEnd obj="2" st="save"/>)", ""}}) {
        SceneRig rig;
        rig.project.write("layout.xml", formatText(R"(<layout><stages>
            <stg id="10"><obj id="9" type="options"/><obj id="2" type="machine">
                <st id="shut"><init vis="0"/><if obj="9" par="p.gate" val="1" go="open"/></st>
                <st id="open"><init vis="1"/></st><st id="save"><set obj="9" par="p.gate" val="1"/></st></obj>
                <obj id="3" type="machine"><st id="idle"/><st id="open"><set obj="2" par="vis" val="1"/></st></obj></stg>
            <stg id="11"><obj id="1" type="progress" maxVal="1" level="stars">%s</obj></stg></stages>
            <screens><scr id="%d" %s><stg id="10"/></scr><scr id="%d"><stg id="11"/></scr></screens></layout>)",
                                                   news, SceneRig::kScreenId, map, SceneRig::kOtherScreenId));
        // The bar is filled from the other screen, so object 2 isn't part of the current scene
        // when it is told.
        ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kOtherScreenId));
        rig.object(1).state("next");
        rig.step(1000);
        // Looks once after the bar was filled and once more after a restart without touching the
        // bar.
        for (int visits = 0; visits < 2; ++visits) {
            ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
            rig.step(100);
            EXPECT_TRUE(rig.object(2).visible) << news << map << visits;
            ASSERT_TRUE(rig.start());
        }
    }
}

// The machine that opens the place lies on a screen of its own, marked gl="1", apart from the bar
// and from the place. The result has to last even if the game is closed on a screen where neither
// the bar nor the place is present.
TEST(GProgress, LeavesAPlaceOpenThatAGlobalScriptHasOpenedWhereverTheGameIsClosed) {
    SceneRig rig;
    rig.project.write("layout.xml", formatText(R"(<layout><stages>
        <stg id="10"><obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="3" st="won"/></obj>
            <obj id="2" type="image" vis="0"/></stg>
        <stg id="11"/><stg id="12"><obj id="9" type="options"/><obj id="3" type="machine"><st id="idle"/>
            <st id="won"><set obj="2" par="vis" val="1"/></st></obj></stg></stages><screens>
        <scr id="%d"><stg id="10"/></scr><scr id="%d"><stg id="11"/></scr><scr id="900099" gl="1"><stg id="12"/></scr>
        </screens></layout>)",
                                               SceneRig::kScreenId, SceneRig::kOtherScreenId));
    ASSERT_TRUE(rig.settle());
    rig.object(1).state("next");
    rig.step(1000);
    for (int restarts = 0; restarts < 2; ++restarts) {
        // Closes the game on the empty screen and starts it there. Only the visit that follows
        // brings the place back, and the image has to be visible then.
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId) && rig.start());
        rig.step(100);
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        rig.step(100);
        EXPECT_TRUE(rig.object(2).visible) << restarts;
    }
}

// Both bars tell the same machine, one at 1 star and the other at 2. The bar with the higher limit
// comes first in the markup, so repeating the messages in that order would end with "wall". They
// have to be restored in the order in which they were reached.
TEST(GProgress, LeavesAMachineAtTheLastOfTheStagesThatTwoBarsTellIt) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" maxVal="2" level="stars"><stEnd obj="3" st="tower"/></obj>
        <obj id="2" type="progress" maxVal="1" level="stars"><stEnd obj="3" st="wall"/></obj>
        <obj id="3" type="machine"><st id="none"/><st id="wall"/><st id="tower"/></obj>)");
    for (const char* stage : {"wall", "tower"}) {
        rig.object(1).state("next");
        rig.step(1000);
        EXPECT_EQ(rig.stateOf(3), stage);
        ASSERT_TRUE(revisit(rig));
        rig.step(100);
        EXPECT_EQ(rig.stateOf(3), stage) << "at the next visit";
        ASSERT_TRUE(rig.start());
        rig.step(100);
        EXPECT_EQ(rig.stateOf(3), stage) << "after a restart";
    }
}

// Entering the place changes the machine's state to "enter", directly, after a movement or through
// another machine. The player comes back and wants to enter again, so the place must be found at
// "open" and not where his click had left it.
TEST(GProgress, LeavesAPlaceOpenThatThePlayerHasEntered) {
    for (const char* enter :
         {R"(<init scr="1000002"/>)", R"(<move sx="2" tm="100" go="in"/></st><st id="in"><init scr="1000002"/>)",
          R"(<set obj="3" st="leave"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="1" level="stars" prof="1"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="machine" w="20" h="20"><st id="shut"/><st id="open"><click go="enter"/></st><st id="enter">%s</st></obj>
            <obj id="3" type="machine"><st id="idle"/><st id="leave"><wait tm="100" go="go"/></st><st id="go"><init scr="1000002"/></st></obj>)",
                                enter));
        rig.object(1).state("next");
        for (int visits = 0; visits < 4; ++visits) {
            rig.step(500);
            EXPECT_EQ(rig.stateOf(2), "open") << enter << visits;
            rig.click(5, 5);
            rig.step(500);
            ASSERT_TRUE(rig.settle());
            EXPECT_EQ(rig.engine().navigation.currentScreenId, SceneRig::kOtherScreenId) << enter << visits;
            // Restarts once, after the second visit, and otherwise goes straight back. Without a
            // restart the condition is true by itself and start() is not called.
            ASSERT_TRUE((visits != 1 || rig.start()) && visit(rig, SceneRig::kScreenId));
        }
    }
}

// The message hides itself and opens a place by the same click. After each return that click must
// work again or its result must be there, so that button 4 is visible at the end of each pass and
// the player isn't shut out.
TEST(GProgress, LetsThePlayerOpenThePlaceAgainThatAMessageHasOpened) {
    for (const char* open : {R"(<chg obj="4" par="vis" val="1"/>)", R"(<nst obj="3" st="open"/>)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="2" par="vis" val="1"/></obj>
            <obj id="2" type="button" w="20" h="20" vis="0"><chg obj="2" par="vis" val="0"/>%s</obj>
            <obj id="3" type="machine"><st id="idle"/><st id="open"><set obj="4" par="vis" val="1"/></st></obj>
            <obj id="4" type="button" x="50" vis="0"/>)",
                                open));
        rig.object(1).state("next");
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(1000);
            rig.click(5, 5);
            rig.step(500);
            EXPECT_TRUE(rig.object(4).visible) << open << visits;
            ASSERT_TRUE(visits < 1 ? revisit(rig) : rig.start());
        }
    }
}

// The chest was emptied in the old version, and the update changes its way: a step more, another
// step before the click, or another name for one of the states. By any of these it must still be
// recognised as empty.
TEST(GProgress, LeavesAChestEmptyWhoseScriptAnUpdateHasChanged) {
    constexpr const char* kClick = R"(<click go="pay"/>)";
    // The strings are written out as std::string pairs, because the list mixes the constant kClick
    // with literals. The last two entries rename a state wherever its quoted name occurs, in the
    // messages as well as in the machine.
    for (const auto& [former, now] : std::initializer_list<std::pair<std::string, std::string>>{
             {kClick, R"(<click go="shine"/></st><st id="shine"><wait tm="100" go="pay"/>)"},
             {kClick, R"(<wait tm="100" go="ready"/></st><st id="ready"><click go="pay"/>)"},
             {R"("pay")", R"("reward")"},
             {R"("open")", R"("ready")"}}) {
        SCOPED_TRACE(now);
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="machine" w="20" h="20"><st id="shut"/><st id="open"><click go="pay"/></st>
                <st id="pay"><set obj="3" par="val" op="+" val="1" go="empty"/></st><st id="empty"/></obj>)");
        // Made from the first layout before the game is played. Each pass writes the same text, so
        // the second restart tests the updated game against its own save.
        const std::string update = strReplaceAll(rig.project.read("layout.xml"), former, now);
        rig.object(1).state("next");
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(500);
            rig.click(5, 5);
            // In the first pass this is the result of the click; in the later ones the chest has
            // to be at "empty" already, and the click must change nothing.
            EXPECT_EQ(rig.stateOf(2), "empty");
            EXPECT_EQ(rig.object(3).getParam("val"), "1");
            rig.project.write("layout.xml", update);
            ASSERT_TRUE(rig.start());
        }
    }
}

// States can be renamed with the old name given in was. Two bars have told machine 2 the same
// state, and both notes have to be translated, or one of them would seem new and open the chest
// again.
TEST(GProgress, FindsWhatTwoBarsHaveToldThoughAnUpdateRenamesTheStates) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/><stEnd obj="4" st="open"/></obj>
        <obj id="5" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine" w="20" h="20"><st id="shut"/><st id="open"><click go="pay"/></st>
            <st id="pay"><set obj="3" st="inc"/></st></obj>
        <obj id="4" type="machine" x="50" w="20" h="20"><st id="shut"/><st id="open"><click go="pay"/></st><st id="pay"/></obj>)");
    std::string update = rig.project.read("layout.xml");
    for (const std::string name : {"open", "pay"}) {
        // Turns id="open" into was="open" id="new_open"; the closing quote is left over from the
        // old text and needs no replacement. The two lines after it rename the uses in messages
        // and in the machine's own jumps.
        update = strReplaceAll(update, "id=\"" + name, "was=\"" + name + "\" id=\"new_" + name);
        update = strReplaceAll(update, "st=\"" + name, "st=\"new_" + name);
        update = strReplaceAll(update, "go=\"" + name, "go=\"new_" + name);
    }
    rig.object(1).state("next");
    rig.step(500);
    // Takes the second prize, at x 50, before the loop, so that both machines are at "pay" when
    // the names change.
    rig.click(55, 5);
    for (int visits = 0; visits < 3; ++visits) {
        rig.click(5, 5);
        rig.step(500);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visits;
        // The old name before the update, the new one after it: machine 4 is restored to the state
        // that was renamed, without paying or opening anything.
        EXPECT_EQ(rig.stateOf(4), visits > 0 ? "new_pay" : "pay");
        rig.project.write("layout.xml", update);
        ASSERT_TRUE(rig.start());
    }
}

// As with two notes of one name, but here the bars have told two different states in turn, and
// only those are renamed. The chest was opened at the second star and emptied at "pay", whose name
// stays.
TEST(GProgress, LeavesAChestEmptyThatTwoBarsHaveToldRenamedStates) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="glow"/></obj>
        <obj id="5" type="progress" maxVal="2" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="machine" w="20" h="20"><st id="shut"/><st id="glow"/><st id="open"><click go="pay"/></st>
            <st id="pay"><set obj="3" st="inc"/></st></obj>)");
    std::string update = rig.project.read("layout.xml");
    for (const std::string name : {"glow", "open"}) {
        update = strReplaceAll(update, "id=\"" + name, "was=\"" + name + "\" id=\"new_" + name);
        update = strReplaceAll(update, "st=\"" + name, "st=\"new_" + name);
    }
    // Two stars, half a second apart, so "glow" is told before "open" and the machine goes through
    // both.
    for (int star = 0; star < 2; ++star)
        rig.object(5).state("next"), rig.step(500);
    for (int visits = 0; visits < 3; ++visits) {
        rig.click(5, 5);
        rig.step(500);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visits;
        rig.project.write("layout.xml", update);
        ASSERT_TRUE(rig.start());
    }
}

// Ticking the box opens a place and closes the message. After a restart the message is there again
// with the box unticked, so the same click has to open the place in each pass. A box that stayed
// ticked would be unticked by it and send nothing.
TEST(GProgress, ShowsAMessageAgainWhoseCheckBoxHasOpenedAPlace) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="5" type="button" x="50" vis="0"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="4" type="checkbox" w="20" h="20"><chgOn obj="5" par="vis" val="1"/><nstOn obj="2" st="shut"/></obj></obj>)");
    rig.object(1).state("next");
    for (int visits = 0; visits < 3; ++visits) {
        rig.step(1000);
        rig.click(5, 5);
        EXPECT_TRUE(rig.object(5).visible) << visits;
        ASSERT_TRUE(rig.start());
    }
}

// A click without money leads to "buy" and straight back to "open". The prize must not be taken
// for claimed because it was clicked: when the player has a coin at last, the same click has to
// sell it.
TEST(GProgress, LeavesAPrizeWithAPriceUntilThePlayerCanPayForIt) {
    // The prize is clicked itself or has a button inside it. In the second form the script also
    // hides the machine after the sale.
    for (const char* prize : {
             R"(w="20" h="20"><st id="shut"/><st id="open"><click go="buy"/></st>
                <st id="buy"><if obj="3" par="val" val="0" go="open"/><set obj="3" st="dec"/><set obj="5" st="inc"/></st>)",
             R"(><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st><st id="buy">
                <if obj="3" par="val" val="0" go="open"/><set obj="3" st="dec"/><set obj="5" st="inc"/><init vis="0"/></st>
                <obj id="4" type="button" w="20" h="20"><nst obj="2" st="buy"/></obj>)"}) {
        SCOPED_TRACE(prize);
        SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="5" type="counter" max="9" level="keys"/>
            <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="machine" )" +
                     std::string(prize) + "</obj>");
        rig.object(1).state("next");
        // Two visits without a coin, which bring no key, and a third with one coin, which does.
        // Each is followed by a restart, so the refused attempts have gone through the save.
        for (const auto& [coins, keys] : {std::pair("0", "0"), {"0", "0"}, {"1", "1"}}) {
            rig.object(3).setParam("val", coins);
            rig.step(1000);
            rig.click(5, 5);
            EXPECT_EQ(rig.object(5).getParam("val"), keys) << coins;
            ASSERT_TRUE(rig.start());
        }
    }
}

// The visitor needs two clicks, and there is one per visit. He must remember between them that he
// has already talked, and an update that changes his last step must neither send him back nor make
// him pay again.
TEST(GProgress, LeavesAVisitorAsFarAsHeHasComeThoughAnUpdateHasHimSayMore) {
    // He begins hidden, and gives two coins for two clicks.
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="comes"/></obj>
        <obj id="2" type="machine" w="20" h="20"><st id="none"><init vis="0"/></st><st id="comes"><init vis="1"/>
            <click go="talks"/></st><st id="talks"><click go="pays"/></st>
            <st id="pays"><set obj="3" st="inc"/><set obj="3" st="inc"/></st></obj>)");
    const std::string project = rig.project.read("layout.xml");
    rig.object(1).state("next");
    // After the first click he talks and nothing is paid: 0. The click after the restart leads to
    // "pays": 2 coins. From then on the clicks find him finished, in the old layout as in the new.
    for (const char* coins : {"0", "2", "2", "2"}) {
        rig.step(500);
        rig.click(5, 5);
        EXPECT_TRUE(rig.object(2).visible);
        EXPECT_EQ(rig.object(3).getParam("val"), coins);
        // The update is written only when the coins are paid. It is made from the first layout, so
        // writing it again in the next pass changes nothing.
        if (coins == std::string_view("2"))
            rig.project.write("layout.xml",
                              strReplaceAll(project, R"(<st id="pays">)", R"(<st id="pays"><init al="1"/>)"));
        ASSERT_TRUE(rig.start());
    }
}

// The message hides its own button while it fades. Another bar opens it a second time later. The
// button, hidden by the first closing, has to be there at each visit in which the message is open,
// or the player could not close it.
TEST(GProgress, ShowsAMessageWithItsButtonAtEachVisitWhoeverHasOpenedIt) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="3" type="progress" maxVal="1" level="gems"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/><set obj="4" par="vis" val="1"/></st>
            <st id="close"><set obj="4" par="vis" val="0"/><move al="0" tm="300" go="shut"/></st>
            <obj id="4" type="button" w="20" h="20"><nst obj="2" st="close"/></obj></obj>)");
    rig.object(1).state("next");
    rig.step(1000);
    rig.click(5, 5);
    rig.step(1000);
    // The second bar has a value of its own and tells the same window the same state. From here on
    // the message is open again and is left open through two restarts.
    rig.object(3).state("next");
    for (int visits = 0; visits < 3; ++visits) {
        rig.step(1000);
        EXPECT_TRUE(rig.object(4).visible) << visits;
        ASSERT_TRUE(rig.start());
    }
}

// The machine goes round in a circle, one second of digging and one of rest, and each "dig" brings
// one ore. It earns as long as the player is there and must neither stop after a return nor be
// paid for the return itself.
TEST(GProgress, HasAMineThatItHasOpenedGoOnEarning) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="dig"/></obj>
        <obj id="3" type="counter" max="99" level="ore"/><obj id="2" type="machine"><st id="shut"/>
            <st id="dig"><set obj="3" st="inc"/><wait tm="1000" go="rest"/></st><st id="rest"><wait tm="1000" go="dig"/></st></obj>)");
    rig.object(1).state("next");
    rig.step(5000);
    // The circle takes 2000 ms, so the first 5000 ms hold three digs. Each later visit of 4500 ms
    // brings two more: 5, then 7. A third one would mean that the dig with which the visit begins
    // was paid again.
    for (const int ore : {3, 5, 7}) {
        EXPECT_EQ(rig.object(3).getParam("val"), std::to_string(ore));
        ASSERT_TRUE(ore == 3 ? revisit(rig) : rig.start());
        rig.step(4500);
    }
}

// Two bars show the same value, and each has its own machine that pays a coin. Both coins are due,
// once each, although the player leaves before either has been paid.
TEST(GProgress, PaysOnceForEachBarThatShowsTheValue) {
    std::string objects = R"(<obj id="9" type="options"/><obj id="3" type="counter" max="99" level="coins"/>)";
    // Makes bar 10 with machine 11 and bar 20 with machine 21. The four arguments at the end
    // follow the format: the bar, its machine, the number in the name of the isle, the machine
    // again.
    for (const int id : {10, 20}) {
        objects += formatText(R"(<obj id="%d" type="progress" maxVal="1" level="stars"><stEnd obj="%d" st="won"/>
            <parEnd obj="9" par="isle%d" val="1"/></obj>
            <obj id="%d" type="machine"><st id="idle"/><st id="won"><wait tm="1000" go="pay"/></st>
                <st id="pay"><set obj="3" st="inc"/><wait tm="1000" go="paid"/></st><st id="paid"/></obj>)",
                              id, id + 1, id, id + 1);
    }
    SceneRig rig(objects);
    // Only the first bar is stepped. The second reaches its end through the shared value "stars".
    rig.object(10).state("next");
    // The prize is still to be paid as the player leaves.
    rig.step(500);
    for (int visits = 0; visits < 3; ++visits) {
        ASSERT_TRUE(visits < 2 ? revisit(rig) : rig.start());
        rig.step(4000);
        // 1000 ms of waiting had begun before the player left after 500. At the first return both
        // machines finish their payments, and the total stays at 2 through the next return and the
        // restart.
        EXPECT_EQ(rig.object(3).getParam("val"), "2") << visits;
        EXPECT_TRUE(rig.engine().options()->getBool("isle20")) << visits;
        EXPECT_EQ(rig.stateOf(11) + rig.stateOf(21), "paidpaid") << visits;
    }
}

// In contrast to the test with one shared receiver, the two bars pay into different counters, and
// both have to pay in each round. The slow and the fast speed are tried, since a slow bar is still
// moving while the quick one has arrived.
TEST(GProgress, PaysInEachRoundForEachBarThatShowsTheValue) {
    for (const char* speed : {"10", "9000"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="5" vel="%s" level="stars"><stEnd obj="3" st="inc"/></obj>
            <obj id="2" type="progress" maxVal="5" vel="%s" level="stars"><stEnd obj="4" st="inc"/></obj>
            <obj id="3" type="counter" max="9" level="coins"/><obj id="4" type="counter" max="9" level="gems"/>)",
                                speed, speed));
        for (int round = 1; round < 5; ++round) {
            // The value goes from 0 to 5 at once and is set back at the end of the pass, so each
            // pass is a full round for both bars.
            rig.engine().options()->setInt("stars", 5);
            rig.step(1000);
            EXPECT_EQ(rig.object<GCounter>(3).value, round) << speed;
            EXPECT_EQ(rig.object<GCounter>(4).value, round) << speed;
            // Returns once, in the first round, while the bars are full. The later rounds then
            // show that a return doesn't disturb the count.
            ASSERT_TRUE(round > 1 || revisit(rig));
            rig.engine().options()->setInt("stars", 0);
            rig.step(1000);
        }
    }
}

// The window is opened by the daily bar directly and by the career bar through a machine. Taking
// the coin sets only the daily bar back; the career bar stays full and must not open the window
// again at each visit.
TEST(GProgress, PaysOnceInEachRoundThoughAnotherBarsScriptOpensTheSameWindow) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="9" level="coins"/>
        <obj id="1" type="progress" y="300" maxVal="1" level="daily"><stEnd obj="2" st="open"/></obj>
        <obj id="5" type="progress" y="300" maxVal="1" level="career"><stEnd obj="6" st="won"/></obj>
        <obj id="6" type="machine"><st id="idle"/><st id="won"><set obj="2" st="open"/></st></obj>
        <obj id="7" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/><set obj="1" par="val" val="0" st="update"/></st></obj>
        <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="4" type="button" w="20" h="20"><nst obj="2" st="shut"/><nst obj="7" st="pay"/></obj></obj>)");
    int won = 0;
    // The career comes first, then two daily rounds. Each of them offers one coin, so the total
    // grows by one per entry of the list.
    for (const int bar : {5, 1, 1}) {
        rig.object(bar).state("next");
        rig.step(500);
        ++won;
        // The first click takes the coin and the next two, after a return, must find the window
        // closed.
        for (int visits = 0; visits < 3; ++visits) {
            rig.click(5, 5);
            rig.step(500);
            EXPECT_EQ(rig.object(3).getParam("val"), std::to_string(won)) << visits;
            ASSERT_TRUE(revisit(rig));
        }
    }
}

// The button in the place is disabled by a separate machine after paying. The day ends with button
// 6, which closes the place and empties the bar. The next round opens the place again, and its
// button has to be free although nothing in the markup readies it.
TEST(GProgress, FreesAPlacesButtonInEachRoundThatItsScriptHasDisabled) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="9" level="coins"/>
        <obj id="1" type="progress" y="300" maxVal="1" level="daily"><stEnd obj="5" st="won"/></obj>
        <obj id="5" type="machine"><st id="idle"/><st id="won"><set obj="2" st="open"/></st></obj>
        <obj id="2" type="machine"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="4" type="button" w="20" h="20"><nst obj="7" st="pay"/></obj></obj>
        <obj id="7" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/><set obj="4" st="disable"/></st></obj>
        <obj id="6" type="button" x="100" w="20" h="20"><nst obj="2" st="shut"/><nst obj="8" st="day"/></obj>
        <obj id="8" type="machine"><st id="idle"/><st id="day"><set obj="1" par="val" val="0" st="update"/><wait tm="50" go="idle"/></st></obj>)");
    for (const char* coins : {"1", "2", "3"}) {
        rig.object(1).state("next");
        // First the paying button at 5, then the one at 105 that ends the day. The pauses of 700
        // ms let the 50 ms of the machine pass, so that it is at "idle" before the next day.
        for (const float button : {5.0F, 105.0F}) {
            rig.step(700);
            rig.click(button, 5);
        }
        rig.step(700);
        EXPECT_EQ(rig.object(3).getParam("val"), coins);
        ASSERT_TRUE(revisit(rig));
    }
}

// The game is killed instead of being closed, so whatever is to be known at the next start must
// have been written before. The message was closed 5 seconds earlier and has to stay closed.
TEST(GProgress, LeavesItsMessageClosedAfterACrash) {
    SceneRig rig(R"(<obj id="9" type="options"/>
        <obj id="1" type="progress" y="300" maxVal="1" level="stars"><stEnd obj="2" st="open"/></obj>
        <obj id="2" type="mwindow" iswindow="1"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1"/></st>
            <obj id="4" type="button" w="20" h="20"><nst obj="2" st="shut"/></obj></obj>)");
    rig.object(1).state("next");
    // "open" is the message as the bar brings it; the click closes it. After the kill and the
    // start it must be "shut", and the click then hits nothing.
    for (const char* state : {"open", "shut"}) {
        rig.step(5000);
        EXPECT_EQ(rig.stateOf(2), state);
        rig.click(5, 5);
        rig.step(5000);
        rig.kill();
        ASSERT_TRUE(rig.start());
    }
}

// A level opens a gate on another screen and then starts anew at each visit, which sets its bar
// back to 0. What the round did within the level is undone, as "easy" for object 3 shows, but the
// gate elsewhere has to stay open.
TEST(GProgress, LeavesOpenWhatALevelHasOpenedElsewhereThoughEachRoundBeginsAnew) {
    // Begins a round by emptying the bar and making the level easy. It is used in the first state
    // at once, or in "go" after a wait of 1 ms, because a late reset must be recognised just as
    // well.
    constexpr const char* kSetsBack = R"(<set obj="1" par="val" val="0" st="update"/><set obj="3" st="easy"/>)";
    // The gate is told directly by the bar or by the level's own script, which on winning also
    // empties the bar and makes the level hard.
    for (const char* end : {R"(<stEnd obj="2" st="open"/>)", R"(<stEnd obj="4" st="won"/>)"}) {
        for (const bool pauses : {false, true}) {
            SceneRig rig;
            rig.project.write("layout.xml", formatText(R"(<layout><stages>
                <stg id="10"><obj id="9" type="options"/><obj id="2" type="machine"><st id="shut"/><st id="open"/></obj></stg>
                <stg id="11"><obj id="1" type="progress" maxVal="2" level="goal">%s</obj>
                    <obj id="3" type="machine"><st id="easy"/><st id="hard"/></obj>
                    <obj id="4" type="machine"><st id="begin">%s</st><st id="go">%s</st>
                        <st id="won"><set obj="1" par="val" val="0" st="update"/><set obj="3" st="hard"/><set obj="2" st="open"/></st></obj></stg>
                </stages><screens><scr id="%d"><stg id="10"/></scr><scr id="%d"><stg id="11"/></scr></screens></layout>)",
                                                       end, pauses ? R"(<wait tm="1" go="go"/>)" : kSetsBack, kSetsBack,
                                                       SceneRig::kScreenId, SceneRig::kOtherScreenId));
            ASSERT_TRUE(rig.settle() && visit(rig, SceneRig::kOtherScreenId));
            rig.step(1500);
            // Three steps for a limit of 2, so with the script that empties the bar at the end a
            // new round has already begun with one star when the player leaves.
            for (int star = 0; star < 3; ++star)
                rig.object(1).state("next"), rig.step(500);
            for (int rounds = 0; rounds < 3; ++rounds) {
                ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
                EXPECT_EQ(rig.stateOf(2), "open") << end << pauses << rounds;
                ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
                rig.step(1500);
                EXPECT_EQ(rig.stateOf(3), "easy") << end << pauses << rounds;
            }
        }
    }
}

// The prize is paid at once, but its window takes another second to fade and only then goes to
// "shut". Leaving in between must not restore the window as still to be clicked, nor run "pay" a
// second time.
TEST(GProgress, PaysOnceInAPlaceThoughThePlayerLeavesWhileThePrizeFades) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="9" level="coins"/>
        <obj id="1" type="progress" y="300" maxVal="1" level="stars"><parEnd obj="5" par="vis" val="1"/></obj>
        <obj id="5" type="image" vis="0"><obj id="6" type="progress" y="300" maxVal="1" level="keys"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="mwindow"><st id="shut"><init vis="0"/></st><st id="open"><init vis="1" al="1"/></st>
                <st id="pay"><set obj="3" st="inc"/><set obj="6" par="val" val="0" st="update"/><move al="0" tm="1000" go="shut"/></st>
                <obj id="4" type="button" w="20" h="20"><nst obj="2" st="pay"/></obj></obj></obj>)");
    // Fills the outer bar, which shows the place, and then the one inside it, which opens the
    // window with the prize.
    for (const int bar : {1, 6}) {
        rig.object(bar).state("next");
        rig.step(500);
    }
    rig.click(5, 5);
    // The first check comes 200 ms after the click, in the middle of the fading, and the player
    // leaves right then. The next two look after his return, with the coin still single.
    for (int visits = 0; visits < 3; ++visits) {
        rig.step(200);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visits;
        ASSERT_TRUE(revisit(rig));
    }
}

// Two bars tell one gate to open. The level sets its own bar back at each visit, which takes back
// what that bar has told; the other bar is still full, so the gate has to stay open on its
// account.
TEST(GProgress, LeavesAGateOpenThatTheBarOfALevelTellsToo) {
    // The bars to step, in order: only the second, the level's bar before it, or after it. The
    // level's bar needs two steps for its limit of 2. Whichever told the gate last, the result is
    // the same.
    for (const std::vector<int>& steps : {std::vector{5}, {1, 1, 5}, {5, 1, 1}}) {
        SceneRig rig(R"(<obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="2" vel="9000" level="goal"><stEnd obj="2" st="open"/></obj>
            <obj id="5" type="progress" maxVal="1" vel="9000" level="stars"><stEnd obj="2" st="open"/></obj>
            <obj id="2" type="machine"><st id="shut"/><st id="open"/></obj>
            <obj id="4" type="machine"><st id="begin"><set obj="1" par="val" val="0" st="update"/></st></obj>)");
        for (const int bar : steps) {
            rig.object(bar).state("next");
            rig.step(500);
        }
        for (int visits = 0; visits < 3; ++visits) {
            EXPECT_EQ(rig.stateOf(2), "open") << steps.size() << visits;
            ASSERT_TRUE(revisit(rig));
            rig.step(500);
        }
    }
}

// The bar lies on one screen and fills a chest on another. Emptying the bar on a new day happens
// where the chest is not present, and still has to make the chest's button usable again for the
// next filling.
TEST(GProgress, FillsAChestOnAnotherScreenAnewEachDay) {
    SceneRig rig;
    rig.project.write("layout.xml", formatText(R"(<layout><stages><stg id="10"><obj id="9" type="options"/>
            <obj id="1" type="progress" maxVal="1" level="tasks"><parEnd obj="2" par="vis" val="1"/></obj>
            <obj id="4" type="machine"><st id="begin"><if obj="9" par="day" val="new" go="reset"/></st>
                <st id="reset"><set obj="1" par="val" val="0" st="update"/><set obj="9" par="day" val="old"/></st></obj></stg>
        <stg id="11"><obj id="3" type="counter" max="9" x="400" level="coins"/>
            <obj id="2" type="image" vis="0"><obj id="6" type="button" w="20" h="20"><nst obj="7" st="pay"/></obj></obj>
            <obj id="7" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/><set obj="6" st="close"/></st></obj></stg>
        </stages><screens><scr id="%d"><stg id="10"/></scr><scr id="%d"><stg id="11"/></scr></screens></layout>)",
                                               SceneRig::kScreenId, SceneRig::kOtherScreenId));
    // Lets the rig take over the layout that was written after it had been built.
    ASSERT_TRUE(rig.settle());
    for (const char* coins : {"1", "2", "3"}) {
        rig.object(1).state("next");
        rig.step(500);
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        rig.step(500);
        rig.click(5, 5);
        rig.step(500);
        EXPECT_EQ(rig.object(3).getParam("val"), coins);
        // Marks a new day while the player is still at the chest. The visit that follows runs the
        // machine's first state, which empties the bar and changes the mark to "old", so the same
        // day isn't begun twice.
        rig.engine().options()->setStr("day", "new");
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    }
}

// Both bars show the same value, and one step on the first fills both. Each has to open its own
// button in the same visit, without waiting for the next one.
TEST(GProgress, OpensAtOnceWhatTwoBarsOfTheValueOpen) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="button" vis="0"/><obj id="4" type="button" vis="0"/>
        <obj id="1" type="progress" maxVal="1" level="stars"><parEnd obj="3" par="vis" val="1"/></obj>
        <obj id="2" type="progress" maxVal="1" level="stars"><parEnd obj="4" par="vis" val="1"/></obj>)");
    rig.object(1).state("next");
    rig.step(1000);
    EXPECT_TRUE(rig.object(3).visible && rig.object(4).visible);
}

// The two machines light each other in turn and so run for ever after one message. The circle has
// to go on for each player and after each return, with exactly one lamp lit: never both, which
// would mean that the bar's message was added to a circle already running.
TEST(GProgress, HasTwoLampsLightEachOtherForEachPlayer) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="on"/></obj>
        <obj id="2" type="machine"><st id="off"/><st id="on"><wait tm="1000" go="next"/></st><st id="next"><set obj="3" st="on"/></st></obj>
        <obj id="3" type="machine"><st id="off"/><st id="on"><wait tm="1000" go="next"/></st><st id="next"><set obj="2" st="on"/></st></obj>)");
    rig.object(1).state("next");
    for (const char* player : {"Ann", "Bob", "Ann"}) {
        rig.engine().options()->addPlayer(player);
        ASSERT_TRUE(revisit(rig));
        // Half a second shifts the checks to the middle of the lamps' seconds, so that they don't
        // fall on the moment of the change.
        rig.step(500);
        for (int second = 0; second < 4; ++second) {
            const bool isFirstLit = rig.object(2).isState("on");
            // One of the two must be lit and the other not. A second later the first must have
            // changed, which shows that the circle moves and has not merely been restored.
            EXPECT_NE(isFirstLit, rig.object(3).isState("on")) << player << second;
            rig.step(1000);
            EXPECT_NE(isFirstLit, rig.object(2).isState("on")) << player << second;
        }
    }
}

// Something that is hidden by its first state, or by an attribute in the markup, is shown by the
// bar through vis. The hiding takes place again at each visit, so the message has to be applied
// after it.
TEST(GProgress, ShowsAtEachVisitWhatBeginsHidden) {
    for (const char* object :
         {R"(type="machine"><st id="shut"><init vis="0"/></st>)", R"(type="counter" level="coins" vis="0">)"}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="stars">
            <parEnd obj="2" par="vis" val="1"/></obj><obj id="2" %s</obj>)",
                                object));
        rig.object(1).state("next");
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(1000);
            EXPECT_TRUE(rig.object(2).visible) << object << visits;
            ASSERT_TRUE(visits < 1 ? revisit(rig) : rig.start());
        }
    }
}

// Here the bar's value comes from a file of its own, in which an earlier game has kept the full
// bar. No note says that its end was told, so the button must be readied when the scene loads.
TEST(GProgress, TellsOfAnEndThatAnOlderGameHasKeptInTheBar) {
    SceneRig rig;
    // Written before the scene is loaded, since that is when the file has to be there. The value
    // of 3 equals maxVal and so is the end.
    rig.host.folder.write(
        "obj_1.xml", R"(<obj id="1" type="progress" maxVal="3" persist="1" val="3"><stEnd obj="2" st="up"/></obj>)");
    rig.load(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="3" persist="1"><stEnd obj="2" st="up"/></obj>
        <obj id="2" type="button" state="disable"/>)");
    rig.step(1000);
    EXPECT_EQ(rig.stateOf(2), "up");
}

// A message for each change has two kinds of receivers. The machine looks at the value and forgets
// the result with the visit, so it has to be asked again; the counter stores how many moves there
// were and must not be told a third time.
TEST(GProgress, HasAMachineThatLooksAtEachChangeLookAgainAtTheNextVisit) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="9" level="pearls">
        <stCh obj="2" st="look"/><stCh obj="3" st="inc"/></obj><obj id="3" type="counter" max="9" level="moves"/>
        <obj id="2" type="machine"><st id="closed"/><st id="open"/>
            <st id="look"><if obj="1" par="val" op=">=" val="2" go="open"/></st></obj>)");
    // At the first pearl the value is below 2 and the machine stays at "look"; at the second it
    // goes to "open". The counter has two moves by then, and the same number is expected at each
    // later check.
    for (int pearl = 0; pearl < 2; ++pearl)
        rig.object(1).state("next");
    for (const char* when : {"at once", "at the next visit", "after a restart"}) {
        rig.step(1000);
        EXPECT_TRUE(rig.object(2).isState("open")) << when;
        EXPECT_EQ(rig.object(3).getParam("val"), "2") << when;
        ASSERT_TRUE(when == std::string_view("at once") ? revisit(rig) : rig.start());
    }
}

// The beginning of a visit sets the bar's value, by new_val in the markup or by whoever feeds it.
// That is no change which the player has made, so the counter must not be told.
TEST(GProgress, TellsOfNoChangeAsAVisitBegins) {
    for (const bool isFed : {false, true}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" max="9" level="coins"/>
            <obj id="1" type="progress" %s><stCh obj="3" st="inc"/></obj>)",
                                isFed ? "" : R"(new_val="5")"));
        for (int visits = 0; visits < 4; ++visits) {
            // Feeds the bar with the same 0 of 9 at each visit, as a game does that keeps the
            // number itself.
            if (isFed)
                setObjectValue(&rig.object(1), 0, 9);
            // A single real step in the third pass. It brings the one coin, which has to be still
            // one after the next visit has set the value again.
            if (visits == 2)
                rig.object(1).state("next");
            rig.step(100);
            EXPECT_EQ(rig.object(3).getParam("val"), visits < 2 ? "0" : "1") << isFed << visits;
            ASSERT_TRUE(revisit(rig));
        }
    }
}

// The bar that tells of changes lies in a closed window, and the pearls are won through another
// bar with the same value. The script must be asked at the next visit all the same, and opens the
// place from two pearls on.
TEST(GProgress, HasAScriptOpenPlacesForWhatWasWonElsewhere) {
    SceneRig rig(
        R"(<obj id="9" type="options"/><obj id="5" type="mwindow"><st id="closed"><init vis="0"/></st>
            <obj id="1" type="progress" maxVal="9" level="pearls"><stCh obj="2" st="look"/></obj></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="look"><if obj="1" par="val" op="&lt;" val="2" go="idle"/>
            <set obj="3" par="vis" val="1"/></st></obj><obj id="3" type="button" vis="0"/>
        <obj id="4" type="progress" maxVal="9" level="pearls"/>)");
    // With one pearl the machine turns back to "idle" and the button stays hidden. With two it is
    // shown after a return, with three after a restart.
    for (const int pearls : {1, 2, 3}) {
        rig.object(4).state("next");
        ASSERT_TRUE(pearls < 3 ? revisit(rig) : rig.start());
        rig.step(1000);
        EXPECT_EQ(rig.object(3).visible, pearls >= 2) << pearls;
    }
}

// A counter with the same key raises the value, and the bar follows it slowly, with a speed of 2.
// It has to notice the end within a second of the third find.
TEST(GProgress, TellsOfAnEndToWhichSomebodyElseHasBroughtIt) {
    // The second run does the same around nine million. At that size a float holds whole numbers
    // but no fractions, so a bar that approaches its goal in small parts could get stuck on the
    // way.
    for (const int before : {0, 9'000'000}) {
        SceneRig rig(
            formatText(R"(<obj id="9" type="options"/><obj id="1" type="progress" vel="2" maxVal="%d" level="found">
            <stEnd obj="2" st="count"/></obj><obj id="3" type="counter" max="9999999" level="found"/>)",
                       before + 3) +
            SceneRig::tally(2));
        rig.engine().options()->setInt("found", before);
        ASSERT_TRUE(revisit(rig));
        for (int find = 0; find < 4; ++find) {
            rig.object(3).state("inc");
            rig.step(1000);
            // The limit lies 3 above the start, so the third find, with index 2, reaches it. The
            // fourth goes beyond and must not be told again; the bool stands for a tally of 0 or
            // 1.
            EXPECT_EQ(rig.object(2).x, find >= 2) << before << ' ' << find;
        }
    }
}

// A click starts the oven and hides the button until the rolls are ready. The timer is stored
// while the machine and the button are not, so on return the running time has to go with a hidden
// button.
TEST(GTimer, RunsOnInEachRoundWhoseButtonIsHiddenMeanwhile) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="9" level="rolls"/>
        <obj id="1" type="machine"><st id="cold"><set obj="5" par="vis" val="1"/></st>
            <st id="bake"><set obj="2" st="start"/><set obj="5" par="vis" val="0"/></st>
            <st id="ready"><set obj="3" st="inc" go="cold"/></st></obj>
        <obj id="5" type="button" w="20" h="20"><nst obj="1" st="bake"/></obj>
        <obj id="2" type="timer" x="300" val="4000" reverse="1" level="oven"><nstEnd obj="1" st="ready"/></obj>)");
    for (const char* rolls : {"1", "2", "3"}) {
        rig.click(5, 5);
        rig.step(1000);
        ASSERT_TRUE(revisit(rig));
        // Clicks the place of the button while the oven is running. It must be hidden, or this
        // click would start the time anew. The six seconds that follow are more than the rest of
        // the 4000 ms, and the end brings one roll and the button for the next round.
        rig.click(5, 5);
        for (int seconds = 0; seconds < 6; ++seconds)
            rig.step(1000);
        EXPECT_EQ(rig.object(3).getParam("val"), rolls);
    }
}

// The timer tells its field at a mark and at the end. When the time is up, both are in the past,
// and restoring them at a later visit must end with the last one: "ripe" and not "tall". The star
// paid at the end stays single.
TEST(GTimer, LeavesAFieldRipeThatItsMarksHaveShownGrowing) {
    // Besides running out by itself, the time can be cut short by taking off 99 units or by
    // closing the timer. Both skip the mark at 2000, and the field must be ripe all the same.
    for (const char* hurry : {"", R"(<set obj="2" par="delta" val="99" st="del"/>)", R"(<set obj="2" st="close"/>)"}) {
        SceneRig rig(
            std::string(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="9" level="stars"/>
            <obj id="1" type="machine"><st id="seed"/><st id="tall"/><st id="ripe"><set obj="3" st="inc"/></st></obj>
            <obj id="4" type="machine"><st id="idle"/><st id="hurry">)") +
            hurry + R"(</st></obj><obj id="5" type="button" w="20" h="20"><nst obj="4" st="hurry"/></obj>
            <obj id="2" type="timer" x="300" val="5000" reverse="1" state="run" level="field">
                <nstLow obj="1" st="tall" val="2000"/><nstEnd obj="1" st="ripe"/></obj>)");
        rig.step(1000);
        rig.click(5, 5);
        for (int visits = 0; visits < 3; ++visits) {
            // Seven seconds per pass outlast the timer's five, so the first check falls after the
            // end even without hurry.
            for (int seconds = 0; seconds < 7; ++seconds)
                rig.step(1000);
            EXPECT_EQ(rig.stateOf(1), "ripe") << hurry << visits;
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << hurry << visits;
            ASSERT_TRUE(rig.start());
        }
    }
}

// The mark lies at 0, the very moment at which the timer ends, and its message gives the timer
// more time by starting it or by adding 5 seconds. The timer must then run on and not finish the
// end that it had begun.
TEST(GTimer, RunsOnWhenAMarkGivesItMoreTime) {
    for (const char* again : {R"(<set obj="2" st="start"/>)", R"(<set obj="2" par="delta" val="5" st="add"/>)"}) {
        SceneRig rig(
            std::string(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="300" max="99" level="coins"/>
            <obj id="1" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/>)") +
            again + R"(<wait tm="50" go="idle"/></st></obj>
            <obj id="2" type="timer" x="300" val="4500" reverse="1" state="run" level="mill"><nstLow obj="1" st="pay" val="0"/></obj>)");
        // Time moves in steps of a whole second, so a round of 4500 ms is over at the fifth step.
        // Sixty steps thus hold twelve rounds, which is the expected number of coins in both
        // variants.
        for (int seconds = 0; seconds < 60; ++seconds)
            rig.step(1000);
        EXPECT_EQ(rig.object(3).getParam("val"), "12") << again;
    }
}

// The timer drives a bar that pays when it is empty. It has no time in its markup and gets its
// 9000 ms from the game, 100 ms after it was started. In between there is nothing left to show,
// but this must not be taken for a bar that has run empty.
TEST(GTimer, EmptiesNoBarBeforeAGameHasGivenItTheTimeOfItsNextRound) {
    SceneRig rig(R"(<obj id="3" type="counter" x="400" max="9"/>
        <obj id="5" type="progress" vel="99999" maxVal="9000" chType="1"><stEnd obj="3" st="inc"/></obj>
        <obj id="2" type="timer" reverse="1" progress="5"/>)");
    for (int rounds = 0; rounds < 2; ++rounds) {
        rig.object(2).state("start");
        rig.step(100);
        // Called on the timer itself, as a game would do that knows how long the round is. The
        // second that follows uses up just a part of the 9000 ms, so no end is due in either
        // round.
        rig.object<GTimer>(2).countDownFrom(9000);
        rig.step(1000);
    }
    EXPECT_EQ(rig.object(3).getParam("val"), "0");
}

// The bar pays at its upper end, and a timer that counts down is fullest as it begins. Setting the
// bar to this full value at the start of a round is no end that was reached, so the counter stays
// at 0.
TEST(GTimer, FillsNoBarToItsEndAsItBegins) {
    SceneRig rig(R"(<obj id="3" type="counter" x="400" max="9"/>
        <obj id="5" type="progress" vel="99999"><stEnd obj="3" st="inc"/></obj>
        <obj id="2" type="timer" val="3000" reverse="1" progress="5"/>)");
    for (int rounds = 0; rounds < 2; ++rounds) {
        rig.object(2).state("start");
        // Five seconds for a timer of three, so the round runs out and the next one begins with
        // the bar going back up, which is the second moment that could be mistaken for an end.
        for (int seconds = 0; seconds < 5; ++seconds)
            rig.step(1000);
    }
    EXPECT_EQ(rig.object(3).getParam("val"), "0");
}

// A timer can be ended before its time by its states "close" or "del". Whoever waits for the end
// has to be told then as well, once, and a timer that is started from that message has to run
// again.
TEST(GTimer, PaysAndRunsAgainThoughItWasEndedEarly) {
    // Four ways to learn of the end: a mark at 0, a bar that the timer empties, such a bar
    // together with a message that starts the timer, and the plain message of the end. With the
    // third the timer is started from two sides, and one coin must come of it all the same.
    for (const char* teller : {R"(><nstLow obj="1" st="pay" val="0"/>)", R"( progress="5">)",
                               R"( progress="5"><nstEnd obj="2" st="start"/>)", R"(><nstEnd obj="1" st="pay"/>)"}) {
        // Ended after 300 ms, within the first second, or after 1500 ms. "del" takes off the delta
        // of 99, which is far more than the 9000 ms that the timer has.
        for (const auto& [end, playedMs] : {std::pair("close", 300), {"close", 1500}, {"del", 300}, {"del", 1500}}) {
            SceneRig rig(
                formatText(R"(<obj id="9" type="options"/><obj id="3" type="counter" x="400" max="9" level="coins"/>
                <obj id="1" type="machine"><st id="idle"/><st id="pay"><set obj="3" st="inc"/><set obj="2" st="start"/><wait tm="1" go="idle"/></st></obj>
                <obj id="5" type="progress" vel="99999" chType="1" level="bar"><stEnd obj="1" st="pay"/></obj>
                <obj id="2" type="timer" val="9000" reverse="1" delta="99" state="run" level="mill"%s</obj>)",
                           teller));
            rig.step(playedMs);
            rig.object(2).state(end);
            rig.step(1000);
            // A second after the early end the new round of 9000 ms has hardly begun, so the timer
            // must be at "run" with exactly one coin paid.
            EXPECT_EQ(rig.stateOf(2), "run") << teller << end << playedMs;
            EXPECT_EQ(rig.object(3).getParam("val"), "1") << teller << end << playedMs;
        }
    }
}

// A script sets the display back in its first state, so each visit is a new round from the start.
// The old end must not be told again at the beginning, and the new one must be told when it comes.
TEST(Displays, RunEachTimeThatAScriptBeginsThemAnew) {
    for (const auto& [display, first, run] :
         {std::array{R"(type="progress" maxVal="1" level="left"><stEnd obj="2" st="open"/>)",
                     R"(obj="1" par="val" val="0")", "next"},
          {R"(type="progress" maxVal="1" level="left"><stEnd obj="2" st="open"/>)", R"(obj="9" par="left" val="0")",
           "next"},
          {R"(type="progress" maxVal="1"><stEnd obj="2" st="open"/>)", R"(obj="1" par="val" val="0")", "next"},
          {R"(type="timer" val="1000" reverse="1" state="pause" level="left"><nstEnd obj="2" st="open"/>)",
           R"(obj="9" par="p.left" val="1000")", "run"}}) {
        SceneRig rig(formatText(R"(<obj id="9" type="options"/><obj id="1" %s</obj>
            <obj id="2" type="machine"><st id="shut"/><st id="open"/></obj>
            <obj id="3" type="machine"><st id="begin"><set %s/></st></obj>)",
                                display, first));
        for (int visits = 0; visits < 3; ++visits) {
            rig.step(100);
            // 100 ms after the visit began the door has to be shut: the value from the last visit
            // was at its end, but the script has taken it back.
            EXPECT_EQ(rig.stateOf(2), "shut") << display << first << visits;
            rig.object(1).state(run);
            // Enough for the timer's 1000 ms; the bars reach their limit with the one step.
            rig.step(3000);
            EXPECT_EQ(rig.stateOf(2), "open") << display << first << visits;
            ASSERT_TRUE(revisit(rig));
        }
    }
}

// The number was brought to the limit while the bar was on no screen. The bar has to tell of it
// when it is seen again, once, and must be able to tell of a second round afterwards.
TEST(GProgress, TellsOfAnEndThatWasReachedElsewhere) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="3" level="found">
        <stEnd obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    rig.engine().options()->setInt("found", 3);
    ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    rig.step(100);
    EXPECT_EQ(rig.object(2).x, 1);
    // Gives the value and then updates the bar, as a script does, which begins another round.
    // Three steps lead from 0 to the limit of 3, and the tally rises to 2.
    rig.object(1).giveParam("val", "0");
    rig.object(1).state("update");
    for (int find = 0; find < 3; ++find)
        rig.object(1).state("next");
    rig.step(1000);
    EXPECT_EQ(rig.object(2).x, 2) << "in another round";
}

} // namespace
} // namespace tessarine::viewer
