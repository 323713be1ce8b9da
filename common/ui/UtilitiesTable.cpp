/*
 * Edits the list of tools in a table that is itself the only store: setUtilities() fills it,
 * utilities() reads the cells back. Every row comes from addUtilityRow(), whether it is loaded,
 * added blank or taken from the plugins, and so has both its items and a button for choosing a
 * file. The other methods rely on that and use the items without a check.
 */
#include "common/ui/UtilitiesTable.h"

#include "common/environment/Programs.h"
#include "common/environment/Scripts.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"

#include <QComboBox>
#include <QFileDialog>
#include <QGridLayout>
#include <QHeaderView>
#include <QPushButton>
#include <QTableWidget>
#include <QToolButton>

namespace tessarine {

namespace {

// The last value is the number of columns, so a new column goes before it.
enum Column { Name, Path, Browse, ColumnCount };

constexpr int kColumnWidth = 150;

QToolButton* iconButton(const QString& name, const QString& iconName) {
    auto* button = new QToolButton;
    button->setObjectName(name);
    button->setIcon(icon(iconName));
    return button;
}

} // namespace

UtilitiesTable::UtilitiesTable(QWidget* parent)
    : QGroupBox(tr("Utilities"), parent), m_table(new QTableWidget(0, ColumnCount)) {
    m_table->setObjectName("utilitiesTable");
    m_table->setHorizontalHeaderLabels({tr("Name"), tr("Path"), tr("Browse")});
    m_table->setSelectionBehavior(QAbstractItemView::SelectRows);
    m_table->setShowGrid(false);
    m_table->verticalHeader()->hide();
    m_table->horizontalHeader()->setDefaultSectionSize(kColumnWidth);
    m_table->horizontalHeader()->setSectionResizeMode(Path, QHeaderView::Stretch);
    m_table->horizontalHeader()->setSectionResizeMode(Browse, QHeaderView::ResizeToContents);

    QToolButton* add = iconButton("addUtilityButton", "add");
    QToolButton* remove = iconButton("removeUtilityButton", "remove");
    auto* layout = new QGridLayout(this);
    layout->addWidget(add, 0, 0);
    layout->addWidget(remove, 0, 1);
    // The span of -1 reaches to the last column, also when offerPlugins() adds more of them.
    layout->addWidget(m_table, 1, 0, 1, -1);
    // Column 2 stays empty and takes the spare width, which keeps the two buttons at the left and
    // what offerPlugins() adds at the right.
    layout->setColumnStretch(2, 1);

    connect(add, &QToolButton::clicked, this, [this] {
        addUtilityRow({});
        // The new row is the last one. Its name cell becomes the current one, ready for typing.
        m_table->setCurrentCell(m_table->rowCount() - 1, Name);
        m_table->setFocus();
    });
    connect(remove, &QToolButton::clicked, this, [this] { removeCurrentRow(*m_table); });
}

void UtilitiesTable::setUtilities(const QList<Utility>& utilities) {
    // Removing the rows also deletes their items and buttons.
    m_table->setRowCount(0);
    for (const Utility& utility : utilities)
        addUtilityRow(utility);
}

void UtilitiesTable::offerPlugins(const QList<Utility>& plugins) {
    auto* names = new QComboBox;
    for (const Utility& plugin : plugins)
        names->addItem(plugin.name);
    auto* add = new QPushButton(tr("add plugin"));
    names->setEnabled(!plugins.isEmpty());
    add->setEnabled(!plugins.isEmpty());
    // The list is copied into the handler, which outlives this call. The box was filled in the
    // same order, so its index fits the list. With no plugins that index would be -1, but then the
    // button is disabled.
    connect(add, &QPushButton::clicked, this, [=, this] { addUtilityRow(plugins.at(names->currentIndex())); });
    // The constructor has set this grid. Each call puts a new box and button into the same two
    // cells, so one call is enough.
    auto* grid = static_cast<QGridLayout*>(layout());
    grid->addWidget(names, 0, 3);
    grid->addWidget(add, 0, 4);
}

QList<Utility> UtilitiesTable::utilities() const {
    QList<Utility> all;
    for (int row = 0; row < m_table->rowCount(); ++row)
        all << Utility{m_table->item(row, Name)->text(), m_table->item(row, Path)->text()};
    return all;
}

void UtilitiesTable::addUtilityRow(const Utility& utility) {
    const int row = m_table->rowCount();
    m_table->insertRow(row);
    auto* path = new QTableWidgetItem(utility.path);
    auto* button = new QToolButton;
    button->setText("...");
    // A tool without a name gets that of its file here, and utilities() then returns it as the
    // tool's own: "tools/pack.bat" gives "pack".
    m_table->setItem(row, Name, new QTableWidgetItem(utility.title()));
    m_table->setItem(row, Path, path);
    m_table->setCellWidget(row, Browse, button);
    // The item is kept and not the row number, which changes when a row above is removed: the
    // button made in row 3 then has to browse for row 2.
    connect(button, &QToolButton::clicked, this, [this, path] { browse(path->row()); });
}

void UtilitiesTable::browse(int row) {
    const QFileInfo present(m_table->item(row, Path)->text());
    const QString programs =
        *kProgramSuffix == '\0' ? tr("All files (*)") : tr("Executable files (*.exe *.bat *.vbs *.py *.pyw)");
    const QString chosen = QFileDialog::getOpenFileName(
        this, tr("Open utility"), present.exists() ? present.absolutePath() : programFolder(), programs);
    // The user has cancelled, and the row stays as it was.
    if (chosen.isEmpty())
        return;
    m_table->item(row, Path)->setText(chosen);
    // The new file's name replaces the present one, even if the user typed that himself.
    m_table->item(row, Name)->setText(QFileInfo(chosen).baseName());
}

} // namespace tessarine
