/*
 * Checks the rules of the match games directly on a board, with no screen, mouse or engine. Table
 * turns attributes and a text of numbers into a board, together with the search, random numbers,
 * scores and remover that work on it. A test then calls one part, such as Chain, Remover, Refill,
 * Mixer or checkGoals, and compares the board's text afterwards. Removal only marks tokens, shown
 * as 'x', and they stay in their cells until an Animator has shrunk them away. Tests that deal at
 * random go through many seeds or rounds and check what must hold for each.
 */
#include "tests/viewer/games/match3/BoardText.h"
#include "viewer/base/GData.h"
#include "viewer/games/match3/collapse/ClusterFill.h"
#include "viewer/games/match3/jewel/JewelRemover.h"
#include "viewer/games/match3/rules/Animator.h"
#include "viewer/games/match3/rules/Goals.h"
#include "viewer/games/match3/rules/dealing/Gravity.h"
#include "viewer/games/match3/rules/dealing/Mixer.h"
#include "viewer/games/match3/rules/dealing/Rearranging.h"
#include "viewer/games/match3/rules/dealing/Refill.h"

#include <gmock/gmock.h>

#include <map>

namespace tessarine::viewer::match3 {
namespace {

using namespace test;
using namespace testing;

/// A board without an engine.
struct Table {
    // The text also gives the size of the grid. "334 910 000 000 00." has 19 characters and 4
    // spaces, which makes 5 rows, and (19 + 1) / 5 - 1 is 3 columns. All rows must therefore be
    // equally long.
    Table(const Variant& variant, const std::string& attributes, const std::string& numbers,
          Grid::Form form = Grid::Form::Square)
        : board(variant) {
        // The parameters must be loaded before the rules are read from them. Override is always
        // set, so that single attributes can change what the preset gives.
        EXPECT_TRUE(params.loadFromString(R"(<obj override="1" )" + attributes + "/>"));
        board.setRules(Rules::read(params, variant));
        const int rows = 1 + static_cast<int>(std::ranges::count(numbers, ' '));
        board.layOut(Grid((static_cast<int>(numbers.size()) + 1) / rows - 1, rows, {40, 40}, form));
        setNumbers(board, numbers);
    }
    [[nodiscard]] std::string numbers() const { return numbersOf(board); }

    GData params;
    Board board;
    // The members below are built from the board, so it has to be declared before them. They are
    // built before the constructor's body runs, when the board has neither its rules nor its grid
    // yet.
    MoveSearch search{board};
    Random random;
    RandomNumbers source{board.rules, random};
    JewelScores scores;
    // The remover adds to the scores declared above it, so a test that looks at points sets them
    // before it removes anything.
    JewelRemover jewels{board, scores};
};

// There is one space between rows and none at the end, as Table counts the spaces. For example, 3
// columns and 2 rows give "... ...".
std::string emptyField(int columns, int rows) {
    std::string field(columns, '.');
    while (--rows > 0)
        field += ' ' + std::string(columns, '.');
    return field;
}

TEST(MatchRules, OverridesChangeOnlyWhatTheyName) {
    const Table table(kMatchVariant,
                      R"(rules="0" numTokenNums="0" sel1MinTokens="-5" sel1Swap="2" sel1MaxTokens="" numStatic="3"
                         override_goal="1" goalTokens="0")",
                      "0");
    const Rules& rules = table.board.rules;
    // Values that no game could work with are brought into range: no numbers at all becomes 1, and
    // a shortest chain of -5 becomes 2. The empty maximum and the fixed number 3 have no effect
    // here.
    EXPECT_EQ(rules.numbers, 1);
    EXPECT_EQ(rules.chain.minTokens, 2);
    EXPECT_EQ(rules.chain.maxTokens, 2);
    EXPECT_FALSE(rules.swap);
    EXPECT_EQ(rules.groupKinship, Kinship::TypeAndNumber);
    EXPECT_EQ(rules.fixed, kNoNumber);
    EXPECT_THAT(rules.goals.tokens, IsEmpty());
    // With a single type all tokens are alike in type, so "type or number" would join any two of
    // them. The kinship is narrowed to the number, unless a rule about the order or the sum of
    // numbers limits the chain already.
    EXPECT_EQ(Table(kMatchVariant, R"(rules="4")", "0").board.rules.chain.kinship, Kinship::TypeOrNumber);
    EXPECT_EQ(Table(kMatchVariant, R"(rules="4" numTokenTypes="1")", "0").board.rules.chain.kinship, Kinship::Number);
    for (const char* numberRule : {R"(sel1MonoNum="1")", R"(sel1MaxSumNum="9")"}) {
        const Table path(kMatchVariant, std::string(R"(rules="4" numTokenTypes="1" )") + numberRule, "0");
        EXPECT_EQ(path.board.rules.chain.kinship, Kinship::TypeOrNumber) << numberRule;
    }
    EXPECT_FALSE(Table(kJewelVariant, R"(rules="7")", "0").board.rules.remove);
    EXPECT_FALSE(Table(kMatchTenVariant, R"(rules="1")", "0").board.rules.collapses);
}

TEST(MatchChain, GrowsByItsRules) {
    // The third token decides. 3 + 3 + 4 is 10 and fits, while 3 + 3 + 5 is 11 and is told apart
    // from a plain refusal. With sel1MonoNum the numbers may fall, as in 441, or rise, as in 235,
    // but not turn back, as in 253.
    const struct {
        const char* attributes;
        const char* numbers;
        Extension third;
    } cases[] = {
        {R"(rules="1")", "334", Extension::Accepted},
        {R"(rules="1")", "335", Extension::OverSum},
        {R"(rules="1")", "33.", Extension::Refused},
        {R"(rules="1" numStatic="4")", "334", Extension::Refused},
        {R"(rules="1" sel1MaxTokens="2")", "334", Extension::Refused},
        {R"(rules="1" sel1Condition="2")", "334", Extension::Refused},
        {R"(rules="1" sel1MonoNum="1")", "441", Extension::Accepted},
        {R"(rules="1" sel1MonoNum="1")", "235", Extension::Accepted},
        {R"(rules="1" sel1MonoNum="1")", "253", Extension::Refused},
    };
    for (const auto& each : cases) {
        for (const Variant* variant : {&kCollapseVariant, &kMatchTenVariant}) {
            const Table table(*variant, each.attributes, each.numbers);
            // The chain already holds cell 0. The result for cell 1 is not looked at, as that step
            // only prepares the one under test.
            Chain chain{0};
            extendChain(table.board, chain, 1);
            EXPECT_EQ(extendChain(table.board, chain, 2), each.third) << each.attributes << each.numbers;
        }
    }
}

TEST(MatchChain, ACellBesideBothEndsJoinsTheEndThatItsBoardPrefers) {
    for (const auto& [variant, grown] :
         {std::pair{&kCollapseVariant, Chain{2, 0, 1, 3}}, {&kMatchTenVariant, Chain{0, 1, 3, 2}}}) {
        Chain chain{0, 1, 3};
        // Cell 2 lies below cell 0 and beside cell 3, the two ends of the chain. One variant puts
        // it in front, the other at the back. The temporary table lives until the statement ends,
        // so its board is still there during the call.
        extendChain(Table(*variant, R"(rules="1")", "11 11").board, chain, 2);
        EXPECT_EQ(chain, grown);
    }
}

TEST(MatchChain, ADecrementScoresThePowerOfTheLargestNumber) {
    Table table(kMatchTenVariant, R"(rules="1")", "334 910 000 000 00.");
    // The second argument is the number at which a token vanishes; higher ones go down by one.
    // Both 3s disappear, and the 4 becomes a 3. The score is the largest number to the power of
    // the length, 4 × 4 × 4 = 64.
    EXPECT_EQ(decrementChain(table.board, {0, 1, 2}, 3), 64);
    // 9 to the power of 10 is about 3.5 billion, more than an int can hold, so the score stops at
    // INT_MAX. The 9 becomes 8, the 1 becomes 0, and the zeros in the chain vanish.
    EXPECT_EQ(decrementChain(table.board, {3, 4, 5, 6, 7, 8, 9, 10, 11, 12}, 0), INT_MAX);
    EXPECT_EQ(table.numbers(), "..3 80. ... ... .0.");
}

TEST(MatchSearch, FindsExactlyTheMovesThatThePlayerCanMake) {
    // Several cases come close to a move. 0010 would need the trap or the fixed token to give way.
    // 523 makes ten beside a 9 that is too large for it. Two fives with eight zeros between them
    // fill the longest path, ten cells, while a ninth zero makes it too long.
    const struct {
        const Variant& variant;
        const char* attributes;
        const char* numbers;
        bool hasMove;
    } cases[] = {
        {kJewelVariant, "", "..... 0010. .....", true},
        {kJewelVariant, R"(numTrap="1")", "0010", false},
        {kCollapseVariant, "", "00.0", false},
        {kCollapseVariant, R"(numStatic="1")", "0010", false},
        {kMatchVariant, "", "1.2. ....", false},
        {kMatchVariant, R"(rules="3")", "... ...", false},
        {kMatchVariant, R"(numBomb="7")", "17 23", true},
        {kMatchVariant, R"(rules="1")", "1234", true},
        {kMatchTenVariant, R"(rules="1")", "9.. 523 ...", true},
        {kMatchTenVariant, R"(rules="1")", "5000000005", true},
        {kMatchTenVariant, R"(rules="1")", "50000000005", false},
        {kMatchTenVariant, R"(rules="1" numStatic="5")", "55", false},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Table(each.variant, each.attributes, each.numbers).search.hasMoves(), each.hasMove) << each.numbers;
}

/// Tries every path, without any of the search's short cuts.
bool makesTen(const Board& board, Chain& path, int sum) {
    // Going on past a sum of ten is useless, because no number is negative. A path ends at ten
    // cells, like the moves of the search that it is compared with.
    if (sum >= 10 || path.size() == 10)
        return sum == 10 && path.size() > 1;
    return std::ranges::any_of(board.grid.neighbours(path.back(), board.rules.chain.diagonal), [&](int next) {
        // A neighbour beyond the edge comes as kNoCell and must be sorted out before its token is
        // looked up. A cell that is already in the path may not be used twice.
        if (next == kNoCell || !board.token(next).exists() || std::ranges::count(path, next) > 0)
            return false;
        path.push_back(next);
        const bool found = makesTen(board, path, sum + board.token(next).number);
        // The cell is taken off whether or not a ten was found, so the caller gets its path back
        // as it was.
        path.pop_back();
        return found;
    });
}

TEST(MatchSearch, AgreesWithTryingEveryPathAmongZeros) {
    Random random;
    int withMove = 0;
    for (int round = 0; round < 120; ++round) {
        // The rounds take turns: a hexagonal grid, a square one with diagonal steps, and a square
        // one without them.
        Table table(kMatchTenVariant, R"(rules="1")", emptyField(9, 3),
                    round % 3 == 0 ? Grid::Form::Hexagonal : Grid::Form::Square);
        table.board.rules.chain.diagonal = round % 3 == 1;
        // About a third of the cells are empty. Of the others one in five gets any digit and the
        // rest are zeros, which give long paths without adding to the sum. That is where a short
        // cut in the search could go wrong.
        for (Cell& cell : table.board.grid)
            cell.token.number = random.below(3) == 0 ? -1 : random.below(5) == 0 ? random.below(10) : 0;
        bool expected = false;
        for (int cell = 0; cell < table.board.grid.size() && !expected; ++cell) {
            Chain path{cell};
            expected = table.board.token(cell).exists() && makesTen(table.board, path, table.board.token(cell).number);
        }
        ASSERT_EQ(table.search.hasMoves(), expected) << table.numbers();
        withMove += expected ? 1 : 0;
    }
    // Between a tenth and nine tenths of the 120 boards must have a move. If nearly all came out
    // alike, a search that always gives the same answer could pass.
    EXPECT_THAT(withMove, AllOf(Gt(12), Lt(108)));
}

TEST(MatchSearch, ASearchThatCannotBeFinishedLosesNoGame) {
    // All 64 ones together make 64, so no path comes to 999. To prove that, the search would have
    // to try a huge number of paths.
    Table table(kMatchVariant, R"(rules="1" sel1MaxTokens="0" sel1MaxSumNum="999")", emptyField(8, 8));
    for (Cell& cell : table.board.grid)
        cell.token.number = 1;
    // When it gives up, the search reports a move, so that the game is not lost by mistake. It has
    // no cells to show for it, so a caller must be ready for an empty move.
    EXPECT_TRUE(table.search.hasMoves());
    EXPECT_THAT(table.search.move(), IsEmpty());
}

TEST(MatchRemoval, TakesWhatTheRulesName) {
    const struct {
        const Variant& variant;
        const char* attributes;
        const char* before;
        Chain chain;
        const char* after;
        // The counts are not always the number of cells. In the second case the corner lies in two
        // lines of three and is counted in both, which gives 6 for five tokens. A single bomb is
        // counted as 3.
        std::map<int, int> counts;
    } cases[] = {
        {kMatchVariant, "", "1112 1000", {0, 5}, "xxx2 1xxx", {{0, 3}, {1, 3}}},
        {kMatchVariant, "", "111 100 102", {0}, "xxx x00 x02", {{1, 6}}},
        {kMatchVariant, R"(rules="3")", "110 011 100", {0, 1}, "xx0 0xx 100", {{1, 4}}},
        {kMatchVariant, R"(rules="4")", "12345", {0, 1, 2, 3}, "xxxx5", {{1, 1}, {2, 1}, {3, 1}, {4, 1}}},
        {kMatchVariant, R"(numBomb="7")", "010 171 010", {4}, "0x0 xxx 0x0", {{1, 4}, {7, 3}}},
        {kJewelVariant, R"(numBomb="7")", "010 171 010", {4}, "xxx xxx xxx", {{0, 4}, {1, 4}, {7, 3}}},
        {kJewelVariant, R"(numCross="8" numTrap="9")", "8191 1222", {0}, "xxx1 x222", {{1, 3}, {8, 3}, {9, 3}}},
        {kCollapseVariant, R"(rules="3")", "110", {0}, "110", {}},
        {kCollapseVariant, R"(rules="3" numTokenTypes="5")", "11111", {0}, "xx1xx", {{1, 5}}},
    };
    for (const auto& each : cases) {
        Table table(each.variant, each.attributes, each.before);
        // In the cross case the arm to the right takes the trap 9 and ends there, so the 1 behind
        // it stays. In the last case the middle token of the five is counted but left standing as
        // a special one.
        EXPECT_EQ(Remover(table.board).removeMatches(each.chain).counts, each.counts) << each.before;
        EXPECT_EQ(table.numbers(), each.after);
    }
}

TEST(MatchRemoval, ACascadeTakesEachGroupOnceAndNeitherHolesNorStatics) {
    Table table(kCollapseVariant,
                R"(numNodeTypes="5" numStatic="4" numTokenTypes="2" override_goal="1" goalTokens="0,9")",
                "4444 .... 1111 2220");
    Remover remover(table.board);
    const Removal removal = remover.removeBoardMatches();
    // The four equal statics and the empty row are no groups. Cell 9 stays behind as a special
    // token for the group of four.
    EXPECT_EQ(table.numbers(), "4444 .... x1xx xxx0");
    EXPECT_THAT(removal.counts, ElementsAre(Pair(1, 4), Pair(2, 3)));
    EXPECT_THAT(removal.refused, IsEmpty());
    EXPECT_EQ(table.board.grid[8].layer, 1);
    // Nine tokens of number 1 were wanted. All four of the group count, the one left on the board
    // included, so 9 - 4 = 5 remain.
    EXPECT_EQ(table.board.tokensWanted[1], 5);

    // The special token that was left takes its ring along.
    Animator animator(table.board);
    // With no time needed for shrinking, one call finishes the removal. The marked tokens have to
    // be gone before new numbers are put into their cells.
    animator.timings.shrink = 0;
    animator.shrink(1);
    // Cells 8, 9 and 10 make a new group around the special token. The 3 is placed right below
    // that token and matches nothing, so it can only go as part of the ring. The 0 in the corner
    // is out of reach.
    table.board.token(8).number = table.board.token(10).number = 1;
    table.board.token(13).number = 3;
    remover.removeBoardMatches();
    EXPECT_EQ(table.numbers(), "4444 .... xxx. .x.0");
}

TEST(MatchRemoval, TheMostCommonNumberIsTheHigherOfTwo) {
    // There are four 3s, but they are fixed and do not count. The 1s and the 2s are even with
    // three each, so the 2s go.
    Table table(kCollapseVariant, R"(numStatic="3")", "333 120 121 2.3");
    Remover(table.board).removeMostCommon();
    EXPECT_EQ(table.numbers(), "333 1x0 1x1 x.3");
}

TEST(JewelBombs, LongMatchesLeaveThemInTheMovedCell) {
    const std::pair<const char*, BombType> cases[] = {{"111.. ..... ..... .....", BombType::None},
                                                      {"1111. ..... ..... .....", BombType::Row},
                                                      {"1.... 1.... 1.... 1....", BombType::Column},
                                                      {"11111 ..... ..... .....", BombType::Cross},
                                                      {"111.. 1.... 1.... .....", BombType::Area}};
    for (const auto& [numbers, type] : cases) {
        Table table(kJewelVariant, R"(numTokenTypes="5")", numbers);
        table.jewels.removeMatches({0});
        // The moved cell 0 gets the bomb: four in a row or column give one for that direction,
        // five give a cross, and two lines of three that meet give an area. The cell is not
        // removed if it holds a new bomb.
        EXPECT_EQ(table.board.token(0).type, static_cast<int>(type)) << numbers;
        EXPECT_EQ(table.board.token(0).removing, type == BombType::None);
    }
}

TEST(JewelBombs, GoOffInAMatchAndTakeTrapsBesideThem) {
    const std::pair<BombType, const char*> cases[] = {{BombType::None, "xxx23 92323 23232 32323"},
                                                      {BombType::Row, "xxxxx x2323 23232 32323"},
                                                      {BombType::Column, "xxx23 xx323 2x232 3x323"},
                                                      {BombType::Cross, "xxxxx xx323 2x232 3x323"},
                                                      {BombType::Area, "xxxx3 xxx23 2x2x2 32323"}};
    for (const auto& [type, after] : cases) {
        // The trap 9 lies right under the line of ones. In the first case, without a bomb, it
        // stays, which shows that a match alone does not take it.
        Table table(kJewelVariant, R"(numTokenTypes="5" numTrap="9")", "11123 92323 23232 32323");
        table.board.token(1).type = static_cast<int>(type);
        table.jewels.removeMatches({0});
        EXPECT_EQ(table.numbers(), after);
    }
}

TEST(JewelBombs, SetEachOtherOffAtTheEndButStopAtAGap) {
    Table table(kJewelVariant, R"(numTokenTypes="5")", "12.3 4545 2323");
    // Cell 2 becomes a gap, not merely an empty cell. The blast along the row reaches the bomb in
    // cell 1, which clears its column, but the 3 beyond the gap stays.
    table.board.grid.setKind(2, CellKind::Gap);
    table.board.token(0).type = static_cast<int>(BombType::Row);
    table.board.token(1).type = static_cast<int>(BombType::Column);
    table.jewels.explodeBombs();
    EXPECT_EQ(table.numbers(), "xx.3 4x45 2x23");
}

TEST(JewelScores, AddUpTokensLayersLongMatchesAndCombos) {
    Table table(kJewelVariant, R"(override_score="1" scoreTokens="10,20" scoreUnlock="1000" scoreLong="1" scoreCombo="7"
                                  scoreComboTime="100")",
                "1111");
    // The remover shares this scores object, so the points must be set before it counts anything.
    table.scores.points = JewelPoints::read(table.params);
    table.jewels.removeMatches({0});
    // Each gap follows a move. The 101 is longer than the 100 allowed between moves of a combo, so
    // the fourth move comes too late to join those before it.
    for (const float gap : {50.F, 50.F, 101.F, 0.F}) {
        table.scores.addMove();
        table.scores.advance(gap);
    }
    // The second value of scoreTokens is for number 1, so four tokens give 80, and the four layers
    // give 4000.
    EXPECT_EQ(table.scores.basic(), 4080);
    EXPECT_EQ(table.scores.longMatches(), 4);
    EXPECT_EQ(table.scores.combo(), 21);
}

TEST(MatchGravity, TokensFallSlideAndCloseUp) {
    Table table(kCollapseVariant, "", ".1.2 .3.. ...4");
    // Each column falls by itself, so empty columns stay open after this step. Closing them is
    // left to collapseStep, which moves the columns to the right and returns false once nothing is
    // left to move.
    EXPECT_TRUE(applyGravity(table.board.grid));
    EXPECT_EQ(table.numbers(), ".... .1.2 .3.4");
    EXPECT_TRUE(collapseStep(table.board.grid));
    EXPECT_FALSE(collapseStep(table.board.grid));
    EXPECT_EQ(table.numbers(), ".... ..12 ..34");

    setNumbers(table.board, "1... 23.. 4.5.");
    // This works on each row alone and keeps its order: 4.5. becomes ..45, whatever the rows above
    // do.
    slideRight(table.board.grid);
    EXPECT_EQ(table.numbers(), "...1 ..23 ..45");
}

TEST(MatchGravity, TokensSlantInUnderAGapAndNeverIntoIt) {
    Table table(kJewelVariant, "", "1.2 3.4");
    table.board.grid.setKind(1, CellKind::Gap);
    // The cell under the gap gets nothing from straight above, so the 2 slants in from the upper
    // right. The gap stays empty, and the column step does not treat it as room to close up.
    applyGravity(table.board.grid);
    EXPECT_EQ(table.numbers(), "1.. 324");
    EXPECT_FALSE(collapseStep(table.board.grid));
}

TEST(MatchRefill, MakesAMoveWhereThereWasNone) {
    for (const Variant* variant : {&kJewelVariant, &kCollapseVariant, &kMatchVariant}) {
        for (std::uint32_t seed = 0; seed < 20; ++seed) {
            // The four holes form a square in the middle, and the tokens around it offer no move,
            // so whatever move there is afterwards was made by the dealing.
            Table table(*variant, R"(numBomb="1")", "0..5 3..0 5342 2053");
            table.random.seed(seed);
            ASSERT_FALSE(table.search.hasMoves());
            EXPECT_THAT(Refill(table.board, table.search, table.source, table.random).fill(true), SizeIs(4));
            EXPECT_TRUE(table.search.hasMoves()) << table.numbers();
            // No hole may be left, and no 1 may appear: that is the bomb, which would be a move by
            // itself and too easy a way out.
            EXPECT_THAT(table.numbers(), Not(ContainsRegex("[.1]")));
        }
    }
}

TEST(MatchRefill, MakesAMoveOfTheGapAloneWhereNothingAroundItHelps) {
    for (const std::string types : {"1", "5"}) {
        for (std::uint32_t seed = 0; seed < 50; ++seed) {
            // No token has a like neighbour.
            Table table(kMatchVariant, R"(rules="4" sel1Condition="2" numTokenNums="5" numTokenTypes=")" + types + '"',
                        "..23401 .340123 4012340 1234012 3401234 0123401 2340123");
            table.random.seed(seed);
            Refill(table.board, table.search, table.source, table.random).fill(true);
            EXPECT_TRUE(table.search.hasMoves()) << table.numbers();
        }
    }
}

TEST(MatchRefill, EndsWhenNoMoveCanBeMadeAndStacksTheTokens) {
    for (const Variant* variant : {&kJewelVariant, &kMatchVariant, &kCollapseVariant}) {
        // Such a high sel1DelNumMin makes every move impossible. Filling must give up on its
        // search and still leave no hole.
        Table table(*variant, R"(sel1DelNumMin="99")", emptyField(6, 6));
        Refill(table.board, table.search, table.source, table.random).fill(true);
        EXPECT_THAT(table.numbers(), Not(HasSubstr(".")));
        // The new tokens start above the board. The height of all 6 rows, 6 × 40, gives -240; for
        // kMatchVariant it is just one cell, -40.
        EXPECT_EQ(table.board.token(0).position.y, variant == &kMatchVariant ? -40 : -240);
    }
}

TEST(MatchRefill, ReplacesWhatWouldMatchForEver) {
    for (const Variant* variant : {&kJewelVariant, &kMatchVariant}) {
        // With two or three numbers a random board is full of lines, and a replacement easily
        // makes the next one. Replacing must come to an end all the same.
        for (const char* rules : {R"(numTokenNums="2" sel1DelType="0")", R"(numTokenNums="2" sel1DelType="1")",
                                  R"(numTokenNums="3" sel1DelType="0")", R"(numTokenNums="3" sel1DelType="1")"}) {
            for (std::uint32_t seed = 0; seed < 50; ++seed) {
                Table table(*variant, rules, emptyField(9, 9));
                table.random.seed(seed);
                Refill dealer(table.board, table.search, table.source, table.random);
                // No move is asked for here, so fill need not steer its numbers, and the lines are
                // left to replaceMatches.
                dealer.fill(false);
                EXPECT_TRUE(dealer.replaceMatches());
                EXPECT_THAT(match3::Matcher(table.board).matchedCells(), IsEmpty()) << rules << table.numbers();
                EXPECT_THAT(table.numbers(), Not(HasSubstr(".")));
            }
        }
    }
}

TEST(MatchBags, DealEachNumberAsOftenAsItWeighs) {
    Table table(kJewelVariant, R"(numTokenNums="5" numTrap="2" cnum="2" ccoef="0.5" maxNum="3")", emptyField(5, 2));
    // The sources are taken as temporaries and drawn from until the count runs out. A number
    // outside 0 to 4 makes at() throw instead of being lost.
    const auto tally = [](NumberSource&& source, int draws) {
        std::vector<int> counts(5);
        while (draws-- > 0)
            ++counts.at(source.draw());
        return counts;
    };
    const auto weighted =
        tally(WeightedBag(table.board.rules, table.params, table.random, WeightedBag::Order::Shuffled), 300);
    // The trap 2 is never dealt. Of the four other numbers cnum="2" puts two at the weight 0.5, so
    // 300 draws are shared as 1 + 1 + 0.5 + 0.5: 100 each for the full ones and 50 for the rest.
    // Which two are halved is left open.
    EXPECT_THAT(weighted, UnorderedElementsAre(0, 50, 50, 100, 100));
    EXPECT_EQ(weighted[2], 0);
    EXPECT_THAT(tally(EvenBag(table.board, table.params, table.random), 7), ElementsAre(1, 3, 0, 3, 0));
    const Table small(kJewelVariant, R"(numTokenNums="5")", emptyField(3, 1));
    EXPECT_THAT(tally(EvenBag(small.board, small.params, table.random), 3), ElementsAre(0, 1, 1, 1, 0));
}

TEST(MatchMixer, LeavesNoMatchAndTheWantedMovesAndUsesUpNoGoal) {
    // One range asks for many moves and one for few, so the mixer has to be able to work in both
    // directions.
    for (const auto& [fewest, most] : {std::pair{36, 64}, {2, 8}}) {
        Table table(kJewelVariant, R"(override_goal="1" goalTokens="5,5")", emptyField(8, 8));
        Refill(table.board, table.search, table.source, table.random).fill(false);
        Mixer mixer(table.board, table.search, table.source, table.random);
        // Lines are cleared first, because the mixing that follows starts from a board without
        // them.
        mixer.exchangeMatches();
        EXPECT_THAT(match3::Matcher(table.board).matchedCells(), IsEmpty());
        EXPECT_TRUE(mixer.mixUntilMoves(fewest, most));
        EXPECT_THAT(table.search.countMoves(), AllOf(Ge(fewest), Le(most)));
        // Tokens that are exchanged were not played away, so the wanted tokens must still be five
        // of each.
        EXPECT_THAT(table.board.tokensWanted, ElementsAre(5, 5));
    }
}

TEST(MatchClusters, FillTheBoardUnderTheStaticRowAndLeaveFewSingles) {
    Table table(kCollapseVariant, R"(rules="3" numTokenNums="6" numStatic="2")", emptyField(10, 11));
    ClusterFill(table.board, table.random, 2, 10).fill();
    // The first row is made of the fixed number 2 alone. The ten rows below hold the other five
    // numbers, with no 2 and no hole.
    EXPECT_THAT(table.numbers(), MatchesRegex("2{10}( [01345]{10}){10}"));
    EXPECT_THAT(findSingles(table.board), SizeIs(Lt(4)));
}

TEST(MatchClusters, HaveAGroupOfEachColour) {
    for (int run = 0; run < 50; ++run) {
        Table table(kCollapseVariant, R"(rules="3" override="1" numTokenNums="6")", emptyField(5, 5));
        table.random.seed(run);
        ClusterFill(table.board, table.random, 2, 10).fill();
        std::map<char, int> counts;
        for (const char number : table.numbers())
            ++counts[number];
        // The text has a space between rows, and it was counted along with the numbers.
        counts.erase(' ');
        EXPECT_THAT(counts, Each(Pair(_, Ge(3)))) << table.numbers();
    }
}

TEST(MatchGoals, AreTriedInOrder) {
    const struct {
        const Variant& variant;
        const char* attributes;
        const char* numbers;
        bool reached;
    } cases[] = {
        {kCollapseVariant, R"(goalClear="50")", ".. 12", true},
        {kCollapseVariant, R"(goalClear="50" goalTokens="0,0")", "... 111", false},
        {kCollapseVariant, R"(goalCells="1" goalTokens="0,0")", "12", true},
        {kCollapseVariant, R"(numStatic="1")", "1. 21", false},
        {kCollapseVariant, R"(numStatic="1")", "2. 11", true},
        {kMatchTenVariant, "", "00 0.", true},
        {kMatchTenVariant, "", "00 01", false},
        {kMatchTenVariant, R"(goalRemoveNum="2")", "13", true},
        {kMatchTenVariant, R"(goalRemoveNum="3" goalScore="50")", "13", true},
        {kMatchTenVariant, R"(goalScore="51")", "13", false},
    };
    for (const auto& each : cases) {
        // The cases hold references to the variants, not copies, so comparing addresses tells
        // which one it is.
        const char* preset = &each.variant == &kMatchTenVariant ? "1" : "3";
        Table table(each.variant, std::string(R"(override_goal="1" rules=")") + preset + "\" " + each.attributes,
                    each.numbers);
        // Table does not set this flag, so the static row has to be announced by hand before the
        // goals are checked.
        table.board.hasStaticRow = true;
        EXPECT_EQ(checkGoals(table.board, table.search, 50).reached, each.reached) << each.attributes << each.numbers;
    }
}

TEST(MatchAnimator, ATokenWithinTheToleranceArrivesHoweverSmallItsStep) {
    Table table(kJewelVariant, "", "1");
    table.board.token(0).position = {1, -1};
    // False means that nothing is moving any more. The token must then be exactly at home and not
    // just near it, or a small rest would stay for good.
    EXPECT_FALSE(Animator(table.board).slide(1));
    EXPECT_EQ(table.board.token(0).position, GVec2f{});
}

} // namespace

} // namespace tessarine::viewer::match3
