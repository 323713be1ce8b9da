#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/motion/GModel.h"

namespace tessarine::viewer {

/// Shows a 3D model between two reference grids. A drag anywhere turns it, and no input is ever taken.
class GObject3D : public GObject {
public:
    static constexpr ClassInfo kClass{"GObject3D", "object3d", TypeCode{102}};

    GObject3D(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }

    void getResources(ResourceLists& lists) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent&) override { return false; }

    /// Degrees about x, y and z.
    IGVector3 rotation;

private:
    void readParams() override;
    void reset() override;

    GModel m_model;
    /// The last point of the drag.
    GVec2f m_anchor;
};

} // namespace tessarine::viewer
