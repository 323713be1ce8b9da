/*
 * Satisfies the render device interface with methods that do nothing, for code that needs a device
 * but whose drawing is of no interest.
 */
#pragma once

#include "viewer/media/render/RenderDevice.h"

namespace tessarine::test {

/// Draws nothing.
class IdleRenderDevice final : public viewer::RenderDevice {
public:
    void init(int, int) override {}
    void clear(viewer::IGColor) override {}
    void present() override {}
    // The bitmap is empty whatever size init was given.
    viewer::Bitmap readPixels() override { return {}; }
    void setAlphaMode(viewer::AlphaMode) override {}
    void setCullMode(viewer::CullMode) override {}
    void setScissor(std::optional<viewer::GRect>) override {}
    void setEffect(const viewer::IGRenderEffectAmbientWithLight*) override {}
    // Reports success, so callers carry on as if the texture existed. The name is the same each
    // time and cannot tell two textures apart.
    Result<TextureName> createTexture(viewer::TextureFormat, const viewer::Bitmap&) override { return 1U; }
    void updateTexture(TextureName, const viewer::Bitmap&, viewer::GRect) override {}
    void createMipmaps(TextureName) override {}
    void deleteTexture(TextureName) override {}
    void drawPrimitive(Primitive, std::span<const viewer::IGVector3>, viewer::IGColor) override {}
    void drawTriangles(TextureName, viewer::Mipmaps, std::span<const viewer::Vertex>,
                       std::span<const std::uint16_t>) override {}
};

} // namespace tessarine::test
