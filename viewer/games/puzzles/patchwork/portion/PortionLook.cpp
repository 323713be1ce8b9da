/*
 * Builds and frees the pictures of a portion's layers, and answers whether a point falls on an
 * opaque pixel of its front or back.
 */
#include "viewer/games/puzzles/patchwork/portion/PortionLook.h"

#include "viewer/media/images/IGResImg.h"

namespace tessarine::viewer::patchwork {

void PortionLook::make(Layer layer, Bitmap pixels, GVec2f pivot, int margin) {
    // Only the front and back get a mask, and it has to be built here because the pixels are moved
    // away below.
    if (const auto side = static_cast<std::size_t>(layer); side < m_masks.size()) {
        m_masks[side] = HitMask::fromPixels(pixels.width - 2 * margin, pixels.height - 2 * margin, [&](int x, int y) {
            return pixels.pixel(x + margin, y + margin)[Bitmap::kAlpha] > 0;
        });
    }
    m_made.push_back(m_images.addImage(std::move(pixels), truncateToInt(pivot.x), truncateToInt(pivot.y), margin));
    borrow(layer, m_made.back());
}

void PortionLook::release() {
    for (GClip& layer : m_layers)
        layer.setRes(kNoId);
    // The list is emptied as it is read, so a second call destroys nothing.
    for (const int image : std::exchange(m_made, {}))
        m_images.destroyClip(image);
}

bool PortionLook::covers(Side side, GVec2f point) const {
    const GClip& image = (*this)[side];
    const std::optional<HitMask>& mask = m_masks[static_cast<std::size_t>(side)];
    return image.hitTest(point) &&
           (!mask || mask->test(truncateToInt(point.x + image.getDx()), truncateToInt(point.y + image.getDy())));
}

} // namespace tessarine::viewer::patchwork
