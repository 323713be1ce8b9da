#pragma once

#include "viewer/base/Log.h"

namespace tessarine::viewer {

inline constexpr int kMostBoardCells = 65'536;

/// Whether a puzzle may have a board of this size. A refusal is logged under the name of the puzzle's class.
[[nodiscard]] inline bool acceptBoardSize(const char* className, std::int64_t cols, std::int64_t rows) {
    if (cols * rows <= kMostBoardCells)
        return true;
    logMessage("\n%s: a board of %lld cells is refused; the most is %d", className, static_cast<long long>(cols * rows),
               kMostBoardCells);
    return false;
}

} // namespace tessarine::viewer
