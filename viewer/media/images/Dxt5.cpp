/*
 * Turns DXT5 blocks into RGBA pixels and tests blocks for transparency. Each block of 16 bytes
 * covers 4 by 4 pixels: two end opacities, 48 bits of 3-bit codes, two end colours and 32 bits of
 * 2-bit codes. Both entry points build a block's opacity table with opacities() and look the codes
 * up in it.
 */
#include "viewer/media/images/Dxt5.h"

#include <algorithm>
#include <array>

namespace tessarine::viewer {
namespace {

constexpr int kBlockSide = 4;
constexpr int kBlockBytes = 16;
constexpr int kOpaque = 255;

std::uint64_t littleEndian(const std::uint8_t* bytes, int count) {
    std::uint64_t value = 0;
    while (count-- > 0)
        value = value << 8 | bytes[count];
    return value;
}

// The division cuts off the fraction: step 1 of 7 from 255 to 0 gives 6 * 255 / 7 = 218.
int between(int first, int last, int step, int steps) {
    return ((steps - step) * first + step * last) / steps;
}

/// What the pixels of a block choose from.
std::array<int, 8> opacities(int first, int last) {
    std::array<int, 8> choice{first, last, 0, 0, 0, 0, 0, kOpaque};
    // The order of the ends picks the table. Seven steps fill entries 2 to 7 and overwrite the 255
    // set above; five fill 2 to 5 and leave 0 and 255 in the last two.
    const int steps = first > last ? 7 : 5;
    for (int step = 1; step < steps; ++step)
        choice[step + 1] = between(first, last, step, steps);
    return choice;
}

std::array<std::array<int, 3>, 4> colours(int first, int last) {
    const auto channels = [](int packed) {
        return std::array{(packed >> 11) * 255 / 31, (packed >> 5 & 63) * 255 / 63, (packed & 31) * 255 / 31};
    };
    std::array<std::array<int, 3>, 4> choice{channels(first), channels(last)};
    for (int step = 1; step <= 2; ++step) {
        for (int channel = 0; channel < 3; ++channel)
            choice[step + 1][channel] = between(choice[0][channel], choice[1][channel], step, 3);
    }
    return choice;
}

} // namespace

Bitmap decompressDxt5(const Bitmap& blocks) {
    Bitmap pixels(blocks.width, blocks.height);
    // Width and height are in pixels, but data holds one block for each started 4 by 4 square: a
    // picture of 5 by 4 needs 32 bytes.
    const std::uint8_t* block = blocks.data.data();
    for (int top = 0; top < pixels.height; top += kBlockSide) {
        for (int left = 0; left < pixels.width; left += kBlockSide, block += kBlockBytes) {
            const auto opacity = opacities(block[0], block[1]);
            const std::uint64_t opacityCodes = littleEndian(block + 2, 6);
            const auto colour =
                colours(static_cast<int>(littleEndian(block + 8, 2)), static_cast<int>(littleEndian(block + 10, 2)));
            const std::uint64_t colourCodes = littleEndian(block + 12, 4);
            for (int i = 0; i < kBlockSide * kBlockSide; ++i) {
                const int x = left + i % kBlockSide;
                const int y = top + i / kBlockSide;
                // An edge block can reach past the picture; its outer pixels are passed over.
                if (!pixels.contains(x, y))
                    continue;
                std::uint8_t* pixel = pixels.pixel(x, y);
                std::ranges::copy(colour[colourCodes >> (2 * i) & 3], pixel);
                pixel[Bitmap::kAlpha] = static_cast<std::uint8_t>(opacity[opacityCodes >> (3 * i) & 7]);
            }
        }
    }
    return pixels;
}

bool isOpaqueDxt5(const Bitmap& blocks) {
    for (std::size_t at = 0; at + kBlockBytes <= blocks.data.size(); at += kBlockBytes) {
        const std::uint8_t* block = blocks.data.data() + at;
        const auto opacity = opacities(block[0], block[1]);
        const std::uint64_t codes = littleEndian(block + 2, 6);
        for (int i = 0; i < kBlockSide * kBlockSide; ++i) {
            // Tests the entries that pixels pick, since a table may hold lower values that none of
            // them uses.
            if (opacity[codes >> (3 * i) & 7] != kOpaque)
                return false;
        }
    }
    return true;
}

} // namespace tessarine::viewer
