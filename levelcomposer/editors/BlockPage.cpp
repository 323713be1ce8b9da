/*
 * Makes the property browsers of a tab and reads a text id from the first one made.
 */
#include "levelcomposer/editors/BlockPage.h"

#include "common/ui/Controls.h"
#include "levelcomposer/properties/ExtendedPropertyBrowser.h"

namespace tessarine::level {

ExtendedPropertyBrowser* BlockPage::createBrowser(const QString& name) {
    auto* browser = named<ExtendedPropertyBrowser>(name, services().panels, this);
    browser->setEditable(isEditable());
    if (!m_firstBrowser)
        m_firstBrowser = browser;
    return browser;
}

int BlockPage::currentTextId() const {
    const PropertyDef* def = m_firstBrowser ? m_firstBrowser->currentPropertyDef() : nullptr;
    // The empty value is ruled out here because toInt would turn it into 0 instead of `kNoId`.
    if (!def || def->code != PropertyTypeCode::StrId || m_firstBrowser->currentPropertyValue().isEmpty())
        return kNoId;
    return m_firstBrowser->currentPropertyValue().toInt();
}

} // namespace tessarine::level
