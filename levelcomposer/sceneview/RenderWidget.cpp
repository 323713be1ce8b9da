/*
 * Sizes and paints the canvas and turns its Qt events into signals. Changes of zoom, scene size
 * and margin all end in setSceneSize, which resizes the widget to the scaled scene plus the margin
 * on both sides. Painting goes out through paintRequested with the view matrix already set, so
 * receivers draw in the screen's coordinates.
 */
#include "levelcomposer/sceneview/RenderWidget.h"

#include <QKeyEvent>
#include <QPainter>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr double kZoomPerWheelUnit = 0.0003;
constexpr double kLeastZoom = 0.01;
constexpr double kGreatestZoom = 3;
/// Keeps the canvas within what Qt allows a widget, whatever a property says.
constexpr QSize kLargestScene(1'000'000, 1'000'000);
const QColor kDeskColor(0x8d, 0x97, 0x9e);

} // namespace

RenderWidget::RenderWidget(QWidget* parent) : QWidget(parent) {
    setObjectName("renderWidget");
    // Qt then no longer clears the background, so paintEvent has to fill the exposed area itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setMouseTracking(true);
    setFocusPolicy(Qt::ClickFocus);
    setContextMenuPolicy(Qt::CustomContextMenu);
}

QTransform RenderWidget::viewMatrix() const {
    // Points are scaled first and shifted afterwards, so the margin keeps its width at any zoom:
    // with zoom 2 and a margin of 50, x = 10 lands on 70.
    return QTransform::fromTranslate(m_margin.width(), m_margin.height()).scale(m_zoom, m_zoom);
}

void RenderWidget::setZoom(double zoom) {
    m_zoom = std::clamp(zoom, kLeastZoom, kGreatestZoom);
    fit();
}

void RenderWidget::setSceneSize(QSize size) {
    // Even at the greatest zoom, a side limited to 1,000,000 becomes 3,000,000 pixels, below Qt's
    // widget limit of 16,777,215. Negative sizes become 0.
    m_sceneSize = size.boundedTo(kLargestScene).expandedTo({0, 0});
    resize(m_sceneSize * m_zoom + 2 * m_margin);
}

void RenderWidget::setMargin(QSize margin) {
    m_margin = margin;
    fit();
}

void RenderWidget::fit() {
    setSceneSize(m_sceneSize);
    update();
}

void RenderWidget::paintEvent(QPaintEvent* event) {
    QPainter painter(this);
    painter.fillRect(event->rect(), kDeskColor);
    painter.setWorldTransform(viewMatrix());
    emit paintRequested(painter);
}

void RenderWidget::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        emit mousePressed(event->pos());
}

void RenderWidget::mouseMoveEvent(QMouseEvent* event) {
    emit mouseMoved(event->pos(), event->buttons(), event->modifiers());
}

void RenderWidget::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        emit mouseReleased();
}

void RenderWidget::mouseDoubleClickEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        emit mouseDoubleClicked(event->pos());
}

void RenderWidget::keyPressEvent(QKeyEvent* event) {
    static const QHash<int, QPoint> steps = {
        {Qt::Key_Left, {-1, 0}}, {Qt::Key_Right, {1, 0}}, {Qt::Key_Up, {0, -1}}, {Qt::Key_Down, {0, 1}}};
    const int key = event->key();
    if (steps.contains(key))
        emit arrowPressed(steps[key], event->modifiers());
    else if (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Escape)
        emit confirmPressed(key != Qt::Key_Escape);
    else
        QWidget::keyPressEvent(event);
}

void RenderWidget::wheelEvent(QWheelEvent* event) {
    // A wheel event arrives ignored, and the scroll area takes whatever is left so.
    event->setAccepted(event->modifiers().testFlag(Qt::ControlModifier));
    // A usual wheel notch is 120 units and asks for 0.036 more. m_zoom itself changes only when
    // setZoom is called.
    if (event->isAccepted())
        emit zoomRequested(m_zoom + event->angleDelta().y() * kZoomPerWheelUnit, event->position().toPoint());
}

} // namespace tessarine::level
