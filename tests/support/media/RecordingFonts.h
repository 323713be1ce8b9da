/*
 * Stands in for the font manager: it measures text by a fixed rule and records each drawn text
 * with the font, size, colour and opacity in force at that moment. It registers itself with the
 * renderer when made and withdraws when destroyed, so the renderer has to outlive it. The records
 * belong to one frame, known by the renderer's frame count.
 */
#pragma once

#include "viewer/base/Text.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/render/IGRender.h"

#include <string>
#include <vector>

namespace tessarine::test {

/// Fonts in which every character is half as wide as the size. Keeps the texts of the last frame.
class RecordingFonts final : public viewer::IGFontManager {
public:
    struct DrawnText {
        std::string text;
        /// On the screen: the left end, at the middle of the capitals.
        viewer::GVec2f position;
        int font;
        float size;
        viewer::IGColor color;
        float alpha;
        std::vector<viewer::IGTextEffectBorder> effects;
    };

    explicit RecordingFonts(viewer::IGRender& render) : m_render(render) { render.setFontManager(this); }
    ~RecordingFonts() override { m_render.setFontManager(nullptr); }

    std::vector<int> loaded;
    std::string language;
    // Only kept for tests to read; the widths below do not use it.
    float sizeFactor = 1;

    [[nodiscard]] std::vector<DrawnText> drawn() const {
        // The list may still hold an older frame's texts when the current one has drawn none, so
        // the frame is checked here as well.
        return m_frame == m_render.frameCount() ? m_drawn : std::vector<DrawnText>();
    }

    void setFont(int number) override { m_font = number; }
    [[nodiscard]] int getFont() const override { return m_font; }
    void setSize(float size) override { m_size = size; }
    [[nodiscard]] float getSize() const override { return m_size; }
    void setSizeFactor(float factor) override { sizeFactor = factor; }
    void drawText(std::string_view text, float x, float y) override {
        // The first text of a new frame drops those of the former one, so the comparison has to
        // come before m_frame is updated.
        if (m_frame != m_render.frameCount())
            m_drawn.clear();
        m_frame = m_render.frameCount();
        // Transformed at once, since the renderer's transform may be another by the time a test
        // looks.
        const viewer::IGVector3 at = m_render.transformPoint({x, y, 0});
        m_drawn.push_back(
            {std::string(text), {at.x, at.y}, m_font, m_size, m_render.textColor(), m_render.alpha(), effects()});
    }
    void drawChar(char32_t character, float x, float y) override {
        drawText(viewer::encodeUtf8({&character, 1}), x, y);
    }
    float textWidth(std::string_view text) override {
        // Counts decoded characters, not bytes: four of them at size 16 are 4 * 16 / 2 = 32 wide.
        return static_cast<float>(viewer::decodeUtf8(viewer::drawnText(text)).size()) * m_size / 2;
    }
    float drawnWidth(std::string_view text) override { return textWidth(text); }
    float charWidth(char32_t) override { return m_size / 2; }
    void loadResources(std::span<const int> fonts) override { loaded.assign(fonts.begin(), fonts.end()); }
    void setLanguage(std::string_view code) override { language = code; }
    void uploadAtlases() override {}
    void restoreContext() override {}

private:
    viewer::IGRender& m_render;
    std::vector<DrawnText> m_drawn;
    int m_frame = 0;
    int m_font = 0;
    float m_size = 16;
};

} // namespace tessarine::test
