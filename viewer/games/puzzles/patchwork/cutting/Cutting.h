#pragma once

#include "viewer/games/puzzles/patchwork/portion/Portion.h"

namespace tessarine::viewer::patchwork {

/// Cuts a patchwork's picture by its template, or along its child images. The portions are its children, in the order
/// of their indexes. A failure is logged and makes none.
[[nodiscard]] Portions cut(GPatchwork& game);
/// Whether the pictures for it are in memory. Those that a script has just named may only be there at the next visit.
[[nodiscard]] bool canCut(const GPatchwork& game);

} // namespace tessarine::viewer::patchwork
