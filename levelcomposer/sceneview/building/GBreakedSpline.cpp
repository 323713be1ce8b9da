/*
 * Reads, writes and samples a curve given by its knots, and finds the knot under a click. Texts
 * are turned into knots and back; whoever needs the curve itself asks sample() for one point after
 * another. Clicks are tested against knots alone, not against the line between them.
 */
#include "levelcomposer/sceneview/building/GBreakedSpline.h"

#include "project/model/ValueCodec.h"

#include <QStringList>

#include <algorithm>
#include <cmath>

namespace tessarine::level {

namespace {

QPoint truncated(QPointF point) {
    return {truncateToInt(point.x()), truncateToInt(point.y())};
}

} // namespace

bool isWithinReach(QPointF position, QPoint point, double reach) {
    // The area is a square without its border: with a reach of 5, a click 4 off both ways hits and
    // one exactly 5 off misses.
    return std::abs(position.x() - point.x()) < reach && std::abs(position.y() - point.y()) < reach;
}

QString shiftedKnots(const QString& knotsXY, QPoint offset) {
    QStringList numbers = knotsXY.split(',', Qt::SkipEmptyParts);
    for (int i = 0; i + 1 < numbers.size(); i += 2) {
        // The knot is cut to whole units before the offset is added, and the sum again: 10.7 with
        // an offset of -3 gives 7.
        const QPoint knot = truncated(QPointF(truncated({numbers[i].toDouble(), numbers[i + 1].toDouble()})) + offset);
        numbers[i] = QString::number(knot.x());
        numbers[i + 1] = QString::number(knot.y());
    }
    // A lone number makes no knot, so the result is empty.
    return numbers.size() < 2 ? QString() : numbers.join(',');
}

GBreakedSpline GBreakedSpline::fromString(const QString& knotsXY) {
    const QStringList numbers = knotsXY.split(',', Qt::SkipEmptyParts);
    QVector<QPointF> knots;
    // A trailing number without a partner is dropped here.
    for (int i = 0; i + 1 < numbers.size(); i += 2)
        knots.append({numbers[i].toDouble(), numbers[i + 1].toDouble()});
    return GBreakedSpline(knots);
}

QString GBreakedSpline::toString() const {
    QStringList numbers;
    for (const QPointF& knot : m_knots)
        numbers << QString::number(knot.x()) << QString::number(knot.y());
    return numbers.join(',');
}

bool GBreakedSpline::isClosed() const {
    // The ends are compared in whole units, so 10.2 and 10.9 count as the same place.
    return count() > 1 && truncated(m_knots.first()) == truncated(m_knots.last());
}

int GBreakedSpline::findPoint(QPoint point, double reach) const {
    for (int knot = 0; knot < count(); ++knot) {
        if (isWithinReach(m_knots[knot], point, reach))
            return knot;
    }
    return kNoElement;
}

int GBreakedSpline::findInnerPoint(QPoint point, double reach) const {
    for (int knot = 1; knot < count() - 1; ++knot) {
        if (isWithinReach(m_knots[knot], point, reach))
            return knot;
    }
    return kNoElement;
}

QPointF GBreakedSpline::sample(double t) const {
    const int from = static_cast<int>(t);
    // Needs at least one knot. At the last one, `from` is its index and u is 0, which gives the
    // knot itself.
    const auto at = [&](int step) { return m_knots[std::clamp(from + step, 0, count() - 1)]; };
    const double u = t - from;

    // Uniform Catmull-Rom; an end knot stands in for its missing neighbour.
    const QPointF linear = at(1) - at(-1);
    const QPointF square = 2 * at(-1) - 5 * at(0) + 4 * at(1) - at(2);
    const QPointF cubic = 3 * (at(0) - at(1)) + at(2) - at(-1);
    // Yields at(0) for u = 0 and at(1) for u = 1. For knots at x = 0, 10 and 20, t = 0.5 gives
    // 4.375 rather than 5, because the first knot is also its own neighbour.
    return at(0) + 0.5 * u * (linear + u * (square + u * cubic));
}

} // namespace tessarine::level
