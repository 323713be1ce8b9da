#pragma once

#include "viewer/widgets/basic/text/TextLayout.h"

#include <optional>

namespace tessarine::viewer {

class IGFontManager;
class IGRender;

/// The text of a table cell, with its layout in the cell's inner box.
class CellText {
public:
    enum class Align { Usual, Start, Centre, End };
    /// All that a layout depends on. The font must be the chosen one whenever the text is measured or drawn.
    struct Format {
        GVec2f box;
        Align horizontal = Align::Usual;
        Align vertical = Align::Usual;
        bool wrap = false;
        float lineSkip = 0;
        int font = 0;
        int fontSize = 0;

        friend bool operator==(const Format&, const Format&) = default;
    };

    /// Only "|" is a mark here, in a text that has any.
    void setText(std::string text, IGFontManager& fonts, Marks marks = Marks::All);
    /// As it is laid out, with a line break between the lines.
    [[nodiscard]] std::string getText() const;
    [[nodiscard]] GVec2f size() const { return m_size; }
    /// Does nothing when the text is laid out like that already. True when its size has changed.
    bool format(const Format& format, IGFontManager& fonts);

    void draw(IGRender& render, GVec2f at) const;
    void drawStrike(IGRender& render, GVec2f at, float thickness) const;
    /// Where the character starts; the origin for one that is not there.
    [[nodiscard]] GVec2f charPosition(std::size_t index, IGFontManager& fonts) const;

private:
    /// Gives the size of the block.
    GVec2f wrap(const Format& format, IGFontManager& fonts);
    void align(TextLayout::Range line, float width, const Format& format);

    std::string m_text;
    Marks m_marks = Marks::Lines;
    std::vector<TextLayout::Word> m_words;
    std::optional<Format> m_format;
    GVec2f m_size;
};

} // namespace tessarine::viewer
