/*
 * Presents the special data of an isometric map as lists of nodes, edges and crossroads, and
 * writes such lists back as blocks. Nothing is cached: each getter reads the blocks anew and each
 * setter replaces the blocks of its kinds in one go. A node has no stored number; its position
 * among the node blocks is its number, and edges and crossroads refer to it by that. Deleting a
 * node therefore shifts the numbers after it, which is what the renumbering functions make up for.
 */
#include "project/objects/ObjectIsomap.h"

#include "project/model/Messages.h"
#include "project/model/ValueCodec.h"

#include <QHash>

#include <algorithm>

namespace tessarine::level {
namespace {

const QString kNode = QStringLiteral("node");
const QString kEdge = QStringLiteral("edge");
const QString kCrossroad = QStringLiteral("crossroad");

// An absent or empty number becomes -1, which stands for no node, since node numbers start at 0.
int nodeNumber(const PropertyList& pairs, const QString& id) {
    const QString text = pairs.value(id);
    return text.isEmpty() ? -1 : text.toInt();
}

/// False when a number was taken out and nothing is left.
bool renumberList(QString& list, const QList<int>& deleted) {
    QStringList kept;
    bool lostOne = false;
    for (const QString& part : list.split(',')) {
        bool isNumber = false;
        const int node = part.toInt(&isNumber);
        // The binary search needs `deleted` in ascending order. The position found is the count of
        // deleted numbers below this one, and so how far it moves down. With 2 and 5 deleted,
        // "1,2,3,6" becomes "1,2,4": 1 stays, 2 goes, 3 drops by one and 6 by two.
        const auto next = std::lower_bound(deleted.begin(), deleted.end(), node);
        if (!isNumber || (next == deleted.begin() && deleted.value(0, -1) != node))
            kept << part;
        else if (next != deleted.end() && *next == node)
            lostOne = true;
        else
            kept << QString::number(node - (next - deleted.begin()));
    }
    list = kept.join(',');
    // A list that was empty from the start has lost nothing and passes; "2" with node 2 deleted
    // fails.
    return !lostOne || !kept.join(QString()).trimmed().isEmpty();
}

} // namespace

std::optional<Namesakes> Namesakes::among(const QStringList& names) {
    QHash<QString, int> seen;
    for (int node = 0; node < names.size(); ++node) {
        const QString& name = names[node];
        // The search stops at the first repeat: "a", "", "b", "a" gives nodes 0 and 3.
        if (!name.isEmpty() && seen.contains(name))
            return Namesakes{seen.value(name), node, name};
        seen.insert(name, node);
    }
    return std::nullopt;
}

QString Namesakes::text() const {
    // The name goes in last, so a "%1" inside it is not taken for a place marker.
    return message(Message::GraphInvalid).arg(first).arg(second).arg(name);
}

bool renumberCrossroad(QString& node, QString& nodes, const QList<int>& deleted) {
    // When the crossroad's own node is gone, its list is left as it was, since the crossroad is
    // given up anyway.
    return renumberList(node, deleted) && renumberList(nodes, deleted);
}

QList<GraphNode> ObjectIsomap::getNodes() const {
    QList<GraphNode> nodes;
    // The order of the blocks sets the node numbers, so it must be kept wherever the list is
    // edited.
    for (const SpecialBlock* block : m_data.children({}, kNode))
        nodes.append(
            GraphNode{block->pairs.value("nm"), block->pairs.value("x").toFloat(), block->pairs.value("y").toFloat()});
    return nodes;
}

QList<GraphEdgeInfo> ObjectIsomap::getEdges() const {
    QList<GraphEdgeInfo> edges;
    for (const SpecialBlock* block : m_data.children({}, kEdge)) {
        const PropertyList& pairs = block->pairs;
        edges.append(GraphEdgeInfo{nodeNumber(pairs, "n1"), nodeNumber(pairs, "n2"), pairs.value("type").toInt(),
                                   pairs.value("weight").toInt(), pairs.value("path")});
    }
    return edges;
}

QList<CrossroadInfo> ObjectIsomap::getCrossroads() const {
    QList<CrossroadInfo> crossroads;
    for (const SpecialBlock* block : m_data.children({}, kCrossroad))
        crossroads.append(CrossroadInfo{nodeNumber(block->pairs, "n"), block->pairs.value("nodes")});
    return crossroads;
}

void ObjectIsomap::setGraph(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges) {
    // Crossroads are among the blocks that stay, with their numbers unchanged. After nodes were
    // deleted, followDeletedNodes must also be called, or the crossroads point at the wrong nodes.
    std::vector<SpecialBlock> blocks = blocksWithout({kNode, kEdge});
    for (const GraphNode& node : nodes)
        blocks.push_back({kNode, {{"nm", node.name}, {"x", floatToText(node.x)}, {"y", floatToText(node.y)}}});
    for (const GraphEdgeInfo& edge : edges) {
        blocks.push_back({kEdge,
                          {{"n1", QString::number(edge.n1)},
                           {"n2", QString::number(edge.n2)},
                           {"type", QString::number(edge.type)},
                           {"weight", QString::number(edge.weight)},
                           {"path", edge.path}}});
    }
    m_data.setBlocks(std::move(blocks));
}

void ObjectIsomap::setCrossroads(const QList<CrossroadInfo>& crossroads) {
    std::vector<SpecialBlock> blocks = blocksWithout({kCrossroad});
    for (const CrossroadInfo& crossroad : crossroads)
        blocks.push_back(
            {kCrossroad, {Property{"n", QString::number(crossroad.n)}, Property{"nodes", crossroad.nodes}}});
    m_data.setBlocks(std::move(blocks));
}

void ObjectIsomap::followDeletedNodes(const QList<int>& deleted) {
    // Without this, the crossroad blocks would be moved to the end of the data although nothing
    // changed.
    if (deleted.isEmpty())
        return;
    QList<CrossroadInfo> kept;
    // The fields are copies, so renumbering does not touch the stored blocks. With node 2 deleted,
    // a crossroad at 4 with "1,2,3" becomes one at 3 with "1,2".
    for (auto [n, nodes] : getCrossroads()) {
        if (QString node = QString::number(n); renumberCrossroad(node, nodes, deleted))
            kept.append({node.toInt(), nodes});
    }
    setCrossroads(kept);
}

std::vector<SpecialBlock> ObjectIsomap::blocksWithout(const QStringList& kinds) const {
    std::vector<SpecialBlock> blocks = m_data.blocks();
    std::erase_if(blocks, [&](const SpecialBlock& block) { return kinds.contains(block.kind); });
    return blocks;
}

} // namespace tessarine::level
