#pragma once

// How an export tells which resources have changed since it was made.

#include "project/storage/resources/ProjectResources.h"

namespace tessarine::level {

/// The files of a resource, below the base's folder.
[[nodiscard]] QStringList fileNamesOf(const BaseResourceInfo& record);
[[nodiscard]] QStringList fileNamesOf(const AnimationResourceInfo& animation);
[[nodiscard]] QStringList fileNamesOf(const ModelResourceInfo& model);
[[nodiscard]] QStringList fileNamesOf(const MagicPaticlesResourceInfo& particles);

/// The record's own time stamp with a digest behind it, which changes when somebody replaces one of the files or edits
/// a container around them. Neither of these changes the record.
[[nodiscard]] QString changeStamp(const ProjectResources& resources, const BaseResourceInfo& record,
                                  const QStringList& fileNames);

} // namespace tessarine::level
