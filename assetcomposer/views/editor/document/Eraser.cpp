/*
 * Erases by lowering alpha under round dabs and keeps the strokes as lists of points. A stroke
 * begins with beginStroke and grows with continueStroke, both drawing straight into the working
 * image. The source image stays as it was given, because undo cannot win back lost alpha and has
 * to draw the remaining strokes on it anew.
 */
#include "assetcomposer/views/editor/document/Eraser.h"

#include <cmath>

namespace tessarine::assets {

void eraseAt(QImage& image, QPointF centre, const Brush& brush) {
    const double radius = brush.size;
    const double core = radius * brush.hardness / 100;
    // Integer division rounds down: opacity 50 gives 127, so an opaque pixel in the core drops to
    // alpha 127.
    const int alphaInCore = (100 - brush.opacity) * 255 / 100;
    const double keptInCore = alphaInCore / 255.0;
    const QRectF disc(centre.x() - radius, centre.y() - radius, 2 * radius, 2 * radius);
    const QRect area = disc.toAlignedRect() & image.rect();

    for (int y = area.top(); y <= area.bottom(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = area.left(); x <= area.right(); ++x) {
            const double distance = std::hypot(x + 0.5 - centre.x(), y + 0.5 - centre.y());
            if (distance > radius)
                continue;
            // Size 20 and hardness 50 give a core of 10; at distance 15 the fade is 0.5. At
            // hardness 100 the first branch takes every pixel left, so nothing is divided by zero.
            const double fade = distance <= core ? 0 : (distance - core) / (radius - core);
            const double kept = keptInCore + (1 - keptInCore) * fade;
            row[x] = qRgba(qRed(row[x]), qGreen(row[x]), qBlue(row[x]), qRound(qAlpha(row[x]) * kept));
        }
    }
}

void Eraser::beginStroke(const Brush& brush, QPointF point) {
    // Must precede continueStroke, which ignores points while an undone stroke remains.
    m_undone.clear();
    m_strokes.push_back({brush, {}});
    continueStroke(point);
}

void Eraser::continueStroke(QPointF point) {
    // Undo may have taken the stroke away while the mouse button was still down.
    if (m_strokes.empty() || !m_undone.empty())
        return;
    m_strokes.back().dabs.push_back(point);
    eraseAt(m_working, point, m_strokes.back().brush);
}

void Eraser::undo() {
    if (m_strokes.empty())
        return;
    m_undone.push_back(std::move(m_strokes.back()));
    m_strokes.pop_back();
    m_working = m_source;
    for (const Stroke& stroke : m_strokes)
        replay(stroke);
}

void Eraser::redo() {
    if (m_undone.empty())
        return;
    m_strokes.push_back(std::move(m_undone.back()));
    m_undone.pop_back();
    // The working image already shows all earlier strokes, so one replay is enough.
    replay(m_strokes.back());
}

QStringList Eraser::strokeTexts() const {
    QStringList texts;
    for (const auto& [brush, dabs] : m_strokes) {
        QString text = QString("%1,%2,%3|").arg(brush.size).arg(brush.hardness).arg(brush.opacity);
        for (QPointF dab : dabs)
            text += QString("%1:%2;").arg(dab.x()).arg(dab.y());
        texts << text;
    }
    return texts;
}

void Eraser::replay(const Stroke& stroke) {
    for (QPointF dab : stroke.dabs)
        eraseAt(m_working, dab, stroke.brush);
}

} // namespace tessarine::assets
