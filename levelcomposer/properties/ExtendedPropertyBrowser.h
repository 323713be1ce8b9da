#pragma once

#include "levelcomposer/properties/browser/BasePropertyBrowser.h"
#include "project/model/special/SpecialData.h"

namespace tessarine::level {

/// Shows one block of an object's special data, with the blocks that are nested in it.
class ExtendedPropertyBrowser : public BasePropertyBrowser {
    Q_OBJECT

public:
    /// How the blocks inside the shown one appear.
    enum class Nested {
        /// By kind, each kind under a button that adds one.
        Lists,
        /// In their order, after the block's own values. The context menu adds and deletes them.
        Groups,
        Hidden,
    };

    explicit ExtendedPropertyBrowser(const PanelContext& context, QWidget* parent = nullptr)
        : BasePropertyBrowser(context, parent) {
        copyValues();
    }

    /// No object, or an address that leads nowhere, empties the browser.
    void setOwner(SceneObject* object, const SpecialAddress& address);
    /// Shows only the definitions with this "colname"; at first, those without one.
    void setColumnFilter(const QString& filter);
    // These take effect with the next `setOwner`.
    void setNested(Nested nested) { m_nested = nested; }
    /// Leaves out the block's own property of that id.
    void setHiddenId(const QString& id) { m_hiddenId = id; }
    void reachAllScreens() { values().reachAllScreens(); }

    /// Makes a nested block current, if it is shown here.
    void showBlock(const SpecialAddress& address) { selectBlock(m_blocks.indexOf(address)); }

    void fillContextMenu(QMenu& menu) override;

signals:
    /// A nested block was added or removed here.
    void updatePropertyBrowsers();

protected:
    void fillProperties() override;
    [[nodiscard]] PropertyOwner* subject() const override { return m_data ? m_data->ownerObject() : nullptr; }
    void deletePropertyValue(PropertyRow& row) override;
    /// Stores an edit. The rows then show whatever the data holds, so a value may be refused.
    virtual void writeValue(SpecialData& specialData, const SpecialAddress& address, const QString& id,
                            const QString& value);

    [[nodiscard]] const SpecialAddress& address() const { return m_address; }

private:
    void follow(const SpecialChange& change);
    void createLevel(const SpecialAddress& address, const PropertyDefList& definitions, PropertyRow* parent);
    void createNestedBlocks(const SpecialAddress& address, const PropertyDef& def, PropertyRow* parent);
    void createGroups();
    void createNestedBlock(const SpecialAddress& address, const PropertyDef& def, PropertyRow* parent);
    void addBlock(const SpecialAddress& parent, const QString& kind);
    void deleteCurrentBlock();

    QPointer<SpecialData> m_data;
    SpecialAddress m_address;
    QString m_filter;
    QString m_hiddenId;
    Nested m_nested = Nested::Lists;
    /// The nested blocks that are shown; a row's `block` is an index into it.
    QList<SpecialAddress> m_blocks;
    std::unique_ptr<QObject> m_link;
    bool m_writing = false;
};

} // namespace tessarine::level
