#pragma once

// Finds the geometry, the texture and the pivot in the files that an artist's model comes in.

#include "assetcomposer/base/models/ModelPivot.h"
#include "assetcomposer/base/models/TGeoParser.h"
#include "common/environment/Prompts.h"

#include <optional>
#include <vector>

namespace tessarine::assets {

enum class ModelFormat { Obj, Group };

struct Material {
    /// The path of the ".mtl" file.
    QString file;
    /// Which of its materials an ".obj" file uses.
    QByteArray name;
};

[[nodiscard]] Material materialOf(const QString& modelPath, ModelFormat format);
/// The path of the material's texture; empty when it names none.
[[nodiscard]] QString textureOf(const Material& material, ModelFormat format);

/// The paths of the files that the geometry of a group lies in.
[[nodiscard]] QStringList partsOf(const QString& modelPath, ModelFormat format);

struct ModelGeometry {
    /// A "CIwModel" block for each file; never none.
    std::vector<TGeoParser> parts;
    /// False when a file of a group could not be read.
    bool complete = true;
};

/// May ask whether to normalise the model. Gives nothing when the user declined or has been told why.
[[nodiscard]] std::optional<ModelGeometry> readGeometry(const QString& modelPath, ModelFormat format, Prompts& prompts);

/// What the pivot comment of an ".obj" file says, or the centre; nothing for a file that cannot be read.
[[nodiscard]] std::optional<ModelPivot> readObjPivot(const QString& objPath);

} // namespace tessarine::assets
