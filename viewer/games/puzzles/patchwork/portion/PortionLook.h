#pragma once

#include "common/formats/HitMask.h"
#include "viewer/core/GClip.h"
#include "viewer/media/images/Bitmap.h"

namespace tessarine::viewer::patchwork {

enum class Side { Front, Back };

[[nodiscard]] inline Side opposite(Side side) {
    return side == Side::Front ? Side::Back : Side::Front;
}

/// The images of a portion.
class PortionLook {
public:
    enum class Layer { Front, Back, Contour, Shadow };

    explicit PortionLook(IGResImg& images) : m_images(images) {}

    /// Makes an image of the pixels without their margin.
    void make(Layer layer, Bitmap pixels, GVec2f pivot, int margin);
    void borrow(Layer layer, int image) { m_layers[static_cast<std::size_t>(layer)].setRes(image); }
    /// Ends the images that it has made.
    void release();

    [[nodiscard]] const GClip& operator[](Layer layer) const { return m_layers[static_cast<std::size_t>(layer)]; }
    [[nodiscard]] const GClip& operator[](Side side) const { return m_layers[static_cast<std::size_t>(side)]; }
    /// Whether the pixel at a point, from the pivot, is opaque.
    [[nodiscard]] bool covers(Side side, GVec2f point) const;

private:
    IGResImg& m_images;
    std::vector<GClip> m_layers = std::vector(4, GClip(m_images));
    std::vector<int> m_made;
    /// By side. The engine keeps none for an image that is made at run time.
    std::array<std::optional<HitMask>, 2> m_masks;
};

} // namespace tessarine::viewer::patchwork
