/*
 * Plays the puzzle, memory, word and gem slider games against a battle, and checks which of the
 * two decides the end and what turns or time are left. A `Match` writes the level and library
 * files, shows the game with the battle after it, and steps once so that both have begun. The
 * tests then send states to the game or messages to the battle, let time pass with `step`, and
 * read counters: 50 for the battle's win, 51 and 52 for its two kinds of loss, 53 for the game's
 * own win. States take effect over time, so a counter is read after a step that is long enough.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/minigames/MiniGameRig.h"
#include "viewer/games/memory/GMemory.h"
#include "viewer/games/words/GWords.h"
#include "viewer/games/words/WordField.h"

namespace tessarine::viewer {
namespace {

using namespace test;

/// A game and, after it, the real battle (2) with 20 turns and 40 seconds of its own.
struct Match : MiniGameRig {
    // `level` is the content of levels.xml without its root, and `groups` is put inside the
    // battle's element, after its three counting groups. `isKept` becomes the battle's `memo`; the
    // game needs a `memo` of its own in its markup.
    Match(const std::string& game, const std::string& level, IBattle::Mode mode, int isKept = 0,
          const char* groups = "") {
        // Both files have to exist before `show`, because the games name them in their attributes.
        project.write("levels.xml", "<levels>" + level + "</levels>");
        project.write("lib.xml", "<lib>word lamp</lib>");
        show(game +
             formatText(R"(<obj id="2" type="matchbattle" match="1" mode="%d" strturns="20" bltime="40" memo="%d">
            <nst obj="50" st="count"/><nst_f obj="51" st="count"/><nst_f1 obj="52" st="count"/>%s</obj>)",
                        static_cast<int>(mode), isKept, groups));
        step();
    }
    const IBattle& limits() { return *object(2).as<IBattle>(); }
};

// The puzzle takes rule 1 of its level through `rules_preset`; a level without rules can carry the
// limits itself, as `turns="1"` does in later tests.
constexpr char kPuzzle[] =
    R"(<obj id="1" type="puzzle" res="1" lvlfile="levels.xml" lvlnum="1" rules_preset="1" battle="2"/>)";

// The battle brings 20 turns and 40 seconds. A limit in the level replaces the battle's own, and
// one that is absent leaves it as it was.
TEST(UnderABattle, ALevelGivesTheLimitsThatItHasAndLeavesTheOthers) {
    // The units differ: the puzzle and the memory game give their time in milliseconds, the word
    // game in seconds, and it calls its turns `moves`. Both 90000 and 90 must therefore come out
    // as 90'000 ms.
    const struct {
        const char* game;
        const char* limits;
    } cases[] = {{kPuzzle, R"(turns="6" time="90000")"},
                 {R"(<obj id="1" type="memory" lvlfile="levels.xml" lvlnum="1" rules_preset="1" battle="2"/>)",
                  R"(turns="6" time="90000")"},
                 {R"(<obj id="3" type="machine"/><obj id="1" type="words" levels_file="levels.xml" rules_preset="1"
                     mletter="3" state="restart" battle="2"><lib path="lib.xml"/></obj>)",
                  R"(moves="6" time="90")"}};
    // The limits sit in the rule with id 1, the one that `rules_preset="1"` asks for. An empty
    // string gives the same rule without limits.
    const auto levelWith = [](const char* limits) {
        return formatText(R"(<level id="1"><field>1111</field><rules><rule id="1" %s/></rules></level>)", limits);
    };
    for (const auto& [game, limits] : cases) {
        SCOPED_TRACE(game);
        EXPECT_EQ(Match(game, levelWith(limits), IBattle::Mode::Turns).limits().turnsLeft(), 6);
        EXPECT_EQ(Match(game, levelWith(limits), IBattle::Mode::Time).limits().timeLeftMs(), 90'000);
        EXPECT_EQ(Match(game, levelWith(""), IBattle::Mode::Turns).limits().turnsLeft(), 20);
        EXPECT_EQ(Match(game, levelWith(""), IBattle::Mode::Time).limits().timeLeftMs(), 40'000);

        // The file is rewritten while the game is running, and the next visit reads it. A battle
        // that held on to the 6 turns of the first level would fail here, as the new level has to
        // bring back its own 20.
        Match match(game, levelWith(limits), IBattle::Mode::Turns);
        match.project.write("levels.xml", "<levels>" + levelWith("") + "</levels>");
        ASSERT_TRUE(revisit(match));
        match.step();
        EXPECT_EQ(match.limits().turnsLeft(), 20) << "in the next level, which has none";
    }
}

// Here the game and the battle are both kept, so a visit continues the fight unless the game was
// given a different level in between.
TEST(UnderABattle, AKeptGameGoesOnWithItsFightUntilAnotherLevelIsAskedFor) {
    const struct {
        const char* game;
        const char* level;
        const char* next;
        std::ptrdiff_t (*size)(GObject&);
    } cases[] = {{R"(<obj id="1" memo="1" type="memory" lvlfile="levels.xml" lvlnum="0" battle="2" tmOpen="0">
                     <memoClassicPars/><player/></obj>)",
                  "lvlnum", "1", [](GObject& game) { return std::ssize(game.as<GMemory>()->cards()); }},
                 {R"(<obj id="3" type="machine"/><obj id="1" memo="1" type="words" levels_file="levels.xml" level_id="0"
                     mletter="3" state="restart" battle="2"><lib path="lib.xml"/></obj>)",
                  "level_id", "2",
                  [](GObject& game) { return std::ssize(game.as<GWords>()->field()->rules().grid().letters); }}};
    for (const auto& [game, key, next, size] : cases) {
        SCOPED_TRACE(key);
        Match match(game,
                    R"(<level id="0" w="4" h="1" cols="2" rows="2" clipBgs="1" clipImgs="2"><field>1111</field></level>
                             <level id="1" cols="4" rows="2" clipBgs="1" clipImgs="2"><field>11111111</field></level>
                             <level id="2" w="4" h="2"><field>1111 2222</field></level>)",
                    IBattle::Mode::Turns, true);
        match.step(1500);
        // A removal followed by the end of a turn costs the battle one turn, 20 to 19, without a
        // move in the game itself.
        match.object(2).say(nullptr, battle::kRemoval, 0);
        match.object(2).say(nullptr, battle::kTurnEnded, 0);
        // Asking for level 0 again changes nothing: 19 turns and 4 cards or letters. The next
        // level has 8 and starts the fight afresh with 20. Asking for that one a second time must
        // go on with it, not fall back to the first.
        for (const auto& [level, turns, cards] : {std::tuple{"0", 19, 4}, {next, 20, 8}, {next, 20, 8}}) {
            ASSERT_TRUE(visit(match, SceneRig::kOtherScreenId));
            // The level is asked for while the other screen is shown, so the game finds the
            // request on its return.
            match.object(1).giveParam(key, level);
            match.object(1).init();
            ASSERT_TRUE(visit(match, SceneRig::kScreenId));
            match.step(1500);
            EXPECT_EQ(match.limits().turnsLeft(), turns) << level;
            EXPECT_EQ(size(match.object(1)), cards) << level;
        }
    }
}

// The number of swaps that solve the puzzle is not written down here. The first call measures it
// with turns to spare, and the other two play with exactly that many and with one fewer.
TEST(UnderABattle, APuzzleIsWonWithinItsTurnsAndLostBeyondThem) {
    int needed = 0;
    const auto winsAndLosses = [&](int turns) {
        Match match(kPuzzle, formatText(R"(<level id="1" turns="%d"/>)", turns), IBattle::Mode::Turns);
        // `needed` is shared with the test and set back to zero here. `turns` is a copy, so
        // passing `needed` itself as the argument is harmless. The loop ends at the win or when
        // the turns are used up.
        for (needed = 0; needed < turns && match.fired(50) == 0; ++needed, match.step())
            match.tell("swap");
        match.step();
        return std::pair(match.fired(50), match.fired(51));
    };
    EXPECT_EQ(winsAndLosses(12), std::pair(1, 0));
    EXPECT_EQ(winsAndLosses(needed), std::pair(1, 0)) << "with the very last turn";
    EXPECT_EQ(winsAndLosses(needed - 1), std::pair(0, 1));
}

// A puzzle that stayed solved after its win could not be won a second time, so the count of wins
// has to grow with the visits.
TEST(UnderABattle, APuzzleThatHasWonItIsMixedForTheNextOne) {
    Match match(kPuzzle, R"(<level id="1"/>)", IBattle::Mode::Time);
    for (const int visit : {1, 2}) {
        for (int swap = 0; swap < 12; ++swap, match.step())
            match.tell("swap");
        // The 50 seconds are longer than the battle's 40. If the win had not ended the fight, the
        // resumed clock would add a loss at 51.
        match.object(2).state("resume");
        match.step(50'000);
        EXPECT_EQ(std::pair(match.fired(50), match.fired(51)), std::pair(visit, 0));
        ASSERT_TRUE(revisit(match));
        match.step();
    }
}

// The level allows one turn and one swap uses it up, so the fight is lost with the puzzle
// unsolved. A save at that point would let the player return to the lost game.
TEST(UnderABattle, APuzzleThatItHasLostHasNoSaveUntilMoreTurnsAreBought) {
    Match match(kPuzzle, R"(<level id="1" turns="1"/>)", IBattle::Mode::Turns);
    // Looks for a file ending in .puz in the host's folder, whatever its name.
    const auto isSaved = [&] {
        return std::ranges::any_of(std::filesystem::directory_iterator(match.host.folder.path()),
                                   [](const auto& entry) { return entry.path().extension() == ".puz"; });
    };
    match.tell("swap");
    match.step(3000);
    EXPECT_EQ(std::pair(match.fired(51), isSaved()), std::pair(1, false));
    // The bought turns reopen the fight, and the puzzle is saved again without another swap.
    match.object(2).state("bonusturns");
    match.step();
    EXPECT_TRUE(isSaved());
}

/// Each counts its wins at 53. It is played with `step`, and begins anew with `anew` or the next visit.
constexpr struct {
    const char* game;
    // Sent twelve times, which is enough to win each of these games on its level in `kLevels`.
    const char* step;
    // Null for the gem slider, which is begun anew here by another visit and not by a state.
    const char* anew;
} kGames[] = {{R"(<obj id="3" type="image" x="400" y="300"><obj id="1" type="gemslider" res="1" color_1_res="2"
                  color_2_res="3" level_file="levels.xml" level_num="1" btl="2"><game_won_state obj="53" st="count"/>
                  </obj></obj>)",
               "remove_color", nullptr},
              {R"(<obj id="1" type="puzzle" res="1" lvlfile="levels.xml" lvlnum="0" battle="2">
                  <nst obj="53" st="count"/></obj>)",
               "swap", "mix"},
              {R"(<obj id="1" type="memory" lvlfile="levels.xml" lvlnum="0" battle="2" tmOpen="0">
                  <memoClassicPars/><player/><winChgSt obj="53" st="count"/></obj>)",
               "match_pair", "beg"},
              {R"(<obj id="3" type="machine"/><obj id="1" type="words" levels_file="levels.xml" level_id="0" w="200"
                  h="200" mletter="3" state="restart" battle="2"><lib path="lib.xml"/><wst obj="53" st="count"/></obj>)",
               "hint_letter", "restart"}};
// One file serves all four games: the gem slider asks for level 1, the others for level 0, and
// each reads the attributes it knows.
constexpr char kLevels[] =
    R"(<level id="0" w="4" h="1" cols="2" rows="2" clipBgs="1" clipImgs="2"><field>1111</field></level>
       <level id="1" scols="2" srows="1"><field>111 100</field></level>)";

TEST(UnderABattle, AWonGameIsNotLostToTheClockBeforeItIsPlayedAgain) {
    for (const auto& [game, step, anew] : kGames) {
        SCOPED_TRACE(step);
        Match match(game, kLevels, IBattle::Mode::Time);
        // Without its `nst` group the battle has nothing to fire at 50, so the win is told by the
        // game alone, at 53.
        match.object(2).params().removeChildren("nst");
        const auto winsAndLosses = [&] {
            match.object(2).state("resume");
            match.step(50'000);
            return std::pair(match.fired(53), match.fired(51));
        };
        // Twelve times 1500 ms is 18 seconds, well within the 40 of the battle, so the win comes
        // before the time is up.
        for (int i = 0; i < 12; ++i, match.step(1500))
            match.tell(step);
        // The battle must stay paused after the win even when it is sent a bonus. The clock is
        // then resumed on purpose, to show that 50 seconds more bring no loss.
        match.object(2).state("bonusdmg1");
        EXPECT_EQ(match.stateOf(2), "pause");
        EXPECT_EQ(winsAndLosses(), std::pair(1, 0));
        if (anew)
            match.tell(anew);
        else
            ASSERT_TRUE(revisit(match));
        match.step();
        // The same 50 seconds now do lose, which proves that the battle's clock runs again once
        // the game has begun anew.
        EXPECT_EQ(winsAndLosses(), std::pair(1, 1));
    }
}

TEST(UnderABattle, AKeptOneBeginsAnewAfterAWinThatOnlyTheGameTells) {
    for (const auto& [game, step, anew] : kGames) {
        SCOPED_TRACE(step);
        Match match(game, kLevels, IBattle::Mode::Turns, true);
        match.object(2).params().removeChildren("nst");
        // Spends one turn, so that a fight carried over can be told from a new one: 19 turns
        // against 20.
        match.object(2).say(nullptr, battle::kRemoval, 0);
        match.object(2).say(nullptr, battle::kTurnEnded, 0);
        ASSERT_TRUE(revisit(match));
        match.step(1500);
        EXPECT_EQ(match.limits().turnsLeft(), 19) << "before the win";
        for (int i = 0; i < 12; ++i, match.step(1500))
            match.tell(step);
        ASSERT_EQ(match.fired(53), 1);
        ASSERT_TRUE(revisit(match));
        match.step(1500);
        // A new fight has its full 20 turns and gets 5 more, 25. One carried over from before the
        // win would end below that.
        match.object(2).state("bonusturns");
        EXPECT_EQ(match.limits().turnsLeft(), 25);
    }
}

// Once the battle is lost, the moves of the game must not lead to a win until it is begun anew.
TEST(UnderABattle, AGameThatItHasLostCanOnlyBeWonAnew) {
    for (const auto& [game, step, anew] : kGames) {
        SCOPED_TRACE(step);
        Match match(game, kLevels, IBattle::Mode::Turns);
        const auto play = [&] {
            for (int i = 0; i < 12; ++i, match.step(1500))
                match.tell(step);
            return match.fired(53);
        };
        // All 20 turns are spent by messages to the battle, so the game itself is still unplayed
        // when it loses.
        for (int turn = 0; turn < 20; ++turn) {
            match.object(2).say(nullptr, battle::kRemoval, 0);
            match.object(2).say(nullptr, battle::kTurnEnded, 0);
        }
        match.step();
        EXPECT_EQ(std::tuple(play(), match.fired(50), match.fired(51)), std::tuple(0, 0, 1));
        if (anew)
            match.tell(anew);
        match.step(1500);
        // The gem slider has no state here that begins it anew, so it stays lost and counts no
        // win. The others are won in the second round.
        EXPECT_EQ(play(), anew ? 1 : 0);
    }
}

// The loss switches to player 0 through machine 70 while the points of the lost game belong to
// player 1. They must be stored for the one who earned them, not for the one who is current
// afterwards.
TEST(UnderABattle, ALostWordGameThatChoosesTheNextPlayerGivesHimNoPoints) {
    Match match(R"(<obj id="3" type="machine"/><obj id="1" type="words" levels_file="levels.xml" level_id="0" w="200"
                   h="200" mletter="3" state="restart" battle="2" counter_score="65"><lib path="lib.xml"/></obj>
                   <obj id="65" type="counter" max="99999" level="points" prof="1"/>
                   <obj id="70" type="machine"><st id="idle"/><st id="lost"><set obj="39" par="cur_player" val="0"/></st></obj>)",
                R"(<level id="0" w="4" h="2"><field>1111 2222</field></level>)", IBattle::Mode::Time, 0,
                R"(<nst_f obj="70" st="lost"/>)");
    GOptions& options = match.options();
    options.addPlayer("Bob");
    options.addPlayer("Ann");
    match.step(1500);
    // A solved word gives points before the clock runs out; without them both players would have
    // zero and the test would show nothing.
    match.tell("hint_word");
    match.step(6000);
    match.object(2).state("resume");
    match.step(50'000);
    match.step(1000);
    // Makes sure that the loss really switched the player, since the checks of the points depend
    // on it.
    ASSERT_EQ(options.currentPlayer(), 0);
    EXPECT_EQ(options.getPlayerInt("points"), 0);
    options.setParam("cur_player", "1");
    EXPECT_GT(options.getPlayerInt("points"), 0);
}

// The level has one pair and one turn, so matching it ends the game and the turns together. The
// win has to count although no turn is left while the cards are still closing.
TEST(UnderABattle, ItsLastTurnWinsAMemoWhoseLastPairStillCloses) {
    Match match(R"(<obj id="1" type="memory" lvlfile="levels.xml" lvlnum="0" battle="2" tmOpen="0" snb="1">
                   <memoClassicPars/><player/></obj>)",
                R"(<level id="0" cols="2" rows="1" clipBgs="1" clipImgs="2" turns="1"/>)", IBattle::Mode::Turns);
    match.tell("match_pair");
    match.step(9000);
    EXPECT_EQ(std::pair(match.fired(50), match.fired(51)), std::pair(1, 0));
}

TEST(UnderABattle, ABlockedGemBoardLosesIt) {
    Match match(R"(<obj id="3" type="image" x="400" y="300">
                   <obj id="1" type="gemslider" res="1" level_file="levels.xml" btl="2"/></obj>)",
                R"(<level id="0" scols="2" srows="1"><field>100 111</field></level>)", IBattle::Mode::Turns);
    match.click(340, 300);
    match.step(1000);
    // A board without a move loses through the `nst_f1` group, counted at 52, although the battle
    // still has turns.
    EXPECT_EQ(std::pair(match.fired(50), match.fired(52)), std::pair(0, 1));
}

TEST(UnderABattle, AnEndThatChoosesTheNextPlayerLeavesTheWinnerHisPoints) {
    // `result` is the player's parameter that holds the points. The memory game's player has a key
    // of its own, so his are at "duel.counter"; the other two use the counter's "points".
    const struct {
        const char* game;
        const char* step;
        const char* result;
    } cases[] = {{R"(<obj id="3" type="image" x="400" y="300"><obj id="1" type="gemslider" res="1" color_1_res="2"
                     color_2_res="3" level_file="levels.xml" level_num="1" btl="2" score_counter="65"/></obj>)",
                  "remove_color", "points"},
                 {R"(<obj id="1" type="memory" lvlfile="levels.xml" lvlnum="0" battle="2" tmOpen="0">
                     <memoClassicPars/><player counter="65" key="duel" name="x"/></obj>)",
                  "match_pair", "duel.counter"},
                 {R"(<obj id="3" type="machine"/><obj id="1" type="words" levels_file="levels.xml" level_id="0" w="200"
                     h="200" mletter="3" state="restart" counter_score="65"><lib path="lib.xml"/>
                     <wst obj="70" st="won"/></obj>)",
                  "hint_letter", "points"}};
    // Machine 70 makes player 0 current at the win. The gem slider and the memory game reach it
    // through the battle's `nst`; the word game is not linked to the battle and uses its own
    // `wst`.
    for (const auto& [game, step, result] : cases) {
        SCOPED_TRACE(game);
        Match match(game + std::string(R"(<obj id="65" type="counter" max="99999" level="points" prof="1"/>
                        <obj id="70" type="machine"><st id="idle"/><st id="won"><set obj="39" par="cur_player" val="0"/></st></obj>)"),
                    R"(<level id="0" w="4" h="1" cols="2" rows="2" clipBgs="1" clipImgs="2"><field>1111</field></level>
                       <level id="1" scols="2" srows="1"><field>111 100</field></level>)",
                    IBattle::Mode::Turns, 0, R"(<nst obj="70" st="won"/>)");
        GOptions& options = match.options();
        options.addPlayer("Bob");
        options.addPlayer("Ann");
        for (int i = 0; i < 12; ++i, match.step(1500))
            match.tell(step);
        // The winner was player 1. This confirms that the switch has happened, so that zero points
        // for player 0 mean that none went astray.
        ASSERT_EQ(options.currentPlayer(), 0);
        EXPECT_EQ(options.getPlayerInt(result), 0);
        options.setParam("cur_player", "1");
        EXPECT_GT(options.getPlayerInt(result), 1);
    }
}

} // namespace
} // namespace tessarine::viewer
