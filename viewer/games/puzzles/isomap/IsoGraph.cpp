/*
 * Reads a road map into nodes and one-way edges, finds the cheapest route and hands out the curves
 * of its edges. Nodes and edges are known by index in reading order, and one edge index serves
 * both m_edges and m_curves. A search measures distances outward from the start, then traces the
 * route back from the target. Opening or closing a road only sets a flag on edges, which later
 * lookups read, so routes found earlier do not change.
 */
#include "viewer/games/puzzles/isomap/IsoGraph.h"

#include "viewer/base/GData.h"
#include "viewer/base/Log.h"

#include <algorithm>
#include <limits>
#include <queue>

namespace tessarine::viewer::isomap {
namespace {

constexpr std::int64_t kUnreached = std::numeric_limits<std::int64_t>::max();

} // namespace

IsoGraph::IsoGraph(const GData& map) {
    // Nodes come first, because addEdge checks both ends of an edge against them.
    for (const GDataPtr& element : map.findGroup("node"))
        m_nodes.push_back({element->getStr("nm"), {element->getFloat("x"), element->getFloat("y")}, {}, {}});
    for (const GDataPtr& element : map.findGroup("edge"))
        addEdge(*element);
    // The editor writes the first tag; maps that were written by hand use the second.
    for (const char* tag : {"crossroad", "crossroads"}) {
        for (const GDataPtr& element : map.findGroup(tag))
            m_crossroads.push_back({element->getInt("n", kNoNode), element->getIntArray("nodes")});
    }
}

void IsoGraph::addEdge(const GData& element) {
    // A weight of at least 1 makes the distance grow along each edge; findPath relies on that to
    // get back to the start without going in circles.
    const GEdge added{element.getInt("n1"), element.getInt("n2"), std::max(element.getInt("weight", 1), 1),
                      element.getInt("type")};
    const auto index = static_cast<int>(m_edges.size());
    if (!isNode(added.n1) || !isNode(added.n2))
        return consoleLog("Invalid edge %d", index);
    m_nodes[added.n1].outEdges.push_back(index);
    m_nodes[added.n2].inEdges.push_back(index);
    m_edges.push_back(added);
    const std::vector<float> numbers = parseFloatList(element.getStr("path"));
    std::vector<GVec2f>& points = m_curves.emplace_back();
    // Coordinates are taken in pairs and an odd last one is dropped: 10, 20, 30 gives the single
    // point (10, 20).
    for (std::size_t i = 1; i < numbers.size(); i += 2)
        points.push_back({numbers[i - 1], numbers[i]});
}

int IsoGraph::findNode(std::string_view name) const {
    const auto found = std::ranges::find(m_nodes, name, &GNode::name);
    return found != m_nodes.end() ? static_cast<int>(found - m_nodes.begin()) : kNoNode;
}

int IsoGraph::nearestNode(GVec2f point) const {
    const auto found = std::ranges::min_element(
        m_nodes, {}, [point](const GNode& each) { return (each.position - point).lengthSquared(); });
    return found != m_nodes.end() ? static_cast<int>(found - m_nodes.begin()) : kNoNode;
}

// Dijkstra's algorithm; start must be a valid node. With edges 0 to 1 of weight 2, 1 to 2 of
// weight 3 and 0 to 2 of weight 7, node 2 is first reached at 7 and then improved to 5 through
// node 1.
IsoGraph::Distances IsoGraph::measureFrom(int start, int target, Filter filter) const {
    using Reached = std::pair<std::int64_t, int>;
    const auto isFarther = [](const Reached& one, const Reached& other) { return one.first > other.first; };
    std::priority_queue<Reached, std::vector<Reached>, decltype(isFarther)> frontier(isFarther);
    Distances distances(m_nodes.size(), kUnreached);
    frontier.emplace(distances[start] = 0, start);
    // Once the target is on top, no cheaper way to it can follow. Farther nodes may be left with a
    // provisional distance or none.
    while (!frontier.empty() && frontier.top().second != target) {
        const auto [distance, from] = frontier.top();
        frontier.pop();
        // An improved node is queued again and its older entry stays in the queue, to be skipped
        // here.
        if (distance > distances[from])
            continue;
        for (const int index : node(from).outEdges) {
            const GEdge& road = edge(index);
            if (filter.admits(road) && distance + road.weight < distances[road.n2])
                frontier.emplace(distances[road.n2] = distance + road.weight, road.n2);
        }
    }
    return distances;
}

std::optional<std::vector<int>> IsoGraph::findPath(int start, int target, Filter filter) const {
    if (!isNode(start) || !isNode(target))
        return std::nullopt;
    if (node(target).inEdges.empty())
        return start == target ? std::optional(std::vector<int>()) : std::nullopt;
    const Distances distances = measureFrom(start, target, filter);
    if (distances[target] == kUnreached)
        return std::nullopt;
    std::vector<int> path{target};
    while (path.back() != start) {
        const auto isOnCheapestRoute = [&](int index) {
            const GEdge& road = edge(index);
            return filter.admits(road) && distances[road.n1] == distances[road.n2] - road.weight;
        };
        // An edge is sure to be found, since the distance of a reached node was set over an
        // admitted edge. In the example at measureFrom, node 2 goes back to 1 because 2 is 5 - 3,
        // and not to 0 because 5 - 7 is not 0.
        path.push_back(edge(*std::ranges::find_if(node(path.back()).inEdges, isOnCheapestRoute)).n1);
    }
    std::ranges::reverse(path);
    return path;
}

std::optional<IsoGraph::Curve> IsoGraph::getEdgePath(int n1, int n2, int nextNode) const {
    if (!isNode(n1))
        return std::nullopt;
    for (const int index : node(n1).outEdges) {
        if (!edge(index).enabled || edge(index).n2 != n2)
            continue;
        const std::vector<GVec2f>& drawn = m_curves[index];
        return Curve{drawn.empty() ? std::vector{node(n1).position, node(n2).position} : drawn,
                     pointBeyond(n2, nextNode)};
    }
    return std::nullopt;
}

// Takes the second point of the curve that leads to nextNode. If there is none, another edge
// stands in only when it is the single enabled one with a curve; among several there would be no
// telling which is meant.
std::optional<GVec2f> IsoGraph::pointBeyond(int from, int nextNode) const {
    std::optional<GVec2f> onRoute;
    std::optional<GVec2f> any;
    int ways = 0;
    for (const int index : node(from).outEdges) {
        if (!edge(index).enabled || m_curves[index].size() < 2)
            continue;
        ++ways;
        any = m_curves[index][1];
        if (edge(index).n2 == nextNode)
            onRoute = any;
    }
    return !onRoute && ways == 1 ? any : onRoute;
}

bool IsoGraph::enableEdge(int n1, int n2, bool enable) {
    if (!isNode(n1))
        return false;
    bool found = false;
    for (const int index : node(n1).outEdges) {
        if (edge(index).n2 != n2)
            continue;
        found = true;
        m_edges[index].enabled = enable;
        logMessage("\n\n GIsoMap::enableEdge n1 = %s, n2 = %s, edge_num = %d, enable = %d\n\n", node(n1).name.c_str(),
                   node(n2).name.c_str(), index, enable);
    }
    return found;
}

bool IsoGraph::setNodeEdgesEnabled(int from, bool enable) {
    if (!isNode(from))
        return false;
    for (const int index : node(from).outEdges)
        m_edges[index].enabled = enable;
    return true;
}

const IsoGraph::GCrossroads* IsoGraph::findCrossroads(int index) const {
    const auto found = std::ranges::find(m_crossroads, index, &GCrossroads::node);
    return found != m_crossroads.end() ? &*found : nullptr;
}

bool IsoGraph::setCrossroadsEnabled(int crossroads, bool enable) {
    const GCrossroads* found = findCrossroads(crossroads);
    if (!found)
        return false;
    // Only the roads out of the listed nodes are switched, and a number that is no node is passed
    // over.
    for (const int each : found->nodes)
        setNodeEdgesEnabled(each, enable);
    return true;
}

} // namespace tessarine::viewer::isomap
