#pragma once

// JNI's own "UTF" writes a character above U+FFFF as two surrogates of three bytes each, and trusts what it is given.
// Games speak real UTF-8.

#include <string>
#include <string_view>

namespace tessarine::extensions {

[[nodiscard]] bool isAscii(const char* text);
/// Each byte that is no part of a valid sequence becomes U+FFFD.
[[nodiscard]] std::u16string toUtf16(std::string_view utf8);
/// Turns JNI's form into UTF-8 in place and gives the new size. A lone surrogate becomes U+FFFD. U+0000 keeps its two
/// bytes, so that it does not end the text.
[[nodiscard]] std::size_t joinSurrogates(char* text, std::size_t size);

} // namespace tessarine::extensions
