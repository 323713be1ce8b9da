/*
 * Checks how a shot travels on small boards written as text, from aiming to landing. The path
 * query foretells turns and the landing cell, the cursor lays its dots, and the flight and the
 * bullet then move step by step; one test holds the flight against the foretold cell. The last
 * tests cover what is loaded next, a bomb or a colour. Where the two generations differ, a case
 * names the one it means.
 */
#include "tests/viewer/games/bubbles/Fields.h"

namespace tessarine::viewer::bubbles {
namespace {

using namespace testing;
using enum Generation;

constexpr GVec2f kUp{0, -1};

// Asks for the path only; the field stays as it is, so a test can compare the answer with a later
// flight.
ShotPath walk(const BoardRig& rig, GVec2f direction, GVec2f start = kGun) {
    return GBSPathQuery(rig.field, GBSPathQuery::Purpose::Shot).walk(start, direction);
}

TEST(Path, EndsInTheLastFreeCell) {
    for (const Generation generation : {First, Second}) {
        EXPECT_EQ(walk(BoardRig("1", generation), kUp).landing, (Cell{0, 2}));
        // With two full rows the shot stops below them, in row 2, and names the bubble of row 1
        // that it ran into.
        const ShotPath path = walk(BoardRig("1 1 1 1 1/1 1 1 1 1", generation), kUp);
        EXPECT_EQ(path.landing, (Cell{2, 2}));
        EXPECT_EQ(path.touched, (Cell{1, 2}));
    }
    // The second generation's ceiling is the first row that holds a bubble.
    EXPECT_EQ(walk(BoardRig("*/*/1"), kUp).landing, (Cell{2, 2}));
}

TEST(Path, TurnsExactlyOnTheWalls) {
    // From the gun at {67, 300} a diagonal shot goes 54 left and 54 up to {13, 246}, then 109
    // right and 109 up to {122, 137}.
    const ShotPath path = walk(BoardRig("1"), {-1, -1});
    ASSERT_THAT(path.turns, SizeIs(2));
    EXPECT_EQ(path.turns[0].point, (GVec2f{13, 246}));
    EXPECT_EQ(path.turns[1].point, (GVec2f{122, 137}));
}

TEST(Path, ComesBackDownFromTheCeilingAndFromABouncer) {
    BoardRig open("1");
    open.field.rules.ceilingBounce = true;
    EXPECT_TRUE(walk(open, kUp).fallsOut);
    // The bouncer hangs in the column above the gun. The one turn is not at an edge, since a
    // bubble caused it, and the first generation does not turn at the same bubble at all.
    const ShotPath bounced = walk(BoardRig("1 1 1006 1"), kUp);
    EXPECT_TRUE(bounced.fallsOut);
    EXPECT_THAT(bounced.turns, ElementsAre(Field(&ShotPath::Turn::atEdge, false)));
    EXPECT_FALSE(walk(BoardRig("1 1 1006 1", First), kUp).fallsOut);
}

TEST(Path, APredatorReachesAsFarAsItIsTold) {
    // The 1008 sits in row 3, one column beside the shot's way. The shot passes it and reaches the
    // ceiling until a reach of 22 lets it be caught in row 3.
    BoardRig rig("1/*/*/* 1008");
    EXPECT_EQ(walk(rig, kUp).landing, (Cell{0, 2}));
    rig.field.rules.predatorReach = 22;
    EXPECT_EQ(walk(rig, kUp).landing, (Cell{3, 2}));
}

TEST(Path, HasNoLandingCellWhereThereIsNoWay) {
    for (const Generation generation : {First, Second}) {
        // Three ways to have no cell: a start already at the top, a full row in front of the gun,
        // and a direction so flat that it hardly climbs. The caller gets an empty landing and must
        // test it before use.
        EXPECT_FALSE(walk(BoardRig("1", generation), kUp, {67, 0}).landing);
        EXPECT_FALSE(walk(BoardRig("1/*/*/*/*/*/*/1 1 1 1 1", generation), kUp).landing);
        EXPECT_FALSE(walk(BoardRig("1", generation), {1, -1e-7F}).landing);
    }
    // Bouncers above and below would throw the shot back and forth for ever, so the walk has to
    // give up by itself.
    BoardRig trap("1006 1006 1006 1006 1006/*/*/*/1006 1006 1006 1006 1006");
    EXPECT_FALSE(walk(trap, kUp, {67, 55}).landing);
}

TEST(Cursor, KnowsItsSinesAndItsLimits) {
    // Sines are whole numbers scaled by 256 and cut towards zero: 232 degrees gives about -201.7,
    // hence -201 and not -202.
    for (const auto& [degrees, sine] : {std::pair{1, 4}, {30, 128}, {90, 256}, {232, -201}, {270, -256}})
        EXPECT_EQ(tableSine(degrees), sine);
    BoardRig rig("1");
    GBSCursor& cursor = rig.board.cursor;
    cursor.init(kGun, {});
    // Angles count from the right, with 90 straight up. A target level with the gun reads 90 and
    // not 0.
    cursor.aimAt(kGun + GVec2f{10, 0});
    EXPECT_EQ(cursor.angle(), 90);
    // 57 up and 100 to the left is about 29.7 degrees above the left side, so 150. Turning by -200
    // and then by 200 would leave the range, and stops at 1 and at 179.
    cursor.aimAt(kGun + GVec2f{-100, -57});
    EXPECT_EQ(cursor.angle(), 150);
    cursor.rotate(-200);
    EXPECT_EQ(cursor.angle(), 1);
    cursor.rotate(200);
    EXPECT_EQ(cursor.angle(), 179);
}

// Gives each dot's height above the gun. The dots are shown before the turn, so a turned result
// also proves that rotating lays them anew.
std::vector<float> dotHeights(Generation generation, const CursorSettings& settings, int turn = 0) {
    BoardRig rig("1", generation);
    GBSCursor& cursor = rig.board.cursor;
    cursor.init(kGun, settings);
    cursor.on = true;
    cursor.showDots();
    cursor.rotate(turn);
    std::vector<float> heights;
    for (const GBSCursor::Dot& dot : cursor.dots())
        heights.push_back(std::round(kGun.y - dot.position.y));
    return heights;
}

TEST(Cursor, LaysItsDotsFromTheEndAtFirstAndFromTheStartLater) {
    // The first generation counts back from the far end in steps of 16.
    EXPECT_THAT(dotHeights(First, {.dots = 3}), ElementsAre(278, 262, 246));
    // A length of 60 over three dots gives gaps of 20. With a growth of 1 the gaps are 10, 20 and
    // 30, which still add up to 60.
    EXPECT_THAT(dotHeights(Second, {.dots = 3, .length = 60}), ElementsAre(20, 40, 60));
    EXPECT_THAT(dotHeights(Second, {.dots = 3, .length = 60, .gapGrowth = 1}), ElementsAre(10, 30, 60));
    // At 45 degrees the wall is 54 away, so the only dot sits 54 up. With -1 extra segments the
    // line goes on over the next wall, 109 higher at 163, to its end.
    EXPECT_THAT(dotHeights(Second, {.dots = 1}, 45), ElementsAre(54));
    EXPECT_THAT(dotHeights(Second, {.dots = 1, .extraSegments = -1}, 45), ElementsAre(54, 163, Gt(163)));
}

/// Shoots colour 2, and the further shots 3. Gives the number of steps.
int fly(BoardRig& rig, const std::vector<GVec2f>& targets) {
    GBSBubble& bubble = rig.board.gun.current;
    bubble.init(rig.field.geometry(), 2);
    bubble.position = kGun;
    rig.board.flight.begin(targets, Flight::speed(false), 3);
    // Starts at one because the step that ends the flight never reaches the loop's increment. The
    // limit of 5000 keeps a shot that doesn't land from hanging the test.
    int steps = 1;
    for (; rig.board.flight.step() && steps < 5000; ++steps)
        EXPECT_THAT(bubble.position.x, AllOf(Gt(-20), Lt(155)));
    return steps;
}

TEST(Flight, LandsWhereThePathEndsAtEveryAngleAndRadius) {
    for (const int radius : {2, 11}) {
        for (int across = -300; across <= 300; across += 23) {
            BoardRig rig("*");
            rig.field.layout({.columns = kColumns, .rows = kRows, .radius = radius}, {});
            rig.field.fillRandom(2, 1);
            const GVec2f aim{static_cast<float>(across), -60};
            // The path must be asked before the flight, which fills the very cell that it
            // foretells.
            const Cell foretold = *walk(rig, aim).landing;
            EXPECT_LT(fly(rig, {kGun + aim}), 100) << across;
            EXPECT_EQ(rig.field.at(foretold).color, 2) << across;
        }
    }
}

TEST(Flight, IsNoFlatterThanTheAimLine) {
    BoardRig rig("1");
    // Taken literally, this aim climbs one pixel for every 5000 across and would need far more
    // than 1000 steps. The flight has to steepen it.
    EXPECT_LT(fly(rig, {kGun + GVec2f{50, -0.01F}}), 1000);
    EXPECT_THAT(rig.board.flight.landings(), SizeIs(1));
}

TEST(Flight, SeveralShotsTakeCellsOfTheirOwn) {
    BoardRig rig("1 1 1 1 1");
    // The first two shots have the same aim, so the later one must find its cell taken and choose
    // another. No shot may be lost or overwrite a colour, hence one 2 and three 3s.
    fly(rig, {kGun + kUp, kGun + kUp, kGun + GVec2f{1, -1}, kGun + GVec2f{-1, -1}});
    EXPECT_THAT(rig.board.flight.landings(), SizeIs(4));
    const std::string colors = colorsOf(rig.field);
    EXPECT_EQ(std::ranges::count(colors, '2'), 1) << colors;
    EXPECT_EQ(std::ranges::count(colors, '3'), 3) << colors;
}

TEST(Bullet, ZigzagsToTheTopLine) {
    const struct {
        GVec2f aim;
        int bounces;
        std::vector<GVec2f> path;
    } cases[] = {{kUp, -1, {kGun, {67, 12}}},
                 {{1, -1}, 0, {kGun, {121, 246}}},
                 {{1, -1}, -1, {kGun, {121, 246}, {14, 139}, {121, 32}, {101, 12}}}};
    // Without bounces the path ends at the first wall; with -1 it goes on until the line at height
    // 12. The last leg climbs only from 32 to 12, so it moves 20 left, from 121 to 101.
    for (const auto& each : cases) {
        BoardRig rig("*");
        rig.board.gun.current.position = kGun;
        rig.board.bullet.begin(kGun + each.aim, {.bounces = each.bounces});
        EXPECT_EQ(rig.board.bullet.path(), each.path);
    }
}

TEST(Bullet, PopsWhatItPassesUntilSomethingFixedStopsIt) {
    BoardRig rig("1 1 1 1 1/1 1 1020 1 1/1 1 1 1 1/1 1 1003 1 1");
    rig.board.gun.current.position = kGun;
    rig.board.bullet.begin(kGun + kUp, {.speed = 50});
    // The bullet comes from below and pops two bubbles in row 3, two in row 2 and one in row 1,
    // five in all. The 1020 in row 1 then stops it, and the top row stays whole.
    const Bullet::Step step = rig.board.bullet.step();
    EXPECT_EQ(step.outcome, Bullet::Outcome::Blocked);
    EXPECT_EQ(step.popped, 5);
    EXPECT_EQ(rig.settled(), "11111/1.111/11..1/1..11");
}

/// The bombs of eight reloads, each after a shot that has removed so many.
std::string bombsDealt(Generation generation, const std::function<void(BombRules&)>& set, int removed) {
    BombRules rules;
    set(rules);
    // One draw serves all eight reloads, because its counters of shots and earlier bombs are what
    // is tested. The percentages used are 0 or 100, so the outcome doesn't hang on the random
    // numbers.
    BombDraw draw(generation);
    Random random;
    std::string dealt;
    for (; dealt.size() < 8; draw.countShot(removed))
        dealt += ".MBC"[static_cast<int>(draw.activateRandomBomb(rules, random, random))];
    return dealt;
}

// Even at 100 percent a bomb is followed by an empty reload. The first generation also starts with
// an empty one, the second doesn't, and there the colour bomb goes before the mine.
TEST(BombDraw, FollowsItsRulesButNeverGivesTwoInARow) {
    const struct {
        Generation generation;
        std::function<void(BombRules&)> set;
        int removed;
        const char* dealt;
    } cases[] = {
        {First, [](BombRules&) {}, 0, "........"},
        {First, [](BombRules& r) { r.color.percent = 100; }, 0, ".C.C.C.C"},
        {Second, [](BombRules& r) { r.color.percent = r.mine.percent = 100; }, 0, "C.C.C.C."},
        {First, [](BombRules& r) { r.mine.percent = 100, r.mine.skips = 3, r.mine.most = 2; }, 0, "...M.M.."},
        {First, [](BombRules& r) { r.bullet.misses = 3; }, 0, "...B..B."},
        {First, [](BombRules& r) { r.bullet.misses = 3; }, 3, "........"},
        {First, [](BombRules& r) { r.bullet.hits = 4; }, 3, "....B..."},
        {First, [](BombRules& r) { r.mine.period = 3; }, 0, "..M..M.."},
        {First, [](BombRules& r) { r.mine.leastRemoved = 3, r.mine.mostRemoved = 4; }, 4, ".M.M.M.M"},
        {First, [](BombRules& r) { r.mine.leastRemoved = 3, r.mine.mostRemoved = 4; }, 5, "........"},
    };
    // Three misses bring the bullet on the fourth reload and, counted afresh, on the seventh.
    // Shots that remove three bubbles are no misses, and four such hits bring it on the fifth. A
    // mine bound to 3 to 4 removed bubbles comes after 4 but not after 5.
    for (const auto& each : cases)
        EXPECT_EQ(bombsDealt(each.generation, each.set, each.removed), each.dealt);
}

TEST(ColorChoice, FavoursTheColoursThatPopAsFarAsItIsTold) {
    const struct {
        const char* rows;
        ColorWeights weights;
        double shareOfOnes;
    } cases[] = {
        {"1 1 1 1 2", {0, 0}, 0.5}, {"1 1 1 1 2", {1, 0}, 1}, {"1 1 1 1 2", {1, 1}, 0.66}, {"1 2 1 2 1", {1, 0}, 0.5}};
    // Four 1s in a row can pop, so full weight always picks 1. In the alternating row no colour is
    // favoured and the choice is even again.
    for (const auto& each : cases) {
        BoardRig rig(each.rows);
        // Weighing the colours must leave no trace in the field, so it is compared after all the
        // draws.
        const std::string before = colorsOf(rig.field);
        ColorChoice choice(rig.field);
        int ones = 0;
        for (int i = 0; i < 200; ++i)
            ones += choice.getColor({67, 60}, each.weights, 0) == 1;
        EXPECT_NEAR(ones / 200.0, each.shareOfOnes, 0.08) << each.rows;
        EXPECT_EQ(colorsOf(rig.field), before);
    }
    BoardRig empty("*");
    // With no colours on the field to choose from, the last argument is the answer.
    EXPECT_EQ(ColorChoice(empty.field).getColor(kGun, {}, 0), 0);
    EXPECT_EQ(ColorChoice(empty.field).getColor(kGun, {}, 5), 5);
}

} // namespace

} // namespace tessarine::viewer::bubbles
