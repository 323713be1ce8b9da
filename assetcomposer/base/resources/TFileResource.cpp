/*
 * Stores a resource that is a single file: the file is copied into the resource's folder, and its
 * name goes to m_src and from there to the element's src attribute. The copy comes first, so when
 * it fails m_src keeps its value and `create` makes no element.
 */
#include "assetcomposer/base/resources/TFileResource.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/TResourcesDir.h"

namespace tessarine::assets {

bool TFileResource::create(const SourceFile& file) {
    if (!takeFile(file))
        return false;
    createElement();
    writeXml();
    return true;
}

bool TFileResource::takeFile(const SourceFile& file) {
    // A config is brought up to date by adding it again.
    const TBaseResource* user = type() == ItemType::Config ? enclosingFolder()->userOfFile(file.name) : nullptr;
    const bool renewsConfig = user && user->type() == ItemType::Config;
    if (!renewsConfig && !mayStore(*this, file))
        return false;
    if (!copyOrReport(*this, file.path, directory() + '/' + file.name, IfExists::Replace))
        return false;
    m_src = file.name;
    return true;
}

void TFileResource::createFromElement(const XmlElement& element, const QString& fileName) {
    importElement(element);
    m_src = fileName;
    writeXml();
}

// The new content goes to the path the resource has already. m_src is left alone, so replacing
// a.ogg by b.ogg renames the resource to b but still records a.ogg.
bool TFileResource::replaceFile(const SourceFile& file) {
    return copyOrReport(*this, file.path, filePath(), IfExists::Replace) &&
           setName(QFileInfo(file.name).completeBaseName());
}

void TFileResource::readXml(XmlElement& element) {
    TBaseResource::readXml(element);
    m_src = element.attribute("src");
}

void TFileResource::writeXml() {
    TBaseResource::writeXml();
    node().setAttribute("src", m_src);
}

QString TFileResource::suffix() const {
    return QFileInfo(m_src).suffix().toLower();
}

} // namespace tessarine::assets
