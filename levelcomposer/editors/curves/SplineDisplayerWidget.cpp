/*
 * Paints the shown curve over a grid and turns mouse input into edits of the widget's own copy of
 * the curves. A press selects a knot, and what follows works on that selection: moving drags it,
 * and the release reports the drag or, for the right button, deletes or adds a knot. CurveViewport
 * converts between pixels and points for painting and mouse alike. An edit is made in m_curves
 * before its signal goes out, so listeners can read the result from curve().
 */
#include "levelcomposer/editors/curves/SplineDisplayerWidget.h"

#include <QMouseEvent>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QPainter>

namespace tessarine::level {
namespace {

const QColor kBackground = QColor::fromRgbF(0.7, 0.7, 0.7);
const QColor kGridColor = QColor::fromRgbF(0.5, 0.5, 0.5);
constexpr double kAxisWidth = 1.5;
constexpr double kPointSize = 7;
constexpr int kLabelMargin = 2;

// Built on the first call, and shared by the widgets: each initializeGL overwrites it.
QString& sharedOpenGlInfo() {
    static QString text;
    return text;
}

} // namespace

SplineDisplayerWidget::SplineDisplayerWidget(bool editable, CurveUnits units)
    : m_editable(editable), m_viewport(units) {
    setFocusPolicy(Qt::ClickFocus);
    // Right clicks then arrive as plain mouse events, and no menu of a parent widget opens.
    setContextMenuPolicy(Qt::PreventContextMenu);
}

const QString& SplineDisplayerWidget::openGlInfo() {
    return sharedOpenGlInfo();
}

void SplineDisplayerWidget::setCurves(std::vector<GraphCurve> curves) {
    m_curves = std::move(curves);
    // curve() refers to an element of the vector, so there has to be one even when nothing was
    // given.
    if (m_curves.empty())
        m_curves.emplace_back();
    // The new curves take the type of this widget, whatever they came with. m_shown may still lie
    // past their end here, which does no harm because update() merely schedules the painting.
    setCurveType(m_type);
    showCurve(0);
}

void SplineDisplayerWidget::showCurve(int index) {
    if (index < 0 || index >= std::ssize(m_curves))
        return;
    m_shown = index;
    // Gives up a drag under way, so that its release does not emit knotMoved for a knot that is no
    // longer selected.
    m_dragged = false;
    selectKnot(kNoPoint);
    emit selectValuesChanged(0, 0);
}

void SplineDisplayerWidget::setCurveType(GraphCurveType type) {
    m_type = type;
    for (GraphCurve& each : m_curves)
        each.type = type;
    update();
}

void SplineDisplayerWidget::selectKnot(int index) {
    m_selected = index;
    update();
    emit selectedKnotChanged(index);
}

void SplineDisplayerWidget::initializeGL() {
    const auto text = [this](GLenum name) {
        return QString::fromLatin1(reinterpret_cast<const char*>(context()->functions()->glGetString(name)));
    };
    const QSurfaceFormat used = context()->format();
    // Qt makes the context current before it calls initializeGL, and glGetString depends on that.
    sharedOpenGlInfo() =
        QString("Context valid: %1 ").arg(context()->isValid() ? "true" : "false") +
        QString("Really used OpenGl: %1.%2 ").arg(used.majorVersion()).arg(used.minorVersion()) +
        QString("OpenGl information: VENDOR: %1  RENDERDER: %2  VERSION: %3  GLSL VERSION: %4 ")
            .arg(text(GL_VENDOR), text(GL_RENDERER), text(GL_VERSION), text(GL_SHADING_LANGUAGE_VERSION));
}

void SplineDisplayerWidget::resizeEvent(QResizeEvent* event) {
    // Widget size, mouse positions and painter share the same device-independent pixels, so one
    // viewport serves them without scaling.
    m_viewport.setSize(size());
    QOpenGLWidget::resizeEvent(event);
}

void SplineDisplayerWidget::paintGL() {
    QPainter painter(this);
    painter.fillRect(rect(), kBackground);
    drawGrid(painter);
    drawCurve(painter);
}

void SplineDisplayerWidget::drawGrid(QPainter& painter) const {
    const QPen axis(Qt::black, kAxisWidth);
    const auto drawLine = [&](QLineF line, bool isAxis, QPointF labelPlace, float label) {
        painter.setPen(isAxis ? axis : QPen(kGridColor));
        painter.drawLine(line);
        painter.setPen(Qt::black);
        // The highest line may lie too close to the edge for the digits of a large font.
        if (labelPlace.y() >= painter.fontMetrics().capHeight())
            painter.drawText(labelPlace, QString::number(label));
    };
    for (const float time : m_viewport.gridTimes()) {
        const double x = m_viewport.toPixel({time, 0}).x();
        drawLine(QLineF(x, 0, x, height()), time == 0, QPointF(x + kLabelMargin, height() - kLabelMargin), time);
    }
    // Value lines span the time axis, while the time lines above run over the full height.
    const auto [start, end] = m_viewport.timeAxis();
    for (const float value : m_viewport.gridValues()) {
        const QLineF line(m_viewport.toPixel({start, value}), m_viewport.toPixel({end, value}));
        drawLine(line, value == 0, {kLabelMargin, line.y1()}, value);
    }
}

void SplineDisplayerWidget::drawCurve(QPainter& painter) const {
    QPolygonF line;
    for (const GraphPoint& vertex : m_viewport.line(curve()))
        line << m_viewport.toPixel(vertex);
    if (line.isEmpty())
        return;
    painter.setPen(Qt::magenta);
    painter.drawPolyline(line);
    // Drawn after the line to lie on top of it. A marker of 7 pixels reaches 3.5 to each side of
    // its point.
    for (int index = 0; index < curve().size(); ++index) {
        QRectF marker(0, 0, kPointSize, kPointSize);
        marker.moveCenter(m_viewport.toPixel(curve().points[index]));
        painter.fillRect(marker, index == m_selected ? Qt::yellow : Qt::green);
    }
}

void SplineDisplayerWidget::mousePressEvent(QMouseEvent* event) {
    // Recorded before the early return, so that panning with the middle button starts from the
    // press and does not jump.
    m_lastMousePos = event->pos();
    // A second button must not take the point away from a drag.
    if (m_dragged || (event->button() != Qt::LeftButton && event->button() != Qt::RightButton))
        return;
    const GraphPoint position = m_viewport.toPoint(event->pos());
    // The right button selects too: its release deletes the selected knot, or adds one if none is
    // selected.
    selectKnot(m_viewport.findKnot(curve(), position));
    emit selectValuesChanged(position.x, position.y);
}

void SplineDisplayerWidget::mouseMoveEvent(QMouseEvent* event) {
    if (m_editable && m_selected != kNoPoint && event->buttons().testFlag(Qt::LeftButton)) {
        m_curves[m_shown].movePoint(m_selected, m_viewport.toPoint(event->pos()), m_viewport.lastTime());
        // Set by a real movement, so a mere click emits no knotMoved.
        m_dragged = true;
        // Taken from the curve instead of the mouse, to show where the point has actually ended
        // up.
        emit selectValuesChanged(curve().points[m_selected].x, curve().points[m_selected].y);
    } else if (event->buttons().testFlag(Qt::MiddleButton)) {
        m_viewport.pan(event->pos() - m_lastMousePos);
    }
    m_lastMousePos = event->pos();
    update();
}

void SplineDisplayerWidget::mouseReleaseEvent(QMouseEvent* event) {
    // The flag is cleared before the signal goes out. A right release during a drag does nothing,
    // as m_dragged is still set.
    if (event->button() == Qt::LeftButton && std::exchange(m_dragged, false))
        emit knotMoved(m_selected);
    else if (event->button() == Qt::RightButton && m_editable && !m_dragged)
        addOrDeleteKnot(m_viewport.toPoint(event->pos()));
}

void SplineDisplayerWidget::addOrDeleteKnot(GraphPoint position) {
    if (m_selected != kNoPoint) {
        // The selection is already gone when listeners hear of the deletion. If the curve refuses
        // to remove the point, no signal goes out.
        if (m_curves[m_shown].removePoint(m_selected))
            emit knotDeleted(std::exchange(m_selected, kNoPoint));
        // Another knot may lie under the mouse now. The call also repaints and tells listeners
        // about the new selection.
        selectKnot(m_viewport.findKnot(curve(), position));
    } else if (const int added = m_curves[m_shown].insertPoint(position); added != kNoPoint) {
        // Signalled before selecting, because a listener may answer with setCurves, which clears
        // the selection.
        emit knotAdded(added);
        selectKnot(added);
        emit selectValuesChanged(curve().points[added].x, curve().points[added].y);
    }
}

void SplineDisplayerWidget::wheelEvent(QWheelEvent* event) {
    // Qt counts in eighths of a degree, so one notch of a common wheel is 120 or -120.
    m_viewport.turnWheel(event->angleDelta().y());
    update();
}

} // namespace tessarine::level
