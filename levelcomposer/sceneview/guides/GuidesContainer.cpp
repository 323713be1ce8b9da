/*
 * Holds the guides in a vector in which a guide's index is its handle, searches that vector for
 * the pointer and for snapping, and paints it. Removing a guide shifts the later ones down by one,
 * so an index kept from before a removal may mean another guide. The searches leave the list
 * unchanged, and drawing reads the active index to choose the colour.
 */
#include "levelcomposer/sceneview/guides/GuidesContainer.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

namespace tessarine::level {

QColor GuideStyle::colorOf(const Guide& guide, bool active) const {
    if (guide.type == GuideType::Pivot)
        return active ? activePivot : pivot;
    return active ? activeGeometry : geometry;
}

int GuidesContainer::addGuide(bool vertical, int position, GuideType type) {
    m_guides.append({vertical, position, type, true});
    return m_guides.size() - 1;
}

// The highlight is dropped even for an index out of range; after a removal the old active index
// could point to a neighbour.
void GuidesContainer::removeGuide(int index) {
    if (contains(index))
        m_guides.remove(index);
    m_activeGuide = kNoGuide;
}

void GuidesContainer::clear() {
    m_guides.clear();
    m_activeGuide = kNoGuide;
}

void GuidesContainer::moveGuide(int index, QPoint point) {
    if (contains(index))
        at(index).position = at(index).vertical ? point.x() : point.y();
}

// Goes backwards because draw paints later guides over earlier ones, so the one seen on top is
// hit.
int GuidesContainer::guideAt(QPointF point, double tolerance) const {
    for (int index = m_guides.size() - 1; index >= 0; --index) {
        const Guide& guide = m_guides[index];
        if (guide.visible && std::abs(guide.position - (guide.vertical ? point.x() : point.y())) <= tolerance)
            return index;
    }
    return kNoGuide;
}

int GuidesContainer::findGuide(bool vertical, double position, double tolerance) const {
    for (int index = m_guides.size() - 1; index >= 0; --index) {
        if (m_guides[index].vertical == vertical && std::abs(m_guides[index].position - position) <= tolerance)
            return index;
    }
    return kNoGuide;
}

bool GuidesContainer::hasGuide(GuideType type, bool vertical) const {
    return std::any_of(m_guides.begin(), m_guides.end(),
                       [&](const Guide& guide) { return guide.type == type && guide.vertical == vertical; });
}

std::optional<int> GuidesContainer::offsetToNearest(GuideType type, bool vertical, int position, Side side) const {
    std::optional<int> nearest;
    for (const Guide& guide : m_guides) {
        // With a guide at 120 and position 100 the offset is 20, which counts as After. A guide
        // exactly at the position gives 0 and is taken only for Either.
        const int offset = guide.position - position;
        const bool onSide = side == Side::Either || (side == Side::Before ? offset < 0 : offset > 0);
        const bool candidate = guide.visible && guide.type == type && guide.vertical == vertical && onSide;
        if (candidate && (!nearest || std::abs(offset) < std::abs(*nearest)))
            nearest = offset;
    }
    return nearest;
}

void GuidesContainer::draw(QPainter& painter, const QRectF& area, const GuideStyle& style) const {
    for (int index = 0; index < m_guides.size(); ++index) {
        const Guide& guide = m_guides[index];
        if (!guide.visible)
            continue;
        QPen pen(style.colorOf(guide, index == m_activeGuide), style.lineWidth);
        // A cosmetic pen keeps its width in pixels however the painter is scaled.
        pen.setCosmetic(true);
        painter.setPen(pen);
        painter.drawLine(guide.vertical ? QLineF(guide.position, area.top(), guide.position, area.bottom())
                                        : QLineF(area.left(), guide.position, area.right(), guide.position));
    }
}

} // namespace tessarine::level
