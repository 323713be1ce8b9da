/*
 * Flies particles from an emitter in a small scene and checks how many live, where they go and how
 * they look. Rates, totals and lifetimes are set in the markup; a test then lets exact stretches
 * of time pass and looks at the performer's pool or the drawn images. Births and flight are
 * separate, so births can stop while the living go on.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

TEST(FlyerRate, BelowOneAFrameStillMakesParticles) {
    for (const int interval : {1, 100}) {
        test::SceneRig rig;
        rig.media.addImage(1, 4, 4);
        // Both intervals come to 20 births in 2000 ms: one each 100 ms, or one each 1 ms held to
        // max, 0.01 per ms. Fractions of a particle have to be carried from frame to frame, or
        // none would be born.
        rig.load(formatText(R"(<obj id="1" type="flyer" res="1" num="99" nms="%d" tot="-1" max="0.01"/>)", interval));
        rig.step(2000);
        EXPECT_NEAR(rig.object<GFlyer>(1).performer()->alive(), 20, 1) << interval;
    }
}

class Flyer : public testing::Test {
protected:
    GFlyer& load(const std::string& attributes, const std::string& children = "") {
        rig.media.addImage(1, 4, 4);
        rig.media.addImage(2, 4, 4);
        rig.load(R"(<obj id="1" type="flyer" x="400" y="300" )" + attributes + ">" + children + "</obj>");
        return rig.object<GFlyer>(1);
    }
    int alive() { return rig.object<GFlyer>(1).performer()->alive(); }
    const GPerformer::Flyer& first() { return rig.object<GFlyer>(1).performer()->pool().front(); }

    test::SceneRig rig;
};

TEST_F(Flyer, WaitsThenFillsItsPoolAtItsRateUntilItEnds) {
    GFlyer& flyer = load(R"(res="1" num="5" nms="100" tot="-1" begTime="200" snd="7" s_loop="1")");
    rig.step(190);
    EXPECT_EQ(rig.stateOf(1), "beg");
    // The 500 ms less the wait of 200 leave 300, so there are three births at one per 100 ms. A
    // further second would bring ten more, but num caps the pool at 5.
    rig.step(310);
    EXPECT_EQ(rig.media.drawnImages().size(), 3U);
    rig.step(1000);
    EXPECT_EQ(alive(), 5);
    ASSERT_THAT(rig.media.sounds.playedIds(), testing::ElementsAre(7));

    flyer.state("end");
    rig.step();
    EXPECT_FALSE(rig.media.sounds.played[0].playing);
    EXPECT_TRUE(rig.media.drawnImages().empty());
}

TEST_F(Flyer, AKeptFireIsHeardAtEachVisit) {
    load(R"(res="1" tot="-1" snd="7" s_loop="1" memo="1")");
    for (int visit = 0; visit < 3; ++visit) {
        rig.step(500);
        EXPECT_TRUE(rig.media.sounds.isSoundFilePlaying(7)) << visit;
        ASSERT_TRUE(revisit(rig));
    }
}

TEST_F(Flyer, ThrownOnceItFliesOnce) {
    GFlyer& flyer = load(R"(res="1" num="50" tot="10" tmLife="1000" memo="1" state="end")");
    const auto flying = [&](int milliseconds) {
        rig.step(milliseconds);
        return alive();
    };
    flyer.state("beg");
    EXPECT_EQ(flying(500), 10);
    // An init in mid-flight must neither clear the particles nor throw new ones. Further down,
    // with all of them gone, init and a revisit must not throw again; only beg does.
    flyer.giveParam("z", "5");
    flyer.init();
    EXPECT_EQ(flying(500), 10) << "they are still in the air";
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(flying(500), 10) << "as he has left them";
    EXPECT_EQ(flying(2000), 0);

    flyer.giveParam("z", "6");
    flyer.init();
    EXPECT_EQ(flying(500), 0);
    ASSERT_TRUE(revisit(rig));
    EXPECT_EQ(flying(500), 0);
    flyer.state("beg");
    EXPECT_EQ(flying(500), 10);
}

TEST_F(Flyer, BirthsStopAtTheTotalOrOnRequestAndTheLivingFinish) {
    GFlyer& flyer = load(R"(res="1" num="50" tot="10" tmLife="200")");
    rig.step(150);
    EXPECT_EQ(alive(), 10);
    rig.step(300);
    EXPECT_EQ(alive(), 0);

    // Five are born in 50 ms, one each 10 ms. Their life of 200 ms outlasts the next 100, so after
    // stop_birth all five are still there and the state is run.
    flyer.state("beg");
    rig.step(50);
    flyer.state("stop_birth");
    rig.step(100);
    EXPECT_EQ(rig.stateOf(1), "run");
    EXPECT_EQ(alive(), 5);
    rig.step(500);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Flyer, AParticleFadesInStaysAndFadesOut) {
    load(R"(res="1" tot="1" tmBorn="105" tmLife="95" tmDie="100" eAl="0.2")");
    rig.step(10);
    // The first step gives birth, so the ages are 50, 150 and 250: 50 / 105 = 0.476, then full,
    // then halfway through tmDie from 1 to 0.2, which is 0.6.
    for (const auto& [wait, alpha] : {std::pair{50, 0.476}, {100, 1.0}, {100, 0.6}}) {
        rig.step(wait);
        EXPECT_NEAR(rig.media.drawnImages().at(0).colors.topLeft.a, alpha * 255, 1);
    }
    rig.step(50);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Flyer, ForcesAndLimitsShapeTheFlight) {
    // Ways after one second of flight from 0, 0. Angles are in degrees, and 90 points down. Speed
    // 300 is held to 100; fy 5 acts as 50 per second squared, so 50 / 2 = 25; under fr a speed of
    // 100 falls evenly to 0, which gives 50.
    const std::pair<const char*, GVec2f> cases[]{{R"(v1="50" v2="50" av1="90" av2="90")", {0, 50}},
                                                 {R"(v1="300" v2="300" av2="0")", {100, 0}},
                                                 {R"(v1="90" v2="90" av2="0" dMax="0.1")", {10, 0}},
                                                 {R"(v2="0" fy="5")", {0, 25}},
                                                 {R"(v1="100" av2="0" ff="100")", {63, 0}},
                                                 {R"(v1="100" av2="0" fr="10")", {50, 0}},
                                                 {R"(v1="100" av2="0" fc="1")", {84, 0}},
                                                 {R"(v1="100" av2="0" fl="10")", {84, 0}}};
    for (const auto& [attributes, way] : cases) {
        test::SceneRig scene(formatText(R"(<obj id="1" type="flyer" res="1" r="0" tot="1" %s/>)", attributes));
        scene.step(1010);
        EXPECT_LT((scene.object<GFlyer>(1).performer()->pool().front().pos - way).length(), 1.5) << attributes;
    }
}

TEST_F(Flyer, AStalledFrameCountsAsAnAverageOne) {
    GFlyer& flyer = load(R"(res="1" r="0" v1="100" av2="0")");
    for (int i = 0; i < 30; ++i)
        flyer.timer(20);
    const float before = first().pos.x;
    // At speed 100 a frame of 200 ms would move it 20; counted as the usual 20 ms, it moves 2.
    flyer.timer(200);
    EXPECT_NEAR(first().pos.x - before, 2, 0.11);
}

TEST_F(Flyer, ParticlesAreBornOnTheBorderWithWeightedImages) {
    GFlyer& flyer = load(R"(num="200" tot="200" nms="0.01" r="50" frame="1" v2="0")",
                         R"(<img res="1" num="3"/><img res="2"/><img res="-1" num="99"/>)");
    rig.step();
    int common = 0;
    for (const GPerformer::Flyer& particle : flyer.performer()->pool()) {
        EXPECT_NEAR((particle.pos - flyer.position()).length(), 50, 0.01);
        common += particle.clip.res() == 1 ? 1 : 0;
    }
    // Weights 3 and 1 give image 1 three quarters of 200, so 150, and 20 leaves room for chance.
    // The weight 99 of res -1 must not count.
    EXPECT_NEAR(common, 150, 20);
}

TEST_F(Flyer, TextParticlesStayBehindUnlessTheyFollow) {
    GFlyer& flyer = load(R"(fltype="1" txt="a" fn="0" fc1="ff00ff00" tot="1" r="0" v2="0")");
    for (const auto& [follow, x] : {std::pair{false, 400.0F}, {true, 450.0F}}) {
        flyer.x = 400;
        flyer.followEmitter = follow;
        flyer.setText("+10");
        flyer.state("beg");
        rig.step();
        // Moving the emitter after the birth tells the two apart: a particle left behind stays at
        // 400, a following one is drawn at 450.
        flyer.x = 450;
        rig.step();
        const auto drawn = rig.media.fonts.drawn().at(0);
        EXPECT_EQ(drawn.text, "+10");
        EXPECT_EQ(drawn.position.x, x);
        EXPECT_EQ(drawn.color, IGColor::fromRgb(0x00FF00));
    }
}

} // namespace
} // namespace tessarine::viewer
