#pragma once

#include <QTransform>
#include <QWidget>

namespace tessarine::level {

/// The canvas of the scene view. It knows its zoom and where the screen lies on it, and only forwards its input.
class RenderWidget : public QWidget {
    Q_OBJECT

public:
    explicit RenderWidget(QWidget* parent = nullptr);

    /// From the screen's coordinates to the canvas's pixels.
    [[nodiscard]] QTransform viewMatrix() const;
    [[nodiscard]] double zoom() const { return m_zoom; }
    /// Kept between 0.01 and 3.
    void setZoom(double zoom);
    void setSceneSize(QSize size);
    /// The room around the scene, into which the view can be scrolled.
    void setMargin(QSize margin);

signals:
    void paintRequested(QPainter& painter);
    void mousePressed(QPoint position);
    void mouseMoved(QPoint position, Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers);
    void mouseReleased();
    void mouseDoubleClicked(QPoint position);
    /// An arrow key; the step is one unit long.
    void arrowPressed(QPoint step, Qt::KeyboardModifiers modifiers);
    /// Return or, with false, Escape.
    void confirmPressed(bool accepted);
    /// Ctrl and the wheel ask for this zoom, around a point of the canvas.
    void zoomRequested(double zoom, QPoint position);

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void fit();

    double m_zoom = 1;
    QSize m_sceneSize{0, 0};
    QSize m_margin{0, 0};
};

} // namespace tessarine::level
