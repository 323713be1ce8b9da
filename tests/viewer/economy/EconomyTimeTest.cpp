#include "tests/support/economy/EconomyRig.h"
#include "viewer/economy/economics/GEconomics.h"

#include <gmock/gmock.h>

#include <numeric>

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
};

constexpr Way kWays[] = {
    {"open", [](Rig& rig, int time) { rig.step(time); }},
    {"closed",
     [](Rig& rig, int time) {
         rig.clock.elapsedMs += time;
         rig.restart();
     }},
    {"killed",
     [](Rig& rig, int time) {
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
         rig.clock.start -= 5000;
         rig.step(time / 2);
     }},
    {"closed while the clock is set back",
     [](Rig& rig, int time) {
         rig.step(time);
         rig.restart(-5000);
     }},
    {"another player's",
     [](Rig& rig, int time) {
         rig.options().addPlayer("Bob");
         rig.step(time);
         rig.options().selectPlayer(0);
     }},
};

TEST(EconomyTime, IsTheSameHoweverItIsSpent) {
    constexpr int kEnergyUnit = 7 * kSecond;
    constexpr int kEffect = 4000 * kSecond;
    for (const Way& way : kWays) {
        SCOPED_TRACE(way.name);
        Rig rig({.economy = {R"(maxEn="1000" tmEn="7000" begRep="800" KOnlineRep="-1" KOfflineRep="-1")",
                             R"(<item nm="7" begnum="1" tm="4000"/>)"}});
        rig.options().addPlayer("Ann");
        rig.frame(10);
        rig.run("energy", -1000);
        rig.command(Rig::kItems, "use_param", 7);
        const int machine = rig.value("timermac");
        // Neither begins nor ends with a second, a unit or a minute.
        constexpr int kTimes[] = {1490, 2 * kMinute + 2610, 2 * kMinute + 7380};
        for (const int time : kTimes)
            way.spend(rig, time);
        rig.frame(10);
        rig.run("update");
        const int spent = std::accumulate(std::begin(kTimes), std::end(kTimes), 10);
        EXPECT_NEAR(rig.value("energy") * kEnergyUnit + rig.value("timerval"), spent, kSecond);
        EXPECT_NEAR(kEffect - parseIntList(rig.saved("ecomics1itms")).at(1), spent, kSecond);
        EXPECT_NEAR(rig.value("timermac") - machine, spent, kSecond);
        // Four times a hundredth of the distance to the upper end.
        EXPECT_NEAR(toFloat(rig.saved("ecomics1.rep")), 1000 - 200 * std::pow(1.01, 4), 0.1);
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
            rig.step(2 * kMinute);
            if (restarts)
                rig.restart(120);
            fall(rig);
            goTo(rig, Rig::kScreenId);
            rig.run("update");
            EXPECT_EQ(rig.value("energy"), energy);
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
    rig.step(61 * kSecond);
    rig.run("completed");
    rig.restartAfterKill();
    rig.arrive();
    rig.revisit();
    EXPECT_EQ(rig.stateOf(10), "over");
    EXPECT_EQ(rig.object(10).getParamInt("times"), 1);
}

} // namespace
} // namespace tessarine::viewer
