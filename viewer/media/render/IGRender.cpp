/*
 * Turns images, meshes, rectangles and text into triangles that gather in one vertex and one index
 * buffer until flush hands them to the device. A draw call maps its corners through the current
 * matrix, picks the batch with selectBatch and appends with addShape. Transform, tint and opacity
 * are worked into the vertices, so changing them never ends a batch. Texture, blending, clip,
 * culling and effect belong to the whole batch, so waiting triangles are flushed before the device
 * learns of a change. Lines and single triangles bypass the buffers and flush first to keep the
 * drawing order.
 */
#include "viewer/media/render/IGRender.h"

#include "viewer/base/Log.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/IGFontManager.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace tessarine::viewer {
namespace {

constexpr std::array<std::uint16_t, 3> kTriangle{0, 1, 2};
constexpr std::array<std::uint16_t, 6> kQuad{0, 1, 2, 0, 2, 3};
// 4092 is a multiple of both 3 and 6, and fits 16-bit indices. It also sizes the vertex buffer,
// since a quad adds 4 vertices for 6 indices and a triangle 3 for 3, so vertices never outnumber
// indices.
constexpr std::size_t kMaxBatchIndices = 682 * kQuad.size();
constexpr float kLeastVisibleAlpha = 0.02F;
constexpr float kLeastVisibleArea = 0.0001F;
constexpr float kLetterWidthWithoutFonts = 10;
/// Squared texel steps. Rounding must not make a turned sprite of full size count as shrunk.
constexpr float kFullSize = 1.0001F;
// Squared like kFullSize: two texels per pixel give 4.
constexpr float kHalfSize = 4;

// Cuts off the fraction and saturates, so a tint above 1 cannot wrap around: 200 * 1.5 = 300
// becomes 255. Negative values and NaN fail the comparison and give 0.
std::uint8_t toByte(float value) {
    return value > 0 ? static_cast<std::uint8_t>(std::min(value, 255.0F)) : 0;
}

IGColor shaded(IGColor color, Tint tint, float alpha) {
    return {toByte(color.r * tint.r), toByte(color.g * tint.g), toByte(color.b * tint.b), toByte(color.a * alpha)};
}

CornerColors shaded(const CornerColors& colors, Tint tint, float alpha) {
    if (alpha == 1 && tint == Tint{})
        return colors;
    // One colour in all corners is the same result four times, so it is worked out once.
    if (colors == CornerColors(colors.topLeft))
        return shaded(colors.topLeft, tint, alpha);
    return {shaded(colors.topLeft, tint, alpha), shaded(colors.topRight, tint, alpha),
            shaded(colors.bottomRight, tint, alpha), shaded(colors.bottomLeft, tint, alpha)};
}

// The result stays inside `limit`, whose sides must not be negative. With x from -10, length 30
// and a limit of 0 to 40, x becomes 0 and the end 20, so the width is 20. Areas that do not meet,
// or have a negative length, get a length of 0.
GRect intersected(GRect area, GRect limit) {
    const auto end = [](int start, int length, int low, int high) {
        // The sum is taken in 64 bits because start plus length may exceed an int.
        return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{start} + length, low, high));
    };
    const int x = std::clamp(area.x, limit.x, limit.x + limit.w);
    const int y = std::clamp(area.y, limit.y, limit.y + limit.h);
    return {x, y, end(area.x, area.w, x, limit.x + limit.w) - x, end(area.y, area.h, y, limit.y + limit.h) - y};
}

/// How many texels a pixel steps over in half of a quad, squared: `down` crosses `height` texels, `along` `width`.
float texelStep(IGVector3 down, float height, IGVector3 along, float width) {
    // Inverts the mapping from texels to pixels, with `area` as its determinant; squaring it makes
    // mirrored quads count alike. For 100 by 100 texels on 50 by 50 pixels, `area` is -2500, both
    // steps are 25,000,000, and the result is 4, which is kHalfSize.
    const float area = down.x * along.y - down.y * along.x;
    const float stepX = GVec2f{down.x * width, along.x * height}.lengthSquared();
    const float stepY = GVec2f{down.y * width, along.y * height}.lengthSquared();
    return std::max(stepX, stepY) / (area * area);
}

float texelStep(const QuadPoints& corners, float width, float height) {
    const auto& [topLeft, bottomLeft, bottomRight, topRight] = corners;
    // The halves are split along the same diagonal as in kQuad. They differ when the corners form
    // no parallelogram, and the more shrunken one decides.
    return std::max(texelStep(bottomLeft - topLeft, height, bottomRight - bottomLeft, width),
                    texelStep(bottomRight - topRight, height, topRight - topLeft, width));
}

// Callers pass the present value as `fallback`, which is what makes popping an empty stack
// harmless. The top is copied because pop_back ends its life.
template <typename T>
T popped(std::vector<T>& stack, const T& fallback) {
    if (stack.empty())
        return fallback;
    T top = stack.back();
    stack.pop_back();
    return top;
}

} // namespace

IGRender::IGRender(RenderDevice& device)
    : m_device(device), m_vertices(kMaxBatchIndices), m_indices(kMaxBatchIndices) {}

// Released slots have the name 0 and are passed over. The device is still called here, so it must
// outlive the renderer.
IGRender::~IGRender() {
    for (const Texture& texture : m_textures) {
        if (texture.name)
            m_device.deleteTexture(texture.name);
    }
}

void IGRender::init(int width, int height) {
    flush();
    m_screenWidth = std::max(width, 0);
    m_screenHeight = std::max(height, 0);
    m_clip = {0, 0, m_screenWidth, m_screenHeight};
    m_matrix = {};
    m_device.init(m_screenWidth, m_screenHeight);
    // selectBatch only reports changes from m_appliedAlphaMode, so the device has to hold that
    // mode again once its init is done.
    m_device.setAlphaMode(m_appliedAlphaMode);
}

void IGRender::clear() {
    flush();
    m_device.clear(m_clearColor);
}

void IGRender::startFrame() {
    if (m_traceNames)
        logMessage("\nGRender::startFrame ");
    ++m_frameCount;
    clear();
}

// The flush comes first so that the last batch counts in this frame's figures, and the maxima are
// taken before the exchanges set the counters to 0.
void IGRender::endFrame() {
    flush();
    m_statistics.maxQuads = std::max(m_statistics.maxQuads, m_statistics.quads);
    m_statistics.maxDrawCalls = std::max(m_statistics.maxDrawCalls, m_statistics.drawCalls);
    m_statistics.lastQuads = std::exchange(m_statistics.quads, 0);
    m_statistics.lastDrawCalls = std::exchange(m_statistics.drawCalls, 0);
    m_device.present();
    // Runs after present, so the work does not delay the picture just finished. Later frames then
    // find the mipmaps made.
    for (Texture& texture : m_textures) {
        if (texture.mipmapState == MipmapState::Wanted)
            makeMipmaps(texture);
    }
}

void IGRender::flush() {
    if (m_batchVertices == 0)
        return;
    // Waiting quads may use letters whose pixels are not in the texture yet. The batch is still
    // marked as full here, so this call must not lead back into flush.
    if (m_fonts)
        m_fonts->uploadAtlases();
    // Stands in when the batch has no live texture: its name 0 draws untextured, and its mipmaps
    // are off.
    Texture none;
    Texture& texture = hasTexture(m_batchTexture) ? m_textures[m_batchTexture] : none;
    // The exchange starts the next batch with no shrinkage, as those below do for the counts.
    const Mipmaps mipmaps = mipmapsFor(texture, std::exchange(m_batchShrinkage, 0.0F));
    m_device.drawTriangles(texture.name, mipmaps, {m_vertices.data(), std::exchange(m_batchVertices, 0)},
                           {m_indices.data(), std::exchange(m_batchIndices, 0)});
    ++m_statistics.drawCalls;
}

// Shrinkage is squared. A sprite at 80% gives 1 / 0.64, about 1.56: it is drawn without mipmaps
// now and only marked as Wanted. At 40% it gives 6.25, and the mipmaps are made at once.
Mipmaps IGRender::mipmapsFor(Texture& texture, float shrinkage) {
    if (texture.mipmaps == Mipmaps::Off || shrinkage <= kFullSize)
        return Mipmaps::Off;
    const bool hadNone = texture.mipmapState == MipmapState::None || texture.mipmapState == MipmapState::Wanted;
    if (hadNone && shrinkage < kHalfSize) {
        texture.mipmapState = MipmapState::Wanted;
        return Mipmaps::Off;
    }
    // Outdated mipmaps are made again however small the shrinkage, since they would show the old
    // pixels.
    if (texture.mipmapState != MipmapState::Made)
        makeMipmaps(texture);
    return Mipmaps::On;
}

void IGRender::makeMipmaps(Texture& texture) {
    m_device.createMipmaps(texture.name);
    texture.mipmapState = MipmapState::Made;
}

void IGRender::popMatrix() {
    const Placement placement = popped(m_matrixStack, {m_matrix, m_alpha});
    m_matrix = placement.matrix;
    m_alpha = placement.alpha;
}

// Elements 9 to 11 hold the origin. Mapping the offset applies the turns and scales made so far:
// after a scale of 2, moving by 10 shifts the origin by 20 pixels.
void IGRender::translate(float x, float y, float z) {
    const IGVector3 origin = m_matrix.map({x, y, z});
    m_matrix.m[9] = origin.x;
    m_matrix.m[10] = origin.y;
    m_matrix.m[11] = origin.z;
}

void IGRender::rotate(float degrees) {
    if (degrees == 0)
        return;
    // Thousands of sprites turn in a frame, and each moves only the images of the x and y axes.
    const float sine = std::sin(degrees * kRadiansPerDegree);
    const float cosine = std::cos(degrees * kRadiansPerDegree);
    float* const x = m_matrix.m.data();
    float* const y = x + 3;
    // `before` keeps the old x, which the new y needs too. At 90 degrees the x axis takes the
    // place of y, and y that of x reversed, which is clockwise because y points down.
    for (int i = 0; i < 3; ++i) {
        const float before = x[i];
        x[i] = cosine * before + sine * y[i];
        y[i] = cosine * y[i] - sine * before;
    }
}

// Each turn goes in on the local side of the matrix, so a point is turned around z first, then y,
// then x. Changing the order of these steps changes the result.
void IGRender::rotate3(float aroundX, float aroundY, float aroundZ) {
    if (aroundX != 0)
        m_matrix = IGMatrix::rotationX(-aroundX * kRadiansPerDegree) * m_matrix;
    if (aroundY != 0)
        m_matrix = IGMatrix::rotationY(-aroundY * kRadiansPerDegree) * m_matrix;
    rotate(aroundZ);
}

void IGRender::scale(float sx, float sy, float sz) {
    // Depth is left alone, so that a large model stays between the near and the far plane.
    float* row = m_matrix.m.data();
    // The three rows are the images of the x, y and z axes. The origin comes after them and is not
    // reached, so scaling keeps the position.
    for (const float factor : {sx, sy, sz}) {
        row[0] *= factor;
        row[1] *= factor;
        row += 3;
    }
}

// Only noted here; selectBatch tells the device at the next draw, so a mode set and restored with
// no drawing between costs no batch. The range check relies on Normal and Replace being the ends
// of the named modes.
void IGRender::setAlphaMode(AlphaMode mode) {
    if (mode >= AlphaMode::Normal && mode <= AlphaMode::Replace)
        m_alphaMode = mode;
}

void IGRender::popAlphaMode() {
    m_alphaMode = popped(m_alphaModeStack, m_alphaMode);
}

// The old mode is saved even if the new one is refused or the same, so each push needs its pop.
void IGRender::pushCullMode(CullMode mode) {
    m_cullModeStack.push_back(m_cullMode);
    applyCullMode(mode);
}

void IGRender::popCullMode() {
    applyCullMode(popped(m_cullModeStack, m_cullMode));
}

void IGRender::applyCullMode(CullMode mode) {
    if (mode == m_cullMode || mode < CullMode::Front || mode > CullMode::None)
        return;
    flush();
    m_cullMode = mode;
    m_device.setCullMode(mode);
}

// Takes screen pixels, untouched by the matrix. The clip can only shrink; if nothing is left of
// it, isDrawable turns images and text away.
void IGRender::pushClip(int x, int y, int w, int h) {
    flush();
    m_clipStack.push_back(m_clip);
    m_clip = intersected({std::max(x, 0), std::max(y, 0), w, h}, m_clip);
    m_device.setScissor(m_clip);
}

void IGRender::popClip() {
    flush();
    m_clip = popped(m_clipStack, m_clip);
    // Looks at the stack after the pop: when the outermost clip is gone, the scissor is switched
    // off altogether.
    m_device.setScissor(m_clipStack.empty() ? std::nullopt : std::optional(m_clip));
}

void IGRender::beginEffect(const IGRenderEffectAmbientWithLight& effect) {
    flush();
    // The device gets only the address, so the effect should stay alive until endEffect.
    m_device.setEffect(&effect);
}

void IGRender::endEffect() {
    flush();
    m_device.setEffect(nullptr);
}

bool IGRender::hasTexture(int index) const {
    return index >= 0 && index < std::ssize(m_textures) && m_textures[index].name != 0;
}

// The determinant is the screen area of a local unit square. A scale of 0.005 both ways gives
// 0.000025 and is dropped, as is a picture seen edge-on; abs lets mirrored ones through.
bool IGRender::isDrawable() const {
    const auto& m = m_matrix.m;
    return m_alpha >= kLeastVisibleAlpha && std::abs(m[0] * m[4] - m[1] * m[3]) >= kLeastVisibleArea && m_clip.w > 0 &&
           m_clip.h > 0;
}

// Tests the box around the corners, so a turned quad just past a screen corner may still be kept.
// That costs a quad but loses nothing visible.
bool IGRender::isOffscreen(const QuadPoints& corners) const {
    const auto [left, right] = std::ranges::minmax(corners, {}, &IGVector3::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &IGVector3::y);
    return right.x < 0 || bottom.y < 0 || left.x > static_cast<float>(m_screenWidth) ||
           top.y > static_cast<float>(m_screenHeight);
}

// The order is top left, bottom left, bottom right, top right. kQuad, texelStep and addQuad depend
// on it.
QuadPoints IGRender::screenCorners(IGVector3 position, float w, float h) const {
    const auto [x, y, z] = position;
    return {m_matrix.map(position), m_matrix.map({x, y + h, z}), m_matrix.map({x + w, y + h, z}),
            m_matrix.map({x + w, y, z})};
}

void IGRender::drawImage(TextureRef texture, GRect source, IGVector3 position, const CornerColors& colors) {
    addImageQuad(texture, source, screenCorners(position, static_cast<float>(source.w), static_cast<float>(source.h)),
                 colors);
}

void IGRender::drawImage(TextureRef texture, GRect source, const QuadPoints& points, const CornerColors& colors) {
    QuadPoints corners;
    std::ranges::transform(points, corners.begin(), [this](IGVector3 point) { return m_matrix.map(point); });
    addImageQuad(texture, source, corners, colors);
}

void IGRender::addImageQuad(TextureRef texture, GRect source, const QuadPoints& corners, const CornerColors& colors) {
    // Refused before selectBatch, so that an invisible image does not break up the batch.
    if (!isDrawable() || !hasTexture(texture.index))
        return;
    const bool switched = selectBatch(texture.index);
    if (m_traceNames)
        traceImage(texture.index, switched, source);
    // Turns pixels into a fraction of the texture: 64 of 256 gives 0.25. The lower bound of 1
    // avoids dividing by zero when the reference carries no size.
    const auto part = [](std::int64_t pixels, int whole) {
        return static_cast<float>(pixels) / static_cast<float>(std::max(whole, 1));
    };
    const std::int64_t width = source.w;
    const std::int64_t height = source.h;
    m_statistics.fillArea += static_cast<std::uint64_t>(std::abs(width * height));
    addQuad(corners, {part(source.x, texture.width), part(source.y, texture.height)},
            {part(source.x + width, texture.width), part(source.y + height, texture.height)},
            shaded(colors, m_tint, m_alpha));
    // Must follow addQuad, which may flush a full batch and reset the shrinkage; set earlier, the
    // value would go to the batch before.
    m_batchShrinkage =
        std::max(m_batchShrinkage, texelStep(corners, static_cast<float>(width), static_cast<float>(height)));
}

// `first` and `count` are in vertices, and only whole triangles are drawn: a count of 7 draws 6.
// Vertices without a colour are white, and neither tint nor opacity is applied.
void IGRender::drawImage(int texture, const IGMesh& mesh, int first, int count, GRectf part) {
    if (first < 0 || count < 0 || !hasTexture(texture))
        return;
    if (selectBatch(texture) && m_traceNames)
        traceMesh(texture);
    const std::size_t end =
        std::min({static_cast<std::size_t>(first) + count, mesh.positions.size(), mesh.texCoords.size()});
    for (std::size_t i = first; i + kTriangle.size() <= end;) {
        for (Vertex& vertex : std::span(addShape(kTriangle.size(), kTriangle), kTriangle.size())) {
            const auto [u, v] = mesh.texCoords[i];
            // The mesh's coordinates are scaled into `part`: with x 0.5 and w 0.25, a u of 0.5
            // lands at 0.625.
            vertex = {m_matrix.map(mesh.positions[i]),
                      {part.x + u * part.w, part.y + v * part.h},
                      i < mesh.colors.size() ? mesh.colors[i] : kWhite};
            ++i;
        }
        // The shrinkage of a mesh is not measured, so it counts as the greatest, and a texture
        // that allows mipmaps gets them at once. Set after each triangle because addShape may have
        // flushed.
        m_batchShrinkage = std::numeric_limits<float>::infinity();
    }
}

void IGRender::drawRect(float x, float y, float w, float h, const CornerColors& colors) {
    const QuadPoints corners = screenCorners({x, y, 0}, w, h);
    if (isOffscreen(corners))
        return;
    if (selectBatch(kNoTexture) && m_traceNames)
        logMessage("\nGRender::drawRect switching to default atlas");
    if (m_traceNames)
        logMessage("\nGRender::drawRect x=%f, y=%f, w=%f, h=%f", x, y, w, h);
    addQuad(corners, {0, 0}, {1, 1}, colors);
}

void IGRender::drawColorRect(float x, float y, float w, float h, const CornerColors& colors) {
    drawRect(x, y, w, h, shaded(colors, {}, m_alpha));
}

void IGRender::drawStateRect(float x, float y, float w, float h) {
    drawRect(x, y, w, h, shaded(m_fillColor, m_tint, m_alpha));
}

void IGRender::fillTriangle(float x1, float y1, float x2, float y2, float x3, float y3) {
    IGVector3 points[]{{x1, y1}, {x2, y2}, {x3, y3}};
    drawPrimitive(RenderDevice::Primitive::Triangle, points, m_fillColor);
}

void IGRender::drawRectFrame(float x, float y, float w, float h) {
    IGVector3 points[]{{x, y}, {x + w, y}, {x + w, y + h}, {x, y + h}};
    drawPrimitive(RenderDevice::Primitive::LineLoop, points, m_lineColor);
}

void IGRender::drawLine3D(float x1, float y1, float z1, float x2, float y2, float z2) {
    IGVector3 points[]{{x1, y1, z1}, {x2, y2, z2}};
    // A loop of two points runs there and back along the same line. The tint applies, the opacity
    // does not.
    drawPrimitive(RenderDevice::Primitive::LineLoop, points, shaded(m_lineColor, m_tint, 1));
}

// Overwrites the caller's points with their screen positions.
void IGRender::drawPrimitive(RenderDevice::Primitive kind, std::span<IGVector3> points, IGColor color) {
    flush();
    for (IGVector3& point : points)
        point = m_matrix.map(point);
    m_device.drawPrimitive(kind, points, color);
}

// The flush has to come before each change, because it draws with the texture and blending still
// noted. A change of blending alone returns false.
bool IGRender::selectBatch(int texture) {
    if (m_appliedAlphaMode != m_alphaMode) {
        flush();
        m_appliedAlphaMode = m_alphaMode;
        m_device.setAlphaMode(m_alphaMode);
    }
    if (texture == m_batchTexture)
        return false;
    flush();
    m_batchTexture = texture;
    return true;
}

// Checking the indices is enough, as the vertices never outnumber them. Indices count from the
// start of the batch: with 8 vertices waiting, a quad adds 8, 9, 10, 8, 10, 11. The caller must
// fill all the returned vertices before anything flushes.
template <std::size_t kIndices>
Vertex* IGRender::addShape(std::size_t corners, const std::array<std::uint16_t, kIndices>& order) {
    if (m_batchIndices + kIndices > m_indices.size())
        flush();
    for (const std::uint16_t corner : order)
        m_indices[m_batchIndices++] = static_cast<std::uint16_t>(m_batchVertices + corner);
    return &m_vertices[std::exchange(m_batchVertices, m_batchVertices + corners)];
}

void IGRender::addQuad(const QuadPoints& corners, IGVector2 uvMin, IGVector2 uvMax, const CornerColors& colors) {
    Vertex* vertex = addShape(corners.size(), kQuad);
    vertex[0] = {corners[0], uvMin, colors.topLeft};
    vertex[1] = {corners[1], {uvMin.x, uvMax.y}, colors.bottomLeft};
    vertex[2] = {corners[2], uvMax, colors.bottomRight};
    vertex[3] = {corners[3], {uvMax.x, uvMin.y}, colors.topRight};
    ++m_statistics.quads;
}

void IGRender::setFont(int number) {
    if (m_fonts)
        m_fonts->setFont(number);
}

void IGRender::setFontSize(int size) {
    if (m_fonts)
        m_fonts->setSize(static_cast<float>(size));
}

void IGRender::addTextEffect(const IGTextEffectBorder& effect) {
    if (m_fonts)
        m_fonts->addEffect(effect);
}

void IGRender::clearTextEffects() {
    if (m_fonts)
        m_fonts->clearEffects();
}

void IGRender::drawText(std::string_view text, float x, float y) {
    if (!isDrawable() || !m_fonts)
        return;
    if (m_traceNames) {
        logMessage("\nGRender::drawText str=%s, x=%f, y=%f, blend=%d", toLogCodePage(text).c_str(), x, y,
                   static_cast<int>(m_alphaMode));
    }
    // Restores the transform and opacity, whatever the font manager does to them while drawing.
    pushMatrix();
    m_fonts->drawText(drawnText(text), x, y);
    popMatrix();
}

float IGRender::textWidth(std::string_view text) {
    return m_fonts ? m_fonts->drawnWidth(text) : kLetterWidthWithoutFonts * static_cast<float>(text.size());
}

int IGRender::createTexture(TextureFormat format, const Bitmap& pixels, int fid, Mipmaps mipmaps) {
    const Result<RenderDevice::TextureName> name = m_device.createTexture(format, pixels);
    if (!name) {
        logMessage("%s\n", name.reason().c_str());
        return kNoTexture;
    }
    // Takes the first released slot before growing the list, so a number can come to mean another
    // texture after its release.
    auto slot = std::ranges::find(m_textures, 0U, &Texture::name);
    if (slot == m_textures.end())
        slot = m_textures.emplace(slot);
    *slot = {*name, fid, pixels.width, pixels.height, mipmaps};
    m_statistics.maxLiveTextures = std::max(m_statistics.maxLiveTextures, ++m_statistics.liveTextures);
    return static_cast<int>(slot - m_textures.begin());
}

void IGRender::updateTexture(int index, const Bitmap& pixels, GRect area) {
    if (!hasTexture(index) || pixels.bytesPerPixel != Bitmap::kRgba)
        return;
    Texture& texture = m_textures[index];
    // Keeps the copy inside both the texture and the pixels, as the device requires.
    area = intersected(area, {0, 0, std::min(texture.width, pixels.width), std::min(texture.height, pixels.height)});
    if (area.w <= 0 || area.h <= 0)
        return;
    m_device.updateTexture(texture.name, pixels, area);
    if (texture.mipmapState == MipmapState::Made)
        texture.mipmapState = MipmapState::Outdated;
}

void IGRender::releaseTexture(int index) {
    if (!hasTexture(index))
        return;
    // Waiting quads still need the texture. The batch may keep the number afterwards, since it is
    // empty and flush looks up the name only when drawing.
    if (index == m_batchTexture)
        flush();
    m_device.deleteTexture(std::exchange(m_textures[index], {}).name);
    --m_statistics.liveTextures;
}

void IGRender::beginCapture() {
    pushClip(0, 0, m_screenWidth, m_screenHeight);
}

// popClip flushes, which brings everything drawn so far into the frame.
void IGRender::endCapture() {
    popClip();
}

Bitmap IGRender::readPixels() {
    flush();
    return m_device.readPixels();
}

// Calls m_traceNames unchecked, so callers test it first. It runs after selectBatch, when the
// applied blending is that of this image.
void IGRender::traceImage(int texture, bool switched, GRect source) const {
    const int fid = m_textures[texture].fid;
    const int blend = static_cast<int>(m_appliedAlphaMode);
    const std::optional<std::string> name = m_traceNames(fid);
    if (!name) {
        if (switched)
            logMessage("\nGRender::drawImage switching tmp atlas %d, blend=%d", texture, blend);
        logMessage("\nGRender::drawImage draw atlas tmp atlas %d ", texture);
        return;
    }
    if (switched)
        logMessage("\nGRender::drawImage switching atlas %d fid=%d, name=%s, blend=%d", texture, fid, name->c_str(),
                   blend);
    logMessage("\nGRender::drawImage draw atlas fid=%d, name=%s, tex.x=%d, tex.y=%d, tex.w=%d, tex.h=%d", fid,
               name->c_str(), source.x, source.y, source.w, source.h);
}

void IGRender::traceMesh(int texture) const {
    const int fid = m_textures[texture].fid;
    const int blend = static_cast<int>(m_appliedAlphaMode);
    if (const std::optional<std::string> name = m_traceNames(fid))
        logMessage("\n\nGRender::drawImage switching atlas by model fid=%d, name=%s, blend=%d", fid, name->c_str(),
                   blend);
    else
        logMessage("\n\nGRender::drawImage switching tmp atlas %d, blend=%d", texture, blend);
}

} // namespace tessarine::viewer
