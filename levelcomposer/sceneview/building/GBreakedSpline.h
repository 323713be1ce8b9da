#pragma once

#include <QPoint>
#include <QPointF>
#include <QString>
#include <QVector>

namespace tessarine::level {

/// Stands for "no knot", "no node" and "no edge" wherever one of them is named by its index.
inline constexpr int kNoElement = -1;

/// Where the element that had the index `index` is found after the one at `removed` was taken out of its list.
[[nodiscard]] constexpr int indexAfterRemoval(int index, int removed) {
    return index == removed ? kNoElement : index - (index > removed ? 1 : 0);
}

/// Whether a click at `point` hits a knot or a node lying at `position`. Both ways are measured on their own.
[[nodiscard]] bool isWithinReach(QPointF position, QPoint point, double reach);

/// A knot text "x,y,x,y..." with `offset` added to every pair; a trailing odd number is carried over.
[[nodiscard]] QString shiftedKnots(const QString& knotsXY, QPoint offset);

/// A smooth curve through knots, as the game follows it. It is closed when the last knot repeats the first.
class GBreakedSpline {
public:
    GBreakedSpline() = default;
    explicit GBreakedSpline(QVector<QPointF> knots) : m_knots(std::move(knots)) {}

    [[nodiscard]] static GBreakedSpline fromString(const QString& knotsXY);
    [[nodiscard]] QString toString() const;

    [[nodiscard]] const QVector<QPointF>& knots() const { return m_knots; }
    [[nodiscard]] int count() const { return m_knots.size(); }
    [[nodiscard]] bool isClosed() const;
    [[nodiscard]] bool isEnd(int knot) const { return knot == 0 || knot == count() - 1; }

    /// The first knot within reach of the point, or kNoElement.
    [[nodiscard]] int findPoint(QPoint point, double reach) const;
    /// The same among the knots between the two ends.
    [[nodiscard]] int findInnerPoint(QPoint point, double reach) const;
    /// The point of the curve at `t`, which runs from 0 to count() - 1.
    [[nodiscard]] QPointF sample(double t) const;

    void insert(int index, QPointF position) { m_knots.insert(index, position); }
    void remove(int knot) { m_knots.remove(knot); }
    void setKnot(int knot, QPointF position) { m_knots[knot] = position; }

private:
    QVector<QPointF> m_knots;
};

} // namespace tessarine::level
