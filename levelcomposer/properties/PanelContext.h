#pragma once

#include "levelcomposer/properties/LoadedResources.h"
#include "levelcomposer/properties/PanelHost.h"
#include "project/model/ProjectDocument.h"
#include "project/settings/EditorOptions.h"

namespace tessarine::level {

/// What the property panels, the object editors and the scene view work with. All four outlive them.
struct PanelContext {
    ProjectDocument& document;
    EditorOptions& options;
    LoadedResources& resources;
    PanelHost& host;

    [[nodiscard]] Prompts& prompts() const { return document.context().prompts(); }
    [[nodiscard]] const ObjectTypeSets& sets() const { return document.context().sets(); }
};

} // namespace tessarine::level
