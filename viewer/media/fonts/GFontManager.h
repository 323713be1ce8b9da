#pragma once

#include "viewer/media/DataFolders.h"
#include "viewer/media/fonts/FontAtlas.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/fonts/TrueTypeFont.h"

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <unordered_map>

namespace tessarine::viewer {

class GameConfig;
class GRes;
struct GFontFile;

/// Draws the TrueType fonts of the game's settings. Each glyph is rasterised once for a size and border, into atlases
/// that all fonts share. It is the renderer's font manager for as long as it lives.
///
/// A number that the settings leave out stands for the font of that number in the project's resource base.
class GFontManager final : public IGFontManager {
public:
    GFontManager(IGRender& render, const GameConfig& config, DataFolders folders, GRes* resources = nullptr);
    ~GFontManager() override;

    /// Without a font nothing is drawn and every text measures 0.
    [[nodiscard]] bool hasFont() const { return m_fonts[m_current].file != nullptr; }

    void setFont(int number) override;
    [[nodiscard]] int getFont() const override { return m_current; }
    void setSize(float size) override { m_size = size; }
    [[nodiscard]] float getSize() const override { return m_size * m_fonts[m_current].koef; }
    void setSizeFactor(float factor) override;
    void drawText(std::string_view text, float x, float y) override;
    void drawChar(char32_t character, float x, float y) override;
    [[nodiscard]] float textWidth(std::string_view text) override;
    [[nodiscard]] float drawnWidth(std::string_view text) override;
    [[nodiscard]] float charWidth(char32_t character) override;
    void loadResources(std::span<const int> fonts) override;
    void setLanguage(std::string_view code) override;
    void uploadAtlases() override;
    void restoreContext() override;

private:
    static constexpr int kPlainQuality = 16;

    struct PlatformFont {
        /// Empty for a slot that is not configured.
        std::string path;
        /// Above `kPlainQuality` glyphs are rasterised larger than they are drawn.
        int qualitySize = kPlainQuality;
        /// The same on any screen, since a border is painted in pixels of the raster.
        int borderedQuality = kPlainQuality;
        float koef = 1;
        std::unique_ptr<TrueTypeFont> file;
        /// Not for each text anew if its file is damaged.
        bool wasRead = false;
    };
    struct FontGlyph {
        float advance = 0;
        GVec2f offset;
        /// Null for a glyph without pixels.
        const FontAtlas* atlas = nullptr;
        GRect source;
    };
    /// The glyphs of one font, size and list of effects.
    struct Face {
        /// Raster pixels for a font unit, and screen pixels for a raster pixel.
        float scale = 0;
        float drawScale = 1;
        std::unordered_map<char32_t, FontGlyph> glyphs;
    };

    bool load(int number);
    /// Null for a slot that the settings fill.
    [[nodiscard]] const GFontFile* projectFont(int number) const;
    [[nodiscard]] float sizeFactor(int number) const;
    /// Null without a font, and for a size that shows nothing.
    [[nodiscard]] Face* currentFace();
    const FontGlyph& findGlyph(Face& face, char32_t character);
    [[nodiscard]] FontGlyph prepareGlyph(float scale, char32_t character);
    void placeGlyph(const Bitmap& bitmap, FontGlyph& glyph);
    void drawGlyph(const FontGlyph& glyph, float x, float y);
    /// Calls `place` with each glyph and its pen. Gives the pen after the last.
    template <typename Place>
    float setGlyphs(Face& face, std::string_view text, Place place);
    void unloadGlyphs();

    IGRender& m_render;
    const GameConfig& m_config;
    DataFolders m_folders;
    GRes* m_resources;
    std::array<PlatformFont, kFontCount> m_fonts;
    int m_current = 0;
    float m_size = 16;
    float m_sizeFactor = 1;
    std::string m_language;
    std::map<std::tuple<int, float, std::uint64_t>, Face> m_faces;
    int m_atlasWidth;
    int m_atlasHeight;
    int m_atlasCounter = 0;
    std::deque<FontAtlas> m_atlases;
};

} // namespace tessarine::viewer
