#pragma once

#include "levelcomposer/properties/browser/BasePropertyBrowser.h"
#include "project/model/levels/LevelData.h"

namespace tessarine::level {

/// Shows one block of an object's special data, with the blocks that are nested in it.
class ExtendedPropertyBrowser : public BasePropertyBrowser {
    Q_OBJECT

public:
    using BasePropertyBrowser::BasePropertyBrowser;

    /// No object, or an address that leads nowhere, empties the browser.
    void setOwner(SceneObject* object, const LevelAddress& address);
    /// Shows only the definitions with this "colname"; at first, those without one.
    void setColumnFilter(const QString& filter);

    void fillContextMenu(QMenu& menu) override;

signals:
    /// A nested block was added or removed here.
    void updatePropertyBrowsers();

protected:
    void fillProperties() override;
    [[nodiscard]] PropertyOwner* subject() const override { return m_data ? m_data->ownerObject() : nullptr; }
    void deletePropertyValue(PropertyRow& row) override;

private:
    void createLevel(const LevelAddress& address, const PropertyDefList& definitions, PropertyRow* parent);
    void createNestedBlocks(const LevelAddress& address, const PropertyDef& def, PropertyRow* parent);
    void deleteCurrentBlock();

    QPointer<LevelData> m_data;
    LevelAddress m_address;
    QString m_filter;
    /// The nested blocks that are shown; a row's `block` is an index into it.
    QList<LevelAddress> m_blocks;
    std::unique_ptr<QObject> m_link;
    bool m_writing = false;
};

} // namespace tessarine::level
