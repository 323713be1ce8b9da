#pragma once

#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::hidden {

/// Refers to a cell without keeping it. It is empty from the moment the cell leaves its table.
class CellRef {
public:
    CellRef() = default;
    CellRef(GTable& table, TableCell* cell) : m_table(&table) {
        if (cell)
            m_cell = cell->weak_from_this();
    }

    [[nodiscard]] TableCell* get() const {
        TableCell* cell = m_cell.lock().get();
        return cell && m_table && m_table->getCell(cell->row, cell->column) == cell ? cell : nullptr;
    }
    explicit operator bool() const { return get() != nullptr; }
    TableCell* operator->() const { return get(); }
    /// Only while there is a cell.
    [[nodiscard]] GTable& table() const { return *m_table; }
    [[nodiscard]] bool isInView() const { return get() && m_table->layout().isInView(*get()); }

    /// Deletes the cell, also while its content is handling the pointer.
    void remove() const {
        if (TableCell* cell = get()) {
            m_table->liftCellProtection();
            m_table->delCellOf(cell);
        }
    }

private:
    Handle<GTable> m_table;
    std::weak_ptr<TableCell> m_cell;
};

} // namespace tessarine::viewer::hidden
