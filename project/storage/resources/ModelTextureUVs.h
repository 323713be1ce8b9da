#pragma once

#include "common/formats/sqlite/Database.h"
#include "project/storage/resources/ResourceInfo.h"

#include <QSize>

namespace tessarine::level {

/// Maps the texture coordinates of the model with that resource id to where its texture lies in an atlas.
/// `database` is an exported copy of "viewer.db": a second call would move them again.
Status updateModelTextureUVs(sql::Database& database, int modelId, const ImageResourceInfo& texture, QSize atlasSize);

} // namespace tessarine::level
