/*
 * Saves the renderer's matrix and alpha mode and restores them in reverse order, after setting an
 * object's blend mode and transform if one is given.
 */
#include "viewer/core/DrawScope.h"

#include "viewer/core/GObject.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {

DrawScope::DrawScope(IGRender& render) : m_render(render) {
    render.pushMatrix();
    render.pushAlphaMode();
}

DrawScope::DrawScope(IGRender& render, const GObject& object) : DrawScope(render) {
    render.setAlphaMode(object.blend);
    object.applyTransform(render);
}

DrawScope::~DrawScope() {
    m_render.popAlphaMode();
    m_render.popMatrix();
}

} // namespace tessarine::viewer
