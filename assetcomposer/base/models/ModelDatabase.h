#pragma once

#include "assetcomposer/base/FileList.h"
#include "assetcomposer/base/models/ModelPivot.h"
#include "assetcomposer/base/models/TGeoParser.h"
#include "common/environment/Prompts.h"
#include "common/formats/sqlite/Database.h"

#include <optional>
#include <vector>

namespace tessarine::assets {

/// The models in a project's viewer.db, by resource id. It is opened for one operation and closed again.
class ModelDatabase {
public:
    /// Nothing after a warning.
    [[nodiscard]] static std::optional<ModelDatabase> open(const QString& projectFolder, Prompts& prompts);

    /// Writes the meshes of all parts as one model, in one transaction. Gives false when a mesh is broken and was
    /// written only in part; after a failure nothing is written.
    Result<bool> insertModel(int resourceId, const std::vector<TGeoParser>& parts);
    void deleteModel(int resourceId);

    /// Nothing when there is no such model.
    [[nodiscard]] std::optional<ModelPivot> pivotOf(int resourceId);
    /// Moves the pivot, and the vertices the other way.
    Status moveModelPivot(int resourceId, double dx, double dy, double dz);
    void setFrameIds(const std::vector<ModelTexture>& textures);

private:
    ModelDatabase(sql::Database database, Prompts& prompts) : m_database(std::move(database)), m_prompts(&prompts) {}

    void warnUnless(const Status& outcome);

    sql::Database m_database;
    Prompts* m_prompts;
};

} // namespace tessarine::assets
