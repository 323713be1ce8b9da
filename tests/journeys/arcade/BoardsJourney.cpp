/*
 * Wins four match-3 games by looking at the screen and moving, with one routine for all of them.
 * Each test opens its game and calls `win` with the board's name, its rules, its token pictures
 * and a spot that tells them apart. `win` reads the reference colours from the art and leaves the
 * moves to a `BoardPlayer` until the banner of a win shows.
 */
#include "tests/journeys/arcade/Arcade.h"
#include "tests/support/boards/BoardPlayer.h"

namespace tessarine::test {
namespace {

using namespace viewer::match3;

struct Boards : Arcade {
    /// Plays until the banner of a win. `spot` is a place of the tokens' pictures, from their middle, by which they can
    /// be told apart.
    void win(const std::string& board, const Variant& variant, const QString& tokens, int count, QPoint spot,
             const BoardPlayer::Wish& isWanted = {}) {
        const viewer::GDataPtr params = objectNamed(board);
        BoardPlayer::Look look{placeOf(*params), {}, spot};
        // The position in the list is the token's number, so the pictures must be numbered from 0
        // without a gap: "jewel" with 5 reads "jewel/0.png" to "jewel/4.png".
        for (int number = 0; number < count; ++number)
            look.colours << colourOf(QString("%1/%2.png").arg(tokens).arg(number), spot);
        BoardPlayer player(game, variant, *params, look);
        player.look();
        // Asked again and again while playing. A loss only restarts the board; the answer stays
        // false until a win is on the screen.
        const auto isOver = [this] {
            // A board without moves is lost, and dealt anew.
            if (isLost())
                playAgain();
            return isWon();
        };
        EXPECT_TRUE(player.playUntil(isOver, isWanted));
        game.keepPicture(tokens + "-won");
    }

    static BoardPlayer::Wish beginAt(const QString& picture, QPoint spot) {
        // The colour is read once, when the wish is made, and both values are captured by copy
        // because the wish outlives this call.
        return [spot, colour = colourOf(picture, spot)](const QImage& shown, QPoint place) {
            return PlayedGame::isNear(shown.pixelColor(place + spot), colour);
        };
    }

private:
    static QColor colourOf(const QString& picture, QPoint spot) {
        const QImage token = art("boards/" + picture);
        // The spot counts from the middle, so it may be negative: in a token of 64 by 64, (0, -8)
        // is the pixel (32, 24).
        return token.pixelColor(QPoint(token.width(), token.height()) / 2 + spot);
    }
};

TEST_F(Boards, JewelsIsWonWhenTheGoldIsGone) {
    ASSERT_TRUE(open(Jewels));
    // Prefers places where the cell's own picture shows 32 pixels above the middle, while the
    // jewels are told apart at 8 above it.
    win("jewel_board", kJewelVariant, "jewel", 5, {0, -8}, beginAt("jewel_cell/1.png", {0, -32}));
}

TEST_F(Boards, LandslideIsWonByItsGroups) {
    ASSERT_TRUE(open(Landslide));
    win("block_board", kCollapseVariant, "block", 4, {-20, 10});
}

TEST_F(Boards, TheDragonIsBeaten) {
    ASSERT_TRUE(open(DragonDuel));
    // Flames do harm.
    win("charm_board", kMatchVariant, "charm", 5, {-18, 12}, beginAt("charm/0.png", {-18, 12}));
}

TEST_F(Boards, TensIsWonByItsPoints) {
    ASSERT_TRUE(open(Tens));
    win("number_board", kMatchTenVariant, "number", 10, {-26, 8});
}

} // namespace
} // namespace tessarine::test
