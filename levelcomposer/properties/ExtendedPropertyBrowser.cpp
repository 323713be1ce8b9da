/*
 * Builds property rows from one block of special data and its definitions, writes edits back and
 * follows changes made elsewhere. setOwner chooses the data and the address. fillProperties then
 * creates the rows through createLevel, which calls itself for groups and, by way of
 * createNestedBlock, for nested blocks. Each build refills m_blocks, the list that leads from a
 * row back to the address of its nested block, so indexes into it hold only until the next build.
 */
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"

#include "common/ui/Icons.h"

#include <QMenu>
#include <QScopedValueRollback>

namespace tessarine::level {

void ExtendedPropertyBrowser::setOwner(SceneObject* object, const SpecialAddress& address) {
    m_data = object ? object->specialData() : nullptr;
    m_address = address;
    // Both connections below have this object as their context. Replacing it cuts those to the
    // former data, which would otherwise go on updating this browser.
    m_link = std::make_unique<QObject>();
    if (m_data) {
        connect(m_data, &SpecialData::changed, m_link.get(), [this](const SpecialChange& change) { follow(change); });
        // The weak pointer clears itself when the data goes, but the rows would remain, so the
        // browser is emptied as well.
        connect(m_data, &QObject::destroyed, m_link.get(), [this] { setOwner(nullptr, {}); });
    }
    updatePropertyBrowser();
}

void ExtendedPropertyBrowser::setColumnFilter(const QString& filter) {
    m_filter = filter;
    updatePropertyBrowser();
}

void ExtendedPropertyBrowser::follow(const SpecialChange& change) {
    // An edit made here refreshes the rows itself, in the write function of createLevel.
    if (m_writing)
        return;
    // A changed value matters only inside the shown block and needs no new rows. A change of
    // structure also matters above it, since the shown block may have moved or gone, and so
    // rebuilds everything.
    const bool inside = liesWithin(change.address, m_address);
    if (change.isOfValue() && inside)
        refreshValues();
    else if (!change.isOfValue() && (inside || liesWithin(m_address, change.address)))
        updatePropertyBrowser();
}

void ExtendedPropertyBrowser::fillProperties() {
    m_blocks.clear();
    if (!m_data || !m_data->block(m_address))
        return;
    createLevel(m_address, m_data->definition(m_address).children, nullptr);
    if (m_nested == Nested::Groups)
        createGroups();
}

void ExtendedPropertyBrowser::createLevel(const SpecialAddress& address, const PropertyDefList& definitions,
                                          PropertyRow* parent) {
    for (const PropertyDef& def : definitions) {
        // The filter chooses among the block's own definitions; what lies inside a chosen one is shown whole.
        if ((!parent && def.colname != m_filter) || (def.id == m_hiddenId && address == m_address))
            continue;
        if (def.code == PropertyTypeCode::Group) {
            PropertyRow* group = createGroupProperty(def, parent);
            // A group only arranges properties, so its children keep the address of the block. A
            // group that yields no rows, such as one with nothing but Add definitions outside
            // Nested::Lists, is removed again.
            createLevel(address, def.children, group);
            if (group->childCount() == 0)
                delete group;
        } else if (def.code != PropertyTypeCode::Add) {
            const auto read = [this, address, id = def.id] { return m_data->value(address, id); };
            const auto write = [this, address, id = def.id](const QString& value) {
                if (!m_data)
                    return;
                // While this is set, follow ignores the change signal of this very edit. The
                // refresh afterwards shows what was really stored.
                const QScopedValueRollback writing(m_writing, true);
                writeValue(*m_data, address, id, value);
                refreshValues();
            };
            createProperty(def, read, write, parent);
        } else if (m_nested == Nested::Lists) {
            createNestedBlocks(address, def, parent);
        }
    }
}

void ExtendedPropertyBrowser::writeValue(SpecialData& specialData, const SpecialAddress& address, const QString& id,
                                         const QString& value) {
    specialData.setValue(address, id, value);
}

void ExtendedPropertyBrowser::createNestedBlocks(const SpecialAddress& address, const PropertyDef& def,
                                                 PropertyRow* parent) {
    const auto add = [this, address, kind = def.id] { addBlock(address, kind); };
    PropertyRow* list = createAddButtonProperty(def, add, parent);
    const auto count = static_cast<int>(m_data->children(address, def.id).size());
    for (int index = 0; index < count; ++index)
        createNestedBlock(address + SpecialAddress{{def.id, index}}, def, list);
}

// An address counts blocks per kind, not by their place among all children: children of kinds a,
// b, a become a 0, b 0, a 1.
void ExtendedPropertyBrowser::createGroups() {
    QHash<QString, int> counts;
    for (const SpecialBlock& child : m_data->block(m_address)->children) {
        const SpecialAddress nested = m_address + SpecialAddress{{child.kind, counts[child.kind]++}};
        if (const PropertyDef& def = m_data->definition(nested); def.code == PropertyTypeCode::Add)
            createNestedBlock(nested, def, nullptr);
    }
}

void ExtendedPropertyBrowser::createNestedBlock(const SpecialAddress& address, const PropertyDef& def,
                                                PropertyRow* parent) {
    PropertyRow* heading = createGroupProperty(def, parent);
    // The index is taken before the address is appended, so it points at the new entry.
    heading->block = m_blocks.size();
    m_blocks << address;
    createLevel(address, def.children, heading);
}

void ExtendedPropertyBrowser::addBlock(const SpecialAddress& parent, const QString& kind) {
    const std::optional<SpecialAddress> added = m_data ? m_data->add(parent, kind) : std::nullopt;
    if (!added)
        return;
    emit updatePropertyBrowsers();
    // showBlock searches m_blocks, so the new block can be selected only once the rows have been
    // rebuilt; hence it comes last.
    showBlock(*added);
}

void ExtendedPropertyBrowser::deleteCurrentBlock() {
    // A row outside any nested block gives an empty address, and nothing is deleted. The data is
    // checked again after the question, as it may disappear while the user decides.
    const SpecialAddress address = currentRow() ? m_blocks.value(currentRow()->block) : SpecialAddress();
    if (!address.isEmpty() && confirmDeletion() && m_data && m_data->remove(address))
        emit updatePropertyBrowsers();
}

void ExtendedPropertyBrowser::deletePropertyValue(PropertyRow& row) {
    if (row.kind == RowKind::Label && row.def.code == PropertyTypeCode::Add)
        deleteCurrentBlock();
    else
        BasePropertyBrowser::deletePropertyValue(row);
}

void ExtendedPropertyBrowser::fillContextMenu(QMenu& menu) {
    BasePropertyBrowser::fillContextMenu(menu);
    if (!isEditable() || !m_data || !m_data->block(m_address))
        return;
    const bool inBlock = currentRow() && currentRow()->block != PropertyRow::kNoBlock;
    if (m_nested == Nested::Lists && inBlock) {
        const PropertyRow* heading = currentRow();
        // Climbs to the topmost row with the same block index, which is the heading, so that the
        // menu names the block and not the property under the cursor.
        while (heading->parentRow() && heading->parentRow()->block == heading->block)
            heading = heading->parentRow();
        menu.addAction(icon("delete"), tr("Delete") + ' ' + heading->text(PropertyRow::kNameColumn), this,
                       &ExtendedPropertyBrowser::deleteCurrentBlock);
    }

    const std::vector<const PropertyDef*> kinds = m_data->kindsBelow(m_address);
    if (m_nested != Nested::Groups || kinds.empty())
        return;
    if (!menu.isEmpty())
        menu.addSeparator();
    for (const PropertyDef* kind : kinds) {
        menu.addAction(icon("add"), kind->label.isEmpty() ? kind->name : kind->label, this,
                       [this, id = kind->id] { addBlock(m_address, id); });
    }
    menu.addSeparator();
    // The entry stays visible but is disabled while no nested block is current.
    menu.addAction(icon("remove"), tr("delete property"), this, &ExtendedPropertyBrowser::deleteCurrentBlock)
        ->setEnabled(inBlock);
}

} // namespace tessarine::level
