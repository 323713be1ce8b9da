/*
 * Plays a match board under a battle and checks what passes between the fight and the player's
 * items, resources and monster levels. The tests build a small scene with arena(), tap groups or
 * click bonus buttons through the rig, let simulated time pass, and then compare the enemy's hit
 * points with the economy's counts. Where the enemy heals, the lengths of the steps are part of
 * the expected numbers.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/viewer/games/match3/BoardText.h"
#include "viewer/games/match3/battle/GMatchBattle.h"
#include "viewer/games/match3/board/GBoard.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::match3 {
namespace {

using namespace test;
using namespace testing;
using Rig = EconomyRig;

constexpr int kBoard = 10;
constexpr int kBattle = 11;

/// A board on which groups are tapped away, under a battle whose enemy has no shields.
std::string arena(const std::string& attributes, const std::string& content = {}) {
    return R"(<obj id="10" type="match" x="100" y="100" cols="3" rows="3" w="120" h="120" rules="3" listener="11"
                   tmRot="0" tmMov="0" tmDel="0" tmBorn="0"/>
              <obj id="11" type="matchbattle" match="10" items="2" economics="1" eshields="0" )" +
           attributes + '>' + content + "</obj>";
}

// The callers fill each row with one number, so a tap takes a group of three. The numbers are set
// before the board opens, and the 300 after the click gives the removal time to reach the battle.
void tapGroup(Rig& rig, const std::string& numbers) {
    GBoard& board = rig.object<GBoard>(kBoard);
    setNumbers(board.board(), numbers);
    board.state("open");
    rig.step(100);
    rig.click(100, 100);
    rig.step(300);
}

int enemyHitPoints(Rig& rig) {
    return rig.object<GMatchBattle>(kBattle).duel().enemy.hitPoints.value;
}

TEST(BattleAndEconomy, CoinsGrowByTheRunningEffectAndStay) {
    Rig rig({{R"(begRes1="1" cntRes1="12")", R"(<item nm="7" begnum="1" tm="1000" dRes1="50"/>)"},
             {},
             arena(R"(coin="2" dmg3="-1" coins="10" coinsdmg="5")") + Rig::many("counter", {12})});
    tapGroup(rig, "222 000 111");
    // Three pieces at coins=10 add 30 to the 1 in begRes1, and at coinsdmg=5 they take 15 off 500.
    EXPECT_THAT((std::array{rig.shown(12), enemyHitPoints(rig)}), ElementsAre(31, 485));
    rig.command(Rig::kItems, "use_param", 7);
    tapGroup(rig, "222 000 111");
    rig.restart();
    // Item 7 adds 50 percent, so the same tap now pays 30 * 1.5 = 45, and the restart must not
    // take it back.
    EXPECT_EQ(rig.shown(12), 31 + 45);
}

TEST(BattleAndEconomy, ButtonsSpendTheirItemsAndStayDisabledOverARestart) {
    Rig rig(
        {{R"(maxEn="10")", R"(<item nm="7" begnum="2"/><item nm="8" begnum="1" tm="1000" dRes1="50"/>)"},
         {},
         arena(R"(mode="2" itdmg1="7" bdmg1="12" itturns="8" bturns="13")") +
             R"(<obj id="12" type="button" res="70" rdn="71" x="500" y="100" state="up"><nst obj="11" st="bonusdmg1"/></obj>
                    <obj id="13" type="button" res="70" rdn="71" x="500" y="200" state="up"><nst obj="11" st="bonusturns"/></obj>)"});
    // Three rounds meet two of item 7 and one of item 8, so presses after the stock is gone must
    // change nothing.
    for (int click = 0; click < 3; ++click) {
        for (const float y : {100.0F, 200.0F}) {
            rig.click(500, y);
            rig.step(300);
        }
    }
    EXPECT_EQ(enemyHitPoints(rig), 300);
    EXPECT_EQ(rig.object<GMatchBattle>(kBattle).turnsLeft(), 55);
    rig.restart();
    EXPECT_THAT(std::tuple(rig.owned(7), rig.owned(8), rig.stateOf(12), rig.stateOf(13)),
                FieldsAre(0, 0, "disable", "disable"));

    rig.command(Rig::kItems, "add_param", 7);
    rig.object(kBattle).state("resume");
    EXPECT_EQ(rig.stateOf(12), "up");
}

TEST(BattleAndEconomy, AWeaponThatIsBoughtAgainstAHealedEnemyBringsTheFightBack) {
    Rig rig(
        {{R"(maxEn="10")", R"(<item nm="7"/>)"},
         {},
         arena(R"(begehp="400" ehp="500" eregen="50" eregenhp="100" itdmg1="7" bdmg1="12")",
               R"(<nst_r obj="1" st="update"/>)") +
             R"(<obj id="12" type="button" res="70" rdn="71" x="500" y="100"><nst obj="11" st="bonusdmg1"/></obj>)"});
    const auto& battle = rig.object<GMatchBattle>(kBattle);
    rig.object(kBattle).state("resume");
    // With eregen=50 and eregenhp=100 the first heal lifts 400 to the full 500 after 50, which
    // ends the fight well within this step.
    rig.step(500);
    ASSERT_TRUE(battle.isOver());
    rig.command(Rig::kItems, "add_param", 7);
    rig.object(kBattle).state("resume");
    rig.click(500, 100);
    // A step of 20 is shorter than the 50 between heals, so the 400 is 500 less the weapon's 100.
    rig.step(20);
    EXPECT_EQ(std::tuple(battle.isOver(), enemyHitPoints(rig), rig.owned(7)), std::tuple(false, 400, 0));
}

TEST(BattleAndEconomy, EachLevelOfAMonsterFightsWithItsOwnValues) {
    Rig rig({{R"(dExp="0,999" maxEn="50")",
              R"(<monster mbattle="11" match="10" scr="1000001">
                 <slevel en="5" res1="4" const="1" score="1" begehp="100" eregen="100"/>
                 <slevel begehp="200" eregen="500"/></monster>)"},
             {},
             arena(R"(score="100")", R"(<nst obj="1" st="monster_completed"/>)")});
    const auto afterASecond = [&] {
        rig.run("monster_play", 0);
        rig.frame(0);
        EXPECT_TRUE(rig.settle());
        rig.object(kBattle).state("resume");
        rig.step(1000);
        return enemyHitPoints(rig);
    };
    rig.run("monster", 0);
    // Level one heals 1 point per 100, ten times in this second: 100 + 10. Level two heals per
    // 500, which gives 200 + 2 below.
    EXPECT_EQ(afterASecond(), 110);
    tapGroup(rig, "000 111 222");
    EXPECT_THAT((std::array{rig.value("mon0.sl"), rig.value("res1"), rig.value("energy")}), ElementsAre(1, 4, 45));
    EXPECT_EQ(afterASecond(), 202);
}

} // namespace
} // namespace tessarine::viewer::match3
