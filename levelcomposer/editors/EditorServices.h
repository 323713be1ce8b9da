#pragma once

#include "levelcomposer/properties/PanelContext.h"

namespace tessarine {
class FileChooser;
}

namespace tessarine::level {

class ProjectDataManager;

/// What the editors of special objects work with. All of it outlives them.
struct EditorServices {
    PanelContext panels;
    /// For what is imported and exported.
    ProjectDataManager& storage;
    FileChooser& files;
};

} // namespace tessarine::level
