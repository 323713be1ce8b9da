/*
 * Runs movers over small random road grids and checks that they get where they are sent. The first
 * test starts several of them among others that stand still, and counts the arrivals on a tally.
 * The second draws random settings for the map and its movers, sends one mover to clicked nodes
 * while others get in its way, and keeps helping it on until it reaches the last goal. Each seed
 * builds its own scene, and a failure names the seed.
 */
#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/every/Levels.h"
#include "tests/viewer/games/every/Long.h"
#include "tests/viewer/games/every/Settings.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

constexpr int kSide = 3;
constexpr int kFirstMover = 100;

// Nodes are numbered row by row: node 5 is in column 2 of row 1, at (200, 100) within the map.
GVec2f nodePlace(int node) {
    constexpr int kGap = 100;
    return {static_cast<float>(node % kSide * kGap), static_cast<float>(node / kSide * kGap)};
}

std::string grid(Random& dice) {
    std::string roads;
    for (int node = 0; node < kSide * kSide; ++node)
        roads += formatText(R"(<node x="%g" y="%g"/>)", nodePlace(node).x, nodePlace(node).y);
    const auto join = [&](int a, int b) {
        roads += formatText(R"(<edge n1="%d" n2="%d"/><edge n1="%d" n2="%d"/>)", a, b, b, a);
    };
    // Each row is joined throughout and the first column links the rows, so every node can be
    // reached whatever the dice say. With no other cross roads, the longest way is from node 2 to
    // node 8: six edges, by way of nodes 0 and 6.
    for (int node = 0; node < kSide * kSide; ++node) {
        if (node % kSide > 0)
            join(node, node - 1);
        // The first column joins the rows; the other cross roads may be missing.
        if (node >= kSide && (node % kSide == 0 || dice.below(2) == 0))
            join(node, node - kSide);
    }
    return roads;
}

TEST(Traffic, LetsEveryMoverArriveHoweverManyMeet) {
    const int rounds = longForm("TESSARINE_GAMES_STEPS", 3000) / 100;
    // Compared with != rather than <, so that the range still works if the seed wraps round.
    for (std::uint32_t seed = firstSeed(), last = seed + rounds; seed != last; ++seed) {
        Random dice{seed};
        std::string movers;
        const int walking = 2 + dice.below(7);
        const int standing = dice.below(4);
        for (int mover = 0; mover < walking + standing; ++mover) {
            const int start = dice.below(kSide * kSide);
            // The offset is 1 to 8 of 9 nodes, so the finish is never the start. From node 7, a
            // draw of 3 gives 11 % 9 = 2.
            const int finish = (start + 1 + dice.below(kSide * kSide - 1)) % (kSide * kSide);
            movers += formatText(R"(<obj id="%d" type="isomover" res0="1" start="%d" finish="%d" stopradius="%d"
                vel_max="%d" mtype="%d" x="%d" y="%d"><nst_finish obj="50" st="count"/></obj>)",
                                 kFirstMover + mover, start, finish, dice.below(150), 50 + dice.below(400),
                                 dice.below(3), dice.below(200), dice.below(200));
        }
        SceneRig rig;
        rig.log.on = false;
        addImages(rig.media);
        rig.load(SceneRig::tally(Level::kWon) + R"(<obj id="1" type="isomap" x="100" y="100">)" + grid(dice) + movers +
                 "</obj>");
        // Only the first movers are told to move. Those with higher ids stay where they were put,
        // as obstacles.
        for (int mover = 0; mover < walking; ++mover) {
            rig.object(kFirstMover + mover).state("move");
            rig.step(10 * dice.below(30));
        }
        // The slowest could walk the longest way for all of them by then.
        constexpr int kLimitMs = 200'000;
        const auto arrived = [&] { return static_cast<int>(rig.object(Level::kWon).x); };
        for (int time = 0; time < kLimitMs && arrived() < walking; time += 100)
            rig.game().update(100);
        ASSERT_EQ(arrived(), walking) << "seed " << seed;
    }
}

/// Whose settings are drawn beside these.
std::string anyMover(int id, Random& dice) {
    std::string act;
    if (dice.below(3) == 0)
        act = formatText(R"(<act mtype="%d" stype="%d" stime="%d" atype="%d" atime="%d" o_fail="%d" o_move="%d"/>)",
                         dice.below(3), dice.below(3), dice.below(2000), 1 + dice.below(2), dice.below(2000),
                         dice.below(2), dice.below(2));
    // Unlike in the test above, start and finish may be the same node here.
    return formatText(R"(<obj id="%d" type="isomover" res0="1" start="%d" finish="%d" stopradius="%d" mradius="%d"
        chaseradius="%d" chasetype="%d" mtype="%d">)",
                      id, dice.below(kSide * kSide), dice.below(kSide * kSide), dice.below(150), dice.below(100),
                      dice.below(400), dice.below(4) - 1, dice.below(3)) +
           act + "</obj>";
}

TEST(Traffic, LetsThePlayersMoverGoWhereverIsClickedWhateverTheSettings) {
    constexpr int kPlayer = kFirstMover;
    constexpr GVec2f kCorner{100, 100};
    constexpr int kLimitMs = 9'000'000;
    const int rounds = longForm("TESSARINE_GAMES_STEPS", 3000) / 100;
    for (std::uint32_t seed = firstSeed(), last = seed + rounds; seed != last; ++seed) {
        Random dice{seed};
        // One to six movers, of which the first is the player's.
        const int end = kPlayer + 1 + dice.below(6);
        std::string movers;
        for (int mover = kPlayer; mover < end; ++mover)
            movers += anyMover(mover, dice);
        const OtherSettings other =
            withRandomSettings(R"(<obj id="1" type="isomap" x="100" y="100">)" + grid(dice) + movers + "</obj>", dice);
        SceneRig rig;
        rig.log.on = false;
        addImages(rig.media);
        rig.load(other.objects);
        GObject& player = rig.object(kPlayer);
        // The drawn settings may have replaced the start by a number that is no node; the player
        // then stays where loading has put it.
        if (const int start = player.getParamInt("start"); start >= 0 && start < kSide * kSide)
            player.setPosition(nodePlace(start));
        player.state("healing");
        rig.step(1000);

        GVec2f goal;
        // The goal reaches the player only through the click, so that has to come before the
        // state. As the goal is captured by reference, later calls send the player to the latest
        // one.
        const auto sendPlayer = [&] {
            rig.click((kCorner + goal).x, (kCorner + goal).y);
            player.state("move_to_clicked");
        };
        // The first four goals may be abandoned on the way, as each click replaces the one before.
        // Only the fifth has to be reached.
        for (int click = 0; click < 5; ++click) {
            for (int mover = kPlayer + 1; mover < end; ++mover) {
                if (dice.below(2) == 0)
                    rig.object(mover).state("move");
            }
            rig.step(10 * dice.below(300));
            goal = nodePlace(dice.below(kSide * kSide));
            sendPlayer();
        }
        // Positions are compared exactly: the coordinates of nodes are whole hundreds, which a
        // float holds without rounding, and the player has to stop right on one.
        for (int time = 0; time < kLimitMs && player.position() != goal; time += 100) {
            rig.game().update(100);
            for (int mover = kPlayer; mover < end; ++mover) {
                // A script may forbid acts only for a while.
                rig.object(mover).setParam("disact", "0");
                // A mover in this state is clicked at its own place, moved by the corner of the
                // map to get screen coordinates. Such a click may be elsewhere than the goal, so
                // the player is sent with a fresh click once it is idle.
                if (rig.stateOf(mover) == "acting_wait")
                    rig.click((kCorner + rig.object(mover).position()).x, (kCorner + rig.object(mover).position()).y);
            }
            if (rig.stateOf(kPlayer) == "idle")
                sendPlayer();
        }
        // Unlike the ASSERT in the test above, this lets the remaining seeds run after a failure.
        // The changed settings and the player's last state are printed to show where it got stuck.
        EXPECT_EQ(player.position(), goal) << "seed " << seed << ": " << other.changes << player.getStateName();
    }
}

} // namespace
} // namespace tessarine::viewer
