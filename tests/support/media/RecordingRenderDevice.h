/*
 * Records what a renderer asks of its device in public containers that tests can read. The state
 * setters change one pending batch; each call that draws triangles copies it and adds the texture
 * and vertices, so a batch shows the state that was in force when it was drawn. Clearing drops the
 * batches and primitives, while the textures and the state carry over to the next frame.
 */
#pragma once

#include "viewer/media/render/RenderDevice.h"

#include <algorithm>
#include <map>
#include <vector>

namespace tessarine::test {

/// Keeps the textures, and what was drawn since the frame was last cleared.
class RecordingRenderDevice final : public viewer::RenderDevice {
public:
    struct Batch {
        TextureName texture;
        /// Three for each triangle.
        std::vector<viewer::Vertex> vertices;
        viewer::AlphaMode alphaMode;
        viewer::CullMode cullMode;
        std::optional<viewer::GRect> scissor;
        std::optional<viewer::IGRenderEffectAmbientWithLight> effect;
    };
    struct DrawnPrimitive {
        Primitive kind;
        std::vector<viewer::IGVector3> points;
        viewer::IGColor color;
    };

    std::map<TextureName, viewer::Bitmap> textures;
    std::vector<Batch> batches;
    std::vector<DrawnPrimitive> primitives;
    viewer::IGColor background;

    void init(int width, int height) override { m_screen = {0, 0, width, height}; }
    void clear(viewer::IGColor color) override {
        background = color;
        batches.clear();
        primitives.clear();
    }
    void present() override {}
    // Has the size given to init, but nothing of what was drawn.
    viewer::Bitmap readPixels() override { return {m_screen.w, m_screen.h}; }

    void setAlphaMode(viewer::AlphaMode mode) override { m_state.alphaMode = mode; }
    void setCullMode(viewer::CullMode mode) override { m_state.cullMode = mode; }
    void setScissor(std::optional<viewer::GRect> area) override { m_state.scissor = area; }
    void setEffect(const viewer::IGRenderEffectAmbientWithLight* effect) override {
        // Copied by value, so a batch does not depend on how long the caller keeps the effect.
        m_state.effect = effect ? std::optional(*effect) : std::nullopt;
    }

    Result<TextureName> createTexture(viewer::TextureFormat, const viewer::Bitmap& pixels) override {
        // Names count up from 1 and are not used again after a deletion, so 0 stays free to mean
        // no texture.
        textures[++m_lastName] = pixels;
        return m_lastName;
    }
    void updateTexture(TextureName texture, const viewer::Bitmap& pixels, viewer::GRect area) override {
        // The source is read at the same coordinates as the target, so it has to span the area at
        // its place in the texture. An area of {2, 1, 3, 2} copies three pixels from column 2 in
        // each of rows 1 and 2.
        for (int y = area.y; y < area.y + area.h; ++y)
            std::copy_n(pixels.pixel(area.x, y), area.w * pixels.bytesPerPixel, textures.at(texture).pixel(area.x, y));
    }
    void createMipmaps(TextureName) override {}
    void deleteTexture(TextureName texture) override { textures.erase(texture); }
    /// The name of the newest texture.
    [[nodiscard]] TextureName lastName() const { return m_lastName; }

    void drawTriangles(TextureName texture, viewer::Mipmaps, std::span<const viewer::Vertex> vertices,
                       std::span<const std::uint16_t> indices) override {
        Batch& batch = batches.emplace_back(m_state);
        batch.texture = texture;
        // Indices are resolved here: four vertices with six indices become six entries.
        for (const std::uint16_t index : indices)
            batch.vertices.push_back(vertices[index]);
    }
    void drawPrimitive(Primitive kind, std::span<const viewer::IGVector3> points, viewer::IGColor color) override {
        primitives.push_back({kind, {points.begin(), points.end()}, color});
    }

private:
    viewer::GRect m_screen;
    // Its vertices stay empty, so each copy starts without any.
    Batch m_state{0, {}, viewer::AlphaMode::Normal, viewer::CullMode::None};
    TextureName m_lastName = 0;
};

} // namespace tessarine::test
