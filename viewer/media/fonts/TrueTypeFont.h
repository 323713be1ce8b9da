#pragma once

#include "viewer/media/images/Bitmap.h"

#include <memory>
#include <string>

struct stbtt_fontinfo;

namespace tessarine::viewer {

/// The outlines and measures of a font file. `scale` is always pixels per font unit.
class TrueTypeFont {
public:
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

    /// Null unless the bytes are a whole, undamaged font.
    [[nodiscard]] static std::unique_ptr<TrueTypeFont> fromBytes(std::string bytes);
    ~TrueTypeFont();

    /// The height of "M" in font units; never 0.
    [[nodiscard]] int capHeight() const { return m_capHeight; }
    /// 0, the shape for missing characters, when the font does not have it.
    [[nodiscard]] int findGlyph(char32_t character) const;
    [[nodiscard]] float kerning(int glyph, int next, float scale) const;
    /// Without pixels for a blank, and when a side would be longer than `maxSide`.
    [[nodiscard]] Raster rasterise(int glyph, float scale, int maxSide) const;

private:
    explicit TrueTypeFont(std::string bytes);

    std::string m_bytes;
    std::unique_ptr<stbtt_fontinfo> m_info;
    int m_capHeight = 1;
};

} // namespace tessarine::viewer
