/*
 * Drives single bubbles, particle pools and whole boards through their updates and compares the
 * outcome with short board texts. In the text given to a rig, a slash ends a row, a space parts
 * two cells and a star is an empty cell; in the results each cell is one character, a dot is
 * empty, and empty rows at the end are left out. Cells are written as row, then column. Removals
 * and row moves are only started by their call, so a test lets the rig settle before it reads the
 * board.
 */
#include "tests/viewer/games/bubbles/Fields.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;
using State = GBSBubble::State;
using enum Generation;

// Counts the updates from a waiting state to the next lasting one. A wait of 3 costs 3 updates;
// appearing, growing and shrinking then take 10 more, hence 13, while the others are done as soon
// as the wait ends.
TEST(Bubble, GoesThroughItsAnimationsInTheirSteps) {
    const struct {
        State from;
        int steps;
        State to;
    } cases[] = {{State::WaitToAppear, 3 + 10, State::Shown},  {State::WaitToGrow, 3 + 10, State::Shown},
                 {State::WaitToShrink, 3 + 10, State::Hidden}, {State::WaitToPop, 3, State::Bursting},
                 {State::WaitToPulse, 3, State::Pulsing},      {State::WaitToSplash, 3, State::Splashing},
                 {State::WaitToFade, 3, State::Fading},        {State::Recolored, 3, State::Shown}};
    for (const auto& each : cases) {
        GBSBubble bubble;
        bubble.init({}, 1);
        bubble.setState(State::Shown);
        bubble.wait(each.from, 3);
        int steps = 0;
        // The bound of 99 ends the loop when the state is never reached, so the test fails on the
        // count instead of hanging.
        for (; bubble.state != each.to && steps < 99; ++steps)
            bubble.update();
        EXPECT_EQ(steps, each.steps) << static_cast<int>(each.from);
    }
}

// With a growth of 6 the size goes 7, then 13 held at 11, then 5, then -1 held at 1, then 7 again:
// the direction turns at each limit. Drawing has limits of its own, so 0.5 is drawn as 1 and 20 as
// 14, both divided by 11.
TEST(Bubble, PulsesBetweenItsSizesAndIsDrawnWithinItsLimits) {
    GBSBubble bubble;
    bubble.init({}, 1);
    bubble.wait(State::Pulsing, 0);
    std::vector<float> sizes;
    for (bubble.growth = 6; sizes.size() < 5; sizes.push_back(bubble.size))
        bubble.update();
    EXPECT_THAT(sizes, ElementsAre(7, 11, 5, 1, 7));
    for (const auto& [size, drawn] : {std::pair{0.5F, 1}, {11, 11}, {20, 14}}) {
        bubble.size = size;
        EXPECT_FLOAT_EQ(bubble.scale({}), drawn / 11.0F);
    }
}

// Two rows of five give ten bubbles for four colours: two of each, and the two left over go to
// colours 1 and 2. The first comparison rejects that unshuffled order.
TEST(Field, IsFilledWithEqualSharesAndTheRestFromTheFirstColour) {
    BoardRig rig("*");
    rig.field.fillRandom(2, 4);
    std::string colors = colorsOf(rig.field);
    EXPECT_NE(colors, "11223/34412");
    // Sorting makes the check independent of the shuffle; the slash sorts before the digits, so it
    // comes first.
    std::ranges::sort(colors);
    EXPECT_EQ(colors, "/1112223344");
}

// The eighth row is the last one here. The 1020 standing in it does not end the game, while a
// plain 1 in the same cell does.
TEST(Field, IsClearedWhenOnlyFixedBubblesAreLeftAndFullWhenOneThatPlaysIsInTheLastRow) {
    using enum GBSField::Status;
    EXPECT_EQ(BoardRig("1020 1001 1002").field.status(), Cleared);
    EXPECT_EQ(BoardRig("1010").field.status(), Playing);
    EXPECT_EQ(BoardRig("1/*/*/*/*/*/*/1020").field.status(), Playing);
    EXPECT_EQ(BoardRig("1/*/*/*/*/*/*/1").field.status(), Overflowed);
}

// Each case lands a bubble in a cell and gives both the number returned and the board that
// remains. A pair gives 0 and stays, so three is the least that goes in a plain group.
TEST(Match, TakesWhatItShould) {
    const struct {
        const char* what;
        Generation generation;
        const char* rows;
        Cell landed;
        int removed;
        const char* left;
    } cases[] = {
        {"three", First, "1 1 2/1", {1, 0}, 3, "..2.."},
        {"a pair", First, "1 2 1/1", {1, 0}, 0, "121../1...."},
        {"not through a special one", First, "1 1004 1/* 1", {1, 1}, 0, "111../.1..."},
        {"no joker at first", First, "1 1007/1", {1, 0}, 0, "11.../1...."},
        {"a joker of the colour", Second, "1 1007 2007/1", {1, 0}, 3, "..2.."},
        {"a directional one that is open", Second, "2 20054 3/* 1", {1, 1}, 2, "2.3.."},
        {"one that is closed", Second, "2 20051 3/* 1", {1, 1}, 0, "223../.1..."},
        {"one open to the lower left", Second, "2 3 20050/* 1", {1, 1}, 2, "23..."},
        {"it makes no group of a pair", Second, "2 20054 1/* 1", {1, 1}, 3, "2.1.."},
        {"no group grows through it", Second, "1 10054 3/* 1", {1, 1}, 2, "1.3.."},
    };
    for (const auto& each : cases) {
        BoardRig rig(each.rows, each.generation);
        EXPECT_EQ(rig.board.removals.removeMatch(each.landed), each.removed) << each.what;
        EXPECT_EQ(rig.settled(), each.left) << each.what;
    }
}

// The delay grows by a fixed amount for each cell away from the landing cell: 2, 7, 12 is a step
// of 5, and 1, 2, 3 a step of 1.
TEST(Match, PopsOutwardAtThePaceOfTheGame) {
    for (const auto& [pace, delays] : {std::pair{kUsualPops, std::vector{2, 7, 12}},
                                       {kNumberPops, {2, 5, 8}},
                                       {kTallPops, {2, 4, 6}},
                                       {kQuickPops, {1, 2, 3}}}) {
        BoardRig rig("1 1 1");
        rig.field.rules.pace = pace;
        rig.board.removals.removeMatch({0, 0});
        EXPECT_EQ((std::vector{rig.field.at({0, 0}).delay, rig.field.at({0, 1}).delay, rig.field.at({0, 2}).delay}),
                  delays);
        // Bubbles already waiting to pop do not match a second time, so nothing is counted twice.
        EXPECT_EQ(rig.board.removals.removeMatch({0, 0}), 0);
    }
}

// The result counts the three 1s of the match. The lone 2 and 4 vanish as well but are not in that
// number, and the pair of 3s stays.
TEST(Match, AlsoPopsWhatItLeavesAloneWhereBubblesGrowBack) {
    BoardRig rig("2 1 1 3 3/* 1 * */* 4");
    rig.field.rules.popIsolated = true;
    EXPECT_EQ(rig.board.removals.removeMatch({1, 1}), 3);
    EXPECT_EQ(rig.settled(), "...33");
}

TEST(Match, LeavesNothingOfAPinnedBubbleInItsCell) {
    BoardRig rig("1010 1010 1010", First);
    rig.board.removals.removeMatch({0, 0});
    rig.settled();
    EXPECT_THAT(rig.field.cells(), Each(Field(&GBSBubble::pin, 0)));
}

// Odd rows sit half a cell to the right, so the neighbours of {1, 2} in the rows above and below
// are columns 2 and 3, but those of {2, 2} are columns 1 and 2. Either way a radius of 1 takes
// seven bubbles.
TEST(Bombs, TakeWhatTheyShould) {
    const char* full = "1 2 3 4 1/2 3 4 1 2/3 4 1 2 3/4 1 2 3 4";
    const struct {
        const char* rows;
        std::function<int(Removals&)> remove;
        int removed;
        const char* left;
    } cases[] = {
        {full,
         [](Removals& r) {
             return r.explode({1, 2}, 1);
         },
         7, "12..1/2...2/34..3/41234"},
        {full,
         [](Removals& r) {
             return r.explode({2, 2}, 1);
         },
         7, "12341/2..12/3...3/4..34"},
        {full,
         [](Removals& r) {
             return r.explode({2, 2}, 256);
         },
         20, ""},
        {"1020 2001 3002/4 4",
         [](Removals& r) {
             return r.explode({1, 1}, 2);
         },
         2, "123.."},
        {"1 2 3 2 2/4",
         [](Removals& r) {
             // The 4 in {1, 0} touches a 1 and a 2. There are three 2s against one 1, so the 2s
             // go, and with the 4 itself that makes four.
             return r.removeColorAround({1, 0}, 0);
         },
         4, "1.3.."},
        {"1 2 3 2 1/4",
         [](Removals& r) {
             // Both touching colours occur twice here, and colour 1 is taken. Passing 2 in the
             // next case picks that colour instead.
             return r.removeColorAround({1, 0}, 0);
         },
         3, ".232."},
        {"1 2 3 2 1/4",
         [](Removals& r) {
             return r.removeColorAround({1, 0}, 2);
         },
         3, "1.3.1"},
        {"1003 2004/4",
         [](Removals& r) {
             return r.removeColorAround({1, 0}, 0);
         },
         0, "12..."},
        {full,
         [](Removals& r) {
             // The diagonals fork at {2, 2}, just above: that cell, {1, 1}, {1, 2}, {0, 1} and {0,
             // 3} make the five. The starting cell is emptied too but not counted.
             return r.removeDiagonals({3, 2});
         },
         5, "1.3.1/2..12/34.23/41.34"},
        {"1 1/*/2",
         [](Removals& r) {
             // The empty row stops the diagonals, so the 1s above it are kept.
             return r.removeDiagonals({2, 0});
         },
         0, "11..."},
        {full, [](Removals& r) { return r.removeBottomRows(3); }, 15, "12341"},
        {"2 2 3 4 4/* 1",
         [](Removals& r) {
             // The touching 2 passes the new colour on to its equal neighbour, and the 3 is
             // painted as well. With the painting bubble that makes four; the 4s do not touch it
             // and keep their colour.
             return r.paintGroup({1, 1});
         },
         4, "11144/.1..."},
        {"1/2 * * 3/* * * 3/* * 4020 */* * 1 * 2", [](Removals& r) { return r.dropUnattached(true); }, 1,
         "1..../2..3./...3./..4../..1.."},
        {"1/*/2 3001/* * * * 4", [](Removals& r) { return r.dropUnattached(false); }, 1, "1..../...../23..."},
    };
    for (const auto& each : cases) {
        BoardRig rig(each.rows);
        EXPECT_EQ(each.remove(rig.board.removals), each.removed) << each.left;
        EXPECT_EQ(rig.settled(), each.left);
    }
}

// Filling the pool first leaves no room for the sparks of a pop. In the first generation the
// bubble then stays on the board; in the second it goes without them.
TEST(Particles, AFullPoolHoldsAPopBackOnlyInTheFirstGeneration) {
    for (const Generation generation : {First, Second}) {
        BoardRig rig("1", generation);
        Particles& particles = rig.board.particles;
        while (particles.spark(kGun)) {
        }
        EXPECT_EQ(particles.bursts().count(), 150);
        EXPECT_FALSE(particles.sparks(kGun, 11));
        rig.field.at({0, 0}).pop(1);
        EXPECT_EQ(rig.field.update(particles), 1);
        EXPECT_EQ(rig.field.update(particles), 0);
        EXPECT_EQ(colorsOf(rig.field), generation == First ? "1...." : "");
    }
}

TEST(Particles, RunOutWhateverTheRadius) {
    for (const int radius : {1, 3, 11, 60}) {
        const Geometry geometry{.columns = 1, .rows = 1, .radius = radius};
        Random random;
        Particles particles(First, geometry, random);
        for (const State state : {State::Splashing, State::Fading})
            ASSERT_TRUE(particles.fall({.state = state, .color = 1}));
        ASSERT_TRUE(particles.spark({}));
        for (int step = 0; step < 1000; ++step)
            particles.update();
        EXPECT_EQ(particles.bursts().count() + particles.falls().count(), 0) << radius;
    }
}

// The shot pushes {1, 2} upward, while the empty cell {2, 2} does not move. The later comparison
// is with exactly zero, so the springs have to settle at their rest positions and not merely come
// near them.
TEST(Springs, YieldToAShotAndComeToRest) {
    BoardRig rig("1 1 1 1 1/1 1 1 1");
    const GBSBubble shot{.position = {61, 52}};
    rig.field.wobble(&shot, 30);
    const auto offset = [&](Cell cell) { return rig.field.at(cell).position - rig.field.mesh().node(cell).rest; };
    EXPECT_LT(offset({1, 2}).y, 0);
    EXPECT_EQ(offset({2, 2}), GVec2f{});
    for (int step = 0; step < 300; ++step)
        rig.field.wobble();
    for (const Cell cell : rig.field.occupiedCells())
        EXPECT_EQ(offset(cell), GVec2f{});
}

// Carries a planned move to its end. The order matters: slide until nothing moves, then finish,
// which fills the vacated cells with colour 9 so that new bubbles stand out in the result.
std::string afterMove(BoardRig& rig) {
    while (rig.board.rows.isSliding())
        rig.board.rows.slide();
    rig.board.rows.finish([] { return 9; });
    return rig.settled();
}

TEST(Rows, ComeDownIntoTheSameColumnsAndAroundWhatIsPinned) {
    BoardRig plain("1 2 3 4 5/6 * 7");
    for (const char* expected : {"99999/12345/6.7..", "99999/99999/12345/6.7.."}) {
        plain.board.rows.planShiftDown();
        EXPECT_EQ(afterMove(plain), expected);
    }
    // The 7 is pinned in {1, 2}, so the 3 above it cannot come down and stays in the top row
    // between the new 9s.
    BoardRig pinned("1 2 3 4 5/* * 7010");
    pinned.board.rows.planShiftDown();
    EXPECT_EQ(afterMove(pinned), "99399/12745");
    pinned.board.rows.planShiftDown();
    // The dots match any character here, so this checks that there are three rows and that the 7
    // has not moved.
    EXPECT_THAT(afterMove(pinned), MatchesRegex(".{5}/..7../.{5}"));
}

TEST(Rows, AJokerThatIsPushedOffTheLastRowCountsAndAPinnedBubbleStaysThere) {
    BoardRig rig("1");
    const int last = rig.field.geometry().rows - 1;
    rig.field.at({last, 0}).init(rig.field.geometry(), 2);
    rig.field.at({last, 0}).kind = BSFunc::Joker;
    rig.field.at({last, 3}).init(rig.field.geometry(), 4);
    rig.field.at({last, 3}).pin = 1;
    rig.board.rows.planShiftDown();
    afterMove(rig);
    EXPECT_EQ(rig.field.jokersRemoved[2], 1);
    EXPECT_EQ(rig.field.at({last, 3}).color, 4);
}

// The 8 moves into the empty {3, 0}, the 4 into {2, 1}, the 1 into {1, 0}, and a new 9 enters at
// the top. The other two cells listed are occupied and keep their 3 and 7.
TEST(Rows, AColumnIsPushedDownIntoACell) {
    BoardRig rig("1 2 3/4 5 6/7 8 1");
    rig.board.rows.planInsert(std::vector<Cell>{{3, 0}, {0, 2}, {2, 0}});
    EXPECT_EQ(afterMove(rig), "923../156../741../8....");
}

// The 4002 keeps its place, so the 7 below it passes over it into {0, 1}. The kinds move along
// with their bubbles, and the joker pushed off the top is counted under its colour.
TEST(Rows, GoUpPastTheTrapsWithAllThatIsSpecialAboutThem) {
    BoardRig rig("1007 2/3 4002 5003/6007 7");
    rig.board.rows.planShiftUp();
    EXPECT_EQ(afterMove(rig), "375../64...");
    EXPECT_EQ(kindsOf(rig.field), "003../72...");
    EXPECT_EQ(rig.field.jokersRemoved[1], 1) << "the player has no other way to it";
}

// Neighbours are counted before anything grows. {1, 0} has five and stays empty; {0, 3} touches
// just the 2010, which does not count, and the new bubble in {0, 2} does not help it.
TEST(Rows, BubblesGrowBesideOneToThreeLooseOnes) {
    BoardRig rig("1 1 * * 2010/* 1/1 1");
    ASSERT_TRUE(rig.board.rows.growIntoGaps([] { return 1; }));
    EXPECT_EQ(rig.settled(), "111.2/.11../111../11...");
    EXPECT_FALSE(BoardRig("1010").board.rows.growIntoGaps({}));
}

// The first call uses up the one step left. The second brings a row and shortens the next
// countdown from 1 to 0, so the third brings a row at once and reloads by skill and kind.
TEST(Steps, ShortenWithEveryRowAndStartAgainByTheSkill) {
    const struct {
        int kind, skill, reloaded;
    } cases[] = {{kRowsByMisses, 0, 4},
                 {kRowsByMisses, 3, 2},
                 {kRowsByMisses, 4, 7},
                 {kRowsByMisses, 9, 0},
                 {kRowsByTime, 0, 0}};
    for (const auto& each : cases) {
        GameRecord record{.steps = 1, .stepsLeft = 1, .colorCount = 4, .skill = each.skill};
        EXPECT_FALSE(record.countStep(each.kind, 3, 7));
        EXPECT_TRUE(record.countStep(each.kind, 3, 7));
        EXPECT_EQ(record.stepsLeft, 0);
        EXPECT_TRUE(record.countStep(each.kind, 3, 7));
        EXPECT_EQ(record.stepsLeft, each.reloaded) << each.skill;
    }
}

} // namespace

} // namespace tessarine::viewer::bubbles
