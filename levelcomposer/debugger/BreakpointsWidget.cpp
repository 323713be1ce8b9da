/*
 * Shows breakpoints as table rows with a tick box each, and keeps the Viewer in step with the
 * ticked ones through the DebugServer. A tick or its removal by the user is sent at once, and all
 * ticked rows are sent together when a Viewer reports ready. Editing or removing a row first
 * switches it off, so that the Viewer is told to drop the values it knows. A hit selects the row
 * and enables Continue, which is disabled again once the game goes on.
 */
#include "levelcomposer/debugger/BreakpointsWidget.h"

#include "common/ui/Icons.h"
#include "common/ui/TextRoom.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QGridLayout>
#include <QHeaderView>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QStyledItemDelegate>
#include <QTableWidget>

namespace tessarine::level {

namespace {

// The header labels are given in this order, and ColumnCount has to stay last because it sets the
// table's width.
enum Column { Enabled, ObjectId, State, Parameter, ColumnCount };

/// Tells when the user begins to edit a row, be it by mouse or by keyboard.
class EditNotice : public QStyledItemDelegate {
public:
    EditNotice(QObject* parent, std::function<void(int row)> notify)
        : QStyledItemDelegate(parent), m_notify(std::move(notify)) {}

    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& cell) const override {
        // The notice comes before the editor exists, so the cells still hold the old values when
        // the receiver reads them.
        m_notify(cell.row());
        return QStyledItemDelegate::createEditor(parent, option, cell);
    }

private:
    std::function<void(int)> m_notify;
};

QPushButton* createButton(const char* name, const QString& iconName, const QString& text, const QString& tip) {
    auto* button = new QPushButton(icon(iconName), text);
    button->setObjectName(name);
    button->setToolTip(tip);
    return button;
}

} // namespace

BreakpointsWidget::BreakpointsWidget(DebugServer& server, QWidget* parent)
    : QWidget(parent), m_server(server), m_table(new QTableWidget(0, ColumnCount)) {
    m_table->setObjectName("breakpointTable");
    m_table->setHorizontalHeaderLabels({tr("Enabled"), tr("Object ID"), tr("State"), tr("Parameter")});
    m_table->horizontalHeaderItem(Parameter)->setToolTip(
        tr("Stops only while the object has this parameter, or while it has this value, as in \"val=3\"."));
    m_table->horizontalHeader()->setHighlightSections(false);
    m_table->horizontalHeader()->setStretchLastSection(true);
    m_table->verticalHeader()->hide();
    setCompactRows(*m_table);
    m_table->setSelectionMode(QAbstractItemView::SingleSelection);
    m_table->setSelectionBehavior(QAbstractItemView::SelectRows);
    m_table->setTextElideMode(Qt::ElideMiddle);
    auto* log = new QPlainTextEdit;
    log->setReadOnly(true);
    QPushButton* add = createButton("addBreakpointButton", "add", {}, tr("Add a breakpoint"));
    QPushButton* remove = createButton("removeBreakpointButton", "remove", {}, tr("Remove the breakpoint"));
    QPushButton* resume = createButton("continueDebugging", "play", tr("Continue"), tr("Let the stopped game go on"));
    // There is nothing to continue until a breakpoint has been hit.
    resume->setEnabled(false);

    auto* buttons = new QHBoxLayout;
    buttons->addWidget(add);
    buttons->addWidget(remove);
    buttons->addStretch();
    buttons->addWidget(resume);
    auto* layout = new QGridLayout(this);
    layout->addWidget(m_table, 0, 0);
    layout->addWidget(log, 0, 1);
    layout->addLayout(buttons, 1, 0, 1, 2);
    layout->setColumnStretch(0, 2);
    layout->setColumnStretch(1, 1);

    // A default Breakpoint has the object id -1, so the new row shows that until the user types
    // another.
    connect(add, &QPushButton::clicked, this, [this] { addBreakpoint({}); });
    connect(remove, &QPushButton::clicked, this, &BreakpointsWidget::removeSelected);
    // The Viewer would keep the breakpoint as it was.
    m_table->setItemDelegate(new EditNotice(this, [this](int row) { switchOff(row); }));
    // Switched off right after sending, so one stop is answered by one click.
    connect(resume, &QPushButton::clicked, this, [this, resume] {
        m_server.sendContinueDebugging();
        resume->setEnabled(false);
    });
    connect(&server, &DebugServer::appendToLog, log, &QPlainTextEdit::appendPlainText);
    // The game may also go on without the button having been pressed, and then it has to be
    // disabled as well.
    connect(&server, &DebugServer::notifyContinueExecution, resume, [resume] { resume->setEnabled(false); });
    connect(&server, &DebugServer::viewerReady, this, &BreakpointsWidget::sendTicked);
    // Continue is enabled even if no row has this id, for instance after the row was removed,
    // because the game is stopped all the same.
    connect(&server, &DebugServer::notifyBreakpointHit, this, [this, resume](int id) {
        selectRowOf(id);
        resume->setEnabled(true);
    });
}

void BreakpointsWidget::addBreakpoint(const Breakpoint& breakpoint) {
    const int row = m_table->rowCount();
    m_table->insertRow(row);
    auto* id = new QTableWidgetItem(QString::number(breakpoint.objectId));
    m_table->setItem(row, ObjectId, id);
    m_table->setItem(row, State, new QTableWidgetItem(breakpoint.state));
    m_table->setItem(row, Parameter, new QTableWidgetItem(breakpoint.param));
    auto* box = new QCheckBox;
    m_table->setCellWidget(row, Enabled, box);
    // The lambda keeps the id item and not the row number, since rows move up when one above is
    // removed: after row 0 goes, the box made for row 2 must read row 1. It listens to clicked,
    // which setChecked does not emit, so only a user's click or click() sends anything.
    connect(box, &QCheckBox::clicked, this,
            [this, id](bool checked) { m_server.sendEnableBreakpoint(checked, breakpointAt(id->row())); });
}

void BreakpointsWidget::disableAllBreakpoints() {
    // setChecked keeps this silent towards the server; click() would send a message for each
    // ticked row.
    for (int row = 0; row < m_table->rowCount(); ++row)
        checkBoxAt(row).setChecked(false);
}

QCheckBox& BreakpointsWidget::checkBoxAt(int row) const {
    // Holds because addBreakpoint puts a check box into this cell of each row. The row must exist,
    // or the null widget would be dereferenced.
    return *static_cast<QCheckBox*>(m_table->cellWidget(row, Enabled));
}

// Reads the cells as they are at this moment, so a caller who needs the old values must ask before
// the edit or the removal.
Breakpoint BreakpointsWidget::breakpointAt(int row) const {
    return {m_table->item(row, ObjectId)->text().toInt(), m_table->item(row, State)->text(),
            m_table->item(row, Parameter)->text()};
}

// The ticks outlast a connection, so a Viewer that becomes ready gets the breakpoints that are
// ticked in the table.
void BreakpointsWidget::sendTicked() {
    QList<Breakpoint> ticked;
    for (int row = 0; row < m_table->rowCount(); ++row) {
        if (checkBoxAt(row).isChecked())
            ticked << breakpointAt(row);
    }
    if (!ticked.isEmpty())
        m_server.sendBreakpoints(ticked);
}

void BreakpointsWidget::switchOff(int row) {
    // click() both clears the tick and emits clicked, which sends the message to disable. The test
    // is needed because a click on an unticked box would tick it.
    if (checkBoxAt(row).isChecked())
        checkBoxAt(row).click();
}

void BreakpointsWidget::removeSelected() {
    const QList<QTableWidgetItem*> selected = m_table->selectedItems();
    if (selected.isEmpty())
        return;
    // Rows are selected whole and one at a time, so any selected item gives the row.
    const int row = selected.first()->row();
    // Has to come before the removal: it reads the row's cells to tell the Viewer which breakpoint
    // to drop.
    switchOff(row);
    m_table->removeRow(row);
}

void BreakpointsWidget::selectRowOf(int objectId) {
    for (int row = 0; row < m_table->rowCount(); ++row) {
        bool isNumber = false;
        // Without isNumber, a cell with text such as "abc" would read as 0 and match object 0. The
        // first matching row is selected; if there is none, the selection stays.
        if (m_table->item(row, ObjectId)->text().toInt(&isNumber) == objectId && isNumber)
            return m_table->selectRow(row);
    }
}

} // namespace tessarine::level
