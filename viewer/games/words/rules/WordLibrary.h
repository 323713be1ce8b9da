#pragma once

#include "viewer/base/Random.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer::words {

/// The words that a level draws its targets from, by their length in characters.
class WordLibrary {
public:
    /// Longer words are left out.
    static constexpr std::size_t kLengths = 32;

    /// White space and control characters part the words of the UTF-8 text.
    explicit WordLibrary(std::string_view text = {});

    [[nodiscard]] std::size_t count(std::size_t length) const {
        return length < kLengths ? m_starts[length].size() : 0;
    }
    /// There must be a word of that length.
    [[nodiscard]] std::u32string pick(std::size_t length, Random& random) const;

private:
    /// Only the few words that are drawn are ever decoded.
    std::string m_text;
    std::array<std::vector<std::size_t>, kLengths> m_starts;
};

} // namespace tessarine::viewer::words
