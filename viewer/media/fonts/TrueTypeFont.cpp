/*
 * Checks a font file, measures its characters with HarfBuzz and turns its outlines into pixels
 * with stb_truetype. fromBytes lets a font come into being only after the table check and after a
 * cap height is found. Glyph lookup and kerning both go through setInARow, which shapes a few
 * characters in one shared buffer, so calls on the same font must not overlap, even const ones.
 * Measures stay in font units until a caller's scale is applied; rasterise then draws the outline
 * that HarfBuzz hands over.
 */
#include "viewer/media/fonts/TrueTypeFont.h"

#include "common/bidi/WritingOrder.h"
#include "viewer/base/Text.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include <hb.h>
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

// Adds the table up as big-endian 32-bit words, wrapping on overflow. Five bytes 00 00 00 01 02
// count as 1 + 0x02000000, as the last word is padded.
std::uint32_t checksum(std::string_view table) {
    std::uint32_t sum = 0;
    for (std::size_t i = 0; i < table.size(); i += sizeof sum)
        sum += bigEndian32(table, i);
    return sum;
}

/// Whether the tables that texts are drawn from are there and as they were written.
bool isIntact(std::string_view file) {
    // A collection starts with "ttcf" and holds the offset of its first font at byte 12. That is
    // the font the constructor opens with index 0.
    const std::size_t fontStart = file.starts_with("ttcf") ? bigEndian32(file, 12) : 0;
    constexpr std::size_t kHeaderSize = 12;
    constexpr std::size_t kRecordSize = 16;
    constexpr std::string_view kNeeded[]{"cmap", "glyf", "loca", "hhea", "hmtx", "maxp", "kern", "GPOS", "CFF "};
    // The table count is the upper half of the word at offset 4. Ten tables in a plain font end
    // the directory at 12 + 10 * 16 = 172. An empty file gives 12 and fails the next test.
    const std::size_t directoryEnd = fontStart + kHeaderSize + (bigEndian32(file, fontStart + 4) >> 16) * kRecordSize;
    if (directoryEnd > file.size())
        return false;
    for (std::size_t record = fontStart + kHeaderSize; record < directoryEnd; record += kRecordSize) {
        const std::size_t offset = bigEndian32(file, record + 8);
        const std::size_t length = bigEndian32(file, record + 12);
        if (offset + length > file.size())
            return false;
        // Tables outside the list need only lie within the file; their checksums are not compared.
        if (std::ranges::count(kNeeded, file.substr(record, 4)) > 0 &&
            checksum(file.substr(offset, length)) != bigEndian32(file, record + 4))
            return false;
    }
    return true;
}

/// The lines and curves of a glyph, in font units.
class Outline {
public:
    Outline(hb_font_t* font, int glyph) { hb_font_get_glyph_shape(font, glyph, functions(), this); }

    [[nodiscard]] std::vector<stbtt_vertex>& vertices() { return m_vertices; }

private:
    // Takes the end point first and the control points after it, the order of stbtt_vertex, while
    // HarfBuzz passes the control points first. Values are clamped because the vertex stores
    // shorts.
    void add(unsigned char type, float x, float y, float cx = 0, float cy = 0, float cx1 = 0, float cy1 = 0) {
        const auto unit = [](float value) {
            return static_cast<short>(std::clamp(std::floor(value), -32768.F, 32767.F));
        };
        m_vertices.push_back({unit(x), unit(y), unit(cx), unit(cy), unit(cx1), unit(cy1), type, 0});
    }

    static Outline& from(void* data) { return *static_cast<Outline*>(data); }

    static hb_draw_funcs_t* functions() {
        // Built once on first use and shared by all outlines. The callbacks hold no state; the
        // outline to fill arrives as `data`.
        static hb_draw_funcs_t* const shared = [] {
            hb_draw_funcs_t* made = hb_draw_funcs_create();
            hb_draw_funcs_set_move_to_func(
                made, [](auto*, void* data, auto*, float x, float y, void*) { from(data).add(STBTT_vmove, x, y); },
                nullptr, nullptr);
            hb_draw_funcs_set_line_to_func(
                made, [](auto*, void* data, auto*, float x, float y, void*) { from(data).add(STBTT_vline, x, y); },
                nullptr, nullptr);
            hb_draw_funcs_set_quadratic_to_func(
                made,
                [](auto*, void* data, auto*, float cx, float cy, float x, float y, void*) {
                    from(data).add(STBTT_vcurve, x, y, cx, cy);
                },
                nullptr, nullptr);
            hb_draw_funcs_set_cubic_to_func(
                made,
                [](auto*, void* data, auto*, float cx, float cy, float cx1, float cy1, float x, float y, void*) {
                    from(data).add(STBTT_vcubic, x, y, cx, cy, cx1, cy1);
                },
                nullptr, nullptr);
            hb_draw_funcs_make_immutable(made);
            return made;
        }();
        return shared;
    }

    std::vector<stbtt_vertex> m_vertices;
};

/// The pixels that an outline may touch.
struct PixelBox {
    PixelBox(const std::vector<stbtt_vertex>& vertices, float scale) {
        if (vertices.empty())
            return;
        int xMin = INT_MAX, yMin = INT_MAX, xMax = INT_MIN, yMax = INT_MIN;
        const auto include = [&](int x, int y) {
            xMin = std::min(xMin, x);
            xMax = std::max(xMax, x);
            yMin = std::min(yMin, y);
            yMax = std::max(yMax, y);
        };
        for (const stbtt_vertex& vertex : vertices) {
            include(vertex.x, vertex.y);
            // A curve never leaves the hull of its end and control points, so including these
            // makes the box large enough, if sometimes too large.
            if (vertex.type == STBTT_vcurve || vertex.type == STBTT_vcubic)
                include(vertex.cx, vertex.cy);
            if (vertex.type == STBTT_vcubic)
                include(vertex.cx1, vertex.cy1);
        }
        // Font units count upward and pixels downward, so yMax gives the top. With yMax 700, yMin
        // -200 and scale 0.0625, top is floor(-43.75) = -44, the bottom ceil(12.5) = 13 and the
        // height 57.
        left = static_cast<int>(std::floor(static_cast<float>(xMin) * scale));
        top = static_cast<int>(std::floor(static_cast<float>(-yMax) * scale));
        width = static_cast<int>(std::ceil(static_cast<float>(xMax) * scale)) - left;
        height = static_cast<int>(std::ceil(static_cast<float>(-yMin) * scale)) - top;
    }

    int left = 0;
    int top = 0;
    int width = 0;
    int height = 0;
};

} // namespace

void TrueTypeFont::Release::operator()(hb_font_t* font) const {
    hb_font_destroy(font);
}

void TrueTypeFont::Release::operator()(hb_buffer_t* buffer) const {
    hb_buffer_destroy(buffer);
}

TrueTypeFont::TrueTypeFont(std::string bytes) : m_bytes(std::move(bytes)), m_buffer(hb_buffer_create()) {
    // The blob refers to m_bytes without copying, so the string must stay unchanged while the font
    // lives. It is declared before m_font and therefore destroyed after it. The font keeps its own
    // references to face and blob, which is why both can be released here.
    hb_blob_t* blob = hb_blob_create(m_bytes.data(), static_cast<unsigned>(m_bytes.size()), HB_MEMORY_MODE_READONLY,
                                     nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    m_font.reset(hb_font_create(face));
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

Result<std::unique_ptr<TrueTypeFont>> TrueTypeFont::fromBytes(std::string bytes) {
    if (!isIntact(bytes))
        return Failure{"its tables are damaged"};
    std::unique_ptr<TrueTypeFont> font(new TrueTypeFont(std::move(bytes)));
    // At scale 1 the box is in font units, and an "M" reaching up to 1400 has a top of -1400. A
    // font without an outline for "M" is measured by its ascender instead, and refused if that is
    // missing or 0.
    const PixelBox box(Outline(font->m_font.get(), font->findGlyph(U'M').number).vertices(), 1);
    hb_font_extents_t extents{};
    if (box.height == 0 && (!hb_font_get_h_extents(font->m_font.get(), &extents) || extents.ascender == 0))
        return Failure{"it is no font"};
    font->m_capHeight = std::max(std::abs(box.height == 0 ? extents.ascender : box.top), 1);
    return font;
}

TrueTypeFont::Glyph TrueTypeFont::findGlyph(char32_t character) const {
    // Shaping must give exactly one real glyph. Anything else falls through to the plain character
    // lookup, which yields glyph 0 if the font lacks the character.
    if (const std::vector<Glyph> glyphs = setInARow({character}); glyphs.size() == 1 && glyphs[0].number != 0)
        return glyphs[0];
    // Some are set in parts. The hyphens of typography look like the common one, which every font has.
    constexpr std::u32string_view kHyphens = U"\u2010\u2011";
    hb_codepoint_t glyph = 0;
    hb_font_get_nominal_glyph(m_font.get(), kHyphens.find(character) == kHyphens.npos ? character : U'-', &glyph);
    return {static_cast<int>(glyph), hb_font_get_glyph_h_advance(m_font.get(), glyph)};
}

std::u32string TrueTypeFont::lettersOf(std::string_view text) const {
    std::u32string letters = decodeUtf8(text);
    for (std::size_t i = 1; i < letters.size(); ++i) {
        hb_codepoint_t whole = 0;
        hb_codepoint_t glyph = 0;
        if (isMark(letters[i]) &&
            hb_unicode_compose(hb_unicode_funcs_get_default(), letters[i - 1], letters[i], &whole) &&
            hb_font_get_nominal_glyph(m_font.get(), whole, &glyph))
            letters.replace(--i, 2, 1, whole);
    }
    return letters;
}

float TrueTypeFont::kerning(char32_t character, char32_t next, float scale) {
    // The first character fills the upper 32 bits, so "AV" has the key 0x0000004100000056 and "VA"
    // another. The value is in font units and thus serves every scale; pairs without kerning are
    // remembered as 0.
    const auto [entry, isNew] = m_kernings.try_emplace(std::uint64_t{character} << 32 | next);
    if (isNew)
        entry->second = measureKerning(character, next);
    return static_cast<float>(entry->second) * scale;
}

// Kerning shows as a change in the first glyph's advance: 1200 alone and 1110 before the next
// character give -90. If the pair does not keep two glyphs with the same first one, the difference
// would mean nothing, and 0 is returned.
int TrueTypeFont::measureKerning(char32_t character, char32_t next) const {
    const Glyph alone = findGlyph(character);
    const std::vector<Glyph> pair = setInARow({character, next});
    return pair.size() == 2 && pair[0].number == alone.number ? pair[0].advance - alone.advance : 0;
}

std::vector<TrueTypeFont::Glyph> TrueTypeFont::setInARow(std::initializer_list<std::uint32_t> characters) const {
    // Each character is drawn by itself, so nothing may be replaced or joined.
    static const std::vector<hb_feature_t> kernOnly = [] {
        std::vector<hb_feature_t> features;
        for (const char* feature : {"-ccmp", "-locl", "-rlig", "-liga", "-clig", "-calt", "-rclt", "kern"})
            hb_feature_from_string(feature, -1, &features.emplace_back());
        return features;
    }();
    hb_buffer_t* buffer = m_buffer.get();
    hb_buffer_clear_contents(buffer);
    const auto length = static_cast<int>(characters.size());
    hb_buffer_add_utf32(buffer, characters.begin(), length, 0, length);
    hb_buffer_guess_segment_properties(buffer);
    // Guessing the properties may choose right to left by script. Overriding it afterwards keeps
    // the glyphs in the order given, so that the first of a pair stays at index 0.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(m_font.get(), buffer, kernOnly.data(), static_cast<unsigned>(kernOnly.size()));
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<Glyph> glyphs;
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back({static_cast<int>(infos[i].codepoint), positions[i].x_advance});
    return glyphs;
}

TrueTypeFont::Raster TrueTypeFont::rasterise(Glyph glyph, float scale, int maxSide) const {
    std::vector<stbtt_vertex> vertices = std::move(Outline(m_font.get(), glyph.number).vertices());
    hb_glyph_extents_t extents{};
    hb_font_get_glyph_extents(m_font.get(), glyph.number, &extents);
    const PixelBox box(vertices, scale);
    Raster raster{.advance = static_cast<float>(glyph.advance) * scale,
                  .left = static_cast<int>(std::floor(static_cast<float>(extents.x_bearing) * scale)),
                  .top = box.top};
    // The advance is already set, so a blank or oversized glyph still moves the pen. With a margin
    // of 2 and maxSide 1024, a box side of 1020 fits and 1021 does not.
    if (box.width <= 0 || box.height <= 0 || std::max(box.width, box.height) + 2 * kMargin > maxSide)
        return raster;

    Bitmap coverage(box.width + 2 * kMargin, box.height + 2 * kMargin, Bitmap::kGrey);
    // Covers only the area inside the margin, but steps by the full row width, so each row lands
    // below the last.
    stbtt__bitmap target{box.width, box.height, coverage.width, coverage.pixel(kMargin, kMargin)};
    constexpr float kFlatness = 0.35F;
    stbtt_Rasterize(&target, kFlatness, vertices.data(), static_cast<int>(vertices.size()), scale, scale, 0, 0,
                    box.left, box.top, 1, nullptr);
    raster.pixels = Bitmap(coverage.width, coverage.height);
    // Clear pixels are white too; only their opacity tells them apart from the glyph.
    std::ranges::fill(raster.pixels.data, 255);
    for (std::size_t i = 0; i < coverage.data.size(); ++i)
        raster.pixels.data[i * Bitmap::kRgba + Bitmap::kAlpha] = coverage.data[i];
    return raster;
}

} // namespace tessarine::viewer
