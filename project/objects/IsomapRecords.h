#pragma once

// The records that carry an isometric map between its special data, its dialog and the scene view.

#include <QString>

namespace tessarine::level {

struct GraphNode {
    QString name;
    float x = 0;
    float y = 0;
    bool operator==(const GraphNode&) const = default;
};

struct GraphEdgeInfo {
    /// The positions of the two nodes in the list of nodes.
    int n1 = -1;
    int n2 = -1;
    int type = 0;
    int weight = 0;
    /// The knots of the route, "x,y,x,y...".
    QString path;
    bool operator==(const GraphEdgeInfo&) const = default;
};

struct CrossroadInfo {
    /// The crossroad's node.
    int n = -1;
    /// Node numbers between commas.
    QString nodes;
    bool operator==(const CrossroadInfo&) const = default;
};

} // namespace tessarine::level
