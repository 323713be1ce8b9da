#pragma once

#include "viewer/media/render/RenderDevice.h"

#include <vector>

namespace tessarine::test {

/// Draws nothing; keeps the vertices when asked to.
class IdleRenderDevice final : public viewer::RenderDevice {
public:
    std::vector<viewer::Vertex>* kept = nullptr;

    void init(int, int) override {}
    void clear(viewer::IGColor) override {}
    void present() override {}
    viewer::Bitmap readPixels() override { return {}; }
    void setAlphaMode(viewer::AlphaMode) override {}
    void setCullMode(viewer::CullMode) override {}
    void setScissor(std::optional<viewer::GRect>) override {}
    void setEffect(const viewer::IGRenderEffectAmbientWithLight*) override {}
    Result<TextureName> createTexture(viewer::TextureFormat, const viewer::Bitmap&, viewer::Mipmaps) override {
        return 1U;
    }
    void updateTexture(TextureName, const viewer::Bitmap&, viewer::GRect) override {}
    void deleteTexture(TextureName) override {}
    void drawPrimitive(Primitive, std::span<const viewer::IGVector3>, viewer::IGColor) override {}
    void drawTriangles(TextureName, std::span<const viewer::Vertex> vertices) override {
        if (kept)
            kept->insert(kept->end(), vertices.begin(), vertices.end());
    }
};

} // namespace tessarine::test
