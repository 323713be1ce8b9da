/*
 * Cuts a path into short quads and lays successive slices of one image over them. The scale, the
 * steps and the path must be read before the build, since the number of slices follows from them.
 * The timer moves a phase counted in quads, and drawing adds it to each quad's number to choose a
 * slice, so scrolling leaves the geometry as it is. Knot images go on top of the band.
 */
#include "viewer/widgets/motion/GRibbon.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/Quad.h"

#include <algorithm>
#include <cstdio>

namespace tessarine::viewer {
namespace {

constexpr float kDefaultWidth = 10;
constexpr int kDefaultSteps = 10;
/// A band that needs more is a mistake, and drawing it would stall the game.
constexpr int kMostQuads = 1 << 16;

/// The two edges of the band at one place.
struct CrossSection {
    GVec2f a;
    GVec2f b;
};

// Opposite directions give the same normal, because its larger component is made positive: (3, 4)
// and (-3, -4) both give (0.8, -0.6). Nearly vertical or horizontal directions take a fixed axis,
// and a zero direction leaves at the first return, before the division by its length.
GVec2f normalOf(GVec2f direction) {
    constexpr float kNegligible = 0.01F;
    if (std::abs(direction.x) < kNegligible)
        return {1, 0};
    if (std::abs(direction.y) < kNegligible)
        return {0, 1};
    const GVec2f normal = GVec2f{-direction.y, direction.x} * (1 / direction.length());
    const float leading = std::abs(direction.y) > std::abs(direction.x) ? normal.x : normal.y;
    return leading < 0 ? normal * -1 : normal;
}

/// Joins samples of a path into quads.
class Run {
public:
    Run(std::vector<QuadPoints>& quads, float width) : m_quads(quads), m_halfWidth(width / 2) {}

    void add(GVec2f centre, GVec2f direction) {
        const GVec2f side = normalOf(direction) * m_halfWidth;
        CrossSection next{centre - side, centre + side};
        if (m_last) {
            const GVec2f u = next.b - m_last->b;
            const GVec2f v = next.a - m_last->b;
            // normalOf ignores which way the path runs, so the swap holds every joined pair to one
            // winding by keeping this cross product from being negative. With the last edges at
            // (0, -5) and (0, 5), a new a of (10, 5) and b of (10, -5) give -100 and are
            // exchanged.
            if (u.y * v.x - u.x * v.y < 0)
                std::swap(next.a, next.b);
            m_quads.push_back({corner(m_last->a), corner(m_last->b), corner(next.b), corner(next.a)});
        }
        m_last = next;
    }

private:
    static IGVector3 corner(GVec2f point) { return {point.x, point.y, 0}; }

    std::vector<QuadPoints>& m_quads;
    float m_halfWidth;
    std::optional<CrossSection> m_last;
};

} // namespace

GRibbon::GRibbon(Engine& engine, GDataPtr params) : GObject(engine, std::move(params)), m_knotClip(engine.images) {}

void GRibbon::readParams() {
    m_knotClip.setRes(getParamInt("reskn", kNoId));
    m_knotsAtEnds = getParamBool("knep", true);
    m_width = getParamFloat("splh", kDefaultWidth);
    m_steps = getParamInt("steps", kDefaultSteps);
    m_speed = getParamFloat("vel") / kMillisecondsPerSecond;
    m_texScale = clip.h() > 0 ? m_width / clip.h() : 1;
    m_path.fromString(getParamStr("spl1"));

    const std::int64_t began = engine().clock.milliseconds();
    build();
    std::printf("init took %d ms\n", static_cast<int>(engine().clock.milliseconds() - began));
}

void GRibbon::getResources(ResourceLists& lists) {
    addImageParams(lists, {"reskn"});
    GObject::getResources(lists);
}

void GRibbon::build() {
    m_quads.clear();
    const auto mode = static_cast<Mode>(getParamInt("mode"));
    GBreakedSpline second;
    second.fromString(getParamStr("spl2"));
    const bool smooth = mode == Mode::Smooth && m_path.count() > 0 && second.count() == 0;
    // Smooth needs knots in the first path and none in the second. When it fails, the path is
    // dropped along with the quads, so no knots are drawn either.
    if (!smooth && mode != Mode::Straight) {
        m_path.clear();
        return;
    }
    m_totalLength = m_path.length();
    if (!clip.hasImage())
        log("Clip is not set");
    else if (slicesIn(m_totalLength) > kMostQuads)
        log("Ribbon needs more than %d quads", kMostQuads);
    else if (smooth)
        buildSmooth();
    else
        buildStraight();
}

int GRibbon::slicesIn(float length) const {
    const float repetition = clip.h() > 0 ? m_texScale * clip.w() : 0;
    if (m_steps < 1 || !std::isfinite(repetition) || repetition <= 0)
        return 0;
    // With 10 steps, a width of 10 and an image of 200 by 20, the scale is 0.5 and a repetition is
    // 100 pixels long, so a length of 250 needs 25 slices.
    return truncateToInt(static_cast<float>(m_steps) * length / repetition);
}

void GRibbon::buildSmooth() {
    const int count = slicesIn(m_totalLength);
    // The blank quad fills the first place, which is not drawn. The first sample has nothing to
    // join, so 25 samples add 24 quads and the total equals the count.
    if (count > 0)
        m_quads.emplace_back();
    Run run(m_quads, m_width);
    for (int i = 0; i < count; ++i) {
        const float t = static_cast<float>(i) * static_cast<float>(m_path.count() - 1) / static_cast<float>(count);
        run.add(m_path.pointAt(t), m_path.tangentAt(t));
    }
}

void GRibbon::buildStraight() {
    const std::vector<GSpline::Knot>& knots = m_path.knots();
    for (std::size_t k = 1; k < knots.size(); ++k) {
        const GVec2f from = knots[k - 1].pos;
        const GVec2f stretch = knots[k].pos - from;
        const int count = slicesIn(stretch.length());
        // A new Run for each stretch keeps quads from spanning a knot.
        Run run(m_quads, m_width);
        for (int i = 0; i < count; ++i)
            run.add(from + stretch * (static_cast<float>(i) / static_cast<float>(count)), stretch);
    }
}

void GRibbon::timer(float dt) {
    GObject::timer(dt);
    if (m_quads.empty())
        return;
    const auto count = static_cast<float>(m_quads.size());
    // Turns pixels into quads: with 25 quads over 250 pixels, a way of 1 pixel moves the phase by
    // 0.1.
    m_phase += m_speed * dt * count / m_totalLength;
    if (m_phase > count)
        m_phase = 1;
    else if (m_phase < 0)
        m_phase = count;
}

void GRibbon::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    drawBand(render);
    drawKnots(render);
    GObject::draw(render);
}

bool GRibbon::hitTest(GVec2f point) {
    const auto isHit = [point](const QuadPoints& quad) { return contains(quad, point); };
    return recordHit(std::ranges::any_of(m_quads, isHit), HitKind::Image);
}

void GRibbon::drawBand(IGRender& render) {
    const int count = static_cast<int>(m_quads.size());
    const float frameWidth = clip.w();
    const int frameHeight = truncateToInt(clip.h());
    const auto steps = static_cast<float>(m_steps);
    for (int i = 1; i < count; ++i) {
        // One subtraction brings the place into 1 to count, as the timer holds the phase between 0
        // and count. With 25 quads and a phase of 3.5, quad 24 gets place 2 and so, with 10 steps,
        // the second slice.
        int place = truncateToInt(static_cast<float>(i) + m_phase);
        if (place > count)
            place -= count;
        const auto slice = static_cast<float>((place - 1) % m_steps);
        engine().images.drawQuad(clip.res(), clip.frame(), render, truncateToInt(frameWidth * slice / steps),
                                 truncateToInt(frameWidth / steps), frameHeight, m_quads[i], clip.colors);
    }
}

void GRibbon::drawKnots(IGRender& render) const {
    const int skipped = m_knotsAtEnds ? 0 : 1;
    for (int i = skipped; i < m_path.count() - skipped; ++i) {
        const DrawScope scope(render);
        render.translate(m_path.knots()[i].pos.x, m_path.knots()[i].pos.y);
        render.scale(m_texScale, m_texScale);
        m_knotClip.draw(render);
    }
}

} // namespace tessarine::viewer
