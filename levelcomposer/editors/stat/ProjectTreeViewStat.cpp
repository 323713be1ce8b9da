/*
 * Shows the tree of statistics events, lets events and params be dragged, and keeps branches open
 * across resets of the model. A drag begins in dragEnterEvent(), which puts the dragged items into
 * the model. targetAt() then decides for each place whether they may be dropped there, and
 * moveDraggedItems() asks it again to carry out the move. Around a reset, the open branches are
 * noted by key and expanded again afterwards.
 */
#include "levelcomposer/editors/stat/ProjectTreeViewStat.h"

#include <QKeyEvent>

namespace tessarine::level {
namespace {

using Item = StatEvents::Item;

constexpr Qt::KeyboardModifiers kSelectingModifiers = Qt::ShiftModifier | Qt::ControlModifier;

} // namespace

ProjectTreeViewStat::ProjectTreeViewStat(TreeModelStat& model, bool editable) : m_model(model) {
    setObjectName("projectTreeView");
    setModel(&model);
    setHeaderHidden(true);
    setUniformRowHeights(true);
    setAlternatingRowColors(true);
    setSelectionMode(ExtendedSelection);
    setContextMenuPolicy(Qt::CustomContextMenu);
    if (editable)
        allowDrags([this](const DropPlace& place) { moveDraggedItems(place); });
    else
        setEditTriggers(NoEditTriggers);
    expand(model.index(0, 0));
    connect(&model, &TreeModelStat::modelAboutToBeReset, this, &ProjectTreeViewStat::rememberOpenBranches);
    connect(&model, &TreeModelStat::modelReset, this, &ProjectTreeViewStat::reopenBranches);
}

void ProjectTreeViewStat::forEachBranch(const std::function<void(const QModelIndex&)>& visit) const {
    const QModelIndex root = m_model.index(0, 0);
    if (!root.isValid())
        return;
    visit(root);
    const std::vector<StatEvents::Group>& groups = m_model.events().groups();
    for (int group = 0; group < std::ssize(groups); ++group) {
        visit(m_model.indexOf({group}));
        // The numbers in the list name the events, not their positions in it.
        for (const int event : groups[group].events)
            visit(m_model.indexOf({group, event}));
    }
}

// Runs before the reset, while the old indexes still hold. Keys are noted because indexes become
// invalid with the reset.
void ProjectTreeViewStat::rememberOpenBranches() {
    m_openBranches.clear();
    forEachBranch([this](const QModelIndex& index) {
        if (isExpanded(index))
            m_openBranches.insert(m_model.keyOf(index));
    });
}

void ProjectTreeViewStat::reopenBranches() {
    forEachBranch([this](const QModelIndex& index) {
        if (m_openBranches.contains(m_model.keyOf(index)))
            expand(index);
    });
}

QList<Item> ProjectTreeViewStat::draggableItems() const {
    QList<Item> items;
    for (const QModelIndex& index : selectedIndexes()) {
        const Item item = m_model.itemAt(index);
        // A group is passed over only after another item has been taken. Event, group, event gives
        // the two events; group, event gives nothing, and so does event, param.
        if (item.kind() == Item::Kind::Group && !items.isEmpty())
            continue;
        if (item.kind() < Item::Kind::Event || (!items.isEmpty() && item.kind() != items.first().kind()))
            return {};
        items << item;
    }
    return items;
}

void ProjectTreeViewStat::keyPressEvent(QKeyEvent* event) {
    // One switch for every tree of the program.
    static bool expandsNext = true;
    // Keys with Shift end here, so the arrow keys cannot extend the selection.
    if (event->modifiers().testFlag(Qt::ShiftModifier))
        return;
    // F10 without Ctrl opens and closes all branches in turn. exchange() returns the old value, so
    // the first press expands and the second collapses.
    if (event->key() != Qt::Key_F10 || event->modifiers().testFlag(Qt::ControlModifier))
        QTreeView::keyPressEvent(event);
    else if (std::exchange(expandsNext, !expandsNext))
        expandAll();
    else
        collapseAll();
}

void ProjectTreeViewStat::mousePressEvent(QMouseEvent* event) {
    // Noted even for a press with Shift or Ctrl, which the view does not get, because the moves
    // that follow read it.
    m_pressesRow = indexAt(event->pos()).isValid();
    if (!(event->modifiers() & kSelectingModifiers))
        QTreeView::mousePressEvent(event);
}

void ProjectTreeViewStat::mouseMoveEvent(QMouseEvent* event) {
    // A drag of what stays where it is, such as a group, would select a run of rows.
    if (event->buttons() == Qt::NoButton || (m_pressesRow && dragEnabled() && !draggableItems().isEmpty()))
        QTreeView::mouseMoveEvent(event);
}

void ProjectTreeViewStat::dragEnterEvent(QDragEnterEvent* event) {
    // A drag with a modifier key held gets an empty list and is ignored. The later steps read the
    // list from the model, not from the selection.
    m_model.setDraggedItems(event->keyboardModifiers() ? QList<Item>() : draggableItems());
    if (m_model.draggedItems().isEmpty())
        event->ignore();
    else
        RowDragView::dragEnterEvent(event);
}

std::optional<ProjectTreeViewStat::Target> ProjectTreeViewStat::targetAt(const DropPlace& place) const {
    // The first item speaks for all, since draggableItems() gives items of one kind only.
    const Item dragged = m_model.draggedItems().value(0);
    if (const Item item = m_model.itemAt(place.index); StatEvents::accepts(item, dragged))
        return Target{item};
    // Beside a sibling, the half decides the row: a param dropped on the param in row 2 goes to
    // row 2 from the upper half and to row 3 from the lower. Dropped on the event itself, it goes
    // to row 0.
    if (const Item parent = m_model.itemAt(place.index.parent()); StatEvents::accepts(parent, dragged))
        return Target{parent, place.index.row() + (place.inLowerHalf ? 1 : 0)};
    return std::nullopt;
}

void ProjectTreeViewStat::moveDraggedItems(const DropPlace& place) {
    // May run only for a place that takesDropAt() accepts, as the target is used without a test.
    const Target target = *targetAt(place);
    setCurrentIndex(m_model.reshape(
        [&](StatEvents& events) { return events.move(m_model.draggedItems(), target.parent, target.row); }));
    scrollTo(currentIndex());
}

} // namespace tessarine::level
