#pragma once

#include "assetcomposer/views/editor/EditorCanvas.h"

#include <QGroupBox>

#include <vector>

class QComboBox;

namespace tessarine::assets {

/// Another image with a morph outline, to draw this one's outline against.
struct Underlay {
    QString title;
    QString fullPath;
    /// Where the picture begins in its file.
    QPoint start;
    QPointF pivot;
    QPolygonF polygon;
};

/// Lays a chosen image and its outline over the canvas, pivot on pivot.
class UnderlayBox : public QGroupBox {
    Q_OBJECT

public:
    explicit UnderlayBox(EditorCanvas& canvas);

    void setUnderlayImages(std::vector<Underlay> underlays);
    void chooseNone();

private:
    void showEntry(int entry);

    ImageDocument& m_document;
    QComboBox* m_choice;
    QGraphicsPixmapItem* m_picture;
    QGraphicsPolygonItem* m_outline;
    std::vector<Underlay> m_underlays;
};

} // namespace tessarine::assets
