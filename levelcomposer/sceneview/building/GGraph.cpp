/*
 * Keeps nodes and edges in two lists in which an edge names its nodes by index. Each change
 * therefore has to keep three things in step: the indices, the end knots of the paths, and the
 * record of which original nodes are left. Positions are shifted by an offset on the way in and by
 * the offset given on the way out.
 */
#include "levelcomposer/sceneview/building/GGraph.h"

#include <QSet>

#include <algorithm>
#include <cmath>

namespace tessarine::level {

GGraph::GGraph(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges, QPoint offset)
    : m_firstNodeCount(nodes.size()) {
    // The size before the append is the node's index in the given list; deletedNodes() relies on
    // it.
    for (const GraphNode& node : nodes)
        m_nodes.append({node.name, QPointF(node.x, node.y) + offset, m_nodes.size()});

    const auto exists = [&](int node) { return node >= 0 && node < m_nodes.size(); };
    for (const GraphEdgeInfo& edge : edges) {
        // addEdge() uses both indices unchecked, so they are tested here.
        if (!exists(edge.n1) || !exists(edge.n2))
            continue;
        addEdge(edge.n1, edge.n2, edge.type, edge.weight);
        // addEdge() has just made a straight path. The stored one replaces it only if it has at
        // least two knots, one for each end.
        if (const auto path = GBreakedSpline::fromString(shiftedKnots(edge.path, offset)); path.count() >= 2)
            m_edges.last().path = path;
    }
}

QList<GraphNode> GGraph::nodeDescriptions(QPoint offset) const {
    QList<GraphNode> nodes;
    for (const Node& node : m_nodes) {
        const QPointF position = node.position + offset;
        nodes.append({node.name, static_cast<float>(position.x()), static_cast<float>(position.y())});
    }
    return nodes;
}

QList<GraphEdgeInfo> GGraph::edgeDescriptions(QPoint offset) const {
    QList<GraphEdgeInfo> edges;
    for (const Edge& edge : m_edges)
        edges.append({edge.from, edge.to, edge.type, edge.weight, shiftedKnots(edge.path.toString(), offset)});
    return edges;
}

QList<int> GGraph::deletedNodes() const {
    QSet<int> kept;
    for (const Node& node : m_nodes)
        kept.insert(node.firstIndex);
    QList<int> deleted;
    // Added nodes carry kNoElement, which is never looked up. From four nodes with node 1 removed
    // and a new one added, the result is just 1.
    for (int index = 0; index < m_firstNodeCount; ++index) {
        if (!kept.contains(index))
            deleted << index;
    }
    return deleted;
}

int GGraph::findNode(QPoint point, double reach) const {
    for (int node = 0; node < m_nodes.size(); ++node) {
        if (isWithinReach(m_nodes[node].position, point, reach))
            return node;
    }
    return kNoElement;
}

int GGraph::findEdge(QPoint point, double reach) const {
    for (int edge = 0; edge < m_edges.size(); ++edge) {
        // End knots do not count, because they lie on the nodes and may be shared by several
        // edges.
        if (m_edges[edge].path.findInnerPoint(point, reach) != kNoElement)
            return edge;
    }
    return kNoElement;
}

QStringList GGraph::nodeNames() const {
    QStringList names;
    for (const Node& node : m_nodes)
        names << node.name;
    return names;
}

void GGraph::moveNode(int node, QPointF position) {
    m_nodes[node].position = position;
    for (Edge& edge : m_edges) {
        if (edge.touches(node))
            edge.path.setKnot(edge.from == node ? 0 : edge.path.count() - 1, position);
    }
}

void GGraph::removeNode(int node) {
    m_nodes.remove(node);
    // The node's own edges must go before the renumbering, which would turn their index into
    // kNoElement. An edge from 2 to 4 becomes one from 1 to 3 when node 1 is removed.
    m_edges.erase(std::remove_if(m_edges.begin(), m_edges.end(), [&](const Edge& edge) { return edge.touches(node); }),
                  m_edges.end());
    for (Edge& edge : m_edges) {
        edge.from = indexAfterRemoval(edge.from, node);
        edge.to = indexAfterRemoval(edge.to, node);
    }
}

void GGraph::deleteAllNodes() {
    m_nodes.clear();
    m_edges.clear();
}

void GGraph::addEdge(int from, int to, int type, int weight) {
    const QPointF start = m_nodes[from].position;
    const QPointF end = m_nodes[to].position;
    // Cuts to whole units before and after halving: 3.8 and 6.2 give (3 + 6) / 2, cut to 4.
    const auto half = [](double a, double b) { return std::trunc((std::trunc(a) + std::trunc(b)) / 2); };
    const QPointF middle(half(start.x(), end.x()), half(start.y(), end.y()));
    // The middle knot gives the new edge an inner knot, by which findEdge() can hit it.
    m_edges.append({from, to, type, weight, GBreakedSpline({start, middle, end}), true});
}

void GGraph::showAllEdges(bool shown) {
    for (Edge& edge : m_edges)
        edge.shown = shown;
}

void GGraph::showNodeEdges(int node, bool shown) {
    for (Edge& edge : m_edges) {
        if (edge.touches(node))
            edge.shown = shown;
    }
}

} // namespace tessarine::level
