/*
 * Shows a window of text lines that scrolls by dragging and selects on release. The three pointer
 * methods pass through `handle`, which gives them a local point and a hit flag. They share
 * `m_pressY` and `m_dragging`, by which a release after a drag is told from a click. `draw` also
 * adjusts the scroll position when the list follows new items.
 */
#include "viewer/widgets/table/lists/GListBox.h"

#include "viewer/core/CutScope.h"
#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr IGColor kSelectedColor = IGColor::fromRgb(0xFF0000);
constexpr IGColor kHoveredColor = IGColor::fromRgb(0xBB0000);
constexpr GVec2f kTextOffset{2, GListBox::kLineHeight / 2};
constexpr float kMarkSize = 10;

} // namespace

// While the box is hidden or fully transparent, `react` is not called either, so the drag state
// stays as it was.
bool GListBox::handle(InputHandler handler, const PointerEvent& event, const std::function<void(GVec2f, bool)>& react) {
    if (!visible || alpha() == 0)
        return false;
    const PointerEvent local = toLocal(event);
    const bool hit = hitTest(local.pos);
    react(local.pos, hit);
    // The children are asked first; with `hit` in front, the short circuit would keep events
    // inside the box from them.
    return pointerRoute().offerToChildren(handler, local) || hit;
}

bool GListBox::mouseDn(const PointerEvent& event) {
    return handle(&GObject::mouseDn, event, [this](GVec2f point, bool hit) {
        if (hit)
            m_pressY = point.y;
    });
}

bool GListBox::mouseUp(const PointerEvent& event) {
    return handle(&GObject::mouseUp, event, [this](GVec2f point, bool hit) {
        // A click below the last item selects the last one, and in an empty list the result is -1.
        // The exchange comes first, so the drag ends even when the release misses the box.
        if (!std::exchange(m_dragging, false) && hit)
            selected = std::min(itemAt(point), count() - 1);
    });
}

bool GListBox::mouseMv(const PointerEvent& event) {
    return handle(&GObject::mouseMv, event, [&](GVec2f point, bool hit) {
        // A drag starts a full line height away from the press, then lasts until the release or
        // until the pointer leaves the box.
        m_dragging = hit && (m_dragging || (event.pressed && std::abs(point.y - m_pressY) >= kLineHeight));
        m_hovered = hit && !m_dragging ? itemAt(point) : -1;
        if (m_dragging)
            drag(point);
    });
}

void GListBox::drag(GVec2f point) {
    // From a press at 100 to a point at 55 makes 45 / 20, cut to 2 lines. The press then moves to
    // 55, so the same distance is not counted again.
    const int lines = truncateToInt((m_pressY - point.y) / kLineHeight);
    if (lines != 0)
        m_pressY = point.y;
    // Scrolling down stops once the last item shows, while scrolling up needs only the clamp at 0.
    if (lines < 0 || hasMoreBelow())
        firstVisible = std::max(std::min(firstVisible + lines, count() - 1), 0);
}

void GListBox::draw(IGRender& render) {
    // The exchange stands first so that the count is noted even while `followsNewItems` is off.
    // Switching it on later does not scroll until the count changes again.
    if (std::exchange(m_seenCount, count()) != count() && followsNewItems && count() > visibleLines)
        firstVisible = count() - visibleLines;
    const DrawScope scope(render, *this);
    render.setRGB(kWhite);
    render.drawStateRect(0, 0, w, h);
    render.setHighlight(kBlack);
    render.drawRectFrame(0, 0, w, h);
    drawLines(render);
    render.setRGB(kBlack);
    if (firstVisible > 0)
        render.fillTriangle(w - kMarkSize, 0, w, 0, w, kMarkSize);
    if (hasMoreBelow())
        render.fillTriangle(w, h - kMarkSize, w, h, w - kMarkSize, h);
    GObject::draw(render);
}

void GListBox::drawLines(IGRender& render) const {
    const CutScope cut(render, Cut::Box, {0, 0, w, h});
    for (int i = firstVisible; i < std::min(firstVisible + visibleLines, count()); ++i) {
        const float top = static_cast<float>(i - firstVisible) * kLineHeight;
        // Selection wins over hovering; with `highlightsSelection` off, the selected line can
        // still show the hover color.
        render.setColor(i == selected && highlightsSelection ? kSelectedColor
                                                             : (i == m_hovered ? kHoveredColor : kBlack));
        render.drawText(items[static_cast<std::size_t>(i)], kTextOffset.x, top + kTextOffset.y);
        if (separators)
            render.drawLine3D(0, top + kLineHeight, 0, w, top + kLineHeight, 0);
    }
}

} // namespace tessarine::viewer
