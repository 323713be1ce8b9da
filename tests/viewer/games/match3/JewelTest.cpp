/*
 * Plays jewel boards as a player would: it opens a board from attributes or a level file, sends it
 * mouse gestures and compares the cell numbers, states, sounds, events, scores and drawn quads
 * that come out. A test first opens its board, then moves time on with step, await or rest, and
 * checks. Await stops in a named state, so that a gesture can arrive in the midst of an animation.
 * Boards are written as text, with a space between rows, a digit for a token, '.' for a cell
 * without one and 'x' for a token that is being removed.
 */
#include "tests/support/viewer/Revisit.h"
#include "tests/viewer/games/match3/BoardRig.h"
#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/widgets/basic/displays/GCounter.h"

namespace tessarine::viewer::match3 {
namespace {

using namespace test;
using namespace testing;

/// Exchanging the cells 2 and 3 makes a line of ones; the rest offers another move.
const std::string kOneMove = "11213 34545 23032 45500";

struct JewelRig : BoardRig {
    // The 5 by 4 cells asked for here give way to what the level names. A level with only cols="3"
    // therefore gets 3 columns and keeps the 4 rows.
    void openLevel(const std::string& level, const std::string& attributes = {}, const std::string& content = {},
                   const std::string& others = {}) {
        // The file has to be written before the board is opened, because opening reads the level.
        project.write("levels/all.xml", "<levels>" + level + "</levels>");
        open("bejewelled", 5, 4, R"(levelFile="levels\all.xml" levelNum="7" )" + attributes, content, others);
    }
};
struct Jewels : Test, JewelRig {};

TEST_F(Jewels, AStockBoardShowsSixColoursAndIsClearedByMouse) {
    open("bejewelled", 8, 8, kQuick + R"(listener="3")");
    EXPECT_THAT(match3::Matcher(board()).matchedCells(), IsEmpty());
    rest();
    std::set<std::uint32_t> colours;
    for (const DrawnQuad& square : media.drawnRects())
        colours.insert(square.colors.topLeft.argb());
    EXPECT_THAT(colours, SizeIs(6));
    EXPECT_THAT(heard().messages, ElementsAre("18:1", "2:0", "19:1"));

    playOut();
    // The game is over by now. The further time would bring out a second "nst" or "3:0", and both
    // are expected just once.
    step(500);
    EXPECT_THAT(fired(), ElementsAre("nst"));
    EXPECT_EQ(subject().getParam("cells_left"), "0");
    EXPECT_THAT(heard().messages, Contains("3:0").Times(1));
}

TEST_F(Jewels, ABoardThatBeginsWithTheFewestMovesCanBePlayed) {
    engine().random.seed(1);
    open("bejewelled", 8, 8, R"(maxm="1" rules="2" override="1" numTokenNums="6")");
    rest();
    step(2000);
    EXPECT_THAT(fired(), IsEmpty());
}

TEST_F(Jewels, ASwapWithoutALineGoesBackWhateverIsPressedMeanwhile) {
    // Exchanging 0 and 5 puts the 3 above the 1 in the first column and gives "31213 14545", which
    // has no line, so the move has to be undone.
    play("bejewelled", kOneMove, R"(sndp="11" sndm="12" sndb="13")");
    dragThrough({0, 5});
    for (const char* state : {"sel1_end", "sel1_transf1"}) {
        await({state});
        dragThrough({0, 5});
    }
    rest();
    EXPECT_EQ(numbers(), kOneMove);
    // Three drags were made, but two rounds of sounds are heard, so not every drag became a swap
    // of its own.
    EXPECT_THAT(media.sounds.playedIds(), ElementsAre(11, 12, 13, 11, 12, 13));

    // Cells 2 and 3 would make a line of ones, so it is the closed state and not the move that
    // keeps the board as it is.
    subject().state("close");
    dragThrough({2, 3});
    EXPECT_EQ(numbers(), kOneMove);
}

TEST_F(Jewels, AQuickDragOntoTheSelectedTokenIsAMove) {
    play("bejewelled", kOneMove, "");
    const GVec2f from = subject().cellOnScreen(2);
    const GVec2f to = subject().cellOnScreen(3);
    // The click selects cell 3 first. The drag then starts on its neighbour and ends on the
    // selected token, which must count as one swap and not as a new choice.
    click(to.x, to.y);
    press(from.x, from.y);
    dragTo(to.x, to.y);
    EXPECT_EQ(stateOf(1), "sel1_end");
}

TEST_F(Jewels, AnItemInTheMidstOfASwapFindsTheTokensUnswapped) {
    play("bejewelled", kOneMove, "");
    dragThrough({0, 5});
    await({"sel1_transf1"});
    // Threes and fives both occur four times, and of two equally common numbers the higher goes,
    // so the fives vanish. The first column still reads 1 above 3, although the exchange of cells
    // 0 and 5 was under way.
    object(1).as<IBattleBoard>()->removeMostCommon();
    EXPECT_EQ(numbers(), "11213 34x4x 23032 4xx00");
}

TEST_F(Jewels, AMoveDuringACascadeIsCarriedOutAtOnce) {
    play("bejewelled", "11213 34545 23032 44040", R"(listener="3")");
    dragThrough({2, 3});
    await({"sel1_transf2"});
    // The last row is 44040, and exchanging 17 and 18 makes it 44400. Both lines are then on their
    // way out together: the state stays the same, and each line is reported as a removal of its
    // own.
    dragThrough({17, 18});
    EXPECT_EQ(stateOf(1), "sel1_transf2");
    EXPECT_EQ(numbers(), "xxx23 34545 23032 xxx00");
    EXPECT_THAT(heard().removals, ElementsAre("3x1", "3x4"));
    rest();
    EXPECT_FALSE(board().isUnsettled());
}

TEST_F(Jewels, AMoveThatIsRefusedAsACascadeEndsLeavesNoTokenAside) {
    play("bejewelled", kOneMove, "");
    dragThrough({2, 3});
    await({"aftermatch"});
    // The numbers are put back to a known board just as the cascade ends. Exchanging 15 and 16
    // there turns 45500 into 54500, which makes no line, so the move is refused.
    setNumbers(board(), "11213 34545 23032 45500");
    dragThrough({15, 16});
    rest();
    // A swap that was dropped halfway would leave a token between two cells, which the numbers
    // alone would not show.
    for (const Cell& cell : board().grid)
        EXPECT_EQ(cell.token.position, cell.home);
}

TEST_F(Jewels, ATokenThatIsChosenDuringACascadeStaysSo) {
    play("bejewelled", kOneMove, "");
    dragThrough({2, 3});
    await({"sel1_transf2"});
    const GVec2f chosen = subject().cellOnScreen(15);
    click(chosen.x, chosen.y);
    rest();
    EXPECT_TRUE(board().token(15).selected);
}

TEST_F(Jewels, NobodySearchesWhileTokensOnlyFall) {
    play("bejewelled", kOneMove, R"(override="1" numBomb="7")");
    dragThrough({2, 3});
    await({"move"});
    // One step into the fall, whatever the state does on entering is done. The search's work
    // counter is read here and must not have grown when the fall ends.
    step();
    const std::int64_t searched = subject().search().work();
    await({"aftermatch"});
    EXPECT_EQ(subject().search().work(), searched);
}

TEST_F(Jewels, TheHintLiesOnAMoveAfterTwoSecondsEvenWithATokenSelected) {
    // The first column is 1, 1, 2, 1, so exchanging its two lowest cells makes a line of three
    // ones. The click selects the lowest of them.
    play("bejewelled", "123 145 231 140", R"(objHnt="4")");
    click(100, 220);
    auto& hint = object<Recorder>(kHint);
    step(1990);
    EXPECT_THAT(hint.states, ElementsAre("hide"));
    step(20);
    EXPECT_THAT(hint.states, ElementsAre("hide", "show"));
    // The two cells have their centres at y 180 and 220. The hint lies halfway between them and is
    // turned by 90 degrees, as the pair is upright.
    EXPECT_EQ(hint.position(), (GVec2f{100, 200}));
    EXPECT_EQ(hint.angle, 90);
}

TEST_F(Jewels, ALevelBringsItsObstaclesAndTheyGiveWay) {
    openLevel(
        R"(<level id="7" cols="5" rows="5" numTokenNums="6"><field>
            1,    *, 2, 3, 4
            100Z, 1, 3, 1, 5
            000Y, 2, 4, 5, 2
            3,    4, 5, 2, 3
            3,    2, 3, 3, 000X</field><rules><rule id="1" cnum="2"/><rule id="0" ccoef="0.5"/></rules></level>)",
        kQuick + R"(rules_preset="0" nt_chocotime="1" score="10" override_score="1" scoreTokens="1" scoreUnlock="10"
                          scoreLocks="5,100" scoreChocolade="1000" override="1" needAftermatch="0")",
        R"(<effect obj="11"/><effect obj="11"/><effect_token obj="12"/>)",
        R"(<obj id="10" type="counter"/><obj id="11" type="flyer" nm="burst"/><obj id="12" type="machine" nm="cell"/>)");
    rest();
    // The preset is 0, so the values of the rule with id 0 are taken. The cnum of rule 1 stays
    // out, which leaves the text after the slash empty.
    EXPECT_EQ(subject().getParam("ccoef") + "/" + subject().getParam("cnum"), "0.50/");
    move({5, 0});
    EXPECT_EQ(numbers(), "1.234 11315 .2452 34523 3233.") << "a locked token cannot be moved";

    // Exchanging 7 and 8 turns 11315 into 11135. The line runs through the locked cell 5, which
    // lies right above the obstacle in cell 10, and both cells are plain afterwards.
    move({7, 8});
    const Grid& grid = board().grid;
    EXPECT_EQ(grid[5].kind, CellKind::Plain);
    EXPECT_EQ(grid[10].kind, CellKind::Plain);
    // The level has one such cell, in the last corner. The move did not touch it, and so it has
    // spread to a second one.
    EXPECT_THAT(grid.where([](const Cell& cell) { return cell.kind == CellKind::Chocolate; }), SizeIs(2));
    // Cell 1 was written as '*'. It has no token and yet is no hole, so refilling passes it by.
    EXPECT_THAT(grid.where([](const Cell& cell) { return cell.isHole(); }), IsEmpty());
    EXPECT_FALSE(grid[1].token.exists());
    // With the points given above this is 1000 + 100 + 2 × 10 + 3 × 1. The counter and the
    // player's stored total must agree.
    EXPECT_EQ(object<GCounter>(10).value, 1123);
    EXPECT_EQ(options().getPlayerInt("bejewelled1.sctotal"), 1123);
    EXPECT_THAT(copies(), UnorderedElementsAre("burst@100,140", "burst@140,141", "burst@180,140", "cell@100,140",
                                               "cell@140,141", "cell@180,140"));

    subject().init();
    EXPECT_EQ(board().rules.trap, 7) << "the level still holds";
    game().player().currentScreen->sayToAll(Broadcast::Leave);
    EXPECT_THAT(copies(), IsEmpty());
}

TEST_F(Jewels, ALevelWithoutARuleHasTheBoardsOwnAgain) {
    const char* level = R"(<level id="%d"><field>%s</field>%s</level>)";
    openLevel(formatText(level, 7, "0 0 0 0", R"(<rules><rule id="0" cnum="3" ccoef="0" minm="2"/></rules>)") +
                  formatText(level, 8, "0 0 0 0", ""),
              R"(rules_preset="0" cnum="1")");
    const auto rules = [&] { return std::pair(subject().getParam("cnum"), subject().getParam("minm")); };
    EXPECT_THAT(rules(), Pair("3", "2"));
    // Level 8 has no rules, so cnum falls back to the board's own attribute, 1. The board never
    // had a minm, and the 2 from level 7 must not linger. The new number is given before the
    // screen is visited again.
    subject().giveParam("levelNum", "8");
    ASSERT_TRUE(revisit(*this));
    EXPECT_THAT(rules(), Pair("1", ""));
}

TEST_F(Jewels, ACellUnderChocolateStillHasToBeCleared) {
    play("bejewelled", "11213 34545", "");
    // A layer of 1 counts as cleared and 0 as still to be cleared. All ten cells begin as cleared,
    // so the one cell set back to 0 is what the last check counts.
    for (Cell& cell : board().grid)
        cell.layer = 1;
    board().grid.setKind(9, CellKind::Brick);
    EXPECT_EQ(checkGoals(board(), subject().search(), 0).cellsLeft, 0);
    board().grid.setKind(9, CellKind::Chocolate);
    board().grid[9].layer = 0;
    EXPECT_EQ(checkGoals(board(), subject().search(), 0).cellsLeft, 1);
}

TEST_F(Jewels, CellsBeyondTheFieldAreOrdinaryAndAnyCharacterIsTaken) {
    // The field names five cells, but 3 columns by 4 rows make twelve. Cell 11 is past the text
    // and still has its place, column 2 and row 3 at 40 units each. Cell 2 is the Z, a trap, which
    // has the number 7.
    openLevel(R"(<level id="7" cols="3"><field>1?~ é Z * 12345678</field></level>)");
    EXPECT_EQ(board().grid.size(), 12);
    EXPECT_EQ(board().grid[11].home, (GVec2f{80, 120}));
    EXPECT_EQ(board().token(2).number, 7);
    rest();
    EXPECT_THAT(log.errors, IsEmpty());
}

TEST(JewelLevelFile, AnyFailureIsOneLineAndAPlainGrid) {
    const std::pair<const char*, const char*> cases[] = {
        {"none.xml", ""},
        {"../l.xml", ""},
        {"l.xml", "<a><level id='0'>"},
        {"l.xml", "<a><level><field>1</field></level></a>"},
        {"l.xml", "<a><level id='0' cols='2'/></a>"},
        {"l.xml", "<a><level id='0' cols='2'><field/></level></a>"},
        {"l.xml", "<a><level id='0' cols='2' rows='2000000000'><field>*</field></level></a>"},
    };
    // Each case has a rig of its own, so the log holds the errors of one board. The text is always
    // written to l.xml, which leaves the name none.xml without a file.
    for (const auto& [name, text] : cases) {
        BoardRig rig;
        rig.project.write("l.xml", text);
        rig.open("bejewelled", 5, 5, std::string(R"(radius="3" levelFile=")") + name + '"');
        EXPECT_EQ(std::ranges::count(rig.log.errors, '\n'), 1) << name << text << rig.log.errors;
        // The board falls back to its own 5 by 5 cells, where radius 3 marks the 3 by 3 cells in
        // the middle. No part of a broken level may be left in the grid.
        EXPECT_THAT(rig.board().grid.where([](const Cell& cell) { return cell.layer == 0; }),
                    ElementsAre(6, 7, 8, 11, 12, 13, 16, 17, 18));
    }
}

TEST_F(Jewels, AnArmedBombGoesOnTheNextPressedToken) {
    play("bejewelled", kOneMove, R"(override="1" numBomb="7")");
    object(1).as<IBattleBoard>()->useBombs(1, {});
    // The first click turns cell 6, at column 1 and row 1, into the bomb 7 and fires "nst_b". The
    // second sets it off, and it takes the 3 by 3 cells around it.
    click(140, 140);
    EXPECT_EQ(numbers(), "11213 37545 23032 45500");
    EXPECT_THAT(fired(), ElementsAre("nst_b"));
    click(140, 140);
    await({"sel1_transf2"});
    EXPECT_EQ(numbers(), "xxx13 xxx45 xxx32 45500");
}

TEST_F(Jewels, ABoardWithoutAMoveIsPlayedOnWithItsArmedBomb) {
    play("bejewelled", kOneMove, R"(override="1" numBomb="7")");
    setNumbers(board(), "01234 12340 23401 34012");
    command("move");
    // With these numbers the board closes in the next test. Here it waits for the player instead.
    EXPECT_EQ(stateOf(1), "sel1");
    // The counter hides the rig's method of the same name, which is why the call needs "this".
    for (int click = 0; click < 2; ++click)
        this->click(140, 140);
    await({"sel1_transf2"});
    EXPECT_THAT(fired(), ElementsAre("nst_b"));
}

TEST_F(Jewels, ALostGameGoesOnWithABoughtCross) {
    play("bejewelled", kOneMove, R"(override="1" numCross="7")");
    setNumbers(board(), "01234 12340 23401 34012");
    command("aftermatch");
    // The game is closed before the cross is given. From then on the clicks must work again, and
    // "nst_f" has been fired ahead of "nst_b".
    EXPECT_EQ(stateOf(1), "close");
    object(1).as<IBattleBoard>()->useCrosses(1, {});
    for (int click = 0; click < 2; ++click)
        this->click(140, 140);
    await({"sel1_transf2"});
    EXPECT_THAT(fired(), ElementsAre("nst_f", "nst_b"));
}

TEST(JewelBombs, WithoutAPictureOfTheirOwnAreLighterTokens) {
    // The token image is named once as an attribute and once by the tokens elements. Neither names
    // a picture for bombs, so the same frame is drawn twice, the second time added to the first to
    // make it lighter.
    for (const auto& [attributes, looks] :
         {std::pair{R"(rules_preset="0" override="1" numTokenTypes="5" token="1")", ""},
          {R"(rules_preset="0")", R"(<tokens norm="1"/><tokens norm="1"/>)"}}) {
        JewelRig rig;
        rig.media.addImage(1, 40, 40, {.frames = 2});
        rig.openLevel(R"(<level id="7" cols="1" rows="1" numTokenNums="2"><field>13</field>
                     <rules><rule id="0" token_graph="1, 9, 0"/></rules></level>)",
                      attributes, looks);
        rig.step();
        const std::vector<DrawnQuad> drawn = rig.media.drawnImages();
        ASSERT_EQ(drawn.size(), 2) << attributes;
        EXPECT_EQ(drawn[0].frame, drawn[1].frame);
        EXPECT_EQ(drawn[1].alphaMode, AlphaMode::Add);
    }
}

TEST_F(Jewels, ATrapNeverLooksLikeAJewel) {
    media.addImage(1, 40, 40, {.frames = 6});
    media.addImage(2, 40, 40);
    openLevel(R"(<level id="7" cols="3" rows="1" numTokenNums="6"><field>1 Z 2</field></level>)", R"(token="1")");
    // A step comes first, so that the images read are those of a frame drawn after the latest
    // change.
    const auto drawn = [&] {
        step();
        std::vector<int> images;
        std::ranges::transform(media.drawnImages(), std::back_inserter(images), &DrawnQuad::clip);
        return images;
    };
    // Without a picture of its own the trap in the middle adds no image at all, rather than
    // borrowing one from the jewels.
    EXPECT_THAT(drawn(), ElementsAre(1, 1));
    subject().setParam("nt_trap", "2");
    subject().init();
    EXPECT_THAT(drawn(), ElementsAre(1, 2, 1));
}

TEST_F(Jewels, ObstaclesAreSeenWithoutImages) {
    media.addImage(1, 40, 40, {.frames = 6});
    media.addImage(2, 40, 40);
    // An image is named for the tokens only, so the obstacles have to be drawn as plain
    // rectangles.
    openLevel(R"(<level id="7" cols="4" rows="1" numTokenNums="6"><field>1 200Z 000Y 000X</field></level>)",
              R"(token="1")");
    step();
    EXPECT_THAT(media.drawnRects(), SizeIs(5)) << "three bars for the lock, and two squares";
}

TEST_F(Jewels, TokensWearTheLookThatTheLevelGivesTheirNumber) {
    for (int image = 1; image <= 6; ++image)
        media.addImage(image, 40, 40, {.px = 20, .py = 20, .frames = 4});
    openLevel(R"(<level id="7" cols="1" rows="1" numTokenNums="2"><field>13</field>
                 <rules><rule id="0" token_graph="1, 9, 0"/></rules></level>)",
              R"(rules_preset="0" cell="5" edge="6")",
              R"(<tokens norm="1" bombhor="3" bombhor_="4"/><tokens norm="2"/>)");
    step();
    std::vector<std::pair<int, int>> drawn;
    for (const DrawnQuad& quad : media.drawnImages())
        drawn.emplace_back(quad.clip, quad.frame);
    // The edge, image 6, comes first in four frames, then the cell, image 5. The token follows in
    // three layers, all from the first tokens element: 4 below, 1 as its normal look and 3 on top,
    // added to what lies beneath.
    EXPECT_THAT(drawn, ElementsAre(Pair(6, 0), Pair(6, 1), Pair(6, 2), Pair(6, 3), Pair(5, 1), Pair(4, 0), Pair(1, 0),
                                   Pair(3, 0)));
    EXPECT_EQ(media.drawnImages().back().alphaMode, AlphaMode::Add);

    ResourceLists lists;
    subject().getResources(lists);
    // Image 2 belongs to a look that no token on this board wears. It is listed all the same.
    EXPECT_THAT(lists.video, UnorderedElementsAre(1, 2, 3, 4, 5, 6));
}

} // namespace

} // namespace tessarine::viewer::match3
