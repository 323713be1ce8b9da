/*
 * Presents one table of an IsomapTables object to Qt's views. Cells are read and written directly
 * in those tables, which must stay alive until release() or the end of the model. Changes in the
 * number of rows go through reshape, while setData announces a single cell.
 */
#include "levelcomposer/editors/isomap/IsomapTableModel.h"

namespace tessarine::level {

IsomapTableModel::IsomapTableModel(IsomapTables& tables, IsomapTables::Table table, bool editable, QObject* parent)
    : QAbstractTableModel(parent), m_tables(&tables), m_table(table),
      m_editable(editable && table != IsomapTables::Edges) {}

void IsomapTableModel::reshape(const std::function<void()>& change) {
    // The reset makes views discard their indexes, which could point at rows that the change
    // removes.
    beginResetModel();
    change();
    endResetModel();
}

void IsomapTableModel::release() {
    // With no tables rowCount gives 0, so hasIndex fails and neither data nor setData reaches the
    // null pointer.
    reshape([this] { m_tables = nullptr; });
}

int IsomapTableModel::rowCount(const QModelIndex& parent) const {
    // A valid parent is a cell, and cells of a table have no rows below them.
    return parent.isValid() || !m_tables ? 0 : m_tables->rowCount(m_table);
}

int IsomapTableModel::columnCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : IsomapTables::columnCount(m_table);
}

QVariant IsomapTableModel::data(const QModelIndex& index, int role) const {
    if (!hasIndex(index.row(), index.column()) || (role != Qt::DisplayRole && role != Qt::EditRole))
        return {};
    return m_tables->cell(m_table, index.row(), index.column());
}

bool IsomapTableModel::setData(const QModelIndex& index, const QVariant& value, int role) {
    if (!m_editable || !hasIndex(index.row(), index.column()) || role != Qt::EditRole)
        return false;
    m_tables->setCell(m_table, index.row(), index.column(), value.toString());
    emit dataChanged(index, index);
    return true;
}

QVariant IsomapTableModel::headerData(int section, Qt::Orientation orientation, int role) const {
    // Indexed by the table's value. Shorter rows end in null pointers, so a table must not have
    // more columns than titles here.
    static constexpr const char* kTitles[IsomapTables::TableCount][5] = {
        {QT_TR_NOOP("Node"), QT_TR_NOOP("Nodes")},
        {QT_TR_NOOP("Name"), QT_TR_NOOP("X"), QT_TR_NOOP("Y")},
        {QT_TR_NOOP("Node1"), QT_TR_NOOP("Node2"), QT_TR_NOOP("Type"), QT_TR_NOOP("Weight"), QT_TR_NOOP("Path")},
    };
    if (role != Qt::DisplayRole)
        return {};
    if (orientation == Qt::Horizontal)
        return section >= 0 && section < columnCount() ? tr(kTitles[m_table][section]) : QVariant();
    // Edges and crossroads name a node by this number.
    return m_table == IsomapTables::Nodes ? section : section + 1;
}

Qt::ItemFlags IsomapTableModel::flags(const QModelIndex& index) const {
    return QAbstractTableModel::flags(index).setFlag(Qt::ItemIsEditable, m_editable);
}

} // namespace tessarine::level
