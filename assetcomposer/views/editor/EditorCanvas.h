#pragma once

#include "assetcomposer/views/editor/document/ImageDocument.h"

#include <QCursor>
#include <QGraphicsPixmapItem>
#include <QGraphicsScene>

namespace tessarine::assets {

/// Shows a document's picture centred on the origin of a scene, for the edit modes to put their items on.
class EditorCanvas : public QObject {
    Q_OBJECT

public:
    EditorCanvas(QGraphicsScene& scene, ImageDocument& document);

    [[nodiscard]] ImageDocument& document() const { return m_document; }
    /// Its coordinates are the picture's pixels.
    [[nodiscard]] QGraphicsPixmapItem& imageItem() const { return *m_imageItem; }

    /// A new item above the earlier ones, hidden; the scene owns it.
    template <typename Item>
    [[nodiscard]] Item* addHidden() {
        auto* item = new Item;
        item->hide();
        m_scene.addItem(item);
        return item;
    }

    /// Shows the document's picture untransformed, dropping any preview.
    void refreshImage();

    /// Where a picture of this size lies when it is centred on the origin.
    [[nodiscard]] static QRect centred(QSize size) { return {QPoint(-size.width() / 2, -size.height() / 2), size}; }

signals:
    void changeViewerCursor(const QCursor& cursor);
    /// The size of a screen pixel in the scene.
    void handleScaleChanged(double scale);

private:
    QGraphicsScene& m_scene;
    ImageDocument& m_document;
    QGraphicsPixmapItem* m_imageItem;
};

} // namespace tessarine::assets
