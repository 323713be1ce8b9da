#pragma once

#include "levelcomposer/tree/core/commands/ItemQuestions.h"
#include "levelcomposer/tree/core/commands/TreeClipboard.h"

namespace tessarine::level {

enum class TreeCommand {
    NewFolder,
    NewFolderInItem,
    NewFolderAfterItem,
    NewScreen,
    NewScreenInItem,
    NewScreenAfterItem,
    NewSceneInItem,
    NewSceneAfterItem,
    NewSceneObjectInItem,
    NewSceneObjectAfterItem,
    Copy,
    Cut,
    PasteInto,
    PasteAfter,
    PasteLinkInto,
    PasteLinkAfter,
    Delete,
    MakeSceneUnshared,
    LockAll,
    UnlockAll,
    LockScreen,
    LockScene,
    Undo,
    Redo,

    // The view runs these two.
    Collapse,
    Expand,

    // These are only listed in the tree's context menu; their actions belong to the window.
    ExportItem,
    ImportItem,
    ExportScreens,
    ImportScreens,
    SetSourcePosition,
    ToggleBreakpoints,
    RequestDebugData,
    HighlightObject,
};

/// What the user can do with the selected rows of the project tree. It also carries out the tree's drops.
class TreeCommands {
public:
    /// Both outlive the commands.
    TreeCommands(Project& project, ItemQuestions& questions);
    ~TreeCommands();
    Q_DISABLE_COPY_MOVE(TreeCommands)

    [[nodiscard]] Project& project() const { return m_project; }
    [[nodiscard]] bool isEnabled(TreeCommand command) const;
    /// Safe with any selection: a command that does not apply does nothing.
    void run(TreeCommand command);

private:
    void create(TreeCommand command);
    [[nodiscard]] DetachedItem buildItem(ItemKind kind, const NewItem& wish);

    [[nodiscard]] QModelIndexList deletableRows() const;
    void deleteTreeItem();
    /// Names all that will go, or the `news` that an earlier question has left out.
    Answer askDeletion(const DeletionScope& scope, const QStringList& news, const QList<QPersistentModelIndex>& rows);

    void toggleLocked();
    void setAllLocked(bool locked);
    /// Of a screen or a scene of `layout`.
    bool setLocked(const Layout& layout, PropertyOwner& item, bool locked);

    Project& m_project;
    ItemQuestions& m_questions;
    TreeEditor m_editor{m_project};
    TreeClipboard m_clipboard{m_project};
};

} // namespace tessarine::level
