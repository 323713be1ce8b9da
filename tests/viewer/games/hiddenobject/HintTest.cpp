/*
 * Hints of a search game run here against a scene loaded from XML, under a clock that moves only
 * when a test steps it. A test loads its objects and hint records through `playWith`, starts a
 * hint with `ask`, steps the time, and compares the stage, the buttons and the object states.
 * `tableAttributes` has to be set before `playWith`, which builds the layout from it. Outcomes are
 * read from tally objects, whose `x` is the count. Many step lengths come from one sum: 200 ms to
 * take the stage home, the hint's own time, and 200 ms back.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/hiddenobject/HiddenRig.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

// These ids are repeated as literals in the layout of `playWith` and in the records of the tests,
// so both must change together.
constexpr int kButton = 30;
constexpr int kOtherButton = 31;
constexpr int kShown = 32;
constexpr int kErrors = 33;

// The element is left open on purpose: objects appended to it become its children, and the caller
// has to add the closing tag.
const std::string kNight = R"(<obj id="40" type="effect" passClk="2"><awl tag="3" lr="80"/><awl tag="5"/>)";

// Each test gets a fresh scene, as gtest builds a new fixture per test. The rig is a second base,
// so its helpers are called without a prefix.
struct Hint : Test, HiddenRig {
    /// The stage is zoomed in after the start; a hint takes it home in 200 ms.
    void playWith(const std::string& records, const std::string& objects = threeThings(),
                  const std::string& listAttributes = {}, const std::string& listContent = {},
                  const std::string& hintAttributes = {}) {
        // The machine with id 32 stands in its first state, "idle", until a hint uses it, so
        // "idle" later on proves that it was never shown. `listAttributes` land in the same tag as
        // `hint` and `tmGm`, which a test must therefore not give again.
        play(objects + tally(kErrors) + R"(<obj id="30" type="button" x="900"/><obj id="31" type="button" x="900"/>
            <obj id="32" type="machine" w="40" h="40" z="5" passClk="1"><st id="idle"/><st id="beg"/><st id="over"/><st id="stop_birth"/><st id="end"/><obj id="34" type="image"/></obj>
            <obj id="6" type="hiddenhint" )" +
                 hintAttributes + R"( anim_scene="1000003"><hnt_err obj="33" st="count"/>)" + records + "</obj>",
             listAttributes + R"( hint="6" tmGm="60000")", listContent,
             R"(tmRecovery="200" drag="1" w="3000" h="2000" memo="1")");
        // Scale 2 differs from the home scale 1, so a stage that ends at 2 has returned to where
        // the player left it, not merely home.
        stage().setScale(2, 2);
    }
    GStage& stage() { return object<GStage>(kStageId); }
    // The button goes along as the sender, and the record whose `button` names it is the one that
    // runs.
    void ask(int button = kButton) { object(kHint).state("start", &object(button)); }
    std::string buttons() { return stateOf(kButton) + ' ' + stateOf(kOtherButton); }
    std::string oneThing() { return thing(2, R"(txtID="2")"); }
};

// The hint takes 200 ms out, 500 ms shown and 200 ms back, so 900 ms in all. After 100 ms the
// scale is halfway from 2 to 1, at 1.5.
TEST_F(Hint, ZoomsOutShowsAndComesBackAndThenRecharges) {
    playWith(R"(<hnt3 button="30" hint="32" time="500" chargeable="1" charge_time="1000"/><hnt5 button="31"/>)",
             oneThing());
    ask();
    step(100);
    EXPECT_THAT(std::tuple(stage().sx(), stage().dragMode(), buttons(), stateOf(kShown)),
                FieldsAre(1.5, 0, "disable disable", "idle"));
    // Asked for while the first hint runs, this one must be ignored. Had it started, the object
    // would have been hidden, but its alpha is still 1 at 300 ms.
    ask(kOtherButton);
    step(200);
    EXPECT_THAT(std::tuple(stage().sx(), stateOf(kShown), object(kShown).x, thing(2).alpha()),
                FieldsAre(1, "beg", 200, 1));
    step(700);
    EXPECT_THAT(std::tuple(stage().sx(), stage().dragMode(), buttons(), stateOf(kShown)),
                FieldsAre(2, 1, "disable up", "end"));
    // This press falls into the recharge and must neither show the hint nor start the charge
    // again. The button is up at 1800 ms, so the 1000 ms of charge cannot have waited for the
    // stage to be back at 900 ms.
    ask();
    step(800);
    EXPECT_EQ(buttons(), "up up");
}

// The parameter is a record's tag name, which the test puts behind the opening "<", so both kinds
// of record go through the same checks.
struct HintPicture : Hint, WithParamInterface<const char*> {};

TEST_P(HintPicture, IsShownWhileTheHintLasts) {
    playWith(std::string("<") + GetParam() + R"( button="30" hint="50" time="500" v_ellipse="1000"/>)",
             threeThings() + R"(<obj id="50" type="image" w="40" h="40" vis="0"/>)");
    EXPECT_FALSE(object(50).visible);
    ask();
    // The picture appears only some time after the request, so the loop waits for it, but for 25
    // frames at most, so that a picture that never comes fails the test instead of hanging it.
    for (int frame = 0; frame < 25 && !object(50).visible; ++frame)
        step(10);
    EXPECT_TRUE(object(50).visible);
    EXPECT_FALSE(object(50).takesInput()) << "over what the player is to press";
    step(5000);
    EXPECT_FALSE(object(50).visible);
}

INSTANTIATE_TEST_SUITE_P(Hint, HintPicture, Values("hnt1", "hnt3"));

// At scale 2 the object at (200, 100) is drawn at (400, 200). To reach (400, 300) the stage moves
// down by 100, which takes 1000 ms at `vel` 100. With `recover` 0 it stays there, so `y` is still
// 100 at the end.
TEST_F(Hint, ScrollsToTheObjectAndCanStayThere) {
    playWith(R"(<hnt5 button="30" time="100" alpha="0.5"/>)", oneThing(), "", "",
             R"(animType="1" vel="100" recover="0")");
    ask();
    step(1050);
    EXPECT_EQ(thing(2).localToScreen(), (GVec2f{400, 300}));
    EXPECT_EQ(thing(2).alpha(), 0.5);
    step(500);
    EXPECT_THAT(std::tuple(stage().y, stage().dragMode(), thing(2).alpha(), buttons()), FieldsAre(100, 1, 1, "up up"));
}

// The hint must end at full alpha. Putting back the 0.2 it met at the start would leave the object
// nearly invisible for good.
TEST_F(Hint, LeavesAnObjectSeenThatWasStillFadingIn) {
    playWith(R"(<hnt5 button="30" time="100"/>)", oneThing());
    thing(2).setAlpha(0.2F);
    ask();
    step(500);
    EXPECT_EQ(thing(2).alpha(), 1);
}

// With the objects invisible the hint has nothing to find, but this shows only after it has paused
// the timer and moved the stage. Both have to be undone, and the button freed, although the action
// never took place.
TEST_F(Hint, ReleasesAllWhenItsActionFailsAfterTheStageHasMoved) {
    playWith(R"(<hnt9 button="30" bl="1" num="2"/>)");
    for (const int n : {1, 2, 3})
        thing(n).visible = false;
    ask();
    EXPECT_EQ(stateOf(kTimer), "pause");
    step(500);
    EXPECT_THAT(std::tuple(stateOf(kTimer), stage().dragMode(), stage().sx(), buttons()),
                FieldsAre("run", 1, 2, "up up"));
    // The second try finds two of the three objects, so one is left. The position check catches a
    // stage that drifts over two trips.
    for (const int n : {1, 2, 3})
        thing(n).visible = true;
    ask();
    step(500);
    EXPECT_THAT(list().roster().objectsToFind(), SizeIs(1)) << "the failure has not used up the bomb";
    EXPECT_EQ(stage().position(), GVec2f());
}

TEST_F(Hint, TwoThatRunSideBySideBothEndAndLeaveTheStageAsItWas) {
    // With `bl` 1 a running hint disables only its own button, which is what lets the second one
    // start beside it.
    playWith(R"(<hnt5 button="31" bl="1" time="250"/><hnt3 button="30" hint="32" bl="1" time="100"/>)");
    // The first hint moves out until 200 ms, shows until 300 ms and returns until 500 ms, so the
    // second joins it in each of these phases. A second hint that remembered the stage as it found
    // it would not end at scale 2.
    for (const int delay : {100, 250, 380}) {
        ask();
        EXPECT_EQ(buttons(), "disable up");
        step(delay);
        ask(kOtherButton);
        step(1500);
        EXPECT_THAT(std::tuple(stage().sx(), stage().dragMode(), buttons()), FieldsAre(2, 1, "up up")) << delay;
    }
}

TEST_F(Hint, TwoOfDifferentSearchesLeaveTheStageToThePlayerWhenBothHaveEnded) {
    playWith(R"(<hnt5 button="30" time="500"/>)", threeThings() + R"(<obj id="20" type="hidlst" num="1" hint="22"/>
                 <obj id="21" type="hidobj" lst="20" txt="bag" res="1" w="20" h="20" x="100" y="200"/>
                 <obj id="22" type="hiddenhint" anim_scene="1000003"><hnt5 button="31" time="500"/></obj>)");
    // The first hint's 200 + 500 ms are over when 800 ms have passed, but the second began at 300
    // ms. Dragging must stay off until the last user of the stage has let go.
    ask();
    step(300);
    object(22).state("start", &object(kOtherButton));
    step(500);
    EXPECT_EQ(stage().dragMode(), 0) << "the second still shows its object";
    step(2000);
    EXPECT_EQ(stage().dragMode(), 1);
}

TEST_F(Hint, HelpsWithNothingInAWindowThatHasFadedOut) {
    // `num` 3 would be enough for all three objects. The key and the hat have full alpha
    // themselves, so it is the alpha of their parent that must keep them from being found.
    playWith(R"(<hnt9 button="30" num="3"/>)", oneThing() + R"(<obj id="50" type="machine">)" +
                                                   thing(1, R"(txtID="1")") + thing(3, R"(txtID="3")") + "</obj>");
    object(50).setAlpha(0);
    ask();
    step(500);
    EXPECT_THAT(list().roster().objectsToFind(), UnorderedElementsAre(&thing(1), &thing(3)));
}

// The 2000 ms of pause must not use up the hint's 1000 ms: after 900 ms of running the game clock
// still stands at its full 60,000.
TEST_F(Hint, ThePauseHoldsTheClockAndNeverMovesTheStage) {
    playWith(R"(<hnt8 button="30" tm="1000"/>)");
    ask();
    list().state("pause");
    step(2000);
    list().state("run");
    step(900);
    EXPECT_EQ(list().time().left(), 60'000);
    // The scale is checked after each frame, since a stage that moved and came back would pass a
    // single check at the end.
    for (int frame = 0; frame < 50; ++frame) {
        step();
        ASSERT_EQ(stage().sx(), 2);
    }
    EXPECT_THAT(std::tuple(stateOf(kTimer), buttons()), FieldsAre("run", "up up"));
}

// Each pause lasts 5000 ms, ten times the hint's 500 ms. The object is still in "beg" after both,
// so paused time does not count towards the hint.
TEST_F(Hint, IsStillThereAfterThePauseInWhichItIsAskedForAndAfterTheNext) {
    playWith(R"(<hnt3 button="30" hint="32" time="500"/>)", oneThing());
    object(kOtherButton).state("up", &object(kShown));
    list().state("pause", &object(kOtherButton));
    ask();
    for (const int pause : {1, 2}) {
        list().state("pause", &object(kOtherButton));
        step(5000);
        list().state("run");
        step(100);
        EXPECT_EQ(stateOf(kShown), "beg") << pause;
    }
    step(500);
    EXPECT_EQ(stateOf(kShown), "end");
}

// The shown object pauses the list through two other machines, and only its "end" sets the list
// running again. If that pause stopped the hint's time too, "end" would never come and the game
// would stand still for good.
TEST_F(Hint, MayPauseTheGameItselfUntilItEnds) {
    playWith(R"(<hnt3 button="30" hint="50" time="500"/>)",
             oneThing() + R"(<obj id="50" type="machine"><st id="idle"/><st id="beg"><set obj="51" st="open"/></st>
                             <st id="end"><set obj="1" st="run"/></st></obj>
                             <obj id="51" type="machine"><st id="idle"/><st id="open"><wait tm="100" go="shown"/></st>
                             <st id="shown"><set obj="52" st="stop"/></st></obj>
                             <obj id="52" type="machine"><st id="idle"/><st id="stop"><set obj="1" st="pause"/></st></obj>)");
    for (const bool byButton : {false, true}) {
        // In the second pass the hint's own button has already paused the list before the hint is
        // asked for, and the hint must run through all the same.
        if (byButton)
            list().state("pause", &object(kButton));
        ask();
        step(600);
        EXPECT_EQ(stateOf(kList), "pause") << byButton;
        step(800);
        EXPECT_EQ(stateOf(kList), "run") << byButton;
    }
}

TEST_F(Hint, OneThatIsLeftUnfinishedChangesNothingInAKeptGame) {
    tableAttributes = R"(memo="1")";
    playWith(R"(<hnt5 button="30" time="5000" chargeable="1" charge_time="2000"/><hnt8 button="31" bl="1"/>)",
             thing(1, R"(txtID="1" memo="1")"), R"(memo="1")", {}, R"(memo="1")");
    // This hint goes first because it blocks only its own button. The other one has no `bl` and
    // would disable both.
    ask(kOtherButton);
    ask();
    step(300);
    EXPECT_THAT(std::tuple(thing(1).alpha(), stage().sx(), stateOf(kTimer)), FieldsAre(0, 1, "pause"));
    ASSERT_TRUE(revisit(*this));
    // What the hints had changed is undone by the visit, but the use still counts: the button
    // comes back disabled and needs its charge time.
    EXPECT_THAT(std::tuple(thing(1).alpha(), stage().sx(), stateOf(kTimer)), FieldsAre(1, 2, "run"));
    EXPECT_EQ(buttons(), "disable up");
    step(2000);
    EXPECT_EQ(buttons(), "up up");
}

TEST_F(Hint, ItsChargeAndTheNightOutlastAVisitElsewhereInAKeptGame) {
    tableAttributes = R"(memo="1")";
    // The replacement borrows the closing quote of the original text, so `type="effect"` becomes
    // `type="effect" memo="1"`.
    playWith(R"(<hnt5 button="30" time="100" chargeable="1" charge_time="2000"/>)",
             strReplaceAll(kNight, "effect", R"(effect" memo="1)") + "</obj>" + thing(1, R"(txtID="1" memo="1")"),
             R"(anom="2" memo="1")", R"(<nightPars ef="40" eftag="3"/>)", R"(memo="1")");
    ask();
    step(1000);
    // The anomaly is stopped after the first visit, so the second one shows that the ended night
    // is kept as well and does not come back.
    for (const char* night : {"awl_run", "idle"}) {
        ASSERT_TRUE(revisit(*this));
        EXPECT_THAT(std::tuple(stateOf(40), stateOf(kButton)), FieldsAre(night, "disable"));
        list().stopAnomaly();
    }
    // 1500 ms is less than the full charge of 2000 ms, so the button would still be disabled if a
    // visit had started the charge again.
    step(1500);
    EXPECT_EQ(stateOf(kButton), "up");
}

// The object is 20 by 20, and the path runs through its corners: the distance from its centre is
// the root of 10² + 10², about 14.14.
TEST_F(Hint, TheEllipseCirclesAndTheBackgroundLifts) {
    playWith(R"(<hnt1 button="30" hint="32" v_ellipse="100"/><hnt2 button="31" hint="32" time="100"/>)", oneThing());
    ask();
    step(400);
    EXPECT_NEAR((object(kShown).position() - thing(2).position()).length(), 14.14, 0.01);
    step(1000);
    // The whole order is kept for comparison, because a `z` of 0 alone does not tell whether the
    // object is back in its place among others of equal `z`.
    const std::vector<GObject*> order = stage().children();
    ask(kOtherButton);
    step(250);
    EXPECT_EQ(stage().children().back(), &thing(2));
    step(500);
    EXPECT_EQ(stage().children(), order);
    EXPECT_EQ(thing(2).z, 0);
}

// With `time` -1 the magnifier is still there after 5000 ms and ends only when told to. Its inner
// image becomes a child of the stage, so that the lifted object fits between them: magnifier at
// `z` 5, object at 6, image at 7.
TEST_F(Hint, TheMagnifierLiftsWhatIsUnderItUntilItIsPutAway) {
    playWith(R"(<hnt4 button="30" hint="32" time="-1" hint_all="1" x0="50" y0="300"/>)");
    ask();
    step(5000);
    EXPECT_EQ(object(34).parent(), &stage());
    // The half widths are 20 and 10, so the two still touch at a distance of 30, from 200 to 230,
    // and part at 231.
    object(kShown).setPosition({230, 100});
    step();
    EXPECT_THAT(std::tuple(stateOf(kShown), thing(2).z, object(34).z, object(34).x), FieldsAre("over", 6, 7, 230));
    object(kShown).x = 231;
    step();
    EXPECT_THAT(std::tuple(stateOf(kShown), thing(2).z), FieldsAre("beg", 0));
    object(kHint).state("end");
    step(300);
    EXPECT_THAT(std::tuple(object(34).parent(), object(34).z, buttons()), FieldsAre(&object(kShown), 0, "up up"));
}

// The magnifier lies on another stage than the search and moves to the search's stage while in
// use. The game is left in that state, and the kept object must still come back with scale 1.
TEST(HintInADifferenceGame, AKeptMagnifierHasItsSizeAfterAGameThatIsLeftWhileItIsUsed) {
    HiddenRig rig;
    rig.project.write("layout.xml", R"(<layout><stages>
        <stg id="1000003" x="400" y="300"><obj id="11" type="hidobj" lst="1" res="1"/></stg>
        <stg id="50"><obj id="32" type="image" memo="1"><obj id="34" type="image"/></obj>
            <obj id="6" type="hiddenhint"><hnt4 hint="32"/></obj><obj id="1" type="hidlst" kind="5" hint="6"/></stg>
        </stages><screens><scr id="1000001" w="800" h="600"><stg id="1000003"/><stg id="50"/></scr>
        <scr id="1000002"/></screens></layout>)");
    ASSERT_TRUE(rig.settle());
    rig.object(HiddenRig::kHint).state("start");
    EXPECT_EQ(rig.object(32).parent(), &rig.object(HiddenRig::kStageId));
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(rig.object(32).sx(), 1);
}

TEST_F(Hint, TheSparkLeadsTheLightOfTheNightAndTheLampWidensIt) {
    playWith(
        R"(<hnt6 button="30" tail="32" ptr="41" vel="1000" x="200" y="600" tm="300"/><hnt10 button="31" ef="40" er="200" tm="300"/>)",
        kNight + oneThing() + R"(</obj><obj id="41" type="flyer" state="end"/>)", R"(anom="2")",
        R"(<nightPars ef="40" eftag="3"/>)");
    // Takes the first drawn batch that carries an effect, so it may be called only after a frame
    // in which the night was drawn.
    const auto light = [&] {
        const auto& batches = media.device.batches;
        return *std::ranges::find_if(batches, [](const auto& batch) { return batch.effect.has_value(); })->effect;
    };
    // The spark starts at `y` 600 once the 200 ms of zoom are over. At `vel` 1000 it has come
    // about 240 to 250 units by 440 ms, which the tolerance of 11 covers, and it needs 500 ms in
    // all to reach the object at `y` 100.
    ask();
    step(440);
    EXPECT_NEAR(object(kShown).y, 350, 11);
    step(300);
    EXPECT_THAT(std::tuple(stateOf(kShown), object(41).x, stateOf(kTimer)), FieldsAre("stop_birth", 200, "pause"));
    EXPECT_EQ(light().light, (GVec2f{200, 100}));
    step(600);
    const float radius = light().lightRadius;
    ask(kOtherButton);
    step(100);
    // The factor is `er` 200 over the effect's `lr` 80, which is 2.5. It holds for the 300 ms of
    // `tm`, after which the old radius is back.
    EXPECT_EQ(light().lightRadius, radius * 2.5);
    step(300);
    EXPECT_EQ(light().lightRadius, radius);
}

// `min` 5 exceeds both `max` and the three objects, yet each object gets exactly one bolt. The
// place 0 belongs to the flyer from the layout, the only one left at the end.
TEST_F(Hint, TheLightningLeavesABoltOnEachObject) {
    playWith(R"(<hnt7 button="30" ptr="41" dt="100" tm="500" min="5" max="2"/>)",
             threeThings() + R"(<obj id="41" type="flyer"/>)");
    ask();
    step(550);
    std::vector<float> places;
    for (const GFlyer* bolt : stage().findByType<GFlyer>())
        places.push_back(bolt->x);
    EXPECT_THAT(places, UnorderedElementsAre(0, 100, 200, 300));
    step(800);
    EXPECT_THAT(std::tuple(stage().findByType<GFlyer>().size(), buttons()), FieldsAre(1, "up up"));
}

// Without `num` the record finds all three objects at once and wins the game. Later requests are
// refused, at first through `hnt_err` and a second later through `errEnd`, for which the test
// borrows the tally of lost games.
TEST_F(Hint, IsRefusedWhenNothingIsLeftAndOfferedAgainInTheNextGame) {
    playWith(R"(<hnt9 button="30"/><errEnd obj="4" st="count"/>)");
    ask();
    step(500);
    EXPECT_THAT(std::tuple(object(kWon).x, buttons()), FieldsAre(1, "disable up"));
    ask();
    EXPECT_EQ(object(kErrors).x, 1);
    step(1000);
    ask();
    EXPECT_EQ(object(kLost).x, 1);
    list().state("init");
    EXPECT_EQ(buttons(), "up up");
}

// A pause that follows the wait must not make the hint available again. Both refusals are counted,
// hence 2 errors.
TEST_F(Hint, IsRefusedAsSoonAsASearchIsLost) {
    playWith(R"(<hnt3 button="30" hint="32" time="500"/>)");
    list().state("wait");
    for (const char* state : {"wait", "pause"}) {
        list().state(state);
        ask();
        step(300);
        EXPECT_EQ(stateOf(kShown), "idle") << state;
    }
    EXPECT_EQ(object(kErrors).x, 2);
}

TEST_F(Hint, SetsOffNoScriptThatAsksForItInPlaceOfAButton) {
    // The machine has "poor" and "buy" only so that a hint that sent it such a state would be
    // noticed.
    playWith(R"(<hnt3 button="50" hint="32" time="500"/>)",
             threeThings() + R"(<obj id="50" type="machine"><st id="idle"/><st id="poor"/><st id="buy"/></obj>)");
    EXPECT_EQ(stateOf(50), "idle");
    ask(50);
    step(2000);
    EXPECT_EQ(stateOf(50), "idle");
}

TEST_F(Hint, HasItsShownObjectTakeAPriceOnceHoweverOftenAScriptAsks) {
    // The shown object starts in "end", so that loading the scene does not already run "beg" and
    // count a price.
    playWith(R"(<hnt3 button="50" hint="51" time="500"/>)", threeThings() + tally(52) + R"(
        <obj id="50" type="machine"><st id="idle"/><st id="ask"><set obj="6" st="start"/></st></obj>
        <obj id="51" type="machine"><st id="end"/><st id="beg"><set obj="52" st="count"/></st></obj>)");
    for (const int given : {1, 2}) {
        // The five requests come within 500 ms while the hint takes about 900, so only the first
        // may start it. The 2000 ms afterwards let it finish before the next round.
        for (int click = 0; click < 5; ++click) {
            object(50).state("ask");
            step(100);
        }
        EXPECT_EQ(object(52).x, given);
        step(2000);
    }
}

// Each record lacks its target: the only object is hidden, the night has been stopped, and no
// letters are vanishing. The shown object must stay "idle", since entering "beg" may be what takes
// a price. The error tally serves as a third button.
TEST_F(Hint, CostsNothingWhenThereIsNothingToActOn) {
    playWith(R"(<hnt2 button="30" hint="32"/><hnt10 button="31" hint="32" ef="40"/><hnt11 button="33" hint="32"/>)",
             kNight + oneThing() + "</obj>", R"(anom="2")", R"(<nightPars ef="40" eftag="3"/>)");
    list().stopAnomaly();
    thing(2).visible = false;
    for (const int button : {kButton, kOtherButton, kErrors}) {
        ask(button);
        step(1000);
        EXPECT_EQ(stateOf(kShown), "idle") << button;
    }
}

// The new game begins while the hint is still at work, and nothing of it may carry over: 2000 ms
// later all three objects are still to be found.
TEST_F(Hint, EndsWithItsGame) {
    playWith(R"(<hnt9 button="30" num="3" btm="100" etm="300"/>)");
    ask();
    step(350);
    list().state("init");
    step(2000);
    EXPECT_THAT(std::tuple(list().roster().objectsToFind().size(), buttons()), FieldsAre(3, "up up"));
}

// In the first round just one object is left for a bomb of two. If it lowered its number to 1 for
// good, the next game would keep 2 of its 3 objects instead of 1.
TEST_F(Hint, ABombThatFoundTheLastObjectFindsAsManyAsEverInTheNextGame) {
    playWith(R"(<hnt9 button="30" num="2"/>)");
    for (int found = 0; found < 2; ++found)
        list().roster().objectsToFind().front()->state("find");
    for (const std::size_t left : {0U, 1U}) {
        ask();
        step(500);
        EXPECT_EQ(list().roster().objectsToFind().size(), left);
        list().state("init");
    }
}

TEST(HintWithALinkedStage, MovesBothAndBringsBothBack) {
    for (const char* record : {R"(<hnt5 time="300"/>)", R"(<hnt9 num="1" wtm="300"/>)"}) {
        SCOPED_TRACE(record);
        HiddenRig rig;
        rig.play(HiddenRig::threeThings() + R"(<obj id="40" type="stg" x="7" drag="1"/>
                     <obj id="6" type="hiddenhint" anim_scene="1000003">)" +
                     record + "</obj>",
                 R"(hint="6")", "", R"(tmRecovery="200" drag="1" link="40" x="0.75" w="3000" h="2000")");
        GStage& stage = rig.object<GStage>(HiddenRig::kStageId);
        GStage& linked = rig.object<GStage>(40);
        const auto look = [&] { return std::tuple(stage.sx(), linked.x, linked.sx(), linked.dragMode()); };
        stage.setScale(2, 2);
        // Both stages are shifted by hand. The linked one goes from 107 to its home at 7, so it is
        // at 57 after half of the 200 ms, and it has to end at 107 again.
        stage.x += 100;
        linked.x += 100;
        rig.object(HiddenRig::kHint).state("start");
        rig.step(100);
        EXPECT_THAT(look(), FieldsAre(1.5, FloatNear(57, 0.01F), 1.5, 0));
        rig.step(200);
        EXPECT_THAT(look(), FieldsAre(1, FloatNear(7, 0.01F), 1, 0));
        rig.step(1000);
        EXPECT_THAT(look(), FieldsAre(2, FloatNear(107, 0.01F), 2, 1));
    }
}

// Writes each parameter as "event.key=value " into one string, so a test can compare names, values
// and order at once.
struct RecordingAnalytics : IGService, IAnalytics {
    void logEvent(const std::string& event, const Parameters& parameters, EventTargets, bool) override {
        for (const auto& [key, value] : parameters)
            text += event + '.' + key + '=' + value + ' ';
    }
    std::string text;
};

TEST_F(Hint, IsReported) {
    // The service is registered before the game is loaded, so earlier events may be in the text
    // too. Therefore only its end is compared.
    const auto& analytics = engine().services.registerService<RecordingAnalytics>();
    playWith(R"(<hnt8 button="30"/>)", threeThings(), R"(flurry="1" N_exp="12")");
    step();
    ask();
    EXPECT_THAT(
        strReplaceAll(analytics.text, "hint_used.", ""),
        EndsWith("T_play=h00_01 location=attic hint_id=pause_timer time_left=1 mode=word anomaly=none N_exp=12 "));
    EXPECT_EQ(engine().options()->getPlayerInt("last_game.nfcnt"), 3);
}

using Anomaly = Hint;

TEST_F(Anomaly, LettersVanishUntilTheHintBringsBackWhatTheListWrote) {
    playWith(R"(<hnt11 button="30"/>)",
             thing(1, R"(txt="ключ")") + thing(2, R"(txt="ключ")") +
                 R"(<obj id="41" type="flyer" fltype="1" state="end"/>)",
             R"(anom="1" same_txt="1")", R"(<hlPars wait="1000" dt="100" min="2" fl="41"/>)");
    // Counts characters, not bytes, because a Cyrillic letter takes two bytes in UTF-8. "ключ x2"
    // without its space gives 6.
    const auto letters = [&] { return decodeUtf8(strReplaceAll(words().front(), " ", "")).size(); };
    step(990);
    EXPECT_EQ(letters(), 6U);
    step();
    EXPECT_EQ(letters(), 5U);
    EXPECT_EQ(stage().findByType<GFlyer>().size(), 2U);
    // One character goes each 100 ms, so 2000 ms would be enough for all of them, but `min` stops
    // the loss at 2. The text must stay valid UTF-8, which it would not if single bytes were
    // removed.
    step(2000);
    EXPECT_EQ(letters(), 2U);
    EXPECT_TRUE(isValidUtf8(words().front()));
    ask();
    step(2000);
    EXPECT_THAT(words(), ElementsAre("ключ x2"));
    EXPECT_EQ(buttons(), "up up");
}

// Each case gives the state of the effect object after the start and after the stop. "idle idle"
// means it was never switched on: the effect has only the tags 3 and 5, so tag 4 finds nothing,
// and neither does a missing group.
TEST(Anomalies, AreSwitchedOnByTheListAndOffByTheHint) {
    const std::tuple<const char*, const char*, int, const char*> cases[] = {
        {R"(anom="2")", R"(<nightPars ef="40" eftag="3"/>)", 40, "awl_beg awl_end"},
        {R"(anom="2")", R"(<nightPars ef="40" eftag="4"/>)", 40, "idle idle"},
        {R"(anom="3")", R"(<colInvPars ef="40" eftags="3, 5"/>)", 40, "awl_beg awl_end"},
        {R"(anom="3")", "", 40, "idle idle"},
        {R"(anom="4")", R"(<smokePars ef="41"/>)", 41, "beg end"}};
    for (const auto& [attributes, group, id, expected] : cases) {
        HiddenRig rig;
        rig.play(kNight + HiddenRig::threeThings() + R"(</obj><obj id="41" type="flyer" state="run"/>)", attributes,
                 group);
        const std::string begun = rig.stateOf(id);
        rig.list().stopAnomaly();
        EXPECT_EQ(begun + ' ' + rig.stateOf(id), expected) << group;
    }
}

TEST_F(Anomaly, SmokeOutlastsAVisitElsewhereInAKeptGame) {
    tableAttributes = R"(memo="1")";
    // The machine with id 32 plays the smoke here. Stopped after the first visit, it must not be
    // switched on again by the second.
    playWith("", thing(1, R"(txtID="1" memo="1")"), R"(anom="4" memo="1")", R"(<smokePars ef="32"/>)");
    for (const char* smoke : {"beg", "idle"}) {
        ASSERT_TRUE(revisit(*this));
        EXPECT_EQ(stateOf(kShown), smoke);
        list().stopAnomaly();
    }
}

// Home for a mirrored stage is a horizontal scale of -1. A hint that took it to plain 1 would turn
// the picture over in front of the player.
TEST_F(Anomaly, AMirroredSceneStaysMirroredThroughAHint) {
    playWith(R"(<hnt5 button="30"/>)", threeThings(), R"(invProb="100")");
    list().state("invert");
    ask();
    step(300);
    EXPECT_THAT(std::tuple(stage().sx(), stage().sy(), stateOf(kList)), FieldsAre(-1, 1, "run"));
}

} // namespace
} // namespace tessarine::viewer
