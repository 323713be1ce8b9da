#pragma once

#include "tests/support/playing/PlayedGame.h"
#include "viewer/base/GData.h"

namespace tessarine::test {

/// A player at an exported build of the sample Arcade, whose project is gone.
class Arcade : public testing::Test {
public:
    /// A picture of the sample, such as "icons/memo.png".
    [[nodiscard]] static QImage art(const QString& file);

protected:
    /// For a whole game, whose every move takes seconds on a busy machine.
    static constexpr int kPlayingMs = 8 * kDeadlineMs;
    /// The games in the order of the menu.
    enum Card {
        Jewels,
        Landslide,
        DragonDuel,
        Tens,
        Bubbles,
        StarCatcher,
        SoapBubbles,
        Doubles,
        GemSlider,
        Memo,
        Jigsaw,
        Words,
        GiftBoxes,
        Labyrinth,
        Patchwork,
        NumberGrid,
        Pipes,
        Island
    };

    void SetUp() override;
    /// The game must have reported no error.
    void TearDown() override;

    /// Opens a game from the menu.
    [[nodiscard]] bool open(Card card) const;
    /// Goes back to the menu.
    [[nodiscard]] bool leave() const;
    [[nodiscard]] static bool showsWin(const QImage& picture) { return showsRibbon(picture, "ribbon"); }
    [[nodiscard]] static bool showsLoss(const QImage& picture) { return showsRibbon(picture, "ribbon_lost"); }
    [[nodiscard]] bool isWon() const { return showsWin(game.picture()); }
    [[nodiscard]] bool isLost() const { return showsLoss(game.picture()); }
    void playAgain() const;
    /// Waits for the banner of a game that is won.
    [[nodiscard]] bool awaitWin() const { return game.awaitPicture(showsWin); }

    /// The parameters of an object, by its name in the layout. Its place is that in the scene.
    [[nodiscard]] static viewer::GDataPtr objectNamed(const std::string& name);
    /// Where it stands on the screen.
    [[nodiscard]] static QPoint placeOf(const viewer::GData& object);

    PlayedGame game;

private:
    [[nodiscard]] bool isInMenu() const;
    [[nodiscard]] static bool showsRibbon(const QImage& picture, const QString& name);
};

} // namespace tessarine::test
