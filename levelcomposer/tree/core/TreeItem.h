#pragma once

#include "project/model/ValueCodec.h"
#include "project/model/items/Layout.h"

#include <QPointer>

namespace tessarine::level {

/// Whether the user has locked this screen, or the scene of this item or any screen that shows it.
[[nodiscard]] bool isUserLocked(const PropertyOwner& item);
/// The screen or scene whose lock that is; null for none.
[[nodiscard]] const PropertyOwner* userLockOf(const PropertyOwner& item);
/// How a refused command names it.
[[nodiscard]] QString lockedText(const QString& name);

/// One row of the project tree. A scene that several screens show has, with all its objects, a row under each.
/// Keep a row by QPersistentModelIndex: it outlasts moves, and the re-reading of its item from another user's file.
class TreeItem {
public:
    /// Null only in the middle of a re-reading.
    [[nodiscard]] PropertyOwner* getPropertyOwner() const { return m_owner; }
    [[nodiscard]] ItemKind kind() const { return m_kind; }
    /// These are null for a row of another kind; `sceneObject` also for a scene.
    [[nodiscard]] Screen* screen() const { return qobject_cast<Screen*>(m_owner); }
    [[nodiscard]] Scene* scene() const { return qobject_cast<Scene*>(m_owner); }
    [[nodiscard]] SceneObject* sceneObject() const { return m_kind == ItemKind::Object ? sceneOrObject() : nullptr; }
    [[nodiscard]] SceneObject* sceneOrObject() const { return qobject_cast<SceneObject*>(m_owner); }

    /// Null for the layout's row.
    [[nodiscard]] TreeItem* parentItem() const { return m_parent; }
    [[nodiscard]] int row() const { return m_row; }
    [[nodiscard]] int childCount() const { return static_cast<int>(m_children.size()); }
    /// Null outside the list.
    [[nodiscard]] TreeItem* child(int row) const;
    /// The steps up to the layout's row.
    [[nodiscard]] int depth() const { return m_parent ? m_parent->depth() + 1 : 0; }
    [[nodiscard]] bool isAncestorOf(const TreeItem& item) const;
    /// The screen that this row is or lies under; else null.
    [[nodiscard]] Screen* holdingScreen() const;

    [[nodiscard]] bool isLocked() const { return m_owner && isUserLocked(*m_owner); }
    [[nodiscard]] LockState lockState() const;
    /// Whether the game shows this scene or object.
    [[nodiscard]] bool isChecked() const;
    /// Whether the row's eye is closed.
    [[nodiscard]] bool isHidden() const;
    [[nodiscard]] bool canAcceptItem(const TreeItem& item) const;
    [[nodiscard]] bool canDrag() const { return m_kind != ItemKind::Layout && !isLocked(); }

private:
    friend class TreeRows;
    friend class TreeModel;

    void insertChild(int row, std::unique_ptr<TreeItem> child);
    std::unique_ptr<TreeItem> takeChild(int row);
    void renumberFrom(int row);

    QPointer<PropertyOwner> m_owner;
    /// What the row is known by when its item is gone.
    const PropertyOwner* m_address = nullptr;
    ItemKind m_kind = ItemKind::Layout;
    quint64 m_key = 0;

    TreeItem* m_parent = nullptr;
    int m_row = 0;
    std::vector<std::unique_ptr<TreeItem>> m_children;
    /// The eye of a layout, folder or screen, which have no such flag themselves.
    bool m_hidden = false;
};

} // namespace tessarine::level
