#pragma once

#include "project/model/PropertyList.h"

#include <QDialog>
#include <QPointer>

class QLabel;
class QListWidget;

namespace tessarine::level {

class PropertyDefList;
class PropertyOwner;

/// A list to tick: either the parameters that an added block has, or the blocks that are to be deleted.
/// Accepting it makes the change, as an undoable edit.
class EnablePropertiesDialog : public QDialog {
    Q_OBJECT

public:
    explicit EnablePropertiesDialog(QWidget* parent = nullptr);

    /// For the block that opens at `propertyIndex` of the owner's added list.
    void prepareForEnabling(PropertyOwner& owner, int propertyIndex);
    void prepareForDeleting(PropertyOwner& owner, const QList<int>& blockStarts);

    void accept() override;

private:
    void prepare(PropertyOwner& owner, const QString& title, const QString& explanation);
    void addEntry(const QString& text, const QString& hint, bool checked);
    void addParameters(const PropertyDefList& definitions, const PropertyList& present);
    [[nodiscard]] bool isChecked(int row) const;

    QLabel* m_explanation;
    QListWidget* m_list;
    QPointer<PropertyOwner> m_owner;
    /// The added list as it was when the dialog was prepared; the indexes below hold for that one only.
    PropertyList m_addedProperties;
    /// When enabling: the block, and for each row the pair that it gets.
    int m_block = -1;
    PropertyList m_parameters;
    /// What a command of another version holds beside its parameters. It stays as it is.
    PropertyList m_nestedBlocks;
    /// When deleting: for each row where its block opens.
    QList<int> m_blockStarts;
};

} // namespace tessarine::level
