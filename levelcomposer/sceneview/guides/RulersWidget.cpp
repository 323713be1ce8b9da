/*
 * Paints a ruler with ticks, labels, guide marks and a line at the pointer, and turns mouse
 * actions into signals. The setters store what they are given and request a repaint, and
 * paintEvent then draws from that state. Pixels and screen coordinates are linked by the scale: a
 * coordinate lies at shift + coordinate * zoom. A drag runs from guidePulled through guideDragged
 * to guideDropped, and the widget itself keeps no record of it.
 */
#include "levelcomposer/sceneview/guides/RulersWidget.h"

#include <QMouseEvent>
#include <QPainter>

#include <cmath>

namespace tessarine::level {

namespace {

constexpr int kLeastLabelDistance = 60;
constexpr int kTicksPerLabel = 10;
constexpr int kLabelPixelSize = 10;
constexpr int kLabelGap = 3;
constexpr int kShortTick = 4;
constexpr int kMiddleTick = 8;
constexpr int kGuideMarkSize = 5;

/// The least of 10, 20, 50, 100, 200... units that leaves room for a label.
int labelStep(double zoom) {
    // At zoom 1 the steps 10, 20 and 50 are too narrow for 60 pixels, so 100 is returned; at zoom
    // 0.5 it is 200. The zoom has to be above 0, or no step is wide enough.
    for (int power = 10;; power *= 10) {
        for (const int factor : {1, 2, 5}) {
            if (factor * power * zoom >= kLeastLabelDistance)
                return factor * power;
        }
    }
}

} // namespace

RulersWidget::RulersWidget(Qt::Orientation orientation, QWidget* parent)
    : QWidget(parent), m_horizontal(orientation == Qt::Horizontal) {
    if (m_horizontal)
        setFixedHeight(kThickness);
    else
        setFixedWidth(kThickness);
    setMouseTracking(true);
    setContextMenuPolicy(Qt::CustomContextMenu);
    setCursor(m_horizontal ? Qt::SplitVCursor : Qt::SplitHCursor);
    setToolTip(tr("Drag a guide out of the ruler; hold Shift for a pivot guide"));
}

void RulersWidget::setScale(const Scale& scale) {
    m_scale = scale;
    update();
}

void RulersWidget::setGuides(const QVector<Guide>& guides, const GuideStyle& style) {
    m_guides = guides;
    m_style = style;
    update();
}

void RulersWidget::setMousePos(QPoint globalPosition) {
    m_mousePixel = along(mapFromGlobal(globalPosition));
    update();
}

double RulersWidget::coordinateAt(QPoint position) const {
    // With shift 50 and zoom 2, pixel 250 gives 100. The labelled zero plays no part, as it moves
    // only the ticks and their labels.
    return (along(position) - m_scale.shift) / m_scale.zoom;
}

QPointF RulersWidget::pointAt(double pixel, double depth) const {
    // Depth 0 is the last pixel row, 21, and greater depths go away from the scene view; a
    // vertical ruler swaps the two axes.
    const QPointF point(std::floor(pixel), kThickness - 1 - depth);
    return m_horizontal ? point : point.transposed();
}

void RulersWidget::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), palette().base());
    paintTicks(painter);
    paintGuideMarks(painter);
    painter.setPen(palette().color(QPalette::Highlight));
    painter.drawLine(pointAt(m_mousePixel, 0), pointAt(m_mousePixel, kThickness));
}

void RulersWidget::paintTicks(QPainter& painter) const {
    QFont small = font();
    small.setPixelSize(kLabelPixelSize);
    painter.setFont(small);

    const int length = along({width(), height()});
    // The step is a multiple of 10, so this divides evenly: a step of 100 gives ticks 10 units
    // apart.
    const int unitsPerTick = labelStep(m_scale.zoom) / kTicksPerLabel;
    const double spacing = unitsPerTick * m_scale.zoom;
    const double zeroPixel = m_scale.shift + m_scale.zero * m_scale.zoom;
    const QColor lines = palette().color(QPalette::Disabled, QPalette::Text);

    // Starts one label early, as that label may reach into the ruler.
    const auto first = static_cast<qint64>(std::floor(-zeroPixel / spacing)) - kTicksPerLabel;
    const auto last = first + static_cast<qint64>(length / spacing) + 2 * qint64{kTicksPerLabel};
    for (qint64 tick = first; tick <= last; ++tick) {
        const double pixel = zeroPixel + static_cast<double>(tick) * spacing;
        // Ticks are counted from the labelled zero, and the remainder is 0 for negative multiples
        // too, so tick -10 gets a label.
        const bool labelled = tick % kTicksPerLabel == 0;
        const int unlabelledDepth = tick % (kTicksPerLabel / 2) == 0 ? kMiddleTick : kShortTick;
        painter.setPen(lines);
        painter.drawLine(pointAt(pixel, 0), pointAt(pixel, labelled ? kThickness : unlabelledDepth));
        if (labelled)
            paintLabel(painter, pixel, QString::number(tick * unitsPerTick));
    }
    painter.setPen(lines);
    painter.drawLine(pointAt(0, 0), pointAt(length, 0));
}

void RulersWidget::paintLabel(QPainter& painter, double pixel, const QString& text) const {
    painter.save();
    painter.setPen(palette().color(QPalette::Text));
    if (m_horizontal) {
        painter.translate(pixel + kLabelGap, kLabelPixelSize);
    } else {
        // The text is turned to read upwards, so it starts its own width further down and ends
        // just below the tick.
        painter.translate(kLabelPixelSize, pixel + kLabelGap + painter.fontMetrics().horizontalAdvance(text));
        painter.rotate(-90);
    }
    painter.drawText(0, 0, text);
    painter.restore();
}

void RulersWidget::paintGuideMarks(QPainter& painter) const {
    for (const Guide& guide : m_guides) {
        if (guide.vertical != m_horizontal)
            continue;
        const double pixel = m_scale.shift + guide.position * m_scale.zoom;
        const QColor color = m_style.colorOf(guide, false);
        painter.setPen(color);
        painter.setBrush(guide.visible ? QBrush(color) : palette().base());
        painter.drawPolygon(QPolygonF({pointAt(pixel, 0), pointAt(pixel - kGuideMarkSize, kGuideMarkSize),
                                       pointAt(pixel + kGuideMarkSize, kGuideMarkSize)}));
    }
}

void RulersWidget::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) {
        emit guidePulled(event->modifiers().testFlag(Qt::ShiftModifier) ? GuideType::Pivot : GuideType::Geometry);
    }
}

void RulersWidget::mouseMoveEvent(QMouseEvent* event) {
    emit onMouseMove(event->globalPos());
    // Qt keeps sending moves to the pressed widget after the pointer has left it, hence the global
    // positions. The comparison is exact, so a second held button pauses the drag.
    if (event->buttons() == Qt::LeftButton)
        emit guideDragged(event->globalPos());
}

void RulersWidget::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        emit guideDropped();
}

} // namespace tessarine::level
