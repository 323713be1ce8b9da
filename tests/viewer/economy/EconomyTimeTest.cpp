/*
 * Checks that the economy counts time alike however it passes: with the game open, closed, killed,
 * asleep, on another screen or in another player's hands. Each entry of kWays spends a given time
 * on a rig, and TimedPlayer then works out from four separate counters how much time the economy
 * believes has passed. One test goes through the ways one by one, another mixes them at random.
 * The last two cover energy that was full for a while and an item's effect that ends during a
 * game.
 */
#include "tests/support/economy/EconomyRig.h"
#include "viewer/economy/economics/GEconomics.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>

namespace tessarine::viewer {
namespace {

using Rig = test::EconomyRig;
using namespace testing;

constexpr int kSecond = 1000;
constexpr int kMinute = 60 * kSecond;

void goTo(Rig& rig, int screen) {
    rig.engine().navigation.nextScreenId = screen;
    rig.frame(0);
    (void)rig.settle();
}

/// A way to spend so many milliseconds, which begins and ends on the map.
struct Way {
    const char* name;
    void (*spend)(Rig& rig, int time);
    /// Nobody can tell by which part of a second that was.
    bool setsClockBack = false;
};

constexpr Way kWays[] = {
    {"open", [](Rig& rig, int time) { rig.step(time); }},
    {"closed",
     [](Rig& rig, int time) {
         // The clock moves on without a frame, so the economy can learn of this time only from the
         // clock after the restart.
         rig.clock.elapsedMs += time;
         rig.restart();
     }},
    {"killed",
     [](Rig& rig, int time) {
         // Half the time is played and half passes after the kill. The times given are even, so
         // the halves add up to the whole.
         rig.step(time / 2);
         rig.clock.elapsedMs += time / 2;
         rig.restartAfterKill();
     }},
    {"on another screen",
     [](Rig& rig, int time) {
         goTo(rig, Rig::kOtherScreenId);
         rig.step(time);
         goTo(rig, Rig::kScreenId);
     }},
    {"on another screen that asks for the level",
     [](Rig& rig, int time) {
         goTo(rig, Rig::kOtherScreenId);
         for (; time > 0; time -= 100) {
             rig.step(100);
             (void)rig.object<GEconomics>(Rig::kEconomy).level();
         }
         goTo(rig, Rig::kScreenId);
     }},
    {"without the focus",
     [](Rig& rig, int time) {
         rig.game().onPause();
         rig.step(time);
         rig.game().onResume(false);
     }},
    {"asleep", [](Rig& rig, int time) { rig.clock.elapsedMs += time; }},
    {"asleep, and the next frame counts it", [](Rig& rig, int time) { rig.frame(time); }},
    {"closed every few seconds",
     [](Rig& rig, int time) {
         // Each round is 1700 ms open and 1600 ms closed, and the last one is cut to what remains:
         // 2000 ms gives 1700 and 300, while 1490 ms gives 1490 and 0.
         for (; time > 0; time -= 3300) {
             rig.step(std::min(time, 1700));
             rig.clock.elapsedMs += std::clamp(time - 1700, 0, 1600);
             rig.restart();
         }
     }},
    {"away every few seconds",
     [](Rig& rig, int time) {
         for (; time > 0; time -= 3300) {
             rig.step(std::min(time, 1700));
             goTo(rig, Rig::kOtherScreenId);
             rig.step(std::clamp(time - 1700, 0, 1600));
             goTo(rig, Rig::kScreenId);
         }
     }},
    {"open while the clock is set back",
     [](Rig& rig, int time) {
         rig.step(time / 2);
         // Only the start of the clock moves back; elapsedMs goes on growing, so the time really
         // spent stays the same.
         rig.clock.start -= 5000;
         rig.step(time / 2);
     },
     true},
    {"closed while the clock is set back",
     [](Rig& rig, int time) {
         rig.step(time);
         rig.restart(-5000);
     },
     true},
    {"another player's",
     [](Rig& rig, int time) {
         rig.options().addPlayer("Bob");
         rig.step(time);
         // Ann is player 0. Her time has to run on while Bob plays, since it is her counters that
         // are compared.
         rig.options().selectPlayer(0);
     }},
};

/// A player with neither energy nor a moment to lose: what he has tells how much time has passed for him.
class TimedPlayer {
public:
    TimedPlayer()
        : rig({.economy = {R"(maxEn="1000" tmEn="7000" begRep="800" KOnlineRep="-1" KOfflineRep="-1")",
                           R"(<item nm="7" begnum="1" tm="4000"/>)"}}) {
        rig.options().addPlayer("Ann");
        rig.frame(10);
        // Emptied, so that all energy found later has come from time; at 7 seconds each, the 1000
        // units take almost two hours to fill up again.
        rig.run("energy", -1000);
        rig.command(Rig::kItems, "use_param", 7);
        // This timer need not start at zero, so its first value is kept and subtracted later.
        m_machineStart = rig.value("timermac");
    }

    void expectSpent(int time, int tolerance = kSecond) {
        constexpr int kEnergyUnit = 7 * kSecond;
        constexpr int kEffect = 4000 * kSecond;
        rig.frame(10);
        rig.run("update");
        // Whole units plus the part of the one under way: 251,480 ms make 35 units, or 245,000 ms,
        // and 6,480 ms on the timer.
        EXPECT_NEAR(rig.value("energy") * kEnergyUnit + rig.value("timerval"), time, tolerance);
        // The second number of the saved list is what remains of the item's 4000 seconds, so it
        // counts down.
        EXPECT_NEAR(kEffect - parseIntList(rig.saved("ecomics1itms")).at(1), time, tolerance);
        EXPECT_NEAR(rig.value("timermac") - m_machineStart, time, tolerance);
        // Each minute takes a hundredth of the distance to the upper end.
        const double minutes = std::log((1000 - toFloat(rig.saved("ecomics1.rep"))) / 200) / std::log(1.01);
        // The distance to 1000 starts at 200 and grows by a hundredth each minute: a saved 798
        // gives 202 / 200, which is one minute. The timer adds the part of the minute under way.
        EXPECT_NEAR(minutes * kMinute + rig.value("timerrep"), time, tolerance);
    }

    Rig rig;

private:
    int m_machineStart = 0;
};

TEST(EconomyTime, IsTheSameHoweverItIsSpent) {
    for (const Way& way : kWays) {
        SCOPED_TRACE(way.name);
        TimedPlayer player;
        // Neither begins nor ends with a second, a unit or a minute.
        constexpr int kTimes[] = {1490, 2 * kMinute + 2610, 2 * kMinute + 7380};
        for (const int time : kTimes)
            way.spend(player.rig, time);
        player.expectSpent(std::accumulate(std::begin(kTimes), std::end(kTimes), 0));
    }
}

TEST(EconomyTime, IsTheSameInAnyOrder) {
    const char* given = std::getenv("TESSARINE_ECONOMY_SEED");
    const unsigned first = given ? static_cast<unsigned>(toInt(given)) : 1;
    const char* rounds = std::getenv("TESSARINE_ECONOMY_ROUNDS");
    for (unsigned seed = first; seed < first + static_cast<unsigned>(rounds ? toInt(rounds) : 3); ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        TimedPlayer player;
        int spent = 0;
        int tolerance = kSecond;
        for (int turn = 0; turn < 40 && !HasFailure(); ++turn) {
            const Way& way = kWays[random() % std::size(kWays)];
            // Up to 19,990 ms in tens, so that the ways that halve the time lose nothing.
            const int time = static_cast<int>(random() % 2000) * 10;
            SCOPED_TRACE(formatText("turn %d: %s for %d ms", turn, way.name, time));
            way.spend(player.rig, time);
            spent += time;
            // Each time the clock is set back, a part of a second may be lost, and these losses
            // add up over the turns.
            tolerance += way.setsClockBack ? kSecond : 0;
            player.expectSpent(spent, tolerance);
            // The frame at the start of expectSpent takes 10 ms itself, which the next check has
            // to expect.
            spent += 10;
        }
    }
}

TEST(EconomyTime, GivesNoEnergyForTheTimeInWhichItWasFull) {
    constexpr int kMost = 50;
    constexpr int kUnit = 10 * kSecond;
    const struct {
        const char* name;
        void (*fall)(Rig& rig);
        int energy;
    } ways[] = {
        {"a game ends", [](Rig& rig) { rig.run("completed"); }, kMost - 9},
        {"a game is lost", [](Rig& rig) { rig.run("failed"); }, kMost - 9},
        {"a hint is paid with energy", [](Rig& rig) { rig.run("energy", -7); }, kMost - 7},
        {"an item raises the maximum", [](Rig& rig) { rig.command(Rig::kItems, "use_param", 7); }, kMost},
        {"a script raises the maximum", [](Rig& rig) { rig.options().setPlayerInt("ecomics1.energyaddabs", 20); },
         kMost},
    };
    for (const auto& [name, fall, energy] : ways) {
        for (const bool restarts : {false, true}) {
            SCOPED_TRACE(formatText("%s%s", name, restarts ? " after a restart" : ""));
            const std::string games =
                formatText(R"(<loc_hid scr="%d"><level len="9"/></loc_hid>)", Rig::kOtherScreenId);
            Rig rig({.economy = {R"(maxEn="50" tmEn="10000")",
                                 games + R"(<item nm="7" begnum="1" tm="4000" dMaxEn="50"/>)"}});
            rig.run("play", 0);
            rig.arrive();
            // Two minutes at full energy. Were they counted, they would give 12 units as soon as
            // there is room.
            rig.step(2 * kMinute);
            if (restarts)
                rig.restart(120);
            fall(rig);
            goTo(rig, Rig::kScreenId);
            rig.run("update");
            EXPECT_EQ(rig.value("energy"), energy);
            // The unit must begin when the energy falls or the maximum rises: nothing is gained
            // after 9 seconds, and one unit after 11.
            rig.step(kUnit - kSecond);
            EXPECT_EQ(rig.value("energy"), energy);
            rig.step(2 * kSecond);
            EXPECT_EQ(rig.value("energy"), energy + 1);
        }
    }
}

TEST(EconomyTime, AnEffectThatEndsDuringAGameIsToldOfOnTheMapAlsoAfterAKill) {
    const std::string games = formatText(R"(<loc_hid scr="%d"><level/></loc_hid>)", Rig::kOtherScreenId);
    Rig rig(
        {.economy = {R"(maxEn="50")", games + R"(<item nm="7" begnum="1" tm="60" listener="10" listener_st="over"/>)"},
         .others = Rig::windows({10})});
    rig.command(Rig::kItems, "use_param", 7);
    rig.run("play", 0);
    rig.arrive();
    // One second more than the effect lasts, so it ends while the map, where its listener lives,
    // is not shown.
    rig.step(61 * kSecond);
    rig.run("completed");
    rig.restartAfterKill();
    rig.arrive();
    rig.revisit();
    EXPECT_EQ(rig.stateOf(10), "over");
    // Neither the kill nor the second visit to the map may tell the listener again.
    EXPECT_EQ(rig.object(10).getParamInt("times"), 1);
}

} // namespace
} // namespace tessarine::viewer
