#pragma once

#include <string>
#include <string_view>

namespace tessarine {

/// Never part of UTF-8, so scrambled text holds no NUL. Scrambling only keeps a player from reading or editing a saved
/// game by accident; it protects nothing.
inline constexpr char kScramblingByte = '\xF5';

/// Its own inverse.
[[nodiscard]] inline std::string scrambled(std::string bytes) {
    for (char& byte : bytes)
        byte ^= kScramblingByte;
    return bytes;
}

/// Plain XML starts with "<", perhaps after a byte order mark.
[[nodiscard]] inline bool isScrambled(std::string_view bytes) {
    return !bytes.empty() && !bytes.starts_with('<') && !bytes.starts_with("\xEF\xBB\xBF");
}

/// The XML text of a file that may or may not be scrambled.
[[nodiscard]] inline std::string unscrambled(std::string bytes) {
    return isScrambled(bytes) ? scrambled(std::move(bytes)) : bytes;
}

} // namespace tessarine
