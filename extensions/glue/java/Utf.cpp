/*
 * Converts text between UTF-8, UTF-16 and the form JNI hands out. Both conversions step through
 * the text with decode, which reports one sequence at a time and lets surrogates through, so that
 * each caller settles what they mean: toUtf16 replaces them, and joinSurrogates pairs them. No
 * state is kept between calls.
 */
#include "extensions/glue/java/Utf.h"

#include <bit>
#include <cstring>

namespace tessarine::extensions {

namespace {

constexpr char32_t kReplacement = 0xFFFD;
constexpr char32_t kFirstHighSurrogate = 0xD800;
constexpr char32_t kFirstLowSurrogate = 0xDC00;
constexpr char32_t kLastSurrogate = 0xDFFF;
constexpr char32_t kFirstPairedCharacter = 0x10000;
constexpr char32_t kLastCharacter = 0x10FFFF;
constexpr int kSurrogateBits = 10;
constexpr std::size_t kSurrogateBytes = 3;

struct Sequence {
    char32_t character;
    std::size_t bytes;
};

bool isSurrogate(char32_t character) {
    return character >= kFirstHighSurrogate && character <= kLastSurrogate;
}

/// The sequence that a text begins with, which may be a surrogate.
Sequence decode(std::string_view text) {
    // Indexed by length, this rejects overlong forms: C0 80 decodes to 0, which is below 0x80, so
    // C0 counts as a bad byte.
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, kFirstPairedCharacter};
    constexpr Sequence kBadByte{kReplacement, 1};
    const auto lead = static_cast<unsigned char>(text.front());
    const auto bytes = static_cast<std::size_t>(std::countl_one(lead));
    if (bytes == 0)
        return {lead, 1};
    // One leading bit marks a stray continuation byte, and five or more start nothing valid. The
    // size check matters because substr would quietly shorten a sequence cut off at the end.
    if (bytes == 1 || bytes >= std::size(kSmallest) || bytes > text.size())
        return kBadByte;
    char32_t character = lead & (0x7FU >> bytes);
    for (const unsigned char next : text.substr(1, bytes - 1)) {
        if (std::countl_one(next) != 1)
            return kBadByte;
        character = character << 6 | (next & 0x3FU);
    }
    return character >= kSmallest[bytes] && character <= kLastCharacter ? Sequence{character, bytes} : kBadByte;
}

/// For the characters of three and four bytes.
char* encode(char32_t character, char* out) {
    const int following = character >= kFirstPairedCharacter ? 3 : 2;
    *out++ = static_cast<char>((following == 3 ? 0xF0U : 0xE0U) | character >> (6 * following));
    for (int byte = following - 1; byte >= 0; --byte)
        *out++ = static_cast<char>(0x80U | (character >> (6 * byte) & 0x3FU));
    return out;
}

} // namespace

// Stops at the terminator or at a byte above 0x7F, which is negative as a signed char.
bool isAscii(const char* text) {
    while (static_cast<signed char>(*text) > 0)
        ++text;
    return *text == '\0';
}

std::u16string toUtf16(std::string_view utf8) {
    std::u16string units;
    while (!utf8.empty()) {
        const auto [character, bytes] = decode(utf8);
        // A surrogate gives up only its first byte. Its other two then fail as stray bytes, so ED
        // A0 80 becomes three U+FFFD.
        utf8.remove_prefix(isSurrogate(character) ? 1 : bytes);
        if (character >= kFirstPairedCharacter) {
            // U+1F600 leaves 0xF600, which splits into 0x3D and 0x200 and gives the units D83D
            // DE00.
            const char32_t offset = character - kFirstPairedCharacter;
            units += static_cast<char16_t>(kFirstHighSurrogate + (offset >> kSurrogateBits));
            units += static_cast<char16_t>(kFirstLowSurrogate + offset % (1U << kSurrogateBits));
        } else {
            units += static_cast<char16_t>(isSurrogate(character) ? kReplacement : character);
        }
    }
    return units;
}

std::size_t joinSurrogates(char* text, std::size_t size) {
    constexpr char kSurrogateLead = '\xED';
    char* out = static_cast<char*>(std::memchr(text, kSurrogateLead, size));
    if (!out)
        return size;
    // Writing in place works because output never overtakes input: a pair turns six bytes into
    // four, and a lone surrogate three into three.
    for (std::string_view rest(out, size - static_cast<std::size_t>(out - text)); !rest.empty();) {
        const char32_t first = decode(rest).character;
        if (!isSurrogate(first)) {
            *out++ = rest.front();
            rest.remove_prefix(1);
            continue;
        }
        rest.remove_prefix(kSurrogateBytes);
        const char32_t second = rest.empty() ? 0 : decode(rest).character;
        const bool isPair = first < kFirstLowSurrogate && second >= kFirstLowSurrogate && second <= kLastSurrogate;
        // A second sequence that makes no pair stays in the text, as it may itself begin one.
        if (isPair)
            rest.remove_prefix(kSurrogateBytes);
        // Without a pair this may wrap around, but the value is then unused.
        const char32_t offset = (first - kFirstHighSurrogate) << kSurrogateBits | (second - kFirstLowSurrogate);
        out = encode(isPair ? kFirstPairedCharacter + offset : kReplacement, out);
    }
    return static_cast<std::size_t>(out - text);
}

} // namespace tessarine::extensions
