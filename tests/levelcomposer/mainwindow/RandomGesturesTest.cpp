/*
 * Drives the main window through long runs of random user gestures and checks after each step that
 * no panel, editor or frame still refers to an item that has left the project. One step picks a
 * weighted gesture and then lets pending events and deletions finish. The tests mix in layout
 * switches, reopening, or a second editor that changes the same files. Choices are drawn from one
 * generator seeded by the test parameter, and edits or drags may be left open for the next step to
 * meet.
 */
#include "tests/levelcomposer/mainwindow/WindowTest.h"

#include "levelcomposer/properties/ExtendedPropertyBrowser.h"
#include "levelcomposer/properties/states/StateColumn.h"
#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/tree/core/TreeSearch.h"
#include "tests/support/random/Seeds.h"

#include <QTest>

#include <random>

namespace tessarine::level {
namespace {

/// Above this the user mostly deletes, which keeps each step quick.
constexpr int kCrowdedRows = 25;

/// The least that an editor of special data is.
struct SpecialEditor : ObjectEditorDialog {
    using ObjectEditorDialog::ObjectEditorDialog;
    // Hands over the dialog's current object with an empty address, so the browser follows
    // whenever the dialog turns to another object.
    void objectChanged() override { browser->setOwner(object(), {}); }
    void commitPendingEdit() override { browser->commitPendingEdit(); }
    [[nodiscard]] QString caption() const override { return "special"; }

    // A child of the dialog, so Qt deletes it together with the dialog.
    ExtendedPropertyBrowser* browser = new ExtendedPropertyBrowser(context(), this);
};

/// Starts edits, drags and editors all over the window, leaves them unfinished, and takes their items away.
class RandomGestures : public WindowTest, public testing::WithParamInterface<unsigned> {
protected:
    // WindowTest has already saved and opened its project when this runs; here an editor for
    // special data and a second layout join it.
    RandomGestures() {
        bench().objectEditors.registerEditor(PropertyTypeCode::IsomapEditor, [this](QWidget* parent) {
            return new SpecialEditor(bench().panelContext, parent);
        });
        // The test of single-user work switches between two layouts by index, so a second one has
        // to exist.
        project.addLayout(std::make_unique<Layout>(document.context(), "Other", layout().variant()));
        // Written to disk before the first gesture, so that a project opened again still has both
        // layouts.
        trigger(Action::SaveProject);
        window.show();
    }

    void step() {
        // Set afresh for each gesture, so answers that the previous one did not use do not pile
        // up.
        prompts.answers = {Answer::Yes, Answer::Yes};
        // Repeating an entry raises its odds: of nine entries, selecting, changing the tree and
        // using an editor have two each, the other three gestures one each.
        const std::function<void()> gestures[] = {
            [this] { selectRow(); },  [this] { selectRow(); },   [this] { changeTree(); },
            [this] { changeTree(); }, [this] { openEditor(); },  [this] { useEditor(); },
            [this] { useEditor(); },  [this] { startTyping(); }, [this] { useSceneView(); },
        };
        gestures[below(std::size(gestures))]();
        settle();
    }

    /// Nothing may go on showing, or editing, an item that has left the project.
    void expectOnlyLivingItems() {
        // Looks the item up by its pointer in the tree model; an item without any row there counts
        // as gone.
        const auto isInTree = [this](const PropertyOwner* item) { return !project.treeModel().itemsOf(item).empty(); };
        // An empty selection makes value(0) a null pointer, so the panel must then have no owner
        // either.
        EXPECT_EQ(bench().properties.owner(), project.selectedItems().value(0));
        // Editors may close a little later than their object goes, hence the wait. The open ones
        // are listed anew at each try, and none open passes as well.
        EXPECT_TRUE(
            test::waitUntil([&] { return std::ranges::all_of(openEditors(), isInTree, &ObjectEditorDialog::object); }));
        // Having nothing framed is fine; only a framed object has to be in the tree.
        const SceneObject* framed = bench().scene.state().selected();
        EXPECT_TRUE(!framed || isInTree(framed));
    }

    // Gives 0 to bound - 1, so bound must be at least 1: a modulo by zero is undefined. With this,
    // chance(5) is true in about one call of five.
    int below(std::size_t bound) { return static_cast<int>(m_random() % bound); }
    bool chance(int oneIn) { return below(oneIn) == 0; }
    template <typename Item>
    Item pick(const QList<Item>& items) {
        // An empty list gives a null pointer, an invalid index or an empty string, depending on
        // Item, and takes no number from the generator.
        return items.isEmpty() ? Item() : items[below(items.size())];
    }

private:
    static void settle() {
        QCoreApplication::processEvents();
        // processEvents may leave objects waiting after deleteLater, so their deletion is forced
        // here; otherwise closed dialogs could still be found by the checks.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    /// As the user would: a missing or disabled action does nothing.
    static void run(const QObject& root, const QString& name) {
        if (auto* action = root.findChild<QAction*>(name); action && action->isEnabled())
            action->trigger();
    }
    void runInTree(const QString& name) {
        // Used without a null check, because treeAction either returns an action or ends the
        // program.
        if (auto* action = treeAction(name); action->isEnabled())
            action->trigger();
    }
    // Searches the entries of the window's menus instead of its children, since an action in a
    // menu need not be the menu's child. An unknown name aborts, so a renamed action cannot
    // quietly turn a gesture into nothing.
    QAction* treeAction(const QString& name) {
        for (const QMenu* menu : window.findChildren<QMenu*>()) {
            const QList<QAction*> entries = menu->actions();
            if (const auto found = std::ranges::find(entries, name, &QObject::objectName); found != entries.end())
                return *found;
        }
        qFatal("There is no action %s", qPrintable(name));
    }

    // Starts at the layout's own item, so that row can be picked too. The indexes are plain ones
    // and hold only until the model changes, which is why callers fetch them anew.
    QModelIndexList allRows() {
        QModelIndexList rows;
        for (const TreeItem* item = project.treeModel().layoutItem(); item; item = nextItem(*item, true))
            rows << project.treeModel().indexOfItem(item);
        return rows;
    }
    QList<ObjectEditorDialog*> openEditors() {
        QList<ObjectEditorDialog*> open = window.findChildren<ObjectEditorDialog*>();
        // A closed dialog can remain a child of the window until it is deleted, so hidden ones do
        // not count as open.
        open.erase(std::remove_if(open.begin(), open.end(), std::mem_fn(&QWidget::isHidden)), open.end());
        return open;
    }

    void selectRow() {
        // One time in five a second row joins the selection, which tries several owners at once;
        // both picks may also hit the same row.
        project.select(pick(allRows()));
        if (chance(5))
            project.selectionModel().select(pick(allRows()), QItemSelectionModel::Select);
        else
            project.changeTreeItemEditMode();
    }

    void changeTree() {
        // The conditions are tested from left to right, so the one-in-three chance is drawn only
        // when there is a scene and fewer than 25 rows.
        if (document.currentScene() && allRows().size() < kCrowdedRows && chance(3)) {
            // Listed twice, "machine" makes up half of the new objects; it is the type whose
            // states the other gestures edit.
            const QString type = pick(QStringList{"image", "machine", "machine", "isomap"});
            const PropertyList size{{"w", "100"}, {"h", "100"}};
            auto object = std::make_unique<SceneObject>(document.context(), document.context().createID(), type, type);
            for (const Property& pair : size)
                object->setPropertyValueSilently(pair.id, pair.value);
            return bench().panelContext.host.addDroppedObject(std::move(object));
        }
        // Undo fills two of the nine places, so it comes up twice as often as any other command.
        const QString command = pick(QStringList{"CopyTreeItem", "CutTreeItem", "PasteTreeItemIntoItem",
                                                 "PasteTreeItemAfterItem", "PasteSharedTreeItemIntoItem",
                                                 "DeleteTreeItem", "UndoChanges", "UndoChanges", "RedoChanges"});
        // The last scene stays, so that there is always something to work on.
        if (command != "DeleteTreeItem" || bench().panelContext.host.currentTreeObject() ||
            (project.selectedRows().size() == 1 && layout().getScenes().size() > 3 && project.selectedObject()))
            runInTree("action" + command);
    }

    void openEditor() {
        // One time in three the type of the selected object changes under its open editors;
        // otherwise a random machine or isomap is visited, and nothing happens if the layout has
        // none.
        if (chance(3))
            bench().properties.changeType(pick(QStringList{"image", "machine", "isomap"}));
        else if (const auto* object = pick(layout().objectsOfType(pick(QStringList{"machine", "isomap"})).toList()))
            bench().panelContext.host.navigateToObject(object->id());
    }

    void useEditor() {
        ObjectEditorDialog* editor = pick(openEditors());
        // With no editor open the pointer is null and so is the cast, which is why the next branch
        // asks for the editor again before closing it.
        auto* states = qobject_cast<ObjectStatesDialog*>(editor);
        if (!states) {
            if (editor && chance(4))
                editor->done(ObjectEditorDialog::kBuildGraph);
        } else if (states->currentColumn() && chance(3)) {
            // Lives only for this block, so the chosen entry is triggered before the menu and its
            // actions go.
            QMenu menu;
            states->currentColumn()->browser().fillCommandMenu(menu, PropertyRow::kNoBlock);
            pick(menu.actions())->trigger();
        } else {
            // Adding is listed twice so that states do not run out; an action that is disabled
            // just now is passed over.
            run(*states, pick(QStringList{"addState", "addState", "deleteState", "moveStateLeft", "copyState",
                                          "pasteState", "deleteCommand", "historyUndoSM", "historyRedoSM"}));
        }
    }

    void startTyping() {
        auto* browser = pick(window.findChildren<BasePropertyBrowser*>());
        // A user could not type here, so the gesture ends without effect.
        if (browser->rows().isEmpty() || !browser->isEnabled() || !browser->isVisible())
            return;
        // Finishes what an earlier step left open in this browser. The digit from 1 to 9 typed
        // further down is not committed, so it stays pending for later steps.
        browser->commitPendingEdit();
        browser->setCurrentItem(pick(browser->rows()), PropertyRow::kValueColumn);
        if (qobject_cast<ExtendedPropertyBrowser*>(browser) && browser->currentRow()->kind == RowKind::Button)
            browser->pressCurrentRow();
        else if (browser->currentRow()->opensEditor() && browser->currentRow()->kind != RowKind::List)
            QTest::keyClick(browser, static_cast<char>('1' + below(9)));
    }

    void useSceneView() {
        SceneViewState& state = bench().scene.state();
        // While a graph is being built, half of the calls stop it without saving and do nothing
        // else.
        if (state.building && chance(2))
            return run(window, "actionStopGraphBuildingWithoutSave");
        bench().scene.commands().switchTransformMode(chance(2) ? TransformMode::Scale : TransformMode::None);
        // Presses the first handle of the selection if there is one, else a random spot within 100
        // by 100 scene units, mapped to the view.
        const QPoint point = state.modifier.handles(state.viewMatrix())
                                 .value(0, state.viewMatrix().map(QPointF(below(100), below(100))))
                                 .toPoint();
        // Emitted straight from the canvas, so neither the real pointer nor the window's focus has
        // a part in it.
        emit state.canvas.mousePressed(point);
        emit state.canvas.mouseMoved(point + QPoint(below(20), below(20)), Qt::LeftButton, {});
        // Half of the drags are never released, so the next gesture meets one in progress.
        if (chance(2))
            emit state.canvas.mouseReleased();
    }

    std::mt19937 m_random{GetParam()};
};

TEST_P(RandomGestures, NoPanelOutlivesItsItemInSingleUserWork) {
    // Ends at the first failure, since later steps would only report its consequences.
    for (int count = 0; count < 600 && !HasFailure(); ++count) {
        step();
        // Each chance is drawn only if the one before failed: over 600 steps that is about 15
        // layout switches, 10 reopenings and 6 full closings.
        if (chance(40)) {
            project.changeLayout(document.layoutAt(below(2)));
        } else if (chance(60)) {
            ASSERT_TRUE(session.reopenProject());
        } else if (chance(100)) {
            ASSERT_TRUE(session.closeProject() && session.openProject(path));
        }
        expectOnlyLivingItems();
    }
}

TEST_P(RandomGestures, NoPanelOutlivesWhatAColleagueReplaces) {
    // The colleague locks and saves single scenes, which needs the project in split files.
    trigger(Action::SaveProjectSplit);
    TestEditor colleague(Types::Sample, "Bob");
    ASSERT_TRUE(colleague.storage.openProject(path));
    // An assertion in here leaves only the lambda; the loop then stops because it asks for
    // failures.
    const auto changeAScene = [&] {
        // The colleague first takes over what the window has saved, so the change is made to
        // current files.
        ASSERT_TRUE(colleague.storage.refresher().updateProject());
        Scene& scene = *pick(colleague.layout().getScenes());
        // The lock is held until the end of this block, past the saving; without it the scene is
        // left alone this time.
        if (const HeldLock lock =
                colleague.storage.locks().lockItem(SplitKind::Scene, colleague.layout(), scene.id())) {
            // Adding comes before removing, so there is at least one child to draw from; the one
            // removed may be the new one.
            colleague.addObject(scene, "machine", "theirs");
            scene.removeChild(scene.child(below(scene.childCount())));
            ASSERT_TRUE(colleague.storage.splitFiles().execSaveScene(colleague.layout(), scene));
        }
    };
    for (int count = 0; count < 400 && !HasFailure(); ++count) {
        step();
        // About 40 of 400 steps change a scene and 36 update the project, so several foreign
        // changes can come in together.
        if (chance(10))
            changeAScene();
        else if (chance(10))
            trigger(Action::UpdateProject);
        expectOnlyLivingItems();
    }
}

// Each seed becomes a test of its own, named after its number.
INSTANTIATE_TEST_SUITE_P(Seed, RandomGestures, testing::ValuesIn(test::seedsOr({1})),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::level
