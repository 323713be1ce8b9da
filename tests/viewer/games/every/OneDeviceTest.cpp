#include "tests/support/files/FullDisk.h"
#include "tests/support/random/Seeds.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/games/jigsaw/GPuzzle.h"

#include <gmock/gmock.h>

#include <random>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

constexpr int kOptions = 5;
constexpr int kStore = 6;
constexpr int kPuzzle = 7;
constexpr int kKey = 11;
constexpr int kChest = 20;
constexpr int kDoor = 21;
constexpr int kGifts = 30;
constexpr std::array kScripts{31, 32, 33};
constexpr int kLongestScriptMs = 2900;
/// After this all that a script does is written.
constexpr int kCalmMs = kLongestScriptMs + 3200;
constexpr std::array kPlayers{"ann", "bob"};

/// What a player has done, each count only ever rising.
struct Deeds {
    /// A chest gives a key, which opens a door.
    int quest = 0;
    /// A stall takes a coin and hands out an apple.
    int apples = 0;
    int puzzles = 0;
    int swords = 0;

    bool operator==(const Deeds&) const = default;
};

void PrintTo(const Deeds& deeds, std::ostream* out) {
    *out << "quest " << deeds.quest << ", apples " << deeds.apples << ", puzzles " << deeds.puzzles << ", swords "
         << deeds.swords;
}

/// Two players of one device, whose game is killed, and whose saves another program holds at times.
class OneDevice : public SceneRig {
public:
    explicit OneDevice(unsigned seed) : m_random(seed) {
        log.on = false;
        addImages();
        const auto gift = [](const char* state, const char* value) {
            return formatText(R"(<st id="%s"><set obj="5" par="p.%s" op="+" val="1"/><set obj="5" st="save"/></st>)",
                              state, value);
        };
        const auto script = [this](int id, const char* first, const char* then) {
            const std::string between = m_takesTime ? formatText(R"(<wait tm="%d" go="end"/></st><st id="end">)",
                                                                 below(kLongestScriptMs / 10) * 10)
                                                    : R"(<set obj="5" st="save"/>)";
            return formatText(R"(<obj id="%d" type="machine"><st id="idle"/><st id="open">%s%s%s</st></obj>)", id,
                              first, between.c_str(), then);
        };
        load(R"(<obj id="5" type="options"/><obj id="1" type="inventory" table="2" vf="2000"/>
            <obj id="2" type="table" y="500" w="200" h="50" cols="6" cShw="2" bystr="1" dx="0" dy="0"/>
            <obj id="6" type="store"><inapp id="sword" numid="1" consumable="1"/></obj>
            <obj id="7" type="puzzle" res="2" x="200" y="200"><nst obj="30" st="win"/></obj>
            <obj id="11" type="tool" inv="1" res="1" w="80" h="80" x="400" y="100" state="idle" del="1">
                <drag x1="-9999" x2="9999" y1="-9999" y2="9999"/></obj>
            <obj id="20" type="activezone" x="600" y="100" w="100" h="100" saveopt="1" state="active">
                <reaction obj="31" st="open"/></obj>
            <obj id="21" type="activezone" x="600" y="300" w="100" h="100" saveopt="1" state="active">
                <reaction drop="11" obj="32" st="open"/></obj>
            <obj id="22" type="activezone" x="600" y="500" w="100" h="100" state="active">
                <reaction obj="33" st="open" stz="reset"/></obj>
            <obj id="30" type="machine"><st id="idle"/>)" +
             gift("win", "puzzles") + gift("give", "swords") + "</obj>" +
             script(31, "", R"(<set obj="11" st="forced_add"/>)") +
             script(32, "", R"(<set obj="5" par="p.doors" op="+" val="1"/>)") +
             script(33, R"(<set obj="5" par="p.coins" op="-" val="1"/>)",
                    R"(<set obj="5" par="p.apples" op="+" val="1"/>)"));
        step(100);
        choose(0);
    }

    void act() {
        const int deed = below(15);
        SCOPED_TRACE("deed " + std::to_string(deed) + " of " + kPlayers[m_player]);
        if (m_takesTime) {
            // Most deeds are written at once, and would tear in two what a script still does.
            release(650, 350);
            step(kCalmMs);
            note();
        }
        switch (deed) {
        case 0:
        case 1:
            click(650, 150);
            break;
        case 2:
            carry();
            break;
        case 3:
        case 4:
            click(650, 550);
            break;
        case 5:
        case 6:
        case 7:
            object(kPuzzle).state("swap");
            break;
        case 8:
            object<IStore>(kStore).buy("sword", {kGifts, "give"}, {});
            break;
        case 9:
            choose(static_cast<std::size_t>(below(kPlayers.size())));
            break;
        case 10:
            ASSERT_TRUE(revisit(*this));
            break;
        case 11:
            m_held = m_held ? nullptr : std::make_unique<FullDisk>();
            // Until what could not be saved is tried again.
            step(m_held ? 10 : 6000);
            break;
        case 12:
            return restart(false);
        default:
            // Longer than a save that has failed waits.
            step(7000);
        }
        step(10 * below(500));
        if (below(4) == 0)
            return restart(true);
        note();
    }
    /// The one who plays must have all of it, and nothing of the other.
    void check() {
        // A move that still runs may solve the puzzle.
        step(kCalmMs);
        note();
        for (std::size_t player = 0; player < kPlayers.size(); ++player) {
            choose(player);
            EXPECT_EQ(deeds(), m_done[player]) << kPlayers[player];
        }
    }

private:
    [[nodiscard]] int below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }
    [[nodiscard]] GOptions& options() { return *engine().options(); }

    void addImages() {
        media.addImage(1, 80, 80, {.px = 40, .py = 40});
        media.addImage(2, 200, 200, {.px = 100, .py = 100});
    }
    void choose(std::size_t player) {
        if (below(2) == 0) {
            // Where a button takes the press from what is still held here.
            ASSERT_TRUE(visit(*this, kOtherScreenId));
            engine().press.touch(nullptr);
            // A move that still ran may have solved the puzzle.
            note();
        }
        m_player = player;
        options().addPlayer(kPlayers[player]);
        ASSERT_TRUE(revisit(*this));
        step(100);
    }
    void carry() {
        if (stateOf(kChest) != "work" || stateOf(kDoor) == "work")
            return;
        press(50, 525), dragTo(50, 490), dragTo(650, 350);
        step(10 * below(200));
        // The game may end before the key is let go.
        if (below(3) > 0)
            release(650, 350);
    }
    Deeds deeds() {
        const bool holdsKey = !options().getPlayerStr("inv1id").empty();
        const int doors = options().getPlayerInt("doors");
        EXPECT_EQ(stateOf(kChest) == "work", holdsKey || doors > 0) << "the chest has given the key";
        EXPECT_EQ(stateOf(kDoor) == "work", doors > 0);
        EXPECT_FALSE(holdsKey && doors > 0);
        const int apples = options().getPlayerInt("apples");
        EXPECT_EQ(options().getPlayerInt("coins"), -apples);
        const int puzzles = options().getPlayerInt("puzzles");
        EXPECT_TRUE(puzzles > 0 || !object<GPuzzle>(kPuzzle).board().isSolved()) << "it cannot be won";
        return {holdsKey + 2 * doors, apples, puzzles, options().getPlayerInt("swords")};
    }
    void note() {
        if (std::ranges::any_of(kScripts, [this](int id) { return object<GMachine>(id).running; }))
            return;
        m_done[m_player] = deeds();
        int swords = 0;
        for (std::size_t player = 0; player < kPlayers.size(); ++player)
            swords += options().getInt(formatText("p%d.swords", static_cast<int>(player)));
        EXPECT_EQ(swords, options().getInt("purchases_conunt"));
    }
    /// A kill may take back what the last seconds have brought, and all that could not be written.
    void restart(bool isKilled) {
        const bool isWritten = !m_held && (!isKilled || below(2) == 0);
        if (isWritten) {
            step(kCalmMs);
            note();
        }
        if (!isKilled)
            game().close();
        kill();
        m_held.reset();
        clock.elapsedMs += 5000;
        openProject();
        addImages();
        const std::filesystem::path save = host.folder / GOptions::kFile;
        const std::filesystem::path hidden = host.folder / "held";
        if (below(2) == 0) {
            // As long as another program holds it. A folder of that name cannot be read either.
            std::filesystem::rename(save, hidden);
            std::filesystem::create_directory(save);
            engine().services.registerService<SaveObstacle>([=](const std::string&) {
                std::filesystem::remove(save);
                std::filesystem::rename(hidden, save);
                return true;
            });
        }
        ASSERT_TRUE(settle());
        step(100);
        m_player = static_cast<std::size_t>(options().currentPlayer());
        const std::array before = m_done;
        for (std::size_t player = 0; player < kPlayers.size(); ++player) {
            choose(player);
            m_done[player] = deeds();
            if (isWritten) {
                EXPECT_EQ(m_done[player], before[player]) << kPlayers[player];
            }
        }
    }

    std::mt19937 m_random;
    /// Some games open their doors slowly and leave it to the engine to save them. The others save half-way.
    const bool m_takesTime = below(2) == 0;
    std::size_t m_player = 0;
    std::array<Deeds, kPlayers.size()> m_done;
    std::unique_ptr<FullDisk> m_held;
};

class RandomPlayers : public TestWithParam<unsigned> {};

TEST_P(RandomPlayers, KeepAllThatTheyHaveWonAndBoughtOnOneDevice) {
    OneDevice device(GetParam());
    for (int step = 0; step < 100 && !HasFailure(); ++step)
        device.act();
    if (!HasFailure())
        device.check();
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlayers, ValuesIn(seedsOr({1, 2, 3, 4, 533})), PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
