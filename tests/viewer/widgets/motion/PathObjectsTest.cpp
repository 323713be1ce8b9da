/*
 * Drives emitters, ribbons and a progress map through small scenes written as XML, and compares
 * what they hand out or draw with positions worked out from that XML. The map's tests share a
 * fixture: load() builds three places joined by two edges, progress() stores the player's numbers
 * and switches the map's state, and drawn() turns the last frame into text. progress() ends with a
 * frame, so drawn() can follow it directly; after a visit to another screen a test has to draw one
 * itself. The last test runs the graph without a scene.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/widgets/motion/GEmitter.h"
#include "viewer/widgets/motion/GRibbon.h"
#include "viewer/widgets/motion/graph/GGraphProgress.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using test::SceneRig;

TEST(Emitter, HandsOutItsPointsInTheCoordinatesOfWhoAsks) {
    SceneRig rig(R"(<obj id="1" type="emitter" x="100" y="50" sx="2" defVel="3"><point pX="10" pAngl="45"/></obj>
                    <obj id="2" type="emitter" vis="0"/><obj id="3" type="emitter" useDef="0"/>
                    <obj id="4" type="image" x="20" y="20"/>)");
    std::vector<GEmitterPoint> points;
    // Emitters 2 and 3 have to add nothing, one being hidden and the other without its default
    // point. Both expected points come from emitter 1: its default point, then the listed one.
    for (const int id : {1, 2, 3})
        rig.object<GEmitter>(id).collectPoints(points, &rig.object(4));
    ASSERT_EQ(points.size(), 2U);
    EXPECT_EQ(points[0].velocity, 3);
    // The point's 10 times the scale of 2, plus 100, is 120; less the image's own 20 that makes
    // 100. Vertically 50 less 20 makes 30.
    EXPECT_EQ(points[1].pos, (GVec2f{100, 30}));
    EXPECT_EQ(points[1].angle, 45);
}

TEST(Ribbon, CutsItsPathIntoQuads) {
    // The path is 100 long. Among the rows that expect 0 are a slice longer than the path, one of
    // no or nearly no length, no steps, and an image that is missing or has no size. Such a ribbon
    // must stay empty.
    const std::pair<const char*, std::size_t> cases[]{{R"(res="1" splh="20")", 49},
                                                      {R"(res="1" splh="20" mode="1")", 50},
                                                      {R"(res="1" splh="20" mode="1" spl2="1,1")", 0},
                                                      {R"(res="1" splh="20" mode="2")", 0},
                                                      {R"(res="1" splh="2000")", 0},
                                                      {R"(res="1" splh="0")", 0},
                                                      {R"(res="1" splh="0.00001")", 0},
                                                      {R"(res="1" steps="0")", 0},
                                                      {R"(res="2")", 0},
                                                      {"", 0}};
    for (const auto& [attributes, count] : cases) {
        SceneRig rig;
        rig.media.addImage(1, 20, 20);
        rig.media.addImage(2, 0, 0);
        rig.load(formatText(R"(<obj id="1" type="ribbon" spl1="50,0,50,100" %s/>)", attributes));
        const auto& quads = rig.object<GRibbon>(1).quads();
        ASSERT_EQ(quads.size(), count) << attributes;
        if (count > 0) {
            EXPECT_EQ(std::abs(quads.back()[0].x - quads.back()[1].x), 20);
        }
    }
}

TEST(Ribbon, ScrollsItsSlicesWithinTheImageAndMarksInnerKnots) {
    SceneRig rig;
    rig.media.addImage(1, 16, 16);
    rig.media.addImage(2, 8, 8, {.px = 4, .py = 4});
    rig.load(R"(<obj id="1" type="ribbon" res="1" reskn="2" knep="0" splh="32" steps="4" vel="100"
                     spl1="0,50,400,50,400,450"/>)");
    const auto firstSlice = [&] { return rig.media.device.batches.at(0).vertices.at(0).texCoord.x; };
    rig.frame(0);
    EXPECT_EQ(firstSlice(), 0.25);
    // The inner knot lies at (400, 50), and a box that starts at (392, 42) and measures 16 by 16
    // is centred on it.
    EXPECT_EQ(rig.media.drawnImages().back().bounds, (GRectf{392, 42, 16, 16}));
    for (const Vertex& vertex : rig.media.device.batches.at(0).vertices)
        EXPECT_GE(vertex.texCoord.x, 0);
    rig.step(100);
    EXPECT_EQ(firstSlice(), 0.5);
}

class GraphProgress : public testing::Test {
protected:
    /// Three places in a row, 200 pixels apart, joined by 3 and 4 steps.
    void load(const std::string& attributes) {
        for (const int image : {1, 2, 3, 4})
            rig.media.addImage(image, 10, 10, {.px = 5, .py = 5});
        rig.media.addImage(5, 6, 8, {.frames = 10});
        // The first edge names a place 7 among only three, so it has to be reported and dropped
        // while the other two keep working. On screen the places lie at x 100, 300 and 500.
        rig.load(R"(<obj id="8" type="options"/><obj id="1" type="graphprogress" x="100" y="100" node_open="1"
            node_closed="2" step_open="3" step_closed="4" digits="5" pointer="2" anim_time="100" obj="9" st="node"
            obj_st="9" st_st="step" value_opt1="done" value_opt2="steps" value_opt3="at" )" +
                 attributes + R"(>
            <node nm="a"/><node nm="b" x="200"/><node nm="c" x="400"/><edge n1="0" n2="7"/>
            <edge n1="0" n2="1" weight="3" path="0,0,200,0"/><edge n1="1" n2="2" weight="4" path="200,0,400,0"/></obj>
            <obj id="2" type="image" x="7"/><obj id="9" type="machine"><st id="idle"/><st id="node"/><st id="step"/></obj>)");
    }
    void progress(int done, int steps, int at, const char* state = "value") {
        // The values go in before the state is set, because setting it is what makes the map show
        // them. The frame of length 0 then draws the result without moving time on.
        for (const auto& [key, value] : {std::pair{"done", done}, {"steps", steps}, {"at", at}})
            rig.engine().options()->setPlayerInt(key, value);
        rig.object(1).state(state);
        rig.frame(0);
    }
    /// The ids of the images, and the frame in place of the id for a digit.
    std::string drawn() {
        std::string text;
        // The clip is the index into the text, so an image with an id above 5 would need its own
        // character here.
        for (const test::DrawnQuad& quad : rig.media.drawnImages())
            text += quad.clip == 5 ? std::to_string(quad.frame) : std::string(1, " Oo+-"[quad.clip]);
        return text;
    }

    SceneRig rig;
};

TEST_F(GraphProgress, APlainValueFillsStepsOnly) {
    load(R"(value="5")");
    rig.step();
    // Five of seven steps are filled. That is past the second place, which lies after three, and
    // still no place opens.
    EXPECT_EQ(drawn(), "+++++--ooo");
    EXPECT_THAT(consoleLines(), testing::Contains("Invalid edge 0\n"));
}

TEST_F(GraphProgress, ThePlayersValuesOpenPlacesAndMoveThePointer) {
    load("");
    EXPECT_EQ(rig.object(2).localToScreen(), (GVec2f{100, 100}));
    progress(0, 2, 0);
    EXPECT_EQ(drawn(), "++-----O1oo");
    EXPECT_EQ(rig.object(1).getParam("segment_max"), "2");

    progress(0, 4, 2);
    // The player has four steps but the first edge only three: it fills up and opens the second
    // place, and nothing spills into the next edge.
    EXPECT_EQ(drawn(), "+++----O1O2o");
    // At 2 of 4 steps the pointer is halfway along the 200 pixels. The share is taken of the
    // player's four steps, not of the edge's three.
    EXPECT_NEAR(rig.object(2).x, 100, 0.01);
    EXPECT_EQ(rig.engine().options()->getPlayerInt("graph_progress.segment_flag"), 2);

    progress(0, 4, 4, "value_animation");
    rig.step(50);
    EXPECT_THAT(rig.object(2).x, testing::AllOf(testing::Gt(140), testing::Lt(199)));
    rig.step(50);
    EXPECT_EQ(rig.object(2).x, 200);
}

TEST_F(GraphProgress, AKeptMapShowsWhatTheLastLevelHasOpened) {
    load(R"(memo="1")");
    progress(1, 0, 0);
    EXPECT_EQ(drawn(), "+++----O1O2o");
    EXPECT_EQ(rig.object(2).x, 200);
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    rig.engine().options()->setPlayerInt("done", 2);
    ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
    rig.frame(0);
    EXPECT_EQ(drawn(), "+++++++O1O2O3");
    EXPECT_EQ(rig.object(2).x, 400);
}

TEST_F(GraphProgress, AGlideIsShownOnce) {
    load("");
    progress(2, 0, 0);
    ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    // Asked for while another screen is showing, the glide has to wait for the return. After 30 of
    // its 100 ms the pointer is still under way; on the next visit it stands at 200 at once.
    progress(1, 0, 0, "value_animation");
    for (const bool isSeen : {false, true}) {
        ASSERT_TRUE(visit(rig, SceneRig::kScreenId));
        rig.step(30);
        EXPECT_EQ(rig.object(2).x == 200, isSeen) << rig.object(2).x;
        ASSERT_TRUE(visit(rig, SceneRig::kOtherScreenId));
    }
}

TEST_F(GraphProgress, OnlyOpenPlacesAndFilledStepsReportATap) {
    load("");
    progress(1, 1, 0);
    // The invalid edge was not kept, so index 1 is the second valid one. Its step 0 is filled and
    // its step 1 is not.
    const auto& steps = rig.object<GGraphProgress>(1).graph().edges()[1].steps;
    rig.click(500, 100);
    rig.click(100 + steps[1].pos.x, 100);
    EXPECT_EQ(rig.stateOf(9), "idle");

    rig.click(305, 105);
    EXPECT_EQ(rig.stateOf(9), "node");
    EXPECT_EQ(rig.object(1).getParam("node_name"), "b");
    rig.click(100 + steps[0].pos.x, 100);
    EXPECT_EQ(rig.stateOf(9), "step");
    EXPECT_EQ(rig.object(1).getParam("node_step"), "0");
    EXPECT_EQ(rig.object(1).getParam("node_step_tot"), "5");
}

TEST(ProgressGraph, CopesWithoutNodesEdgesOrWeight) {
    // An edge of weight 0 offers nothing to divide by, so the pointer goes to its end at 9. A
    // single place has no edge to follow and keeps the pointer at 5.
    const std::pair<const char*, std::optional<GVec2f>> cases[]{
        {"<obj/>", std::nullopt},
        {R"(<obj><node x="5"/></obj>)", GVec2f{5, 0}},
        {R"(<obj><node/><node x="9"/><edge n2="1" weight="0" path="0,0,9,0"/></obj>)", GVec2f{9, 0}}};
    for (const auto& [text, place] : cases) {
        GData element;
        ASSERT_TRUE(element.loadFromString(text));
        ProgressGraph graph;
        graph.read(element);
        graph.apply({0, 1, 1});
        EXPECT_EQ(graph.pointerPlace(), place) << text;
        EXPECT_EQ(graph.glide().from, 0) << text;
        EXPECT_TRUE(graph.nodes().empty() || graph.nodes().front().open) << text;
    }
}

} // namespace
} // namespace tessarine::viewer
