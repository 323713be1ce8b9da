#pragma once

#include <QGraphicsView>

namespace tessarine::assets {

class TImageEditor;

/// The view on the image editor's scene, which it owns. Zooms in powers of two.
class TImageShapeViewer : public QGraphicsView {
    Q_OBJECT

public:
    explicit TImageShapeViewer(QWidget* parent = nullptr);

    /// Presses are ignored until there is an editor to offer them to.
    void setEditor(TImageEditor* editor) { m_editor = editor; }

signals:
    /// The zoom is 2 to the power of `scaleStep`.
    void scaleChanged(int scaleStep);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    /// False for a step beyond the limits.
    bool zoomTo(int step);
    void keepInReach(const QRectF& picture);

    TImageEditor* m_editor = nullptr;
    int m_scaleStep = 0;
};

} // namespace tessarine::assets
