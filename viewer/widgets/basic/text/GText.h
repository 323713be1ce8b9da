#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/motion/GSpline.h"
#include "viewer/media/render/RenderTypes.h"
#include "viewer/widgets/basic/Fade.h"
#include "viewer/widgets/basic/text/TextLayout.h"

namespace tessarine::viewer {

/// Shows a localised text, an option's value or a literal: in pages that can be typed out and voiced, or along a path.
class GText : public GObject {
public:
    static constexpr ClassInfo kClass{"GText", "text", TypeCode::Text};
    enum class State { Beg, Start, Open, Run, Pause, Wait, Next, Prev, First, Last, Close, End, UpdateSound, Cross };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void sayToAll(Broadcast message) override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hasFadedOut() const override { return is(State::End) || GObject::hasFadedOut(); }

    /// Both show the first page at once.
    void setText(std::string_view text, Marks marks = Marks::All);
    void setTextId(int row, int sense = 0);
    /// The name is replaced by the value wherever it stands in the text, from the next layout on.
    void setVariable(std::string_view name, std::string_view value);
    void setVariableInt(std::string_view name, std::int64_t value) { setVariable(name, std::to_string(value)); }

    [[nodiscard]] const TextLayout& layout() const { return m_layout; }
    [[nodiscard]] int currentPage() const { return m_page; }

protected:
    void readParams() override;
    void reset() override;
    void goOn() override;
    bool needsReset() const override;
    void enterState(int code) override;
    void onDestroy() override { stopVoice(0); }

private:
    /// What the second colour marks while the text is typed.
    enum class Light { None, Word, Letters, AllSoFar };

    [[nodiscard]] bool hasText() const { return !m_letters.empty() || !m_layout.words().empty(); }
    [[nodiscard]] int lastPage() const { return std::max(m_layout.pageCount() - 1, 0); }
    void beginAnew();
    void showFirstPage(State fallback);
    void readStyle();
    void readContent();
    void readVariables();
    void enterInitialState(State fallback);
    /// With the values that it shows, as they are now.
    [[nodiscard]] std::string currentText();
    [[nodiscard]] std::string sourceName() const;
    /// Shows another value at once.
    void follow();
    [[nodiscard]] std::string sourceText();
    /// Whether it shows what `setText` has given it, which names no option.
    [[nodiscard]] bool isGiven() const;
    void format();
    void layOutLines(const std::string& text);
    void layOutLetters(const std::string& text);
    void storeBounds();
    void selectFont() const;
    [[nodiscard]] int pageFor(State request);
    void showPage(State request);
    void type();
    void nextWord();
    void turnPage();
    void playVoice();
    void stopVoice(int fadeMs);
    void drawWords(IGRender& render) const;
    /// The first `lit` letters that are read, in the second colour.
    void drawWord(IGRender& render, const TextLayout::Word& word, std::size_t lit) const;
    void drawLetters(IGRender& render) const;
    void drawStrokes(IGRender& render) const;

    TextLayout m_layout;
    /// What is laid out, and where it comes from.
    std::string m_text;
    std::string m_sourceName;
    std::optional<std::string> m_given;
    Marks m_marks = Marks::All;
    GBreakedSpline m_path;
    std::vector<TextLetter> m_letters;
    std::vector<std::pair<std::string, std::string>> m_variables;
    /// One sound for each page.
    std::vector<int> m_voices;
    std::optional<IGTextEffectBorder> m_border;
    GClip m_strokeImage = clip;
    IGColor m_color1;
    IGColor m_color2;
    Light m_light = Light::None;
    int m_font = 0;
    int m_fontSize = 0;
    float m_lineHeight = 0;
    Fade m_fade;
    float m_tmBeg = 0;
    float m_tmShw = 0;
    float m_tmCls = 0;
    float m_tmLt = 0;
    float m_tmWd = 0;
    float m_tmSn = 0;
    int m_page = 0;
    std::size_t m_word = 0;
    std::size_t m_lettersShown = 0;
    int m_voiceChannel = -1;
    /// The page has a voice that cannot be played.
    bool m_isUnheard = false;
    /// When its parameters were last read.
    bool m_wasVisible = true;
    bool m_autoAdvance = false;
    bool m_crossed = false;
};

} // namespace tessarine::viewer
