/*
 * Plays small games in the real program and judges them by the pixels they show and the options
 * they leave. A test adds its pictures, calls `design` to write the layout, and then `launch`,
 * which sends the project through the editor before it starts the exported build. From there on
 * `playUntil` repeats a move until a tally has counted, or the test makes its moves one by one and
 * waits for the effect of each.
 */
#include "common/files/Files.h"
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

#include <QPainter>

namespace tessarine::test {
namespace {

// The layout of the tiles repeats this colour as `5a5a78`, and `launch` waits for it there, so the
// two have to change together.
const QColor kCellColour(90, 90, 120);

/// The first pixel of a colour in an area, among every fourth.
std::optional<QPoint> findColour(const QImage& picture, const QColor& colour, QRect area = {{}, GameProject::kWindow}) {
    // Keeps the loops inside the picture, which may be smaller than the window. An empty picture
    // leaves nothing to search and gives no point.
    area &= picture.rect();
    // Goes row by row from the top, so the point found lies on the upper edge of the topmost
    // shape. One that is narrower than 4 pixels can be missed.
    for (int y = area.top(); y <= area.bottom(); y += 4) {
        for (int x = area.left(); x <= area.right(); x += 4) {
            if (PlayedGame::isNear(picture.pixelColor(x, y), colour))
                return QPoint(x, y);
        }
    }
    return std::nullopt;
}

/// Each game has the id 1. The machines 50, 51 and 52 count into the options "won", "lost" and "turns", and the
/// counters 60 and 61 stand at the top.
struct MiniGames : testing::Test {
    // Adds a screen with each call, so a test calls it once, after its pictures and files and
    // before `launch`.
    void design(const QString& objects) {
        QString around =
            GameProject::tally(50, "won") + GameProject::tally(51, "lost") + GameProject::tally(52, "turns");
        for (const int id : {60, 61}) {
            around += QString(R"(<obj id="%1" type="counter" x="%2" y="25" max="99999" fn="0" fs="20" fc="ffffffff"/>)")
                          .arg(id)
                          .arg(id == 60 ? 100 : 740);
        }
        project.addScreen(around + objects);
        project.write();
    }
    [[nodiscard]] bool saveInEditor(PlayedGame& designer) const {
        const auto layout = [&] { return readFile(toPath(project.layoutFile())).valueOr({}); };
        // Has to be read before the editor can save. The editor writes the layout in a form of its
        // own, so any difference from this text shows that the save has happened.
        const std::string handwritten = layout();
        if (designer.openInEditor(project.projectFile()).isEmpty())
            return false;
        designer.display.press("ctrl+s");
        return waitUntil([&] { return layout() != handwritten; });
    }
    /// Lets the editor write the game anew and show it, and then starts its exported build.
    [[nodiscard]] bool launch(const QColor& colour) {
        const auto isShown = [&](const QImage& picture) { return findColour(picture, colour).has_value(); };
        // The steps depend on each other from left to right: what is played is what was saved.
        // `preview` lives only as long as this statement, so it is gone before the build is
        // exported.
        if (PlayedGame preview;
            !saveInEditor(preview) || !preview.pressPlayInEditor() || !preview.awaitPicture(isShown))
            return false;
        // Kept in a member so that a test can start the same build a second time.
        build = game.exportBuild(project.projectFile());
        return game.start(build) && game.awaitPicture(isShown);
    }
    [[nodiscard]] bool playUntil(const QString& option, const std::function<void(int)>& move) {
        constexpr int kMostMoves = 2000;
        // The option is looked at before each move, so none is made when it has been set already.
        // The limit ends a game that never gets there, and the empty option then gives false.
        for (int count = 0; count < kMostMoves && game.option(option).isEmpty(); ++count)
            move(count);
        // A second count in the same option would read "2" and fail.
        return game.option(option) == "1";
    }

    GameProject project;
    PlayedGame game;
    QString build;
};

TEST_F(MiniGames, BubblesAreTappedToTheTargetAndMissesUseUpTheTime) {
    project.addImage(1, GameProject::disc(80, Qt::red));
    project.addImage(2, GameProject::disc(80, Qt::blue));
    project.addImage(3, GameProject::disc(30, Qt::yellow, "!"));
    design(R"(<obj id="2" type="machine"><st id="idle"/><st id="anim"><move dy="-30" tm="1000"/></st></obj>
        <obj id="3" type="counter" fn="0" fs="24" fc="ffffffff"/>
        <obj id="1" type="tapthebubble" x="50" y="60" w="700" h="500" state="restart" game_time="9000000" object_speed="5"
             penalty_time="500000" target_score="60" bonus_frequency="2" counter_time="60" counter_score="61">
            <bubble_type res="1"/><bubble_type res="2"/><bubble_size score="10"/><bubble_bonus res="3" boom_radius="100"/>
            <machine_add_score mobj="2" cobj="3" time="3000"/><target_nst obj="50" st="count"/><nst obj="51" st="count"/></obj>)");
    ASSERT_TRUE(launch(Qt::red));
    ASSERT_TRUE(playUntil("won", [&](int count) {
        // Counts 0 and 1 go for red, 2 and 3 for blue, so both colours get their turn. The point
        // found is at the top of a disc of 80 pixels, and 20 further down is well inside it. With
        // no such bubble in sight the move is left out.
        if (const auto top = findColour(game.picture(), count % 4 < 2 ? Qt::red : Qt::blue))
            game.click(*top + QPoint(0, 20));
    }));
    game.keepPicture("bubbles");
    // This corner is outside the area of the game, which ends at x 750 and y 560, so no bubble can
    // be hit. By the numbers in the layout 18 misses cost a whole game, as 18 x 500000 is 9000000,
    // and the clock runs besides.
    EXPECT_TRUE(playUntil("lost", [&](int) { game.click({5, 595}); }));
    EXPECT_TRUE(game.quit());
}

TEST_F(MiniGames, TilesAreSwipedUntilNoMoveIsLeft) {
    project.addImage(1, GameProject::box({100, 100}, Qt::white));
    // The tiles come from the machine at the end of the layout, which puts the game into the state
    // `create_items` as it begins.
    design(R"(<obj id="1" type="twentyfourtyeight" x="300" y="250" cols="3" rows="2" cell_res="1" font_size="30"
             item_moving_time="30" item_scaling_time="20" value_to_reach="8" score_counter="61">
        <color_list item_value="0" item_color="5a5a78"/><color_list item_value="2" item_color="ffe0a0"/>
        <color_list item_value="4" item_color="ffa060"/><color_list item_value="8" item_color="e04030" item_font_color="ffffffff"/>
        <game_value_reached_state obj="50" st="count"/><game_lost_state obj="51" st="count"/></obj>
        <obj id="2" type="machine"><st id="begin"><set obj="1" st="create_items"/></st></obj>)");
    ASSERT_TRUE(launch(kCellColour));
    const QPoint ways[] = {{-150, 0}, {0, -150}, {150, 0}, {0, 150}};
    // Swipes left, up, right and down in turn from the middle of the window, whatever the tiles
    // show.
    EXPECT_TRUE(playUntil("lost", [&](int count) { game.drag({{400, 300}, QPoint(400, 300) + ways[count % 4]}); }));
    // The game goes on after the 8 has been reached, so this is asked once it is over. It has to
    // have counted exactly once.
    EXPECT_EQ(game.option("won"), "1");
    game.keepPicture("2048");
    EXPECT_TRUE(game.quit());
}

TEST_F(MiniGames, GemsAreShotFromAllSidesUnderATurnsBattle) {
    project.addImage(1, GameProject::box({60, 60}, kCellColour));
    project.addImage(2, GameProject::disc(50, Qt::red));
    project.addImage(3, GameProject::disc(50, Qt::red, "lock"));
    project.addImage(4, GameProject::disc(50, Qt::lightGray));
    project.addFile("levels/gems.xml", R"(<levels><level id="1" scols="5" srows="3" steps_to_drop="9"><field>
        000 100 100 100 110
        100 100 1E0 111 100
        100 100 100 100 100</field></level></levels>)");
    design(R"(<obj id="2" type="image" x="400" y="300">
        <obj id="1" type="gemslider" res="1" color_1_res="2" color_1_res_locked="3" gray_res="4" level_file="levels/gems.xml"
             level_num="1" btl="3" score_counter="61" score_per_turns_left="100"><turn_done_state obj="52" st="count"/></obj></obj>
        <obj id="3" type="matchbattle" match="1" mode="2" strturns="10" objehpc1="60"><nst obj="50" st="count"/></obj>)");
    ASSERT_TRUE(launch(Qt::red));
    game.keepPicture("gems");
    int turns = 0;
    // Slots are counted in cells from the upper left gem of the 5 x 3 field. -1 is just left of it
    // or above it, column 5 is just right of it, and row 3 is just below.
    for (const QPoint slot : {QPoint(-1, 1), {5, 1}, {4, -1}, {1, 3}, {4, -1}}) {
        // The field lies around (400, 300), which puts its first gem at (280, 240). The slot (-1,
        // 1) is thus clicked at (220, 300).
        game.click(QPoint(280, 240) + slot * 60);
        // Each shot has to be counted before the next one is made. The fifth is the one that wins,
        // so there the end of the battle is awaited instead.
        ASSERT_TRUE(++turns < 5 ? game.awaitOption("turns", QString::number(turns)) : game.awaitOption("won", "1"));
    }
    ASSERT_TRUE(game.quit());
    EXPECT_EQ(game.option("p0.gemslider1.scbsc"), "11");
    // Six times the 100 of `score_per_turns_left`, which fits 10 turns less the four shots before
    // the winning one.
    EXPECT_EQ(game.option("p0.gemslider1.sctrn"), "600");
}

struct MemoRules {
    // Names the test as well as the kept picture, so it has to consist of letters and digits, as
    // GoogleTest demands.
    const char* name;
    const char* attributes;
};

struct MemoGames : MiniGames, testing::WithParamInterface<MemoRules> {};

TEST_P(MemoGames, ArePlayedToTheirEndAwayFromTheOriginAndScaled) {
    // The first frame has the colour that `launch` waits for, so the game counts as shown when a
    // cell with it is in sight.
    project.addFrames(1, {GameProject::box({80, 80}, kCellColour, "?"), GameProject::box({80, 80}, Qt::darkGreen)});
    project.addFrames(2, {GameProject::disc(70, Qt::red), GameProject::disc(70, Qt::yellow),
                          GameProject::disc(70, Qt::cyan), GameProject::disc(70, Qt::magenta)});
    project.addImage(3, GameProject::disc(70, Qt::white, "+"));
    project.addImage(4, GameProject::box({80, 80}, kCellColour));
    project.addFile("memo.xml", R"(<levels><level id="0" rows="2" cols="4" clipBgs="1" clipImgs="2">
        <fakes><fake pos="0" frame="3"/></fakes></level></levels>)");
    design(QString(R"(<obj id="1" type="memory" x="400" y="300" sx="1.5" sy="1.5" lvlfile="memo.xml" level_images="1,2"
             tmOpen="0" tmOpening="100" tmClosing="100" animType="1" %1>
        <memoClassicPars sc="10"/><memoFindOwnPars bg="4" pict="2" pictNeutral="3"/>
        <memoCopyPars imgs0="4" imgs1="3" imgs2="2" bgs="3" emptyArray="2,3" numIters="2" preShowTm="600"/>
        <player key="anna" name="Anna" counter="60"/><player key="robot" counter="61" pltype="1" pltime="50" plmemo="0" probability="1"/>
        <bonus bonusImgs="3" bonusType="2"/><winChgSt obj="50" st="count"/></obj>)")
               .arg(GetParam().attributes));
    ASSERT_TRUE(launch(kCellColour));
    EXPECT_TRUE(playUntil("won", [&](int count) {
        // Cells of 80 pixels are 120 apart at a scale of 1.5. Four columns around x 400 begin at
        // 220 and two rows around y 300 at 240. Count 5 gives (340, 360), and count 8 starts over
        // with the first cell.
        game.click({220 + 120 * (count % 4), 240 + 120 * (count / 4 % 2)});
    }));
    game.keepPicture(GetParam().name);
    // Wrapping the text in a QString compares letters, while two plain pointers would be compared
    // by address. Either player may find a pair, so only the sum of their points is certain.
    if (GetParam().name == QString("Classic")) {
        EXPECT_EQ(game.option("p0.anna.counter").toInt() + game.option("p0.robot.counter").toInt(), 3);
    }
    EXPECT_TRUE(game.quit());
}

INSTANTIATE_TEST_SUITE_P(All, MemoGames,
                         testing::Values(MemoRules{"Classic", ""}, MemoRules{"FindOwn", R"(memoType="1")"},
                                         MemoRules{"Copy", R"(memoType="2")"}),
                         [](const auto& each) { return each.param.name; });

/// A picture of 4 x 3 squares of 120 pixels, each of its own colour, around (400, 300).
struct Squares {
    static constexpr int kCount = 12;
    // Columns differ by 64 in red and rows by 96 in green. Piece 5 is (124, 156, 200), and the
    // last one, 11, reaches 252, still below the limit of 255.
    static QColor colourOf(int piece) { return {60 + 64 * (piece % 4), 60 + 96 * (piece / 4), 200}; }
    static QPoint cornerOf(int slot) { return QPoint(slot % 4, slot / 4) * 120; }
    // The picture of 480 x 360 around (400, 300) begins at (160, 120). Another 30 keep clear of
    // the number in the middle of a square. Slot 5 is read and clicked at (310, 270).
    static QPoint onScreen(int slot) { return cornerOf(slot) + QPoint(160 + 30, 120 + 30); }

    static QImage picture() {
        // QImage does not fill its memory, but the twelve squares cover all of it.
        QImage whole(480, 360, QImage::Format_ARGB32);
        QPainter painter(&whole);
        for (int piece = 0; piece < kCount; ++piece)
            painter.drawImage(cornerOf(piece),
                              GameProject::box({120, 120}, colourOf(piece), QString::number(piece + 1)));
        return whole;
    }
    /// -1 for a slot that shows no piece clearly.
    static QList<int> read(const QImage& shown) {
        QList<int> pieces;
        for (int slot = 0; slot < kCount; ++slot) {
            // Tries the pieces from 11 down and ends at -1 when no colour fits, as while a piece
            // is moving across the slot.
            int piece = kCount - 1;
            while (piece >= 0 && !PlayedGame::isNear(shown.pixelColor(onScreen(slot)), colourOf(piece)))
                --piece;
            pieces << piece;
        }
        return pieces;
    }
};

TEST_F(MiniGames, APuzzleIsLeftHalfDoneAndFinishedInTheNextRun) {
    project.addImage(1, Squares::picture());
    project.addFile("puzzles.xml", R"(<levels><level id="0" res="1"/></levels>)");
    design(R"(<obj id="1" type="puzzle" x="400" y="300" lvlfile="puzzles.xml" level_images="1" count="60" scCnt="61"
        game="squares" level="first" ctBest="12" tmFin="-1"><nst obj="50" st="count"/></obj>)");
    ASSERT_TRUE(launch(Squares::colourOf(0)));
    QList<int> pieces;
    // The order is taken once every slot can be read and the pieces are mixed. A sorted order
    // would be the finished picture, with nothing left to do.
    ASSERT_TRUE(game.awaitPicture([&](const QImage& shown) {
        pieces = Squares::read(shown);
        return !pieces.contains(-1) && !std::is_sorted(pieces.begin(), pieces.end());
    }));
    game.keepPicture("puzzle");
    const auto isAsExpected = [&](const QImage& shown) { return Squares::read(shown) == pieces; };
    int moves = 0;
    // Puts one piece home with each swap and never touches the slots before it, so 11 moves are
    // enough. For three pieces in the order 2, 0, 1 the first swap gives 0, 2, 1 and the second 0,
    // 1, 2.
    for (int home = 0; home < Squares::kCount; ++home) {
        const int from = pieces.indexOf(home);
        if (from == home)
            continue;
        // Odd moves are made with two clicks and even ones by dragging, so both ways get tested.
        if (++moves % 2 == 0) {
            game.drag({Squares::onScreen(from), Squares::onScreen(home)});
        } else {
            game.click(Squares::onScreen(from));
            game.click(Squares::onScreen(home));
        }
        // `isAsExpected` refers to this list, so it has to be brought up to date before the wait.
        pieces.swapItemsAt(from, home);
        ASSERT_TRUE(game.awaitPicture(isAsExpected));
        // The new run has to show the pieces as they were left, as the loop goes on from the same
        // list.
        if (moves == 3) {
            ASSERT_TRUE(game.quit() && game.start(build) && game.awaitPicture(isAsExpected));
        }
    }
    EXPECT_TRUE(game.awaitOption("won", "1"));
    EXPECT_EQ(game.option("squares.first"), "2");
    // The game has to have counted the moves of both runs, not just those since the restart.
    EXPECT_EQ(game.option("squares.firstct").toInt(), moves);
    EXPECT_TRUE(game.quit());
}

TEST_F(MiniGames, WordsFromALibraryAndFromATextAreRestored) {
    project.addImage(1, GameProject::box({100, 100}, kCellColour));
    project.addText(7, {"WORD"});
    project.addFile("words/library.xml", "<words>МОСТ РУКА ЗИМА</words>");
    project.addFile("words/scores.xml", R"(<scores><word id="4" score="7"/></scores>)");
    project.addFile("words/levels.xml", R"(<levels><level id="1" w="4" h="1" moves="1"><field>1111</field></level>
        <level id="2" txtID="7"/></levels>)");
    // The marker %1 gives the object and its level the same number, and %3 completes the id of a
    // counter, 60 or 61.
    const QString words =
        R"(<obj id="%1" type="words" x="400" y="%2" w="400" h="100" level_id="%1" state="restart" mletter="3"
        levels_file="words/levels.xml" scores_file="words/scores.xml" level_texts="7" font_id="0" font_size="40"
        font_color="ffffffff" cell1="1" cell1_color="ffffff00" counter_score="6%3"><lib path="words/library.xml"/>
        <wst obj="50" st="count"/><lst obj="51" st="count"/></obj>)";
    // Makes two games from one text: the first at y 200 with level 1 and counter 60, the second at
    // y 400 with level 2 and counter 61.
    design(R"(<obj id="3" type="machine"><st id="init"/><st id="end"/>
        <st id="swap"><spline key="0,0,50,-40,100,0" tm="200" go="end"/></st></obj>)" +
           words.arg(1).arg(200).arg(0) + words.arg(2).arg(400).arg(1));
    ASSERT_TRUE(launch(kCellColour));
    game.keepPicture("words");
    // Of four letters the outer two are clues, so the inner two have changed places.
    game.drag({{350, 200}, {450, 200}});
    // Level 1 is given a single move, so the one swap has to solve it. Four cells of 100 around x
    // 400 have their middles at 250, 350, 450 and 550.
    ASSERT_TRUE(game.awaitOption("won", "1"));
    // The second word is solved with two clicks in place of a drag, so both ways to swap are
    // covered.
    game.click({350, 400});
    game.click({450, 400});
    // Both games count into the same tally, so the second success makes it 2.
    EXPECT_TRUE(game.awaitOption("won", "2"));
    game.keepPicture("words_solved");
    // A tally that has never counted leaves its option empty, not "0".
    EXPECT_EQ(game.option("lost"), "");
    EXPECT_TRUE(game.quit());
}

} // namespace
} // namespace tessarine::test
