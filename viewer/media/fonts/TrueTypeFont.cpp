#include "viewer/media/fonts/TrueTypeFont.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include <stb_truetype.h>

namespace tessarine::viewer {
namespace {

/// Bytes past the end count as 0, which is also how tables are padded.
std::uint32_t bigEndian32(std::string_view bytes, std::size_t position) {
    std::uint32_t value = 0;
    for (std::size_t i = position; i < position + sizeof value; ++i)
        value = value << 8 | (i < bytes.size() ? static_cast<unsigned char>(bytes[i]) : 0);
    return value;
}

std::uint32_t checksum(std::string_view table) {
    std::uint32_t sum = 0;
    for (std::size_t i = 0; i < table.size(); i += sizeof sum)
        sum += bigEndian32(table, i);
    return sum;
}

/// The rasteriser trusts every offset in a font, so the tables that it follows must be there and as they were written.
bool isIntact(std::string_view file, std::size_t fontStart) {
    constexpr std::size_t kHeaderSize = 12;
    constexpr std::size_t kRecordSize = 16;
    constexpr std::string_view kFollowed[]{"cmap", "glyf", "loca", "hhea", "hmtx", "maxp", "kern", "GPOS", "CFF "};
    const std::size_t directoryEnd = fontStart + kHeaderSize + (bigEndian32(file, fontStart + 4) >> 16) * kRecordSize;
    if (directoryEnd > file.size())
        return false;
    for (std::size_t record = fontStart + kHeaderSize; record < directoryEnd; record += kRecordSize) {
        const std::size_t offset = bigEndian32(file, record + 8);
        const std::size_t length = bigEndian32(file, record + 12);
        if (offset + length > file.size())
            return false;
        if (std::ranges::count(kFollowed, file.substr(record, 4)) > 0 &&
            checksum(file.substr(offset, length)) != bigEndian32(file, record + 4))
            return false;
    }
    return true;
}

} // namespace

TrueTypeFont::TrueTypeFont(std::string bytes) : m_bytes(std::move(bytes)), m_info(std::make_unique<stbtt_fontinfo>()) {}

TrueTypeFont::~TrueTypeFont() = default;

std::unique_ptr<TrueTypeFont> TrueTypeFont::fromBytes(std::string bytes) {
    constexpr std::size_t kCollectionHeaderSize = 16;
    if (bytes.size() < kCollectionHeaderSize)
        return nullptr;
    std::unique_ptr<TrueTypeFont> font(new TrueTypeFont(std::move(bytes)));
    const auto* data = reinterpret_cast<const unsigned char*>(font->m_bytes.data());
    stbtt_fontinfo* info = font->m_info.get();
    const int start = stbtt_GetFontOffsetForIndex(data, 0);
    if (start < 0 || !isIntact(font->m_bytes, start) || !stbtt_InitFont(info, data, start))
        return nullptr;

    int top = 0;
    stbtt_GetCodepointBitmapBox(info, 'M', 1, 1, nullptr, &top, nullptr, nullptr);
    if (top == 0)
        stbtt_GetFontVMetrics(info, &top, nullptr, nullptr);
    font->m_capHeight = std::max(std::abs(top), 1);
    return font;
}

int TrueTypeFont::findGlyph(char32_t character) const {
    return stbtt_FindGlyphIndex(m_info.get(), static_cast<int>(character));
}

float TrueTypeFont::kerning(int glyph, int next, float scale) const {
    return static_cast<float>(stbtt_GetGlyphKernAdvance(m_info.get(), glyph, next)) * scale;
}

TrueTypeFont::Raster TrueTypeFont::rasterise(int glyph, float scale, int maxSide) const {
    int advance = 0;
    int bearing = 0;
    stbtt_GetGlyphHMetrics(m_info.get(), glyph, &advance, &bearing);
    Raster raster{.advance = static_cast<float>(advance) * scale,
                  .left = static_cast<int>(std::floor(static_cast<float>(bearing) * scale))};
    int left = 0;
    int right = 0;
    int bottom = 0;
    stbtt_GetGlyphBitmapBox(m_info.get(), glyph, scale, scale, &left, &raster.top, &right, &bottom);
    const int width = right - left;
    const int height = bottom - raster.top;
    if (width <= 0 || height <= 0 || std::max(width, height) + 2 * kMargin > maxSide)
        return raster;

    Bitmap coverage(width + 2 * kMargin, height + 2 * kMargin, Bitmap::kGrey);
    stbtt_MakeGlyphBitmap(m_info.get(), coverage.pixel(kMargin, kMargin), width, height, coverage.width, scale, scale,
                          glyph);
    raster.pixels = Bitmap(coverage.width, coverage.height);
    std::ranges::fill(raster.pixels.data, 255);
    for (std::size_t i = 0; i < coverage.data.size(); ++i)
        raster.pixels.data[i * Bitmap::kRgba + Bitmap::kAlpha] = coverage.data[i];
    return raster;
}

} // namespace tessarine::viewer
