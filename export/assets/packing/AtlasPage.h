#pragma once

#include "export/assets/packing/AtlasFrame.h"

#include <optional>
#include <vector>

namespace tessarine::exporting {

enum class PlacementRule { ShortSideFit, LongSideFit, AreaFit, BottomLeft, ContactPoint };

/// One page of an atlas, filled by the maximal-rectangles method: free rectangles may overlap, and none lies inside
/// another.
class AtlasPage {
public:
    AtlasPage(int index, QSize size) : m_index(index), m_size(size), m_freeRects{QRect({}, size)} {}

    /// Takes the best free place for that size by the rule. Nothing, and no change, when there is none.
    std::optional<QRect> insert(QSize size, bool canRotate, PlacementRule rule);
    /// Keeps a copy of the frame that knows its page, place and turn. False when it does not fit.
    bool placeFrame(const AtlasFrame& frame);

    [[nodiscard]] int index() const { return m_index; }
    [[nodiscard]] QSize size() const { return m_size; }
    /// For cutting off the unused part of a finished page.
    void setSize(QSize size) { m_size = size; }
    /// In the order of placement.
    [[nodiscard]] const std::vector<AtlasFrame>& frames() const { return m_frames; }

    /// The part of the page's area that frames cover, from 0 to 1.
    [[nodiscard]] float occupancy() const;
    /// The size of the corner of the page that holds every place taken.
    [[nodiscard]] QSize usedSize() const;

private:
    /// Smaller is better; the second number breaks ties.
    using Score = std::pair<qint64, qint64>;

    [[nodiscard]] Score score(const QRect& free, const QRect& place, PlacementRule rule) const;
    [[nodiscard]] int contactScore(const QRect& place) const;
    void occupy(const QRect& place);

    int m_index;
    QSize m_size;
    std::vector<QRect> m_freeRects;
    std::vector<QRect> m_usedRects;
    std::vector<AtlasFrame> m_frames;
};

[[nodiscard]] inline qint64 areaOf(QSize size) {
    return qint64{size.width()} * size.height();
}

} // namespace tessarine::exporting
