#pragma once

#include "levelcomposer/tree/core/TreeEditor.h"

namespace tessarine::level {

/// The project tree's own copy, cut and paste. It remembers a row, and forgets it when that row goes.
class TreeClipboard {
public:
    explicit TreeClipboard(Project& project) : m_project(project), m_editor(project) {}

    /// These remember the current row, if no other is selected. In multi-user work a cut is a copy.
    void copyTreeItem() { remember(false); }
    void cutTreeItem() { remember(true); }

    [[nodiscard]] bool canPaste(Placement placement) const;
    [[nodiscard]] bool canPasteLink(Placement placement) const;
    /// Adds a copy with new ids at the current row, or moves the item there after a cut.
    void pasteTreeItem(Placement placement);
    /// Shows the remembered scene on one more screen.
    void pasteSharedTreeItem(Placement placement);

    /// Gives the screen of the current row its own copy of that shared scene.
    void makeSceneUnshared();

private:
    void remember(bool cut);
    [[nodiscard]] bool isCut() const { return m_cutMode && !m_project.isMultiUser(); }
    [[nodiscard]] bool fits(Placement placement) const;
    /// A paste that meets a refresh forgets the row.
    [[nodiscard]] bool refusesPaste();
    /// The copy has in each layout what its original has there. `leftOut` gets the names of what it goes without.
    /// `left` is the screen that the original leaves to the copy.
    bool pasteCopy(const QPersistentModelIndex& source, const QModelIndex& at, Placement placement,
                   QStringList& leftOut, const Screen* left = nullptr);
    /// The neighbours that take to the copy: those that lead to the original and can no longer meet it.
    [[nodiscard]] QList<QPointer<Scene>> scenesToRepoint(const TreeItem& source, const TreeItem& parent,
                                                         const Screen* left) const;

    Project& m_project;
    TreeEditor m_editor;
    QPersistentModelIndex m_copied;
    bool m_cutMode = false;
};

} // namespace tessarine::level
