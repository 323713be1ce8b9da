#pragma once

#include "viewer/core/GClip.h"

#include <vector>

namespace tessarine::viewer {
class GObject;
}

namespace tessarine::viewer::words {

class WordField;

/// Draws a field's cells and letters as a word game's parameters describe them.
class WordPainter {
public:
    /// Word types beyond these begin again with the first look.
    static constexpr int kLooks = 8;

    explicit WordPainter(const GObject& game);

    void draw(IGRender& render, const WordField& field) const;

private:
    struct Look {
        /// Images are shrunk to the cell, never enlarged.
        [[nodiscard]] float scaleFor(float cellSide) const;

        GClip image;
        IGColor clueColor;
    };

    [[nodiscard]] const Look& lookOf(const WordField& field, std::size_t letter) const;
    void drawCell(IGRender& render, const WordField& field, std::size_t letter) const;
    void drawLetter(IGRender& render, const WordField& field, std::size_t letter) const;

    int m_font;
    int m_fontSize;
    IGTextEffectBorder m_border;
    std::vector<Look> m_looks;
};

} // namespace tessarine::viewer::words
