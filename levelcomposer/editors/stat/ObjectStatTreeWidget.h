#pragma once

#include "levelcomposer/editors/BlockPage.h"
#include "levelcomposer/editors/core/StatEvents.h"

class QMenu;

namespace tessarine::level {

class CreateStatDialog;
class ProjectTreeViewStat;
class PropertyBrowserStat;
class TreeModelStat;

/// The tab of the statistics events: their tree with its context menu, and the properties of the selected item.
class ObjectStatTreeWidget : public BlockPage {
    Q_OBJECT

public:
    explicit ObjectStatTreeWidget(const Binding& binding);

    void release() override;
    /// Adds the entries that apply to the current item.
    void fillContextMenu(QMenu& menu);

private:
    [[nodiscard]] StatEvents::Item currentItem() const;
    void showSelection();
    void select(const QModelIndex& index);
    void showContextMenu(QPoint position);
    /// Runs a change of the tree, and makes the item that it gives the current one.
    void reshape(const std::function<StatEvents::Item(StatEvents&)>& change);
    void addChild();
    void removeItem();

    TreeModelStat* m_model;
    ProjectTreeViewStat* m_tree;
    PropertyBrowserStat* m_browser;
    CreateStatDialog* m_namingDialog;
};

} // namespace tessarine::level
