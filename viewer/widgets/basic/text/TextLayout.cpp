/*
 * Turns a text into placed words, grouped in lines and pages, or places single letters along a
 * path. The constructor keeps a fixed order: wrap splits the text and gives each word its height
 * and page, placeWords or orderLines finds the horizontal places and widths, and alignLines and
 * centrePages then move whole lines and pages, which needs those widths. Lines and pages are
 * ranges of indices into one list of words in reading order. Apart from this, placeOnSpline works
 * on letters that its caller has measured.
 */
#include "viewer/widgets/basic/text/TextLayout.h"

#include "common/bidi/WritingOrder.h"
#include "viewer/base/Text.h"
#include "viewer/core/motion/GSpline.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/IGFontManager.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace tessarine::viewer {
namespace {

/// A part of a text that no line break divides.
struct Piece {
    std::string_view text;
    /// Belongs to the word before it when both are on one line.
    bool continues = false;
};

/// Chinese and Japanese, which are written without blanks.
bool isIdeographic(char32_t character) {
    return (character >= 0x2E80 && character < 0xA000) || (character >= 0xF900 && character < 0xFB00) ||
           (character >= 0xFF00 && character < 0xFFF0) || (character >= 0x20000 && character < 0x40000);
}

bool mayBreakBetween(char32_t before, char32_t after) {
    constexpr std::u32string_view kNeverLast = U"（［｛「『【〈《〔“‘([{";
    constexpr std::u32string_view kNeverFirst =
        U"、。，．！？：；）］｝」』】〉》〕”’…・ー々ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ"
        U",.!?:;)]}%";
    return (isIdeographic(before) || isIdeographic(after)) && kNeverLast.find(before) == kNeverLast.npos &&
           kNeverFirst.find(after) == kNeverFirst.npos;
}

void addInPieces(std::string_view word, std::vector<Piece>& pieces) {
    // No ideograph begins with a lower byte.
    if (std::ranges::all_of(word, [](char byte) { return static_cast<unsigned char>(byte) < 0xE2; })) {
        pieces.push_back({word});
        return;
    }
    std::size_t start = 0;
    std::size_t end = 0;
    char32_t before = 0;
    for (const char32_t character : decodeUtf8(word)) {
        // The braces are evaluated from left to right, so the piece is cut before the exchange
        // moves the start. The first piece starts at 0 and continues nothing: "日本" gives "日", and
        // then "本" as its continuation.
        if (end > start && mayBreakBetween(before, character))
            pieces.push_back({word.substr(start, end - start), std::exchange(start, end) > 0});
        end += utf8Prefix(word.substr(end), 1).size();
        before = character;
    }
    pieces.push_back({word.substr(start), start > 0});
}

/// The words and the single characters that are `breaks`.
std::vector<Piece> piecesOf(std::string_view text, std::string_view breaks) {
    std::vector<Piece> pieces;
    for (std::string_view run : strTok(text, " \t\r\n\v\f")) {
        while (!run.empty()) {
            // A mark at the front is found at 0 and taken alone, through the minimum of 1: "ab|c"
            // gives "ab", "|" and "c".
            const std::string_view word = run.substr(0, std::max<std::size_t>(run.find_first_of(breaks), 1));
            addInPieces(word, pieces);
            run.remove_prefix(word.size());
        }
    }
    return pieces;
}

/// Places the words of a line of the text as they are drawn, and keeps them in the order in which they are read. One
/// whose letters run both ways may come apart.
std::vector<TextLayout::Word> inDrawnOrder(std::span<const TextLayout::Word> line, std::u32string_view text,
                                           IGFontManager& fonts) {
    const std::size_t blank = line.size();
    std::u32string written;
    std::vector<std::size_t> owners;
    for (std::size_t i = 0; i < line.size(); ++i) {
        written += decodeUtf8(line[i].text) + U' ';
        // Notes for each written character the word it comes from. "ab" and "c" give 0, 0, 2, 1,
        // 2, where 2, the number of words, stands for a blank.
        owners.resize(written.size() - 1, i);
        owners.push_back(blank);
    }
    written.pop_back();

    const DrawnLine drawn = drawnLine(written, text);
    std::map<std::size_t, TextLayout::Word> words;
    float x = line.front().pos.x;
    for (std::size_t start = 0, end = 0; start < drawn.text.size(); start = end) {
        const std::size_t owner = owners[drawn.sources[start]];
        while (end < drawn.text.size() && owners[drawn.sources[end]] == owner)
            ++end;
        const std::string part = encodeUtf8(drawn.text.substr(start, end - start));
        const float left = x;
        x += fonts.drawnWidth(markedAsDrawn(part));
        if (owner == blank)
            continue;
        // Keyed by the lowest place of the part in the written text, whichever way it runs, so
        // that the map returns the parts in reading order. The parts of a word that comes apart
        // have different keys.
        TextLayout::Word& word = words[std::min(drawn.sources[start], drawn.sources[end - 1])] = line[owner];
        word.text = part;
        word.pos.x = left;
        word.width = x - left;
        word.fromRight = drawn.fromRight[start];
    }
    std::vector<TextLayout::Word> ordered;
    for (auto& [source, word] : words)
        ordered.push_back(std::move(word));
    return ordered;
}

/// For each pair of neighbours, the room they need over the room they have.
std::vector<float> crowding(std::span<const TextLetter> letters, float overlap) {
    std::vector<float> ratios;
    for (std::size_t i = 1; i < letters.size(); ++i) {
        // The need is half of both widths less the overlap: widths of 10 and 14 with an overlap of
        // 2 need 10, which is 0.5 of a distance of 20.
        const float distance = (letters[i].pos - letters[i - 1].pos).length();
        ratios.push_back(distance > 0 ? ((letters[i - 1].width + letters[i].width) / 2 - overlap) / distance : 1);
    }
    return ratios;
}

void turnAlongPath(std::span<TextLetter> letters) {
    const std::size_t count = letters.size();
    for (std::size_t i = 1; i + 1 < count; ++i) {
        const GVec2f way = letters[i + 1].pos - letters[i - 1].pos;
        letters[i].angle = std::atan2(way.y, way.x) / kRadiansPerDegree;
    }
    if (count > 2) {
        // The ends have one neighbour each, so they carry on the turn of the letters beside them:
        // with 10 and then 14 degrees further in, the front gets 6. Of three letters, the ends
        // take the angle of the middle one.
        const std::size_t inward = count > 3 ? 2 : 1;
        letters.front().angle = 2 * letters[1].angle - letters[inward].angle;
        letters.back().angle = 2 * letters[count - 2].angle - letters[count - 1 - inward].angle;
    }
}

} // namespace

TextLayout::TextLayout(std::string_view text, const Style& style, IGFontManager& fonts) {
    const std::u32string letters = decodeUtf8(text);
    const bool fromRight = runsFromRight(letters);
    // The encoded string is a temporary that lasts until wrap returns, and wrap copies the words
    // that it keeps.
    wrap(fromRight && isDisplayForm(letters) ? encodeUtf8(writtenForm(letters)) : text, style, fonts);
    if (fromRight && !style.asWritten)
        orderLines(letters, fonts);
    else
        placeWords(fonts);
    alignLines(style);
    if (style.vertical == "c")
        centrePages(style);
}

void TextLayout::wrap(std::string_view text, const Style& style, IGFontManager& fonts) {
    // Indexed by the value of Marks, so the two must stay in the same order.
    constexpr std::string_view kBreaks[] = {"|#", "|", ""};
    const std::string_view breaks = kBreaks[static_cast<std::size_t>(style.marks)];
    const std::vector<Piece> pieces = piecesOf(text, breaks);
    const GVec2f origin = style.margin + style.shift - style.pivot;
    std::string lineText;
    int line = 0;
    int page = 0;
    for (const auto& [piece, continues] : pieces) {
        if (piece.size() == 1 && breaks.find(piece) != breaks.npos) {
            // "|" begins a line and "#" a page, at its first line. The cleared text makes the next
            // word open a new range, so "a||b" leaves the height of an empty line but no entry in
            // m_lines.
            line = piece == "|" ? line + 1 : 0;
            page += piece == "#" ? 1 : 0;
            lineText.clear();
            continue;
        }
        // Replaced after the split, so that "New_York" stays one word with a blank in it.
        const std::string word = style.marks == Marks::All ? strReplaceAll(piece, "_", " ") : std::string(piece);
        const bool joins = continues && !lineText.empty();
        if (joins)
            lineText.pop_back();
        // A single word wider than the room stays where it is, since a line without words is not
        // broken.
        if (!lineText.empty() && fonts.textWidth(lineText + word) > style.size.x - 2 * style.margin.x) {
            ++line;
            lineText.clear();
        }
        if (joins && !lineText.empty()) {
            m_words.back().text += word;
            lineText += word + ' ';
            continue;
        }
        if (lineText.empty())
            m_lines.push_back({m_words.size(), m_words.size()});
        // With a height of 20 and a gap of 4, the third line lies 68 below the origin.
        const float y = origin.y + (style.lineGap + style.lineHeight) * static_cast<float>(line) + style.lineHeight;
        m_words.push_back({word, {origin.x, y}, 0, page});
        ++m_lines.back().end;
        lineText += word + ' ';
    }
    m_lineCount = line + 1;
}

void TextLayout::placeWords(IGFontManager& fonts) {
    const float blank = fonts.drawnWidth(" ");
    for (const Range line : m_lines) {
        float x = m_words[line.first].pos.x;
        for (std::size_t i = line.first; i < line.end; ++i) {
            m_words[i].pos.x = x;
            m_words[i].width = fonts.drawnWidth(m_words[i].text);
            x += m_words[i].width + blank;
        }
    }
}

void TextLayout::orderLines(std::u32string_view text, IGFontManager& fonts) {
    std::vector<Word> words;
    std::vector<Range> lines;
    for (const Range line : m_lines) {
        const std::vector<Word> ordered = inDrawnOrder({&m_words[line.first], line.end - line.first}, text, fonts);
        // Some characters only guide the order.
        if (ordered.empty())
            continue;
        lines.push_back({words.size(), words.size() + ordered.size()});
        words.insert(words.end(), ordered.begin(), ordered.end());
    }
    m_words = std::move(words);
    m_lines = std::move(lines);
}

void TextLayout::alignLines(const Style& style) {
    const float right = style.size.x - style.pivot.x - style.margin.x;
    for (const Range line : m_lines) {
        // In a width of 100 with margins of 10, a line from 10 to 70 has 20 to spare: "c" moves it
        // by 10 and "r" by 20.
        const float spare = right - extent(line).right();
        if (style.horizontal == "c" || style.horizontal == "r")
            moveWords(line, {style.horizontal == "c" ? spare / 2 : spare, 0});
    }
}

void TextLayout::centrePages(const Style& style) {
    for (std::size_t first = 0; first < m_words.size();) {
        const Range range = page(m_words[first].page);
        const float height = m_words[range.end - 1].pos.y - m_words[first].pos.y;
        // Takes back the margin and the line height that wrap has added. In a height of 100, two
        // lines that are 40 apart come to lie at 30 and 70, before shift and pivot.
        moveWords(range, {0, (style.size.y - height) / 2 - style.margin.y - style.lineHeight});
        first = range.end;
    }
}

void TextLayout::moveWords(Range range, GVec2f way) {
    for (std::size_t i = range.first; i < range.end; ++i)
        m_words[i].pos = m_words[i].pos + way;
}

TextLayout::Range TextLayout::page(int index) const {
    // Needs the words sorted by page, which holds because wrap counts pages only upwards. An index
    // without words gives an empty range.
    const auto first = std::ranges::lower_bound(m_words, index, {}, &Word::page);
    const auto last = std::ranges::upper_bound(m_words, index, {}, &Word::page);
    return {static_cast<std::size_t>(first - m_words.begin()), static_cast<std::size_t>(last - m_words.begin())};
}

GRectf TextLayout::extent(Range line) const {
    const auto words = m_words.begin();
    const auto [left, right] = std::minmax_element(
        words + static_cast<std::ptrdiff_t>(line.first), words + static_cast<std::ptrdiff_t>(line.end),
        [](const Word& one, const Word& other) { return one.pos.x < other.pos.x; });
    return {left->pos.x, left->pos.y, right->pos.x + right->width - left->pos.x, 0};
}

GRectf TextLayout::bounds(float lineHeight) const {
    if (m_lines.empty())
        return {};
    GVec2f low = m_words.front().pos;
    GVec2f high = low;
    for (const Range line : m_lines) {
        const GRectf span = extent(line);
        low = {std::min(low.x, span.x), std::min(low.y, span.y)};
        high = {std::max(high.x, span.right()), std::max(high.y, span.y)};
    }
    // One line at 20 with a height of 20 reaches from 0 to 30: a full height above its place and
    // half of one below.
    const float top = low.y - lineHeight;
    return {low.x, top, high.x - low.x, high.y + lineHeight / 2 - top};
}

float placeOnSpline(std::span<TextLetter> letters, const GBreakedSpline& path, bool tighten, float overlap) {
    if (letters.size() < 2) {
        for (TextLetter& letter : letters)
            letter.pos = path.pointAt(0);
        return 1;
    }
    const auto gaps = static_cast<float>(letters.size() - 1);
    const auto spread = [&](float share) {
        const auto last = static_cast<float>(path.count() - 1);
        // A share of 1 uses the whole path, a smaller one the part around its middle: on a path of
        // 5 points, 0.5 runs from 1 to 3.
        for (std::size_t i = 0; i < letters.size(); ++i)
            letters[i].pos = path.pointAt(last / 2 + share * (static_cast<float>(i) * last / gaps - last / 2));
        return crowding(letters, overlap);
    };
    std::vector<float> ratios = spread(1);
    // A mean below 1 tells that the letters have room to spare, and they are drawn together by
    // that share.
    if (const float mean = std::accumulate(ratios.begin(), ratios.end(), 0.0F) / gaps; tighten && mean < 1)
        ratios = spread(mean);
    turnAlongPath(letters);
    // The most crowded pair decides how far layOutLetters shrinks the font.
    return tighten ? std::max(1.0F, std::ranges::max(ratios)) : 1;
}

} // namespace tessarine::viewer
