#pragma once

#include "levelcomposer/tree/ProjectTreeView.h"

#include <QAction>

#include <map>

class QMenu;

namespace tessarine::level {

/// The actions of the tree's commands, of undo and of redo, and the tree's context menu. The actions keep their own
/// texts, shortcuts and enabled state up to date; the window only places them.
class TreeActions : public QObject {
    Q_OBJECT

public:
    TreeActions(TreeCommands& commands, ProjectTreeView& view);

    /// Null for a command of the window that has not been given an action.
    [[nodiscard]] QAction* action(TreeCommand command) const;
    /// Gives the context menu an action of the window. An entry that has none is left out.
    void setWindowAction(TreeCommand command, QAction* action) { m_actions[command] = action; }
    /// Says whether the debugger's panel is shown, which adds its entries for a scene object.
    void setDebuggerShown(std::function<bool()> isShown) { m_isDebuggerShown = std::move(isShown); }

    /// Adds what a right click offers for the current row: nothing in read mode or while the project is not ready.
    void fillContextMenu(QMenu& menu);

signals:
    /// A new object is selected, whose name the tree does not change, as in a shared project.
    void nameWanted();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    [[nodiscard]] bool isEnabled(TreeCommand command) const;
    void run(TreeCommand command);
    void retranslate();
    void update();
    void updatePasteShortcuts();
    void showProjectTreeContextMenu(QPoint position);

    TreeCommands& m_commands;
    ProjectTreeView& m_view;
    std::map<TreeCommand, QPointer<QAction>> m_actions;
    std::function<bool()> m_isDebuggerShown;
};

} // namespace tessarine::level
