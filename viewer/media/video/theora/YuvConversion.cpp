/*
 * Turns decoded YUV frames into RGBA pixels using integer tables built at compile time. Both
 * public functions go through `forEachPixel`, which pairs each luma sample with its chroma samples
 * and leaves pixels outside the frame as they were.
 */
#include "viewer/media/video/theora/YuvConversion.h"

#include <algorithm>
#include <array>

namespace tessarine::viewer {
namespace {

constexpr int kFull = 255;
using Table = std::array<std::int16_t, kFull + 1>;

// Entries may lie outside 0 to 255, as luma 255 gives 278 and luma 0 gives -19, so sums are
// clipped only at the end.
constexpr Table makeTable(int factor, int zero, int rounding) {
    Table table{};
    for (int i = 0; i <= kFull; ++i)
        table[i] = static_cast<std::int16_t>((factor * (i - zero) + rounding) >> 8);
    return table;
}

// ITU-R BT.601 in 256ths.
constexpr Table kLuma = makeTable(298, 16, 0);
constexpr Table kRedOfV = makeTable(409, 128, 128);
constexpr Table kGreenOfV = makeTable(208, 128, 128);
constexpr Table kGreenOfU = makeTable(100, 128, 128);
constexpr Table kBlueOfU = makeTable(516, 128, 128);

std::uint8_t clipped(int value) {
    return static_cast<std::uint8_t>(std::clamp(value, 0, kFull));
}

template <typename Write>
void forEachPixel(const YuvFrame& frame, Bitmap& pixels, Write write) {
    // Bounds are in luma plane coordinates: with an offset of 16, a plane and a bitmap both 640
    // wide, 624 columns are written.
    const int endX = std::min(frame.offsetX + pixels.width, frame.width);
    const int endY = std::min(frame.offsetY + pixels.height, frame.height);
    const int shiftX = frame.chromaShiftX;
    for (int row = frame.offsetY; row < endY; ++row) {
        const std::uint8_t* y = frame.y.data + row * frame.y.stride;
        const std::uint8_t* u = frame.u.data + (row >> frame.chromaShiftY) * frame.u.stride;
        const std::uint8_t* v = frame.v.data + (row >> frame.chromaShiftY) * frame.v.stride;
        std::uint8_t* pixel = pixels.pixel(0, row - frame.offsetY);
        for (int column = frame.offsetX; column < endX; ++column, pixel += Bitmap::kRgba)
            write(pixel, kLuma[y[column]], u[column >> shiftX], v[column >> shiftX]);
    }
}

} // namespace

// With y 81, u 90 and v 240, luma is 75: red is 75 + 179 = 254, green 75 + 15 - 91 = -1 and blue
// 75 - 77 = -2, both clipped to 0.
void copyColours(const YuvFrame& frame, Bitmap& pixels, std::uint8_t opacity) {
    forEachPixel(frame, pixels, [opacity](std::uint8_t* pixel, int luma, std::uint8_t u, std::uint8_t v) {
        pixel[0] = clipped(luma + kRedOfV[v]);
        pixel[1] = clipped(luma - kGreenOfU[u] - kGreenOfV[v]);
        pixel[2] = clipped(luma + kBlueOfU[u]);
        pixel[Bitmap::kAlpha] = opacity;
    });
}

void copyOpacity(const YuvFrame& frame, Bitmap& pixels) {
    forEachPixel(frame, pixels, [](std::uint8_t* pixel, int luma, std::uint8_t u, std::uint8_t) {
        // The same sum as for blue above: with neutral chroma, luma 16 gives 0 and 235 gives 254.
        pixel[Bitmap::kAlpha] = clipped(luma + kBlueOfU[u]);
    });
}

} // namespace tessarine::viewer
