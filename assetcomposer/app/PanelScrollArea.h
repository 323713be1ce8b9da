#pragma once

#include <QEvent>
#include <QScrollArea>
#include <QScrollBar>

namespace tessarine::assets {

/// Scrolls a panel that is wider than the window, which would otherwise grow past the screen. It is always as tall as
/// the panel.
class PanelScrollArea : public QScrollArea {
public:
    explicit PanelScrollArea(QWidget& panel) {
        setFrameShape(NoFrame);
        setWidgetResizable(true);
        setWidget(&panel);
    }

    [[nodiscard]] QSize minimumSizeHint() const override {
        const QSize panel = widget()->minimumSizeHint();
        const int bar = panel.width() > width() ? horizontalScrollBar()->sizeHint().height() : 0;
        return {QScrollArea::minimumSizeHint().width(), panel.height() + bar};
    }
    [[nodiscard]] QSize sizeHint() const override { return {widget()->sizeHint().width(), minimumSizeHint().height()}; }

protected:
    bool event(QEvent* event) override {
        if (event->type() == QEvent::LayoutRequest || event->type() == QEvent::Resize)
            updateGeometry();
        return QScrollArea::event(event);
    }
};

} // namespace tessarine::assets
