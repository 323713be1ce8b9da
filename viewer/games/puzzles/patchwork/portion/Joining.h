#pragma once

#include "viewer/games/puzzles/patchwork/portion/Portion.h"

namespace tessarine::viewer::patchwork {

/// A portion that is put down nearer to its place than this, in both directions, flies there.
inline constexpr float kSnapDistance = 30;

/// From 0 up to 360.
[[nodiscard]] float wrappedAngle(float degrees);

/// Decides on a free portion that has been put down: it goes into the table, or flies with its group to a matching
/// neighbour or to its place. On a wrong place it stays, and takes `angleIfWrong`.
void settle(GPatchwork& game, Portion& portion, std::optional<float> angleIfWrong = {});

} // namespace tessarine::viewer::patchwork
