/*
 * Checks how edits in the isomap editor's tables of nodes, edges and crossroads reach the object's
 * data. Edges and crossroads refer to nodes by row number, so removing a node has to renumber
 * them, whether it is done in the table or in the scene. Edits are checked when the user leaves
 * the dialog or saves: a fault holds the dialog open, but if the object itself is deleted or
 * changes type, the dialog closes and keeps what is valid.
 */
#include "tests/support/editors/EditorsRig.h"

#include "levelcomposer/sceneview/building/GraphMode.h"
#include "project/objects/ObjectIsomap.h"
#include "tests/support/panels/PanelRig.h"

#include <QApplication>
#include <QTableView>
#include <QTest>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

struct IsomapEditor : testing::Test, test::EditorsRig {
    IsomapEditor() {
        createSample({"isomap"});
        // The 4 marks the edge from "a" to "c", the one that survives when "b" is deleted.
        map().setGraph({{"a", 0, 0}, {"b", 50, 0}, {"c", 100, 0}}, {{0, 1, 0, 1}, {1, 2, 0, 1}, {0, 2, 4, 1}});
        map().setCrossroads({{2, "0,1"}, {1, "0"}});
        openEditor("isomap");
    }

    [[nodiscard]] ObjectIsomap map() const { return ObjectIsomap(dataOf("isomap")); }
    [[nodiscard]] QTableView& table() const { return widget<QTableView>(); }
    // Without Return the cell is left in the middle of its edit, to test that the next action
    // takes the text over.
    void type(int row, int column, const QString& text, bool pressReturn = true) const {
        EXPECT_TRUE(test::typeInCell(table(), table().model()->index(row, column), text, pressReturn));
    }
};

TEST_F(IsomapEditor, ADeletedRowTakesItsEdgesAndRenumbersTheRest) {
    showTab("Nodes");
    test::selectRow(table(), "b");
    // No answer is queued, which counts as a refusal, so the row has to stay.
    press("deletePushButton");
    EXPECT_EQ(table().currentIndex().data(), "b") << "while the user has not agreed";
    prompts.answers = {Answer::Yes};
    press("deletePushButton");
    EXPECT_EQ(table().currentIndex().data(), "c");
    showTab("Edges");
    // Edges can be neither added nor typed here; they come from the graph in the scene.
    EXPECT_FALSE(press("addPushButton") || test::typeInCell(table(), table().model()->index(0, 0), "1"));
    reopen();
    EXPECT_THAT(map().getNodes(), ElementsAre(GraphNode{"a", 0, 0}, GraphNode{"c", 100, 0}));
    // With "b" gone, the edges 0-1 and 1-2 go too, and 0-2 becomes 0-1 because "c" moves up to row
    // 1. The crossroad at 2 with "0,1" becomes 1 with "0", and the one that stood at "b"
    // disappears.
    EXPECT_THAT(map().getEdges(), ElementsAre(GraphEdgeInfo{0, 1, 4, 1}));
    EXPECT_THAT(map().getCrossroads(), ElementsAre(CrossroadInfo{1, "0"}));

    openEditor("isomap");
    showTab("Nodes");
    press("deleteAllPushButton");
    EXPECT_EQ(test::outline(table()), "a c");
    prompts.answers = {Answer::Yes};
    press("deleteAllPushButton");
    dialog->close();
    EXPECT_EQ(xmlOf("isomap"), "");
}

TEST_F(IsomapEditor, TheGraphIsBuiltFromTheTablesAndComesBackToThem) {
    showTab("Nodes");
    press("addPushButton");
    prompts.answers = {Answer::Yes};
    press("deletePushButton");
    EXPECT_EQ(test::outline(table()), "a b c") << "the new row was current";
    press("addPushButton");
    type(3, 0, "d", false);
    press("buildGraphPushButton");
    ASSERT_TRUE(bench().scene.isBuilding() && !dialog->isVisible());
    EXPECT_EQ(map().getNodes().last(), GraphNode{"d"});

    auto& graph = *window.findChild<GraphMode*>();
    graph.press({51, 1}, 3);
    ASSERT_TRUE(test::trigger(window, "actionDeleteGraphNode"));
    // The place of the deleted node is pressed again, and no new node may come of it: the table
    // below lists "a c d".
    graph.press({50, 0}, 3);
    graph.stopGraphBuildingWithSave();
    ASSERT_TRUE(dialog->isVisible());
    showTab("Nodes");
    EXPECT_EQ(test::outline(table()), "a c d");
    EXPECT_EQ(map().getCrossroads(), (QList<CrossroadInfo>{{1, "0"}}));
}

TEST_F(IsomapEditor, AMovedNodeKeepsTheEndsOfItsRoads) {
    // The last text holds the road as pairs of x and y. Moving "b" to 80,7 changes the last pair
    // of the road that ends there and the first pair of the one that starts there, while the bend
    // at 25,9 stays.
    map().setGraph({{"a", 0, 0}, {"b", 50, 0}}, {{0, 1, 0, 1, "0,0,25,9,50,0"}, {1, 0, 0, 1, "50,0,0,0"}});
    dialog->close();
    openEditor("isomap");
    showTab("Nodes");
    type(1, 1, "80");
    type(1, 2, "7");
    dialog->close();
    EXPECT_THAT(map().getEdges(),
                ElementsAre(GraphEdgeInfo{0, 1, 0, 1, "0,0,25,9,80,7"}, GraphEdgeInfo{1, 0, 0, 1, "80,7,0,0"}));
}

TEST_F(IsomapEditor, AnEditedTableIsUnsavedWorkUntilCtrlS) {
    reopen();
    openEditor("isomap");
    showTab("Nodes");
    EXPECT_FALSE(window.isWindowModified());
    type(0, 0, "castle");
    EXPECT_TRUE(window.isWindowModified());
    // Qt delivers shortcuts to the active window, so Ctrl+S would be lost before that.
    ASSERT_TRUE(QTest::qWaitForWindowActive(dialog));
    QTest::keyClick(dialog, Qt::Key_S, Qt::ControlModifier);
    EXPECT_FALSE(window.isWindowModified());
    EXPECT_EQ(map().getNodes().first().name, "castle");
}

TEST_F(IsomapEditor, AFaultKeepsTheDialogOpenOnItsCell) {
    const std::tuple<const char*, const char*, const char*, int> faults[] = {
        {" ", "1", "Node for crossroad is missed.", 0},
        {"-1", "1", "Node for crossroad is invalid.", 0},
        {"3.5", "1", "Node for crossroad is invalid.", 0},
        {"1", "", "List of nodes for crossroad is missed.", 1},
        {"1", "1,,2", "List of nodes for crossroad is invalid.", 1},
        {"1", "1 2", "List of nodes for crossroad is invalid.", 1}};
    const std::function<void()> waysOut[] = {[&] { dialog->close(); },
                                             [&] { QTest::keyClick(dialog, Qt::Key_Escape); },
                                             [&] { press("buildGraphPushButton"); },
                                             [&] { openEditor("isomap2"); },
                                             [&] { trigger(Action::SaveProject); },
                                             [&] { window.close(); }};
    int round = 0;
    // There are as many faults as ways out, so each way meets one fault. Every round must add
    // exactly one prompt, or the index into the texts would no longer match.
    for (const auto& [node, nodes, text, column] : faults) {
        type(1, 0, node);
        type(1, 1, nodes);
        // Leaves the crossroads, so that the fault has to bring their tab back; the next round
        // types into that table again.
        showTab("Edges");
        waysOut[round++ % std::size(waysOut)]();
        EXPECT_TRUE(dialog->isVisible() && dialog->windowTitle().endsWith("  isomap"));
        EXPECT_EQ(prompts.texts().value(round - 1), text);
        EXPECT_EQ(table().currentIndex(), table().model()->index(1, column));
    }
    // The fault of the last round is still there. Neither saving nor a change of language may drop
    // the refused text from the table or let it into the map.
    trigger(Action::SaveProject);
    QEvent languageChange(QEvent::LanguageChange);
    QApplication::sendEvent(dialog, &languageChange);
    QCoreApplication::processEvents();
    EXPECT_EQ(table().model()->index(1, 1).data(), "1 2");
    EXPECT_EQ(map().getCrossroads().last(), (CrossroadInfo{1, "0"}));

    // Spaces around the list and a comma at its end are accepted, and the text is stored as typed.
    type(1, 1, " 1,2, ");
    showTab("Nodes");
    type(2, 0, "a");
    dialog->close();
    EXPECT_EQ(prompts.texts().last(), "Graph is invalid. The nodes 0 and 2 have the same name: a");
    EXPECT_EQ(map().getNodes().last().name, "c");

    // Names differ by case, so "A" may stand beside "a" and the check goes on to the number.
    type(2, 0, "A");
    type(2, 1, "east");
    dialog->close();
    EXPECT_EQ(prompts.texts().last(), "\"east\" is not a number.");
    EXPECT_EQ(table().currentIndex(), table().model()->index(2, 1));

    type(2, 1, "100");
    openEditor("isomap2");
    EXPECT_TRUE(dialog->windowTitle().endsWith("isomap2"));
    EXPECT_EQ(map().getCrossroads().last(), (CrossroadInfo{1, " 1,2, "}));
}

TEST_F(IsomapEditor, AFaultKeepsNoOtherEditFromComingBackWithTheMap) {
    // Valid and faulty edits are mixed here. The 1, "castle" and 60 must survive, while the empty
    // crossroad, the second "c" and "north" are dropped and leave the old values, as the lists
    // after the undo show.
    type(0, 0, "1");
    press("addPushButton");
    showTab("Nodes");
    type(0, 0, "castle");
    type(1, 0, "c");
    type(1, 1, "60");
    type(2, 2, "north");
    prompts.answers = {Answer::Yes};
    // Deleting the object leaves no chance to hold the dialog open, so the valid edits have to be
    // stored before the object goes, or undo would bring back the old map.
    QTest::keyClick(&bench().tree, Qt::Key_Delete);
    ASSERT_TRUE(test::waitUntil([&] { return !dialog->isVisible(); }));
    ASSERT_TRUE(bench().project.undo());
    EXPECT_THAT(map().getNodes(),
                ElementsAre(GraphNode{"castle", 0, 0}, GraphNode{"b", 60, 0}, GraphNode{"c", 100, 0}));
    EXPECT_THAT(map().getCrossroads(), ElementsAre(CrossroadInfo{1, "0,1"}, CrossroadInfo{1, "0"}));

    openEditor("isomap");
    showTab("Nodes");
    type(0, 0, "tower");
    type(1, 0, "c");
    // A change of type ends the editor in the same way, and one undo brings back the map with
    // "tower" in it.
    bench().properties.changeType("image");
    EXPECT_FALSE(dialog->isVisible());
    ASSERT_TRUE(bench().project.undo());
    EXPECT_EQ(map().getNodes().first().name, "tower");
}

} // namespace
} // namespace tessarine::level
