/*
 * Checks the smoke solver on its own, then effects and erasers inside whole scenes. Tests act
 * through presses, drags and states, let time pass with step, and then read solver fields,
 * textures or what was last drawn. Two fixtures hold the rig and load standard markup, which a
 * test extends with its own attributes. Many tables of cases run on one scene, where a row starts
 * from what the row before it left behind.
 */
#include "tests/support/media/TestFiles.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/effects/AmbientWithLight.h"
#include "viewer/widgets/effects/GEffect.h"
#include "viewer/widgets/effects/GEraser.h"
#include "viewer/widgets/effects/smoke/Smoke.h"

#include <gmock/gmock.h>

#include <numeric>

namespace tessarine::viewer {
namespace {

float total(const FluidGrid::Field& field) {
    return static_cast<float>(std::accumulate(field.begin(), field.end(), 0.0));
}

// The row of a cell is its index divided by the width, and it is weighted by the cell's ink. Rows
// count downward, so a smaller mean is higher smoke. The field must hold ink, or this divides by
// zero.
float meanRowOfInk(const SmokeSolver& solver) {
    float sum = 0;
    for (int cell = 0; cell < std::ssize(solver.ink()); ++cell)
        sum += solver.ink()[cell] * static_cast<float>(cell / solver.grid().width());
    return sum / total(solver.ink());
}

TEST(SmokeSolver, InkRisesAndItsAmountStays) {
    SmokeSolver solver({.width = 30, .height = 30, .inkDiffusion = 0.5F, .vorticity = 1});
    solver.step(0.02F);
    EXPECT_THAT(solver.pressure(), testing::Each(1));
    solver.stir({10, 20}, true);
    EXPECT_EQ(total(solver.ink()), 0) << "the first touch only marks the start";
    solver.stir({20, 20}, true);
    const float amount = 41 * 1247 * 3 * 0.0000625F;
    EXPECT_NEAR(total(solver.ink()), amount, 0.01);

    for (int i = 0; i < 40; ++i)
        solver.step(0.02F);
    EXPECT_NEAR(total(solver.ink()), amount, 0.01);
    // The stroke ran along row 20, so the ink has climbed by more than 0.4 of a row in 40 steps.
    EXPECT_LT(meanRowOfInk(solver), 19.6);
}

TEST(SmokeSolver, NegativeInkIsTransparent) {
    // A diffusion this strong overshoots.
    SmokeSolver solver({.width = 20, .height = 20, .inkDiffusion = 50, .inkAdvection = 0});
    solver.emit({10, 10});
    EXPECT_EQ(solver.alphaAt(10, 10), 255);
    solver.step(0.02F);
    // Makes sure that the overshoot has happened; otherwise the next check would prove nothing
    // about negative ink.
    ASSERT_LT(solver.ink()[solver.grid().index(10, 10)], 0);
    EXPECT_EQ(solver.alphaAt(10, 10), 0);
}

class Effects : public testing::Test {
protected:
    // Child image 2 lands at 150, 160 in the scene, as the effect's corner at 100, 100 is added to
    // its own place. The objects in others follow the effect in the scene.
    GEffect& load(const std::string& attributes, const std::string& content, const std::string& others = "") {
        rig.media.addImage(1, 10, 10);
        rig.load(R"(<obj id="1" type="effect" x="100" y="100" w="200" h="200" )" + attributes + ">" + content +
                 R"(<obj id="2" type="image" res="1" x="50" y="60"/></obj>)" + others);
        return rig.object<GEffect>(1);
    }
    const SmokeSolver& smoke(int tag) {
        return static_cast<Smoke*>(rig.object<GEffect>(1).findEffect(Effect::Kind::Smoke, tag))->solver();
    }
    // Draws a frame of no duration, so reading the light does not advance its blend. The child
    // image supplies the batch, whose effect is empty while the light is off.
    std::optional<IGRenderEffectAmbientWithLight> light() {
        rig.frame(0);
        return rig.media.device.batches.at(0).effect;
    }

    test::SceneRig rig;
};

TEST_F(Effects, EachSmokeIsAddressedByItsTagAndBothEmit) {
    GEffect& effect = load(R"(eftype="smoke" eftag="2")",
                           R"(<smoke tag="1" w="20" h="20"/><smoke tag="2" w="1" h="-5"/><emitter objEmitter="3"/>)",
                           R"(<obj id="3" type="emitter" x="200" y="200"/>)");
    // Only smoke 2 is addressed, so smoke 1 must stay empty. The sizes 1 and -5 of smoke 2 are not
    // taken as given, since it has a cell 35, 35. The emitter at 200, 200 is the middle of the
    // effect, which spans 100 to 300.
    effect.state("smoke_run");
    rig.step(20);
    EXPECT_EQ(total(smoke(1).ink()), 0);
    EXPECT_EQ(smoke(2).alphaAt(35, 35), 255);
    EXPECT_LT((rig.media.drawnRects().at(0).bounds.centre() - GVec2f{200, 200}).length(), 8);

    effect.setParam("eftag", "1");
    effect.state("smoke_run");
    rig.step(20);
    EXPECT_GT(total(smoke(1).ink()), 0);
    effect.state("smoke_clear");
    rig.step(20);
    EXPECT_EQ(total(smoke(1).ink()), 0);
}

TEST_F(Effects, ThePlayerStirsSmokeOnlyWhenAllowedAndNotPaused) {
    GEffect& effect =
        load(R"(eftype="smoke")", R"(<smoke w="20" h="20"/>)", R"(<obj id="3" type="image" res="1" x="350" y="350"/>)");
    // One whole stroke across the effect, with a step after each event so that the solver takes it
    // in. Ink must grow by more than 1 to count, which leaves room for small changes of its own.
    const auto stroke = [&] {
        const float before = total(smoke(0).ink());
        rig.press(150, 200);
        rig.step(20);
        rig.dragTo(250, 200);
        rig.step(20);
        rig.release(250, 200);
        rig.step(20);
        return total(smoke(0).ink()) > before + 1;
    };
    // The order of the rows matters: idle inks again because it ends the pause while the touch
    // mode from smoke_touch_run is still on.
    const std::pair<const char*, bool> cases[]{{"smoke_beg", false},
                                               {"smoke_touch_run", true},
                                               {"smoke_pause", false},
                                               {"idle", true},
                                               {"smoke_touch_clear", false}};
    for (const auto& [state, inks] : cases) {
        effect.state(state);
        EXPECT_EQ(stroke(), inks) << state;
    }
    EXPECT_FALSE(rig.media.drawnRects().empty());

    effect.state("smoke_touch_run");
    rig.press(150, 200);
    rig.dragTo(250, 200);
    // Image 3 lies here, outside the effect. The stroke must end all the same, or the 200 ms that
    // follow would go on adding ink.
    rig.release(352, 352);
    rig.step(20);
    const float left = total(smoke(0).ink());
    rig.step(200);
    EXPECT_LT(total(smoke(0).ink()), left + 1) << "released on something else";
    effect.state("smoke_end");
    rig.step();
    EXPECT_TRUE(rig.media.drawnRects().empty());
}

TEST_F(Effects, SmokeCoversWhatLiesBelowOnlyWhileThePlayerHasATool) {
    rig.load(R"(<obj id="2" type="button" w="50" h="50"/>
        <obj id="1" type="effect" w="200" h="200"><smoke w="20" h="20"/></obj>)");
    // The counts add up over the rows: smoke_run lets the first click through, smoke_touch_run
    // keeps the second for itself, and smoke_clear_run lets the third through.
    for (const auto& [state, worked] : {std::pair{"smoke_run", 1}, {"smoke_touch_run", 1}, {"smoke_clear_run", 2}}) {
        rig.object(1).state(state);
        rig.click(25, 25);
        rig.step(500);
        EXPECT_EQ(rig.object<GButton>(2).runCount(), worked) << state;
    }
}

TEST(Effect, CoversNothingWhereThePlayerCannotWorkIt) {
    for (const char* effect :
         {R"(<RGB rgb_c="FF800000"/>)", R"(<blur obj="2"/>)", R"(<awl lr="100" r="0.2,0,0,0"/>)"}) {
        test::SceneRig rig(formatText(
            R"(<obj id="2" type="button" w="50" h="50"/><obj id="1" type="effect" w="200" h="200">%s</obj>)", effect));
        rig.click(25, 25);
        EXPECT_EQ(rig.object<GButton>(2).runCount(), 1) << effect;
    }
}

TEST_F(Effects, TintsReachTheChildrenAndNothingAfter) {
    load("", R"(<RGB rgb_c="FF800000"/><RGB rgb_c="80FFFF00"/>)", R"(<obj id="3" type="image" res="1"/>)");
    rig.step();
    // The alpha 80 hex, 128 of 255, scales yellow to 128, 128, 0, and the first tint has red 128
    // too. The two are not added up, which would take red to 256.
    EXPECT_EQ(rig.media.drawnImages().at(0).colors.topLeft, (IGColor{128, 128, 0}));
    EXPECT_EQ(rig.media.drawnImages().at(1).colors.topLeft, kWhite);
}

TEST_F(Effects, ABlurWandersAroundItsObjectThenComesToRest) {
    GEffect& effect = load(R"(eftype="blur")", R"(<blur obj="2" tm="300" dev="8" vel="200"/><blur tag="1" obj="1"/>)");
    effect.state("beg");
    float farthest = 0;
    for (int frame = 0; frame < 25; ++frame) {
        rig.step();
        const test::DrawnQuad copy = rig.media.drawnImages().at(0);
        EXPECT_EQ(copy.colors.topLeft.a, 127);
        // The image itself lies at 150, 160. The distance is taken on each axis; it must pass 1 to
        // show that the copy moves and must not exceed dev, 8.
        farthest = std::max({farthest, std::abs(copy.bounds.x - 150), std::abs(copy.bounds.y - 160)});
    }
    EXPECT_THAT(farthest, testing::AllOf(testing::Gt(1), testing::Le(8)));
    rig.step(200);
    EXPECT_EQ(rig.stateOf(1), "idle");

    // The second blur names the very effect that holds it. Drawing that would lead back into
    // itself, so only the child is drawn.
    effect.setParam("eftag", "1");
    effect.state("beg");
    rig.step();
    EXPECT_EQ(rig.media.drawnImages().size(), 1U) << "an effect does not draw itself again";
}

TEST_F(Effects, TheLightBlendsItsColoursAndFollowsDragsAndMessages) {
    GEffect& effect = load(R"(eftype="awl")", R"(<awl r0="0.2, 0, 0, 0" tm="200" ly="50" lr="40"/>)");
    EXPECT_FALSE(light());
    effect.state("awl_beg");
    // Half of tm has passed, so red is halfway from 0.2 to 1: 0.2 + 0.8 / 2 = 0.6.
    rig.step(100);
    EXPECT_FLOAT_EQ(light().value().red[0], 0.6F);
    EXPECT_EQ(light()->lightRadius, 40);
    rig.step(100);

    // The light starts at 400, 50: the middle of the window across, and ly down. The drag moves it
    // by 10 and -140, and y stops at 0. The next 10 down count from that edge, giving 10 and not
    // -80.
    rig.press(200, 250);
    rig.dragTo(210, 110);
    EXPECT_EQ(light()->light, (GVec2f{410, 0}));
    rig.dragTo(210, 120);
    EXPECT_EQ(light()->light, (GVec2f{410, 10}));
    // Half of the way from 410, 10 to the goal 10, 110 is 210, 60.
    effect.sayData(nullptr, AmbientWithLight::kSetGoal, std::array{10.0F, 110.0F});
    effect.sayData(nullptr, AmbientWithLight::kMoveTowardGoal, std::array{0.5F});
    EXPECT_EQ(light()->light, (GVec2f{210, 60}));
    effect.state("awl_upd");
    EXPECT_EQ(light()->light, (GVec2f{400, 50}));
    // Scaled by 2 and shifted by 100, the light goes to 400 * 2 + 100 = 900 and 50 * 2 = 100. The
    // radius scales too, from 40 to 80.
    rig.game().player().placement = {{1800, 1200}, {800, 600}, {-1, -1}, {100, 0}, {2, 2}};
    EXPECT_EQ(light()->light, (GVec2f{900, 100})) << "it keeps its place in a larger window";
    EXPECT_EQ(light()->lightRadius, 80);
    effect.state("awl_end");
    EXPECT_FALSE(light());
}

TEST_F(Effects, ALightIsDraggedByItsCircleInASceneThatCanBeDraggedToo) {
    rig.media.addImage(1, 10, 10);
    rig.load(R"(<obj id="1" type="effect" x="-800" y="-300" w="1600" h="600"><awl lr="40"/>
                 <obj id="2" type="image" res="1"/></obj>)",
             R"(x="400" y="300" w="1600" h="600" drag="1")");
    rig.object(1).state("awl_beg");
    ASSERT_EQ(light()->light, (GVec2f{400, 300}));
    // At first 430 is 30 from the light, within its radius of 40, so the light takes the drag. It
    // then stands at 500, 70 away, and the same press moves the scene instead.
    for (const auto& [from, lightX, sceneX] : {std::tuple{430.0F, 500, 400}, {430.0F, 500, 500}}) {
        rig.press(from, 300);
        rig.dragTo(from + 100, 300);
        rig.release(from + 100, 300);
        EXPECT_EQ(light()->light.x, lightX) << from;
        EXPECT_EQ(rig.object(test::SceneRig::kStageId).x, sceneX) << from;
    }
}

TEST_F(Effects, OneAloneNeedsNoAddressAndIsOffAgainAtTheNextVisit) {
    load("", "<awl/>").state("awl_beg");
    EXPECT_TRUE(light());
    ASSERT_TRUE(revisit(rig));
    EXPECT_FALSE(light());
    EXPECT_EQ(rig.stateOf(1), "idle");
}

TEST_F(Effects, AKeptLightStaysOnThoughAScriptHasAddressedIt) {
    GEffect& effect = load(R"(memo="1" eftype="awl")", R"(<awl tag="3"/>)");
    // The address arrives after loading, and the kept light must still come on at the next visit.
    effect.giveParam("eftag", "3");
    effect.state("awl_beg");
    ASSERT_TRUE(light().has_value());
    ASSERT_TRUE(revisit(rig));
    EXPECT_TRUE(light().has_value());
}

// Here g has 3 values where r0 in the test above has 4, so even awl_beg does not switch the light
// on.
TEST_F(Effects, ALightWithAShortMatrixStaysOff) {
    load(R"(eftype="awl")", R"(<awl g="1, 2, 3"/>)").state("awl_beg");
    EXPECT_FALSE(light());
}

class Eraser : public testing::Test {
protected:
    // The anchor in the middle puts the picture at 150 to 250 both ways when the eraser stands at
    // 200, 200, so scene 200 is picture 50.
    Eraser() { rig.media.addImage(1, 100, 100, {.px = 50, .py = 50}); }
    GEraser& load(const std::string& attributes = R"(res="1")") {
        rig.load(R"(<obj id="1" type="eraser" x="200" y="200" )" + attributes + R"(><donest obj="9" st="count"/></obj>
            <obj id="9" type="machine" n="0" x="500" w="50" h="50"><st id="idle"/>
            <st id="count"><set obj="9" par="n" op="+" val="1"/></st></obj>)");
        return rig.object<GEraser>(1);
    }
    /// As the texture has it.
    int alphaAt(int x, int y) {
        // Reads the device's last texture, not the eraser's own pixels, so a change that is never
        // uploaded fails here.
        return test::colorAt(rig.media.device.textures.at(rig.media.device.lastName()), x, y).a;
    }
    // Goes over the picture rows in points 10 apart, beginning 5 in from the edge. It only drags,
    // so a press must come before it.
    void rubRows(int from, int to) {
        for (int y = from; y < to; y += 10) {
            for (int x = 0; x < 100; x += 10)
                rig.dragTo(static_cast<float>(155 + x), static_cast<float>(155 + y));
        }
    }

    test::SceneRig rig;
};

TEST_F(Eraser, ATouchMakesAHoleWithASoftEdge) {
    GEraser& eraser = load();
    rig.click(200, 200);
    // Alpha grows in a line from 0 at 10 from the touch to 255 at 35. At x 70, which is 20 away,
    // that is (20 - 10) / 25 * 255 = 102.
    for (const auto& [x, alpha] : {std::pair{40, 0}, {60, 0}, {70, 102}, {16, 244}, {85, 255}})
        EXPECT_EQ(alphaAt(x, 50), alpha) << x;

    eraser.state("start");
    eraser.visible = false;
    rig.click(200, 200);
    EXPECT_EQ(alphaAt(50, 50), 255);
}

TEST_F(Eraser, ReportsOnceWhenLittleIsLeft) {
    load();
    rig.press(155, 155);
    rubRows(0, 50);
    rig.release(200, 200);
    EXPECT_EQ(rig.stateOf(1), "run");

    // The second half is rubbed out, and the release far outside still ends the stroke. The click
    // afterwards must not report again, so n stays 1.
    rig.press(200, 200);
    rubRows(50, 100);
    rig.release(700, 500);
    EXPECT_EQ(rig.stateOf(1), "done");
    rig.click(200, 200);
    EXPECT_EQ(rig.object(9).getParam("n"), "1");
}

TEST_F(Eraser, HasTheSceneDraggedOnceItIsDoneOrWhereItIsCleanButGoesOnBeyondTheWindow) {
    rig.media.addImage(2, 1000, 100, {.px = 500, .py = 50});
    rig.load(R"(<obj id="1" type="eraser" y="-150" R="20" res="1"/><obj id="2" type="eraser" R="40" res="1"/>
        <obj id="3" type="eraser" y="150" R="20" res="2"/>)",
             R"(x="400" y="300" w="1600" h="600" drag="1")");
    const GObject& scene = rig.object(test::SceneRig::kStageId);
    // Drags by 60 and returns how far the scene went. The start is taken from the scene's present
    // x, because an earlier row may have moved it.
    const auto dragAt = [&](float y) {
        const float middle = scene.x;
        rig.press(middle - 30, y);
        rig.dragTo(middle + 30, y);
        rig.release(middle + 30, y);
        return scene.x - middle;
    };
    // Each row drags twice, and the first drag only rubs. Then eraser 1 is unfinished and fits the
    // window, so it keeps the drag; 2 is done and lets the scene go 60; 3 is unfinished, but 1000
    // wide in a window of 800, so its clean strip drags the scene too.
    for (const auto& [id, y, state, way] :
         {std::tuple{1, 150.0F, "run", 0}, {2, 300.0F, "done", 60}, {3, 450.0F, "run", 60}}) {
        EXPECT_EQ(dragAt(y), 0) << id;
        EXPECT_EQ(rig.stateOf(id), state) << id;
        EXPECT_EQ(dragAt(y), way) << id;
    }
}

TEST_F(Eraser, ReportsAlsoWhenTheStrokeBeganOnAnother) {
    rig.load(R"(<obj id="1" type="eraser" x="200" y="200" R="200" res="1"/>
        <obj id="2" type="eraser" x="300" y="200" R="200" res="1"/>)");
    rig.press(200, 200);
    rig.dragTo(300, 200);
    rig.release(300, 200);
    EXPECT_EQ(rig.stateOf(1), "done");
    EXPECT_EQ(rig.stateOf(2), "done");
}

// The second donest sends start to the eraser itself, so it is covered and may report again: one
// count for each click.
TEST_F(Eraser, ReportsEachCardThatItsGroupLaysOut) {
    rig.load(
        R"(<obj id="1" type="eraser" x="200" y="200" R="200" res="1"><donest obj="9" st="count"/><donest obj="1" st="start"/></obj>)" +
        test::SceneRig::tally(9));
    for (int card = 1; card < 4; ++card) {
        rig.click(200, 200);
        EXPECT_EQ(rig.object(9).x, card);
    }
}

TEST_F(Eraser, IsCoveredAnewByThePictureThatItIsGiven) {
    rig.media.addImage(2, 40, 30, {.px = 20, .py = 15});
    GEraser& eraser = load(R"(R="200" res="1")");
    // An empty state picks init, the other goes through switchAfter. Both must swap the pixels and
    // return to run; the width tells which picture is in use.
    for (const auto& [image, state, width] : {std::tuple{"2", "", 40}, {"1", "init", 100}}) {
        rig.click(200, 200);
        EXPECT_EQ(rig.stateOf(1), "done");
        eraser.giveParam("res", image);
        *state ? eraser.switchAfter("res", state, rig.object(9)) : (void)eraser.init();
        EXPECT_EQ(rig.stateOf(1), "run");
        EXPECT_EQ(eraser.pixels()->width, width);
    }
}

TEST(Erasers, AreCoveredAnewWhenAButtonShowsThemOnceTheyAreDoneUnlessTheyAreKept) {
    // Hiding and showing covers only an eraser that is done and not kept. With R at 10 the touch
    // leaves most of the picture, so its hole stays.
    for (const auto& [attributes, alpha] :
         {std::pair{R"(R="200")", 255}, {R"(R="200" per="0")", 255}, {R"(R="200" memo="1")", 0}, {R"(R="10")", 0}}) {
        test::SceneRig rig;
        rig.media.addImage(1, 100, 100, {.px = 50, .py = 50});
        rig.load(formatText(R"(<obj id="1" type="eraser" x="200" y="200" res="1" %s/>)", attributes));
        rig.click(200, 200);
        for (const char* isVisible : {"0", "1"})
            rig.object(1).giveAndInit("vis", isVisible);
        EXPECT_EQ(rig.object<GEraser>(1).pixels()->pixel(50, 50)[Bitmap::kAlpha], alpha) << attributes;
    }
}

TEST_F(Eraser, AnImageWithoutAlphaStartsOpaqueAndOneWithoutPixelsDoesNothing) {
    Bitmap& source = rig.media.images.findImage(1, 0)->texture->ramData;
    source = test::filledBitmap(100, 100, {9, 8, 7}, Bitmap::kRgb);
    GEraser& eraser = load();
    EXPECT_EQ(test::colorAt(*eraser.pixels(), 99, 99), (IGColor{9, 8, 7}));

    source = {};
    // The source has just been emptied, so the new start finds nothing to draw or rub, and the
    // touch must leave the state at run.
    eraser.state("start");
    rig.click(200, 200);
    rig.step();
    EXPECT_THAT(rig.log.text, testing::HasSubstr("no mask in memory"));
    EXPECT_TRUE(rig.media.drawnImages().empty());
    EXPECT_EQ(rig.stateOf(1), "run");
}

TEST_F(Eraser, IsCoveredAtTheNextVisitWhenAnotherScreenHasAskedForThat) {
    Bitmap& source = rig.media.images.findImage(1, 0)->texture->ramData;
    load(R"(res="1" memo="1" R="200")");
    rig.click(200, 200);
    const Bitmap loaded = std::exchange(source, {});
    // While the pixels are away, start cannot cover the picture. The request must outlast that and
    // take effect at the revisit, once they are back.
    rig.object(1).state("start");
    source = loaded;
    ASSERT_TRUE(test::revisit(rig));
    EXPECT_EQ(alphaAt(50, 50), 255);
}

} // namespace
} // namespace tessarine::viewer
