#pragma once

namespace tessarine::viewer {

/// The value of a character in a level's grid: "0" to "9", then "A" to "Z" for 10 to 35. Any other gives -1.
[[nodiscard]] constexpr int charToDigit(char character) {
    constexpr int kFirstLetterValue = 10;
    if (character >= '0' && character <= '9')
        return character - '0';
    return character >= 'A' && character <= 'Z' ? character - 'A' + kFirstLetterValue : -1;
}

} // namespace tessarine::viewer
