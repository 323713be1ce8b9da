#pragma once

#include <compare>
#include <cstdarg>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#if defined(__MINGW32__) // where "printf" means Microsoft's older rules
#define TESSARINE_PRINTF(formatIndex, firstIndex) __attribute__((format(gnu_printf, formatIndex, firstIndex)))
#else
#define TESSARINE_PRINTF(formatIndex, firstIndex) __attribute__((format(printf, formatIndex, firstIndex)))
#endif

namespace tessarine::viewer {

// Numbers are read from the start of a text, after blanks, and end at the first character that does not fit. A text
// that starts with no number gives 0, and one that is too large gives the nearest value. No locale is involved.

[[nodiscard]] int toInt(std::string_view text);
[[nodiscard]] std::int64_t strToInt64(std::string_view text);
[[nodiscard]] std::uint64_t toUInt64(std::string_view text);
/// A decimal comma counts as a point. Always finite: "inf", "nan" and what not even a double holds give 0.
[[nodiscard]] float toFloat(std::string_view text);
/// With or without "0x"; "-1" is 0xFFFFFFFF. Nothing when the text starts with no hexadecimal digit.
[[nodiscard]] std::optional<std::uint32_t> parseHex(std::string_view text);
/// Nothing unless the whole text is one finite number. A decimal comma counts as a point.
[[nodiscard]] std::optional<double> parseNumber(std::string_view text);
/// Two numbers compare as numbers, anything else as text. A missing value is 0 beside a number.
[[nodiscard]] std::partial_ordering compareValues(std::string_view left, std::string_view right);

/// Every integer of a text, whatever stands between them: "3, -2,x7" gives 3, -2 and 7.
[[nodiscard]] std::vector<int> parseIntList(std::string_view text);
[[nodiscard]] std::vector<float> parseFloatList(std::string_view text);
[[nodiscard]] std::string joinInts(std::span<const int> values, std::string_view separator = ", ");

/// With exactly that many decimals.
[[nodiscard]] std::string formatFixed(double value, int decimals);
/// The shortest text without exponent that reads back the same; a whole number has no decimals.
[[nodiscard]] std::string formatNumber(double value);
[[nodiscard]] std::string formatNumber(float value);
[[nodiscard]] std::string formatText(const char* format, ...) TESSARINE_PRINTF(1, 2);
[[nodiscard]] std::string formatTextV(const char* format, std::va_list arguments) TESSARINE_PRINTF(1, 0);

/// The pieces between any of the delimiters, without the empty ones. They point into `text`.
[[nodiscard]] std::vector<std::string_view> strTok(std::string_view text, std::string_view delimiters);
[[nodiscard]] std::string strReplaceAll(std::string_view text, std::string_view pattern, std::string_view replacement);
[[nodiscard]] std::string_view trimmed(std::string_view text);
[[nodiscard]] std::string_view withoutByteOrderMark(std::string_view text);
/// Changes ASCII letters only.
[[nodiscard]] std::string toUpper(std::string_view text);
[[nodiscard]] std::string toLower(std::string_view text);
/// What follows the last "."; empty without one.
[[nodiscard]] std::string getFileExt(std::string_view name);
/// With "/" for every "\".
[[nodiscard]] std::string withForwardSlashes(std::string_view path);
/// Percent-encodes all but letters, digits and "-._~".
[[nodiscard]] std::string urlEncode(std::string_view text);

/// A byte that is not valid UTF-8 becomes U+FFFD.
[[nodiscard]] std::u32string decodeUtf8(std::string_view text);
[[nodiscard]] std::string encodeUtf8(std::u32string_view text);
void appendUtf8(std::string& text, char32_t character);
[[nodiscard]] bool isValidUtf8(std::string_view text);
/// The first `count` characters.
[[nodiscard]] std::string_view utf8Prefix(std::string_view text, std::size_t count);
[[nodiscard]] std::string fromWindows1251(std::string_view text);
/// Turns the Russian letters of a UTF-8 text into Windows-1251 bytes and leaves the rest.
[[nodiscard]] std::string toLogCodePage(std::string_view text);

} // namespace tessarine::viewer
