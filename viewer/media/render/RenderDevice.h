#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"
#include "viewer/media/render/RenderTypes.h"

#include <optional>
#include <span>

namespace tessarine::viewer {

/// What the renderer needs of a graphics interface. All coordinates are screen pixels from the top left corner.
class RenderDevice {
public:
    /// The device's own name for a texture; never 0.
    using TextureName = unsigned;
    enum class Primitive { Triangle, LineLoop };

    virtual ~RenderDevice() = default;

    virtual void init(int width, int height) = 0;
    virtual void clear(IGColor color) = 0;
    virtual void present() = 0;
    /// The frame as opaque RGBA.
    [[nodiscard]] virtual Bitmap readPixels() = 0;

    virtual void setAlphaMode(AlphaMode mode) = 0;
    virtual void setCullMode(CullMode mode) = 0;
    virtual void setScissor(std::optional<GRect> area) = 0;
    /// Null for none.
    virtual void setEffect(const IGRenderEffectAmbientWithLight* effect) = 0;

    /// As long as every graphics card takes.
    [[nodiscard]] virtual int longestTextureSide() const { return 4096; }
    virtual Result<TextureName> createTexture(TextureFormat format, const Bitmap& pixels) = 0;
    /// Copies an area of RGBA `pixels`, which lies inside them and the texture, to the same place of the texture.
    virtual void updateTexture(TextureName texture, const Bitmap& pixels, GRect area) = 0;
    /// From the pixels that the texture has now.
    virtual void createMipmaps(TextureName texture) = 0;
    virtual void deleteTexture(TextureName texture) = 0;

    /// Three of `indices` make a triangle. Untextured for the name 0. A shrunken texture is smooth only with its
    /// mipmaps.
    virtual void drawTriangles(TextureName texture, Mipmaps mipmaps, std::span<const Vertex> vertices,
                               std::span<const std::uint16_t> indices) = 0;
    /// In one opaque colour.
    virtual void drawPrimitive(Primitive kind, std::span<const IGVector3> points, IGColor color) = 0;
};

} // namespace tessarine::viewer
