/*
 * Packs one bit per pixel into a string and reads it back. Both factories give the private
 * constructor exactly `byteCount` bytes, which lets `test` index them after checking only the
 * coordinates.
 */
#include "common/formats/HitMask.h"

#include <utility>

namespace tessarine {
namespace {

constexpr std::size_t kBitsPerByte = 8;

unsigned bitOf(std::size_t pixel) {
    // Pixel 10 is bit 0x20 of byte 1.
    return 0x80u >> (pixel % kBitsPerByte);
}

} // namespace

HitMask::HitMask(int width, int height, std::string bytes)
    : m_width(width), m_height(height), m_bytes(std::move(bytes)) {}

std::size_t HitMask::byteCount(int width, int height) {
    if (width <= 0 || height <= 0)
        return 0;
    // Widened before multiplying, so large sizes do not overflow an int. Rounded up: 10 by 3
    // pixels are 30 bits, in 4 bytes.
    return (static_cast<std::size_t>(width) * height + kBitsPerByte - 1) / kBitsPerByte;
}

std::optional<HitMask> HitMask::fromFile(int width, int height, std::string bytes) {
    if (bytes.size() < byteCount(width, height))
        return std::nullopt;
    bytes.resize(byteCount(width, height));
    return HitMask(width, height, std::move(bytes));
}

HitMask HitMask::fromPixels(int width, int height, const std::function<bool(int, int)>& isSolid) {
    std::string bytes(byteCount(width, height), '\0');
    std::size_t pixel = 0;
    for (int y = 0; y < height; ++y) {
        // `pixel` runs on across rows, so a row may start within a byte.
        for (int x = 0; x < width; ++x, ++pixel) {
            if (isSolid(x, y))
                bytes[pixel / kBitsPerByte] |= static_cast<char>(bitOf(pixel));
        }
    }
    return {width, height, std::move(bytes)};
}

bool HitMask::test(int x, int y) const {
    // Without the check on x, a position past the right edge would read the next row.
    if (x < 0 || y < 0 || x >= m_width || y >= m_height)
        return false;
    const std::size_t pixel = static_cast<std::size_t>(y) * m_width + x;
    return (static_cast<unsigned char>(m_bytes[pixel / kBitsPerByte]) & bitOf(pixel)) != 0;
}

} // namespace tessarine
