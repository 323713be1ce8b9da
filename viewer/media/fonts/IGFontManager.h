#pragma once

#include "viewer/media/render/RenderTypes.h"

#include <span>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

/// Draws and measures UTF-8 text in the chosen font and size. Objects mostly reach it through the renderer.
class IGFontManager {
public:
    static constexpr int kFontCount = 11;

    virtual ~IGFontManager() = default;

    /// A font that is not loaded gives way to the first one that is.
    virtual void setFont(int number) = 0;
    [[nodiscard]] virtual int getFont() const = 0;
    /// The height of the capitals, before the font's own factor.
    virtual void setSize(float size) = 0;
    void select(int number, int size) {
        setFont(number);
        setSize(static_cast<float>(size));
    }
    /// The height of the capitals as they are drawn.
    [[nodiscard]] virtual float getSize() const = 0;
    /// How much the window magnifies the layout. Glyphs are rasterised that much larger and keep their size.
    virtual void setSizeFactor(float factor) = 0;
    void addEffect(const IGTextEffectBorder& effect) { m_effects.push_back(effect); }
    void clearEffects() { m_effects.clear(); }
    [[nodiscard]] const std::vector<IGTextEffectBorder>& effects() const { return m_effects; }

    // Both change the renderer's transform; the caller saves it.
    /// `y` is the middle of the capitals.
    virtual void drawText(std::string_view text, float x, float y) = 0;
    /// (x, y) is the pen on the baseline, in pixels of the rasterised glyph.
    virtual void drawChar(char32_t character, float x, float y) = 0;
    /// Without kerning. Lines break by it, so that finished games keep theirs.
    [[nodiscard]] virtual float textWidth(std::string_view text) = 0;
    /// With kerning, as it is drawn.
    [[nodiscard]] virtual float drawnWidth(std::string_view text) = 0;
    [[nodiscard]] virtual float charWidth(char32_t character) = 0;

    /// Loads those of the fonts that are configured. They stay loaded.
    virtual void loadResources(std::span<const int> fonts) = 0;
    /// Applies the fonts' size factors for a language.
    virtual void setLanguage(std::string_view code) = 0;
    /// Sends new glyphs to their textures. The renderer calls it before it draws.
    virtual void uploadAtlases() = 0;
    /// Forgets all glyphs, whose textures may be lost.
    virtual void restoreContext() = 0;

private:
    std::vector<IGTextEffectBorder> m_effects;
};

} // namespace tessarine::viewer
