#pragma once

#include "viewer/media/render/RenderDevice.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

class IGFontManager;

/// The one drawing service. It keeps the transform, opacity and colours, turns everything into triangles, and hands
/// them to its device in as few batches as textures and blending allow. What is drawn later covers what came before.
class IGRender {
public:
    /// A texture's number and size in pixels.
    struct TextureRef {
        int index = kNoTexture;
        int width = 0;
        int height = 0;
    };
    /// The name of a resource file; nothing for a file id that names none.
    using FileNames = std::function<std::optional<std::string>(int fid)>;

    explicit IGRender(RenderDevice& device);
    ~IGRender();
    IGRender(const IGRender&) = delete;
    IGRender& operator=(const IGRender&) = delete;

    /// Sets the screen's size, at the start and whenever it changes.
    void init(int width, int height);
    [[nodiscard]] int screenWidth() const { return m_screenWidth; }
    [[nodiscard]] int screenHeight() const { return m_screenHeight; }
    void setFontManager(IGFontManager* fonts) { m_fonts = fonts; }
    /// From now on logs every draw and every switch of texture.
    void traceAtlases(FileNames names) { m_traceNames = std::move(names); }

    void setClearColor(IGColor color) { m_clearColor = color.withAlpha(255); }
    [[nodiscard]] IGColor clearColor() const { return m_clearColor; }
    void clear();
    void startFrame();
    void endFrame();
    /// Draws what is waiting.
    void flush();
    [[nodiscard]] int frameCount() const { return m_frameCount; }
    [[nodiscard]] const RenderStatistics& statistics() const { return m_statistics; }

    /// Saves the transform and the opacity. Popping any empty stack changes nothing.
    void pushMatrix() { m_matrixStack.push_back({m_matrix, m_alpha}); }
    void popMatrix();
    [[nodiscard]] const IGMatrix& matrix() const { return m_matrix; }
    void setMatrix(const IGMatrix& matrix) { m_matrix = matrix; }
    // These act in local coordinates. Angles are degrees, clockwise on the screen.
    void translate(float x, float y, float z = 0);
    void rotate(float degrees);
    void rotate3(float aroundX, float aroundY, float aroundZ);
    void scale(float sx, float sy, float sz = 1);
    [[nodiscard]] IGVector3 transformPoint(IGVector3 point) const { return m_matrix.map(point); }
    [[nodiscard]] QuadPoints screenCorners(IGVector3 position, float w, float h) const;

    [[nodiscard]] float alpha() const { return m_alpha; }
    void setAlpha(float alpha) { m_alpha = alpha; }
    [[nodiscard]] Tint tint() const { return m_tint; }
    void setTint(Tint tint) { m_tint = tint; }
    [[nodiscard]] AlphaMode alphaMode() const { return m_alphaMode; }
    /// `Inherit`, like any value without a name, keeps the mode.
    void setAlphaMode(AlphaMode mode);
    void pushAlphaMode() { m_alphaModeStack.push_back(m_alphaMode); }
    void popAlphaMode();
    [[nodiscard]] CullMode cullMode() const { return m_cullMode; }
    /// Saves the culling and changes it.
    void pushCullMode(CullMode mode);
    void popCullMode();

    /// Limits drawing to a part of the screen, within the present limit.
    void pushClip(int x, int y, int w, int h);
    void popClip();
    [[nodiscard]] GRect clip() const { return m_clip; }
    /// What is drawn between these two goes through the effect.
    void beginEffect(const IGRenderEffectAmbientWithLight& effect);
    void endEffect();

    /// The colour of text.
    void setColor(IGColor color) { m_textColor = color; }
    [[nodiscard]] IGColor textColor() const { return m_textColor; }
    /// The colour of `drawStateRect` and `fillTriangle`.
    void setRGB(IGColor color) { m_fillColor = color.withAlpha(255); }
    /// The colour of `drawRectFrame` and `drawLine3D`.
    void setHighlight(IGColor color) { m_lineColor = color.withAlpha(255); }

    /// Draws `source` at its own size, with its top left corner at `position`.
    void drawImage(TextureRef texture, GRect source, IGVector3 position, const CornerColors& colors = {});
    void drawImage(TextureRef texture, GRect source, const QuadPoints& points, const CornerColors& colors = {});
    /// The mesh knows its places in a part of the texture, of which both sides are 1.
    void drawImage(int texture, const IGMesh& mesh, int first, int count, GRectf part = {0, 0, 1, 1});
    /// In exactly these colours.
    void drawRect(float x, float y, float w, float h, const CornerColors& colors);
    /// In these colours, under the opacity.
    void drawColorRect(float x, float y, float w, float h, const CornerColors& colors);
    /// In the fill colour, under the tint and the opacity.
    void drawStateRect(float x, float y, float w, float h);
    void fillTriangle(float x1, float y1, float x2, float y2, float x3, float y3);
    void drawRectFrame(float x, float y, float w, float h);
    void drawLine3D(float x1, float y1, float z1, float x2, float y2, float z2);

    // Text is UTF-8. Without a font manager nothing is drawn.
    void setFont(int number);
    /// The height of the capitals.
    void setFontSize(int size);
    void addTextEffect(const IGTextEffectBorder& effect);
    void clearTextEffects();
    /// `y` is the middle of the capitals.
    void drawText(std::string_view text, float x, float y);
    /// As it is drawn.
    [[nodiscard]] float textWidth(std::string_view text);

    [[nodiscard]] int longestTextureSide() const { return m_device.longestTextureSide(); }
    /// The texture's number, or `kNoTexture` after logging why not. `fid` is the file that the pixels came from.
    [[nodiscard]] int createTexture(TextureFormat format, const Bitmap& pixels, int fid = -1,
                                    Mipmaps mipmaps = Mipmaps::On);
    /// Copies an area of RGBA `pixels` to the same place of the texture. Quads still waiting show the new pixels.
    void updateTexture(int index, const Bitmap& pixels, GRect area);
    void releaseTexture(int index);

    /// What was drawn between these two is all in the frame, for `readPixels`.
    void beginCapture();
    void endCapture();
    /// The frame as opaque RGBA.
    [[nodiscard]] Bitmap readPixels();

private:
    struct Placement {
        IGMatrix matrix;
        float alpha;
    };
    /// Most textures are never shrunk and need no mipmaps. One that is shrunk a little gets them after that frame, so
    /// that a game's first picture does not wait for its small letters.
    enum class MipmapState { None, Wanted, Made, Outdated };
    struct Texture {
        RenderDevice::TextureName name = 0;
        int fid = -1;
        int width = 0;
        int height = 0;
        Mipmaps mipmaps = Mipmaps::Off;
        MipmapState mipmapState = MipmapState::None;
    };

    [[nodiscard]] bool hasTexture(int index) const;
    [[nodiscard]] bool isDrawable() const;
    [[nodiscard]] bool isOffscreen(const QuadPoints& corners) const;
    void addImageQuad(TextureRef texture, GRect source, const QuadPoints& corners, const CornerColors& colors);
    void addQuad(const QuadPoints& corners, IGVector2 uvMin, IGVector2 uvMax, const CornerColors& colors);
    /// Whether a batch that is shrunk so far is drawn with mipmaps.
    [[nodiscard]] Mipmaps mipmapsFor(Texture& texture, float shrinkage);
    void makeMipmaps(Texture& texture);
    /// Starts a new batch unless the present one has this texture and blending. True when the texture changed.
    bool selectBatch(int texture);
    /// Room for the corners of a shape, which `order` joins into triangles.
    template <std::size_t kIndices>
    [[nodiscard]] Vertex* addShape(std::size_t corners, const std::array<std::uint16_t, kIndices>& order);
    void drawPrimitive(RenderDevice::Primitive kind, std::span<IGVector3> points, IGColor color);
    void applyCullMode(CullMode mode);
    void traceImage(int texture, bool switched, GRect source) const;
    void traceMesh(int texture) const;

    RenderDevice& m_device;
    IGFontManager* m_fonts = nullptr;
    FileNames m_traceNames;
    int m_screenWidth = 0;
    int m_screenHeight = 0;
    int m_frameCount = 0;
    RenderStatistics m_statistics;

    IGMatrix m_matrix;
    float m_alpha = 1;
    Tint m_tint;
    AlphaMode m_alphaMode = AlphaMode::Normal;
    CullMode m_cullMode = CullMode::None;
    GRect m_clip{0, 0, 1024, 1024};
    std::vector<Placement> m_matrixStack;
    std::vector<AlphaMode> m_alphaModeStack;
    std::vector<CullMode> m_cullModeStack;
    std::vector<GRect> m_clipStack;
    IGColor m_clearColor = kBlack;
    IGColor m_textColor = kBlack;
    IGColor m_fillColor = kBlack;
    IGColor m_lineColor = kBlack;

    std::vector<Texture> m_textures;
    std::vector<Vertex> m_vertices;
    std::vector<std::uint16_t> m_indices;
    std::size_t m_batchVertices = 0;
    std::size_t m_batchIndices = 0;
    int m_batchTexture = kNoTexture;
    /// The most texels that a pixel steps over anywhere in the batch, squared.
    float m_batchShrinkage = 0;
    AlphaMode m_appliedAlphaMode = AlphaMode::Normal;
};

} // namespace tessarine::viewer
