#pragma once

#include "viewer/media/images/IGResImg.h"

namespace tessarine::viewer {

/// An image whose pixels change while the game runs. It leaves the image store, which must outlive it, with its owner.
class RuntimeImage {
public:
    /// `pixels` are RGBA.
    RuntimeImage(IGResImg& images, Bitmap pixels, int px = 0, int py = 0)
        : m_images(images), m_pixels(std::move(pixels)), m_id(images.addImage(m_pixels, px, py, 0, Mipmaps::Off)) {}
    ~RuntimeImage() {
        if (const ImageClip* clip = m_images.findClip(m_id); clip && clip->dynamic)
            m_images.destroyClip(m_id);
    }
    RuntimeImage(const RuntimeImage&) = delete;
    RuntimeImage& operator=(const RuntimeImage&) = delete;

    [[nodiscard]] int id() const { return m_id; }
    /// Changes show after `update`.
    [[nodiscard]] Bitmap& pixels() { return m_pixels; }
    [[nodiscard]] const Bitmap& pixels() const { return m_pixels; }
    void update() { update({0, 0, m_pixels.width, m_pixels.height}); }
    void update(GRect area) { m_images.updateImage(m_id, m_pixels, area); }

private:
    IGResImg& m_images;
    Bitmap m_pixels;
    int m_id;
};

} // namespace tessarine::viewer
