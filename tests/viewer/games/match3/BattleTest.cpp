/*
 * Checks the battle laid over a match-3 board: how removed tokens become blows, healing and
 * shields, how a fight ends by hit points, time or turns, and when bonuses cost an item. A rig
 * builds a small fixed board, a battle, a counter and an item store, and records the groups that
 * board and battle fire, the battle's with a prefix. Tests either send removals and turn ends
 * straight to the battle or play real moves, then advance time and compare the standing, the fired
 * groups and the stored options. Cases that loop over boards or bonuses build a fresh rig per
 * round, so no fight leaks into the next. Several revisit the level to see what a new visit keeps.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/match3/BoardRig.h"
#include "viewer/core/services/IItems.h"
#include "viewer/games/match3/battle/GMatchBattle.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GProgress.h"
#include "viewer/widgets/basic/displays/GTimer.h"

namespace tessarine::viewer::match3 {
namespace {

using namespace test;
using namespace testing;

/// Holds one of the item 70.
class OneItem final : public IItems {
public:
    // The tag "oneitem" is the type under which fight() places this store as object 11.
    static constexpr ClassInfo kClass{"GEItems", "oneitem", kType};

    using IItems::IItems;
    const ClassInfo& classInfo() const override { return kClass; }
    int getItemCount(int id) override { return id == 70 ? count : 0; }
    // Another id stops at the comparison and leaves the count alone. A request for 70 lowers it
    // even when nothing is left, so a test that finds exactly 0 knows that the item was asked for
    // once.
    bool takeItem(int id, bool) override { return id == 70 && count-- > 0; }
    bool useItemById(int id) override { return takeItem(id, false); }
    std::vector<Stock> stock() override { return {}; }
    bool addItem(int, int) override { return false; }
    void selectItemById(bool, int) override {}

    int count = 1;
};

/// A battle with the id 9 over the board. Its groups are recorded with "battle " before their names.
class BattleRig : public BoardRig {
public:
    // Four rows of five cells, numbered 0 to 19 from the first digit. Swapping cells 2 and 3 turns
    // 11213 into 11123, the line of three that many tests play. The 4 is the most frequent number,
    // with five tokens.
    static constexpr const char* kNumbers = "11213 34545 23032 44040";

    // Builds the level around the battle: the board reports to object 9, the battle, which points
    // back at the board with match="1". The attributes and extra objects of the tests are pasted
    // in as raw XML text, so they must be well formed. If an attribute is left out, the battle's
    // own default applies.
    void fight(const std::string& tag, const std::string& battleAttributes, const std::string& boardAttributes = {},
               const std::string& content = {}, const std::string& others = {}) {
        // The factory must know the type before play() reads the level, because object 11 is
        // created from its type name.
        engine().factory.Register<OneItem>();
        play(tag, kNumbers, R"(listener="9" objHnt="4" )" + boardAttributes, content,
             R"(<obj id="9" type="matchbattle" match="1" )" + battleAttributes + ">" +
                 groups({"nst", "nst_f", "nst_f1", "nst_r", "nst_t"}, "battle ") +
                 R"(</obj><obj id="10" type="counter"/><obj id="11" type="oneitem"/>)" + others);
    }
    [[nodiscard]] GMatchBattle& battle() { return object<GMatchBattle>(9); }
    // What the counter means depends on the test: it shows whatever the battle attribute that
    // names object 10 reports, such as the enemy's hit points, the score or the turns left.
    [[nodiscard]] int shown() { return object<GCounter>(10).value; }
    // Speaks to the battle in the board's place, so a test can choose number and count freely
    // without the tokens being there. The board itself does not change.
    void remove(int number, int count) { battle().say(nullptr, battle::kRemoval, battle::removalValue(number, count)); }
    void endTurn() { battle().say(nullptr, battle::kTurnEnded, 0); }
    /// The player's shields and hit points, then the enemy's.
    [[nodiscard]] std::string standing() {
        const Duel& duel = battle().duel();
        return formatText("%d %d, %d %d", duel.player.shields.value, duel.player.hitPoints.value,
                          duel.enemy.shields.value, duel.enemy.hitPoints.value);
    }
};

class Battle : public Test, public BattleRig {};

// The score list gives points per token by the size of the removal: 10 for three, 20 for four, 30
// from five on. Number 1 goes by score2 instead, 100 per token. The attributes shield, hp and
// dodge name the token numbers that have these effects.
TEST_F(Battle, RemovalsActByTheirNumberAndTheEnemyStrikesBack) {
    fight("match",
          R"(score="10,20,30" score2="100" shield="6" hp="7" dodge="8" strike="300" pshields="200" eshields="10"
                      objehpc1="10")");
    endTurn();
    EXPECT_EQ(standing(), "200 1000, 10 500") << "a turn without a removal is none";
    // The blow of 300 meets 10 shields and the strike of 300 meets 200. Both sides lose their
    // shields, but what is left over does not reach the hit points.
    remove(1, 3);
    endTurn();
    EXPECT_EQ(standing(), "0 1000, 0 500") << "shields absorb a whole blow";
    // Three tokens at 100 take the enemy from 500 to 200. Four dodge tokens at 20 lower the strike
    // from 300 to 220, which leaves the player 780 of 1000.
    remove(1, 3);
    remove(8, 4);
    endTurn();
    EXPECT_EQ(standing(), "0 780, 0 200");
    // Seven healing tokens at 30 give 210, so 780 becomes 990, and three shield tokens at 10 give
    // 30. Both count at once, without a turn end.
    remove(7, 7);
    remove(6, 3);
    remove(0, 2);
    remove(5, 3);
    remove(9, 3);
    EXPECT_EQ(standing(), "30 990, 0 200");
    EXPECT_EQ(shown(), 200);
    // The blows score 300 twice, the dodge 80, the healing 210 and the shields 30, together 920.
    // The other 30 come from the last three removals, which leave the standing as it is.
    EXPECT_EQ(battle().getParam("mode_score"), "950");
    EXPECT_EQ(battle().getParam("game_turns"), "2");
}

// The healing period is kept per player under the battle's id. It starts at 1200, falls to 1000
// after the win, rises to 1250 after the loss, and "clear" puts the level's own 1200 back.
TEST_F(Battle, AWinIsToldOnceAndQuickensTheNextEnemy) {
    fight("match", R"(score2="200" eshields="0" pshields="0" php="1" eregen="1200" objscore="10")");
    move({2, 3});
    // The move has already won with 3 x 200 against 500 hit points. These further messages try to
    // provoke a second win, which must not be told.
    remove(1, 3);
    endTurn();
    battle().say(nullptr, battle::kWon, 0);
    EXPECT_THAT(fired(), ElementsAre("battle nst"));
    EXPECT_GE(toInt(battle().getParam("mode_score")), 2400);
    EXPECT_EQ(options().getPlayerInt("matchbattle9regen"), 1000);

    battle().init();
    battle().start();
    EXPECT_EQ(shown(), 0) << "the next battle shows the last one's score";
    battle().state("resume");
    // Two healings at the shortened period of 1000 ms raise the enemy from 500 to 502. At the old
    // 1200 ms there would be one.
    step(2000);
    EXPECT_EQ(standing(), "0 1, 0 502");
    remove(9, 3);
    endTurn();
    frame(0);
    EXPECT_THAT(fired(), ElementsAre("battle nst", "battle nst_f"));
    EXPECT_EQ(options().getPlayerInt("matchbattle9regen"), 1250);
    EXPECT_EQ(options().getInt("time_spent_match"), 2000);
    battle().state("clear");
    EXPECT_EQ(options().getPlayerInt("matchbattle9regen"), 1200);
}

TEST_F(Battle, IsNotLostWithAMoveThatHasFelledTheEnemy) {
    fight("match", R"(eshields="0" score2="200")");
    remove(1, 3);
    // The board reports its loss after the blow of 600 has felled the enemy, and the win takes
    // precedence.
    battle().say(nullptr, battle::kLost, 0);
    EXPECT_THAT(fired(), ElementsAre("battle nst"));
}

// Without eregen the stored period is -1, a mark for no healing. A win must leave it as it is:
// scaled like a real period it could turn into one. The bonus takes 500, the enemy's whole health,
// so this fight is won.
TEST_F(Battle, AnEnemyThatNeverHealsStaysSo) {
    fight("match", R"(eshields="0" vdmg1="500")");
    battle().state("bonusdmg1");
    EXPECT_EQ(options().getPlayerInt("matchbattle9regen"), -1);
    battle().init();
    battle().start();
    battle().state("bonuspause");
    step(6000);
    EXPECT_EQ(standing(), "1000 1000, 0 500");
}

TEST_F(Battle, AHealedEnemyWinsAndAnotherGameIsToldItsRows) {
    fight("match", R"(eregen="100" eregenhp="300" rows_coef="250")");
    // Sends the row messages to the recorder instead of the board, so that they can be read back.
    battle().setParamInt("match", kListener);
    step(500);
    EXPECT_EQ(standing(), "1000 1000, 1000 500") << "a battle starts paused";
    battle().state("resume");
    // Each healing adds 300, and rows are hit points divided by 250, rounded down: 800 gives 3,
    // and the full 1000 gives 4. Reaching its maximum is the enemy's victory and fires nst_r.
    step(500);
    EXPECT_THAT(heard().messages, ElementsAre("3:3", "3:4"));
    EXPECT_THAT(fired(), ElementsAre("battle nst_r"));
}

// The period is 1000 ms throughout. Shape 0 leaves it alone, and shape 1 has halved it after a
// minute. Shape 3 also looks at health: at 250 of 1000 the wait is 1499 ms, at 750 it is 500. The
// 499 and 1499 show that fractions are cut off, not rounded.
TEST(BattleRegeneration, FollowsItsShape) {
    const auto wait = [](int shape, double seconds, int hitPoints) {
        return Regeneration{.period = 1000, .shape = Regeneration::Shape{shape}}.nextWait(seconds * 1000, hitPoints,
                                                                                          1000);
    };
    EXPECT_EQ(wait(0, 60, 100), 1000);
    EXPECT_EQ(wait(1, 60, 100), 500);
    EXPECT_EQ(wait(2, 60, 250), 499);
    EXPECT_EQ(wait(3, 60, 250), 1499);
    EXPECT_EQ(wait(3, 60, 750), 500);
}

TEST(BattleBonuses, EachActsTakesItsItemAndDisablesItsButton) {
    const auto count = [](BattleRig& rig, char symbol) { return std::ranges::count(rig.numbers(), symbol); };
    const auto health = [](BattleRig& rig) { return rig.battle().duel().player.hitPoints.value; };
    // Pairs the name of a bonus with a check that runs after it. Before the bonus, one turn is
    // played in which a strike of 600 leaves the player 400. Healing by 30 percent therefore gives
    // 700, and a skipped strike leaves 400 after another turn. The enemy's hit points end the
    // standing, hence ends_with.
    const std::pair<std::string, std::function<bool(BattleRig&)>> bonuses[] = {
        {"100hp", [&](BattleRig& rig) { return health(rig) == 1000; }},
        {"30hp", [&](BattleRig& rig) { return health(rig) == 700; }},
        {"skip", [&](BattleRig& rig) { return rig.remove(9, 3), rig.endTurn(), health(rig) == 400; }},
        {"dmg1", [](BattleRig& rig) { return rig.standing().ends_with("400"); }},
        {"dmg2", [](BattleRig& rig) { return rig.standing().ends_with("300"); }},
        {"bomb", [&](BattleRig& rig) { return count(rig, '7') == 2; }},
        {"cross", [&](BattleRig& rig) { return count(rig, '8') == 2; }},
        {"color", [&](BattleRig& rig) { return count(rig, 'x') == 5 && count(rig, '4') == 0; }},
        {"pause", [](BattleRig& rig) { return rig.step(5500), rig.standing().ends_with("500"); }},
        {"shuffle", [&](BattleRig& rig) { return rig.numbers() != rig.kNumbers && count(rig, '4') == 5; }},
        {"turns", [](BattleRig& rig) { return rig.battle().turnsLeft() == 54; }},
        {"time", [](BattleRig& rig) { return rig.battle().timeLeftMs() == 65'000; }},
    };
    for (const auto& [name, hasActed] : bonuses) {
        BattleRig rig;
        // More time needs a battle by time and more turns one by turns. Elsewhere these bonuses
        // would have nothing to add to and would be refused.
        const std::string mode = name == "time" ? "1" : name == "turns" ? "2" : "0";
        // The name completes two attributes: it<name> is the item that the bonus costs, b<name>
        // the button that it drives. The button is the recorder, which hears "up" and then
        // "disable" when the store has run out.
        rig.fight("match",
                  R"(items="11" pshields="0" eshields="0" strike="600" eregen="1000" mode=")" + mode + R"(" it)" +
                      name + R"(="70" b)" + name + R"(="3")",
                  R"(override="1" numBomb="7" numCross="8")");
        rig.remove(9, 3);
        rig.endTurn();
        rig.battle().state("bonus" + name);
        EXPECT_THAT(rig.heard().states, ElementsAre("up", "disable")) << name;
        EXPECT_TRUE(hasActed(rig)) << name;
    }
}

// The machine's first state fires a bonus as soon as the level begins, possibly before the battle
// has set itself up. On the second visit it must reach the new fight, not the one just won, and
// must not be lost when the battle starts.
TEST(BattleBonuses, ActOnTheNewGameWhenAnEarlierScriptBeginsTheVisitWithThem) {
    const std::pair<std::string, std::function<bool(BattleRig&)>> bonuses[] = {
        {"turns", [](BattleRig& rig) { return rig.battle().turnsLeft() == 55; }},
        {"dmg1", [](BattleRig& rig) { return rig.standing().ends_with("400"); }},
        {"color", [](BattleRig& rig) { return rig.numbers().find('x') != std::string::npos; }},
    };
    for (const auto& [name, hasActed] : bonuses) {
        BattleRig rig;
        rig.fight("match",
                  R"(items="11" eshields="0" it)" + name + R"(="70" mode=)" + (name == "turns" ? R"("2")" : R"("0")"),
                  {}, R"(<obj id="20" type="machine"><st><set obj="9" st="bonus)" + name + R"("/></st></obj>)");
        // The bonus of the first visit may already have changed the board, so the known numbers
        // are put back to make the swap of 2 and 3 a line again.
        setNumbers(rig.board(), rig.kNumbers);
        rig.winBy({2, 3});
        // The first visit may have used up the item. With a new one, a count of 0 afterwards shows
        // that the bonus was paid for on the second visit.
        rig.object<OneItem>(11).count = 1;
        ASSERT_TRUE(revisit(rig));
        rig.frame(0);
        EXPECT_TRUE(hasActed(rig)) << name;
        EXPECT_EQ(rig.object<OneItem>(11).count, 0) << name;
    }
}

// The board is dealt with 111 in its first row and clears it without the player. That removal must
// not use one of the two turns; the first real move does.
TEST(BattleByTurns, CountsNoneForALineThatABoardIsDealt) {
    for (const char* board : {"match", "match10", "collapse", "bejewelled"}) {
        BattleRig rig;
        rig.play(board, "11123 34545 23032 44040", R"(listener="9")", {},
                 R"(<obj id="9" type="matchbattle" match="1" mode="2" strturns="2"/>)");
        EXPECT_EQ(rig.battle().turnsLeft(), 2) << board;
        rig.move(rig.someMove());
        EXPECT_EQ(rig.battle().turnsLeft(), 1) << board;
    }
}

TEST(BattleBonuses, CostNoTurnAndLeaveTheNextMoveOne) {
    const std::pair<const char*, const char*> bonuses[] = {
        {"match", "color"},        {"match", "shuffle"},  {"match", "bomb"},   {"bejewelled", "color"},
        {"bejewelled", "shuffle"}, {"collapse", "color"}, {"collapse", "bomb"}};
    for (const auto& [board, bonus] : bonuses) {
        BattleRig rig;
        rig.fight(board, R"(mode="2" strturns="1")", R"(override="1" numBomb="7")");
        // The bonus may clear tokens, which looks like a move to the battle. After it the one turn
        // must still be there, and the next move must use it: a flag that excuses the bonus must
        // not outlive it.
        rig.battle().state(std::string("bonus") + bonus);
        rig.rest();
        EXPECT_EQ(rig.battle().turnsLeft(), 1) << board << ' ' << bonus;
        rig.move(rig.someMove());
        EXPECT_EQ(rig.battle().turnsLeft(), 0) << board << ' ' << bonus;
    }
}

// A bonus used during a pause takes effect without starting the clock. The time is read after the
// bonus, since bonustime itself changes it.
TEST(BattleBonuses, EndNoPause) {
    for (const char* bonus : {"bonustime", "bonusdmg1", "bonusshuffle", "clear"}) {
        BattleRig rig;
        rig.fight("match", R"(mode="1" bltime="60")");
        for (const char* state : {"resume", "pause", bonus})
            rig.battle().state(state);
        const int left = rig.battle().timeLeftMs();
        rig.step(2000);
        EXPECT_EQ(rig.battle().timeLeftMs(), left) << bonus;
        rig.battle().state("resume");
        rig.step(2000);
        EXPECT_EQ(rig.battle().timeLeftMs(), left - 2000) << bonus;
    }
}

TEST_F(Battle, AnItemThatWouldBeWastedIsKept) {
    fight("match", R"(items="11" itskip="70" it30hp="70")");
    battle().state("bonus30hp");
    EXPECT_EQ(object<OneItem>(11).count, 1) << "nobody is hurt";
    battle().state("bonusskip");
    // The exchange reads the count and refills the store in one step, so the next use starts with
    // one item again.
    EXPECT_EQ(std::exchange(object<OneItem>(11).count, 1), 0);
    battle().state("bonusskip");
    EXPECT_EQ(object<OneItem>(11).count, 1) << "the next strike is skipped already";
}

TEST_F(Battle, AWeaponIsKeptWhenTheEnemyIsDownAndTheGameGoesOn) {
    fight("match", R"(items="11" itdmg1="70" eshields="0" begehp="1")");
    // Without a group to fire for a win the battle does not end, and the enemy stays in it with no
    // hit points.
    battle().params().removeChildren("nst");
    battle().state("bonusdmg1");
    EXPECT_EQ(std::exchange(object<OneItem>(11).count, 1), 0);
    battle().state("bonusdmg1");
    EXPECT_EQ(object<OneItem>(11).count, 1);
}

// Mode 0 is fought by strikes and healing, mode 1 by time, mode 2 by turns. A bonus is refused
// where it has nothing to work on, and its item stays. In mode 0 a pause also needs an enemy that
// heals; in mode 1 even eregen="9" does not make it useful.
TEST(BattleBonuses, EachIsKeptInABattleThatGoesBySomethingElse) {
    const std::pair<const char*, const char*> idle[] = {{R"(mode="0")", "turns"},
                                                        {R"(mode="0")", "time"},
                                                        {R"(mode="0")", "pause"},
                                                        {R"(mode="1")", "turns"},
                                                        {R"(mode="1" eregen="9")", "pause"},
                                                        {R"(mode="1")", "skip"},
                                                        {R"(mode="2")", "time"},
                                                        {R"(mode="2")", "skip"}};
    for (const auto& [mode, name] : idle) {
        BattleRig rig;
        rig.fight("match", formatText(R"(items="11" it%s="70" %s)", name, mode));
        rig.battle().state(std::string("bonus") + name);
        EXPECT_EQ(rig.object<OneItem>(11).count, 1) << name << ' ' << mode;
    }
}

// On this board the bomb waits for the player to choose a cell. Pressing its button arms it,
// pressing again neither charges nor cancels, and the click takes the item. The cross has no token
// number here, so it cannot be placed at all.
TEST_F(Battle, AJewelBombIsPaidForWhenItIsPlaced) {
    fight("bejewelled", R"(items="11" itbomb="70" itcross="70")", R"(override="1" numBomb="7")");
    for (const char* bonus : {"bonuscross", "bonusbomb", "bonusbomb"}) {
        battle().state(bonus);
        EXPECT_EQ(object<OneItem>(11).count, 1) << bonus;
    }
    click(140, 140);
    EXPECT_EQ(object<OneItem>(11).count, 0);
}

TEST_F(Battle, OnACollapseBoardAnItemWithNothingToDoIsKept) {
    fight("collapse", R"(items="11" itskip="70" itbomb="70")", R"(rules="3" override="1" sel1DelNumMin="2")");
    battle().state("bonusskip");
    EXPECT_EQ(object<OneItem>(11).count, 1);
    // After this click the skip has something to act on: it takes the item, and the board comes to
    // rest with the numbers it had.
    move({0});
    battle().state("bonusskip");
    rest();
    EXPECT_EQ(numbers(), kNumbers);
    EXPECT_EQ(std::exchange(object<OneItem>(11).count, 1), 0);

    setNumbers(board(), "11111 22222 33333 44444");
    for (const char* bonus : {"bonusbomb", "bonusskip"}) {
        battle().state(bonus);
        EXPECT_EQ(object<OneItem>(11).count, 1) << bonus;
    }
}

TEST_F(Battle, WhenTheTurnsRunOutTheJewelBoardPlaysToItsEnd) {
    // In a battle by turns objehp shows the turns left, so the counter goes 2, 1, 0. With one turn
    // left nst_t gives the warning.
    fight("bejewelled", R"(mode="2" strturns="2" objehp="10")", R"(override="1" numTokenTypes="5" numNodeTypes="9")",
          R"(<effect_token_fail obj="12"/>)", R"(<obj id="12" type="flyer"/>)");
    step(2010);
    EXPECT_THAT(object<Recorder>(kHint).states, Contains("show")) << "also without an item store";
    move({2, 3});
    EXPECT_EQ(shown(), 1);
    EXPECT_THAT(fired(), ElementsAre("battle nst_t"));

    move(someMove());
    // Places a special token in the last cell. Once the turns are used up it goes off without the
    // player and empties the bottom row, cells 15 to 19, before the loss is told.
    board().token(19).type = 3;
    await({"move"});
    EXPECT_THAT(numbers(), EndsWith("xxxxx"));
    await({"sel2_transf2"});
    EXPECT_EQ(shown(), 0);
    // The failure effect is copied once per cell, 4 x 5.
    EXPECT_THAT(copies(), SizeIs(20));
    EXPECT_THAT(fired(), ElementsAre("battle nst_t", "battle nst_f"));
}

TEST_F(Battle, ForTurnsNeedsNoHitPoints) {
    // An enemy with no hit points would otherwise count as beaten, and the bonus would be refused.
    // By turns they do not matter, so 5 and 3 make 8.
    fight("match", R"(mode="2" strturns="5" vturns="3" begehp="0")");
    battle().state("bonusturns");
    EXPECT_EQ(battle().turnsLeft(), 8);
}

TEST_F(Battle, MoreTurnsBringAJewelBoardBackThatHasPlayedToItsEnd) {
    fight("bejewelled", R"(mode="2" strturns="1" vturns="1")");
    // The record of fired groups is not emptied between rounds, so the count grows to 1 and then
    // 2. The second round also shows that the revived board can be played and lost again.
    for (const int losses : {1, 2}) {
        move(someMove());
        await({"sel2_transf2"});
        EXPECT_EQ(std::ranges::count(fired(), "battle nst_f"), losses);
        battle().state("bonusturns");
        rest();
        EXPECT_EQ(stateOf(1), "sel1");
    }
}

TEST_F(Battle, TheLastBombsOfAJewelBoardDoNotBringALostFightBack) {
    // One healing takes the enemy from 999 to its full 1000 and ends the fight. The special token
    // in the last cell still goes off afterwards, but its blow must not tell a further outcome.
    fight("bejewelled", R"(eshields="0" begehp="999" eregen="3000" score5="50")",
          R"(override="1" numTokenTypes="5" numNodeTypes="9")");
    board().token(19).type = 3;
    battle().state("resume");
    await({"sel2_transf2"});
    EXPECT_THAT(fired(), ElementsAre("battle nst_r"));
}

TEST(BattleVerdict, AGameWonByTheFatalTurnIsNotLost) {
    for (const char* board : {"match", "match10", "collapse", "bejewelled"}) {
        // Either the last turn is used up or a strike of 9999 kills the player, both through the
        // very move that wins the board. The board's win outranks the battle's loss.
        for (const char* danger : {R"(mode="2" strturns="1")", R"(pshields="0" strike="9999")"}) {
            BattleRig rig;
            rig.fight(board, danger);
            rig.winBy({2, 3});
            rig.step(100);
            EXPECT_THAT(rig.fired(), AllOf(Contains("nst"), Not(Contains("battle nst_f")))) << board << ' ' << danger;
        }
    }
}

TEST(BattleVerdict, AWonGameCanBeNeitherLostNorWonAgain) {
    for (const char* board : {"match", "match10", "collapse", "bejewelled"}) {
        for (const std::string bonus : {"color", "dmg2", "time"}) {
            BattleRig rig;
            rig.fight(board, R"(mode="1" bltime="20" eshields="0" vdmg2="900" items="11" it)" + bonus + R"(="70")");
            rig.battle().state("resume");
            rig.winBy({2, 3});
            const std::vector<std::string> told = rig.fired();
            EXPECT_THAT(told, Contains("nst").Times(1)) << board;
            rig.battle().state("bonus" + bonus);
            // The 30 seconds outlast the 20 of the battle, so a clock still running would tell a
            // loss. The 900 of dmg2 would fell the enemy and tell a second win.
            rig.step(30'000);
            EXPECT_EQ(rig.object<OneItem>(11).count, 1) << board << ' ' << bonus;
            EXPECT_EQ(rig.fired(), told) << board << ' ' << bonus;
        }
    }
}

// The board's own win group calls the bonus, so it arrives when the game is already won. A strike
// from there must still land, unlike one used later.
TEST_F(Battle, TheWinOfABoardMayItselfStrikeTheEnemy) {
    fight("match", R"(eshields="0" vdmg2="100")", {}, R"(<nst obj="9" st="bonusdmg2"/>)");
    const int before = battle().duel().enemy.hitPoints.value;
    winBy({2, 3});
    EXPECT_EQ(battle().duel().enemy.hitPoints.value, before - 100);
}

TEST_F(Battle, AChainThatIsCountedDownIsATurn) {
    fight("match10", R"(pshields="0" eshields="0" dmg3="2" score3="20" strike="300")", R"(rules="1")");
    // The chain 2 + 2 + 2 + 8 makes 14, more than ten, so it is no turn: nobody is struck.
    setNumbers(board(), "22228 99999 99999 99999");
    move({1, 2, 3, 4});
    EXPECT_EQ(standing(), "0 1000, 0 500") << "that was too much";
    // The chain 2 + 2 + 2 + 4 makes ten. Its three 2s strike with 20 each, since dmg3 names their
    // number and score3 their worth: 500 - 60 = 440. The enemy then strikes back with 300.
    setNumbers(board(), "22249 99999 99999 99999");
    move({0, 1, 2, 3});
    EXPECT_EQ(standing(), "0 700, 0 440");
    EXPECT_EQ(battle().getParam("game_turns"), "1");
}

TEST_F(Battle, ALostOneIsNotLostAgainWhenTheEnemyHeals) {
    fight("match", R"(eshields="0" pshields="0" php="1" eregen="100" eregenhp="100")");
    battle().state("resume");
    remove(9, 3);
    endTurn();
    // Five healings of 100 would bring the enemy from 500 to 1000 within half a second, which is
    // its victory in an open fight. Here the player has already fallen, so nst_r must not follow.
    step(2000);
    EXPECT_THAT(fired(), ElementsAre("battle nst_f"));
}

TEST(BattleVerdict, AFallenPlayerNeitherFallsAgainNorWinsUntilHealed) {
    for (const char* board : {"match", "match10", "collapse"}) {
        BattleRig rig;
        rig.fight(board, R"(eshields="0" pshields="0" php="1")", R"(rules="2")");
        rig.move(rig.someMove());
        rig.step(100);
        EXPECT_THAT(std::exchange(rig.fired(), {}), Contains("battle nst_f").Times(1)) << board;
        const std::string numbers = rig.numbers();
        // A fallen player cannot move: the board keeps its numbers.
        rig.move(rig.someMove());
        EXPECT_EQ(rig.numbers(), numbers) << board;
        // Another strike, a blow at the enemy and a win reported by the board are tried in turn.
        // None may be told before the player is healed.
        rig.remove(9, 3);
        rig.endTurn();
        rig.battle().state("bonusdmg2");
        rig.battle().say(nullptr, battle::kWon, 0);
        rig.step(100);
        EXPECT_THAT(rig.fired(), IsEmpty()) << board;

        // Healing opens the fight again, so the board accepts a move and the next fall is told
        // afresh.
        rig.battle().state("bonus100hp");
        rig.move(rig.someMove());
        rig.step(100);
        EXPECT_NE(rig.numbers(), numbers) << board;
        EXPECT_THAT(rig.fired(), Contains("battle nst_f").Times(1)) << board;
    }
}

// The battle's win group switches the current player from 1 to 0. Points of the winning blow that
// are credited afterwards would land in the wrong profile, so the values of player 0 must stay 0.
TEST(BattleVerdict, ABlowThatChoosesTheNextPlayerGivesHimNoPoints) {
    for (const char* board : {"bejewelled", "match"}) {
        BoardRig rig;
        rig.engine().random.seed(1);
        rig.open(board, 8, 8, R"(listener="12" cntscore="65" scoreTokens="10,20,30")", "",
                 R"(<obj id="12" type="matchbattle" match="1" mode="0" ehp="900" begehp="400" eshields="0" strike="0"
                         score="10,20,30" score2="10,20,30" score3="10,20,30" score4="10,20,30" score5="10,20,30"
                         objscore="66"><nst obj="70" st="won"/></obj>
                    <obj id="65" type="counter" max="999999" level="points" prof="1"/>
                    <obj id="66" type="counter" max="999999" level="fought" prof="1"/>
                    <obj id="70" type="machine"><st id="idle"/><st id="won"><set obj="5" par="cur_player" val="0"/></st></obj>)");
        GOptions& options = rig.options();
        options.addPlayer("Bob");
        options.addPlayer("Ann");
        ASSERT_TRUE(revisit(rig));
        rig.step(3000);
        // Plays for player 1 until the win switches players, giving a move up to 100 frames of 30
        // ms. Should the moves run out first, the assertion below fails instead of the loop
        // hanging.
        while (options.currentPlayer() == 1 && rig.subject().search().hasMoves()) {
            rig.dragThrough(std::vector(rig.subject().search().move()));
            for (int frame = 0; frame < 100 && options.currentPlayer() == 1; ++frame)
                rig.frame(30);
        }
        // Leaves time for points still under way to arrive, so that late ones are caught too.
        rig.step(8000);
        ASSERT_EQ(options.currentPlayer(), 0) << board;
        for (const char* value : {"points", "fought", "bejewelled1.sctotal"})
            EXPECT_EQ(options.getPlayerInt(value), 0) << board << ' ' << value;
    }
}

TEST(BattleVerdict, WhatFallsAfterTheEndChangesItOnlyIfTheFightGoesOn) {
    for (const char* board : {"match", "collapse"}) {
        BattleRig rig;
        rig.fight(board, R"(mode="1" bltime="5")");
        rig.battle().state("resume");
        while (rig.battle().timeLeftMs() > 100)
            rig.step();
        // Leaves row 0 as the one row still to be cleared. The five 1s set there next can win the
        // board, but they fall as the last 100 ms run out.
        for (Cell& cell : rig.board().grid)
            cell.layer = cell.row > 0 ? 1 : 0;
        setNumbers(rig.board(), "11111 34545 23032 44040");
        rig.dragThrough({2, 3});
        rig.step(9000);
        EXPECT_THAT(std::exchange(rig.fired(), {}), ElementsAre("battle nst_t", "battle nst_f")) << board;
        // The loss stood although the row had been cleared. More time reopens the fight, and then
        // the board's win is told.
        rig.battle().state("bonustime");
        rig.step(9000);
        EXPECT_THAT(rig.fired(), ElementsAre("nst")) << board;
    }
}

TEST(BattleVerdict, TheLossOfABoardIsToldOnceByItOrElseByTheBattleAndAgainAfterHelpInVain) {
    for (const bool boardTells : {true, false}) {
        for (const char* board : {"match", "match10", "collapse", "bejewelled"}) {
            BattleRig rig;
            rig.fight(board, R"(mode="1" bltime="5")", R"(override="1" needBirth="0")");
            if (!boardTells)
                rig.subject().params().removeChildren("nst_f");
            rig.battle().state("resume");
            // Equal numbers touch only at their corners, and needBirth="0" brings no new tokens,
            // so there is no move. The command makes the board look for one again.
            setNumbers(rig.board(), "01234 12340 23401 34012");
            rig.command("aftermatch");
            rig.step(20'000);
            const std::string loss = boardTells ? "nst_f" : "battle nst_f";
            EXPECT_THAT(rig.fired(), ElementsAre(loss)) << board;
            // More time does not unlock the board, so the loss is told a second time, but once and
            // by the same teller.
            rig.battle().state("bonustime");
            rig.step(20'000);
            EXPECT_THAT(rig.fired(), ElementsAre(loss, loss)) << board;
        }
    }
}

// The loss group itself asks for a shuffle, which leads to the next loss. Asked at once, the
// shuffle does not cause a second telling. Asked 900 ms later through the machine, it looks like a
// new request, and the retelling stops at ten, although 60 seconds would have room for many more.
TEST(BattleVerdict, ALossThatAsksForAMixIsNotToldForEverWhenNoMixCanHelp) {
    const auto losses = [](BattleRig& rig) { return std::ranges::count(rig.fired(), "battle nst_f"); };
    for (const char* board : {"match", "collapse", "bejewelled"}) {
        for (const bool isAskedLater : {false, true}) {
            BattleRig rig;
            rig.fight(board, R"(mode="2")", R"(override="1" needBirth="0")", {},
                      R"(<obj id="12" type="machine"><st id="idle"/><st id="wait"><wait tm="900" go="mix"/></st>
                         <st id="mix"><set obj="9" st="bonusshuffle"/><wait tm="1" go="idle"/></st></obj>)");
            rig.subject().params().removeChildren("nst_f");
            GData& mix = rig.battle().params().addChild("nst_f");
            mix.setValueInt("obj", isAskedLater ? 12 : 9);
            mix.setValue("st", isAskedLater ? "wait" : "bonusshuffle");
            rig.battle().state("resume");
            // Five different tokens are left, so no order of them gives a move.
            setNumbers(rig.board(), "01234 xxxxx xxxxx xxxxx");
            rig.command("aftermatch");
            rig.step(60'000);
            EXPECT_EQ(losses(rig), isAskedLater ? 10 : 1) << board;
            EXPECT_EQ(rig.stateOf(1), "close") << board;
        }
    }
}

TEST_F(Battle, GoesOnOverABoardThatAScriptHasClosed) {
    fight("match", R"(mode="1" bltime="5")");
    battle().state("resume");
    subject().state("close");
    step(6000);
    EXPECT_THAT(fired(), ElementsAre("battle nst_t", "battle nst_f"));
}

TEST_F(Battle, GivesItsTimeToWhoSeesIt) {
    fight("match", R"(mode="1" bltime="5")", {}, {}, R"(<obj id="12" type="machine"/>)");
    // Puts the board inside an object whose opacity the test controls. While that is invisible, 6
    // seconds pass without using the battle's 5; once it shows, both warning and loss follow.
    object(12).addChild(subject());
    battle().state("resume");
    for (const int opacity : {0, 1}) {
        object(12).setAlpha(static_cast<float>(opacity));
        step(6000);
        EXPECT_EQ(fired().size(), opacity == 0 ? 0U : 2U);
    }
}

TEST_F(Battle, IsFoughtAgainOnTheSpotWithItsWholeTime) {
    fight("match", R"(mode="1" bltime="5")");
    battle().state("resume");
    step(6000);
    battle().state("init");
    EXPECT_EQ(battle().timeLeftMs(), 5000);
    battle().state("resume");
    step(6000);
    EXPECT_THAT(fired(), ElementsAre("battle nst_t", "battle nst_f", "battle nst_t", "battle nst_f"));
}

// A call of init() after a changed parameter need not start a new fight. The enemy keeps his 400
// when vis or strike is set, but a new begehp describes another enemy and begins with his 300.
TEST_F(Battle, GoesOnWhenAScriptSetsAParameterUnlessItBringsOtherFighters) {
    fight("match", R"(eshields="0" vdmg1="100")");
    battle().state("bonusdmg1");
    const auto set = [&](const char* key, const char* value) {
        battle().giveParam(key, value);
        battle().init();
        return standing();
    };
    EXPECT_EQ(set("vis", "1"), "1000 1000, 0 400");
    EXPECT_EQ(set("strike", "5"), "1000 1000, 0 400");
    EXPECT_EQ(set("begehp", "300"), "1000 1000, 0 300");
}

TEST_F(Battle, AShuffleDoesNotSaveAGameWhoseTimeIsUp) {
    fight("bejewelled", R"(mode="1" bltime="5")");
    // The clock runs here without a "resume"; otherwise this loop would not end.
    while (battle().timeLeftMs() > 100)
        step();
    // The swap is still moving when the last 100 ms are over. The shuffle comes between the end of
    // the time and the telling of the loss and must not cancel it.
    dragThrough({2, 3});
    step(200);
    battle().state("bonusshuffle");
    await({"sel2_transf2"});
    EXPECT_THAT(fired(), ElementsAre("battle nst_t", "battle nst_f"));
}

TEST_F(Battle, TheClockStandsWhileTokensMoveAndWarnsOnce) {
    fight("bejewelled", R"(mode="1" bltime="5" objehpc1="12")", {}, {}, R"(<obj id="12" type="timer"/>)");
    dragThrough({2, 3});
    await({"sel1_transf2"});
    // The time is the same at the start of the transformation and after the match, so the player
    // loses none while tokens move.
    const int left = battle().timeLeftMs();
    await({"aftermatch"});
    EXPECT_EQ(battle().timeLeftMs(), left);
    rest();
    step(1000);
    // The timer is updated from the battle's clock, so after a second of rest it must have lost
    // that second as well.
    EXPECT_THAT(object<GTimer>(12).value(), AllOf(Le(left - 1000), Gt(1500)));
    await({"sel2_transf2"});
    EXPECT_THAT(fired(), ElementsAre("battle nst_t", "battle nst_f"));

    // The next visit is a new battle, although this one has ended in a pause.
    ASSERT_TRUE(revisit(*this));
    rest();
    step(1000);
    EXPECT_THAT(battle().timeLeftMs(), AllOf(Gt(3000), Le(4000)));
}

// With memo="1" on board and battle the fight survives the visit. A parameter that has no bearing
// on the fighters must not make it start anew.
TEST_F(Battle, AKeptFightGoesOnThoughAScriptHasSetAParameter) {
    fight("match", R"(hp="7" memo="1" score="10,20,30")", R"(memo="1")");
    remove(1, 3);
    endTurn();
    const std::string left = standing();
    ASSERT_NE(left, "0 1000, 0 500");
    battle().giveParam("note", "1");
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(standing(), left);
}

TEST_F(Battle, IsHelpedByAFullBarInOneFightOnly) {
    fight("match", R"(eshields="0" vdmg1="100")", {}, {},
          R"(<obj id="20" type="progress" maxVal="1"><stEnd obj="9" st="bonusdmg1"/></obj>)");
    // Fills the bar, whose end group strikes the enemy for 100. On the next visit the full bar
    // must not strike again, and the enemy has his 500 back.
    object(20).state("next");
    step(500);
    EXPECT_EQ(standing(), "1000 1000, 0 400");
    ASSERT_TRUE(revisit(*this));
    step(500);
    EXPECT_EQ(standing(), "1000 1000, 0 500");
}

TEST_F(Battle, AKeptFightThatWasLeftByItsPauseMenuGoesOn) {
    fight("match", R"(mode="1" bltime="60" memo="1")", R"(memo="1")");
    battle().state("resume");
    // The pause comes from another object, as from a menu through which the player leaves. The
    // kept fight must not return paused: of 60 seconds, 2 have to be gone.
    battle().state("pause", &object(10));
    ASSERT_TRUE(revisit(*this));
    step(2000);
    EXPECT_LE(battle().timeLeftMs(), 58'000);
}

// A kept battle that is over would leave nothing to play, so it starts again with its whole 5
// seconds. Setting ehp after the end must not alter that.
TEST(KeptBattle, ThatHasEndedIsFoughtAgainOnTheNextVisit) {
    for (const bool isSet : {false, true}) {
        BattleRig rig;
        rig.fight("bejewelled", R"(mode="1" bltime="5" memo="1")");
        rig.await({"sel2_transf2"});
        if (isSet)
            rig.battle().giveParam("ehp", "300");
        ASSERT_TRUE(revisit(rig));
        rig.rest();
        rig.step(1000);
        EXPECT_THAT(rig.battle().timeLeftMs(), AllOf(Gt(3000), Le(4000))) << isSet;
    }
}

// Object 20 is the score display, named by a different attribute per board. The bar must take the
// points and still keep the maximum of 9000 from its own attributes.
TEST(ScoreBar, IsFullAtItsOwnMaximum) {
    const char* const games[][3] = {{"match", R"(objscore="20" score2="20")", ""},
                                    {"match10", "", R"(rules="1" cntscore="20")"},
                                    {"bejewelled", "", R"(score="20" override_score="1" scoreTokens="9")"}};
    for (const auto& [board, battle, attributes] : games) {
        BattleRig rig;
        rig.fight(board, battle, attributes, {}, R"(<obj id="20" type="progress" maxVal="9000" vel="99999"/>)");
        rig.move(rig.someMove());
        rig.step(1000);
        EXPECT_GT(rig.object<GProgress>(20).value(), 0) << board;
        EXPECT_EQ(rig.object(20).getParam("maxVal"), "9000") << board;
    }
}

TEST_F(Battle, AWinAddsTheBonusesForTurnsAndTime) {
    fight("bejewelled", R"(mode="2" strturns="5" bltime="3" score2="1")",
          R"(score="10" override_score="1" scoreTurn="100" scoreSecond="7" override="1" needAftermatch="0")");
    // Leaves the first cell as the last one to clear, so the swap of 2 and 3 wins the board by
    // removing cells 0 to 2.
    for (Cell& cell : board().grid)
        cell.layer = cell.row > 0 || cell.halfColumn > 0 ? 1 : 0;
    move({2, 3});
    EXPECT_THAT(fired(), ElementsAre("battle nst", "nst"));
    EXPECT_EQ(options().getPlayerInt("bejewelled1.scturns"), 300);
    // Three seconds at 7 points make 21. With the 300 for turns the counter shows 321.
    EXPECT_EQ(options().getPlayerInt("bejewelled1.scttime"), 21);
    EXPECT_EQ(shown(), 321);
    EXPECT_EQ(battle().getParam("mode_score"), "6");

    // The values are written as 0 for the new game, not removed, since two missing ones would join
    // to an empty text.
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(options().getPlayerStr("bejewelled1.scturns") + options().getPlayerStr("bejewelled1.scttime"), "00")
        << "the next game has not earned any";
}

} // namespace

} // namespace tessarine::viewer::match3
