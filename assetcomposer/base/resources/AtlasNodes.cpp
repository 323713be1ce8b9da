/*
 * Builds the tree nodes that show exported atlas textures and the pictures packed into them. Each
 * constructor fills its frame from the given XML at once. The icons are derived later from that
 * frame or, for a packed picture, from the frame of its atlas.
 */
#include "assetcomposer/base/resources/AtlasNodes.h"

#include "assetcomposer/base/resources/Pictures.h"

namespace tessarine::assets {

namespace {

// Cuts at the first dot, so "ui.1.png" gives "ui".
QString atlasName(const XmlElement& entry) {
    return entry.attribute("nm").section('.', 0, 0);
}

QString atlasIconName(const TFrame& texture) {
    return texture.dyn.value() ? "atlas-dynamic" : "atlas";
}

} // namespace

TResourcesAtlass::TResourcesAtlass(const XmlElement& entry, TTreeItem* parent)
    : TResourcesDir(atlasName(entry), parent) {
    m_frame.readAtlasXml(entry);
}

QString TResourcesAtlass::iconName() const {
    return atlasIconName(m_frame);
}

TImageResourceAtlass::TImageResourceAtlass(const QString& name, XmlElement& element, TResourcesAtlass& atlas)
    : TExportedItem(name, &atlas), m_atlas(atlas) {
    TBaseResource::readXml(element);
    m_frame.readXml(element);
}

QString TImageResourceAtlass::iconName() const {
    return pictureIconName(m_atlas.frame().src);
}

TResourcesAtlassImg::TResourcesAtlassImg(const XmlElement& entry, QString directory, TTreeItem* parent)
    : TExportedItem(atlasName(entry), parent), m_directory(std::move(directory)) {
    m_frame.readAtlasXml(entry);
}

QString TResourcesAtlassImg::iconName() const {
    return atlasIconName(m_frame);
}

} // namespace tessarine::assets
