/*
 * Checks a labyrinth in which the player drags a mover past walls to an exit while chasers hunt
 * it. The first tests call Maze and GChaser directly with the small kMaze, whose wall can be
 * passed below y 150. The later ones load a GLabyrinth into a scene, press on the mover and drag
 * it, and let time pass for the chasers. A mask image supplies the walls there, and the start of a
 * round must reset what the walker, the trail and the chasers carry over.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/games/puzzles/labyrinth/GLabyrinth.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::labyrinth {
namespace {

using namespace test;
using namespace testing;

/// A wall hangs from the top, in the middle.
const Maze kMaze([](GVec2f at) { return at.x >= 100 && at.x < 130 && at.y < 150; }, {0, 0, 300, 300});

TEST(Maze, StopsBeforeAWallRefusesANearOneAndPushesOutOnce) {
    Walker walker{{55, 50}};
    EXPECT_EQ(kMaze.moveObject(walker, {-20, 30}), Maze::Move::Made);
    EXPECT_EQ(walker.position, (GVec2f{35, 80})) << "a free way is gone to its end";
    walker.position = {55, 50};
    // The way would end at x 155, beyond the wall that begins at 100. The walker halts at 95,
    // because its body needs room, and from there a further push to the right is refused.
    EXPECT_EQ(kMaze.moveObject(walker, {100, 0}), Maze::Move::Made);
    EXPECT_NEAR(walker.position.x, 95, 0.01);
    EXPECT_EQ(walker.angle, -90);
    EXPECT_EQ(kMaze.moveObject(walker, {60, 0}), Maze::Move::Refused);
    kMaze.moveObject(walker, {0, -500});
    EXPECT_EQ(walker.position.y, 0);
    EXPECT_EQ(walker.angle, 180) << "as on any other way up";
    // The walker stands at the upper edge, where the wall begins. A way that leads out over the
    // edge and to the right must not end inside the wall.
    kMaze.moveObject(walker, {15, -30});
    EXPECT_FALSE(kMaze.isWall(walker, walker.position)) << "nor is one entered round its outer end";

    // The order of the cases matters, as they share one walker placed in the wall each time. An
    // empty way leaves it trapped without using up its push, the first real way pushes it out, and
    // the next one finds the push spent.
    for (const auto& [way, move] :
         {std::pair{GVec2f{}, Maze::Move::Trapped}, {{5, 0}, Maze::Move::PushedOut}, {{5, 0}, Maze::Move::Trapped}}) {
        walker.position = {110, 50};
        EXPECT_EQ(kMaze.moveObject(walker, way), move);
    }
}

TEST(GChaser, FollowsTheTrailRoundACornerAndGoesHomeAgain) {
    GChaser chaser({50, 50}, 250, 200);
    Random random;
    // The wall blocks the straight way to the last point, and the trail leads below it at y 180.
    // The chaser has to follow these points and may not touch the wall in any frame.
    const std::vector<GVec2f> trail{{70, 100}, {70, 180}, {160, 180}, {180, 60}};
    bool caught = false;
    for (int frame = 0; frame < 300 && !caught; ++frame) {
        caught = chaser.advance(10, kMaze, {trail.back(), 10, trail}, random);
        ASSERT_FALSE(kMaze.isWall(chaser.body(), chaser.body().position));
    }
    EXPECT_TRUE(caught);
    // The target is now far outside the radius of 250, so the chaser gives up and must end exactly
    // at its home, not just near it.
    for (int frame = 0; frame < 1000; ++frame)
        chaser.advance(10, kMaze, {{900, 900}, 10, trail}, random);
    EXPECT_EQ(chaser.mode(), GChaser::Mode::Idle);
    EXPECT_EQ(chaser.body().position, (GVec2f{50, 50}));
}

TEST(GChaser, DoesNotHangOnTheTipOfACornerThatItSeesThrough) {
    // The chaser starts just under the lower right corner of the wall. The straight line to (180,
    // 30) cuts about two pixels off that corner, leaving the wall near y 145. A chaser that kept
    // pressing along this line would stay there for good.
    GChaser chaser({128, 150.01F}, 250, 50);
    Random random;
    const std::vector<GVec2f> trail{{180, 190}, {180, 30}};
    bool caught = false;
    for (int frame = 0; frame < 1000 && !caught; ++frame)
        caught = chaser.advance(10, kMaze, {trail.back(), 10, trail}, random);
    EXPECT_TRUE(caught);
}

TEST(GLabyrinth, WithoutAMaskTheMoverIsDraggedFreelyToTheExit) {
    SceneRig rig;
    rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
    rig.load(
        R"(<obj id="1" type="labyrinth" w="400" h="400" mover="1" debug="1" start_x="50" start_y="50" exit_x="150" exit_y="50">
        <sst obj="2" st="count"/><fst obj="3" st="count"/><chaser ch_start_x="150" ch_start_y="100" ch_r="60" ch_vel="300"/>
        </obj>)" +
        SceneRig::tally(2) + SceneRig::tally(3));
    rig.press(50, 50);
    rig.dragTo(55, 50);
    rig.step();
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("Ok! x = 50.000000, y = 50.000000"));
    // The exit is at x 150, so ten pixels away is near enough. The win is counted during the drag,
    // before a step runs.
    rig.dragTo(160, 50);
    EXPECT_EQ(rig.object(2).x, 1);
    EXPECT_EQ(rig.object(3).x, 0);
    // The chaser's home is about 51 pixels from the mover, within its radius of 60, so it catches
    // the mover again and again.
    rig.step(300);
    rig.release(700, 500);
    rig.press(700, 500);
    rig.dragTo(650, 550);
    rig.step();
    EXPECT_THAT(rig.drawnTexts(), HasSubstr("x = 160.000000")) << "a release beside the labyrinth lets go too";
    const float caught = rig.object(3).x;
    EXPECT_GT(caught, 1);
    // Full transparency and the visible flag are tried in turn, since both hide the labyrinth.
    rig.object(1).setAlpha(0);
    rig.step(300);
    rig.object(1).setAlpha(1);
    rig.object(1).visible = false;
    rig.step(300);
    EXPECT_EQ(rig.object(3).x, caught) << "nobody is caught in a hidden one";

    auto& game = rig.object<GLabyrinth>(1);
    game.giveParam("vis", "1");
    game.giveParam("passClk", "1");
    game.init();
    rig.press(160, 50);
    rig.dragTo(60, 50);
    EXPECT_EQ(game.moverPosition(), (GVec2f{160, 50})) << "neither sent back to the start nor dragged";
}

TEST(GLabyrinth, AKeptOneBeginsAnewOnTheVisitAfterItsEnd) {
    // At 100 the game is still open, so the mover is kept there. At 200 it has reached the exit
    // and at 300 the chaser, and after either end the next visit puts it back to 50.
    for (const float x : {100.0F, 200.0F, 300.0F}) {
        SceneRig rig;
        rig.media.addImage(1, 20, 20, {.px = 10, .py = 10});
        rig.load(
            R"(<obj id="1" type="labyrinth" w="400" h="400" memo="1" mover="1" start_x="50" start_y="50" exit_x="200"
            exit_y="50"><chaser ch_start_x="300" ch_start_y="50" ch_r="30" ch_vel="300"/></obj>)");
        rig.press(50, 50);
        rig.dragTo(x, 50);
        rig.step(100);
        ASSERT_TRUE(revisit(rig));
        EXPECT_EQ(rig.object<GLabyrinth>(1).moverPosition().x, x == 100 ? 100 : 50) << x;
    }
}

TEST(GLabyrinth, TheMoverFollowsThePointerAsFarAsTheWallsLetIt) {
    SceneRig rig;
    rig.media.addImage(1, 4, 4);
    rig.media.addImage(2, 300, 300, {.mask = HitMask::fromPixels(300, 300, [](int x, int y) {
                                         return x >= 100 && x < 103 && y < 150;
                                     })});
    // It shows only its walls, so the mover is on transparent ground.
    rig.load(R"(<obj id="1" type="labyrinth" res="2" sx="0.5" sy="0.5" msk="2" mover="1" start_x="20" start_y="20"/>)");
    const auto& game = rig.object<GLabyrinth>(1);
    const auto dragTo = [&](GVec2f place) {
        // The field is shown at half its size, so places in the field are halved to get pointer
        // positions.
        rig.dragTo(place.x / 2, place.y / 2);
        return game.moverPosition();
    };
    // The press is at (22, 22) in the field, two pixels from the corner of the mover at (20, 20).
    // That distance is kept, so a pointer at (92, 22) puts the mover at (90, 20).
    rig.press(11, 11);
    for (int x = 24; x < 90; x += 3)
        dragTo({static_cast<float>(x), 122});
    EXPECT_EQ(dragTo({92, 22}), (GVec2f{90, 20}));
    EXPECT_LT(dragTo({202, 102}).x, 100) << "a thin wall holds, however far the pointer is beyond it";
    EXPECT_EQ(game.moverPosition().y, 100) << "but it slides along";
    // The way back up on the far side is open only after the mover has passed below the wall,
    // which ends at y 150.
    dragTo({202, 202});
    EXPECT_EQ(dragTo({202, 22}), (GVec2f{200, 20}));
}

TEST(GLabyrinth, ComesOutOfAWallThatItsStartTouchesInEachRound) {
    SceneRig rig;
    rig.media.addImage(1, 40, 40);
    rig.media.addImage(2, 300, 300, {.mask = HitMask::fromPixels(300, 300, [](int x, int) { return x < 16; })});
    rig.load(R"(<obj id="1" type="labyrinth" w="300" h="300" msk="2" mover="1" start_x="10" start_y="50"/>)");
    const auto& game = rig.object<GLabyrinth>(1);
    // The mover is 40 pixels wide and starts at x 10, so it overlaps the wall that fills the
    // columns below 16. The push that frees it is granted once, so "init" has to renew it or the
    // second round would be stuck.
    for (int round = 0; round < 2; ++round) {
        rig.press(30, 70);
        for (int x = 45; x < 200; x += 5)
            rig.dragTo(static_cast<float>(x), 70);
        EXPECT_GT(game.moverPosition().x, 100) << round;
        rig.release(200, 70);
        rig.object(1).state("init");
    }
}

TEST(GLabyrinth, AChaserDoesNotFollowTheTrailOfTheGameBefore) {
    SceneRig rig;
    rig.media.addImage(1, 4, 4);
    rig.media.addImage(2, 300, 300, {.mask = HitMask::fromPixels(300, 300, [](int x, int y) {
                                         return x >= 100 && x < 130 && y < 150;
                                     })});
    rig.load(R"(<obj id="1" type="labyrinth" w="300" h="300" msk="2" mover="1" start_x="200" start_y="50">
        <chaser ch_start_x="50" ch_start_y="50" ch_r="400" ch_vel="200"/></obj>)");
    rig.press(201, 51);
    // The mover goes under the wall to the far left, which leaves a trail there. No step runs
    // before "init", so the chaser is still at x 50.
    for (const GVec2f point : {GVec2f{201, 200}, {20, 200}, {20, 280}})
        rig.dragTo(point.x, point.y);
    auto& game = rig.object<GLabyrinth>(1);
    ASSERT_LT(game.moverPosition().x, 50);
    game.state("init");
    rig.step(100);
    // The mover is back at x 200. In 100 ms at a speed of 200 the chaser covers about 20 pixels,
    // which brings it past 60 if it goes straight to the right. The old trail would have led it
    // down and to the left.
    EXPECT_GT(game.chasers().front().mind.body().position.x, 60) << "it heads for the mover";
}

} // namespace

} // namespace tessarine::viewer::labyrinth
