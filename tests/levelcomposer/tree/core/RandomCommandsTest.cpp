/*
 * Drives the level tree with seeded random commands and checks after each step that its rows still
 * mirror the items. RandomUser picks the rows and commands, and notes what it deletes. Undoing and
 * redoing must give back the saved files, a short history must leave a tree that reopens alike,
 * and two users taking turns on one project must not lose each other's items. The draws come from
 * the seed, so a failing run can be repeated.
 */
#include "levelcomposer/tree/core/TreeSearch.h"
#include "project/model/items/ObjectState.h"
#include "tests/support/random/Seeds.h"
#include "tests/support/tree/TreeRig.h"

#include <QAbstractItemModelTester>

#include <random>

namespace tessarine::level {
namespace {

using enum TreeCommand;

/// Above this the user mostly deletes, so that the model tester, which walks all rows at each change, stays quick.
constexpr int kCrowdedRows = 30;
// A step that dropped out of the history could not be undone, and the saved start would not come
// back.
constexpr int kEndlessHistory = 100'000;

/// Gives commands to whatever happens to be selected, whether they apply or not.
class RandomUser : public test::TreeRig {
public:
    RandomUser(const QString& name, unsigned seed, int historySize)
        : TreeRig(name, Types::Sample, historySize), m_random(seed) {}

    // Below the crowded size the draws give 20% edits, 16% drops, 16% pastes and 48% listed
    // commands, where a command that stands twice is twice as likely.
    void undoableStep() {
        const QModelIndexList rows = allRows();
        project.select(pick(rows));
        if (chance(5))
            project.selectionModel().select(pick(rows), QItemSelectionModel::Select);
        prompts.answers = {Answer::Yes};
        if (selectsMany && chance(2)) {
            for (int more = 0; more < 12; ++more)
                project.selectionModel().select(pick(rows), QItemSelectionModel::Select);
            prompts.answers = {chance(2) ? Answer::No : Answer::Yes};
        }
        // Undo makes the list shorter, which the check allows; an edit of several properties may
        // still add only one step.
        const std::size_t steps = project.history().undoList().size();
        if (rows.size() > kCrowdedRows && chance(2))
            run(Delete);
        else if (chance(5))
            edit();
        else if (chance(5))
            dropSomewhere(rows);
        else if (chance(4))
            pasteSomewhere(rows);
        else
            run(pick(QList{NewFolderAfterItem, NewScreenInItem, NewScreenAfterItem, NewSceneInItem, NewSceneInItem,
                           NewSceneAfterItem, NewSceneObjectInItem, NewSceneObjectInItem, NewSceneObjectAfterItem,
                           Delete, MakeSceneUnshared, Undo, Redo}));
        EXPECT_LE(project.history().undoList().size(), steps + 1) << "one command is one step";
    }

    void anyStep() {
        if (!chance(5))
            return undoableStep();
        prompts.answers = {Answer::No};
        const std::function<void()> steps[] = {
            [&] {
                // This bypasses run(), so a Delete here is not noted in deleted: an item that
                // vanished through it would count as lost in the test with two users.
                commands.run(pick(QList{LockScreen, LockScene, Delete, UnlockAll}));
            },
            [&] { model.setData(project.currentIndex().siblingAtColumn(below(2)), {}, Qt::CheckStateRole); },
            [&] {
                project.changeTreeItemEditMode();
                edit();
            },
            [&] { project.changeTreeItemViewMode(); },
            [&] { project.changeLayout(document.layoutAt(below(2))); },
            [&] { refresh(); },
        };
        steps[below(std::size(steps))]();
    }

    void refresh() {
        project.switchOffEditMode();
        EXPECT_TRUE(storage.refresher().updateProject()) << prompts.texts().join('\n');
    }

    /// The layouts' files, and the rows, which the project file holds beside a counter that only grows.
    QString saved() {
        EXPECT_TRUE(storage.saveProject());
        // The outline has to come first, as the test with a short history looks for it at the
        // start.
        QString text = outline();
        for (const QString& name : storage.getLayoutNames())
            text += readFile(storage.paths().file(storage.paths().layoutFileName(name))).valueOr("missing");
        return text;
    }

    /// Many rows at once, which a deletion may also hide.
    bool selectsMany = false;
    /// What this user has deleted, in any layout.
    QSet<int> deleted;

private:
    void run(TreeCommand command) {
        // The rows are read while their owners still exist. The outcome is not known yet, so
        // deleted may also hold items that stay.
        for (const QModelIndex& row : command == Delete ? project.selectedRows() : QModelIndexList())
            noteDeletion(*TreeRows::ownerOf(row));
        commands.run(command);
    }
    // What lies below an item goes with it, so a folder passes on to its children, and screens and
    // objects are looked up in each layout.
    void noteDeletion(const PropertyOwner& item) {
        deleted << item.id();
        for (const PropertyOwner* screen :
             item.kind() == ItemKind::Folder ? project.structure().childrenOf(item) : QList<PropertyOwner*>())
            noteDeletion(*screen);
        for (const auto& layout : document.layouts()) {
            QVector<SceneObject*> objects;
            if (const Screen* screen = layout->getScreenById(item.id()))
                screen->collectObjects(objects);
            // What a colleague has moved may still show in its former scene, too.
            for (SceneObject* object : layout->allObjects()) {
                if (object->id() == item.id())
                    object->collectObjects(objects);
            }
            for (const SceneObject* object : std::as_const(objects))
                deleted << object->id();
        }
    }

    // A plain remainder gives the same number with each standard library, which the standard's
    // distributions do not promise. The bound must not be zero.
    int below(std::size_t bound) { return static_cast<int>(m_random() % bound); }
    bool chance(int oneIn) { return below(oneIn) == 0; }
    template <typename Item>
    Item pick(const QList<Item>& items) {
        // An empty list would divide by zero; allRows() starts with the layout's own item.
        return items[below(items.size())];
    }

    QModelIndexList allRows() {
        QModelIndexList rows;
        for (const TreeItem* item = model.layoutItem(); item; item = nextItem(*item, true))
            rows << model.indexOfItem(item);
        return rows;
    }

    void dropSomewhere(QModelIndexList rows) {
        // Rows that cannot take the current item go, but one without a valid parent stays, so
        // pick() has a row left even when none accepts the item.
        rows.erase(std::remove_if(rows.begin(), rows.end(),
                                  [&](const QModelIndex& row) {
                                      return !TreeRows::itemOf(row)->canAcceptItem(*project.currentItem()) &&
                                             row.parent().isValid();
                                  }),
                   rows.end());
        // The last argument runs from -1 to 2; in Qt's models -1 stands for a drop on the item
        // itself.
        drop(project.selectedRows(), pick(rows), below(4) - 1);
    }

    void pasteSomewhere(const QModelIndexList& rows) {
        commands.run(chance(3) ? Cut : Copy);
        const TreeCommand command = pick(QList{PasteInto, PasteAfter, PasteLinkInto, PasteLinkAfter});
        // After five vain picks the paste is run even where it does not apply.
        for (int tries = 0; tries < 5 && !commands.isEnabled(command); ++tries)
            project.select(pick(rows));
        commands.run(command);
    }

    void edit() {
        // As the panels do.
        const LogHistoryManager::OneStep step(project.history());
        const TreeItem* item = project.currentItem();
        SceneObject* object = item ? item->sceneObject() : nullptr;
        if (!object || !project.canEdit(object)) {
            // A row without a valid parent is not named here. With only a hundred names, equal
            // ones do come up.
            model.setData(project.currentIndex().parent().isValid() ? project.currentIndex() : QModelIndex(),
                          QString("n%1").arg(below(100)));
        } else if (chance(3)) {
            object->changeProperty(pick(QStringList{"x", "y", "ang", "sync"}), QString::number(below(2)));
        } else if (object->type() == "image" || chance(5)) {
            object->changeProperty("type", pick(QStringList{"image", "machine", "button"}));
        } else if (object->type() == "button") {
            const QString target = QString::number(TreeRows::ownerOf(pick(allRows()))->id());
            object->insertProperties(0, {{"nst", "b"}, {"obj", target}, {"nst", "e"}});
        } else if (!object->states().empty() && chance(3)) {
            object->deleteState(object->states().front().get());
        } else {
            // These are two changes, which the OneStep above joins into one.
            object->addState().addProperty("wait");
        }
    }

    std::mt19937 m_random;
    // Built after the model in the base and destroyed before it. Fatal ends the whole program at
    // the first broken rule.
    QAbstractItemModelTester m_tester{&model, QAbstractItemModelTester::FailureReportingMode::Fatal};
};

/// The first line in which the texts differ, as each has it; empty when they are the same.
QString difference(const QString& left, const QString& right) {
    const QStringList lines = left.split('\n');
    const QStringList others = right.split('\n');
    for (int line = 0; line < std::max(lines.size(), others.size()); ++line) {
        if (lines.value(line) != others.value(line) || line >= std::min(lines.size(), others.size()))
            return QString("line %1\n%2\n%3").arg(line).arg(lines.value(line), others.value(line));
    }
    return {};
}

/// What each layout of the stored project holds. Nothing stands there twice.
QMap<QString, QSet<int>> storedItems(test::TestEditor& reader, const QString& path) {
    EXPECT_TRUE(reader.storage.openProject(path)) << reader.prompts.texts().join('\n');
    QMap<QString, QSet<int>> items;
    for (const auto& layout : reader.document.layouts()) {
        QSet<int>& ids = items[layout->getName()];
        for (const int id : layout->getScreenIds())
            ids << id;
        for (const SceneObject* object : layout->allObjects()) {
            // The screens are in the set already, so an object with the id of a screen fails too.
            EXPECT_FALSE(ids.contains(object->id())) << object->getName() << " is twice in " << layout->getName();
            ids << object->id();
        }
    }
    return items;
}

class RandomCommands : public testing::TestWithParam<unsigned> {};
/// Also runs with those that have once failed.
class RandomCommandsUndone : public RandomCommands {};

// Each round undoes its steps down to the save from its start, then redoes them up to the save
// from its end. A failed ASSERT leaves only this function, so callers should do nothing after it.
void expectUndoneToGiveBackTheSavedFile(unsigned seed, bool selectsMany) {
    RandomUser user("Ann", seed, kEndlessHistory);
    user.selectsMany = selectsMany;
    const int layouts = seed % 4 == 0 ? 3 : 2;
    user.createSample(SaveMode::OneFile, layouts);
    for (int round = 0; round < 20; ++round) {
        const QString start = user.saved();
        // Undoing must stop at the state just saved, not run on into the round before.
        user.project.history().clear();
        for (int step = 0; step < 100; ++step) {
            user.undoableStep();
            ASSERT_TRUE(user.rowsMirrorItems()) << "round " << round << ", step " << step;
        }
        const QString end = user.saved();
        int steps = 0;
        // The steps are counted for the redo below, as Undo among the commands may leave fewer
        // than 100. In round 5 a save follows the 15th undo and the 21st redo.
        while (user.project.undo()) {
            // Whatever is saved on the way makes no difference.
            if (++steps == 3 * round)
                user.saved();
        }
        ASSERT_EQ(difference(user.saved(), start), "") << "round " << round;
        for (int step = 0; step < steps; ++step) {
            ASSERT_TRUE(user.project.redo());
            if (step == 4 * round)
                user.saved();
        }
        ASSERT_EQ(difference(user.saved(), end), "") << "round " << round;
        user.project.changeLayout(user.document.layoutAt(round % layouts));
    }
}

TEST_P(RandomCommandsUndone, GiveBackTheSavedFile) {
    expectUndoneToGiveBackTheSavedFile(GetParam(), false);
}

TEST_P(RandomCommands, UndoneGiveBackTheSavedFileAlsoWithManyRowsAtOnce) {
    expectUndoneToGiveBackTheSavedFile(GetParam(), true);
}

TEST_P(RandomCommands, AShortHistoryAndLayoutSwitchesLeaveTheTreeWhole) {
    // With room for 3 steps, older ones fall out while the commands go on.
    RandomUser user("Ann", GetParam(), 3);
    const QString path = user.createSample(SaveMode::OneFile, 2);
    for (int step = 0; step < 3000; ++step) {
        user.anyStep();
        ASSERT_TRUE(user.rowsMirrorItems()) << "step " << step;
    }
    const QString end = user.saved();
    ASSERT_TRUE(user.storage.openProject(path));
    EXPECT_TRUE(end.startsWith(user.outline()));
}

TEST_P(RandomCommands, TwoUsersEndWithTheSameProject) {
    RandomUser ann("Ann", GetParam(), 50);
    RandomUser bob("Bob", GetParam() + 1, 50);
    const QString path = ann.createSample(SaveMode::Split, 2);
    ASSERT_TRUE(bob.storage.openProject(path));
    test::TestEditor newcomer(test::TestEditor::Types::Sample, "Cid");
    QMap<QString, QSet<int>> stored = storedItems(newcomer, path);
    for (int step = 0; step < 1500; ++step) {
        // Of five steps Ann takes the first three and Bob the last two.
        RandomUser& user = step % 5 < 3 ? ann : bob;
        user.anyStep();
        ASSERT_TRUE(user.rowsMirrorItems()) << "step " << step;
        if (step % 10 > 0)
            continue;
        // What a layout held at the last check must still be stored there, unless one of the users
        // has deleted it since the start. A layout that is gone counts as empty, so its items
        // would show as lost.
        const QMap<QString, QSet<int>> former = std::exchange(stored, storedItems(newcomer, path));
        for (const QString& layout : former.keys())
            ASSERT_THAT(former[layout] - stored[layout] - ann.deleted - bob.deleted, testing::IsEmpty())
                << layout << ", step " << step;
        // A failed EXPECT in a step or in storedItems() does not stop the test by itself; this
        // does.
        ASSERT_FALSE(HasFailure()) << "step " << step;
    }
    // Ann leaves edit mode before Bob refreshes and refreshes after him, so each update finds the
    // other out of edit mode.
    ann.project.switchOffEditMode();
    bob.refresh();
    ann.refresh();
    EXPECT_THAT(ann.lockFiles(), testing::IsEmpty());
    for (const int index : {0, 1}) {
        ann.project.changeLayout(ann.document.layoutAt(index));
        bob.project.changeLayout(bob.document.layoutAt(index));
        EXPECT_EQ(ann.outline(), bob.outline());
        // Opening anew replaces what Bob had in memory, so Ann's rows are now compared with the
        // stored ones.
        ASSERT_TRUE(bob.storage.openProject(path));
        bob.document.setCurrentLayout(bob.document.layoutAt(index));
        EXPECT_EQ(bob.outline(), ann.outline());
    }
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomCommands, testing::ValuesIn(test::seedsOr({1, 2, 3, 501, 448902408})),
                         testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Seed, RandomCommandsUndone,
                         testing::ValuesIn(test::seedsOr({100, 108, 115, 117, 118, 123, 133, 135, 136, 137, 1002, 1072,
                                                          19701, 2001538, 2002398})),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::level
