#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/puzzles/isomap/IsoGraph.h"

namespace tessarine::viewer {

class GIsoMover;

/// The road network of an isometric field. Its children are the movers that travel on it, drawn from back to front.
class GIsoMap : public GObject {
public:
    static constexpr ClassInfo kClass{"GIsoMap", "isomap", TypeCode{71}};
    enum class State { Idle, DisableEdge, EnableEdge };
    /// In degrees, for a model that stands on no map.
    static constexpr float kUsualPitch = 40;

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;

    [[nodiscard]] const isomap::IsoGraph& graph() const { return m_graph; }
    /// The node nearest to the last press.
    [[nodiscard]] int clickedNode() const { return m_clickedNode; }
    /// How far a model leans at this height of the map, in degrees.
    [[nodiscard]] float pitchAt(float height) const;

    /// These act as the graph's own, and make the movers on their way look for their routes again. Only the first also
    /// wakes those that wait for a route.
    bool enableEdge(int n1, int n2, bool enable);
    bool setNodeEdgesEnabled(int node, bool enable);
    bool setCrossroadsEnabled(int crossroads, bool enable);
    /// A mover leaves a node. A crossroads there is held for no time at all, so every edge stays as it is.
    void passNode(int node);

protected:
    void readParams() override;
    /// Else the roads that were closed would be open again.
    void reset() override { m_graph = isomap::IsoGraph(params()); }
    bool needsReset() const override { return false; }
    void enterState(int code) override;

private:
    [[nodiscard]] int paramNode(std::string_view key) const;
    /// Gives `changed`.
    bool warnMovers(bool changed);

    isomap::IsoGraph m_graph;
    int m_clickedNode = isomap::IsoGraph::kNoNode;
    float m_minPitch = 0;
    float m_maxPitch = 0;
    /// The edges of the stage, in the map's coordinates.
    float m_topY = 0;
    float m_bottomY = 0;
};

} // namespace tessarine::viewer
