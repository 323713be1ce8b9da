#pragma once

#include "viewer/core/motion/GSpline.h"
#include "viewer/games/puzzles/isomap/IsoGraph.h"

namespace tessarine::viewer::isomap {

/// The nodes that a mover is to pass, and the curve of the edge that it is on.
class MoverRoute {
public:
    /// Stands before the first node of the new route. Without a route there is none at all.
    bool plan(const IsoGraph* graph, int start, int finish, IsoGraph::Filter filter);
    /// Stands before the first node again.
    void rewind() { m_index = -1; }
    /// Makes the next node the one reached last.
    void advance() { ++m_index; }
    /// Takes the curve from the node reached last to the next. False when that edge is closed.
    bool enterEdge(const IsoGraph& graph);

    [[nodiscard]] int getPathNode() const { return nodeAt(m_index); }
    /// At the end of the route, its last node.
    [[nodiscard]] int getNextPathNode() const;
    /// How many nodes come after the one reached last.
    [[nodiscard]] int nodesLeft() const { return static_cast<int>(m_nodes.size()) - 1 - m_index; }
    [[nodiscard]] GBreakedSpline::Place place() const { return m_spline.pointAtDistance(distance); }

    /// Travelled along the present edge.
    float distance = 0;

private:
    [[nodiscard]] int nodeAt(int index) const;

    std::vector<int> m_nodes;
    int m_index = -1;
    GBreakedSpline m_spline;
    /// The last point but one of the edge before, from which the next edge bends away.
    std::optional<GVec2f> m_previousPoint;
};

} // namespace tessarine::viewer::isomap
