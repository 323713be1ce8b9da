#include "levelcomposer/editors/core/IsomapTables.h"

#include "project/model/ValueCodec.h"

#include <QCoreApplication>
#include <QSet>

#include <algorithm>
#include <cmath>

namespace tessarine::level {
namespace {

enum CrossroadColumn { CrossroadNode, CrossroadNodes, CrossroadColumns };
enum NodeColumn { NodeName, NodeX, NodeY, NodeColumns };
enum EdgeColumn { EdgeFrom, EdgeTo, EdgeType, EdgeWeight, EdgePath, EdgeColumns };

QString text(int number) {
    return QString::number(number);
}

bool isCoordinate(const QString& cell) {
    bool isNumber = false;
    return std::isfinite(cell.toFloat(&isNumber)) && isNumber;
}

float coordinate(const QString& cell) {
    return isCoordinate(cell) ? cell.toFloat() : 0;
}

/// Numbers between commas; the last may be followed by one.
bool isNodeList(const QString& list) {
    const auto isNumber = [](const QString& part) {
        return !part.isEmpty() && std::ranges::all_of(part, [](QChar c) { return c >= '0' && c <= '9'; });
    };
    return std::ranges::all_of((list.endsWith(',') ? list.chopped(1) : list).split(','), isNumber);
}

} // namespace

IsomapTables::IsomapTables(const ObjectIsomap& map) {
    for (const CrossroadInfo& crossroad : map.getCrossroads())
        m_rows[Crossroads].push_back({text(crossroad.n), crossroad.nodes});
    for (const GraphNode& node : map.getNodes())
        m_rows[Nodes].push_back({node.name, floatToText(node.x), floatToText(node.y)});
    for (const GraphEdgeInfo& edge : map.getEdges())
        m_rows[Edges].push_back({text(edge.n1), text(edge.n2), text(edge.type), text(edge.weight), edge.path});
}

int IsomapTables::columnCount(Table table) {
    constexpr std::array<int, TableCount> kCounts{CrossroadColumns, NodeColumns, EdgeColumns};
    return kCounts[table];
}

void IsomapTables::setCell(Table table, int row, int column, const QString& text) {
    if (std::exchange(m_rows[table][row][column], text) == text)
        return;
    m_edited = true;
    if (table == Nodes && column != NodeName)
        followMovedNode(row);
}

void IsomapTables::followMovedNode(int node) {
    const QStringList& moved = m_rows[Nodes][node];
    for (QStringList& edge : m_rows[Edges]) {
        QStringList numbers = edge[EdgePath].split(',', Qt::SkipEmptyParts);
        const int last = numbers.size() / 2 - 1;
        for (const auto& [end, knot] : {std::pair(EdgeFrom, 0), std::pair(EdgeTo, last)}) {
            if (last < 1 || edge[end].toInt() != node)
                continue;
            numbers[2 * knot] = text(truncateToInt(coordinate(moved[NodeX])));
            numbers[2 * knot + 1] = text(truncateToInt(coordinate(moved[NodeY])));
            edge[EdgePath] = numbers.join(',');
        }
    }
}

void IsomapTables::addRow(Table table, int currentRow) {
    if (table == Edges)
        return;
    Rows& rows = m_rows[table];
    rows.insert(table == Nodes ? rows.end() : rows.begin() + (currentRow + 1),
                QVector<QString>(columnCount(table)).toList());
    m_edited = true;
}

void IsomapTables::deleteRows(Table table, int first, int count) {
    if (first < 0 || count < 1 || first + count > rowCount(table))
        return;
    Rows& rows = m_rows[table];
    rows.erase(rows.begin() + first, rows.begin() + first + count);
    if (table == Nodes)
        followDeletedNodes(first, count);
    m_edited = true;
}

void IsomapTables::followDeletedNodes(int first, int count) {
    QList<int> deleted;
    for (int node = first; node < first + count; ++node)
        deleted << node;
    for (QStringList& crossroad : m_rows[Crossroads]) {
        if (!renumberCrossroad(crossroad[CrossroadNode], crossroad[CrossroadNodes], deleted))
            crossroad.clear();
    }

    const auto renumber = [&](QString& cell) {
        const int node = cell.toInt();
        if (node >= first + count)
            cell = text(node - count);
        return node < first || node >= first + count;
    };
    for (QStringList& edge : m_rows[Edges]) {
        if (m_rows[Nodes].empty() || !renumber(edge[EdgeFrom]) || !renumber(edge[EdgeTo]))
            edge.clear();
    }
    for (const Table table : {Crossroads, Edges})
        std::erase(m_rows[table], QStringList());
}

std::optional<IsomapTables::Fault> IsomapTables::check() const {
    const std::optional<Fault> fault = checkCrossroads();
    return fault ? fault : checkNodes();
}

std::optional<IsomapTables::Fault> IsomapTables::checkCrossroads() const {
    for (int row = 0; row < rowCount(Crossroads); ++row) {
        const QString node = cell(Crossroads, row, CrossroadNode).trimmed();
        const QString nodes = cell(Crossroads, row, CrossroadNodes).trimmed();
        bool isNumber = false;
        if (node.isEmpty())
            return Fault{message(Message::CrossroadNodeMissing), Crossroads, row, CrossroadNode};
        if (node.toInt(&isNumber) < 0 || !isNumber)
            return Fault{message(Message::CrossroadNodeInvalid), Crossroads, row, CrossroadNode};
        if (nodes.isEmpty())
            return Fault{message(Message::CrossroadNodesMissing), Crossroads, row, CrossroadNodes};
        if (!isNodeList(nodes))
            return Fault{message(Message::CrossroadNodesInvalid), Crossroads, row, CrossroadNodes};
    }
    return std::nullopt;
}

std::optional<IsomapTables::Fault> IsomapTables::checkNodes() const {
    QStringList names;
    for (int row = 0; row < rowCount(Nodes); ++row) {
        names << cell(Nodes, row, NodeName);
        for (const int column : {NodeX, NodeY}) {
            const QString& place = cell(Nodes, row, column);
            if (!place.isEmpty() && !isCoordinate(place))
                return Fault{QCoreApplication::translate("IsomapTables", "\"%1\" is not a number.").arg(place), Nodes,
                             row, column};
        }
    }
    const std::optional<Namesakes> namesakes = Namesakes::among(names);
    return namesakes ? std::optional(Fault{namesakes->text(), Nodes, namesakes->second, NodeName}) : std::nullopt;
}

void IsomapTables::store(ObjectIsomap& map) {
    QList<CrossroadInfo> crossroads;
    for (const QStringList& row : m_rows[Crossroads])
        crossroads.append({row[CrossroadNode].toInt(), row[CrossroadNodes]});
    QList<GraphNode> nodes;
    for (const QStringList& row : m_rows[Nodes])
        nodes.append({row[NodeName], coordinate(row[NodeX]), coordinate(row[NodeY])});
    QList<GraphEdgeInfo> edges;
    for (const QStringList& row : m_rows[Edges]) {
        edges.append({row[EdgeFrom].toInt(), row[EdgeTo].toInt(), row[EdgeType].toInt(), row[EdgeWeight].toInt(),
                      row[EdgePath]});
    }
    map.setCrossroads(crossroads);
    map.setGraph(nodes, edges);
    m_edited = false;
}

} // namespace tessarine::level
