/*
 * Fulfils the device interface without any graphics or state of its own, so that IGRender can run
 * its batching, texture numbers and statistics with no output.
 */
#pragma once

#include "viewer/media/render/RenderDevice.h"

namespace tessarine::viewer {

/// Draws nothing.
class IdleRenderDevice final : public RenderDevice {
public:
    void init(int, int) override {}
    void clear(IGColor) override {}
    void present() override {}
    Bitmap readPixels() override { return {}; }
    void setAlphaMode(AlphaMode) override {}
    void setCullMode(CullMode) override {}
    void setScissor(std::optional<GRect>) override {}
    void setEffect(const IGRenderEffectAmbientWithLight*) override {}
    // Reports success with one shared name for all textures. It is not 0, because IGRender takes
    // that for an empty slot.
    Result<TextureName> createTexture(TextureFormat, const Bitmap&) override { return 1U; }
    void updateTexture(TextureName, const Bitmap&, GRect) override {}
    void createMipmaps(TextureName) override {}
    void deleteTexture(TextureName) override {}
    void drawPrimitive(Primitive, std::span<const IGVector3>, IGColor) override {}
    void drawTriangles(TextureName, Mipmaps, std::span<const Vertex>, std::span<const std::uint16_t>) override {}
};

} // namespace tessarine::viewer
