#pragma once

#include <QScrollArea>

namespace tessarine::level {

class RenderWidget;

/// Scrolls and zooms the canvas. It leaves nearly a whole view of room on every side, so that the screen stays in
/// place when the scene grows and objects can be reached that lie left of it or above it.
class ScrollRenderArea : public QScrollArea {
    Q_OBJECT

public:
    explicit ScrollRenderArea(QWidget* parent = nullptr);

    [[nodiscard]] RenderWidget& canvas() const { return *m_canvas; }
    /// The part of the canvas that can be seen.
    [[nodiscard]] QRect visibleRect() const;
    /// Centres a screen of that size or, when it does not fit, shows its top left corner.
    void showScreen(QSizeF size);
    /// Zooms out as far as it takes to show a screen whole, also as the view is resized, until another is shown or the
    /// user scrolls or zooms.
    void showWholeScreen(QSizeF size);
    /// What lies under `position`, a point of the canvas, stays where it is.
    void zoomAround(double zoom, QPoint position);

signals:
    /// The view was scrolled, zoomed or resized.
    void areaScrolledSignal();

protected:
    void scrollContentsBy(int dx, int dy) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void place(QPointF screenPoint, QPoint inViewport);

    RenderWidget* m_canvas;
    /// The screen that is kept in place until the user scrolls or zooms.
    QSizeF m_shownScreen;
    bool m_fitsScreen = false;
};

} // namespace tessarine::level
