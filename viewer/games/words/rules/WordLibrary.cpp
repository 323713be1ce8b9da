/*
 * Splits a UTF-8 text into words and notes where each begins, grouped by its length in characters;
 * pick reads a word back from the text.
 */
#include "viewer/games/words/rules/WordLibrary.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer::words {
namespace {

constexpr std::size_t kLongestCharacter = 4;

bool isSeparator(char byte) {
    return byte == ' ' || (byte >= '\a' && byte <= '\r');
}

bool beginsCharacter(char byte) {
    return (byte & 0xC0) != 0x80;
}

} // namespace

WordLibrary::WordLibrary(std::string_view text) : m_text(text) {
    for (std::size_t at = 0; at < text.size(); ++at) {
        const std::size_t start = at;
        std::size_t length = 0;
        for (; at < text.size() && !isSeparator(text[at]); ++at)
            length += beginsCharacter(text[at]) ? 1 : 0;
        if (length > 0 && length < kLengths)
            m_starts[length].push_back(start);
    }
}

std::u32string WordLibrary::pick(std::size_t length, Random& random) const {
    // One random number would never reach the later words of a large library.
    auto number = static_cast<std::size_t>(random.next());
    if (count(length) > Random::kMax)
        number = number * (Random::kMax + 1) + static_cast<std::size_t>(random.next());
    // Four bytes a character always reach the word's end, and resize cuts off what they take in
    // beyond it. count(length) must not be 0, as it is the divisor.
    std::u32string word =
        decodeUtf8(m_text.substr(m_starts[length][number % count(length)], length * kLongestCharacter));
    word.resize(length);
    return word;
}

} // namespace tessarine::viewer::words
