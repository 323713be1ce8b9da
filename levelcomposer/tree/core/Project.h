#pragma once

#include "levelcomposer/history/LogHistoryManager.h"
#include "levelcomposer/tree/core/EditLockSession.h"
#include "levelcomposer/tree/core/TreeModel.h"

#include <QItemSelectionModel>

namespace tessarine::level {

/// How the property panel stands to the selected items.
enum class PanelAccess { Disabled, ReadOnly, Editable };

/// The controller of the open project: its tree, what is selected there, edit and view mode, and the edit history.
/// It follows the storage by itself when a project is opened, closed or refreshed.
class Project : public QObject {
    Q_OBJECT

public:
    /// Spans a command, and makes it one step of the history. Meanwhile `isEditing` holds; the selection is followed,
    /// and listeners are told, at its end.
    class Command {
    public:
        explicit Command(Project& project);
        ~Command();
        Q_DISABLE_COPY_MOVE(Command)

    private:
        Project& m_project;
        std::optional<LogHistoryManager::OneStep> m_step;
    };

    /// The storage outlives the controller.
    explicit Project(ProjectDataManager& storage);
    ~Project() override;

    [[nodiscard]] ProjectDataManager& storage() const { return m_storage; }
    [[nodiscard]] ProjectDocument& document() const { return m_structure.document(); }
    [[nodiscard]] Prompts& prompts() const { return document().context().prompts(); }
    [[nodiscard]] ProjectStructure& structure() { return m_structure; }
    [[nodiscard]] LogHistoryManager& history() { return m_history; }
    [[nodiscard]] TreeModel& treeModel() { return m_model; }
    [[nodiscard]] QItemSelectionModel& selectionModel() { return m_selection; }

    [[nodiscard]] bool isMultiUser() const { return m_storage.context().settings.editor.isMultiUser(); }
    /// A project is open, and is neither being saved nor rebuilt.
    [[nodiscard]] bool isReady() const { return m_storage.isOpen() && !m_notReady; }
    void setNotReady(bool notReady);
    [[nodiscard]] bool isReadMode() const { return m_readMode; }
    void setReadMode(bool readMode);
    /// A command or a drag is under way. A command may be waiting for another user's lock, while messages arrive.
    [[nodiscard]] bool isInCommand() const { return m_commands > 0 || m_model.isDragging(); }
    /// An item is in edit mode, or a command is under way: the project may be neither refreshed nor closed.
    [[nodiscard]] bool isEditing() const { return isInCommand() || isInEditMode(); }
    /// While other users' changes are taken in, no command starts.
    [[nodiscard]] bool isUpdating() const { return m_updating; }
    void setUpdating(bool updating);
    /// Whether a command that changes the current layout may start.
    [[nodiscard]] bool acceptsCommands() const;

    /// Fills the layout from the current one, which stays current.
    Layout& addLayout(std::unique_ptr<Layout> layout);
    /// Nothing happens for null or the current layout.
    void changeLayout(Layout* layout);
    void deleteLayout(const Layout* layout);
    [[nodiscard]] QModelIndex layoutModelIndex() const { return m_model.index(0, 0); }
    /// The place of the current screen among all screens in tree order; 0 without one.
    [[nodiscard]] int currentScreenPosition() const;

    [[nodiscard]] QModelIndex currentIndex() const;
    [[nodiscard]] TreeItem* currentItem() const { return TreeRows::itemOf(currentIndex()); }
    /// For a command that takes one item: the current one, or null while several are selected.
    [[nodiscard]] TreeItem* singleItem() const { return selectedRows().size() > 1 ? nullptr : currentItem(); }
    /// In the order in which they were selected.
    [[nodiscard]] QModelIndexList selectedRows() const;
    /// The items of those rows, each once. They are all of one type.
    [[nodiscard]] QList<PropertyOwner*> selectedItems() const;
    /// The scene or object that the scene view frames; else null.
    [[nodiscard]] SceneObject* selectedObject() const;
    /// Makes the row current and the only selected one.
    void select(const QModelIndex& index);
    /// The same for an item, under the current screen when it has a row there. False when it has no row.
    bool select(const PropertyOwner* item);
    /// The same for the screen, scene or object with that id, which is returned; else null.
    PropertyOwner* selectById(int id);

    /// Asked before the selection leads to another screen or out of edit mode. Gives the item to stay with, or null.
    using LeaveGuard = std::function<const PropertyOwner*()>;
    void setLeaveGuard(LeaveGuard guard) { m_leaveGuard = std::move(guard); }

    [[nodiscard]] bool isInEditMode() const { return m_editSession.isActive(); }
    [[nodiscard]] bool isInViewMode() const { return m_viewed.isValid(); }
    /// These toggle a mode for the current row, and do nothing in single-user work.
    void changeTreeItemEditMode();
    void changeTreeItemViewMode();
    /// Writes and unlocks the item that is in edit mode, if any.
    /// False, and nothing happens, while an editor holds back a faulty edit.
    bool switchOffEditMode();
    [[nodiscard]] PanelAccess panelAccess() const;
    /// Whether the work mode and read mode let the user change this item now. User locks are not asked.
    [[nodiscard]] bool canEdit(const PropertyOwner* item) const;
    /// The same, and nobody has locked it.
    [[nodiscard]] bool mayChange(const PropertyOwner& item) const { return canEdit(&item) && !isUserLocked(item); }

    /// Takes over what is being typed. False, after telling the user, when some of it is faulty: what would save, close
    /// or replace its item has to wait.
    [[nodiscard]] bool takePendingEdits();

    /// In multi-user work the history reaches back only to where edit mode began, or to the tree's last change.
    [[nodiscard]] bool canUndo() const { return canPlay() && !m_history.undoList().empty(); }
    [[nodiscard]] bool canRedo() const { return canPlay() && !m_history.redoList().empty(); }
    /// With `shown`, only what an editor of that object's states or of that special data shows.
    bool undo(const PropertyOwner* shown = nullptr) { return play(&LogHistoryManager::undo, shown); }
    bool redo(const PropertyOwner* shown = nullptr) { return play(&LogHistoryManager::redo, shown); }

signals:
    /// Other items are selected, or the selected ones were read anew.
    void selectionChanged();
    /// Rows or flags have changed in a way that the model does not signal.
    void contentChanged();
    /// Anything that decides which commands are available may have changed.
    void stateChanged();
    /// Items are about to be written, copied or stepped back: the last moment to take over what is being typed.
    void pendingEditsNeeded();
    /// A listener that could not take over an edit tells the user and sets `all` to false.
    void pendingEditsTaken(bool* all);
    /// The item that was in edit mode has been written and unlocked.
    void editModeLeft();

private:
    void connectDocument();
    void connectStorage();
    void startHistory();
    void showCurrentLayout();
    void reloadRows(const PropertyOwner& owner);
    void selectCheckedSceneAbove(const QModelIndex& index);
    void selectPlayed(const PropertyOwner* item, const PropertyOwner* parent);
    void selectInPlace(const PropertyOwner* chosen, const TreePlace& place);
    /// Turns to the screen of the first of these items, unless the present one shows any of them.
    void showPlayed(const QList<PropertyOwner*>& items);

    void followSelection();
    /// Whether the selected rows lie outside what is in edit mode.
    [[nodiscard]] bool leavesEditMode() const;
    [[nodiscard]] bool leavesScreen() const;
    void normaliseSelection();
    void makeCurrent(const TreeItem& item);
    [[nodiscard]] TreeItem* leadItem() const;
    [[nodiscard]] ObjectsDrag objectsToDrag() const;

    [[nodiscard]] bool canPlay() const;
    /// Tells the user when one of the items is locked.
    [[nodiscard]] bool areOpen(const QList<const PropertyOwner*>& items) const;
    bool play(bool (LogHistoryManager::*step)(const PropertyOwner*), const PropertyOwner* shown);

    ProjectDataManager& m_storage;
    ProjectStructure m_structure;
    LogHistoryManager m_history;
    TreeModel m_model;
    QItemSelectionModel m_selection{&m_model};
    EditLockSession m_editSession{m_storage};
    LeaveGuard m_leaveGuard;
    QPersistentModelIndex m_viewed;
    /// What the listeners were last told is selected.
    QList<QPointer<PropertyOwner>> m_announced;
    int m_commands = 0;
    bool m_following = false;
    bool m_notReady = false;
    bool m_readMode = false;
    bool m_updating = false;
    /// The history may hold sizes that images no longer have.
    bool m_resourceBaseReread = false;
};

} // namespace tessarine::level
