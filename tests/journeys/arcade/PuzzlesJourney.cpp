/*
 * Plays six puzzles through their window with drags, sweeps and clicks, and waits for each to be
 * won. Object attributes such as cell counts and offsets are turned into points on the screen. The
 * moves come from a solution in the game's data for the boxes and pipes, from a fixed route in the
 * labyrinth, and from the screen itself for the patches and numbers. Where pieces move, awaitRest
 * holds back the next move until the picture stands still.
 */
#include "tests/journeys/arcade/Arcade.h"
#include "tests/support/files/TestFolders.h"

#include <QRegularExpression>

namespace tessarine::test {
namespace {

/// Enough where a game that was still moving is only looked at again.
constexpr int kGlance = 2;

struct PuzzleGames : Arcade {
    /// Waits until nothing has moved for a moment.
    QImage awaitRest(int looks = 6) const {
        // The first look is compared with a null image and counts as a change. Six looks thus need
        // seven equal pictures in a row, and one differing picture starts the count again.
        QImage last;
        int same = 0;
        return game.display.awaitPicture(game.window(), [&](const QImage& seen) {
            same = std::exchange(last, seen) == seen ? same + 1 : 0;
            return same == looks;
        });
    }
    static QList<int> numbers(const std::string& text) {
        QList<int> found;
        for (const QString& number : QString::fromStdString(text).split(QRegularExpression("\\D+"), Qt::SkipEmptyParts))
            found << number.toInt();
        return found;
    }
};

TEST_F(PuzzleGames, TheGiftBoxesAreClearedByTheirOwnSolution) {
    ASSERT_TRUE(open(GiftBoxes));
    const viewer::GDataPtr board = objectNamed("gift_board");
    const int size = board->getInt("field_w") / board->getInt("cols");
    const std::string layout = board->getStr("cell_layout");
    // The solution follows the first "||", four numbers a step: column and row of the box, then
    // column and row of the place it is dragged to. Without that mark substr would throw.
    const QList<int> steps = numbers(layout.substr(layout.find("||")));
    const auto centre = [&](int at) {
        return placeOf(*board) + QPoint(steps[at], steps[at + 1]) * size + QPoint(size, size) / 2;
    };
    for (int at = 0; at < steps.size(); at += 4) {
        awaitRest();
        // The drag ends a tenth beyond the target's centre: a way of 60 pixels becomes 60 * 11 /
        // 10 = 66.
        const QPoint way = centre(at + 2) - centre(at);
        game.drag({centre(at), centre(at) + way * 11 / 10});
        game.keepPicture(QString("boxes-%1").arg(at / 4));
    }
    EXPECT_TRUE(awaitWin());
}

TEST_F(PuzzleGames, TheHoneyGoesThroughTheLabyrinthToTheStall) {
    // The corners count in this many pixels from the start, negative y upwards: {4, -6} lies 320
    // pixels to the right and 480 above.
    constexpr int kPitch = 80;
    const QPoint corners[] = {{0, 0},  {1, 0},  {1, -1}, {3, -1}, {3, 0},  {6, 0},  {6, -1}, {4, -1},
                              {4, -2}, {5, -2}, {5, -3}, {3, -3}, {3, -4}, {4, -4}, {4, -6}};
    ASSERT_TRUE(open(Labyrinth));
    const viewer::GDataPtr garden = objectNamed("garden");
    const QPoint start = placeOf(*garden) + QPoint(garden->getInt("start_x"), garden->getInt("start_y"));
    const QPoint exit = placeOf(*garden) + QPoint(garden->getInt("exit_x"), garden->getInt("exit_y"));
    QList<QPoint> path;
    for (const QPoint corner : corners)
        path << start + corner * kPitch;
    path << exit;
    // A failed attempt starts the game afresh and returns false, so waitUntil sweeps the same path
    // again until kPlayingMs runs out.
    EXPECT_TRUE(waitUntil(
        [&] {
            constexpr int kPatienceMs = 10'000;
            awaitRest();
            // The bees catch whoever is slow.
            game.sweep(path);
            game.keepPicture("labyrinth");
            if (waitUntil([&] { return isWon(); }, kPatienceMs))
                return true;
            // A busy game sees fewer places of the pointer, and a corner that is cut ends at a hedge.
            playAgain();
            return false;
        },
        kPlayingMs));
    game.keepPicture("labyrinth-won");
}

/// The areas that a template's seams enclose.
QList<QRect> patchesOf(QImage seams) {
    // A box has to be at least 11 pixels wide to be kept; its height does not matter.
    constexpr int kLeast = 10;
    QList<QRect> patches;
    for (int y = 0; y < seams.height(); ++y) {
        for (int x = 0; x < seams.width(); ++x) {
            // A flood fill with its own stack, tried from each pixel. One that starts on a seam or
            // in an area already filled leaves the box null, with width 0, so an area is found
            // once.
            QList<QPoint> area{{x, y}};
            QRect box;
            while (!area.isEmpty()) {
                const QPoint at = area.takeLast();
                // The neighbours are pushed without a look at the borders, so valid() has to come
                // before pixel().
                if (!seams.valid(at) || qAlpha(seams.pixel(at)) != 0)
                    continue;
                seams.setPixel(at, ~0U);
                box |= QRect(at, QSize(1, 1));
                area << at + QPoint(1, 0) << at - QPoint(1, 0) << at + QPoint(0, 1) << at - QPoint(0, 1);
            }
            if (box.width() > kLeast)
                patches << box;
        }
    }
    return patches;
}

/// How little two pictures of one thing look alike, whatever their sizes.
int difference(const QImage& one, const QImage& other) {
    // Both pictures shrink to 24 pixels, so their sizes need not match. The sum runs from 0 for
    // equal ones to 24 * 3 * 255 = 18360.
    constexpr QSize kCoarse(6, 4);
    const QImage pictures[] = {one.scaled(kCoarse, Qt::IgnoreAspectRatio, Qt::SmoothTransformation),
                               other.scaled(kCoarse, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)};
    int sum = 0;
    for (int pixel = 0; pixel < kCoarse.width() * kCoarse.height(); ++pixel) {
        const QPoint at(pixel % kCoarse.width(), pixel / kCoarse.width());
        const QColor colours[] = {pictures[0].pixelColor(at), pictures[1].pixelColor(at)};
        sum += std::abs(colours[0].red() - colours[1].red()) + std::abs(colours[0].green() - colours[1].green()) +
               std::abs(colours[0].blue() - colours[1].blue());
    }
    return sum;
}

TEST_F(PuzzleGames, ThePatchesMakeThePicture) {
    ASSERT_TRUE(open(Patchwork));
    const QImage picture = art("puzzles/balloons.png");
    const QPoint corner = placeOf(*objectNamed("balloon_picture")) - picture.rect().center();
    const viewer::GDataPtr table = objectNamed("patches");
    const QSizeF cell(table->getFloat("w") / table->getInt("cols"), table->getFloat("h") / table->getInt("rows"));
    const QPoint first = placeOf(*table) + QPoint(qRound(cell.width() / 2), qRound(cell.height() / 2));
    QList<QRect> patches = patchesOf(art("puzzles/balloons_seams.png"));
    for (QImage seen = awaitRest(kGlance); !patches.isEmpty();) {
        // The patch is taken to fill its cell's height less 10 pixels. With a cell 110 high and a
        // patch 200 high the scale is 0.5, so the middle 100 pixels of the art are compared with
        // 50 on the screen. Taking the middle half keeps most of the seams and the table out of
        // it.
        const auto unlike = [&](const QRect& patch) {
            const double scale = (cell.height() - 10) / patch.height();
            QRect part(QPoint(), patch.size() / 2);
            part.moveCenter(patch.center());
            QRect shown(QPoint(), part.size() * scale);
            shown.moveCenter(first);
            return difference(picture.copy(part), seen.copy(shown));
        };
        const auto found = std::ranges::min_element(patches, {}, unlike);
        const QPoint home = corner + found->center();
        game.drag({first, home});
        const QImage before = std::exchange(seen, awaitRest(kGlance));
        const QRect inTable(first - QPoint(20, 20), QSize(40, 40));
        // A changed first cell means that the patch has left it. Otherwise the patch stays in the
        // list and the next turn tries again.
        if (seen.copy(inTable) != before.copy(inTable))
            patches.erase(found);
        if (patches.size() == 6)
            game.keepPicture("patchwork");
    }
    EXPECT_TRUE(awaitWin());
    game.keepPicture("patchwork-won");
}

TEST_F(PuzzleGames, NumbersAreMergedUpToTheGoal) {
    ASSERT_TRUE(open(NumberGrid));
    const viewer::GDataPtr grid = objectNamed("number_grid");
    const int cols = grid->getInt("cols");
    const int size = grid->getInt("w") / cols;
    QList<QPoint> cells;
    for (int cell = 0; cell < cols * grid->getInt("rows"); ++cell)
        cells << placeOf(*grid) + QPoint(cell % cols, cell / cols) * size + QPoint(size, size) / 2;
    // Looks for a number's font colour in 61 by 30 pixels around the cell's centre. The first
    // matching entry of the list counts, and 0 stands for a free cell.
    const auto valueAt = [&](const QImage& seen, QPoint cell) {
        for (const viewer::GDataPtr& entry : grid->findGroup("color_list")) {
            const QColor colour(QRgb(entry->getHex("item_font_color")));
            for (QPoint at(-30, -15); at.y() < 15; at = at.x() < 30 ? at + QPoint(1, 0) : QPoint(-30, at.y() + 1)) {
                if (PlayedGame::isNear(seen.pixelColor(cell + at), colour))
                    return entry->getInt("item_value");
            }
        }
        return 0;
    };
    const auto areNeighbours = [size](QPoint one, QPoint other) { return (one - other).manhattanLength() == size; };
    for (int turn = 0; !isWon() && turn < 100; ++turn) {
        const QImage seen = awaitRest(kGlance);
        QMap<int, QList<QPoint>> places;
        for (const QPoint cell : cells)
            places[valueAt(seen, cell)] << cell;
        const QList<QPoint> free = places.take(0);
        // The highest number that can go beside an equal one; else any, which brings new numbers.
        std::pair<QPoint, QPoint> move;
        for (const QList<QPoint>& equals : places) {
            for (const QPoint number : equals) {
                QList<QPoint> way{number};
                // The way grows while it is walked: free cells beside a reached one are appended,
                // until it holds the places the number can get to. Hence an index and no iterator.
                for (int step = 0; step < way.size(); ++step) {
                    for (const QPoint place : free) {
                        if (areNeighbours(place, way[step]) && !way.contains(place))
                            way << place;
                    }
                    const bool merges = std::ranges::any_of(
                        equals, [&](QPoint other) { return other != number && areNeighbours(other, way[step]); });
                    // Step 0 is the number's own cell and no move. A merging move replaces what
                    // was found before, and as QMap goes through its keys in ascending order, the
                    // highest number has the last word.
                    if (step > 0 && (merges || move.first.isNull()))
                        move = {number, way[step]};
                }
            }
        }
        game.click(move.first);
        game.click(move.second);
        if (turn == 3)
            game.keepPicture("numbers");
    }
    EXPECT_TRUE(awaitWin());
    game.keepPicture("numbers-won");
}

TEST_F(PuzzleGames, ThePipesAreTurnedToTheirSolution) {
    ASSERT_TRUE(open(Pipes));
    const viewer::GDataPtr pipes = objectNamed("water_pipes");
    viewer::GData levels;
    ASSERT_TRUE(levels.load(sourceFolder() / "samples/Arcade/pipes.xml"));
    const viewer::GDataPtr level = levels.findGroup("level").front();
    const QList<int> solution = numbers(level->getStr("field"));
    const QList<int> start = numbers(level->getStr("fixed"));
    const int size = art("puzzles/pipe/pipe_0.png").width();
    for (int round = 1; round < 4; ++round) {
        for (int piece = 0; 2 * piece < solution.size(); ++piece) {
            // Turns still missing, with 4 added so that the remainder is not negative: from 3 to 1
            // it is (4 + 1 - 3) % 4 = 2, which makes a click in rounds 1 and 2.
            const int turns = (4 + solution[2 * piece + 1] - start[2 * piece + 1]) % 4;
            if (turns >= round)
                game.click(placeOf(*pipes) +
                           QPoint(piece % pipes->getInt("cols"), piece / pipes->getInt("cols")) * size);
        }
        awaitRest();
        game.keepPicture(QString("pipes-%1").arg(round));
    }
    EXPECT_TRUE(awaitWin());
}

TEST_F(PuzzleGames, EveryChildOnTheIslandGetsItsIceCream) {
    ASSERT_TRUE(open(Island));
    const QImage wish = art("puzzles/wish.png");
    const QPoint spot(10, 24);
    for (const char* name : {"child_1", "child_2", "child_3", "child_4"}) {
        const viewer::GDataPtr child = objectNamed(name);
        const QPoint place = placeOf(*child);
        // The wish is centred on the child's place moved by char_ico_shift. With the child at
        // (300, 200), a shift of -60 and a picture of 40 by 40, whose centre is (19, 19), the spot
        // is at (291, 145).
        const QPoint onWish = place + QPoint(0, child->getInt("char_ico_shift")) + spot - wish.rect().center();
        ASSERT_TRUE(game.awaitColour(onWish, wish.pixelColor(spot)));
        game.click(place);
        game.keepPicture(QString("island-") + name);
        ASSERT_TRUE(game.awaitPicture([&](const QImage& seen) {
            return !PlayedGame::isNear(seen.pixelColor(onWish), wish.pixelColor(spot));
        })) << name;
    }
    EXPECT_TRUE(awaitWin());
}

} // namespace
} // namespace tessarine::test
