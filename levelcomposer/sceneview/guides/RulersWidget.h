#pragma once

#include "levelcomposer/sceneview/guides/GuidesContainer.h"

#include <QWidget>

namespace tessarine::level {

/// A ruler along the top or the left edge of the scene view. It marks the pointer and the guides that cross it, and
/// new guides are pulled out of it.
class RulersWidget : public QWidget {
    Q_OBJECT

public:
    static constexpr int kThickness = 22;

    /// What the ruler shows. Coordinates are those of the screen.
    struct Scale {
        /// The pixel of the ruler at which the coordinate 0 lies.
        double shift = 0;
        double zoom = 1;
        /// The coordinate that is labelled "0".
        double zero = 0;
    };

    RulersWidget(Qt::Orientation orientation, QWidget* parent);

    void setScale(const Scale& scale);
    void setGuides(const QVector<Guide>& guides, const GuideStyle& style);
    void setMousePos(QPoint globalPosition);

    /// The coordinate under a point of the ruler.
    [[nodiscard]] double coordinateAt(QPoint position) const;
    [[nodiscard]] bool isHorizontal() const { return m_horizontal; }

signals:
    void onMouseMove(QPoint globalPosition);
    /// The user drags a guide out of the ruler; with Shift held it is a pivot guide.
    void guidePulled(tessarine::level::GuideType type);
    void guideDragged(QPoint globalPosition);
    void guideDropped();

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    [[nodiscard]] int along(QPoint point) const { return m_horizontal ? point.x() : point.y(); }
    /// The point `depth` pixels from the edge that touches the scene view.
    [[nodiscard]] QPointF pointAt(double pixel, double depth) const;
    void paintTicks(QPainter& painter) const;
    void paintLabel(QPainter& painter, double pixel, const QString& text) const;
    void paintGuideMarks(QPainter& painter) const;

    bool m_horizontal;
    Scale m_scale;
    QVector<Guide> m_guides;
    GuideStyle m_style;
    int m_mousePixel = -1;
};

} // namespace tessarine::level
