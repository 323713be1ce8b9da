#pragma once

#include "viewer/core/ClassInfo.h"

namespace tessarine::viewer::hidden {

// What the objects of a hidden-object game `say` to each other. The sender's class tells equal numbers apart.

/// From an object to its list, with a `Find`; and from the hint to an object that is to be found.
inline constexpr Message kFound{1};
/// From the hint to the list, with the type of its action.
inline constexpr Message kHintUsed{1};
/// A found object has ended its flight.
inline constexpr Message kLeftList{2};
/// From the list to a found object that is in the scene again.
inline constexpr Message kPutBack{28};

enum Find { kNewFind = 0, kFoundBefore = 1 };

} // namespace tessarine::viewer::hidden
