/*
 * Shows the session's current record as a table and writes changed cells back to it. showCurrent()
 * empties and refills the table when the session reports a change, with place() and goBackTo()
 * carrying the cursor, focus and column widths across. An edit goes through commitData() and the
 * cellChanged signal to storeCell(), which marks the session unsaved. Signals are blocked while
 * the code itself fills cells, or filling would count as editing. m_written tells whether the next
 * key goes on in the current cell's text or replaces it.
 */
#include "textcomposer/app/table/TTableWidget.h"

#include "common/formats/drag/DragPayload.h"
#include "common/ui/OpenEditor.h"
#include "common/ui/TextRoom.h"
#include "textcomposer/app/table/SpellCheckDelegate.h"
#include "textcomposer/app/table/SpellCheckItem.h"
#include "textcomposer/app/table/TextEdit.h"

#include <QCoreApplication>
#include <QDropEvent>
#include <QHeaderView>
#include <QScopedValueRollback>

namespace tessarine::texts {

namespace {

constexpr int kMinimumHeight = 260;
/// Leaves room to type in a column that is still empty.
constexpr int kMinimumColumnWidth = 90;

} // namespace

TTableWidget::TTableWidget(TextsSession& session, const QString& dictionaryConfig, QWidget* parent)
    : QTableWidget(parent), m_session(session), m_dictionaries(dictionaryConfig) {
    setObjectName("uiTableWidget");
    setMinimumHeight(kMinimumHeight);
    setAlternatingRowColors(true);
    setSelectionMode(SingleSelection);
    setDragDropMode(DropOnly);
    setHorizontalScrollMode(ScrollPerPixel);
    setItemDelegate(new SpellCheckDelegate(session, this));
    setCompactRows(*this);
    horizontalHeader()->setMinimumSectionSize(kMinimumColumnWidth);
    horizontalHeader()->setStretchLastSection(true);

    connect(this, &QTableWidget::cellChanged, this, &TTableWidget::storeCell);
    connect(&session, &TextsSession::currentChanged, this, &TTableWidget::showCurrent);
    // What is still in an open editor reaches the record on request, and the writer can go on
    // typing.
    connect(&session, &TextsSession::editsWanted, this, [this] { commitOpenEditor(*this, AfterCommit::KeepEditor); });
    showCurrent();
}

TTableWidget::Place TTableWidget::place() const {
    const auto* editor = qobject_cast<TextEdit*>(indexWidget(currentIndex()));
    Place place{m_record, currentRow(), currentColumn()};
    if (place.row >= 0 && !m_activeLanguages.empty())
        place.language = m_activeLanguages.at(place.row);
    if (editor)
        place.cursor = editor->textCursor().position();
    place.written = editor || (place.row >= 0 && currentIndex() == m_written);
    // Unlike the application's focus widget, this one is known even while the window is inactive.
    const QWidget* focus = window()->focusWidget();
    place.hadKeys = focus == this || isAncestorOf(focus);
    // The last column is left out because it stretches to fill the table.
    for (int column = 0; column + 1 < columnCount(); ++column)
        place.widths.push_back(columnWidth(column));
    return place;
}

void TTableWidget::goBackTo(const Place& place) {
    const bool isSame = place.record == m_record;
    for (int column = 0; isSame && column < std::min<int>(place.widths.size(), columnCount() - 1); ++column)
        setColumnWidth(column, place.widths[column]);
    // Rows are found again by language, since the enabled ones may have changed. Language 5 in row
    // 2 of {0, 3, 5} comes back in row 1 of {0, 5}. If a text record no longer has it, the row is
    // one past the end, where there is no cell, and the method stops.
    const auto language = std::ranges::find(m_activeLanguages, place.language);
    const int row = place.language < 0 ? place.row : static_cast<int>(language - m_activeLanguages.begin());
    QTableWidgetItem* cell = item(row, place.column);
    if (!cell)
        return;
    const bool hasKeys = isSame && place.hadKeys;
    // Marked without them, it would seem to have them.
    setCurrentItem(cell, hasKeys ? QItemSelectionModel::ClearAndSelect : QItemSelectionModel::NoUpdate);
    if (!isSame)
        return;
    if (hasKeys)
        setFocus();
    if (!place.written)
        return;
    // This must come after setCurrentItem(), whose currentChanged() clears it, and before
    // editItem(), which leads to edit(), where an unwritten cell would have its text selected.
    m_written = currentIndex();
    if (place.cursor < 0 || !cell->flags().testFlag(Qt::ItemIsEditable))
        return;
    editItem(cell);
    if (auto* editor = qobject_cast<TextEdit*>(indexWidget(currentIndex()))) {
        QTextCursor cursor = editor->textCursor();
        // The text may have become shorter meanwhile, and a position beyond its end would be
        // refused.
        cursor.setPosition(std::min<int>(place.cursor, editor->text().size()));
        editor->setTextCursor(cursor);
    }
}

bool TTableWidget::edit(const QModelIndex& index, EditTrigger trigger, QEvent* event) {
    // Tab leads to a cell without an event, by all triggers at once.
    if (!(trigger & AnyKeyPressed) || state() == EditingState)
        return QTableWidget::edit(index, trigger, event);
    // Qt would hand a key on before the text can be selected, and what an input method types not at all.
    if (!QTableWidget::edit(index, trigger, nullptr))
        return false;
    // The editor opens without the event, then the text is selected, and the key comes last, so
    // that it replaces the selection. In a cell already written in nothing is selected, and the
    // key goes in at the cursor.
    auto* editor = static_cast<TextEdit*>(indexWidget(index));
    if (index != m_written)
        editor->selectAll();
    if (event)
        QCoreApplication::sendEvent(editor, event);
    return true;
}

void TTableWidget::keyPressEvent(QKeyEvent* event) {
    // A voice is no text, but the id of a sound.
    const bool pastes = event->matches(QKeySequence::Paste) && currentColumn() != Voice;
    const bool deletes = event->key() == Qt::Key_Delete;
    if (!pastes && !deletes && event->key() != Qt::Key_Backspace)
        return QTableWidget::keyPressEvent(event);
    // Forgetting the written cell makes edit() select the whole text, so that a paste replaces it
    // and Delete empties it. Backspace keeps the mark: in a cell already written in, the editor
    // opens with the cursor at the end and nothing selected.
    if (pastes || deletes)
        m_written = QModelIndex();
    edit(currentIndex(), AnyKeyPressed, event);
}

// Clicking the cell that is already current does not reach currentChanged(), so the mark is
// cleared here too.
void TTableWidget::mousePressEvent(QMouseEvent* event) {
    // One beside the cells only ends what was typed, as Return does.
    if (indexAt(event->pos()).isValid())
        m_written = QModelIndex();
    QTableWidget::mousePressEvent(event);
}

void TTableWidget::focusInEvent(QFocusEvent* event) {
    QTableWidget::focusInEvent(event);
    if (!currentIndex().isValid())
        setCurrentCell(0, 0);
    // goBackTo() leaves the current cell unselected while the keys are elsewhere; the selection is
    // made up for here.
    selectionModel()->select(currentIndex(), QItemSelectionModel::ClearAndSelect);
}

void TTableWidget::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) {
    // This is set before the base class runs, because a hint may move on to the next cell;
    // currentChanged() then clears the mark for that one. A reverted edit counts as not written,
    // so the next key replaces the text.
    m_written = hint == QAbstractItemDelegate::RevertModelCache ? QModelIndex() : currentIndex();
    QTableWidget::closeEditor(editor, hint);
}

void TTableWidget::currentChanged(const QModelIndex& current, const QModelIndex& previous) {
    m_written = QModelIndex();
    QTableWidget::currentChanged(current, previous);
}

// If the session changes its record during the commit, showCurrent() merely sets m_stale, as
// refilling would destroy the editor in use. The refill is queued: a direct call would still find
// m_committing set and put itself off again.
void TTableWidget::commitData(QWidget* editor) {
    const QScopedValueRollback committing(m_committing, true);
    QTableWidget::commitData(editor);
    if (std::exchange(m_stale, false))
        QMetaObject::invokeMethod(this, &TTableWidget::showCurrent, Qt::QueuedConnection);
}

void TTableWidget::showCurrent() {
    m_stale = m_committing;
    if (m_stale)
        return;
    const QSignalBlocker blocker(this);
    // The place has to be read before the record's name, the languages and the cells are replaced
    // below. While no record is shown the last place is kept, so it can still be returned to.
    if (!m_record.isEmpty())
        m_place = place();
    const TRecord* record = m_session.currentRecord();
    m_record = record ? m_session.base()->fileName() + '/' + QString::number(record->id) : QString();
    m_activeLanguages.clear();
    clear();
    if (const auto* text = dynamic_cast<const TTextRecord*>(record))
        showText(*text);
    else if (record)
        showUrls(static_cast<const TUrlRecord&>(*record));
    else
        setHeaders({}, {});
    setEnabled(record);
    if (record)
        goBackTo(m_place);
}

void TTableWidget::setHeaders(const QStringList& rows, const QStringList& columns) {
    // The counts come first because labels are set just for rows and columns that exist. They also
    // drop surplus rows, since clear() keeps the table's size.
    setRowCount(rows.size());
    setColumnCount(columns.size());
    setVerticalHeaderLabels(rows);
    setHorizontalHeaderLabels(columns);
}

void TTableWidget::showText(const TTextRecord& record) {
    const QStringList codes =
        record.isUntranslatable() ? QStringList{languageCodes()[kEnglish]} : m_session.base()->enabledLanguages();
    // Row n of the table belongs to entry n here; storeCell() and place() rely on this order.
    m_activeLanguages = languagesOf(codes);
    setHeaders(codes, textFieldNames());
    for (int row = 0; row < codes.size(); ++row) {
        for (int field = 0; field < kFieldCount; ++field) {
            auto* cell = new SpellCheckItem(record.text(m_activeLanguages[row], field), codes[row], m_dictionaries);
            // The status tip doubles as the store for the row's voice ids, which storeCell() and
            // dropMimeData() read back.
            cell->setStatusTip(record.voiceIds(m_activeLanguages[row]));
            if (record.isSystemText() || m_session.isReadOnly())
                cell->setFlags(cell->flags() & ~(Qt::ItemIsEditable | Qt::ItemIsDropEnabled));
            setItem(row, field, cell);
        }
    }
    // The last column fills the table, which resizing all at once would undo.
    for (int field = 0; field < kFieldCount - 1; ++field)
        resizeColumnToContents(field);
}

// These are plain items without verdicts, so the delegate paints them in the stock way.
// m_activeLanguages stays empty, which makes place() remember the row instead of a language.
void TTableWidget::showUrls(const TUrlRecord& record) {
    setHeaders(platformNames(), {"url"});
    for (int platform = 0; platform < kPlatformCount; ++platform) {
        auto* cell = new QTableWidgetItem(record.urls[platform]);
        if (m_session.isReadOnly())
            cell->setFlags(cell->flags() & ~Qt::ItemIsEditable);
        setItem(platform, 0, cell);
    }
}

void TTableWidget::storeCell(int row, int column) {
    TRecord* record = m_session.currentRecord();
    if (!record)
        return;
    QTableWidgetItem& cell = *item(row, column);
    if (auto* text = dynamic_cast<TTextRecord*>(record)) {
        const int language = m_activeLanguages.at(row);
        // Only the voice cell has a say in the voice ids: those of the others date from when the table was filled.
        if (column == Voice)
            text->languages[language].voiceIds = cell.statusTip();
        text->setText(language, column, cell.text(), m_session.base()->now());
        // Setting the tip reports a changed cell as well, which would call this method again.
        const QSignalBlocker blocker(this);
        cell.setStatusTip(text->voiceIds(language));
    } else {
        static_cast<TUrlRecord*>(record)->urls.at(row) = cell.text();
    }
    m_session.setUnsaved();
}

QStringList TTableWidget::mimeTypes() const {
    return {kDragMimeType};
}

// A position beside the cells has no item and gives null. value(0) yields a default resource for
// an empty list, where front() would be undefined.
QTableWidgetItem* TTableWidget::voiceCell(int row, int column, const std::optional<ResourceDrag>& drag) const {
    QTableWidgetItem* cell = column == Voice ? item(row, column) : nullptr;
    const bool takesSound = cell && cell->flags().testFlag(Qt::ItemIsEditable) && drag &&
                            drag->resources.value(0).type == DraggedType::Sound;
    return takesSound ? cell : nullptr;
}

void TTableWidget::dragMoveEvent(QDragMoveEvent* event) {
    QTableWidget::dragMoveEvent(event);
    const QModelIndex cell = indexAt(event->pos());
    // The base class has already judged the move by its own rules; this narrows its answer to
    // cells that take the sound.
    if (!voiceCell(cell.row(), cell.column(), readResourceDrag(event->mimeData())))
        event->ignore();
}

// The base class is not called, so the cell under the pointer decides, and the steps that end a
// drag are done here.
void TTableWidget::dropEvent(QDropEvent* event) {
    const QModelIndex cell = indexAt(event->pos());
    event->setAccepted(dropMimeData(cell.row(), cell.column(), event->mimeData(), event->dropAction()));
    stopAutoScroll();
    setState(NoState);
    viewport()->update();
}

bool TTableWidget::dropMimeData(int row, int column, const QMimeData* data, Qt::DropAction action) {
    if (action == Qt::IgnoreAction)
        return true;
    const std::optional<ResourceDrag> drag = readResourceDrag(data);
    QTableWidgetItem* cell = voiceCell(row, column, drag);
    if (!cell)
        return false;
    const DraggedResource& sound = drag->resources.front();
    // Just the sound's id and name are stored, not the base they come from, so the id must belong
    // to one that the session uses.
    if (!m_session.usesResourceBase(drag->projectFolder, sound.baseName))
        return false;

    // A text that is open beside it reaches over it. It is gone on with afterwards.
    commitOpenEditor(*this, AfterCommit::CloseEditor);
    const QString id = QString::number(sound.id);
    // Read after the commit, which may have renewed this tip through storeCell().
    const QString ids = cell->statusTip();
    const bool silent = ids.isEmpty() || ids == "0";
    // Whole entries are compared, so 12 is not found in "112". A sound already listed counts as
    // dropped but changes nothing.
    if (!silent && ids.split(',').contains(id))
        return true;
    {
        // Ids and names must reach the record together, so both are changed silently and stored
        // once below. Dropping sound 31, "bell", on "7,12" with the text "step,door" gives
        // "7,12,31" and "step,door,bell". In a silent cell it replaces whatever text was there.
        const QSignalBlocker blocker(this);
        cell->setStatusTip(silent ? id : ids + ',' + id);
        cell->setText(silent ? sound.name : cell->text() + ',' + sound.name);
    }
    storeCell(row, column);
    return true;
}

} // namespace tessarine::texts
