#pragma once

#include "viewer/base/Math.h"
#include "viewer/core/ClassInfo.h"

namespace tessarine::viewer {

class IGRender;
class IGResModelManager;

/// A reference to a 3D model resource, as a `GClip` is one to an image.
class GModel {
public:
    explicit GModel(IGResModelManager& models) : m_models(&models) {}

    void setRes(int id);
    [[nodiscard]] int res() const { return m_resource; }
    /// False when there is no such model, when it cannot be loaded and when it was loaded already.
    bool load();
    /// The geometry stays with the manager.
    void unload() { m_loaded = false; }
    void draw(IGRender& render) const;
    /// Whether a point lies on the model's bounding box, turned by degrees about x, y and z and then scaled.
    [[nodiscard]] bool hitTest(GVec2f point, IGVector3 rotation, IGVector3 scale) const;

private:
    IGResModelManager* m_models;
    int m_resource = kNoId;
    int m_modelIndex = -1;
    bool m_loaded = false;
};

} // namespace tessarine::viewer
