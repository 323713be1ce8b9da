#pragma once

#include "project/model/levels/LevelData.h"
#include "project/objects/IsomapRecords.h"

namespace tessarine::level {

/// The special data of an isometric map, seen as nodes, edges and crossroads.
class ObjectIsomap {
public:
    explicit ObjectIsomap(LevelData& data) : m_data(data) {}

    [[nodiscard]] QList<GraphNode> getNodes() const;
    [[nodiscard]] QList<GraphEdgeInfo> getEdges() const;
    [[nodiscard]] QList<CrossroadInfo> getCrossroads() const;

    /// These put their blocks last, in place of the old ones, and leave all others alone.
    void setGraph(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges);
    void setCrossroads(const QList<CrossroadInfo>& crossroads);

private:
    [[nodiscard]] std::vector<LevelBlock> blocksWithout(const QStringList& kinds) const;

    LevelData& m_data;
};

} // namespace tessarine::level
