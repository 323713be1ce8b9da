#pragma once

#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer {

/// A texture together with its RGBA pixels, for pictures that change. The renderer must outlive it.
class TextureBuffer {
public:
    TextureBuffer(IGRender& render, Bitmap pixels, Mipmaps mipmaps = Mipmaps::Off)
        : m_render(render), m_pixels(std::move(pixels)),
          m_index(render.createTexture(TextureFormat::Rgba, m_pixels, -1, mipmaps)) {}
    ~TextureBuffer() { m_render.releaseTexture(m_index); }
    TextureBuffer(const TextureBuffer&) = delete;
    TextureBuffer& operator=(const TextureBuffer&) = delete;

    /// Changes show after `update`.
    [[nodiscard]] Bitmap& pixels() { return m_pixels; }
    [[nodiscard]] const Bitmap& pixels() const { return m_pixels; }
    void update() { update({0, 0, m_pixels.width, m_pixels.height}); }
    void update(GRect area) { m_render.updateTexture(m_index, m_pixels, area); }

    [[nodiscard]] IGRender::TextureRef texture() const { return {m_index, m_pixels.width, m_pixels.height}; }

private:
    IGRender& m_render;
    Bitmap m_pixels;
    int m_index;
};

} // namespace tessarine::viewer
