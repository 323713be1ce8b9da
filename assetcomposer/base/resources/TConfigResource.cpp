/*
 * Adds the resIds text to what TFileResource reads and writes; setResIds updates the element at
 * once but does not call save.
 */
#include "assetcomposer/base/resources/TConfigResource.h"

namespace tessarine::assets {

void TConfigResource::setResIds(const QString& ids) {
    m_resIds = ids;
    writeXml();
}

void TConfigResource::readXml(XmlElement& element) {
    TFileResource::readXml(element);
    m_resIds = element.attribute("resIds");
}

void TConfigResource::writeXml() {
    TFileResource::writeXml();
    node().setAttribute("resIds", m_resIds);
}

} // namespace tessarine::assets
