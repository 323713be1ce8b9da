#pragma once

#include "assetcomposer/base/resources/HitShapes.h"
#include "assetcomposer/views/editor/document/Eraser.h"
#include "assetcomposer/views/editor/document/ImageOperations.h"
#include "assetcomposer/views/editor/document/PivotAnchor.h"
#include "assetcomposer/views/editor/document/THistory.h"

#include <QObject>

namespace tessarine::assets {

/// The picture, pivot and hit shapes that the image editor works on, all in the picture's pixel coordinates.
class ImageDocument : public QObject {
    Q_OBJECT

public:
    /// Where the pivot goes when an operation changes the picture's bounds.
    enum class PivotRule { KeepOnPicture, LastAnchor };

    /// Takes off the border and the transparent margins; pivot and shapes, given without the border, follow.
    void load(const QImage& file, int border, QPointF pivot, HitShapes shapes);

    [[nodiscard]] const QImage& image() const { return m_image; }
    /// Whether it still is the loaded file's, which no operation has changed.
    [[nodiscard]] bool isImageAsLoaded() const { return m_image == m_loaded.image; }
    /// Where the loaded picture begins in what was given, whose margins it lacks.
    [[nodiscard]] QPointF loadedStart() const { return m_loadedStart; }
    [[nodiscard]] QPointF pivot() const { return m_pivot; }
    /// The point of the picture at which the pivot was when it was loaded.
    [[nodiscard]] QPointF formerPivot() const { return m_formerPivot; }
    [[nodiscard]] HitShapes& shapes() { return m_shapes; }
    [[nodiscard]] const HitShapes& shapes() const { return m_shapes; }

    void setPivot(QPointF pivot);
    void anchorPivot(PivotAnchor anchor);

    void applyCrop(const QPolygonF& outline, bool cropAlpha, PivotRule rule);
    void applyRotate(double degrees);
    void applyTransform(double scaleX, double scaleY);
    void applyErase(const Eraser& eraser, PivotRule rule);

    /// Makes what has changed in pivot and shapes since the last step one that can be undone.
    void endStep();
    void undo();
    void redo();

signals:
    void imageChanged();
    void pivotChanged();

private:
    void apply(THistoryItem::Kind kind, const QVariant& data, const MovedImage& outcome, PivotRule rule);
    void restore(const THistoryItem& state);

    QImage m_image;
    QPointF m_pivot;
    QPointF m_formerPivot;
    HitShapes m_shapes;
    PivotAnchor m_lastAnchor = PivotAnchor::Centre;
    THistoryItem m_loaded;
    QPointF m_loadedStart;
    THistory m_history;
};

} // namespace tessarine::assets
