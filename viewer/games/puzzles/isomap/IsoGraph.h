#pragma once

#include "viewer/base/Math.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace tessarine::viewer {
class GData;
} // namespace tessarine::viewer

namespace tessarine::viewer::isomap {

/// The roads of a map: nodes, the one-way edges between them, and the search for the cheapest route.
class IsoGraph {
public:
    static constexpr int kNoNode = -1;

    struct GNode {
        std::string name;
        GVec2f position;
        std::vector<int> outEdges;
        std::vector<int> inEdges;
    };
    struct GEdge {
        int n1 = 0;
        int n2 = 0;
        int weight = 1;
        int type = 0;
        bool enabled = true;
    };
    /// Which edges a search may use. A negative type is no limit.
    struct Filter {
        int minType = -1;
        int maxType = -1;
        bool includeDisabled = false;

        [[nodiscard]] bool admits(const GEdge& edge) const {
            return (edge.enabled || includeDisabled) && (minType < 0 || edge.type >= minType) &&
                   (maxType < 0 || edge.type <= maxType);
        }
    };
    /// The curve of an edge, and a point of the edge after it toward which its end bends.
    struct Curve {
        std::vector<GVec2f> points;
        std::optional<GVec2f> leadOut;
    };

    IsoGraph() = default;
    /// From the groups "node", "edge" and "crossroad". An edge between nodes that are not there is logged and left out.
    explicit IsoGraph(const GData& map);

    [[nodiscard]] bool isNode(int node) const { return node >= 0 && node < std::ssize(m_nodes); }
    [[nodiscard]] const GNode& node(int index) const { return m_nodes[static_cast<std::size_t>(index)]; }
    [[nodiscard]] const GEdge& edge(int index) const { return m_edges[static_cast<std::size_t>(index)]; }
    [[nodiscard]] int findNode(std::string_view name) const;
    [[nodiscard]] int nearestNode(GVec2f point) const;

    /// The nodes from start to target. It is empty when the two are one node that no edge leads to.
    [[nodiscard]] std::optional<std::vector<int>> findPath(int start, int target, Filter filter) const;
    /// Of the first enabled edge between two nodes. One that was drawn without points is straight.
    [[nodiscard]] std::optional<Curve> getEdgePath(int n1, int n2, int nextNode) const;

    /// Each tells whether there is such an edge, node or crossroads.
    bool enableEdge(int n1, int n2, bool enable);
    bool setNodeEdgesEnabled(int from, bool enable);
    bool setCrossroadsEnabled(int crossroads, bool enable);
    [[nodiscard]] bool isCrossroads(int index) const { return findCrossroads(index) != nullptr; }

private:
    struct GCrossroads {
        int node = kNoNode;
        std::vector<int> nodes;
    };
    using Distances = std::vector<std::int64_t>;

    void addEdge(const GData& element);
    [[nodiscard]] const GCrossroads* findCrossroads(int index) const;
    /// Exact for the target and for every node that is nearer.
    [[nodiscard]] Distances measureFrom(int start, int target, Filter filter) const;
    [[nodiscard]] std::optional<GVec2f> pointBeyond(int from, int nextNode) const;

    std::vector<GNode> m_nodes;
    std::vector<GEdge> m_edges;
    /// Apart from the edges, which a search wants close together.
    std::vector<std::vector<GVec2f>> m_curves;
    std::vector<GCrossroads> m_crossroads;
};

} // namespace tessarine::viewer::isomap
