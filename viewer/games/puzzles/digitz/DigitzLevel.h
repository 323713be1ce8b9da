#pragma once

#include "viewer/base/GData.h"
#include "viewer/games/puzzles/digitz/DigitzSettings.h"
#include "viewer/games/puzzles/digitz/NumberGrid.h"

namespace tessarine::viewer::digitz {

[[nodiscard]] DigitzSettings readSettings(const GData& params);
/// The empty board of the level that the parameters name, whose size and rules go into `settings`. Without a usable
/// level, which is logged, it is the board that `settings` describe.
[[nodiscard]] NumberGrid loadLevel(const GData& params, const std::string& projectFolder, DigitzSettings& settings);

} // namespace tessarine::viewer::digitz
