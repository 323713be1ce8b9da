#pragma once

// The tables of viewer.db that hold the geometry of 3D models.

#include "common/files/Result.h"
#include "common/formats/sqlite/Database.h"

#include <filesystem>

namespace tessarine {

inline constexpr char kViewerDatabaseName[] = "viewer.db";

/// Creates the missing model tables, keeping every row, and renews the triggers by which other programs that delete a
/// `Model` row delete its meshes, surfaces, shapes and their vertices.
Status createModelTables(sql::Database& database);

/// Gives the surfaces of an older database their `Pack` column.
Status ensurePackColumn(sql::Database& database);

/// Opens or creates the viewer.db of a folder, with its model tables.
Result<sql::Database> openViewerDatabase(const std::filesystem::path& folder);

/// Deletes a model with all that belongs to it. The triggers would do the same, but go through all shapes of the
/// database for each surface.
Status deleteModel(sql::Database& database, int resourceId);

/// Tells every surface of a model in which file of the resource base its texture lies.
Status setModelFrameId(sql::Database& database, int resourceId, int frameId, int pack = 0);

} // namespace tessarine
