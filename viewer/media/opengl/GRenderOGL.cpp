/*
 * Draws textured triangles and plain shapes with the fixed functions of OpenGL, and with a shader
 * program while an effect is set. A device comes from `create` and needs `init`, which sets the
 * projection and the vertex arrays, before it draws. RGBA pixels are multiplied by their opacity
 * on upload, and the blend factors rely on that. Compressed pixels are not, so binding a texture
 * also decides how it is blended and whether the vertex colours are multiplied.
 */
#include "viewer/media/opengl/GRenderOGL.h"

#include "viewer/base/Log.h"

#include <algorithm>
#include <map>
#include <utility>

namespace tessarine::viewer {
namespace {

// `init` passes it as the near and far limit, so a z between -1000 and 1000 is in view.
constexpr double kDepthRange = 1000;
/// As many as the room between the frames of a page allows.
constexpr int kMipmaps = 2;

/// Takes all pending errors and describes the first; empty when there was none.
std::string checkForGLErrors() {
    static const std::map<GLenum, std::string> names{
        {GL_INVALID_ENUM, "GL_INVALID_ENUM"},           {GL_INVALID_VALUE, "GL_INVALID_VALUE"},
        {GL_INVALID_OPERATION, "GL_INVALID_OPERATION"}, {GL_STACK_OVERFLOW, "GL_STACK_OVERFLOW"},
        {GL_STACK_UNDERFLOW, "GL_STACK_UNDERFLOW"},     {GL_OUT_OF_MEMORY, "GL_OUT_OF_MEMORY"}};
    const GLenum first = glGetError();
    if (first == GL_NO_ERROR)
        return {};
    // Bounded, since a lost context may report errors for ever.
    for (std::size_t i = 0; i < names.size() && glGetError() != GL_NO_ERROR; ++i) {
    }
    return "checkForGLErrors> " + (names.contains(first) ? names.at(first) : formatText("GL_ERROR = %u", first));
}

// glGetString gives null on an error, and a string must not be built from that.
std::string glVersion() {
    const GLubyte* text = glGetString(GL_VERSION);
    return text ? reinterpret_cast<const char*>(text) : "";
}

void setEnabled(GLenum capability, bool enabled) {
    enabled ? glEnable(capability) : glDisable(capability);
}

float fraction(std::uint8_t channel) {
    return channel / 255.0F;
}

// Adding 127 rounds to the nearest value: a channel of 200 at opacity 128 gives (25600 + 127) /
// 255 = 100. Full opacity leaves the colour as it is.
IGColor timesAlpha(IGColor color) {
    const auto times = [&](int channel) { return static_cast<std::uint8_t>((channel * color.a + 127) / 255); };
    return {times(color.r), times(color.g), times(color.b), color.a};
}

/// The area of an RGBA bitmap. Smooth filtering mixes the colours of neighbours, and a clear one then adds nothing.
Bitmap timesAlpha(const Bitmap& pixels, GRect area) {
    Bitmap result(area.w, area.h);
    std::uint8_t* to = result.data.data();
    for (int y = 0; y < area.h; ++y) {
        // Each source row is looked up anew, since the area may be narrower than the bitmap, while
        // the target is filled without gaps.
        const std::uint8_t* from = pixels.pixel(area.x, area.y + y);
        for (int x = 0; x < area.w; ++x, from += Bitmap::kRgba, to += Bitmap::kRgba) {
            const IGColor color = timesAlpha({from[0], from[1], from[2], from[Bitmap::kAlpha]});
            to[0] = color.r;
            to[1] = color.g;
            to[2] = color.b;
            to[Bitmap::kAlpha] = color.a;
        }
    }
    return result;
}

/// The other two ways of blending leave the opacity of what is drawn aside.
bool usesAlpha(AlphaMode mode) {
    return mode != AlphaMode::Darken && mode != AlphaMode::Replace;
}

// OpenGL only keeps the addresses given here and reads them in the draw call that follows, so
// `vertices` and `colors` must stay alive and unchanged until then. There must be at least one
// vertex.
void useVertices(std::span<const Vertex> vertices, std::vector<IGColor>& colors, bool colorsTimesAlpha) {
    glVertexPointer(3, GL_FLOAT, sizeof(Vertex), &vertices.front().position);
    glTexCoordPointer(2, GL_FLOAT, sizeof(Vertex), &vertices.front().texCoord);
    // Most batches have one colour, which is drawn faster when it is not given for each corner.
    const IGColor color = vertices.front().color;
    if (std::ranges::all_of(
            vertices, [&](IGColor each) { return each == color; }, &Vertex::color)) {
        const float factor = colorsTimesAlpha ? fraction(color.a) : 1;
        glDisableClientState(GL_COLOR_ARRAY);
        glColor4f(fraction(color.r) * factor, fraction(color.g) * factor, fraction(color.b) * factor,
                  fraction(color.a));
        return;
    }
    // Clearing keeps the memory, so later batches can reuse it.
    colors.clear();
    for (const Vertex& vertex : vertices)
        colors.push_back(colorsTimesAlpha ? timesAlpha(vertex.color) : vertex.color);
    glEnableClientState(GL_COLOR_ARRAY);
    glColorPointer(4, GL_UNSIGNED_BYTE, sizeof(IGColor), colors.data());
}

} // namespace

Result<std::unique_ptr<GRenderOGL>> GRenderOGL::create(const GLEntryPoints::Loader& loader,
                                                       std::function<void()> swapBuffers, DataFolders folders) {
    // The constructor is private, out of reach for std::make_unique.
    std::unique_ptr<GRenderOGL> device(new GRenderOGL);
    // The context must be current by now, since both the functions and the version are asked of
    // it.
    if (!device->m_gl.load(loader) || toInt(glVersion()) < 2)
        return Failure{"The game requires OpenGL v2.0 or above"};
    device->m_swapBuffers = std::move(swapBuffers);
    device->m_folders = std::move(folders);
    return device;
}

GRenderOGL::~GRenderOGL() {
    if (m_white)
        deleteTexture(m_white);
}

std::string GRenderOGL::report() {
    std::string text = "\n------------------------------------------------------------\n\nGL parameters:\n";
    // glGetIntegerv writes as many numbers as the parameter has, without knowing the size of the
    // buffer. `count` must therefore match, as the 4 for the scissor box does.
    const auto add = [&](const char* label, GLenum name, std::size_t count = 1) {
        std::vector<GLint> values(count);
        glGetIntegerv(name, values.data());
        text += formatText("   %-23s = %s\n", label, joinInts(values, ",").c_str());
    };
    add("GL_MAX_LIGHTS", GL_MAX_LIGHTS);
    add("GL_MAX_TEXTURE_SIZE", GL_MAX_TEXTURE_SIZE);
    add("GL_DOUBLEBUFFER", GL_DOUBLEBUFFER);
    add("GL_AUX_BUFFERS", GL_AUX_BUFFERS);
    add("GL_STEREO", GL_STEREO);
    text += "\n";
    add("GL_DEPTH_TEST", GL_DEPTH_TEST);
    add("GL_ALPHA_TEST", GL_ALPHA_TEST);
    add("GL_STENCIL_TEST", GL_STENCIL_TEST);
    add("GL_SCISSOR_TEST", GL_SCISSOR_TEST);
    add("GL_SCISSOR_BOX", GL_SCISSOR_BOX, 4);
    return text + "\n============================================================\n\n";
}

void GRenderOGL::init(int width, int height) {
    m_width = width;
    m_height = height;
    const std::string version = glVersion();
    // The minor version follows the first point. Without a point, npos + 1 wraps to 0 and the
    // whole text is read again.
    logMessage("\nGRenderOGL::init (%dx%d) OpenGL version %d.%d", width, height, toInt(version),
               toInt(version.substr(version.find('.') + 1)));
    glViewport(0, 0, width, height);
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    // Bottom is `height` and top is 0, so coordinates are pixels that start at the top left corner
    // with y growing downwards.
    glOrtho(0, width, height, 0, -kDepthRange, kDepthRange);
    glMatrixMode(GL_MODELVIEW);
    glLoadIdentity();
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_TEXTURE_COORD_ARRAY);
    if (const std::string error = checkForGLErrors(); !error.empty())
        logMessage("GRenderOGL::init GL error %s", error.c_str());
}

// glClear obeys the scissor test, so a scissor area that is still set limits what is cleared.
void GRenderOGL::clear(IGColor color) {
    glClearColor(fraction(color.r), fraction(color.g), fraction(color.b), 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void GRenderOGL::present() {
    m_swapBuffers();
}

Bitmap GRenderOGL::readPixels() {
    Bitmap frame(m_width, m_height);
    glReadPixels(0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, frame.data.data());
    // OpenGL delivers the bottom row first, so rows are swapped around the middle. Of 5 rows, 0
    // changes with 4 and 1 with 3, while 2 stays.
    for (int y = 0; y < m_height / 2; ++y)
        std::swap_ranges(frame.pixel(0, y), frame.pixel(0, y + 1), frame.pixel(0, m_height - 1 - y));
    // Blending leaves its own opacity in the frame buffer, which would make parts of the picture
    // see-through.
    for (std::size_t i = Bitmap::kAlpha; i < frame.data.size(); i += Bitmap::kRgba)
        frame.data[i] = 255;
    return frame;
}

void GRenderOGL::setAlphaMode(AlphaMode mode) {
    m_alphaMode = mode;
    applyBlending();
}

// Darken scales what is there by one minus the drawn colour: white gives black, and black changes
// nothing. In the other modes the source factor is GL_ONE, because the colours are already
// multiplied by their opacity; for compressed textures GL_SRC_ALPHA does that multiplication while
// drawing. The factors are set for Replace too, but have no effect while blending is off.
void GRenderOGL::applyBlending() const {
    setEnabled(GL_BLEND, m_alphaMode != AlphaMode::Replace);
    if (m_alphaMode == AlphaMode::Darken)
        glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_COLOR);
    else
        glBlendFunc(m_usesCompressed ? GL_SRC_ALPHA : GL_ONE,
                    m_alphaMode == AlphaMode::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

void GRenderOGL::setCullMode(CullMode mode) {
    setEnabled(GL_CULL_FACE, mode != CullMode::None);
    glCullFace(mode == CullMode::Front ? GL_FRONT : GL_BACK);
}

void GRenderOGL::setScissor(std::optional<GRect> area) {
    setEnabled(GL_SCISSOR_TEST, area.has_value());
    // OpenGL counts from the bottom edge: at a height of 600, an area with y 100 and h 50 starts
    // at 450.
    if (area)
        glScissor(area->x, m_height - area->y - area->h, area->w, area->h);
}

// The values are copied into the program here, so a later change to `effect` shows only after
// another call. Null returns to the fixed functions.
void GRenderOGL::setEffect(const IGRenderEffectAmbientWithLight* effect) {
    m_effectActive = effect != nullptr;
    if (!effect) {
        m_gl.useProgram(0);
        return;
    }
    // The program and the white texture are made once, at the first effect, and kept for later
    // ones.
    if (!m_ambientWithLight) {
        m_ambientWithLight.emplace(m_gl, m_folders, "ambientWithLight");
        Bitmap white(1, 1);
        std::ranges::fill(white.data, 255);
        m_white = createTexture(TextureFormat::Rgba, white).valueOr(0);
    }
    const ShaderProgram& program = *m_ambientWithLight;
    // Uniforms go to the program in use, so this has to come before they are set.
    program.use();
    // Sends four numbers of each equation under joined names, in the order KR, KG, KB, B; the
    // first of red goes to `lineEqRedKR`. Each equation must hold at least four.
    for (const auto& [name, equation] :
         {std::pair{"lineEqRed", effect->red}, {"lineEqGreen", effect->green}, {"lineEqBlue", effect->blue}}) {
        const float* value = equation.data();
        for (const std::string term : {"KR", "KG", "KB", "B"})
            program.setUniform(name + term, *value++);
    }
    program.setUniform("lightScrPosX", effect->light.x);
    // Flipped to count from the bottom, as OpenGL window coordinates do: y 100 at a height of 600
    // becomes 500.
    program.setUniform("lightScrPosY", static_cast<float>(m_height) - effect->light.y);
    program.setUniform("lightRadius", effect->lightRadius);
    program.setUniform("lightBorder", effect->lightBorder);
}

int GRenderOGL::longestTextureSide() const {
    GLint side = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
    // `side` stays 0 if the query fails, and the limit of the base class is then the answer.
    return std::max<int>(side, RenderDevice::longestTextureSide());
}

Result<RenderDevice::TextureName> GRenderOGL::createTexture(TextureFormat format, const Bitmap& pixels) {
    // Drops errors left by earlier calls, which would otherwise count as a failure of this one.
    checkForGLErrors();
    GLuint name = 0;
    glGenTextures(1, &name);
    if (const std::string error = checkForGLErrors(); !error.empty())
        return Failure{"GRenderOGL::createTexture error glGenTextures: " + error + ";"};

    glBindTexture(GL_TEXTURE_2D, name);
    // The default filter expects mipmaps, and a texture without them would be incomplete and not
    // be sampled.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // The default alignment of 4 would misread RGB rows whose length is no multiple of it, such as
    // 15 bytes for 5 pixels.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (format == TextureFormat::Dxt5) {
        m_gl.compressedTexImage2D(GL_TEXTURE_2D, 0, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, pixels.width, pixels.height, 0,
                                  static_cast<GLsizei>(pixels.data.size()), pixels.data.data());
        // Compressed blocks cannot be multiplied by opacity here, so the name is remembered and
        // `useTexture` picks other blend factors for it.
        m_compressed.insert(name);
    } else if (pixels.bytesPerPixel == Bitmap::kRgb) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, pixels.width, pixels.height, 0, GL_RGB, GL_UNSIGNED_BYTE,
                     pixels.data.data());
    } else {
        // The multiplied copy lives until the end of this statement, which is long enough, since
        // OpenGL copies the pixels during the call.
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, pixels.width, pixels.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     timesAlpha(pixels, {0, 0, pixels.width, pixels.height}).data.data());
    }
    if (!checkForGLErrors().empty()) {
        deleteTexture(name);
        return Failure{formatText("GRenderOGL::createTexture error: format %d, (w,h)=(%d,%d);",
                                  static_cast<int>(format), pixels.width, pixels.height)};
    }
    return name;
}

// `pixels` is the whole RGBA bitmap and `area` is a part of it, at the same position in the
// texture. The multiplied copy holds just that part, so its rows follow each other directly.
void GRenderOGL::updateTexture(TextureName texture, const Bitmap& pixels, GRect area) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.w, area.h, GL_RGBA, GL_UNSIGNED_BYTE,
                    timesAlpha(pixels, area).data.data());
}

void GRenderOGL::createMipmaps(TextureName texture) {
    glBindTexture(GL_TEXTURE_2D, texture);
    // Has to precede the generation, which stops at this level: a side of 1024 gets 512 and 256
    // and nothing smaller.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, kMipmaps);
    m_gl.generateMipmap(GL_TEXTURE_2D);
}

void GRenderOGL::deleteTexture(TextureName texture) {
    glDeleteTextures(1, &texture);
    // OpenGL may hand out the same name again, and a leftover entry would make a later RGBA
    // texture blend as a compressed one.
    m_compressed.erase(texture);
}

void GRenderOGL::useTexture(TextureName texture) {
    // The exchange stores the new kind before `applyBlending` reads it, and the factors are set
    // again only when the kind changes. Texture 0 is not in the set and counts as uncompressed.
    if (const bool compressed = m_compressed.contains(texture);
        std::exchange(m_usesCompressed, compressed) != compressed)
        applyBlending();
    // This switch matters to the fixed functions only. A shader samples whatever is bound, which
    // is why the white texture is bound while texturing is off.
    setEnabled(GL_TEXTURE_2D, texture != 0);
    glBindTexture(GL_TEXTURE_2D, texture == 0 && m_effectActive ? m_white : texture);
}

void GRenderOGL::drawTriangles(TextureName texture, Mipmaps mipmaps, std::span<const Vertex> vertices,
                               std::span<const std::uint16_t> indices) {
    // Comes first, since the filter below applies to the bound texture and the colours depend on
    // `m_usesCompressed`.
    useTexture(texture);
    // The filter is stored in the texture, so it is set for each draw. With mipmaps on,
    // `createMipmaps` must have run for this texture.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps == Mipmaps::On ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    useVertices(vertices, m_colors, usesAlpha(m_alphaMode) && !m_usesCompressed);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_SHORT, indices.data());
}

// Shapes are drawn solid, whatever the opacity of `color`. `points` must not be empty, and
// triangles take three points each, as there are no indices.
void GRenderOGL::drawPrimitive(Primitive kind, std::span<const IGVector3> points, IGColor color) {
    // A line runs through the middle of the pixels that its coordinates name.
    const float shift = kind == Primitive::LineLoop ? 0.5F : 0;
    std::vector<Vertex> vertices;
    for (const IGVector3& point : points)
        vertices.push_back({point + IGVector3{shift, shift}, {}, color.withAlpha(255)});
    useTexture(0);
    // Blended like a rectangle, since a software driver compiles a program for each way of drawing.
    const AlphaMode mode = m_alphaMode;
    setAlphaMode(AlphaMode::Normal);
    useVertices(vertices, m_colors, true);
    glDrawArrays(kind == Primitive::LineLoop ? GL_LINE_LOOP : GL_TRIANGLES, 0, static_cast<GLsizei>(vertices.size()));
    setAlphaMode(mode);
}

} // namespace tessarine::viewer
