/*
 * Holds an animation's steps in the table itself: order() reads them back from the cells, and the
 * animation is not written here. Both showOrder() and appendFrames() add rows through
 * appendStep(), which fills the cells with signals blocked. orderEdited then comes once for each
 * user action, be it a typed duration, appended frames or removed rows.
 */
#include "assetcomposer/views/panels/FrameOrderTable.h"

#include "common/ui/TextRoom.h"

#include <QHeaderView>

namespace tessarine::assets {

namespace {

enum Column { Name, Duration, ColumnCount };

constexpr int kFrameIndexRole = Qt::UserRole;

} // namespace

FrameOrderTable::FrameOrderTable(QWidget* parent) : QTableWidget(0, ColumnCount, parent) {
    setObjectName("uiFramesAnimOrder");
    setHorizontalHeaderLabels({tr("Name"), tr("Duration")});
    setContextMenuPolicy(Qt::CustomContextMenu);
    setTabKeyNavigation(false);
    setSelectionBehavior(SelectRows);
    horizontalHeader()->setSectionResizeMode(Name, QHeaderView::Stretch);
    horizontalHeader()->setSectionResizeMode(Duration, QHeaderView::ResizeToContents);
    verticalHeader()->hide();
    setCompactRows(*this);
    connect(this, &QTableWidget::cellChanged, this, &FrameOrderTable::orderEdited);
}

void FrameOrderTable::showOrder(const TAnimationResource& animation) {
    setRowCount(0);
    for (const TAnimationResource::Step& step : animation.order())
        appendStep(animation, step);
}

std::vector<TAnimationResource::Step> FrameOrderTable::order() const {
    std::vector<TAnimationResource::Step> steps;
    // Relies on appendStep() having set both items of the row.
    for (int row = 0; row < rowCount(); ++row)
        steps.push_back({item(row, Name)->data(kFrameIndexRole).toInt(), item(row, Duration)->text().toInt()});
    return steps;
}

void FrameOrderTable::appendFrames(const TAnimationResource& animation, const QList<int>& frames) {
    if (frames.isEmpty())
        return;
    const int first = rowCount();
    for (int frame : frames)
        appendStep(animation, {frame});
    // Clears the old selection and makes the last new row current without selecting it; the range
    // then covers the new rows alone.
    setCurrentCell(rowCount() - 1, Name, QItemSelectionModel::Clear);
    setRangeSelected({first, Name, rowCount() - 1, Duration}, true);
    scrollToBottom();
    emit orderEdited();
}

void FrameOrderTable::removeSelectedRows() {
    QModelIndexList rows = selectionModel()->selectedRows();
    // Sorts from the highest row down, since each removal shifts the rows below it: of rows 1 and
    // 3, row 3 goes first.
    std::sort(rows.rbegin(), rows.rend());
    for (const QModelIndex& index : std::as_const(rows))
        removeRow(index.row());
    emit orderEdited();
}

void FrameOrderTable::appendStep(const TAnimationResource& animation, TAnimationResource::Step step) {
    // Otherwise each cell set below would count as an edit and emit orderEdited.
    const QSignalBlocker filling(this);
    auto* name = new QTableWidgetItem(animation.frame(step.frame)->name);
    name->setFlags(name->flags() & ~Qt::ItemIsEditable);
    name->setData(kFrameIndexRole, step.frame);
    // As an unsigned number, so that its editor takes nothing else.
    auto* duration = new QTableWidgetItem;
    duration->setData(Qt::EditRole, static_cast<uint>(std::max(0, step.duration)));

    const int row = rowCount();
    insertRow(row);
    setItem(row, Name, name);
    setItem(row, Duration, duration);
}

} // namespace tessarine::assets
