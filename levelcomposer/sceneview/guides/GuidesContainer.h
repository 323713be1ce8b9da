#pragma once

#include <QColor>
#include <QRectF>
#include <QVector>

#include <optional>

class QPainter;

namespace tessarine::level {

enum class GuideType { Pivot, Geometry };

/// A line across the screen to which objects are aligned.
struct Guide {
    /// A vertical guide lies at an x position, a horizontal one at a y position.
    bool vertical = false;
    int position = 0;
    GuideType type = GuideType::Geometry;
    bool visible = true;

    bool operator==(const Guide&) const = default;
};

/// How guides look, as the editor settings say.
struct GuideStyle {
    QColor pivot;
    QColor activePivot;
    QColor geometry;
    QColor activeGeometry;
    QColor selectedObject;
    int lineWidth = 1;

    [[nodiscard]] QColor colorOf(const Guide& guide, bool active) const;
};

/// The guides of one screen, in the order of their creation and in the screen's coordinates.
class GuidesContainer {
public:
    static constexpr int kNoGuide = -1;

    /// Which guides a snap may move to, seen from the coordinate that is snapped.
    enum class Side { Before, After, Either };

    [[nodiscard]] const QVector<Guide>& guides() const { return m_guides; }
    [[nodiscard]] bool contains(int index) const { return index >= 0 && index < m_guides.size(); }
    [[nodiscard]] Guide& at(int index) { return m_guides[index]; }

    /// Returns the index of the new guide.
    int addGuide(bool vertical, int position, GuideType type);
    void removeGuide(int index);
    void clear();
    /// Moves the guide across its direction to the point.
    void moveGuide(int index, QPoint point);

    /// The last visible guide that passes within `tolerance` of the point, or kNoGuide.
    [[nodiscard]] int guideAt(QPointF point, double tolerance) const;
    /// The last guide of that orientation, hidden or not, within `tolerance` of the position, or kNoGuide.
    [[nodiscard]] int findGuide(bool vertical, double position, double tolerance) const;
    [[nodiscard]] bool hasGuide(GuideType type, bool vertical) const;
    /// The way from `position` to the nearest visible guide of that kind on that side; the earliest wins a tie.
    [[nodiscard]] std::optional<int> offsetToNearest(GuideType type, bool vertical, int position, Side side) const;

    /// The guide that is highlighted while it is dragged or its menu is open.
    [[nodiscard]] int activeGuide() const { return m_activeGuide; }
    void setActiveGuide(int index) { m_activeGuide = index; }

    /// Draws the visible guides across `area`, which is given in the painter's coordinates.
    void draw(QPainter& painter, const QRectF& area, const GuideStyle& style) const;

private:
    QVector<Guide> m_guides;
    int m_activeGuide = kNoGuide;
};

} // namespace tessarine::level
