#pragma once

#include "assetcomposer/app/commands/CommandGroup.h"
#include "assetcomposer/app/session/EditorDataTransfer.h"

namespace tessarine::assets {

/// The commands that go over all resources of the project.
class CheckCommands : public CommandGroup {
    Q_OBJECT

public:
    explicit CheckCommands(const Workbench& bench, EditorDataTransfer& link);

private:
    void makeAllImagesDynamic(bool dynamic);
    void cropOldProject(TProject& project);
};

} // namespace tessarine::assets
