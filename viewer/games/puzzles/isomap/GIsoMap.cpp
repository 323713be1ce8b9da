/*
 * Keeps a road graph and tells the movers on it when roads open or close. A change comes by a
 * state or a direct call, goes to the graph first and then through warnMovers to each child that
 * is a mover. Each tick also sorts the children by height, and start measures the stage edges on
 * which pitchAt depends.
 */
#include "viewer/games/puzzles/isomap/GIsoMap.h"

#include "viewer/core/DrawScope.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"

#include <cctype>

namespace tessarine::viewer {

StateNames GIsoMap::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::DisableEdge, "disable_edge", "Closes the way between \"n1\" and \"n2\""},
        {State::EnableEdge, "enable_edge", "Opens the way between \"n1\" and \"n2\""},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GIsoMap::readParams() {
    constexpr float kUpright = 90;
    m_minPitch = getParamFloat("minA");
    m_maxPitch = getParamFloat("maxA", kUpright);
}

void GIsoMap::start() {
    GObject::start();
    const GObject& stage = getStage();
    m_topY = screenToLocal(stage.localToScreen({0, -stage.h / 2})).y;
    m_bottomY = screenToLocal(stage.localToScreen({0, stage.h / 2})).y;
}

float GIsoMap::pitchAt(float height) const {
    if (height > m_bottomY)
        return m_maxPitch;
    if (height < m_topY)
        return m_minPitch;
    if (m_topY == m_bottomY)
        return kUsualPitch;
    return m_maxPitch - (height - m_bottomY) / (m_topY - m_bottomY) * (m_maxPitch - m_minPitch);
}

void GIsoMap::timer(float dt) {
    GObject::timer(dt);
    // A NaN is neither less nor greater than another number and would spoil the sorting, so 0
    // stands in for it.
    for (GObject* child : children())
        child->z = std::isnan(child->y) ? 0 : child->y;
    sortChildren();
}

void GIsoMap::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    GObject::draw(render);
}

bool GIsoMap::mouseDn(const PointerEvent& event) {
    if (!visible)
        return false;
    const PointerEvent local = toLocal(event);
    // Also where the map leaves all clicks to the land below it.
    m_clickedNode = m_graph.nearestNode(local.pos);
    return takesInput() && pointerRoute().offerToChildren(&GObject::mouseDn, local) && keepsInput();
}

void GIsoMap::enterState(int code) {
    recordState(code);
    if (is(State::DisableEdge) || is(State::EnableEdge))
        enableEdge(paramNode("n1"), paramNode("n2"), is(State::EnableEdge));
}

// A value that begins with a digit is taken as an index and anything else as a name: "12" is node
// 12, while "a3" is looked up. A name must therefore not begin with a digit.
int GIsoMap::paramNode(std::string_view key) const {
    const std::string value = getParamStr(key);
    const std::string_view text = trimmed(value);
    const bool isIndex = !text.empty() && std::isdigit(static_cast<unsigned char>(text.front()));
    return isIndex ? toInt(text) : m_graph.findNode(value);
}

// The movers are warned even if the graph reports no change, but an `n1` that is no node ends the
// call before they hear of it. The retry comes last, when the graph already holds the change.
bool GIsoMap::enableEdge(int n1, int n2, bool enable) {
    if (!m_graph.isNode(n1))
        return false;
    const bool changed = m_graph.enableEdge(n1, n2, enable);
    warnMovers(true);
    forEachChild([](GObject& child) {
        if (auto* mover = child.as<GIsoMover>())
            mover->retryRoute();
    });
    return changed;
}

bool GIsoMap::setNodeEdgesEnabled(int node, bool enable) {
    return warnMovers(m_graph.setNodeEdgesEnabled(node, enable));
}

bool GIsoMap::setCrossroadsEnabled(int crossroads, bool enable) {
    return warnMovers(m_graph.setCrossroadsEnabled(crossroads, enable));
}

void GIsoMap::passNode(int node) {
    warnMovers(m_graph.isCrossroads(node));
}

bool GIsoMap::warnMovers(bool changed) {
    if (!changed)
        return false;
    for (GObject* child : children()) {
        if (auto* mover = child->as<GIsoMover>())
            mover->onRoadsChanged();
    }
    return true;
}

} // namespace tessarine::viewer
