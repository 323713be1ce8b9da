/*
 * Limits the renderer's drawing to a box for as long as a scope lives. The constructor projects
 * the box to its four screen corners, takes the upright rectangle around them and pushes it as a
 * clip; the destructor pops it again. Scopes must therefore end in the reverse order of their
 * making.
 */
#include "viewer/core/CutScope.h"

#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kEndless = 100'000;

/// The start and the length, in pixels, of what lies between two edges.
std::pair<int, int> span(float one, float other) {
    // Edges are cut to whole pixels first: 12.7 and 3.2 become 12 and 3, which gives start 3 and
    // length 9.
    const auto pixel = [](float edge) { return std::clamp(truncateToInt(edge), -kEndless, kEndless); };
    return {std::min(pixel(one), pixel(other)), std::abs(pixel(one) - pixel(other))};
}

} // namespace

CutScope::CutScope(IGRender& render, Cut cut, GRectf box)
    : m_render(render), m_cuts(cut >= Cut::Box && cut <= Cut::Vertical) {
    if (!m_cuts)
        return;
    const QuadPoints corners = render.screenCorners({box.x, box.y, 0}, box.w, box.h);
    const auto [left, right] = std::ranges::minmax(corners, {}, &IGVector3::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &IGVector3::y);
    // A vertical cut leaves the width open, from 0 to kEndless.
    const auto [x, width] = cut == Cut::Vertical ? span(0, kEndless) : span(left.x, right.x);
    const auto [y, height] = cut == Cut::Horizontal ? span(0, kEndless) : span(top.y, bottom.y);
    render.pushClip(x, y, width, height);
}

CutScope::~CutScope() {
    if (m_cuts)
        m_render.popClip();
}

} // namespace tessarine::viewer
