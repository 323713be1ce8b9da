/*
 * Sets up the model tables of an SQLite database, and deletes or changes models in them. Model,
 * Mesh and Surface rows form a chain by their ids, and a surface's shapes in Tris and Quads name
 * their vertices, texture points, colours and normals by row id. The tables declare no foreign
 * keys, so triggers pass a deletion down the chain, while deleteModel runs statements of its own.
 * Both take the statements for shapes from deleteShapes, which gets its choice of surfaces as a
 * piece of SQL.
 */
#include "common/formats/models/ModelTables.h"

#include <string>
#include <string_view>
#include <vector>

namespace tessarine {
namespace {

// A table that exists stays as it is, even when it lacks a column; for Pack, ensurePackColumn
// makes up for that.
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

constexpr char kModelTrigger[] = "DELETE ON Model BEGIN DELETE FROM Mesh WHERE OLD.ModelID = ModelID; END";
constexpr char kMeshTrigger[] = "DELETE ON Mesh BEGIN DELETE FROM Surface WHERE OLD.MeshID = MeshID; END";

/// Deletes the rows of `table` that the corners of some surfaces' shapes name in their `column`.
std::string deleteCornerRows(const std::string& table, const char* column, const char* shapes, std::string_view corners,
                             const std::string& ofSurfaces) {
    std::string ids;
    for (const char corner : corners) {
        ids += ids.empty() ? "SELECT " : " UNION SELECT ";
        // The braces make a string of two characters, "A_"; parentheses would repeat the
        // underscore instead. For UVs and Tris this gives SELECT A_UV FROM Tris, then UNION SELECT
        // B_UV FROM Tris, and so on.
        ids += std::string{corner, '_'} + column + " FROM " + shapes + " WHERE SurfaceID " + ofSurfaces;
    }
    // The key's name is built from the table's, as in UVsID, so the tables must keep to that
    // pattern. Rows go even if another surface names them too, so surfaces must not share them.
    return "DELETE FROM " + table + " WHERE " + table + "ID IN (" + ids + ");\n";
}

// The corners' rows must go before the shapes, because their ids can only be read from the shapes.
// Each statement ends in a semicolon, as surfaceTrigger joins them into one body.
std::vector<std::string> deleteShapes(const std::string& ofSurfaces) {
    std::vector<std::string> statements;
    for (const auto& [table, column] :
         {std::pair{"Verts", "Vert"}, {"UVs", "UV"}, {"VertCols", "Col"}, {"VertNorms", "Norm"}}) {
        statements.push_back(deleteCornerRows(table, column, "Tris", "ABC", ofSurfaces));
        statements.push_back(deleteCornerRows(table, column, "Quads", "ABCD", ofSurfaces));
    }
    for (const char* shapes : {"Tris", "Quads"})
        statements.push_back(std::string("DELETE FROM ") + shapes + " WHERE SurfaceID " + ofSurfaces + ";\n");
    return statements;
}

std::string surfaceTrigger() {
    std::string script = "DELETE ON Surface BEGIN\n";
    for (const std::string& statement : deleteShapes("= OLD.SurfaceID"))
        script += statement;
    return script + "END";
}

/// Leaves a trigger alone that is as it should be, so that a database does not change by being looked at.
Status renewTrigger(sql::Database& database, const std::string& name, const std::string& body) {
    const std::string wanted = "CREATE TRIGGER " + name + ' ' + body;
    // SQLite keeps the text of a CREATE TRIGGER, and the comparison is exact: even one more space
    // in a body renews the trigger in existing databases.
    Result<sql::Statement> stored = database.prepare("SELECT 1 FROM sqlite_master WHERE name = ? AND sql = ?");
    if (stored && stored->bind(name, wanted).next())
        return {};
    return database.execute("DROP TRIGGER IF EXISTS " + name + ";\n" + wanted);
}

} // namespace

Status ensurePackColumn(sql::Database& database) {
    // Preparing fails when the column is missing, and no row is read for the test. SQLite adds a
    // NOT NULL column only with a default that is not null; older rows then have pack 0.
    if (database.prepare("SELECT Pack FROM Surface"))
        return {};
    return database.execute("ALTER TABLE Surface ADD COLUMN Pack INT NOT NULL DEFAULT '0'");
}

Status createModelTables(sql::Database& database) {
    return database.transaction([&] {
        Status created = database.execute(kTables);
        // The tables must exist before triggers can be put on them. After a failure the remaining
        // steps are passed over and that failure is returned.
        for (const auto& [name, body] : {std::pair<const char*, std::string>{"model_delete", kModelTrigger},
                                         {"mesh_delete", kMeshTrigger},
                                         {"surface_delete", surfaceTrigger()}}) {
            if (created)
                created = renewTrigger(database, name, body);
        }
        return created ? ensurePackColumn(database) : created;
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

Status deleteModel(sql::Database& database, int resourceId) {
    // A statement can hold ?1 several times, once for each corner, and all of them take the one
    // bound resourceId. A plain ? would need a value each time.
    const std::string meshes =
        "IN (SELECT MeshID FROM Mesh WHERE ModelID IN (SELECT ModelID FROM Model WHERE ResID = ?1))";
    std::vector<std::string> statements =
        deleteShapes("IN (SELECT SurfaceID FROM Surface WHERE MeshID " + meshes + ")");
    // The order is from the bottom up: each condition finds its rows through the tables above, so
    // deleting the Model row earlier would leave the others unfound.
    statements.insert(statements.end(),
                      {"DELETE FROM Surface WHERE MeshID " + meshes, "DELETE FROM Mesh WHERE MeshID " + meshes,
                       "DELETE FROM Model WHERE ResID = ?1"});
    return database.transaction([&] {
        Status deleted;
        for (const std::string& statement : statements)
            deleted = deleted ? database.run(statement, resourceId) : deleted;
        return deleted;
    });
}

Status setModelFrameId(sql::Database& database, int resourceId, int frameId, int pack) {
    // Each plain ? takes the next value, so the arguments must keep the order of the text. A
    // resource without a model changes no row.
    return database.run("UPDATE Surface SET FID = ?, Pack = ? WHERE MeshID IN (SELECT MeshID FROM Mesh WHERE ModelID "
                        "IN (SELECT ModelID FROM Model WHERE ResID = ?))",
                        frameId, pack, resourceId);
}

} // namespace tessarine
