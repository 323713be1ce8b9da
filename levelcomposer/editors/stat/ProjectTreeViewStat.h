#pragma once

#include "levelcomposer/editors/RowDragView.h"
#include "levelcomposer/editors/stat/TreeModelStat.h"

#include <QSet>
#include <QTreeView>

namespace tessarine::level {

/// The tree of statistics events. Events are dragged into groups and params into events, and what is open stays so.
class ProjectTreeViewStat : public RowDragView<QTreeView> {
public:
    ProjectTreeViewStat(TreeModelStat& model, bool editable);

    /// Empty unless the selection, its groups aside, is all events or all params and does not begin with a group.
    [[nodiscard]] QList<StatEvents::Item> draggableItems() const;

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    [[nodiscard]] bool takesDropAt(const DropPlace& place) const override { return targetAt(place).has_value(); }

private:
    struct Target {
        StatEvents::Item parent;
        int row = 0;
    };

    [[nodiscard]] std::optional<Target> targetAt(const DropPlace& place) const;
    void moveDraggedItems(const DropPlace& place);
    /// Visits the root, the groups and the events.
    void forEachBranch(const std::function<void(const QModelIndex&)>& visit) const;
    void rememberOpenBranches();
    void reopenBranches();

    TreeModelStat& m_model;
    QSet<qint64> m_openBranches;
    bool m_pressesRow = false;
};

} // namespace tessarine::level
