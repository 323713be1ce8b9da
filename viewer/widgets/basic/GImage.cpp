#include "viewer/widgets/basic/GImage.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Tiling.h"

namespace tessarine::viewer {

bool GImage::init() {
    if (!GObject::init())
        return false;
    if (hasParams())
        tile = static_cast<Tile>(getParamInt("tile"));
    return true;
}

void GImage::start() {
    GObject::start();
    m_fixedScale = {getParamFloat("fsx") * getRoot().sx(), getParamFloat("fsy") * getRoot().sy()};
}

GVec2f GImage::scaleCorrection() const {
    if (m_fixedScale.x == 0 || m_fixedScale.y == 0)
        return {1, 1};
    const auto nonZero = [](float scale) { return scale != 0 ? scale : 1; };
    return {m_fixedScale.x / nonZero(getAbsScaleX()), m_fixedScale.y / nonZero(getAbsScaleY())};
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
    if (tile == Tile::Repeat) {
        drawTiles(render, clip, {0, 0, w, h});
    } else if (tile != Tile::Stretch) {
        clip.draw(render);
    } else if (const GVec2f size = frameSize(clip); size.x > 0 && size.y > 0) {
        const DrawScope stretched(render);
        render.scale(w / size.x, h / size.y);
        clip.draw(render);
    }
    GObject::draw(render);
}

bool GImage::hitTest(GVec2f point) {
    if (!clip.hasImage() || (tile != Tile::Repeat && tile != Tile::Stretch))
        return GObject::hitTest(point);
    if (tile == Tile::Repeat)
        return recordHit(hitsTile(point), HitKind::Image);
    return recordHit(w != 0 && h != 0 && clip.hitTest({point.x * clip.w() / w, point.y * clip.h() / h}),
                     HitKind::Image);
}

bool GImage::hitsTile(GVec2f point) const {
    const GVec2f size = frameSize(clip);
    const GVec2f pivot{clip.getDx(), clip.getDy()};
    const GVec2f inBox = point + pivot;
    if (size.x <= 0 || size.y <= 0 || !GRectf{0, 0, w, h}.strictlyContains(inBox))
        return false;
    return clip.hitTest(GVec2f{std::fmod(inBox.x, size.x), std::fmod(inBox.y, size.y)} - pivot);
}

} // namespace tessarine::viewer
