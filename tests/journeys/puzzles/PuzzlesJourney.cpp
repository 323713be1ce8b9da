/*
 * Plays five kinds of puzzle in exported builds, using only the mouse and what can be seen. Each
 * test fills the project with plainly coloured images and screens, and then calls play(), which
 * writes, exports and starts it, so everything must be added before that. Positions are found by
 * colour in pictures of the game, and results are read from options which the tally objects count
 * up. Buttons along the top edge send commands to the puzzles, and colour searches leave that
 * strip out by default.
 */
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

#include <QPainter>

namespace tessarine::test {
namespace {

constexpr int kButtonImage = 90;

/// A button along the top edge, which switches an object.
QString button(int place, int target, const QString& state) {
    // Place 0 is centred on x 50 and place 1 on x 150. Puzzles::pressButton uses the same sum, so
    // the two must change together. Ids from 800 up keep clear of those the screens use.
    return QString(R"(<obj id="%1" type="button" res="%2" x="%3" y="30"><nst obj="%4" st="%5"/></obj>)")
        .arg(800 + place)
        .arg(kButtonImage)
        .arg(50 + 100 * place)
        .arg(target)
        .arg(state);
}

QImage painted(QSize size, const std::function<void(QPainter&)>& paint) {
    QImage image(size, QImage::Format_ARGB32);
    // A new QImage holds undefined pixels, so whatever paint leaves out would be random without
    // this.
    image.fill(Qt::transparent);
    QPainter painter(&image);
    paint(painter);
    return image;
}

/// The middle of what has a colour.
std::optional<QPoint> find(const QImage& picture, const QColor& colour, QRect within = {0, 60, 800, 540}) {
    // Every second pixel is tried in both directions, so ten samples stand for about 40 pixels,
    // and a few stray ones at an edge do not count as a find. The result is the mean of all
    // matches: two things of the same colour give a point between them, so callers narrow the area
    // where that can happen.
    constexpr int kLeastSamples = 10;
    QPoint sum;
    int count = 0;
    for (int y = within.top(); y <= within.bottom(); y += 2) {
        for (int x = within.left(); x <= within.right(); x += 2) {
            // The area may reach beyond the picture, where pixelColor has nothing to read.
            if (picture.valid(x, y) && PlayedGame::isNear(picture.pixelColor(x, y), colour)) {
                sum += {x, y};
                ++count;
            }
        }
    }
    return count >= kLeastSamples ? std::optional(sum / count) : std::nullopt;
}

struct Puzzles : testing::Test {
    // Call it last, after all images, files and screens have been added, since the build is made
    // from what is written here.
    bool play() {
        project.addImage(kButtonImage, GameProject::box({80, 40}, Qt::lightGray));
        project.write();
        return game.start(game.exportBuild(project.projectFile()));
    }
    void pressButton(int place) const { game.click({50 + 100 * place, 30}); }
    // Repeats find on new pictures until the colour turns up, and gives nullopt if it does not in
    // time.
    std::optional<QPoint> await(const QColor& colour, QRect within = {0, 60, 800, 540}) const {
        std::optional<QPoint> found;
        return game.awaitPicture([&](const QImage& seen) { return (found = find(seen, colour, within)).has_value(); })
                   ? found
                   : std::nullopt;
    }

    GameProject project;
    PlayedGame game;
};

TEST_F(Puzzles, ADragBoxRunsOutOfStepsAndIsClearedAfterUndoAndAHint) {
    project.addFrames(1, {GameProject::box({76, 76}, Qt::red), GameProject::box({76, 76}, Qt::green)});
    project.addImage(2, GameProject::box({76, 76}, Qt::gray, "A"));
    project.addImage(3, GameProject::disc(76, Qt::yellow));
    project.addImage(4, GameProject::disc(76, Qt::blue));
    project.addImage(5, GameProject::disc(76, Qt::cyan));
    project.addImage(6, GameProject::box({100, 20}, Qt::magenta));
    // The moves after the undo follow the three pairs at the end of cell_layout: 2,2 to 3,2, then
    // 3,2 to 4,2, and last 5,1 to 4,1.
    project.addScreen(
        R"(<obj id="1" type="dragbox" x="160" y="160" cols="6" rows="3" field_w="480" field_h="240" steps="3"
        cell_layout="0|0,0,0,0,0,C|1,1,2,1,E,A||2,2;3,2|3,2;4,2|5,1;4,1" token="1" token_a="2" token_c="3" token_tele_c="4" token_tele_t="5"
        border_hint="6" tmPreIn="50" tmIn="50" tmPreOut="50"><nst obj="10" st="count"/><nst_cuf obj="11" st="count"/>
        <nst_h_yes obj="12" st="count"/></obj>)" +
        button(0, 1, "ask_hint") + button(1, 1, "undo") + button(2, 1, "delay_hint") + GameProject::tally(10, "won") +
        GameProject::tally(11, "out") + GameProject::tally(12, "ready"));
    ASSERT_TRUE(play());
    // A field of 480 by 240 with 6 columns and 3 rows has cells of 80. It starts at 160,160, so
    // cell 0,0 has its middle at 200,200 and cell 2 in the bottom row at 360,360.
    const auto cell = [](int col, int row = 2) { return QPoint(200 + 80 * col, 200 + 80 * row); };
    // A hint is on offer only while the board waits for a move.
    const auto comesToRest = [&](QPoint point, const QColor& colour) {
        // The count is noted once, after the colour has been seen. Each new picture then asks for
        // a hint again, until a granted one raises "ready".
        return game.awaitColour(point, colour) && game.awaitPicture([&, before = game.option("ready")](const QImage&) {
            pressButton(0);
            return game.option("ready") != before;
        });
    };
    // 90 pixels is a little more than one cell. A way of 1 goes right and -1 goes left.
    const auto push = [&](QPoint from, int way) { game.drag({from, from + QPoint(90 * way, 0)}); };
    // The green box is in column 2, goes to column 1 with the first push and comes back with the
    // second. The third push uses up steps="3", which raises "out".
    for (const int green : {2, 1, 2}) {
        ASSERT_TRUE(comesToRest(cell(green), Qt::green));
        push(cell(1), 1);
    }
    ASSERT_TRUE(game.awaitOption("out", "1"));
    pressButton(1);
    // Green in column 2 again shows that the third push has been taken back.
    ASSERT_TRUE(comesToRest(cell(2), Qt::green));
    pressButton(2);
    // The hint lies on the border between columns 2 and 3, at x 400, which is where the next push
    // crosses.
    ASSERT_TRUE(game.awaitColour(cell(2) + QPoint(40, 0), Qt::magenta));
    game.keepPicture("dragbox-hint");
    push(cell(2), 1);
    ASSERT_TRUE(comesToRest(cell(3), Qt::green));
    push(cell(3), 1);
    // The cyan disc has a radius of 38, so it still covers this point 36 to the right of the
    // middle.
    ASSERT_TRUE(game.awaitColour(cell(4) + QPoint(36, 0), Qt::cyan));
    game.click(cell(0, 0));
    ASSERT_TRUE(comesToRest(cell(0), Qt::green));
    push(cell(5, 1), -1);
    EXPECT_TRUE(game.awaitOption("won", "1"));
    EXPECT_TRUE(game.quit());
}

// All eight colours differ, so a single colour tells which quarter a piece is and which side is
// up.
const QColor kFronts[] = {Qt::red, Qt::green, Qt::blue, Qt::yellow};
const QColor kBacks[] = {Qt::cyan, Qt::magenta, QColor(255, 128, 0), QColor(128, 0, 255)};

void buildPatchworks(GameProject& project) {
    // With mirror set to 1 left and right change places, so that each back lies behind its own
    // front once the picture is turned over. Quarter 1 is painted at x 120 on the front and at x 0
    // on the back.
    const auto quarters = [](const QColor* colours, int mirror) {
        return painted({240, 160}, [=](QPainter& painter) {
            for (int quarter = 0; quarter < 4; ++quarter)
                painter.fillRect((quarter % 2 ^ mirror) * 120, quarter / 2 * 80, 120, 80, colours[quarter]);
        });
    };
    project.addImage(1, quarters(kFronts, 0));
    project.addImage(2, quarters(kBacks, 1));
    project.addImage(3, painted({240, 160}, [](QPainter& painter) {
                         painter.fillRect(118, 0, 4, 160, Qt::black);
                         painter.fillRect(0, 78, 240, 4, Qt::black);
                     }));
    project.addImage(4, GameProject::disc(24, Qt::white));
    project.addImage(5, GameProject::disc(100, kFronts[0]));
    project.addImage(6, GameProject::disc(100, kFronts[1]));
    // scrOk names the second screen by its number, so the two addScreen calls must stay in this
    // order.
    project.addScreen(
        QString(
            R"(<obj id="1" type="patchwork" x="500" y="200" w="240" h="160" res="1" resBack="2" resT="3" table="2" state="mix"
            smB="0" rotAng="90" overtVel="90000" magnTbl="50" h1resDn="4" h1resUp="4" h1Pause="30" h1VelH="900" h2Time="600000" h2Pause="30"
            scrOk="%1"><nstRightPl obj="10" st="count"/></obj>
            <obj id="2" type="table" x="160" y="480" w="480" h="110" cols="4" cShw="4" bystr="1"/>)")
            .arg(GameProject::kFirstScreenId + 1) +
        button(0, 1, "hint1") + button(1, 1, "hint2") + GameProject::tally(10, "placed"));
    project.addScreen(
        R"(<obj id="20" type="patchwork" iType="1" place="1" state="mix" mixDispX="90" mixDispY="90" stOnGameOver="1">
        <obj id="21" type="image" res="5" x="200" y="350" w="100" h="100"/><obj id="22" type="image" res="6" x="600" y="350" w="100" h="100"/>
        <nstOk obj="23" st="count"/></obj><obj id="24" type="image" res="4" x="400" y="30"/>)" +
        GameProject::tally(23, "won"));
}

TEST_F(Puzzles, PatchworksAreFinishedFromTheTableAndOnTheScreen) {
    buildPatchworks(project);
    ASSERT_TRUE(play());
    // These areas repeat the layout of the screen: the table as given there, and the picture of
    // 240 by 160 around 500,200. The bench is free space left of the picture and above the table.
    const QRect table(160, 480, 480, 110);
    const QRect bench(0, 60, 360, 380);
    const QRect picture(380, 120, 240, 160);
    // A piece may lie with either side up, so the back is tried when the front is not found. The
    // lambda returns a value, which rules out ASSERT_TRUE, so a failure is recorded and a null
    // point returned.
    const auto locate = [&](int quarter, QRect within) {
        std::optional<QPoint> found;
        EXPECT_TRUE(game.awaitPicture([&](const QImage& seen) {
            found = find(seen, kFronts[quarter], within);
            return found || (found = find(seen, kBacks[quarter], within));
        }));
        return found.value_or(QPoint());
    };
    locate(0, table);
    game.keepPicture("patchwork-table");
    // The wait for quarter 0 on the table comes first, so that the picture is taken once the
    // pieces have been dealt.
    const QImage empty = game.picture().copy(picture);
    pressButton(1);
    ASSERT_TRUE(game.awaitPicture([&](const QImage& seen) { return seen.copy(picture) != empty; }));
    pressButton(0);
    ASSERT_TRUE(game.awaitOption("placed", "1"));
    // The white disc belongs to the hint. It has to be gone before the loop looks at which quarter
    // was filled.
    ASSERT_TRUE(game.awaitPicture([](const QImage& seen) { return !find(seen, Qt::white); }));
    // The hint has placed one piece, so the count starts at 1 and that quarter is skipped. If it
    // was quarter 3, the count reaches 4 after quarter 2, and the loop must end there because the
    // next screen replaces the table.
    for (int quarter = 0, placed = 1; quarter < 4 && placed < 4; ++quarter) {
        if (find(game.picture(), kFronts[quarter], picture))
            continue;
        const QPoint cell = locate(quarter, table);
        const QPoint rest(150, 200);
        game.drag({cell, cell - QPoint(0, 48), {300, 330}, rest});
        QPoint at = rest + QPoint(0, 24);
        // A window of 12 by 12 gives find 36 samples, well above its least number, and shows that
        // the piece has arrived under this point.
        locate(quarter, QRect(at, QSize(12, 12)));
        // No front colour on the bench means that the back is up, and a click turns the piece
        // over.
        if (!find(game.picture(), kFronts[quarter], bench))
            game.click(at);
        ASSERT_TRUE(await(kFronts[quarter], QRect(at, QSize(12, 12))));
        game.keepPicture("patchwork-playing");
        // The pointer ends in the middle of the quarter's place, which is 560,240 for quarter 3.
        game.drag({at, {300, 200}, picture.topLeft() + QPoint(60 + quarter % 2 * 120, 40 + quarter / 2 * 80)});
        ASSERT_TRUE(game.awaitOption("placed", QString::number(++placed)));
    }
    // Only the second screen has a white disc here, so this waits for the change of screen.
    ASSERT_TRUE(game.awaitColour({400, 30}, Qt::white));
    game.keepPicture("patchwork-children");
    for (const int disc : {0, 1}) {
        const std::optional<QPoint> at = await(kFronts[disc]);
        ASSERT_TRUE(at);
        // The children start away from their places. Red belongs at 200,350 and green at 600,350.
        game.drag({*at, {200 + 400 * disc, 350}});
    }
    EXPECT_TRUE(game.awaitOption("won", "1"));
    EXPECT_TRUE(game.quit());
}

TEST_F(Puzzles, TheMoverGoesRoundAWallToTheExitAndAnotherTimeIsCaughtBehindIt) {
    // The wall covers x 380 to 419 from the top down to y 399, so the only way round is below it.
    // The same rectangle is painted in the visible image and in the mask.
    const QRect wall(380, 0, 40, 400);
    project.addImage(1,
                     painted({800, 600},
                             [&](QPainter& painter) {
                                 painter.fillRect(0, 0, 800, 600, Qt::darkGreen);
                                 painter.fillRect(wall, Qt::black);
                             }),
                     QPoint());
    project.addImage(2, painted({800, 600}, [&](QPainter& painter) { painter.fillRect(wall, Qt::black); }), QPoint());
    project.addHitMask(2);
    project.addImage(3, GameProject::disc(24, Qt::yellow));
    project.addImage(4, GameProject::disc(24, Qt::red));
    const QString maze =
        R"(<obj id="%1" type="labyrinth" res="1" msk="2" mover="3" start_x="100" start_y="100" exit_x="640" exit_y="100">%2</obj>)";
    // Button 2 is written by hand because it changes the screen, but it stands at place 0, so
    // pressButton(0) reaches it.
    project.addScreen(maze.arg(1).arg(R"(<sst obj="10" st="count"/>)") + GameProject::tally(10, "out") +
                      QString(R"(<obj id="2" type="button" res="%1" x="50" y="30" scr="%2"/>)")
                          .arg(kButtonImage)
                          .arg(GameProject::kFirstScreenId + 1));
    project.addScreen(maze.arg(20).arg(R"(<fst obj="21" st="count"/><fst obj="20" st="init"/>
        <chaser ch_res="4" ch_start_x="250" ch_start_y="360" ch_r="290" ch_vel="50"/>)") +
                      GameProject::tally(21, "caught"));
    ASSERT_TRUE(play());
    ASSERT_TRUE(game.awaitColour({100, 100}, Qt::yellow));
    game.drag({{100, 100}, {400, 100}, {700, 100}});
    // The mover has a radius of 12 and cannot get its middle much beyond x 368. The area ends
    // where the wall begins.
    const std::optional<QPoint> stopped = await(Qt::yellow, {340, 80, 40, 40});
    ASSERT_TRUE(stopped) << "the wall stops it";
    // The drag has to start on the mover, so it begins where the mover was found. It then passes
    // below the wall at y 480 and rises to the exit.
    game.drag({*stopped, {stopped->x(), 290}, {stopped->x(), 480}, {640, 480}, {640, 290}, {640, 100}});
    EXPECT_TRUE(game.awaitOption("out", "1"));
    pressButton(0);
    ASSERT_TRUE(game.awaitColour({250, 360}, Qt::red));
    // This way ends at 510,300, past the wall but short of the exit at 640,100.
    game.drag({{100, 100}, {100, 290}, {100, 480}, {300, 480}, {510, 480}, {510, 300}});
    game.keepPicture("labyrinth");
    EXPECT_TRUE(game.awaitOption("caught", "1"));
    EXPECT_TRUE(game.quit());
}

TEST_F(Puzzles, ANumberGridFromALevelFileIsWonAfterUndoAndAMix) {
    project.addImage(1, GameProject::box({90, 90}, Qt::white));
    project.addFile("grids.xml", R"(<levels><level id="3" cols="5" rows="4"><field>1111* 11111 11111 11111</field>
        <rules><rule id="0" field_busy="10" game_add_bad="0"/></rules></level></levels>)");
    project.addScreen(
        R"(<obj id="1" type="digitz" x="100" y="100" cell_res="1" levelFile="grids.xml" levelID="3" num_needed_2048="4"
        number_speed="3000" font_size="50" font_color="ff0000ff"><game_value_reached_state obj="10" st="count"/></obj>)" +
        button(0, 1, "undo") + button(1, 1, "mix") + GameProject::tally(10, "won"));
    ASSERT_TRUE(play());
    // Cells are numbered row by row, five to a row. Cell 7 is column 2 of row 1, with its middle
    // at 325,235.
    const auto centre = [](int cell) { return QPoint(145 + cell % 5 * 90, 145 + cell / 5 * 90); };
    // The cells come out in rising order, so two boards can be compared with ==.
    const auto digits = [&](const QImage& seen) {
        QList<int> cells;
        for (int cell = 0; cell < 20; ++cell) {
            if (find(seen, Qt::blue, QRect(centre(cell) - QPoint(40, 40), QSize(80, 80))))
                cells << cell;
        }
        return cells;
    };
    const auto distance = [&](int one, int other) { return (centre(one) - centre(other)).manhattanLength() / 90; };
    // Sends the first digit to the first free cell which is the wanted number of steps from the
    // second, so it needs at least two cells. Cell 4 is left out because the field marks it with a
    // star. With digits in 6 and 13 and a distance of 1, the goal is cell 8. If nothing fits, the
    // search ends at cell 19.
    const auto send = [&](const QList<int>& cells, int wanted) {
        int goal = 0;
        while (goal < 19 && (goal == 4 || cells.contains(goal) || distance(goal, cells[1]) != wanted))
            ++goal;
        game.click(centre(cells[0]));
        game.click(centre(goal));
    };
    QList<int> start;
    ASSERT_TRUE(game.awaitPicture([&](const QImage& seen) { return (start = digits(seen)).size() == 2; }));
    game.keepPicture("digitz");
    // A distance of 3 keeps the two digits apart, so this turn does not join them and can be
    // undone.
    send(start, 3);
    ASSERT_TRUE(game.awaitPicture([&](const QImage& seen) { return digits(seen) != start; }));
    // On a slow machine a request may come too early for the end of the turn.
    ASSERT_TRUE(
        game.awaitPicture([&](const QImage& seen) { return digits(seen) == start || (pressButton(0), false); }));
    // A mix may join the two and win, and the new digit may then make the board look as before.
    ASSERT_TRUE(game.awaitPicture([&](const QImage& seen) {
        // The button is pressed only while neither sign has shown, and the comma expression yields
        // false so that the wait goes on.
        return digits(seen) != start || !game.option("won").isEmpty() || (pressButton(1), false);
    }));
    EXPECT_TRUE(game.awaitPicture([&](const QImage& seen) {
        // Pictures with any other number of digits, such as during a move, are passed over.
        // Otherwise the digits are sent side by side again with each picture until the game is
        // won.
        if (const QList<int> cells = digits(seen); cells.size() == 2)
            send(cells, 1);
        return !game.option("won").isEmpty();
    }));
    EXPECT_TRUE(game.quit());
}

TEST_F(Puzzles, PipesFromALevelFileAreSolvedByMouseAndBySkip) {
    const auto piece = [](const QList<QRect>& bars, const QColor& colour) {
        return painted({80, 80}, [&](QPainter& painter) {
            for (const QRect& bar : bars)
                painter.fillRect(bar, colour);
        });
    };
    // Both shapes cover the middle of their tile, at 40,40, however they are turned, so the colour
    // there tells whether a piece is lit.
    const QList<QRect> straight{{30, 0, 20, 80}};
    const QList<QRect> corner{{30, 30, 20, 50}, {30, 30, 50, 20}};
    project.addFrames(1, {GameProject::box({80, 80}, Qt::black), piece(straight, Qt::gray), piece(corner, Qt::gray)});
    project.addImage(2, piece(straight, Qt::cyan));
    project.addImage(3, piece(corner, Qt::cyan));
    project.addFile("pipes.xml", R"(<levels><level id="2" field="1,1 2,1 0,0 1,0" fixed="0,0 1,0 3,1"/></levels>)");
    const QString pipes =
        R"(<obj id="%1" type="pipes" x="%2" y="200" res="1" light1="2" light2="3" levels_file="pipes.xml" level_id="2"
        free="1" en_e="3" ex_x="1" ex_y="1" ex_e="2" rott="100"><nst obj="10" st="count"/></obj>)";
    // Both puzzles count into the same tally, so the skipped second one raises "solved" to 2.
    project.addScreen(pipes.arg(1).arg(150) + pipes.arg(2).arg(550) + button(0, 2, "skip") +
                      GameProject::tally(10, "solved"));
    ASSERT_TRUE(play());
    // The pieces are clicked in the order in which the pipe runs. Each is still grey when its turn
    // comes, and a single click joins it to the lit part.
    for (const QPoint node : {QPoint(150, 200), {230, 200}, {230, 280}}) {
        ASSERT_TRUE(game.awaitColour(node, Qt::gray));
        game.click(node);
        ASSERT_TRUE(game.awaitColour(node, Qt::cyan));
    }
    EXPECT_TRUE(game.awaitOption("solved", "1"));
    game.keepPicture("pipes");
    pressButton(0);
    // This is the last piece of the second puzzle, 80 right of and 80 below its first at 550,200.
    EXPECT_TRUE(game.awaitColour({630, 280}, Qt::cyan));
    EXPECT_TRUE(game.awaitOption("solved", "2"));
    EXPECT_TRUE(game.quit());
}

} // namespace

} // namespace tessarine::test
