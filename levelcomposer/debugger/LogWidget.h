#pragma once

#include "levelcomposer/debugger/DebugServer.h"

#include <QWidget>

class QLabel;
class QLineEdit;
class QStandardItemModel;

namespace tessarine::level {

class MultiColumnFilterProxyModel;

/// The log of a Viewer under the debugger, as a table with a filter for each column.
class LogWidget : public QWidget {
    Q_OBJECT

public:
    explicit LogWidget(const DebugServer& server, QWidget* parent = nullptr);

private:
    void addLine(const ViewerLogEntry& entry);
    void chooseFilterColumn(int column);
    void applyFilter();
    void openFile();
    [[nodiscard]] QString columnName(int column) const;

    QStandardItemModel* m_rows;
    MultiColumnFilterProxyModel* m_filter;
    QLabel* m_columnName;
    QLineEdit* m_filterEdit;
    int m_filterColumn = -1;
};

} // namespace tessarine::level
