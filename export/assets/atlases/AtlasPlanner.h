#pragma once

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// No game could show a larger page.
inline constexpr int kLargestPageSide = 8192;

/// Resources whose pictures share atlas pages.
struct AtlasSet {
    enum class Kind { Container, SharedScene, Screen, Group };

    Kind kind;
    /// The container's name, or the number of the scene, screen or group.
    QString owner;
    /// Invalid for the smallest that holds each picture.
    QSize pageSize;
    int quality = 0;
    int optimization = 0;
    QList<int> ids;
};

/// What becomes of each exported picture.
struct AtlasPlan {
    std::vector<AtlasSet> sets;
    /// Containers that pack nothing, with the resources whose files take their name and settings.
    std::vector<std::pair<level::ContainerInfo, QList<int>>> looseContainers;
    /// Resources that stay textures of their own, extended to a texture's size.
    QList<int> singles;
    /// Resources that no rule has a place for.
    QList<int> unprocessed;
};

/// Gives the exported records the settings of their containers, and plans the atlases. It touches no file.
[[nodiscard]] AtlasPlan planAtlases(ExportContext& context);

} // namespace tessarine::exporting
