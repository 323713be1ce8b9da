/*
 * Runs a two-column tree of property rows: it turns mouse, keyboard and input method events into
 * opened editors, toggled boxes and pressed buttons, and sends edits to the writer of their row.
 * The ways to start on a row meet in `activate`, and a finished edit comes back through
 * `commitValue`. A write or a press may rebuild the tree, so a row must not be used after either.
 * What has to survive a rebuild, the folds and the current row, is kept as text keys instead of
 * pointers. The widths measured during a rebuild feed the column layout until the user drags the
 * border.
 */
#include "levelcomposer/properties/browser/CommonPropertyBrowser.h"

#include "common/ui/OpenEditor.h"
#include "levelcomposer/properties/browser/PropertyDelegate.h"

#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QPointer>
#include <QScopedValueRollback>
#include <QScrollBar>

namespace tessarine::level {

namespace {

constexpr QSize kIconSize(16, 16);
constexpr int kIndentation = 12;
constexpr int kNamePadding = 14;
constexpr double kLeastNameShare = 0.42;
constexpr double kGreatestNameShare = 0.5;

/// Names a row in a way that outlives a rebuild.
QString keyOf(const PropertyRow& row) {
    // Label and block number, after the keys of the parents: a row Red below the heading Colours,
    // both in block 0, gives Colours#0/Red#0. Rows with the same label, block and parent share a
    // key.
    const QString own = row.text(PropertyRow::kNameColumn) + '#' + QString::number(row.block);
    return row.parentRow() ? keyOf(*row.parentRow()) + '/' + own : own;
}

int indentationOf(const PropertyRow& row) {
    // One step for each level, counting the top one: 12 for a top-level row, 24 for its child.
    return kIndentation + (row.parentRow() ? indentationOf(*row.parentRow()) : 0);
}

int widthOfName(const PropertyRow& row, const QFont& plainFont) {
    // The row's font may set only some attributes, such as bold; `resolve` takes the others from
    // the plain font.
    const QFontMetrics metrics(row.font(PropertyRow::kNameColumn).resolve(plainFont));
    return metrics.horizontalAdvance(row.text(PropertyRow::kNameColumn)) + kNamePadding + indentationOf(row);
}

int widthOfLongestWord(const PropertyRow& row, const QFont& plainFont) {
    const QFontMetrics metrics(row.font(PropertyRow::kNameColumn).resolve(plainFont));
    int widest = 0;
    for (const QString& word : row.text(PropertyRow::kNameColumn).split(' '))
        widest = std::max(widest, metrics.horizontalAdvance(word));
    return widest + kNamePadding / 2 + indentationOf(row);
}

} // namespace

CommonPropertyBrowser::CommonPropertyBrowser(QWidget* parent) : QTreeWidget(parent) {
    setHeaderLabels({tr("Property"), tr("Value")});
    setItemDelegate(new PropertyDelegate(*this));
    // The view opens no editor by itself. `edit` still works when called, so `activate` and
    // `startEditing` decide when a field opens.
    setEditTriggers(NoEditTriggers);
    setIndentation(kIndentation);
    setWordWrap(true);
    setExpandsOnDoubleClick(false);
    // Else Tab would go on to the next row from an open field only, and from a finished one to another panel.
    setTabKeyNavigation(true);
    setIconSize(kIconSize);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Else a row that is in view could move as it becomes the current one, and a drop would miss it.
    setVerticalScrollMode(ScrollPerPixel);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    header()->setSectionsMovable(false);

    connect(header(), &QHeaderView::sectionResized, this, [this](int column, int, int width) {
        if (column != PropertyRow::kNameColumn)
            return;
        // Only a drag by the user sets the share; widths that `fitColumns` sets are kept out by
        // the flag. A border dragged to 120 of 300 pixels gives 0.4, and so 200 pixels when the
        // panel is 500 wide.
        if (!m_fittingColumns && viewport()->width() > 0)
            m_nameShare = static_cast<double>(width) / viewport()->width();
        // The names may now take more lines, or fewer.
        scheduleDelayedItemsLayout();
    });
    connect(this, &QTreeWidget::itemCollapsed, this,
            [this](QTreeWidgetItem* item) { m_folded.insert(keyOf(*static_cast<PropertyRow*>(item))); });
    connect(this, &QTreeWidget::itemExpanded, this,
            [this](QTreeWidgetItem* item) { m_folded.remove(keyOf(*static_cast<PropertyRow*>(item))); });
}

PropertyRow* CommonPropertyBrowser::rowAt(const QModelIndex& index) const {
    // The cast needs every item of the tree to be a PropertyRow, so add rows through `addRow`. An
    // invalid index gives null.
    return static_cast<PropertyRow*>(itemFromIndex(index));
}

QList<PropertyRow*> CommonPropertyBrowser::rows() const {
    QList<PropertyRow*> all;
    // The iterator takes only a non-const tree. It also visits the children of folded rows.
    for (QTreeWidgetItemIterator item(const_cast<CommonPropertyBrowser*>(this)); *item; ++item)
        all << static_cast<PropertyRow*>(*item);
    return all;
}

PropertyRow* CommonPropertyBrowser::findRow(const QString& id) const {
    for (PropertyRow* row : rows()) {
        if (row->def.id == id)
            return row;
    }
    return nullptr;
}

PropertyRow* CommonPropertyBrowser::addRow(const PropertyDef& def, RowKind kind, PropertyRow* parent) {
    auto* row = new PropertyRow(def, kind);
    // Copied once, at creation: a heading must get its block number before its children are added,
    // else they keep the old one.
    row->block = parent ? parent->block : PropertyRow::kNoBlock;
    (parent ? parent : invisibleRootItem())->addChild(row);
    return row;
}

void CommonPropertyBrowser::selectBlock(int block) {
    const QList<PropertyRow*> all = rows();
    // Rows come from top to bottom and children inherit the block of their parent, so the first
    // match is the heading.
    const auto heading = std::ranges::find(all, block, &PropertyRow::block);
    if (block != PropertyRow::kNoBlock && heading != all.end()) {
        // The last child first, then the heading, which scrolls into view as it becomes current.
        // In this order the heading stays visible even when the block is taller than the panel.
        scrollToItem((*heading)->child((*heading)->childCount() - 1));
        setCurrentItem(*heading, PropertyRow::kValueColumn);
    }
}

void CommonPropertyBrowser::rebuildRows(const std::function<void()>& fill) {
    // Taken before `clear`, which destroys the rows and resets the scroll bar.
    const QString current = currentRow() ? keyOf(*currentRow()) : QString();
    const int scrolled = verticalScrollBar()->value();
    clear();
    fill();
    m_widestName = 0;
    m_widestWord = 0;
    m_widestButton = 0;
    for (PropertyRow* row : rows()) {
        if (!row->isFirstColumnSpanned()) {
            m_widestName = std::max(m_widestName, widthOfName(*row, font()));
            m_widestWord = std::max(m_widestWord, widthOfLongestWord(*row, font()));
        }
        if (row->kind == RowKind::Button)
            m_widestButton = std::max(m_widestButton, PropertyDelegate::buttonWidth(*row, *this));
        const QString key = keyOf(*row);
        row->setExpanded(!m_folded.contains(key));
        // A row that `fill` has made current wins over the remembered one, and among rows with
        // equal keys the first wins.
        if (key == current && !currentRow())
            selectionModel()->setCurrentIndex(indexFromItem(row, PropertyRow::kValueColumn),
                                              QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    }
    fitColumns();
    updateGeometry();
    // The layout must be done now: until then the scroll bar has no range for the new rows and
    // would cut the old position short.
    doItemsLayout();
    verticalScrollBar()->setValue(scrolled);
}

void CommonPropertyBrowser::commitValue(PropertyRow& row, const QString& value) {
    // A row without a writer takes no edit, and an unchanged value makes no write. A mixed row
    // writes even an equal value, because its objects do not all have it.
    if (!row.write || (value == row.value && !row.isMixed()))
        return;
    // Copies, because the write may rebuild the browser and so destroy the row.
    const PropertyRow::Writer write = row.write;
    const QString written = value;
    setRowValue(row, written);
    write(written);
    emit propertyItemChanged();
}

void CommonPropertyBrowser::setRowValue(PropertyRow& row, const QString& value) {
    row.value = value;
    showValue(row);
}

QWidget* CommonPropertyBrowser::openEditor() const {
    return state() == EditingState ? indexWidget(currentIndex().siblingAtColumn(PropertyRow::kValueColumn)) : nullptr;
}

void CommonPropertyBrowser::commitPendingEdit() {
    commitOpenEditor(*this, AfterCommit::KeepEditor);
}

void CommonPropertyBrowser::pressCurrentRow() {
    // A copy of the function, because pressing may rebuild the rows and destroy the one that holds
    // it while it still runs.
    if (const auto press = currentRow() ? currentRow()->press : nullptr)
        press();
}

void CommonPropertyBrowser::activate(PropertyRow& row, bool openList) {
    // Must come first, as both `pressCurrentRow` and `edit` below work on the current row.
    setCurrentItem(&row, PropertyRow::kValueColumn);
    if (row.kind == RowKind::Button) {
        pressCurrentRow();
    } else if (row.kind == RowKind::CheckBox) {
        // Whatever is not `cTrue` counts as unticked, so an empty value turns into `cTrue` at the
        // first click.
        commitValue(row, row.value == row.def.cTrue ? row.def.cFalse : row.def.cTrue);
    } else if (row.opensEditor() && state() != EditingState) {
        edit(currentIndex());
        if (auto* box = qobject_cast<QComboBox*>(openEditor()); box && openList && !box->isEditable())
            box->showPopup();
    }
}

void CommonPropertyBrowser::startEditing(const QString& id) {
    if (PropertyRow* row = findRow(id); row && row->opensEditor()) {
        setCurrentItem(row, PropertyRow::kValueColumn);
        edit(currentIndex());
    }
}

PropertyRow* CommonPropertyBrowser::valueRowAt(QPoint position) const {
    // Beside the rows the index is invalid and its column is -1, which gives null as a name does.
    const QModelIndex index = indexAt(position);
    return index.column() == PropertyRow::kValueColumn ? rowAt(index) : nullptr;
}

void CommonPropertyBrowser::mousePressEvent(QMouseEvent* event) {
    // Before any index is looked up, because taking over the edit may rebuild the rows.
    commitOpenEditor(*this, AfterCommit::CloseEditor);
    if (!indexAt(event->pos()).isValid())
        setCurrentItem(nullptr);
    QTreeWidget::mousePressEvent(event);
    // A persistent index, which turns invalid if the rows are rebuilt before the button is
    // released; that release then activates nothing.
    m_pressed = event->button() == Qt::LeftButton ? indexAt(event->pos()) : QModelIndex();
}

void CommonPropertyBrowser::mouseReleaseEvent(QMouseEvent* event) {
    QTreeWidget::mouseReleaseEvent(event);
    // A click must end on the cell where it began. The exchange also empties `m_pressed`, so the
    // second release of a double click finds no match, and a check box is toggled once instead of
    // twice.
    const bool clicked = std::exchange(m_pressed, {}) == indexAt(event->pos());
    if (PropertyRow* row = valueRowAt(event->pos()); row && clicked)
        activate(*row, true);
}

void CommonPropertyBrowser::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton && !valueRowAt(event->pos()))
        emit browserDoubleClicked();
}

bool CommonPropertyBrowser::event(QEvent* event) {
    // A letter with an accent may come without a key.
    if (event->type() == QEvent::InputMethod && state() != EditingState) {
        const auto* typed = static_cast<QInputMethodEvent*>(event);
        PropertyRow* row = currentRow();
        // The preedit text counts too: while an accent is being composed, nothing is committed
        // yet.
        if (row && row->opensEditor() && !(typed->commitString() + typed->preeditString()).isEmpty()) {
            activate(*row, false);
            if (QWidget* editor = openEditor())
                return QApplication::sendEvent(editor, event);
        }
    }
    if (event->type() != QEvent::ShortcutOverride)
        return QTreeWidget::event(event);
    // Delete belongs to the row, not to a shortcut of the window that would delete the whole object.
    const auto* key = static_cast<QKeyEvent*>(event);
    if (key->matches(QKeySequence::Delete) ||
        (m_copiesValues && (key->matches(QKeySequence::Copy) || key->matches(QKeySequence::Paste)))) {
        // Accepting the override has Qt send the key as an ordinary key press, which
        // `keyPressEvent` then handles.
        event->accept();
        return true;
    }
    return QTreeWidget::event(event);
}

void CommonPropertyBrowser::keyPressEvent(QKeyEvent* event) {
    // Null while a field is open, so that none of the row's own keys below apply then.
    PropertyRow* row = state() == EditingState ? nullptr : currentRow();
    const int key = event->key();
    const bool pasted =
        m_copiesValues && event->matches(QKeySequence::Paste) && !QApplication::clipboard()->text().isEmpty();
    // Printable text without Ctrl or Alt opens the field, and so does a paste where the browser
    // copies values.
    const bool typed = pasted || (!event->text().isEmpty() && event->text().front().isPrint() &&
                                  !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier)));
    if (row && key == Qt::Key_Delete) {
        emit deleteItemValue(row);
    } else if (row && m_copiesValues && event->matches(QKeySequence::Copy)) {
        QApplication::clipboard()->setText(row->value);
    } else if (row && (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_F2 || key == Qt::Key_Space)) {
        // Space is printable as well, so this case must stand before that of typed text, or it
        // would be entered into the field.
        activate(*row, true);
    } else if (row && typed && row->opensEditor()) {
        activate(*row, false);
        // The key that opened the field is passed on to it, or the first character would be lost.
        if (QWidget* editor = openEditor())
            QApplication::sendEvent(editor, event);
    } else {
        QTreeWidget::keyPressEvent(event);
        // A Return that ended an edit must not go on to press a dialog's default button.
        if (key == Qt::Key_Return || key == Qt::Key_Enter)
            event->accept();
    }
}

int CommonPropertyBrowser::nameRoom(const PropertyRow& row) const {
    const int width = row.isFirstColumnSpanned() ? viewport()->width() : columnWidth(PropertyRow::kNameColumn);
    return width - indentationOf(row);
}

void CommonPropertyBrowser::fitColumns() {
    const QScopedValueRollback fitting(m_fittingColumns, true);
    const int width = std::max(viewport()->width(), 1);
    // With a width of 300 the names get from 126 to 150 pixels: a widest name of 100 gives 126,
    // one of 400 gives 150.
    const double share = std::clamp<double>(m_widestName, kLeastNameShare * width, kGreatestNameShare * width);
    // Buttons come before names: a widest button of 200 leaves 100 of those 300. A share set by
    // the user is taken as it is, and only the column title still limits it below.
    const int names = m_nameShare ? qRound(*m_nameShare * width) : std::min(qRound(share), width - m_widestButton);
    const int title = header()->isHidden() ? 0 : header()->sectionSizeHint(PropertyRow::kNameColumn);
    setColumnWidth(PropertyRow::kNameColumn, std::max({names, title, m_nameShare ? 0 : m_widestWord}));
}

int CommonPropertyBrowser::leastWidth() const {
    const int frameAndBar = 2 * frameWidth() + verticalScrollBar()->sizeHint().width();
    // Long names may wrap, so they claim at most one and a half times the widest button. With a
    // button of 80, a word of 50 and a name of 200 this is 80 + 120, plus frame and scroll bar.
    return frameAndBar + m_widestButton + std::max(m_widestWord, std::min(m_widestName, m_widestButton * 3 / 2));
}

void CommonPropertyBrowser::updateGeometries() {
    QTreeWidget::updateGeometries();
    // The scroll bar that this shows takes room from the columns, of which the header has not heard yet.
    if (header()->width() != viewport()->width())
        QTreeWidget::updateGeometries();
}

void CommonPropertyBrowser::resizeEvent(QResizeEvent* event) {
    fitColumns();
    QTreeWidget::resizeEvent(event);
}

QModelIndex CommonPropertyBrowser::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) {
    if (action != MoveNext && action != MovePrevious)
        return QTreeWidget::moveCursor(action, modifiers);
    // Tab passes over rows without an editor, and over children of folded rows, which `indexBelow`
    // and `indexAbove` do not visit. Past the last row the index is invalid, and there is no
    // wrapping round.
    QModelIndex index = currentIndex().siblingAtColumn(PropertyRow::kNameColumn);
    do {
        index = action == MoveNext ? indexBelow(index) : indexAbove(index);
    } while (index.isValid() && !rowAt(index)->opensEditor());
    return index.siblingAtColumn(PropertyRow::kValueColumn);
}

void CommonPropertyBrowser::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) {
    // The base call can change the current row and so run connected code; should that delete the
    // browser, the pointer turns null.
    const QPointer<CommonPropertyBrowser> alive(this);
    QTreeWidget::closeEditor(editor, hint);
    // Tab goes on editing in the next row.
    const bool moved = hint == QAbstractItemDelegate::EditNextItem || hint == QAbstractItemDelegate::EditPreviousItem;
    if (alive && moved && currentRow() && currentRow()->opensEditor())
        activate(*currentRow(), false);
}

} // namespace tessarine::level
