#pragma once

#include <vector>

namespace tessarine::viewer {
class GIsoMover;
} // namespace tessarine::viewer

namespace tessarine::viewer::isomap {

// What a mover sees of the others on its map. Each looks at them in drawing order.

/// The first one within the stop radius that is in its way, or null.
[[nodiscard]] GIsoMover* findBlockingMover(const GIsoMover& mover);
/// The node that the first one of the chased kind within reach is heading for, or -1. Roads have to lead there.
[[nodiscard]] int findChaseTarget(const GIsoMover& mover);
/// Whether one that can be seen is near enough for an act, though it may be busy.
[[nodiscard]] bool isInReach(const GIsoMover& mover, const GIsoMover& other);
/// Those near enough, and free, to be a partner in an act.
[[nodiscard]] std::vector<GIsoMover*> collectNearMovers(const GIsoMover& mover);

} // namespace tessarine::viewer::isomap
