#pragma once

#include "levelcomposer/editors/core/curves/CurveViewport.h"

#include <QOpenGLWidget>

namespace tessarine::level {

/// Draws a curve over a grid of time and value, and lets the mouse edit its points: the left button drags one, the
/// right one adds and deletes, the middle one pans, and the wheel scales the values.
class SplineDisplayerWidget : public QOpenGLWidget {
    Q_OBJECT

public:
    explicit SplineDisplayerWidget(bool editable, CurveUnits units = CurveUnits::Percent);

    /// What the last view found out about OpenGL; empty before the first one was shown.
    [[nodiscard]] static const QString& openGlInfo();

    /// Shows the first of them, and clears the selection.
    void setCurves(std::vector<GraphCurve> curves);
    /// Shows another of the curves, and clears the selection. Each keeps its edits.
    void showCurve(int index);
    /// The one that is shown; it has no points when there is none.
    [[nodiscard]] const GraphCurve& curve() const { return m_curves[m_shown]; }
    /// For every curve, also those that are set later.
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
    /// Never empty.
    std::vector<GraphCurve> m_curves{GraphCurve()};
    int m_shown = 0;
    GraphCurveType m_type = GraphCurveType::Linear;
    CurveViewport m_viewport;
    int m_selected = kNoPoint;
    QPoint m_lastMousePos;
    bool m_dragged = false;
};

} // namespace tessarine::level
