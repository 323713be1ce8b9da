#pragma once

#include "viewer/media/opengl/ShaderProgram.h"
#include "viewer/media/render/RenderDevice.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <vector>

namespace tessarine::viewer {

/// Draws with the OpenGL context that is current, which must outlive it.
class GRenderOGL final : public RenderDevice {
public:
    /// Fails on a context older than OpenGL 2.0. `swapBuffers` shows a finished frame.
    static Result<std::unique_ptr<GRenderOGL>> create(const GLEntryPoints::Loader& loader,
                                                      std::function<void()> swapBuffers, DataFolders folders);
    ~GRenderOGL() override;

    /// The limits and state of the context, for the system report.
    [[nodiscard]] static std::string report();

    void init(int width, int height) override;
    void clear(IGColor color) override;
    void present() override;
    Bitmap readPixels() override;
    void setAlphaMode(AlphaMode mode) override;
    void setCullMode(CullMode mode) override;
    void setScissor(std::optional<GRect> area) override;
    void setEffect(const IGRenderEffectAmbientWithLight* effect) override;
    [[nodiscard]] int longestTextureSide() const override;
    Result<TextureName> createTexture(TextureFormat format, const Bitmap& pixels) override;
    void updateTexture(TextureName texture, const Bitmap& pixels, GRect area) override;
    void createMipmaps(TextureName texture) override;
    void deleteTexture(TextureName texture) override;
    void drawTriangles(TextureName texture, Mipmaps mipmaps, std::span<const Vertex> vertices,
                       std::span<const std::uint16_t> indices) override;
    void drawPrimitive(Primitive kind, std::span<const IGVector3> points, IGColor color) override;

private:
    GRenderOGL() = default;
    void useTexture(TextureName texture);
    void applyBlending() const;

    GLEntryPoints m_gl;
    std::function<void()> m_swapBuffers;
    DataFolders m_folders;
    int m_width = 0;
    int m_height = 0;
    /// Compiled when it is first needed, since most games never use it.
    std::optional<ShaderProgram> m_ambientWithLight;
    bool m_effectActive = false;
    AlphaMode m_alphaMode = AlphaMode::Normal;
    /// All colours reach the card multiplied by their opacity, except those of compressed textures.
    std::set<TextureName> m_compressed;
    bool m_usesCompressed = false;
    std::vector<IGColor> m_colors;
    /// Stands in for no texture while the effect runs, whose shader always samples one.
    TextureName m_white = 0;
};

} // namespace tessarine::viewer
