/*
 * Reads and writes 32-bit numbers, lowest byte first, whatever the byte order of the processor.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tessarine {

/// The four bytes at `position`, which must all be there.
[[nodiscard]] inline std::uint32_t readLittleEndian32(std::string_view bytes, std::size_t position) {
    // The bytes 01 02 00 00 give 0x0201, which is 513.
    std::uint32_t value = 0;
    for (std::size_t i = 0; i < sizeof value; ++i)
        value |= std::uint32_t{static_cast<unsigned char>(bytes[position + i])} << (8 * i);
    return value;
}

// Overwrites four bytes that must already exist; the string never grows.
inline void writeLittleEndian32(std::string& bytes, std::size_t position, std::uint32_t value) {
    for (std::size_t i = 0; i < sizeof value; ++i)
        bytes[position + i] = static_cast<char>(value >> (8 * i));
}

} // namespace tessarine
