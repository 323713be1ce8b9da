/*
 * Plays random errands for two players against an economy rig and keeps a second set of books by
 * simple rules, so that any difference in coins, energy or wares shows at once. The tables of
 * wares and jobs feed both the game's scene and the accounts. Each errand acts on the rig and then
 * books the same result for the current player, and a comparison follows every step. Jobs go from
 * open to done to paid, are taken back and are then handed out again. At the end every job must
 * still be achievable.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/random/Seeds.h"

#include <gmock/gmock.h>

#include <random>

namespace tessarine::viewer {
namespace {

using Rig = test::EconomyRig;

constexpr int kPlaces = 2;
constexpr int kWin = 7;
constexpr int kMostEnergy = 30;

struct Ware {
    int id;
    int price;
    bool isHadOnce;
};
/// The first fills the energy up.
constexpr Ware kWares[] = {{5, 3, false}, {6, 10, true}};

// The order matters: goalOf() uses the enumerator's value as an index into its formats.
enum class Deed { Have, Use, Win, Overcome };
struct Job {
    int id;
    int pay;
    Deed deed;
    /// A ware, a place or an anomaly.
    int target;
};
/// All of them come back.
constexpr Job kJobs[] = {{30, 100, Deed::Have, 5},    {31, 200, Deed::Have, 6}, {32, 300, Deed::Use, 5},
                         {33, 400, Deed::Use, 6},     {34, 500, Deed::Win, 0},  {35, 600, Deed::Overcome, 0},
                         {36, 700, Deed::Overcome, 1}};

// Gives the attribute that states a job's goal; job 30 becomes item="5", and job 36 becomes
// anomaly="1" generate="1".
std::string goalOf(const Job& job) {
    constexpr const char* kGoals[] = {R"(item="%d")", R"(useitem="%d")", R"(loc="%d")", R"(anomaly="%d" generate="1")"};
    return formatText(kGoals[static_cast<int>(job.deed)], job.target);
}

Rig::Scene scene() {
    std::string economy = "<anomaly/><anomaly/>";
    std::string tasks;
    for (const Ware& ware : kWares)
        economy += formatText(R"(<item nm="%d" res1="%d" uni="%d" en="%d"/>)", ware.id, ware.price,
                              ware.isHadOnce ? 2 : 0, ware.isHadOnce ? 0 : -1);
    // Writes three places, one more than the errands play: the first two get n="0", the last
    // n="9".
    for (int place = 0; place <= kPlaces; ++place)
        economy += formatText(R"(<loc_hid n="%d" scr="%d"><level len="1" lres1="%d"/></loc_hid>)",
                              place < kPlaces ? 0 : 9, Rig::kOtherScreenId, kWin);
    for (const Job& job : kJobs)
        tasks +=
            formatText(R"(<task id="%d" tres1="%d" reusable="1"><subt1 )", job.id, job.pay) + goalOf(job) + "/></task>";
    return {
        .economy = {formatText(R"(begRes1="50" maxEn="%d" tmEn="999999999" anpercent="9" wndroot2="90")", kMostEnergy),
                    economy},
        .others = R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="10">)" + tasks + "</obj>" +
                  Rig::table(10) + Rig::windows({90})};
}

/// What a player has by the written rules.
struct Account {
    struct Progress {
        bool isOpen = false;
        // Set while the job is still open when its deed is done, and kept after payment, when
        // isOpen is false, until handOut() takes the job back.
        bool isDone = false;
        // How many of the ware must be held, counting those already there when the job was handed
        // out.
        int asked = 1;
    };
    // Must equal begRes1 in scene(), since an account is created with these defaults the first
    // time its player is looked up.
    int coins = 50;
    int energy = kMostEnergy;
    std::map<int, int> wares;
    std::map<int, Progress> jobs;
};

/// Lets two players buy, use and win in any order, and keeps their accounts beside the game.
class Errands {
public:
    explicit Errands(unsigned seed) : m_random(seed), m_rig(scene()) { change("Ann"); }

    void act() {
        switch (below(9)) {
        case 0:
        case 1:
            return buy(kWares[below(std::size(kWares))]);
        case 2:
            return use(kWares[below(std::size(kWares))]);
        case 3:
            return win(below(kPlaces));
        case 4:
        case 5:
            return handOut();
        case 6:
            return check();
        case 7:
            // Nothing is booked here, so the next comparison demands that both kinds of restart
            // keep what the player had.
            below(2) == 0 ? m_rig.restart() : m_rig.restartAfterKill();
            return m_rig.command(Rig::kTasks, "refresh");
        default:
            return change(below(2) == 0 ? "Ann" : "Bob");
        }
    }
    void compare() {
        m_rig.run("update");
        EXPECT_EQ(m_rig.value("res1"), account().coins);
        EXPECT_EQ(m_rig.value("energy"), account().energy);
        // A used-up ware is booked as kGone, which is below zero; both sides are raised to 0 so
        // that it compares as none held.
        for (const Ware& ware : kWares)
            EXPECT_EQ(std::max(m_rig.owned(ware.id), 0), std::max(account().wares[ware.id], 0)) << ware.id;
    }
    /// Whatever a task asks for can be done.
    void doAll() {
        check();
        // Two calls are needed: the first takes back the jobs that were paid, the second opens
        // them again.
        handOut();
        handOut();
        // With full energy a drink would stay.
        win(1);
        for (const Job& job : kJobs) {
            // Coins for the tries ahead, given to game and account alike: nine drinks cost 27, the
            // other ware 10 once.
            m_rig.run("res1", 50);
            account().coins += 50;
            for (int attempt = 0; attempt < kMostAttempts && !isReached(job); ++attempt)
                attemptJob(job);
            EXPECT_TRUE(isReached(job)) << goalOf(job);
            check();
            compare();
        }
    }

private:
    /// An anomaly waits while another one is at its place.
    static constexpr int kMostAttempts = 9;
    /// Of a ware that can be had only once, and has been used.
    static constexpr int kGone = -1;

    // The generator's sequence is fixed by the standard, while that of the library's distributions
    // is not, so a seed gives the same numbers everywhere. The limit must not be 0.
    int below(std::size_t limit) { return static_cast<int>(m_random() % limit); }
    Account& account() { return m_accounts[m_rig.options().currentPlayer()]; }
    int anomalyAt(int place) { return m_rig.value(formatText("loc%d.an", place)); }

    void change(const char* player) {
        m_rig.options().addPlayer(player);
        m_rig.frame(0);
        m_rig.command(Rig::kTasks, "refresh");
    }
    // Have is judged by the number held, the other deeds by the mark finish() leaves. A ware that
    // is gone counts as reached for both Have and Use, as it can't be bought again.
    bool isReached(const Job& job) {
        const Account::Progress& progress = account().jobs[job.id];
        const int held = job.deed == Deed::Have || job.deed == Deed::Use ? account().wares[job.target] : 0;
        return progress.isDone || held == kGone || (job.deed == Deed::Have && held >= progress.asked);
    }
    // Only open jobs are marked, so a deed done before its job was handed out doesn't count.
    void finish(Deed deed, int target) {
        for (const Job& job : kJobs) {
            if (job.deed == deed && job.target == target && account().jobs[job.id].isOpen)
                account().jobs[job.id].isDone = true;
        }
    }
    void attemptJob(const Job& job) {
        const Ware& ware = kWares[job.target == kWares[1].id ? 1 : 0];
        if (job.deed == Deed::Have || job.deed == Deed::Use)
            buy(ware);
        if (job.deed == Deed::Use)
            use(ware);
        else if (job.deed == Deed::Win)
            win(job.target);
        for (int place = 0; job.deed == Deed::Overcome && place < kPlaces; ++place)
            win(place);
        // Reopens a job that was taken back, so that the next attempt can count for it.
        handOut();
    }
    void buy(const Ware& ware) {
        int& held = account().wares[ware.id];
        if (ware.isHadOnce && held != 0)
            return;
        // Sent even when the coins are too few: the game must then refuse, as the account stays
        // unchanged.
        m_rig.command(Rig::kItems, "buy_param", ware.id);
        if (account().coins < ware.price)
            return;
        account().coins -= ware.price;
        ++held;
    }
    void use(const Ware& ware) {
        int& held = account().wares[ware.id];
        // Also sent with nothing held or with full energy, where the game must change nothing.
        m_rig.command(Rig::kItems, "use_param", ware.id);
        if (held <= 0 || (!ware.isHadOnce && account().energy == kMostEnergy))
            return;
        held = ware.isHadOnce ? kGone : held - 1;
        if (!ware.isHadOnce)
            account().energy = kMostEnergy;
        finish(Deed::Use, ware.id);
    }
    void win(int place) {
        if (account().energy < 1)
            return;
        // Read before playing, because another anomaly may be at the place after the win.
        const int anomaly = anomalyAt(place);
        m_rig.run("play", place);
        m_rig.arrive();
        m_rig.run("completed");
        m_rig.arrive();
        --account().energy;
        account().coins += kWin;
        finish(Deed::Win, place);
        finish(Deed::Overcome, anomaly);
    }
    void handOut() {
        m_rig.command(Rig::kTasks, "generate");
        for (const Job& job : kJobs) {
            // The test for isOpen must come first: it keeps the exchange from wiping the done mark
            // of an open job that check() has yet to pay.
            Account::Progress& progress = account().jobs[job.id];
            // One that is over is taken back first, and comes with the next call.
            if (progress.isOpen || std::exchange(progress.isDone, false))
                continue;
            const int held = job.deed == Deed::Have ? account().wares[job.target] : 0;
            // Asks for one more than is held, so three drinks in hand make it four. The ware that
            // can be had only once asks for 1, as a second could never be bought.
            progress = {.isOpen = true, .asked = job.target == kWares[1].id ? 1 : held + 1};
        }
    }
    void check() {
        m_rig.command(Rig::kTasks, "check_multiple");
        for (const Job& job : kJobs) {
            Account::Progress& progress = account().jobs[job.id];
            if (!progress.isOpen || !isReached(job))
                continue;
            account().coins += job.pay;
            // Closes the job as well, so a second check doesn't pay it again.
            progress = {.isDone = true};
        }
    }

    std::mt19937 m_random;
    Rig m_rig;
    std::map<int, Account> m_accounts;
};

class RandomErrands : public testing::TestWithParam<unsigned> {};

TEST_P(RandomErrands, CostAndPayWhatTheRulesSayAndCanAllBeDone) {
    Errands errands(GetParam());
    // Stops at the first difference, since later steps would only repeat it.
    for (int step = 0; step < 60 && !HasFailure(); ++step) {
        errands.act();
        errands.compare();
    }
    if (!HasFailure())
        errands.doAll();
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomErrands, testing::ValuesIn(test::seedsOr({1, 2, 3, 4, 5, 6})),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
