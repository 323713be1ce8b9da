#pragma once

#include "levelcomposer/properties/browser/BasePropertyBrowser.h"

namespace tessarine::level {

/// A browser over the main list and the added blocks of an item, or over the main lists of several items together.
/// It follows every change of theirs by itself.
class OwnerPropertyBrowser : public BasePropertyBrowser {
    Q_OBJECT

public:
    using BasePropertyBrowser::BasePropertyBrowser;

    /// The first of the items shown, or null.
    [[nodiscard]] PropertyOwner* owner() const { return m_owners.value(0); }
    [[nodiscard]] int ownerCount() const { return m_owners.size(); }

    /// Lets the user choose the parameters of the current block.
    void enableProperties();
    /// Deletes the current block, after a question.
    void deleteCurrentBlock();
    /// Where the block of the current row opens in the added list; PropertyRow::kNoBlock outside any block.
    [[nodiscard]] int currentBlock() const { return currentRow() ? currentRow()->block : PropertyRow::kNoBlock; }

    void fillContextMenu(QMenu& menu) override;

protected:
    void bindOwners(const QList<PropertyOwner*>& owners);
    [[nodiscard]] QList<PropertyOwner*> shownOwners() const { return {m_owners.begin(), m_owners.end()}; }

    /// Adds the rows of main-list definitions, with their groups. Leaves "add" definitions to `createAddList`.
    void createMainProperties(const PropertyDefList& definitions, PropertyRow* parent);
    /// Adds the pairs of the main list that have no definition, as text.
    void createUndefinedProperties();
    /// Adds the block that opens at that index of the added list.
    PropertyRow* createBlock(int start, PropertyRow* parent);
    /// Where each block of the added list opens.
    [[nodiscard]] QList<int> blockStarts() const;
    /// Where the last block opens; PropertyRow::kNoBlock without any.
    [[nodiscard]] int lastBlock() const;
    /// Adds a block after the one that opens at `after`, or first for kNoBlock, and makes it current.
    void addBlock(const QString& propertyId, int after);

    virtual void createAddList(const PropertyDef& /*def*/, PropertyRow* /*parent*/) {}
    /// Adds the row of a main-list property that is no group.
    virtual void createMainProperty(const PropertyDef& def, PropertyRow* parent);
    virtual void writeMainValue(PropertyOwner& item, const PropertyDef& def, const QString& value);
    /// Gives a row the button that its type has in this browser.
    virtual void equipRow(PropertyRow& /*row*/) {}

    void deletePropertyValue(PropertyRow& row) override;

private:
    [[nodiscard]] QString commonValue(const QString& id) const;
    [[nodiscard]] QStringList addedIds() const;
    void followAddedProperties();

    QList<QPointer<PropertyOwner>> m_owners;
    /// The receiver of the owners' signals; replacing it ends those connections.
    std::unique_ptr<QObject> m_link;
    QStringList m_shownAddedIds;
    bool m_writing = false;
};

} // namespace tessarine::level
