/*
 * Lays out a cell's text inside a box, then draws it, strikes it through or finds a character in
 * it. Setting a text only stores it and drops the old layout; format() then fills the list of
 * placed words, which the drawing and position methods read. Until that has happened they find no
 * words and draw nothing. Positions are relative to the box, so the caller passes the box's origin
 * when drawing.
 */
#include "viewer/widgets/table/cells/CellText.h"

#include "viewer/base/Text.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr float kSingleLineHeight = 1.5F;

// Usual counts as centred. With 30 to spare the offset is 15 for the centre, 0 for Start and 30
// for End; a text larger than its box gives a negative offset and overhangs.
float offsetFor(CellText::Align align, float spare) {
    if (align == CellText::Align::Usual || align == CellText::Align::Centre)
        return spare / 2;
    return align == CellText::Align::End ? spare : 0;
}

} // namespace

void CellText::setText(std::string text, IGFontManager& fonts, Marks marks) {
    m_text = std::move(text);
    m_marks = std::max(marks, Marks::Lines);
    m_words.clear();
    m_format.reset();
    // A provisional single-line size, which holds until format() has laid the text out.
    m_size = {fonts.drawnWidth(m_text), fonts.getSize()};
}

std::string CellText::getText() const {
    if (m_words.empty())
        return m_text;
    std::string joined = m_words.front().text;
    // Words of one line share the same y, so a change of y means a line break.
    for (std::size_t i = 1; i < m_words.size(); ++i)
        joined += (m_words[i].pos.y == m_words[i - 1].pos.y ? ' ' : '\n') + m_words[i].text;
    return joined;
}

bool CellText::format(const Format& format, IGFontManager& fonts) {
    if (std::exchange(m_format, format) == format || m_text.empty())
        return false;
    GVec2f size;
    if (format.wrap) {
        size = wrap(format, fonts);
    } else {
        size = {fonts.drawnWidth(m_text), kSingleLineHeight * fonts.getSize()};
        m_words = {{drawnText(m_text), {0, fonts.getSize()}, size.x}};
        align({0, 1}, size.x, format);
    }
    // One line at font size 20 is 30 high, so in a box of 50 a centred text moves down by 10.
    for (TextLayout::Word& word : m_words)
        word.pos.y += offsetFor(format.vertical, format.box.y - size.y);
    return std::exchange(m_size, size) != size;
}

GVec2f CellText::wrap(const Format& format, IGFontManager& fonts) {
    const TextLayout layout(
        m_text, {.size = format.box, .lineHeight = fonts.getSize(), .lineGap = format.lineSkip, .marks = m_marks},
        fonts);
    m_words = layout.words();
    float widest = 0;
    for (const TextLayout::Range line : layout.lines()) {
        const float width = layout.extent(line).w;
        widest = std::max(widest, width);
        align(line, width, format);
    }
    return {widest, (format.lineSkip + fonts.getSize()) * static_cast<float>(layout.lineCount())};
}

void CellText::align(TextLayout::Range line, float width, const Format& format) {
    for (std::size_t i = line.first; i < line.end; ++i)
        m_words[i].pos.x += offsetFor(format.horizontal, format.box.x - width);
}

void CellText::draw(IGRender& render, GVec2f at) const {
    for (const TextLayout::Word& word : m_words)
        render.drawText(markedAsDrawn(word.text), at.x + word.pos.x, at.y + word.pos.y);
}

void CellText::drawStrike(IGRender& render, GVec2f at, float thickness) const {
    for (auto first = m_words.begin(); first != m_words.end();) {
        const auto end =
            std::find_if(first + 1, m_words.end(), [&](const auto& word) { return word.pos.y != first->pos.y; });
        // The bar runs from the leftmost word to the end of the rightmost, whatever their order in
        // the list.
        const auto [left, right] =
            std::minmax_element(first, end, [](const auto& one, const auto& other) { return one.pos.x < other.pos.x; });
        render.drawStateRect(at.x + left->pos.x, at.y + first->pos.y - thickness / 2,
                             right->pos.x + right->width - left->pos.x, thickness);
        first = end;
    }
}

GVec2f CellText::charPosition(std::size_t index, IGFontManager& fonts) const {
    for (const TextLayout::Word& word : m_words) {
        // The extra one stands for the space or line break after the word: in "ab cd" index 3
        // loses 3 and becomes 0, the start of "cd".
        const std::size_t length = decodeUtf8(word.text).size() + 1;
        if (index < length)
            return word.pos + GVec2f{fonts.drawnWidth(markedAsDrawn(utf8Prefix(word.text, index))), 0};
        index -= length;
    }
    return {};
}

} // namespace tessarine::viewer
