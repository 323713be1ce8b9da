/*
 * Checks that a saved game keeps its meaning when a new version of the game moves, adds, removes
 * or renames what the save refers to. The random test holds the current version in a Design and
 * plays it through UpdatedGame, which notes by id what the player has. Each update changes the
 * Design and loads its scene over the same save, and check() then compares the saved fields, which
 * go by place, with those notes. The other tests are fixed cases for locations, demos, level
 * limits, zones and starting resources.
 */
#include "tests/support/economy/EconomyRig.h"
#include "tests/support/random/Seeds.h"
#include "viewer/core/services/IEconomy.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>
#include <set>

namespace tessarine::viewer {
namespace {

using namespace testing;
using Rig = test::EconomyRig;

constexpr int kTable = 10;
constexpr int kTimer = 11;
constexpr int kZone = 12;
constexpr int kKept = 13;
constexpr int kCollection = 90;
// Asks for an anomaly at one location and places it there itself.
constexpr int kTask = 91;
constexpr int kLongTask = 92;
// An option that the long task waits for. It is set in finish(), so the long task cannot be
// completed while versions still change.
constexpr const char* kWord = "word";

/// Where a location or a monster without a name is played.
constexpr int kPlayedAt = 100000;
// Written as the name in the markup; such a row can be told apart by the screen it is played on.
constexpr int kNameless = -1;

/// A row of a list that a game's maker may move.
struct Row {
    // The test's own identity of the row. It stays the same when the row is moved or renamed, and
    // it is not reused.
    int id = 0;
    // Matters for locations and monsters, whose skill stops at levels - 1.
    int levels = 1;
    /// The text that is its name, or the object that it drives.
    int name = id;
};
using Rows = std::vector<Row>;

// The place is what the markup and the saved fields go by. The -1 for an id that is not there also
// means none in check(), which compares it directly.
int placeOf(const Rows& rows, int id) {
    const auto found = std::ranges::find(rows, id, &Row::id);
    return found != rows.end() ? static_cast<int>(found - rows.begin()) : -1;
}

/// A small game as it is at the moment.
struct Design {
    // The middle row has no name, and the anomaly task wants just this one, so it has to be
    // followed by its screen.
    Rows locations{{20, 3}, {21, 3, kNameless}, {22, 3}};
    Rows monsters{{30, 3}, {31, 3, kNameless}};
    Rows anomalies{{40}, {41}};
    Rows items{{50}, {51}, {52}};
    /// The reactions of a zone, by what they switch.
    Rows steps{{100}, {101}, {102}};
    /// An object that is kept when the game is closed has these children.
    Rows parts{{200}, {201}};
    // Position of the kept object and its parts. Updates change it to show that it comes from the
    // new version and not from the save.
    int x = 0;
    /// What the task asks for, and where.
    int wantedAnomaly = 41;
    // An id, which scene() turns into a place. change() does not erase this row or the wanted
    // anomaly, so the task can still be completed in the end.
    int wantedLocation = 21;
    /// A longer task has these locations won and a monster beaten, and waits for a word of ours.
    Rows goals{{20}, {22}};

    [[nodiscard]] std::string map() const;
    [[nodiscard]] Rig::Scene scene() const;
};

std::string repeated(const std::string& element, int times) {
    std::string all;
    for (; times > 0; --times)
        all += element;
    return all;
}

// Writes items by id and the other rows by name. A location also carries the screen 100000 + id,
// for instance 100021 for the nameless location 21, and keeps it when its name changes. Each level
// pays 1, which win() counts on.
std::string Design::map() const {
    std::string names;
    for (const Row& item : items)
        names += std::to_string(item.id) + ',';
    std::string all = formatText(R"(<collection name="%d" items="%s"/>)", kCollection, names.c_str());
    for (const Row& kind : anomalies)
        all += formatText(R"(<anomaly id="%d"/>)", kind.name);
    for (const Row& each : locations)
        all += formatText(R"(<loc_hid name="%d" hdn="%d" n="9" leveldelta="9" priceres1="1">)", each.name,
                          kPlayedAt + each.id) +
               repeated(R"(<level lres1="1" hdn_const="1" hdn_score="1"/>)", each.levels) + "</loc_hid>";
    for (const Row& each : monsters)
        all += formatText(R"(<monster name="%d" scr="%d">)", each.name, kPlayedAt + each.id) +
               repeated(R"(<slevel res1="1" const="1" score="1"/>)", each.levels) + "</monster>";
    return all;
}

// Goals are kept by id but written by place, so the same goal may have another number in the next
// version: with the first lists, locations 20 and 22 become 0 and 2.
Rig::Scene Design::scene() const {
    std::string wanted;
    for (const Row& goal : goals)
        wanted += formatText(R"(<subt1 loc="%d"/>)", placeOf(locations, goal.id));
    // Lists the places of all monsters, so a win over whichever one fulfils the goal.
    std::vector<int> anyMonster(monsters.size());
    std::iota(anyMonster.begin(), anyMonster.end(), 0);
    wanted += formatText(R"(<subt1 monster="%s"/><subt1 opt_field="%s" opt_value="1"/>)", joinInts(anyMonster).c_str(),
                         kWord);
    std::string others =
        formatText(R"(<obj id="3" type="taskorganizer" economics="1" items="2" table="%d" gltimer="%d"><task id="%d">
                   <subt1 anomaly="%d" location="%d" generate="1"/></task><task id="%d">%s</task></obj>)",
                   kTable, kTimer, kTask, placeOf(anomalies, wantedAnomaly), placeOf(locations, wantedLocation),
                   kLongTask, wanted.c_str()) +
        Rig::table(kTable) + Rig::many("globaltimer", {kTimer}) +
        formatText(R"(<obj id="%d" type="activezone" x="600" w="99" h="99" state="active" saveopt="1">)", kZone);
    std::string tallies;
    // Each reaction counts on its own object and leaves the zone active, except the last, which
    // puts it to work and so ends the sequence.
    for (const Row& step : steps) {
        others += formatText(R"(<reaction obj="%d" st="count" stz="%s"/>)", step.name,
                             step.name == steps.back().name ? "work" : "active");
        tallies += Rig::tally(step.name);
    }
    // The kept object is left open here: the parts go inside it, and the return closes it.
    others += "</obj>" + tallies + formatText(R"(<obj id="%d" type="image" persist="2" x="%d">)", kKept, x);
    for (const Row& part : parts)
        others += formatText(R"(<obj id="%d" type="image" x="%d"/>)", part.id, x);
    // The 1000 coins are enough for the unlocks at 1 each, as a game has 84 acts at most before
    // finish().
    return {.economy = {R"(begRes1="1000" maxEn="1000" dExp="0,9999")", map()}, .others = others + "</obj>"};
}

/// As the Viewers left a saved game that did not name rows yet.
void forgetNames(GData& element) {
    // A copy is walked, since removing an attribute changes the list.
    for (const GData::Attribute& each : std::vector(element.attrs())) {
        // Drops the lists of names, such as ids and done, and the descriptions of goals, such as
        // g0, which start with a g and end with a digit.
        if (each.name.ends_with("ids") || each.name == "done" || each.name == "changed" ||
            (each.name.starts_with('g') && std::isdigit(each.name.back())))
            element.removeAttr(each.name);
    }
    for (const GDataPtr& child : element.children())
        forgetNames(*child);
}

/// Plays such a game while its maker changes it, and knows by name what the player has.
class UpdatedGame {
public:
    // m_design is declared before m_rig, so the scene can be made from it here. The generate lets
    // the tasks arrive before the first act.
    explicit UpdatedGame(unsigned seed) : m_random(seed), m_rig(m_design.scene()) {
        m_rig.log.on = false;
        m_rig.command(Rig::kTasks, "generate");
        for (const Row& step : m_design.steps)
            m_stepsLeft.insert(step.id);
    }

    // Does one random act out of seven and notes by id what it should leave behind. Locations and
    // monsters are addressed by place, so their id is looked up in the current version.
    void play() {
        switch (below(7)) {
        case 0: {
            const int index = anyOf(m_design.locations);
            m_rig.run("unlock", index);
            m_bought.insert(idAt(m_design.locations, index));
            return;
        }
        case 1:
            return winLocation(anyOf(m_design.locations));
        case 2:
            return winMonster();
        case 3: {
            const int item = idAt(m_design.items, anyOf(m_design.items));
            m_rig.run("col_item_param", item);
            ++m_items[item];
            return;
        }
        case 4:
            return useZone();
        case 5:
            // The kept object gets a new value each time, together with one random part; the
            // assignment inside the call notes it.
            for (const int id : {kKept, idAt(m_design.parts, anyOf(m_design.parts))})
                m_rig.object(id).setParamInt("coins", m_coins[id] = below(5));
            return;
        default:
            // One generated goal at a time: the next is asked for after the last has been won or
            // its location has gone.
            if (m_goal >= 0)
                return;
            const int index = anyOf(m_design.locations);
            m_rig.object(Rig::kTasks).setParamInt("gen_loc", index);
            m_rig.command(Rig::kTasks, "generate");
            m_goal = idAt(m_design.locations, index);
        }
    }

    // Takes the game to a new version. The order matters: the old game is saved first, then the
    // design and the notes change, and the new scene is started last.
    void update() {
        // The first update with named rows leaves the lists in their order.
        const bool isFromOldViewer = std::exchange(m_isFirstVersion, false) && below(2) == 0;
        m_rig.object(Rig::kOptions).state("save");
        // The save of an old Viewer is made by editing the file, so the game must be stopped
        // before that and not write over it. Otherwise it is killed half of the time.
        if (isFromOldViewer || below(2) == 0)
            m_rig.kill();
        for (Rows* rows : {&m_design.locations, &m_design.monsters, &m_design.anomalies, &m_design.items,
                           &m_design.steps, &m_design.parts}) {
            // In the update from an old Viewer the parts stay as they are, and the other lists can
            // just grow at the end.
            if (!isFromOldViewer || rows != &m_design.parts)
                change(*rows, isFromOldViewer);
        }
        if (isFromOldViewer) {
            forgetSavedNames();
        } else {
            m_design.x = below(3);
            changeGoals();
        }
        forgetWhatIsGone();
        m_rig.update(m_design.scene());
        // The player may kill the new version before or after it has written what has moved.
        for (; below(2) == 0; m_rig.restart()) {
            // The new version runs for 0 to 11 seconds before it is killed. The chance of another
            // pass is a half, so several kills may follow each other.
            m_rig.step(below(12) * 1000);
            m_rig.kill();
        }
        m_rig.run("update");
        m_rig.command(Rig::kTasks, "generate");
    }

    // The loops walk the rows of the current version, so notes about rows that have left the game
    // do no harm. A row without a note is expected as 0, which the maps create when asked.
    void check() {
        const auto saved = [this](const char* list, int index, const char* value) {
            return m_rig.value(formatText("%s%d.%s", list, index, value));
        };
        for (int index = 0; const Row& each : m_design.locations) {
            EXPECT_EQ(saved("loc", index, "un"), m_bought.contains(each.id)) << each.id;
            EXPECT_EQ(saved("loc", index, "sl"), m_skills[each.id]) << each.id;
            // The open task keeps its anomaly at the wanted location; at other locations, and
            // after the task is done, the field is -1.
            const bool isHaunted = m_taskIsOpen && each.id == m_design.wantedLocation;
            EXPECT_EQ(saved("loc", index, "an"), isHaunted ? placeOf(m_design.anomalies, m_design.wantedAnomaly) : -1);
            ++index;
        }
        for (int index = 0; const Row& each : m_design.monsters)
            EXPECT_EQ(saved("mon", index++, "sl"), m_skills[each.id]) << each.id;
        const std::vector<IEconomy::Holdings> holdings = m_rig.object<IEconomy>(Rig::kEconomy).holdings();
        for (const auto& item : holdings.front().items)
            EXPECT_EQ(item.count, m_items[item.id]) << item.id;
        for (const auto& [id, coins] : m_coins) {
            EXPECT_EQ(m_rig.object(id).getParamInt("coins"), coins) << id;
            // The coins must come from the save but x from the new version.
            EXPECT_EQ(m_rig.object(id).x, m_design.x) << id;
        }
        // Without a generated goal the save is read as -1, which is also what placeOf gives while
        // m_goal is -1.
        const std::string goal = m_rig.saved("tasks3.generated") == "1" ? m_rig.saved("tasks3.gt0.l") : "-1";
        EXPECT_EQ(goal, std::to_string(placeOf(m_design.locations, m_goal)));
    }

    /// What an update has left unfinished can be finished.
    void finish() {
        // From here on the option no longer holds the long task back, so the monster and the
        // locations decide alone.
        m_rig.options().setPlayerInt(kWord, 1);
        m_rig.command(Rig::kTasks, "check_multiple");
        for (const Row& goal : m_design.goals) {
            EXPECT_EQ(isDone(kLongTask), m_monsterIsBeaten && m_goalsMet.size() == m_design.goals.size()) << goal.id;
            // A goal met in an earlier version is not won again here, so an update that lost it
            // would leave the task open and fail the test.
            if (!m_goalsMet.contains(goal.id))
                winLocation(placeOf(m_design.locations, goal.id));
        }
        EXPECT_EQ(isDone(kLongTask), m_monsterIsBeaten);
        winMonster();
        EXPECT_TRUE(isDone(kLongTask));
        winLocation(placeOf(m_design.locations, m_design.wantedLocation));
        EXPECT_FALSE(m_taskIsOpen);
        // One use more than there are steps, which costs nothing: useZone() returns at once when
        // the zone is already at work.
        for (std::size_t use = 0; use <= m_design.steps.size(); ++use)
            useZone();
        EXPECT_EQ(m_rig.stateOf(kZone), "work") << "the door is shut for ever";
        EXPECT_THAT(m_stepsLeft, IsEmpty());
    }

private:
    int below(int limit) { return static_cast<int>(m_random() % static_cast<unsigned>(limit)); }
    // Needs at least one row, and change() does not erase the last one of a list.
    int anyOf(const Rows& rows) { return below(static_cast<int>(rows.size())); }
    static int idAt(const Rows& rows, int index) { return rows.at(static_cast<std::size_t>(index)).id; }

    // The skill rises with each win up to levels - 1: with 3 levels it goes 0, 1, 2 and stays
    // there. If an update has cut the levels to fewer than that, the skill is left as it is.
    void win(const std::string& game, const Rows& rows, int index) {
        const Row& row = rows.at(static_cast<std::size_t>(index));
        const int money = m_rig.value("res1");
        m_rig.run(game + "completed", index);
        EXPECT_EQ(m_rig.value("res1"), money + 1) << row.id;
        int& skill = m_skills[row.id];
        if (skill + 1 < row.levels)
            ++skill;
    }
    [[nodiscard]] bool isDone(int task) { return m_rig.saved(formatText("tasks3.t%d.s", task)) == "3"; }
    void winMonster() {
        win("monster_", m_design.monsters, anyOf(m_design.monsters));
        m_rig.command(Rig::kTasks, "check_multiple");
        m_monsterIsBeaten = true;
    }
    // The organizer has to check before isDone() is asked. The conditions are independent, as one
    // location can be the wanted one, a goal of the long task and the generated goal at once.
    void winLocation(int index) {
        win("", m_design.locations, index);
        m_rig.command(Rig::kTasks, "check_multiple");
        const int id = idAt(m_design.locations, index);
        if (id == m_design.wantedLocation)
            m_taskIsOpen = false;
        EXPECT_EQ(isDone(kTask), !m_taskIsOpen);
        if (placeOf(m_design.goals, id) >= 0)
            m_goalsMet.insert(id);
        if (id == m_goal)
            m_goal = -1;
    }
    // Finds out which step a click has led to by comparing the x of the counting objects before
    // and after.
    void useZone() {
        if (m_rig.stateOf(kZone) == "work")
            return;
        std::map<int, float> before;
        for (const Row& step : m_design.steps)
            before[step.id] = m_rig.object(step.name).x;
        // The zone starts at x 600 and is 99 wide and high, so this point is inside it.
        m_rig.click(650, 50);
        for (const Row& step : m_design.steps) {
            if (m_rig.object(step.name).x == before[step.id])
                continue;
            // A step may come again once no step is left undone, for instance after an update has
            // erased the last open one while the zone was still active.
            EXPECT_TRUE(m_stepsDone.insert(step.id).second || m_stepsLeft.empty()) << "done again: " << step.id;
            m_stepsLeft.erase(step.id);
            return;
        }
        ADD_FAILURE() << "the zone does nothing";
    }

    // Changes one list in one random way, or not at all. With onlyAppends the draw is 0 or 1, an
    // added row or nothing, so place, which is then the end of the list, is not dereferenced.
    void change(Rows& rows, bool onlyAppends) {
        const auto anywhere = [&] { return rows.begin() + (onlyAppends ? std::ssize(rows) : anyOf(rows)); };
        const auto place = anywhere();
        // The list is recognised by its address, so callers must pass the member of m_design
        // itself.
        const bool isPlayed = &rows == &m_design.locations || &rows == &m_design.monsters;
        // Items and parts are written by their ids, so another name would change nothing for them.
        const bool hasOtherNames = isPlayed || &rows == &m_design.anomalies || &rows == &m_design.steps;
        switch (below(onlyAppends ? 2 : 7)) {
        case 0: {
            // The new id also becomes the name. The counter starts at 1000, above the ids in the
            // first design.
            const Row added{m_nextName++, 1 + below(4)};
            rows.insert(place, isPlayed && below(2) == 0 ? Row{added.id, added.levels, kNameless} : added);
            return;
        }
        case 2:
            std::ranges::shuffle(rows, m_random);
            return;
        case 3:
            // Keeps one row for anyOf() and the two rows that the anomaly task depends on.
            if (rows.size() > 1 && place->id != m_design.wantedAnomaly && place->id != m_design.wantedLocation)
                rows.erase(place);
            return;
        case 4:
            place->levels = 1 + below(4);
            return;
        case 5:
            // Renames about half of the rows without moving them, while the shuffle above moves
            // them without renaming. So a named row keeps either its place or its name to be known
            // by.
            for (Row& row : rows)
                row.name = hasOtherNames && below(2) == 0 ? m_nextName++ : row.name;
            return;
        case 6:
            // A nameless row gets a name and moves in the same update, so just its screen is left
            // to know it by.
            for (Row& row : rows)
                row.name = row.name == kNameless ? m_nextName++ : row.name;
            std::ranges::shuffle(rows, m_random);
            return;
        default:
            return;
        }
    }
    void changeGoals() {
        const int added = idAt(m_design.locations, anyOf(m_design.locations));
        // A new goal goes to the front and so shifts the places of the others in the list.
        if (placeOf(m_design.goals, added) < 0)
            m_design.goals.insert(m_design.goals.begin(), {added});
        if (below(2) == 0)
            std::ranges::shuffle(m_design.goals, m_random);
        // Runs after the locations have changed. Goals without a location go first, then the met
        // ones that are no longer asked for, because finish() compares the sizes of both lists.
        std::erase_if(m_design.goals, [&](const Row& goal) { return placeOf(m_design.locations, goal.id) < 0; });
        std::erase_if(m_goalsMet, [&](int id) { return placeOf(m_design.goals, id) < 0; });
    }
    // Skills, purchases and items may stay noted, since check() looks just at rows that exist and
    // ids are not reused.
    void forgetWhatIsGone() {
        const auto isGone = [](const Rows& rows) { return [&rows](int id) { return placeOf(rows, id) < 0; }; };
        std::erase_if(m_stepsLeft, isGone(m_design.steps));
        std::erase_if(m_stepsDone, isGone(m_design.steps));
        // The kept object is not one of the parts and would otherwise count as gone.
        std::erase_if(m_coins,
                      [&](const auto& each) { return each.first != kKept && isGone(m_design.parts)(each.first); });
        if (isGone(m_design.locations)(m_goal))
            m_goal = -1;
    }
    // Edits the options file on disk, so it has to run between the kill of the old game and the
    // start of the new version.
    void forgetSavedNames() {
        const std::filesystem::path file = m_rig.host.userFolder() / GOptions::kFile;
        GData options;
        ASSERT_TRUE(options.load(file, true));
        forgetNames(options);
        ASSERT_TRUE(options.save(file).ok());
    }

    std::mt19937 m_random;
    Design m_design;
    Rig m_rig;
    // Source of new ids and new names alike, so a row that is added or renamed does not clash with
    // another.
    int m_nextName = 1000;
    bool m_isFirstVersion = true;

    std::set<int> m_bought;
    std::map<int, int> m_skills;
    std::map<int, int> m_items;
    std::set<int> m_stepsDone;
    // Holds the steps of the first design that are still to be done. Steps added later are not
    // entered, so finish() does not require them.
    std::set<int> m_stepsLeft;
    std::map<int, int> m_coins;
    // The id of the location, not its place, or -1 while there is no generated goal.
    int m_goal = -1;
    bool m_taskIsOpen = true;
    std::set<int> m_goalsMet;
    bool m_monsterIsBeaten = false;
};

// The location played is at place 1 and pays 7. Taking its neighbour for it would pay 5, and
// taking the added one 1000, so the sum tells which row was used.
TEST(Updates, AGameInProgressAndAWinThatIsNotPaidYetStayWithTheirLocation) {
    const auto location = [](int name, int reward) {
        return formatText(R"(<loc_hid name="%d" scr="%d"><level lres1="%d"/><level/></loc_hid>)", name,
                          Rig::kOtherScreenId, reward);
    };
    const std::string added = R"(<loc_hid name="21"><level lres1="1000"/></loc_hid>)";
    struct Case {
        const char* what;
        std::string after;
    };
    // First the played row moves from place 1 to 2. Then it is renamed while its neighbour keeps
    // the name 20 that both had. In the last case neither old name is left, and the place has to
    // do.
    for (const Case& each : {Case{"moved", added + location(20, 5) + location(20, 7)},
                             {"renamed", location(20, 5) + location(22, 7)},
                             {"both renamed", location(23, 5) + location(22, 7)}}) {
        for (const bool isWonBefore : {false, true}) {
            for (const bool isGlobal : {false, true}) {
                SCOPED_TRACE(formatText("%s, won %d, global %d", each.what, isWonBefore, isGlobal));
                const auto scene = [isGlobal](const std::string& locations) {
                    return Rig::Scene{.economy = {R"(wndroot2="90" animRes1="91")", locations},
                                      .others = Rig::windows({90, 91}),
                                      .isGlobal = isGlobal};
                };
                Rig rig(scene(location(20, 5) + location(20, 7)));
                // The location is known from the play before: the 0 here is not its place, and yet
                // its reward is expected.
                const auto win = [&rig] {
                    rig.run("completed", 0);
                    rig.arrive();
                };
                rig.run("play", 1);
                rig.arrive();
                if (isWonBefore)
                    win();
                rig.object(Rig::kOptions).state("save");
                rig.kill();
                rig.update(scene(each.after));
                if (!isWonBefore)
                    win();
                rig.restart();
                EXPECT_EQ(rig.value("res1"), 7);
            }
        }
    }
}

// The demo has just the second row of each list, so what was place 1 is place 0 there. Progress on
// the rows it lacks has to wait in the save until the full version returns.
TEST(Updates, WhatADemoLacksWaitsForTheFullGame) {
    const Design full;
    Design demo = full;
    demo.locations = {full.locations[1]};
    demo.monsters = {full.monsters[1]};
    demo.anomalies = {full.anomalies[1]};
    demo.items = {full.items[1]};
    // Locations 20 and 22 are not in the demo, so these goals would be written as place -1.
    demo.goals.clear();
    Rig::Scene fullScene = full.scene();
    // Belongs to no collection and runs for a time once used; it must still head the saved list
    // after both updates.
    fullScene.economy.children += R"(<item nm="8" begnum="1" tm="4000"/>)";
    Rig rig(fullScene);
    rig.command(Rig::kItems, "use_param", 8);
    for (const int place : {0, 2}) {
        rig.run("unlock", place);
        rig.run("completed", place);
    }
    rig.run("monster_completed", 0);
    for (const int item : {50, 51, 52, 52})
        rig.run("col_item_param", item);
    for (const Rig::Scene& version : {demo.scene(), fullScene}) {
        rig.object(Rig::kOptions).state("save");
        rig.update(version);
        rig.run("col_item_param", 51);
    }
    for (const char* reached : {"loc0.un", "loc0.sl", "loc2.un", "loc2.sl", "mon0.sl"})
        EXPECT_EQ(rig.value(reached), 1) << reached;
    const std::vector<IEconomy::Holdings> holdings = rig.object<IEconomy>(Rig::kEconomy).holdings();
    std::vector<int> counts;
    for (const auto& item : holdings.front().items)
        counts.push_back(item.count);
    // Item 51 is found once before the updates and once after each of the two, hence 3. Items 50
    // and 52 keep their 1 and 2 through the demo.
    EXPECT_THAT(counts, ElementsAre(1, 3, 2));
    EXPECT_THAT(rig.saved("ecomics1itms"), StartsWith("8, "));
}

TEST(Updates, ALocationThatIsBoughtOrPlayedStaysOpenThoughItNeedsAHigherLevelByNow) {
    const auto version = [](int opensAt) {
        return Rig::Scene{
            .economy = {R"(begRes1="50" wndroot="10" wndlevel="11" wndlevel2="12" dExp="0,1,99")",
                        formatText(R"(<loc_hid name="20" n="%d" leveldelta="2" priceres1="30"><level/></loc_hid>)",
                                   opensAt)},
            .others = Rig::windows({10, 11, 12})};
    };
    // Unlocking takes 30 of the 50 coins and leaves 20; playing a location that is open from level
    // 1 takes none. Both must then open window 10 although the limit has risen to 9.
    for (const auto& [act, opensAt, coins] : {std::tuple("unlock", 3, 20), {"play", 1, 50}}) {
        Rig rig(version(opensAt));
        rig.run(act, 0);
        rig.object(Rig::kOptions).state("save");
        rig.update(version(9));
        rig.run("location", 0);
        EXPECT_EQ(std::to_string(rig.value("res1")) + rig.stateOf(10), std::to_string(coins) + "open") << act;
        // With the limit at 2, one point of experience reaches the level that would open the
        // location. As it is open already, the plain level window 11 is expected.
        rig.update(version(2));
        rig.run("exp", 1);
        rig.run("level_up");
        EXPECT_EQ(rig.stateOf(11), "open") << act << ": the level has not opened it";
    }
}

// The first click uses step 100. In the next version 103 stands where 101 was, and in the last the
// order is 102, 100, 103. The player goes on with 102 and then 103, and 100 is not used again.
TEST(Updates, AZoneGoesOnWhereItsPlayerIsThoughHeWasElsewhereInTheVersionBetween) {
    const auto scene = [](const std::vector<int>& steps) {
        std::string zone =
            formatText(R"(<obj id="%d" type="activezone" w="99" h="99" state="active" saveopt="1">)", kZone);
        std::string tallies;
        for (const int step : steps) {
            zone += formatText(R"(<reaction obj="%d" st="count" stz="active"/>)", step);
            tallies += Rig::tally(step);
        }
        return Rig::Scene{.elsewhere = zone + "</obj>" + tallies};
    };
    // Visits the zone's screen for one click and returns, so the updates happen while the player
    // is elsewhere.
    const auto useZone = [](Rig& rig) {
        rig.engine().navigation.nextScreenId = Rig::kOtherScreenId;
        rig.arrive();
        rig.click(50, 50);
        rig.engine().navigation.nextScreenId = Rig::kScreenId;
        rig.arrive();
        rig.object(Rig::kOptions).state("save");
    };
    Rig rig(scene({100, 101, 102}));
    useZone(rig);
    // An older Viewer did not name them.
    rig.restart(0, {{"azones.z12.ids", ""}, {"azones.z12.done", ""}});
    for (const auto& steps : {std::vector{100, 103, 102}, {102, 100, 103}}) {
        rig.object(Rig::kOptions).state("save");
        rig.update(scene(steps));
    }
    useZone(rig);
    EXPECT_EQ(rig.object(102).x, 1);
    useZone(rig);
    EXPECT_EQ(rig.object(103).x, 1);
    EXPECT_EQ(rig.object(100).x, 0);
}

// The first version has neither energy nor the second currency; the next brings 50 and 20. Once
// both are spent, another start must not hand them out again, even after a kill.
TEST(Updates, GiveAnOldPlayerOnceTheEnergyAndTheCurrencyThatTheyBring) {
    const std::string former = R"(dExp="0,9999")";
    Rig rig({.economy = {former}});
    rig.run("update");
    rig.update({.economy = {former + R"( maxEn="50" tmEn="99999" begRes2="20")"}});
    rig.run("update");
    EXPECT_EQ(rig.value("energy"), 50);
    EXPECT_EQ(rig.value("res2"), 20);
    for (const char* spent : {"ecomics1.energy", "ecomics1.res2"})
        rig.options().setPlayerInt(spent, 0);
    rig.restartAfterKill();
    rig.run("update");
    EXPECT_EQ(rig.value("energy"), 0);
    EXPECT_EQ(rig.value("res2"), 0);
}

class RandomUpdates : public TestWithParam<unsigned> {};

TEST_P(RandomUpdates, LeaveThePlayerWhatHeHad) {
    UpdatedGame game(GetParam());
    // Seven updates with twelve acts before each. The loop ends at the first failure, as later
    // versions would build on a wrong state.
    for (int version = 1; version < 8 && !HasFailure(); ++version) {
        for (int act = 0; act < 12; ++act)
            game.play();
        game.update();
        game.check();
    }
    game.finish();
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomUpdates, ValuesIn(test::seedsOr({1, 2, 3, 4, 5, 6, 7, 8})),
                         PrintToStringParamName());

} // namespace
} // namespace tessarine::viewer
