/*
 * Plays up to 60 random actions for two players against the economy and compares their money and
 * spent energy with accounts kept in the test. Players::act draws an action, begin and end lead
 * from the map to a game and back, and end books the result. At last check closes a game still
 * open and reads both players' values after a restart. The seed alone decides the sequence, so a
 * failing one can be replayed, and an even seed also sets animRes1.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/random/Seeds.h"

#include <gmock/gmock.h>

#include <random>

namespace tessarine::viewer {
namespace {

using Rig = test::EconomyRig;

constexpr int kPlaces = 3;
constexpr int kPlayers = 2;
constexpr int kMostEnergy = 1'000'000;

/// The places pay 1, 100 and 10,000, the monster a million.
constexpr int payOf(int place) {
    // Steps of 100 keep the places apart in a sum: 1,000,200 means one win over the monster and
    // two at place 1. With at most 60 actions no count reaches 100 and carries into the next.
    int pay = 1;
    for (; place > 0; --place)
        pay *= 100;
    return pay;
}

Rig::Scene scene(bool animated) {
    std::string games;
    for (int place = 0; place < kPlaces; ++place)
        games += formatText(R"(<loc_hid scr="%d"><level len="%d" lres1="%d"/></loc_hid>)", Rig::kOtherScreenId,
                            place + 1, payOf(place));
    games +=
        formatText(R"(<monster scr="%d"><slevel en="9" res1="%d"/></monster>)", Rig::kOtherScreenId, payOf(kPlaces));
    return {.economy = {formatText(R"(maxEn="%d" tmEn="999999999" wndroot2="90" wndroot4="90" %s)", kMostEnergy,
                                   animated ? R"(animRes1="91")" : ""),
                        games},
            .others = Rig::windows({90, 91})};
}

/// Does what two players may do to a game in any order, and keeps their accounts beside it.
class Players {
public:
    Players(unsigned seed, bool animated) : m_random(seed), m_rig(scene(animated)) {
        for (const char* name : {"Ann", "Bob"})
            m_rig.options().addPlayer(name);
        m_rig.frame(0);
    }

    void act() {
        switch (below(8)) {
        case 0:
        case 1:
            return isOnMap() ? begin(below(kPlaces + 1)) : end(true);
        case 2:
            return isOnMap() ? m_rig.run("completed_animation") : end(false);
        case 3:
            return restart(&Rig::restartAfterKill);
        case 4:
            // Rig::restart can also take an argument, so a bare pointer to it would not do here as
            // it does for restartAfterKill.
            return restart([](Rig& rig) { rig.restart(); });
        case 5:
            m_rig.options().addPlayer(below(2) == 0 ? "Ann" : "Bob");
            return m_rig.frame(0);
        case 6:
            // The price of a hint, or the item of a shop.
            return m_rig.run("res1s", below(kPlaces));
        default:
            return m_rig.step(400);
        }
    }
    /// What each player has, and should have, once nothing is under way.
    void check() {
        if (!isOnMap())
            end(false);
        for (int player = 0; player < kPlayers; ++player) {
            m_rig.options().selectPlayer(player);
            m_rig.frame(0);
            m_rig.restart();
            m_rig.run("update");
            EXPECT_EQ(m_rig.value("res1"), m_money[player]) << "of player " << player;
            EXPECT_EQ(kMostEnergy - m_rig.value("energy"), m_energy[player]) << "of player " << player;
        }
    }

private:
    // The remainder is taken unsigned, so the result lies in 0 to limit - 1; limit must be above
    // zero.
    int below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }
    bool isOnMap() { return m_rig.screenId() == Rig::kScreenId; }
    template <typename Restart>
    void restart(Restart how) {
        std::invoke(how, m_rig);
    }

    void begin(int place) {
        m_owner = m_rig.options().currentPlayer();
        m_place = place;
        // The game is started twice in a row, as by a double tap, and must still be charged once.
        for (int press = 0; press < 2; ++press)
            place < kPlaces ? m_rig.run("play", place) : m_rig.run("monster_play", 0);
        m_rig.arrive();
        ASSERT_FALSE(isOnMap());
    }
    void end(bool won) {
        const bool isBattle = m_place == kPlaces;
        // The result is reported twice too, while the accounts below book it once.
        for (int press = 0; press < 2; ++press)
            m_rig.run(std::string(isBattle ? "monster_" : "") + (won ? "completed" : "failed"));
        m_rig.arrive();
        ASSERT_TRUE(isOnMap()) << "the player is stuck";
        // If the player was switched during the game, neither of the two wins or pays, so nothing
        // is booked.
        if (m_owner != m_rig.options().currentPlayer())
            return;
        m_money[m_owner] += won ? payOf(m_place) : 0;
        m_energy[m_owner] += isBattle ? 9 : m_place + 1;
    }

    std::mt19937 m_random;
    Rig m_rig;
    int m_owner = -1;
    int m_place = -1;
    std::array<int, kPlayers> m_money{};
    std::array<int, kPlayers> m_energy{};
};

class RandomPlayers : public testing::TestWithParam<unsigned> {};

TEST_P(RandomPlayers, ArePaidOnceAndAtTheirPlace) {
    Players players(GetParam(), GetParam() % 2 == 0);
    // A failed ASSERT leaves only begin or end, so the loop itself has to stop.
    for (int step = 0; step < 60 && !HasFailure(); ++step)
        players.act();
    players.check();
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlayers, testing::ValuesIn(test::seedsOr({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12})),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
