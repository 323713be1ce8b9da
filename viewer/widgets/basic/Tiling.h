#pragma once

#include "viewer/core/GClip.h"

namespace tessarine::viewer {

/// More pieces than this in one place are a mistake, and drawing them all would stall the game.
inline constexpr int kMostTiles = 1 << 16;

/// How an image is repeated over an area.
struct Tiling {
    /// Where the image's pivot goes, from the top left corner of each tile.
    GVec2f anchor;
    GVec2f overlap;
    /// The part of the image above and left of this point is left out.
    GVec2f source;
};

/// An overlap that would keep tiles of this size from advancing counts as none.
[[nodiscard]] inline float usableOverlap(float overlap, float tileSize) {
    return overlap < tileSize ? overlap : 0;
}

[[nodiscard]] inline GVec2f frameSize(const GClip& image) {
    return {image.w(), image.h()};
}

/// The last row and column are cut to the area. An image without a size draws nothing.
void drawTiles(IGRender& render, const GClip& image, GRectf area, const Tiling& tiling = {});

} // namespace tessarine::viewer
