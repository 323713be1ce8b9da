/*
 * Edits the tasks of one kind: the tree picks a task and the browsers show parts of its block.
 * Actions change the data through TaskList, not the tree; the data reports back to follow, which
 * rebuilds the tree, and the action then finds its task by index and selects it. This order counts
 * on follow having run before the call into TaskList returns. Handlers that open a dialog test the
 * page's state again afterwards, because release can come while one is open.
 */
#include "levelcomposer/editors/tasks/ObjectTaskorganizerPageWidget.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "levelcomposer/editors/tasks/CreateTaskDialog.h"
#include "levelcomposer/editors/tasks/TaskFiles.h"
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"
#include "levelcomposer/properties/ProjectClipboard.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMenu>
#include <QPlainTextEdit>
#include <QShortcut>
#include <QSplitter>

namespace tessarine::level {
namespace {

using Tree = ProjectTreeViewTask;

/// Of the widgets, each with its share of the room.
QSplitter* split(Qt::Orientation orientation, const QList<std::pair<QWidget*, int>>& parts) {
    constexpr int kShare = 1000;
    auto* splitter = new QSplitter(orientation);
    QList<int> sizes;
    for (const auto& [widget, shares] : parts) {
        splitter->addWidget(widget);
        // Qt spreads the room by the relative weight of the sizes, so shares of 5 and 9, passed as
        // 5000 and 9000, divide the width about 5 to 9 whatever it is.
        sizes << shares * kShare;
    }
    splitter->setSizes(sizes);
    return splitter;
}

/// A task without a folder lies at the root.
void leaveClearedFolder(PropertyList& task) {
    // The tree puts a task at the root only when its folder is empty. A folder that holds the
    // number of kNoId would show up as a folder of its own.
    if (task.value(kTaskFolderKey) == QString::number(kNoId))
        task.setValue(kTaskFolderKey, {});
}

} // namespace

ObjectTaskorganizerPageWidget::ObjectTaskorganizerPageWidget(const Binding& binding, const QString& kind)
    : BlockPage(binding), m_kind(kind), m_tree(new Tree(services().panels.resources)),
      m_comment(named<QPlainTextEdit>("commentEdit")), m_folderDialog(new CreateTaskDialog(services().panels, this)) {
    ExtendedPropertyBrowser* own = createBrowser("level1PropertyTreeView");
    // Pages of this kind are also the ones whose context menu offers folders, where a task's place
    // in the tree sets the value.
    if (kind == kTaskKind)
        own->setHiddenId(kTaskFolderKey);
    m_browsers << own;
    QWidget* activation = createBrowsers("groupBoxAcitvation", tr("Activation"), "activation",
                                         {"act_cond_fixed", "act_cond_added", "activation_action"});
    QWidget* completion = createBrowsers("groupBoxCompletion", tr("Completion"), "completion",
                                         {"comp_cond_fixed", "comp_cond_added", "completion_action"});
    QWidget* task = split(Qt::Horizontal, {{m_tree, 5}, {own, 9}, {activation, 10}, {completion, 10}});
    setLayout(column({split(Qt::Vertical, {{task, 8}, {m_comment, 1}})}));
    setFocusProxy(m_tree);

    connectTree();
    connectComment();
    // The rebuild keeps the tree's signals quiet, so it is the select after it that fills the
    // browsers, through currentItemChanged. The signals must be connected by then. Without tasks,
    // taskItem(0) gives the root.
    m_tree->rebuild(tasks());
    select(m_tree->taskItem(0));
}

QWidget* ObjectTaskorganizerPageWidget::createBrowsers(const char* name, const QString& title, const QString& prefix,
                                                       const QStringList& filters) {
    const QStringList roles{"Fixed", "Added", "Action"};
    QList<std::pair<QWidget*, int>> parts;
    // The filters pair with the roles by position and need one entry for each. The prefix
    // "activation" and the first role give the object name "activationFixedPropertyBrowser",
    // filtered by "act_cond_fixed".
    for (int index = 0; index < roles.size(); ++index) {
        m_browsers << createBrowser(prefix + roles[index] + "PropertyBrowser");
        m_browsers.last()->setColumnFilter(filters[index]);
        parts.append({m_browsers.last(), 1});
    }
    QBoxLayout* browsers = column({split(Qt::Vertical, parts)});
    browsers->setContentsMargins({});
    return group(name, title, browsers);
}

void ObjectTaskorganizerPageWidget::connectTree() {
    if (isEditable())
        m_tree->allowDrags([this](const DropPlace& place) { dropCurrentTask(place); });
    else
        m_tree->setEditTriggers(QAbstractItemView::NoEditTriggers);
    connect(m_tree, &QTreeWidget::currentItemChanged, this, &ObjectTaskorganizerPageWidget::showCurrentTask);
    connect(m_tree, &QTreeWidget::itemChanged, this, [this](QTreeWidgetItem* item) { rename(*item); });
    connect(m_tree, &QWidget::customContextMenuRequested, this, [this](QPoint position) {
        QMenu menu;
        fillContextMenu(menu);
        if (!menu.isEmpty())
            menu.exec(m_tree->viewport()->mapToGlobal(position));
    });
    for (const auto& [keys, slot] :
         {std::pair(QKeySequence::Copy, &ObjectTaskorganizerPageWidget::copyToClipboard),
          std::pair(QKeySequence::Paste, &ObjectTaskorganizerPageWidget::pasteFromClipboard)}) {
        // Qt sends activatedAmbiguously instead of activated when another shortcut claims the same
        // keys, so both signals lead to the slot. The context limits the keys to this page and its
        // children.
        auto* shortcut = new QShortcut(keys, this);
        shortcut->setContext(Qt::WidgetWithChildrenShortcut);
        connect(shortcut, &QShortcut::activated, this, slot);
        connect(shortcut, &QShortcut::activatedAmbiguously, this, slot);
    }
}

void ObjectTaskorganizerPageWidget::connectComment() {
    m_comment->setPlaceholderText(tr("Comment on all tasks"));
    m_comment->setPlainText(object()->getComment());
    m_comment->setReadOnly(!isEditable());
    connect(m_comment, &QPlainTextEdit::textChanged, this, [this] {
        if (isEditable())
            changeComment(*object(), m_comment->toPlainText());
    });
    // The other tabs and the main window have a field for the same comment.
    connect(&object()->context(), &ModelContext::itemChanged, this, [this](const PropertyOwner* item) {
        // Text typed here comes back through this signal. The comparison leaves the field alone
        // then, since setPlainText would throw away the cursor position and the undo history. For
        // a comment changed elsewhere, the blocker stops textChanged from writing it back.
        if (item == object() && item->getComment() != m_comment->toPlainText()) {
            const QSignalBlocker quiet(m_comment);
            m_comment->setPlainText(item->getComment());
        }
    });
}

void ObjectTaskorganizerPageWidget::release() {
    BlockPage::release();
    // Ends an askForText that is still open; addFolder then gets nothing and leaves the tree as it
    // is.
    m_folderDialog->reject();
}

void ObjectTaskorganizerPageWidget::follow(const SpecialChange& change) {
    if (change.address.isEmpty()) {
        // Read before the rebuild, which deletes the current item. Afterwards the task at the same
        // index becomes current, or the root when the index no longer exists.
        const int task = currentTask();
        m_tree->rebuild(tasks());
        m_tree->setCurrentItem(m_tree->taskItem(task));
    } else if (change.valueId == kEditorNameKey && change.address == tasks().address(change.address.first().index)) {
        // Only the name of a task is visible in the tree, so other values need no update.
        // Comparing with the address built from this page's kind rules out nested blocks and tasks
        // of other kinds.
        m_tree->taskItem(change.address.first().index)->setText(0, specialData()->blockName(change.address));
    }
}

void ObjectTaskorganizerPageWidget::select(QTreeWidgetItem* item) {
    m_tree->setCurrentItem(item);
    m_tree->scrollToItem(item);
    m_tree->setFocus();
}

void ObjectTaskorganizerPageWidget::showCurrentTask() {
    for (ExtendedPropertyBrowser* browser : std::as_const(m_browsers))
        browser->setOwner(object(), {{m_kind, currentTask()}});
    emit selectionChanged();
}

bool ObjectTaskorganizerPageWidget::hasSelection(int level) const {
    // A nested block at level 1 never counts as selected here, so deleteBlock does nothing at that
    // level, while addBlock still adds there.
    return level == 0 && currentTask() != Tree::kNoTask;
}

void ObjectTaskorganizerPageWidget::rename(QTreeWidgetItem& item) {
    // The signal also comes for folders, whose text nameFolder changes when the resources do. Such
    // a text must not reach the data.
    if (!isEditable() || item.type() != Tree::Task)
        return;
    const SpecialAddress address = tasks().address(Tree::taskOf(&item));
    if (const QString name = item.text(0).trimmed(); !name.isEmpty())
        specialData()->rename(address, name);
    // Shows the name that the data holds, which undoes an emptied name and drops spaces at the
    // ends. A text that differs raises itemChanged and leads back here, but Qt sends no signal for
    // an unchanged text, so this settles.
    item.setText(0, specialData()->blockName(address));
}

void ObjectTaskorganizerPageWidget::addBlock(int level) {
    if (!isEditable())
        return;
    if (level == 0) {
        // A new task goes into the current folder. With a task or the root current, folderOf gives
        // an empty folder, even if that task lies in a folder itself.
        select(m_tree->taskItem(tasks().add(Tree::folderOf(m_tree->currentItem()))));
        m_tree->editItem(m_tree->currentItem());
    } else if (const auto added = specialData()->add(tasks().address(currentTask()), m_nestedKind)) {
        for (ExtendedPropertyBrowser* browser : std::as_const(m_browsers))
            browser->showBlock(*added);
    }
}

void ObjectTaskorganizerPageWidget::deleteBlock(int level) {
    const int task = currentTask();
    // The order matters: nothing is asked without a selection, and the right to edit is tested
    // after the answer, since the page may have changed while the question was open.
    if (!hasSelection(level) || !confirmsDeletion(m_tree->taskItem(task)->text(0)) || !isEditable() ||
        !specialData()->remove(tasks().address(task)))
        return;
    // The tasks behind the removed one move up by an index. After task 2 of 0 to 4 is removed,
    // index 2 is the former task 3. After task 4 is removed, index 4 is out of range, taskItem
    // gives the root, and the last item is selected instead.
    QTreeWidgetItem* next = m_tree->taskItem(task);
    select(next->type() == Tree::Task ? next : m_tree->lastItem());
}

void ObjectTaskorganizerPageWidget::dropCurrentTask(const DropPlace& place) {
    if (!isEditable() || !hasSelection(0))
        return;
    const QTreeWidgetItem* target = m_tree->itemOf(place.index);
    // The index that the task is to be put before, counted as it stands before the move. On task 3
    // the upper half gives 3 and the lower half 4, and the task's parent becomes the target, so
    // that the folder is taken from there. On a folder whose last task is 5 it gives 6. The root
    // and an empty folder leave it at kNoTask.
    int next = Tree::kNoTask;
    if (target->type() == Tree::Task) {
        next = Tree::taskOf(target) + (place.inLowerHalf ? 1 : 0);
        target = target->parent();
    } else if (target->type() == Tree::Folder && target->childCount() > 0) {
        next = Tree::tasksIn(*target).back() + 1;
    }
    select(m_tree->taskItem(tasks().move(currentTask(), next, Tree::folderOf(target))));
}

void ObjectTaskorganizerPageWidget::copyToClipboard() {
    if (!specialData() || !hasSelection(0))
        return;
    putOnClipboard(services().panels, *specialData(), kTaskMimeType, tasks().copy(currentTask()));
}

void ObjectTaskorganizerPageWidget::pasteFromClipboard() {
    const QMimeData* copied = QGuiApplication::clipboard()->mimeData();
    if (!copied || !isEditable() || !hasSelection(0))
        return;
    const int task = currentTask();
    PropertyList pairs = deserializeProperties(copied->data(kTaskMimeType));
    // Ids that do not belong here are cleared before the paste, so that they never enter the data.
    // They are reported only once the new task is selected.
    const QStringList cleared = clearForeignIds(services().panels, *specialData(), pairs);
    leaveClearedFolder(pairs);
    if (!tasks().paste(task, pairs))
        return;
    // The pasted task comes right after the one that was current.
    select(m_tree->taskItem(task + 1));
    reportForeignIds(services().panels, cleared);
}

void ObjectTaskorganizerPageWidget::fillContextMenu(QMenu& menu) {
    const QTreeWidgetItem* item = m_tree->currentItem();
    if (m_kind != kTaskKind || !item)
        return;
    // Entries that change the data are disabled on a page that cannot be edited, not left out;
    // export stays enabled there.
    const auto add = [&](const char* name, const char* iconName, const QString& text, auto slot) {
        return withName(menu.addAction(icon(iconName), text, this, slot), name);
    };
    if (item->type() == Tree::Root) {
        add("actionAddFolder", "folder-add", tr("addFolder"), [this] { addFolder(); })->setEnabled(isEditable());
        menu.addSeparator();
    }
    add("actionExport_task", "export", tr("export task"), [this] { exportTasks(); });
    if (item->type() == Tree::Folder)
        menu.addSeparator();
    if (item->type() != Tree::Task)
        add("actionImport_tasks", "import", tr("import tasks"), [this] { importTasks(); })->setEnabled(isEditable());
}

void ObjectTaskorganizerPageWidget::addFolder() {
    // Nothing is written to the data: the folder exists only as an item of the tree, and the next
    // rebuild drops it unless a task has been moved into it. For a text that already has a folder,
    // that folder is selected.
    if (const std::optional<int> text = m_folderDialog->askForText(); text && isEditable())
        select(m_tree->folderItem(QString::number(*text)));
}

void ObjectTaskorganizerPageWidget::exportTasks() {
    if (!specialData())
        return;
    const QTreeWidgetItem& item = *m_tree->currentItem();
    // Holds copies taken before the export folder is asked for, so a change made meanwhile does
    // not alter what is exported.
    SpecialData::Blocks chosen;
    for (const int task : Tree::tasksIn(item))
        chosen.push_back(*specialData()->block(tasks().address(task)));
    if (chosen.empty())
        return;
    if (const QString folder = makeTaskExportFolder(services(), item.text(0)); !folder.isEmpty() && specialData())
        exportTask(services().storage, *specialData(), chosen, folder);
}

void ObjectTaskorganizerPageWidget::importTasks() {
    // Read before the file is chosen, since the current item may be another one, or deleted, by
    // the time the dialog closes.
    const QString folder = Tree::folderOf(m_tree->currentItem());
    const QString path = chooseTaskFile(services());
    if (path.isEmpty() || !isEditable())
        return;
    std::optional<ImportedTasks> imported = readTaskFile(services(), *specialData(), m_kind, path);
    if (!imported || !isEditable())
        return;
    for (SpecialBlock& task : imported->tasks)
        leaveClearedFolder(task.pairs);
    // Gives the tasks that were not merged because their ids are in use. Both reports wait until
    // the merge is done.
    const QStringList leftOut = tasks().merge(std::move(imported->tasks), folder);
    reportForeignIds(services().panels, imported->cleared);
    if (!leftOut.isEmpty())
        prompts().warn(message(Message::Warning),
                       tr("The organizer has tasks with the same ids already. These were left out:") + '\n' +
                           leftOut.join('\n'));
}

} // namespace tessarine::level
