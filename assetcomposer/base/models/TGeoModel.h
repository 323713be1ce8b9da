#pragma once

#include "assetcomposer/base/models/TGeoParser.h"

#include <QByteArrayList>

#include <array>
#include <vector>

namespace tessarine::assets {

/// The geometry of a Wavefront ".obj" file, on its way to the block tree that ".geo" files have.
class TGeoModel {
public:
    enum class Outcome { Read, WrongCornerCount, CornerWithoutTexture };

    [[nodiscard]] Outcome read(const QByteArray& text);

    /// Whether the vertices fill the cube from 0 to 100 well enough.
    [[nodiscard]] bool isNormalized() const;
    /// Scales the vertices into that cube, all axes alike.
    void normalize();

    /// A "CIwModel" with one mesh of one surface.
    [[nodiscard]] TGeoParser toBlocks() const;

private:
    using Vector = std::array<float, 3>;
    /// Indexes from 0, or, when negative, from the end of their lists.
    struct Corner {
        int vertex = 0;
        int uv = 0;
        int normal = 0;
    };
    using Face = std::vector<Corner>;

    [[nodiscard]] Outcome readFace(const QByteArrayList& fields);
    /// The lowest and the highest coordinate on any axis.
    [[nodiscard]] std::pair<float, float> extent() const;
    [[nodiscard]] TGeoParser faceBlock(const char* className, const char* countKey, const char* lineKey,
                                       const std::vector<Face>& faces) const;

    QByteArray m_name = "curObj";
    std::vector<Vector> m_vertices;
    std::vector<Vector> m_normals;
    std::vector<std::array<float, 2>> m_uvs;
    std::vector<Face> m_triangles;
    std::vector<Face> m_quads;
};

/// The words of a line of an ".obj" or ".mtl" file.
[[nodiscard]] inline QByteArrayList fieldsOf(const QByteArray& line) {
    return line.simplified().split(' ');
}

} // namespace tessarine::assets
