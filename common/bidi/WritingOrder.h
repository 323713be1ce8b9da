#pragma once

// Arabic and Hebrew run from right to left. Texts are written and kept in the order in which they are read; whoever
// sets their characters side by side needs them as they are drawn.

#include <string>
#include <string_view>
#include <vector>

namespace tessarine {

/// Whether a text has letters that run from right to left. Any other is drawn as it is written.
[[nodiscard]] bool runsFromRight(std::u32string_view text);

/// The characters of a line from left to right, with joined letters and mirrored brackets.
struct DrawnLine {
    std::u32string text;
    /// Which character of the written line each of them stands for.
    std::vector<std::size_t> sources;
    /// Whether what follows it in the written line is drawn to its left.
    std::vector<bool> fromRight;
};

/// An Arabic line may begin with a foreign name: then most letters of the whole text, where the line is only a part of
/// one, decide on which side it begins.
[[nodiscard]] DrawnLine drawnLine(std::u32string_view written, std::u32string_view whole = {});

/// Whether a character is set over or under the one before it.
[[nodiscard]] bool isMark(char32_t character);

/// What the texts base keeps beside an Arabic text, for players that only set characters from left to right and fill
/// their lines from the text's end: each line as it is drawn, the last one first. "|" and "#" end a line.
[[nodiscard]] std::u32string displayForm(std::u32string_view written);

/// Whether a text is a display form. Only these have letters that are joined already.
[[nodiscard]] bool isDisplayForm(std::u32string_view text);

/// The order in which a display form was written.
[[nodiscard]] std::u32string writtenForm(std::u32string_view displayed);

} // namespace tessarine
