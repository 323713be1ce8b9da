#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"

namespace tessarine::viewer {

class GScreen;

/// Where a layout lies in the window.
struct Placement {
    GVec2f window;
    GVec2f layout;
    /// The profile's own size, or -1.
    GVec2f device{-1, -1};
    GVec2f origin;
    GVec2f scale{1, 1};

    /// The layout in window pixels.
    [[nodiscard]] GRectf area() const { return {origin.x, origin.y, layout.x * scale.x, layout.y * scale.y}; }
};

/// The first of the "dev" elements that suits the window, or else `fallback`, or else 0.
[[nodiscard]] int chooseDeviceProfile(const GDataGroup& profiles, GVec2f window, int fallback);
/// Without a profile the layout lies unscaled in the top left corner.
[[nodiscard]] Placement placeLayout(const GData* profile, GVec2f window, GVec2f layout);
/// Moves the objects that are pinned to an edge. The screen must stand unscaled at the origin. With `toLayoutEdges` the
/// edges are the layout's where it is smaller than the window.
void alignScreenObjects(GScreen& screen, const Placement& placed, bool toLayoutEdges);

} // namespace tessarine::viewer
