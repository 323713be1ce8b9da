/*
 * Turns text from the order in which it is read into the order in which it is drawn, and back,
 * with FriBidi. Both ways go through `reorder`, which handles a single line: it finds the levels,
 * joins and mirrors, and then puts the characters in their places. `drawnLine` has it join the
 * letters and chooses the side by `directionOf`, while `writtenForm` fixes the side and leaves the
 * letters as they are. `turned` splits a text into lines for both and puts the last line first.
 */
#include "common/bidi/WritingOrder.h"

#include <algorithm>
#include <numeric>

#include <fribidi.h>

namespace tessarine {
namespace {

constexpr char32_t kFirstFromRight = 0x0590;
constexpr std::u32string_view kLineEnds = U"|#";

// Direction controls such as U+202B also count as right to left, but not as letters. The
// comparison spares most Latin text the lookup.
bool isFromRight(char32_t character) {
    return character >= kFirstFromRight && FRIBIDI_IS_RTL(fribidi_get_bidi_type(character)) &&
           FRIBIDI_IS_LETTER(fribidi_get_bidi_type(character));
}

// The two blocks of Arabic presentation forms. The second ends before U+FEFF, which is no letter
// but the byte order mark.
bool isJoined(char32_t character) {
    return (character >= 0xFB50 && character < 0xFE00) || (character >= 0xFE70 && character < 0xFEFF);
}

/// Marks that only guide the order and the joining, and what ligatures leave behind.
bool isInvisible(char32_t character) {
    return (character >= 0x200B && character <= 0x200F) || (character >= 0x202A && character <= 0x202E) ||
           (character >= 0x2066 && character <= 0x2069) || character == FRIBIDI_CHAR_FILL;
}

bool isFromLeft(char32_t character) {
    return fribidi_get_bidi_type(character) == FRIBIDI_TYPE_LTR;
}

bool isMostlyFromRight(std::u32string_view text) {
    return std::ranges::count_if(text, isFromRight) > std::ranges::count_if(text, isFromLeft);
}

FriBidiParType directionOf(std::u32string_view line, std::u32string_view whole) {
    const auto first = std::ranges::find_if(line, [](char32_t c) { return isFromRight(c) || isFromLeft(c); });
    const bool beginsRight = first != line.end() && isFromRight(*first);
    // A line with no letter from the right stays left to right, even in an Arabic text. One that
    // begins with a foreign name goes by the whole: 5 Arabic letters against 3 Latin ones make it
    // run from the right, 5 against 5 do not.
    return beginsRight || (runsFromRight(line) && isMostlyFromRight(whole)) ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
}

/// Lam takes an alef in also when signs stand between them.
void joinLamAndAlef(std::vector<FriBidiChar>& text, std::vector<FriBidiStrIndex>& order) {
    constexpr FriBidiChar kLam = 0x0644;
    constexpr std::u32string_view kAlefs = U"\u0622\u0623\u0625\u0627";
    // A lam, at least one sign and an alef take three characters. An alef right after its lam
    // needs no move.
    for (std::size_t lam = 0; lam + 2 < text.size(); ++lam) {
        std::size_t alef = lam + 1;
        while (text[lam] == kLam && alef + 1 < text.size() && isMark(text[alef]))
            ++alef;
        if (alef == lam + 1 || kAlefs.find(text[alef]) == kAlefs.npos)
            continue;
        const auto place = static_cast<std::ptrdiff_t>(alef);
        const auto next = static_cast<std::ptrdiff_t>(lam + 1);
        // Lam, sign, sign, alef becomes lam, alef, sign, sign, so that the shaping finds the pair
        // side by side. `order` turns alike, from 0 1 2 3 to 0 3 1 2, and still names the written
        // places.
        std::rotate(text.begin() + next, text.begin() + place, text.begin() + place + 1);
        std::rotate(order.begin() + next, order.begin() + place, order.begin() + place + 1);
    }
}

DrawnLine reorder(std::u32string_view line, FriBidiParType direction, FriBidiFlags shaping) {
    const auto length = static_cast<FriBidiStrIndex>(line.size());
    std::vector<FriBidiChar> text(line.begin(), line.end());
    std::vector<FriBidiCharType> types(line.size());
    std::vector<FriBidiBracketType> brackets(line.size());
    std::vector<FriBidiLevel> levels(line.size());
    std::vector<FriBidiJoiningType> joining(line.size());
    std::vector<FriBidiStrIndex> order(line.size());
    std::iota(order.begin(), order.end(), 0);
    joinLamAndAlef(text, order);
    fribidi_get_bidi_types(text.data(), length, types.data());
    fribidi_get_bracket_types(text.data(), length, types.data(), brackets.data());
    DrawnLine drawn;
    // 0 means that FriBidi failed; the caller then gets an empty line.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()) == 0)
        return drawn;
    fribidi_get_joining_types(text.data(), length, joining.data());
    fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
    // Brackets are mirrored whatever `shaping` holds, so `writtenForm` turns them back by the same
    // step.
    fribidi_shape(shaping | FRIBIDI_FLAG_SHAPE_MIRRORING, levels.data(), length, joining.data(), text.data());
    // Copied first, since the reordering may write to `levels`.
    const std::vector<FriBidiLevel> writtenLevels = levels;
    // The flag keeps each mark behind its letter when a run is reversed.
    if (fribidi_reorder_line(FRIBIDI_FLAG_REORDER_NSM, types.data(), length, 0, direction, levels.data(), text.data(),
                             order.data()) == 0)
        return drawn;
    // The three lists grow together and stay equally long. Skipped characters can make them
    // shorter than the written line, so a place in it has to be looked up in `sources`.
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (isInvisible(text[i]))
            continue;
        const auto source = static_cast<std::size_t>(order[i]);
        drawn.text += static_cast<char32_t>(text[i]);
        drawn.sources.push_back(source);
        drawn.fromRight.push_back(FRIBIDI_LEVEL_IS_RTL(writtenLevels[source]) != 0);
    }
    return drawn;
}

/// Each line, the last one first.
template <typename Turn>
std::u32string turned(std::u32string_view text, Turn turn) {
    std::u32string lines;
    // Works from the end: "AB|CD" gives CD turned, then "|", then AB turned. Empty lines keep
    // their separators, so "AB|" begins with "|". The loop ends after the piece that has no
    // separator before it.
    for (std::size_t end = text.size(); end != text.npos;) {
        end = text.find_last_of(kLineEnds);
        const std::size_t start = end == text.npos ? 0 : end + 1;
        if (start < text.size())
            lines += turn(text.substr(start)).text;
        if (end != text.npos)
            lines += text[end];
        text = text.substr(0, end);
    }
    return lines;
}

} // namespace

bool runsFromRight(std::u32string_view text) {
    return std::ranges::any_of(text, isFromRight);
}

DrawnLine drawnLine(std::u32string_view written, std::u32string_view whole) {
    if (written.empty())
        return {};
    return reorder(written, directionOf(written, whole.empty() ? written : whole), FRIBIDI_FLAGS_ARABIC);
}

bool isMark(char32_t character) {
    constexpr char32_t kFirstMark = 0x0300;
    return character >= kFirstMark && fribidi_get_bidi_type(character) == FRIBIDI_TYPE_NSM;
}

std::u32string displayForm(std::u32string_view written) {
    // Each line is turned alone, but the whole text goes along to decide the side of a line that
    // begins with a foreign name.
    return turned(written, [&](std::u32string_view line) { return drawnLine(line, written); });
}

bool isDisplayForm(std::u32string_view text) {
    return std::ranges::any_of(text, isJoined);
}

std::u32string writtenForm(std::u32string_view displayed) {
    // Ordering a drawn line once more from the right brings back the order of reading. With no
    // shaping flags the letters keep their joined forms.
    return turned(displayed, [](std::u32string_view line) { return reorder(line, FRIBIDI_PAR_RTL, 0); });
}

} // namespace tessarine
