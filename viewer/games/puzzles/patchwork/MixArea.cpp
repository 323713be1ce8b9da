/*
 * Picks the targets that portions move to when they are mixed, and the move that brings a group
 * back inside the area. Mixing by displacement and correcting a group both build a box on the
 * screen and compare it with the corners that measure() stores, so measure() has to run before
 * them. Scattering and mixing by rotation do not look at the corners.
 */
#include "viewer/games/puzzles/patchwork/MixArea.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/GScreen.h"

#include <limits>

namespace tessarine::viewer::patchwork {
namespace {

constexpr int kDefaultDisplacement = 500;
// Keeps a rotated portion off upright on both sides: with a full turn of 360, the angles start at
// 10 and stay below 350.
constexpr int kLeastMixedAngle = 10;

GVec2f halfOnScreen(const Portion& portion, GVec2f size) {
    return {size.x * portion.getAbsScaleX() / 2, size.y * portion.getAbsScaleY() / 2};
}

} // namespace

void MixArea::measure() {
    GObject& root = m_patchwork.getRoot();
    const auto* screen = root.as<GScreen>();
    const GRectf seen = screen ? screen->visibleArea : GRectf{0, 0, root.w, root.h};
    const GData& params = m_patchwork.params();
    // The visible area is cut to the root first, so each offset counts from whichever edge lies
    // further in: seen from x = 30 with a mixLOffs of 20, the area starts at 50.
    m_start = root.localToScreen(
        {std::max(seen.x, 0.0F) + params.getFloat("mixLOffs"), std::max(seen.y, 0.0F) + params.getFloat("mixTOffs")});
    m_end = root.localToScreen({std::min(seen.right(), root.w) - params.getFloat("mixROffs"),
                                std::min(seen.bottom(), root.h) - params.getFloat("mixBOffs")});
}

float MixArea::randomWithin(int range) const {
    // A negative range becomes 0, and the cap keeps the doubled range within Random::kMax. A range
    // of 500 gives -500 to 499.
    range = std::clamp(range, 0, Random::kMax / 2);
    return static_cast<float>(m_patchwork.engine().random.below(2 * range) - range);
}

GVec2f MixArea::moveInto(GVec2f start, GVec2f end) const {
    GVec2f move;
    for (const auto part : {&GVec2f::x, &GVec2f::y}) {
        // The far edge is tested first, so a box that crosses both edges is aligned at the far
        // one. In an area from 0 to 800, a box from 780 to 860 moves by -60.
        if (end.*part >= m_end.*part)
            move.*part = m_end.*part - end.*part;
        else if (start.*part <= m_start.*part)
            move.*part = m_start.*part - start.*part;
    }
    // Taking off the converted origin removes the patchwork's own position, so that a distance is
    // converted and not a point.
    return m_patchwork.screenToLocal(move) - m_patchwork.screenToLocal({});
}

void MixArea::scatter(const Portions& portions) const {
    const GObject& root = m_patchwork.getRoot();
    for (Portion* portion : portions)
        portion->target = {portion->position() +
                           GVec2f{randomWithin(truncateToInt(root.w)), randomWithin(truncateToInt(root.h))}};
}

void MixArea::mix(const Portions& portions, const PatchworkSettings& settings) const {
    Random& random = m_patchwork.engine().random;
    for (Portion* portion : portions) {
        if (settings.mix == PatchworkSettings::Mix::Rotate) {
            // One that lies face down will be turned over there.
            portion->target = {portion->homes[static_cast<std::size_t>(Side::Front)],
                               static_cast<float>(kLeastMixedAngle + random.below(kFullTurn - 2 * kLeastMixedAngle))};
        } else if (settings.mix == PatchworkSettings::Mix::Displace) {
            const GVec2f place =
                portion->position() + GVec2f{randomWithin(m_patchwork.getParamInt("mixDispX", kDefaultDisplacement)),
                                             randomWithin(m_patchwork.getParamInt("mixDispY", kDefaultDisplacement))};
            const GVec2f centre = m_patchwork.localToScreen(place);
            const GVec2f half = halfOnScreen(*portion, {portion->w, portion->h});
            portion->target = {place + moveInto(centre - half, centre + half),
                               m_patchwork.getParamBool("dispRot") ? settings.randomAngle(random) : 0};
        }
    }
}

GVec2f MixArea::correctionFor(const Portions& group) const {
    constexpr float kFar = std::numeric_limits<float>::max();
    // With an empty group these extremes stay, pass neither test in moveInto() and give no move.
    GVec2f start{kFar, kFar};
    GVec2f end{-kFar, -kFar};
    for (const Portion* member : group) {
        const GVec2f centre = member->localToScreen();
        const GVec2f scale = member->drawScale();
        const GVec2f half = halfOnScreen(*member, {member->extent().x * scale.x, member->extent().y * scale.y});
        start = {std::min(start.x, centre.x - half.x), std::min(start.y, centre.y - half.y)};
        end = {std::max(end.x, centre.x + half.x), std::max(end.y, centre.y + half.y)};
    }
    return moveInto(start, end);
}

} // namespace tessarine::viewer::patchwork
