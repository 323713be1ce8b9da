#pragma once

#include "common/environment/Prompts.h"
#include "textcomposer/base/tree/ItemFinder.h"

#include <QAbstractItemModel>
#include <QSet>

#include <functional>

namespace tessarine::texts {

class TTextsFile;

/// The tree of a base for item views, and the one way to change its shape, so that they hear of every change.
class TTreeModel : public QAbstractItemModel {
    Q_OBJECT

public:
    /// While one lives, insertions are neither announced nor sorted; its end does both once. Nothing may be removed,
    /// and no dialog shown, meanwhile.
    class Batch {
    public:
        explicit Batch(TTreeModel& model);
        ~Batch();
        Batch(const Batch&) = delete;
        Batch& operator=(const Batch&) = delete;

    private:
        TTreeModel& m_model;
    };

    TTreeModel(TTextsFile& base, Prompts& prompts) : m_base(base), m_prompts(prompts) {}

    /// Turns the items' icon names into decorations.
    void setIconProvider(std::function<QVariant(const QString&)> provider) { m_iconProvider = std::move(provider); }

    /// The base itself for an invalid index.
    [[nodiscard]] TTreeItem* itemFromIndex(const QModelIndex& index) const;
    [[nodiscard]] QModelIndex indexForItem(const TTreeItem* item) const;
    [[nodiscard]] QModelIndex findNext(const FindRequest& request) const;

    void insertItem(TTextDirectory& folder, std::unique_ptr<TTreeItem> item, bool sort);
    /// False for the top folder and for what its folder protects.
    bool removeItem(const TTreeItem& item);
    void removeEvenIfProtected(const TTreeItem& item);
    void renameItem(TTreeItem& item, const QString& name);

    [[nodiscard]] QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    [[nodiscard]] QModelIndex parent(const QModelIndex& index) const override;
    [[nodiscard]] int rowCount(const QModelIndex& parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex& = {}) const override { return 1; }
    [[nodiscard]] QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex& index) const override;
    /// Protected rows stay, and the answer is true all the same.
    bool removeRows(int row, int count, const QModelIndex& parent) override;

    [[nodiscard]] QStringList mimeTypes() const override;
    [[nodiscard]] QMimeData* mimeData(const QModelIndexList& indexes) const override;
    [[nodiscard]] Qt::DropActions supportedDropActions() const override { return Qt::MoveAction; }
    /// Moves the records themselves, so a view must not remove the dragged rows afterwards.
    bool dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int column,
                      const QModelIndex& parent) override;

signals:
    /// A view has renamed or moved something.
    void edited();

private:
    [[nodiscard]] TTextDirectory* folderFromIndex(const QModelIndex& index) const;
    [[nodiscard]] bool confirmUntranslatableDrop();
    void moveRecord(TRecord& record, TTextDirectory& target);
    void sortFolder(TTextDirectory& folder);

    TTextsFile& m_base;
    Prompts& m_prompts;
    std::function<QVariant(const QString&)> m_iconProvider;
    bool m_askUntranslatableCopy = true;
    int m_batchDepth = 0;
    QSet<TTextDirectory*> m_unsorted;
};

} // namespace tessarine::texts
