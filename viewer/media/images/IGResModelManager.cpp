/*
 * Reads the geometry of models from the database on demand and draws it atlas by atlas.
 * `loadModel` runs one query over quads and triangles, cuts the rows into triangles and groups
 * these into surfaces, each a run of vertices on one atlas. `drawModel` walks the same runs and
 * finds where each starts by adding up the counts before it, so `surfaces` and the vertex arrays
 * must keep the same order. It reads no geometry itself: before `loadModel`, a model has no
 * surfaces and draws nothing.
 */
#include "viewer/media/images/IGResModelManager.h"

#include "viewer/base/Log.h"
#include "viewer/media/images/AtlasResidency.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace tessarine::viewer {
namespace {

// A row is one face: its kind, its atlas, then X, Y, Z, U, V of the corners A to D.
constexpr int kQuad = 0;
// A value is in column 2 + corner * 5 + offset, so U of corner C is in 2 + 2 * 5 + 3 = 15. The
// SELECT below must keep this order.
constexpr int kFirstCornerColumn = 2;
constexpr int kColumnsPerCorner = 5;
enum Corner { A, B, C, D };

// Each letter of `corners` replaces the # in the patterns, which joins one vertex and one UV per
// corner. Both halves of the union name their parameter ?1, so a single bind serves them.
std::string selectFaces(int kind, const std::string& table, std::string_view corners) {
    std::string columns;
    std::string joins;
    for (const char corner : corners) {
        const std::string letter(1, corner);
        columns += strReplaceAll(", V#.X, V#.Y, V#.Z, T#.X, T#.Y", "#", letter);
        joins += strReplaceAll(" JOIN Verts V# ON V#.VertsID = F.#_Vert JOIN UVs T# ON T#.UVsID = F.#_UV", "#", letter);
    }
    // The halves of a UNION need the same number of columns, so a triangle gets five zeros where a
    // quad has corner D.
    if (kind != kQuad)
        columns += ", 0, 0, 0, 0, 0";
    return "SELECT " + std::to_string(kind) + ", Surface.FID" + columns +
           " FROM Model JOIN Mesh ON Mesh.ModelID = Model.ModelID JOIN Surface ON Surface.MeshID = Mesh.MeshID JOIN " +
           table + " F ON F.SurfaceID = Surface.SurfaceID" + joins + " WHERE Model.ResID = ?1";
}

// Needs a surface at the back of `surfaces`, since it counts the new vertex there.
void addCorner(IGResModel& model, const sql::Statement& row, Corner corner) {
    const auto value = [&](int offset) {
        return static_cast<float>(row.real(kFirstCornerColumn + corner * kColumnsPerCorner + offset));
    };
    const IGVector3 point{value(0), value(1), value(2)};
    model.positions.push_back(point);
    model.texCoords.push_back({value(3), value(4)});
    ++model.surfaces.back().vertexCount;
    if (corner == D)
        return;
    for (float IGVector3::*axis : {&IGVector3::x, &IGVector3::y, &IGVector3::z}) {
        model.boundsMin.*axis = std::min(model.boundsMin.*axis, point.*axis);
        model.boundsMax.*axis = std::max(model.boundsMax.*axis, point.*axis);
    }
}

void loadModelResources(sql::Database& database, IGResModel& model) {
    Result<sql::Statement> faces =
        database.prepare(selectFaces(kQuad, "Quads", "ABCD") + " UNION " + selectFaces(kQuad + 1, "Tris", "ABC"));
    if (!faces) {
        logError("GRes::loadModelResources error load shapes from viewer.db: %s", faces.reason().c_str());
        return;
    }
    for (faces->bind(model.id); faces->next();) {
        // A surface ends where the atlas changes from one row to the next: rows on atlases 7, 7, 9
        // give two surfaces.
        if (const auto fid = static_cast<int>(faces->integer(1));
            model.surfaces.empty() || model.surfaces.back().fid != fid)
            model.surfaces.push_back({fid});
        // A quad becomes C B A and C A D, six vertices in all. The two triangles share the edge
        // A-C and wind the same way.
        for (const Corner corner : {C, B, A})
            addCorner(model, *faces, corner);
        if (faces->integer(0) == kQuad) {
            for (const Corner corner : {C, A, D})
                addCorner(model, *faces, corner);
        }
    }
    // Takes the farther side of the box on each axis. With x from -3 to 2, y from 0 to 4 and z at
    // 0, that is hypot(3, 4, 0) = 5.
    model.radius =
        std::hypot(std::max(-model.boundsMin.x, model.boundsMax.x), std::max(-model.boundsMin.y, model.boundsMax.y),
                   std::max(-model.boundsMin.z, model.boundsMax.z));
}

GRectf packedPart(const Atlas& atlas) {
    if (atlas.packed == GRect())
        return {0, 0, 1, 1};
    const auto part = [](int pixels, int whole) { return static_cast<float>(pixels) / static_cast<float>(whole); };
    return {part(atlas.packed.x, atlas.width), part(atlas.packed.y, atlas.height), part(atlas.packed.w, atlas.width),
            part(atlas.packed.h, atlas.height)};
}

} // namespace

int IGResModelManager::findModel(int id) const {
    const auto found = std::ranges::find(m_models, id, &IGResModel::id);
    return found == m_models.end() ? -1 : static_cast<int>(found - m_models.begin());
}

const IGResModel* IGResModelManager::model(int index) const {
    return index >= 0 && index < std::ssize(m_models) ? &m_models[index] : nullptr;
}

bool IGResModelManager::loadModel(int index) {
    if (!model(index) || !m_res.database())
        return false;
    IGResModel& model = m_models[index];
    // Loading appends to the vertex arrays, so a second pass would double the mesh.
    if (model.loaded)
        return true;
    const auto start = std::chrono::steady_clock::now();
    loadModelResources(*m_res.database(), model);
    model.loaded = true;
    const auto elapsed = (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1);
    logMessage("\nIGResModelManager::loadModel %d time %d surfaces:", index, static_cast<int>(elapsed));
    for (std::size_t i = 0; i < model.surfaces.size(); ++i)
        logMessage("\nIGResModelManager::loadModel Suface %zu vertexes %d", i, model.surfaces[i].vertexCount);
    return true;
}

void IGResModelManager::drawModel(int index, IGRender& render) const {
    const IGResModel* drawn = model(index);
    if (!drawn)
        return;
    int first = 0;
    for (const auto& [fid, vertexCount] : drawn->surfaces) {
        if (auto* atlas = dynamic_cast<Atlas*>(m_res.findFile(fid));
            atlas && m_residency.drawable(*atlas, drawn->id, 0))
            render.drawImage(atlas->rendererSlot, *drawn, first, vertexCount, packedPart(*atlas));
        // Counts skipped surfaces too, or the later ones would start at the wrong vertex: after a
        // surface of 6 vertices the next begins at 6, drawn or not.
        first += vertexCount;
    }
}

} // namespace tessarine::viewer
