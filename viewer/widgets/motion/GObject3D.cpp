/*
 * Draws a model with its reference grids and turns them together as the pointer moves. A press
 * sets an anchor, and each move adds the way since that anchor to the rotation and takes the new
 * point as the anchor. The next draw applies the rotation before the grids and the model.
 */
#include "viewer/widgets/motion/GObject3D.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"

#include <numbers>

namespace tessarine::viewer {
namespace {

/// A grid from the origin along two directions.
void drawGrid(IGRender& render, IGVector3 u, IGVector3 v, IGColor colour) {
    constexpr int kSquares = 10;
    constexpr float kSquareSide = 10;
    render.setHighlight(colour);
    // The second pass swaps the directions, so 11 lines run each way and close 10 squares along
    // each side.
    for (const auto& [along, across] : {std::pair{u, v}, std::pair{v, u}}) {
        for (int line = 0; line <= kSquares; ++line) {
            const IGVector3 from = across * (static_cast<float>(line) * kSquareSide);
            const IGVector3 to = from + along * (kSquares * kSquareSide);
            render.drawLine3D(from.x, from.y, from.z, to.x, to.y, to.z);
        }
    }
}

/// The angle whose tangent is a over b, in quarter turns from -1 to 1.
float slope(float a, float b) {
    // For a zero b the sign of a alone gives a full quarter turn, which avoids the division:
    // slope(3, 0) is 1 and slope(3, 3) is 0.5.
    return b == 0 ? std::copysign(1.0F, a) : std::atan(a / b) / (std::numbers::pi_v<float> / 2);
}

} // namespace

GObject3D::GObject3D(Engine& engine, GDataPtr params)
    : GObject(engine, std::move(params)), m_model(engine.images.models()) {}

void GObject3D::readParams() {
    m_model.setRes(getParamInt("mdl", kNoId));
    // A failed load is not reported here; the frame and the grids then appear without a model.
    m_model.load();
}

void GObject3D::reset() {
    m_anchor = {};
    rotation = {};
}

void GObject3D::getResources(ResourceLists& lists) {
    addImageParams(lists, {"mdl"});
    GObject::getResources(lists);
}

void GObject3D::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    render.setHighlight(IGColor::fromRgb(0xFF0000));
    render.drawRectFrame(0, 0, 1, 1);
    render.rotate3(rotation.x, rotation.y, rotation.z);
    drawGrid(render, {1, 0, 0}, {0, 1, 0}, IGColor::fromRgb(0x00FF00));
    drawGrid(render, {1, 0, 0}, {0, 0, -1}, IGColor::fromRgb(0xFFFF00));
    m_model.draw(render);
}

bool GObject3D::mouseDn(const PointerEvent& event) {
    if (takesInput()) {
        m_anchor = globalToLocal(event.pos);
        consoleLog("%s", m_model.hitTest(m_anchor, rotation, {1, 1, 1}) ? "inside" : "outside");
    }
    return false;
}

bool GObject3D::mouseMv(const PointerEvent& event) {
    if (!takesInput())
        return false;
    const GVec2f local = globalToLocal(event.pos);
    // The exchange leaves only the way since the last event. A drag of (10, 0) takes 10 degrees
    // from y and leaves x alone; one of (0, 10) adds 10 to x.
    const GVec2f drag = local - std::exchange(m_anchor, local);
    rotation.y -= drag.length() * slope(drag.x, drag.y);
    rotation.x += drag.length() * slope(drag.y, drag.x);
    return false;
}

} // namespace tessarine::viewer
