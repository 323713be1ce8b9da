/*
 * Repacks the pixels of an atlas page so that each distinct rectangle on it is surrounded by
 * copies of its own edge. The places of the page become a list of moves without duplicates, the
 * moves are laid out in rows, the frames get their new positions, and pixels are copied last.
 * Frames are written through the pointers in the places, so they must still exist at that time.
 * When the parts cannot be spread, the frames get the positions from the file.
 */
#include "viewer/media/images/PageSpreader.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace tessarine::viewer {
namespace {

/// A texture has two mipmaps. A frame that starts at a multiple of 4 and has as much around it shares no pixel of them.
constexpr int kRoom = 4;
// Rounds up to a multiple of 4 and adds 4 on either side, so 10 becomes 12 + 8 = 20. The result is
// a multiple of 4 again, which keeps the next neighbour aligned.
int withRoom(int length) {
    return (length + kRoom - 1) / kRoom * kRoom + 2 * kRoom;
}

struct Move {
    GRect from;
    int x = 0;
    int y = 0;
};

// `cw` and `ch` are the size as shown, so a rotated frame covers `ch` by `cw` pixels of the page.
GRect areaOf(const AtlasPage::Place& place) {
    const ImageFrame& frame = *place.frame;
    return {place.x, place.y, frame.rotated ? frame.ch : frame.cw, frame.rotated ? frame.cw : frame.ch};
}

/// The surfaces of a model know their places in the whole page.
bool isModel(const AtlasPage::Place& place) {
    return place.frame->cw == 0 && place.frame->ch == 0;
}

/// One for each part of the page that is shown. None when it is needed as it is.
std::vector<Move> movesOf(const AtlasPage& page, const Bitmap& pixels) {
    const GRect whole{0, 0, pixels.width, pixels.height};
    std::vector<Move> moves;
    if (std::ranges::all_of(page.places, isModel))
        return moves;
    for (const AtlasPage::Place& place : page.places) {
        const GRect area = isModel(place) ? whole : areaOf(place);
        // Subtracting, rather than adding position and size, cannot overflow here. One area
        // outside the page gives up the spreading of all.
        if (area.w <= 0 || area.h <= 0 || area.x < 0 || area.y < 0 || area.w > pixels.width - area.x ||
            area.h > pixels.height - area.y)
            return {};
        // Frames that share a rectangle share one move, so its pixels are copied once and they end
        // up at the same position.
        if (std::ranges::find(moves, area, &Move::from) == moves.end())
            moves.push_back({area});
    }
    return moves;
}

/// Sets the new positions, row after row, and gives the height.
int placeInRows(std::vector<Move>& moves, int width) {
    // Tallest first, so the first move of a row sets its height and lower ones fit beside it.
    std::ranges::stable_sort(moves, std::greater(), [](const Move& move) { return move.from.h; });
    int x = 0;
    int y = 0;
    int rowHeight = 0;
    for (Move& move : moves) {
        // The caller makes `width` large enough for the widest move, so a move at the start of a
        // row fits and no row stays empty.
        if (x + withRoom(move.from.w) > width) {
            x = 0;
            y += std::exchange(rowHeight, 0);
        }
        // The move takes the old `x` plus its border. With a width of 64, two frames 20 wide take
        // 28 each and land at 4 and 32; a third would need 84 and starts a new row.
        move.x = std::exchange(x, x + withRoom(move.from.w)) + kRoom;
        move.y = y + kRoom;
        rowHeight = std::max(rowHeight, withRoom(move.from.h));
    }
    return y + rowHeight;
}

// Clamping `y` repeats the first and last row above and below the frame, and each row repeats its
// end pixels sideways, which fills the corners too. The rounding is filled as well: a width of 10
// is written from -4 to 15.
void copyWithRoom(const Bitmap& pixels, const Move& move, Bitmap& target) {
    const GRect& from = move.from;
    const auto size = static_cast<std::size_t>(pixels.bytesPerPixel);
    for (int y = -kRoom; y < withRoom(from.h) - kRoom; ++y) {
        const std::uint8_t* first = pixels.pixel(from.x, from.y + std::clamp(y, 0, from.h - 1));
        const std::uint8_t* last = first + (from.w - 1) * size;
        for (int x = -kRoom; x < 0; ++x)
            std::copy_n(first, size, target.pixel(move.x + x, move.y + y));
        std::copy_n(first, from.w * size, target.pixel(move.x, move.y + y));
        for (int x = from.w; x < withRoom(from.w) - kRoom; ++x)
            std::copy_n(last, size, target.pixel(move.x + x, move.y + y));
    }
}

/// The only frame of a page needs no room, since a texture repeats its own edge.
Bitmap cropped(Bitmap pixels, const GRect& area) {
    if (area == GRect{0, 0, pixels.width, pixels.height})
        return pixels;
    Bitmap result(area.w, area.h, pixels.bytesPerPixel);
    for (int y = 0; y < area.h; ++y)
        std::copy_n(pixels.pixel(area.x, area.y + y), result.rowBytes(), result.pixel(0, y));
    return result;
}

} // namespace

Bitmap spreadPage(Bitmap pixels, AtlasPage& page, int longestSide) {
    std::vector<Move> moves = movesOf(page, pixels);
    const bool hasModel = std::ranges::any_of(page.places, isModel);
    const bool isSingle = moves.size() == 1 && !hasModel;
    int width = pixels.width;
    for (const Move& move : moves)
        width = std::max(width, withRoom(move.from.w));
    const int height = moves.size() > 1 ? placeInRows(moves, width) : 0;
    const bool fits = std::max(width, height) <= longestSide;

    for (const auto& place : page.places) {
        // The area of a model is 0 by 0, which `movesOf` does not let into the list, so its frame
        // keeps the position from the file.
        const auto move = std::ranges::find(moves, areaOf(place), &Move::from);
        // A single move was not placed in rows and still has its initial position 0, 0, which is
        // right for the cropped page.
        const bool moved = move != moves.end() && (fits || isSingle);
        place.frame->tx = moved ? move->x : place.x;
        place.frame->ty = moved ? move->y : place.y;
    }
    page.packed = {};
    if (isSingle)
        return cropped(std::move(pixels), moves.front().from);
    if (moves.size() < 2 || !fits)
        return enlargedToPowerOfTwo(std::move(pixels));
    Bitmap spread(width, height, pixels.bytesPerPixel);
    for (const Move& move : moves)
        copyWithRoom(pixels, move, spread);
    if (hasModel) {
        // Found in any case, since a model adds the whole page to the moves and an empty list has
        // returned above.
        const auto whole = std::ranges::find(moves, GRect{0, 0, pixels.width, pixels.height}, &Move::from);
        page.packed = {whole->x, whole->y, powerOfTwoFrom(pixels.width), powerOfTwoFrom(pixels.height)};
    }
    return spread;
}

} // namespace tessarine::viewer
