#pragma once

#include "common/environment/Prompts.h"
#include "levelcomposer/editors/core/StatEvents.h"

#include <QAbstractItemModel>

namespace tessarine::level {

/// Shows `StatEvents` to a tree view, below one item "events", and checks the names that are typed there.
class TreeModelStat : public QAbstractItemModel {
    Q_OBJECT

public:
    using Item = StatEvents::Item;

    TreeModelStat(SpecialData& specialData, Prompts& prompts, QObject* parent);

    /// Leaves the model empty for good.
    void release();
    /// Not for a model that was released.
    [[nodiscard]] StatEvents& events() { return *m_events; }
    /// Runs a change of the tree's shape. Gives the index of the item that the change gives.
    QModelIndex reshape(const std::function<Item(StatEvents&)>& change);

    [[nodiscard]] Item itemAt(const QModelIndex& index) const;
    [[nodiscard]] QModelIndex indexOf(const Item& item) const;
    /// Names the root, a group or an event in a way that outlasts a change of shape.
    [[nodiscard]] qint64 keyOf(const QModelIndex& index) const;
    /// Gives an item a name that was typed, or says that it is taken. False when the name is refused.
    bool rename(const Item& item, const QString& name);
    /// While a drag lasts, only what accepts its items takes a drop.
    void setDraggedItems(const QList<Item>& items) { m_dragged = items; }
    [[nodiscard]] const QList<Item>& draggedItems() const { return m_dragged; }

    [[nodiscard]] static QString nameTakenText();

    [[nodiscard]] QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    [[nodiscard]] QModelIndex parent(const QModelIndex& index) const override;
    [[nodiscard]] int rowCount(const QModelIndex& parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex& = {}) const override { return 1; }
    [[nodiscard]] QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex& index) const override;
    [[nodiscard]] QStringList mimeTypes() const override;
    [[nodiscard]] QMimeData* mimeData(const QModelIndexList& indexes) const override;
    [[nodiscard]] Qt::DropActions supportedDropActions() const override { return Qt::MoveAction; }

private:
    void follow(const SpecialChange& change);

    SpecialData& m_data;
    Prompts& m_prompts;
    std::optional<StatEvents> m_events;
    QList<Item> m_dragged;
    bool m_reshaping = false;
};

} // namespace tessarine::level
