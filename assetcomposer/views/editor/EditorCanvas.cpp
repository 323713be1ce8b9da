/*
 * Redraws the picture item whenever the document reports a new image, and fits the scene's
 * rectangle to it.
 */
#include "assetcomposer/views/editor/EditorCanvas.h"

#include <QDebug>

namespace tessarine::assets {

EditorCanvas::EditorCanvas(QGraphicsScene& scene, ImageDocument& document)
    : m_scene(scene), m_document(document), m_imageItem(scene.addPixmap({})) {
    // Makes transparent pixels count as part of the item in hit tests.
    m_imageItem->setShapeMode(QGraphicsPixmapItem::BoundingRectShape);
    connect(&document, &ImageDocument::imageChanged, this, &EditorCanvas::refreshImage);
}

void EditorCanvas::refreshImage() {
    // Halves are cut towards zero: a picture of 101 by 50 begins at (-50, -25).
    const QRect place = centred(m_document.image().size());
    m_imageItem->setPixmap(QPixmap::fromImage(m_document.image(), Qt::NoOpaqueDetection));
    m_imageItem->resetTransform();
    m_imageItem->setPos(place.topLeft());
    qInfo() << "ImgRect " << m_imageItem->boundingRect();
    qInfo() << "sceneRect " << place;
    m_scene.setSceneRect(place);
}

} // namespace tessarine::assets
