/*
 * Turns the text of an ".obj" file into the block tree that the rest of the program reads from
 * ".geo" files. The calls have an order: read fills the lists, isNormalized and normalize work on
 * the vertices, and toBlocks writes everything out. Corners keep their indexes as parsed until
 * toBlocks, because an index from the end can be resolved only against the length of a list. Since
 * read appends to the lists, each file needs a new object.
 */
#include "assetcomposer/base/models/TGeoModel.h"

#include <algorithm>

namespace tessarine::assets {

namespace {

constexpr float kCubeSide = 100;
// The highest coordinate must lie above this, or the model counts as too small for the cube.
constexpr float kSmallestReach = 10;
// One more than the side of the cube, so a slight overshoot does not call for normalising.
constexpr float kLargestReach = 101;

// The file counts from 1, so "5" becomes 4, while "-1" stays as it is. A missing or unreadable
// number becomes 0, the first entry.
int indexOf(const QByteArray& number) {
    const int value = number.toInt();
    return value >= 1 ? value - 1 : value;
}

// In a list of 8 entries, -1 becomes 7 and 3 stays 3.
QByteArray resolved(int index, std::size_t count) {
    return QByteArray::number(index < 0 ? index + static_cast<qint64>(count) : index);
}

// The number of lines goes in first, under the count key; then each vector becomes a line whose
// value looks like "{1,0.5,0}".
template <std::size_t Size>
TGeoParser vectorBlock(const char* className, const char* countKey, const QByteArray& lineKey,
                       const std::vector<std::array<float, Size>>& vectors) {
    TGeoParser block{className, {{countKey, QByteArray::number(static_cast<qint64>(vectors.size()))}}};
    for (const auto& vector : vectors) {
        QByteArrayList numbers;
        for (const float number : vector)
            numbers << QByteArray::number(number);
        block.lines.emplace_back(lineKey, '{' + numbers.join(',') + '}');
    }
    return block;
}

} // namespace

TGeoModel::Outcome TGeoModel::read(const QByteArray& text) {
    for (const QByteArray& line : text.split('\n')) {
        const QByteArrayList fields = fieldsOf(line);
        const QByteArray& kind = fields.front();
        const int values = fields.size() - 1;
        // A later group overwrites the name, so the last one names the model, the mesh and the
        // material.
        if (kind == "g" && values >= 1) {
            m_name = fields[1];
        } else if ((kind == "v" || kind == "vn") && values >= 3) {
            (kind == "v" ? m_vertices : m_normals)
                .push_back({fields[1].toFloat(), fields[2].toFloat(), fields[3].toFloat()});
        } else if (kind == "vt" && values >= 2) {
            // The vertical texture coordinate is flipped: 0.25 becomes 0.75.
            m_uvs.push_back({fields[1].toFloat(), 1 - fields[2].toFloat()});
        } else if (kind == "f") {
            if (const Outcome outcome = readFace(fields.mid(1)); outcome != Outcome::Read)
                return outcome;
        }
    }
    // Corners without a normal carry index 0, so the list must have at least one entry for them to
    // point to.
    if (m_normals.empty())
        m_normals.push_back({});
    return Outcome::Read;
}

TGeoModel::Outcome TGeoModel::readFace(const QByteArrayList& fields) {
    if (fields.size() != 3 && fields.size() != 4)
        return Outcome::WrongCornerCount;
    Face face;
    for (const QByteArray& field : fields) {
        const QByteArrayList parts = field.split('/');
        if (parts.size() < 2 || parts[1].isEmpty())
            return Outcome::CornerWithoutTexture;
        // The order in the file is vertex, texture, normal: "7/2/5" gives vertex 6, uv 1 and
        // normal 4. For "7/2" the third part is an empty default, which leads to normal 0. The
        // reversal that follows keeps the first corner in place, so corners 0 1 2 3 end up as 0 3
        // 2 1.
        face.push_back({indexOf(parts[0]), indexOf(parts[1]), indexOf(parts.value(2))});
    }
    // The Viewer's faces wind the other way.
    std::reverse(face.begin() + 1, face.end());
    (face.size() == 3 ? m_triangles : m_quads).push_back(std::move(face));
    return Outcome::Read;
}

std::pair<float, float> TGeoModel::extent() const {
    // Without vertices both ends are 0, which isNormalized rejects.
    if (m_vertices.empty())
        return {};
    float lowest = m_vertices.front().front();
    float highest = lowest;
    for (const Vector& vertex : m_vertices) {
        lowest = std::min(lowest, std::ranges::min(vertex));
        highest = std::max(highest, std::ranges::max(vertex));
    }
    return {lowest, highest};
}

bool TGeoModel::isNormalized() const {
    const auto [lowest, highest] = extent();
    return lowest >= 0 && highest > kSmallestReach && highest <= kLargestReach;
}

void TGeoModel::normalize() {
    // The extent is taken once, before the loop overwrites the coordinates. With a range from -10
    // to 40, the coordinate 15 becomes 25 * 100 / 50 = 50. If all coordinates are equal they
    // become 0, which avoids a division by zero.
    const auto [lowest, highest] = extent();
    for (Vector& vertex : m_vertices) {
        for (float& coordinate : vertex)
            coordinate = highest > lowest ? (coordinate - lowest) * kCubeSide / (highest - lowest) : 0;
    }
}

TGeoParser TGeoModel::faceBlock(const char* className, const char* countKey, const char* lineKey,
                                const std::vector<Face>& faces) const {
    TGeoParser block{className, {{countKey, QByteArray::number(static_cast<qint64>(faces.size()))}}};
    for (const Face& face : faces) {
        QByteArrayList corners;
        for (const Corner& corner : face) {
            // The normal comes before the texture here, unlike in the ".obj" file: "1/2/3" is
            // written as "{0,2,1,-1,-1}".
            corners << '{' + resolved(corner.vertex, m_vertices.size()) + ',' +
                           resolved(corner.normal, m_normals.size()) + ',' + resolved(corner.uv, m_uvs.size()) +
                           ",-1,-1}";
        }
        block.lines.emplace_back(lineKey, corners.join(' '));
    }
    return block;
}

TGeoParser TGeoModel::toBlocks() const {
    TGeoParser surface{"CSurface", {{"material", m_name}}};
    if (!m_quads.empty())
        surface.children.push_back(faceBlock("CQuads", "numQuads", "q", m_quads));
    if (!m_triangles.empty())
        surface.children.push_back(faceBlock("CTris", "numTris", "t", m_triangles));

    TGeoParser mesh{"CMesh", {{"name", m_name}, {"scale", "1.0"}}};
    // The lists have to stand before the surface, because MeshWriter resolves a corner only
    // against lists that it has already written.
    mesh.children.push_back(vectorBlock("CVerts", "numVerts", "v", m_vertices));
    mesh.children.push_back(vectorBlock("CVertNorms", "numVertNorms", "vn", m_normals));
    mesh.children.push_back(vectorBlock("CUVs", "numUVs", "uv", m_uvs));
    mesh.children.push_back(std::move(surface));

    TGeoParser model{"CIwModel", {{"name", m_name}}};
    model.children.push_back(std::move(mesh));
    return model;
}

} // namespace tessarine::assets
