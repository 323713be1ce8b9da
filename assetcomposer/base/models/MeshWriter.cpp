/*
 * Writes a parsed mesh into the model database: a Mesh row, then its lists of vertices, normals,
 * texture coordinates and colours, then surfaces whose triangles and quads point to rows of those
 * lists. Blocks are written in the order of the file, and m_rows remembers where each list begins,
 * so a list must come before the surfaces that refer to it. A block that fails ends the whole
 * write. The first failed query stays in m_status, while malformed content shows only as false and
 * a printed line.
 */
#include "assetcomposer/base/models/MeshWriter.h"

#include "assetcomposer/base/models/ModelPivot.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <span>

namespace tessarine::assets {

namespace {

// Describes how one kind of list looks in the file and where it is stored. The width must equal
// the number of placeholders in the statement and may not exceed the four numbers that writeList
// holds.
struct ListFormat {
    const char* className;
    // The key whose number must match the lines read, or the list is rejected.
    const char* countKey;
    const char* lineKey;
    int width;
    const char* insert;
    const char* complaint;
};

// Indexed by List, like kPlaceInCorner and m_rows, so the order has to follow that enumeration.
constexpr std::array<ListFormat, 4> kLists{{
    {"CVerts", "numVerts", "v", 3, "INSERT INTO Verts(X,Y,Z) VALUES(?,?,?)", "Load vertexes error\n"},
    {"CVertNorms", "numVertNorms", "vn", 3, "INSERT INTO VertNorms(X,Y,Z) VALUES(?,?,?)", "Load normals error\n"},
    {"CUVs", "numUVs", "uv", 2, "INSERT INTO UVs(X,Y) VALUES(?,?)", "Load vertexes error\n"},
    {"CVertCols", "numVertCols", "col", 4, "INSERT INTO VertCols(R,G,B,A) VALUES(?,?,?,?)", "Load colors error\n"},
}};

/// A corner in a file is vertex, normal, texture coordinate, an unused number and colour.
constexpr int kNumbersPerCorner = 5;
// Colour is at 4 because the unused number sits at 3.
constexpr std::array<int, 4> kPlaceInCorner{0, 1, 2, 4};
constexpr int kMostCorners = 4;
// The plus sign is skipped here because std::from_chars does not accept it before a number.
constexpr std::string_view kSeparators = "{}, \t+";

// The columns follow the order in which writeShapes fills its row: surface, shape index, then four
// references per corner.
constexpr char kInsertTriangle[] =
    "INSERT INTO Tris(SurfaceID,ShapeIndex,A_Vert,A_Norm,A_UV,A_Col,B_Vert,B_Norm,B_UV,B_Col,C_Vert,C_Norm,C_UV,C_Col) "
    "VALUES(?,?,?,?,?,?,?,?,?,?,?,?,?,?)";
constexpr char kInsertQuad[] =
    "INSERT INTO Quads(SurfaceID,ShapeIndex,A_Vert,A_Norm,A_UV,A_Col,B_Vert,B_Norm,B_UV,B_Col,C_Vert,C_Norm,C_UV,C_Col,"
    "D_Vert,D_Norm,D_UV,D_Col) VALUES(?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,?,?)";

/// Stands in for a surface's frame id until the base is saved.
unsigned nextSurfaceNumber() {
    static unsigned counter = 0;
    return counter++;
}

bool complain(const char* line) {
    // The false that follows lets callers write "step || complain(...)".
    std::fputs(line, stdout);
    return false;
}

/// Reads "{1,2} {3,4}". Numbers that the text lacks keep their values.
template <typename Number>
void readNumbers(const QByteArray& text, std::span<Number> numbers) {
    const char* position = text.begin();
    for (Number& number : numbers) {
        position =
            std::find_if(position, text.end(), [](char c) { return kSeparators.find(c) == std::string_view::npos; });
        // Fails at the end of the text or at anything that is no number, and the remaining numbers
        // are then left as they were.
        const auto [next, error] = std::from_chars(position, text.end(), number);
        if (error != std::errc())
            return;
        position = next;
    }
}

double withFiveDecimals(double value) {
    constexpr double kScale = 1e5;
    // For example, 0.1234567 becomes 12345.67, is rounded to 12346 and gives 0.12346.
    return std::round(value * kScale) / kScale;
}

/// Runs a statement with the first `Count` of the values.
template <std::size_t Count, typename Values>
Status runWith(sql::Statement& statement, const Values& values) {
    return [&]<std::size_t... Index>(std::index_sequence<Index...>) {
        return statement.run(values[Index]...);
    }
    (std::make_index_sequence<Count>());
}

} // namespace

Status reportQuery(Status outcome) {
    if (outcome)
        std::fputs("Query success\n", stdout);
    else
        std::fprintf(stderr, "SQL error: %s with query\n", outcome.reason().c_str());
    return outcome;
}

bool MeshWriter::check(const Status& outcome) {
    // Only the first failure is kept, as later ones may merely follow from it; they are still
    // printed. The result is about this outcome alone.
    if (!reportQuery(outcome) && m_status)
        m_status = outcome;
    return outcome.ok();
}

bool MeshWriter::write(const TGeoParser& mesh, std::int64_t modelId) {
    const double scale = mesh.getFloat("scale");
    if (!check(m_database.run("INSERT INTO Mesh(ModelID,Name,Scale) VALUES(?,?,?)", modelId,
                              mesh.getString("name").toStdString(), std::isfinite(scale) ? scale : 0.0)))
        return false;
    // Must be read before the next insert, which would replace it.
    const std::int64_t meshId = m_database.lastInsertId();
    return std::ranges::all_of(mesh.children, [&](const TGeoParser& block) { return writeBlock(block, meshId); });
}

bool MeshWriter::writeBlock(const TGeoParser& block, std::int64_t meshId) {
    if (block.className == "CSurface")
        return writeSurface(block, meshId) || complain("Load surface error\n");
    for (const List list : {Vertices, Normals, TextureCoordinates, Colours}) {
        if (block.className == kLists[list].className)
            return writeList(block, list) || complain(kLists[list].complaint);
    }
    // Blocks of other classes are skipped without an error.
    return true;
}

bool MeshWriter::writeList(const TGeoParser& block, List list) {
    const ListFormat& format = kLists[list];
    Result<sql::Statement> insert = m_database.prepare(format.insert);
    if (!insert)
        return check(insert.failure());

    Rows rows;
    // Lives across the lines, so a line that lacks numbers takes them from the one before: "{1,2}"
    // after "{4,5,6}" reads as 1, 2, 6.
    std::array<double, 4> read{};
    for (const auto& [key, value] : block.lines) {
        if (key != format.lineKey)
            continue;
        readNumbers(value, std::span(read.data(), format.width));
        // A copy, because the next line may need the numbers as the file gave them, not turned and
        // rounded.
        std::array<double, 4> row = read;
        // The Viewer's axes: around the pivot, with the file's z upwards.
        if (list == Vertices)
            row = {read[0] - ModelPivot::kCentre, read[2] - ModelPivot::kCentre, ModelPivot::kCentre - read[1]};
        std::ranges::transform(row, row.begin(), withFiveDecimals);
        // std::from_chars also reads "inf" and "nan", which must not reach the tables.
        if (!std::ranges::all_of(row, [](double number) { return std::isfinite(number); }))
            return false;
        const Status inserted = format.width == 2   ? runWith<2>(*insert, row)
                                : format.width == 3 ? runWith<3>(*insert, row)
                                                    : runWith<4>(*insert, row);
        if (!inserted)
            return check(inserted);
        // Only the first id is kept. rowOf adds the index to it, which relies on the list's rows
        // having consecutive ids.
        if (rows.count++ == 0)
            rows.first = m_database.lastInsertId();
    }
    m_rows[list] = rows;
    // Too few or too many lines make the list fail, although its rows are inserted by then.
    return check({}) && rows.count == block.getInt(format.countKey);
}

bool MeshWriter::writeSurface(const TGeoParser& block, std::int64_t meshId) {
    if (!check(m_database.run("INSERT INTO Surface(MeshID,FID,Material,Pack) VALUES(?,?,?,0)", meshId,
                              nextSurfaceNumber(), block.getString("material").toStdString())))
        return false;
    const std::int64_t firstUv = m_rows[TextureCoordinates].first;
    Surface surface{m_database.lastInsertId(), firstUv};
    for (const TGeoParser& shapes : block.children) {
        const bool quads = shapes.className == "CQuads";
        if ((quads || shapes.className == "CTris") && !writeShapes(shapes, quads, surface))
            return complain(quads ? "Load quads error\n" : "Load tris error\n");
    }
    // Comes last because the last texture coordinate is known only after all shapes. A surface
    // that uses none keeps the first as its last.
    return check(m_database.run("INSERT INTO SurfaceUVs(SurfaceID,FirstUVID,LastUVID) VALUES(?,?,?)", surface.id,
                                firstUv, surface.lastUv)) ||
           complain("Cannot create surface - uvs table\n");
}

std::optional<std::int64_t> MeshWriter::rowOf(List list, int index) const {
    const Rows& rows = m_rows[list];
    // -1 is stored as "no reference", and an index of 0 into an empty list means the same.
    if (index == -1 || (index == 0 && rows.count == 0))
        return -1;
    // With first 101 and count 8, index 7 gives row 108, while 8 gives nothing and makes the shape
    // fail.
    return index >= 0 && index < rows.count ? std::optional(rows.first + index) : std::nullopt;
}

bool MeshWriter::writeShapes(const TGeoParser& block, bool quads, Surface& surface) {
    Result<sql::Statement> insert = m_database.prepare(quads ? kInsertQuad : kInsertTriangle);
    if (!insert)
        return check(insert.failure());

    // 2 + 4 * 4 = 18 columns for a quad; a triangle has one corner less, so 14.
    constexpr std::size_t kQuadColumns = 2 + kMostCorners * static_cast<std::size_t>(ListCount);
    const int corners = quads ? kMostCorners : kMostCorners - 1;
    std::array<int, kMostCorners * kNumbersPerCorner> read;
    // Numbers missing from the first line thus mean "no reference"; on later lines they repeat the
    // previous shape's.
    read.fill(-1);
    int written = 0;
    for (const auto& [key, value] : block.lines) {
        if (key != (quads ? "q" : "t"))
            continue;
        readNumbers(value, std::span(read.data(), corners * kNumbersPerCorner));
        std::vector<std::int64_t> row{surface.id, m_shapeIndex++};
        for (int corner = 0; corner < corners; ++corner) {
            for (const List list : {Vertices, Normals, TextureCoordinates, Colours}) {
                // The colour of the second corner, for example, is number 1 * 5 + 4 = 9 of the
                // line.
                const auto id = rowOf(list, read[corner * kNumbersPerCorner + kPlaceInCorner[list]]);
                if (!id)
                    return false;
                row.push_back(*id);
                if (list == TextureCoordinates)
                    surface.lastUv = std::max(surface.lastUv, *id);
            }
        }
        const Status inserted =
            quads ? runWith<kQuadColumns>(*insert, row) : runWith<kQuadColumns - ListCount>(*insert, row);
        if (!inserted)
            return check(inserted);
        ++written;
    }
    return check({}) && written == block.getInt(quads ? "numQuads" : "numTris");
}

} // namespace tessarine::assets
