/*
 * Tells which commands of the project tree are available and carries them out. run leaves copying
 * and pasting to the clipboard, which makes its own checks, and asks isEnabled before anything
 * else. New items are described by a table, built detached and added once the parent is locked. A
 * deletion asks the user again for as long as colleagues bring in something that was not on the
 * list shown. Lock flags are written item by item, in each layout that has the item. While the
 * object lives, rows dropped in the tree are moved through its editor.
 */
#include "levelcomposer/tree/core/commands/TreeCommands.h"

#include "project/model/Messages.h"

namespace tessarine::level {
namespace {

struct Creation {
    TreeCommand command;
    ItemKind kind;
    Placement placement;
    /// Appends to the layout, whatever is selected.
    bool inLayout = false;
};

// isEnabled, run and create all find a creating command here, so a new one for an existing kind
// needs just a row. The search takes the first match, so a command must not be listed twice.
constexpr Creation kCreations[] = {
    {TreeCommand::NewFolder, ItemKind::Folder, Placement::Into, true},
    {TreeCommand::NewFolderInItem, ItemKind::Folder, Placement::Into},
    {TreeCommand::NewFolderAfterItem, ItemKind::Folder, Placement::After},
    {TreeCommand::NewScreen, ItemKind::Screen, Placement::Into, true},
    {TreeCommand::NewScreenInItem, ItemKind::Screen, Placement::Into},
    {TreeCommand::NewScreenAfterItem, ItemKind::Screen, Placement::After},
    {TreeCommand::NewSceneInItem, ItemKind::Scene, Placement::Into},
    {TreeCommand::NewSceneAfterItem, ItemKind::Scene, Placement::After},
    {TreeCommand::NewSceneObjectInItem, ItemKind::Object, Placement::Into},
    {TreeCommand::NewSceneObjectAfterItem, ItemKind::Object, Placement::After},
};

/// Null for a command that creates nothing.
const Creation* creationOf(TreeCommand command) {
    const auto* found = std::ranges::find(kCreations, command, &Creation::command);
    return found == std::end(kCreations) ? nullptr : found;
}

// A command with inLayout ignores the selection for its availability as well as for its target,
// since both ask here.
TreeTarget targetOf(const Creation& creation, const Project& project) {
    return {creation.inLayout ? project.layoutModelIndex() : project.currentIndex(), creation.placement};
}

std::unique_ptr<Scene> createScene(ModelContext& context, int id, const NewItem& wish) {
    auto scene = std::make_unique<Scene>(context, id, wish.name);
    scene->setPropertyValueSilently("w", floatToText(wish.width));
    scene->setPropertyValueSilently("h", floatToText(wish.height));
    // Puts the position in the middle of an area of the scene's own size that starts at 0, 0: a
    // scene of 1920 by 1080 gets x 960 and y 540.
    scene->setPropertyValueSilently("x", floatToText(wish.width / 2));
    scene->setPropertyValueSilently("y", floatToText(wish.height / 2));
    scene->centrePivot();
    return scene;
}

/// The screen or scene of `layout` that has the item's id; else null.
PropertyOwner* twinIn(const Layout& layout, const PropertyOwner& item) {
    // Expects a screen or a scene; whatever is not a screen is looked up among the scenes.
    if (item.kind() == ItemKind::Screen)
        return layout.getScreenById(item.id());
    return layout.getSceneById(item.id());
}

/// Taking a lock may bring in a layout that somebody has added.
void forEachLayout(const ProjectDocument& document, const std::function<void(const Layout&)>& visit) {
    // The layout is fetched by index on each turn because an iterator might not survive a list
    // that grows during a visit. A layout appended meanwhile is visited, too.
    for (int index = 0; document.layoutAt(index); ++index)
        visit(*document.layoutAt(index));
}

bool hasLockedFlag(const PropertyOwner& item) {
    const auto* screen = qobject_cast<const Screen*>(&item);
    // What is not a screen must be a scene, as the cast does not check it. The same holds for
    // setLockedFlag.
    return screen ? screen->isLocked() : static_cast<const Scene&>(item).isLocked();
}

void setLockedFlag(PropertyOwner& item, bool locked) {
    if (auto* screen = qobject_cast<Screen*>(&item))
        screen->setLocked(locked);
    else
        static_cast<Scene&>(item).setLocked(locked);
    item.setProjectModified();
}

} // namespace

TreeCommands::TreeCommands(Project& project, ItemQuestions& questions) : m_project(project), m_questions(questions) {
    // The handler holds a bare pointer to this object, so the destructor has to take it back, or a
    // later drop would call into a destroyed object.
    project.treeModel().setDropHandler([this](const QModelIndexList& rows, const QModelIndex& parent, int row) {
        return m_editor.moveItems(rows, parent, row, HistoryAction::MoveInTree);
    });
}

TreeCommands::~TreeCommands() {
    m_project.treeModel().setDropHandler({});
}

bool TreeCommands::isEnabled(TreeCommand command) const {
    const TreeItem* item = m_project.singleItem();
    // Tested before acceptsCommands, since copying needs only a project that is ready. It stays
    // enabled for several rows, so that the clipboard can explain why they cannot be copied
    // together.
    if (command == TreeCommand::Copy)
        return m_project.isReady() && (m_project.selectedItems().size() > 1 || (item && item->parentItem()));
    if (!m_project.acceptsCommands())
        return false;
    switch (command) {
    case TreeCommand::Cut:
        // The clipboard would treat a cut in multi-user work as a copy, so the command is not
        // offered there.
        return isEnabled(TreeCommand::Copy) && !m_project.isMultiUser();
    case TreeCommand::PasteInto:
        return m_clipboard.canPaste(Placement::Into);
    case TreeCommand::PasteAfter:
        return m_clipboard.canPaste(Placement::After);
    case TreeCommand::PasteLinkInto:
        return m_clipboard.canPasteLink(Placement::Into);
    case TreeCommand::PasteLinkAfter:
        return m_clipboard.canPasteLink(Placement::After);
    case TreeCommand::Delete:
        return !deletableRows().isEmpty();
    case TreeCommand::MakeSceneUnshared:
        // Unsharing takes the scene off this screen, so a locked one is refused. The two lock
        // commands below do not ask for that, as they must also be able to unlock.
        return item && item->scene() && item->scene()->isShared() && !item->isLocked();
    case TreeCommand::LockScreen:
        return item && item->screen();
    case TreeCommand::LockScene:
        return item && item->scene();
    case TreeCommand::Undo:
        return m_project.canUndo();
    case TreeCommand::Redo:
        return m_project.canRedo();
    default:
        // A command that has neither a case above nor a row in the table, such as LockAll, is
        // enabled whenever commands are accepted.
        const Creation* creation = creationOf(command);
        return !creation || targetOf(*creation, m_project).isOpenTo(creation->kind);
    }
}

void TreeCommands::run(TreeCommand command) {
    emit m_project.pendingEditsNeeded();
    switch (command) {
    // The clipboard commands return before isEnabled is asked. They test their own conditions, and
    // a refusal here could keep refusesPaste from forgetting the row during an update.
    case TreeCommand::Copy:
        return m_clipboard.copyTreeItem();
    case TreeCommand::Cut:
        return m_clipboard.cutTreeItem();
    case TreeCommand::PasteInto:
        return m_clipboard.pasteTreeItem(Placement::Into);
    case TreeCommand::PasteAfter:
        return m_clipboard.pasteTreeItem(Placement::After);
    case TreeCommand::PasteLinkInto:
        return m_clipboard.pasteSharedTreeItem(Placement::Into);
    case TreeCommand::PasteLinkAfter:
        return m_clipboard.pasteSharedTreeItem(Placement::After);
    default:
        break;
    }
    // Asked again at this point, so that the code below can rely on it: create on its target,
    // deleteTreeItem on at least one row, toggleLocked on a current screen or scene.
    if (!isEnabled(command))
        return;
    if (creationOf(command))
        create(command);
    else if (command == TreeCommand::Delete)
        deleteTreeItem();
    else if (command == TreeCommand::MakeSceneUnshared)
        m_clipboard.makeSceneUnshared();
    else if (command == TreeCommand::LockAll || command == TreeCommand::UnlockAll)
        setAllLocked(command == TreeCommand::LockAll);
    else if (command == TreeCommand::LockScreen || command == TreeCommand::LockScene)
        toggleLocked();
    else if (command == TreeCommand::Undo)
        m_project.undo();
    else if (command == TreeCommand::Redo)
        m_project.redo();
}

void TreeCommands::create(TreeCommand command) {
    // Must be called with a command from the table, as the result is used without a test for null;
    // run makes sure of it.
    const Creation& creation = *creationOf(command);
    const TreeTarget target = targetOf(creation, m_project);
    using OwnStale = TreeTransaction::OwnStale;
    TreeTransaction transaction(m_project,
                                command == TreeCommand::NewSceneObjectInItem ? OwnStale::TakeOver : OwnStale::Wait);

    // An object is created without a question, under a fixed name. For the other kinds an empty
    // answer means that the user cancelled.
    const std::optional<NewItem> wish =
        creation.kind == ItemKind::Object
            ? NewItem{"new_object"}
            : m_questions.askNewItem(creation.kind, *m_project.document().currentLayout());
    // The name of the error screen is reserved, so a new screen cannot take it.
    if (!wish || (creation.kind == ItemKind::Screen && wish->name == kErrorScreenName))
        return;
    // The lock is taken only after the user has answered, and the item is built only once the lock
    // is held, so a refused lock uses up no id.
    if (transaction.lockChildrenOf(target.parent()))
        m_editor.addItem(buildItem(creation.kind, *wish), target);
}

DetachedItem TreeCommands::buildItem(ItemKind kind, const NewItem& wish) {
    ModelContext& context = m_project.document().context();
    // A folder has an id only in multi-user work and otherwise gets kNoId. That is why the failure
    // test below is tied to needsId: for such a folder a missing id is no error.
    const bool needsId = kind != ItemKind::Folder || m_project.isMultiUser();
    const int id = needsId ? context.createID() : kNoId;
    // A negative number means that no id could be had; the caller then passes an empty item on to
    // the editor.
    if (needsId && id < 0)
        return {};
    if (kind == ItemKind::Folder)
        return DetachedItem::of(std::make_unique<ProjectFolder>(context, id, wish.name));
    if (kind == ItemKind::Screen)
        return DetachedItem::of(
            DetachedScreen{std::make_unique<Screen>(*m_project.document().currentLayout(), id, wish.name)});
    if (kind == ItemKind::Scene)
        return DetachedItem::of(createScene(context, id, wish));
    // A new object begins as an image of no size.
    auto object = std::make_unique<SceneObject>(context, id, "image", wish.name);
    object->setPropertyValueSilently("w", "0");
    object->setPropertyValueSilently("h", "0");
    return DetachedItem::of(std::move(object));
}

QModelIndexList TreeCommands::deletableRows() const {
    const QModelIndexList selected = m_project.selectedRows();
    const QSet<QModelIndex> all(selected.begin(), selected.end());
    // Climbs from the parent of the row until it meets a selected row or passes the top. With a
    // folder and a scene two levels below it selected, the climb from the scene passes the screen
    // and stops at the folder, so the scene is skipped: it goes with the folder anyway.
    const auto liesBelowSelected = [&](QModelIndex row) {
        do
            row = row.parent();
        while (row.isValid() && !all.contains(row));
        return row.isValid();
    };
    QModelIndexList rows;
    for (const QModelIndex& row : selected) {
        // Rows without a parent and locked rows cannot be deleted. If nothing is left, the command
        // is disabled.
        if (row.parent().isValid() && !TreeRows::itemOf(row)->isLocked() && !liesBelowSelected(row))
            rows << row;
    }
    return rows;
}

void TreeCommands::deleteTreeItem() {
    const Project::Command command(m_project);
    const QModelIndexList chosen = deletableRows();
    // Persistent, because the tree may change while the question is open or between two rounds.
    const QList<QPersistentModelIndex> rows(chosen.begin(), chosen.end());
    QStringList news;
    do {
        // Built anew in each round, so that the next question lists what the last one did not know
        // of.
        const DeletionScope scope(m_project, rows);
        if (!scope.lockedItem().isEmpty())
            return m_project.prompts().warn(message(Message::Warning), lockedText(scope.lockedItem()));
        const Answer answer = askDeletion(scope, news, rows);
        // Cleared after the question has used it. Only a Yes can fill it again, so No and Cancel
        // end the loop.
        news.clear();
        if (answer == Answer::Yes) {
            // Gives back what colleagues have added or changed since the scope was made. If there
            // is something, the user is asked again with those entries listed; if not, the
            // deletion is finished.
            news = m_editor.deleteSeen(rows, scope);
        } else if (answer == Answer::No) {
            // In this question No stands for hiding the rows instead of deleting them.
            for (const QPersistentModelIndex& row : rows)
                m_editor.hideItem(row);
        }
    } while (!news.isEmpty() && std::ranges::all_of(rows, &QPersistentModelIndex::isValid));
}

Answer TreeCommands::askDeletion(const DeletionScope& scope, const QStringList& news,
                                 const QList<QPersistentModelIndex>& rows) {
    // There must be a valid first row: run ensures that there is one, and the loop goes on only
    // while all rows are valid.
    const TreeItem& first = *TreeRows::itemOf(rows.first());
    // Hiding it would hide it on those, too.
    const bool staysElsewhere = rows.size() == 1 && first.scene() && first.scene()->isShared();
    // Without this the question offers just Yes and Cancel, and the hiding branch of the caller
    // cannot be reached.
    const bool canHide = first.sceneOrObject() && !staysElsewhere;
    QString question = staysElsewhere ? QObject::tr("Take the scene off this screen? The others keep it.")
                                      : message(canHide ? Message::DeleteOrHide : Message::ConfirmDeleteFromProject);
    if (m_project.isMultiUser())
        question += '\n' + QObject::tr("In a shared project a deletion cannot be undone.");
    return m_project.prompts().ask(
        {.title = message(Message::Deletion),
         .text = question,
         .answers = canHide ? Answer::Yes | Answer::No | Answer::Cancel : Answer::Yes | Answer::Cancel,
         // What a colleague has just saved must not go by a second press of the same key.
         .preferred = news.isEmpty() ? Answer::Yes : Answer::Cancel,
         .informativeText =
             news.isEmpty() ? listed(scope.lines())
                            : QObject::tr("Another user has added or changed this meanwhile:") + '\n' + listed(news)});
}

void TreeCommands::toggleLocked() {
    const Project::Command command(m_project);
    PropertyOwner& item = *m_project.currentItem()->getPropertyOwner();
    // The wish is the opposite of what the menu showed, whatever a re-reading brings.
    const bool locked = !hasLockedFlag(item);
    // The current layout goes first. If its lock or its saving fails, the other layouts are left
    // as they are, so that they do not get ahead of it.
    if (!setLocked(*m_project.document().currentLayout(), item, locked))
        return;
    forEachLayout(m_project.document(), [&](const Layout& layout) {
        // The current layout is visited again here but passed over, as its flag already has the
        // wanted value. The test also spares counterparts that need no change a transaction.
        if (PropertyOwner* twin = twinIn(layout, item); twin && hasLockedFlag(*twin) != locked)
            setLocked(layout, *twin, locked);
    });
}

void TreeCommands::setAllLocked(bool locked) {
    const Project::Command command(m_project);
    // Each item is handled by itself, so one whose lock is refused does not keep the rest from
    // being set.
    forEachLayout(m_project.document(), [&](const Layout& layout) {
        for (Screen* screen : layout.getScreens())
            setLocked(layout, *screen, locked);
        for (Scene* scene : layout.getScenes())
            setLocked(layout, *scene, locked);
    });
}

bool TreeCommands::setLocked(const Layout& layout, PropertyOwner& item, bool locked) {
    // One transaction for each item, so locking everything does not need all the locks at the same
    // time.
    TreeTransaction transaction(m_project);
    // Has to come before the lock is requested, because the flag to be changed is itself a lock
    // set by a user.
    transaction.ignoreUserLocks();
    auto* screen = qobject_cast<Screen*>(&item);
    auto* scene = qobject_cast<Scene*>(&item);
    // The item must be a screen or a scene, since a null scene would be dereferenced here.
    if (!(screen ? transaction.lockScreen(*screen) : transaction.lockScene(layout, *scene)))
        return false;
    // Each write has all colleagues read the item again.
    if (hasLockedFlag(item) == locked)
        return true;
    // Reached only with the lock held and a flag that still differs, so the save below always
    // carries a real change.
    setLockedFlag(item, locked);
    return screen ? transaction.saveScreen(*screen) : transaction.saveScene(layout, *scene);
}

} // namespace tessarine::level
