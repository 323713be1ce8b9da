#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

class GObject;

/// What an object takes up in its own coordinates: its picture, or else its box.
[[nodiscard]] GRectf extentOf(const GObject& object);
/// Whether a point of an object's own lies in it or in something that it holds and shows.
[[nodiscard]] bool covers(const GObject& object, GVec2f point);

} // namespace tessarine::viewer
