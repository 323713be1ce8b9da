#pragma once

#include "assetcomposer/base/models/TGeoParser.h"
#include "common/formats/sqlite/Database.h"

#include <array>
#include <cstdint>

namespace tessarine::assets {

/// Prints the outcome of a statement on the console, and hands it on.
Status reportQuery(Status outcome);

/// Writes the rows of one "CMesh" block. Corners store row ids, so a block sees only the lists that came before it.
class MeshWriter {
public:
    explicit MeshWriter(sql::Database& database) : m_database(database) {}

    /// False when a block is broken: the mesh ends there, and the rows before it stay.
    [[nodiscard]] bool write(const TGeoParser& mesh, std::int64_t modelId);
    /// The first statement that failed, which is the database's fault and not the file's.
    Status status() const { return m_status; }

private:
    /// The lists of a mesh, in the order of a corner's columns.
    enum List { Vertices, Normals, TextureCoordinates, Colours, ListCount };
    struct Rows {
        std::int64_t first = -1;
        std::int64_t count = 0;
    };
    struct Surface {
        std::int64_t id = 0;
        std::int64_t lastUv = -1;
    };

    bool check(const Status& outcome);
    [[nodiscard]] bool writeBlock(const TGeoParser& block, std::int64_t meshId);
    [[nodiscard]] bool writeList(const TGeoParser& block, List list);
    [[nodiscard]] bool writeSurface(const TGeoParser& block, std::int64_t meshId);
    [[nodiscard]] bool writeShapes(const TGeoParser& block, bool quads, Surface& surface);
    /// Nothing when the index leads to a row that is not this mesh's.
    [[nodiscard]] std::optional<std::int64_t> rowOf(List list, int index) const;

    sql::Database& m_database;
    std::array<Rows, ListCount> m_rows;
    int m_shapeIndex = 0;
    Status m_status;
};

} // namespace tessarine::assets
