/*
 * Plays a small town game by clicking its windows, and checks the options it reports and the
 * colours it draws. Clicks are followed by waits, since the game answers in its own time, and a
 * wait that fails throws through require. Amounts carry over from step to step within a journey,
 * so a step added or moved shifts the numbers after it. A restart ends the game and starts the
 * same folder at another time, which shows what was saved and what time brings about. The last
 * test leaves the game aside and checks that the editor saves the project without losing anything.
 */
#include "tests/journeys/economy/TownGame.h"
#include "tests/support/playing/PlayedGame.h"
#include "tests/support/project/TestEditor.h"
#include "viewer/base/GData.h"

namespace tessarine::test {
namespace {

/// A player at the town game's exported build. A failed wait throws, which ends the journey.
class EconomyJourney : public testing::Test {
protected:
    // An exception leaves nested helpers at once, where an ASSERT would return only from the
    // innermost. GoogleTest records it as a failure and still runs TearDown, which can then keep
    // the picture.
    static void require(bool holds, const QString& what) {
        if (!holds)
            throw std::runtime_error(what.toStdString());
    }
    void TearDown() override {
        if (HasFailure() && !game.window().isEmpty())
            game.keepPicture(QString("failed-") + testing::UnitTest::GetInstance()->current_test_info()->name());
    }

    void start(const QString& time = "12:00:00") {
        // Exported once per test, so that a restart finds the same folder. A journey that sets the
        // folder beforehand skips the export.
        if (folder.isEmpty())
            folder = game.exportBuild(town.project.projectFile());
        require(game.start(folder, {"--time", "01.06.2030 " + time}), "the game does not start");
        // The map must be drawn before the first click.
        seeColour({110, 300}, TownGame::kMapColour);
    }
    void restart(const QString& time) {
        require(game.quit(), "the game ends badly: " + game.output());
        start(time);
    }
    void see(const QString& option, const QString& value) {
        // The wait stands on its own line because the order in which arguments are evaluated is
        // not fixed: the message must read the option after the wait, not before it.
        const bool seen = game.awaitOption(option, value);
        require(seen, option + " is " + game.option(option) + ", not " + value);
    }
    void see(const QString& counter, int value) { see("shown." + counter, QString::number(value)); }
    void seeColour(QPoint point, QRgb colour) {
        require(game.awaitColour(point, colour),
                QString("no %1 at %2, %3").arg(QColor(colour).name()).arg(point.x()).arg(point.y()));
    }
    /// The ids of objects stand in the names of their values; here each of them is written as "$name@".
    void seeValue(const QString& key, const QString& value) { see(town.scene.withIds("p0." + key).remove('@'), value); }
    void seeOwned(TownGame::Ware ware, int count) {
        seeValue(QString("eitems$items@.i%1").arg(120 + ware), QString::number(count));
    }

    [[nodiscard]] QPoint placeOf(const QString& name) const { return town.scene.placeOf(name); }
    // Rows are 50 pixels high, and the name's place counts from the row's start: row 2 lies 100
    // pixels below row 0.
    [[nodiscard]] QPoint inRow(const QString& table, int row, const QString& name) const {
        return placeOf(table) + QPoint(0, 50 * row) + placeOf(name);
    }
    void click(const QString& button) { game.click(placeOf(button)); }
    // Waiting for the state keeps the next click from coming too early. If the window already has
    // that state, the wait proves nothing, so pass a state that differs from the present one.
    void open(QPoint place, const QString& window, const QString& state = "open") {
        game.click(place);
        see("state." + window, state);
    }
    void open(const QString& button, const QString& window, const QString& state = "open") {
        open(placeOf(button), window, state);
    }
    void close(const QString& window) { open(window + ".close", window, "hide"); }
    /// Starts the game of the window that is open, and ends it with one of the stand-in buttons.
    void play(const QString& starter, const QString& ending, const QString& resultWindow) {
        click(starter);
        // Read beside the place that is clicked, to be sure the game has come up before its ending
        // is chosen.
        seeColour(placeOf("win") + QPoint(-36, 0), SceneWriter::kButtonColour);
        open(ending, resultWindow);
    }
    // Expects a player who owns none of the ware, as the count is checked from 1 upwards after
    // each click.
    void buy(TownGame::Ware ware, int owned) {
        open("Store", "shop");
        open(inRow("list", ware, "ware.btnSell"), "buwnd");
        for (int count = 1; count <= owned; ++count) {
            click("bubuy");
            seeOwned(ware, count);
        }
        close("buwnd");
        close("shop");
    }
    // Which task this opens depends on what was finished before, so the calls must keep to the
    // order of the tasks.
    void openTopRow(const QString& window, const QString& state = "show") { open("taskTable", window, state); }

    TownGame town;
    PlayedGame game;
    QString folder;
};

TEST_F(EconomyJourney, ALocationAMonsterAndAnHourAway) {
    start();
    open("Fog", "Garden", "anomaly_0");
    open("Garden.open", "wndroot");
    for (const auto& [counter, value] :
         {std::pair{"cntleven", 10}, {"cntlevenan", 5}, {"cntres1award", 18}, {"cntres1awardan", 10}})
        see(counter, value);
    seeColour(placeOf("tblcol") + QPoint(0, 14), TownGame::kLeafColour);
    game.keepPicture("location");
    play("play", "win", "wndroot2");
    see("state.flyer", "collection");
    see("state.wndlevel2", "open");
    // The 100 at the start, plus the awards of 18 and 10 shown before the game.
    see("cntRes1", 128);
    // Playing the Garden has moved the anomaly on to the Cellar.
    see("state.Cellar", "anomaly_0");
    // Here the key goes on right after the object's name, so only the '@' marks where the name
    // ends.
    seeValue("ecomics$economy@col110", "0");
    close("wndlevel2");
    game.keepPicture("result");
    close("wndroot2");

    open("troll", "wndroot3", "open_item");
    // The window was in the state "open_item"; buying the item brings it to "open" and costs 8.
    open("btnitem3", "wndroot3");
    see("cntRes1", 120);
    play("fight", "beat", "wndroot4");
    see("cntRes1", 123);
    seeValue("ecomics$economy@.mon0.sl", "1");
    close("wndroot4");
    open("troll", "wndroot3");
    play("fight", "lose", "wndroot4");
    // A defeat takes back the step that the victory gave.
    seeValue("ecomics$economy@.mon0.sl", "0");
    close("wndroot4");
    see("cntEn", 40);

    click("Patch");
    seeValue("redeem_patch.num", "1");
    restart("13:05:00");
    // Nothing is clicked here: after 65 minutes on the game's clock the window opens by itself.
    see("state.wndredeem", "open_res2");
    see("cntEn", 46);
    close("wndredeem");
    see("cntRes2", 7);
    open("troll", "wndroot3");
    play("fight", "lose", "wndroot4");
    // The fight has cost 5 of the 46.
    see("cntEn", 41);
    see("cntRes1", 123);
    see("cntLev", 2);
}

TEST_F(EconomyJourney, ARealBattleAndRealHiddenObjectsThatAreCollected) {
    start();
    // The battle uses up both charms, as the count of 0 below shows.
    buy(TownGame::Charm, 2);
    open("ogre", "wndroot3");
    click("fight");
    seeColour(placeOf("strike") + QPoint(-36, 0), SceneWriter::kButtonColour);
    game.keepPicture("battle");
    click("strike");
    // The second strike ends the battle.
    open("strike", "wndroot4");
    // Two charms at 4 each and a prize of 30 make 122.
    see("cntRes1", 100 - 2 * 4 + 30);
    see("cntEn", 43);
    seeOwned(TownGame::Charm, 0);
    close("wndroot4");

    open("Garden.open", "wndroot");
    play("play", "win", "wndroot2");
    see("state.wndlevel2", "open");
    close("wndlevel2");
    close("wndroot2");
    open("Cellar.open", "wndroot");
    click("play");
    seeColour(TownGame::kHiddenApple, TownGame::kAppleColour);
    game.keepPicture("cellar");
    game.click(TownGame::kHiddenApple);
    // The amulet is the last object to find, so this click ends the game.
    open(TownGame::kHiddenAmulet, "wndroot2");
    see("cntRes2", 6);
    see("keepsakes", "all");
    restart("12:05:00");
    // The shelf is looked at after a restart, so the finds must have been saved.
    seeColour(TownGame::kShelf, TownGame::kAppleColour);
    seeColour(TownGame::kShelf + QPoint(50, 0), TownGame::kAmuletColour);
    game.keepPicture("keepsakes");
}

TEST_F(EconomyJourney, TheShopAndACollection) {
    start();
    open("Store", "shop");
    seeColour(inRow("list", TownGame::Amulet, "") + QPoint(-220, 14), TownGame::kAmuletColour);
    const QPoint edge(-36, 0);
    game.press(inRow("list", TownGame::Chest, "ware.btnSell"));
    seeColour(inRow("list", TownGame::Chest, "ware.btnSell") + edge, SceneWriter::kPressedColour);
    // Only the row under the pointer may look pressed, though the rows share one button's name.
    seeColour(inRow("list", TownGame::Apple, "ware.btnSell") + edge, SceneWriter::kButtonColour);
    game.keepPicture("store");
    game.release(inRow("list", TownGame::Chest, "ware.btnSell"));
    see("state.buwnd", "open");
    close("buwnd");
    close("shop");
    buy(TownGame::Apple, 3);
    buy(TownGame::Amulet, 1);
    buy(TownGame::Chest, 1);

    open("Bag", "shop");
    game.keepPicture("bag");
    // The bag lists apples, the amulet and the chest in rows 0 to 2. Using the chest yields a
    // fourth apple.
    game.click(inRow("list", 2, "own.btnUse"));
    seeOwned(TownGame::Apple, 4);
    open(inRow("list", 0, "own.btnSell1"), "suwnd");
    click("subuy");
    // The five wares cost 45 and the apple sold brings 2, which leaves 57.
    see("cntRes1", 100 - 15 - 10 - 20 + 2);
    close("suwnd");
    game.click(inRow("list", 0, "own.btnUse"));
    see("cntEn", 60);
    game.click(inRow("list", 1, "own.btnUse"));
    require(waitUntil([&] { return game.option("shown.effectTime").toInt() > 0; }), "the amulet is not in its panel");
    game.keepPicture("amulet");
    seeValue("ecomics$economy@.ittimes.itm121", "0");
    seeColour({600, 39}, TownGame::kMapColour);
    close("shop");
    open("Craft", "shop");
    open(inRow("list", 0, "recipe.btnMake"), "cuwnd");
    game.keepPicture("craft");
    click("cucraft");
    seeOwned(TownGame::Pie, 1);
    close("cuwnd");
    close("shop");

    open("Sets", "sets");
    game.keepPicture("collections");
    open(inRow("collTable", 0, "set.btnSell1"), "wndcharger");
    click("wndchargerbutton");
    seeOwned(TownGame::Glue, 1);
    close("wndcharger");
    // The same button led to the charger before; now that the glue is owned, it hands out the
    // reward.
    open(inRow("collTable", 0, "set.btnSell1"), "wndcolrew");
    see("cntRes2", 9);
    seeOwned(TownGame::Crown, 1);
}

TEST_F(EconomyJourney, TasksMiniGamesAndLogbooks) {
    start();
    click("Tasks");
    seeValue("tasks$tasks@.t130.s", "1");
    openTopRow("task");
    click("hint");
    seeValue("tasks$tasks@.t130.h", "0");
    game.keepPicture("task");
    game.click(inRow("task.table", 0, "goal.buy"));
    see("cntRes1", 93);
    close("task");
    open("Check", "done", "show");
    close("done");
    click("Check");
    see("cntExp", 3);
    seeValue("tasks$tasks@.t131.s", "1");
    // The second task runs out while the game is closed, and its loss is shown at the start.
    restart("12:30:00");
    see("state.done", "lose");
    close("done");
    see("cntRes1", 118);

    click("Tasks");
    seeValue("tasks$tasks@.eraser", "123");
    game.keepPicture("rows");
    // Closing each of these windows finishes its task, and the next one moves up to the top row.
    for (const char* window : {"whoErase", "whoRoul"}) {
        openTopRow(window);
        close(window);
    }
    seeOwned(TownGame::Charm, 1);
    openTopRow("quiz");
    game.keepPicture("year");
    // The game picks the year, so the right button is found through the option.
    open("year" + game.option("year"), "quiz", "win");
    close("quiz");
    openTopRow("who");
    open("owner", "who", "win");
    close("who");
    see("cntRes2", 3);

    click("Riddle");
    seeValue("tasks$tasks@.gplt0.i", "111");
    openTopRow("task", "char_1");
    close("task");
    click("Errand");
    seeValue("tasks$tasks@.generated", "1");
    openTopRow("who2");
    close("who2");
    open("Garden.open", "wndroot");
    play("play", "win", "wndroot2");
    see("state.wndlevel2", "open");
    close("wndlevel2");
    close("wndroot2");
    open("Check", "done", "char_1");
    close("done");
    open("Check", "who2", "win");
    close("who2");
    // The location pays its 18 without the extra 10, as no anomaly was opened there.
    see("cntRes1", 118 + 18 + 11);
    see("cntRes2", 7);

    open("Diary", "diary");
    seeValue("tasks$tasks@.t132.s", "3");
    // Columns are 25 pixels wide and rows 20 high, so this is 50 to the right and 360 down.
    const QPoint decade = placeOf("centuries") + QPoint(2 * 25, 18 * 20);
    seeColour(decade, QColor(Qt::red).rgb());
    game.keepPicture("diary");
    open(decade, "decade");
    game.keepPicture("decade");
}

TEST_F(EconomyJourney, AnOfferOpensOnceAtTheSplitTestsPrice) {
    folder = town.project.folder();
    start();
    open("Offers", "offer");
    const QString choice = game.option(town.scene.withIds("p0.splitmanager$split") + ".split1");
    // Either choice is valid; the price only has to agree with it.
    see("price", choice == "0" ? "2" : "3");
    click("pay");
    see("cntRes2", 50);
    close("offer");
    restart("12:10:00");
    click("Offers");
    // That no offer opens cannot be waited for. The store opening shows that the game has gone on
    // past the click, so the count can be read.
    open("Store", "shop");
    EXPECT_EQ(game.option("offers"), "1");
    seeValue("splitmanager$split@.split1", choice);
}

/// Lists what an element of the first file has that the second lacks.
void findLosses(const viewer::GData& before, const viewer::GData& after, QStringList& losses) {
    // The comparison goes one way: what the second file has in addition is not reported.
    for (const auto& [name, value] : before.attrs()) {
        if (after.getStr(name) != value)
            losses << QString::fromStdString(before.tag() + '.' + name + '=' + value);
    }
    std::map<std::string, std::size_t> seen;
    for (const viewer::GDataPtr& child : before.children()) {
        const viewer::GDataGroup twins = after.findGroup(child->tag());
        // Children are paired by their position among those of the same tag, so the second of a
        // kind meets the second. A child without a twin is listed by its tag alone.
        if (const std::size_t position = seen[child->tag()]++; position < twins.size())
            findLosses(*child, *twins[position], losses);
        else
            losses << QString::fromStdString(child->tag());
    }
}

TEST(EconomyInTheEditor, OpensAndSavesWithoutLoss) {
    const TownGame town;
    viewer::GData before;
    viewer::GData after;
    // Loaded before the editor saves, because saving writes to this same file.
    ASSERT_TRUE(before.load(toPath(town.project.layoutFile())));
    TestEditor editor;
    ASSERT_TRUE(editor.storage.openProject(town.project.projectFile()));
    ASSERT_TRUE(editor.storage.saveProject());
    ASSERT_TRUE(after.load(toPath(town.project.layoutFile())));

    QStringList losses;
    int compared = 0;
    for (const viewer::GDataPtr& object : before.getGroupAt("stages.stg.obj")) {
        const std::string type = object->getStr("type");
        for (const viewer::GDataPtr& saved : after.getGroupAt("stages.stg.obj")) {
            if (saved->getInt("id") == object->getInt("id") &&
                (type.starts_with('e') || type.ends_with("manager") || type == "taskorganizer" || type == "store" ||
                 type == "wallet" || type == "collection" || type == "lncustomlogbook")) {
                findLosses(*object, *saved, losses);
                ++compared;
            }
        }
    }
    // Without this count the test would also pass if no object had been compared at all.
    EXPECT_EQ(compared, 10);
    EXPECT_THAT(losses, testing::IsEmpty());
}

} // namespace

} // namespace tessarine::test
