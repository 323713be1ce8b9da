#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct hb_buffer_t;
struct hb_font_t;

namespace tessarine::viewer {

/// The outlines and measures of a font file. `scale` is always pixels per font unit.
class TrueTypeFont {
public:
    /// The number 0 is the shape for missing characters.
    struct Glyph {
        int number = 0;
        /// In font units.
        int advance = 0;
    };
    /// A glyph in white, with its coverage as opacity.
    struct Raster {
        Bitmap pixels;
        float advance = 0;
        /// From the pen on the baseline to the top left corner inside the margin.
        int left = 0;
        int top = 0;
    };
    /// Empty pixels around every raster, which keep its neighbours in an atlas from showing.
    static constexpr int kMargin = 2;

    /// Fails unless the bytes are a whole, undamaged font.
    [[nodiscard]] static Result<std::unique_ptr<TrueTypeFont>> fromBytes(std::string bytes);

    /// The height of "M" in font units; never 0.
    [[nodiscard]] int capHeight() const { return m_capHeight; }
    /// Another one stands in for a blank or a hyphen that the font lacks. What only guides other characters is empty.
    [[nodiscard]] Glyph findGlyph(char32_t character) const;
    /// The characters of a text. A letter and its mark are one where the font has them so: it may have no marks.
    [[nodiscard]] std::u32string lettersOf(std::string_view text) const;
    [[nodiscard]] float kerning(char32_t character, char32_t next, float scale);
    /// Without pixels for a blank, and when a side would be longer than `maxSide`.
    [[nodiscard]] Raster rasterise(Glyph glyph, float scale, int maxSide) const;

private:
    struct Release {
        void operator()(hb_font_t* font) const;
        void operator()(hb_buffer_t* buffer) const;
    };

    explicit TrueTypeFont(std::string bytes);
    [[nodiscard]] std::vector<Glyph> setInARow(std::initializer_list<std::uint32_t> characters) const;
    [[nodiscard]] int measureKerning(char32_t character, char32_t next) const;

    std::string m_bytes;
    std::unique_ptr<hb_font_t, Release> m_font;
    std::unique_ptr<hb_buffer_t, Release> m_buffer;
    int m_capHeight = 1;
    /// In font units, by both characters.
    std::unordered_map<std::uint64_t, int> m_kernings;
};

} // namespace tessarine::viewer
