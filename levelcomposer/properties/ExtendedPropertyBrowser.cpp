#include "levelcomposer/properties/ExtendedPropertyBrowser.h"

#include "common/ui/Icons.h"

#include <QMenu>
#include <QScopedValueRollback>

namespace tessarine::level {

void ExtendedPropertyBrowser::setOwner(SceneObject* object, const LevelAddress& address) {
    m_data = object ? object->specialData() : nullptr;
    m_address = address;
    m_link = std::make_unique<QObject>();
    if (m_data) {
        connect(m_data, &LevelData::changed, m_link.get(), [this] {
            if (!m_writing)
                updatePropertyBrowser();
        });
        connect(m_data, &QObject::destroyed, m_link.get(), [this] { setOwner(nullptr, {}); });
    }
    updatePropertyBrowser();
}

void ExtendedPropertyBrowser::setColumnFilter(const QString& filter) {
    m_filter = filter;
    updatePropertyBrowser();
}

void ExtendedPropertyBrowser::fillProperties() {
    m_blocks.clear();
    if (m_data && m_data->block(m_address))
        createLevel(m_address, m_data->definition(m_address).children, nullptr);
}

void ExtendedPropertyBrowser::createLevel(const LevelAddress& address, const PropertyDefList& definitions,
                                          PropertyRow* parent) {
    for (const PropertyDef& def : definitions) {
        // The filter chooses among the block's own definitions; what lies inside a chosen one is shown whole.
        if (!parent && def.colname != m_filter)
            continue;
        if (def.code == PropertyTypeCode::Group) {
            createLevel(address, def.children, createGroupProperty(def, parent));
        } else if (def.code == PropertyTypeCode::Add) {
            createNestedBlocks(address, def, parent);
        } else {
            const auto write = [this, address, id = def.id](const QString& value) {
                const QScopedValueRollback writing(m_writing, true);
                m_data->setValue(address, id, value);
            };
            createProperty(
                def, [this, address, id = def.id] { return m_data->value(address, id); }, write, parent);
        }
    }
}

void ExtendedPropertyBrowser::createNestedBlocks(const LevelAddress& address, const PropertyDef& def,
                                                 PropertyRow* parent) {
    const auto add = [this, address, kind = def.id] {
        m_data->add(address, kind);
        emit updatePropertyBrowsers();
    };
    PropertyRow* list = createAddButtonProperty(def, add, parent);
    const auto count = static_cast<int>(m_data->children(address, def.id).size());
    for (int index = 0; index < count; ++index) {
        const LevelAddress nested = address + LevelAddress{{def.id, index}};
        PropertyRow* heading = createGroupProperty(def, list);
        heading->block = m_blocks.size();
        m_blocks << nested;
        createLevel(nested, def.children, heading);
    }
}

void ExtendedPropertyBrowser::deleteCurrentBlock() {
    const LevelAddress address = currentRow() ? m_blocks.value(currentRow()->block) : LevelAddress();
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
    if (isEditable() && currentRow() && currentRow()->block != PropertyRow::kNoBlock)
        menu.addAction(icon("delete"), tr("Delete"), this, &ExtendedPropertyBrowser::deleteCurrentBlock);
}

} // namespace tessarine::level
