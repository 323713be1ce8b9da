#pragma once

#include "common/formats/sqlite/Database.h"

#include <QString>

namespace tessarine::level {

/// Writes the model with this resource id as "<name>.obj" and "<name>.mtl", beside a copy of its texture, in the form
/// that AssetComposer imports. A model that the database lacks has its pivot at 0 and no faces, and
/// one without its texture has no ".mtl".
Status exportModelObj(sql::Database& database, int modelId, const QString& outputFolder, const QString& texturePath,
                      const QString& name);

} // namespace tessarine::level
