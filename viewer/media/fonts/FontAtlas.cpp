#include "viewer/media/fonts/FontAtlas.h"

#include "common/files/Files.h"
#include "viewer/core/base/Log.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {

FontAtlas::FontAtlas(IGRender& render, int width, int height, int number, bool dump)
    : m_buffer(render, Bitmap(width, height), Mipmaps::On), m_texture(m_buffer.texture()), m_number(number),
      m_dump(dump) {
    logMessage("\nGFontManager::PlatformFont::createAtlas created %dx%d type 1 r:0\n", width, height);
}

std::optional<GRect> FontAtlas::insert(const Bitmap& bitmap) {
    if (m_cursorX + bitmap.width > m_texture.width) {
        m_cursorY += std::exchange(m_rowHeight, 0);
        m_cursorX = 0;
    }
    if (m_cursorY + bitmap.height > m_texture.height || bitmap.width > m_texture.width)
        return std::nullopt;
    m_buffer.pixels().paste(bitmap, m_cursorX, m_cursorY);
    m_rowHeight = std::max(m_rowHeight, bitmap.height);
    m_firstDirtyRow = m_firstDirtyRow.value_or(m_cursorY);
    return GRect{std::exchange(m_cursorX, m_cursorX + bitmap.width), m_cursorY, bitmap.width, bitmap.height};
}

void FontAtlas::upload() {
    if (!m_firstDirtyRow)
        return;
    const auto [index, width, height] = m_texture;
    const int top = *std::exchange(m_firstDirtyRow, std::nullopt);
    m_buffer.update({0, top, width, m_cursorY + m_rowHeight - top});

    const double fill = static_cast<double>(m_rowHeight * m_cursorX + width * m_cursorY) / (width * height);
    if (std::exchange(m_uploaded, true)) {
        logMessage("\nGFontManager::FontAtlas::update atlas %d with fill area %.4f updated", m_number, fill);
        return;
    }
    if (m_dump) {
        const std::vector<std::uint8_t>& bytes = m_buffer.pixels().data;
        const Status saved =
            writeFile(formatText("Atlas_%d_%d_%d_RGBA8888.pvr", m_number, width, height),
                      {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, Durability::Derived);
        if (!saved)
            logError("%s", saved.reason().c_str());
    }
    logMessage("\nGFontManager::FontAtlas::upload atlas %d with fill area %.4f uploaded", m_number, fill);
}

void FontAtlas::close() {
    upload();
    m_buffer.pixels() = {};
    logMessage("\nGFontManager::FontAtlas::addGlyph atlas %d closed r:0\n", m_number);
}

} // namespace tessarine::viewer
