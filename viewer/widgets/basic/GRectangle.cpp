/*
 * Paints a box in layers: the fill, then four borders, then four corners, then the children, with
 * one cut around them all. readParams binds an image to each part, and placeCorners derives from
 * their sizes the four inner points that bound the borders and a tiled fill. drawFramePart trims
 * each strip to its image and leaves the repetition to drawTiles. The inner points are computed
 * there and not while drawing, so a later change of size or image needs placeCorners again.
 */
#include "viewer/widgets/basic/GRectangle.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Look.h"
#include "viewer/widgets/basic/Tiling.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer {
namespace {

// In the order of Part, which indexes both the keys and the images.
constexpr std::string_view kPartKeys[] = {"fillText", "bT", "bR", "bB", "bL", "cLT", "cRT", "cRB", "cLB"};

// Low 60 and high 40 both become 50, so two corners too big for the box split the difference
// instead of overlapping.
void meetWhenCrossed(float& low, float& high) {
    if (high < low)
        low = high = std::midpoint(low, high);
}

GRectf between(GVec2f from, GVec2f to) {
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

} // namespace

void GRectangle::readParams() {
    for (std::size_t part = 0; part < PartCount; ++part)
        readLook(m_parts[part], *this, kPartKeys[part]);
    m_fillAlpha = getParamFloat("fillAl", 1);
    m_fillColor = getParamColor("fillCol", kWhite.argb());
    m_fillType = static_cast<FillType>(getParamInt("bFillTp"));
    // Stretched, the image takes the fill colour with its own alpha; otherwise the colour gets the
    // alpha of white.
    m_parts[Fill].colors = m_fillType == FillType::Stretch ? m_fillColor : m_fillColor.withAlpha(kWhite.a);
    m_overlap = static_cast<float>(getParamInt("cov"));
    m_cut = static_cast<Cut>(getParamInt("cut"));
    // Comes after the loop above because it measures the images bound there.
    placeCorners();
}

void GRectangle::placeCorners() {
    m_leftTop = frameSize(m_parts[LeftTop]);
    m_rightTop = {w - m_parts[RightTop].w(), m_parts[RightTop].h()};
    m_rightBottom = GVec2f{w, h} - frameSize(m_parts[RightBottom]);
    m_leftBottom = {m_parts[LeftBottom].w(), h - m_parts[LeftBottom].h()};
    meetWhenCrossed(m_leftTop.x, m_rightTop.x);
    meetWhenCrossed(m_leftBottom.x, m_rightBottom.x);
    meetWhenCrossed(m_leftTop.y, m_leftBottom.y);
    meetWhenCrossed(m_rightTop.y, m_rightBottom.y);
}

void GRectangle::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    for (const std::string_view key : kPartKeys)
        lists.addImage(params(), key);
}

void GRectangle::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    const CutScope cut(render, cutBox());
    drawFill(render);
    drawFrame(render);
    GObject::draw(render);
}

// The fill overlaps both ways and a border along its run. Corners get none.
GVec2f GRectangle::overlapOf(Part part) const {
    const bool across = part == Fill || part == Top || part == Bottom;
    const bool down = part == Fill || part == Left || part == Right;
    return {across ? usableOverlap(m_overlap, m_parts[part].w()) : 0,
            down ? usableOverlap(m_overlap, m_parts[part].h()) : 0};
}

void GRectangle::drawFill(IGRender& render) const {
    // Confines the fill's alpha and scale, so that neither reaches the frame.
    const DrawScope scope(render);
    render.setAlpha(render.alpha() * m_fillAlpha);
    const GClip& image = m_parts[Fill];
    const GVec2f size = frameSize(image);
    if (!image.hasImage()) {
        render.setRGB(m_fillColor);
        render.drawStateRect(0, 0, w, h);
    } else if (m_fillType == FillType::Tile) {
        const GVec2f overlap = overlapOf(Fill);
        // The two bottom corners may differ in height, and the fill stops at the one that begins
        // higher up.
        const GVec2f end{m_rightTop.x, std::min(m_leftBottom.y, m_rightBottom.y)};
        drawTiles(render, image, between(m_leftTop - overlap, end + overlap),
                  {.anchor = size * 0.5F, .overlap = overlap});
    } else if (m_fillType == FillType::Stretch && size.x > 0 && size.y > 0) {
        render.scale(w / size.x, h / size.y);
        // Moves the image by its pivot, so that its top left corner falls on that of the box.
        render.translate(image.getDx(), image.getDy());
        image.draw(render);
    }
}

void GRectangle::drawFrame(IGRender& render) const {
    // The borders come before the corners because their tiles run past both ends by the overlap,
    // and the corners are then drawn over those ends.
    drawFramePart(render, Top, {m_leftTop.x, 0}, {m_rightTop.x, m_leftTop.y});
    drawFramePart(render, Right, m_rightTop, {w, m_rightBottom.y});
    drawFramePart(render, Bottom, {m_leftBottom.x, m_rightBottom.y}, {m_rightBottom.x, h});
    drawFramePart(render, Left, {0, m_leftTop.y}, {m_leftTop.x, m_leftBottom.y});
    drawFramePart(render, LeftTop, {}, m_leftTop);
    drawFramePart(render, RightTop, {m_rightTop.x, 0}, {w, m_rightTop.y});
    drawFramePart(render, RightBottom, m_rightBottom, {w, h});
    drawFramePart(render, LeftBottom, {0, m_leftBottom.y}, {m_leftBottom.x, h});
}

void GRectangle::drawFramePart(IGRender& render, Part part, GVec2f from, GVec2f to) const {
    const GClip& image = m_parts[part];
    if (!image.hasImage())
        return;
    // Each part keeps the side of its image that faces outward, and repeats only along its edge.
    Tiling tiling{.anchor = {image.getDx(), image.getDy()}, .overlap = overlapOf(part)};
    if (part == Right || part == RightTop || part == RightBottom) {
        // An image 20 wide in a strip 12 wide starts at source 8 and so loses its inner columns.
        // One that is 8 wide narrows the strip to the outer 8 and starts at 0.
        from.x = std::max(from.x, to.x - image.w());
        tiling.source.x = image.w() - (to.x - from.x);
    } else if (part == Left) {
        // Keeps a narrow image from repeating inward. LeftTop needs no such cap, since
        // placeCorners puts its point no farther in than the size of its image.
        to.x = std::min(to.x, image.w());
    }
    if (part == Bottom || part == LeftBottom || part == RightBottom) {
        from.y = std::max(from.y, to.y - image.h());
        tiling.source.y = image.h() - (to.y - from.y);
    } else if (part == Top) {
        to.y = std::min(to.y, image.h());
    }
    drawTiles(render, image, between(from - tiling.overlap, to + tiling.overlap), tiling);
}

} // namespace tessarine::viewer
