/*
 * Ties a resource to its element in the base's document. createElement, importElement or readXml
 * has to run first, because writing and deleting go through the element pointer they set. Changes
 * are made in the members, and writeXml copies them into the element; save also requests that the
 * base be saved. Deletion takes the element out of the document and clears the pointer.
 */
#include "assetcomposer/base/resources/TBaseResource.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/TRootBase.h"
#include "common/environment/Log.h"

namespace tessarine::assets {

namespace {

struct ElementNames {
    const char* section;
    const char* element;
};

// Creating and importing both look up their place here, so a kind without a case of its own lands
// among the images.
ElementNames elementNamesOf(ItemType type) {
    switch (type) {
    case ItemType::Animation:
        return {"animations", "animation"};
    case ItemType::Sound:
        return {"sounds", "snd"};
    case ItemType::Video:
        return {"videos", "video"};
    case ItemType::Font:
        return {"fonts", "fnt"};
    case ItemType::Model:
        return {"models", "mdl"};
    case ItemType::Particles:
        return {"magicparticles", "mparticle"};
    case ItemType::Config:
        return {"configs", "cfg"};
    default:
        return {"images", "img"};
    }
}

} // namespace

void TBaseResource::setUse(int use) {
    // Stores the new count and compares the old one in a single step, so an equal count writes
    // nothing.
    if (std::exchange(m_use, use) != use)
        writeXml();
}

QString TBaseResource::filePath() const {
    return fileName().isEmpty() ? QString() : QString(directory() + '/' + fileName());
}

bool TBaseResource::usesFile(const QString& fileName) const {
    const QString own = this->fileName();
    return own.size() == fileName.size() && own.compare(fileName, Qt::CaseInsensitive) == 0;
}

QStringList TBaseResource::ownedFiles() const {
    return fileName().isEmpty() ? QStringList() : QStringList(fileName());
}

void TBaseResource::readXml(XmlElement& element) {
    m_element = &element;
    m_id = element.intAttribute(QStringLiteral("id"));
    m_use = element.intAttribute(QStringLiteral("use"));
}

void TBaseResource::writeXml() {
    m_element->setAttribute("nm", name());
    m_element->setAttribute("use", m_use);
    m_element->setAttribute("id", m_id);
    m_element->setAttribute("dir", dir());
    rootBase().stamp(*m_element);
}

void TBaseResource::save() {
    writeXml();
    rootBase().autoSave();
}

bool TBaseResource::setName(const QString& name) {
    // The name has to be stored first, since writeXml reads it back through name().
    storeName(name);
    save();
    return true;
}

void TBaseResource::createElement(std::optional<int> id) {
    const ElementNames names = elementNamesOf(type());
    m_id = id ? *id : rootBase().nextId();
    // The element stays empty until writeXml is called.
    m_element = &rootBase().document().ensureChild(names.section).append(names.element);
}

void TBaseResource::importElement(const XmlElement& element, std::optional<int> id) {
    readXml(rootBase().document().ensureChild(elementNamesOf(type()).section).append(element.clone()));
    // Has to follow readXml, which sets the id of the copied element. The attribute itself changes
    // with the next writeXml.
    m_id = id ? *id : rootBase().nextId();
}

void TBaseResource::logDeletion(const char* className, const QString& fileName) const {
    if (context().logMode > 0)
        writeLog(QString("%1 OnDelete id %2 path %3/%4").arg(className, QString::number(m_id), directory(), fileName));
}

void TBaseResource::OnDelete(Files files) {
    m_element->parent()->take(*m_element);
    m_element = nullptr;
    rootBase().note(Change::Values);
    rootBase().setValidExport(false);
    if (files == Files::Keep)
        return;
    for (const QString& file : ownedFiles()) {
        // A file for which the folder still names a user is kept.
        if (!enclosingFolder()->userOfFile(file))
            removeOnceSaved(*this, directory() + '/' + file);
    }
}

} // namespace tessarine::assets
