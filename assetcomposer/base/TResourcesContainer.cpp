/*
 * Keeps a container's atlas settings in step with its element under "containers" in the base
 * document. createXml or readXml supplies the element that later writes go to, so one of them has
 * to run before a setter, updateXml or removeXml. The setters pass through saveIf, which writes
 * the element, notifies and requests a save.
 */
#include "assetcomposer/base/TResourcesContainer.h"

#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/TImageResource.h"

namespace tessarine::assets {

namespace {

constexpr int kDefaultTextureSize = 1024;
constexpr int kOptimizeForSpeed = 1;

} // namespace

void TResourcesContainer::createXml() {
    m_element = &rootBase().document().ensureChild("containers").append("container");
    m_useTexture.set(true);
    m_textureSize.set(kDefaultTextureSize);
    m_optimization.set(kOptimizeForSpeed);
    writeXml({});
    rootBase().autoSave();
}

// The element is remembered, not copied, so it has to stay in the document for as long as this
// container writes to it.
void TResourcesContainer::readXml(XmlElement& element) {
    m_element = &element;
    const QString& platform = context().platformTag;
    for (PlatformValue<bool>* flag : {&m_useTexture, &m_dynamic})
        flag->read(element, platform);
    for (PlatformValue<int>* number : {&m_textureSize, &m_quality, &m_optimization})
        number->read(element, platform);
}

void TResourcesContainer::writeXml(const QString& platformTag) {
    m_element->setAttribute("nm", name());
    rootBase().stamp(*m_element);
    writePlatformValues(*m_element, platformTag, m_useTexture, m_dynamic, m_textureSize, m_quality, m_optimization);
}

// Afterwards there is no element, and writeXml would dereference null until createXml or readXml
// provides one.
void TResourcesContainer::removeXml() {
    m_element->parent()->take(*m_element);
    m_element = nullptr;
    rootBase().note(Change::Values);
    rootBase().setValidExport(false);
}

// The setters pass on what PlatformValue's set returned, so choosing the value already held
// neither writes nor saves.
void TResourcesContainer::saveIf(bool changed) {
    if (!changed)
        return;
    writeXml(context().platformTag);
    notifyChanged();
    rootBase().autoSave();
}

void TResourcesContainer::setUseTexture(bool use) {
    saveIf(m_useTexture.set(use));
}

void TResourcesContainer::setDynamic(bool dynamic) {
    saveIf(m_dynamic.set(dynamic));
}

void TResourcesContainer::setTextureSize(int size) {
    saveIf(m_textureSize.set(size));
}

void TResourcesContainer::setQuality(int quality) {
    saveIf(m_quality.set(quality));
}

void TResourcesContainer::setOptimization(int optimization) {
    saveIf(m_optimization.set(optimization));
}

// With an image "a" directly inside and "b" in a subfolder, true sets dynCont on "a" and dyn on
// "b". False first strips dynCont from everything below. The container's own flag is untouched,
// and no save is requested here.
void TResourcesContainer::setContainerImagesDynCont(bool dynamic) {
    if (!dynamic)
        clearDynCont(*this);
    for (int row = 0; row < childCount(); ++row) {
        if (auto* image = dynamic_cast<TImageResource*>(child(row))) {
            image->frame().setDynCont(dynamic);
            image->writeImageXml();
        } else if (child(row)->isFolder()) {
            child(row)->enclosingFolder()->setImagesDynamicRecursive(dynamic);
        }
    }
}

QString TResourcesContainer::iconName() const {
    return m_dynamic.value() ? "container-dynamic" : "container";
}

void TResourcesContainer::updateXml() {
    TResourcesDir::updateXml();
    writeXml(context().platformTag);
}

// The element goes last, after the folder's own deletion steps.
void TResourcesContainer::OnDelete(Files files) {
    TResourcesDir::OnDelete(files);
    removeXml();
}

} // namespace tessarine::assets
