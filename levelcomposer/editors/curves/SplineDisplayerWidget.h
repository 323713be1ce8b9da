#pragma once

#include "levelcomposer/editors/core/curves/CurveViewport.h"

#include <QOpenGLWidget>

namespace tessarine::level {

/// Draws a curve over a grid of time and value, and lets the mouse edit its points: the left button drags one, the
/// right one adds and deletes, the middle one pans, and the wheel scales the values.
class SplineDisplayerWidget : public QOpenGLWidget {
    Q_OBJECT

public:
    explicit SplineDisplayerWidget(bool editable);

    /// What the last view found out about OpenGL; empty before the first one was shown.
    [[nodiscard]] static const QString& openGlInfo();

    /// Clears the selection.
    void setCurve(const GraphCurve& curve);
    [[nodiscard]] const GraphCurve& curve() const { return m_curve; }
    void setCurveType(GraphCurveType type);
    void selectKnot(int index);
    [[nodiscard]] int selectedKnot() const { return m_selected; }
    [[nodiscard]] const CurveViewport& curveViewport() const { return m_viewport; }

signals:
    /// A time and a value to show: those of a press or a dragged point.
    void selectValuesChanged(float time, float value);
    void selectedKnotChanged(int index);
    // The curve has been edited at this point.
    void knotAdded(int index);
    void knotDeleted(int index);
    void knotMoved(int index);

protected:
    void initializeGL() override;
    void paintGL() override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void addOrDeleteKnot(GraphPoint position);
    void drawGrid(QPainter& painter) const;
    void drawCurve(QPainter& painter) const;

    bool m_editable;
    GraphCurve m_curve;
    CurveViewport m_viewport;
    int m_selected = kNoPoint;
    QPoint m_lastMousePos;
    bool m_dragged = false;
};

} // namespace tessarine::level
