/*
 * Recolours a rasterised glyph with a border that grows inward from its edges. withBorder gives a
 * copy the text colour, paints the border colour from each faint inner pixel toward its more
 * opaque side, and blends clashing colours into a second bitmap. Painting leaves opacity alone, so
 * the edge test, which reads only opacity, gives the same answer whatever has been painted before.
 */
#include "viewer/media/fonts/GlyphBorder.h"

#include <algorithm>
#include <array>

namespace tessarine::viewer {
namespace {

struct Step {
    int x;
    int y;
};
constexpr std::array<Step, 4> kDiagonals{{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}};
constexpr std::array<Step, 8> kDirections{{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}, {0, -1}, {0, 1}, {-1, 0}, {1, 0}}};

void setRgb(std::uint8_t* pixel, IGColor color) {
    pixel[0] = color.r;
    pixel[1] = color.g;
    pixel[2] = color.b;
}

/// Whether the diagonal neighbours on that side are more than twice as opaque as the pixel.
bool isEdgeToward(const Bitmap& glyph, int x, int y, Step direction) {
    // A diagonal direction matches one neighbour, a straight one two. For a straight one, a pixel
    // of 100 beside two of 255 gives 2 * 2 * 100 = 400 < 510, an edge; a pixel of 128 gives 512,
    // none.
    int neighbours = 0;
    int opacity = 0;
    for (const Step diagonal : kDiagonals) {
        if ((direction.x == 0 || direction.x == diagonal.x) && (direction.y == 0 || direction.y == diagonal.y)) {
            ++neighbours;
            opacity += glyph.pixel(x + diagonal.x, y + diagonal.y)[Bitmap::kAlpha];
        }
    }
    return 2 * neighbours * glyph.pixel(x, y)[Bitmap::kAlpha] < opacity;
}

void paintBorderFrom(Bitmap& glyph, int x, int y, const IGTextEffectBorder& effect) {
    for (const Step direction : kDirections) {
        if (!isEdgeToward(glyph, x, y, direction))
            continue;
        for (int n = 1; n <= effect.size && glyph.contains(x + n * direction.x, y + n * direction.y); ++n)
            setRgb(glyph.pixel(x + n * direction.x, y + n * direction.y), effect.borderColor);
    }
}

float luminance(const std::uint8_t* pixel) {
    return 0.299F * pixel[0] + 0.587F * pixel[1] + 0.114F * pixel[2];
}

/// Softens the pixel where border and text colour meet.
void smooth(const Bitmap& source, int x, int y, std::uint8_t* target) {
    const std::uint8_t* own = source.pixel(x, y);
    std::copy_n(own, Bitmap::kRgba, target);
    float darkest = luminance(own);
    float brightest = darkest;
    std::array<int, Bitmap::kRgb> sums{};
    for (const Step diagonal : kDiagonals) {
        const std::uint8_t* neighbour = source.pixel(x + diagonal.x, y + diagonal.y);
        darkest = std::min(darkest, luminance(neighbour));
        brightest = std::max(brightest, luminance(neighbour));
        for (std::size_t channel = 0; channel < sums.size(); ++channel)
            sums[channel] += neighbour[channel];
    }
    // The contrast test does not change within the loop; where it fails, the copied colour stays.
    // Otherwise the pixel weighs 2 and each neighbour 1: 0 among four of 240 becomes 960 / 6 =
    // 160.
    for (std::size_t channel = 0; 2 * darkest < brightest && channel < sums.size(); ++channel)
        target[channel] = static_cast<std::uint8_t>((sums[channel] + 2 * own[channel]) / 6);
}

// Leaves out the outermost ring, because both visitors read diagonal neighbours, which must lie
// inside the bitmap.
template <typename Visit>
void forInnerPixels(const Bitmap& bitmap, Visit visit) {
    for (int y = 1; y < bitmap.height - 1; ++y) {
        for (int x = 1; x < bitmap.width - 1; ++x)
            visit(x, y);
    }
}

} // namespace

Bitmap withBorder(const Bitmap& glyph, const IGTextEffectBorder& effect) {
    Bitmap painted = glyph;
    for (std::size_t i = 0; i < painted.data.size(); i += Bitmap::kRgba)
        setRgb(&painted.data[i], effect.textColor);
    forInnerPixels(painted, [&](int x, int y) { paintBorderFrom(painted, x, y, effect); });

    // A separate target keeps already softened pixels out of their neighbours' averages.
    Bitmap smoothed(glyph.width, glyph.height);
    forInnerPixels(painted, [&](int x, int y) { smooth(painted, x, y, smoothed.pixel(x, y)); });
    return smoothed;
}

} // namespace tessarine::viewer
