#pragma once

#include "levelcomposer/editors/core/curves/GraphCurve.h"
#include "project/model/special/SpecialData.h"

namespace tessarine::level {

/// One curve of an animation. It is stored as knots, each a stretch from one time and value to the next with an easing,
/// and edited as the points between them. Stored knots that are out of order or start at one time are shown sorted and
/// once, and a missing curve as a new one; the first edit stores them as they are shown.
class KnotTrack {
public:
    struct Easing {
        QString name;
        QString value;
        bool operator==(const Easing&) const = default;
    };

    KnotTrack(SpecialData& data, const QString& curveKind);

    /// Without a stored knot, that of a new one.
    [[nodiscard]] GraphCurve curve() const;
    [[nodiscard]] QList<Easing> easingChoices() const;

    /// Of the knot that ends at the point; the first point has none.
    [[nodiscard]] QString easing(int point) const;
    void setEasing(int point, const QString& value);

    void movePoint(int point, GraphPoint to);
    /// A new knot leads to the new point, and the knot that was split goes on from there.
    void insertPoint(int point, GraphPoint at);
    /// The knot that ended at the point goes, and the next one starts where that did.
    void removePoint(int point);

private:
    /// A point, and the stored knot that starts there; for the end of the last knot, that one.
    struct Joint {
        GraphPoint point;
        int knot = 0;
        bool isEnd = false;
    };

    [[nodiscard]] std::vector<Joint> joints() const;
    [[nodiscard]] SpecialAddress knotAddress(int knot) const { return m_curve + SpecialAddress{{m_knotKind, knot}}; }
    /// Adds the curve's block and a first knot, where they are missing.
    void createIfMissing();
    /// Makes point i the start of knot i. Gives the points.
    std::vector<GraphPoint> alignKnots();
    void writeKnot(int knot, GraphPoint from, GraphPoint to);

    SpecialData& m_data;
    SpecialAddress m_curve;
    QString m_knotKind;
};

} // namespace tessarine::level
