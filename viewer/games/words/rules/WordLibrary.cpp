#include "viewer/games/words/rules/WordLibrary.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer::words {

WordLibrary::WordLibrary(std::string_view text) {
    const auto isSeparator = [](char32_t character) {
        return character == ' ' || (character >= '\a' && character <= '\r');
    };
    const std::u32string characters = decodeUtf8(text);
    for (auto start = characters.begin(); start != characters.end();) {
        const auto end = std::find_if(start, characters.end(), isSeparator);
        if (const auto length = static_cast<std::size_t>(end - start); length < kLengths)
            m_words[length].append(&*start, length);
        start = std::find_if_not(end, characters.end(), isSeparator);
    }
}

std::u32string_view WordLibrary::pick(std::size_t length, Random& random) const {
    // One random number would never reach the later words of a large library.
    auto number = static_cast<std::size_t>(random.next());
    if (count(length) > Random::kMax)
        number = number * (Random::kMax + 1) + static_cast<std::size_t>(random.next());
    return std::u32string_view(m_words[length]).substr(number % count(length) * length, length);
}

} // namespace tessarine::viewer::words
