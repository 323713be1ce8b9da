#pragma once

#include "common/ui/NamedRows.h"
#include "levelcomposer/tree/core/commands/TreeCommands.h"

#include <QTimer>

namespace tessarine::level {

/// The widget of the project tree, with its own rules for keys, clicks and drags.
class ProjectTreeView : public NamedRows<QTreeView> {
    Q_OBJECT

public:
    /// The commands and their project outlive the view.
    explicit ProjectTreeView(TreeCommands& commands, QWidget* parent = nullptr);

    /// Expands or collapses the current row and every row below it.
    void setCurrentItemExpanded(bool expand);
    /// The selected rows that a drag moves; none when they lie at different depths.
    [[nodiscard]] QModelIndexList collectDraggedItems();
    /// Never sideways, which would take the marks out of view.
    void scrollTo(const QModelIndex& index, ScrollHint hint = EnsureVisible) override;

signals:
    /// A shortcut asks for the editor behind the object's property of that type.
    void editorRequested(tessarine::level::SceneObject* object, tessarine::level::PropertyTypeCode code);
    /// A listener that opens the object's editor says so through `opened`.
    void objectDoubleClicked(tessarine::level::SceneObject* object, bool* opened);

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void startDrag(Qt::DropActions actions) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void updateGeometries() override;

private:
    void setUpColumns();
    void fitNameColumn();
    void expandToScreens();
    void setExpandedRecursive(const QModelIndex& index, bool expand);
    [[nodiscard]] bool canExtendSelectionTo(const QModelIndex& index) const;
    /// The editor of the current object that the key opens together with Control.
    [[nodiscard]] std::optional<PropertyTypeCode> editorFor(int key) const;
    bool handlePlainKey(int key);

    TreeCommands& m_commands;
    Project& m_project;
    /// What `collectDraggedItems` gave when this view's drag began.
    QList<QPersistentModelIndex> m_dragged;
    /// Measures the names once the rows have settled.
    QTimer m_fitTimer;
    bool m_expandsAllNext = true;
};

} // namespace tessarine::level
