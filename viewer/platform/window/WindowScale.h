#pragma once

namespace tessarine::viewer {

/// How many pixels a pixel of the game takes on a screen on which the user has Windows enlarge everything. A whole
/// number, so that pictures stay sharp.
[[nodiscard]] int windowScale();

} // namespace tessarine::viewer
