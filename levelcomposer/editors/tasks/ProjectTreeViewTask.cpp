/*
 * Shows the tasks as a tree under one root, directly or in folders. m_tasks finds an item by the
 * task's index and m_folders by the folder's value. Each rebuild deletes the items and fills both
 * again, so callers should carry an index or a folder value across it, not a pointer.
 */
#include "levelcomposer/editors/tasks/ProjectTreeViewTask.h"

#include "common/ui/Icons.h"
#include "common/ui/TextRoom.h"
#include "levelcomposer/properties/LoadedResources.h"

#include <QCoreApplication>
#include <QSet>

namespace tessarine::level {
namespace {

/// A task's index or a folder's value.
constexpr int kValueRole = Qt::UserRole + 1;
constexpr Qt::ItemFlags kShown = Qt::ItemIsSelectable | Qt::ItemIsEnabled;

} // namespace

ProjectTreeViewTask::ProjectTreeViewTask(const LoadedResources& resources) : m_resources(resources) {
    setObjectName("level1PropertyListWidget");
    setHeaderHidden(true);
    scrollToLongNames(*this);
    setUniformRowHeights(true);
    setContextMenuPolicy(Qt::CustomContextMenu);
    connect(&resources, &LoadedResources::changed, this, [this] {
        for (QTreeWidgetItem* folder : std::as_const(m_folders))
            nameFolder(*folder);
    });
}

void ProjectTreeViewTask::rebuild(const TaskList& tasks) {
    // Stops the page from hearing of items while the tree is half built. The caller sets the
    // current item afterwards.
    const QSignalBlocker quiet(this);
    QStringList open;
    // The map is emptied here because clear deletes its items, and folderItem must not find them
    // again. Open folders are remembered by value.
    for (const QTreeWidgetItem* folder : std::exchange(m_folders, {})) {
        if (folder->isExpanded())
            open << folderOf(folder);
    }
    clear();

    // Filled before it is shown, so that the view hears of one row only.
    m_root = new QTreeWidgetItem({QCoreApplication::translate("ProjectTreeViewTask", "root")}, Root);
    m_root->setIcon(0, icon("database"));
    m_root->setFlags(kShown | Qt::ItemIsDropEnabled);
    const std::vector<const SpecialBlock*> blocks = tasks.tasks();
    const QIcon taskIcon = icon("scene");
    // Sized up front because the branches go folder by folder, which need not be the order of the
    // indexes.
    m_tasks.assign(blocks.size(), nullptr);
    for (const TaskList::Branch& branch : tasks.branches()) {
        QTreeWidgetItem* parent = branch.folder.isEmpty() ? m_root : folderItem(branch.folder);
        for (const int task : branch.tasks) {
            auto* item = m_tasks[task] = new QTreeWidgetItem({blocks[task]->pairs.value(kEditorNameKey)}, Task);
            item->setIcon(0, taskIcon);
            item->setFlags(kShown | Qt::ItemIsEditable | Qt::ItemIsDragEnabled);
            item->setData(0, kValueRole, task);
            parent->addChild(item);
        }
    }
    addTopLevelItem(m_root);
    m_root->setExpanded(true);
    // An item can be expanded only once it is in the view. Folders that no longer exist are
    // skipped.
    for (const QString& folder : std::as_const(open)) {
        if (QTreeWidgetItem* item = m_folders.value(folder))
            item->setExpanded(true);
    }
}

QTreeWidgetItem* ProjectTreeViewTask::folderItem(const QString& folder) {
    // A reference into the map, so that the new item is stored under its folder at once.
    QTreeWidgetItem*& item = m_folders[folder];
    if (!item) {
        item = new QTreeWidgetItem(Folder);
        item->setIcon(0, icon("folder"));
        item->setFlags(kShown | Qt::ItemIsDropEnabled);
        item->setData(0, kValueRole, folder);
        nameFolder(*item);
        m_root->addChild(item);
    }
    return item;
}

void ProjectTreeViewTask::nameFolder(QTreeWidgetItem& item) const {
    const QString folder = folderOf(&item);
    // A folder value "12" shows the name of text 12 if it is known, else "12". A value that is not
    // a number is shown as it is.
    bool isId = false;
    const std::optional<QString> name = m_resources.nameOf(ReferenceKind::Text, folder.toInt(&isId));
    item.setText(0, isId && name ? *name : folder);
}

QTreeWidgetItem* ProjectTreeViewTask::taskItem(int task) const {
    // deleteBlock relies on the fall back to the root to notice that no task has this index.
    return task >= 0 && task < std::ssize(m_tasks) ? m_tasks[task] : m_root;
}

QTreeWidgetItem* ProjectTreeViewTask::lastItem() const {
    return m_root->childCount() > 0 ? m_root->child(m_root->childCount() - 1) : m_root;
}

int ProjectTreeViewTask::taskOf(const QTreeWidgetItem* item) {
    // The type is tested first because folders use the same role: the value "12" of a folder would
    // otherwise pass for task 12.
    return item && item->type() == Task ? item->data(0, kValueRole).toInt() : kNoTask;
}

QString ProjectTreeViewTask::folderOf(const QTreeWidgetItem* item) {
    return item && item->type() == Folder ? item->data(0, kValueRole).toString() : QString();
}

std::vector<int> ProjectTreeViewTask::tasksIn(const QTreeWidgetItem& item) {
    // A task gives itself, and other items collect from their children in the order shown: a root
    // with task 0 and a folder of tasks 2 and 3 gives 0, 2, 3. An empty folder gives nothing.
    if (item.type() == Task)
        return {taskOf(&item)};
    std::vector<int> tasks;
    for (int row = 0; row < item.childCount(); ++row)
        std::ranges::copy(tasksIn(*item.child(row)), std::back_inserter(tasks));
    return tasks;
}

} // namespace tessarine::level
