/*
 * Translates between stored knots, each with a start and an end, and the points shared by
 * neighbouring knots. Reading goes through `joints`, which sorts the knots' starts, adds the last
 * end and drops repeated times, without changing the data. Each edit first calls `alignKnots`,
 * which brings the stored knots into that same form, so that knot i runs from point i to point i +
 * 1. Only then can an edit turn a point's index into a knot's address.
 */
#include "levelcomposer/editors/core/curves/KnotTrack.h"

#include "project/model/ValueCodec.h"

#include <algorithm>
#include <cmath>

namespace tessarine::level {
namespace {

struct PointKeys {
    QString time;
    QString value;
};

const PointKeys kStart{"start_time_percent", "begin_value"};
const PointKeys kEnd{"end_time_percent", "end_value"};
const QString kEasingKey = QStringLiteral("easing_type");

// Text that is no number reads as 0, and so does an infinite or undefined value. Times lose their
// fraction here, so 12.9 and 12 count as one time.
GraphPoint readPoint(const SpecialBlock& knot, const PointKeys& keys) {
    const float value = knot.pairs.value(keys.value).toFloat();
    return {static_cast<float>(truncateToInt(knot.pairs.value(keys.time).toDouble())),
            std::isfinite(value) ? value : 0};
}

} // namespace

KnotTrack::KnotTrack(SpecialData& data, const QString& curveKind) : m_data(data), m_curve{{curveKind, 0}} {
    // The first kind that the definitions allow below the curve is taken for its knots. Without
    // one the kind stays empty, and `createIfMissing` adds nothing.
    if (const std::vector<const PropertyDef*> kinds = data.kindsBelow(m_curve); !kinds.empty())
        m_knotKind = kinds.front()->id;
}

void KnotTrack::createIfMissing() {
    if (m_knotKind.isEmpty())
        return;
    // The curve's block has to come first, because the knot is added below it.
    if (!m_data.block(m_curve))
        m_data.add({}, m_curve.first().kind);
    if (!m_data.block(knotAddress(0)))
        m_data.add(m_curve, m_knotKind);
}

std::vector<KnotTrack::Joint> KnotTrack::joints() const {
    // Must outlive the list of pointers, which refers to it when no knot is stored.
    const SpecialBlock newKnot = m_data.createBlock(m_curve, m_knotKind);
    std::vector<const SpecialBlock*> knots = m_data.children(m_curve, m_knotKind);
    if (knots.empty())
        knots.push_back(&newKnot);

    std::vector<Joint> all;
    for (const SpecialBlock* knot : knots)
        all.push_back({readPoint(*knot, kStart), static_cast<int>(all.size())});
    // Pushed last, so the stable sort puts it behind a start at the same time, and that start is
    // the one kept.
    all.push_back({readPoint(*knots.back(), kEnd), all.back().knot, true});
    // Knots stored with the starts 50, 0 and 50, the last ending at 100, give points at 0, 50 and
    // 100, which belong to the knots 1, 0 and 2.
    std::ranges::stable_sort(all, {}, [](const Joint& joint) { return joint.point.x; });
    const auto atOneTime = [](const Joint& a, const Joint& b) { return a.point.x == b.point.x; };
    all.erase(std::unique(all.begin(), all.end(), atOneTime), all.end());
    return all;
}

GraphCurve KnotTrack::curve() const {
    GraphCurve shown{.name = m_curve.first().kind};
    for (const Joint& joint : joints())
        shown.points.push_back(joint.point);
    return shown;
}

QList<KnotTrack::Easing> KnotTrack::easingChoices() const {
    const PropertyDef* def = m_data.definition(knotAddress(0)).children.find(kEasingKey);
    QList<Easing> choices;
    // The definition lists its choices as text: "Smooth = 2, Hold" gives one choice, Smooth with
    // the value 2, as an entry without an equals sign is skipped.
    for (const QString& entry : (def ? def->regexp : QString()).split(',')) {
        if (entry.contains('='))
            choices.append({entry.section('=', 0, 0).trimmed(), entry.section('=', 1).trimmed()});
    }
    return choices;
}

QString KnotTrack::easing(int point) const {
    const std::vector<Joint> all = joints();
    if (point <= 0 || point >= std::ssize(all))
        return {};
    // The knot that ends at a point is the one that starts at the point before. It is looked up
    // through the joint because the stored order may differ.
    const SpecialAddress knot = knotAddress(all[point - 1].knot);
    return m_data.block(knot) ? m_data.value(knot, kEasingKey)
                              : m_data.createBlock(m_curve, m_knotKind).pairs.value(kEasingKey);
}

void KnotTrack::setEasing(int point, const QString& value) {
    // Has to come first, as `point - 1` is the right knot only once they are aligned. The point
    // must not be the first.
    alignKnots();
    m_data.setValue(knotAddress(point - 1), kEasingKey, value);
}

void KnotTrack::movePoint(int point, GraphPoint to) {
    // A point in the middle is stored twice, as the start of its own knot and the end of the one
    // before. The first and the last point each touch a single knot.
    const std::vector<GraphPoint> points = alignKnots();
    if (point + 1 < std::ssize(points))
        writeKnot(point, to, points[point + 1]);
    if (point > 0)
        writeKnot(point - 1, points[point - 1], to);
}

void KnotTrack::insertPoint(int point, GraphPoint at) {
    const std::vector<GraphPoint> points = alignKnots();
    // With points at 0 and 100, a new one at 40 has index 1: the added knot 0 gets 0 to 40, and
    // the old knot, now at index 1, keeps its easing and gets 40 to 100.
    m_data.add(m_curve, m_knotKind, point - 1);
    writeKnot(point - 1, points[point - 1], at);
    writeKnot(point, at, points[point]);
}

void KnotTrack::removePoint(int point) {
    const std::vector<GraphPoint> points = alignKnots();
    // With points at 0, 40 and 100, removing point 1 drops knot 0; the next knot moves up to its
    // index and is stretched to run from 0 to 100. The point needs a neighbour on both sides.
    m_data.remove(knotAddress(point - 1));
    writeKnot(point - 1, points[point - 1], points[point + 1]);
}

std::vector<GraphPoint> KnotTrack::alignKnots() {
    createIfMissing();
    const std::vector<Joint> all = joints();
    const std::vector<GraphPoint> points = curve().points;
    const std::vector<const SpecialBlock*> stored = m_data.children(m_curve, m_knotKind);
    // Aligned means that no start was dropped, the end comes last and the knots are stored in
    // order of time.
    const bool aligned =
        all.size() == stored.size() + 1 && all.back().isEnd && std::ranges::is_sorted(all, {}, &Joint::knot);
    // With a single time there is no stretch to store, so the knots stay as they are.
    if (aligned || all.size() < 2)
        return points;

    // Copied before the edit, which erases the blocks that `stored` points to. The last joint
    // starts no knot and is passed over.
    SpecialData::Blocks knots;
    for (std::size_t index = 0; index + 1 < all.size(); ++index)
        knots.push_back(*stored[all[index].knot]);
    const SpecialBlock* curveBlock = m_data.block(m_curve);
    m_data.editBlocks([&](SpecialData::Blocks& blocks) {
        SpecialData::Blocks& children = blocks[curveBlock - blocks.data()].children;
        std::erase_if(children, [this](const SpecialBlock& child) { return child.kind == m_knotKind; });
        // The curve's other children are kept and follow the knots.
        children.insert(children.begin(), knots.begin(), knots.end());
    });
    // Reordering alone leaves the old times in place, so both ends of each knot are written anew
    // to meet its neighbours.
    for (int knot = 0; knot < std::ssize(knots); ++knot)
        writeKnot(knot, points[knot], points[knot + 1]);
    return points;
}

void KnotTrack::writeKnot(int knot, GraphPoint from, GraphPoint to) {
    for (const auto& [keys, point] : {std::pair(kStart, from), std::pair(kEnd, to)}) {
        // The time is cut to a whole number, so a point dragged to 50.7 is stored at 50.
        m_data.setValue(knotAddress(knot), keys.time, QString::number(truncateToInt(point.x)));
        m_data.setValue(knotAddress(knot), keys.value, floatToText(point.y));
    }
}

} // namespace tessarine::level
