/*
 * Answers questions about clips by id and draws their frames out of atlases. A clip id and a frame
 * number lead through the clip's order list to an image, which names its atlas and its place
 * there. Drawing first asks the residency whether the atlas is in video memory and shows nothing
 * until it is, so loadStep() has to be called repeatedly to bring queued atlases in. Clips from
 * the index and those made by addImage() share one table of ids, and loadDB() ends both.
 */
#include "viewer/media/images/IGResImg.h"

#include "viewer/base/Log.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/images/ImageIndexReader.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {
namespace {

/// Stretches a part of the frame, given as the frame is shown, over four points.
void drawPart(IGRender& render, const ImageFrame& image, GRect part, const QuadPoints& points,
              const CornerColors& colors) {
    const IGRender::TextureRef texture{image.texture->rendererSlot, image.texture->width, image.texture->height};
    const auto plus = [](int start, double offset) { return truncateToInt(start + offset); };
    if (!image.rotated) {
        render.drawImage(texture, {plus(image.tx, part.x), plus(image.ty, part.y), part.w, part.h}, points, colors);
        return;
    }
    // In the atlas the frame's top left corner is at the top right. The quad begins there too, since it is bent along
    // the diagonal from its first point.
    const int right = plus(image.tx + image.ch, -static_cast<double>(part.y));
    // With tx = 10, ch = 40 and a part at y = 5 of height 20, the source starts at column 45 with
    // a width of -20, so it runs left to column 25. Points and colours swap their second and
    // fourth entries to match.
    render.drawImage(texture, {right, plus(image.ty, part.x), -part.h, part.w},
                     QuadPoints{points[0], points[3], points[2], points[1]},
                     {colors.topLeft, colors.bottomLeft, colors.bottomRight, colors.topRight});
}

// px and py are the point of the frame that lies on the given position: with px = 20 the area
// begins 20 to its left. hitTest() adds the same offset to get back to a column.
GRectf areaAt(const ImageFrame& image, int x, int y, int w, int h) {
    return {static_cast<float>(x) - static_cast<float>(image.px), static_cast<float>(y) - static_cast<float>(image.py),
            static_cast<float>(w), static_cast<float>(h)};
}

QuadPoints cornersOf(const GRectf& area) {
    return {{{area.x, area.y}, {area.x, area.bottom()}, {area.right(), area.bottom()}, {area.right(), area.y}}};
}

} // namespace

IGResImg::IGResImg(GRes& res, IGRender& render, const GameConfig& config)
    : m_res(res), m_render(render), m_loader(res, render),
      m_residency(res, render, m_clips, m_loader, config.getIcfInt("GameMemory", "DYNAMIC_TEXTURES")),
      m_models(res, m_residency) {}

IGResImg::~IGResImg() {
    // Atlases are released through m_res and m_render, which must therefore outlive this object.
    releaseAllTextures();
    releaseCapture();
}

void IGResImg::loadDB(const GData& index, std::vector<std::string>& errors) {
    releaseAllTextures();
    readImageIndex(index, m_res, m_clips, m_models, errors);
}

void IGResImg::releaseAllTextures() {
    // Queued requests and clip frames hold plain pointers to atlases, so both are cleared before
    // the atlases are removed.
    m_loader.cancel();
    m_clips.reset(0);
    m_models.clear();
    for (auto entry = m_res.files().begin(); entry != m_res.files().end();) {
        // The iterator moves on before removeFile() takes away the entry it stood on.
        if (auto* atlas = dynamic_cast<Atlas*>((entry++)->second.get())) {
            m_residency.release(*atlas);
            m_res.removeFile(atlas->fid);
        }
    }
}

const ImageFrame* IGResImg::findImage(int clip, int frame) const {
    const Clip* found = findClip(clip);
    // order turns a frame number into an index of images, so several frames can share one image.
    // Its entries must lie within images.
    return found && frame >= 0 && frame < std::ssize(found->order) ? &found->images[found->order[frame]] : nullptr;
}

int IGResImg::frameCount(int clip) const {
    const Clip* found = findClip(clip);
    return found ? static_cast<int>(found->order.size()) : 0;
}

const ImageFrame* IGResImg::measured(int clip, int frame, const char* operation) const {
    // Only an empty slot is logged; an id outside the table gives null without a message.
    if (m_clips.inRange(clip) && !findClip(clip))
        logMessage("\nIGResImg::%s() Unexpected NULL pointer in _clips[%d] \n", operation, clip);
    return findImage(clip, frame);
}

float IGResImg::w(int clip, int frame) const {
    const Image* image = measured(clip, frame, "w");
    return image ? static_cast<float>(image->cw) : 0;
}

float IGResImg::h(int clip, int frame) const {
    const Image* image = measured(clip, frame, "h");
    return image ? static_cast<float>(image->ch) : 0;
}

float IGResImg::px(int clip, int frame) const {
    const Image* image = findImage(clip, frame);
    return image ? static_cast<float>(image->px) : 0;
}

float IGResImg::py(int clip, int frame) const {
    const Image* image = findImage(clip, frame);
    return image ? static_cast<float>(image->py) : 0;
}

bool IGResImg::hitTest(int clip, int frame, float x, float y) const {
    const Image* image = findImage(clip, frame);
    if (!image)
        return false;
    const int column = truncateToInt(static_cast<float>(image->px) + x);
    const int row = truncateToInt(static_cast<float>(image->py) + y);
    if (column < 0 || row < 0 || column >= image->cw || row >= image->ch)
        return false;
    // Without a mask the whole rectangle counts as hit.
    return !image->mask || image->mask->test(column, row);
}

std::span<const ImageShape> IGResImg::getShapes(int clip) const {
    const Image* image = findImage(clip, 0);
    // The span points into the clip, so it must not be kept beyond the clip's life.
    return image ? std::span(image->shapes) : std::span<const Shape>();
}

bool IGResImg::dynamic(int clip) const {
    const Clip* found = findClip(clip);
    if (!found && clip >= 0)
        logMessage("\nGResImg::dynamic() ERROR Unexpected NULL pointer in _clips[%d] \n", clip);
    return found && found->dynamic;
}

Bitmap IGResImg::getTexture(int clip) const {
    const Image* image = findImage(clip, 0);
    if (!image || !image->texture || !image->texture->inRam()) {
        logWithConsole("\nIGResImg::getTexture ERROR texture %d without memory data! Maybe compressed", clip);
        flushLog();
        return {};
    }
    const Bitmap& atlas = image->texture->ramData;
    // The cap is the longest side and not the matching one, because the width of a rotated frame
    // runs along the atlas's height.
    const int longestSide = std::max(atlas.width, atlas.height);
    Bitmap pixels(std::min(image->cw, longestSide), std::min(image->ch, longestSide), atlas.bytesPerPixel);
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            // The same turn as in drawPart(): with tx = 10 and ch = 40, the top row comes from
            // column 49 and the bottom row, y = 39, from column 10.
            const int column = image->tx + (image->rotated ? image->ch - 1 - y : x);
            const int row = image->ty + (image->rotated ? x : y);
            // Pixels outside the atlas stay zero, which the conversion below leaves transparent
            // for RGBA and makes opaque black for other formats.
            if (atlas.contains(column, row))
                std::copy_n(atlas.pixel(column, row), atlas.bytesPerPixel, pixels.pixel(x, y));
        }
    }
    return convertedToRgba(std::move(pixels));
}

const GResFile* IGResImg::findVideo(int id) const {
    // The table is keyed by fid, so a video's own id has to be searched for.
    for (const auto& [fid, file] : m_res.files()) {
        if (file->kind == GResFile::Kind::Video && file->id == id)
            return file.get();
    }
    return nullptr;
}

const ImageFrame* IGResImg::drawable(int clip, int frame) {
    const Image* image = findImage(clip, frame);
    // Asking has an effect: it stamps the atlas as drawn in this frame and may queue it. The last
    // argument is the index of the image, not the frame number, as in AtlasResidency::addUse().
    const bool isLoaded =
        image && image->texture && m_residency.drawable(*image->texture, clip, findClip(clip)->order[frame]);
    return isLoaded ? image : nullptr;
}

void IGResImg::draw(int clip, int frame, IGRender& render, const CornerColors& colors) {
    if (const Image* image = drawable(clip, frame)) {
        drawPart(render, *image, {0, 0, image->cw, image->ch}, cornersOf(areaAt(*image, 0, 0, image->cw, image->ch)),
                 colors);
    } else if (m_clips.inRange(clip) && !findClip(clip)) {
        logMessage("ERROR drawing image (id = %d, frame = %d) NULL clip", clip, frame);
        flushLog();
    } else if (const Image* bare = findImage(clip, frame); bare && !bare->texture && logEnabled()) {
        // Reached only when the frame has no atlas at all; one whose atlas is still loading is
        // passed over without a message.
        logWithConsole("\nIGResImg::draw ERROR drawing image (id = %d, frame = %d) refer texture is NULL", clip, frame);
        flushLog();
    }
}

void IGResImg::drawEx(int clip, int frame, IGRender& render, GRect source, int x, int y, const CornerColors& colors) {
    if (const Image* image = drawable(clip, frame))
        drawPart(render, *image, source, cornersOf(areaAt(*image, x, y, source.w, source.h)), colors);
}

void IGResImg::drawQuad(int clip, int frame, IGRender& render, int srcX, int srcW, int srcH, const QuadPoints& points,
                        const CornerColors& colors) {
    if (const Image* image = drawable(clip, frame))
        drawPart(render, *image, {srcX, 0, srcW, srcH}, points, colors);
}

void IGResImg::drawFrameRect(int clip, int frame, IGRender& render) const {
    // Goes by findImage() and not drawable(), so outlining a frame does not ask for its atlas.
    if (const Image* image = findImage(clip, frame)) {
        const GRectf area = areaAt(*image, 0, 0, image->cw, image->ch);
        render.drawRectFrame(area.x, area.y, area.w, area.h);
    }
}

void IGResImg::loadResources(std::span<const int> videoClips, std::span<const int> ramClips) {
    m_residency.loadResources(videoClips, ramClips);
}

void IGResImg::unloadResources(std::span<const int> videoClips, std::span<const int> ramClips) {
    m_residency.unloadResources(videoClips, ramClips);
}

bool IGResImg::loadStep() {
    if (m_loader.loadStep())
        return true;
    // When the loader has no further step, charges of atlases that never arrived are given back.
    m_residency.refundDropped();
    return false;
}

void IGResImg::cancelBackgroundLoading() {
    logMessage("\nGResImg::cancelBackgroundLoading");
    m_loader.cancel();
    // Otherwise the cancelled atlases would keep their charges, and requestTexture() would take
    // them for ones still on the way.
    m_residency.refundDropped();
    logMessage("\nGResImg::cancelBackgroundLoading end");
}

int IGResImg::addImage(Bitmap pixels, int px, int py, int border, Mipmaps mipmaps) {
    auto atlas = std::make_unique<Atlas>();
    // The border lies in the texture but outside the frame: 102 by 52 pixels with a border of 1
    // give a frame of 100 by 50 at (1, 1). The single use set here, matched by videoFrames below,
    // belongs to the clip itself and is given back by destroyClip().
    ImageFrame frame{.texture = atlas.get(),
                     .tx = border,
                     .ty = border,
                     .cw = std::max(pixels.width - 2 * border, 0),
                     .ch = std::max(pixels.height - 2 * border, 0),
                     .px = px,
                     .py = py,
                     .vramUses = 1};
    pixels = convertedToRgba(std::move(pixels));
    atlas->width = pixels.width;
    atlas->height = pixels.height;
    // Goes straight to the renderer, past the loader's queue. ramData is not filled, so
    // getTexture() returns an empty bitmap for such a clip.
    atlas->rendererSlot = m_render.createTexture(TextureFormat::Rgba, pixels, -1, mipmaps);
    atlas->inVram = true;
    atlas->videoFrames = 1;
    m_res.addRuntimeFile(std::move(atlas));
    return m_clips.append({.dynamic = true, .images = {std::move(frame)}, .order = {0}});
}

void IGResImg::updateImage(int clip, const Bitmap& pixels, GRect area) {
    if (const Image* image = findImage(clip, 0); image && image->texture && dynamic(clip))
        m_render.updateTexture(image->texture->rendererSlot, pixels, area);
}

void IGResImg::destroyClip(int clip) {
    Clip* found = m_clips.find(clip);
    if (!found)
        return;
    // Whoever else counted a use of it can no longer give that back.
    for (Image& image : found->images) {
        // A count of 3 becomes 1, so that the single unload below brings it to 0; a count of 0
        // stays and is skipped there.
        image.vramUses = std::min(image.vramUses, 1);
        image.ramUses = std::min(image.ramUses, 1);
        // An atlas shared with other clips outlives this one and must not keep a pointer to its
        // image.
        if (image.texture)
            std::erase(image.texture->maskedImages, &image);
    }
    // Has to come before remove(), since it finds the images through the table.
    m_residency.unloadResources({&clip, 1}, {&clip, 1});
    m_clips.remove(clip);
    logMessage("\nIGResImg::destroyClip clipId=%d destroyed", clip);
}

void IGResImg::beginCapture() {
    m_render.beginCapture();
}

void IGResImg::endCapture() {
    m_render.endCapture();
    releaseCapture();
    m_capture.emplace(m_render, m_render.readPixels());
}

void IGResImg::drawCapture(float x, float y, float w, float h) {
    const GRect source{truncateToInt(x), truncateToInt(y), truncateToInt(w), truncateToInt(h)};
    // Draws nothing until endCapture() has stored a picture.
    if (m_capture)
        m_render.drawImage(m_capture->texture(), source, IGVector3{});
}

void IGResImg::releaseCapture() {
    m_capture.reset();
}

} // namespace tessarine::viewer
