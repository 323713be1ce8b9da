/*
 * Turns the text of a switch's cases into a table and back. load splits the text into rows of a
 * value and a state, addCase builds the two editors of a row, and cases joins the rows again in
 * their order. The order matters because the first match is taken. Commas and colons separate the
 * stored parts, so the editors refuse them as input.
 */
#include "levelcomposer/properties/states/SwitchCaseDialog.h"

#include "common/ui/Icons.h"
#include "common/ui/TextRoom.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRegularExpressionValidator>
#include <QTableWidget>

namespace tessarine::level {

namespace {

constexpr int kLetters = 56;
constexpr int kHeight = 320;
constexpr int kValueColumn = 0;
constexpr int kStateColumn = 1;

} // namespace

SwitchCaseDialog::SwitchCaseDialog(QWidget* parent) : QDialog(parent), m_table(new QTableWidget(0, 2)) {
    setWindowTitle(tr("Cases"));
    resize(widthOfLetters(*this, kLetters), kHeight);
    m_table->setHorizontalHeaderLabels({tr("When the value is"), tr("Go to state")});
    m_table->horizontalHeader()->setSectionResizeMode(kValueColumn, QHeaderView::Stretch);
    m_table->horizontalHeader()->setSectionResizeMode(kStateColumn, QHeaderView::ResizeToContents);
    m_table->verticalHeader()->setSectionResizeMode(QHeaderView::ResizeToContents);
    m_table->setSelectionMode(QAbstractItemView::SingleSelection);

    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    // A button with this role neither accepts nor rejects the dialog, so it stays open while rows
    // are added and removed.
    QPushButton* add = buttons->addButton(tr("Add"), QDialogButtonBox::ResetRole);
    QPushButton* remove = buttons->addButton(tr("Remove"), QDialogButtonBox::ResetRole);
    add->setIcon(icon("add"));
    remove->setIcon(icon("remove"));
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("The first case that matches is taken.")));
    layout->addWidget(m_table);
    layout->addWidget(buttons);

    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(add, &QPushButton::clicked, this, [this] { addCase({}, {}); });
    // With no current row the index is -1, and removeRow does nothing.
    connect(remove, &QPushButton::clicked, this, [this] { m_table->removeRow(m_table->currentRow()); });
}

void SwitchCaseDialog::load(const QString& cases, const QStringList& stateNames) {
    m_stateNames = stateNames;
    m_table->setRowCount(0);
    // For "1:idle,2:run" this adds the rows 1, idle and 2, run. Only the first colon of an entry
    // separates, and an entry without one becomes a value with an empty state.
    for (const QString& entry : cases.split(',', Qt::SkipEmptyParts))
        addCase(entry.section(':', 0, 0), entry.section(':', 1));
    // An empty text still offers a row to fill in; if it is left blank, cases drops it.
    if (m_table->rowCount() == 0)
        addCase({}, {});
}

void SwitchCaseDialog::addCase(const QString& value, const QString& state) {
    auto* valueEditor = new QLineEdit(value);
    auto* stateEditor = new QComboBox;
    stateEditor->setEditable(true);
    // Completion would make it hard to type a name that is the start of another.
    stateEditor->setCompleter(nullptr);
    // Adding items to an empty combo box selects the first one and shows its name, so the text is
    // set afterwards. It may be a name that is not in the list.
    stateEditor->addItems(m_stateNames);
    stateEditor->setEditText(state);
    // The two separators of the stored text.
    auto* plain = new QRegularExpressionValidator(QRegularExpression("[^,:]*"), valueEditor);
    // Both editors share the validator, which belongs to the value editor; they sit in the same
    // row and are removed together.
    valueEditor->setValidator(plain);
    stateEditor->setValidator(plain);

    const int row = m_table->rowCount();
    m_table->insertRow(row);
    m_table->setCellWidget(row, kValueColumn, valueEditor);
    m_table->setCellWidget(row, kStateColumn, stateEditor);
    // Makes the new row the one that Remove acts on.
    m_table->setCurrentCell(row, kValueColumn);
    // A table that is not visible yet does not do so.
    valueEditor->setFocus();
}

QString SwitchCaseDialog::cases() const {
    QStringList entries;
    for (int row = 0; row < m_table->rowCount(); ++row) {
        // The casts rely on addCase, which puts these two widget types into each row it makes.
        const QString value = static_cast<QLineEdit*>(m_table->cellWidget(row, kValueColumn))->text();
        const QString state = static_cast<QComboBox*>(m_table->cellWidget(row, kStateColumn))->currentText();
        // An empty value is kept: such a row becomes ":idle", which load reads back as the same
        // row.
        if (!state.isEmpty())
            entries << value + ':' + state;
    }
    return entries.join(',');
}

} // namespace tessarine::level
