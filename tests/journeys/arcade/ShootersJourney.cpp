/*
 * Plays two bubble shooters by sight until they are won. Shooter works out once where cells, gun
 * and next bubble lie, then for each shot takes one picture, reads the colours, follows straight
 * flights at different angles and clicks towards the one that joins the largest group of the
 * loaded colour. Shooters::play repeats this, and begins a lost game again.
 */
#include "tests/journeys/arcade/Arcade.h"

#include <cmath>

namespace tessarine::test {
namespace {

constexpr int kColours = 4;
/// Right of the star on a bubble that has one.
constexpr QPoint kSpot(16, 10);

/// Reads a field of bubbles off the screen and shoots straight at the best group.
class Shooter {
public:
    // The corner is that of the field on the screen. The cells are stored row by row, odd rows
    // shifted by a radius; landing relies on the first ten being the top row.
    Shooter(PlayedGame& game, const viewer::GData& params, QPoint corner) : m_game(game) {
        const int radius = params.getInt("br");
        m_pitch = params.getInt("bw");
        const QPoint first = corner + QPoint(params.getInt("offx") + radius, params.getInt("offy") + radius);
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column)
                m_cells << first + QPoint(m_pitch * column + radius * (row % 2), params.getInt("bh") * row);
        }
        m_gun = corner + QPoint(params.getInt("offx") + (kColumns * m_pitch + radius) / 2, params.getInt("fby"));
        m_next = m_gun + QPoint(0, params.getInt("fdy"));
        for (int colour = 1; colour <= kColours; ++colour) {
            const QImage bubble = Arcade::art(QString("boards/bubble/%1.png").arg(colour));
            m_looks << bubble.pixelColor(QPoint(bubble.width(), bubble.height()) / 2 + kSpot);
        }
    }

    void shoot() {
        QList<QPoint> bubbles;
        QList<int> colours;
        const QImage shown = m_game.picture();
        const int loaded = colourAt(shown, m_gun);
        // Without a known colour both in the gun and behind it there is no shot; play simply calls
        // again.
        if (loaded < 0 || colourAt(shown, m_next) < 0)
            return;
        for (const QPoint cell : m_cells) {
            if (const int colour = colourAt(shown, cell); colour >= 0) {
                bubbles << cell;
                colours << colour;
            }
        }
        QPoint best;
        // This is also what groupAt returns for a flight that meets a wall, so such a flight is
        // not chosen, while one that lands beside no match (0) can be. Among equals the first
        // stays.
        int most = -1;
        for (int degrees = 20; degrees <= 160; ++degrees) {
            const double angle = degrees * M_PI / 180;
            const QPointF way(std::cos(angle), -std::sin(angle));
            if (const int size = groupAt(landing(bubbles, way), bubbles, colours, loaded); size > most) {
                most = size;
                best = m_gun + (way * 150).toPoint();
            }
        }
        m_game.click(best);
    }

private:
    static constexpr int kColumns = 10;
    static constexpr int kRows = 10;

    int colourAt(const QImage& shown, QPoint centre) const {
        for (int colour = 0; colour < m_looks.size(); ++colour) {
            if (PlayedGame::isNear(shown.pixelColor(centre + kSpot), m_looks[colour]))
                return colour;
        }
        return -1;
    }

    [[nodiscard]] double distance(QPointF a, QPointF b) const { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

    /// Nowhere for a shot that meets a wall.
    QPointF landing(const QList<QPoint>& bubbles, QPointF way) const {
        // Follows the flight in steps of 3 pixels until it reaches the top row's height or comes
        // within 0.9 of a pitch of a bubble: 36 pixels at a pitch of 40.
        QPointF place = m_gun;
        while (place.x() > m_cells.first().x() && place.x() < m_cells[kColumns - 1].x() + m_pitch / 2.0) {
            place += 3 * way;
            if (place.y() <= m_cells.first().y() ||
                std::ranges::any_of(bubbles, [&](QPoint each) { return distance(each, place) < 0.9 * m_pitch; }))
                return place;
        }
        return {};
    }

    /// How many bubbles of that colour hang together at a place.
    int groupAt(QPointF place, const QList<QPoint>& bubbles, const QList<int>& colours, int colour) const {
        if (place.isNull())
            return -1;
        // The landing place opens the group and is taken off at the end. The list grows while it
        // is walked, so bubbles reached through others count too. At a pitch of 40, less than 48
        // pixels apart counts as touching.
        QList<QPointF> group{place};
        for (int member = 0; member < group.size(); ++member) {
            for (int each = 0; each < bubbles.size(); ++each) {
                if (colours[each] == colour && !group.contains(bubbles[each]) &&
                    distance(group[member], bubbles[each]) < 1.2 * m_pitch)
                    group << bubbles[each];
            }
        }
        return static_cast<int>(group.size()) - 1;
    }

    PlayedGame& m_game;
    QList<QPoint> m_cells;
    QPoint m_gun;
    QPoint m_next;
    int m_pitch = 0;
    QList<QColor> m_looks;
};

struct Shooters : Arcade {
    // Each round of waitUntil first looks whether the game is won, then makes at most one shot or
    // one new start.
    [[nodiscard]] bool play(Shooter shooter) const {
        return waitUntil(
            [&] {
                if (isWon())
                    return true;
                // The colours may be against him.
                isLost() ? playAgain() : shooter.shoot();
                return false;
            },
            kPlayingMs);
    }
};

TEST_F(Shooters, BubblesIsWonWhenAllArePopped) {
    ASSERT_TRUE(open(Bubbles));
    const viewer::GDataPtr params = objectNamed("bubble_game");
    // The object's place lies px and py inside the field, so they are taken off to get the corner.
    EXPECT_TRUE(play({game, *params, placeOf(*params) - QPoint(params->getInt("px"), params->getInt("py"))}));
    game.keepPicture("bubbles-won");
}

TEST_F(Shooters, TheStarsAreCaughtBeforeTheShotsRunOut) {
    ASSERT_TRUE(open(StarCatcher));
    const viewer::GDataPtr params = objectNamed("star_game");
    EXPECT_TRUE(play({game, *params, placeOf(*params)}));
    game.keepPicture("stars-won");
}

} // namespace
} // namespace tessarine::test
