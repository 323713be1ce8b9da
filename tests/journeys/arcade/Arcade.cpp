/*
 * Plays the exported sample from outside: the fixture starts a build, clicks at fixed screen
 * places and learns the state from the colours of single pixels. `open` waits for the menu, clicks
 * a card and waits for the game's own button; `leave` goes the other way. `objectNamed` and
 * `placeOf` turn the layout's data into screen places, so that the journeys needn't repeat them.
 */
#include "tests/journeys/arcade/Arcade.h"

#include "tests/support/files/TestFolders.h"
#include "tests/support/playing/ShippedSample.h"

namespace tessarine::test {
namespace {

// The middle of a screen of 1024 by 768, from which the objects' coordinates count.
constexpr QPoint kMiddle(512, 384);
constexpr QPoint kFirstCard(107, 220);
constexpr QPoint kCardPitch(162, 216);
constexpr int kCardsInARow = 6;
/// A blank place of the button "Menu" of every game.
constexpr QPoint kMenuButton(30, 43);
constexpr QPoint kPlayAgainButton(850, 43);
/// Blank places at both ends of the banner's ribbon, from its corner.
constexpr QPoint kRibbonEnds[]{{85, 90}, {555, 90}};
constexpr QPoint kRibbonCorner(192, 309);

} // namespace

void Arcade::SetUp() {
    // On a busy machine, soap bubbles would fly away from each tap until the time is up.
    const ShippedSample sample("Arcade");
    // The time grows tenfold, from 90000 to 900000, and the speed falls from 70 to 20, while the
    // number of bubbles stays at 16.
    ASSERT_TRUE(game.start(sample.exportBuild(game, R"(game_time="90000" amount_start="16" object_speed="70")",
                                              R"(game_time="900000" amount_start="16" object_speed="20")")));
}

void Arcade::TearDown() {
    // After a fatal failure the game isn't asked to quit, so a second failure doesn't cover the
    // first.
    EXPECT_TRUE(HasFatalFailure() || game.quit()) << game.output();
}

bool Arcade::isInMenu() const {
    // A point at the left of the first card, (42, 220), which is compared with the same spot in
    // the card's own picture.
    const QPoint edge = kFirstCard - QPoint(65, 0);
    const QImage shown = game.picture();
    return shown.valid(edge) &&
           PlayedGame::isNear(shown.pixelColor(edge), art("interface/card.png").pixelColor(15, 93));
}

bool Arcade::open(Card card) const {
    if (!waitUntil([this] { return isInMenu(); }))
        return false;
    // Cards run row by row. `Memo` is 9, so column 9 % 6 = 3 and row 9 / 6 = 1, which gives (107 +
    // 3 * 162, 220 + 216) = (593, 436).
    game.click(kFirstCard + QPoint(card % kCardsInARow * kCardPitch.x(), card / kCardsInARow * kCardPitch.y()));
    return game.awaitColour(kMenuButton, art("interface/button.png").pixelColor(20, 32));
}

bool Arcade::leave() const {
    constexpr int kPatienceMs = 3000;
    // A press during a change of screens is lost.
    return waitUntil([this] {
        game.click(kMenuButton);
        return waitUntil([this] { return isInMenu(); }, kPatienceMs);
    });
}

void Arcade::playAgain() const {
    game.click(kPlayAgainButton);
}

viewer::GDataPtr Arcade::objectNamed(const std::string& name) {
    const ShippedSample sample("Arcade");
    // The changes go to a copy, so the sample keeps its own data. Places are stored relative to
    // the middle, which `placeOf` adds again: an object at (512, 384) gets x = 0 and y = 0.
    viewer::GDataPtr params = sample.object(name).copy();
    const QPoint place = sample.placeOf(name) - kMiddle;
    params->setValueInt("x", place.x());
    params->setValueInt("y", place.y());
    return params;
}

QPoint Arcade::placeOf(const viewer::GData& object) {
    return kMiddle + QPoint(object.getInt("x"), object.getInt("y"));
}

QImage Arcade::art(const QString& file) {
    const QImage picture(fromPath(sourceFolder() / "samples/Arcade/art") + '/' + file);
    EXPECT_FALSE(picture.isNull()) << file;
    return picture.convertToFormat(QImage::Format_ARGB32);
}

bool Arcade::showsRibbon(const QImage& picture, const QString& name) {
    const QImage ribbon = art("interface/" + name + ".png");
    // Both ends must match, at (277, 399) and (747, 399). One alone could be a similar colour in
    // the game behind.
    return std::ranges::all_of(kRibbonEnds, [&](QPoint end) {
        const QPoint place = kRibbonCorner + end;
        return picture.valid(place) && PlayedGame::isNear(picture.pixelColor(place), ribbon.pixelColor(end));
    });
}

} // namespace tessarine::test
