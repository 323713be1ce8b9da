/*
 * Stores a parsed model as rows of the project's viewer database, and later shifts its pivot, sets
 * texture frame ids or deletes it. Work that takes several statements here runs in one
 * transaction, which stops at the first statement that fails. Failures reach the caller in two
 * ways: insertModel and moveModelPivot return them, while deleteModel and setFrameIds return
 * nothing and show a warning.
 */
#include "assetcomposer/base/models/ModelDatabase.h"

#include "assetcomposer/base/models/MeshWriter.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/models/ModelTables.h"

#include <cstdio>

namespace tessarine::assets {

namespace {

// The parameters are numbered in the order in which moveModelPivot binds them, with the resource
// id as ?4. Vertices are found through the corners of the model's faces: one that no face uses
// stays put, and one that many faces share still moves only once.
constexpr char kMoveVertices[] = R"(
WITH Own AS (SELECT SurfaceID FROM Surface JOIN Mesh USING(MeshID) JOIN Model USING(ModelID) WHERE ResID = ?4),
     T AS (SELECT * FROM Tris WHERE SurfaceID IN Own),
     Q AS (SELECT * FROM Quads WHERE SurfaceID IN Own)
UPDATE Verts SET X = X - ?1, Y = Y - ?2, Z = Z + ?3 WHERE VertsID IN (
    SELECT A_Vert FROM T UNION SELECT B_Vert FROM T UNION SELECT C_Vert FROM T UNION
    SELECT A_Vert FROM Q UNION SELECT B_Vert FROM Q UNION SELECT C_Vert FROM Q UNION SELECT D_Vert FROM Q))";

} // namespace

std::optional<ModelDatabase> ModelDatabase::open(const QString& projectFolder, Prompts& prompts) {
    Result<sql::Database> database = openViewerDatabase(toPath(projectFolder));
    if (!database) {
        std::fprintf(stderr, "Can't open database: %s\n", database.reason().c_str());
        prompts.warn("Error", QString("Can't open database: %1\n").arg(reasonOf(database)));
        return std::nullopt;
    }
    std::fputs("Opened database successfully\n", stderr);
    return ModelDatabase(*std::move(database), prompts);
}

void ModelDatabase::warnUnless(const Status& outcome) {
    if (!reportQuery(outcome))
        m_prompts->warn("Error", QString("Can't update database: %1\n").arg(reasonOf(outcome)));
}

// Needs at least one part, since the model takes its name from the first.
Result<bool> ModelDatabase::insertModel(int resourceId, const std::vector<TGeoParser>& parts) {
    bool whole = true;
    const Status written = m_database.transaction([&]() -> Status {
        const Status inserted =
            reportQuery(m_database.run("INSERT INTO Model(ResID,Name,PivotX,PivotY,PivotZ) VALUES(?1,?2,?3,?3,?3)",
                                       resourceId, parts.front().getString("name").toStdString(), ModelPivot::kCentre));
        if (!inserted)
            return inserted;
        // Has to be read before the meshes are written, because later inserts change the last id.
        const std::int64_t modelId = m_database.lastInsertId();
        for (const TGeoParser& part : parts) {
            for (const TGeoParser& mesh : part.children) {
                MeshWriter writer(m_database);
                // A broken mesh only clears the flag, so the remaining meshes are still written
                // and the transaction goes through. A failed statement is different: its status
                // leaves the lambda and ends the transaction.
                if (mesh.className == "CMesh" && !writer.write(mesh, modelId))
                    whole = false;
                if (!writer.status())
                    return writer.status();
            }
        }
        return {};
    });
    if (!written)
        return written.failure();
    return whole;
}

void ModelDatabase::deleteModel(int resourceId) {
    warnUnless(tessarine::deleteModel(m_database, resourceId));
}

std::optional<ModelPivot> ModelDatabase::pivotOf(int resourceId) {
    Result<sql::Statement> query = m_database.prepare("SELECT PivotX, PivotY, PivotZ FROM Model WHERE ResID = ?");
    if (!query || !query->bind(resourceId).next())
        return std::nullopt;
    const auto column = [&](int index) { return static_cast<int>(query->integer(index)); };
    return ModelPivot{column(0), column(1), column(2)};
}

Status ModelDatabase::moveModelPivot(int resourceId, double dx, double dy, double dz) {
    return reportQuery(m_database.transaction([&] {
        const Status moved = m_database.run(
            "UPDATE Model SET PivotX = PivotX + ?, PivotY = PivotY + ?, PivotZ = PivotZ + ? WHERE ResID = ?", dx, dy,
            dz, resourceId);
        // The vertices are touched only after the pivot's update succeeded, and the shared
        // transaction keeps the two in step.
        return moved ? m_database.run(kMoveVertices, dx, dy, dz, resourceId) : moved;
    }));
}

void ModelDatabase::setFrameIds(const std::vector<ModelTexture>& textures) {
    warnUnless(m_database.transaction([&]() -> Status {
        for (const ModelTexture& texture : textures) {
            if (Status set = setModelFrameId(m_database, texture.resourceId, texture.fileId); !set)
                return set;
        }
        return {};
    }));
}

} // namespace tessarine::assets
