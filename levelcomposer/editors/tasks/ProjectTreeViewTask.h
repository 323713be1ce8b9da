#pragma once

#include "levelcomposer/editors/RowDragView.h"
#include "levelcomposer/editors/core/TaskList.h"

#include <QTreeWidget>

namespace tessarine::level {

class LoadedResources;

/// The tasks of a `TaskList` below a root and their folders.
class ProjectTreeViewTask : public RowDragView<QTreeWidget> {
public:
    static constexpr int kNoTask = -1;

    enum ItemType { Root = QTreeWidgetItem::UserType, Folder, Task };

    explicit ProjectTreeViewTask(const LoadedResources& resources);

    /// Shows the tasks anew and emits nothing. Open folders stay open, and a folder without a task goes.
    void rebuild(const TaskList& tasks);
    /// Gives the item of that folder, which is appended to the root unless it is there.
    QTreeWidgetItem* folderItem(const QString& folder);
    /// The root when there is no such task.
    [[nodiscard]] QTreeWidgetItem* taskItem(int task) const;
    /// The last child of the root, or else the root.
    [[nodiscard]] QTreeWidgetItem* lastItem() const;
    [[nodiscard]] QTreeWidgetItem* itemOf(const QModelIndex& index) const { return itemFromIndex(index); }

    /// `kNoTask` for any other item, and for none.
    [[nodiscard]] static int taskOf(const QTreeWidgetItem* item);
    /// Empty for any other item, and for none.
    [[nodiscard]] static QString folderOf(const QTreeWidgetItem* item);
    /// The item itself or those below it, in the order of the tree.
    [[nodiscard]] static std::vector<int> tasksIn(const QTreeWidgetItem& item);

protected:
    [[nodiscard]] bool takesDropAt(const DropPlace& place) const override { return place.index.isValid(); }

private:
    void nameFolder(QTreeWidgetItem& item) const;

    const LoadedResources& m_resources;
    QTreeWidgetItem* m_root = nullptr;
    QHash<QString, QTreeWidgetItem*> m_folders;
    std::vector<QTreeWidgetItem*> m_tasks;
};

} // namespace tessarine::level
