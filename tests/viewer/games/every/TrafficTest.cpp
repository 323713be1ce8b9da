#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/every/Levels.h"
#include "tests/viewer/games/every/Long.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

constexpr int kSide = 3;
constexpr int kFirstMover = 100;

std::string grid(Random& dice) {
    constexpr int kGap = 100;
    std::string roads;
    for (int node = 0; node < kSide * kSide; ++node)
        roads += formatText(R"(<node x="%d" y="%d"/>)", node % kSide * kGap, node / kSide * kGap);
    const auto join = [&](int a, int b) {
        roads += formatText(R"(<edge n1="%d" n2="%d"/><edge n1="%d" n2="%d"/>)", a, b, b, a);
    };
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
    for (std::uint32_t seed = firstSeed(), last = seed + rounds; seed != last; ++seed) {
        Random dice{seed};
        std::string movers;
        const int walking = 2 + dice.below(7);
        const int standing = dice.below(4);
        for (int mover = 0; mover < walking + standing; ++mover) {
            const int start = dice.below(kSide * kSide);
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

} // namespace
} // namespace tessarine::viewer
