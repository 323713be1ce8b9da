/*
 * Reads and formats numbers, cuts and replaces text, and converts between UTF-8, code points and
 * Windows-1251. The number readers share one path: numberStart drops what std::from_chars would
 * refuse, and the helpers built on it settle overflow and failure. All reading of UTF-8 goes
 * through takeCharacter, which shortens the caller's view, and all writing through appendUtf8. The
 * functions keep no state between calls; those that return views point into the caller's text,
 * which must outlive them.
 */
#include "viewer/base/Text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kBlanks = " \t\r\n";
constexpr char32_t kReplacementCharacter = 0xFFFD;
/// Holds any double written without an exponent.
using NumberBuffer = std::array<char, 400>;

// Drops the blanks and one "+", which std::from_chars does not accept. For a text of blanks alone
// the search gives npos, so the minimum with the size removes everything.
std::string_view numberStart(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    if (text.starts_with('+'))
        text.remove_prefix(1);
    return text;
}

// On a text without a number std::from_chars leaves the value at 0. An unsigned type takes no
// minus sign, so "-1" gives 0 there.
template <typename Integer>
Integer leadingInteger(std::string_view text) {
    text = numberStart(text);
    Integer value = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc::result_out_of_range)
        return text.starts_with('-') ? std::numeric_limits<Integer>::min() : std::numeric_limits<Integer>::max();
    return value;
}

/// Reads a float and tells how many characters it took.
std::pair<float, std::size_t> leadingFloat(std::string_view text) {
    constexpr double kLargest = std::numeric_limits<float>::max();
    double value = 0;
    const char* end = std::from_chars(text.data(), text.data() + text.size(), value).ptr;
    // The number is read as a double first, so "1e39" becomes the largest float, not an infinity.
    // Beyond the range of a double the value stays 0, but the length still covers the whole
    // number.
    return {std::isfinite(value) ? static_cast<float>(std::clamp(value, -kLargest, kLargest)) : 0.0F,
            static_cast<std::size_t>(end - text.data())};
}

template <typename Real>
std::string shortest(Real value) {
    // Also turns negative zero into "0", which would otherwise print as "-0".
    if (value == 0 || !std::isfinite(value))
        return "0";
    NumberBuffer buffer;
    // Calling it with the caller's own type matters: 0.1F gives "0.1", but the same value widened
    // to double would give "0.10000000149011612".
    return {buffer.data(),
            std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::fixed).ptr};
}

std::string shiftLetters(std::string_view text, char from, char to) {
    constexpr int kLetters = 26;
    std::string result(text);
    for (char& c : result) {
        if (c >= from && c < from + kLetters)
            c = static_cast<char>(c - from + to);
    }
    return result;
}

/// Within Unicode, and no surrogate.
bool isCharacter(char32_t code) {
    return code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
}

/// Takes one character off the text; nothing for a byte that starts no valid sequence.
std::optional<char32_t> takeCharacter(std::string_view& text) {
    const auto lead = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (lead < 0x80)
        return lead;
    const std::size_t following = lead >= 0xF0 ? 3 : (lead >= 0xE0 ? 2 : 1);
    // 0x80 to 0xBF only continue a sequence, 0xC0 and 0xC1 could only start too long a form, and
    // above 0xF4 lies nothing in Unicode.
    if (lead < 0xC2 || lead > 0xF4 || text.size() < following)
        return std::nullopt;
    // Keeps the payload bits of the lead byte: five, four or three for one, two or three following
    // bytes. For D0 81 that is 0x10, and the loop makes it 0x10 << 6 | 0x01 = 0x401.
    char32_t character = lead & (0x3FU >> following);
    for (std::size_t i = 0; i < following; ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        if ((byte & 0xC0) != 0x80)
            return std::nullopt;
        character = character << 6 | (byte & 0x3FU);
    }
    // Too long a form and a surrogate are what text in another code page happens to look like.
    constexpr char32_t kLowest[]{0, 0x80, 0x800, 0x10000};
    if (character < kLowest[following] || !isCharacter(character))
        return std::nullopt;
    // The following bytes are taken only now that the whole sequence has proved valid.
    text.remove_prefix(following);
    return character;
}

/// Whoever writes numbers with a comma does so everywhere.
std::string withPoint(std::string_view number) {
    return strReplaceAll(number, ",", ".");
}

} // namespace

int toInt(std::string_view text) {
    return leadingInteger<int>(text);
}

std::int64_t strToInt64(std::string_view text) {
    return leadingInteger<std::int64_t>(text);
}

std::uint64_t toUInt64(std::string_view text) {
    return leadingInteger<std::uint64_t>(text);
}

float toFloat(std::string_view text) {
    // The string made by withPoint lives until the end of this statement, long enough for the
    // views into it.
    return leadingFloat(numberStart(withPoint(text))).first;
}

std::optional<std::uint32_t> parseHex(std::string_view text) {
    text = numberStart(text);
    const bool negative = text.starts_with('-');
    if (negative)
        text.remove_prefix(1);
    if (text.starts_with("0x") || text.starts_with("0X"))
        text.remove_prefix(2);
    // Wider than the result: up to 16 digits are read and the low 32 bits kept, while more
    // significant digits than that give nothing. For "-1", 0 - 1 wraps around and is cut to
    // 0xFFFFFFFF.
    std::uint64_t value = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), value, 16).ec != std::errc())
        return std::nullopt;
    return static_cast<std::uint32_t>(negative ? 0 - value : value);
}

std::optional<double> parseNumber(std::string_view text) {
    const std::string number = withPoint(numberStart(trimmed(text)));
    double value = 0;
    const char* textEnd = number.data() + number.size();
    const auto [end, error] = std::from_chars(number.data(), textEnd, value);
    // The end must be reached, so "12px" is no number, though blanks around one are fine.
    if (error != std::errc() || end != textEnd || !std::isfinite(value))
        return std::nullopt;
    return value;
}

std::partial_ordering compareValues(std::string_view left, std::string_view right) {
    const std::optional<double> a = parseNumber(left);
    const std::optional<double> b = parseNumber(right);
    // "10" is above "9" as a number, and an empty text equals "0". "10" beside "x" falls through
    // to the comparison as text, as do two empty ones.
    if ((a && (b || right.empty())) || (b && left.empty()))
        return a.value_or(0) <=> b.value_or(0);
    return left <=> right;
}

std::vector<int> parseIntList(std::string_view text) {
    constexpr std::string_view kParts = "-0123456789";
    std::vector<int> values;
    for (auto at = text.find_first_of(kParts); at != text.npos;) {
        values.push_back(toInt(text.substr(at)));
        // Skips the rest of the run of digits and signs, so "5-3" gives only 5. At the end of the
        // text the inner search gives npos, from which the outer one finds nothing.
        at = text.find_first_of(kParts, text.find_first_not_of(kParts, at));
    }
    return values;
}

std::vector<float> parseFloatList(std::string_view text) {
    constexpr std::string_view kStarts = "-0123456789";
    std::vector<float> values;
    for (auto at = text.find_first_of(kStarts); at != text.npos;) {
        const auto [value, length] = leadingFloat(text.substr(at));
        values.push_back(value);
        // Goes on after the characters that were read, or the 3 of "1e3" would count again. What
        // is left of a run is skipped: "1.2.3" gives only 1.2. A comma separates here, so "1,5"
        // gives 1 and 5.
        at = text.find_first_of(kStarts, text.find_first_not_of(".-0123456789", at + length));
    }
    return values;
}

std::string joinInts(std::span<const int> values, std::string_view separator) {
    std::string text;
    for (const int value : values) {
        if (!text.empty())
            text += separator;
        text += std::to_string(value);
    }
    return text;
}

std::string formatFixed(double value, int decimals) {
    // The largest double has 309 digits before the point; with sign, point and 40 decimals it
    // still fits the buffer.
    constexpr int kMostDecimals = 40;
    NumberBuffer buffer;
    return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::fixed,
                                         std::clamp(decimals, 0, kMostDecimals))
                               .ptr};
}

std::string formatNumber(double value) {
    return shortest(value);
}

std::string formatNumber(float value) {
    return shortest(value);
}

std::string formatText(const char* format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    std::string text = formatTextV(format, arguments);
    va_end(arguments);
    return text;
}

std::string formatTextV(const char* format, std::va_list arguments) {
    std::va_list measured;
    // Measuring uses up an argument list, and the second pass needs it from the start.
    va_copy(measured, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, measured);
    va_end(measured);
    std::string text(static_cast<std::size_t>(std::max(length, 0)), '\0');
    // The extra byte is the terminating null, which lands on the string's own. A failed
    // measurement counts as length 0 and gives an empty text.
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    return text;
}

std::vector<std::string_view> strTok(std::string_view text, std::string_view delimiters) {
    std::vector<std::string_view> tokens;
    for (auto at = text.find_first_not_of(delimiters); at != text.npos;) {
        const auto end = text.find_first_of(delimiters, at);
        // For the last token `end` is npos, and the length is then cut to what is left.
        tokens.push_back(text.substr(at, end - at));
        at = text.find_first_not_of(delimiters, end);
    }
    return tokens;
}

std::string strReplaceAll(std::string_view text, std::string_view pattern, std::string_view replacement) {
    std::string result;
    // An empty pattern would be found at 0 forever, so it changes nothing. Replacements are not
    // searched again: "aa" to "b" turns "aaa" into "ba".
    for (auto at = text.find(pattern); !pattern.empty() && at != text.npos; at = text.find(pattern)) {
        result.append(text.substr(0, at)).append(replacement);
        text.remove_prefix(at + pattern.size());
    }
    return result.append(text);
}

std::string_view trimmed(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    // When nothing but blanks was there, npos + 1 wraps to 0 and the result is empty.
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

std::string_view withoutByteOrderMark(std::string_view text) {
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    return text.substr(text.starts_with(kByteOrderMark) ? kByteOrderMark.size() : 0);
}

std::string toUpper(std::string_view text) {
    return shiftLetters(text, 'a', 'A');
}

std::string toLower(std::string_view text) {
    return shiftLetters(text, 'A', 'a');
}

std::string getFileExt(std::string_view name) {
    const auto dot = name.rfind('.');
    return dot == name.npos ? std::string() : std::string(name.substr(dot + 1));
}

std::string withForwardSlashes(std::string_view path) {
    return strReplaceAll(path, "\\", "/");
}

std::string urlEncode(std::string_view text) {
    std::string result;
    for (const char c : text) {
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                           std::string_view("-._~").find(c) != std::string_view::npos;
        // Works byte by byte, so "Ё" becomes "%D0%81". Without the cast a negative char would
        // print as eight digits.
        result += plain ? std::string(1, c) : formatText("%%%02X", static_cast<unsigned char>(c));
    }
    return result;
}

std::u32string decodeUtf8(std::string_view text) {
    std::u32string result;
    // Each character takes at least one byte, so this is always enough.
    result.reserve(text.size());
    while (!text.empty())
        result += takeCharacter(text).value_or(kReplacementCharacter);
    return result;
}

std::string encodeUtf8(std::u32string_view text) {
    std::string result;
    for (const char32_t character : text)
        appendUtf8(result, character);
    return result;
}

void appendUtf8(std::string& text, char32_t character) {
    if (!isCharacter(character))
        character = kReplacementCharacter;
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    int following = character < 0x800 ? 1 : (character < 0x10000 ? 2 : 3);
    // The shift leaves 0xC0, 0xE0 or 0xF0 in the low byte, and the cast drops the rest. U+0401
    // gives 0xC0 | 0x10 = 0xD0, then 0x81.
    text += static_cast<char>((0xFF80U >> following) | (character >> (6 * following)));
    while (following-- > 0)
        text += static_cast<char>(0x80U | ((character >> (6 * following)) & 0x3FU));
}

bool isValidUtf8(std::string_view text) {
    while (!text.empty()) {
        if (!takeCharacter(text))
            return false;
    }
    return true;
}

// Never cuts a valid sequence in two; an invalid byte counts as one character.
std::string_view utf8Prefix(std::string_view text, std::size_t count) {
    std::string_view rest = text;
    for (; count > 0 && !rest.empty(); --count)
        takeCharacter(rest);
    return text.substr(0, text.size() - rest.size());
}

std::string fromWindows1251(std::string_view text) {
    // The bytes 0x80 to 0xBF; the alphabet follows them in order.
    constexpr std::u16string_view kSigns =
        u"ЂЃ‚ѓ„…†‡€‰Љ‹ЊЌЋЏђ‘’“”•–—\uFFFD™љ›њќћџ\u00A0ЎўЈ¤Ґ¦§Ё©Є«¬\u00AD®Ї°±Ііґµ¶·ё№є»јЅѕї";
    // A sign lost or added would shift all that follow it.
    static_assert(kSigns.size() == 0x40);
    std::string result;
    for (const char c : text) {
        const char32_t byte = static_cast<unsigned char>(c);
        // 0xFF gives U+0410 + 0x3F = U+044F, the last letter "я". "Ё" and "ё" stand outside this
        // order and come from the table.
        appendUtf8(result, byte < 0x80 ? byte : (byte < 0xC0 ? kSigns[byte - 0x80] : U'А' + (byte - 0xC0)));
    }
    return result;
}

std::string toLogCodePage(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const std::string_view before = text;
        // An invalid byte counts as 0, which matches no letter, so the last branch copies it
        // unchanged.
        const char32_t character = takeCharacter(text).value_or(0);
        if (character >= U'А' && character <= U'я')
            result += static_cast<char>(0xC0 + (character - U'А'));
        else if (character == U'Ё' || character == U'ё')
            result += character == U'Ё' ? '\xA8' : '\xB8';
        else
            result += before.substr(0, before.size() - text.size());
    }
    return result;
}

} // namespace tessarine::viewer
