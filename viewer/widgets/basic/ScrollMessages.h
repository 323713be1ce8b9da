#pragma once

#include "viewer/core/ClassInfo.h"

namespace tessarine::viewer {

/// What a slider says to the list that it scrolls. Positions run from 0 to `kEnd`.
namespace scroll {

inline constexpr int kEnd = 10'000;
inline constexpr Message kReleased{20};
inline constexpr Message kSetX{21};
inline constexpr Message kSetY{22};
inline constexpr Message kGetX{23};
inline constexpr Message kGetY{24};

} // namespace scroll

} // namespace tessarine::viewer
