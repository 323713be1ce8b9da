#pragma once

#include "viewer/media/render/RenderDevice.h"

#include <variant>
#include <vector>

namespace tessarine::viewer {

/// Spares the device a frame that would look like the last one. It notes what is drawn, and hands it on at the end of
/// the frame unless the same was shown before.
class StillFrames final : public RenderDevice {
public:
    explicit StillFrames(RenderDevice& device) : m_device(device) {}

    /// The window has lost what it showed, so the next frame is drawn in any case.
    void redraw() { m_isShown = false; }

    void init(int width, int height) override;
    void clear(IGColor color) override { m_frame.steps.emplace_back(Clear{color}); }
    void present() override;
    Bitmap readPixels() override;
    void setAlphaMode(AlphaMode mode) override { change(m_state.alphaMode, mode); }
    void setCullMode(CullMode mode) override { change(m_state.cullMode, mode); }
    void setScissor(std::optional<GRect> area) override { change(m_state.scissor, Scissor{area}); }
    void setEffect(const IGRenderEffectAmbientWithLight* effect) override;
    [[nodiscard]] int longestTextureSide() const override { return m_device.longestTextureSide(); }
    Result<TextureName> createTexture(TextureFormat format, const Bitmap& pixels) override {
        return m_device.createTexture(format, pixels);
    }
    void updateTexture(TextureName texture, const Bitmap& pixels, GRect area) override;
    void createMipmaps(TextureName texture) override;
    void deleteTexture(TextureName texture) override;
    void drawTriangles(TextureName texture, Mipmaps mipmaps, std::span<const Vertex> vertices,
                       std::span<const std::uint16_t> indices) override;
    void drawPrimitive(Primitive kind, std::span<const IGVector3> points, IGColor color) override;

private:
    struct Clear {
        IGColor color;
        friend bool operator==(const Clear&, const Clear&) = default;
    };
    struct Scissor {
        std::optional<GRect> area;
        friend bool operator==(const Scissor&, const Scissor&) = default;
    };
    struct Effect {
        std::optional<IGRenderEffectAmbientWithLight> effect;
        friend bool operator==(const Effect&, const Effect&) = default;
    };
    /// Counts of the frame's vertices and indices, which follow one another.
    struct Triangles {
        TextureName texture;
        Mipmaps mipmaps;
        std::size_t vertices;
        std::size_t indices;
        friend bool operator==(const Triangles&, const Triangles&) = default;
    };
    struct Shape {
        Primitive kind;
        std::size_t points;
        IGColor color;
        friend bool operator==(const Shape&, const Shape&) = default;
    };
    using Step = std::variant<Clear, AlphaMode, CullMode, Scissor, Effect, Triangles, Shape>;
    /// What stays from one frame to the next.
    struct State {
        AlphaMode alphaMode = AlphaMode::Inherit;
        CullMode cullMode = CullMode::None;
        Scissor scissor;
        Effect effect;
        friend bool operator==(const State&, const State&) = default;
    };
    struct Frame {
        State start;
        std::vector<Step> steps;
        std::vector<Vertex> vertices;
        std::vector<std::uint16_t> indices;
        std::vector<IGVector3> points;

        void clear();
        [[nodiscard]] bool looksLike(const Frame& other) const;
    };
    class Player;

    template <typename Value>
    void change(Value& kept, Value value) {
        if (kept == value)
            return;
        m_frame.steps.emplace_back(value);
        kept = std::move(value);
    }
    void play();
    /// A device that is changed, or asked for its pixels, first gets what was drawn so far.
    void catchUp();

    RenderDevice& m_device;
    State m_state;
    Frame m_frame;
    Frame m_last;
    /// Whether the window shows `m_last`, with the textures as they are now.
    bool m_isShown = false;
    /// Whether the device has had the first steps of this frame already.
    bool m_isSplit = false;
};

} // namespace tessarine::viewer
