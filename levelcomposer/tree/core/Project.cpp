/*
 * Drives the tree side of an open project: it keeps selection, edit or view mode and undo history
 * in step with the document and the storage. Larger changes run inside a Command. Commands nest,
 * and when the outermost ends, followSelection trims the selection, ends a mode that was left,
 * sets the current screen and scene and tells the listeners. Signals from document and storage
 * rebuild rows the same way. What is being typed is asked for before the layout changes, edit mode
 * ends or the history steps, and a faulty edit stops those.
 */
#include "levelcomposer/tree/core/Project.h"

#include "project/model/Messages.h"

#include <QScopedValueRollback>

namespace tessarine::level {

Project::Command::Command(Project& project) : m_project(project), m_step(std::in_place, project.m_history) {
    ++m_project.m_commands;
}

Project::Command::~Command() {
    // The history step closes first, so listeners told below find it ended. With two commands
    // open, the count falls from 2 to 1 and the inner one stops there.
    m_step.reset();
    if (--m_project.m_commands > 0)
        return;
    m_project.followSelection();
    emit m_project.contentChanged();
}

Project::Project(ProjectDataManager& storage)
    : m_storage(storage), m_structure(storage.context().document),
      m_history(m_structure, storage.context().clock, storage.context().settings.editor.logHistorySize),
      m_model(m_structure, storage.context().settings.editor,
              [this](const PropertyOwner& item) { return mayChange(item); }) {
    m_model.setObjectsToDrag([this] { return objectsToDrag(); });
    connectDocument();
    connectStorage();
    connect(&m_selection, &QItemSelectionModel::selectionChanged, this, &Project::followSelection);
    connect(&m_selection, &QItemSelectionModel::currentChanged, this, &Project::stateChanged);
    connect(&m_model, &TreeModel::treeModelChangedSignal, this, &Project::contentChanged);
    // Which references lead somewhere depends on where an item lies.
    connect(&m_structure, &ProjectStructure::moved, this, [this] { m_announced = {nullptr}; });
    connect(&m_model, &TreeModel::sceneUnchecked, this, &Project::selectCheckedSceneAbove);
    connect(&m_history, &LogHistoryManager::treeEditPlayed, this, &Project::selectPlayed);
    connect(&m_history, &LogHistoryManager::treeEditTaken, this, &Project::selectInPlace);
    connect(&m_history, &LogHistoryManager::modelEditsPlayed, this, &Project::showPlayed);
    m_history.setGuard([this](const QList<const PropertyOwner*>& items) { return areOpen(items); });
    // The document may already hold layouts when the controller is made, and their signals have
    // gone by then.
    startHistory();
    showCurrentLayout();
}

Project::~Project() = default;

void Project::connectDocument() {
    connect(&document(), &ProjectDocument::aboutToUnload, this, [this] {
        // Holds back followSelection until the model has been emptied. Edit mode is left first,
        // while the tree still stands, since that writes the item.
        const Command command(*this);
        switchOffEditMode();
        m_history.stopLog();
        m_resourceBaseReread = false;
        m_model.setupLayout(nullptr);
    });
    connect(&document(), &ProjectDocument::layoutsChanged, this, &Project::startHistory);
    connect(&document(), &ProjectDocument::currentLayoutChanged, this, &Project::showCurrentLayout);
}

void Project::connectStorage() {
    const StorageContext& context = m_storage.context();
    connect(&context, &StorageContext::editedLeaves, this, &Project::switchOffEditMode);
    connect(&context, &StorageContext::sceneReread, this, [this](const Scene* scene) { reloadRows(*scene); });
    connect(&context, &StorageContext::structureReread, this, [this] {
        if (const Layout* layout = document().currentLayout())
            reloadRows(*layout);
    });
    connect(&context, &StorageContext::resourceBaseReread, this, [this] { m_resourceBaseReread = true; });
    connect(&context, &StorageContext::lockStateChanged, this,
            [this](const Scene* scene) { m_model.refreshRows(scene, true); });
}

void Project::startHistory() {
    // Runs on each change of the layouts, so it must do nothing once recording has begun.
    if (!m_history.isRecording() && !document().layouts().empty())
        m_history.startLog(m_storage.getProjectName());
}

void Project::showCurrentLayout() {
    const Command command(*this);
    Layout* layout = document().currentLayout();
    if (layout)
        document().folderTree().matchScreens(layout->getScreenIds());
    m_model.setupLayout(layout);
    select(layoutModelIndex());
}

void Project::reloadRows(const PropertyOwner& owner) {
    const Command command(*this);
    // A persistent index follows its row through the reload and turns invalid when the row is
    // removed, which is what the check below relies on.
    const QPersistentModelIndex current = currentIndex();
    m_model.reload(owner);
    // The next command must not take a neighbour, which the selection model has made current, for what has gone.
    if (!current.isValid())
        m_selection.setCurrentIndex(selectedRows().value(0), QItemSelectionModel::NoUpdate);
    // The selected items may be the same ones with other values.
    m_announced = {nullptr};
}

void Project::setNotReady(bool notReady) {
    m_notReady = notReady;
    emit stateChanged();
}

void Project::setReadMode(bool readMode) {
    // Asked before the flag changes, while canEdit still answers for the old mode.
    emit pendingEditsNeeded();
    const Command command(*this);
    m_readMode = readMode;
}

void Project::setUpdating(bool updating) {
    m_updating = updating;
    emit stateChanged();
}

bool Project::acceptsCommands() const {
    return isReady() && document().currentLayout() && !m_readMode && !m_updating;
}

Layout& Project::addLayout(std::unique_ptr<Layout> layout) {
    // Without a current layout there is nothing to copy from, and the layout goes in as it was
    // passed.
    if (const Layout* current = document().currentLayout()) {
        layout->setNewLayout(true);
        layout->syncWithLayout(*current);
    }
    Layout& added = document().addLayout(std::move(layout));
    document().setModified();
    return added;
}

void Project::changeLayout(Layout* layout) {
    if (!layout || layout == document().currentLayout())
        return;
    if (!takePendingEdits())
        return;
    const Command command(*this);
    // Declared after the command, so it is undone first: when the command's end emits
    // stateChanged, isReady no longer sees the rebuilding.
    const QScopedValueRollback rebuilding(m_notReady, true);
    switchOffEditMode();
    if (!isMultiUser())
        return document().changeLayout(*layout);
    m_storage.splitFiles().alignLayouts();
    // Somebody may have deleted it.
    if (document().layoutIndex(layout) < 0)
        return;
    m_storage.locks().checkScenesLock(*layout);
    document().setCurrentLayout(layout);
}

void Project::deleteLayout(const Layout* layout) {
    if (!takePendingEdits())
        return;
    const Command command(*this);
    if (layout == document().currentLayout())
        switchOffEditMode();
    // It may be the only one that holds somebody's latest work.
    if (isMultiUser() && !(m_storage.refresher().updateProject() && m_storage.splitFiles().alignLayouts()))
        return;
    // Another layout must be current before this one goes. Deleting the current one at index 0
    // turns to index 1; at index 2 it turns to index 0.
    if (layout == document().currentLayout())
        changeLayout(document().layoutAt(document().currentLayoutIndex() == 0 ? 1 : 0));
    document().deleteLayout(layout);
}

int Project::currentScreenPosition() const {
    const Screen* screen = document().currentScreen();
    // A screen that the folder tree does not list gives -1, which becomes 0.
    return screen ? std::max(document().folderTree().getScreenIDs().indexOf(screen->id()), 0) : 0;
}

QModelIndex Project::currentIndex() const {
    // The current cell may lie in another column, but only name cells are ever selected, so
    // comparisons with the selection need this column.
    return m_selection.currentIndex().siblingAtColumn(TreeRows::NameColumn);
}

QModelIndexList Project::selectedRows() const {
    // Only the name column can be selected.
    return m_selection.selectedIndexes();
}

QList<PropertyOwner*> Project::selectedItems() const {
    QList<PropertyOwner*> items;
    // Starting with null in the set drops rows that have no item.
    QSet<const PropertyOwner*> listed{nullptr};
    for (const QModelIndex& row : selectedRows()) {
        if (PropertyOwner* item = TreeRows::ownerOf(row); !listed.contains(item)) {
            listed << item;
            items << item;
        }
    }
    return items;
}

TreeItem* Project::leadItem() const {
    // A row deselected with Ctrl stays current in Qt, so the current row counts only while it is
    // selected; otherwise the first selected row leads.
    return m_selection.isSelected(currentIndex()) ? currentItem() : TreeRows::itemOf(selectedRows().value(0));
}

ObjectsDrag Project::objectsToDrag() const {
    const TreeItem* item = currentItem();
    const SceneObject* object = item ? item->sceneObject() : nullptr;
    return {m_storage.getProjectDir(), object ? QList<int>{object->id()} : QList<int>()};
}

SceneObject* Project::selectedObject() const {
    const TreeItem* item = leadItem();
    return item ? item->sceneOrObject() : nullptr;
}

void Project::select(const QModelIndex& index) {
    if (index.isValid())
        m_selection.setCurrentIndex(index.siblingAtColumn(TreeRows::NameColumn), QItemSelectionModel::ClearAndSelect);
}

bool Project::select(const PropertyOwner* item) {
    const QModelIndex index = m_model.indexForOwner(item, document().currentScreen());
    select(index);
    return index.isValid();
}

PropertyOwner* Project::selectById(int id) {
    const Layout* layout = document().currentLayout();
    if (!layout)
        return nullptr;
    // Screens are searched before scenes and objects, so an id that both use finds the screen. An
    // item without a row gives null, although it exists.
    PropertyOwner* item = layout->getScreenById(id);
    if (!item)
        item = layout->findObject(id);
    return select(item) ? item : nullptr;
}

void Project::selectCheckedSceneAbove(const QModelIndex& index) {
    // Walks up from the unchecked row to the nearest checked one. With rows 0 and 2 checked and
    // row 3 unchecked, row 2 is selected; with none checked above, the selection stays.
    for (int row = index.row() - 1; row >= 0; --row) {
        if (TreeRows::itemOf(index.siblingAtRow(row))->isChecked())
            return select(index.siblingAtRow(row));
    }
}

void Project::selectPlayed(const PropertyOwner* item, const PropertyOwner* parent) {
    if (const QModelIndex holder = m_model.indexForOwner(parent, document().currentScreen()); holder.isValid())
        select(m_model.index(m_structure.rowOf(*item, *parent), 0, holder));
}

void Project::selectInPlace(const PropertyOwner* chosen, const TreePlace& place) {
    if (chosen && select(chosen))
        return;
    const QModelIndex holder = m_model.indexForOwner(place.parent, document().currentScreen());
    if (!holder.isValid())
        return;
    // Prefers the row before the place: place 3 selects row 2, and place 0 selects row 0, which
    // has moved up. A holder with no rows left is selected itself.
    const QModelIndex left = m_model.index(std::max(place.row - 1, 0), 0, holder);
    select(left.isValid() ? left : holder);
}

void Project::showPlayed(const QList<PropertyOwner*>& items) {
    QModelIndex elsewhere;
    for (const PropertyOwner* item : items) {
        // Climbs from a nested object to the outermost one, whose row tells the screen.
        while (item->ownerObject())
            item = item->ownerObject();
        const QModelIndex index = m_model.indexForOwner(item, document().currentScreen());
        const Screen* screen = index.isValid() ? TreeRows::itemOf(index)->holdingScreen() : nullptr;
        // One item on the present screen is enough to leave the selection alone. Otherwise the
        // first row found elsewhere is selected, and followSelection then turns to its screen.
        if (screen == document().currentScreen())
            return;
        if (screen && !elsewhere.isValid())
            elsewhere = index;
    }
    select(elsewhere);
}

void Project::followSelection() {
    if (m_commands > 0 || m_following)
        return;
    {
        // The select calls below signal a selection change and would re-enter this method. The
        // flag is dropped before the signals at the end, so a listener that selects something else
        // gets a full pass.
        const QScopedValueRollback following(m_following, true);
        // The guard is asked before anything is written or switched. leavesEditMode also holds
        // outside edit mode, for instance with several rows selected, hence the extra test.
        if (m_leaveGuard && (leavesScreen() || (isInEditMode() && leavesEditMode()))) {
            if (const PropertyOwner* kept = m_leaveGuard())
                select(kept);
        }
        const QModelIndexList rows = selectedRows();
        // Outside edit mode switchOffEditMode returns true. It fails only while an editor holds
        // back a faulty edit, and then the selection returns to the edited item.
        if (leavesEditMode() && !switchOffEditMode())
            select(m_editSession.edited());
        if (rows.size() != 1 || m_viewed != rows.first())
            m_viewed = QModelIndex();
        normaliseSelection();
        if (const TreeItem* item = leadItem())
            makeCurrent(*item);
    }
    const QList<PropertyOwner*> items = selectedItems();
    // reloadRows and the handler for moved items store one null pointer here. selectedItems never
    // lists null, so that value differs from any selection and forces the signal even for the same
    // items.
    if (const QList<QPointer<PropertyOwner>> selected(items.begin(), items.end()); selected != m_announced) {
        m_announced = selected;
        emit selectionChanged();
    }
    emit stateChanged();
}

bool Project::leavesEditMode() const {
    const QModelIndexList rows = selectedRows();
    // No row, or several, counts as leaving, even when all of them lie in the edited scene.
    return rows.size() != 1 || !m_editSession.covers(TreeRows::ownerOf(rows.first()));
}

bool Project::leavesScreen() const {
    const TreeItem* item = leadItem();
    const Screen* next = item ? item->holdingScreen() : nullptr;
    // A row that belongs to no screen does not count as leaving; makeCurrent then keeps the screen
    // too.
    return next && next != document().currentScreen();
}

void Project::normaliseSelection() {
    const QModelIndexList rows = selectedRows();
    // Clearing the selection brings the current row back, if there is one.
    if (rows.isEmpty())
        return select(currentIndex());
    const PropertyOwner* first = TreeRows::ownerOf(rows.first());
    QItemSelection alike;
    for (const QModelIndex& row : rows) {
        // The first selected row decides the type: of types A, B, A the first and third rows stay.
        // Rows without an item are dropped.
        if (const PropertyOwner* item = TreeRows::ownerOf(row); first && item && item->type() == first->type())
            alike.select(row, row);
    }
    // Each row was added as a range of its own, so the number of ranges equals the number of rows
    // kept.
    if (alike.size() == rows.size())
        return;
    m_selection.select(alike, QItemSelectionModel::ClearAndSelect);
    if (!m_selection.isSelected(currentIndex()))
        m_selection.setCurrentIndex(rows.first(), QItemSelectionModel::NoUpdate);
}

void Project::makeCurrent(const TreeItem& item) {
    Screen* screen = item.holdingScreen();
    if (!screen || !item.getPropertyOwner())
        return;
    if (screen != document().currentScreen())
        document().setCurrentScreen(screen);
    document().setCurrentScene(item.getPropertyOwner()->holdingScene());
}

void Project::changeTreeItemEditMode() {
    if (!isMultiUser() || m_updating || m_commands > 0)
        return;
    const Command command(*this);
    PropertyOwner* item = TreeRows::ownerOf(currentIndex());
    // Has to be asked before edit mode is switched off, after which the session holds no item.
    const bool onlyLeaves = m_editSession.covers(item);
    if (!switchOffEditMode() || !item || onlyLeaves || !acceptsCommands())
        return;
    m_viewed = QModelIndex();
    // Several selected rows would count as leaving, and the end of this command would switch the
    // new edit mode off again.
    select(currentIndex());
    m_history.clear();
    m_editSession.switchOnEditMode(*item);
}

bool Project::takePendingEdits() {
    emit pendingEditsNeeded();
    bool all = true;
    // Listeners write to a local variable that is read right after the emit, so they must be
    // connected directly; a queued slot would come too late.
    emit pendingEditsTaken(&all);
    return all;
}

bool Project::switchOffEditMode() {
    if (!isInEditMode())
        return true;
    if (!takePendingEdits())
        return false;
    const Command command(*this);
    m_editSession.switchOffEditMode();
    // Without the lock an undo would change what others may be writing.
    m_history.clear();
    emit editModeLeft();
    return true;
}

void Project::changeTreeItemViewMode() {
    if (!isMultiUser() || !isReady() || m_updating || m_commands > 0)
        return;
    const Command command(*this);
    // Ending view mode is the whole command if it was on, whichever row is current.
    if (std::exchange(m_viewed, QModelIndex()).isValid())
        return;
    if (!switchOffEditMode())
        return;
    // showNewest may replace objects and rebuild rows, so the row is held by a persistent index
    // and the item pointer is not used afterwards.
    const QPersistentModelIndex row = currentIndex();
    if (PropertyOwner* item = TreeRows::ownerOf(row); item && m_editSession.showNewest(*item))
        m_viewed = row;
}

PanelAccess Project::panelAccess() const {
    if (m_readMode || isInViewMode())
        return PanelAccess::ReadOnly;
    const QList<PropertyOwner*> items = selectedItems();
    const auto isOpen = [this](const PropertyOwner* item) { return mayChange(*item); };
    // all_of is true for an empty list, so an empty selection needs its own test to give Disabled.
    return !items.isEmpty() && std::ranges::all_of(items, isOpen) ? PanelAccess::Editable : PanelAccess::Disabled;
}

bool Project::canEdit(const PropertyOwner* item) const {
    return !m_readMode && (!isMultiUser() || m_editSession.covers(item));
}

bool Project::canPlay() const {
    return acceptsCommands() && (!isMultiUser() || isInEditMode());
}

bool Project::areOpen(const QList<const PropertyOwner*>& items) const {
    const auto locked = std::ranges::find_if(items, [](const PropertyOwner* item) { return isUserLocked(*item); });
    if (locked == items.end())
        return true;
    prompts().warn(message(Message::Warning), lockedText(userLockOf(**locked)->getName()));
    return false;
}

bool Project::play(bool (LogHistoryManager::*step)(const PropertyOwner*), const PropertyOwner* shown) {
    if (!canPlay() || !takePendingEdits())
        return false;
    const Command command(*this);
    const bool played = (m_history.*step)(shown);
    // The flag stays set until the project is unloaded, so each later undo or redo adjusts to the
    // images again.
    if (m_resourceBaseReread)
        document().followImages();
    return played;
}

} // namespace tessarine::level
