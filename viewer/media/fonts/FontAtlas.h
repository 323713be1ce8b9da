#pragma once

#include "viewer/media/render/TextureBuffer.h"

#include <optional>

namespace tessarine::viewer {

/// A texture that glyphs are packed into, shelf by shelf. It starts low, since small games need a few shelves only and
/// the driver rebuilds all mipmaps for every new glyph. Then it grows to its full height at once: the old texture has
/// to be drawn with before it can go, which holds up the frame.
class FontAtlas {
public:
    /// With `dump`, the first upload also writes the raw pixels to the working folder.
    FontAtlas(IGRender& render, int width, int height, int number, bool dump);

    /// Where the bitmap went; nothing when it does not fit.
    [[nodiscard]] std::optional<GRect> insert(const Bitmap& bitmap);
    /// Sends the rows that changed to the texture.
    void upload();
    /// Uploads for the last time and frees the pixels; nothing may be inserted afterwards.
    void close();

    /// Good until the next `insert`.
    [[nodiscard]] IGRender::TextureRef texture() const { return m_texture; }

private:
    void resize(int height);
    void dump() const;

    IGRender& m_render;
    int m_width;
    int m_height;
    std::optional<TextureBuffer> m_buffer;
    IGRender::TextureRef m_texture;
    int m_number;
    bool m_dump;
    bool m_uploaded = false;
    int m_cursorX = 0;
    int m_cursorY = 0;
    int m_rowHeight = 0;
    std::optional<int> m_firstDirtyRow;
};

} // namespace tessarine::viewer
