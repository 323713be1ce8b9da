/*
 * Walks through the cards from `Jewels` to `Island`, which must stay the first and last,
 * restarting each game before going back.
 */
#include "tests/journeys/arcade/Arcade.h"

namespace tessarine::test {
namespace {

TEST_F(Arcade, EveryCardLeadsToAGameThatBeginsAnewAndLeadsBack) {
    for (int card = Jewels; card <= Island; ++card) {
        ASSERT_TRUE(open(static_cast<Card>(card))) << card;
        game.keepPicture(QString("game%1").arg(card));
        playAgain();
        ASSERT_TRUE(leave()) << card;
    }
}

} // namespace
} // namespace tessarine::test
