/*
 * Keeps the values that sounds and videos hold in their XML element, where a platform may have its
 * own. The setters change the value in memory first and then go through saveValues, which calls
 * the virtual writeValues and requests a save. A subclass with more values therefore extends both
 * readXml and writeValues, as the video does with its priority.
 */
#include "assetcomposer/base/resources/MediaResources.h"

#include "assetcomposer/base/TRootBase.h"

namespace tessarine::assets {

void TMediaResource::setDynamic(bool dynamic) {
    m_dynamic.set(dynamic);
    saveValues();
}

bool TMediaResource::fileExists() const {
    return QFileInfo::exists(filePath());
}

bool TMediaResource::setName(const QString& name) {
    storeName(name);
    saveValues();
    return true;
}

void TMediaResource::readXml(XmlElement& element) {
    TFileResource::readXml(element);
    m_dynamic.read(element, context().platformTag);
}

void TMediaResource::writeValues(const QString& platformTag) {
    writePlatformValues(node(), platformTag, m_dynamic);
}

void TMediaResource::saveValues() {
    writeValues(context().platformTag);
    save();
}

// Any suffix but these two gives an empty name, while a video falls back to its mp4 icon.
QString TSoundResource::iconName() const {
    return suffix() == "mp3" || suffix() == "ogg" ? QString("sound-" + suffix()) : QString();
}

void TSoundResource::readXml(XmlElement& element) {
    // On this platform a sound is dynamic only when its override says so.
    if (const QString& platform = context().platformTag; platform == "flash") {
        const XmlElement* overrides = element.child(platform);
        if (!overrides || !overrides->hasAttribute("dyn"))
            platformElement(element, platform).setAttribute("dyn", 0);
    }
    // The override has to be in the element by now, because this call reads m_dynamic from it.
    TMediaResource::readXml(element);
}

void TSoundResource::OnDelete(Files files) {
    TMediaResource::OnDelete(files);
    logDeletion("TSoundResource", fileName());
}

void TVideoResource::setPriority(double priority) {
    m_priority.set(priority);
    saveValues();
}

QString TVideoResource::iconName() const {
    return suffix() == "ogv" || suffix() == "wmv" ? QString("video-" + suffix()) : QString("video-mp4");
}

void TVideoResource::readXml(XmlElement& element) {
    TMediaResource::readXml(element);
    m_priority.read(element, context().platformTag);
}

// Runs after setDynamic and setName as well, so a change of one value writes them both.
void TVideoResource::writeValues(const QString& platformTag) {
    TMediaResource::writeValues(platformTag);
    writePlatformValues(node(), platformTag, m_priority);
    // A priority of 0 is stored only where it has another one to override.
    if (!platformTag.isEmpty() && m_priority.value() == 0 && !m_priority.overridden())
        platformElement(node(), platformTag).removeAttribute("priority");
}

void TVideoResource::OnDelete(Files files) {
    TMediaResource::OnDelete(files);
    logDeletion("TVideoResource", fileName());
}

} // namespace tessarine::assets
