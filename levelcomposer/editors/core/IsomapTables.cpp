/*
 * Keeps crossroads, nodes and edges as rows of text and writes them back to the map. Each row
 * holds what is typed in `cells` and what was last accepted in `stored`; `store` copies over what
 * passes the checks, then builds the map's lists. Edges are not checked and go straight from their
 * cells. Edges and crossroads name a node by its row number, so a change to the node rows has to
 * keep those numbers and the edge paths in step.
 */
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

// The left side must come first, as `toFloat` sets `isNumber`. The finite test is needed besides,
// because Qt also parses "inf" and "nan".
bool isCoordinate(const QString& cell) {
    bool isNumber = false;
    return std::isfinite(cell.toFloat(&isNumber)) && isNumber;
}

float coordinate(const QString& cell) {
    return isCoordinate(cell) ? cell.toFloat() : 0;
}

/// An empty cell counts as 0.
bool isPlace(const QString& cell) {
    return cell.isEmpty() || isCoordinate(cell);
}

/// Numbers between commas; the last may be followed by one.
bool isNodeList(const QString& list) {
    // An empty part fails, so "1,2," passes while "1,,2", a lone comma and an empty text do not.
    // Spaces fail too.
    const auto isNumber = [](const QString& part) {
        return !part.isEmpty() && std::ranges::all_of(part, [](QChar c) { return c >= '0' && c <= '9'; });
    };
    return std::ranges::all_of((list.endsWith(',') ? list.chopped(1) : list).split(','), isNumber);
}

} // namespace

IsomapTables::IsomapTables(const ObjectIsomap& map) {
    const auto add = [this](Table table, const QStringList& cells) { m_rows[table].push_back({cells, cells}); };
    for (const CrossroadInfo& crossroad : map.getCrossroads())
        add(Crossroads, {text(crossroad.n), crossroad.nodes});
    for (const GraphNode& node : map.getNodes())
        add(Nodes, {node.name, floatToText(node.x), floatToText(node.y)});
    for (const GraphEdgeInfo& edge : map.getEdges())
        add(Edges, {text(edge.n1), text(edge.n2), text(edge.type), text(edge.weight), edge.path});
}

int IsomapTables::columnCount(Table table) {
    constexpr std::array<int, TableCount> kCounts{CrossroadColumns, NodeColumns, EdgeColumns};
    return kCounts[table];
}

void IsomapTables::setCell(Table table, int row, int column, const QString& text) {
    if (std::exchange(m_rows[table][row].cells[column], text) == text)
        return;
    m_edited = m_storeDue = true;
    if (table == Nodes && column != NodeName)
        followMovedNode(row);
}

// A path lists x and y in turn, so knot k lies at 2k and 2k + 1. In "10,20,30,40,50,60" `last` is
// 2, and moving the node at the far end rewrites entries 4 and 5. A path of fewer than two knots
// is left alone; an edge from a node to itself has both ends moved.
void IsomapTables::followMovedNode(int node) {
    const QStringList& moved = m_rows[Nodes][node].cells;
    for (auto& [edge, stored] : m_rows[Edges]) {
        QStringList numbers = edge[EdgePath].split(',', Qt::SkipEmptyParts);
        const int last = numbers.size() / 2 - 1;
        for (const auto& [end, knot] : {std::pair(EdgeFrom, 0), std::pair(EdgeTo, last)}) {
            if (last < 1 || edge[end].toInt() != node)
                continue;
            for (const int column : {NodeX, NodeY}) {
                // The other one may still be in need of mending.
                if (isPlace(moved[column]))
                    numbers[2 * knot + column - NodeX] = text(truncateToInt(coordinate(moved[column])));
            }
            edge[EdgePath] = numbers.join(',');
        }
    }
}

// Nodes are added only at the end, since a row put between them would shift the numbers that edges
// and crossroads refer to. For a crossroad, a `currentRow` of -1 means the first place.
int IsomapTables::addRow(Table table, int currentRow) {
    if (table == Edges)
        return currentRow;
    Rows& rows = m_rows[table];
    const int added = table == Nodes ? rowCount(table) : currentRow + 1;
    // The empty `stored` keeps a new crossroad out of the map until it first passes its check.
    rows.insert(rows.begin() + added, Row{QVector<QString>(columnCount(table)).toList(), {}});
    m_edited = m_storeDue = true;
    return added;
}

void IsomapTables::deleteRows(Table table, int first, int count) {
    if (first < 0 || count < 1 || first + count > rowCount(table))
        return;
    Rows& rows = m_rows[table];
    rows.erase(rows.begin() + first, rows.begin() + first + count);
    if (table == Nodes)
        followDeletedNodes(first, count);
    m_edited = m_storeDue = true;
}

void IsomapTables::followDeletedNodes(int first, int count) {
    QList<int> deleted;
    for (int node = first; node < first + count; ++node)
        deleted << node;
    for (Row& row : m_rows[Crossroads]) {
        // Both versions are renumbered, because `store` still writes the accepted one while the
        // typed one is wrong. The row goes once its typed version is cleared.
        for (QStringList* crossroad : {&row.cells, &row.stored}) {
            if (!crossroad->isEmpty() &&
                !renumberCrossroad((*crossroad)[CrossroadNode], (*crossroad)[CrossroadNodes], deleted))
                crossroad->clear();
        }
    }

    // Gives false for a deleted node, judged by the number before the change. With rows 2 and 3
    // deleted, 5 becomes 3, 1 stays and 2 fails.
    const auto renumber = [&](QString& cell) {
        const int node = cell.toInt();
        if (node >= first + count)
            cell = text(node - count);
        return node < first || node >= first + count;
    };
    for (auto& [edge, stored] : m_rows[Edges]) {
        if (m_rows[Nodes].empty() || !renumber(edge[EdgeFrom]) || !renumber(edge[EdgeTo]))
            edge.clear();
    }
    for (const Table table : {Crossroads, Edges})
        std::erase_if(m_rows[table], [](const Row& row) { return row.cells.isEmpty(); });
}

std::optional<IsomapTables::Fault> IsomapTables::check() const {
    const std::optional<Fault> fault = checkCrossroads();
    return fault ? fault : checkNodes();
}

std::optional<IsomapTables::Fault> IsomapTables::checkCrossroad(int row) const {
    const QString node = cell(Crossroads, row, CrossroadNode).trimmed();
    const QString nodes = cell(Crossroads, row, CrossroadNodes).trimmed();
    bool isNumber = false;
    if (node.isEmpty())
        return Fault{message(Message::CrossroadNodeMissing), Crossroads, row, CrossroadNode};
    // `toInt` gives 0 for a text that is no number, so the sign alone would let "abc" through.
    if (node.toInt(&isNumber) < 0 || !isNumber)
        return Fault{message(Message::CrossroadNodeInvalid), Crossroads, row, CrossroadNode};
    if (nodes.isEmpty())
        return Fault{message(Message::CrossroadNodesMissing), Crossroads, row, CrossroadNodes};
    if (!isNodeList(nodes))
        return Fault{message(Message::CrossroadNodesInvalid), Crossroads, row, CrossroadNodes};
    return std::nullopt;
}

std::optional<IsomapTables::Fault> IsomapTables::checkCrossroads() const {
    std::optional<Fault> fault;
    for (int row = 0; row < rowCount(Crossroads) && !fault; ++row)
        fault = checkCrossroad(row);
    return fault;
}

// Names are compared after the loop, so a bad coordinate in a late row is reported before a clash
// of names in earlier ones.
std::optional<IsomapTables::Fault> IsomapTables::checkNodes() const {
    QStringList names;
    for (int row = 0; row < rowCount(Nodes); ++row) {
        names << cell(Nodes, row, NodeName);
        for (const int column : {NodeX, NodeY}) {
            const QString& place = cell(Nodes, row, column);
            if (!isPlace(place))
                return Fault{QCoreApplication::translate("IsomapTables", "\"%1\" is not a number.").arg(place), Nodes,
                             row, column};
        }
    }
    const std::optional<Namesakes> namesakes = Namesakes::among(names);
    return namesakes ? std::optional(Fault{namesakes->text(), Nodes, namesakes->second, NodeName}) : std::nullopt;
}

void IsomapTables::acceptCrossroads() {
    for (int row = 0; row < rowCount(Crossroads); ++row) {
        if (!checkCrossroad(row))
            m_rows[Crossroads][row].stored = m_rows[Crossroads][row].cells;
    }
}

// Sound tables are taken whole, which lets two nodes swap names. Otherwise rows are settled one by
// one from the top against the names in use. With "A" and "B" stored and "C" and "A" typed, the
// first row frees "A" for the second; with "B" and "A" typed, both keep their old names.
void IsomapTables::acceptNodes() {
    const bool isSound = !checkNodes();
    QSet<QString> names;
    for (const Row& row : m_rows[Nodes])
        names << row.stored.value(NodeName);
    for (auto& [cells, stored] : m_rows[Nodes]) {
        const QStringList former = std::exchange(stored, cells);
        if (isSound)
            continue;
        for (const int column : {NodeX, NodeY}) {
            // A new row has no former text, so its wrong coordinate becomes empty and reaches the
            // map as 0.
            if (!isPlace(cells[column]))
                stored[column] = former.value(column);
        }
        const QString formerName = former.value(NodeName);
        if (cells[NodeName] == formerName)
            continue;
        if (!cells[NodeName].isEmpty() && names.contains(cells[NodeName]))
            stored[NodeName] = formerName;
        else
            names.remove(formerName);
        names << stored[NodeName];
    }
}

void IsomapTables::store(ObjectIsomap& map) {
    // The flag drops even if a fault remains, so another call without a new edit does nothing,
    // while `isEdited` still tells of the fault.
    if (!std::exchange(m_storeDue, false))
        return;
    acceptCrossroads();
    acceptNodes();
    QList<CrossroadInfo> crossroads;
    for (const auto& [cells, stored] : m_rows[Crossroads]) {
        if (!stored.isEmpty())
            crossroads.append({stored[CrossroadNode].toInt(), stored[CrossroadNodes]});
    }
    QList<GraphNode> nodes;
    // No node is skipped, not even a faulty one, since a gap would shift the row numbers that
    // edges refer to.
    for (const auto& [cells, stored] : m_rows[Nodes])
        nodes.append({stored[NodeName], coordinate(stored[NodeX]), coordinate(stored[NodeY])});
    QList<GraphEdgeInfo> edges;
    for (const auto& [cells, stored] : m_rows[Edges]) {
        edges.append({cells[EdgeFrom].toInt(), cells[EdgeTo].toInt(), cells[EdgeType].toInt(),
                      cells[EdgeWeight].toInt(), cells[EdgePath]});
    }
    map.setCrossroads(crossroads);
    map.setGraph(nodes, edges);
    m_edited = check().has_value();
}

} // namespace tessarine::level
