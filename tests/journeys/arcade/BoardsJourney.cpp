#include "tests/journeys/arcade/Arcade.h"
#include "tests/support/boards/BoardPlayer.h"

namespace tessarine::test {
namespace {

using namespace viewer::match3;

struct Boards : Arcade {
    /// `spot` is a place of the tokens' pictures, from their middle, by which they can be told apart.
    BoardPlayer player(const std::string& board, const Variant& variant, const QString& tokens, int count,
                       QPoint spot) {
        const viewer::GDataPtr params = objectNamed(board);
        BoardPlayer::Look look{placeOf(*params), {}, spot};
        for (int number = 0; number < count; ++number) {
            const QImage token = art(QString("boards/%1/%2.png").arg(tokens).arg(number));
            look.colours << token.pixelColor(QPoint(token.width(), token.height()) / 2 + spot);
        }
        BoardPlayer player(game, variant, *params, look);
        player.look();
        return player;
    }
};

TEST_F(Boards, JewelsIsWonWhenTheGoldIsGone) {
    ASSERT_TRUE(open(Jewels));
    BoardPlayer jewels = player("jewel_board", kJewelVariant, "jewel", 5, {0, -8});
    const QImage gold = art("boards/jewel_cell/1.png");
    for (int turn = 0; turn < 200 && !isWon(); ++turn) {
        const QImage shown = game.picture();
        jewels.move([&](QPoint cell) {
            return PlayedGame::isNear(shown.pixelColor(cell - QPoint(0, 32)), gold.pixelColor(37, 5));
        });
        if (turn == 2)
            game.keepPicture("jewels");
    }
    EXPECT_TRUE(awaitWin());
    game.keepPicture("jewels-won");
}

TEST_F(Boards, LandslideIsWonByItsGroups) {
    ASSERT_TRUE(open(Landslide));
    EXPECT_TRUE(player("block_board", kCollapseVariant, "block", 4, {-20, 10}).playUntil([this] { return isWon(); }));
    game.keepPicture("landslide-won");
}

TEST_F(Boards, TheDragonIsBeaten) {
    ASSERT_TRUE(open(DragonDuel));
    EXPECT_TRUE(player("charm_board", kMatchVariant, "charm", 5, {-18, 12}).playUntil([this] { return isWon(); }));
    game.keepPicture("duel-won");
}

TEST_F(Boards, TensIsWonWithoutNines) {
    ASSERT_TRUE(open(Tens));
    EXPECT_TRUE(player("number_board", kMatchTenVariant, "number", 10, {-26, 8}).playUntil([this] { return isWon(); }));
    game.keepPicture("tens-won");
}

} // namespace
} // namespace tessarine::test
