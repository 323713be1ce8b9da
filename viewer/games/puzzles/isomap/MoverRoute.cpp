/*
 * Holds a planned list of nodes with an index into it, and builds the spline for one edge at a
 * time as the mover enters it.
 */
#include "viewer/games/puzzles/isomap/MoverRoute.h"

namespace tessarine::viewer::isomap {

bool MoverRoute::plan(const IsoGraph* graph, int start, int finish, IsoGraph::Filter filter) {
    const std::optional<std::vector<int>> path = graph ? graph->findPath(start, finish, filter) : std::nullopt;
    m_nodes = path.value_or(std::vector<int>());
    rewind();
    return path.has_value();
}

// Indices before the first node and past the last give kNoNode, so callers can look ahead without
// checking the length.
int MoverRoute::nodeAt(int index) const {
    return index >= 0 && index < std::ssize(m_nodes) ? m_nodes[static_cast<std::size_t>(index)] : IsoGraph::kNoNode;
}

int MoverRoute::getNextPathNode() const {
    const int next = nodeAt(m_index + 1);
    return next != IsoGraph::kNoNode ? next : getPathNode();
}

bool MoverRoute::enterEdge(const IsoGraph& graph) {
    const std::optional<IsoGraph::Curve> curve =
        graph.getEdgePath(getPathNode(), nodeAt(m_index + 1), nodeAt(m_index + 2));
    if (!curve)
        return false;
    m_spline.clear();
    for (const GVec2f point : curve->points)
        m_spline.add({point});
    // Has to come before m_previousPoint is replaced below, since the lead-in belongs to the edge
    // before this one.
    m_spline.leadIn = m_previousPoint;
    m_spline.leadOut = curve->leadOut;
    if (curve->points.size() > 1)
        m_previousPoint = curve->points[curve->points.size() - 2];
    distance = 0;
    return true;
}

} // namespace tessarine::viewer::isomap
