/*
 * Keeps a particle effect's configuration file and its optional texture together with the XML
 * element that describes them. Creation and replacement both go through takeFiles, which changes
 * the fields only once the copying has succeeded. create then adds two child elements, and
 * writeXml fills those that it finds but adds none itself. readXml takes the same two back into
 * the fields.
 */
#include "assetcomposer/base/resources/TMPResource.h"

#include "assetcomposer/base/BaseFiles.h"

namespace tessarine::assets {

bool TMPResource::create(const SourceFile& config, const SourceFile& texture) {
    if (!takeFiles(config, texture))
        return false;
    createElement();
    // Both children have to exist before writeXml, which skips a missing one.
    node().append("mpimg");
    node().append("mpcfg");
    writeXml();
    return true;
}

bool TMPResource::replaceFiles(const SourceFile& config, const SourceFile& texture) {
    // The base class's setName is called by name, because the override would also give the texture
    // the configuration's name in place of the one that takeFiles has just set.
    return takeFiles(config, texture) && TBaseResource::setName(config.baseName());
}

bool TMPResource::takeFiles(const SourceFile& config, const SourceFile& texture) {
    const bool hasTexture = !texture.path.isEmpty();
    // Both files are checked before either is copied, so a refused texture leaves the directory
    // untouched.
    if (!mayStore(*this, config) || (hasTexture && !mayStore(*this, texture)))
        return false;
    const QString configCopy = directory() + '/' + config.name;
    // Has to be asked before the copy, after which the file exists either way.
    const bool configWasThere = QFileInfo::exists(configCopy);
    if (!copyOrReport(*this, config.path, configCopy, IfExists::Replace))
        return false;
    if (hasTexture && !m_image.storeTexture(texture)) {
        if (!configWasThere)
            removeFromBase(*this, configCopy);
        return false;
    }
    m_configFile = config.name;
    if (hasTexture) {
        m_image.name = texture.baseName();
        m_image.src = texture.name;
    }
    return true;
}

QStringList TMPResource::ownedFiles() const {
    QStringList files = TBaseResource::ownedFiles();
    if (!m_image.src.isEmpty())
        files << m_image.src;
    return files;
}

bool TMPResource::usesFile(const QString& fileName) const {
    // Upper and lower case count as equal, so "Fire.PNG" is found when the element holds
    // "fire.png".
    return ownedFiles().contains(fileName, Qt::CaseInsensitive);
}

bool TMPResource::setName(const QString& name) {
    m_image.name = name;
    return TBaseResource::setName(name);
}

void TMPResource::readXml(XmlElement& element) {
    TBaseResource::readXml(element);
    if (const XmlElement* image = element.child("mpimg"))
        m_image.readXml(*image);
    if (const XmlElement* config = element.child("mpcfg"))
        m_configFile = config->attribute("src");
}

void TMPResource::writeXml() {
    TBaseResource::writeXml();
    const auto describe = [this](const QString& childName, const QString& name, const QString& file) {
        XmlElement* child = node().child(childName);
        // Without a texture the file name is empty, and "mpimg" is left as it is.
        if (!child || file.isEmpty())
            return;
        child->setAttribute("nm", name);
        child->setAttribute("dir", dir());
        child->setAttribute("src", file);
    };
    describe("mpimg", m_image.name, m_image.src);
    describe("mpcfg", name(), m_configFile);
}

} // namespace tessarine::assets
