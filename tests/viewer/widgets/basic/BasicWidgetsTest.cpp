/*
 * Loads small scenes from markup, works them with a pointer, with time and with states as a script
 * would, and checks how buttons, checkboxes, images and texts look, sound and act. Pictures and
 * settings that the markup depends on are given to the rig before the load. A test then presses,
 * releases or sends a state, moves the clock on by a step in milliseconds, and reads the state,
 * the opacity or what was drawn. In many tests the steps build on each other, so their order
 * matters.
 */
#include "common/files/Paths.h"
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/opengl/OffscreenGl.h"
#include "tests/support/viewer/Revisit.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/GCheckBox.h"
#include "viewer/widgets/basic/text/GText.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

TEST(GButton, TakesItsPriceOnceUntilItsScreenComes) {
    SceneRig rig(
        formatText(R"(<obj id="1" type="button" w="20" h="20" scr="%d" delay="500"><nst obj="2" st="count"/></obj>)",
                   SceneRig::kOtherScreenId) +
        SceneRig::tally(2));
    // The three clicks take 450 ms with their pauses and so all fall within the delay of 500. The
    // tally counts in its x, where only the first may show. The 100 ms after that pass the delay
    // and let the screen change.
    for (int click = 0; click < 3; ++click) {
        rig.click(5, 5);
        rig.step(150);
    }
    EXPECT_EQ(rig.object(2).x, 1);
    rig.step(100);
    ASSERT_TRUE(rig.settle());
    EXPECT_EQ(rig.screenId(), SceneRig::kOtherScreenId);
}

TEST(GButton, AClickShowsItsLooksAndRunsItsActions) {
    SceneRig rig;
    // The pictures are there before the load, since the markup refers to them.
    for (const int image : {1, 2})
        rig.media.addImage(image, 50, 50);
    rig.load(R"(<obj id="1" type="button" res="1" rdn="2" sd="2" sdn="4" sup="5" exit="1">
        <chg obj="2" par="x" val="70"/><nst obj="1" st="close"/><url link="https://example.org/a"/>
        <mail to="a@example.org" subj="x&amp;y"/></obj><obj id="2" type="image" y="200" w="9" h="9"/>)");
    rig.press(10, 10);
    rig.step();
    EXPECT_EQ(rig.media.drawnImages().at(0).clip, 2);
    // The picture is 50 wide and sd is 2, so it is drawn 100 wide while pressed.
    EXPECT_EQ(rig.media.drawnImages().at(0).bounds.w, 100);
    // The press has changed the look, but the actions wait for the release.
    EXPECT_EQ(rig.host.exitCode, std::nullopt);
    rig.release(10, 10);
    EXPECT_EQ(rig.object(2).x, 70);
    EXPECT_THAT(rig.media.sounds.playedIds(), ElementsAre(4, 5));
    // The ampersand is escaped for XML in the markup. In the link it becomes %26, as a bare one
    // would end the subject there.
    EXPECT_THAT(rig.host.openedUrls, ElementsAre("https://example.org/a", "mailto:a@example.org?subject=x%26y&body="));
    EXPECT_EQ(rig.host.exitCode, 0);
    // The image was moved to x 70, so this click lands on it and beside the closed button.
    rig.click(72, 202);
    EXPECT_EQ(rig.stateOf(1), "end") << "a press elsewhere must not bring it back";
}

TEST(GButton, RunsAsOftenAsItsParametersSay) {
    const std::tuple<const char*, float, int> cases[] = {{"", 10, 1},
                                                         {"", 90, 0},
                                                         {R"(rept="200")", 10, 3},
                                                         {R"(rept="200")", 90, 3},
                                                         {R"(state="disable" tpR="1")", 10, 0},
                                                         {R"(passClk="1")", 10, 0},
                                                         {R"(tmBeg="5000")", 10, 0}};
    // With rept 200 the button runs at the press and again after 200 and 400 of the 500 ms it is
    // held: 3 times. Where it is released then no longer matters. Without rept the release
    // decides: at x 10 it is on the button and counts, at x 90 it is beside it and does not.
    for (const auto& [attributes, releaseX, runs] : cases) {
        SceneRig rig(std::string(R"(<obj id="1" type="button" w="50" h="50" )") + attributes + "/>");
        rig.press(10, 10);
        rig.step(250);
        rig.dragTo(11, 10);
        rig.step(250);
        rig.release(releaseX, 10);
        rig.step(500);
        EXPECT_EQ(rig.object<GButton>(1).runCount(), runs) << attributes;
    }
}

TEST(GButton, RepeatsNothingOnceItsWindowHasFadedOut) {
    SceneRig rig(R"(<obj id="3" type="image"><obj id="1" type="button" w="20" h="20" rept="100"/></obj>)");
    const auto& button = rig.object<GButton>(1);
    rig.press(5, 5);
    rig.step(150);
    // By now it has run at the press and after 100 ms. The pointer stays down, so nothing but the
    // faded parent can stop it.
    const int runs = button.runCount();
    EXPECT_GT(runs, 1);
    rig.object(3).setAlpha(0);
    rig.step(1000);
    EXPECT_EQ(button.runCount(), runs);
}

TEST(GButton, RepeatsNothingAfterAPause) {
    SceneRig rig(R"(<obj id="1" type="button" w="50" h="50" rept="200"/>)");
    rig.press(10, 10);
    rig.game().onPause();
    // The release comes during the pause. If it were lost, the button would go on repeating after
    // the game resumes.
    rig.release(10, 10);
    rig.game().onResume(false);
    rig.step(1000);
    EXPECT_EQ(rig.object<GButton>(1).runCount(), 1);
}

TEST(GButton, GrowsUnderThePointerAlsoWithoutAPressedScaleOrMirrored) {
    for (const int side : {1, -1}) {
        SceneRig rig;
        rig.game().player().settings.mouseOver = true;
        rig.load(formatText(R"(<obj id="1" type="button" x="100" w="50" h="50" sx="%d" sy="2" so="1.5"/>)", side));
        // A button mirrored by sx -1 reaches from x 100 to the left, so the pointer goes to 90
        // instead of 110.
        const auto x = static_cast<float>(100 + 10 * side);
        // Multiplying by side takes the mirroring out again, so one expectation fits both.
        const auto scale = [&] { return std::pair(rig.object(1).sx() * static_cast<float>(side), rig.object(1).sy()); };
        rig.game().onMouseHover({{x, 10}});
        // so replaces both scales, though sy is 2 in the markup. The press brings back 1 and 2, as
        // there is no sd.
        EXPECT_EQ(scale(), std::pair(1.5F, 1.5F)) << side;
        rig.press(x, 10);
        EXPECT_EQ(scale(), std::pair(1.0F, 2.0F)) << side;
    }
}

TEST(GButton, LooksPlainAgainOnceThePointerIsOnADisabledOne) {
    SceneRig rig;
    rig.game().player().settings.mouseOver = true;
    rig.load(
        R"(<obj id="1" type="button" w="50" h="50"/><obj id="2" type="button" x="50" w="50" h="50" state="disable"/>)");
    // The second round needs the first: the pointer moves from the one button straight onto the
    // disabled one, without a moment over empty ground.
    for (const auto& [x, state] : {std::pair(10, "ov"), {60, "up"}}) {
        rig.game().onMouseHover({{static_cast<float>(x), 10}});
        EXPECT_EQ(rig.stateOf(1), state);
    }
}

TEST(GButton, TakesAClickOnItsRimHoweverItLooksWhilePressed) {
    for (const char* type : {R"(type="button" rdn="2")", R"(type="button" sd="0.9")",
                             R"(type="button" tpR="1" rdn="2")", R"(type="checkbox" rdn1="2")"}) {
        SceneRig rig;
        rig.media.addImage(1, 100, 60);
        rig.media.addImage(2, 100, 60, {.py = -5});
        rig.load(formatText(R"(<obj id="1" %s res="1" res1="1" res2="1"><nst obj="2" st="count"/>
                     <nstOn obj="2" st="count"/></obj>)",
                            type) +
                 SceneRig::tally(2));
        // The click is at the very corner of the 100 by 60 picture. Scaled by 0.9 it is only 90
        // wide and no longer reaches x 98, and the other pressed picture is shifted. The release
        // must count nevertheless.
        rig.click(98, 2);
        rig.step(300);
        EXPECT_EQ(rig.object(2).x, 1) << type;
    }
}

TEST(GButton, KeepsWhatAScriptHasSetWhenThePointerLeavesOrThePauseEnds) {
    for (const char* pause : {"0", "100"}) {
        for (const float alpha : {0.0F, 0.5F}) {
            SceneRig rig(
                formatText(R"(<obj id="1" type="button" w="50" h="50" so="1.5" dis_al="0.7" tmPause="%s"/>)", pause));
            rig.game().player().settings.mouseOver = true;
            GObject& button = rig.object(1);
            rig.step(50);
            rig.game().onMouseHover({{10, 10}});
            rig.click(10, 10);
            // Set while the pointer is still on the button and, with tmPause 100, during the
            // pause. The end of the hover would otherwise put its own scale back, and the end of
            // the pause its own opacity.
            button.giveParam("al", std::to_string(alpha));
            button.giveParam("sx", "2");
            rig.game().onMouseHover({{500, 500}});
            // Longer than the pause of 100, so both have ended.
            rig.step(200);
            EXPECT_EQ(rig.stateOf(1), "up");
            EXPECT_EQ(std::pair(button.alpha(), button.sx()), std::pair(alpha, 2.0F)) << pause;
            button.state("open");
            rig.step(50);
            // open leaves 0.5 as it is, but turns 0 into 1, since it has to show the button.
            EXPECT_EQ(button.alpha(), alpha > 0 ? alpha : 1) << "a script can show it again";
        }
    }
}

TEST(Widgets, KeepTheOpacityThatAScriptHasSet) {
    const std::pair<const char*, std::vector<const char*>> cases[] = {
        {R"(type="button" dis_al="0.7")", {"disable", "up"}},
        {R"(type="button" dis_al="0.7")", {"disable", "pause"}},
        {R"(type="button")", {"disable"}},
        {R"(type="text" txt="a#b")", {"next"}},
        {R"(type="text" txt="a")", {"end", "wait"}},
        {R"(type="timer" state="run")", {"pause", "run"}},
        {R"(type="counter")", {"open"}}};
    for (const auto& [object, states] : cases) {
        SceneRig rig(formatText(R"(<obj id="1" %s/>)", object));
        rig.step(50);
        // Set after the first step, when the object has settled, as a script would. Neither dis_al
        // nor a change of state may win over it.
        rig.object(1).giveParam("al", "0.5");
        for (const char* state : states) {
            rig.object(1).state(state);
            rig.step(50);
        }
        EXPECT_EQ(rig.object(1).alpha(), 0.5F) << object;
    }
}

TEST(Widgets, AreShownByOpenHoweverLongAgoAScriptHasSetTheirOpacityTo0) {
    // Has nothing to do with the opacity, and yet init sets the object up anew. That must not
    // bring back the al of the markup.
    const auto setAnything = [](SceneRig& rig) {
        rig.object(1).giveParam("fs", "19");
        rig.object(1).init();
    };
    const auto comeBack = [](SceneRig& rig) { ASSERT_TRUE(revisit(rig)); };
    for (const char* attributes : {R"(type="button")", R"(type="text" txt="a")", R"(type="counter")", R"(type="timer")",
                                   R"(type="timer" state="open")"}) {
        // The plus turns both lambdas into plain function pointers. Without it they would be of
        // two types and could not stand in one list.
        for (void (*happen)(SceneRig&) : {+setAnything, +comeBack}) {
            SceneRig rig(formatText(R"(<obj id="1" al="0.5" %s/>)", attributes));
            rig.step(50);
            rig.object(1).giveParam("al", "0");
            // In the first round the object stays hidden until open shows it with the 0.5 of its
            // markup. In the second it must stay shown, so the old 0 has to be forgotten by then.
            for (const float alpha : {0.0F, 0.5F}) {
                happen(rig);
                rig.step(50);
                EXPECT_EQ(rig.object(1).alpha(), alpha) << attributes;
                rig.object(1).state("open");
                rig.step(50);
                EXPECT_EQ(rig.object(1).alpha(), 0.5F) << attributes;
            }
        }
    }
}

TEST(GText, StaysHiddenByOpacity0WhenItGetsAnotherText) {
    SceneRig rig(R"(<obj id="1" type="text" txt="a"/>)");
    // Opened before the opacity is set, so this open must not count as one that shows the text
    // later.
    rig.object(1).state("open");
    rig.object(1).giveParam("al", "0");
    rig.object(1).init();
    rig.object<GText>(1).setText("b");
    rig.step(500);
    EXPECT_EQ(rig.object(1).alpha(), 0);
}

TEST(Widgets, ShowNoFrameWithOpacity0) {
    // With opacity 1 the frame has to be drawn. Without that round the test would also pass if no
    // frame were ever drawn.
    for (const int opacity : {1, 0}) {
        const std::string look = formatText(R"(al="%d" w="90" h="20" frame="ff0000ff")", opacity);
        for (const char* type : {"button", "checkbox", "progress", "slider"}) {
            const SceneRig rig(formatText(R"(<obj id="1" type="%s" plain="1" tp="1" %s/>)", type, look.c_str()));
            EXPECT_EQ(rig.media.device.primitives.empty(), opacity == 0) << type;
        }
        // The scene itself takes the same attributes and follows the same rule.
        SceneRig scene;
        scene.load("", look);
        EXPECT_EQ(scene.media.device.primitives.empty(), opacity == 0);
    }
}

TEST(GButton, IsShownByNothingButOpenWhenItsOpacityIs0) {
    for (const char* attributes : {R"(dis_al="0.5")", ""}) {
        // 50 ms after close the fade of 500 is still going on, so this also shows that it begins
        // at 0 and not at full opacity.
        SceneRig rig(formatText(R"(<obj id="1" type="button" tmPause="20" tmCls="500" %s/>)", attributes));
        rig.step(50);
        rig.object(1).giveParam("al", "0");
        for (const char* state : {"disable", "up", "disable", "pause", "close"}) {
            rig.object(1).state(state);
            rig.step(50);
            EXPECT_EQ(rig.object(1).alpha(), 0) << attributes << state;
        }
    }
}

TEST(GButton, ShowsALockOverAnAreaToClickThatIsDisabled) {
    // Here the 0 comes from the markup and not from a script, so dis_al applies: the area is
    // invisible while it can be clicked and shows its picture while it is disabled.
    SceneRig rig(R"(<obj id="1" type="button" al="0" dis_al="1" state="disable"/>)");
    rig.step(50);
    EXPECT_EQ(rig.object(1).alpha(), 1);
    rig.object(1).state("up");
    EXPECT_EQ(rig.object(1).alpha(), 0);
}

TEST(GText, StaysHiddenAsItClosesWhenAScriptHasSetItsOpacityTo0) {
    SceneRig rig(R"(<obj id="1" type="text" txt="a" tmCls="500"/>)");
    rig.step(50);
    rig.object(1).giveParam("al", "0");
    rig.object(1).state("close");
    // 50 of the 500 ms have passed, so the text is still fading and would be seen if the fade
    // began at its usual opacity.
    rig.step(50);
    EXPECT_EQ(rig.object(1).alpha(), 0);
}

TEST(GButton, WithoutAPictureTheLabelStandsInTheMiddle) {
    const SceneRig rig(R"(<obj id="1" type="button" w="200" h="40" txt="Tomorrow"/>)");
    // Eight letters of 8 are 64 wide, and 68 + 32 is the middle of 200. 20 is half the height.
    EXPECT_EQ(rig.drawnTexts(), "Tomorrow@68,20");
}

TEST(GButton, FadesInAndOut) {
    SceneRig rig(R"(<obj id="1" type="button" al="0.8" tmBeg="100" tmOpn="100" tmCls="200"/>)");
    // 100 ms of waiting and half of the opening have passed, so the opacity is half of 0.8.
    rig.step(150);
    EXPECT_FLOAT_EQ(rig.object(1).alpha(), 0.4F);
    rig.step(50);
    rig.object(1).state("close");
    // 150 of the 200 ms are over, which leaves a quarter of 0.8.
    rig.step(150);
    EXPECT_FLOAT_EQ(rig.object(1).alpha(), 0.2F);
    EXPECT_EQ(rig.object(1).state("fly"), -1);
    // An empty name is refused like an unknown one, and the log calls it NULL.
    EXPECT_EQ(rig.object(1).state(""), -1);
    EXPECT_THAT(rig.log.text,
                AllOf(HasSubstr("GButton::state: no state: fly"), HasSubstr("GButton::state: no state: NULL")));
}

TEST(GButton, APressDuringAFadeLeavesItWholeOrGone) {
    SceneRig rig(R"(<obj id="1" type="button" w="50" h="50" tmOpn="100" tmCls="100"><nst obj="1" st="close"/></obj>)");
    rig.step(50);
    rig.press(300, 300);
    rig.release(10, 10);
    EXPECT_EQ(rig.object<GButton>(1).runCount(), 0) << "it has come under a held pointer";
    rig.press(10, 10);
    // 50 of the 100 ms of opening have passed, but the press makes the button whole at once.
    EXPECT_EQ(rig.object(1).alpha(), 1);
    rig.release(10, 10);
    rig.step(50);
    // The release before has run the button, whose action closes it. This click meets it halfway
    // through closing, so it must neither stop that nor run the button again: the count stays 1.
    rig.click(10, 10);
    rig.step(50);
    EXPECT_EQ(rig.stateOf(1), "end");
    EXPECT_EQ(rig.object<GButton>(1).runCount(), 1);
}

TEST(GCheckBox, InAGroupBoxTurnsTheOthersOff) {
    SceneRig rig(R"(<obj id="9" type="machine" y="99" k="1"><st id="a"/><st id="off"/></obj><obj id="1" type="groupbox">
        <obj id="2" type="checkbox" w="20" h="20"><onIf obj="9" par="k" val="1"/><nstOff obj="9" st="off"/></obj>
        <obj id="3" type="checkbox" x="50" w="20" h="20"/></obj>)");
    // On from the start, since the machine's k is 1 as onIf asks.
    EXPECT_TRUE(rig.object<GCheckBox>(2).isOn());
    rig.click(55, 5);
    // The three states are joined: the first box is off, the clicked one is on, and the machine
    // was sent to off by the first box as it went out.
    EXPECT_EQ(rig.stateOf(2) + rig.stateOf(3) + rig.stateOf(9), "offonoff");
    // A click on the box that is on turns it off, so a group may have none on.
    rig.click(55, 5);
    EXPECT_FALSE(rig.object<GCheckBox>(3).isOn());
}

TEST(GCheckBox, TakesWhatWasNeverSetAsZeroInItsConditions) {
    // Nothing sets p.hints. It is compared as a number, which is why 0.00 fits too, while a word
    // does not.
    for (const auto& [value, isOn] : {std::pair{"0", true}, {"0.00", true}, {"1", false}, {"no", false}}) {
        SceneRig rig(formatText(R"(<obj id="1" type="options"/>
            <obj id="2" type="checkbox"><onIf obj="1" par="p.hints" val="%s"/></obj>)",
                                value));
        EXPECT_EQ(rig.object<GCheckBox>(2).isOn(), isOn) << value;
    }
}

TEST(GCheckBox, HasALabelLikeAButtonsWhateverIsDrawnBefore) {
    SceneRig rig(R"(<obj id="1" type="text" txt="Title" fn="2" fs="60"/>
        <obj id="2" type="checkbox" txt="Music" w="20" h="20"/><obj id="3" type="button" txt="Save" w="90" h="20"/>)");
    const auto drawn = rig.media.fonts.drawn();
    // The title comes first, with a font and a size of its own. The checkbox is drawn right after
    // it and must not take them over, so it is held against the button.
    ASSERT_EQ(drawn.size(), 3U);
    EXPECT_EQ(drawn[1].size, drawn[2].size);
    EXPECT_EQ(drawn[1].font, drawn[2].font);
}

TEST(GCheckBox, IsOnForScriptsAlsoUnderThePointer) {
    SceneRig rig(R"(<obj id="1" type="checkbox" w="20" h="20"/>)");
    // The box starts off, so the first round turns it on and the second off again. While the
    // pointer is down it is in neither state.
    for (const char* value : {"on", "off"}) {
        rig.press(5, 5);
        EXPECT_FALSE(rig.object(1).isState(value));
        rig.release(5, 5);
        // x 6 is still on the box and x 50 beside it. Its own state may have another name under
        // the pointer, but isState has to answer the same.
        for (const float x : {6.0F, 50.0F}) {
            rig.dragTo(x, 5);
            EXPECT_TRUE(rig.object(1).isState(value)) << x << rig.stateOf(1);
        }
    }
}

TEST(GCheckBox, KeepsThePlayersChoiceWhenAnotherParameterIsSet) {
    SceneRig rig(R"(<obj id="1" type="checkbox" w="20" h="20" state="off"/>
        <obj id="2" type="button"><chg obj="1" par="txt" val="Music"/></obj>
        <obj id="3" type="button"><chg obj="1" par="state" val="off"/></obj>)");
    // The player turns on what the markup has as off. Setting txt must not apply that old state
    // again, but setting state itself must.
    rig.click(5, 5);
    rig.object<GButton>(2).run();
    EXPECT_TRUE(rig.object(1).isState("on"));
    rig.object<GButton>(3).run();
    EXPECT_TRUE(rig.object(1).isState("off"));
}

TEST(GCheckBox, LooksHoveredUnderThePointerAndIgnoresItWhenToldTo) {
    for (const bool ignores : {false, true}) {
        SceneRig rig;
        // Hovering has to be allowed by the player's settings, or no picture would change.
        rig.game().player().settings.mouseOver = true;
        for (int image = 1; image <= 4; ++image)
            rig.media.addImage(image, 40, 40);
        rig.load(formatText(R"(<obj id="1" type="checkbox" res1="1" rov1="2" res2="3" rov2="4" sov="7" passClk="%d"/>)",
                            ignores));
        const auto look = [&](float pointer) {
            // The pointer is moved before the frame is drawn, so the picture read below is the one
            // for this position.
            rig.game().onMouseHover({{pointer, 10}});
            rig.step();
            return rig.media.drawnImages().at(0).clip;
        };
        EXPECT_EQ(look(10), ignores ? 1 : 2);
        EXPECT_THAT(rig.media.sounds.playedIds(), SizeIs(ignores ? 0 : 1));
        rig.click(10, 10);
        // One pixel further than before, so the pointer really moves after the click.
        EXPECT_EQ(look(11), ignores ? 1 : 4);
        // x 90 is beside the 40 wide picture, so the plain look of a box that is on comes back.
        EXPECT_EQ(look(90), ignores ? 1 : 3);
        EXPECT_EQ(rig.object(1).isState("on"), !ignores);
    }
}

TEST(GImage, TilesAndStretchesOverItsBox) {
    SceneRig rig;
    rig.media.addImage(1, 30, 20);
    rig.media.addImage(2, 0, 0);
    rig.load(
        R"(<obj id="1" type="image" res="1" tile="1" w="100" h="50"/><obj id="2" type="image" res="1" tile="2" w="90" h="80"/>
                <obj id="3" type="image" res="2" tile="1" w="100" h="50"/>)");
    const std::vector<DrawnQuad> quads = rig.media.drawnImages();
    // Tiles of 30 by 20 need 4 columns and 3 rows for 100 by 50, which makes 12. The stretched
    // image adds one, and the picture without a size none.
    ASSERT_EQ(quads.size(), 13U);
    // The last tile is cut to what is left of the box: 100 - 90 and 50 - 40.
    EXPECT_EQ(quads[11].bounds, (GRectf{90, 40, 10, 10}));
    EXPECT_EQ(quads[12].bounds, (GRectf{0, 0, 90, 80}));
    EXPECT_TRUE(rig.object(1).hitTest({95, 45}));
    EXPECT_FALSE(rig.object(1).hitTest({105, 45}));
    EXPECT_TRUE(rig.object(2).hitTest({89, 79}));
    // Where nothing can be drawn, nothing is hit, in spite of the box in the markup.
    EXPECT_FALSE(rig.object(3).hitTest({5, 5}));
}

TEST(GImage, IsDrawnAndHitOnItsOwnCorners) {
    SceneRig rig;
    rig.media.addImage(1, 30, 20);
    rig.load(R"(<obj id="1" type="image" res="1" useVertex="1" vertex_x1="50" vertex_y1="0" vertex_x2="0" vertex_y2="50"
                vertex_x3="50" vertex_y3="100" vertex_x4="100" vertex_y4="50"/>)");
    EXPECT_EQ(rig.media.drawnImages().at(0).bounds, (GRectf{0, 0, 100, 100}));
    // The corners form a diamond around (50, 50). (50, 90) lies within it. (10, 10) lies in the
    // bounding box, but outside the diamond.
    EXPECT_TRUE(rig.object(1).hitTest({50, 90}));
    EXPECT_FALSE(rig.object(1).hitTest({10, 10}));
}

TEST(GImage, AFixedScaleIsHitWhereItIsDrawn) {
    SceneRig rig;
    rig.media.addImage(1, 30, 20);
    rig.load(
        R"(<obj id="1" type="image" sx="2" sy="2"><obj id="2" type="image" res="1" sx="3" fsx="1" fsy="1"/></obj>)");
    // The picture keeps its own 30. With its scale and its parent's it would be 30 * 3 * 2 = 180
    // wide.
    EXPECT_FLOAT_EQ(rig.media.drawnImages().at(0).bounds.w, 30);
    EXPECT_FLOAT_EQ(rig.object(2).screenToLocal({30, 20}).x, 30);
}

TEST(GText, BreaksAndAlignsItsWords) {
    // At size 20 a letter is 10 wide. "ab cd" takes 50 of 100, so it begins at 25. A bar breaks
    // the line, an underscore is a blank within a word, and # ends the page. A word that is too
    // long gets a line of its own and is not split. Ten ideographs would fit, but the tenth goes
    // down with the full stop, which may not begin a line. On the path from 10 to 90 three letters
    // are centred on 10, 50 and 90, so they start 5 before.
    const std::pair<const char*, const char*> cases[] = {
        {R"(txt="ab cd")", "ab@25,50 cd@55,50"},
        {R"(txt="ab|c_d|" ha="r" va="t")", "ab@80,20 c d@70,40"},
        {R"(txt="ab#cd#" ha="l")", "ab@0,50"},
        {R"(txt="a waytoolongword b" ha="l" va="t" dx="5" skip="2")", "a@5,20 waytoolongword@5,42 b@5,64"},
        {R"(txt="一二三四五六七八九十。一 二" ha="l" va="t")", "一二三四五六七八九@0,20 十。一@0,40 二@40,40"},
        // Two letters that would be drawn as one if they met.
        {R"(w="20" txt="ا ل" ha="l" va="t")", "ﺍ@0,20 ﻝ@0,40"},
        {R"(txt="x" spl="10,30,90,30")", "x@5,30"},
        {R"(txt="xyz" spl="10,30,90,30" tmLt="5")", "x@5,30 y@45,30 z@85,30"},
    };
    for (const auto& [attributes, expected] : cases) {
        SceneRig rig(std::string(R"(<obj id="1" type="text" w="100" h="100" fs="20" )") + attributes + "/>");
        // Enough for the slowest case, in which three letters are typed at 5 ms each.
        rig.step(30);
        EXPECT_EQ(rig.drawnTexts(), expected) << attributes;
    }
}

TEST(GText, SetsArabicAndHebrewAsTheyAreRead) {
    constexpr const char* kDrawn = "ﻦﻣ@30,20 10@0,20 ﻰﻟﺇ@30,40 20@0,40 Jo@0,60 (Al)@30,60";
    // In the Arabic lines the word read first stands on the right, at 30, and the number after it
    // at 0, with its digits in their usual order. The Latin line keeps its order. In the last case
    // the brackets must still enclose their letter after the turn.
    const std::pair<const char*, const char*> cases[] = {
        {"من 10 إلى 20|Jo (Al)", kDrawn},
        // As the texts base keeps it for players that cannot order it.
        {"Jo (Al)|20 ﻰﻟﺇ 10 ﻦﻣ", kDrawn},
        {"אב (ג)", "בא@40,20 (ג)@0,20"},
    };
    for (const auto& [text, expected] : cases) {
        SceneRig rig(std::string(R"(<obj id="1" type="text" w="80" h="100" fs="20" ha="l" va="t" txt=")") + text +
                     R"("/>)");
        rig.step(30);
        EXPECT_EQ(rig.drawnTexts(), expected) << text;
    }
}

/// The widths of the blanks beside and between the words, from the screen's left edge to its right.
std::vector<int> blanksAround(const Bitmap& frame) {
    // Narrower gaps lie between the letters of a word and are passed over.
    constexpr int kWidestInAWord = 12;
    std::vector<int> blanks;
    int start = 0;
    for (int x = 0; x <= frame.width; ++x) {
        // The column behind the last one counts as ink, so the blank at the right edge is closed
        // and noted too. As isInk is then true already, no pixel is read outside the frame.
        bool isInk = x == frame.width;
        for (int y = 0; y < frame.height; ++y)
            isInk = isInk || colorAt(frame, x, y).r > 128;
        if (isInk && x - start > kWidestInAWord)
            blanks.push_back(x - start);
        // The next blank can begin right after the last column with ink.
        start = isInk ? x + 1 : start;
    }
    return blanks;
}

TEST(GText, KernedWordsStandAndAlignAsTheyAreDrawn) {
    if (!OffscreenGl::isAvailable())
        GTEST_SKIP() << OffscreenGl::kAbsence;
    const auto blanksOf = [](const std::string& object) {
        SceneRig rig(Drawing::RealPixels);
        // The tag is left open, so each case adds its own attributes, closes the tag and may put
        // children inside.
        rig.load(R"(<obj id="1" x="50" w="700" h="60" fs="40" fc1="ffffffff" fc2="ffffffff" )" + object + "</obj>");
        rig.step(160);
        const std::vector<int> blanks = blanksAround(rig.screenshot());
        // Blank 0 is the left margin, and 1 and 2 are the gaps before each To. The letters of To
        // are drawn closer together than their widths say. If the words were placed by the plain
        // widths, the second gap would come out wider than the first.
        EXPECT_NEAR(blanks.at(1), blanks.at(2), 1) << object;
        return blanks;
    };
    const std::vector<int> centred = blanksOf(R"(type="text" txt="o To To">)");
    EXPECT_NEAR(centred.front(), centred.back(), 1);
    // The left margin of the one and the right margin of the other must match, which holds only if
    // the drawn width is used for aligning as well.
    EXPECT_NEAR(blanksOf(R"(type="text" txt="o To To" ha="l">)").front(),
                blanksOf(R"(type="text" txt="o To To" ha="r">)").back(), 1);
    blanksOf(R"(type="text" txt="o To To" tmLt="100" light="2">)");
    blanksOf(R"(type="text" txt="אב o To To">)");
    blanksOf(R"(type="table" cols="1" rows="1" cShw="1" rShw="1"><cell txt="o To To"/>)");
    // Two margins and two gaps. A caret standing apart from the last letter would add a fifth
    // blank.
    EXPECT_EQ(blanksOf(R"(type="edit" fc_n="ffffff" bc_n="0" txt="o To To">)").size(), 4U)
        << "the caret stands behind the last letter";
}

TEST(GText, TypesByLettersTurnsPagesAndCloses) {
    SceneRig rig(R"(<obj id="1" type="text" w="100" fs="20" ha="l" va="t" txt="да#no" tmLt="100" light="2" auto="1">
        <voice id="7"/><voice id="8"/></obj>)");
    rig.step(50);
    // Each of these letters is two bytes long in UTF-8, but is typed and placed as one that is 10
    // wide.
    EXPECT_EQ(rig.drawnTexts(), "д@0,20 а@10,20");
    rig.step(250);
    EXPECT_EQ(rig.object<GText>(1).currentPage(), 1);
    rig.step(500);
    EXPECT_EQ(rig.stateOf(1), "wait") << "the voice is still speaking";
    // With the voice silent, nothing keeps the last page open.
    rig.media.sounds.stopSoundById(8);
    rig.step(30);
    EXPECT_EQ(rig.stateOf(1), "end");
}

TEST(GText, TurnsItsPagesAgainWhenItStartsAnew) {
    SceneRig rig(R"(<obj id="1" type="text" txt="a#b" auto="1" state="beg"/>)");
    // Once a script has turned a page, auto no longer acts: the text waits on its last page. start
    // begins anew and gives the pages back to auto.
    rig.object(1).state("next");
    rig.step(500);
    EXPECT_EQ(rig.stateOf(1), "wait");
    rig.object(1).state("start");
    rig.step(500);
    EXPECT_EQ(rig.stateOf(1), "end");
}

TEST(GText, TurnsNoPageInAWindowThatHasYetToOpen) {
    for (const char* time : {"0", "3000"}) {
        SceneRig rig(formatText(R"(<obj id="2" type="mwindow" iswindow="1" al="0">
            <obj id="1" type="text" txt="a#b" auto="1" tmSn="%s"/></obj>)",
                                time));
        // Much longer than both pages would take. The time for reading must not run while the
        // window is invisible, either with the automatic time or with 3000 ms for a page.
        rig.step(10'000);
        EXPECT_EQ(rig.object<GText>(1).currentPage(), 0) << time;
        rig.object(2).setAlpha(1);
        // Two pages of 3000 ms end within this time.
        rig.step(7000);
        EXPECT_EQ(rig.stateOf(1), "end") << time;
    }
}

TEST(GText, OnlyThePageThatIsSeenSpeaks) {
    SceneRig rig(R"(<obj id="1" type="text" txt="a#b#c" state="beg"><voice id="7"/><voice id="8"/></obj>)");
    rig.step(50);
    // The third page has no voice, so going to the last one must silence the second. Going back
    // lets the second speak again.
    const std::pair<const char*, std::vector<int>> pages[] = {
        {"first", {7}}, {"next", {8}}, {"prev", {7}}, {"last", {}}, {"prev", {8}}};
    for (const auto& [state, voices] : pages) {
        rig.object(1).state(state);
        EXPECT_EQ(rig.media.sounds.heard(), voices) << state;
    }
    // A hidden stage silences the page, and showing it again brings its voice back. The number of
    // voices heard is then 0 or 1, just as isVisible.
    for (const bool isVisible : {false, true}) {
        rig.object(SceneRig::kStageId).visible = isVisible;
        rig.step();
        EXPECT_EQ(rig.media.sounds.heard().size(), isVisible);
    }
    rig.object<GText>(1).setText("d");
    EXPECT_THAT(rig.media.sounds.heard(), IsEmpty());
}

TEST(GText, SpeaksNoVoiceOfTheTextBefore) {
    const TemporaryFolder folder;
    GameConfig config;
    Random random;
    // Declared before the rig, so it outlives it: the engine only holds a pointer to it.
    GResTxt texts(config, random);
    ASSERT_TRUE(texts.load(pathToUtf8(folder.write("text.xml", R"(<p iid="2"><ts>
        <t iid="0"><l n="en" r="7,8"><c v="a#b"/></l></t><t iid="1"><l n="en"><c v="c#d"/></l></t></ts></p>)"))));
    SceneRig rig(R"(<obj id="1" type="text" state="beg"/>)");
    rig.engine().texts = &texts;
    // The second page of the first text speaks with voice 8. The second text has no voices, so on
    // its second page the 8 must not be heard again.
    for (const auto& [row, voices] : {std::pair{0, std::vector{8}}, {1, {}}}) {
        rig.object<GText>(1).setTextId(row);
        rig.step(50);
        rig.object(1).state("next");
        EXPECT_EQ(rig.media.sounds.heard(), voices) << row;
    }
}

TEST(GText, IsReadAloudOnlyOnItsScreenAndWhileItsWindowHasNotFadedOut) {
    SceneRig rig(R"(<obj id="2" type="image"><obj id="1" type="text" txt="a" state="beg"><voice id="7"/></obj></obj>)");
    rig.step(50);
    // The opacity is also the number of voices to be heard. The last 1 checks that the voice comes
    // back with the window.
    for (const std::size_t opacity : {1, 0, 1}) {
        rig.object(2).setAlpha(static_cast<float>(opacity));
        rig.step(50);
        EXPECT_EQ(rig.media.sounds.heard().size(), opacity);
    }
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    // Asked to renew its sound while another screen is shown, the text must keep quiet.
    rig.object(1).state("update_snd");
    rig.step(50);
    EXPECT_TRUE(rig.media.sounds.heard().empty());
}

TEST(GText, APageWhoseVoiceIsNotHeardCanBeRead) {
    // The first page of a text that a script brings up is silent.
    for (const std::string first : {"beg", "end"}) {
        SceneRig rig(R"(<obj id="1" type="text" txt="a#b" auto="1" state=")" + first +
                     R"("><voice id="7"/><voice id="8"/></obj>)");
        // Without a sound player no voice can tell the text that it is over, so the time alone has
        // to turn the pages.
        rig.engine().sound = nullptr;
        rig.object(1).state("beg");
        for (const int page : {0, 1}) {
            // The first page must still be there after 2000 ms and be gone soon enough for the
            // second to be up at 5500. The text has ended by 7000.
            rig.step(2000);
            EXPECT_EQ(rig.object<GText>(1).currentPage(), page) << first;
            rig.step(1500);
        }
        EXPECT_EQ(rig.stateOf(1), "end");
    }
}

TEST(GText, BeginsAnewForAScriptOnlyWithAnotherTextOrOutOfSight) {
    SceneRig rig(R"(<obj id="1" type="text" txt="a#b"/>)");
    // On the second page now, so a return to the first shows that the text has begun anew.
    rig.object(1).state("next");
    // These build on each other. Making a visible text visible or changing its size keeps the
    // page; hiding it goes back to the first, where showing it again leaves it.
    const std::tuple<const char*, const char*, int> changes[] = {
        {"vis", "1", 1}, {"fs", "30", 1}, {"vis", "0", 0}, {"vis", "1", 0}, {"txt", "c#d", 0}};
    for (const auto& [key, value, page] : changes) {
        rig.object(1).giveParam(key, value);
        rig.object(1).init();
        rig.step();
        EXPECT_EQ(rig.object<GText>(1).currentPage(), page) << key << value;
    }
    rig.object(1).state("end");
    // An ended text begins again even without a new text.
    rig.object(1).init();
    EXPECT_NE(rig.stateOf(1), "end");
}

TEST(GText, IsWhollyVisibleWhenCrossedWhileItFadesIn) {
    SceneRig rig(R"(<obj id="1" type="text" txt="ab" al="0.8" tmShw="100"/>)");
    rig.step(50);
    // At 50 of 100 ms the text is half faded in. Crossing it must end the fade at its own 0.8 and
    // not freeze it halfway.
    rig.object(1).state("cross");
    rig.step(100);
    EXPECT_FLOAT_EQ(rig.object(1).alpha(), 0.8F);
}

TEST(GText, ShowsItsPageOnceMoreAfterItHasFadedOut) {
    for (const char* state : {"run", "wait"}) {
        SceneRig rig(R"(<obj id="1" type="text" txt="ab" al="0.8" tmCls="100"/>)");
        rig.object(1).state("close");
        rig.step(200);
        // This 0 comes from the fade and not from a script, so unlike an opacity set by al it does
        // not keep the text hidden.
        ASSERT_EQ(rig.object(1).alpha(), 0);
        rig.object(1).state(state);
        EXPECT_FLOAT_EQ(rig.object(1).alpha(), 0.8F) << state;
    }
}

TEST(GText, WithoutAFadeInDoesNotBlinkWhenItIsBegunAgain) {
    SceneRig rig(R"(<obj id="1" type="text" txt="ab" al="0.8"/>)");
    EXPECT_FLOAT_EQ(rig.object(1).alpha(), 0.8F);
    const std::string shown = rig.drawnTexts();
    EXPECT_FALSE(shown.empty());
    rig.object(1).init();
    // Read right after init, with no step between: a text that started from 0 again would be
    // missing from the next frame.
    EXPECT_FLOAT_EQ(rig.object(1).alpha(), 0.8F);
    EXPECT_EQ(rig.drawnTexts(), shown);
}

TEST(GText, AShortTextAfterALongOneHasItsOwnSizeAgain) {
    SceneRig rig(R"(<obj id="1" type="text" fs="20" txt="abcdefghijkl" spl="0,30,60,30" splPos="1"/>)");
    // The step draws the text, which leaves its size in the fonts that all objects share.
    const auto size = [&] {
        rig.step(20);
        return rig.engine().fonts.getSize();
    };
    // Twelve letters of 10 are 120 wide and the path is only 60 long, so they are made smaller.
    // The two letters of the next text fit, and the smaller size must not stick to them.
    EXPECT_LT(size(), 20);
    rig.object<GText>(1).setText("ab");
    EXPECT_EQ(size(), 20);
}

TEST(GText, ShowsOptionsAndVariables) {
    SceneRig rig(R"(<obj id="1" type="options" greeting="N:N" z="0" w="0" h="0"/><obj id="3" type="image" n="5"/>
        <obj id="2" type="text" fs="20" ha="l" va="t" txt="greeting"><var nm="N" obj="3" par="n"/></obj>)");
    rig.step();
    // txt names an option, and its value N:N is then filled with the 5 of the image. Three letters
    // of 10 give the textWidth of 30.
    EXPECT_EQ(rig.drawnTexts(), "5:5@0,20");
    EXPECT_EQ(rig.object(2).getParam("textWidth"), "30");
    rig.object<GText>(2).setText("");
    rig.step();
    EXPECT_EQ(rig.drawnTexts(), "");
    // The options object has these as attributes of its own, such as a z of 0. They are not
    // options of the game, so the words are shown as they are.
    for (const char* plain : {"id", "type", "x", "y", "z", "w", "h"}) {
        rig.object<GText>(2).setText(plain);
        rig.step();
        EXPECT_EQ(rig.drawnTexts(), std::string(plain) + "@0,20");
    }
}

TEST(GText, LeavesTheValuesOfItsVariablesWhole) {
    SceneRig rig(R"(<obj id="1" type="image" who="NINA" n="5"/>
        <obj id="2" type="text" w="400" txt="NAME_has_N"><var nm="NAME" obj="1" par="who"/><var nm="N" obj="1" par="n"/></obj>)");
    // The value of NAME contains an N itself. Filling in one variable after the other over the
    // whole text would turn NINA into 5I5A.
    EXPECT_THAT(rig.drawnTexts(), StartsWith("NINA has 5@"));
}

TEST(GText, BeginsWithWhatIsStoredForAnObjectBehindIt) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="text" txt="N"><var nm="N" obj="3" par="val"/></obj>
        <obj id="2" type="checkbox" w="20" h="20"><onIf obj="3" par="val" val="4"/></obj>
        <obj id="3" type="counter" y="100" game="g" level="coins" val="3" max="99"/>)");
    // Raises the stored value from 3 to 4. After the new start the text and the checkbox are made
    // before the counter, and still have to find the 4 and not the 3 of the markup.
    rig.object(3).state("inc");
    ASSERT_TRUE(rig.start());
    rig.step(50);
    EXPECT_THAT(rig.drawnTexts(), StartsWith("4@"));
    EXPECT_TRUE(rig.object<GCheckBox>(2).isOn());
}

TEST(GText, ShowsWhatItIsGivenAndANameAsItIsWritten) {
    SceneRig rig(R"(<obj id="1" type="options" greeting="hello"/>
        <obj id="2" type="text" w="400" fs="20" ha="l" va="t"><var nm="N" obj="1" par="greeting"/></obj>
        <obj id="3" type="table" w="400" h="50" rows="1" cols="1" tCellT="4"/>
        <obj id="4" type="image"><obj id="5" type="text" w="400" fs="20"/></obj>)");
    // Each name holds something that would otherwise be read: a page mark, a blank, a line break,
    // the variable N or the name of an option.
    for (const std::string name : {"#1_N|", "C#-fan", "greeting"}) {
        rig.object<GText>(2).setText(name, Marks::None);
        rig.step();
        EXPECT_EQ(rig.drawnTexts(), name + "@0,20");
    }
    // With marks allowed the underscore becomes a blank again, but a text set this way is not
    // looked up among the options.
    for (const auto& [text, shown] : {std::pair{"a_b", "a b@0,20"}, {"greeting", "greeting@0,20"}}) {
        rig.object<GText>(2).setText(text);
        rig.step();
        EXPECT_EQ(rig.drawnTexts(), shown);
    }
    // Table cells take what they are given in the same way, without reading marks in it.
    rig.object<GTable>(3).setRows({"#1_a"}, 0);
    rig.step();
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("#1_a@"));
}

TEST(GButton, ADisguiseChangesTheLookAndFiresNothing) {
    SceneRig rig(R"(<obj id="1" type="button" w="40" h="40" sd="2" dis_al="0.5"><nst_up obj="2" st="count"/></obj>)" +
                 SceneRig::tally(2));
    rig.step(50);
    rig.press(10, 10);
    auto& button = rig.object<GButton>(1);
    const auto look = [&] { return std::tuple(rig.stateOf(1), button.sx(), button.alpha()); };
    rig.step(50);
    // Remembered and not taken as 0, since the button may already have counted on its way to the
    // first state.
    const float releases = rig.object(2).x;
    {
        // Lasts to the end of the block. The look is then what it was before, pressed and twice
        // the size.
        const GButton::Disguise disguise(&button, GButton::State::Disable);
        EXPECT_EQ(look(), std::tuple("disable", 1, 0.5));
    }
    // Leaves time for an action that would only come with the next frame.
    rig.step(50);
    EXPECT_EQ(look(), std::tuple("dn", 2, 1));
    EXPECT_EQ(rig.object(2).x, releases);
}

TEST(ContentPacks, LieBesideTheGameWhereverItIsStarted) {
    SceneRig rig;
    const TemporaryFolder folder;
    folder.write("imgs.vova", R"(<resources max_int_id="0" max_int_fid="0"><files/>
        <downloadables><pack p="1" url="imgs1/a.zip"/></downloadables></resources>)");
    std::vector<std::string> errors;
    Engine& engine = rig.engine();
    engine.rootDir = "build/";
    // The resources are read from one folder, while rootDir names another. The folder of the pack
    // comes from its url, imgs1/, and must be placed under rootDir and not under the folder that
    // was read.
    engine.resources.loadDB(folder.path().string() + "/", "imgs.vova", nullptr, engine.images, errors);
    EXPECT_EQ(engine.resources.packDir(1), "build/imgs1/");
}

} // namespace
} // namespace tessarine::viewer
