#pragma once

#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

namespace tessarine::test {

/// The pictures and texts of a small hidden-object game: a room with a red key, a green cup and a blue hat.
struct Attic : testing::Test {
    static constexpr QColor kWall{200, 170, 120};
    static constexpr QColor kPaper{250, 250, 235};
    static constexpr QColor kMarker{255, 0, 255};
    static constexpr QColor kColours[] = {{255, 0, 0}, {0, 200, 0}, {0, 0, 255}};
    /// In a scene that stands on the middle of the window.
    static constexpr QPoint kPlaces[] = {{200, 150}, {400, 300}, {620, 180}};
    static constexpr QPoint kBareWall{700, 400};
    static constexpr char kScene[] = R"(x="400" y="300" w="800" h="600" px="400" py="300" tmRecovery="300")";
    static constexpr char kRoom[] = R"(<obj id="%1" type="image" res="10" w="800" h="600"/>)";

    /// The things have the images 1 to 3, their icons 21 to 23. The room is 10, the paper 11 and the marker 12.
    Attic() {
        for (int n = 1; const char* word : {"key", "cup", "hat"}) {
            project.addImage(n, GameProject::disc(60, kColours[n - 1], word));
            project.addImage(20 + n, GameProject::box({50, 50}, kColours[n - 1]));
            project.addText(n, {word}, {20 + n, 24}, {1, 2});
            ++n;
        }
        project.addImage(24, GameProject::box({50, 50}, Qt::black, "found"));
        project.addImage(10, GameProject::box({800, 600}, kWall));
        project.addImage(11, GameProject::box({600, 70}, kPaper), QPoint());
        project.addImage(12, GameProject::disc(30, kMarker));
    }

    /// Hidden objects with the ids after that of their list, which are chosen in their order.
    [[nodiscard]] static QString things(int list, int count = 3) {
        QString all;
        for (int n = 1; n <= count; ++n) {
            const QPoint place = kPlaces[n - 1] - QPoint(400, 300);
            all +=
                QString(
                    R"(<obj id="%1" type="hidobj" lst="%2" res="%3" txtID="%3" kind="%3" w="60" h="60" x="%4" y="%5"/>)")
                    .arg(list + n)
                    .arg(list)
                    .arg(n)
                    .arg(place.x())
                    .arg(place.y());
        }
        return all;
    }
    /// Three cells, whose middles are at (200, 555), (400, 555) and (600, 555).
    [[nodiscard]] static QString table(int id) {
        return QString(
                   R"(<obj id="%1" type="table" res="11" x="100" y="520" w="600" h="70" cols="3" cShw="3" bystr="1" fs="24" fc1="ff000000"/>)")
            .arg(id);
    }
    /// A point of a thing beside its label.
    [[nodiscard]] static QPoint on(int thing) { return kPlaces[thing] + QPoint(0, 18); }

    [[nodiscard]] bool sees(int thing) const { return game.awaitColour(on(thing), kColours[thing]); }
    [[nodiscard]] static int pixelsOf(const QImage& picture, const QColor& colour, QRect area) {
        int count = 0;
        for (int y = area.top(); y <= area.bottom(); ++y) {
            for (int x = area.left(); x <= area.right(); ++x)
                count += PlayedGame::isNear(picture.pixelColor(x, y), colour);
        }
        return count;
    }
    [[nodiscard]] bool seesSome(const QColor& colour, QRect area) const {
        return game.awaitPicture(
            [&](const QImage& picture) { return !picture.isNull() && pixelsOf(picture, colour, area) > 20; });
    }

    GameProject project;
    PlayedGame game;
};

} // namespace tessarine::test
