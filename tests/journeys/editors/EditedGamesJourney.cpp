// What a designer sets up in the editors of special objects is played by the real Viewer.

#include "tests/support/editors/EditorsRig.h"

#include "levelcomposer/sceneview/building/GraphMode.h"
#include "tests/support/panels/PanelRig.h"
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"

#include <QTableView>

namespace tessarine::test {
namespace {

// The place of the yellow button that begin() adds. play() takes the colour here as the sign that
// the game is on the screen.
constexpr QPoint kButton(60, 40);

// A test calls begin(), changes objects in their editors, calls play() and then judges the running
// game by its saved options and by colours. The machine 50 makes a fired event visible from
// outside, because its count is saved as "counted".
struct EditedGame : testing::Test, EditorsRig {
    /// Opens a game of these objects. Its yellow button runs the `commands` and saves, and the machine 50 counts.
    void begin(const QString& objects, const QString& commands = {}) {
        project.addImage(1, GameProject::box({80, 40}, Qt::yellow));
        project.addImage(2, GameProject::disc(40, Qt::red));
        for (int text = 1; text <= 3; ++text)
            project.addText(text, {"name", "description"}, {2});
        // The button sends machine 52 to "run", where the given commands stand before the save.
        // The saved options therefore already hold what the commands did.
        project.addScreen(objects + GameProject::tally(50, "counted") +
                          R"(<obj id="51" type="button" nm="button" res="1" x="60" y="40"><nst obj="52" st="run"/></obj>
                             <obj id="52" type="machine" nm="commands" passClk="1"><st id="idle"/><st id="run">)" +
                          commands + QString(R"(<set obj="%1" st="save"/></st></obj>)").arg(GameProject::kOptionsId));
        project.write();
        openProject(project.projectFile());
    }

    /// Saves, opens and saves again, and starts an exported build.
    [[nodiscard]] bool play() {
        // What the editors hold only in memory is lost by reopening, so it would be missing from
        // the build as well.
        reopen();
        trigger(level::Action::SaveProject);
        // Nothing may have been asked up to here. A test that has answered a question must
        // therefore empty the prompts before it calls play().
        EXPECT_EQ(prompts.texts(), QStringList());
        return game.start(game.exportBuild(project.projectFile())) && game.awaitColour(kButton, Qt::yellow);
    }

    void fill(int level, const level::PropertyList& values) const {
        for (const auto& [id, value] : values)
            setValue(browser(level), id, value);
    }

    GameProject project;
    PlayedGame game;
};

TEST_F(EditedGame, AReactionFiresOnAClick) {
    begin(R"(<obj id="1" type="activezone" nm="zone" x="400" y="300" w="100" h="100" state="active"/>)");
    openEditor("zone");
    add(1);
    fill(1, {{"obj", "50"}, {"st", "count"}});
    ASSERT_TRUE(play());
    // The point lies in the zone whether 400, 300 is its corner or its middle, as 20 is less than
    // half of the 100 pixels.
    game.click({420, 320});
    EXPECT_TRUE(game.awaitOption("counted", "1"));
}

TEST_F(EditedGame, ASalesEventSetsItsState) {
    begin(R"(<obj id="1" type="salesmanager" nm="sales"/>)", R"(<set obj="1" st="check"/>)");
    openEditor("sales");
    add(2, "event");
    fill(2, {{"ev_obj", "50"}, {"ev_st", "count"}});
    ASSERT_TRUE(play());
    game.click(kButton);
    EXPECT_TRUE(game.awaitOption("counted", "1"));
}

TEST_F(EditedGame, OneOfTwoSplitsIsApplied) {
    begin(
        R"(<obj id="1" type="splitmanager" nm="splits"/><obj id="2" type="image" nm="dot" res="2" x="200" y="300"/>)");
    openEditor("splits");
    add(1);
    setValue(browser(1), "id", "1");
    // Split "1" moves the dot to x 400 and split "2" to x 600. The dot starts at 200, so either
    // place proves that a split was applied.
    for (const auto& [name, x] : {std::pair("1", "400"), std::pair("2", "600")}) {
        add(2);
        setValue(browser(2), "id", name);
        add(3);
        fill(3, {{"obj", "2"}, {"par", "x"}, {"val", x}});
    }
    ASSERT_TRUE(play());
    game.click(kButton);
    const auto choice = [&] { return game.option("p0.splitmanager1.split1"); };
    // The test does not fix which split is taken. It waits until the choice has been saved and
    // derives the expected place from it: "0" means the first split and x 400, any other value x
    // 600.
    ASSERT_TRUE(waitUntil([&] { return !choice().isEmpty(); }));
    EXPECT_TRUE(game.awaitColour({choice() == "0" ? 400 : 600, 300}, Qt::red));
}

TEST_F(EditedGame, AMoverWalksTheRoadsThatOutlastADeletedNode) {
    // The mover starts at node 0 and finishes at node 2, which are the numbers after the deletion.
    // Reaching the finish makes machine 50 count.
    begin(
        R"(<obj id="1" type="isomap" nm="map"><obj id="2" type="isomover" nm="walker" x="100" y="400" start="0" finish="2"
        vel_max="400" res0="2" res1="2" res3="2" res4="2"><nst_finish obj="50" st="count"/></obj></obj>)",
        R"(<set obj="2" st="move"/>)");
    const QList<QPoint> nodes{{100, 400}, {400, 400}, {400, 200}, {700, 400}};
    openEditor("map");
    showTab("Nodes");
    for (int node = 0; node < nodes.size(); ++node) {
        press("addPushButton");
        auto& table = widget<QTableView>();
        typeInCell(table, table.model()->index(node, 1), QString::number(nodes[node].x()));
        typeInCell(table, table.model()->index(node, 2), QString::number(nodes[node].y()));
    }

    press("buildGraphPushButton");
    auto& graph = *window.findChild<level::GraphMode*>();
    // Two ways lead from node 0 to node 3, one over node 1 and one over node 2. Deleting node 1
    // cuts the first and leaves the second.
    for (const auto& [from, to] : {std::pair(0, 1), std::pair(1, 3), std::pair(0, 2), std::pair(2, 3)}) {
        // The start is selected in node mode and the end pressed in edge mode. The start is chosen
        // anew for each road, because the pairs do not form one chain: after 1 to 3 comes 0 to 2.
        graph.nodeMode();
        test::trigger(window, "actionSelectGraphNode");
        graph.press(nodes[from], 3);
        graph.edgeMode();
        graph.press(nodes[to], 3);
    }
    graph.stopGraphBuildingWithSave();
    showTab("Edges");
    // These are the starts of the four roads in the order in which they were drawn.
    EXPECT_EQ(outline(widget<QTableView>()), "0 1 0 2");

    showTab("Nodes");
    widget<QTableView>().setCurrentIndex(widget<QTableView>().model()->index(1, 0));
    prompts.answers = {Answer::Yes};
    // Node 1 at (400, 400) goes, and the later nodes move up: (400, 200) becomes 1 and (700, 400)
    // becomes 2. The mover's finish 2 is now the last point of the list, reached over the roads 0
    // to 1 and 1 to 2.
    press("deletePushButton");
    prompts = {};
    ASSERT_TRUE(play());
    game.click(kButton);
    EXPECT_TRUE(game.awaitOption("counted", "1"));
    EXPECT_TRUE(game.awaitColour(nodes.last(), Qt::red));
}

// The ids return in the names of the saved options: economy 1 is read under p0.ecomics1 and task
// organizer 3 under p0.tasks3.
const QString kEconomy =
    R"(<obj id="1" type="economics" nm="economy" items="2" tasks="3" dExp="0,1000" maxEn="50" param="0"/>
    <obj id="2" type="eitems" nm="items" economics="1"/>
    <obj id="3" type="taskorganizer" nm="tasks" economics="1" items="2"/>)";

TEST_F(EditedGame, TheLocationThatWasDraggedToTheTopPaysItsReward) {
    begin(kEconomy, R"(<set obj="1" st="play"/><set obj="1" st="completed"/>)");
    openEditor("economy");
    for (const auto& [name, reward] : {std::pair("Park", "18"), std::pair("Mill", "25")}) {
        add(1);
        typeInCell(list(1), list(1).currentIndex(), name);
        EXPECT_TRUE(dropOnRow(browser(1), "preview", *imageDrag(2)) && dropOnRow(browser(1), "name", *textDrag(1)));
        add(2, "level");
        setValue(browser(2), "lres1", reward);
        add(2);
    }
    // Mill was added last and is the current row, so dragging it to Park puts it on top. The
    // reward must then be Mill's 25; 18 would mean that the old order was played.
    dragCurrentRow(list(1), "Park");
    ASSERT_TRUE(play());
    game.click(kButton);
    EXPECT_TRUE(game.awaitOption("p0.ecomics1.res1", "25"));
}

TEST_F(EditedGame, TheFirstTaskIsHandedOut) {
    begin(kEconomy, R"(<set obj="3" st="generate"/>)");
    openEditor("tasks");
    // Both tasks have the same action on machine 50. A count of 1 thus fits one task being handed
    // out, where two would give 2.
    for (const int text : {1, 2}) {
        add(1);
        EXPECT_TRUE(dropOnRow(browser(1), "id", *textDrag(text)));
        add(2, "subt1");
        EXPECT_TRUE(dropOnRow(browser("completionAddedPropertyBrowser"), "item", *textDrag(3)));
        add(2, "beforeact");
        setValue(browser("activationActionPropertyBrowser"), "objEx", "50");
        setValue(browser("activationActionPropertyBrowser"), "stEx", "count");
    }
    // The loop leaves the second task current, so it is the one whose row "before" receives the
    // first.
    EXPECT_TRUE(dropOnRow(browser("activationFixedPropertyBrowser"), "before", *textDrag(1)));
    ASSERT_TRUE(play());
    game.click(kButton);
    EXPECT_TRUE(game.awaitOption("p0.tasks3.t1.s", "1"));
    EXPECT_TRUE(game.awaitOption("counted", "1"));
    // This is read after the two waits, when the saved options are known to hold the result.
    // Earlier it would pass simply because nothing had been saved.
    EXPECT_NE(game.option("p0.tasks3.t2.s"), "1");
}

} // namespace
} // namespace tessarine::test
