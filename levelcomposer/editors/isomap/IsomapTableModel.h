#pragma once

#include "levelcomposer/editors/core/IsomapTables.h"

#include <QAbstractTableModel>

namespace tessarine::level {

/// Shows one of the tables of an isometric map to a view.
class IsomapTableModel : public QAbstractTableModel {
    Q_OBJECT

public:
    IsomapTableModel(IsomapTables& tables, IsomapTables::Table table, bool editable, QObject* parent);

    /// Runs a change of the rows.
    void reshape(const std::function<void()>& change);
    /// Leaves the model empty for good.
    void release();

    [[nodiscard]] int rowCount(const QModelIndex& parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex& parent = {}) const override;
    [[nodiscard]] QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex& index) const override;

private:
    IsomapTables* m_tables;
    IsomapTables::Table m_table;
    bool m_editable;
};

} // namespace tessarine::level
