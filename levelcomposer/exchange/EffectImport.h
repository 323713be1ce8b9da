#pragma once

#include "project/model/special/SpecialData.h"
#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Brings the image that `element` describes from `sourceFolder` into the loaded resource base, unless that has it.
/// Gives its id there; -1 after a failure, which is reported.
[[nodiscard]] int importImageResource(ProjectResources& resources, const QString& sourceFolder,
                                      const XmlElement& element, Prompts& prompts);

/// Brings the images that `imagesBasePath` lists into the project, and gives the special blocks of the item file for
/// the caller to add to `effect`. A picture that was not imported is left out of them. Gives nothing after a failure,
/// which is reported; an effect with a property that the catalogue lacks leaves no trace in the project.
[[nodiscard]] std::optional<std::vector<SpecialBlock>> importEffect(ProjectDataManager& storage,
                                                                    const SpecialData& effect, const QString& itemPath,
                                                                    const QString& imagesBasePath);

} // namespace tessarine::level
