/*
 * Packs glyph bitmaps into pixels in memory and sends the changed rows to a texture. insert moves
 * a cursor along the current shelf and notes the first row touched; upload sends everything from
 * there to the end of the shelf. close uploads what is left and only then frees the pixels.
 */
#include "viewer/media/fonts/FontAtlas.h"

#include "common/files/Files.h"
#include "viewer/base/Log.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {
namespace {

constexpr int kFirstHeight = 64;

} // namespace

FontAtlas::FontAtlas(IGRender& render, int width, int height, int number, bool dump)
    : m_render(render), m_width(width), m_height(height), m_number(number), m_dump(dump) {
    resize(std::min(kFirstHeight, height));
    logMessage("\nGFontManager::PlatformFont::createAtlas created %dx%d type 1 r:0\n", width, height);
}

void FontAtlas::resize(int height) {
    Bitmap pixels(m_width, height);
    if (m_buffer) {
        // Quads that wait in the batch are mapped to the lower texture.
        m_render.flush();
        pixels.paste(m_buffer->pixels(), 0, 0);
    }
    // emplace destroys the old buffer, so the flush and the copy have to come first.
    m_texture = m_buffer.emplace(m_render, std::move(pixels), Mipmaps::On).texture();
}

std::optional<GRect> FontAtlas::insert(const Bitmap& bitmap) {
    // In an atlas 256 wide, bitmaps of 100x30 and 100x40 go to x 0 and 100; a third of that width
    // opens the next shelf at y 40.
    if (m_cursorX + bitmap.width > m_width) {
        m_cursorY += std::exchange(m_rowHeight, 0);
        m_cursorX = 0;
    }
    const int bottom = m_cursorY + bitmap.height;
    if (bottom > m_height || bitmap.width > m_width)
        return std::nullopt;
    if (bottom > m_texture.height)
        resize(m_height);
    m_buffer->pixels().paste(bitmap, m_cursorX, m_cursorY);
    m_rowHeight = std::max(m_rowHeight, bitmap.height);
    // Shelves only move down, so the first row noted stays the topmost.
    m_firstDirtyRow = m_firstDirtyRow.value_or(m_cursorY);
    return GRect{std::exchange(m_cursorX, m_cursorX + bitmap.width), m_cursorY, bitmap.width, bitmap.height};
}

void FontAtlas::upload() {
    if (!m_firstDirtyRow)
        return;
    const int top = *std::exchange(m_firstDirtyRow, std::nullopt);
    // With row 40 noted and a shelf 20 high at y 100, rows 40 to 119 are sent.
    m_buffer->update({0, top, m_width, m_cursorY + m_rowHeight - top});

    const double fill = static_cast<double>(m_rowHeight * m_cursorX + m_width * m_cursorY) / (m_width * m_height);
    if (std::exchange(m_uploaded, true)) {
        logMessage("\nGFontManager::FontAtlas::update atlas %d with fill area %.4f updated", m_number, fill);
        return;
    }
    if (m_dump)
        dump();
    logMessage("\nGFontManager::FontAtlas::upload atlas %d with fill area %.4f uploaded", m_number, fill);
}

void FontAtlas::dump() const {
    // Copied to full size, since the file name gives the full height while the texture may still
    // be low.
    Bitmap whole(m_width, m_height);
    whole.paste(m_buffer->pixels(), 0, 0);
    const Status saved =
        writeFile(formatText("Atlas_%d_%d_%d_RGBA8888.pvr", m_number, m_width, m_height),
                  {reinterpret_cast<const char*>(whole.data.data()), whole.data.size()}, Durability::Derived);
    if (!saved)
        logError("%s", saved.reason().c_str());
}

void FontAtlas::close() {
    upload();
    m_buffer->pixels() = {};
    logMessage("\nGFontManager::FontAtlas::addGlyph atlas %d closed r:0\n", m_number);
}

} // namespace tessarine::viewer
