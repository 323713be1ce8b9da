/*
 * Ties a resource id to an entry of the model manager, then draws that entry or tests a point
 * against its box. The id must be set before a load, since loading works on the index that setRes
 * finds. Drawing needs the loaded flag, while the hit test needs only the manager's entry.
 */
#include "viewer/widgets/motion/GModel.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/images/IGResModelManager.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

using Face = std::array<std::size_t, 4>;
/// Bits 0, 1 and 2 of a corner's number choose the far side on x, y and z.
constexpr std::array<Face, 6> kFaces{
    {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}}};

float cross(GVec2f u, GVec2f v) {
    return u.x * v.y - u.y * v.x;
}

// Both products are negative only when p lies strictly between both pairs of opposite sides,
// whichever way round the corners go. For the square (0,0), (2,0), (2,2), (0,2), the point (1,1)
// gives -4 twice, while (3,1) gives 12 in the first product. A face seen edge-on has no inside.
bool inParallelogram(GVec2f p, GVec2f a, GVec2f b, GVec2f c, GVec2f d) {
    return cross(c - b, p - b) * cross(d - a, p - a) < 0 && cross(c - d, p - d) * cross(b - a, p - a) < 0;
}

} // namespace

void GModel::setRes(int id) {
    // The same id again keeps the index and the loaded flag as they are.
    if (std::exchange(m_resource, id) == id)
        return;
    m_modelIndex = m_models->findModel(id);
    const IGResModel* model = m_models->model(m_modelIndex);
    m_loaded = model && model->loaded;
}

bool GModel::load() {
    if (m_modelIndex < 0 || m_loaded)
        return false;
    m_loaded = m_models->loadModel(m_modelIndex);
    return m_loaded;
}

void GModel::draw(IGRender& render) const {
    if (!m_loaded)
        return;
    const DrawScope scope(render);
    render.pushCullMode(CullMode::Back);
    render.setAlphaMode(AlphaMode::Replace);
    m_models->drawModel(m_modelIndex, render);
    render.popCullMode();
}

bool GModel::hitTest(GVec2f point, IGVector3 rotation, IGVector3 scale) const {
    const IGResModel* model = m_models->model(m_modelIndex);
    if (!model || point.lengthSquared() >= model->radius * model->radius)
        return false;
    const IGVector3 radians = rotation * -kRadiansPerDegree;
    const IGMatrix turn =
        IGMatrix::rotationZ(radians.z) * IGMatrix::rotationY(radians.y) * IGMatrix::rotationX(radians.x);
    const IGVector3 low = model->boundsMin;
    const IGVector3 high = model->boundsMax;
    std::array<GVec2f, 8> corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const IGVector3 turned = turn.map({i & 1U ? high.x : low.x, i & 2U ? high.y : low.y, i & 4U ? high.z : low.z});
        corners[i] = {turned.x * scale.x, turned.y * scale.y};
    }
    // The z of each turned corner is dropped, so the faces are tested as flat outlines, and one
    // hit is enough.
    return std::ranges::any_of(kFaces, [&](const Face& face) {
        return inParallelogram(point, corners[face[0]], corners[face[1]], corners[face[2]], corners[face[3]]);
    });
}

} // namespace tessarine::viewer
