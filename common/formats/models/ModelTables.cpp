#include "common/formats/models/ModelTables.h"

#include <string>
#include <string_view>

namespace tessarine {
namespace {

constexpr char kTables[] = R"(
CREATE TABLE IF NOT EXISTS Model(ModelID INTEGER PRIMARY KEY AUTOINCREMENT, ResID INT NOT NULL UNIQUE,
    Name TEXT NOT NULL, PivotX REAL NOT NULL, PivotY REAL NOT NULL, PivotZ REAL NOT NULL);
CREATE TABLE IF NOT EXISTS Mesh(MeshID INTEGER PRIMARY KEY AUTOINCREMENT, ModelID INTEGER NOT NULL,
    Name TEXT NOT NULL, Scale REAL NOT NULL);
CREATE TABLE IF NOT EXISTS Surface(SurfaceID INTEGER PRIMARY KEY AUTOINCREMENT, MeshID INTEGER NOT NULL,
    FID INT NOT NULL, Material TEXT NOT NULL, Pack INT NOT NULL);
CREATE TABLE IF NOT EXISTS Tris(TrisID INTEGER PRIMARY KEY AUTOINCREMENT, SurfaceID INTEGER NOT NULL,
    ShapeIndex INTEGER NOT NULL,
    A_Vert INT NOT NULL, A_Norm INT NOT NULL, A_UV INT NOT NULL, A_Col INT NOT NULL,
    B_Vert INT NOT NULL, B_Norm INT NOT NULL, B_UV INT NOT NULL, B_Col INT NOT NULL,
    C_Vert INT NOT NULL, C_Norm INT NOT NULL, C_UV INT NOT NULL, C_Col INT NOT NULL);
CREATE TABLE IF NOT EXISTS Quads(QuadsID INTEGER PRIMARY KEY AUTOINCREMENT, SurfaceID INTEGER NOT NULL,
    ShapeIndex INTEGER NOT NULL,
    A_Vert INT NOT NULL, A_Norm INT NOT NULL, A_UV INT NOT NULL, A_Col INT NOT NULL,
    B_Vert INT NOT NULL, B_Norm INT NOT NULL, B_UV INT NOT NULL, B_Col INT NOT NULL,
    C_Vert INT NOT NULL, C_Norm INT NOT NULL, C_UV INT NOT NULL, C_Col INT NOT NULL,
    D_Vert INT NOT NULL, D_Norm INT NOT NULL, D_UV INT NOT NULL, D_Col INT NOT NULL);
CREATE TABLE IF NOT EXISTS Verts(VertsID INTEGER PRIMARY KEY AUTOINCREMENT,
    X REAL NOT NULL, Y REAL NOT NULL, Z REAL NOT NULL);
CREATE TABLE IF NOT EXISTS UVs(UVsID INTEGER PRIMARY KEY AUTOINCREMENT, X REAL NOT NULL, Y REAL NOT NULL);
CREATE TABLE IF NOT EXISTS VertCols(VertColsID INTEGER PRIMARY KEY AUTOINCREMENT,
    R REAL NOT NULL, G REAL NOT NULL, B REAL NOT NULL, A REAL NOT NULL);
CREATE TABLE IF NOT EXISTS VertNorms(VertNormsID INTEGER PRIMARY KEY AUTOINCREMENT,
    X REAL NOT NULL, Y REAL NOT NULL, Z REAL NOT NULL);
CREATE TABLE IF NOT EXISTS SurfaceUVs(SurfaceID INTEGER NOT NULL, FirstUVID INTEGER NOT NULL,
    LastUVID INTEGER NOT NULL);
)";

constexpr char kOuterTriggers[] = R"(
DROP TRIGGER IF EXISTS model_delete;
DROP TRIGGER IF EXISTS mesh_delete;
DROP TRIGGER IF EXISTS surface_delete;
CREATE TRIGGER model_delete DELETE ON Model BEGIN DELETE FROM Mesh WHERE OLD.ModelID = ModelID; END;
CREATE TRIGGER mesh_delete DELETE ON Mesh BEGIN DELETE FROM Surface WHERE OLD.MeshID = MeshID; END;
)";

/// Deletes the rows of `table` that the corners of the deleted surface's shapes name in their `column`.
std::string deleteCornerRows(const std::string& table, const char* column, const char* shapes,
                             std::string_view corners) {
    std::string ids;
    for (const char corner : corners) {
        ids += ids.empty() ? "SELECT " : " UNION SELECT ";
        ids += std::string{corner, '_'} + column + " FROM " + shapes + " WHERE SurfaceID = OLD.SurfaceID";
    }
    return "DELETE FROM " + table + " WHERE " + table + "ID IN (" + ids + ");\n";
}

std::string surfaceTrigger() {
    std::string script = "CREATE TRIGGER surface_delete DELETE ON Surface BEGIN\n";
    for (const auto& [table, column] :
         {std::pair{"Verts", "Vert"}, {"UVs", "UV"}, {"VertCols", "Col"}, {"VertNorms", "Norm"}}) {
        script += deleteCornerRows(table, column, "Tris", "ABC");
        script += deleteCornerRows(table, column, "Quads", "ABCD");
    }
    return script + "DELETE FROM Tris WHERE SurfaceID = OLD.SurfaceID;\n"
                    "DELETE FROM Quads WHERE SurfaceID = OLD.SurfaceID;\nEND;";
}

} // namespace

Status ensurePackColumn(sql::Database& database) {
    if (database.prepare("SELECT Pack FROM Surface"))
        return {};
    return database.execute("ALTER TABLE Surface ADD COLUMN Pack INT NOT NULL DEFAULT '0'");
}

Status createModelTables(sql::Database& database) {
    return database.transaction([&] {
        for (const std::string& script : {std::string(kTables), std::string(kOuterTriggers), surfaceTrigger()}) {
            if (Status created = database.execute(script); !created)
                return created;
        }
        return ensurePackColumn(database);
    });
}

Result<sql::Database> openViewerDatabase(const std::filesystem::path& folder) {
    Result<sql::Database> database = sql::Database::open(folder / kViewerDatabaseName, sql::Database::Mode::Create);
    if (!database)
        return database;
    if (const Status created = createModelTables(*database); !created)
        return created.failure();
    return database;
}

Status setModelFrameId(sql::Database& database, int resourceId, int frameId, int pack) {
    return database.run("UPDATE Surface SET FID = ?, Pack = ? WHERE MeshID IN (SELECT MeshID FROM Mesh WHERE ModelID "
                        "IN (SELECT ModelID FROM Model WHERE ResID = ?))",
                        frameId, pack, resourceId);
}

} // namespace tessarine
