#pragma once

#include "viewer/media/render/RenderTypes.h"

#include <deque>
#include <vector>

namespace tessarine::viewer {

class AtlasResidency;
class GRes;
class IGRender;

/// A textured triangle mesh.
struct IGResModel : IGMesh {
    /// The next run of vertices, all on one atlas.
    struct Surface {
        int fid = -1;
        int vertexCount = 0;
    };

    int id = 0;
    bool loaded = false;
    std::vector<Surface> surfaces;
    /// A box that always holds the origin, and the distance to its farthest corner.
    IGVector3 boundsMin;
    IGVector3 boundsMax;
    float radius = 0;
};

/// The models that the resource index announces. Their geometry is read from "viewer.db" on first use.
class IGResModelManager {
public:
    IGResModelManager(GRes& res, AtlasResidency& residency) : m_res(res), m_residency(residency) {}

    void addModel(int id) { m_models.emplace_back().id = id; }
    void clear() { m_models.clear(); }

    /// The index of the model with a resource id, or -1.
    [[nodiscard]] int findModel(int id) const;
    /// Null for a wrong index.
    [[nodiscard]] const IGResModel* model(int index) const;
    /// False for a wrong index and without the database.
    bool loadModel(int index);
    /// Draws the surfaces whose atlas is loaded, and asks for the other atlases.
    void drawModel(int index, IGRender& render) const;

private:
    GRes& m_res;
    AtlasResidency& m_residency;
    std::deque<IGResModel> m_models;
};

} // namespace tessarine::viewer
