#pragma once

#include "project/model/Messages.h"
#include "project/objects/ObjectIsomap.h"

#include <QStringList>

#include <array>

namespace tessarine::level {

/// A working copy of an isometric map as three tables of texts, which may be wrong while they are being typed.
class IsomapTables {
public:
    enum Table { Crossroads, Nodes, Edges, TableCount };

    /// Why the tables cannot be stored, and the cell to mend.
    struct Fault {
        QString text;
        Table table;
        int row = 0;
        int column = 0;
        bool operator==(const Fault&) const = default;
    };

    IsomapTables() = default;
    explicit IsomapTables(const ObjectIsomap& map);

    [[nodiscard]] static int columnCount(Table table);
    [[nodiscard]] int rowCount(Table table) const { return static_cast<int>(m_rows[table].size()); }
    [[nodiscard]] const QString& cell(Table table, int row, int column) const {
        return m_rows[table][row].cells[column];
    }
    /// The roads of a node that is moved keep their ends at it.
    void setCell(Table table, int row, int column, const QString& text);
    /// Whether anything was edited that is not stored.
    [[nodiscard]] bool isEdited() const { return m_edited; }

    /// An empty crossroad goes behind `currentRow`, an empty node last. Edges are only drawn.
    /// Gives its row.
    int addRow(Table table, int currentRow);
    /// A node takes its edges along, and the edges and crossroads that stay are renumbered.
    void deleteRows(Table table, int first, int count);

    [[nodiscard]] std::optional<Fault> check() const;
    /// Stores what is right. A cell or a crossroad that is wrong stays as it was stored last.
    void store(ObjectIsomap& map);

private:
    struct Row {
        QStringList cells;
        /// Empty for a new row.
        QStringList stored;
    };
    using Rows = std::vector<Row>;

    void followMovedNode(int node);
    void followDeletedNodes(int first, int count);
    [[nodiscard]] std::optional<Fault> checkCrossroad(int row) const;
    [[nodiscard]] std::optional<Fault> checkCrossroads() const;
    [[nodiscard]] std::optional<Fault> checkNodes() const;
    void acceptCrossroads();
    void acceptNodes();

    std::array<Rows, TableCount> m_rows;
    bool m_edited = false;
    /// Not for a cell that is known to be wrong.
    bool m_storeDue = false;
};

} // namespace tessarine::level
