/*
 * Drives the project tree's view with simulated mouse and key events over a small sample project
 * and checks what comes of them. The view and its actions work on one set of commands, so a click
 * shows up in the project's selection and a triggered action in the outline of the tree. Rows are
 * named by paths such as `menu/back/sky`, which `at()` turns into model indexes. Several tests go
 * on from the state that their earlier steps have left, so the order of the steps matters.
 */
#include "common/ui/WindowRules.h"
#include "levelcomposer/tree/TreeActions.h"
#include "tests/support/tree/TreeRig.h"

#include <QApplication>
#include <QLineEdit>
#include <QMenu>
#include <QScrollBar>
#include <QTest>

namespace tessarine::level {
namespace {

using enum TreeCommand;

class TreeView : public testing::Test, public test::TreeRig {
protected:
    TreeView() {
        createSample();
        view.resize(300, 500);
        view.show();
        QTest::keyClick(&view, Qt::Key_F10);
    }

    // The row has to be expanded and laid out: visualRect() is empty for a row under a collapsed
    // parent, and the click would miss it. The column of the index decides whether the name or the
    // eye is hit.
    void click(const QModelIndex& index, Qt::KeyboardModifiers modifiers = {}) {
        QTest::mouseClick(view.viewport(), Qt::LeftButton, modifiers, view.visualRect(index).center());
    }

    ProjectTreeView view{commands};
    TreeActions actions{commands, view};
};

TEST_F(TreeView, EveryRowAndActionHasAnIcon) {
    for (const QString path : {"", "extras", "menu", "menu/back", "menu/back/sky"}) {
        for (const int column : {TreeRows::NameColumn, TreeRows::EyeColumn})
            EXPECT_FALSE(at(path).siblingAtColumn(column).data(Qt::DecorationRole).value<QIcon>().isNull()) << path;
    }
    for (const QAction* action : actions.findChildren<QAction*>())
        EXPECT_FALSE(action->icon().isNull() || action->text().isEmpty()) << action->objectName();
}

TEST_F(TreeView, ScrollsSidewaysToTheEndOfALongNameButNotByItself) {
    EXPECT_EQ(view.horizontalScrollBar()->maximum(), 0);
    const QModelIndex sky = at("menu/back/sky");
    ASSERT_TRUE(view.model()->setData(sky, QString(80, 'w')));
    // The scroll range may only grow once the event loop has laid out the longer row, so it is
    // awaited rather than read at once.
    ASSERT_TRUE(test::waitUntil([&] { return view.horizontalScrollBar()->maximum() > 0; }));
    EXPECT_GT(view.visualRect(sky).width(), view.fontMetrics().horizontalAdvance(QString(80, 'w')));
    // Qt scrolls to a new current row by itself, which could push the start of the names out of
    // sight. The value has to stay 0.
    view.setCurrentIndex(sky);
    EXPECT_EQ(view.horizontalScrollBar()->value(), 0);
}

TEST_F(TreeView, ClicksExtendTheSelectionOnlyWithinAScreenAndTheEyeLeavesIt) {
    click(at("menu/back/sky"));
    // Neither Ctrl click adds its row: `tree` is in another screen, and `back` is the parent of
    // the selected `sky`. The click on the eye of `extras` then hides the tree far below it and
    // leaves the selection alone.
    click(at("extras/level/field/tree"), Qt::ControlModifier);
    click(at("menu/back"), Qt::ControlModifier);
    click(at("extras").siblingAtColumn(TreeRows::EyeColumn));
    EXPECT_EQ(project.selectedRows(), QModelIndexList{at("menu/back/sky")});
    EXPECT_TRUE(objectAt("extras/level/field/tree").isHiddenInEditor());
}

TEST_F(TreeView, AClickOnAnEyeThatSlipsDragsNothing) {
    struct CountingView : ProjectTreeView {
        using ProjectTreeView::ProjectTreeView;
        // Counts the drags instead of running them, since a real drag would enter its own event
        // loop and hold up the test.
        void startDrag(Qt::DropActions) override { ++drags; }
        int drags = 0;
    } tree{commands};
    tree.resize(300, 500);
    tree.show();
    const auto slipOn = [&](const QModelIndex& index, QPoint place = {}) {
        if (place.isNull())
            place = tree.visualRect(index).center();
        QTest::mousePress(tree.viewport(), Qt::LeftButton, {}, place);
        // Qt's view needs two moves for a drag: the first puts it into its dragging state, and
        // only a later one beyond the start distance calls startDrag(). A single jump of 20 pixels
        // would count nothing, even on a name.
        for (const int way : {1, 20}) {
            QMouseEvent move(QEvent::MouseMove, place + QPoint(way, 0), Qt::NoButton, Qt::LeftButton, {});
            QApplication::sendEvent(tree.viewport(), &move);
        }
        QTest::mouseRelease(tree.viewport(), Qt::LeftButton, {}, place);
        return std::exchange(tree.drags, 0);
    };
    EXPECT_EQ(slipOn(at("menu")), 1);
    EXPECT_EQ(slipOn(at("extras").siblingAtColumn(TreeRows::EyeColumn)), 0);
    tree.expandAll();
    const QModelIndex back = at("menu/back");
    const QRect row = tree.visualRect(back);
    // The tick box is hit half a row's height from the left edge, so in a row 20 pixels high at 10
    // pixels.
    EXPECT_EQ(slipOn(back, {row.left() + row.height() / 2, row.center().y()}), 0) << "on its tick box";
}

TEST_F(TreeView, KeysDeleteAndOpenEditors) {
    QList<PropertyTypeCode> requested;
    QObject::connect(&view, &ProjectTreeView::editorRequested,
                     [&](SceneObject*, PropertyTypeCode code) { requested << code; });
    addObjectRow("menu/back", "machine", "logic");
    // Two shortcuts are pressed on the machine, but just one request, the one for the states
    // editor, may come of them.
    QTest::keyClick(&view, Qt::Key_E, Qt::ControlModifier);
    QTest::keyClick(&view, Qt::Key_M, Qt::ControlModifier);
    EXPECT_EQ(requested, QList{PropertyTypeCode::StatesEditor});

    // The attempt to extend the selection upwards must not draw in a row of another kind or depth:
    // only `logic` is deleted, and `sun(ray)` stays.
    QTest::keyClick(&view, Qt::Key_Up, Qt::ShiftModifier);
    prompts.answers = {Answer::Yes};
    QTest::keyClick(&view, Qt::Key_Delete);
    EXPECT_EQ(outline("menu/back"), "sky sun(ray)");
    actions.action(Undo)->trigger();
    EXPECT_EQ(outline("menu/back"), "sky sun(ray) logic");
}

TEST_F(TreeView, ANewObjectIsOpenForItsName) {
    // Without an active window focusWidget() is null, and the typed keys would have no receiver.
    QApplication::setActiveWindow(&view);
    select({"menu/back/sun"});
    actions.action(NewSceneObjectAfterItem)->trigger();
    QTest::keyClicks(QApplication::focusWidget(), "sky2");
    emit project.pendingEditsNeeded();
    EXPECT_EQ(outline("menu/back"), "sky sun(ray) sky2");
}

TEST_F(TreeView, ANameStillBeingTypedIsTakenOverBeforeASave) {
    setWindowRules(*qApp);
    select({"menu/back/sky"});
    view.edit(project.currentIndex());
    auto* editor = qobject_cast<QLineEdit*>(view.indexWidget(project.currentIndex()));
    ASSERT_TRUE(editor);
    QWidget other;
    other.show();
    // An item editor normally closes when it loses the focus. Here it has to outlive the change to
    // another window and still be the widget of its row.
    for (QWidget* next : {static_cast<QWidget*>(&view), &other}) {
        QApplication::setActiveWindow(next);
        QCoreApplication::processEvents();
    }
    ASSERT_TRUE(view.indexWidget(project.currentIndex())) << "closed by a look into another window";
    // Typing replaces the old name, and the blank does not get into the new one: `mo on` ends up
    // as `moon`.
    QTest::keyClicks(editor, "mo on");
    emit project.pendingEditsNeeded();
    EXPECT_EQ(outline("menu/back"), "moon sun(ray)");
}

TEST_F(TreeView, DragsOnlyUnlockedRowsOfOneDepth) {
    select({"menu/back/sky", "menu/back/sun/ray"});
    EXPECT_TRUE(view.collectDraggedItems().isEmpty());
    // With the screen of `tree` locked, that row is left out with a message, and the unlocked
    // `sky` can still be dragged alone.
    run(LockScreen, "extras/level");
    select({"menu/back/sky", "extras/level/field/tree"});
    EXPECT_EQ(view.collectDraggedItems(), QModelIndexList{at("menu/back/sky")});
    EXPECT_TRUE(prompts.said("Cannot drag because the screen is locked"));
}

TEST_F(TreeView, ThePasteKeysAndTheMenuFollowTheCurrentRow) {
    run(Copy, "menu/back");
    // A copied scene goes into a screen but after another scene, and the paste keys move to the
    // action that fits the current row. The other action has to give its key up, as Qt triggers
    // neither of two actions with the same shortcut.
    select({"extras/level"});
    EXPECT_EQ(actions.action(PasteInto)->shortcut(), QKeySequence(QKeySequence::Paste));
    select({"extras/level/field"});
    EXPECT_EQ(actions.action(PasteLinkAfter)->shortcut(), QKeySequence("Ctrl+Shift+V"));
    EXPECT_TRUE(actions.action(PasteInto)->shortcut().isEmpty());

    run(LockScene, "menu/back");
    QMenu menu;
    actions.fillContextMenu(menu);
    EXPECT_EQ(menu.actions().first()->text(), "Unlock scene");
    project.setReadMode(true);
    QMenu none;
    actions.fillContextMenu(none);
    EXPECT_TRUE(none.isEmpty());
}

} // namespace
} // namespace tessarine::level
