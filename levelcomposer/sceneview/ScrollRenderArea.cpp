/*
 * Scrolls and zooms the canvas, with every positioning ending in place(). A valid m_shownScreen
 * means that the view still shows a screen as it was placed, so a resize places it anew; scrolling
 * or zooming by the user invalidates it, and a resize then keeps the top left point.
 */
#include "levelcomposer/sceneview/ScrollRenderArea.h"

#include "levelcomposer/sceneview/RenderWidget.h"

#include <QScrollBar>

namespace tessarine::level {

namespace {

constexpr QSize kGap(20, 20);

} // namespace

ScrollRenderArea::ScrollRenderArea(QWidget* parent) : QScrollArea(parent), m_canvas(new RenderWidget) {
    setObjectName("scrollRenderArea");
    setFocusPolicy(Qt::NoFocus);
    setFrameShape(QFrame::NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);
    setWidget(m_canvas);
    connect(m_canvas, &RenderWidget::zoomRequested, this, &ScrollRenderArea::zoomAround);
    // actionTriggered comes from the user's actions, not from setValue(), so place() does not
    // cancel the placement it carries out.
    for (QScrollBar* bar : {horizontalScrollBar(), verticalScrollBar()})
        connect(bar, &QScrollBar::actionTriggered, this, [this] { m_shownScreen = {}; });
}

QRect ScrollRenderArea::visibleRect() const {
    return {-m_canvas->pos(), viewport()->size()};
}

void ScrollRenderArea::showWholeScreen(QSizeF size) {
    if (!size.isEmpty()) {
        const QSizeF room = viewport()->size() - 2 * kGap;
        // Never enlarges. A viewport of 840 x 640 leaves 800 x 600; a screen of 1600 x 900 then
        // gets the smaller ratio, 0.5.
        m_canvas->setZoom(std::min({1.0, room.width() / size.width(), room.height() / size.height()}));
    }
    showScreen(size);
    // Set after showScreen(), which clears it.
    m_fitsScreen = true;
}

void ScrollRenderArea::showScreen(QSizeF size) {
    m_shownScreen = size;
    m_fitsScreen = false;
    // Centres the screen, but leaves at least the gap at its top left when it is too large.
    const QSizeF spare = ((QSizeF(viewport()->size()) - size * m_canvas->zoom()) / 2).expandedTo(kGap);
    place({}, QPointF(spare.width(), spare.height()).toPoint());
}

void ScrollRenderArea::zoomAround(double zoom, QPoint position) {
    m_shownScreen = {};
    // Taken before the zoom changes, so that the point under the pointer can be put back there.
    const QPointF fixed = m_canvas->viewMatrix().inverted().map(QPointF(position));
    const QPoint inViewport = position + m_canvas->pos();
    m_canvas->setZoom(zoom);
    place(fixed, inViewport);
}

void ScrollRenderArea::place(QPointF screenPoint, QPoint inViewport) {
    // The canvas has its new size at once, but the scroll bars learn of it only through an event.
    QEvent layoutRequest(QEvent::LayoutRequest);
    event(&layoutRequest);
    const QPoint offset = m_canvas->viewMatrix().map(screenPoint).toPoint() - inViewport;
    horizontalScrollBar()->setValue(offset.x());
    verticalScrollBar()->setValue(offset.y());
    // Emitted here as well, because setValue() with an unchanged value scrolls nothing.
    emit areaScrolledSignal();
}

void ScrollRenderArea::scrollContentsBy(int dx, int dy) {
    QScrollArea::scrollContentsBy(dx, dy);
    m_canvas->update();
    emit areaScrolledSignal();
}

void ScrollRenderArea::resizeEvent(QResizeEvent* event) {
    // Read before the margin and the viewport change, while the matrix still matches what is on
    // view.
    const QPointF topLeft = m_canvas->viewMatrix().inverted().map(QPointF(-m_canvas->pos()));
    m_canvas->setMargin((viewport()->size() - kGap).expandedTo(kGap));
    QScrollArea::resizeEvent(event);
    if (m_shownScreen.isValid())
        m_fitsScreen ? showWholeScreen(m_shownScreen) : showScreen(m_shownScreen);
    else
        place(topLeft, {});
}

} // namespace tessarine::level
