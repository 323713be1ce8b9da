#pragma once

#include "levelcomposer/sceneview/building/GBreakedSpline.h"
#include "project/objects/IsomapRecords.h"

#include <QList>

namespace tessarine::level {

/// The nodes and edges of an isometric map while they are edited in the scene view.
class GGraph {
public:
    struct Node {
        QString name;
        QPointF position;
        /// Its place among the nodes that the graph was made of.
        int firstIndex = kNoElement;
    };

    /// The first and the last knot of the path sit on the two nodes.
    struct Edge {
        int from = kNoElement;
        int to = kNoElement;
        int type = 0;
        int weight = 0;
        GBreakedSpline path;
        bool shown = true;

        [[nodiscard]] bool touches(int node) const { return from == node || to == node; }
    };

    GGraph() = default;
    /// Adds `offset` to every position. Edges that name a missing node are left out.
    GGraph(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges, QPoint offset);

    [[nodiscard]] QList<GraphNode> nodeDescriptions(QPoint offset) const;
    [[nodiscard]] QList<GraphEdgeInfo> edgeDescriptions(QPoint offset) const;
    /// The places of those nodes that the graph was made of and no longer has, ascending.
    [[nodiscard]] QList<int> deletedNodes() const;

    [[nodiscard]] const QVector<Node>& nodes() const { return m_nodes; }
    [[nodiscard]] const QVector<Edge>& edges() const { return m_edges; }
    [[nodiscard]] Edge& edgeAt(int edge) { return m_edges[edge]; }

    [[nodiscard]] int findNode(QPoint point, double reach) const;
    /// The first edge with an inner knot within reach of the point.
    [[nodiscard]] int findEdge(QPoint point, double reach) const;
    [[nodiscard]] QStringList nodeNames() const;

    void addNode(QPointF position) { m_nodes.append({{}, position}); }
    void renameNode(int node, const QString& name) { m_nodes[node].name = name; }
    /// The ends of the node's edges follow.
    void moveNode(int node, QPointF position);
    /// The node's edges go with it.
    void removeNode(int node);
    void addEdge(int from, int to, int type, int weight);
    void removeEdge(int edge) { m_edges.remove(edge); }
    void deleteAllNodes();
    void deleteAllEdges() { m_edges.clear(); }
    void showAllEdges(bool shown);
    void showNodeEdges(int node, bool shown);

private:
    QVector<Node> m_nodes;
    QVector<Edge> m_edges;
    int m_firstNodeCount = 0;
};

} // namespace tessarine::level
