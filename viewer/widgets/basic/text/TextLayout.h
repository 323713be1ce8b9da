#pragma once

#include "viewer/base/Math.h"

#include <span>
#include <string>
#include <vector>

namespace tessarine::viewer {

class GBreakedSpline;
class IGFontManager;

/// The characters that stand for something else: "|" ends a line, "#" a page, and "_" is a space that does not break.
/// Names have none.
enum class Marks { All, Lines, None };

/// A text broken into words, lines and pages within a box. Lines with Arabic or Hebrew are set as those are read.
class TextLayout {
public:
    struct Style {
        GVec2f size;
        GVec2f margin;
        GVec2f shift;
        /// Where the object's origin lies in the box.
        GVec2f pivot;
        float lineHeight = 0;
        float lineGap = 0;
        /// "c" centres; horizontally, "r" aligns to the right.
        std::string horizontal;
        std::string vertical;
        Marks marks = Marks::All;
        /// Only breaks the lines, for whoever lays each of them out again.
        bool asWritten = false;
    };
    struct Word {
        /// As it is drawn, character by character from left to right.
        std::string text;
        GVec2f pos;
        float width = 0;
        int page = 0;
        /// Whether it is read from its end.
        bool fromRight = false;
    };
    /// The words from `first` up to, not including, `end`.
    struct Range {
        std::size_t first = 0;
        std::size_t end = 0;
    };

    TextLayout() = default;
    /// In the chosen font.
    TextLayout(std::string_view text, const Style& style, IGFontManager& fonts);

    [[nodiscard]] const std::vector<Word>& words() const { return m_words; }
    /// Those that hold a word.
    [[nodiscard]] const std::vector<Range>& lines() const { return m_lines; }
    /// Of the last page, empty ones included.
    [[nodiscard]] int lineCount() const { return m_lineCount; }
    [[nodiscard]] int pageCount() const { return m_words.empty() ? 0 : m_words.back().page + 1; }
    [[nodiscard]] Range page(int index) const;
    /// From the line's left end to its right, with no height.
    [[nodiscard]] GRectf extent(Range line) const;
    /// Of all pages together.
    [[nodiscard]] GRectf bounds(float lineHeight) const;

private:
    void wrap(std::string_view text, const Style& style, IGFontManager& fonts);
    void placeWords(IGFontManager& fonts);
    void orderLines(std::u32string_view text, IGFontManager& fonts);
    void alignLines(const Style& style);
    void centrePages(const Style& style);
    void moveWords(Range range, GVec2f way);

    std::vector<Word> m_words;
    std::vector<Range> m_lines;
    int m_lineCount = 0;
};

/// One letter of a text that follows a path.
struct TextLetter {
    char32_t character = 0;
    GVec2f pos;
    float angle = 0;
    float width = 0;
};

/// Spreads measured letters evenly over a path's knots and turns them along it. With `tighten`, letters that have room
/// to spare move together toward the middle. Gives the factor, at least 1, by which they are still too wide.
float placeOnSpline(std::span<TextLetter> letters, const GBreakedSpline& path, bool tighten, float overlap);

} // namespace tessarine::viewer
