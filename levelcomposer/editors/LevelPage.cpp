/*
 * Shows nested blocks as a chain of columns, where the row selected in one list decides what the
 * next list holds. A selection passes down through showSelection() and fillFrom(), which call each
 * other level by level until the last one emits selectionChanged(). Edits go to the special data
 * by address, and follow() brings the lists up to date when a change is reported. Code that fills
 * or selects blocks the list's signals, since these are wired to showSelection() and rename().
 * Addresses are not kept, but built from the kinds and current rows of the columns.
 */
#include "levelcomposer/editors/LevelPage.h"

#include "common/environment/Translation.h"
#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"

#include <QScrollArea>
#include <QSplitter>

namespace tessarine::level {
namespace {

// Only their ratio counts.
constexpr int kListWidth = 1000;
constexpr int kBrowserWidth = 2200;
constexpr int kLeastBrowserLetters = 16;
constexpr int kLeastListLetters = 10;

} // namespace

LevelPage::LevelPage(const Binding& binding, const QString& kind, const Options& options)
    : BlockPage(binding), m_options(options), m_splitter(named<QSplitter>("splitter")), m_area(scrollable(m_splitter)) {
    setLayout(column({m_area}));
    QList<int> widths;
    for (int level = 0; level < options.levels; ++level) {
        addColumn(level);
        widths << kListWidth << kBrowserWidth;
    }
    m_splitter->setSizes(widths);
    // Deeper columns start without a kind and get theirs through setKind(); until then addBlock()
    // does nothing for them.
    m_columns.front().kind = kind;
    setFocusProxy(m_columns.front().list);
    if (options.draggable && isEditable())
        m_columns.front().list->allowDrags([this](const DropPlace& place) { moveCurrentRow(place); });
    fillFrom(0, Rows::Clear);
    selectRow(0, 0);
}

void LevelPage::addColumn(int level) {
    auto* list = named<BlockList>(QString("level%1PropertyListWidget").arg(level + 1));
    list->setWordWrap(true);
    list->setResizeMode(QListView::Adjust);
    list->setMinimumWidth(widthOfLetters(*list, kLeastListLetters));
    list->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    if (!isEditable())
        list->setEditTriggers(QAbstractItemView::NoEditTriggers);
    // The slots capture the level and not the column, because m_columns grows with each call and
    // may move its elements.
    connect(list, &QListWidget::currentRowChanged, this, [this, level] { showSelection(level, Rows::Clear); });
    connect(list, &QListWidget::itemChanged, this, [this, level](QListWidgetItem* item) { rename(level, *item); });

    using Nested = ExtendedPropertyBrowser::Nested;
    ExtendedPropertyBrowser* browser = createBrowser(QString("level%1PropertyTreeView").arg(level + 1));
    browser->setNested(m_options.showsGroups && level + 1 == m_options.levels ? Nested::Groups : Nested::Hidden);
    if (m_options.reachesAllScreens)
        browser->reachAllScreens();
    browser->setMinimumWidth(widthOfLetters(*browser, kLeastBrowserLetters));

    m_splitter->addWidget(list);
    m_splitter->addWidget(browser);
    m_columns.push_back({list, browser});
}

// Collects one step of kind and row for each list above the level. With row 1 selected in the
// first list and row 3 in the second, level 2 gets two steps with the rows 1 and 3. Level 0 has
// nothing above it and gets an empty address, which is not the same as nothing.
std::optional<SpecialAddress> LevelPage::parentAddress(int level) const {
    SpecialAddress steps;
    for (int above = 0; above < level; ++above) {
        const Column& outer = m_columns[above];
        if (outer.list->currentRow() < 0)
            return std::nullopt;
        steps.append({outer.kind, outer.list->currentRow()});
    }
    return steps;
}

// The parent address of the next level ends with this level's own row. That works for the last
// level too, as only columns before level + 1 are read.
SpecialAddress LevelPage::address(int level) const {
    return level < levelCount() ? parentAddress(level + 1).value_or(SpecialAddress()) : SpecialAddress();
}

void LevelPage::setKind(int level, const QString& kind) {
    if (std::exchange(m_columns[level].kind, kind) != kind)
        fillFrom(level, Rows::Clear);
}

QString LevelPage::shownName(int level, const QString& stored) const {
    return level == 0 && m_options.fixedRows ? localised(stored) : stored;
}

void LevelPage::fillFrom(int level, Rows rows) {
    const Column& filled = m_columns[level];
    QSignalBlocker quiet(filled.list);
    // Read before clear() loses it. If row 4 was selected and three blocks are left, Keep selects
    // min(4, 2) = 2. Without an earlier selection, or with Clear, the row stays -1.
    const int row = rows == Rows::Keep ? filled.list->currentRow() : -1;
    filled.list->clear();
    if (const std::optional<SpecialAddress> parent = parentAddress(level); parent && specialData()) {
        const QString& nameKey = specialData()->traits().nameKeyBelow(level);
        for (const SpecialBlock* block : specialData()->children(*parent, filled.kind)) {
            auto* item = new QListWidgetItem(shownName(level, block->pairs.value(nameKey)));
            item->setFlags(item->flags() | Qt::ItemIsEditable);
            filled.list->addItem(item);
        }
    }
    filled.list->setCurrentRow(std::min(row, filled.list->count() - 1));
    quiet.unblock();
    showSelection(level, rows);
}

void LevelPage::showSelection(int level, Rows rowsBelow) {
    m_columns[level].browser->setOwner(object(), address(level));
    if (level + 1 < levelCount())
        fillFrom(level + 1, rowsBelow);
    else
        emit selectionChanged();
}

void LevelPage::selectRow(int level, int row) {
    BlockList& list = *m_columns[level].list;
    // First, since a list that gets the focus picks a row of its own.
    list.setFocus();
    m_area->ensureWidgetVisible(m_columns[level].browser);
    {
        // Qt reports no change when the same row number is set again, though after a deletion it
        // stands for another block. So the signal is blocked and showSelection() called by hand.
        const QSignalBlocker quiet(list);
        list.setCurrentRow(std::min(row, list.count() - 1));
    }
    showSelection(level, Rows::Clear);
}

void LevelPage::follow(const SpecialChange& change) {
    if (!change.isOfValue()) {
        // A change of structure carries the address of the block whose children changed, so its
        // length is the level of the list to refill: an empty address means the first list.
        if (const int level = change.address.size(); level < levelCount() && parentAddress(level) == change.address)
            fillFrom(level, Rows::Keep);
        return;
    }
    // A change of value carries the address of the block itself, hence one less. The lists show
    // nothing but names, and a name matters only if the rows above and the kind match.
    const int level = change.address.size() - 1;
    if (level >= levelCount() || change.valueId != specialData()->nameKey(change.address))
        return;
    const Column& shown = m_columns[level];
    if (parentAddress(level) == change.address.mid(0, level) && shown.kind == change.address.last().kind) {
        const QSignalBlocker quiet(shown.list);
        shown.list->item(change.address.last().index)
            ->setText(shownName(level, specialData()->blockName(change.address)));
    }
}

// Compares with the shown text, so that a localised name left as it was is not stored. The row is
// then set to what the data holds, which brings the old name back after an empty input.
void LevelPage::rename(int level, QListWidgetItem& item) {
    const std::optional<SpecialAddress> parent = parentAddress(level);
    if (!parent || !isEditable())
        return;
    const Column& shown = m_columns[level];
    const SpecialAddress renamed = *parent + SpecialAddress{{shown.kind, shown.list->row(&item)}};
    const auto storedAsShown = [&] { return shownName(level, specialData()->blockName(renamed)); };
    if (const QString name = item.text().trimmed(); !name.isEmpty() && name != storedAsShown())
        specialData()->rename(renamed, name);
    const QSignalBlocker quiet(shown.list);
    item.setText(storedAsShown());
}

void LevelPage::addBlock(int level) {
    const std::optional<SpecialAddress> parent = parentAddress(level);
    if (!parent || !isEditable() || m_columns[level].kind.isEmpty())
        return;
    const std::optional<SpecialAddress> added = specialData()->add(*parent, m_columns[level].kind);
    if (!added)
        return;
    // The list must hold the new row by now, since selectRow() cuts an index down to the rows that
    // are there.
    selectRow(level, added->last().index);
    if (QListWidgetItem* item = m_columns[level].list->currentItem(); item && item->flags() & Qt::ItemIsEditable)
        m_columns[level].list->editItem(item);
}

void LevelPage::deleteBlock(int level) {
    if (!hasSelection(level) || !confirmsDeletion(m_columns[level].list->currentItem()->text()))
        return;
    // The address is taken after the question is answered. The same index then selects the block
    // that moved up, or the new last one: after row 2 of three is deleted, min(2, 1) = 1.
    if (const SpecialAddress deleted = address(level); isEditable() && specialData()->remove(deleted))
        selectRow(level, deleted.last().index);
}

void LevelPage::moveCurrentRow(const DropPlace& place) {
    const SpecialAddress moved = address(0);
    // The target is a gap between rows, from 0 to the count: the upper half of row 2 gives 2, its
    // lower half 3.
    const int to =
        place.index.isValid() ? place.index.row() + (place.inLowerHalf ? 1 : 0) : m_columns.front().list->count();
    if (isEditable() && specialData()->move(moved, to))
        selectRow(0, -1);
}

} // namespace tessarine::level
