/*
 * Shows the session's base as a tree and keeps the two in step. A replaced base brings a new
 * model, onto which the open folders and the current folder are carried over by path; a change of
 * state locks or unlocks editing and dropping. In the other direction, each change of the current
 * item is passed to the session.
 */
#include "textcomposer/app/TTreeView.h"

#include "common/ui/Icons.h"
#include "common/ui/OpenEditor.h"

#include <QDrag>

namespace tessarine::texts {

TTreeView::TTreeView(TextsSession& session, QWidget* parent) : NamedRows(parent), m_session(session) {
    setObjectName("uiTreeView");
    setContextMenuPolicy(Qt::CustomContextMenu);
    setDragDropMode(InternalMove);
    setSelectionMode(ExtendedSelection);
    setAnimated(true);
    setHeaderHidden(true);
    setUniformRowHeights(true);
    connect(&session, &TextsSession::baseReplaced, this, &TTreeView::showBase);
    connect(&session, &TextsSession::stateChanged, this, &TTreeView::followLock);
    connect(&session, &TextsSession::editsWanted, this, [this] { commitOpenEditor(*this, AfterCommit::KeepEditor); });
}

void TTreeView::showBase() {
    TTextsFile* base = m_session.base();
    if (!base)
        return setModel(nullptr);
    // The open folders and the current one must be read before setModel(), which discards the
    // view's expansion and selection.
    const QHash<QString, QModelIndex> former = folders();
    QStringList open;
    for (auto folder = former.begin(); folder != former.end(); ++folder) {
        if (isExpanded(*folder))
            open << folder.key();
    }
    // Only folders are in the hash, so a current record is not found again here; the main window
    // selects it by id after reading outside changes.
    const QString current = former.key(currentIndex());
    base->model().setIconProvider([](const QString& name) { return icon(name); });
    setModel(&base->model());
    expand(base->model().indexForItem(&base->rootFolder()));
    // It may be the same base, read again.
    const QHash<QString, QModelIndex> shown = folders();
    // A folder that no longer exists gives an invalid index, which expand() ignores.
    for (const QString& path : std::as_const(open))
        expand(shown.value(path));
    setCurrentIndex(shown.value(current));
}

QHash<QString, QModelIndex> TTreeView::folders() const {
    QHash<QString, QModelIndex> folders;
    const auto* shown = static_cast<const TTreeModel*>(model());
    // The lambda gets itself as an argument, because it cannot call itself by name while it is
    // being defined.
    const auto add = [&](const TTextDirectory& parent, const auto& addNext) -> void {
        for (const TTextDirectory* folder : parent.folders()) {
            folders.insert(folder->path() + folder->name(), shown->indexForItem(folder));
            addNext(*folder, addNext);
        }
    };
    if (shown)
        add(static_cast<const TTextDirectory&>(*shown->itemFromIndex({})), add);
    return folders;
}

void TTreeView::followLock() {
    const bool open = !m_session.isReadOnly();
    setAcceptDrops(open);
    setDropIndicatorShown(open);
    // A locked base can still be browsed and its items dragged, but no click or key opens a name
    // for editing.
    setEditTriggers(open ? DoubleClicked | SelectedClicked | EditKeyPressed : NoEditTriggers);
}

void TTreeView::reveal(const QModelIndex& index) {
    setCurrentIndex(index);
    scrollTo(index);
    // The window has to be active before the focus brings the keyboard to the tree.
    activateWindow();
    setFocus();
}

void TTreeView::currentChanged(const QModelIndex& current, const QModelIndex& previous) {
    QTreeView::currentChanged(current, previous);
    // An invalid index is passed on too, so the session learns when nothing is current.
    m_session.setCurrentIndex(current);
}

void TTreeView::focusOutEvent(QFocusEvent* event) {
    // Calls off the name that a click is about to open: it would take what is typed elsewhere.
    edit(currentIndex(), CurrentChanged, nullptr);
    QTreeView::focusOutEvent(event);
}

void TTreeView::startDrag(Qt::DropActions actions) {
    QModelIndexList dragged;
    // A selection may mix items that can be dragged with others that cannot; the latter are left
    // out, and without any of the former no drag starts.
    std::ranges::copy_if(selectedIndexes(), std::back_inserter(dragged),
                         [](const QModelIndex& index) { return index.flags().testFlag(Qt::ItemIsDragEnabled); });
    if (dragged.isEmpty())
        return;
    // Qt's own drag removes the rows after a move. Here the model moves them, and another editor only takes their ids.
    auto* drag = new QDrag(this);
    drag->setMimeData(model()->mimeData(dragged));
    drag->setPixmap(dragged.front().data(Qt::DecorationRole).value<QIcon>().pixmap(fontMetrics().height()));
    drag->exec(actions, Qt::MoveAction);
}

} // namespace tessarine::texts
