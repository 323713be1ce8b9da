#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace tessarine::viewer {

/// Pixels in main memory, top row first and without padding: grey (1 byte), RGB (3) or RGBA (4).
struct Bitmap {
    static constexpr int kGrey = 1;
    static constexpr int kRgb = 3;
    static constexpr int kRgba = 4;
    /// Where the opacity lies in an RGBA pixel.
    static constexpr int kAlpha = 3;
    /// No file may ask for a longer side.
    static constexpr int kMaxSide = 16384;

    int width = 0;
    int height = 0;
    int bytesPerPixel = kRgba;
    std::vector<std::uint8_t> data;

    Bitmap() = default;
    /// Transparent black.
    Bitmap(int width, int height, int bytesPerPixel = kRgba);

    [[nodiscard]] bool empty() const { return data.empty(); }
    [[nodiscard]] bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    [[nodiscard]] std::size_t rowBytes() const { return static_cast<std::size_t>(width) * bytesPerPixel; }
    [[nodiscard]] std::uint8_t* pixel(int x, int y) { return data.data() + offset(x, y); }
    [[nodiscard]] const std::uint8_t* pixel(int x, int y) const { return data.data() + offset(x, y); }

    /// Copies all of `source`, which has the same pixel size and fits, to (x, y).
    void paste(const Bitmap& source, int x, int y);

    bool operator==(const Bitmap&) const = default;

private:
    [[nodiscard]] std::size_t offset(int x, int y) const {
        return y * rowBytes() + static_cast<std::size_t>(x) * bytesPerPixel;
    }
};

/// The side itself when it is one, else the next above it.
[[nodiscard]] int powerOfTwoFrom(int side);
/// The bitmap in the top left corner of one whose sides are powers of two.
[[nodiscard]] Bitmap enlargedToPowerOfTwo(Bitmap bitmap);
/// Opaque where the source has no alpha.
[[nodiscard]] Bitmap convertedToRgba(Bitmap bitmap);

} // namespace tessarine::viewer
