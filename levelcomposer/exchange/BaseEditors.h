#pragma once

#include "project/model/ModelContext.h"

#include <optional>

namespace tessarine::level {

/// What AssetComposer says of an import.
struct ImportedResources {
    /// Whether it has taken everything over. Otherwise an id that is not listed may be one of the other project.
    bool complete = true;
    /// Lists only what has got another id.
    IdMap newIds;
    /// The hidden-object configuration, or -1.
    int configId = -1;
};

/// AssetComposer and TextComposer, which alone write the project's two bases. Each call waits for the editor's answer,
/// and gives nothing when the user calls it off.
class BaseEditors {
public:
    enum class Source { Base, HiddenConfig };

    virtual ~BaseEditors() = default;

    [[nodiscard]] virtual std::optional<ImportedResources> importResources(const QString& path, Source source) = 0;
    /// Gives the new ids of the texts, and nothing either when TextComposer could not take them over. `resourceIds` are
    /// the new ids of the resources that they refer to.
    [[nodiscard]] virtual std::optional<IdMap> importTexts(const QString& path, const IdMap& resourceIds,
                                                           Source source) = 0;
};

} // namespace tessarine::level
