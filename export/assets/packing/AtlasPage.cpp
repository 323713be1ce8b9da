/*
 * Fills a page by trying a size in the top left corner of each free rectangle, keeping the place
 * with the lowest score and then cutting that place out of the free rectangles it touches. The
 * free list starts as the whole page. The used list grows by one with each successful insertion
 * and feeds the contact score, the occupancy and the used corner. Placing a frame goes through the
 * same insertion and records the outcome in a copy of the frame.
 */
#include "export/assets/packing/AtlasPage.h"

#include <algorithm>

namespace tessarine::exporting {

namespace {

// QRect's own right and bottom are the last pixel inside; these are the first outside.
int endX(const QRect& rect) {
    return rect.x() + rect.width();
}

int endY(const QRect& rect) {
    return rect.y() + rect.height();
}

// The ends are exclusive: 0 to 10 and 6 to 20 share 4, while 0 to 5 and 8 to 9 give -3, which is
// raised to 0.
int commonLength(int begin1, int end1, int begin2, int end2) {
    return std::max(0, std::min(end1, end2) - std::max(begin1, begin2));
}

/// Appends what is left of `free` above, below, left and right of `place`.
void appendRemains(const QRect& free, const QRect& place, std::vector<QRect>& remains) {
    for (const QRect& part : {QRect(free.x(), free.y(), free.width(), place.y() - free.y()),
                              QRect(free.x(), endY(place), free.width(), endY(free) - endY(place)),
                              QRect(free.x(), free.y(), place.x() - free.x(), free.height()),
                              QRect(endX(place), free.y(), endX(free) - endX(place), free.height())}) {
        // A place that reaches or passes an edge of `free` gives a part of zero or negative size,
        // which must not enter the list.
        if (!part.isEmpty())
            remains.push_back(part);
    }
}

} // namespace

std::optional<QRect> AtlasPage::insert(QSize size, bool canRotate, PlacementRule rule) {
    if (size.isEmpty())
        return std::nullopt;
    std::optional<QRect> best;
    Score bestScore;
    const auto consider = [&](const QRect& free, QSize candidate) {
        if (free.width() < candidate.width() || free.height() < candidate.height())
            return;
        const QRect place(free.topLeft(), candidate);
        // Without `!best` the first candidate would have to beat the zeros of a fresh score. An
        // equal score keeps the earlier candidate, so the unturned size wins within a rectangle.
        if (const Score placeScore = score(free, place, rule); !best || placeScore < bestScore) {
            best = place;
            bestScore = placeScore;
        }
    };
    for (const QRect& free : m_freeRects) {
        consider(free, size);
        if (canRotate)
            consider(free, size.transposed());
    }
    // This waits for the end of the loop because it rewrites the list that the loop walks.
    if (best)
        occupy(*best);
    return best;
}

// With 30 x 50 placed in 100 x 60, 70 and 10 are left over: the short side rule gives {10, 70},
// the long side rule {70, 10} and the area rule {6000 - 1500, 10}. The leftovers are not negative,
// since `insert` has checked the fit.
AtlasPage::Score AtlasPage::score(const QRect& free, const QRect& place, PlacementRule rule) const {
    const QSize leftover = free.size() - place.size();
    const int smaller = std::min(leftover.width(), leftover.height());
    const int larger = std::max(leftover.width(), leftover.height());
    switch (rule) {
    case PlacementRule::ShortSideFit:
        return {smaller, larger};
    case PlacementRule::LongSideFit:
        return {larger, smaller};
    case PlacementRule::AreaFit:
        return {areaOf(free.size()) - areaOf(place.size()), smaller};
    case PlacementRule::ContactPoint:
        // Negated, as more contact is better but the lowest score wins.
        return {-contactScore(place), 0};
    case PlacementRule::BottomLeft:
        break;
    }
    // y grows downwards, so this prefers the place that ends nearest the top, then the one
    // farthest left.
    return {endY(place), place.x()};
}

int AtlasPage::contactScore(const QRect& place) const {
    int length = 0;
    if (place.x() == 0 || endX(place) == m_size.width())
        length += place.height();
    if (place.y() == 0 || endY(place) == m_size.height())
        length += place.width();
    for (const QRect& used : m_usedRects) {
        if (used.x() == endX(place) || endX(used) == place.x())
            length += commonLength(used.y(), endY(used), place.y(), endY(place));
        if (used.y() == endY(place) || endY(used) == place.y())
            length += commonLength(used.x(), endX(used), place.x(), endX(place));
    }
    return length;
}

void AtlasPage::occupy(const QRect& place) {
    std::vector<QRect> remains;
    // The place may also cut rectangles other than the one it was chosen from, since they overlap.
    // The pieces are gathered before those rectangles are erased.
    for (const QRect& free : m_freeRects) {
        if (free.intersects(place))
            appendRemains(free, place, remains);
    }
    std::erase_if(m_freeRects, [&](const QRect& free) { return free.intersects(place); });

    // An untouched rectangle cannot lie inside a piece of another, so only the new pieces need pruning.
    for (auto part = remains.begin(); part != remains.end(); ++part) {
        const auto holdsPart = [&](const QRect& other) { return other.contains(*part); };
        // A piece is compared with the pieces after it and the rectangles already kept, so of two
        // equal pieces the last one survives.
        if (std::none_of(part + 1, remains.end(), holdsPart) && std::ranges::none_of(m_freeRects, holdsPart))
            m_freeRects.push_back(*part);
    }
    m_usedRects.push_back(place);
}

bool AtlasPage::placeFrame(const AtlasFrame& frame) {
    const std::optional<QRect> place = insert(frame.size, frame.canRotate, PlacementRule::BottomLeft);
    if (!place)
        return false;
    AtlasFrame& placed = m_frames.emplace_back(frame);
    placed.page = m_index;
    placed.placedRect = *place;
    // A square frame matches at once and gets 0; a 30 x 50 frame placed as 50 x 30 gets 90.
    placed.rotation = place->width() == frame.size.width() ? 0 : 90;
    return true;
}

float AtlasPage::occupancy() const {
    qint64 usedArea = 0;
    for (const QRect& used : m_usedRects)
        usedArea += areaOf(used.size());
    return static_cast<float>(usedArea) / static_cast<float>(areaOf(m_size));
}

QSize AtlasPage::usedSize() const {
    // Starting from 1 x 1 keeps the result from being empty for a page without frames.
    QSize size(1, 1);
    for (const QRect& used : m_usedRects)
        size = size.expandedTo({endX(used), endY(used)});
    return size;
}

} // namespace tessarine::exporting
