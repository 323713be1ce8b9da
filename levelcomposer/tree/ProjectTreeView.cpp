/*
 * Shows the project's tree and turns keys, clicks and drags into commands, signals or changes of
 * the project. The model and the selection belong to the project, so what is selected here is
 * selected there too. Extending a selection by mouse or keyboard passes one shared rule. A drag
 * runs from collecting the rows, through the check on entry, to the drop, and the model knows the
 * dragged rows just for that time. The name column is fitted by a timer, after the events that
 * call for it.
 */
#include "levelcomposer/tree/ProjectTreeView.h"

#include "common/ui/Icons.h"
#include "common/ui/OpenEditor.h"
#include "common/ui/RefusedInput.h"
#include "levelcomposer/properties/ObjectIcons.h"
#include "project/model/Messages.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QRegularExpressionValidator>
#include <QScrollBar>
#include <QStyledItemDelegate>

namespace tessarine::level {
namespace {

constexpr int kMarkColumnWidth = 24;
constexpr int kIndentation = 14;

// Read through editorFor both when a shortcut is claimed and when the key arrives, so the two
// agree.
constexpr std::pair<int, PropertyTypeCode> kEditorKeys[] = {
    {Qt::Key_E, PropertyTypeCode::EconomicsEditor},
    {Qt::Key_M, PropertyTypeCode::StatesEditor},
    {Qt::Key_T, PropertyTypeCode::TaskOrganizerEditor},
};

/// Every repaint asks for the icon of every visible row, so each picture is loaded once.
TreeModel::Icons cachedIcons() {
    using Cache = QHash<QString, QVariant>;
    const auto cached = [](Cache& cache, const QString& key, const auto& load) {
        QVariant& entry = cache[key];
        // An invalid value stands for one not loaded yet; a load that yields an invalid value is
        // therefore tried again at the next request.
        if (!entry.isValid())
            entry = load();
        return entry;
    };
    return {[cached, cache = Cache()](const PropertyOwner& item) mutable {
                // Objects of one type share a picture. The prefix keeps a type from colliding with
                // an icon name that is spelled the same.
                const QString key = item.kind() == ItemKind::Object ? "type:" + item.type() : item.iconName();
                return cached(cache, key, [&] { return itemIcon(item); });
            },
            [cached, cache = Cache()](const QString& name) mutable {
                return cached(cache, name, [&] { return icon(name); });
            }};
}

/// Refuses what no name may have, and says so.
class NameDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& cell) const override {
        QWidget* editor = QStyledItemDelegate::createEditor(parent, option, cell);
        if (auto* name = qobject_cast<QLineEdit*>(editor)) {
            // The line edit owns the validator, so both go when editing ends. Editors that are not
            // line edits are left as they are.
            name->setValidator(new QRegularExpressionValidator(QRegularExpression(kNameRule), name));
            explainRefusals(*name, ProjectTreeView::tr("Latin letters, digits, _, + and -"));
        }
        return editor;
    }
};

SceneObject* objectAt(const QModelIndex& index) {
    return index.isValid() ? TreeRows::itemOf(index)->sceneObject() : nullptr;
}

bool liesUnderLockedScreen(const TreeItem& item) {
    const Scene* scene = item.sceneObject() ? item.sceneObject()->holdingScene() : nullptr;
    // True when the scene itself is unlocked and yet closed to editing, so that the lock must come
    // from a screen.
    return scene && !scene->isLocked() && scene->isLockedForEditing();
}

} // namespace

ProjectTreeView::ProjectTreeView(TreeCommands& commands, QWidget* parent)
    : NamedRows(parent), m_commands(commands), m_project(commands.project()) {
    setObjectName("projectTreeView");
    setItemDelegate(new NameDelegate(this));
    setSelectionMode(ExtendedSelection);
    setDragDropMode(InternalMove);
    setDropIndicatorShown(true);
    setHeaderHidden(true);
    setUniformRowHeights(true);
    setAlternatingRowColors(true);
    setStyleSheet("selection-background-color: rgb(65, 105, 225);\nselection-color: rgb(255, 255, 255);");
    setIndentation(kIndentation);

    m_project.treeModel().setIcons(cachedIcons());
    // The model has to come before the selection model, because setModel installs a selection
    // model of its own. The connections to model() below need it in place as well.
    setModel(&m_project.treeModel());
    setSelectionModel(&m_project.selectionModel());
    setUpColumns();
    expandToScreens();
    connect(model(), &QAbstractItemModel::modelReset, this, &ProjectTreeView::expandToScreens);
    // A row that has moved stays current, so nothing else would bring it into view.
    connect(&m_project.structure(), &ProjectStructure::moved, this, [this] { scrollTo(currentIndex()); });
    connect(&m_project.document(), &ProjectDocument::currentLayoutChanged, this, [this] { setFocus(); });
    // Text still being typed into a name is committed when the project asks for pending edits, and
    // the editor stays open.
    connect(&m_project, &Project::pendingEditsNeeded, this,
            [this] { commitOpenEditor(*this, AfterCommit::KeepEditor); });
}

void ProjectTreeView::setUpColumns() {
    header()->setMinimumSectionSize(kMarkColumnWidth);
    // Moves the name column to the last place on view; its logical number stays the same, so code
    // that uses NameColumn is not affected.
    header()->moveSection(TreeRows::NameColumn, TreeRows::ColumnCount - 1);
    header()->setStretchLastSection(false);
    // Only the rows in view are measured, however large the project is.
    header()->setResizeContentsPrecision(0);
    // Each start sets the single shot anew, so a burst of scrolling or data changes ends in one
    // fit.
    m_fitTimer.setSingleShot(true);
    m_fitTimer.callOnTimeout(this, &ProjectTreeView::fitNameColumn);
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, [this] { m_fitTimer.start(); });
    connect(model(), &QAbstractItemModel::dataChanged, this, [this] { m_fitTimer.start(); });
    for (const int column : {TreeRows::EyeColumn, TreeRows::LockColumn})
        header()->resizeSection(column, kMarkColumnWidth);
    // Only colleagues lock rows, so whoever works alone gets that room for the names.
    const auto showLocks = [this] { setColumnHidden(TreeRows::LockColumn, !m_project.isMultiUser()); };
    connect(&m_project, &Project::stateChanged, this, showLocks);
    showLocks();
}

void ProjectTreeView::fitNameColumn() {
    // In a view 300 wide with two mark columns of 24, the names start at 48 and have room for 252.
    // A longer name, say 400, wins and makes the view scroll sideways.
    const int room = viewport()->width() - header()->sectionPosition(TreeRows::NameColumn);
    header()->resizeSection(TreeRows::NameColumn, std::max(room, sizeHintForColumn(TreeRows::NameColumn)));
}

void ProjectTreeView::updateGeometries() {
    // Resizing a section can bring on new geometries in turn, so the fit is left to the timer. It
    // settles once the width no longer changes.
    m_fitTimer.start();
    QTreeView::updateGeometries();
}

void ProjectTreeView::scrollTo(const QModelIndex& index, ScrollHint hint) {
    // Qt may also scroll sideways to show the row, which would push the mark columns out of view;
    // the old position is put back.
    const int sideways = horizontalScrollBar()->value();
    QTreeView::scrollTo(index, hint);
    horizontalScrollBar()->setValue(sideways);
}

// Opens the layout and the folders directly in it that have children; what lies deeper is left as
// it is. Without a layout the index is invalid and nothing happens.
void ProjectTreeView::expandToScreens() {
    const QModelIndex layout = m_project.layoutModelIndex();
    expand(layout);
    for (int row = 0; layout.isValid() && row < model()->rowCount(layout); ++row) {
        const QModelIndex index = model()->index(row, 0, layout);
        if (TreeRows::itemOf(index)->kind() == ItemKind::Folder && model()->hasChildren(index))
            expand(index);
    }
}

void ProjectTreeView::setCurrentItemExpanded(bool expand) {
    // With a layout pending, each row is only noted, and all are laid out once.
    scheduleDelayedItemsLayout();
    setExpandedRecursive(m_project.currentIndex(), expand);
}

void ProjectTreeView::setExpandedRecursive(const QModelIndex& index, bool expand) {
    // An invalid index counts as having no children, and rows without children are not marked as
    // expanded.
    const int children = index.isValid() ? model()->rowCount(index) : 0;
    if (children > 0)
        setExpanded(index, expand);
    for (int row = 0; row < children; ++row)
        setExpandedRecursive(model()->index(row, 0, index), expand);
}

bool ProjectTreeView::canExtendSelectionTo(const QModelIndex& index) const {
    const SceneObject* current = objectAt(currentIndex());
    const SceneObject* next = objectAt(index);
    // Rows selected together must be objects of one type on one screen. A missing current row, or
    // one that is no object, refuses the extension.
    if (!current || !next || current->type() != next->type() ||
        TreeRows::itemOf(index)->holdingScreen() != m_project.currentItem()->holdingScreen())
        return false;
    const ObjectTypeDef* type = current->context().sets().getObjectTypeInfo(current->type());
    // A type without a definition may be selected in numbers; one whose selection is "s" may not.
    return !type || type->selection != "s";
}

bool ProjectTreeView::event(QEvent* event) {
    // Ctrl+E is also the window's shortcut for the export.
    if (event->type() == QEvent::ShortcutOverride) {
        const auto* key = static_cast<QKeyEvent*>(event);
        // The modifiers must be exactly Ctrl, so Ctrl+Shift+E remains the window's. Accepting the
        // override makes Qt deliver an ordinary key press instead of firing the shortcut, and
        // keyPressEvent then opens the editor.
        if (key->modifiers() == Qt::ControlModifier && editorFor(key->key())) {
            event->accept();
            return true;
        }
    }
    return QTreeView::event(event);
}

void ProjectTreeView::keyPressEvent(QKeyEvent* event) {
    const int key = event->key();
    if (event->modifiers().testFlag(Qt::ShiftModifier)) {
        // With Shift down, just the up and down keys get through, and just when the row they lead
        // to may join the selection. moveCursor tells which row that is without going there.
        if ((key != Qt::Key_Up && key != Qt::Key_Down) ||
            !canExtendSelectionTo(moveCursor(key == Qt::Key_Up ? MoveUp : MoveDown, event->modifiers())))
            return;
    } else if (event->modifiers().testFlag(Qt::ControlModifier)) {
        // A code comes back for an object alone, so the emitted pointer is not null.
        if (const auto code = editorFor(key))
            emit editorRequested(objectAt(currentIndex()), *code);
    } else if (handlePlainKey(key)) {
        return;
    }
    QTreeView::keyPressEvent(event);
}

std::optional<PropertyTypeCode> ProjectTreeView::editorFor(int key) const {
    const SceneObject* object = objectAt(currentIndex());
    for (const auto& [editorKey, code] : kEditorKeys) {
        // The key counts just when the current object has a property of that kind; otherwise
        // Ctrl+E is left to the window.
        if (object && key == editorKey && object->hasPropertyOfType(code))
            return code;
    }
    return std::nullopt;
}

bool ProjectTreeView::handlePlainKey(int key) {
    switch (key) {
    case Qt::Key_F10:
        // The flag is flipped and its old value decides, so presses alternate between opening and
        // closing the tree.
        if (std::exchange(m_expandsAllNext, !m_expandsAllNext))
            expandAll();
        else
            collapseAll();
        return true;
    case Qt::Key_Delete:
        m_commands.run(TreeCommand::Delete);
        return true;
    case Qt::Key_Space:
        m_project.changeTreeItemEditMode();
        return true;
    case Qt::Key_F4:
        m_project.changeTreeItemViewMode();
        return true;
    default:
        return false;
    }
}

void ProjectTreeView::mousePressEvent(QMouseEvent* event) {
    const QModelIndex index = indexAt(event->pos());
    const bool isOnEye = index.column() == TreeRows::EyeColumn;
    const bool extends = event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier);
    // A click in the empty part has an invalid index, whose column is -1, so it does not count as
    // the eye. Extending is let through when there is no current row to compare with.
    if (!isOnEye && (!extends || !currentIndex().isValid() || canExtendSelectionTo(index)))
        return NamedRows::mousePressEvent(event);
    ignoreMoves();
    // A press on the eye does not reach the base class, so the selection stays as it was. The same
    // goes for a click that may not extend the selection, which ends here without effect.
    if (isOnEye && event->button() == Qt::LeftButton) {
        model()->setData(index, {}, Qt::CheckStateRole);
        viewport()->update();
    }
}

void ProjectTreeView::mouseDoubleClickEvent(QMouseEvent* event) {
    const QModelIndex index = indexAt(event->pos());
    SceneObject* object = index.column() == TreeRows::EyeColumn ? nullptr : objectAt(index);
    // A listener sets this while the signal is being emitted. If none does, the double click falls
    // through to Qt's usual handling.
    bool opened = false;
    // With several users the object must be locked by this one before its editor is asked for.
    if (object && (!m_project.isMultiUser() || object->getLockState() == LockState::ThisUser))
        emit objectDoubleClicked(object, &opened);
    if (!opened)
        QTreeView::mouseDoubleClickEvent(event);
}

QModelIndexList ProjectTreeView::collectDraggedItems() {
    const QModelIndexList selected = m_project.selectedRows();
    if (std::ranges::any_of(selected,
                            [](const QModelIndex& row) { return liesUnderLockedScreen(*TreeRows::itemOf(row)); }))
        showError(m_project.prompts(), tr("Cannot drag because the screen is locked"));
    // The first selected row decides: if it cannot be dragged, nothing is.
    if (selected.isEmpty() || !TreeRows::itemOf(selected.first())->canDrag())
        return {};
    QModelIndexList rows;
    for (const QModelIndex& row : selected) {
        if (!TreeRows::itemOf(row)->canDrag())
            continue;
        // Rows that cannot be dragged are left out, but one at another depth calls off the whole
        // drag: depths of 3, 3 and 4 give an empty list.
        if (TreeRows::itemOf(row)->depth() != TreeRows::itemOf(selected.first())->depth())
            return {};
        rows << row;
    }
    return rows;
}

void ProjectTreeView::startDrag(Qt::DropActions actions) {
    const QModelIndexList rows = collectDraggedItems();
    if (rows.isEmpty())
        return;
    // Filled before Qt's drag begins, because dragEnterEvent refuses a drag while this list is
    // empty.
    m_dragged = {rows.begin(), rows.end()};
    // The drop moves the rows itself; the model refuses the removal that Qt asks for afterwards.
    QTreeView::startDrag(actions);
    m_dragged.clear();
    // Qt's startDrag returns when the drag is over. A drag that was cancelled or ended elsewhere
    // brings no dropEvent here, so the model is cleared at this point too.
    m_project.treeModel().setDraggedItems({});
}

void ProjectTreeView::dragEnterEvent(QDragEnterEvent* event) {
    // Accepts rows of this tree's own running drag, with no modifier key held, and while the
    // project takes commands and is in neither edit nor view mode.
    if (m_dragged.isEmpty() || !event->mimeData()->hasFormat(kTreeMimeType) ||
        event->keyboardModifiers() != Qt::NoModifier || !m_project.acceptsCommands() || m_project.isInEditMode() ||
        m_project.isInViewMode()) {
        event->ignore();
        return;
    }
    m_project.treeModel().setDraggedItems({m_dragged.begin(), m_dragged.end()});
    event->acceptProposedAction();
    // The base class is not called here, so the state it would have set for an internal move is
    // set by hand.
    setState(DraggingState);
}

void ProjectTreeView::dropEvent(QDropEvent* event) {
    // The model still needs the dragged rows during the drop, so they are cleared after it.
    QTreeView::dropEvent(event);
    m_project.treeModel().setDraggedItems({});
    scrollTo(currentIndex());
}

} // namespace tessarine::level
