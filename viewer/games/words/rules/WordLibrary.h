#pragma once

#include "viewer/base/Random.h"

#include <array>
#include <string>
#include <string_view>

namespace tessarine::viewer::words {

/// The words that a level draws its targets from, by their length in characters.
class WordLibrary {
public:
    /// Longer words are left out.
    static constexpr std::size_t kLengths = 32;

    /// White space and control characters part the words of the UTF-8 text.
    explicit WordLibrary(std::string_view text = {});

    [[nodiscard]] std::size_t count(std::size_t length) const {
        return length > 0 && length < kLengths ? m_words[length].size() / length : 0;
    }
    /// There must be a word of that length.
    [[nodiscard]] std::u32string_view pick(std::size_t length, Random& random) const;

private:
    /// The words of a length stand one after the other.
    std::array<std::u32string, kLengths> m_words;
};

} // namespace tessarine::viewer::words
