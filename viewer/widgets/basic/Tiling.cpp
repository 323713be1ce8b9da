/*
 * Covers an area with copies of an image, row by row from the top left corner.
 */
#include "viewer/widgets/basic/Tiling.h"

#include <algorithm>

namespace tessarine::viewer {

void drawTiles(IGRender& render, const GClip& image, GRectf area, const Tiling& tiling) {
    const GVec2f size = frameSize(image) - tiling.source;
    // An area without width has to stop here: the inner loop would spend none of the tile budget
    // that also bounds the outer one.
    if (size.x <= 0 || size.y <= 0 || !(area.x < area.right()))
        return;
    // Tiles 32 wide with an overlap of 2 advance by 30.
    const GVec2f step = size - GVec2f{usableOverlap(tiling.overlap.x, size.x), usableOverlap(tiling.overlap.y, size.y)};
    int left = kMostTiles;
    for (GVec2f at{area.x, area.y}; at.y < area.bottom() && left > 0; at.y += step.y) {
        for (at.x = area.x; at.x < area.right() && left > 0; at.x += step.x, --left) {
            const GRectf part{tiling.source.x, tiling.source.y, std::min(size.x, area.right() - at.x),
                              std::min(size.y, area.bottom() - at.y)};
            image.drawEx(render, part, at + tiling.anchor);
        }
    }
}

} // namespace tessarine::viewer
