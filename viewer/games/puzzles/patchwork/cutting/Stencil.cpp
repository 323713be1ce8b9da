/*
 * Copies one fragment's pixels out of a picture into an image of its own, with a margin around
 * them. Each kind of image starts from a blank, visits the fragment's pixels in template
 * coordinates and shifts them into the image; front then spreads past the edge, contour fades
 * toward it, and back mirrors. The map is only referred to, so it has to outlive the stencil.
 */
#include "viewer/games/puzzles/patchwork/cutting/Stencil.h"

#include <algorithm>

namespace tessarine::viewer::patchwork {
namespace {

constexpr std::uint8_t kFull = 255;
constexpr int kFadeDepth = 3;
constexpr int kTenths = 10;

// Rounds up to an even side, so that half of it is a whole number: 100 gives 106, while 101 gives
// 107 and then 108.
int imageSide(int fragmentSide) {
    const int side = fragmentSide + 2 * Stencil::kMargin;
    return side + side % 2;
}

void copyPixel(const std::uint8_t* from, std::uint8_t* to) {
    std::copy_n(from, Bitmap::kRgba, to);
}

} // namespace

Stencil::Stencil(const FragmentMap& map, int fragment)
    : m_map(map), m_fragment(fragment), m_box(map.fragments[fragment]), m_width(imageSide(m_box.width())),
      m_height(imageSide(m_box.height())) {}

std::uint8_t* Stencil::pixelOf(Bitmap& image, int x, int y) const {
    return image.pixel(kMargin + x - m_box.left, kMargin + y - m_box.top);
}

template <typename Visit>
void Stencil::forEachPixel(Visit visit) const {
    for (int y = m_box.top; y <= m_box.bottom; ++y) {
        const int* labels = &m_map.labels[y * m_map.width];
        for (int x = m_box.left; x <= m_box.right; ++x) {
            if (labels[x] == m_fragment)
                visit(x, y);
        }
    }
}

Bitmap Stencil::blank() const {
    Bitmap image(m_width, m_height);
    for (std::size_t at = 0; at < image.data.size(); at += Bitmap::kRgba)
        std::fill_n(&image.data[at], Bitmap::kRgb, kFull);
    return image;
}

Bitmap Stencil::cutOut(const Bitmap& picture) const {
    Bitmap image = blank();
    forEachPixel([&](int x, int y) { copyPixel(picture.pixel(x, y), pixelOf(image, x, y)); });
    return image;
}

Bitmap Stencil::front(const Bitmap& picture, int bleed) const {
    Bitmap image = cutOut(picture);
    // Stops at the edge of the image or of the picture. A box from 100 to 199 has an image 106
    // wide, so right is 203 and column 202 is the last, however large the bleed.
    const int right = std::min(m_box.left - kMargin + m_width, picture.width);
    const int bottom = std::min(m_box.top - kMargin + m_height, picture.height);
    // The colour runs only right and down and loses a step with each pixel, so one pass that keeps the most steps left
    // finds all that it reaches.
    std::vector<int> fromAbove(m_width);
    for (int y = m_box.top; y < bottom && bleed > 0; ++y) {
        int fromLeft = 0;
        for (int x = m_box.left; x < right; ++x) {
            int& downward = fromAbove[x - m_box.left];
            const int steps = std::max(fromLeft, downward);
            if (steps > 0)
                copyPixel(picture.pixel(x, y), pixelOf(image, x, y));
            // With a bleed of 2 an edge pixel hands on 2, the next is copied and hands on 1, and
            // the one after is copied and hands on 0.
            const int onward = holds(x, y) ? bleed : std::max(steps - 1, 0);
            downward = onward > 0 && !(holds(x, y - 1) && holds(x, y + 1)) ? onward : 0;
            fromLeft = onward > 0 && !(holds(x - 1, y) && holds(x + 1, y)) ? onward : 0;
        }
    }
    return image;
}

Bitmap Stencil::contour(const Bitmap& picture) const {
    Bitmap image = cutOut(picture);
    forEachPixel([&](int x, int y) {
        if (!(holds(x - 1, y) && holds(x, y - 1) && holds(x + 1, y) && holds(x, y + 1)))
            fade(image, x, y, kFadeDepth);
    });
    return image;
}

void Stencil::fade(Bitmap& image, int x, int y, int level) const {
    if (level == 0 || !holds(x, y))
        return;
    std::uint8_t& alpha = pixelOf(image, x, y)[Bitmap::kAlpha];
    // Rounded up, so a visible pixel never vanishes: 255 at level 3 gives 1794 / 10 = 179. It is
    // worked out before the calls below and stored after them, because they come back to this
    // pixel and would fade it again.
    const int faded = (alpha * (kTenths - level) + kTenths - 1) / kTenths;
    fade(image, x - 1, y, level - 1);
    fade(image, x, y - 1, level - 1);
    fade(image, x + 1, y, level - 1);
    fade(image, x, y + 1, level - 1);
    alpha = static_cast<std::uint8_t>(faded);
}

Bitmap Stencil::shadow(std::uint8_t alpha) const {
    Bitmap image = blank();
    const std::uint8_t shade[] = {0, 0, 0, alpha};
    forEachPixel([&](int x, int y) { copyPixel(shade, pixelOf(image, x, y)); });
    return image;
}

Bitmap Stencil::back(const Bitmap& picture, bool sideways) const {
    Bitmap image = blank();
    forEachPixel([&](int x, int y) {
        // Source and target are both mirrored. In a picture 800 wide, a fragment that starts at
        // 100 takes its first column from 699 and puts it at 102 in an image 106 wide.
        const int column = kMargin + x - m_box.left;
        const int row = kMargin + y - m_box.top;
        if (sideways)
            copyPixel(picture.pixel(picture.width - 1 - x, y), image.pixel(m_width - 1 - column, row));
        else
            copyPixel(picture.pixel(x, picture.height - 1 - y), image.pixel(column, m_height - 1 - row));
    });
    return image;
}

} // namespace tessarine::viewer::patchwork
