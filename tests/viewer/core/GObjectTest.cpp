/*
 * Plays small scenes written as XML to check how objects live in the tree, what they keep between
 * visits and starts, and how stages, global timers and state queues behave over time. A SceneRig
 * loads the text, step() lets milliseconds of game time pass, and objects are then fetched by id
 * and compared with the design. Setting navigation.nextScreenId and stepping enters a screen
 * again, while start() begins the game anew from what its folder holds. Many checks join a state
 * and a parameter into one string, so "b40" means state b with x at 40.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/Cloning.h"
#include "viewer/core/scene/GGlobalTimer.h"
#include "viewer/core/scene/GStage.h"
#include "viewer/core/script/GMachine.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// Runs what a test gives it on each tick.
struct Probe : GObject {
    // Register() refuses a type code that another class already holds, so 1000 must stay free of
    // the viewer's own classes.
    static constexpr ClassInfo kClass{"Probe", "probe", TypeCode{1000}};
    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    void timer(float dt) override {
        if (onTick)
            onTick();
        // The callback may have destroyed this very probe, so the object has to outlive its own
        // destroy() until the timer returns.
        ++ticks;
        GObject::timer(dt);
    }
    std::function<void()> onTick;
    int ticks = 0;
};

// Object 2 destroys its own parent from inside its timer and moves object 4 under object 5, all
// while the engine is still walking the tree that it changes.
TEST(GObject, AWalkSurvivesWhatObjectsDoToTheTree) {
    SceneRig rig;
    rig.engine().factory.Register<Probe>();
    rig.load(R"(<obj id="1" type="probe"><obj id="2" type="probe"/><obj id="3" type="probe"/></obj>
                <obj id="4" type="probe"/><obj id="5" type="probe"/>)");
    // A handle, unlike a reference, turns null when its object goes, so the callback can look at
    // it after the destroy().
    const Handle<GObject> sibling = &rig.object(3);
    rig.object<Probe>(2).onTick = [&] {
        rig.object(1).destroy();
        rig.object(5).insert(rig.object(4));
        // Object 3 is a child of the destroyed object 1. Its handle has to be null at once, not
        // merely when the walk has ended.
        EXPECT_EQ(sibling, nullptr);
    };
    rig.step(20);
    EXPECT_EQ(rig.engine().getObject(2), nullptr);
    // Object 4 got a new parent in mid-walk, yet has the two ticks that step(20) is expected to
    // give it: none is lost and none comes twice.
    EXPECT_EQ(rig.object<Probe>(4).ticks, 2);
}

// Has names of its own but Probe's type code. It inherits classInfo(), which still returns Probe's
// kClass, so the clash lies in the static member alone.
struct Double : Probe {
    static constexpr ClassInfo kClass{"Double", "double", Probe::kClass.type};
    using Probe::Probe;
};

TEST(GObject, TwoClassesCannotHaveOneTypeCode) {
    SceneRig rig;
    GFactory& factory = rig.engine().factory;
    // One class may be registered under several names. The && keeps the order, so Probe holds its
    // code before Double asks for it.
    EXPECT_TRUE(factory.Register<Probe>() && factory.Register<Probe>("again"));
    EXPECT_FALSE(factory.Register<Double>());
    EXPECT_THAT(rig.log.errors, HasSubstr("Double has the type code 1000 of Probe"));
}

TEST(GObject, AVisitSortsByDepthAndInitialisesEachObjectOnce) {
    SceneRig rig(R"(<obj id="1" type="machine" z="5"><st id="a"/><st id="b"/><obj id="2" type="image"/></obj>
                    <obj id="3" type="machine" memo="1"><st id="a"/><st id="b"/></obj>)");
    // Children stand in order of depth, not of the text: object 1 comes first in the XML, but its
    // z of 5 puts it behind object 3.
    EXPECT_THAT(rig.object(SceneRig::kStageId).children(), ElementsAre(&rig.object(3), &rig.object(1)));
    for (const int id : {1, 3}) {
        rig.object(id).state("b");
        rig.object(id).x = 40;
    }
    // Naming the screen that is already open makes the next step enter it again, which is a second
    // visit.
    rig.engine().navigation.nextScreenId = SceneRig::kScreenId;
    rig.step(30);
    // One initialisation for the load and one for the second visit. Being nested in a machine must
    // not earn the image a further one.
    EXPECT_EQ(rig.object(2).initCount(), 2);
    // Without memo the object falls back to its design, which is the first state and x at 0.
    // Object 3 has memo and keeps b and 40.
    EXPECT_EQ(rig.stateOf(1) + rig.object(1).getParam("x"), "a0");
    EXPECT_EQ(rig.stateOf(3) + rig.object(3).getParam("x"), "b40");
}

// The move and the new x are made before a player is added. Ann, the first, takes them over and
// finds object 1 in object 2 at 40, while Bob gets the designed place on the stage at 7.
TEST(GObject, OneThatIsKeptStaysWhereTheGameHasPutItForItsPlayerAlone) {
    SceneRig rig(R"(<obj id="1" type="image" memo="1" x="7"/><obj id="2" type="image"/><obj id="5" type="options"/>)");
    rig.object(2).insert(rig.object(1));
    rig.object(1).x = 40;
    for (const auto& [player, parent, x] : {std::tuple{"Ann", 2, 40}, {"Bob", SceneRig::kStageId, 7}}) {
        rig.object<GOptions>(5).addPlayer(player);
        ASSERT_TRUE(revisit(rig));
        // Both values go into one pair so that a failure shows the parent and x together. The cast
        // matches the float that x is.
        EXPECT_EQ(std::pair(rig.object(1).parent()->id(), rig.object(1).x), std::pair(parent, float(x))) << player;
    }
}

// Each progress has the value 5, which lies in its range from 3 to 9, so it gives the state stBeg
// to another object. Both targets come later in the XML and thus get their state before their own
// initialisation, which must not put them back to their first state.
TEST(GObject, KeepsAStateThatItIsGivenBeforeTheVisitReachesIt) {
    SceneRig rig(R"(<obj id="1" type="progress" val="5"><range begVal="3" endVal="9" objBeg="2" stBeg="disable"/></obj>
        <obj id="3" type="progress" val="5"><range begVal="3" endVal="9" objBeg="4" stBeg="lit"/></obj>
        <obj id="2" type="button"/><obj id="4" type="machine"><st id="dark"/><st id="lit"><init x="7"/></st></obj>)");
    for (int visit = 1; visit <= 2; ++visit) {
        EXPECT_EQ(rig.stateOf(2), "disable");
        // The 7 comes from the init element of "lit", so the early state has been entered in full
        // and not just noted by name.
        EXPECT_EQ(rig.stateOf(4) + rig.object(4).getParam("x"), "lit7");
        // Receiving a state early must not cost a second initialisation, so the count equals the
        // number of visits.
        EXPECT_EQ(rig.object(4).initCount(), visit);
        rig.engine().navigation.nextScreenId = SceneRig::kScreenId;
        rig.step(30);
    }
}

TEST(GScreen, GoesOnWhenAScriptInitialisesIt) {
    SceneRig rig(R"(<obj id="1" type="machine"><st id="a"><wait tm="100" go="b"/></st><st id="b"/></obj>)");
    // The screen is already running when it gets "init". The machine's wait of 100 ms must still
    // run out in the step below, which it would not if the screen stopped passing time on.
    rig.object(SceneRig::kScreenId).state("init");
    rig.step(100);
    EXPECT_EQ(rig.stateOf(1), "b");
}

// Object 2 lies at (-40, 20) from object 1. Turned back by 90 degrees that is (20, 40), and
// divided by the scales 2 and 4 it gives the local position (10, 10).
TEST(GObject, InsertKeepsThePlaceOnTheScreenAndRefusesAnAncestor) {
    SceneRig rig(
        R"(<obj id="1" type="image" x="100" y="50" ang="90" sx="2" sy="4"/><obj id="2" type="image" x="60" y="70"/>)");
    GObject& moved = rig.object(2);
    rig.object(1).insert(moved);
    EXPECT_NEAR((moved.position() - GVec2f{10, 10}).length(), 0, 1e-3);
    // The way back through the parent's turn and scale has to end at the old place. The tolerance
    // is for the rounding of the rotation.
    EXPECT_NEAR((moved.localToScreen() - GVec2f{60, 70}).length(), 0, 1e-3);
    // The parent's vertical scale of 4 is made up for as well, so the image keeps its size on the
    // screen.
    EXPECT_EQ(moved.getAbsScaleY(), 1);
    // Object 1 is the parent of the moved one by now. Accepting it as a child would close the tree
    // into a ring, so insert() leaves everything as it is.
    moved.insert(rig.object(1));
    EXPECT_TRUE(moved.children().empty());
}

// Boxes of equal width that stand 90 apart share a strip of 10 and meet. At 100 apart they merely
// touch, which does not count. A small box that lies within the large one meets it too.
TEST(GObject, MeetsWhateverItsBoxReachesInto) {
    const std::pair<const char*, bool> others[] = {{R"(x="200" w="100" h="100")", true},
                                                   {R"(x="200" w="300" h="20")", true},
                                                   {R"(x="200" w="100" h="100" ang="45")", true},
                                                   {R"(x="290" w="100" h="20")", true},
                                                   {R"(x="200" w="10" h="10")", true},
                                                   {R"(x="300" w="100" h="100")", false},
                                                   {R"(x="300" y="100" w="100" h="100" ang="45")", false}};
    for (const auto& [other, meets] : others) {
        SceneRig rig(R"(<obj id="1" type="image" x="200" w="100" h="100"/><obj id="2" type="image" )" +
                     std::string(other) + "/>");
        EXPECT_EQ(rig.object(1).intersects(rig.object(2)), meets) << other;
        // The answer must not depend on which of the two is asked, so each pair is tried both ways
        // round.
        EXPECT_EQ(rig.object(2).intersects(rig.object(1)), meets) << other;
    }
}

// The box of 100 by 50 begins at (300, 200). Turned by 45 degrees, its corners reach from -35.4 to
// 70.7 across and from 0 to 106.1 down, hence a clip at 264 that is 106 wide and high. Mirrored,
// it runs leftward from 300 to 200. A horizontal or vertical cut limits that one direction and
// leaves the whole 800 by 600 window in the other.
TEST(CutScope, ShowsAllOfABoxThatIsMirroredOrTurned) {
    const std::tuple<float, float, Cut, GRect> cases[] = {{0, 1, Cut::Box, {300, 200, 100, 50}},
                                                          {0, -1, Cut::Box, {200, 200, 100, 50}},
                                                          {45, 1, Cut::Box, {264, 200, 106, 106}},
                                                          {-45, 1, Cut::Horizontal, {300, 0, 106, 600}},
                                                          {-45, 1, Cut::Vertical, {0, 129, 800, 106}}};
    for (const auto& [angle, scale, cut, expected] : cases) {
        SceneRig rig("");
        IGRender& render = rig.media.render;
        render.translate(300, 200);
        render.rotate(angle);
        render.scale(scale, 1);
        // The scope reads the transform that the render has at this moment, so the moves above
        // must come first, and the clip is compared while the scope still lives.
        const CutScope scope(render, cut, {0, 0, 100, 50});
        EXPECT_EQ(render.clip(), expected) << angle << ' ' << scale;
    }
}

// The template's state b looks at object 2 by id. In a clone that id has to lead to the clone's
// own child, which bears a fresh number.
TEST(GObject, ClonesGetFreshIdsAndCopiesLeaveTheTemplateAlone) {
    SceneRig rig(
        R"(<obj id="1" type="machine"><st id="a"/><st id="b"><if obj="2" par="n" val="5" go="c"/></st><st id="c"/>
        <obj id="2" type="image"/></obj>)");
    GObject& clone = *rig.object(SceneRig::kStageId).addClone(rig.object(1));
    // The first free id after the stage goes to the clone and the next one to its child.
    EXPECT_EQ(clone.id(), SceneRig::kStageId + 1);
    EXPECT_EQ(clone.getStateName(), "a");
    EXPECT_THAT(clone.children(), ElementsAre(&rig.object(clone.id() + 1)));

    // Just the clone's part gets n = 5. If the condition looked at the template's object 2, it
    // would find no 5 and the clone would stay in b.
    rig.object(clone.id() + 1).setParam("n", "5");
    clone.state("b");
    EXPECT_EQ(clone.getStateName(), "c") << "it looks at its own part";

    // This machine shares the parameters of object 1, which also describe its child. Neither
    // building nor destroying it may take object 2 away from the template.
    rig.engine().create<GMachine>(rig.object(1).sharedParams()).ensureInit().destroy();
    EXPECT_EQ(rig.object(2).parent(), &rig.object(1));
}

// A lookup of the group's id yields a member instead: the image when any object will do, the
// machine when a GMachine is wanted, and null when no member has the class.
TEST(GObject, AGroupStandsForItsMemberOfTheWantedClass) {
    SceneRig rig(R"(<obj id="1" type="group"/><obj id="2" type="image" gr="1"/><obj id="3" type="machine" gr="1"/>)");
    EXPECT_EQ(rig.object(1).id(), 2);
    EXPECT_EQ(rig.object<GMachine>(1).id(), 3);
    EXPECT_EQ(rig.engine().getObject<GStage>(1), nullptr);
}

// The group has a position, scale and angle of its own, but they do not touch what lies in it. The
// child is placed as if it lay straight on the stage.
TEST(GObject, AGroupLeavesWhatLiesInItInPlace) {
    SceneRig rig(
        R"(<obj id="1" type="group" x="100" y="50" sx="2" sy="2" ang="90"><obj id="2" type="image" x="7"/></obj>
        <obj id="3" type="image" x="30" y="40"/>)");
    const GObject& child = rig.object(2);
    // The first parent is the group and the second the stage, so this maps the child's x of 7 by
    // the stage alone.
    const GVec2f place = child.parent()->parent()->localToScreen({7, 0});
    EXPECT_EQ(child.localToScreen(), place) << "where it is drawn";
    EXPECT_EQ(child.screenToLocal(place), GVec2f()) << "where it is pressed";
    EXPECT_EQ(child.getAbsScaleX(), 1);

    // Fetched from the map, since a lookup through rig.object(1) would give a member in the
    // group's stead.
    GObject& group = *rig.engine().objects.at(1);
    EXPECT_EQ(group.localToScreen(), group.parentToScreen({100, 50})) << "what goes to the group itself finds it";
    GObject& other = rig.object(3);
    group.insert(other);
    // Insertion elsewhere converts the position to keep the place on the screen. A group adds no
    // transform, so here the very same numbers and scale have to remain.
    EXPECT_EQ(other.position(), GVec2f(30, 40));
    EXPECT_EQ(other.sx(), 1);
}

TEST(GObject, APersistentObjectComesBackAsItWasClosed) {
    SceneRig rig(R"(<obj id="1" type="image" persist="1"/>)");
    rig.object(1).setParamInt("x", 33);
    // There is no explicit save before this start, so the 33 can only come back if closing the
    // running game has stored it.
    ASSERT_TRUE(rig.start());
    EXPECT_EQ(rig.object(1).x, 33);
    rig.engine().navigation.nextScreenId = SceneRig::kOtherScreenId;
    rig.step();
    // The file bridges a closed game, not a change of screens: once the player has moved on to
    // another screen, it must be gone.
    EXPECT_FALSE(rig.host.folder.exists("obj_1.xml"));
}

TEST(GObject, APersistentObjectIsSavedWithTheOptions) {
    SceneRig rig(R"(<obj id="1" type="image" persist="1"/><obj id="2" type="options"/>)");
    EXPECT_FALSE(rig.host.folder.exists("obj_1.xml")) << "a scene of many would take long to open";
    for (const int x : {33, 44}) {
        rig.object(1).setParamInt("x", x);
        rig.object(2).state("save");
        // This value comes after the save and is lost with the kill, so the start must bring back
        // x as it was saved and not 99.
        rig.object(1).setParamInt("x", 99);
        rig.kill();
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.object(1).x, x);
    }
    rig.engine().navigation.nextScreenId = SceneRig::kOtherScreenId;
    rig.step();
    ASSERT_TRUE(rig.settle());
    EXPECT_FALSE(rig.host.folder.exists("obj_1.xml"));
}

TEST(GObject, KeepsItselfItsChildrenOrBoth) {
    // The expected string is x of the parent followed by x of the child. Value 1 keeps the object
    // itself (33 and 0), 2 keeps both (33 and 44), and 3 keeps the children without it (0 and 44).
    for (const auto& [persist, kept] : {std::pair{"1", "330"}, {"2", "3344"}, {"3", "044"}}) {
        SceneRig rig(formatText(R"(<obj id="1" type="image" persist="%s"><obj id="2" type="image"/></obj>)", persist));
        rig.object(1).setParamInt("x", 33);
        rig.object(2).setParamInt("x", 44);
        // The second start shows that restored values are stored again when the game closes,
        // although nothing has set them since.
        for (int start = 1; start <= 2; ++start) {
            ASSERT_TRUE(rig.start());
            EXPECT_EQ(rig.object(1).getParam("x") + rig.object(2).getParam("x"), kept) << persist;
        }
    }
}

TEST(GObject, APersistentObjectFollowsItsNewDesign) {
    SceneRig rig(R"(<obj id="1" type="image" persist="1" y="5"/>)");
    // An update of the project changes y from 5 to 8 while the first game is still open, so the
    // next start restores an old save over a new design.
    rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), R"(y="5")", R"(y="8")"));
    for (const int x : {0, 33}) {
        ASSERT_TRUE(rig.start());
        // The first start gives (0, 8) and the second (33, 8). A value that the game has changed
        // survives, while y, which it has not, follows the design.
        EXPECT_EQ(rig.object(1).position(), (GVec2f{static_cast<float>(x), 8}));
        rig.object(1).setParamInt("x", 33);
    }
}

TEST(GObject, APersistentObjectKeepsAChildThatAnUpdatePutsIntoAGroup) {
    const std::string child = R"(<obj id="2" type="image"/>)";
    SceneRig rig(R"(<obj id="1" type="image" persist="2">)" + child + "</obj>");
    rig.object(2).setParamInt("x", 33);
    // The update wraps the child in a new object 3, so the save knows it directly under object 1
    // but the design has it one level deeper. Its x must find it by id all the same.
    rig.project.write("layout.xml", strReplaceAll(rig.project.read("layout.xml"), child,
                                                  R"(<obj id="3" type="image">)" + child + "</obj>"));
    for (int start = 1; start <= 2; ++start) {
        ASSERT_TRUE(rig.start());
        EXPECT_EQ(rig.object(2).x, 33);
    }
}

// The save names picture 3. While that exists it is shown. Once it is deleted the designed one
// takes its place, and the third round checks that the replacement 1 was not stored as a choice,
// since the design has moved on to 2.
TEST(GObject, APersistentObjectHasItsDesignedPictureOnceAnUpdateHasDeletedTheOther) {
    constexpr int kSet = 3;
    std::string saved;
    for (const auto& [designed, isDeleted, seen] : {std::tuple(1, false, 3), {1, true, 1}, {2, true, 2}}) {
        SceneRig rig;
        // Picture 4 replaces the deleted picture 3, so the number of pictures stays the same and
        // just the saved one is missing.
        for (const int image : {1, 2, isDeleted ? 4 : kSet})
            rig.media.addImage(image, 10, 10);
        // Each round has a rig and folder of its own. The file of the previous round must be there
        // before the load, which reads it.
        if (!saved.empty())
            rig.host.folder.write("obj_1.xml", saved);
        rig.load(formatText(R"(<obj id="1" type="button" persist="1" res="%d" rov="%d"/>)", designed, designed));
        if (saved.empty()) {
            for (const char* path : {"x", "res", "rov"})
                rig.object(1).setParamInt(path, kSet);
        }
        // The saved x of 3 returns in every round, even when the pictures beside it in the same
        // file no longer do.
        EXPECT_EQ(rig.object(1).getParam("x") + rig.object(1).getParam("rov"), formatText("%d%d", kSet, seen));
        EXPECT_EQ(rig.object(1).getParamInt("res"), seen);
        // Pausing is what writes the object's file, which is then carried into the next round.
        rig.game().onPause();
        saved = rig.host.folder.read("obj_1.xml");
    }
}

TEST(GObject, APersistentObjectKeepsWhatItGotAfterAPause) {
    SceneRig rig(R"(<obj id="1" type="image" persist="1"/>)");
    rig.game().onPause();
    rig.game().onResume(false);
    rig.object(1).setParamInt("x", 33);
    // The pause has stored x as 0. Initialising again in the same run must not read that file over
    // the newer 33.
    rig.object(1).state("init");
    EXPECT_EQ(rig.object(1).x, 33);
}

// The stage is 1000 wide in a window of 800, so its centre can move by 100 to either side of 400.
// It is as high as the window, so y has no play at all.
TEST(GStage, IsDraggedZoomedAndFocusedWithoutUncoveringTheWindow) {
    SceneRig rig;
    rig.load(
        R"(<obj id="1" type="button" x="-50" y="-50" w="100" h="100" scr="1000002"/><obj id="2" type="image" x="90"/>)",
        R"(x="400" y="300" w="1000" h="600" drag="1" max_scale="1.05" focObj="2" tmRecovery="100")");
    auto& stage = rig.object<GStage>(SceneRig::kStageId);
    rig.press(400, 300);
    rig.dragTo(419, 300);
    // A move of 19 pixels is still taken for a shaky press and does not begin a drag.
    EXPECT_EQ(stage.x, 400);
    rig.dragTo(540, 320);
    // The pointer has gone 140 across and 20 down. The stage stops at 500, where its left edge
    // meets the window's, and y stays at 300.
    EXPECT_EQ(stage.position(), (GVec2f{500, 300}));
    rig.release(540, 320);
    rig.step(50);
    // The press began on a button that leads to another screen, which must not open once the press
    // has become a drag.
    EXPECT_EQ(rig.screenId(), SceneRig::kScreenId) << "a drag is no click";

    stage.state("focus");
    rig.step(100);
    // Object 2 lies at 90 on the stage, and 400 - 90 = 310 brings it to the middle of the window.
    // The way there takes the 100 ms of tmRecovery.
    EXPECT_EQ(stage.x, 310);
    EXPECT_EQ(stage.getStateName(), "run");
    rig.game().onWheel(Wheel::AwayFromUser, {400, 300});
    // One notch would enlarge by more than this, so max_scale caps it.
    EXPECT_EQ(stage.sx(), 1.05F);

    rig.press(400, 300);
    rig.dragTo(450, 300);
    rig.game().onWheel(Wheel::TowardUser, {450, 300});
    const float zoomed = stage.x;
    rig.dragTo(451, 300);
    // After the zoom the pointer moves by one pixel, so the stage may move by about one too.
    // Measuring on from the old start of the drag would make it jump.
    EXPECT_NEAR(stage.x, zoomed, 1) << "a zoom must not throw the drag off";

    stage.state("focus");
    rig.step(100);
    const float focused = stage.x;
    rig.dragTo(600, 300);
    // The button is still held down here, yet further movement no longer shifts the stage.
    EXPECT_EQ(stage.x, focused) << "a focus ends the drag";
}

TEST(GStage, ScrollsToItsEdgesInAWiderWindowAndStaysWithinThemInAnother) {
    SceneRig rig;
    rig.project.write("viewer.xml", R"(<viewer><default prj="project.ridova" scr="0"/><dev auto="1"/></viewer>)");
    rig.load({}, R"(x="400" y="300" w="800" h="600" drag="1" max_scale="2")");
    ASSERT_TRUE(rig.start());
    rig.game().resize(1366, 768);
    auto& stage = rig.object<GStage>(SceneRig::kStageId);
    for (int notch = 0; notch < 20; ++notch)
        rig.game().onWheel(Wheel::AwayFromUser, {683, 384});
    ASSERT_EQ(stage.sx(), 2);
    stage.scrollTo({9999, 9999});
    // At scale 2 the half sizes are 800 and 600, so this position puts the left and upper edges
    // exactly at 0. The far target is cut to it.
    EXPECT_EQ(stage.position(), (GVec2f{800, 600}));
    rig.game().resize(800, 600);
    EXPECT_EQ(stage.position(), (GVec2f{800, 600}));
}

TEST(GStage, AKeptOneCoversAWindowThatGrewOnAnotherScreen) {
    SceneRig rig;
    rig.project.write("viewer.xml",
                      R"(<viewer><default prj="project.ridova" scr="0" cut="0"/><dev auto="1"/></viewer>)");
    rig.load({}, R"(x="400" y="300" w="1400" h="600" drag="1" memo="1")");
    ASSERT_TRUE(rig.start());
    auto& stage = rig.object<GStage>(SceneRig::kStageId);
    stage.scrollTo({9999, 300});
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    // The window grows while the other screen is shown, so the kept position has to be limited
    // again on return, without a resize reaching the visible stage.
    rig.game().resize(1200, 600);
    ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    // The point at -700 is the left end of the 1400 wide stage. At 0 on the screen it leaves no
    // gap.
    EXPECT_EQ(stage.localToScreen({-700, 0}).x, 0);
}

TEST(GStage, BeginsWithItsEndAtTheEdgeOfAWiderWindow) {
    SceneRig rig;
    rig.project.write("viewer.xml",
                      R"(<viewer><default prj="project.ridova" scr="0" cut="0"/><dev auto="1"/></viewer>)");
    rig.load({}, R"(x="700" y="300" w="1400" h="600" drag="1")");
    ASSERT_TRUE(rig.start());
    rig.game().resize(1200, 600);
    ASSERT_TRUE(revisit(rig));
    // The designed x of 700 puts the left end at 0 in the design's own window. In the wider one it
    // must again begin at the edge and not further in.
    EXPECT_EQ(rig.object(SceneRig::kStageId).localToScreen({-700, 0}).x, 0);
}

// Tries every mix of kept and not kept. The linked stage starts 7 further right, and that distance
// has to hold after the visit even where its own memory says otherwise.
TEST(GStage, HasTheLinkedOneFollowItWhicheverOfTheTwoIsKept) {
    for (const auto& [kept, linkedKept] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
        SceneRig rig;
        rig.load(formatText(R"(<obj id="40" type="stg" x="7" memo="%d"/>)", linkedKept),
                 formatText(R"(w="1600" h="1200" max_scale="2" drag="1" link="40" memo="%d")", kept));
        auto& stage = rig.object<GStage>(SceneRig::kStageId);
        const auto& linked = rig.object<GStage>(40);
        stage.setScale(2, 2);
        stage.scrollTo({50, 300});
        ASSERT_TRUE(revisit(rig));
        EXPECT_EQ(linked.x - stage.x, 7) << kept << linkedKept;
        // The leading stage decides: the zoom of 2 remains if it is kept, whether or not the
        // linked one is.
        EXPECT_EQ(linked.sx(), kept ? 2 : 1) << kept << linkedKept;
    }
}

TEST(GStage, TwoSideBySideShareEveryWindowAndZoomTogether) {
    SceneRig rig;
    rig.project.write("viewer.xml",
                      R"(<viewer><default prj="project.ridova" scr="0" cut="0"/><dev auto="2"/></viewer>)");
    rig.load(R"(<obj id="1" type="image"/>)", R"(x="400" y="300" w="800" h="600" drag="1" max_scale="2")");
    ASSERT_TRUE(rig.start());
    auto& left = rig.object<GStage>(SceneRig::kStageId);
    auto& right = *left.clone()->as<GStage>();
    // Maps two opposite corners of the 800 by 600 stage to the screen, which gives the rectangle
    // that it covers in pixels.
    const auto onScreen = [](GStage& stage) {
        const GVec2f from = stage.localToScreen({-400, -300});
        const GVec2f to = stage.localToScreen({400, 300});
        return GRectf{from.x, from.y, to.x - from.x, to.y - from.y};
    };
    for (const GVec2f window : {GVec2f{1024, 768}, {1366, 768}, {800, 900}, {800, 600}}) {
        SCOPED_TRACE(window.x / window.y);
        rig.game().resize(static_cast<int>(window.x), static_cast<int>(window.y));
        // Each stage has to fit into its own half of the window. The hundredths allow for
        // rounding.
        EXPECT_GE(onScreen(left).x, -0.01);
        EXPECT_LE(onScreen(left).right(), window.x / 2 + 0.01);
        EXPECT_GE(onScreen(right).x, window.x / 2 - 0.01);
        EXPECT_LE(onScreen(right).right(), window.x + 0.01);

        const float whole = left.sx();
        // The wheel turns over the middle of the left half. One notch enlarges by a tenth, and the
        // right stage has to take the same scale.
        rig.game().onWheel(Wheel::AwayFromUser, {window.x / 4, window.y / 2});
        EXPECT_NEAR(left.sx(), whole * 1.1, 1e-4);
        EXPECT_EQ(right.sx(), left.sx());
        // Positions are in layout units and the window in pixels, so half the window is divided by
        // the layout scale.
        EXPECT_NEAR(right.x - left.x, window.x / 2 / rig.engine().layoutScale.x, 0.01);
    }
    left.standAlone();
    // GRectf serves as a bundle of four numbers here: alone again, the stage is back at its
    // designed place and at scale 1.
    EXPECT_EQ((GRectf{left.x, left.y, left.sx(), left.sy()}), (GRectf{400, 300, 1, 1}));
}

TEST(GStage, ACloneStandsBesideItsSource) {
    SceneRig rig(R"(<obj id="1" type="image"/>)");
    auto& copy = *rig.object(SceneRig::kStageId).clone()->as<GStage>();
    EXPECT_EQ(rig.object(1).localToScreen(), (GVec2f{200, 300}));
    // Both halves are shown at half size. The copy's middle is at 600, and 100 units from it make
    // 50 pixels, hence 650.
    EXPECT_EQ(copy.children().at(0)->localToScreen({100, 0}), (GVec2f{650, 300}));
    EXPECT_EQ(copy.sourceOf(*copy.children()[0]), &rig.object(1));
}

TEST(GGlobalTimer, FiresLateAfterTheGameWasClosed) {
    SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="machine"><st id="a"/><st id="time_to_timeout"/></obj>
        <obj id="2" type="globaltimer" obj="3" st="time_to_timeout" paramName="taskID" paramValue="8" time="60"/>)");
    rig.object(2).state("add");
    rig.step(2000);
    EXPECT_EQ(rig.object<GGlobalTimer>(2).timeLeft(3, "8"), 58);
    rig.clock.elapsedMs = 100'000;
    ASSERT_TRUE(rig.start());
    rig.step();
    EXPECT_EQ(rig.stateOf(3), "time_to_timeout");
    // The timer ran for 60 seconds and the clock stands at 100, so it fires 40 seconds late. It
    // hands over that lateness along with the parameter it was given.
    EXPECT_EQ(rig.object(3).getParam("last_overtime") + "/" + rig.object(3).getParam("taskID"), "40/8");
}

TEST(GGlobalTimer, GivesBackEachOfThreeLostLives) {
    SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="machine"><st id="a"/>
        <st id="b"><set obj="-2" par="x" op="+" val="1"/></st></obj><obj id="2" type="globaltimer" obj="3" st="b" time="60"/>)");
    for (int loss = 0; loss < 3; ++loss) {
        rig.object(2).state("add");
        rig.step(1000);
    }
    // The three entries were added at 0, 1 and 2 seconds, so at 63 seconds all are due. A later
    // add must not replace one that still waits for the same state.
    rig.step(60'000);
    EXPECT_EQ(rig.object(3).x, 3);
}

TEST(GGlobalTimer, PaysForTheNightOnlyUntilTheWorkersHaveGone) {
    // They may also go while the mill still makes up for the night.
    for (const int secondsAway : {86'400, 28'799}) {
        // Each grind adds y to x and sets the timer to 60 seconds less its own lateness. After a
        // day away the first is 86,340 seconds late, so the next gets 60 - 86,340 and falls due at
        // second 120. In this way the mill works off the missed minutes one by one until "rest"
        // sets y to 0.
        SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="machine" y="1"><st id="a"/>
            <st id="grind"><set obj="-2" par="x" op="+" obj2="-2" par2="y"/><set obj="2" par="time" val="60"/>
            <set obj="2" par="time" op="-" obj2="-2" par2="last_overtime" st="add"/></st>
            <st id="rest"><set obj="-2" par="y" val="0"/></st></obj>
            <obj id="2" type="globaltimer" obj="3" st="grind" time="60"/>
            <obj id="4" type="globaltimer" obj="3" st="rest" time="28800"/>
            <obj id="6" type="machine"><st id="a"/><st id="b"/></obj><obj id="5" type="globaltimer" obj="6" st="b" time="1"/>)");
        rig.object(2).state("add");
        rig.object(4).state("add");
        rig.clock.start += secondsAway;
        rig.step();
        rig.object(5).state("add");
        rig.step(1000);
        // A timer of one second that is added during the catching up must not queue behind the
        // mill's overdue entries.
        EXPECT_EQ(rig.stateOf(6), "b") << "started since then";
        rig.step(10'000);
        // The rest comes after 28,800 seconds, which are 480 minutes. Grinds that fall due later
        // add 0, so both absences end with the same sum.
        EXPECT_EQ(rig.object(3).x, 480) << secondsAway;
    }
}

TEST(GGlobalTimer, KeepsNoOtherWaitingForAGroupThatHasNoMemberYet) {
    SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="machine"><st id="a"/><st id="b"/></obj>
        <obj id="5" type="group"/><obj id="2" type="globaltimer" obj="5" st="b" time="60"/>
        <obj id="4" type="globaltimer" obj="3" st="b" time="90"/>)");
    rig.object(2).state("add");
    rig.object(4).state("add");
    // The entry for the empty group is due first, at 60 seconds, and has nobody to give its state
    // to. The one due at 90 must still fire.
    rig.step(91'000);
    EXPECT_EQ(rig.stateOf(3), "b");
}

TEST(GGlobalTimer, WaitsNoLongerWhenTheClockIsSetBack) {
    for (const bool isClosed : {false, true}) {
        SCOPED_TRACE(isClosed ? "closed" : "open");
        SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="machine"><st id="a"/><st id="b"/></obj>
            <obj id="2" type="globaltimer" obj="3" st="b" time="60"/>)");
        rig.object(2).state("add");
        rig.step(40'000);
        // 40 of the 60 seconds have passed when the clock jumps far back. The remaining 20 have to
        // count on from there: at 59 seconds nothing has fired, at 61 it has.
        rig.clock.start -= 1'000'000;
        if (isClosed) {
            ASSERT_TRUE(rig.start());
        }
        rig.step(19'000);
        EXPECT_EQ(rig.stateOf(3), "a");
        rig.step(2000);
        EXPECT_EQ(rig.stateOf(3), "b");
    }
}

TEST(GGlobalTimer, WaitsNeitherLongerNorShorterForWhatAnotherPlayerDoesToTheClock) {
    for (const auto& [ahead, back] : {std::pair{0, 1'000'000}, {1'000'000, 1'000'000}}) {
        SceneRig rig(R"(<obj id="1" type="options"/><obj id="3" type="machine"><st id="a"/><st id="b"/></obj>
            <obj id="2" type="globaltimer" obj="3" st="b" time="60"/>)");
        GOptions& options = rig.object<GOptions>(1);
        options.addPlayer("Ann");
        rig.object(2).state("add");
        rig.step(40'000);
        // The clock is changed while Ben plays, but Ann's timer is the one that waits. Her time is
        // 40 + 1 + 1 + 17 = 59 seconds at the first check and 63 at the second, whatever the jumps
        // were.
        options.addPlayer("Ben");
        rig.clock.start += ahead;
        rig.step(1000);
        rig.clock.start -= back;
        rig.step(1000);
        options.addPlayer("Ann");
        rig.step(17'000);
        EXPECT_EQ(rig.stateOf(3), "a") << ahead;
        rig.step(4000);
        EXPECT_EQ(rig.stateOf(3), "b") << ahead;
    }
}

// Entering a queues b and asks for the next state before its own init has run. Were that obeyed at
// once, b would begin in the middle of a, so it has to wait until x is 5.
TEST(GStatesManager, ANextFromInsideAnEntryWaitsForIt) {
    SceneRig rig(
        R"(<obj id="1" type="statesmanager" obj="2" st="a"/><obj id="3" type="controls"><btn key="23" obj="1" st="next"/></obj>
        <obj id="2" type="machine"><st id="idle"/><st id="b"/>
            <st id="a"><set obj="1" par="st" val="b" st="add_state_last"/><set obj="1" st="next"/><init x="5"/></st></obj>)");
    rig.object(1).state("add_state_last");
    EXPECT_TRUE(rig.game().onKeyDown(Key::A));
    EXPECT_EQ(rig.object(2).x, 5);
    EXPECT_EQ(rig.stateOf(2), "b");
}

// The waiting state belongs to Ann. A "next" under Ben finds nothing and the tally stays at 0; it
// is handed out when Ann is back.
TEST(GStatesManager, KeepsWhatWaitsForOnePlayerFromTheNext) {
    SceneRig rig(R"(<obj id="9" type="options"/><obj id="1" type="statesmanager" obj="2" st="count"/>)" +
                 SceneRig::tally(2));
    GOptions& options = rig.object<GOptions>(9);
    options.addPlayer("Ann");
    rig.object(1).state("add_state_last");
    for (const auto& [player, prizes] : {std::pair{"Ben", 0}, {"Ann", 1}}) {
        options.addPlayer(player);
        rig.object(1).state("next");
        EXPECT_EQ(rig.object(2).x, prizes) << player;
    }
}

} // namespace
} // namespace tessarine::viewer
