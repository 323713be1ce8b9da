#pragma once

#include "common/formats/drag/DragPayload.h"
#include "levelcomposer/tree/core/TreeRows.h"
#include "project/settings/EditorOptions.h"

#include <functional>

namespace tessarine::level {

inline constexpr char kTreeMimeType[] = "application/prj_data";
inline constexpr char kNameRule[] = "[A-Za-z0-9_+-]+";

/// What the rows of the project tree show, and what can be typed, ticked and dragged in them.
class TreeModel : public TreeRows {
    Q_OBJECT

public:
    /// The pictures, which only a program with windows has.
    struct Icons {
        std::function<QVariant(const PropertyOwner& item)> ofItem;
        std::function<QVariant(const QString& name)> named;
    };
    /// Moves the rows to `row` under `parent`, or to its end for -1, and gives whether it did.
    using DropHandler = std::function<bool(const QModelIndexList& rows, const QModelIndex& parent, int row)>;

    /// Gives whether the work mode, read mode and edit mode let the user change the item now.
    using Rights = std::function<bool(const PropertyOwner& item)>;

    TreeModel(ProjectStructure& structure, const EditorOptions& options, Rights mayEdit);

    void setIcons(Icons icons) { m_icons = std::move(icons); }
    void setDropHandler(DropHandler handler) { m_dropHandler = std::move(handler); }
    /// Gives what a drag of rows carries for the panels, also those of other windows.
    void setObjectsToDrag(std::function<ObjectsDrag()> objects) { m_objectsToDrag = std::move(objects); }

    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    [[nodiscard]] QVariant data(const QModelIndex& index, int role = Qt::DisplayRole) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex& index) const override;
    /// The edit role renames. The check-state role toggles the check box or the eye, whatever the value.
    bool setData(const QModelIndex& index, const QVariant& value, int role = Qt::EditRole) override;
    /// Switches a scene or an object on or off in the game, without asking who may.
    static void setChecked(SceneObject& object, bool checked);

    [[nodiscard]] QStringList mimeTypes() const override { return {kTreeMimeType}; }
    [[nodiscard]] Qt::DropActions supportedDropActions() const override { return Qt::MoveAction; }
    [[nodiscard]] QMimeData* mimeData(const QModelIndexList& indexes) const override;
    bool dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int column,
                      const QModelIndex& parent) override;
    /// The rows of the drag in progress; only what accepts them all can be dropped on.
    void setDraggedItems(const QModelIndexList& rows);
    [[nodiscard]] bool isDragging() const { return !m_dragged.isEmpty(); }

signals:
    /// A name, a check box or an eye was changed.
    void treeModelChangedSignal();
    void sceneUnchecked(const QModelIndex& index);

private:
    [[nodiscard]] QVariant decoration(const TreeItem& item, int column) const;
    [[nodiscard]] bool acceptsDraggedItems(const TreeItem& item) const;
    bool rename(PropertyOwner& owner, const QString& name);
    bool toggleChecked(const QModelIndex& index);
    static void setHidden(TreeItem& item, bool hidden);

    const EditorOptions& m_options;
    Rights m_mayEdit;
    Icons m_icons;
    DropHandler m_dropHandler;
    std::function<ObjectsDrag()> m_objectsToDrag;
    QList<QPersistentModelIndex> m_dragged;
};

} // namespace tessarine::level
