/*
 * Plays jigsaw rounds through simulated pointer input and checks the cutting of the pieces beneath
 * them. The first two tests work on bitmaps alone. The others share a fixture that loads a scene
 * of one game, a table, a timer and two tallies, and then drives it by presses, drags, parameters
 * and state names. Nothing moves by itself: time passes only as a test steps the rig, so an input
 * is followed by enough steps for the flight or turn that it starts. Tests that change parameters
 * on a loaded game call init, start its parent and mix again, in that order.
 */
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/games/puzzles/patchwork/cutting/Stencil.h"
#include "viewer/widgets/basic/displays/GTimer.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::patchwork {
namespace {

using namespace test;
using namespace testing;

/// "." is transparent, "w" white and "#" a seam.
Bitmap patternOf(int width, int height, const std::function<char(int x, int y)>& at) {
    Bitmap pattern(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const char kind = at(x, y);
            // A seam and a transparent pixel are both black and differ in their alpha alone, 255
            // against 0, so code that tells them apart has to read alpha.
            std::fill_n(pattern.pixel(x, y), Bitmap::kRgb, kind == 'w' ? 255 : 0);
            pattern.pixel(x, y)[Bitmap::kAlpha] = kind == '.' ? 0 : 255;
        }
    }
    return pattern;
}

// Compares the labels with a slow search of its own. Each pixel of a random 36 by 36 pattern must
// carry the label of the pixel that the search finds for it, and an area pixel finds itself at
// radius 0.
TEST(Fragments, ASeamGoesToTheRightmostAndThenTopmostAreaOfTheSmallestSquare) {
    constexpr int kSide = 36;
    Random random;
    std::vector<char> specks(kSide * kSide / 4, '#');
    // The draws may hit one speck twice, so fewer than 14 areas can result, and the white one may
    // be overwritten. At least one speck is open in the end, without which the search below would
    // not finish.
    for (int speck = 0; speck < 14; ++speck)
        specks[random.below(static_cast<int>(specks.size()))] = speck == 0 ? 'w' : '.';
    const auto kindAt = [&](int x, int y) {
        // A speck is a block of 2 by 2 pixels in a grid of 18 by 18. The pixel (7, 5) reads speck
        // 2 * 36 / 2 + 3 = 39. Outside the pattern everything counts as a seam, so the growing
        // square may leave it.
        return x < 0 || y < 0 || x >= kSide || y >= kSide ? '#' : specks[y / 2 * kSide / 2 + x / 2];
    };
    const FragmentMap map = *findFragments(patternOf(kSide, kSide, kindAt));
    for (int at = 0; at < kSide * kSide; ++at) {
        int nearest = -1;
        // The whole square is scanned and the last hit wins. As x rises and y falls in the loops,
        // that is the rightmost column with a hit and in it the topmost pixel. The radius stops
        // growing with the first square that has one.
        for (int radius = 0; nearest < 0; ++radius) {
            for (int x = at % kSide - radius; x <= at % kSide + radius; ++x) {
                for (int y = at / kSide + radius; y >= at / kSide - radius; --y)
                    nearest = kindAt(x, y) != '#' ? y * kSide + x : nearest;
            }
        }
        ASSERT_EQ(map.labels[at], map.labels[nearest]) << at;
    }
    // A single open pixel amid seams is too little for an area, and without areas there is no map
    // at all.
    EXPECT_FALSE(findFragments(patternOf(5, 5, [](int x, int y) { return x == 2 && y == 2 ? '.' : '#'; })));
}

// The left and right arms of the U are parted by the seam in column 1 and meet only in the bottom
// row, so the two must come out as one fragment. The white block is the other one and is listed
// first.
TEST(Stencil, CutsAUShapeAsOneAndBleedsToTheRight) {
    const char* rows[] = {".#.ww", ".#.ww", "...ww"};
    const FragmentMap map = *findFragments(patternOf(5, 3, [&](int x, int y) { return rows[y][x]; }));
    ASSERT_THAT(map.fragments, SizeIs(2));
    EXPECT_TRUE(map.fragments[0].white);
    EXPECT_THAT(map.fragments[0].neighbours, ElementsAre(1));
    const Stencil stencil(map, 1);
    EXPECT_EQ(stencil.width(), 10);
    const Bitmap picture = patternOf(5, 3, [](int, int) { return '#'; });
    // Counts x from column 3 of the cut image and always reads row 4, so the numbers below are
    // columns of the U and not of the image.
    const auto alphaAt = [](const Bitmap& image, int x) { return image.pixel(3 + x, 4)[Bitmap::kAlpha]; };
    for (const int bleed : {0, 1, 2}) {
        // The last opaque column is 2 without bleed, 3 with a bleed of 1 and 4 with 2. The column
        // after it stays clear each time, so the cut grows by exactly the bleed.
        EXPECT_EQ(alphaAt(stencil.front(picture, bleed), 2 + bleed), 255);
        EXPECT_EQ(alphaAt(stencil.front(picture, bleed), 3 + bleed), 0);
    }
    EXPECT_LT(alphaAt(stencil.contour(picture), 0), 180);
    EXPECT_EQ(alphaAt(stencil.shadow(77), 0), 77);
    // The back is the mirror image of the front. In ten columns, image column 6 lands on 3, so the
    // gap that the front has at 3 is found at 0 here, and the opaque left arm at 3.
    EXPECT_EQ(alphaAt(stencil.back(picture, true), 0), 0);
    EXPECT_EQ(alphaAt(stencil.back(picture, true), 3), 255);
}

/// A picture of three portions in a row, or in each of two, and a table far below it.
struct Patchwork : Test, SceneRig {
    // To be set before play(), which draws the template at once and does not look at it again.
    bool hasTwoRows = false;
    // The children are pasted in before the closing tag of the game. A text that begins with a
    // closing tag of its own therefore ends the game early and leaves an object open beside it,
    // which that last tag then closes. What is given as above is loaded ahead of everything else.
    void play(const std::string& attributes, const std::string& children = {}, const std::string& above = {}) {
        media.addImage(1, 240, 80, {.px = 120, .py = 40});
        media.addImage(2, 240, 80);
        media.addImage(3, 60, 60, {.px = 30, .py = 30});
        media.images.findImage(2, 0)->texture->ramData =
            patternOf(240, 80, [this](int x, int y) { return x % 80 && !(hasTwoRows && y == 40) ? '.' : '#'; });
        // Tally 3 counts the solved games and tally 4 the misplaced portions. Both show their
        // count as their x, which is what the tests read.
        load(
            above +
            R"(<obj id="9" type="options"/><obj id="1" type="patchwork" x="400" y="150" w="240" h="80" res="1" resT="2" table="2"
            rotVel="900" overtVel="900" velFly="3000" h1VelH="2000" h1Pause="10" timer="5" game="g" level="l" )" +
            attributes + R"(><nstOk obj="3" st="count"/><nstErorPl obj="4" st="count"/>)" + children +
            R"(</obj><obj id="2" type="table" x="200" y="500" w="400" h="90" cols="9" cShw="4" bystr="1"/>
            <obj id="5" type="timer"/>)" +
            tally(3) + tally(4));
    }
    GPatchwork& game() { return object<GPatchwork>(1); }
    // Steers by the distance that the portion, not the pointer, still has to go, so it also
    // arrives when the portion is held at an offset or lags behind. It then lets go and waits for
    // the landing.
    void carry(Portion& portion, GVec2f goal) {
        GVec2f at = portion.localToScreen();
        press(at.x, at.y);
        // The limit keeps a portion that does not follow from hanging the test. At 10 pixels a
        // move, 200 moves reach 2000 pixels.
        for (int move = 0; move < 200 && (portion.localToScreen() - goal).length() > 1; ++move) {
            const GVec2f rest = goal - portion.localToScreen();
            // From (400, 150) to (100, 100) the rest is about 304 pixels long, so the pointer
            // moves by about (-9.9, -1.6). The loop ends within a pixel of the goal, so the length
            // is never zero here.
            at = at + rest * std::min(1.0F, 10 / rest.length());
            dragTo(at.x, at.y);
            step();
        }
        release(at.x, at.y);
        step(600);
    }
    /// By a drag around its middle.
    void turnUpright(const Portion& portion) {
        // Serves both as the radius of the drag in pixels and as its step in degrees.
        constexpr float kStep = 30;
        const GVec2f centre = portion.localToScreen();
        const auto pointAt = [&](float degrees) {
            return centre + GVec2f{kStep, 0}.rotated(degrees * kRadiansPerDegree);
        };
        // Read before the press, since the angle changes during the drag.
        const float askew = portion.angle;
        press(pointAt(0).x, pointAt(0).y);
        // From 90 degrees the pointer passes 30 and 60 here and the line below adds 90. A single
        // leap over half a turn would leave it open which way round was meant.
        for (float turned = std::min(kStep, askew); turned < askew; turned += kStep)
            dragTo(pointAt(-turned).x, pointAt(-turned).y);
        dragTo(pointAt(-askew).x, pointAt(-askew).y);
        release(pointAt(-askew).x, pointAt(-askew).y);
        step(600);
    }
    /// Without moving it.
    void gesture(const Portion& portion) {
        const PatchworkSettings& settings = game().settings();
        // Where a taken portion jumps to the pointer plus an offset, the click is put that much to
        // the other side, so that the portion stays where it was. With an offset of (30, 0), one
        // at x 400 is clicked at 370.
        const GVec2f at = portion.localToScreen() - (settings.jumpsToPointer ? settings.takeOffset : GVec2f());
        for (int clicks = settings.gestureIsDoubleTap ? 2 : 1; clicks > 0; --clicks)
            click(at.x, at.y);
        step(600);
    }
    GVec2f homeOf(const Portion& portion) { return game().localToScreen(portion.homes[0]); }
    int waiting() { return static_cast<int>(object(2).children().size()); }
};

// Follows one game from the table to its end. A portion dropped beside the picture counts as an
// error, one dropped over the table goes back to wait there, and one let go about 28 pixels from
// its home still snaps in.
TEST_F(Patchwork, IsPlayedFromTheTableWithRotatedAndFaceDownPortions) {
    play(R"(resBack="1" rot="1" rotAng="90" state="mix")");
    ASSERT_EQ(waiting(), 3);
    Portion& first = *game().portions()[0];
    carry(first, {100, 100});
    EXPECT_EQ(waiting(), 2);
    EXPECT_EQ(object(4).x, 1);
    // There is no finished picture yet.
    game().state("game_overturn");
    carry(first, {500, 540});
    EXPECT_EQ(waiting(), 3);
    for (Portion* portion : game().portions()) {
        carry(*portion, {100, 100});
        for (int gesture = 0; gesture < 5 && (portion->side == Side::Back || portion->angle != 0); ++gesture) {
            click(100, 100);
            step(600);
        }
        carry(*portion, homeOf(*portion) + GVec2f{20, -20});
        EXPECT_TRUE(portion->is(Portion::State::Placed));
    }
    EXPECT_EQ(object(3).x, 1);
    EXPECT_GT(engine().options()->getInt("g.l.time"), 0);
    EXPECT_FALSE(host.exitCode);

    // Noted before the new mix, because the portion may not outlive it. The number is needed at
    // the end, to see that leaving the screen has freed the cut image.
    const int image = first.look[Side::Front].res();
    game().state("mix_and_fly");
    step(2000);
    EXPECT_EQ(stateOf(1), "game_beg");
    EXPECT_EQ(object(3).x, 1);
    game().sayToAll(Broadcast::Leave);
    EXPECT_EQ(waiting(), 0);
    EXPECT_FALSE(media.images.findClip(image));
}

// The attribute asks for steps of 90 degrees, but the machine that is loaded first sets 0. If the
// game mixed before it took that over, some portion could lie askew.
TEST_F(Patchwork, BeginsWithTheSettingsThatAScriptAboveItHasChosen) {
    play(R"(rot="1" rotAng="90" state="mix")", {},
         R"(<obj id="6" type="machine"><st id="a"><set obj="1" par="rotAng" val="0" st="init"/></st></obj>)");
    EXPECT_THAT(game().portions(), Each(Pointee(Field(&Portion::angle, 0))));
}

// The five hidden seconds must not count. Of the 2500 ms that follow, the clock shows 2000, far
// from the 7500 that have passed in all.
TEST_F(Patchwork, StartsItsClockWhenThePlayerSeesIt) {
    play(R"(vis="0" state="mix")");
    step(5000);
    EXPECT_EQ(object<GTimer>(5).timeUsed(), 0);
    game().visible = true;
    step(2500);
    EXPECT_EQ(object<GTimer>(5).timeUsed(), 2000);
}

TEST_F(Patchwork, AKeptOneWaitsForAPressOnTheVisitAfterItsEnd) {
    play(R"(memo="1")");
    for (int round = 0; round < 2; ++round) {
        click(400, 150);
        step(2000);
        ASSERT_EQ(stateOf(1), "game_beg");
        for (Portion* portion : game().portions())
            carry(*portion, homeOf(*portion));
        ASSERT_EQ(stateOf(1), "game_end");
        // Leaves for the other screen and comes back, which makes the second round start from a
        // finished game that was kept. It has to wait for the click again and must not mix by
        // itself.
        for (const int screen : {kOtherScreenId, kScreenId}) {
            engine().navigation.nextScreenId = screen;
            step();
            ASSERT_TRUE(settle());
        }
    }
}

TEST_F(Patchwork, AKeptOneHasItsPortionsInTheTableInTheirOrderAfterAVisitElsewhere) {
    play(R"(memo="1" state="mix")");
    Portion& first = *game().portions()[0];
    carry(first, {100, 100});
    carry(first, {350, 540});
    const auto order = [this] {
        std::vector<const GObject*> waiting;
        // Walks along row 0 until there is no further cell, so the order is that of the columns
        // and not that of the children.
        for (int column = 0; const TableCell* cell = object<GTable>(2).getCell(0, column); ++column)
            waiting.push_back(cell->object);
        return waiting;
    };
    const std::vector<const GObject*> before = order();
    // Dropped at x 350, the first portion comes to lie between the two others. The objects are
    // compared by their addresses, so the visit elsewhere must bring back the same ones in the
    // same cells.
    ASSERT_THAT(before, ElementsAre(game().portions()[1], &first, game().portions()[2]));
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(order(), before);
    for (Portion* portion : game().portions())
        carry(*portion, homeOf(*portion));
    EXPECT_EQ(stateOf(1), "game_end");
}

TEST_F(Patchwork, LoadsThePictureThatAScriptOfItsScreenChooses) {
    media.addImage(6, 240, 80);
    play("", "", R"(<obj id="70" type="machine"><st id="choose"><set obj="1" par="res" val="6"/></st></obj>)");
    EXPECT_EQ(media.images.findImage(6, 0)->ramUses, 1);
}

TEST_F(Patchwork, AMixFollowsAnotherTemplateThatIsInMemoryAndAnotherRotationStep) {
    play(R"(memo="1" rot="1" rotAng="90" state="mix")");
    const auto mixWith = [this](const char* key, const char* value) {
        game().giveParam(key, value);
        game().init();
        game().state("mix");
        step();
        return game().portions().size();
    };
    media.addImage(6, 240, 80);
    Bitmap& pattern = media.images.findImage(6, 0)->texture->ramData;
    // With an empty bitmap the new template cannot be cut yet, so the mix keeps the three portions
    // that it has. Once the pattern is filled in, with a seam every 40 of 240 columns, the same
    // request gives six.
    pattern = {};
    EXPECT_EQ(mixWith("resT", "6"), 3);
    pattern = patternOf(240, 80, [](int x, int) { return x % 40 ? '.' : '#'; });
    EXPECT_EQ(mixWith("resT", "6"), 6);
    EXPECT_EQ(waiting(), 6);
    (void)mixWith("rotAng", "0");
    EXPECT_THAT(game().portions(), Each(Pointee(Field(&Portion::angle, 0))));

    media.addImage(7, 240, 80);
    (void)mixWith("res", "7");
    EXPECT_EQ(media.images.findImage(7, 0)->ramUses, 1) << "it is loaded at once";
}

TEST_F(Patchwork, IsWonByMouseHoweverItsSettingsAreCombined) {
    constexpr const char* kSwitches[] = {"place", "mvType", "rot", "overtEv", "takeTp", "isGField", "dispRot"};
    play(R"(mixDispX="0" mixDispY="0" takeShX="30")");
    // Each bit of the counter is one switch, so seven switches make 128 games. Number 5, binary
    // 101, turns on place and rot and nothing else.
    for (int combination = 0; combination < 1 << std::size(kSwitches); ++combination) {
        std::string settings;
        for (int place = 0; const char* key : kSwitches) {
            game().setParamInt(key, combination >> place++ & 1);
            settings += formatText("%s=%d ", key, game().getParamInt(key));
        }
        SCOPED_TRACE(settings);
        // Three shares no factor with two, so games with and without a back meet both values of
        // each switch. The rotation step follows the lowest bit: 22.5 degrees goes with place off
        // and 100 with place on.
        game().setParamInt("resBack", combination % 3 == 0 ? 1 : -1);
        game().setParam("rotAng", combination % 2 == 0 ? "22.5" : "100");
        game().init();
        game().parent()->start();
        game().state("mix");
        // The tally is never reset over the 128 games, so each is measured against the count at
        // its own beginning.
        const float won = object(3).x;
        const bool rotatesInPlace = game().settings().mix == PatchworkSettings::Mix::Rotate;
        for (Portions loose = game().portions(); !loose.empty(); loose.pop_back()) {
            // The topmost portion is taken next, because a press on a lower one would hit what
            // covers it. Sorting anew each time is needed, as taking a portion can change the
            // heights.
            std::ranges::sort(loose, {}, &Portion::z);
            Portion& portion = *loose.back();
            if (!rotatesInPlace)
                carry(portion, {400, 350});
            // At 22.5 degrees a full turn takes 16 gestures, which leaves a few for turning over.
            // The loop also ends as soon as the portion is no longer free, since it may be placed
            // by its last turn.
            for (int gestures = 0; gestures < 20 && portion.is(Portion::State::Free); ++gestures) {
                if (portion.side == Side::Front && (portion.angle == 0 || !game().settings().rotates))
                    break;
                gesture(portion);
            }
            if (!rotatesInPlace)
                carry(portion, homeOf(portion));
            else if (portion.is(Portion::State::Free))
                turnUpright(portion);
        }
        EXPECT_EQ(object(3).x, won + 1);
    }
}

TEST_F(Patchwork, IsWonByMouseInASmallerPicture) {
    // The text closes the game and opens the flyer as its neighbour. After each landing the flyer
    // has to be where the portion is on the screen, with the scale of one half taken into account.
    play(R"(sx="0.5" sy="0.5" state="mix" fly="20")", R"(</obj><obj id="20" type="flyer">)");
    for (Portion* portion : game().portions()) {
        carry(*portion, homeOf(*portion));
        EXPECT_EQ(object(20).position(), portion->localToScreen()) << "the effect";
    }
    EXPECT_EQ(object(3).x, 1);
}

TEST_F(Patchwork, StepsOfAFractionLeadBackToUpright) {
    play(R"(place="1" mixDispX="0" mixDispY="0" rot="1")");
    // Eight steps of 22.5 and twenty-five of 7.2 both make 180 degrees. As 7.2 has no exact float,
    // the sum could miss by a little, and a portion that is not at exactly 0 would never count as
    // upright.
    for (const auto& [degrees, halfTurn] : {std::pair{"22.5", 8}, {"7.2", 25}}) {
        game().setParam("rotAng", degrees);
        game().init();
        game().parent()->start();
        game().state("mix");
        Portion& portion = *game().portions()[0];
        portion.angle = 180;
        const GVec2f at = portion.localToScreen();
        for (int gesture = 0; gesture < halfTurn; ++gesture) {
            click(at.x, at.y);
            step(100);
        }
        EXPECT_EQ(portion.angle, 0) << degrees;
    }
}

TEST_F(Patchwork, BeginsAlsoWhenAPortionIsTakenBeforeTheLastHasLanded) {
    // Tally 4 counts the beginning here as well as the errors, so a 1 at the end means one
    // beginning and no error.
    play(R"(place="1")", R"(<nstBeg obj="4" st="count"/>)");
    game().state("mix_and_fly");
    const Portions portions = game().portions();
    const auto hasLanded = [](const Portion* each) { return each->is(Portion::State::Free); };
    while (std::ranges::none_of(portions, hasLanded))
        step();
    // Makes sure that the others are still in the air as the first is taken. Otherwise the test
    // would not show anything.
    ASSERT_FALSE(std::ranges::all_of(portions, hasLanded));
    const GVec2f first = (*std::ranges::find_if(portions, hasLanded))->localToScreen();
    press(first.x, first.y);
    dragTo(first.x + 5, first.y - 20);
    step(3000);
    EXPECT_EQ(object(4).x, 1);
    EXPECT_EQ(stateOf(5), "run");
}

struct QuickDrag : Patchwork, WithParamInterface<const char*> {};

// There is no step between the press and the release, so the whole drag, with its detour above the
// screen, falls between two frames. The portion must follow from the events alone.
TEST_P(QuickDrag, TakesAPortionAlong) {
    play(GetParam() + std::string(R"( state="mix")"));
    for (Portion* portion : game().portions()) {
        const GVec2f from = portion->localToScreen();
        const GVec2f home = homeOf(*portion);
        press(from.x, from.y);
        dragTo(home.x, -300);
        dragTo(home.x, home.y);
        release(home.x, home.y);
        step(600);
    }
    EXPECT_EQ(object(3).x, 1);
}

INSTANTIATE_TEST_SUITE_P(Patchwork, QuickDrag, Values(R"(takeTp="0")", R"(takeTp="1")", R"(isGField="1")"));

TEST_F(Patchwork, JoinedPortionsMoveTogetherAndFlyHomeWhenNoneIsLeft) {
    play(R"(place="1" mixDispX="0" mixDispY="0")");
    click(400, 150);
    step(500);
    const Portions portions = game().portions();
    carry(*portions[0], homeOf(*portions[0]) + GVec2f{0, 200});
    // The second portion is 31 pixels too low beside the first and stays apart. In the next try it
    // is 25 to the side and joins, so the reach lies between the two. From then on, moving one
    // moves the other.
    carry(*portions[1], homeOf(*portions[1]) + GVec2f{0, 231});
    EXPECT_THAT(portions[0]->joined, IsEmpty());
    carry(*portions[1], homeOf(*portions[1]) + GVec2f{25, 200});
    carry(*portions[0], homeOf(*portions[0]) + GVec2f{0, 300});
    EXPECT_NEAR(portions[1]->y, portions[1]->homes[0].y + 300, 1);
    // The three are whole 300 pixels below the picture, and that already ends the game.
    carry(*portions[2], homeOf(*portions[2]) + GVec2f{0, 300});
    EXPECT_EQ(stateOf(1), "game_end");
}

TEST_F(Patchwork, APortionCatchesUpAfterALeapOfThePointer) {
    play(R"(place="1" mixDispX="0" mixDispY="0" takeTp="1")");
    click(400, 150);
    step(500);
    Portion& portion = *game().portions()[0];
    const GVec2f at = portion.localToScreen();
    press(at.x, at.y);
    // The first move leaps 250 pixels and the second adds only 10. After it the portion must sit
    // exactly at the pointer, without still trailing the leap.
    for (const float x : {at.x + 250, at.x + 260}) {
        dragTo(x, at.y + 200);
        step();
    }
    EXPECT_EQ(portion.localToScreen(), (GVec2f{at.x + 260, at.y + 200}));
}

TEST_F(Patchwork, APortionHeldBesideThePointerIsNotLeftOutOfReach) {
    play(R"(place="1" mixDispX="0" mixDispY="0" takeTp="1" takeShY="-60")");
    click(400, 150);
    step(500);
    Portion& portion = *game().portions()[0];
    const GVec2f at = portion.localToScreen();
    press(at.x, at.y);
    // The portion is held 60 pixels above the pointer, which would put its middle at -50. It has
    // to come back until its upper edge touches that of the screen, with its middle at half its
    // height.
    dragTo(at.x, 10);
    release(at.x, 10);
    step(500);
    EXPECT_NEAR(portion.localToScreen().y, portion.h / 2, 5);
}

TEST_F(Patchwork, TheHandSolvesItWithEitherGesture) {
    play(R"(resBack="1" rot="1" rotAng="90")");
    // The last pair runs with frames of 100 ms, so each hint has 60 frames instead of 600 for the
    // same six seconds. The movement of the hand may not depend on small steps.
    for (const auto& [gesture, frameMs] : {std::pair{0, 10}, {1, 10}, {0, 100}}) {
        game().setParamInt("overtEv", gesture);
        game().init();
        game().parent()->start();
        game().state("mix");
        for (int hint = 0; hint < 3; ++hint) {
            game().state("hint1");
            for (int time = 0; time < 6000; time += frameMs)
                frame(frameMs);
        }
        EXPECT_EQ(stateOf(1), "game_end") << gesture;
    }
}

TEST_F(Patchwork, EachHintPutsAPortionInItsPlaceThoughAllAreAskedForAtOnce) {
    play(R"(isGField="1")");
    // The area ends above the table, or even above the lower edge of the picture.
    for (const auto& [margin, mix] : {std::pair{150, "mix"}, {415, "mix"}, {150, "mix_and_fly"}}) {
        game().setParamInt("mixBOffs", margin);
        game().init();
        game().parent()->start();
        game().state(mix);
        // All three hints are asked for without a step between them, so the game has to remember
        // those that it cannot carry out yet.
        for (int hint = 0; hint < 3; ++hint)
            game().state("hint1");
        for (int time = 0; time < 6000; time += 10) {
            step(10);
            ASSERT_FALSE(game().mouseUp({})) << "A button that lies below has to get its release";
        }
        EXPECT_EQ(stateOf(1), "game_end") << margin << ' ' << mix;
    }
}

TEST_F(Patchwork, AFullBarPutsAPortionInItsPlaceInOneGameOnly) {
    // The bar is full after one step and then asks for a hint. That request belongs to the game in
    // which it was made and may not act again after the revisit. Note that placed() lets six
    // seconds pass before it counts.
    play(R"(state="mix")", R"(</obj><obj id="20" type="progress" maxVal="1"><stEnd obj="1" st="hint1"/>)");
    const auto placed = [this] {
        step(6000);
        return std::ranges::count_if(game().portions(),
                                     [](const Portion* portion) { return portion->is(Portion::State::Placed); });
    };
    object(20).state("next");
    EXPECT_EQ(placed(), 1);
    ASSERT_TRUE(revisit(*this));
    EXPECT_EQ(placed(), 0);
}

TEST_F(Patchwork, ChildImagesBecomePortionsAndThePulseShowsOnesPlace) {
    play(R"(iType="1" place="1" state="mix" h2Time="1000" portionID="11")",
         R"(<obj id="11" type="image" res="3" w="60" h="60" x="-50"/><obj id="12" type="machine"/>)");
    ASSERT_THAT(game().portions(), SizeIs(1));
    Portion& portion = *game().portions()[0];
    EXPECT_FALSE(object(11).visible);
    game().state("hint2");
    step(500);
    EXPECT_EQ(portion.alpha(), 0.5F);
    // The child lies 50 pixels to the left of the middle of the picture at (400, 150), and half
    // its size is 30. So its place begins at 400 - 50 - 30 = 320 and 150 - 30 = 120.
    EXPECT_THAT(media.drawnImages(), Contains(Field(&DrawnQuad::bounds, GRectf{320, 120, 60, 60})));
    step(600);
    EXPECT_EQ(portion.alpha(), 1);
    game().state("portion_hide");
    EXPECT_FALSE(portion.visible);
    game().state("hint1");
    step(5000);
    EXPECT_EQ(object(3).x, 0) << "nor does a hint lay it";
    game().state("portion_show");
    carry(portion, homeOf(portion));
    EXPECT_EQ(object(3).x, 1);
}

TEST_F(Patchwork, AChildsPortionWaitsInTheMiddleOfItsCell) {
    media.addImage(3, 60, 60, {.px = 30, .py = 30});
    load(R"(<obj id="1" type="patchwork" x="400" y="150" w="240" h="80" iType="1" table="2" state="mix">
            <obj id="7" type="image" res="3" w="60" h="60"/></obj>
        <obj id="2" type="table" x="200" y="400" w="100" h="100" cols="1" cShw="1" bystr="1" cellAlHor="2" cellAlVer="2"/>)");
    step(100);
    // The only cell fills the table, from (200, 400) to (300, 500), and its middle is (250, 450).
    EXPECT_EQ(game().portions().front()->localToScreen(), (GVec2f{250, 450}));
}

TEST_F(Patchwork, ShowsNoChildBesideItsPortionAtLaterVisits) {
    play(R"(iType="1" memo="1" state="mix")", R"(<obj id="11" type="image" res="3" w="60" h="60" x="-50"/>)");
    for (int visits = 0; visits < 3; ++visits) {
        EXPECT_FALSE(object(11).visible) << visits;
        ASSERT_TRUE(revisit(*this));
    }
}

TEST_F(Patchwork, ThePulseTurnsAPortionFaceUpAndBackAgainWithEitherGesture) {
    play(R"(resBack="1" h2Time="3000" h2Pulse="333")");
    for (const auto& [place, gesture] : {std::pair{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
        SCOPED_TRACE(formatText("place %d, gesture %d", place, gesture));
        game().setParamInt("place", place);
        game().setParamInt("overtEv", gesture);
        game().init();
        game().parent()->start();
        game().state("mix");
        for (Portion* portion : game().portions())
            portion->side = Side::Back;
        const auto faceUp = [&] { return std::ranges::count(game().portions(), Side::Front, &Portion::side); };
        game().state("hint2");
        // Half of the pulse has passed here and one portion shows its face. After 5500 ms in all,
        // the pulse of 3000 is over and everything must lie as before.
        step(1500);
        EXPECT_EQ(faceUp(), 1);
        step(4000);
        EXPECT_EQ(faceUp(), 0);
        EXPECT_FALSE(game().isHinting());
    }
}

TEST_F(Patchwork, WhatRotatesInPlaceIsTurnedByTheDragAndNotByThePress) {
    play(R"(place="1" mvType="1" state="mix")");
    const Portions portions = game().portions();
    for (std::size_t i = 0; i < portions.size(); ++i)
        portions[i]->angle = 90 * static_cast<float>(i + 1);
    const GVec2f centre = portions[0]->localToScreen();
    click(centre.x, centre.y);
    step(600);
    EXPECT_EQ(portions[0]->angle, 90);
    press(centre.x + 20, centre.y);
    // From straight right to one pixel beside straight up is about 87 degrees. The portion stood
    // at 90, so it ends 3 degrees askew and is still accepted. The two hints then settle the
    // others.
    dragTo(centre.x + 1, centre.y - 20);
    release(centre.x + 1, centre.y - 20);
    step(600);
    EXPECT_TRUE(portions[0]->is(Portion::State::Placed));
    for (int hint = 0; hint < 2; ++hint) {
        game().state("hint1");
        step(3000);
    }
    EXPECT_EQ(stateOf(1), "game_end");
}

TEST_F(Patchwork, WhatRotatesInPlaceAlsoTurnsOverThere) {
    hasTwoRows = true;
    play(R"(resBack="1" place="1" mvType="1" state="mix")");
    Portions portions = game().portions();
    ASSERT_THAT(portions, SizeIs(6));
    // Sorts by row and then from left to right, so index 3 is the portion right below index 0.
    std::ranges::sort(portions, {},
                      [](const Portion* portion) { return std::pair(portion->homes[0].y > 0, portion->homes[0].x); });
    Portion& first = *portions[0];
    Portion& beside = *portions[1];
    Portion& below = *portions[3];
    for (Portion* portion : portions)
        portion->angle = 180; // So that none covers another.
    for (Portion* portion : {&first, &beside}) {
        portion->side = Side::Front;
        turnUpright(*portion);
        ASSERT_TRUE(portion->is(Portion::State::Placed));
    }
    // Upright but face down, it is not placed yet. Turning the first one over makes it part of
    // that group of three, and the next gesture must bring all of them to their own homes.
    below.side = Side::Back;
    below.angle = 0;
    gesture(first);
    EXPECT_THAT(first.group(), UnorderedElementsAre(&first, &beside, &below));
    gesture(beside);
    for (const Portion* portion : {&first, &beside, &below}) {
        EXPECT_TRUE(portion->is(Portion::State::Placed));
        EXPECT_EQ(portion->position(), portion->homes[0]);
    }
}

TEST_F(Patchwork, ATemplateLargerThanAPictureCutsNothing) {
    // Picture 3 has 60 by 60 pixels and the template 240 by 80, so it cannot cover what would be
    // cut.
    play(R"(resBack="3")");
    EXPECT_THAT(game().portions(), IsEmpty());
    EXPECT_THAT(log.text, HasSubstr("larger than a picture"));
}

} // namespace

} // namespace tessarine::viewer::patchwork
