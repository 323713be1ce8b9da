/*
 * Checks a road map and the figures that walk on it, from route search up to meetings, acts, power
 * and items. The graph tests ask for routes directly. The fixture builds a map with the same roads
 * each time, sends movers by parameters and states, and steps the clock before it looks at
 * position, state or the tallies. A mover plans a route from its start or its place to its finish,
 * walks edge by edge, and can be held up by closed roads, by others or by an act. Two kinds of
 * return to a screen, with and without kept objects, are told apart throughout. The tests with
 * items need a rig of their own that also holds an item store.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/IItems.h"
#include "viewer/games/puzzles/isomap/GIsoMap.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;
using isomap::IsoGraph;

/// A road from a over b and c to d, 100 pixels each, both ways; and a dear way round from b over e to d.
const std::string kRoads = R"(<node nm="a" x="100" y="300"/><node nm="b" x="200" y="300"/><node nm="c" x="300" y="300"/>
    <node nm="d" x="400" y="300"/><node nm="e" x="300" y="100"/>
    <edge n1="0" n2="1"/><edge n1="1" n2="2"/><edge n1="2" n2="3" type="3"/><edge n1="1" n2="0"/><edge n1="2" n2="1"/><edge n1="3" n2="2"/>
    <edge n1="1" n2="4" weight="5" path="200,300, 220,150, 300,100"/><edge n1="4" n2="3" path="300,100, 380,150, 400,300, 7"/>)";

IsoGraph graphOf(const std::string& content) {
    GData map;
    // A text that cannot be read is reported but does not stop here, so the test goes on with
    // whatever graph results. The parsed data ends with this function, and the graph has to stand
    // without it.
    EXPECT_TRUE(map.loadFromString("<obj>" + content + "</obj>"));
    return IsoGraph(map);
}

TEST(IsoGraph, FindsTheCheapestRouteThatTheFilterAdmits) {
    // The added node gets index 5 and has no roads. The shared roads are edges 0 to 7, the dear
    // direct one is 8, and the one to the missing node 6 is 9, which is the number in the log.
    IsoGraph graph = graphOf(
        kRoads + R"(<node/><edge n1="0" n2="3" weight="100"/><edge n1="0" n2="6"/><crossroad n="9" nodes="2, 77"/>)");
    EXPECT_THAT(consoleLines(), Contains("Invalid edge 9\n"));
    EXPECT_THAT(graph.findPath(0, 3, {}), Optional(ElementsAre(0, 1, 2, 3)));
    // The road from c to d has type 3 and drops out, so the way leads round over e. It is still
    // cheaper than the direct edge of weight 100.
    EXPECT_THAT(graph.findPath(0, 3, {.maxType = 2}), Optional(ElementsAre(0, 1, 4, 3)));
    // From a node to itself there is a route with no nodes in it. That is not the same as no
    // route, which the loop below expects.
    EXPECT_THAT(graph.findPath(5, 5, {}), Optional(IsEmpty()));
    for (const auto& [start, target] : {std::pair{0, 5}, {5, 0}, {-1, 0}, {0, 6}})
        EXPECT_FALSE(graph.findPath(start, target, {}));

    EXPECT_TRUE(graph.setCrossroadsEnabled(9, false));
    // Node 2 belongs to crossroads 9, but there are no crossroads with the number 2.
    EXPECT_FALSE(graph.setCrossroadsEnabled(2, false));
    EXPECT_THAT(graph.findPath(0, 3, {}), Optional(ElementsAre(0, 1, 4, 3)));
    EXPECT_THAT(graph.findPath(0, 3, {.includeDisabled = true}), Optional(ElementsAre(0, 1, 2, 3)));
    // The weights 0 and -5 form a loop between the first two nodes. Taken as they stand, each
    // round would be cheaper than the last, and the search must end all the same. The second edge
    // names no first node and starts at 0.
    EXPECT_THAT(
        graphOf(
            R"(<node/><node/><node/><edge n1="1" n2="0" weight="-5"/><edge n2="1" weight="0"/><edge n1="1" n2="2"/>)")
            .findPath(0, 2, {}),
        Optional(ElementsAre(0, 1, 2)));
}

TEST(IsoGraph, ACurveBendsTowardTheEdgeAfterIt) {
    const IsoGraph graph = graphOf(kRoads);
    // The edge after this one leaves e toward (380, 150), and that point is handed over as the
    // direction to bend to.
    EXPECT_EQ(graph.getEdgePath(1, 4, 3)->leadOut, (GVec2f{380, 150}));
    // The seventh number has no partner and is dropped, which leaves three points.
    EXPECT_THAT(graph.getEdgePath(4, 3, -1)->points, SizeIs(3));
    EXPECT_FALSE(graph.getEdgePath(0, 3, -1));

    // The straight edge from a to b leads on to the north, and swings out to the south before it.
    isomap::MoverRoute route;
    ASSERT_TRUE(route.plan(&graph, 0, 4, {}));
    route.advance();
    ASSERT_TRUE(route.enterEdge(graph));
    route.distance = 50;
    // Both ends of this edge have y 300. Halfway along, the walker is below that line, as y grows
    // downward, because it swings out before it turns up toward e.
    EXPECT_GT(route.place().pos.y, 305);
}

constexpr int kMap = 1;
constexpr int kMover = 10;
constexpr int kOther = 11;

struct IsoMover : Test, SceneRig {
    IsoMover() {
        // The pictures have their pivot in the middle, and number 8 alone has ten frames, as it is
        // used for digits.
        for (int id = 1; id <= 8; ++id)
            media.addImage(id, 20, 20, {.px = 10, .py = 10, .frames = id == 8 ? 10 : 1});
    }
    // Static and public, so that the tests with an item store, which do not use this fixture, can
    // build the same movers.
    static std::string mover(int id, const std::string& attributes, const std::string& content = {}) {
        return formatText(R"(<obj id="%d" type="isomover" %s res0="1" res1="2" res3="3" res4="4">%s</obj>)", id,
                          attributes.c_str(), content.c_str());
    }
    /// The machines 2 to 4 count what they are sent.
    void play(const std::string& content) {
        load(R"(<obj id="5" type="options"/>)" + tally(2) + tally(3) + tally(4) + R"(<obj id="1" type="isomap">)" +
                 kRoads + content + "</obj>",
             R"(h="600")");
    }
    // The map first takes the two ends as parameters and then acts on that edge. Only the one
    // direction is switched, since the way back is an edge of its own. An end may be given by name
    // or by index.
    void switchEdge(const char* from, const char* to, const char* state) {
        object(kMap).setParam("n1", from);
        object(kMap).setParam("n2", to);
        object(kMap).state(state);
    }
    // Lists clips in the order in which they are drawn, so a later one lies over an earlier one.
    std::vector<int> drawn() {
        std::vector<int> clips;
        for (const DrawnQuad& quad : media.drawnImages())
            clips.push_back(quad.clip);
        return clips;
    }
    GIsoMover& first() { return object<GIsoMover>(kMover); }
};

TEST_F(IsoMover, WalksToTheClickedNodeAndGoesRoundAClosedEdge) {
    play(mover(kMover, R"(start="0")", R"(<nst_finish obj="2" st="count"/><nst_place obj="3" st="count"/>)"));
    object(kMap).passClk = PassClick::Ignore;
    click(420, 290);
    first().state("move_to_clicked");
    step(500);
    EXPECT_NEAR(first().x, 150, 8);
    // The mover is still between a and b. It has to learn of the closed road in time to leave b
    // toward e instead of c.
    switchEdge("c", "d", "disable_edge");
    step(2900);
    EXPECT_NEAR((first().position() - GVec2f{300, 100}).length(), 0, 10);
    step(3000);
    EXPECT_THAT(std::tuple(first().position(), stateOf(kMover), object(2).x), FieldsAre(GVec2f{400, 300}, "idle", 1));
    // It already stands at the clicked node, so nothing is walked. The tally for this case counts,
    // and the one for arrivals stays at 1.
    first().state("move_to_clicked");
    EXPECT_EQ(object(3).x, 1);
}

TEST_F(IsoMover, ArrivesHoweverOftenItIsSentThere) {
    play(
        mover(kMover, R"(start="0" finish="2")", R"(<nst_finish obj="2" st="count"/><nst_place obj="3" st="count"/>)"));
    // All three orders come while it is still on the first road. It ends at b, the last finish
    // asked for, and the two tallies together count one arrival.
    for (const char* finish : {"2", "1", "1"}) {
        first().setParam("finish", finish);
        first().state("move_to");
        step(300);
    }
    step(3000);
    EXPECT_THAT(std::tuple(first().x, stateOf(kMover), object(2).x + object(3).x), FieldsAre(200, "idle", 1));
}

TEST_F(IsoMover, ArrivesAlsoWithMoreThanFullPower) {
    // The power is ten times its maximum and raises the speed. The mover must still stop exactly
    // at its finish and not run past it.
    play(mover(kMover, R"(start="0" finish="1" pow="100" pow_max="10" speed_k="3")"));
    first().state("move");
    step(2000);
    EXPECT_EQ(first().x, 200);
    first().state("move");
    EXPECT_EQ(first().x, 100) << "who waits at the finish meets it no more";
}

TEST_F(IsoMover, WaitsForARouteOrInFrontOfAClosedEdge) {
    play(mover(kMover, R"(start="2" finish="0")") + mover(kOther, R"(start="3" finish="0" softrecalc="1")") +
         R"(<crossroads n="3" nodes="1"/>)");
    switchEdge("1", "0", "disable_edge");
    // One cannot find any route and stays where it is. The other does not plan anew, so it walks
    // up to the closed edge and waits at b. Both set out as soon as the edge opens.
    first().state("move_to"), object(kOther).state("move");
    step(3000);
    EXPECT_THAT(std::tuple(stateOf(kMover), stateOf(kOther), object(kOther).x),
                FieldsAre("move_to", "next_spline", 200))
        << "the crossroads has not opened the edge";
    switchEdge("b", "a", "enable_edge");
    step(2100);
    EXPECT_THAT(std::tuple(first().x, object(kOther).x), FieldsAre(100, 100));
}

TEST_F(IsoMover, TakesANewFinishOnItsLastEdgeAndWhileItsRoadIsClosed) {
    play(mover(kMover, R"(start="0" finish="1")", R"(<nst_finish obj="2" st="count"/>)"));
    const auto sendTo = [&](const char* node) {
        first().setParam("finish", node);
        first().state("move_to_smooth");
        step(1500);
    };
    first().state("move");
    step(500);
    sendTo("2");
    step(1500);
    // It was sent on during its last edge, yet the first finish is reported as well as the second.
    EXPECT_THAT(std::tuple(first().x, object(2).x), FieldsAre(300, 2));
    for (const char* before : {"move_to", "move"}) {
        // The mover waits at c for a road that is closed. A new finish in the other direction has
        // to release it, whichever order it was waiting under. The last two lines of the loop
        // bring it back to c for the second round.
        switchEdge("c", "b", "disable_edge");
        first().setParam("start", "2");
        first().setParam("finish", "1");
        first().state(before);
        step(500);
        EXPECT_EQ(first().x, 300);
        sendTo("3");
        EXPECT_EQ(first().x, 400) << before;
        switchEdge("c", "b", "enable_edge");
        sendTo("2");
    }
    // The order given during the pause would lead to b. The one after it replaces that, and the
    // mover goes to d.
    first().state("pause");
    sendTo("1");
    first().setParam("finish", "3");
    first().state("move");
    step(1500);
    EXPECT_EQ(first().x, 400) << "the later order counts";
}

TEST_F(IsoMover, AfterARestItGoesOnFromWhereItStandsAndRoundARoadClosedMeanwhile) {
    play(mover(kMover, R"(start="0" finish="3")"));
    first().state("move");
    // Stops at the very moment when an edge begins, where nothing of the new road has been walked
    // yet and its start could be mistaken for a rest at the node.
    while (first().route().getPathNode() != 1)
        step();
    ASSERT_EQ(first().stateTime, 0) << "it has just set foot on its second road";
    first().state("idle");
    switchEdge("c", "d", "disable_edge");
    first().state("move_to_smooth");
    step(200);
    EXPECT_NEAR(first().x, 220, 5);
    // With the road to d closed, the way from c would have led back over b. Now that is closed and
    // the other open, so it must plan again on the road. About 80 and 100 pixels are left, which
    // fit into the two seconds.
    switchEdge("c", "b", "disable_edge");
    switchEdge("c", "d", "enable_edge");
    step(2000);
    EXPECT_EQ(first().x, 400);
}

TEST_F(IsoMover, GoesOnAfterAHealingAmidARestAndARestAmidAHealing) {
    play(mover(kMover, R"(start="0" finish="3" pause_time="300" pow_time="300")"));
    // Each list interrupts one halt by another, 100 ms apart. The whole road takes about three
    // seconds and a round at most 1.3, so a mover that is not walking at the end is stuck and has
    // not arrived.
    for (const std::vector<const char*>& states : {std::vector{"pause", "healing"},
                                                   {"healing", "pause"},
                                                   {"pause", "pause_wait", "pause"},
                                                   {"pause", "healing", "pause"},
                                                   {"healing", "pause", "healing"}}) {
        first().state("move");
        for (const char* state : states) {
            step(100);
            first().state(state);
        }
        step(1000);
        EXPECT_EQ(stateOf(kMover), "moving_spline") << states.front();
    }
}

TEST_F(IsoMover, BeginsEachVisitWhereItsParametersPutIt) {
    play(mover(kMover, R"(x="100" y="300" start="0")"));
    // Leaves once in the middle of the road and once after the arrival. Neither place may carry
    // over to the next visit.
    for (const int walkMs : {500, 5000}) {
        first().setParam("finish", "2");
        first().state("move_to");
        step(200);
        EXPECT_NEAR(first().x, 115, 5);
        step(walkMs);
        engine().navigation.nextScreenId = kScreenId;
        // The screen is asked for again while it is shown, and a frame without time starts the
        // change.
        frame(0);
        ASSERT_TRUE(settle());
        step(100);
        EXPECT_EQ(first().position(), (GVec2f{100, 300}));
    }
}

TEST_F(IsoMover, MovesAsDesignedAtTheNextVisitWhereverThePlayerHasSentIt) {
    play(mover(kMover, R"(start="0" finish="2" persist="1")"));
    // Comes back once within the same run and then twice after a new start, so what one start has
    // saved cannot disturb the next. The click led to d, but the finish from the parameters is c
    // and must still hold.
    for (const bool isNewStart : {false, true, true}) {
        first().state("move");
        step(500);
        click(400, 300);
        first().state("move_to_clicked");
        step(5000);
        EXPECT_EQ(first().x, 400);
        ASSERT_TRUE(isNewStart ? start() : revisit(*this));
        first().state("move");
        step(200);
        EXPECT_NEAR(first().x, 115, 5);
        step(5000);
        EXPECT_EQ(first().x, 300);
    }
}

TEST_F(IsoMover, BeginsEachVisitWithThePowerThatItWasGivenUnlessThatIsKept) {
    // The first mover keeps nothing and the others keep their power in one way each, so the
    // expected lists differ only in their first number.
    const char* kept[] = {"", R"(memo="1")", R"(persist="1")", R"(powsave="1")"};
    std::string movers;
    for (int i = 0; i < 4; ++i)
        movers += mover(kMover + i, std::string(R"(pow="50" pow_delta="-10" )") + kept[i]);
    play(movers);
    const auto powersAfterAVisit = [&] {
        std::vector<float> powers;
        for (int i = 0; i < 4; ++i)
            object(kMover + i).state("change_pow");
        EXPECT_TRUE(revisit(*this));
        for (int i = 0; i < 4; ++i)
            powers.push_back(object<GIsoMover>(kMover + i).power().value());
        return powers;
    };
    EXPECT_THAT(powersAfterAVisit(), ElementsAre(50, 40, 40, 40));
    first().state("change_pow");
    // The first mover is given 80 after its power was lowered. The visit then starts it at 80,
    // although another 10 was taken before leaving, while the others go on from 40 to 30.
    first().giveParam("pow", "80");
    step(100);
    EXPECT_THAT(powersAfterAVisit(), ElementsAre(80, 30, 30, 30));
}

TEST_F(IsoMover, StaysWhereItIsAndItsRoadClosedWhenAParameterIsSet) {
    play(mover(kMover, R"(start="0" finish="1")"));
    first().state("move");
    step(2000);
    switchEdge("b", "c", "disable_edge");
    // init() runs on the map as well as on the mover. It may neither open the closed road nor put
    // the mover back to its start.
    for (const int id : {kMap, kMover}) {
        object(id).giveParam("finish", "2");
        object(id).init();
    }
    EXPECT_EQ(first().position(), (GVec2f{200, 300}));
    first().giveParam("res1", "5");
    // Standing at b after a walk to the right, it shows the picture of that direction. This is the
    // one replaced, so the change is seen without a step of walking.
    first().init();
    step();
    EXPECT_THAT(drawn(), ElementsAre(5)) << "the picture that it shows was exchanged";
    first().state("move_to");
    step(1000);
    EXPECT_LT(first().y, 290) << "it goes round";
}

TEST_F(IsoMover, LeapsToItsStartAlsoWhenThatIsItsFinish) {
    // With start and finish the same, the route has no edge to put the mover on, so it has to be
    // placed at the node by itself.
    const std::string attributes = R"(start="3" finish="3")";
    play(mover(kMover, attributes) + mover(kOther, attributes));
    for (const auto& [id, state] : {std::pair{kMover, "move"}, {kOther, "move_to"}}) {
        object(id).state(state);
        EXPECT_EQ(object(id).position(), (GVec2f{400, 300})) << state;
    }
}

TEST_F(IsoMover, WithoutAStartSetsOutFromTheNearestNode) {
    // From (110, 290) it is about 14 pixels to a and 91 to b, so the route begins at a.
    play(mover(kMover, R"(x="110" y="290" finish="2")"));
    first().state("move");
    step(200);
    EXPECT_EQ(stateOf(kMover), "moving_spline");
    EXPECT_EQ(first().route().getPathNode(), 0);
}

TEST_F(IsoMover, ItsSpeedAndClipFollowPowerAndDirection) {
    play(mover(kMover, R"(start="3" finish="2" pow="50" speed_1="2" fixangle="1")"));
    first().state("move");
    step(200);
    EXPECT_EQ(first().getParamStr("vel"), "60.00");
    // It has gone 24 pixels in 200 ms, which is 120 a second, twice the speed of 60 that it
    // reports, as speed_1 is 2.
    EXPECT_NEAR(first().route().distance, 24, 1);
    const DrawnQuad quad = media.drawnImages().front();
    EXPECT_THAT(quad.clip, AnyOf(2, 3));
    EXPECT_GT(quad.corners[0].x, quad.corners[1].x) << "the clip for the right is mirrored";
    EXPECT_NEAR(std::abs(first().angle), 30, 0.01);

    ASSERT_TRUE(revisit(*this));
    const DrawnQuad anew = media.drawnImages().front();
    EXPECT_LT(anew.corners[0].x, anew.corners[2].x) << "it begins as it was designed";
}

TEST_F(IsoMover, StopsBehindAnotherAndChasesIt) {
    // The other one creeps at a speed of 1 and is near 298 after three seconds. With a stop radius
    // of 30 the follower halts near 268. Mover 13 stands on the same road and is passed.
    play(mover(kMover, R"(start="0" finish="3" stopradius="30")") +
         mover(kOther, R"(mtype="4" start="2" finish="1" vel_max="1")") + mover(13, R"(x="150" y="300")") +
         mover(12, R"(start="1" finish="3" chasetype="4" chaseradius="900" edge_t_max="2" vis="0")"));
    object(kOther).state("move");
    first().state("move");
    step(3000);
    EXPECT_THAT(std::tuple(first().x, first().blocker()), FieldsAre(FloatNear(268, 3), &object(kOther)))
        << "one that has never walked is in nobody's way";
    object(kOther).setParam("start", "3");
    object(kOther).setParam("finish", "2");
    object(kOther).state("move");
    step(100);
    EXPECT_GT(first().x, 272);
    object(12).state("move");
    // The hidden chaser was meant for d. It takes over node 2, where the one that it follows is
    // heading.
    EXPECT_EQ(object(12).getParamInt("finish"), 2);
}

TEST_F(IsoMover, PassesOneThatWalksToAndFroBeforeItForEver) {
    play(mover(kMover, R"(start="0" finish="3" stopradius="150")") + mover(kOther, R"(start="1" finish="2")"));
    object(kOther).state("move");
    first().state("move");
    // The other turns back at each end for thirty seconds, so the road ahead is never free for
    // long. Waiting for it to clear would take for ever, and the mover has to get past.
    for (int time = 0; time < 30'000; time += 10) {
        step(10);
        if (stateOf(kOther) != "idle")
            continue;
        // The exact comparison works because a mover that has arrived stands precisely on its
        // node.
        object(kOther).setParam("finish", object(kOther).x == 200 ? "2" : "1");
        object(kOther).state("move_to_smooth");
    }
    EXPECT_EQ(first().x, 400);
}

TEST_F(IsoMover, ChasesOnlyWhereRoadsLead) {
    play(mover(kOther, R"(x="400" y="300" start="3" finish="3" mtype="4")") +
         mover(kMover, R"(start="0" finish="2" edge_t_max="2" chasetype="4" chaseradius="900")"));
    // The prey stands at d. One way there is closed now, and the other has type 3, above the limit
    // of 2. The chaser must not wait for it and goes to its own finish.
    switchEdge("e", "d", "disable_edge");
    object(kOther).state("move");
    first().state("move");
    step(3000);
    EXPECT_EQ(first().x, 300);
}

TEST_F(IsoMover, OneThatHasReachedItsPreyCanStillGoToItsFinish) {
    play(mover(kOther, R"(x="200" y="300" start="1" finish="1" mtype="4")") +
         mover(kMover, R"(start="0" finish="3" chasetype="4" chaseradius="900")"));
    object(kOther).state("move");
    first().state("move");
    step(3000);
    EXPECT_EQ(first().x, 200);
    first().state("move_to");
    step(3000);
    EXPECT_EQ(first().x, 200) << "the other is still here";
    // Only what can be seen is chased, so hiding the prey lets the same order lead on to the
    // finish.
    object(kOther).visible = false;
    first().state("move_to");
    step(5000);
    EXPECT_EQ(first().x, 400);
}

TEST_F(IsoMover, WithOneImageIsSeenInEveryDirectionAndLeapsToAStraightWay) {
    play(R"(<obj id="10" type="isomover" res0="1" start="4" finish="3"/>)");
    // First along the curve from e, then, without a rest, on the straight road from b to a. The
    // height of 300 at the end shows that nothing of the curve is left over.
    for (const auto& [start, finish] : {std::pair{"4", "3"}, {"1", "0"}}) {
        first().setParam("start", start);
        first().setParam("finish", finish);
        first().state("move");
        step(500);
        EXPECT_THAT(drawn(), ElementsAre(1));
    }
    EXPECT_EQ(first().y, 300);
}

TEST_F(IsoMover, GoesWhereThePlayerClicksWhateverItChasesOrHasToHeal) {
    // One setting chases, one has no power and no speed without it, and one fails at zero power.
    // The click must win over each of them.
    const char* settings[] = {R"(chasetype="4" chaseradius="900")", R"(pow="0" speed_k="0")",
                              R"(pow="0" zerofail="1" pow_time="500")"};
    std::string players;
    for (int i = 0; i < std::ssize(settings); ++i)
        players += mover(20 + i, R"(start="1" finish="3" )" + std::string(settings[i]));
    play(mover(kOther, R"(mtype="4" start="1" finish="0")") + players);
    object(kOther).state("move");
    click(400, 300);
    for (int i = 0; i < std::ssize(settings); ++i) {
        object(20 + i).state("move");
        object(20 + i).state("healing");
        object(20 + i).state("move_to_clicked");
    }
    step(4000);
    for (int i = 0; i < std::ssize(settings); ++i)
        EXPECT_EQ(object(20 + i).x, 400) << settings[i];
}

TEST_F(IsoMover, AnActBeginsOnceEachTimeTheTwoMeet) {
    // The last one stands in front of the mover that waits for the click.
    play(mover(kOther, R"(x="200" y="300" mtype="1")") + mover(12, R"(x="182" y="301")") +
         mover(kMover, R"(start="0" finish="1" mradius="20")", R"(<act mtype="1"/>)"));
    first().state("move");
    for (const int away : {300, 400}) {
        step(2000);
        EXPECT_EQ(stateOf(kMover), "acting_wait");
        click(static_cast<float>(away), 300);
        // The order to leave comes while it waits, and the click on the mover then begins the act.
        // Afterwards it must walk away without starting the same act again, and meet anew when it
        // is sent back.
        first().state("move_to_clicked");
        click(first().x, first().y);
        step(4000);
        EXPECT_THAT(std::tuple(stateOf(kMover), first().x), FieldsAre("idle", away));
        click(200, 300);
        first().state("move_to_clicked");
    }
}

TEST_F(IsoMover, MeetsAnotherShowsItsPanelAndActsOnAClick) {
    play(
        mover(kOther, R"(x="300" y="300" mtype="1")") +
        mover(
            kMover, R"(start="0" finish="3" mradius="50" resa="5" digBg="6" digNorm="8" dy="-50" pow="20" speed_k="1")",
            R"(<act mtype="1" ico="7" stype="2" stime="5000" atime="1000" alife_o="-10" deltalife="-30" o_fail="1" snd_wait="9" obj_w="2" st_w="count"/>
               <nst_low_time val="3000" obj="3" st="count"/>)"));
    first().state("move");
    step(2500);
    EXPECT_EQ(stateOf(kMover) + ' ' + stateOf(kOther), "acting_wait being_acted");
    // The figure comes first, then the panel, the icon and four digits over it.
    EXPECT_THAT(drawn(), ElementsAre(5, 6, 7, 8, 8, 8, 8));
    EXPECT_EQ(object(3).x, 0);
    // The wait lasts 5000 ms and the warning is due when 3000 are left, which happens between
    // these two looks.
    step(1500);
    EXPECT_EQ(object(3).x, 1);
    // The figure is shown 50 pixels above its place on the road at 300, so it is clicked at 250.
    click(first().x, 250);
    EXPECT_EQ(stateOf(kMover), "acting");
    EXPECT_FALSE(media.sounds.played.front().playing);
    step(1000);
    // The mover loses 30 of its 20 and stops at 0. The other loses 10 of 100 and fails, since the
    // act demands that whatever power it has left.
    EXPECT_THAT(
        std::tuple(stateOf(kOther), object(2).x, first().getParamFloat("pow"), object(kOther).getParamFloat("pow")),
        FieldsAre("fail", 1, 0, FloatNear(90, 0.1F)));
    const float stoppedAt = first().x;
    // It goes on from where it stood. A leap to its start or to the next node would leave the
    // range of 15 pixels.
    first().state("move_to_smooth");
    step(100);
    EXPECT_THAT(first().x, AllOf(Gt(stoppedAt), Lt(stoppedAt + 15)));
}

TEST_F(IsoMover, OneThatAnActLeavesWithoutPowerFailsOnce) {
    play(mover(kMover, R"(x="300" y="300")", R"(<act mtype="1" stype="1" atype="2" atime="1000" alife_o="-100"/>)") +
         mover(kOther, R"(x="300" y="310" mtype="1" pow="50" zerofail="1")", R"(<nst_fail obj="2" st="count"/>)"));
    step(5000);
    EXPECT_EQ(stateOf(kMover), "idle");
    EXPECT_EQ(object(2).x, 2) << "as it is held, and as it fails";
}

TEST_F(IsoMover, OneThatLosesItsPowerInAnActOfItsOwnIsNotHeldToo) {
    // The failing one has an act of nine seconds under way while the other waits for it. It must
    // fail from its own act only, and not be held and then fail a second time as a partner.
    play(mover(kOther, R"(x="300" y="310" mtype="1" mtarget="1" pow="50" zerofail="1")",
               R"(<act mtype="-2" stype="1" atype="2" atime="9000"/><nst_fail obj="2" st="count"/>)") +
         mover(kMover, R"(x="300" y="300")", R"(<act mtype="1" stype="1" atype="2" atime="1000"/>)"));
    step(500);
    ASSERT_EQ(stateOf(kOther) + stateOf(kMover), "actingacting_wait");
    object(kOther).setParam("pow", "0");
    step(5000);
    EXPECT_EQ(object(2).x, 1);
}

TEST_F(IsoMover, AnActThatIsKeptIsHeardAgainAtTheNextVisit) {
    play(mover(kMover, R"(x="200" y="300" memo="1")", R"(<act mtype="-2" stype="1" atime="5000" snd_act="9"/>)"));
    step(1000);
    EXPECT_THAT(media.sounds.heard(), ElementsAre(9));
    // The kept act goes on after the return, so its sound has to be started again. When the mover
    // is destroyed, the sound must end with it.
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(stateOf(kMover), "acting");
    EXPECT_THAT(media.sounds.heard(), ElementsAre(9));
    first().destroy();
    step();
    EXPECT_THAT(media.sounds.heard(), IsEmpty());
}

TEST_F(IsoMover, AClickOnTheActsIconCountsWhereItIsShown) {
    media.addImage(30, 90, 90, {.px = 45, .py = 45});
    play(mover(kMover, R"(x="200" y="300" dy="-60")", R"(<act mtype="-2" ico="30" ico_shift="-10" atime="500"/>)"));
    step(1000);
    // Both clicks are less than 45 pixels to the right of the middle and so within the width of
    // the icon. Only the height tells them apart: this one is where the mover stands on the map,
    // the next where the raised icon is drawn.
    click(230, 300);
    EXPECT_EQ(stateOf(kMover), "acting_wait") << "beside it";
    click(210, 220);
    EXPECT_EQ(stateOf(kMover), "acting");
}

TEST_F(IsoMover, OneThatEndsTheWaitFreesThePartner) {
    // Mover 10 waits with number 11 as its partner. Number 12 is just as near but of another type
    // and stays idle. The one that walks up is of the type that ends the wait, and then both must
    // be idle.
    play(mover(kMover, R"(x="200" y="300")", R"(<act mtype="1" mtype_a="2" atype="1"/>)") +
         mover(kOther, R"(x="200" y="310" mtype="1")") + mover(12, R"(x="200" y="320" mtype="-1")") +
         mover(13, R"(start="3" finish="1" mtype="2")"));
    step(100);
    EXPECT_EQ(stateOf(kMover) + ' ' + stateOf(kOther) + ' ' + stateOf(12), "acting_wait being_acted idle");
    object(13).state("move");
    step(2000);
    EXPECT_EQ(stateOf(kMover) + ' ' + stateOf(kOther), "idle idle");
}

TEST_F(IsoMover, AnActThatIsBrokenOffFreesThePartner) {
    play(mover(kOther, R"(x="300" y="300" mtype="1")") +
         mover(kMover, R"(x="300" y="280")", R"(<act mtype="1" o_move="1"/>)"));
    step();
    EXPECT_EQ(stateOf(kOther), "being_acted");
    // No step follows, so the partner has to be released in the change of state itself.
    first().state("disappear");
    EXPECT_EQ(stateOf(kOther), "idle");
}

TEST_F(IsoMover, AnActThatBeginsAnewFreesAPartnerThatIsKept) {
    // Only the partner is kept over the visit, and it was held when the screen was left. The mover
    // starts anew far away, so nobody would release the partner later.
    play(mover(kOther, R"(x="300" y="300" mtype="1" memo="1")") +
         mover(kMover, R"(x="100" y="300" start="0" finish="2")", R"(<act mtype="1"/>)"));
    first().state("move");
    step(5000);
    EXPECT_EQ(stateOf(kOther), "being_acted");
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(stateOf(kOther), "idle");
}

TEST(IsoMoverWithItems, EachWayOfWaitingAndActingEnds) {
    const std::tuple<const char*, const char*, float> cases[] = {
        {R"(stype="0")", "acting_wait", 50},         {R"(stype="1" atype="1" deltalife="99")", "idle", 100},
        {R"(stype="2" stime="500")", "fail", 50},    {R"(stype="2" stime="-1" atime="9000")", "acting", 50},
        {R"(stype="3" slife="-100")", "fail", 0},    {R"(stype="1" atype="3" alife="100")", "idle", 100},
        {R"(stype="1" item="4")", "acting_wait", 50}};
    for (const auto& [act, state, power] : cases) {
        EconomyRig rig({{"", R"(<item nm="4"/>)"},
                        {},
                        IsoMover::mover(kMover, R"(pow="50" eitems="2")",
                                        formatText(R"(<act mtype="-2" minlife="1" maxlife="50" %s/>)", act))});
        rig.step(1000);
        EXPECT_THAT(std::tuple(rig.stateOf(kMover), rig.object(kMover).getParamFloat("pow")), FieldsAre(state, power))
            << act;
    }
}

TEST(IsoMoverWithItems, AsksForThemToActToPauseAndToHeal) {
    constexpr int kWindow = 20;
    EconomyRig rig(
        {{"", R"(<item nm="4" begnum="3" use="0"/><item nm="5" begnum="1"/><item nm="6" begnum="1"/>)"},
         {R"(buwnd="20" buuse="21")"},
         EconomyRig::windows({kWindow}) + SceneRig::tally(22) +
             R"(<obj id="21" type="button" res="70" rdn="71" x="300" y="300"><nst obj="2" st="use"/></obj>)" +
             IsoMover::mover(kMover, R"(x="50" y="50" eitems="2" pow_min="30" pow_item="5" pow_time="700" pause_item="6"
                                        pause_time="500" param="0" pow_delta="-80" powsave="1")",
                             R"(<act item="4" atime="500"/><nst_heal obj="22" st="count"/>)")});
    GIsoMover& mover = rig.object<GIsoMover>(kMover);
    // Waits for the window, presses the button in it that uses the item, and returns the state of
    // the mover, so each call spends time and an item.
    const auto use = [&] {
        rig.step(300);
        rig.click(300, 300);
        return rig.stateOf(kMover);
    };
    mover.state("prepare_acting");
    rig.click(50, 50);
    EXPECT_EQ(rig.stateOf(kWindow), "open");
    EXPECT_EQ(use(), "acting");
    EXPECT_EQ(rig.owned(4), 2) << "the deed takes no second one";
    rig.step(600);

    mover.state("prepare_acting");
    rig.click(50, 50);
    // A script begins the act while the window still asks for the item. The item is taken as if it
    // had been used there, and the window closes. The pause that follows interrupts the act and
    // must not charge for it again.
    mover.state("acting");
    EXPECT_THAT(std::tuple(rig.owned(4), rig.stateOf(kWindow)), FieldsAre(1, "hide"));
    mover.state("pause");
    rig.step(550);
    EXPECT_THAT(std::tuple(rig.stateOf(kMover), rig.owned(4)), FieldsAre("acting", 1)) << "a pause costs no item";
    rig.step(600);

    mover.state("pause_wait");
    rig.object(kWindow).state("hide");
    rig.step();
    EXPECT_EQ(rig.stateOf(kMover), "idle") << "the window was closed without a choice";
    mover.state("pause_wait");
    EXPECT_EQ(use(), "pause");
    rig.step(600);
    // From 100 this leaves 20, which is below the minimum of 30. The click after it therefore asks
    // for the healing item instead of anything else.
    mover.state("change_pow");
    EXPECT_EQ(rig.options().getPlayerFloat("isomover10.pow"), 20);
    rig.click(50, 50);
    EXPECT_EQ(use(), "healing");
    rig.step(800);
    EXPECT_THAT(std::tuple(rig.stateOf(kMover), mover.power().value(), rig.object(22).x, rig.owned(5), rig.owned(6)),
                FieldsAre("idle", 100, 1, 0, 0));

    mover.state("change_pow");
    // The power was just lowered to 20 and saved for the player of that moment. With another
    // player, init() must not find that value and begins at 100.
    for (const char* name : {"Ann", "Bob"})
        rig.options().addPlayer(name);
    mover.init();
    EXPECT_EQ(mover.power().value(), 100) << "another player does not begin with what this one had left";
}

TEST(IsoMoverWithItems, TakesOnlyWhatItHasAskedForAndOnlyWhileItIsSeen) {
    enum { kMedicine = 4, kBread = 7, kBoxOfMedicine = 8 };
    // The box contains five of the medicine. Either one answers a request for the other, while
    // bread is no answer to either. In the last case the screen is left first, and using the right
    // item then must not start an act on a map that nobody sees.
    const struct {
        int asked;
        bool goesAway;
        int used;
        const char* state;
    } cases[] = {{kMedicine, false, kBread, "acting_wait"},    {kMedicine, false, kMedicine, "acting"},
                 {kMedicine, false, kBoxOfMedicine, "acting"}, {kBoxOfMedicine, false, kBoxOfMedicine, "acting"},
                 {kBoxOfMedicine, false, kMedicine, "acting"}, {kMedicine, true, kMedicine, "acting_wait"}};
    for (const auto& [asked, goesAway, used, state] : cases) {
        EconomyRig rig(
            {{R"(beg_en="1" max_en="9")", R"(<item nm="4" begnum="2" use="0"/><item nm="7" begnum="2" en="1"/>
                                                        <item nm="8" use_id="4" num="5"/>)"},
             {R"(buwnd="20")"},
             EconomyRig::windows({20}) +
                 formatText(R"(<obj id="9" type="isomap" memo="1"><obj id="10" type="isomover" memo="1" res0="1"
                                          x="50" y="50" eitems="2" param="0"><act item="%d" atime="9000"/></obj></obj>)",
                            asked)});
        rig.object(kMover).state("prepare_acting");
        rig.click(50, 50);
        rig.step(300);
        // Map and mover are kept, so the mover still exists in its waiting state while the other
        // screen is shown.
        if (goesAway) {
            ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
        }
        rig.object<IItems>(2).useItemById(used);
        rig.step(300);
        EXPECT_EQ(rig.stateOf(kMover), state) << asked << goesAway << used;
    }
}

TEST_F(IsoMover, WalksOnWhenItIsToBeginAnActThatItDoesNotHave) {
    play(mover(kMover, R"(start="0" finish="3")"));
    first().state("move");
    for (const char* state : {"prepare_acting", "start_acting"}) {
        first().state(state);
        EXPECT_EQ(stateOf(kMover), "moving_spline") << state;
    }
}

TEST_F(IsoMover, FailsAndDisappearsWithoutPower) {
    play(mover(kMover, R"(zerofail="1" pow="0" fail_time="200" appear_time="200" resf="5" char_ico="7")",
               R"(<nst_fail obj="2" st="count"/>)"));
    step(100);
    EXPECT_THAT(drawn(), ElementsAre(5, 7));
    step(1000);
    // Failing and fading take 200 ms each and are over by now. The mover rests, invisible, and
    // having no power left does not make it fail again.
    EXPECT_THAT(std::tuple(stateOf(kMover), first().alpha(), object(2).x), FieldsAre("idle", 0, 1));
}

TEST_F(IsoMover, OneWhoseActHasFailedDisappears) {
    const char* times = R"(fail_time="200" appear_time="200")";
    // One act needs no partner and the other has one, as all three stand at the same place. The
    // wait of 300 ms, the failing and the fading make 700, well within the second.
    play(mover(kMover, times, R"(<act mtype="-2" stype="2" stime="300"/>)") + mover(kOther, R"(mtype="1")") +
         mover(12, times, R"(<act mtype="1" stype="2" stime="300"/>)"));
    step(1000);
    for (const int id : {kMover, 12})
        EXPECT_THAT(std::tuple(stateOf(id), object(id).alpha()), FieldsAre("idle", 0));
}

TEST_F(IsoMover, TheMapDrawsTheNearerOneLastAndLeansModelsByHeight) {
    play(mover(kMover, R"(y="200" sx="2")", R"(<obj id="20" type="image"/>)") + mover(kOther, R"(y="100")"));
    step();
    // The mover was loaded first but stands lower on the screen, so the map has moved it behind
    // the other in its list, to be drawn last.
    EXPECT_EQ(object(kMap).children().back(), &first());
    // The stretch of the mover applies to its own picture and is not passed on to its child.
    EXPECT_EQ(object(20).getAbsScaleX(), 1);
    // The pitch rises from 45 at the middle to 90 at 300, half of the screen height. Continued to
    // -400, that line would give -15, so the result is held at 0.
    for (const auto& [height, pitch] : {std::pair{-400.0F, 0}, {0, 45}, {300, 90}})
        EXPECT_EQ(object<GIsoMap>(kMap).pitchAt(height), pitch);
}

} // namespace
} // namespace tessarine::viewer
