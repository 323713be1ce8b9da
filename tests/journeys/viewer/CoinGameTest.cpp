#include "tests/support/programs/Installation.h"
#include "tests/support/viewer/GameVariants.h"

#include <gtest/gtest.h>

namespace tessarine::test {
namespace {

TEST(CoinGame, ThreeCoinsOpenTheSecondScreenWhereTheNextRunStarts) {
    const TemporaryFolder game;
    SmallestGame files{.storage = 3, .objects = kCoinScript};
    files.objects += R"(<obj id="10" type="options"/>)";
    files.writeTo(game);
    const Display display;
    Installation installation(&display);
    QString window;
    const auto start = [&]() -> RunningProgram& {
        RunningProgram& viewer = installation.start(Program::Viewer, {}, fromPath(game.path()));
        window = display.awaitWindow(kViewerWindow);
        return viewer;
    };
    const auto awaitColor = [&](QRgb color, const QList<QPoint>& points) {
        // Twice in a row, since one picture may be part of one frame and part of the next.
        const auto isRight = [&, seen = 0](const QImage& picture) mutable {
            const bool all = std::ranges::all_of(points, [&](QPoint at) { return picture.pixel(at) == color; });
            return (seen = all ? seen + 1 : 0) == 2;
        };
        return !display.awaitPicture(window, isRight).isNull();
    };

    RunningProgram& viewer = start();
    // Apart, since the pointer is part of the picture.
    const QPoint coinTop(505, 255);
    const QPoint coinFoot(530, 313);
    for (int taken = 0; taken < 3; ++taken) {
        // The marker has moved on, and the coin is back in its place.
        ASSERT_TRUE(awaitColor(qRgb(255, 0, 0), {{100 * taken + 30, 30}, coinFoot})) << viewer.output();
        display.click(window, coinTop);
    }
    EXPECT_TRUE(awaitColor(kSecondScreenColor, {coinFoot}));
    display.close(window);
    EXPECT_EQ(viewer.awaitExit(), 0);

    start();
    EXPECT_TRUE(awaitColor(kSecondScreenColor, {coinFoot}));
}

} // namespace
} // namespace tessarine::test
