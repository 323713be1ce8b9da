/*
 * Draws a clip once, tiled, stretched or on four free corners, and tests hits by the same
 * geometry. The mode in tile picks the branch in both draw and hitTest, so a change to one needs
 * its match in the other. The two also share scaleCorrection: draw multiplies by it and
 * globalToLocal divides by it, which keeps the pointer in step with the picture.
 */
#include "viewer/widgets/basic/GImage.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/render/Quad.h"
#include "viewer/widgets/basic/Tiling.h"

namespace tessarine::viewer {
namespace {

/// Takes the place of the other ways to fill the box when the designer has moved the image's corners.
constexpr auto kOnCorners = static_cast<GImage::Tile>(-1);

// The parameter names count from one: vertex_x1 and vertex_y1 give the first corner.
QuadPoints cornersOf(const GObject& image) {
    QuadPoints corners;
    int number = 0;
    for (IGVector3& corner : corners) {
        const std::string suffix = std::to_string(++number);
        corner = {image.getParamFloat("vertex_x" + suffix), image.getParamFloat("vertex_y" + suffix)};
    }
    return corners;
}

} // namespace

void GImage::readParams() {
    // Without parameters, tile keeps the value it already has.
    if (hasParams())
        tile = getParamBool("useVertex") ? kOnCorners : static_cast<Tile>(getParamInt("tile"));
}

void GImage::start() {
    GObject::start();
    m_fixedScale = {getParamFloat("fsx"), getParamFloat("fsy")};
}

GVec2f GImage::scaleCorrection() const {
    // A zero in either factor switches the correction off for both axes.
    if (m_fixedScale.x == 0 || m_fixedScale.y == 0)
        return {1, 1};
    const auto nonZero = [](float scale) { return scale != 0 ? scale : 1; };
    // It still grows with the window.
    const GObject& root = parent() ? parent()->getRoot() : static_cast<const GObject&>(*this);
    // With fsx 1, a root scale of 2 and an absolute scale of 4, the factor is 0.5, which leaves
    // the image at the root's scale of 2. An absolute scale of zero is read as 1 to avoid dividing
    // by it.
    return {m_fixedScale.x * root.sx() / nonZero(getAbsScaleX()), m_fixedScale.y * root.sy() / nonZero(getAbsScaleY())};
}

GVec2f GImage::globalToLocal(GVec2f point) const {
    const GVec2f local = GObject::globalToLocal(point);
    const GVec2f correction = scaleCorrection();
    return {local.x / correction.x, local.y / correction.y};
}

void GImage::draw(IGRender& render) {
    if (!visible || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    const GVec2f correction = scaleCorrection();
    render.scale(correction.x, correction.y);
    if (tile == kOnCorners) {
        engine().images.drawQuad(clip.res(), clip.frame(), render, 0, truncateToInt(clip.w()), truncateToInt(clip.h()),
                                 cornersOf(*this), clip.colors);
    } else if (tile == Tile::Repeat) {
        drawTiles(render, clip, {0, 0, w, h});
    } else if (tile != Tile::Stretch) {
        clip.draw(render);
    } else if (const GVec2f size = frameSize(clip); size.x > 0 && size.y > 0) {
        // Has a scope of its own so that the children drawn below are not stretched too.
        const DrawScope stretched(render);
        render.scale(w / size.x, h / size.y);
        clip.draw(render);
    }
    GObject::draw(render);
}

bool GImage::hitTest(GVec2f point) {
    if (clip.hasImage() && tile == kOnCorners)
        return recordHit(contains(cornersOf(*this), point), HitKind::Image);
    if (!clip.hasImage() || (tile != Tile::Repeat && tile != Tile::Stretch))
        return GObject::hitTest(point);
    if (tile == Tile::Repeat)
        return recordHit(hitsTile(point), HitKind::Image);
    // Maps the point from the box to the image: x 100 in a box 200 wide becomes 25 in an image 50
    // wide.
    return recordHit(w != 0 && h != 0 && clip.hitTest({point.x * clip.w() / w, point.y * clip.h() / h}),
                     HitKind::Image);
}

bool GImage::hitsTile(GVec2f point) const {
    const GVec2f size = frameSize(clip);
    const GVec2f pivot{clip.getDx(), clip.getDy()};
    const GVec2f inBox = point + pivot;
    if (size.x <= 0 || size.y <= 0 || !GRectf{0, 0, w, h}.strictlyContains(inBox))
        return false;
    // Folds the point back onto the first tile. With a pivot of 10 and tiles 32 wide, x 60 lies 70
    // into the box, 70 mod 32 is 6, and the clip is asked at -4.
    return clip.hitTest(GVec2f{std::fmod(inBox.x, size.x), std::fmod(inBox.y, size.y)} - pivot);
}

} // namespace tessarine::viewer
