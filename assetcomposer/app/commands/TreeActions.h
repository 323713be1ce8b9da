#pragma once

#include "assetcomposer/app/commands/CommandGroup.h"
#include "assetcomposer/app/session/EditorDataTransfer.h"

namespace tessarine::assets {

/// The commands that move, convert and delete items, and the tree's context menu.
class TreeActions : public CommandGroup {
    Q_OBJECT

public:
    TreeActions(const Workbench& bench, EditorDataTransfer& link);

    [[nodiscard]] bool hasCutItems() const { return !m_cutList.isEmpty(); }

signals:
    void cutListChanged();

private:
    void setCutList(const TreeItems& items);
    void paste();
    void convert(const std::function<TTreeItem*(TResourcesDir&)>& conversion);
    void ShowTreeCustomMenu(QPoint point);

    TreeItems m_cutList;
};

} // namespace tessarine::assets
