/*
 * Shows the three tables of an isometric map on tabs and carries out the commands of the dialog's
 * buttons on them. The models and this page work on the same IsomapTables, which the caller owns
 * and must keep alive as long as the page. Changes of rows go through reshape(), edits of a cell
 * come from the models, and both end in the signal edited().
 */
#include "levelcomposer/editors/isomap/ObjectIsomapPageWidget.h"

#include "common/ui/Controls.h"
#include "levelcomposer/editors/isomap/IsomapTableModel.h"

#include <QHeaderView>
#include <QTabWidget>
#include <QTableView>

namespace tessarine::level {

using Table = IsomapTables::Table;

ObjectIsomapPageWidget::ObjectIsomapPageWidget(const Binding& binding, IsomapTables& tables)
    : EditorPage(binding), m_tables(tables), m_tabs(named<QTabWidget>("tabWidget")) {
    setObjectName("ObjectIsomapPageWidget");
    // The tabs must stand in the order of the enum's values, because currentTable() casts the
    // tab's index to a Table and showCell() uses a Table as the index.
    const std::tuple<Table, const char*, QString> tabs[] = {{Table::Crossroads, "tableWidget", tr("Crossroads")},
                                                            {Table::Nodes, "tableWidgetNodes", tr("Nodes")},
                                                            {Table::Edges, "tableWidgetEdges", tr("Edges")}};
    for (const auto& [table, name, title] : tabs) {
        m_models[table] = new IsomapTableModel(tables, table, isEditable(), this);
        connect(m_models[table], &IsomapTableModel::dataChanged, this, &ObjectIsomapPageWidget::edited);
        QTableView* view = m_views[table] = named<QTableView>(name);
        view->setModel(m_models[table]);
        view->setSelectionMode(QAbstractItemView::SingleSelection);
        view->horizontalHeader()->setStretchLastSection(true);
        m_tabs->addTab(view, title);
    }
    m_views[Table::Crossroads]->horizontalHeader()->hide();
    m_views[Table::Edges]->setSelectionBehavior(QAbstractItemView::SelectRows);
    setLayout(column({m_tabs}));
    layout()->setContentsMargins({});
    connect(m_tabs, &QTabWidget::currentChanged, this, &ObjectIsomapPageWidget::currentTabIndex);
}

void ObjectIsomapPageWidget::release() {
    EditorPage::release();
    for (IsomapTableModel* model : m_models)
        model->release();
}

Table ObjectIsomapPageWidget::currentTable() const {
    return static_cast<Table>(m_tabs->currentIndex());
}

int ObjectIsomapPageWidget::currentRow() const {
    return m_views[currentTable()]->currentIndex().row();
}

void ObjectIsomapPageWidget::showCell(Table table, int row, int column) {
    m_tabs->setCurrentIndex(table);
    m_views[table]->setCurrentIndex(m_models[table]->index(row, column));
    m_views[table]->setFocus();
}

// The calls are nested so that the change runs only inside the reshape() of all three models.
void ObjectIsomapPageWidget::reshape(const std::function<void()>& change) {
    // A node takes rows of the other two tables along.
    m_models[Table::Crossroads]->reshape(
        [&] { m_models[Table::Nodes]->reshape([&] { m_models[Table::Edges]->reshape(change); }); });
    emit edited();
}

void ObjectIsomapPageWidget::addProperty() {
    const Table table = currentTable();
    int added = currentRow();
    // The current row goes in, -1 if there is none, and the row of the new entry comes out.
    reshape([&] { added = m_tables.addRow(table, added); });
    showCell(table, added, 0);
}

void ObjectIsomapPageWidget::deleteProperty() {
    const Table table = currentTable();
    const int row = currentRow();
    // isEditable() is asked after the question, so that what counts is the state at the time of
    // the answer.
    if (row < 0 || !confirmsDeletion(m_models[table]->index(row, 0).data().toString()) || !isEditable())
        return;
    reshape([&] { m_tables.deleteRows(table, row, 1); });
    // The row that moved up becomes current, or else the last one: after row 4 of 5 is deleted,
    // min(4, 3) gives 3. An emptied table gives -1.
    showCell(table, std::min(row, m_tables.rowCount(table) - 1), 0);
}

void ObjectIsomapPageWidget::deleteAllProperties() {
    if (m_tables.rowCount(currentTable()) == 0 || !confirmsDeletion(m_tabs->tabText(currentTable())) || !isEditable())
        return;
    reshape([this] { m_tables.deleteRows(currentTable(), 0, m_tables.rowCount(currentTable())); });
}

} // namespace tessarine::level
