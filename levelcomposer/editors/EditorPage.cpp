/*
 * Ties a page to the special data of one object. Changes reach `follow` until `release` cuts the
 * connection, forgets the data and takes the owner from the browsers inside the page.
 */
#include "levelcomposer/editors/EditorPage.h"

#include "levelcomposer/properties/ExtendedPropertyBrowser.h"
#include "project/model/Messages.h"

namespace tessarine::level {

EditorPage::EditorPage(const Binding& binding)
    : m_services(binding.services), m_object(&binding.object), m_data(binding.object.specialData()),
      m_editable(binding.editable) {
    connect(m_data, &SpecialData::changed, this, &EditorPage::follow);
}

void EditorPage::release() {
    // The pointer is null if the data has already been destroyed.
    if (m_data)
        m_data->disconnect(this);
    m_data = nullptr;
    for (ExtendedPropertyBrowser* browser : findChildren<ExtendedPropertyBrowser*>())
        browser->setOwner(nullptr, {});
}

bool EditorPage::confirmsDeletion(const QString& name) const {
    return prompts().confirm(message(Message::Warning), message(Message::ConfirmDeleteProperty) + '\n' + name);
}

} // namespace tessarine::level
