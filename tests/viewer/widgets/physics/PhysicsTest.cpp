/*
 * Runs bodies, joints, contacts and dragging through whole scenes on a Box2D world, then checks
 * positions, machine states and counts of bodies or joints after a given time. The fixture's
 * load() puts the world at (400, 300) with machine 9 beside it; box() and joint() supply the
 * contents, and the machine's state or x shows which contacts were reported. Object positions are
 * pixels with y pointing down, while a body's velocity is in Box2D's units with y pointing up.
 * Many tests leave the screen and return, because bodies are then torn down and built again. The
 * Polygons tests call makePolygon() without a scene.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/widgets/basic/GImage.h"
#include "viewer/widgets/physics/GPhysicsJoint.h"
#include "viewer/widgets/physics/Polygons.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using test::SceneRig;
using testing::HasSubstr;

/// A 20 x 20 box, centred on its origin.
std::string box(int id, int x, int y, std::string_view attributes = R"(pb_type="2")", std::string_view children = "") {
    // Attributes given by a caller replace the default, so a box that is to move has to repeat
    // pb_type="2", Box2D's number for a dynamic body. With an empty string the box stays put and
    // serves as a floor or an anchor.
    return formatText(R"(<obj id="%d" type="physicsobject" res="1" x="%d" y="%d" w="20" h="20" )", id, x, y) +
           std::string(attributes) + ">" + std::string(children) + "</obj>";
}

std::string joint(int id, const std::string& content) {
    return formatText(R"(<obj id="%d" type="physicsjoint">%s</obj>)", id, content.c_str());
}

class Physics : public testing::Test {
protected:
    void load(const std::string& content, const std::string& attributes = R"(state="active")",
              const std::string& script = R"(<st id="idle"/><st id="hit"/><st id="apart"/>)") {
        // The pivot in the middle of the image is what centres a box on its x and y. A box at (0,
        // 0) therefore covers the screen from (390, 290) to (410, 310), which the dragging test
        // relies on.
        rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
        rig.load(R"(<obj id="1" type="physicsworld" x="400" y="300" )" + attributes + ">" + content +
                 R"(</obj><obj id="9" type="machine">)" + script + "</obj>");
    }
    // Null while the object has no body, for example once it was made inactive and the step has
    // passed.
    b2Body* body(int id) { return rig.object<GPhysicsObject>(id).body(); }
    const b2World& world() { return rig.object<GPhysicsWorld>(1).simulation().world(); }

    SceneRig rig;
};

constexpr std::string_view kReportsContact = R"(<col_lst obj="3" lst="9" st_beg="hit" st_end="apart"/>)";

TEST_F(Physics, ABodyFallsOnceTheWorldIsActiveAndItsContactsSwitchAMachine) {
    load(box(2, 0, 0, R"(pb_type="2" st_pos_y="-200")", kReportsContact) + box(3, 0, 100, ""), "");
    rig.step(200);
    EXPECT_EQ(rig.object(2).y, 0);

    rig.object(1).state("active");
    rig.step(2500);
    // The floor is centred at 100 and both boxes reach 10 from their centres, so the falling one
    // comes to rest at 80.
    EXPECT_NEAR(rig.object(2).y, 80, 0.5);
    EXPECT_EQ(rig.stateOf(9), "hit");
    EXPECT_EQ(rig.object(9).sender(), &rig.object(2));

    // The object moves at once and returns to its active state by itself, but the end of the
    // contact is reported only with the next step.
    rig.object(2).state("transform");
    EXPECT_NEAR(rig.object(2).y, -200, 0.01);
    EXPECT_EQ(rig.stateOf(2), "active");
    rig.step();
    EXPECT_EQ(rig.stateOf(9), "apart");
}

TEST_F(Physics, UpdateReadsGravityAgainAndLeavesTheState) {
    // The density of 0 is deliberate: such a body still has to follow gravity.
    load(box(2, 0, 0, R"(pb_type="2" pb_density="0")"));
    rig.object(1).setParam("gravity", "10");
    rig.object(1).state("update");
    rig.step(1000);
    EXPECT_EQ(rig.stateOf(1), "active");
    // Positive gravity pulls up the screen. In one second 10 gives half of 10, or 5 metres, which
    // is 50 pixels at ten pixels to the metre.
    EXPECT_NEAR(rig.object(2).y, -50, 1);
}

TEST_F(Physics, EachVisitBeginsWithTheGravityThatIsSet) {
    load(box(2, 0, 0));
    rig.object(1).giveParam("gravity", "10");
    ASSERT_TRUE(revisit(rig));
    rig.step(1000);
    EXPECT_LT(rig.object(2).y, -10);
}

TEST_F(Physics, WhatAContactAsksForHappensRightAfterTheStep) {
    // The box starts 5 pixels above the floor, so contact comes soon. Box2D locks its world during
    // a step and allows no body or joint to be made, moved or destroyed from a contact callback,
    // so what the machine asks for has to wait until the step is over. Body 5 is activated ahead
    // of joint 4, which needs it.
    load(box(2, 0, 75, R"(pb_type="2" st_pos_x="150")", R"(<col_lst obj="3" lst="9" st_beg="hit"/>)") +
             box(3, 0, 100, "") +
             joint(4, "<distJnt/>" + box(5, -100, 0, R"(pb_type="2" st="1" st_vel="3" st_move_phi="90")") +
                          box(6, -200, 0, "")),
         R"(state="active")",
         R"(<st id="idle"/><st id="hit"><set obj="2" st="transform"/><set obj="5" st="active"/><set obj="5" st="move"/>
            <set obj="4" st="active"/><set obj="3" st="inactive"/><set obj="1" st="passive"/></st>)");
    // The loop ends with the very frame that reports the contact. No further step follows, so the
    // checks below hold only if the requests were carried out within that frame.
    for (int frames = 0; frames < 100 && rig.stateOf(9) != "hit"; ++frames)
        rig.step();

    EXPECT_NEAR(rig.object(2).x, 150, 0.01);
    ASSERT_TRUE(body(5));
    EXPECT_NEAR(body(5)->GetLinearVelocity().x, 3, 0.01);
    EXPECT_TRUE(rig.object<GPhysicsJoint>(4).joint());
    EXPECT_FALSE(body(3));
}

TEST_F(Physics, ABodyIsDestroyedOnceHoweverManyWaysLeadThere) {
    load(box(2, 0, 0) + box(3, 50, 0) + box(4, 100, 0) + box(5, 150, 45), R"(state="active" bnd_h="100")");
    // Three ways to retire a body: made inactive and started again, made inactive and destroyed,
    // and just made inactive. Body 5 takes a fourth by falling past the lower bound, 50 pixels
    // below the middle of an area 100 high.
    rig.object(2).state("inactive");
    rig.object(2).start();
    rig.object(3).state("inactive");
    rig.object(3).destroy();
    rig.object(4).state("inactive");
    rig.step(500);

    EXPECT_TRUE(body(2)) << "its new body was never queued";
    EXPECT_FALSE(body(4));
    EXPECT_FALSE(body(5)) << "it has left the living area";
    EXPECT_NEAR(rig.object(5).y, 50.5, 0.5);
    // Object 2 has one of the two bodies. The other belongs to the world and is the one that
    // remains after the leave below.
    EXPECT_EQ(world().GetBodyCount(), 2);

    rig.object(1).sayToAll(Broadcast::Leave);
    EXPECT_EQ(world().GetBodyCount(), 1);
}

TEST_F(Physics, ABodyThatIsKeptWhenClosedIsAsDesignedOnceThePlayerHasLeft) {
    load(box(2, 0, 0, R"(persist="1")"));
    rig.object(2).setParamInt("x", 33);
    rig.object(1).sayToAll(Broadcast::Persist);
    ASSERT_TRUE(rig.host.folder.exists("obj_2.xml"));
    ASSERT_TRUE(test::visit(rig, SceneRig::kOtherScreenId));
    EXPECT_FALSE(rig.host.folder.exists("obj_2.xml"));
}

TEST_F(Physics, ABodyRetiredAndActivatedInOneFrameIsMadeAnew) {
    load(box(2, 0, 0), R"(state="active")");
    rig.object(2).state("inactive");
    // The new body has to start from where the object is now. One that kept the retired body or
    // its place would be back at 0.
    rig.object(2).x = 70;
    rig.object(2).state("active");
    rig.step(500);
    EXPECT_NEAR(rig.object(2).x, 70, 0.01);
    EXPECT_GT(rig.object(2).y, 5);
}

TEST_F(Physics, ActionsSetTheVelocity) {
    load(box(2, 0, 0, R"(pb_type="2" st_vel="5" st_pos_x="30" st_pos_y="40")"), R"(state="active" gravity="0")");
    struct Case {
        const char* state;
        const char* direction;
        b2Vec2 velocity;
    };
    // Naming Case in the first element gives the braced list its type. Direction 0 points up and
    // the angle grows clockwise. For the target at (30, 40), 50 pixels away, a speed of 5 splits
    // into 3 and 4, and the 4 turns negative because Box2D's y points up.
    for (const Case& c : {Case{"velocity", "0", {0, 0}},
                          {"move", "0", {0, 5}},
                          {"move", "90", {5, 0}},
                          {"move", "180", {0, -5}},
                          {"move", "270", {-5, 0}},
                          {"target", "0", {3, -4}}}) {
        rig.object(2).setParam("st_move_phi", c.direction);
        rig.object(2).state(c.state);
        EXPECT_LT(b2Distance(body(2)->GetLinearVelocity(), c.velocity), 0.001) << c.state << c.direction;
        EXPECT_EQ(rig.stateOf(2), "active");
    }
}

TEST_F(Physics, ARandomRingIsUsedOnce) {
    load(box(2, 0, 0, R"(pb_type="2" st_pos_r1="10" st_pos_r2="20")"));
    rig.object(2).state("transform");
    // The distance may fall anywhere from 10 to 20, so it is compared with 15 give or take 5, plus
    // a little for rounding.
    EXPECT_NEAR(rig.object(2).position().length(), 15, 5.01);
    EXPECT_EQ(rig.object(2).getParam("st_pos_r2"), "0.00");
    rig.object(2).state("transform");
    // With the outer radius reset to 0 there is nothing left to draw at random, and the body lands
    // exactly on its start position.
    EXPECT_EQ(rig.object(2).position(), GVec2f());
}

TEST_F(Physics, TheOutlinesOfTheImageBecomeFixtures) {
    const std::vector<GVec2f> nine{{0, 0},   {10, -3}, {20, 0},  {23, 10}, {20, 20},
                                   {10, 23}, {0, 20},  {-3, 10}, {-90, 0}};
    rig.media.addImage(2, 20, 20, {.shapes = {{ImageShape::Type::Circle, 10}, {ImageShape::Type::Polygon, 0, nine}}});
    load(R"(<obj id="2" nm="star" type="physicsobject" res="2" sx="2"/>)");

    // Box2D puts a new fixture at the head of the list, so the polygon, listed second in the
    // image, comes first here.
    const b2Fixture* polygon = body(2)->GetFixtureList();
    EXPECT_EQ(static_cast<const b2PolygonShape*>(polygon->GetShape())->m_count, 6) << "the last point counts too";
    // The radius of 10 pixels doubles with sx to 20, which is 2 in the world's units.
    EXPECT_EQ(polygon->GetNext()->GetShape()->m_radius, 2);
    EXPECT_THAT(rig.log.text, HasSubstr("object name = star, num of shape vertices = 9"));
}

TEST(Polygons, AnOutlineOfManyPointsKeepsItsExtent) {
    std::vector<b2Vec2> circle;
    // This gives 24 points, three times what a Box2D polygon holds. Taking just the first eight
    // would cover 0 to 105 degrees and lose the lower half, which the extents below would show.
    for (int degrees = 0; degrees < 360; degrees += 15)
        circle.push_back({10 * std::cos(degrees * b2_pi / 180), 10 * std::sin(degrees * b2_pi / 180)});
    b2AABB extent;
    const b2PolygonShape polygon = makePolygon(circle);
    polygon.ComputeAABB(&extent, b2Transform({0, 0}, b2Rot(0)), 0);
    EXPECT_EQ(polygon.m_count, 8);
    for (const float edge : {-extent.lowerBound.x, -extent.lowerBound.y, extent.upperBound.x, extent.upperBound.y})
        EXPECT_NEAR(edge, 10, 1);
}

TEST(Polygons, WhatEnclosesNothingBecomesTheUnitBox) {
    // No points, too few, all on one line, sides of a thousandth, and a triangle so far out that
    // it is refused although its area is a half. Each has to give a valid shape, since Box2D
    // cannot work with a degenerate one.
    const std::vector<b2Vec2> cases[]{{},
                                      {{0, 0}, {5, 5}},
                                      {{0, 0}, {1, 1}, {2, 2}, {3, 3}},
                                      {{3, 3}, {3, 3.001F}, {3.001F, 3}},
                                      {{9000, 9000}, {9001, 9000}, {9000, 9001}}};
    for (const auto& points : cases)
        EXPECT_EQ(makePolygon(points).m_vertices[0], b2Vec2(-1, -1)) << points.size();
}

TEST_F(Physics, ThePlayerDragsDynamicBodiesOnly) {
    load(box(2, 0, 0, R"(pb_type="2")", R"(<upSt obj="9" st="apart"/>)") + box(3, -100, 0, "") +
             R"(<dnSt obj="9" st="hit"/>)",
         R"(state="active" gravity="0")");
    rig.click(300, 300);
    EXPECT_EQ(rig.stateOf(9), "idle");

    rig.press(400, 300);
    EXPECT_EQ(rig.stateOf(9), "hit");
    rig.dragTo(500, 250);
    rig.step(1000);
    // The world's origin is at (400, 300), so the pointer at (500, 250) corresponds to (100, -50)
    // inside it.
    EXPECT_LT((rig.object(2).position() - GVec2f{100, -50}).length(), 1);
    rig.release(500, 250);
    EXPECT_EQ(rig.stateOf(9), "apart");
    EXPECT_EQ(world().GetJointCount(), 0);

    // The cover takes the release in place of the body. The drag must end all the same, or its
    // joint would stay in the world.
    auto& cover = rig.engine().create<GImage>();
    cover.w = cover.h = 100;
    rig.object(SceneRig::kStageId).addChild(cover);
    rig.press(500, 250);
    rig.dragTo(50, 50);
    rig.release(50, 50);
    EXPECT_EQ(world().GetJointCount(), 0) << "released over another object";
}

TEST_F(Physics, EachJointHoldsItsBodyInItsOwnWay) {
    load(joint(10, "<distJnt/>" + box(11, -300, 0, "") + box(12, -300, 60)) +
         joint(20, R"(<distJnt/><revJnt anchor_x="-100"/>)" + box(21, -100, 0, "") + box(22, -50, 0)) +
         joint(30, R"(<pulleyJnt groundA_x="50" groundA_y="-200" groundB_x="100" groundB_y="-200"/>)" + box(31, 50, 0) +
                       box(32, 100, 0, R"(pb_type="2" pb_density="10")")) +
         joint(40, R"(<prismaticJnt worldAxisY="1" lowerTranslation="1" upperTranslation="-2"/>)" +
                       box(41, 250, -50, "") + box(42, 250, 0)));
    // Joint 10 is activated twice and joint 20 lists two kinds, yet each may add one joint only,
    // which makes four in all.
    for (const int id : {10, 10, 20, 30, 40})
        rig.object(id).state("active");
    rig.step(1000);

    EXPECT_EQ(world().GetJointCount(), 4);
    EXPECT_NEAR(rig.object(12).y, 60, 0.5);
    EXPECT_NEAR((rig.object(22).position() - GVec2f{-100, 0}).length(), 50, 0.5);
    // The hinge at x -100 is fixed to the body, so the body turns while it swings around it.
    EXPECT_GT(rig.object(22).angle, 20);
    EXPECT_GT(rig.object(32).y, 10);
    // The heavier body goes down by as much as it lifts the other one.
    EXPECT_NEAR(rig.object(31).y, -rig.object(32).y, 0.5);
    // The limits are given the wrong way round, 1 below and -2 above, and have to be put in order.
    // Gravity then takes the body 2 metres down, which is 20 pixels.
    EXPECT_NEAR(rig.object(42).y, 20, 0.5);

    rig.object(10).state("inactive");
    rig.step(500);
    EXPECT_GT(rig.object(12).y, 70);
}

TEST_F(Physics, WhatIsKeptTouchesTheFloorOnce) {
    // The machine counts contacts in its own x, which each hit raises by one. After a return the
    // kept box already lies on the floor, and that touch must not count again.
    load(box(2, 0, 0, R"(memo="1" pb_type="2")", R"(<col_lst obj="3" lst="9" st_beg="hit"/>)") +
             box(3, 0, 60, R"(memo="1")"),
         R"(state="active" memo="1")", R"(<st id="idle"/><st id="hit"><set obj="-2" par="x" op="+" val="1"/></st>)");
    for (int visit = 0; visit < 3; ++visit) {
        rig.step(2000);
        EXPECT_EQ(rig.object(9).x, 1) << visit;
        ASSERT_TRUE(revisit(rig));
    }
}

TEST_F(Physics, ABodyBeginsAtItsStartThoughItsScreenOpensItself) {
    rig.media.addImage(1, 20, 20);
    rig.load(R"(<obj id="9" type="machine"><st id="stand"><set obj="2" par="st_vel" val="0" st="move"/></st>
            <st id="right"><set obj="2" par="st_vel" val="4"/><set obj="2" par="st_move_phi" val="90" st="move"/></st></obj>
        <obj id="1" type="physicsworld" x="200" y="150" state="active" scale="50">)" +
             box(2, 0, 0) + box(3, -400, 40, R"(sx="90")") + "</obj>");
    // Each round ends by opening the screen that is already showing. The speed of 4 and the
    // distance covered must not carry over: the box has to be back near 0 with the machine's first
    // state holding it there.
    for (int round = 0; round < 3; ++round) {
        rig.step(100);
        EXPECT_NEAR(rig.object(2).x, 0, 5) << round;
        rig.object(9).state("right");
        rig.step(1000);
        EXPECT_GT(rig.object(2).x, 50) << round;
        ASSERT_TRUE(test::visit(rig, SceneRig::kScreenId));
    }
}

TEST_F(Physics, LeavingPartsNothingForWhoeverDoesNotCountTheTouches) {
    // Machine 9 hears of both the beginning and the end and keeps a balance, while object 8 hears
    // of the end only. Leaving has to settle the balance of 9 but must not make 8 count an end
    // that no touch in play has caused.
    load(box(2, 0, 0, R"(pb_type="2")",
             R"(<col_lst obj="3" lst="8" st_end="count"/><col_lst obj="3" lst="9" st_beg="in" st_end="out"/>)") +
             box(3, 0, 60, "") + SceneRig::tally(8),
         R"(state="active")",
         R"(<st id="idle"/><st id="in"><set obj="-2" par="x" op="+" val="1"/></st>
            <st id="out"><set obj="-2" par="x" op="-" val="1"/></st>)");
    rig.step(2000);
    EXPECT_EQ(rig.object(9).x, 1);
    ASSERT_TRUE(test::visit(rig, SceneRig::kOtherScreenId));
    EXPECT_EQ(std::pair(rig.object(8).x, rig.object(9).x), std::pair(0.0F, 0.0F));
}

TEST_F(Physics, AKeptBallThatWasCaughtScoresOnce) {
    load(box(2, 0, 0, R"(memo="1" pb_type="2")", R"(<col_lst obj="3" lst="9" st_beg="hit"/>)") +
             box(3, 0, 60, R"(memo="1")"),
         R"(state="active" memo="1")",
         R"(<st id="idle"/><st id="hit"><set obj="-2" par="x" op="+" val="1"/><set obj="2" st="inactive"/></st>)");
    for (int visit = 0; visit < 3; ++visit) {
        rig.step(2000);
        EXPECT_EQ(rig.object(9).x, 1) << visit;
        // The machine made the ball inactive when it was hit. That has to be kept too, or the ball
        // would get a new body on return and score again.
        EXPECT_EQ(body(2), nullptr) << visit;
        ASSERT_TRUE(revisit(rig));
    }
}

TEST_F(Physics, AJointCanHoldFromTheStartAndHoldsOnWhileItIsKept) {
    // In the first pair bodies and joint are all kept; in the second only the joint is, and its
    // bodies start from their design. The joint must find its bodies again in both cases.
    load(R"(<obj id="10" type="physicsjoint" memo="1" state="active"><distJnt/>)" + box(11, 0, 0, R"(memo="1")") +
             box(12, 60, 0, R"(memo="1" pb_type="2")") +
             R"(</obj><obj id="20" type="physicsjoint" memo="1" state="active"><distJnt/>)" + box(21, 200, 0, "") +
             box(22, 260, 0) + "</obj>",
         R"(state="active" memo="1")");
    for (int visit = 0; visit < 3; ++visit) {
        rig.step(700);
        for (const int id : {11, 21})
            EXPECT_NEAR((rig.object(id + 1).position() - rig.object(id).position()).length(), 60, 0.5) << id << visit;
        ASSERT_TRUE(revisit(rig));
    }
}

TEST_F(Physics, ABodyThatAButtonShowsEntersTheWorldAndItsJointHoldsIt) {
    load(R"(<obj id="10" type="physicsjoint" state="active"><distJnt/>)" + box(11, 0, 0, "") +
         box(12, 60, 0, R"(pb_type="2" vis="0")") + "</obj>" + box(13, 200, 0, R"(pb_type="2" vis="0" memo="1")"));
    rig.step(500);
    for (const int id : {12, 13}) {
        // While hidden the box has no part in the simulation. Being shown has to give it a body
        // and, for 12, also bring about the joint that was active all along but lacked its second
        // body.
        rig.object(id).giveAndInit("vis", "1");
        rig.step(700);
        EXPECT_GT(rig.object(id).y, 10) << id;
    }
    EXPECT_NEAR(rig.object(12).position().length(), 60, 0.5);

    // One that was caught begins anew, too, and one that is kept stays caught.
    for (const int id : {12, 13}) {
        rig.object(id).state("inactive");
        rig.step();
        for (const char* isVisible : {"0", "1"})
            rig.object(id).giveAndInit("vis", isVisible);
        EXPECT_EQ(body(id) != nullptr, id == 12) << id;
    }
}

TEST_F(Physics, AGearNeedsItsJointsAndGoesWithThem) {
    load(joint(10, "<revJnt/>" + box(11, 0, 0, "") + box(12, 0, 0)) +
         joint(20, R"(<prismaticJnt worldAxisY="1" enableLimit="0"/>)" + box(21, 100, 0, "") + box(22, 100, 0)) +
         joint(30, R"(<gearJnt revJnt="10" prismJnt="20"/>)") + joint(40, "<distJnt/>" + box(41, 200, 0)) +
         joint(50, ""));
    // Each of these lacks something: the gear its two joints, 40 a second body, 50 a type. They
    // must be refused with a line in the log.
    for (const int id : {30, 40, 50})
        rig.object(id).state("active");
    EXPECT_EQ(world().GetJointCount(), 0);
    for (const char* line : {"Gear needs", "Joint needs two bodies", "Joint type undefined"})
        EXPECT_THAT(rig.log.text, HasSubstr(line));

    for (const int id : {10, 20, 30})
        rig.object(id).state("active");
    rig.step(500);
    // Body 12 hangs on a hinge at its own centre, so gravity alone would not turn it. The turning
    // comes through the gear from the sliding body.
    EXPECT_GT(std::abs(rig.object(12).angle), 10);

    // Without its body the hinge goes, and the gear that rests on the hinge has to go with it,
    // which leaves the slider. Switching 10 and 30 off afterwards then finds joints that no longer
    // exist.
    rig.object(11).state("inactive");
    rig.step();
    EXPECT_EQ(world().GetJointCount(), 1);
    rig.object(10).state("inactive");
    rig.object(30).state("inactive");
    rig.step();
}

TEST(PhysicsParameters, NoValueMakesTheSimulationAbort) {
    const char* const keys[]{"scale",
                             "gravity",
                             "x",
                             "w",
                             "ang",
                             "sx",
                             "pb_lDamping",
                             "pb_aDamping",
                             "pb_gScale",
                             "pb_density",
                             "pb_friction",
                             "pb_restitution",
                             "st",
                             "st_pos_x",
                             "st_pos_r2",
                             "st_vel",
                             "st_vel_max",
                             "st_move_phi",
                             "anchor_x",
                             "groundA_x",
                             "ratio",
                             "worldAxisX",
                             "lowerTranslation",
                             "maxMotorForce",
                             "motorSpeed"};
    SceneRig rig;
    rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
    std::string objects;
    int id = 0;
    for (const char* group : {"distJnt", "revJnt", "pulleyJnt", "prismaticJnt"}) {
        id += 10;
        objects += joint(id, formatText("<%s/>", group) + box(id + 1, id * 2, 0) + box(id + 2, id * 2 + 5, 15));
    }
    // The bounds are close to the largest float, so that bodies thrown far out by a bad value stay
    // in the simulation instead of being retired.
    rig.load(R"(<obj id="1" type="physicsworld" state="active" bnd_w="3e38" bnd_h="3e38">)" + objects +
             box(2, 40, 30, "") + "</obj>");
    GObject& world = rig.object(1);
    std::vector<GObject*> all = world.descendants();
    all.insert(all.begin(), &world);

    // There are hardly any expectations here: a value passes if Box2D's assertions do not end the
    // program. With 25 keys and 5 values this makes 125 rounds on the same scene.
    for (const char* key : keys) {
        for (const char* value : {"0", "-1", "1e-30", "3e38", "-3e38"}) {
            SCOPED_TRACE(std::string(key) + "=" + value);
            std::vector<std::pair<GData*, std::string>> former;
            for (GObject* object : all) {
                // A joint reads its settings from the element inside it, its first child, while
                // other objects carry theirs themselves.
                GData& element = object->as<GPhysicsJoint>() ? *object->params().children().front() : object->params();
                former.emplace_back(&element, element.getStr(key));
                element.setAttr(key, value);
                object->init();
            }
            world.state("update");
            world.start();
            for (const char* state : {"active", "move", "transform", "target"}) {
                for (GObject* object : all)
                    object->state(state);
                rig.step(50);
            }
            // Put back before the next round, so that a single key is extreme at a time.
            for (const auto& [element, text] : former)
                element->setAttr(key, text);
        }
    }
}

} // namespace
} // namespace tessarine::viewer
