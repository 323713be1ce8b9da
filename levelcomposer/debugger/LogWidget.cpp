/*
 * Shows log lines in a table and filters them by column. Lines come from the debug server's signal
 * through addLine or from a chosen file through openFile, and both end in appendRow, which fills
 * m_rows. The view sits on m_filter, a proxy over m_rows, so hiding a row leaves the stored line
 * alone. One edit field serves all columns: chooseFilterColumn points it at a column and loads
 * that column's filter, and applyFilter writes the text back to the proxy and into the column's
 * header.
 */
#include "levelcomposer/debugger/LogWidget.h"

#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/MessageBoxPrompts.h"
#include "common/ui/TextRoom.h"
#include "levelcomposer/debugger/MultiColumnFilterProxyModel.h"

#include <QBoxLayout>
#include <QFileDialog>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QStandardItemModel>
#include <QTableView>
#include <QToolButton>

namespace tessarine::level {

namespace {

// These are the column numbers of the model, so the header labels and the cells given to appendRow
// must keep this order.
enum Column { LevelColumn, TimeColumn, ChannelColumn, FunctionColumn, TextColumn };
/// The levels as the Viewer numbers them.
enum Level { Info = 1, Debug = 2, Warning = 4, Error = 8 };

/// The date, the time and two more words.
constexpr int kWordsBeforeMessage = 4;

// Gives an empty text for a number that is not exactly one of the four levels, for example 3.
QString levelLetter(int level) {
    static const QMap<int, QString> letters{{Info, "I"}, {Debug, "D"}, {Warning, "W"}, {Error, "E"}};
    return letters.value(level);
}

// The cells fill the columns from the left. The model takes ownership of the items.
void appendRow(QStandardItemModel& rows, const QStringList& cells) {
    QList<QStandardItem*> items;
    for (const QString& cell : cells)
        items << new QStandardItem(cell);
    rows.appendRow(items);
}

} // namespace

LogWidget::LogWidget(const DebugServer& server, QWidget* parent)
    : QWidget(parent), m_rows(new QStandardItemModel(this)), m_filter(new MultiColumnFilterProxyModel(this)),
      m_columnName(new QLabel), m_filterEdit(new QLineEdit) {
    // The second line of a header shows the column's filter.
    m_rows->setHorizontalHeaderLabels({"Level\n", "Time\n", "Channel\n", "Function\n", "Text\n"});
    // The proxy hides rows but keeps the columns, so a column number from the view also holds for
    // m_rows.
    m_filter->setSourceModel(m_rows);
    auto* view = new QTableView;
    view->setModel(m_filter);
    view->setShowGrid(false);
    view->setEditTriggers(QAbstractItemView::NoEditTriggers);
    view->horizontalHeader()->setStretchLastSection(true);
    view->verticalHeader()->hide();
    setCompactRows(*view);
    view->resizeColumnToContents(LevelColumn);
    view->setColumnWidth(TimeColumn, fontMetrics().horizontalAdvance(" 0000-00-00 00:00:00.000 "));
    m_filterEdit->setPlaceholderText(tr("Type to filter..."));
    auto* clear = new QToolButton;
    clear->setText(tr("Clear log"));
    auto* open = new QToolButton;
    open->setText("...");
    open->setToolTip(tr("Open log file"));

    auto* tools = new QHBoxLayout;
    for (QWidget* tool : std::initializer_list<QWidget*>{m_columnName, new QLabel("="), m_filterEdit, clear, open})
        tools->addWidget(tool);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(tools);
    layout->addWidget(view);

    connect(&server, &DebugServer::logMessageReceived, this, &LogWidget::addLine);
    connect(view->selectionModel(), &QItemSelectionModel::currentColumnChanged, this,
            [this](const QModelIndex& current) { chooseFilterColumn(current.column()); });
    // A filter that hides every row leaves no cell to choose its column by.
    connect(view->horizontalHeader(), &QHeaderView::sectionClicked, this, &LogWidget::chooseFilterColumn);
    // Comes on Enter or when the field loses the focus, so the rows are not filtered anew for each
    // letter.
    connect(m_filterEdit, &QLineEdit::editingFinished, this, &LogWidget::applyFilter);
    // Dropping the rows, rather than clearing the model, keeps the headers and the filters they
    // show.
    connect(clear, &QToolButton::clicked, this, [this] { m_rows->setRowCount(0); });
    connect(open, &QToolButton::clicked, this, &LogWidget::openFile);
    // Comes last because it reads a header label and fills the label and the edit field.
    chooseFilterColumn(TextColumn);
}

// Splits the text at its blanks. "D T: x y Hello you" gives the time "D T", without the last
// character of the second word, and the text "Hello you". A text without a blank leaves both cells
// empty.
void LogWidget::addLine(const ViewerLogEntry& entry) {
    QString time = entry.text.contains(' ') ? entry.text.section(' ', 0, 1) : QString();
    time.chop(1);
    appendRow(*m_rows, {levelLetter(entry.level), time, entry.channel, entry.function,
                        entry.text.section(' ', kWordsBeforeMessage)});
}

// Cuts off the filter in the second line: "Text\n(abc)" gives "Text".
QString LogWidget::columnName(int column) const {
    return m_rows->horizontalHeaderItem(column)->text().section('\n', 0, 0);
}

// The column is negative when the view has no current cell; the last chosen column then stays.
void LogWidget::chooseFilterColumn(int column) {
    if (column < 0)
        return;
    m_filterColumn = column;
    m_columnName->setText(columnName(column));
    m_filterEdit->setText(m_filter->columnFilter(column));
}

// Builds the header from the bare column name, so a new filter replaces the old one there. An
// empty text keeps the line break, and with it the height of the header.
void LogWidget::applyFilter() {
    const int column = m_filterColumn;
    const QString text = m_filterEdit->text();
    m_rows->horizontalHeaderItem(column)->setText(columnName(column) + '\n' +
                                                  (text.isEmpty() ? text : '(' + text + ')'));
    m_filter->setColumnFilter(column, text);
}

// Adds the lines of the file below those already shown. The file's name goes into the channel
// column, so a filter there can tell its lines from others.
void LogWidget::openFile() {
    const QString path = QFileDialog::getOpenFileName(this, tr("Open log file"), {}, tr("Log files (*.txt *.log)"));
    if (path.isEmpty())
        return;
    const Result<QByteArray> file = readFile(path);
    if (!file)
        return MessageBoxPrompts(this).warn(tr("Error"), reasonOf(file));
    for (QByteArray& line : file->split('\n')) {
        // The Viewer itself writes some lines in an old encoding.
        if (!line.replace('\r', "").isEmpty())
            appendRow(*m_rows, {{}, {}, QFileInfo(path).fileName(), {}, oldText(line)});
    }
}

} // namespace tessarine::level
