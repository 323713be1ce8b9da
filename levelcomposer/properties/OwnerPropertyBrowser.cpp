/*
 * Shows the properties of one or several items as rows and keeps both in step. Binding finishes
 * open typing, connects to the new items and has the rows built; after that, signals decide
 * whether values are refreshed or rows are built anew. Rows read and write through closures, by id
 * for the main list but by index for added blocks, so a changed sequence of added ids calls for
 * new rows. The methods that create rows use the first item unchecked and need at least one bound.
 */
#include "levelcomposer/properties/OwnerPropertyBrowser.h"

#include "common/ui/Icons.h"
#include "levelcomposer/properties/dialogs/EnablePropertiesDialog.h"
#include "project/model/ModelEdit.h"

#include <QMenu>

namespace tessarine::level {

namespace {

/// Lets a pair that the catalogue does not know be shown as text.
PropertyDef textDefinition(const QString& id) {
    PropertyDef def;
    def.code = PropertyTypeCode::Undefined;
    def.id = id;
    return def;
}

/// A picture brings its size along, and a switch may reset what depends on it.
bool mayChangeOtherValues(const PropertyDef& def) {
    using enum PropertyTypeCode;
    return def.code == ResId || def.code == VideoId || def.code == Bool || def.code == Enum;
}

} // namespace

void OwnerPropertyBrowser::bindOwners(const QList<PropertyOwner*>& owners) {
    // What is still being typed belongs to the items that are shown now.
    commitPendingEdit();
    m_owners.clear();
    m_link = std::make_unique<QObject>();
    for (PropertyOwner* item : owners) {
        m_owners << item;
        // A write from a row refreshes once at its end, so the signals it causes are passed over.
        connect(item, &PropertyOwner::usedPropertyValueChanged, m_link.get(), [this] {
            if (!m_writing)
                refreshValues();
        });
        connect(item, &PropertyOwner::addedPropertiesChanged, m_link.get(), [this] { followAddedProperties(); });
        connect(item, &QObject::destroyed, m_link.get(), [this] {
            // The others of a selection must not take what was being typed for all.
            m_owners.clear();
            // The whole selection is unbound, even if only one of its items was destroyed.
            bindOwners({});
        });
    }
    connect(&context().document.context(), &ModelContext::contentReplaced, m_link.get(), [this](PropertyOwner* item) {
        if (m_owners.contains(item)) {
            // Replaced content may differ in anything, so the rows are rebuilt without a
            // comparison. The ids are noted for the next followAddedProperties().
            m_shownAddedIds = addedIds();
            updatePropertyBrowser();
        }
    });
    m_shownAddedIds = addedIds();
    updatePropertyBrowser();
}

QStringList OwnerPropertyBrowser::addedIds() const {
    QStringList ids;
    for (const Property& pair : owner() ? owner()->addedProperties() : PropertyList())
        ids << pair.id;
    return ids;
}

void OwnerPropertyBrowser::followAddedProperties() {
    // The exchange stores the new ids and returns the old ones. Going from {a, b} to {a, b, c}
    // rebuilds the rows, while a new value for b leaves the ids equal and only refreshes.
    if (const QStringList ids = addedIds(); std::exchange(m_shownAddedIds, ids) == ids)
        refreshValues();
    else
        updatePropertyBrowser();
}

QString OwnerPropertyBrowser::commonValue(const QString& id) const {
    const QString first = owner() ? owner()->value(id) : QString();
    // Values 5 and 5 give 5, while 5 and 7 give an empty text, as does an item that is gone. Since
    // a shared value may be empty too, the row's `mixed` tells the cases apart.
    const bool same = std::ranges::all_of(m_owners, [&](const auto& item) { return item && item->value(id) == first; });
    return same ? first : QString();
}

void OwnerPropertyBrowser::createMainProperties(const PropertyDefList& definitions, PropertyRow* parent) {
    const bool several = ownerCount() > 1;
    for (const PropertyDef& def : definitions) {
        if (def.code == PropertyTypeCode::Group) {
            PropertyRow* group = createGroupProperty(def, parent);
            createMainProperties(def.children, group);
            // Only after its children were tried is it known whether a group has rows, so an empty
            // one is removed afterwards.
            if (group->childCount() == 0)
                delete group;
        } else if (def.code == PropertyTypeCode::Add) {
            if (!several)
                createAddList(def, parent);
        } else if (owner()->containsProperty(def.id) && (!several || def.selection)) {
            // For several items the definition must be marked for selections, and only the first
            // item is asked whether it has the property.
            createMainProperty(def, parent);
        }
    }
}

void OwnerPropertyBrowser::createUndefinedProperties() {
    for (const Property& pair : owner()->properties()) {
        if (!isGroupId(pair.id) && !owner()->definitions().find(pair.id))
            createMainProperty(textDefinition(pair.id), nullptr);
    }
}

void OwnerPropertyBrowser::createMainProperty(const PropertyDef& def, PropertyRow* parent) {
    // The definition is copied into the closure, because the row outlives the argument, which may
    // be a temporary from textDefinition().
    const auto write = [this, def](const QString& value) {
        const auto writeAll = [&] {
            // The loop runs over a copy, as a change may lead to bindOwners() and empty the list;
            // items that are gone are null.
            for (const QPointer<PropertyOwner>& item : QList(m_owners)) {
                if (item)
                    writeMainValue(*item, def, value);
            }
        };
        m_writing = true;
        // One plain value for one item is a single change already. Several items, or a value that
        // may change others, are grouped into one step.
        if (ownerCount() > 1 || mayChangeOtherValues(def))
            ModelEdit::asOneStep(context().document.context(), writeAll);
        else
            writeAll();
        m_writing = false;
        // The item may have refused the value, or changed others with it.
        refreshValues();
    };
    if (PropertyRow* row = createProperty(
            def, [this, id = def.id] { return commonValue(id); }, write, parent)) {
        if (ownerCount() > 1)
            row->mixed = [this, id = def.id] {
                return std::ranges::any_of(
                    m_owners, [&](const auto& item) { return item && item->value(id) != owner()->value(id); });
            };
        equipRow(*row);
    }
}

void OwnerPropertyBrowser::writeMainValue(PropertyOwner& item, const PropertyDef& def, const QString& value) {
    item.changeProperty(def.id, value);
}

QList<int> OwnerPropertyBrowser::blockStarts() const {
    QList<int> starts;
    const PropertyList& pairs = owner()->addedProperties();
    for (int index = 0; index < pairs.size(); ++index) {
        if (pairs[index].value == kBlockBegin) {
            starts << index;
            // The block is skipped as a whole, and the loop adds the last one: a block of 4 pairs
            // at index 2 leads to 5, then 6. A block that opens inside another is therefore not
            // listed.
            index += pairs.getPropertyBlock(index).size() - 1;
        }
    }
    return starts;
}

int OwnerPropertyBrowser::lastBlock() const {
    const QList<int> starts = blockStarts();
    return starts.isEmpty() ? PropertyRow::kNoBlock : starts.last();
}

PropertyRow* OwnerPropertyBrowser::createBlock(int start, PropertyRow* parent) {
    const PropertyList block = owner()->addedProperties().getPropertyBlock(start);
    const QString kind = block.first().id;
    const PropertyDef* known = owner()->definitions().find(kind);
    const PropertyDef def = known ? *known : textDefinition(kind);

    std::function<void()> press;
    // Without rights or without known parameters the button stays, but has no action.
    if (isEditable() && !def.children.isEmpty())
        press = [this] { enableProperties(); };
    PropertyRow* heading = createButtonProperty(def, tr("Parameters..."), icon("checklist"), press, parent);
    heading->makeHeading();
    heading->block = start;

    // The closing pair gets no row. A closed block of 5 pairs at index 4 ends at 8 and gives rows
    // for 5 to 7; without the closing pair, 8 is shown too. A single pair gives only the heading.
    const int end = start + block.size() - (block.size() > 1 && block.last() == Property{kind, kBlockEnd} ? 1 : 0);
    for (int index = start + 1; index < end; ++index) {
        const QString& id = block[index - start].id;
        const PropertyDef* parameter = def.children.find(id);
        const auto read = [this, index] {
            // The added list may have become shorter before the rows are rebuilt, so the index is
            // checked on each reading.
            return owner() && owner()->addedProperties().isValidIndex(index) ? owner()->addedProperties()[index].value
                                                                             : QString();
        };
        const auto write = [this, index](const QString& value) {
            if (owner())
                owner()->changeAddedProperty(index, value);
        };
        if (PropertyRow* row = createProperty(parameter ? *parameter : textDefinition(id), read, write, heading))
            equipRow(*row);
    }
    return heading;
}

void OwnerPropertyBrowser::addBlock(const QString& propertyId, int after) {
    if (owner() && isEditable())
        selectBlock(owner()->addProperty(propertyId, after));
}

void OwnerPropertyBrowser::enableProperties() {
    if (!isEditable() || currentBlock() == PropertyRow::kNoBlock)
        return;
    EnablePropertiesDialog dialog(window());
    dialog.prepareForEnabling(*owner(), currentBlock());
    dialog.exec();
}

void OwnerPropertyBrowser::deleteCurrentBlock() {
    // The item may be gone once the question is answered, so it is checked after it, and the block
    // is read anew.
    if (isEditable() && currentBlock() != PropertyRow::kNoBlock && confirmDeletion() && owner())
        owner()->deleteAddedProperty(currentBlock());
}

void OwnerPropertyBrowser::deletePropertyValue(PropertyRow& row) {
    // The heading of a block is a button row, so deleting it means deleting the block, not
    // clearing a value.
    if (row.kind == RowKind::Button)
        deleteCurrentBlock();
    else
        BasePropertyBrowser::deletePropertyValue(row);
}

void OwnerPropertyBrowser::fillContextMenu(QMenu& menu) {
    BasePropertyBrowser::fillContextMenu(menu);
    // Blocks are edited for one item at a time, so a selection of several gets only the basic
    // entries.
    if (!isEditable() || ownerCount() != 1)
        return;
    menu.addSeparator();
    if (currentBlock() != PropertyRow::kNoBlock) {
        menu.addAction(icon("checklist"), tr("Parameters..."), this, &OwnerPropertyBrowser::enableProperties);
        menu.addAction(icon("delete"), tr("Delete"), this, &OwnerPropertyBrowser::deleteCurrentBlock);
    }
    if (blockStarts().size() > 1) {
        menu.addAction(icon("delete"), tr("Delete several..."), this, [this] {
            // The item may have gone while the menu was open, and blockStarts() needs one.
            if (!owner())
                return;
            EnablePropertiesDialog dialog(window());
            dialog.prepareForDeleting(*owner(), blockStarts());
            dialog.exec();
        });
    }
}

} // namespace tessarine::level
