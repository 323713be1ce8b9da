#pragma once

#include "project/storage/resources/ProjectResources.h"

namespace tessarine::level {

/// The folder of "viewer.db", in which AssetComposer keeps the geometry of a base's 3D models. A project that was saved
/// elsewhere still shares both.
[[nodiscard]] inline QString modelsFolder(const ProjectResources& resources) {
    return QDir::cleanPath(resources.resourceLocation.folder + "/..");
}

} // namespace tessarine::level
