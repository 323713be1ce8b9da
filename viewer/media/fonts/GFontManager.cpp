/*
 * Turns text into textured quads and measures it, rasterising each glyph when it is first needed.
 * currentFace finds or creates the cache for the current font, size and effects, findGlyph fills
 * it, and placeGlyph packs new bitmaps into the newest atlas. Drawing and measuring both go
 * through these steps, so measuring can also add glyphs. Glyphs point into the atlases, which is
 * why both caches are only ever dropped together.
 */
#include "viewer/media/fonts/GFontManager.h"

#include "common/bidi/WritingOrder.h"
#include "viewer/base/Log.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/GlyphBorder.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultAtlasSide = 1024;
/// On lower screens glyphs are never rasterised larger than they are drawn.
constexpr int kLeastHeightForQuality = 640;
constexpr float kSmallText = 20;
constexpr float kSmallTextBoost = 1.5F;
constexpr float kLargestRaster = 4096;
constexpr char32_t kNoBreakSpace = 0xA0;
/// Lies beside the program, and takes the place of a damaged font.
constexpr const char* kDefaultFont = "res/main.ttf";

int atlasSide(const GameConfig& config, const char* key) {
    const int side = config.getIcfInt("Fonts", key).value_or(0);
    return side > 0 ? std::min(side, Bitmap::kMaxSide) : kDefaultAtlasSide;
}

// Stands for the effects in the key of a face. The order counts, since prepareGlyph applies the
// effects one after another.
std::uint64_t hashOf(const std::vector<IGTextEffectBorder>& effects) {
    constexpr std::uint64_t kPrime = 1099511628211U;
    std::uint64_t hash = effects.size();
    for (const IGTextEffectBorder& effect : effects) {
        for (const std::uint32_t part :
             {static_cast<std::uint32_t>(effect.size), effect.borderColor.argb(), effect.textColor.argb()})
            hash = hash * kPrime ^ part;
    }
    return hash;
}

} // namespace

GFontManager::GFontManager(IGRender& render, const GameConfig& config, DataFolders folders, GRes* resources)
    : m_render(render), m_config(config), m_folders(std::move(folders)), m_resources(resources),
      m_atlasWidth(atlasSide(config, "atlasW")), m_atlasHeight(atlasSide(config, "atlasH")) {
    for (int number = 0; number < kFontCount; ++number) {
        PlatformFont& font = m_fonts[number];
        if (const std::string name = config.getIcfValue("Fonts", formatText("font_%d", number)); !name.empty())
            font.path = "res/" + name + ".ttf";
        const int quality = config.getIcfInt("Fonts", formatText("size_%d", number)).value_or(0);
        if (quality > 0)
            font.borderedQuality = quality;
        // On a screen 600 high, a setting of 32 applies to bordered text only, and plain text
        // stays at kPlainQuality.
        if (render.screenHeight() >= kLeastHeightForQuality)
            font.qualitySize = font.borderedQuality;
    }
    // Stops at the first font that loads, which gives setFont something to fall back on; the
    // others load when they are asked for.
    for (int number = 0; number < kFontCount; ++number) {
        if (load(number)) {
            logMessage("\nGFontManager::loadResources font %d is setted as system", number);
            break;
        }
    }
    setFont(0);
    if (!hasFont())
        logError("GFontManager::setFont: Error: font not found;");
    m_render.setFontManager(this);
}

GFontManager::~GFontManager() {
    m_render.setFontManager(nullptr);
    for (const PlatformFont& font : m_fonts) {
        if (font.file)
            logMessage("\nGFontManager::loadResources unload font %s: ", font.path.c_str());
    }
}

const GFontFile* GFontManager::projectFont(int number) const {
    return m_resources && m_fonts[number].path.empty() ? m_resources->findFont(number) : nullptr;
}

// Tells whether the slot has a font afterwards. It does not look at wasRead, so loadResources
// tries a failed font again while setFont does not.
bool GFontManager::load(int number) {
    PlatformFont& font = m_fonts[number];
    const GFontFile* own = projectFont(number);
    if (font.file || (font.path.empty() && !own))
        return font.file != nullptr;
    font.wasRead = true;
    std::optional<std::string> bytes;
    if (!own)
        bytes = readDataFile(m_folders, font.path);
    else if (Result<std::string> read = m_resources->read(*own))
        bytes = *std::move(read);
    const std::string path = own ? own->dir + own->name : font.path;
    if (!bytes) {
        logError("PlatformFont::load font %d can not open file %s ", number, path.c_str());
        return false;
    }
    Result<std::unique_ptr<TrueTypeFont>> file = TrueTypeFont::fromBytes(std::move(*bytes));
    if (!file) {
        logError("GFontManager::PlatformFont::load ERROR font %d  %s isn't loaded: %s", number, path.c_str(),
                 file.reason().c_str());
        // Only a font that was read but could not be parsed is replaced; a missing file leaves the
        // slot empty. The last folder is used, so the list must not be empty.
        file = TrueTypeFont::fromBytes(readDataFile({m_folders.back()}, kDefaultFont).value_or(std::string()));
    }
    if (!file)
        return false;
    font.file = *std::move(file);
    font.koef = sizeFactor(number);
    logMessage("\nGFontManager::PlatformFont::load font %d with name %s is loaded ", number, path.c_str());
    return true;
}

void GFontManager::loadResources(std::span<const int> fonts) {
    logMessage("\n");
    logMessage("\nGFontManager::loadResources fonts %zu: ", fonts.size());
    for (const int number : fonts)
        logMessage("%d; ", number);
    logMessage("\n");
    for (const int number : fonts) {
        if (number >= 0 && number < kFontCount)
            load(number);
    }
}

void GFontManager::setFont(int number) {
    // A script may give a text a font that its screen does not list.
    if (number >= 0 && number < kFontCount && (m_fonts[number].file || (!m_fonts[number].wasRead && load(number)))) {
        m_current = number;
        return;
    }
    // m_current stays a valid index even when no font is loaded, so hasFont and getSize can use it
    // unchecked.
    const auto loaded = std::ranges::find_if(m_fonts, [](const PlatformFont& font) { return font.file != nullptr; });
    m_current = loaded == m_fonts.end() ? 0 : static_cast<int>(loaded - m_fonts.begin());
}

float GFontManager::sizeFactor(int number) const {
    // For font 2 and language "de", koef_2_de is tried before koef_2. The factors of a project
    // font count only when both are empty.
    for (const std::string& key :
         {formatText("koef_%d_%s", number, m_language.c_str()), formatText("koef_%d", number)}) {
        if (const std::string factor = m_config.getIcfValue("Fonts", key); !factor.empty())
            return toFloat(factor);
    }
    const GFontFile* own = projectFont(number);
    if (!own)
        return 1;
    const auto local = own->sizeFactors.find(m_language);
    return local != own->sizeFactors.end() ? local->second : own->sizeFactors.at("");
}

void GFontManager::setLanguage(std::string_view code) {
    if (code == m_language)
        return;
    m_language = code;
    // getSize multiplies by koef, so faces made under the old factors may no longer be found and
    // would only fill the atlases.
    for (int number = 0; number < kFontCount; ++number)
        m_fonts[number].koef = sizeFactor(number);
    unloadGlyphs();
}

void GFontManager::setSizeFactor(float factor) {
    // Zero, negative numbers and NaN are refused before anything is stored. The factor is not part
    // of a face's key, so faces that stayed would keep glyphs rasterised for the old one.
    if (factor > 0 && std::exchange(m_sizeFactor, factor) != factor)
        unloadGlyphs();
}

void GFontManager::restoreContext() {
    logMessage("\nGFontManager::restoreContext");
    unloadGlyphs();
}

void GFontManager::unloadGlyphs() {
    logMessage("\nGFontManager::unloadGlyphs()");
    // Quads that wait in the batch still use the atlas textures, so they are drawn before these
    // go.
    m_render.flush();
    m_faces.clear();
    m_atlases.clear();
}

void GFontManager::uploadAtlases() {
    // placeGlyph closes an atlas before it opens the next, and closing uploads, so only the last
    // can have rows to send.
    if (!m_atlases.empty())
        m_atlases.back().upload();
}

GFontManager::Face* GFontManager::currentFace() {
    const PlatformFont& font = m_fonts[m_current];
    const float size = getSize();
    // The negated comparison also refuses NaN, which would break the order of the map's keys.
    if (!font.file || !(size > 0))
        return nullptr;
    const auto [entry, isNew] = m_faces.try_emplace({m_current, size, hashOf(effects())});
    if (isNew) {
        const int configured = effects().empty() ? font.qualitySize : font.borderedQuality;
        const float quality = static_cast<float>(configured) * (size < kSmallText ? kSmallTextBoost : 1);
        // Plain text of size 16 at quality 16 is boosted to 24, rasterised with capitals 24 high
        // and drawn at 16 / 24. drawScale comes from the capped height, so text keeps its size at
        // the limit too.
        const float rasterHeight = std::min(size * m_sizeFactor * quality / kPlainQuality, kLargestRaster);
        entry->second = {rasterHeight / static_cast<float>(font.file->capHeight()), size / rasterHeight};
    }
    return &entry->second;
}

// The reference stays good while more glyphs are added, as unordered_map does not move its
// elements, but not past unloadGlyphs.
const GFontManager::FontGlyph& GFontManager::findGlyph(Face& face, char32_t character) {
    const auto [entry, isNew] = face.glyphs.try_emplace(character);
    if (isNew)
        entry->second = prepareGlyph(face.scale, character);
    return entry->second;
}

GFontManager::FontGlyph GFontManager::prepareGlyph(float scale, char32_t character) {
    const TrueTypeFont& font = *m_fonts[m_current].file;
    const TrueTypeFont::Glyph found =
        font.findGlyph(character == kNoBreakSpace || character == U'\n' ? U' ' : character);
    if (found.number == 0)
        logWithConsole("\nGFontManager::PlatformFont::prepareGlyph ERROR glyph %d is not found!!!\n",
                       static_cast<int>(character));
    TrueTypeFont::Raster raster = font.rasterise(found, scale, std::min(m_atlasWidth, m_atlasHeight));
    FontGlyph glyph{raster.advance, {static_cast<float>(raster.left), static_cast<float>(raster.top)}};
    // A glyph without pixels, such as a space, keeps its advance but gets no atlas, and drawGlyph
    // passes over it.
    if (raster.pixels.empty())
        return glyph;
    for (const IGTextEffectBorder& effect : effects())
        raster.pixels = withBorder(raster.pixels, effect);
    placeGlyph(raster.pixels, glyph);
    return glyph;
}

void GFontManager::placeGlyph(const Bitmap& bitmap, FontGlyph& glyph) {
    // Only the newest atlas is tried, and it is closed for good once a bitmap does not fit. Adding
    // to the end of a deque leaves its elements in place, so the atlas pointers of earlier glyphs
    // stay valid.
    std::optional<GRect> place = m_atlases.empty() ? std::nullopt : m_atlases.back().insert(bitmap);
    if (!place) {
        if (!m_atlases.empty())
            m_atlases.back().close();
        logMessage("\nGFontManager::PlatformFont::createAtlas start \n");
        const bool dump = m_config.getIcfInt("Fonts", "saveAtlas") == 1;
        place = m_atlases.emplace_back(m_render, m_atlasWidth, m_atlasHeight, m_atlasCounter++, dump).insert(bitmap);
    }
    constexpr int kMargin = TrueTypeFont::kMargin;
    glyph.atlas = &m_atlases.back();
    // With a margin of 2, say, a bitmap of 30x40 placed at (100, 0) is drawn from 26x36 pixels at
    // (102, 2).
    glyph.source = {place->x + kMargin, place->y + kMargin, place->w - 2 * kMargin, place->h - 2 * kMargin};
}

void GFontManager::drawGlyph(const FontGlyph& glyph, float x, float y) {
    if (!glyph.atlas)
        return;
    // The texture is asked for at each draw, since an atlas that grows replaces it.
    m_render.drawImage(glyph.atlas->texture(), glyph.source, IGVector3{x + glyph.offset.x, y + glyph.offset.y, 0},
                       effects().empty() ? m_render.textColor() : kWhite);
}

// drawText and drawnWidth share this walk, so a measured width takes in the same kerning and marks
// as the drawn text. Pens count raster pixels, and the callers apply drawScale.
template <typename Place>
float GFontManager::setGlyphs(Face& face, std::string_view text, Place place) {
    float pen = 0;
    std::optional<char32_t> previous;
    float previousAdvance = 0;
    for (const char32_t character : m_fonts[m_current].file->lettersOf(text)) {
        const FontGlyph& glyph = findGlyph(face, character);
        if (previous && isMark(character)) {
            // Centres a mark on the letter before it. With the pen at 20 after an advance of 20, a
            // mark 8 wide with offset 1 is placed at 0 + 6 - 1 = 5, and drawGlyph adds the offset
            // back, so it covers 6 to 14. Neither pen nor previous changes, so kerning skips
            // marks.
            const float spare = previousAdvance - static_cast<float>(glyph.source.w);
            place(glyph, pen - previousAdvance + spare / 2 - glyph.offset.x);
            continue;
        }
        if (previous)
            pen += m_fonts[m_current].file->kerning(*previous, character, face.scale);
        place(glyph, pen);
        pen += previousAdvance = glyph.advance;
        previous = character;
    }
    return pen;
}

void GFontManager::drawText(std::string_view text, float x, float y) {
    Face* face = currentFace();
    if (!face)
        return;
    // The transform is left changed, so whoever calls this has to restore it. Moving comes before
    // scaling, which keeps x and y in the caller's units.
    m_render.translate(x, y + getSize() / 2);
    m_render.scale(face->drawScale, face->drawScale);
    setGlyphs(*face, text, [this](const FontGlyph& glyph, float pen) { drawGlyph(glyph, pen, 0); });
}

float GFontManager::drawnWidth(std::string_view text) {
    Face* face = currentFace();
    return face ? setGlyphs(*face, drawnText(text), [](const FontGlyph&, float) {}) * face->drawScale : 0;
}

void GFontManager::drawChar(char32_t character, float x, float y) {
    if (Face* face = currentFace()) {
        m_render.scale(face->drawScale, face->drawScale);
        drawGlyph(findGlyph(*face, character), x, y);
    }
}

float GFontManager::textWidth(std::string_view text) {
    Face* face = currentFace();
    if (!face)
        return 0;
    float width = 0;
    // Adds up advances without kerning, so the result can differ from drawnWidth. Advances of 10
    // and 12 at a drawScale of 0.5 give 11.
    for (const char32_t character : decodeUtf8(drawnText(text)))
        width += isMark(character) ? 0 : findGlyph(*face, character).advance;
    return width * face->drawScale;
}

float GFontManager::charWidth(char32_t character) {
    Face* face = currentFace();
    return face ? findGlyph(*face, character).advance * face->drawScale : 0;
}

} // namespace tessarine::viewer
