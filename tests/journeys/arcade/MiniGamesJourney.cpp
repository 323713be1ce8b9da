/*
 * Plays six mini games to a win, with nothing but pictures of the screen to go by. `play` is the
 * common loop: it takes a picture, stops at a win, restarts after a loss and otherwise lets the
 * test's lambda make one move. The lambdas keep what they need between pictures in captured
 * variables, such as the last sight of a bubble or the cards seen so far. `shows` recognizes
 * pieces by their art, and the fixture supplies the places from the layout.
 */
#include "tests/journeys/arcade/Arcade.h"

#include <QElapsedTimer>

namespace tessarine::test {
namespace {

QImage drawn(const QString& name) {
    return Arcade::art("minigames/" + name + ".png");
}

/// Whether the screen shows a picture at a place. Where the picture is not solid, anything may shine through.
bool shows(const QImage& screen, QPoint corner, const QImage& picture) {
    // Samples a grid instead of each pixel: a picture of 64 by 64 is compared at 9, 18 and so on
    // to 63, at most 49 points. Row 0 and column 0 are left out.
    constexpr int kStep = 9;
    for (int y = kStep; y < picture.height(); y += kStep) {
        for (int x = kStep; x < picture.width(); x += kStep) {
            const QColor wanted = picture.pixelColor(x, y);
            if (wanted.alpha() == 255 && !PlayedGame::isNear(screen.pixelColor(corner + QPoint(x, y)), wanted))
                return false;
        }
    }
    return true;
}

struct MiniGames : Arcade {
    /// Moves until the game is won. A lost one begins anew.
    [[nodiscard]] bool play(const std::function<void(const QImage&)>& move) const {
        // A move never ends the loop by itself; its effect is judged on the next picture. The
        // banners are checked first, so no move is made while one of them is shown.
        return waitUntil(
            [&] {
                const QImage shown = game.picture();
                if (showsWin(shown))
                    return true;
                if (showsLoss(shown))
                    playAgain();
                else
                    move(shown);
                return false;
            },
            kPlayingMs);
    }
};

TEST_F(MiniGames, SoapBubblesOfOneKindInARowReachTheTarget) {
    ASSERT_TRUE(open(SoapBubbles));
    const viewer::GDataPtr params = objectNamed("soap_field");
    // The place of this object is the field's upper left corner, not its middle as for the cards
    // and the jigsaw.
    const QRect field(placeOf(*params), QSize(params->getInt("w"), params->getInt("h")));
    QList<QColor> kinds;
    for (const char* name : {"heart", "star", "flower", "drop"})
        kinds << drawn(QString("bubbles/") + name).pixelColor(50, 86);
    struct Sight {
        QPointF place;
        qint64 time;
    };
    // The last sight of the bubble, from which its speed is worked out. Empty means that the next
    // sight can't lead to a tap yet.
    std::optional<Sight> before;
    qint64 reaction = 0;
    QElapsedTimer clock;
    clock.start();
    EXPECT_TRUE(play([&](const QImage& shown) {
        const qint64 now = clock.elapsed();
        // The first bubble of the kind.
        constexpr int kLargest = 90;
        // Starts as the whole field and shrinks at the first hit, so that other bubbles of the
        // kind don't spoil the average. As rows are scanned downwards, that hit is at the top:
        // (300, 200) leaves x from 255 to 344 and y from 200 to 289.
        QRect around = field;
        QPoint sum;
        int count = 0;
        for (int y = field.top(); y < field.bottom(); y += 4) {
            for (int x = field.left(); x < field.right(); x += 4) {
                if (!around.contains(x, y) || !PlayedGame::isNear(shown.pixelColor(x, y), kinds.first()))
                    continue;
                if (count++ == 0)
                    around = QRect(x - kLargest / 2, y, kLargest, kLargest);
                sum += QPoint(x, y);
            }
        }
        // The kind stays first as long as one of its bubbles is seen, which keeps the taps in a
        // row. Once none is left, it goes to the end and the next picture is searched for the
        // following kind.
        if (count == 0) {
            kinds.move(0, kinds.size() - 1);
            return before.reset();
        }
        // It flies on until the tap comes, and a tap beside it would cost time.
        const Sight seen{QPointF(sum) / count, now};
        const std::optional<Sight> last = std::exchange(before, seen);
        const QPointF way = last ? seen.place - last->place : QPointF();
        // Without an earlier sight there is no speed, and a jump of more than 90 pixels means that
        // another bubble has become the first. The new sight is already stored, so the next
        // picture can measure from it.
        if (!last || way.manhattanLength() > kLargest)
            return;
        // Aims where the bubble will be after the time that the previous tap took. If it moved 12
        // pixels in 200 ms and the reaction was 100 ms, the tap goes 6 pixels ahead. The lower
        // limit of 1 avoids a division by zero.
        const QPoint aim = (seen.place + way * reaction / std::max<qint64>(now - last->time, 1)).toPoint();
        // Beside the field is the button that leaves the game.
        if (field.contains(aim))
            game.click(aim);
        // Covers the search and the tap of this round; it is 0 for the first tap, which goes to
        // the place just seen.
        reaction = clock.elapsed() - now;
        // The next tap needs two new sights, because the bubble that was aimed at may be gone.
        before.reset();
    }));
    game.keepPicture("bubbles-won");
}

TEST_F(MiniGames, TilesAreDoubledUpToTheTarget) {
    ASSERT_TRUE(open(Doubles));
    const QPoint middle = placeOf(*objectNamed("tile_board")) + QPoint(170, 170);
    // Swept in turn as left, down, right and up, without a look at the tiles. The used way moves
    // to the end, so a blocked direction costs one turn only.
    QList<QPoint> ways{{-90, 0}, {0, 90}, {90, 0}, {0, -90}};
    EXPECT_TRUE(play([&](const QImage&) {
        game.sweep({middle, middle + ways.first()});
        ways.move(0, ways.size() - 1);
    }));
    game.keepPicture("doubles-won");
}

/// A gem slider's board as the player sees it, and what shots would do to it.
class Gems {
public:
    // The board is 7 by 6 cells of 64 pixels, so its corner lies 224 to the left of the middle and
    // 192 above it.
    Gems(const QImage& shown, QPoint middle) : m_corner(middle - QPoint(kCols * kSide, kRows * kSide) / 2) {
        static const QList<QImage> kLooks = [] {
            QList<QImage> looks;
            // The order carries meaning: 0 to 3 are the gems, 4 is the stone, and the chained gems
            // from 5 repeat the order of the plain ones, so that 5 % 5 is ruby again. A look may
            // not be inserted without adapting `kStone` and `kFirstChained`.
            for (const char* name : {"ruby", "amber", "emerald", "sapphire", "stone", "ruby_chained", "amber_chained",
                                     "emerald_chained", "sapphire_chained", "bomb", "tile", "bolt"})
                looks << drawn(QString("slider/") + name);
            return looks;
        }();
        // Goes one slot beyond the board on each side, where the gems to be shot wait. That makes
        // 9 by 8 entries, in the order that `indexOf` counts on: the cell (0, 0) is entry 10.
        for (int row = -1; row <= kRows; ++row) {
            for (int col = -1; col <= kCols; ++col) {
                int kind = kLooks.size() - 1;
                // If no look matches, the search ends at -1, which is `kNone`: a cell without a
                // recognized piece counts as free.
                while (kind >= 0 && !shows(shown, cornerOf({col, row}), kLooks[kind]))
                    --kind;
                m_kinds << kind;
            }
        }
    }

    /// Where to click for the shot that makes the largest group.
    [[nodiscard]] QPoint bestShot() const {
        QPoint best;
        int largest = -1;
        for (const QPoint way : {QPoint(0, 1), {0, -1}, {1, 0}, {-1, 0}}) {
            for (int index = 0; index < kCols * kRows; ++index) {
                const QPoint entry(index % kCols, index / kCols);
                // Only a cell whose neighbour against the way lies outside the board can be
                // entered. The shot is tried on a copy, since `shoot` moves the gems about.
                const int size = isOnBoard(entry - way) ? -1 : Gems(*this).shoot(entry, way);
                // Strictly larger, so the first of equal shots wins. Impossible ones return -1 and
                // never replace `best`.
                if (size > largest) {
                    largest = size;
                    best = cornerOf(entry - way) + QPoint(kSide, kSide) / 2;
                }
            }
        }
        return best;
    }

private:
    static constexpr int kCols = 7;
    static constexpr int kRows = 6;
    static constexpr int kSide = 64;
    static constexpr int kNone = -1;
    static constexpr int kStone = 4;
    static constexpr int kFirstChained = 5;

    [[nodiscard]] QPoint cornerOf(QPoint cell) const { return m_corner + cell * kSide; }
    [[nodiscard]] static bool isOnBoard(QPoint cell) { return QRect(0, 0, kCols, kRows).contains(cell); }
    [[nodiscard]] static int indexOf(QPoint cell) { return (cell.y() + 1) * (kCols + 2) + cell.x() + 1; }
    [[nodiscard]] bool isFree(QPoint cell) const { return isOnBoard(cell) && m_kinds[indexOf(cell)] == kNone; }

    QPoint slide(QPoint from, QPoint way) {
        QPoint to = from;
        while (isFree(to + way))
            to += way;
        // The target is free or the start itself, so swapping leaves a free cell behind, and does
        // nothing for a gem that can't move.
        m_kinds.swapItemsAt(indexOf(from), indexOf(to));
        return to;
    }

    /// The size of the group that the gem joins; -1 without a shot.
    int shoot(QPoint entry, QPoint way) {
        const int kind = m_kinds[indexOf(entry - way)];
        if (kind == kNone || !isFree(entry))
            return -1;
        // The slot outside keeps its gem. That does no harm, because the copy is dropped after one
        // shot and the group counts only cells on the board.
        m_kinds[indexOf(entry)] = kind;
        QPoint stop = slide(entry, way);
        const QPoint next = stop + way;
        // A stone that is hit takes the gem's kind and may join the group. A plain gem is pushed
        // on, and the shot one follows: stopped in column 2 before a gem in column 3, with 4 to 6
        // free, they end in 5 and 6. Other pieces stay where they are.
        if (isOnBoard(next) && m_kinds[indexOf(next)] == kStone) {
            m_kinds[indexOf(next)] = kind;
        } else if (isOnBoard(next) && m_kinds[indexOf(next)] < kStone) {
            slide(next, way);
            stop = slide(stop, way);
        }
        QList<QPoint> group{stop};
        // The list grows while it is walked, so it must be read by index. `contains` keeps a cell
        // from being added twice, which also ends the search.
        for (int member = 0; member < group.size(); ++member) {
            for (const QPoint step : {QPoint(0, 1), {0, -1}, {1, 0}, {-1, 0}}) {
                const QPoint beside = group[member] + step;
                if (isOnBoard(beside) && m_kinds[indexOf(beside)] % kFirstChained == kind && !group.contains(beside))
                    group << beside;
            }
        }
        return static_cast<int>(group.size());
    }

    QPoint m_corner;
    /// Row by row, with the slots around the board.
    QList<int> m_kinds;
};

TEST_F(MiniGames, GemsAreShotUntilTheBoardIsEmpty) {
    ASSERT_TRUE(open(GemSlider));
    const QPoint middle = placeOf(*objectNamed("gem_tray"));
    QImage last;
    EXPECT_TRUE(play([&](const QImage& shown) {
        // Nothing is told apart while it moves.
        if (std::exchange(last, shown) == shown)
            game.click(Gems(shown, middle).bestShot());
    }));
    game.keepPicture("gems-won");
}

TEST_F(MiniGames, MemoIsWonFromMemory) {
    ASSERT_TRUE(open(Memo));
    const viewer::GDataPtr params = objectNamed("memo_cards");
    const QImage back = drawn("memo/back");
    const QPoint pitch(back.width() + params->getInt("indentX"), back.height() + params->getInt("indentY"));
    const int cols = params->getInt("cols");
    const int rows = params->getInt("rows");
    // The layout gives the middle of the cards, so half of the grid is taken off to reach the
    // corner of card 0.
    const QPoint first = placeOf(*params) - QPoint(pitch.x() * cols, pitch.y() * rows) / 2;
    QList<QImage> faces;
    // Each face lies on two cards, hence half as many faces as cards.
    for (int face = 0; face < cols * rows / 2; ++face)
        faces << drawn(QString("memo/faces/faces_%1").arg(face));

    const auto cornerOf = [&](int card) { return first + QPoint(card % cols * pitch.x(), card / cols * pitch.y()); };
    /// -1 for a card that lies face down or is turning.
    const auto faceOf = [&](const QImage& shown, int card) {
        int face = faces.size() - 1;
        while (face >= 0 && !shows(shown, cornerOf(card), faces[face]))
            --face;
        return face;
    };
    // What the player remembers, also from the look at all cards before the game.
    QMap<int, int> remembered;
    EXPECT_TRUE(play([&](const QImage& shown) {
        QList<int> closed;
        QMap<int, int> openCards;
        for (int card = 0; card < cols * rows; ++card) {
            const int face = faceOf(shown, card);
            if (face < 0) {
                closed << card;
            } else {
                // Written at each sight, so a later look replaces what was remembered for that
                // card.
                remembered[card] = face;
                ++openCards[face];
            }
        }
        // The partner of an open card comes first, and then a card that nobody has seen.
        const int alone = openCards.key(1, -1);
        const auto rank = [&](int card) {
            // 0 is the known partner of the open card, 1 a card not seen yet, 2 a known card that
            // doesn't fit. The open card itself can't be chosen, as only closed ones are ranked.
            return !remembered.contains(card) ? 1 : (alone >= 0 && remembered[card] == alone ? 0 : 2);
        };
        // `std::ranges::min` needs at least one element. Among equal ranks it takes the first, so
        // unseen cards are turned in order.
        if (!closed.isEmpty())
            game.click(cornerOf(std::ranges::min(closed, {}, rank)) + QPoint(50, 50));
    }));
    game.keepPicture("memo-won");
}

TEST_F(MiniGames, ThePiecesOfTheJigsawAreDraggedHome) {
    ASSERT_TRUE(open(Jigsaw));
    const QImage picture = drawn("jigsaw/balloons");
    const viewer::GDataPtr params = objectNamed("jigsaw_pieces");
    const QPoint corner = placeOf(*params) - QPoint(picture.width(), picture.height()) / 2;
    const int cols = params->getInt("cols");
    const int count = cols * params->getInt("rows");
    // The pieces are square, so one length serves for both directions.
    const int side = picture.width() / cols;
    const auto cornerOf = [&](int slot) { return QPoint(slot % cols, slot / cols) * side; };
    // Not the rim, where the misplaced pieces have a frame.
    constexpr QPoint kInset(15, 15);
    const auto holds = [&](const QImage& shown, int slot, int piece) {
        // 15 pixels are left out at each rim, hence 30 less in width and height. `slot` is where
        // to look on the screen, `piece` which part of the picture is expected there.
        return shows(shown, corner + cornerOf(slot) + kInset,
                     picture.copy(QRect(cornerOf(piece) + kInset, QSize(side, side) - QSize(30, 30))));
    };
    EXPECT_TRUE(play([&](const QImage& shown) {
        // The first slot that doesn't show its own piece. The slots before it are right, so its
        // piece is looked for only behind it.
        int home = 0;
        while (home < count && holds(shown, home, home))
            ++home;
        for (int slot = home + 1; slot < count; ++slot) {
            // One drag per picture. If the piece isn't recognized anywhere, for instance while it
            // moves, nothing is done and the next picture is tried.
            if (holds(shown, slot, home)) {
                const QPoint middle = corner + QPoint(side, side) / 2;
                return game.sweep({middle + cornerOf(slot), middle + cornerOf(home)});
            }
        }
    }));
    game.keepPicture("jigsaw-won");
}

TEST_F(MiniGames, AnExchangeAndHintsRestoreTheSaying) {
    ASSERT_TRUE(open(Words));
    const viewer::GDataPtr params = objectNamed("saying_letters");
    const QPoint hint = placeOf(*objectNamed("words_hint"));
    // The longest of the three words has eight letters, of which the second can be moved. So can that of the third.
    constexpr int kLetters = 8;
    const int side = params->getInt("w") / kLetters;
    // One and a half letters from the left edge is the middle of the second one. With a width of
    // 480, a letter has 60 and the place is 90 - 240 = -150 from the middle.
    const QPoint second = placeOf(*params) + QPoint(side * 3 / 2 - params->getInt("w") / 2, 0);
    // The rows lie one letter apart: the first click goes to the row above the object's place, the
    // second to the row below it, in the same column.
    game.click(second - QPoint(0, side));
    game.click(second + QPoint(0, side));
    game.keepPicture("words");
    // The picture isn't looked at; the hint is clicked once per round until the banner shows.
    EXPECT_TRUE(play([&](const QImage&) { game.click(hint); }));
    game.keepPicture("words-won");
}

} // namespace
} // namespace tessarine::test
