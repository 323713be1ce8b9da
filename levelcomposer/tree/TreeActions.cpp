/*
 * Builds an action for each row of one table and keeps its text, enabled state and shortcut in
 * step with the project, the language and the view. A triggered action goes through `run`, which
 * hands expanding and collapsing to the view and the rest to the tree's commands. Changes of the
 * project, and events caught on the view, lead back to `update`, which `retranslate` also ends
 * with. The context menu draws on the same map of actions, so what a menu entry offers and what
 * its shortcut does cannot drift apart.
 */
#include "levelcomposer/tree/TreeActions.h"

#include "common/ui/Icons.h"
#include "common/ui/WaitCursor.h"
#include "levelcomposer/tree/core/commands/TreeMenu.h"
#include "project/model/Messages.h"

#include <QApplication>
#include <QMenu>

namespace tessarine::level {
namespace {

using enum TreeCommand;

// One line of the table. The texts are stored untranslated and looked up again in `retranslate`,
// so a change of language needs no new actions.
struct ActionRow {
    TreeCommand command;
    const char* name;
    const char* icon;
    /// Null where the text follows the current row.
    const char* text;
    // When null, the action gets an empty tool tip, and Qt then shows the action's text instead.
    const char* toolTip = nullptr;
    // Null gives an empty key sequence. The paste rows leave it so because `updatePasteShortcuts`
    // deals out their keys row by row.
    const char* shortcut = nullptr;
};

// `update` and `retranslate` use `action()` for these rows without a null check, and the code for
// undo, locking and pasting does so for its commands by name. A command used there must therefore
// keep its row here. The translation context has to stay the one that `translated` asks for, or
// the texts are not found.
constexpr ActionRow kActions[] = {
    {NewFolder, "actionAddNewFolder", "folder-add", QT_TRANSLATE_NOOP("MainWindow", "Add a folder...")},
    {NewFolderInItem, "actionCreateNewFolderInItem", "folder-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a folder in the current item...")},
    {NewFolderAfterItem, "actionCreateNewFolderAfterItem", "folder-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a folder after the current item...")},
    {NewScreen, "actionAddNewScreen", "screen-add", QT_TRANSLATE_NOOP("MainWindow", "Add a screen...")},
    {NewScreenInItem, "actionCreateNewScreenInItem", "screen-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a screen in the current item...")},
    {NewScreenAfterItem, "actionCreateNewScreenAfterItem", "screen-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a screen after the current item...")},
    {NewSceneInItem, "actionCreateNewSceneInItem", "scene-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a scene in the current item...")},
    {NewSceneAfterItem, "actionCreateNewSceneAfterItem", "scene-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a scene after the current item...")},
    {NewSceneObjectInItem, "actionCreateNewSceneObjectInItem", "image-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a scene object in the current item...")},
    {NewSceneObjectAfterItem, "actionCreateNewSceneObjectAfterItem", "image-add",
     QT_TRANSLATE_NOOP("MainWindow", "Create a scene object after the current item...")},
    {Copy, "actionCopyTreeItem", "copy", QT_TRANSLATE_NOOP("MainWindow", "Copy"),
     QT_TRANSLATE_NOOP("MainWindow", "Copy item"), "Ctrl+C"},
    {Cut, "actionCutTreeItem", "cut", QT_TRANSLATE_NOOP("MainWindow", "Cut"),
     QT_TRANSLATE_NOOP("MainWindow", "Cut item"), "Ctrl+X"},
    {PasteInto, "actionPasteTreeItemIntoItem", "paste-into",
     QT_TRANSLATE_NOOP("MainWindow", "Paste into current item")},
    {PasteAfter, "actionPasteTreeItemAfterItem", "paste-after",
     QT_TRANSLATE_NOOP("MainWindow", "Paste after current item")},
    {PasteLinkInto, "actionPasteSharedTreeItemIntoItem", "paste-link",
     QT_TRANSLATE_NOOP("MainWindow", "Paste as link into current item")},
    {PasteLinkAfter, "actionPasteSharedTreeItemAfterItem", "paste-link",
     QT_TRANSLATE_NOOP("MainWindow", "Paste as link after current item")},
    {Delete, "actionDeleteTreeItem", "delete", QT_TRANSLATE_NOOP("MainWindow", "Delete..."),
     QT_TRANSLATE_NOOP("MainWindow", "Delete item")},
    {MakeSceneUnshared, "actionMakeSceneUnshared", "scene", QT_TRANSLATE_NOOP("MainWindow", "Make the scene unshared")},
    {LockAll, "actionLockAll", "lock", QT_TRANSLATE_NOOP("MainWindow", "Lock all")},
    {UnlockAll, "actionUnlockAll", "unlock", QT_TRANSLATE_NOOP("MainWindow", "Unlock all")},
    {LockScreen, "actionLockScreen", "screen-locked", nullptr},
    {LockScene, "actionLockScene", "scene-locked", nullptr},
    {Undo, "actionUndoChanges", "undo", QT_TRANSLATE_NOOP("MainWindow", "Undo"),
     QT_TRANSLATE_NOOP("MainWindow", "Отменяет последнее действие"), "Ctrl+Z"},
    {Redo, "actionRedoChanges", "redo", QT_TRANSLATE_NOOP("MainWindow", "Redo"),
     QT_TRANSLATE_NOOP("MainWindow", "Повторяет последнее отмененное действие"), "Ctrl+Y"},
    {Collapse, "actionCollapseItem", "collapse", QT_TRANSLATE_NOOP("MainWindow", "Collapse item and its subitems")},
    {Expand, "actionExpandItem", "expand", QT_TRANSLATE_NOOP("MainWindow", "Expand item and its subitems")},
};

// Null becomes an empty string, which clears the text or tool tip that it is given to.
QString translated(const char* text) {
    return text ? QCoreApplication::translate("MainWindow", text) : QString();
}

} // namespace

// The loop must finish before `retranslate`, since that reaches for the action of every row and,
// through `update`, for the paste and lock actions too.
TreeActions::TreeActions(TreeCommands& commands, ProjectTreeView& view) : m_commands(commands), m_view(view) {
    for (const ActionRow& row : kActions) {
        // This object is the parent and so deletes the action; the map only holds a guarded
        // pointer to it.
        auto* created = new QAction(icon(row.icon), {}, this);
        created->setObjectName(row.name);
        created->setShortcut(QKeySequence(QString(row.shortcut)));
        connect(created, &QAction::triggered, this, [this, command = row.command] { run(command); });
        m_actions[row.command] = created;
    }
    retranslate();

    Project& project = commands.project();
    connect(&project, &Project::stateChanged, this, &TreeActions::update);
    // A change of the history lists refreshes just these two actions, without going through the
    // whole table.
    connect(&project.history(), &LogHistoryManager::listsChanged, this, [this] {
        for (const TreeCommand command : {Undo, Redo})
            action(command)->setEnabled(isEnabled(command));
    });
    // The view's own language and enabled events drive the refresh in `eventFilter`.
    view.installEventFilter(this);
    view.setContextMenuPolicy(Qt::CustomContextMenu);
    connect(&view, &QWidget::customContextMenuRequested, this, &TreeActions::showProjectTreeContextMenu);
}

// Uses `find`, as `operator[]` would add empty entries. An action of the window that has since
// been deleted also comes back as null, because the map holds it by `QPointer`.
QAction* TreeActions::action(TreeCommand command) const {
    const auto found = m_actions.find(command);
    return found == m_actions.end() ? nullptr : found->second.data();
}

bool TreeActions::isEnabled(TreeCommand command) const {
    // While the tree is disabled, as for the drawing of a spline, the shortcuts must not change it either.
    return m_view.isEnabled() && m_commands.isEnabled(command);
}

bool TreeActions::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    else if (event->type() == QEvent::EnabledChange)
        update();
    // The events are only observed: returning false lets the view handle them as usual.
    return false;
}

void TreeActions::run(TreeCommand command) {
    if (command == Collapse || command == Expand)
        return m_view.setCurrentItemExpanded(command == Expand);
    if (command == MakeSceneUnshared) {
        // Lives until the command has returned, so the cursor covers the whole run.
        const WaitCursor waiting;
        return m_commands.run(command);
    }
    // Persistent, so that it still points to the same row when the command inserts others above
    // it. A plain index could not be compared after the model has changed.
    const QPersistentModelIndex former = m_view.currentIndex();
    m_commands.run(command);
    // The others have been asked for their names.
    const bool addsObject = command == NewSceneObjectInItem || command == NewSceneObjectAfterItem;
    // An unchanged current row means that no new object was selected, and editing now would rename
    // the old one.
    if (!addsObject || m_view.currentIndex() == former)
        return;
    if (m_view.currentIndex().flags().testFlag(Qt::ItemIsEditable))
        m_view.edit(m_view.currentIndex());
    else
        emit nameWanted();
}

void TreeActions::retranslate() {
    for (const ActionRow& row : kActions) {
        action(row.command)->setText(translated(row.text));
        action(row.command)->setToolTip(translated(row.toolTip));
    }
    // Has to come last: the two lock actions have a null text in the table and were just blanked,
    // and `update` gives them their wording.
    update();
}

void TreeActions::update() {
    // The enabled states come first because `updatePasteShortcuts` below reads them back from the
    // actions.
    for (const ActionRow& row : kActions)
        action(row.command)->setEnabled(isEnabled(row.command));
    const TreeItem* item = m_commands.project().currentItem();
    // The lock texts name what a click will do, so a locked screen offers to unlock it. Without a
    // current item both offer to lock.
    const bool screenLocked = item && item->screen() && item->screen()->isLocked();
    const bool sceneLocked = item && item->scene() && item->scene()->isLocked();
    action(LockScreen)->setText(message(screenLocked ? Message::UnlockScreen : Message::LockScreen));
    action(LockScene)->setText(message(sceneLocked ? Message::UnlockScene : Message::LockScene));
    updatePasteShortcuts();
}

// Deals the paste keys to whichever action suits the current row. On an object, the standard paste
// key pastes after it, Ctrl+Alt+V is meant for pasting into it, and no link key is given. On a
// scene where pasting after is disabled, the standard key replaces Ctrl+Alt+V on pasting into, and
// Ctrl+Shift+V pastes a link into it. On a layout, or with no current item, none of the four has a
// key.
void TreeActions::updatePasteShortcuts() {
    const TreeItem* item = m_commands.project().currentItem();
    std::map<TreeCommand, QKeySequence> keys;
    if (item && item->kind() != ItemKind::Layout) {
        const bool after = item->kind() == ItemKind::Object || action(PasteAfter)->isEnabled();
        keys = {{PasteInto, QKeySequence("Ctrl+Alt+V")}};
        keys[after ? PasteAfter : PasteInto] = QKeySequence::Paste;
        if (item->kind() != ItemKind::Object)
            keys[after ? PasteLinkAfter : PasteLinkInto] = QKeySequence("Ctrl+Shift+V");
    }
    // All four are written each time, so a key dealt for the former row is taken back. For a
    // command without an entry, `keys[command]` yields an empty sequence.
    for (const TreeCommand command : {PasteInto, PasteAfter, PasteLinkInto, PasteLinkAfter})
        action(command)->setShortcut(action(command)->isEnabled() ? keys[command] : QKeySequence());
}

void TreeActions::fillContextMenu(QMenu& menu) {
    const Project& project = m_commands.project();
    if (project.isReadMode() || !project.isReady() || !project.currentItem())
        return;
    // Brings the texts and enabled states up to the moment of the click, before the entries are
    // shown.
    update();
    // The callback is tested first, as calling an empty `std::function` throws.
    for (const auto& group : contextMenuOf(*project.currentItem(), m_isDebuggerShown && m_isDebuggerShown())) {
        if (!menu.isEmpty())
            menu.addSeparator();
        for (const TreeCommand command : group) {
            // Commands of the window have an action only after `setWindowAction`; until then the
            // entry is skipped.
            if (QAction* entry = action(command))
                menu.addAction(entry);
        }
    }
}

void TreeActions::showProjectTreeContextMenu(QPoint position) {
    QMenu menu(&m_view);
    fillContextMenu(menu);
    // The position counts from the viewport, not from the view with its header and frame. An empty
    // menu, as in read mode, is not opened.
    if (!menu.isEmpty())
        menu.exec(m_view.viewport()->mapToGlobal(position));
}

} // namespace tessarine::level
