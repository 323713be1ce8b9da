#pragma once

#include <string>

namespace tessarine {

/// How a configuration that a game downloads is stored: each byte is mixed with a digit of the length. It is its own
/// inverse, and protects nothing.
[[nodiscard]] inline std::string scrambledByLength(std::string bytes) {
    const std::string key = std::to_string(bytes.size());
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] ^= key[i % key.size()];
    return bytes;
}

} // namespace tessarine
