#pragma once

#include "project/model/special/SpecialData.h"
#include "project/objects/IsomapRecords.h"

#include <optional>

namespace tessarine::level {

/// Makes the two texts of a crossroad follow the deletion of the nodes with these ascending numbers. What is no number
/// stays. False when the crossroad has lost its node or the last of its list.
[[nodiscard]] bool renumberCrossroad(QString& node, QString& nodes, const QList<int>& deleted);

/// Which two nodes have the same name, by their numbers; nothing when none do. Nodes without a name never conflict.
struct Namesakes {
    int first;
    int second;
    QString name;

    [[nodiscard]] static std::optional<Namesakes> among(const QStringList& names);
    [[nodiscard]] QString text() const;
};

/// The special data of an isometric map, seen as nodes, edges and crossroads.
class ObjectIsomap {
public:
    explicit ObjectIsomap(SpecialData& data) : m_data(data) {}

    [[nodiscard]] QList<GraphNode> getNodes() const;
    [[nodiscard]] QList<GraphEdgeInfo> getEdges() const;
    [[nodiscard]] QList<CrossroadInfo> getCrossroads() const;

    /// These put their blocks last, in place of the old ones, and leave all others alone.
    void setGraph(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges);
    void setCrossroads(const QList<CrossroadInfo>& crossroads);
    /// Renumbers the crossroads as `renumberCrossroad` does, and drops those that it gives up.
    void followDeletedNodes(const QList<int>& deleted);

private:
    [[nodiscard]] std::vector<SpecialBlock> blocksWithout(const QStringList& kinds) const;

    SpecialData& m_data;
};

} // namespace tessarine::level
