/*
 * Works on the statistics editor: a tree of groups, events and params below the row "events", the
 * property panel beside it, and a tab of global parameters. The tests type, drag, paste and create
 * through the widgets, then compare an outline such as 3[buy[sum shop] sell], where brackets hold
 * the children. Refusals are collected in prompts in the order they come. Reopening shows what was
 * really stored: a group exists only as the folder of its events, so an empty one is gone
 * afterwards.
 */
#include "tests/support/editors/EditorsRig.h"

#include "levelcomposer/editors/stat/ObjectStatTreeWidget.h"
#include "tests/support/panels/PanelRig.h"

#include <QAbstractItemModelTester>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

namespace tessarine::level {
namespace {

using test::dragCurrentRow;
using test::rowNamed;

const QString kTaken = "object with this name is already exist";

struct StatEditor : testing::Test, test::EditorsRig {
    void open(const QByteArray& events = {}) {
        createSample({"stat"});
        setXml("stat", "<events>" + events + "</events>");
        openEditor("stat");
        // Checks the model whenever it announces a change and aborts on an inconsistency. The
        // model is its parent, so the tester goes when the model does.
        new QAbstractItemModelTester(tree().model(), QAbstractItemModelTester::FailureReportingMode::Fatal,
                                     tree().model());
    }
    // Groups come from the folder attributes in order of first use: sell is third in the XML and
    // still joins buy under 3, and folder 0 is shown as group 1.
    void openFilled() {
        open(R"(<event folder="3" name="buy"><param param_name="sum"/><param param_name="shop"/></event>
                <event folder="0" name="win"><param param_name="sum"/></event><event folder="3" name="sell"/>)");
    }

    [[nodiscard]] QTreeView& tree() const { return widget<QTreeView>("projectTreeView"); }
    [[nodiscard]] ExtendedPropertyBrowser& panel() const { return browser("propertyBrowserStat"); }
    [[nodiscard]] QString shown() const { return test::outline(tree(), tree().model()->index(0, 0)); }
    [[nodiscard]] QString shownAfterReopening() {
        reopen();
        openEditor("stat");
        return shown();
    }
    bool menu(const QString& row, const QString& entry) const {
        test::selectRow(tree(), row);
        return test::chooseFromMenu(widget<ObjectStatTreeWidget>(), entry);
    }
    /// Offers the names one after the other, and gives up when the last is refused too.
    void create(const QString& parent, const QString& entry, const QStringList& names) {
        test::selectRow(tree(), parent);
        // The menu call below returns only when the naming dialog closes, so the names are posted
        // first and entered from its event loop. A refused name leaves the dialog open for the
        // next; a good one closes it, so only the last name may be acceptable.
        QTimer::singleShot(0, dialog, [this, names] {
            auto& naming = widget<QDialog>("CreateStatDialog");
            for (const QString& name : names) {
                naming.findChild<QLineEdit*>()->setText(name);
                naming.accept();
            }
            if (naming.isVisible())
                naming.reject();
        });
        EXPECT_TRUE(test::chooseFromMenu(widget<ObjectStatTreeWidget>(), entry));
    }
};

TEST_F(StatEditor, NewItemsGetOnlyNamesThatAreWellFormedAndFree) {
    open();
    // Three names are refused, and "007" is accepted as the number 7, which is why "7" counts as
    // taken further down.
    create("events", "add Group", {" 7", "0", "abc", "007"});
    const QString malformed = "A name is made of Latin letters, digits, \"_\", \"-\" and \"+\".";
    const QString notPositive = "group name had to be integer that is greater than 0";
    EXPECT_EQ(prompts.texts(), (QStringList{malformed, notPositive, notPositive}));
    prompts.shown.clear();
    create("events", "add Group", {"7", "2"});
    create("7", "Add Event", {"a.b", "buy"});
    // Event names are unique across groups: buy in group 7 blocks buy in group 2.
    create("2", "Add Event", {"buy"});
    // t_log_ses counts as taken although no row bears it, whereas a param may have the same name
    // as its event.
    create("buy", "add Param", {"t_log_ses", "buy"});
    EXPECT_EQ(prompts.texts(), (QStringList{kTaken, malformed, kTaken, kTaken}));
    EXPECT_EQ(shown(), "7[buy[buy]] 2");
    EXPECT_EQ(shownAfterReopening(), "7[buy[buy]]");
}

TEST_F(StatEditor, TheTreeAndThePanelRefuseTheSameNames) {
    openFilled();
    for (const auto& [row, name] :
         {std::pair("buy", "win"), std::pair("buy", "a b"), std::pair("3", "1"), std::pair("3", "x")})
        test::typeInCell(tree(), rowNamed(tree(), row), name);
    test::selectRow(tree(), "shop");
    for (const char* name : {"sum", "a b", "a.b", ""}) {
        setValue(panel(), "param_name", name);
        EXPECT_EQ(panel().findRow("param_name")->value, "shop") << name;
    }
    // Eight values were refused but five messages came, so some refusals are silent and just leave
    // the old name.
    EXPECT_EQ(prompts.texts(),
              (QStringList{kTaken, kTaken, kTaken, kTaken, "Event and Param name can't contain spaces"}));

    setValue(panel(), "param_name", "where");
    // The new number has to reach the folder of both buy and sell, or they would part on
    // reopening.
    test::typeInCell(tree(), rowNamed(tree(), "3"), "9");
    test::typeInCell(tree(), rowNamed(tree(), "win"), "won");
    EXPECT_EQ(panel().findRow("name")->value, "won");
    EXPECT_EQ(shownAfterReopening(), "9[buy[sum where] sell] 1[won[sum]]");
}

TEST_F(StatEditor, ACopyGetsAFreeNameForAsLongAsItsOriginalExists) {
    openFilled();
    EXPECT_FALSE(menu("1", "Paste Item"));
    menu("buy", "Copy Item");
    EXPECT_FALSE(menu("win", "Paste Item"));
    EXPECT_TRUE(menu("1", "Paste Item") && menu("3", "Paste Item"));
    menu("sum", "Copy Item");
    EXPECT_TRUE(menu("win", "Paste Item") && menu("sell", "Paste Item"));
    // An event copy takes the next suffix free in the whole tree: buy_1 in group 1, then buy_2 in
    // group 3. Params need to differ only within their event, so the copy becomes sum_1 in win but
    // stays sum in sell.
    EXPECT_EQ(shown(), "3[buy[sum shop] sell[sum] buy_2[sum shop]] 1[win[sum sum_1] buy_1[sum shop]]");

    menu("3", "Remove Item");
    EXPECT_TRUE(rowNamed(tree(), "3").isValid()) << "while the user has not agreed";
    prompts.answers = {Answer::Yes};
    menu("3", "Remove Item");
    // The copied sum was the one in buy, which went with group 3. The sum in win is another item
    // and does not keep the copy usable.
    EXPECT_FALSE(menu("win", "Paste Item"));
    EXPECT_EQ(shownAfterReopening(), "1[win[sum sum_1] buy_1[sum shop]]");
}

TEST_F(StatEditor, EventsAreDraggedToGroupsAndParamsToEvents) {
    openFilled();
    test::selectRow(tree(), "shop");
    EXPECT_FALSE(dragCurrentRow(tree(), "1"));
    // A drop on the event itself puts the param first, giving win[shop sum]. The sum of buy then
    // lands below shop and has to become sum_1.
    EXPECT_TRUE(dragCurrentRow(tree(), "win"));
    EXPECT_EQ(tree().currentIndex().data(), "shop");
    test::selectRow(tree(), "sum");
    EXPECT_TRUE(dragCurrentRow(tree(), "shop", true));
    EXPECT_EQ(shown(), "3[buy sell] 1[win[shop sum_1 sum]]");

    test::selectRow(tree(), "3");
    EXPECT_FALSE(dragCurrentRow(tree(), "1"));
    test::selectRow(tree(), "buy");
    EXPECT_TRUE(dragCurrentRow(tree(), "sell", true));
    // buy is current and sell joins the selection, so a single drag moves both. Group 3 remains as
    // an empty row until the reopening.
    tree().selectionModel()->select(rowNamed(tree(), "sell"), QItemSelectionModel::Select);
    EXPECT_TRUE(dragCurrentRow(tree(), "1"));
    EXPECT_EQ(shown(), "3 1[buy sell win[shop sum_1 sum]]");
    EXPECT_TRUE(tree().isExpanded(rowNamed(tree(), "win")));
    tree().selectAll();
    EXPECT_FALSE(dragCurrentRow(tree(), "3"));
    EXPECT_EQ(shownAfterReopening(), "1[buy sell win[shop sum_1 sum]]");
}

TEST_F(StatEditor, ADragFromAGroupSelectsNoRunOfRows) {
    openFilled();
    const auto centreOf = [&](const char* row) { return tree().visualRect(rowNamed(tree(), row)).center(); };
    // In Qt's extended selection mode, moving the mouse with the button down can select the rows
    // it passes. Here the pressed group has to remain the only selected row.
    test::sendMouse(*tree().viewport(), QEvent::MouseButtonPress, centreOf("3"));
    for (const char* row : {"buy", "sell"})
        test::sendMouse(*tree().viewport(), QEvent::MouseMove, centreOf(row));
    test::sendMouse(*tree().viewport(), QEvent::MouseButtonRelease, centreOf("sell"));
    EXPECT_EQ(tree().selectionModel()->selectedIndexes(), QModelIndexList{rowNamed(tree(), "3")});
}

TEST_F(StatEditor, ShiftIsIgnoredAndF10OpensAndClosesAll) {
    openFilled();
    EXPECT_EQ(dialog->focusWidget(), &tree());
    // Neither Shift+Down nor a Ctrl click on group 3 may move the current row away from the root.
    QTest::keyClick(&tree(), Qt::Key_Down, Qt::ShiftModifier);
    QTest::mouseClick(tree().viewport(), Qt::LeftButton, Qt::ControlModifier,
                      tree().visualRect(rowNamed(tree(), "3")).center());
    EXPECT_EQ(tree().currentIndex().data(), "events");
    for (const bool open : {true, false}) {
        QTest::keyClick(&tree(), Qt::Key_F10);
        EXPECT_EQ(tree().isExpanded(rowNamed(tree(), "buy")), open);
    }
}

TEST_F(StatEditor, AnObjectOfAnyScreenIsDroppedOnAParamAndUndoneAfterAMove) {
    openFilled();
    const int ball = object("ball").id();
    const auto objects = dragMimeData(encodeDrag(ObjectsDrag{bench().storage.getProjectDir(), {ball}}));
    test::selectRow(tree(), "buy");
    EXPECT_FALSE(panel().findRow("folder") || dropOnRow(panel(), "name", *objects));
    test::selectRow(tree(), "shop");
    // Dropped on the name row, the object still ends up in obj.
    EXPECT_TRUE(dropOnRow(panel(), "param_name", *objects));
    EXPECT_TRUE(panel().findRow("obj")->text(PropertyRow::kValueColumn).startsWith("ball"));
    setValue(panel(), "param_name", "place");
    EXPECT_TRUE(xmlOf("stat").contains(QString(R"(param_name="place" obj="%1")").arg(ball)));

    dragCurrentRow(tree(), "win");
    // The two undos take back the name and the object but not the drag, so shop stays in win. They
    // have to find the param in its new event.
    ASSERT_TRUE(bench().project.undo() && bench().project.undo());
    EXPECT_EQ(shown(), "3[buy[sum] sell] 1[win[shop sum]]");
    EXPECT_EQ(panel().findRow("obj")->value, "");
}

TEST_F(StatEditor, CtrlZAndCtrlYWorkInTheEditor) {
    openFilled();
    test::typeInCell(tree(), rowNamed(tree(), "win"), "won");
    QTest::keyClick(&tree(), Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(shown(), "3[buy[sum shop] sell] 1[win[sum]]");
    QTest::keyClick(&tree(), Qt::Key_Y, Qt::ControlModifier);
    EXPECT_EQ(shown(), "3[buy[sum shop] sell] 1[won[sum]]");
}

TEST_F(StatEditor, AnUndoShowsTheItemThatItChanges) {
    openFilled();
    test::selectRow(tree(), "shop");
    setValue(panel(), "obj", QString::number(object("ball").id()));
    create("1", "Add Event", {"lose"});
    // Creating the event is not what gets undone: the undo reaches the object set on shop, and has
    // to make shop current again to show it.
    ASSERT_TRUE(bench().project.undo());
    ASSERT_EQ(tree().currentIndex().data(), "shop");
    EXPECT_EQ(panel().findRow("obj")->value, "");
}

TEST_F(StatEditor, AnUndoDoesNotBringBackANameThatWasTakenMeanwhile) {
    openFilled();
    test::typeInCell(tree(), rowNamed(tree(), "shop"), "place");
    test::typeInCell(tree(), rowNamed(tree(), "win"), "won");
    test::typeInCell(tree(), rowNamed(tree(), "sell"), "sold");
    create("buy", "add Param", {"shop"});
    create("3", "Add Event", {"win"});
    // The undos run from the latest rename back. sold becomes sell again, but win and shop now
    // belong to new items, so won and place stay; the undo reports success all the same.
    ASSERT_TRUE(bench().project.undo() && bench().project.undo() && bench().project.undo());
    EXPECT_EQ(shown(), "3[buy[sum place shop] sell win] 1[won[sum]]");
}

TEST_F(StatEditor, AGlobalParameterIsAddedAndNamed) {
    openFilled();
    EXPECT_FALSE(press("addLevel1PushButton"));
    showTab("Global parameters");
    add(1);
    test::typeInCell(list(1), list(1).currentIndex(), "Coins");
    setValue(browser(1), "obj", QString::number(object("ball").id()));
    showTab("Events");
    // Changing the tree after the parameter was added must neither lose it nor place the new event
    // behind it.
    create("1", "Add Event", {"lose"});
    reopen();
    EXPECT_TRUE(
        xmlOf("stat").endsWith(QString(R"(<globalparam _nm_="Coins" obj="%1"/></events>)").arg(object("ball").id())));
}

} // namespace
} // namespace tessarine::level
