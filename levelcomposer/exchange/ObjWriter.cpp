/*
 * Turns one model of the SQLite database into OBJ text and writes it with a material file and a
 * copy of the texture. objText builds the whole text from the pivot and one query over quads and
 * triangles before exportModelObj makes the folder, so a failed query leaves the disk untouched.
 * After that each step runs only if the one before it succeeded.
 */
#include "levelcomposer/exchange/ObjWriter.h"

#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

namespace tessarine::level {

namespace {

// Columns 0 and 1 hold the kind of face and the texture, then each corner takes five. The third
// corner thus starts at 2 + 2 * 5 = 12.
constexpr int kFirstCornerColumn = 2;
constexpr int kColumnsPerCorner = 5;
constexpr int kQuadCorners = 4;

struct Pivot {
    float x = 0;
    float y = 0;
    float z = 0;
};

// A failed query or a missing row gives a pivot of 0 and no error; objText reports the failures of
// its own query.
Pivot readPivot(sql::Database& database, int modelId) {
    auto row = database.prepare("SELECT PivotX, PivotY, PivotZ FROM Model WHERE ResID = ?");
    if (!row || !row->bind(modelId).next())
        return {};
    const auto at = [&](int column) { return static_cast<float>(row->integer(column)); };
    return {at(0), at(1), at(2)};
}

/// Yields the kind of face (0 for a quad), its texture, and x, y, z, u and v of four corners.
std::string selectFaces(const QString& table, const QString& corners) {
    QString columns = QString("%1, surface.FID").arg(corners.size() == kQuadCorners ? 0 : 1);
    QString joins;
    for (const QChar corner : corners) {
        columns += QString(", verts%1.X, verts%1.Y, verts%1.Z, uvs%1.X, uvs%1.Y").arg(corner);
        joins += QString(" JOIN Verts verts%1 ON face.%1_Vert = verts%1.VertsID"
                         " JOIN UVs uvs%1 ON face.%1_UV = uvs%1.UVsID")
                     .arg(corner);
    }
    // Both halves of a UNION need the same number of columns. A triangle lacks one corner, so five
    // zeros bring it to the 22 columns of a quad.
    columns += QString(", 0").repeated((kQuadCorners - corners.size()) * kColumnsPerCorner);
    return QString("SELECT %1 FROM Model model JOIN Mesh mesh ON model.ModelID = mesh.ModelID"
                   " JOIN Surface surface ON mesh.MeshID = surface.MeshID"
                   " JOIN %2 face ON face.SurfaceID = surface.SurfaceID%3 WHERE model.ResID = ?1")
        .arg(columns, table, joins)
        .toStdString();
}

Result<QString> objText(sql::Database& database, int modelId, const QString& name) {
    const Pivot pivot = readPivot(database, modelId);
    // UNION drops equal rows, so faces that agree in kind, texture and all corners come out once.
    // Both halves use ?1, so one bound id serves them.
    auto rows = database.prepare(selectFaces("Quads", "ABCD") + " UNION " + selectFaces("Tris", "ABC"));
    if (!rows)
        return rows.failure();

    QString vertices;
    QString textureCoordinates;
    QString quads;
    QString triangles;
    int written = 0;
    for (rows->bind(modelId); rows->next();) {
        const bool isQuad = rows->integer(0) == 0;
        const int corners = isQuad ? kQuadCorners : kQuadCorners - 1;
        QString face = "f";
        for (int corner = 0; corner < corners; ++corner) {
            const auto at = [&](int column) {
                return static_cast<float>(rows->real(kFirstCornerColumn + corner * kColumnsPerCorner + column));
            };
            // The axes change places: height comes from z, counted down from the pivot. With a
            // pivot of (0, 0, 10), the corner (1, 2, 3) becomes "v 1 7 2".
            vertices += QString("v %1 %2 %3\n").arg(at(0) + pivot.x).arg(pivot.z - at(2)).arg(at(1) + pivot.y);
            textureCoordinates += QString("vt %1 %2\n").arg(at(3)).arg(1 - at(4));
            // The file winds its faces the other way round.
            face += QString(" %1/%1").arg(written + 1 + (corners - corner) % corners);
        }
        (isQuad ? quads : triangles) += face + '\n';
        written += corners;
    }
    // The loop also ends when reading fails, so the status tells a complete result from a broken
    // one.
    if (const Status read = rows->status(); !read)
        return read.failure();
    // Quads and triangles may alternate in the rows, yet can be grouped here because their faces
    // carry fixed corner numbers.
    const QStringList blocks{QString("#tessarinecreator_pivot %1 %2 %3\n").arg(pivot.x).arg(pivot.y).arg(pivot.z),
                             QString("mtllib %1.mtl\n").arg(name),
                             vertices,
                             textureCoordinates,
                             "g exportObj\n",
                             "usemtl exportObj\n",
                             quads,
                             triangles,
                             QString()};
    return blocks.join('\n');
}

} // namespace

Status exportModelObj(sql::Database& database, int modelId, const QString& outputFolder, const QString& texturePath,
                      const QString& name) {
    if (!isPlainName(name))
        return failure(QString("\"%1\" is no file name").arg(name));
    const Result<QString> text = objText(database, modelId, name);
    if (!text)
        return text.failure();

    const QString base = outputFolder + '/' + name;
    const QString texture = QFileInfo(texturePath).fileName();
    Status written = makeFolder(outputFolder);
    if (written)
        written = writeFile(base + ".obj", text->toUtf8());
    const bool hasTexture = QFileInfo(texturePath).isFile();
    // A texture that already lies in the folder is kept, so models that share one can go to the
    // same place.
    if (written && hasTexture)
        written = copyFile(texturePath, outputFolder + '/' + texture, IfExists::Skip);
    // The material name must match the "usemtl" line in objText. The texture is named without a
    // folder because it lies beside this file.
    if (written && hasTexture)
        written = writeFile(base + ".mtl", QString("newmtl exportObj\n\tmap_Kd %1\n").arg(texture).toUtf8());
    return written;
}

} // namespace tessarine::level
