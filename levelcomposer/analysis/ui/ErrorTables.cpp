/*
 * Fills one table with the duplicate ids of the current layout and another with its lost scenes,
 * and shows only the tabs that have rows. Everything is rebuilt in updateTables, which runs when
 * the current layout changes, when the structure is reread and after each repair. The constructor
 * fills nothing, so the widget stays hidden until the first update finds a row.
 */
#include "levelcomposer/analysis/ui/ErrorTables.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QHeaderView>

namespace tessarine::level {
namespace {

// Both tables share these columns. The duplicates stop after NameColumn and so have three, while
// the lost scenes use all five. The header labels must keep this order.
enum Column { LayoutColumn, IdColumn, NameColumn, SaveColumn, DeleteColumn };

constexpr int kGreatestHeight = 180;

QTableWidget* createTable(const char* name, int columns) {
    auto* table = named<QTableWidget>(name, 0, columns);
    table->setEditTriggers(QAbstractItemView::NoEditTriggers);
    table->horizontalHeader()->setSectionResizeMode(LayoutColumn, QHeaderView::ResizeToContents);
    table->horizontalHeader()->setSectionResizeMode(NameColumn, QHeaderView::Stretch);
    return table;
}

// Has the signature of Repair, so it can stand in for deleteLostScenes behind a button. When the
// user declines, the project is left as it was.
void deleteIfConfirmed(Project& project, const LostScenes& scenes) {
    if (project.prompts().confirm(message(Message::Deletion), message(Message::ConfirmDeleteFromProject)))
        deleteLostScenes(project, scenes);
}

/// Gives the new row.
int addRow(QTableWidget& table, const QString& layoutName, int id, const QString& name) {
    const int row = table.rowCount();
    table.insertRow(row);
    table.setItem(row, LayoutColumn, new QTableWidgetItem(layoutName));
    table.setItem(row, IdColumn, new QTableWidgetItem(QString::number(id)));
    table.setItem(row, NameColumn, new QTableWidgetItem(name));
    return row;
}

} // namespace

ErrorTables::ErrorTables(Project& project)
    : m_project(project), m_duplicates(createTable("doubleIDTableWidget", NameColumn + 1)),
      m_lostScenes(createTable("lostSceneIDsTableWidget", DeleteColumn + 1)) {
    setObjectName("errorsTabWidget");
    setMaximumHeight(kGreatestHeight);
    m_texts.addTab(*this, m_duplicates, QT_TR_NOOP("Duplicate IDs"));
    m_texts.addTab(*this, m_lostScenes, QT_TR_NOOP("Lost scene IDs"));
    m_texts.add([this] {
        m_duplicates->setHorizontalHeaderLabels({tr("Layout"), tr("Id"), tr("Name")});
        m_lostScenes->setHorizontalHeaderLabels({tr("Layout"), tr("SceneID"), tr("Name"), tr("Save"), tr("Delete")});
    });
    hide();

    // A double-click on the name gives the name. One on the layout or the id gives the id of that
    // row.
    connect(m_duplicates, &QTableWidget::itemDoubleClicked, this, [this](const QTableWidgetItem* cell) {
        if (cell->column() == NameColumn)
            emit nameChosen(cell->text());
        else
            emit idChosen(m_duplicates->item(cell->row(), IdColumn)->text());
    });
    connect(&project.document(), &ProjectDocument::currentLayoutChanged, this, &ErrorTables::updateTables);
    connect(&project.storage().context(), &StorageContext::structureReread, this, &ErrorTables::updateTables);
}

void ErrorTables::updateTables() {
    const QString layoutName = m_project.storage().getCurrentLayoutName();
    // Dropping the rows also removes their items and buttons. Without this, addRow would append
    // the new rows to the old ones.
    m_duplicates->setRowCount(0);
    for (const NamedId& duplicate : m_project.storage().getDuplicateIds(layoutName))
        addRow(*m_duplicates, layoutName, duplicate.id, duplicate.name);

    m_lostScenes->setRowCount(0);
    for (const QPointer<Scene>& scene : lostScenesOf(m_project)) {
        const int row = addRow(*m_lostScenes, layoutName, scene->id(), scene->getName());
        m_lostScenes->setCellWidget(row, SaveColumn, createRepairButton(tr("Save"), saveLostScenes, scene));
        m_lostScenes->setCellWidget(row, DeleteColumn, createRepairButton(tr("Delete"), deleteIfConfirmed, scene));
    }

    for (QTableWidget* table : {m_duplicates, m_lostScenes})
        setTabVisible(indexOf(table), table->rowCount() > 0);
    // The current tab may just have been hidden. Duplicates take precedence; when both tables are
    // empty the choice does not matter, because the whole widget is hidden below.
    if (!isTabVisible(currentIndex()))
        setCurrentWidget(m_duplicates->rowCount() > 0 ? m_duplicates : m_lostScenes);
    setVisible(m_duplicates->rowCount() + m_lostScenes->rowCount() > 0);
}

// The button keeps a guarded pointer, which turns null if the scene is destroyed before the click.
QWidget* ErrorTables::createRepairButton(const QString& text, Repair repair, const QPointer<Scene>& scene) {
    auto* button = new QToolButton;
    button->setText(text);
    // Queued, because the repair takes the button's row away.
    connect(
        button, &QToolButton::clicked, this,
        [this, repair, scene] {
            repair(m_project, {scene});
            updateTables();
        },
        Qt::QueuedConnection);
    return button;
}

} // namespace tessarine::level
