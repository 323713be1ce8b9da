/*
 * Lets the user edit a list of utilities in a table, by typing, by browsing for a file or by
 * adding an installed plugin. The table items are the only place where the entries live: the
 * constructor fills them, the buttons change them, and utilities() reads them back.
 */
#include "levelcomposer/dialogs/options/editor/UtilitiesTable.h"

#include "common/environment/Folders.h"
#include "levelcomposer/dialogs/options/FormFields.h"

#include <QFileDialog>
#include <QHeaderView>
#include <QPushButton>
#include <QTableWidget>

namespace tessarine::level {

namespace {

// The values are column indexes and have to match the order of the header labels; ColumnCount
// stays last to give their number.
enum Column { Name, Path, Browse, ColumnCount };

/// The entries of "plugins/config.ini" whose files exist.
std::vector<EditorUtility> installedPlugins() {
    const QSettings list(systemDir() + "plugins/config.ini", QSettings::IniFormat);
    std::vector<EditorUtility> plugins;
    for (const QString& entry : list.childGroups()) {
        // A relative path is taken from the program folder.
        const QString path = QDir(programFolder()).absoluteFilePath(list.value(entry + "/path").toString());
        if (QFileInfo::exists(path))
            plugins.push_back({list.value(entry + "/name").toString(), path});
    }
    return plugins;
}

} // namespace

UtilitiesTable::UtilitiesTable(const std::vector<EditorUtility>& utilities)
    : m_table(named(new QTableWidget(0, ColumnCount), "utilitiesTable")) {
    m_table->setHorizontalHeaderLabels({tr("Name"), tr("Path"), tr("Browse")});
    m_table->horizontalHeader()->setSectionResizeMode(Path, QHeaderView::Stretch);
    m_table->horizontalHeader()->setSectionResizeMode(Browse, QHeaderView::ResizeToContents);
    m_table->verticalHeader()->hide();
    m_table->setSelectionBehavior(QAbstractItemView::SelectRows);
    m_table->setShowGrid(false);
    for (const EditorUtility& utility : utilities)
        addUtilityRow(utility);

    const std::vector<EditorUtility> plugins = installedPlugins();
    auto* pluginNames = new QComboBox;
    for (const EditorUtility& plugin : plugins)
        pluginNames->addItem(plugin.name);
    auto* addPlugin = named(new QPushButton(tr("add plugin")), "pluginsButton");
    // With no plugins the combo box's index is -1, which at() would answer with an exception, so
    // the button must stay disabled. Otherwise the index fits `plugins`, as both have the same
    // order.
    addPlugin->setEnabled(!plugins.empty());
    pluginNames->setEnabled(!plugins.empty());
    connect(addPlugin, &QPushButton::clicked, this,
            [=, this] { addUtilityRow(plugins.at(pluginNames->currentIndex())); });

    QWidget* tools = row({toolButton("addUtilityButton", "add", tr("Add utility"), [this] { addUtilityRow({}); }),
                          toolButton("removeUtilityButton", "remove", tr("Remove utility"),
                                     [this] { m_table->removeRow(m_table->currentRow()); }),
                          nullptr, pluginNames, addPlugin});
    setLayout(boxOf(QBoxLayout::TopToBottom, {tools, m_table}));
    layout()->setContentsMargins({});
}

void UtilitiesTable::addUtilityRow(const EditorUtility& utility) {
    const int index = m_table->rowCount();
    m_table->insertRow(index);
    // An entry without a name is called after its file, up to the first dot: "pack.tar.gz" gives
    // "pack".
    auto* name = new QTableWidgetItem(utility.name.isEmpty() ? QFileInfo(utility.path).baseName() : utility.name);
    m_table->setItem(index, Name, name);
    m_table->setItem(index, Path, new QTableWidgetItem(utility.path));
    // Holds the item and not the index, because rows move up when one above is removed. After row
    // 0 goes, the button made for row 2 finds row 1.
    m_table->setCellWidget(index, Browse, toolButton("browse", {}, "...", [this, name] { browse(name->row()); }));
}

// Opens in the folder of the present file, or in the program folder if that file does not exist.
// Cancelling changes nothing.
void UtilitiesTable::browse(int row) {
    const QFileInfo present(m_table->item(row, Path)->text());
#ifdef Q_OS_WIN
    const QString filter = tr("Executable files (*.exe *.bat *.vbs *.py *.pyw)");
#else
    const QString filter = tr("Executable files (*)");
#endif
    const QString chosen = QFileDialog::getOpenFileName(this, tr("Open utility"),
                                                        present.exists() ? present.path() : programFolder(), filter);
    if (chosen.isEmpty())
        return;
    // Replaces a typed name too. The text is set on the existing item, since the row's browse
    // button keeps a pointer to it.
    m_table->item(row, Name)->setText(QFileInfo(chosen).baseName());
    m_table->item(row, Path)->setText(chosen);
}

// Returns the rows in table order, including those left blank. addUtilityRow() gives each row both
// items, so neither is null here.
std::vector<EditorUtility> UtilitiesTable::utilities() const {
    std::vector<EditorUtility> rows;
    for (int i = 0; i < m_table->rowCount(); ++i)
        rows.push_back({m_table->item(i, Name)->text(), m_table->item(i, Path)->text()});
    return rows;
}

} // namespace tessarine::level
