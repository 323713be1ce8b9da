#pragma once

#include "levelcomposer/editors/EditorPage.h"
#include "levelcomposer/editors/core/IsomapTables.h"

class QTabWidget;
class QTableView;

namespace tessarine::level {

class IsomapTableModel;

/// The three tables of an isometric map, each on a tab. It edits the working copy only.
class ObjectIsomapPageWidget : public EditorPage {
    Q_OBJECT

public:
    ObjectIsomapPageWidget(const Binding& binding, IsomapTables& tables);

    void release() override;
    [[nodiscard]] IsomapTables::Table currentTable() const;
    void showCell(IsomapTables::Table table, int row, int column);

    // These act on the current table.
    void addProperty();
    void deleteProperty();
    void deleteAllProperties();

signals:
    void currentTabIndex(int index);
    void edited();

private:
    [[nodiscard]] int currentRow() const;
    void reshape(const std::function<void()>& change);

    IsomapTables& m_tables;
    QTabWidget* m_tabs;
    std::array<QTableView*, IsomapTables::TableCount> m_views{};
    std::array<IsomapTableModel*, IsomapTables::TableCount> m_models{};
};

} // namespace tessarine::level
