#include "tests/journeys/arcade/Arcade.h"

#include "tests/support/files/TestFolders.h"

namespace tessarine::test {
namespace {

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

std::filesystem::path sample() {
    return sourceFolder() / "samples/Arcade";
}

/// Moves what it finds into the coordinates of `parent`.
viewer::GDataPtr findObject(const viewer::GData& parent, const std::string& name) {
    for (const viewer::GDataPtr& child : parent.findGroup("obj")) {
        if (child->getStr("nm") == name)
            return child;
        if (viewer::GDataPtr found = findObject(*child, name)) {
            for (const char* axis : {"x", "y"})
                found->setValueInt(axis, found->getInt(axis) + child->getInt(axis));
            return found;
        }
    }
    return nullptr;
}

} // namespace

void Arcade::SetUp() {
    QString build;
    {
        const QtTemporaryFolder project;
        ASSERT_TRUE(copyFolder(sample(), toPath(project / "Arcade")));
        build = game.exportBuild(project / "Arcade/Arcade.ridova");
    }
    ASSERT_TRUE(game.start(build));
}

void Arcade::TearDown() {
    EXPECT_TRUE(game.quit()) << game.output();
}

bool Arcade::awaitMenu() const {
    return game.awaitColour(kFirstCard - QPoint(65, 0), art("interface/card.png").pixelColor(15, 93));
}

bool Arcade::open(Card card) const {
    if (!awaitMenu())
        return false;
    game.click(kFirstCard + QPoint(card % kCardsInARow * kCardPitch.x(), card / kCardsInARow * kCardPitch.y()));
    return game.awaitColour(kMenuButton, art("interface/button.png").pixelColor(20, 32));
}

bool Arcade::leave() const {
    game.click(kMenuButton);
    return awaitMenu();
}

void Arcade::playAgain() const {
    game.click(kPlayAgainButton);
}

viewer::GDataPtr Arcade::objectNamed(const std::string& name) {
    viewer::GData layout;
    EXPECT_TRUE(layout.load(sample() / "Arcade_Tablet_Global_Free.xml"));
    for (const viewer::GDataPtr& scene : layout.getGroupAt("stages.stg")) {
        if (viewer::GDataPtr found = findObject(*scene, name))
            return found;
    }
    ADD_FAILURE() << "no object " << name;
    return std::make_shared<viewer::GData>();
}

QPoint Arcade::placeOf(const viewer::GData& object) {
    return kMiddle + QPoint(object.getInt("x"), object.getInt("y"));
}

QImage Arcade::art(const QString& file) {
    const QImage picture(fromPath(sample()) + "/art/" + file);
    EXPECT_FALSE(picture.isNull()) << file;
    return picture.convertToFormat(QImage::Format_ARGB32);
}

bool Arcade::showsRibbon(const QImage& picture, const QString& name) {
    const QImage ribbon = art("interface/" + name + ".png");
    return std::ranges::all_of(kRibbonEnds, [&](QPoint end) {
        const QPoint place = kRibbonCorner + end;
        return picture.valid(place) && PlayedGame::isNear(picture.pixelColor(place), ribbon.pixelColor(end));
    });
}

} // namespace tessarine::test
