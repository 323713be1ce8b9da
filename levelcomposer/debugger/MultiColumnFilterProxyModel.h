#pragma once

#include <QMap>
#include <QSortFilterProxyModel>

namespace tessarine::level {

/// Shows the rows that hold, in each filtered column, that column's text in any letter case.
class MultiColumnFilterProxyModel : public QSortFilterProxyModel {
public:
    using QSortFilterProxyModel::QSortFilterProxyModel;

    /// An empty text lets everything through.
    void setColumnFilter(int column, const QString& text) {
        m_filters.insert(column, text);
        invalidateFilter();
    }
    [[nodiscard]] QString columnFilter(int column) const { return m_filters.value(column); }

protected:
    [[nodiscard]] bool filterAcceptsRow(int row, const QModelIndex& parent) const override {
        for (auto filter = m_filters.cbegin(); filter != m_filters.cend(); ++filter) {
            const QString cell = sourceModel()->index(row, filter.key(), parent).data().toString();
            if (!filter->isEmpty() && !cell.contains(*filter, Qt::CaseInsensitive))
                return false;
        }
        return true;
    }

private:
    QMap<int, QString> m_filters;
};

} // namespace tessarine::level
