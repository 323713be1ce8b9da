#pragma once

#include "assetcomposer/app/UserOptions.h"
#include "assetcomposer/app/commands/CommandGroup.h"

namespace tessarine::assets {

/// How the image viewer shows things, and what a double click or a drag in it does.
class ViewerCommands : public CommandGroup {
    Q_OBJECT

public:
    explicit ViewerCommands(const Workbench& bench);

    /// Takes the view modes and the background from the settings.
    void ReadViewSettings();

private:
    template <typename Mode>
    void bindChoice(Mode UserOptions::*option, const std::map<Act, Mode>& choices);
    void ShowImageViewerCustomMenu(QPoint point);
    void ItemStartDragFromViewer(TTreeItem* item);
};

} // namespace tessarine::assets
