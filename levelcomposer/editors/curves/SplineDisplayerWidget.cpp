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

QString& sharedOpenGlInfo() {
    static QString text;
    return text;
}

} // namespace

SplineDisplayerWidget::SplineDisplayerWidget(bool editable) : m_editable(editable) {
    setFocusPolicy(Qt::ClickFocus);
    setContextMenuPolicy(Qt::PreventContextMenu);
}

const QString& SplineDisplayerWidget::openGlInfo() {
    return sharedOpenGlInfo();
}

void SplineDisplayerWidget::setCurve(const GraphCurve& curve) {
    m_curve = curve;
    m_dragged = false;
    selectKnot(kNoPoint);
    emit selectValuesChanged(0, 0);
}

void SplineDisplayerWidget::setCurveType(GraphCurveType type) {
    m_curve.type = type;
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
    sharedOpenGlInfo() =
        QString("Context valid: %1 ").arg(context()->isValid() ? "true" : "false") +
        QString("Really used OpenGl: %1.%2 ").arg(used.majorVersion()).arg(used.minorVersion()) +
        QString("OpenGl information: VENDOR: %1  RENDERDER: %2  VERSION: %3  GLSL VERSION: %4 ")
            .arg(text(GL_VENDOR), text(GL_RENDERER), text(GL_VERSION), text(GL_SHADING_LANGUAGE_VERSION));
}

void SplineDisplayerWidget::resizeEvent(QResizeEvent* event) {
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
        painter.drawText(labelPlace, QString::number(label));
    };
    for (int percent = 0; percent <= GraphCurve::kLastTime; percent += CurveViewport::kGridStep) {
        const auto time = static_cast<float>(percent);
        const double x = m_viewport.toPixel({time, 0}).x();
        drawLine(QLineF(x, 0, x, height()), percent == 0, QPointF(x + kLabelMargin, height() - kLabelMargin), time);
    }
    for (const float value : m_viewport.gridValues()) {
        const QLineF line(m_viewport.toPixel({0, value}), m_viewport.toPixel({GraphCurve::kLastTime, value}));
        drawLine(line, value == 0, {kLabelMargin, line.y1()}, value);
    }
}

void SplineDisplayerWidget::drawCurve(QPainter& painter) const {
    QPolygonF line;
    for (const GraphPoint& vertex : m_viewport.line(m_curve))
        line << m_viewport.toPixel(vertex);
    if (line.isEmpty())
        return;
    painter.setPen(Qt::magenta);
    painter.drawPolyline(line);
    for (int index = 0; index < m_curve.size(); ++index) {
        QRectF marker(0, 0, kPointSize, kPointSize);
        marker.moveCenter(m_viewport.toPixel(m_curve.points[index]));
        painter.fillRect(marker, index == m_selected ? Qt::yellow : Qt::green);
    }
}

void SplineDisplayerWidget::mousePressEvent(QMouseEvent* event) {
    m_lastMousePos = event->pos();
    // A second button must not take the point away from a drag.
    if (m_dragged || (event->button() != Qt::LeftButton && event->button() != Qt::RightButton))
        return;
    const GraphPoint position = m_viewport.toPoint(event->pos());
    selectKnot(m_viewport.findKnot(m_curve, position));
    emit selectValuesChanged(position.x, position.y);
}

void SplineDisplayerWidget::mouseMoveEvent(QMouseEvent* event) {
    if (m_editable && m_selected != kNoPoint && event->buttons().testFlag(Qt::LeftButton)) {
        m_curve.movePoint(m_selected, m_viewport.toPoint(event->pos()));
        m_dragged = true;
        emit selectValuesChanged(m_curve.points[m_selected].x, m_curve.points[m_selected].y);
    } else if (event->buttons().testFlag(Qt::MiddleButton)) {
        m_viewport.pan(event->pos().y() - m_lastMousePos.y());
    }
    m_lastMousePos = event->pos();
    update();
}

void SplineDisplayerWidget::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton && std::exchange(m_dragged, false))
        emit knotMoved(m_selected);
    else if (event->button() == Qt::RightButton && m_editable && !m_dragged)
        addOrDeleteKnot(m_viewport.toPoint(event->pos()));
}

void SplineDisplayerWidget::addOrDeleteKnot(GraphPoint position) {
    if (m_selected != kNoPoint) {
        if (m_curve.removePoint(m_selected))
            emit knotDeleted(std::exchange(m_selected, kNoPoint));
        selectKnot(m_viewport.findKnot(m_curve, position));
    } else if (const int added = m_curve.insertPoint(position); added != kNoPoint) {
        emit knotAdded(added);
        selectKnot(added);
        emit selectValuesChanged(m_curve.points[added].x, m_curve.points[added].y);
    }
}

void SplineDisplayerWidget::wheelEvent(QWheelEvent* event) {
    m_viewport.turnWheel(event->angleDelta().y());
    update();
}

} // namespace tessarine::level
